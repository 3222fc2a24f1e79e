/*
 * Builds and draws the figure of an NPC or pet: body, weapon, name and shadow. BeforeStartSet or
 * UpdateFNPCInfo takes the numbers of its pictures from the tables, and the loading methods turn
 * these into atlases, at once or through a download that ends in AfterAtlasDownloadDo. Both ways
 * meet in BodyChanged and WeaponChanged. The wanted direction and the forced frame are stored
 * apart from what is drawn, so they can be applied again whenever pose or picture changes. In each
 * late frame the figure moves first, then its depth is set, and the weapon follows the body.
 */
#include "client/actions/CNpcAction.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleTriggerCtrl.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/types/E_Face.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gRoleConst.h"
#include "client/chars/Cplayer.h"
#include "client/chars/TMapNpc.h"
#include "client/events/cutscene/CMovieObjDataManager.h"
#include "client/items/CItemAniManager.h"
#include "client/items/TEquip.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Collider.h"
#include "engine/widgets/SpriteAnimation.h"

static const TypeName<CNpcAction> kName;

namespace {

// Stands in for the table's colours when the shader recolours the body, and for a weapon that
// isn't there in the wanted colours.
const std::string kNeutralColors(36, '4');
enum E_ShadowSize { kNormalShadow, kBigShadow, kNoShadow };
// What COneNpcData::NpcKind says about the directions of a figure.
enum Faces { kUpOrDown = 3, kStandsDiagonal = 5, kFront = 6 };

bool Is(uint8_t kind, NpcKind other) { return kind == static_cast<uint8_t>(other); }
// Even directions go to the next odd one: 4 becomes 5, while 5 stays.
int Diagonal(int direction) { return direction | 1; }
// Keeps the bit of 4 alone: 0 to 3 become 0, 4 to 7 become 4.
int UpOrDown(int direction) { return direction & 4; }

// Pictures stand on their lower edge, which lies so far below the feet.
float BelowFeet(int side) { return side > 128 ? -100 : -32; }

// A hue code holds the numbers of the shader in four bits each. The copy takes the place of `own`.
void Recolor(Ref<Sprite> sprite, int32_t code, Ref<Atlas>& own) {
    if (code == 0 || !sprite || !sprite->GetAtlas()) return;
    // The new copy is made before the old one is destroyed. The shader is then set on this copy
    // and not on the atlas it was made from.
    Destroy(std::exchange(own, CDupFunc::DuplicateAtlasAndMat(sprite)));
    Material& material = *own->GetMaterial();
    material.SetShader("Unlit/Transparent Colored ChangeHSV2");
    // Unsigned, so that a negative code is shifted with zeros coming in from the left.
    auto bits = static_cast<uint32_t>(code);
    // Takes the lowest four bits first: 0x21 gives 1 for _HueFrom and 2 for _HueTo. The order of
    // the names below is thus part of the format.
    const auto next = [&] { return static_cast<float>(std::exchange(bits, bits >> 4) & 15); };
    for (const char* hue : {"_HueFrom", "_HueTo", "_HueFrom2", "_HueTo2", "_HueFrom3", "_HueTo3"})
        material.SetFloat(hue, next());
    // The last two of the eight numbers are tenths: 10 means 1.0, and 15, the highest, means 1.5.
    for (const char* factor : {"_SatTo", "_ValTo"}) material.SetFloat(factor, next() / 10);
}

}  // namespace

// --- Setting up

void CNpcAction::Describe(Description<CNpcAction>& type) { type.Base<CBaseRoleAction>(); }

Ref<CNpcAction> CNpcAction::GetShowNpc(Ref<TBaseNpc> cNpcInfoSource, int iIndex, int iNpcID,
                                       uint16_t wPetModelingID, Ref<SceneObject> oParent,
                                       bool bNeedClickTrigger, const std::string& strNpcObjName,
                                       const GivenName& strShowRoleName) {
    auto object = oParent ? oParent->Child(strNpcObjName) : World::Find(strNpcObjName);
    if (!object && oParent) object = QZ::InstanceGameObject("BaseNpc", oParent);
    if (!object) return nullptr;
    object->SetName(strNpcObjName);
    const auto figure = object->GetOrAdd<CNpcAction>();
    // Done for a figure that was found as well as for a new one, so a name can be used again for
    // another NPC.
    figure->BeforeStartSet(cNpcInfoSource, iIndex, iNpcID, wPetModelingID, bNeedClickTrigger,
                           strShowRoleName);
    figure->HideBubbleMsg();
    return figure;
}

void CNpcAction::BeforeStartSet(Ref<TBaseNpc> cNpcInfoSource, int iInAryIdx, int iNpcID,
                                uint16_t wPetModelingID, bool bNeedBaseClick,
                                const GivenName& strShowRoleName) {
    FNpcSource = cNpcInfoSource;
    if (FNpcSource) FNpcSource->m_wModelingID = wPetModelingID;
    m_iInArrayIndex = iInAryIdx;
    m_bNeedClickEvent = bNeedBaseClick;
    // Must come first: what follows needs the numbers and the kind that it sets.
    TakeLook(iNpcID, wPetModelingID);

    const CNpcDataManager& table = *DataMgrs::NpcData;
    // Weapon, shadow and whether the name shows go by the look; the name itself goes by the NPC.
    // Number 100 with the look of 200 is called as 100 is, but holds the weapon of 200.
    m_wWeaponPicNum = table.GetWeaponPicNum(PetModelingID());
    const bool isPicture = Is(m_eKind, NpcKind::Npc_AniPic) || Is(m_eKind, NpcKind::Npc_Pic) ||
                           Is(m_eKind, NpcKind::Npc_Entrace);
    m_eShadowSize = isPicture ? uint8_t{kNoShadow} : table.GetShadowSize(PetModelingID());
    if (m_eShadowSize == kNoShadow) SetShadowActive(false);
    SetRoleName(strShowRoleName.empty() ? GivenName::OfTable(table.GetName(m_wNpcID)) : strShowRoleName,
                E_HumKind::MapNpc);
    SetNameShow(!table.IsNoShowName(PetModelingID()));
}

void CNpcAction::TakeLook(int iNpcID, uint16_t wPetModelingID) {
    // Read before the numbers are overwritten, to tell below whether the look has changed.
    const uint16_t before = PetModelingID();
    m_wNpcID = static_cast<uint16_t>(iNpcID);
    m_wPetModelingID = wPetModelingID;
    const COneNpcData& look = DataMgrs::NpcData->FindOne(PetModelingID());
    m_wBodyPicNum = look.GRole;
    FJmaWH = look.SizeKind == static_cast<uint8_t>(E_JmaPicSize::_128) ? 128 : 256;
    m_scaleCode = look.VisibleKind;
    SetColorTable(PetModelingID());
    // The kind goes by the NPC itself, unlike the pictures, which go by its look.
    m_eKind = DataMgrs::NpcData->GetKind(m_wNpcID);
    // With the same look the picture stays. Otherwise the pending download is cancelled, lest it
    // bring the old look, and the empty atlas makes FollowNpcCheckShow load again.
    if (const auto body = RoleSprite(); body && before != PetModelingID()) {
        CancelDownload(body);
        body->SetAtlas(nullptr);
    }
    SetHandLightOnFNPC();
}

void CNpcAction::UpdateFNPCInfo(int iNpcID, uint16_t wPetModelingID, int iWeapon, std::string_view strColor) {
    TakeLook(iNpcID, wPetModelingID);
    // Set before the loading, which reads it; 0 empties the weapon's sprite and hides it.
    m_wWeaponPicNum = static_cast<uint16_t>(iWeapon);
    ItemFormFNpcCheckShow(strColor);
    NpcWeaponShowStatus(m_wWeaponPicNum != 0);
}

void CNpcAction::SetHandLightOnFNPC() {
    const auto animations = Manager<CItemAniManager>();
    if (!animations) return;
    // Cleared first, or the light of the former look would remain beside the new one.
    animations->ClearItemAni(CItemAniManager::kHandLight, &Object());
    animations->AddHandLight(PetModelingID(), &Object());
}

void CNpcAction::OnStart() {
    CBaseRoleAction::OnStart();
    CheckTrigAndLoad();
    if (GetMapNpc()) DoCheckShow(QZ::MainCamRC(), true);
}

void CNpcAction::CheckTrigAndLoad() {
    const auto me = QZ::InGamePlayer();
    if (!RoleSprite() || (me && me->bIsBridal)) return;
    auto target = Get<CRoleTriggerCtrl>();
    if (!m_bNeedClickEvent) return Destroy(target);
    // A trigger that exists already has its callback; adding it again would be one too many.
    if (target) return;
    target = Object().Add<CRoleTriggerCtrl>();
    target->SetMainSprite(RoleSprite());
    target->AddTrigger(E_TriggerAddType::onClick, Callback::To(this, &CNpcAction::OnClickMe));
    if (m_wBodyPicNum && GetMapNpc()) target->TakeTapsAtOnce();
}

void CNpcAction::OnDestroy() {
    // The recoloured copies are owned by this figure, so they go with it.
    Destroy(m_ownBody);
    Destroy(m_ownWeapon);
}

// Null without a record or with one of another type, so callers test the result. The same holds
// for GetMapNpc.
Ref<CFollowNpc> CNpcAction::GetFollowNpc() const { return dynamic_cast<CFollowNpc*>(FNpcSource.Get()); }
Ref<TMapNpc> CNpcAction::GetMapNpc() const { return dynamic_cast<TMapNpc*>(FNpcSource.Get()); }
Ref<CBasePlayer> CNpcAction::GetMyMaster() const {
    const auto pet = GetFollowNpc();
    return pet ? pet->MyMaster() : nullptr;
}

// --- The body

void CNpcAction::SetColorTable(int iNpcID) { m_strColorTable = DataMgrs::NpcData->GetColorTable(iNpcID); }

bool CNpcAction::LoadBodyPic(bool bDownload) {
    const auto body = RoleSprite();
    const auto atlases = CAtlasManager::Current();
    if (!body) return false;
    // With no number or no atlas manager there is nothing to load; it just reports whether a
    // picture is there.
    if (m_wBodyPicNum == 0 || !atlases) return bool(body->GetAtlas());
    // The shader will give this body its hues, so the colours of the table are replaced, also for
    // the download.
    if (DataMgrs::NpcData->FindOne(PetModelingID()).SpareInt1) m_strColorTable = kNeutralColors;
    body->SetAtlas(atlases->GetAtlas_Npc(m_wBodyPicNum, m_strColorTable));
    if (body->GetAtlas())
        BodyChanged();
    else if (bDownload)
        DoAtlasDownload(body, m_wBodyPicNum, m_strColorTable, E_TemplateUseType::NpcAtlas, true);
    // Size, place and shadow are set even while the picture is still on its way.
    ManualCheckBodySprite();
    SetShadowActive(m_eShadowSize != kNoShadow);
    SetShadowKind(m_eShadowSize == kBigShadow);
    return bool(body->GetAtlas());
}

void CNpcAction::BodyChanged() {
    Recolor(RoleSprite(), DataMgrs::NpcData->FindOne(PetModelingID()).SpareInt1, m_ownBody);
    // Which directions are drawn can be checked only now that the atlas is there, so the wanted
    // one is tried again.
    SetDirection(m_wantedDirection);
    Show();  // at once, since those who asked measure the picture
    Refresh();
}

void CNpcAction::ManualCheckBodySprite() {
    const auto body = RoleSprite();
    if (!body) return;
    GetOneSpriteToMakePixelPerfect();
    // Code 1 is an exception and doubles the size; others are added as hundredths: 0 gives 1, 50
    // gives 1.5.
    const float scale = m_scaleCode == 1 ? 2 : 1 + 0.01f * m_scaleCode;
    SceneObject& object = body->Object();
    object.SetScale({scale, scale, 1});
    // The offset grows with the scale, which keeps the feet in place: a 256 picture at scale 2
    // lies at -200.
    object.SetPosition({object.Position().x, BelowFeet(FJmaWH) * scale, object.Position().z});
}

float CNpcAction::FeeLocalHeight() {
    const AtlasPicture* picture = RoleSprite() ? RoleSprite()->PictureData() : nullptr;
    return picture ? static_cast<float>(picture->height + picture->marginBottom) : 0;
}

float CNpcAction::FeetToBodyLocalHeight() {
    const float height = FeeLocalHeight();
    // With a height of 160 and the body at -32 this gives 104. Without a picture it is 0.
    return height > 0 ? height - 24 + RoleSprite()->Object().Position().y : 0;
}

void CNpcAction::CloneBodySpriteTo(Ref<Sprite> cTarget, E_Pose eTarPose, E_Face eTarFace) {
    const auto body = RoleSprite();
    if (!body || !cTarget) return;
    cTarget->SetAtlas(body->GetAtlas());
    g_Func::SetspriteName(cTarget, body->Picture());
    CommSetSpriteAnim(cTarget->Object().GetOrAdd<SpriteAnimation>(), eTarPose, static_cast<int>(eTarFace));
}

void CNpcAction::AfterAtlasDownloadDo(Ref<Sprite> sprite, E_TemplateUseType) {
    if (sprite == m_WeaponShowSprite) return WeaponChanged();
    if (sprite != RoleSprite()) return;
    // The kept pose goes first, because BodyChanged chooses direction and picture for the current
    // pose.
    if (const auto npc = GetMapNpc()) npc->ApplyKeptPose();
    BodyChanged();
}

// --- The weapon

void CNpcAction::LoadWeaponPic(bool bDownload, std::string_view strColor, bool bCheckDelete) {
    auto& weapon = m_WeaponShowSprite;
    if (m_wWeaponPicNum == 0) {
        if (!weapon) return;
        // Cancelled first, or a late download would put a weapon back into the empty hand.
        CancelDownload(weapon);
        weapon->SetAtlas(nullptr);
        if (bCheckDelete) Destroy(&weapon->Object());
        return;
    }
    const auto atlases = CAtlasManager::Current();
    if (!atlases) return;
    if (!weapon) {
        // Made with the first weapon. It is a child of the figure, so it moves along, and lies one
        // step in front of the body.
        weapon = SceneObject::Create("Equip_Hand", &Object())->Add<Sprite>();
        weapon->SetPivot(Pivot::Bottom);
        if (RoleSprite()) weapon->SetDepth(RoleSprite()->Depth() + 1);
    }
    weapon->SetColor(m_DefaultWeaponColor);
    weapon->SetAtlas(atlases->GetAtlas_Equip(m_wWeaponPicNum, strColor));
    // A neutral weapon that is already there is preferred to waiting for the right colours.
    if (!weapon->GetAtlas()) weapon->SetAtlas(atlases->GetAtlas_Equip(m_wWeaponPicNum, kNeutralColors));
    // When both are missing the wanted colours are fetched, or the neutral ones if none were
    // named; WeaponChanged then follows from AfterAtlasDownloadDo.
    if (weapon->GetAtlas())
        WeaponChanged();
    else if (bDownload)
        DoAtlasDownload(weapon, m_wWeaponPicNum, strColor.empty() ? kNeutralColors : strColor,
                        E_TemplateUseType::NpcWeapon, true);
}

void CNpcAction::WeaponChanged() {
    NpcWeaponShowStatus(true);
    CheckWeaponHSV(0);
}

void CNpcAction::CheckWeaponHSV(uint16_t wWeaponID) {
    constexpr int kHand = 3;
    // For a figure that is no pet 0 stays 0, and the weapon keeps its colours.
    if (const auto pet = GetFollowNpc(); wWeaponID == 0 && pet && pet->Equips[kHand])
        wWeaponID = pet->Equips[kHand]->ShowID();
    if (wWeaponID)
        Recolor(m_WeaponShowSprite, DataMgrs::ItemData->GetOneItem(wWeaponID).SpareInt1, m_ownWeapon);
}

// Its pictures are named like those of the body. Only pets carry it about.
void CNpcAction::ShowWeapon() {
    if (!m_WeaponShowSprite || !RoleSprite()) return;
    const bool drawn = GetFollowNpc() || (CurrPose() != E_Pose::Walk && CurrPose() != E_Pose::Stand);
    g_Func::SetspriteName(m_WeaponShowSprite, drawn ? RoleSprite()->Picture() : "");
    // Placed anew with each call, as pictures differ in height: one of 256 goes to -100, one of
    // 128 to -32.
    if (const AtlasPicture* picture = m_WeaponShowSprite->PictureData())
        m_WeaponShowSprite->Object().SetPosition({0, BelowFeet(picture->FullHeight()), 0});
}

void CNpcAction::SetDefaultWeaponColor(Color tint) {
    // Kept as well as applied, since LoadWeaponPic gives it to a sprite that is made later.
    m_DefaultWeaponColor = tint;
    if (m_WeaponShowSprite) m_WeaponShowSprite->SetColor(tint);
}

void CNpcAction::NpcWeaponShowStatus(bool bVisible) { g_Func::SetGOActive(m_WeaponShowSprite, bVisible); }

// --- Loading on demand

void CNpcAction::FollowNpcCheckShow() {
    if (RoleSprite() && !RoleSprite()->GetAtlas()) LoadBodyPic(true);
    // A pet carries what it holds and not what others of its kind do, so its weapon is there already.
    if (m_WeaponShowSprite ? !m_WeaponShowSprite->GetAtlas() : !GetFollowNpc())
        LoadWeaponPic(true, m_weaponColors, true);
}

void CNpcAction::ItemFormFNpcCheckShow(std::string_view strColor) {
    // Kept for FollowNpcCheckShow, which may have to load the weapon later without being told the
    // colours.
    m_weaponColors = strColor;
    LoadBodyPic(true);
    LoadWeaponPic(true, strColor, false);
}

void CNpcAction::MovieNpcShow() {
    FollowNpcCheckShow();
    NpcWeaponShowStatus(true);
    // In the other states the object is left as it is; a cut-scene doesn't bring a hidden actor
    // back by loading it.
    if (m_eShowStatus == E_ShowState::Visible || m_eShowStatus == E_ShowState::TimeVisible)
        MyObjSetActive(true);
}

void CNpcAction::DoCheckShow(const Rect& rScreenAvailable, bool bLoad) {
    m_bSeen = CurrDrawRC().Overlaps(rScreenAvailable);
    if (m_bSeen) FollowNpcCheckShow();
    // A seen figure always gets alpha 1. An unseen one is made transparent only if `bLoad` is
    // false and no event moves it, so the calls from OnStart and OnMoved can reveal but not hide.
    if (MyPanel() && (m_bSeen || !(bLoad || m_bEventMove))) MyPanel()->SetAlpha(m_bSeen ? 1 : 0);
}

// The map asks only when the view moves, but people also walk into it.
void CNpcAction::OnMoved() {
    if (!m_bSeen && GetMapNpc()) DoCheckShow(QZ::MainCamRC(), true);
}

// --- Shown or hidden

void CNpcAction::SetShowStatus(E_ShowState state) {
    m_eShowStatus = state;
    // A lasting state ends the wait, or the timer could still fire in a later timed state. Timed
    // states leave it running, so SetNeedWaitTime may come before or after.
    if (state == E_ShowState::Visible || state == E_ShowState::Hide)
        CancelDelayed(&CNpcAction::EndTimedState);
    // None is recorded but leaves the object as active as it was.
    if (state != E_ShowState::None) MyObjSetActive(!IsHidden(state));
}

void CNpcAction::SetNeedWaitTime(float milliseconds) {
    // A new wait replaces the old one. With 0 or less there is none, and a timed state then lasts
    // until another is set.
    CancelDelayed(&CNpcAction::EndTimedState);
    if (milliseconds > 0) Delay(milliseconds / 1000, &CNpcAction::EndTimedState);
}

void CNpcAction::EndTimedState() {
    if (m_eShowStatus == E_ShowState::TimeHide)
        SetShowStatus(E_ShowState::Visible);
    else if (m_eShowStatus == E_ShowState::TimeVisible)
        SetShowStatus(E_ShowState::Hide);
}

void CNpcAction::MyObjSetActive(bool bActive) {
    Object().SetActive(bActive);
    // Hiding breaks off an event move.
    if (!bActive && m_bEventMove) EndEventMove();
}

// --- Poses, frames and directions

void CNpcAction::SetPose(E_Pose ePose) {
    CancelDelayed(&CNpcAction::FinishDo);  // or it would still stand up from this one
    CBaseRoleAction::SetPose(ePose);
    // After the base has changed the pose, since the choice of direction depends on CurrPose.
    SetDirection(m_wantedDirection);
    ClearSpecialStep();
    // A forced frame outlasts the change of pose and is applied to the new one.
    if (m_byForceStep != kNoStep) SetForceStep(m_byForceStep);
}

void CNpcAction::SetForceStep(uint8_t step) {
    constexpr double C_SpriteChangeCD = 0.2;
    // Frames count from 1, so 0 becomes 1; kNoStep, being 255, passes unchanged.
    m_byForceStep = std::max<uint8_t>(step, 1);
    Refresh();
    ClearSpecialStep();
    if (step == kNoStep) return;
    const auto npc = GetMapNpc();
    const bool falls =
        !QZ::IsFighting() && !CMovieObjDataManager::IsMoviePlaying() && !(npc && npc->UseAssignedStep());
    // Lying down takes two frames: after 0.2 seconds LieStill asks for frame 2, and as that isn't
    // 1 no further delay begins. Fights, cut-scenes and assigned frames are left out.
    if (falls && CurrPose() == E_Pose::Lie && m_byForceStep == 1)
        Delay(C_SpriteChangeCD, &CNpcAction::LieStill);
    // An entrance that stands open lets taps through to the ground behind it.
    if (npc && Is(npc->DBKind, NpcKind::Npc_Entrace))
        Object().GetOrAdd<Collider>()->SetEnabled(m_byForceStep == 1);
}

void CNpcAction::Show() {
    CBaseRoleAction::Show();
    if (m_byForceStep == kNoStep || !RoleSprite()) return;
    // After the base, which would otherwise put its own frame over this one. The name is the
    // prefix of the animation with the forced number behind it.
    SpriteAnim()->Pause();
    g_Func::SetspriteName(RoleSprite(), SpriteAnim()->Prefix() + std::to_string(m_byForceStep));
}

void CNpcAction::SetDirection(int direction) {
    // Wraps round, so 8 becomes 0 and -1 becomes 7. The wish is stored, not the direction shown,
    // so a later pose or picture may come closer to it.
    m_wantedDirection = direction & 7;
    const int shown = NpcKindFixDirection(m_wantedDirection);
    CBaseRoleAction::SetDirection(CurrPose() == E_Pose::Sit ? Diagonal(shown) : shown);
}

int CNpcAction::NpcKindFixDirection(int direction) {
    if (!FNpcSource) return direction;
    const int faces = DataMgrs::NpcData->GetNpcKind(FNpcSource->ID);
    if (faces == kStandsDiagonal && CurrPose() == E_Pose::Stand) direction = Diagonal(direction);
    if (faces == kUpOrDown) direction = UpOrDown(direction);
    // Returned without asking whether it is drawn.
    if (faces == kFront && direction == 4 && DataMgrs::NpcData->IsForceStep(FNpcSource->ID)) return direction;

    const auto drawn = [&](int other) { return CheckCanChangePose(CurrPose(), static_cast<uint8_t>(other)); };
    // Without an atlas nothing can be checked, so the direction passes as it is; BodyChanged asks
    // again later.
    if (!RoleSprite() || !RoleSprite()->GetAtlas() || is2WayPose(CurrPose()) || drawn(direction))
        return direction;
    std::vector<int> found;
    for (int other = 0; other < 8; ++other)
        if (drawn(other)) found.push_back(other);
    // The number of drawn directions decides: with four, 2 becomes 3; with two, 6 becomes 4; with
    // one, that one is taken. Other counts leave the direction alone.
    if (found.size() == 4) return Diagonal(direction);
    if (found.size() == 2) return UpOrDown(direction);
    return found.size() == 1 ? found[0] : direction;
}

void CNpcAction::OnLateFrame() {
    if (!isStopMove && !m_bEventMove) {
        // Own motion runs first: if it clears m_bIsArrived, the walk begins in this same frame.
        if (m_bIsArrived) StepOwnMotion();
        if (!m_bIsArrived) StepToTarget();
        // The step may have ended the object, so nothing more is done with it.
        if (Object().Ending()) return;
    }
    CBaseRoleAction::OnLateFrame();
    constexpr int kEntranceBehind = 70;
    // Entrances lie behind what stands at the same spot, but not below depth 2: 200 becomes 130,
    // 50 becomes 2.
    if (bUpdateDepth && Is(m_eKind, NpcKind::Npc_Entrace))
        SetCurrDepth(std::max(CurrDepth() - kEntranceBehind, 2));
    // Set after the depths above, so the mount stays right behind its rider.
    if (const auto rider = Rider()) SetCurrDepth(rider->CurrDepth() - 1);
    // Last, since it copies the name of the picture that the body now shows.
    ShowWeapon();
}
