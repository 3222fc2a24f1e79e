/*
 * Dresses and poses the figure of a fight unit. It fills the parts kept by CRoleAction with the
 * looks of a player or an NPC, and adds a tint, a size, a depth and what is set around it, such as
 * the badge and the circle. Poses and facing meet in ChoosePose, which remembers a pose that can't
 * be shown yet and tries it again when an atlas arrives. SetUnit has to come before taps or
 * FaceEnemy, which use m_unit unchecked, and SetNPCID before SetWeaponID, which reads the model
 * stored there.
 */
#include "client/fight/show/CFightRoleAction.h"

#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gRoleConst.h"
#include "client/chars/CVIPNumberShow.h"
#include "client/fight/CFightUnit.h"
#include "client/fightui/CFightUI.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Particles.h"
#include "engine/input/EventTrigger.h"
#include "engine/text/Label.h"

using enum E_PlayerShowPart;

static const TypeName<CFightRoleAction> kName;

namespace {

constexpr float kBarSpace = 4, kCircleOverShadow = 40;
const std::string kPlainColors(36, '4');

const COneNpcData& Npc(int id) { return DataMgrs::NpcData->FindOne(id); }

// Slot 0 is the hair, the worn items follow from 1, and the loops below use -1 for the body. This
// rests on the order of the enum.
E_PlayerShowPart WornAt(int slot) { return static_cast<E_PlayerShowPart>(static_cast<int>(Hair) + slot); }

}  // namespace

void CFightRoleAction::SetUnit(Ref<CFightUnit> unit) {
    m_unit = unit;
    bUpdateDepth = false;
    if (const auto panel = MyPanel()) panel->SetStandsOut(true);
    // Kept as the place on the ground, from which AdjShadowYPos measures.
    if (const auto shadow = ShadowSprite()) m_OriShadowYPos = shadow->Object().Position();
    SetOnClick(Callback::To(this, &CFightRoleAction::OnTap));
    const auto trigger = Get<EventTrigger>();
    trigger->onPress.Set(Callback::To(this, &CFightRoleAction::OnPress));
    // A finger that is already down and slides on to this figure counts as a press, too.
    trigger->onDragOver.Set(Callback::To(this, &CFightRoleAction::OnPress));
}

void CFightRoleAction::OnTap() {
    if (const auto screen = CFightUI::Instance()) screen->SetTarget(m_unit->Col(), m_unit->Row());
}

void CFightRoleAction::OnPress() {
    if (const auto screen = CFightUI::Instance()) screen->HoverFightUnit(m_unit->Col(), m_unit->Row());
}

// --- Who it is

void CFightRoleAction::SetLooks(uint16_t bodyOff, uint8_t sex, uint8_t head,
                                const std::array<uint16_t, 7>& worn, const rPallet& colors) {
    ClearEquip();
    // A whole other body takes the place of sex, hair and items, so none of those are set with it.
    if (bodyOff) {
        ClearHair();
        SetBodyOff(bodyOff);
    } else {
        ClearBodyOff();
        SetSex(sex);
        SetHair(sex, head);
        // Slots count from 1, and worn[0] is never read.
        for (int slot = 1; slot <= gRoleConst::MaxEquip; ++slot) SetEquip(sex, worn[slot]);
        SetShadowActive(true);
        SetMaterialChangeColor(colors);
    }
    CRoleAction::SetPose(E_Pose::Stand);  // the last one may not be drawn for this body
    ChoosePose();
}

void CFightRoleAction::SetVIP(uint8_t level, uint8_t lightLevel, uint8_t element) {
    if (level) m_badge = QZ::InstanceGameObject("VIPNumber", &Object());
    if (const auto number = m_badge ? m_badge->Get<CVIPNumberShow>() : nullptr) {
        number->VIPType = CVIPNumberShow::Figures;
        number->VIPLevel = level;
    }
    if (lightLevel) m_circle = QZ::InstanceGameObject("VIP_MagicCircle", &Object());
    // Element 3 looks for the child "Particle System_03". If there is none, the circle stays
    // without sparks; otherwise light level 5 gives them a size of 0.4.
    if (const auto sparks =
            g_Func::GetChildComponent<Particles>(m_circle, Format("Particle System_{0:D2}", element))) {
        g_Func::SetGOActive(sparks, true);
        sparks->SetStartSize(lightLevel * 0.02f + 0.3f);
    }
}

void CFightRoleAction::SetNPCID(uint16_t modeling) {
    constexpr int kNoShadow = 2;
    // Stored before the rest, since SetFightUnitSize below and ChoosePose look the NPC up by it.
    m_wPetModelingID = modeling;
    const COneNpcData& npc = Npc(modeling);
    const auto atlases = CAtlasManager::Current();
    // A changed hue starts from the colours of the picture.
    const std::string colors = npc.SpareInt1 ? kPlainColors : DataMgrs::NpcData->GetColorTable(modeling);
    SetHue(Body, static_cast<uint32_t>(npc.SpareInt1));
    SetOrFetchAtlas(Body, atlases ? atlases->GetAtlas_Npc(npc.GRole, colors) : nullptr, npc.GRole, colors);
    SetShadowActive(npc.ShadowSize != kNoShadow);
    if (const auto body = RoleSprite(Body); body && npc.SizeKind) {
        FJmaWH = 256;
        body->Object().SetPosition({body->Object().Position().x, gRoleConst::C_BiaseY_256});
    }
    SetFightUnitSize(CFightUnit::kNormal);
}

void CFightRoleAction::SetWeaponID(uint16_t item) {
    const COneNpcData& npc = Npc(m_wPetModelingID);
    const auto atlases = CAtlasManager::Current();
    // The hand is emptied first, so that an NPC without a weapon of its own doesn't keep the last
    // one. SetEquip then treats the item as a player's, with BodyKind for the sex.
    ClearEquip(gRoleConst::Equip_Hand);
    if (npc.WeaponPic)
        SetOrFetchAtlas(Equip_Hand, atlases ? atlases->GetAtlas_Equip(npc.WeaponPic, kPlainColors) : nullptr,
                        npc.WeaponPic, kPlainColors);
    SetEquip(npc.BodyKind, item);
}

void CFightRoleAction::SetEquip(uint8_t sex, int wItemID) {
    CRoleAction::SetEquip(sex, wItemID);
    const COneItemData& item = DataMgrs::ItemData->GetOneItem(wItemID);
    const int slot = item.FitType;
    // If the slot doesn't hold the item after the call to the base class, it wasn't put on, and
    // there is no colour to take.
    if (slot < 1 || slot > gRoleConst::MaxEquip || WornItem(slot) != wItemID) return;
    // The part's own colour is noted before the tint goes over it, as ChangeSpriteColor multiplies
    // the two each time anew.
    m_wornColors[slot] = RoleSprite(WornAt(slot))->GetColor();
    ChangeSpriteColor(m_tint);
}

void CFightRoleAction::AfterAtlasDownloadDo(Ref<Sprite> sprite, E_TemplateUseType eType) {
    CRoleAction::AfterAtlasDownloadDo(sprite, eType);
    // A wanted pose that was refused before may be possible with the new atlas.
    ChoosePose();
}

// --- How it stands

void CFightRoleAction::SetPose(E_Pose ePose) {
    // The wish is kept even if ChoosePose can't follow it now. A step that was being held ends
    // with the new pose.
    m_wantedPose = ePose;
    if (ForceStep() != kNoStep) SetForceStep(kNoStep);
    ChoosePose();
}

void CFightRoleAction::SetPoseStep(int step) {
    // Stays below kNoStep, which stands for no held step at all.
    SetForceStep(static_cast<uint8_t>(std::clamp(step, 1, kNoStep - 1)));
}

void CFightRoleAction::FaceRight(bool right) {
    m_facesRight = right;
    ChoosePose();
}

void CFightRoleAction::FaceEnemy() { FaceRight(m_unit->FightPartyKind() == E_FightPartyKind::Left); }

// Boxes, statues, and whoever has never been drawn fighting just stand there, half turned towards us.
void CFightRoleAction::ChoosePose() {
    constexpr uint8_t kLeft = 2, kHalfLeft = 3;
    const auto kind = static_cast<NpcKind>(Npc(m_wPetModelingID).NpcKind);
    const bool still = kind == NpcKind::Npc_FourFace || kind == NpcKind::Npc_Box;
    if (still)
        CRoleAction::SetPose(E_Pose::Stand);
    else if (CheckCanChangePose(m_wantedPose, kLeft))
        CRoleAction::SetPose(m_wantedPose);
    // Goes by the pose that is really shown, not the wanted one. Facing right is 8 less the left
    // direction: 2 becomes 6, and 3 becomes 5.
    const uint8_t left = CurrPose() == E_Pose::Stand ? kHalfLeft : kLeft;
    SetDirection(m_facesRight ? 8 - left : left);
}

void CFightRoleAction::Show() {
    CRoleAction::Show();
    // While a step is held, a part that has no picture for it falls back on the first of the same
    // pose and direction, so that it doesn't vanish.
    if (ForceStep() == kNoStep) return;
    for (int slot = -1; slot <= gRoleConst::MaxEquip; ++slot)  // the body and the hair, too
        if (const auto part = RoleSprite(WornAt(slot)); part && !part->PictureData())
            part->SetPicture(GetActionPicName(CurrPose(), Direction()) + "-1");
}

void CFightRoleAction::SetDepth() {
    const auto container = Object().Parent();
    // A container at z = 4 gives depth 6, so a greater z lies further behind. The figure's panel
    // and the container's get the same depth.
    const int depth = static_cast<int>(10 - container->Position().z);
    for (const auto& panel : {MyPanel(), container->Get<Panel>()})
        if (panel) panel->SetDepth(depth);
}

int CFightRoleAction::ShowDepth() const { return MyPanel() ? MyPanel()->Depth() : 1000; }

void CFightRoleAction::SetFightUnitSize(uint8_t kind) {
    constexpr int kDrawnTooLarge = 1764;  // a picture
    const COneNpcData& npc = Npc(m_wPetModelingID);
    const float base = npc.GRole == kDrawnTooLarge ? 0.8f : 1;
    // A VisibleKind of 1 means double size; other values are added as hundredths, so 50 gives 1.5
    // and 0 gives 1.
    const float own = npc.VisibleKind == 1 ? 2 : 1 + npc.VisibleKind * 0.01f;
    // Only kind 0 takes the NPC's own size into account, and kind 2 is 0.6 for every picture. A
    // kind beyond the table counts as 0.
    const float sizes[] = {base * own, base * 1.5f, 0.6f, base * 2};
    const float size = sizes[kind < std::size(sizes) ? kind : 0];
    if (const auto container = FShowContainer()) container->SetScale({size, size, 1});
    AdjRoleNamePos();
}

void CFightRoleAction::ChangeSpriteColor(Color color) {
    m_tint = color;
    for (int slot = -1; slot <= gRoleConst::MaxEquip; ++slot)
        if (const auto part = RoleSprite(WornAt(slot)))
            part->SetColor(slot > 0 ? color * m_wornColors[slot] : color);
}

void CFightRoleAction::AdjShadowYPos(float shift) {
    // Counts from the stored place and not from the present one, so repeated calls don't add up. A
    // shift of 12 lowers the shadow by 12; a negative one leaves it where it was.
    const Vec3 place = m_OriShadowYPos - Vec3(0, std::max(shift, 0.f));
    if (const auto shadow = ShadowSprite()) shadow->Object().SetPosition(place);
    if (m_circle) m_circle->SetPosition(place + Vec3(0, kCircleOverShadow));
}

// --- Over its head

float CFightRoleAction::NameLift() { return static_cast<float>(m_iHPBarCount - 1) * kBarSpace; }

float CFightRoleAction::GetHPBarHeight(int bar) {
    const auto name = LabelName();
    // The bars go down from the name: with the name at 120, the first lies at 110 and the third at
    // 102. NameLift reckons with the same space, so the two have to change together.
    return name ? std::trunc(name->Object().Position().y - 10 - static_cast<float>(bar - 1) * kBarSpace) : 0;
}

void CFightRoleAction::AdjRoleNamePos() {
    CRoleAction::AdjRoleNamePos();
    const auto name = LabelName();
    if (name && m_badge)
        m_badge->SetPosition(name->Object().Position() + Vec3(name->PrintedSize().x / 2 + 3, 0));
    if (m_unit) m_unit->PlaceMarks();
}
