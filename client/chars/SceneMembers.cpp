// Who is in which scene: players come, walk, change maps and leave, and those near by get figures.
#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "client/events/CEventManage.h"
#include "client/events/NowScene.h"
#include "client/growth/CHangingNetManager.h"
#include "client/house/CUtensilManage.h"
#include "client/household/CCampManager.h"
#include "client/household/pets/CIdleNpcInHouseManager.h"
#include "client/items/CAutoGatherManage.h"
#include "client/items/CThingManage.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "client/social/friends/CFriendManager.h"

using namespace gGameRuleFunc;

namespace {

// The count starts anew with each DoUpdate and is shared with calls that come between two updates.
// With ten players waiting and no other calls, the figures come in three frames: 4, 4 and 2.
constexpr int kFiguresPerFrame = 4;
constexpr uint16_t kHouseMap = 10000;
constexpr int kMarksToReport[] = {52, 53, 54};  // with any of them the server hears of each change of map

// With a cape of his own the player sees the shades of all the others.
bool IsSeenBy(const Cplayer& me, Ref<COtherPlayer> player) {
    // DestroyNoNeedOtherPlayer asks CanShowThisPlayer alone, without the cape. A change in one of
    // the two tests has to be weighed against the other.
    return CanShowThisPlayer(player) || me.IsEquipedShowBodyCape();
}

}  // namespace

void CHumManage::OnCreate() {
    // Dropping comes first. The other way round, a player with the cape would lose the shades that
    // had just been added for him.
    const auto switched = [this](int flag) {
        if (flag != gGameSysConst::C_SystemFlag_OthersPlayer) return;
        DestroyNoNeedOtherPlayer();
        AddOtherPlayersAllToScene();
    };
    if (const auto switches = Manager<CSystemFlagManager>())
        switches->onChange.Add(Action<int>::Do(this, switched));
}

void CHumManage::DoUpdate() {
    m_figuresMade = 0;
    if (!m_Player) return;
    m_Player->DoUpdate(m_Player);
    for (const auto& [id, player] : OtherPlayers) {
        // The call clears the mark and sets it again if the figure still can't be made, so a
        // waiting player is tried once a frame until he gets one or no longer qualifies.
        if (player->WaitsForFigure) AddOtherPlayersToScene(player);
        player->DoUpdate(m_Player);
    }
}

// --- Figures

std::vector<Ref<COtherPlayer>> CHumManage::PlayersInScene() const {
    // The list is a copy, and it leaves out records whose m_bIaValid is off, even if their scene
    // number still matches.
    std::vector<Ref<COtherPlayer>> here;
    for (const auto& [id, player] : OtherPlayers)
        if (m_Player && player->m_bIaValid && player->IsInSceneOf(*m_Player)) here.push_back(player);
    return here;
}

void CHumManage::AddOtherPlayersToScene(Ref<COtherPlayer> Players) {
    if (!Players) return;
    // Cleared before the tests, so that one who has left the scene or may not be shown stops
    // waiting. Only the branch for a fight or a used-up frame sets it again.
    Players->WaitsForFigure = false;
    if (!m_Player || !m_Player->Role() || !Players->IsInSceneOf(*m_Player) || !IsSeenBy(*m_Player, Players))
        return;
    // The map that still shows is the one before.
    if (Manager<GameRoot>()->IsChangingPlayerScene()) return;
    const bool fights = Players->War_Style() != E_WarType::War_None;
    // A figure that exists is only shown again and doesn't count towards the limit of the frame.
    // In a fight it is left as it is.
    if (Players->Role()) {
        if (!fights) Players->ShowBeside(*m_Player);
    } else if (fights || m_figuresMade >= kFiguresPerFrame) {
        // DoUpdate comes back to him in the next frame, and goes on doing so for as long as the
        // fight lasts.
        Players->WaitsForFigure = true;
    } else {
        ++m_figuresMade;
        Players->ShowBeside(*m_Player);
    }
}

void CHumManage::AddOtherPlayersAllToScene() {
    for (const auto& player : PlayersInScene()) AddOtherPlayersToScene(player);
    RefreshAllPlayersFollowTarget();
}

void CHumManage::RefreshAllPlayersFollowTarget() {
    for (const auto& [id, player] : OtherPlayers)
        if (player) player->RefreshFollowTarget();
    if (m_Player) m_Player->RefreshFollowTarget();
}

void CHumManage::DestroyNoNeedOtherPlayer() {
    // Only the figure goes. The record stays in OtherPlayers, from which AddOtherPlayersAllToScene
    // can give him a new one.
    for (const auto& [id, player] : OtherPlayers)
        if (player->Role() && !CanShowThisPlayer(player)) player->DropFigure();
}

void CHumManage::HideAllOtherPlayer() {
    for (const auto& [id, player] : OtherPlayers) g_Func::SetGOActive(player->Role(), false);
}

void CHumManage::ClearAllOtherPlayersNoValidOnChangeScene() {
    // The records are kept but no longer count as present: PlayersInScene passes over them until
    // something like ChangeOthersMap marks them valid again. Without a wait, DoUpdate doesn't make
    // figures for them either.
    for (const auto& [id, player] : OtherPlayers) player->m_bIaValid = player->WaitsForFigure = false;
}

// --- Walking and leaving

void CHumManage::RevOthetPlayersWalk(PacketReader& in) {
    const int id = in.Read<int32_t>();
    const auto player = FindOther(id);
    // Five bytes must follow the id: one for the direction and two each for x and y. The own
    // player isn't looked for among the others, so his walk is dropped without a line in the log.
    if (!player || in.Left() < 5) {
        if (!m_Player || id != m_Player->ID())
            Log::Info("CHumManage", "the walk of player {} is dropped", id);
        return;
    }
    const auto direction = in.Read<uint8_t>();
    const auto x = in.Read<uint16_t>(), y = in.Read<uint16_t>();
    if (player->mSitHomeIdx) player->UnsitInHome();
    player->WalkTo(direction, x, y);
}

void CHumManage::OtherPlayerLogOut(PacketReader& in) {
    const int id = in.Read<int32_t>();
    if (const auto player = FindOther(id)) {
        player->LeaveSight();  // or he would come back to what he did, and leave his seat as if it were taken
        Destroy(player);
    }
    // Done for an unknown id too, so that neither list keeps a number whose player is gone.
    OtherPlayers.erase(id);
    std::erase(OtherPlayersID, id);
    Manager<CFriendManager>()->RefreshOneRecommandID(id);
}

// --- Changing maps

struct CHumManage::Destination {
    uint16_t scene, x, y;
    uint8_t floor = 0;
    // Empty when the message doesn't tell the size, which is not the same as a size of 0.
    std::optional<uint8_t> houseSize;
};

// Copies of a scene, houses and dungeons have the map of another one.
uint16_t CHumManage::MapOf(uint16_t scene, uint8_t floor) {
    // Ten copies share one map: 10011 to 10020 have 10001, 10025 has 10002 since 14 / 10 is 1, and
    // 10040 has 10003.
    if (scene >= 10011 && scene <= 10040) return static_cast<uint16_t>(10001 + (scene - 10011) / 10);
    if (IsFurSysSceneNum(scene)) {
        if (IsFurNormalFloor(floor)) return kHouseMap;
        // For a special floor the function gives the number of its map, and 0 for any other floor,
        // which then keeps the number of the scene.
        return IsFurSpecFloor(floor) ? IsFurSpecFloor(floor) : scene;
    }
    const auto dungeons = Manager<CDuplicationManager>();
    return dungeons && dungeons->InDmSysScene(scene) ? dungeons->GetDmSceneToEveNo(scene) : scene;
}

void CHumManage::ChangeMap(PacketReader& in) {
    // Ten bytes are the id and three numbers of two bytes: scene, x and y.
    if (!m_Player || in.Left() < 10) return Log::Warning("CHumManage", "a change of map is cut short");
    const int id = in.Read<int32_t>();
    // The braces matter: they make the three reads run from left to right, as the fields lie in
    // the message. Arguments of an ordinary call would have no such order.
    Destination to{in.Read<uint16_t>(), in.Read<uint16_t>(), in.Read<uint16_t>()};
    // In the short form little more than the floor is left. With three bytes left, two are skipped
    // and the third is the floor; with four, the last one is the size of the house.
    const bool longForm = in.Left() > 2;
    if (longForm) in.Skip(2);
    to.floor = in.Read<uint8_t>();
    if (longForm && !in.AtEnd()) to.houseSize = in.Read<uint8_t>();
    if (id == m_Player->ID())
        ChangeOwnMap(to);
    else if (const auto player = FindOther(id))
        ChangeOthersMap(player, to);
}

void CHumManage::ChangeOwnMap(const Destination& to) {
    CThingManage::KeepAll();  // a ticket that lasts is good for the next journey
    Cplayer& me = *m_Player;
    // Worked out before the scene and floor are overwritten below. Another floor of the same house
    // doesn't count as staying, since it can have another map.
    const bool stays = to.scene == me.SceneNum() && to.floor == me.NowFloorIdx;
    // Asks for the scene alone, so going to another floor of the same house leaves furniture, idle
    // NPCs and camps as they are.
    if (to.scene != me.SceneNum()) {
        CUtensilManage::Leave();
        Manager<CIdleNpcInHouseManager>()->Clear();
        Manager<CCampManager>()->ClearAll();
    }
    Manager<CHangingNetManager>()->ClearUseHangingNetPIDList();
    Manager<CAutoGatherManage>()->ClearWaittingShowAutoGatherEffectList();
    me.SetSceneNum(to.scene);
    me.DestX = to.x;
    me.DestY = to.y;
    // The new scene and floor have to be set before the loop, which compares the others with where
    // the player is going and not with where he was.
    me.NowFloorIdx = to.floor;
    // Who is there now, the server tells on arrival; what it said at the last visit is out of date.
    for (const auto& [id, player] : OtherPlayers)
        if (!stays && player->IsInSceneOf(me)) {
            // With scene 0 an old record no longer matches the destination, and the player is
            // shown there only after a message has placed him anew.
            player->SetSceneNum(0);
            player->DestX = player->DestY = 0;
            player->LeaveSight();
        }
    me.DataSceneNum = MapOf(to.scene, to.floor);
    me.m_IsShowHum = false;
    if (me.m_cGoFightNpc) me.m_cGoFightNpc->ClearFollowTargetPos();
    if (std::ranges::any_of(kMarksToReport, [this](int mark) { return DetectBitMission(mark); }))
        Manager<CConnect>()->SedMessage(24, 5);
    const auto house = Manager<CUtensilManage>();
    // Without a size in the message, a floor other than 0 counts as size 1, and floor 0 gets back
    // the last size told. After a 3, going to floor 1 gives 1 and coming back gives 3.
    if (to.houseSize)
        house->HomeSceneSize = house->OldHomeSceneSize = *to.houseSize;
    else
        house->HomeSceneSize = to.floor ? 1 : house->OldHomeSceneSize;
    me.ForgetSeat();
    me.ForgetBath();
    if (me.m_bisAutoGather) me.DisAutoGather();
    // On the same map the player is simply moved. Otherwise GameRoot changes the scene, and until
    // that is done AddOtherPlayersToScene makes no figures.
    if (stays) {
        me.SetMapXY({to.x, to.y}, true);
    } else {
        NowScene::ForgetUnreached();
        Manager<GameRoot>()->StartChangePlayerGameScene();
    }
    Manager<CEventManage>()->OnTravel();
}

void CHumManage::ChangeOthersMap(Ref<COtherPlayer> player, const Destination& to) {
    // Compared before the fields are overwritten. One who stays only gets up, while one who goes
    // elsewhere loses all that was known of him by sight.
    const bool stays = to.scene == player->SceneNum() && to.floor == player->NowFloorIdx;
    stays ? player->GetUp() : player->LeaveSight();
    player->SetSceneNum(to.scene);
    player->DestX = to.x;
    player->DestY = to.y;
    player->NowFloorIdx = to.floor;
    // Set even if he went to another scene, as the message has just told where he is.
    player->m_bIaValid = true;
    if (!player->IsInSceneOf(*m_Player)) return;
    player->SetMapXY({to.x, to.y});
    // In a scene with IsDupMis he is placed in the record but gets no figure from here.
    if (!DataMgrs::SceneData->FindOne(to.scene).IsDupMis) AddOtherPlayersToScene(player);
}

void CHumManage::DoChangeScene(uint16_t wSceneNum, uint16_t wMapX, uint16_t wMapY) {
    if (!m_Player) return;
    const bool stays = wSceneNum == m_Player->SceneNum();
    m_Player->SetSceneNum(wSceneNum);
    // The floor isn't part of this call, so the map is found with the one the player is on.
    // Whether he stays is judged by the scene alone, unlike in ChangeOwnMap.
    m_Player->DataSceneNum = MapOf(wSceneNum, m_Player->NowFloorIdx);
    m_Player->DestX = wMapX;
    m_Player->DestY = wMapY;
    if (stays)
        m_Player->SetMapXY({wMapX, wMapY}, true);
    else
        Manager<GameRoot>()->StartChangePlayerGameScene();
}
