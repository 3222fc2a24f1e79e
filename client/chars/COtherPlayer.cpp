/*
 * Keeps another player visible on the map, as a figure that ShowBeside makes, or as a floating
 * name that DoUpdate makes and removes by itself. WalkTo stores the goal first and then moves what
 * is there, so whatever is made later starts from the stored place. PoseToShow carries a pose from
 * a dropped figure to the next one. LeaveSight combines DropFigure and GetUp and then clears the
 * remaining scene states.
 */
#include "client/chars/COtherPlayer.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/E_Face.h"
#include "client/base/types/SceneHelpers.h"
#include "client/chars/Cplayer.h"
#include "client/chars/HomeSeats.h"
#include "client/chars/PlayerRules.h"
#include "client/growth/CHangingNetManager.h"
#include "client/items/CAutoGatherManage.h"
#include "client/map/CMap.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "client/vehicles/CTrafficManage.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/resource/Resources.h"
#include "engine/text/Label.h"
#include "engine/widgets/Tween.h"

namespace {

constexpr int kNameHeight = 88;

// Where the server has put the player, or the nearest place of the map.
Vec2 Destination(const CBasePlayer& player) {
    // The server counts y downwards and the scene upwards, so 400,300 becomes 400,-300.
    const Vec2 told{static_cast<float>(player.DestX), -static_cast<float>(player.DestY)};
    const auto map = CMap::Current();
    // Before the ground data has loaded there is nothing to compare with, and the told place is
    // taken as it is.
    if (!map || !map->CheckGroundDataLoad() || map->FrcGround().Contains(told)) return told;
    Log::Warning("COtherPlayer", "player {} is at {},{}, outside the map", player.ID(), player.DestX,
                 player.DestY);
    const Rect ground = map->FrcGround();
    // The unsigned server values can't lie left of 0 or above it, so two edges are enough. With a
    // ground that ends at 2000,-1500, the place 2100,-1600 becomes 2000,-1500.
    return {std::min(told.x, ground.right), std::max(told.y, ground.bottom)};
}

}  // namespace

void COtherPlayer::OnCreate() {
    CBasePlayer::OnCreate();
    Hum_Kind = E_HumKind::Players;
}

void COtherPlayer::OnDestroy() {
    // The panel hangs beside the figures on the map and doesn't go with this player by itself.
    if (m_NamePanel) Destroy(&m_NamePanel->Object());
    CBasePlayer::OnDestroy();
}

// --- The figure

void COtherPlayer::ShowBeside(const Cplayer& me) {
    // The wait ends even if no figure can be made below; otherwise UpdateFloatingName would go on
    // holding back the name.
    WaitsForFigure = false;
    auto figure = Role();
    // Noted before anything changes: a new figure, or one that was a shade until now, needs its
    // shadow switched on again.
    const bool isShown = figure && !figure->isShowHideBody();
    const bool isNew = !figure;
    if (isNew) {
        // The local player must have a figure by now, because the new one goes under the same
        // parent.
        const auto object = Resources::Make("Prefabs/Role", me.Role()->Object().Parent());
        if (!object) return;
        object->SetName("Players" + std::to_string(ID()));
        object->SetPosition(Destination(*this));
        figure = object->Get<CRoleAction>();
        figure->SetDirection(Direction());
    }
    if (!isDoBathinHome) figure->Object().SetActive(true);  // of a whole team in a bath only two are seen
    if (!isShown) figure->SetShadowActive(true);
    SetRole(figure);
    if (isNew) {
        // Takes the pose that DropFigure saved and leaves Stand behind, so that it serves one
        // figure and not the one after.
        const E_Pose pose = std::exchange(PoseToShow, E_Pose::Stand);
        figure->SetPose(pose == E_Pose::Walk ? E_Pose::Stand : pose);  // it has arrived
    }
    ShowFigure();  // which knows more, if he is busy
    if (isNew) {
        HomeSeats::TakeAgain(*this);
        CAutoGatherManage::ShowAgain(*this);
    }
    if (const auto body = figure->RoleSprite(); body && !body->GetAtlas() && !BodyOffId)
        Log::Warning("COtherPlayer", "there are no pictures for the body {} of player {}", Sex, ID());
    // Has to stay last, since it takes away again the shadow that was switched on above.
    if (!gGameRuleFunc::CanShowThisPlayer(this)) {  // a shade, which only the wearer of a cape sees
        figure->SetShowHideBody();
        figure->ClearHair();
        figure->ClearEquip();
        figure->SetShadowActive(false);
    }
}

void COtherPlayer::DropFigure() {
    WaitsForFigure = false;
    // Pet and mount come before the early return, so their figures go even when the player himself
    // has none.
    for (const auto& pet : {m_cGoFightNpc, FHorse})
        if (pet) pet->DropFigure();
    const auto figure = Role();
    // Leaving here keeps a PoseToShow that an earlier call has saved.
    if (!figure) return;
    // The next one goes on with what he does then. What forces a pose on him, such as a mount, does so again.
    figure->SetNowForcePose(E_Pose::None);
    PoseToShow = figure->CurrPose();
    isDoBathSpring = false;
    Destroy(&figure->Object());
}

void COtherPlayer::GetUp() {
    if (m_NamePanel) Destroy(&m_NamePanel->Object());  // the next one floats where he is then
    // In LeaveSight this runs after DropFigure and so discards the pose that was saved there.
    PoseToShow = E_Pose::Stand;
    ForgetSeat();
    ForgetBath();
    Manager<CTrafficManage>()->DelTraffic(ID());
}

void COtherPlayer::LeaveSight() {
    DropFigure();  // first, so that none of this shows
    GetUp();
    ChangeBody(0);
    Manager<CHangingNetManager>()->ReleaseHangingNetPose(ID());
    DisMountHorse();
    // Place 0 is left out; the pets that follow are counted from 1.
    for (int place = 1; place < std::ssize(aryFollowNpc); ++place) DelOneFollowNpc(place);
    // Assigns fresh values to the SceneStates part alone. Name, level and equipment belong to
    // CPlayerInfo and stay.
    static_cast<SceneStates&>(*this) = {};
    SetDirection(static_cast<uint8_t>(E_Face::Down));
}

void COtherPlayer::WalkTo(uint8_t direction, uint16_t x, uint16_t y) {
    // Keeps the lowest three bits, so the direction stays within 0 to 7; a 9 becomes 1.
    SetDirection(direction & 7);
    DestX = x;
    DestY = y;
    // A walk ends whatever pose was kept for the next figure.
    PoseToShow = E_Pose::Stand;
    if (!Role() && !m_NamePanel) return;
    const Vec2 goal = Destination(*this);
    NameLabelTo(goal);
    if (Role()) Role()->WalkTo_MapPt(goal.x, goal.y);
}

void COtherPlayer::DoUpdate(Ref<Cplayer> MainPPL) {
    CBasePlayer::DoUpdate(MainPPL);
    if (!MainPPL) return;
    // Comes before the look at the figure, because DoFollowName needs the panel that may be made
    // here, and because the panel has to go once there is a figure.
    UpdateFloatingName(*MainPPL);
    const auto figure = Role();
    if (!figure) return DoFollowName();
    // A vehicle hides its passengers after this, in every frame.
    if (m_seen.Changed(figure, QZ::isInScreen(figure->CurrDrawRC())))
        figure->DoCheckShow(QZ::MainCamRC(), false);
}

// --- The floating name

void COtherPlayer::UpdateFloatingName(const Cplayer& me) {
    const auto switches = Manager<CSystemFlagManager>();
    const auto dungeons = Manager<CDuplicationManager>();
    // In the dungeon scenes, or while there is no flag manager, names show regardless; elsewhere
    // any status but Off shows them.
    const auto wanted = [&] {
        return (dungeons && dungeons->InDmSysScene(SceneNum())) || !switches ||
               switches->GetSwitchFlagStatus(gGameSysConst::C_SystemFlag_OthersName) !=
                   gGameSysConst::C_SystemFlag_Off;
    };
    // Who watches a fight gets his figure only after it.
    const bool figureIsNear = WaitsForFigure && m_War_Style == E_WarType::War_None;
    const auto game = Manager<GameRoot>();
    const bool oldMapShows = game && game->IsChangingPlayerScene();
    // One of these reasons is enough to remove the panel, and it comes back in a later frame when
    // none is left. The test of me.Role() also guards the use of its parent below.
    if (Role() || figureIsNear || m_NoRoleFightSmoke || !m_bIaValid || !me.Role() || !IsInSceneOf(me) ||
        oldMapShows || !wanted()) {
        if (m_NamePanel) Destroy(&m_NamePanel->Object());
        return;
    }
    if (!m_NamePanel) {
        const auto object = Resources::Make("Prefabs/FloatingName", me.Role()->Object().Parent());
        if (!object) return;
        object->SetPosition(Destination(*this));
        m_NamePanel = object->Get<Panel>();
        NameLabel = object->GetBelow<Label>();
        // Forgets what the previous panel showed, or an unchanged name would not be written into
        // the new label.
        m_shownName = {};
    }
    // Grows downwards like the depth of the fight smoke, with the height added: at y -300 it is 88
    // + 300 = 388.
    m_NamePanel->SetDepth(kNameHeight - static_cast<int>(m_NamePanel->Object().Position().y));
    // Made transparent instead of destroyed, so that the panel keeps its place and goes on moving.
    m_NamePanel->SetAlpha(m_byTraOrgIdx != 0 && !m_bUseTraOrg ? 0 : 1);
    if (m_shownName.Changed(Name))
        g_Func::SetLabelShow(NameLabel, CRoleAction::NameColor(Hum_Kind) + Name.Shown());
}

void COtherPlayer::NameLabelTo(Vec2 position) {
    if (!m_NamePanel) return;
    SceneObject& name = m_NamePanel->Object();
    const float way = name.ToWorld().Vector(position - name.Position().XY()).Length();
    // Time is way divided by speed, so the name moves equally fast over any distance; twice the
    // way takes twice as long.
    name.GetOrAdd<TweenPosition>()->Run(name.Position(), position, way / CRoleAction::kWalkSpeed);
}

void COtherPlayer::DoFollowName() {
    if (!m_FollowThisObj || !m_NamePanel) return;
    const Vec2 leader = m_FollowThisObj->Position().XY();
    SceneObject& name = m_NamePanel->Object();
    // While the trail yields a next step the name walks there. Without one it stays, unless the
    // leader is too far off, and then it jumps to him.
    if (const auto step = FollowNamePos.Next(leader)) return NameLabelTo(*step);
    if (!FollowTrail::IsLost(name.Position().XY(), leader)) return;
    // A movement still running would pull the name away again from the place set next.
    Destroy(name.Get<TweenPosition>());
    name.SetPosition(leader);
}
