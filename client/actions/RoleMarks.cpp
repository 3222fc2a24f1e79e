// What a player's figure shows besides the person: guild, title and VIP marks, and what it is busy with.
#include "client/actions/CRoleAction.h"
#include "client/actions/TitlePictures.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CPlayerTitleData.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gFishingRod.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/types/gRoleConst.h"
#include "client/chars/CVIPNumberShow.h"
#include "client/chars/Cplayer.h"
#include "client/items/trade/CVenderManager.h"
#include "engine/draw/Particles.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/SpriteAnimation.h"

using namespace gRoleConst;
using g_Func::GetChildComponent, g_Func::SetGOActive;

namespace {

// The child of that name; made from the template of that name when it is first needed.
Ref<SceneObject> Extra(SceneObject& parent, std::string_view name, bool needed) {
    const auto there = parent.Child(name);
    return there || !needed ? there : QZ::InstanceGameObject(name, &parent);
}

// A title whose atlas hasn't come yet: the sprite that waits for it, and the call that tries to
// show it again.
struct AwaitedTitle {
    Ref<Sprite> picture;
    Callback show;
};
std::vector<AwaitedTitle> g_awaitedTitles;

}  // namespace

// --- Over the head

void TitlePictures::RefreshAllTitle() {
    // The list is emptied before the calls, because a title whose atlas is still missing puts
    // itself back. Adding to the list while the loop runs over it would break the loop.
    for (const AwaitedTitle& title : std::exchange(g_awaitedTitles, {})) title.show();
}

// How far the name has to rise with a rider. It is the height of the body's container, and counts
// only while this player and the one at the screen have the same War_Style; in other cases it is
// 0.
float CRoleAction::NameLift() {
    const auto container = FShowContainer();
    const bool rides = m_cPlayerSource && (m_cPlayerSource->isRiding() ||
                                           m_cPlayerSource->isTrafficTool() != E_TrafficUse::None);
    const auto me = QZ::InGamePlayer();
    return rides && container && me && me->War_Style() == m_cPlayerSource->War_Style()
               ? container->Position().y
               : 0;
}

void CRoleAction::AdjRoleNamePos() {
    // The base places the name first, as the VIP mark below is put beside it.
    CBaseRoleAction::AdjRoleNamePos();
    DoUpdateAsyncCollider();
    PlaceAutoGatherEffect();
    const auto name = LabelName();
    // The mark stands 3 beyond half the printed width: for a name 60 wide, 33 to the right of the
    // label's position.
    if (name && m_VIPShow)
        m_VIPShow->Object().SetPosition(name->Object().Position() + Vec3(name->PrintedSize().x / 2 + 3, 0));
}

void CRoleAction::SetHeadText(const std::string& name, const std::string& text) {
    // An empty text takes the label away altogether, so that it holds no place over the head.
    if (text.empty())
        DelOneTextOnHead(name);
    else
        g_Func::SetLabelShow(AddOneTextOnHead(name), text);
}

void CRoleAction::SetUpGuildName() {
    // Each takes the lowest free place, and the title stands above the guild.
    for (const char* name : {C_GuildLabelName, C_PlayerTitleName}) DelOneTextOnHead(name);
    SetHeadText(C_GuildLabelName, m_cPlayerSource ? m_cPlayerSource->ArmyGroupName.Shown() : "");
    SetPlayerTitle();
}

void CRoleAction::SetPKSign(const std::string& text) { SetHeadText(C_PKFlagLabelName, text); }

void CRoleAction::SetWaittingPKMsg(bool bIsWaittingPK) {
    if (bIsWaittingPK)
        AddOneTextOnHead(C_WaittingPKObjName);
    else
        DelOneTextOnHead(C_WaittingPKObjName);
}

// From 1 on, aIdx means one of the players in showPlayerNpc, counted from 1, so 2 is its entry 1.
// With 0 the title is that of the figure's own player. As long as the table of titles isn't
// loaded, everybody counts as having none.
void CRoleAction::SetPlayerTitle(int aIdx) {
    Ref<CPlayerInfo> player = m_cPlayerSource;
    if (const auto me = QZ::InGamePlayer(); me && aIdx > 0) player = me->showPlayerNpc.at(aIdx - 1);
    const uint8_t title = player && DataMgrs::PlayerTitleData ? player->PlayerTitle : 0;
    if (title == 0) return DelOneTextOnHead(C_PlayerTitleName);
    g_Func::SetLabelShow(AddOneTextOnHead(C_PlayerTitleName),
                         DataMgrs::PlayerTitleData->GetTitle(title, true));
    ShowTitlePicture(title);
}

// Puts the picture of a title into its label, or leaves the label as plain text. It may run again
// for the same label, with another title or after a download, so it first clears what the last run
// left.
void CRoleAction::ShowTitlePicture(uint8_t title) {
    const auto picture = GetChildComponent<Sprite>(Object().Child(C_PlayerTitleName), "Sprite");
    const auto atlases = CAtlasManager::Current();
    if (!picture || !atlases) return;
    const auto& titles = *DataMgrs::PlayerTitleData;
    const bool moves = titles.isAni(title);
    Destroy(picture->Get<SpriteAnimation>());
    SetGOActive(picture, false);
    // Drops the earlier wait of this sprite, or else an old title could appear over a newer one
    // when its atlas comes. Entries whose sprite is gone leave the list here too.
    std::erase_if(g_awaitedTitles, [&](const auto& one) { return !one.picture || one.picture == picture; });
    if (!moves && !titles.isPic(title)) return;

    // Each moving title has an atlas of its own, named after it, while the still ones share a
    // single one.
    const auto atlas =
        atlases->GetAtlas_PlayerTitle(moves ? "PlayerTitle_" + titles.GetAtlasName(title) : "PlayerTitle");
    // The sprite stays hidden until RefreshAllTitle calls this method again with the same title.
    if (!atlas)
        return g_awaitedTitles.push_back(
            {picture, Callback::To(this, &CRoleAction::ShowTitlePicture, title)});
    picture->SetAtlas(atlas);
    SetGOActive(picture, true);
    if (moves) {
        const auto animation = picture->Object().Add<SpriteAnimation>();
        animation->SetFramesPerSecond(titles.GetFPS(title));
        animation->Restart();
    } else {
        // In the shared atlas a picture is named by the title's number: title 12 is the sprite
        // "12".
        g_Func::SetspriteName(picture, std::to_string(title));
    }
    ModifyLabelPosOnHead();
}

// --- VIP

void CRoleAction::RefreshVIP() {
    const int level = m_cPlayerSource ? m_cPlayerSource->VIPLevel : 0;
    // The mark is made only for a level above 0. One that exists already is still found at level
    // 0, so that it gets the new level too.
    const auto number = Extra(Object(), "VIPNumber", level > 0);
    m_VIPShow = number ? number->Get<CVIPNumberShow>() : nullptr;
    if (!m_VIPShow) return;
    m_VIPShow->VIPType = CVIPNumberShow::Figures;
    m_VIPShow->VIPLevel = level;
    // The mark's place depends on the width of the name, so it is worked out again once m_VIPShow
    // is set.
    AdjRoleNamePos();
}

void CRoleAction::RefreshVIPLight() {
    using namespace gGameSysConst;
    const CBasePlayer* player = m_cPlayerSource.Get();
    // The light needs both a level and the player's own switch.
    if (!player || player->m_VIPLightLevel == 0 || player->ShowVIPLight != C_SystemFlag_On)
        return CloseVIPLight();
    // The object is made once and then kept; CloseVIPLight merely hides it.
    if (!m_VIPLightObj) m_VIPLightObj = QZ::InstanceGameObject(C_VIPLightName, &Object());
    // The player's element picks one of the light's particle systems: element 3 takes "Particle
    // System_03".
    if (const auto sparks =
            GetChildComponent<Particles>(m_VIPLightObj, Format("Particle System_{0:D2}", player->Element))) {
        SetGOActive(sparks, true);
        // The size grows with the level from 0.3: level 10 gives 10 * 0.02 + 0.3 = 0.5.
        sparks->SetStartSize(static_cast<float>(player->m_VIPLightLevel) * 0.02f + 0.3f);
    }
    // In a fight the light is prepared but stays hidden, and AfterFightRefreshVIP shows it
    // afterwards.
    SetGOActive(m_VIPLightObj, !QZ::IsFighting());
}

void CRoleAction::CloseVIPLight() { SetGOActive(m_VIPLightObj, false); }

void CRoleAction::AfterFightRefreshVIP() {
    if (m_cPlayerSource && m_cPlayerSource->m_VIPLightLevel &&
        m_cPlayerSource->ShowVIPLight == gGameSysConst::C_SystemFlag_On)
        SetGOActive(m_VIPLightObj, true);
}

// A mount is drawn behind its rider, and the circle behind the mount.
void CRoleAction::VIPLightOnRiding(Ref<SceneObject> parent) {
    // The refresh has to come first, as it may make the light, and makes it as a child of the
    // figure. Only then can it move to the new parent.
    RefreshVIPLight();
    if (m_VIPLightObj) m_VIPLightObj->SetParent(parent);
}

// --- What it is busy with

void CRoleAction::SetShowSmoke(bool bShow) {
    m_bIsShowSmoke = bShow;
    const auto smoke = Object().Child("FightSmoke");
    // Nothing changes when the smoke is already as wanted, which spares the figure a Refresh.
    if (!smoke || smoke->IsSelfActive() == bShow) return;
    smoke->SetActive(bShow);
    // The smoke stands in place of the body: one is hidden while the other shows.
    SetGOActive(FShowContainer(), !bShow);
    Refresh();
}

void CRoleAction::SetVenderPicActive(bool bActive, const std::string& VenderName) {
    const auto sign = Extra(Object(), "Parent_Vender", bActive);
    SetGOActive(sign, bActive);
    g_Func::SetLabelShow(GetChildComponent<Label>(sign, "VenderName"), VenderName);
    // The tap asks for the player whom the figure shows at that moment, and not for the one it has
    // now.
    if (const auto button = GetChildComponent<Button>(sign, "VenderPic"))
        button->onClick.Set(Callback::To(this, &CRoleAction::DoSendLookVender));
}

void CRoleAction::DoSendLookVender() {
    if (m_cPlayerSource) Manager<CVenderManager>()->LookAt(m_cPlayerSource->ID());
}

void CRoleAction::SetFishingRodActive(bool bActive) {
    const auto object = Extra(Object(), "FishingRod", bActive);
    SetGOActive(object, bActive);
    const auto rod = object ? object->Get<Sprite>() : nullptr;
    // A rod that is put away needs no picture or place; both are set anew when it is shown again.
    if (!rod || !bActive) return;
    const CBasePlayer* player = m_cPlayerSource.Get();
    const auto place = gFishingRod::PlaceOfRod(Direction(), player ? player->TrafficID() : 0);
    // The name joins the kind of fishing and the picture for this direction and mount: kind 2 with
    // picture 5 is "2_05-1". A figure without a player uses kind 1.
    g_Func::SetspriteName(rod, Format("{0:D}_{1:D2}-1", player ? player->FishKind : 1, place.Picture));
    // Some places leave the position open, and then the rod stays where it is.
    if (place.Position) object->SetPosition(*place.Position);
    rod->SetDepth(place.Depth);
    object->SetScale({place.Mirrored ? -1.f : 1.f, 1, 1});
}

void CRoleAction::UpdVacuumShow(bool bShow) {
    const auto container = FShowContainer();
    if (!m_cPlayerSource || !container) return;
    const auto object = Extra(*container, "Vacuum_", bShow);
    // The tool is destroyed and not just hidden, so the next showing begins from the template. It
    // belongs to the body's container and vanishes with it behind the smoke.
    if (!bShow) return Destroy(object);
    const auto tool = object ? object->Get<Sprite>() : nullptr;
    const auto atlases = CAtlasManager::Current();
    if (!tool || !atlases) return;
    // The values 0 and 1 of Sex both take the first atlas, and 2 takes the one after it.
    const int number = C_VacuumAtlasStartNum + std::max(m_cPlayerSource->Sex - 1, 0);
    tool->SetAtlas(atlases->GetAtlas_Role(number));
    tool->MakeNatural();
    // The atlas may not be on this device yet; it is then fetched for this sprite.
    if (!tool->GetAtlas()) DoAtlasDownload(tool, number, "", E_TemplateUseType::VacuumAtlas, false);
}

void CRoleAction::CreateAndShowAutoGatherEffect(bool bActive) {
    if (!m_cPlayerSource) return;
    SetGOActive(Extra(Object(), "AutoGatherEffect", bActive), bActive);
    // A new effect has no place yet. Later AdjRoleNamePos calls this again, which also catches a
    // body whose picture came afterwards.
    PlaceAutoGatherEffect();
}

// Beside the body, which may get its picture later.
void CRoleAction::PlaceAutoGatherEffect() {
    const auto effect = GetChildComponent<Sprite>(&Object(), "AutoGatherEffect");
    const auto body = RoleSprite();
    if (!effect || !body) return;
    const AtlasPicture *own = effect->PictureData(), *beside = body->PictureData();
    // Half of both widths puts the two side by side: 40 and 60 give 50. While either picture is
    // missing, the effect sits on the body itself.
    const float aside = own && beside ? static_cast<float>(own->width + beside->width) / 2 : 0;
    effect->Object().SetPosition(body->Object().Position() + Vec3(aside, 0));
}
