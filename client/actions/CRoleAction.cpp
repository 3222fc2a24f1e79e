/*
 * Draws a player as a stack of sprites, one for each E_PlayerShowPart, and keeps in m_layers what
 * each one shows. The setters of the look choose an atlas and hand it to SetAtlas, which swaps and
 * paints it; one that has to be fetched is painted when AfterAtlasDownloadDo reports it. Show then
 * decides which layers are visible, starts their animations together and sets their depths.
 * SetSex, SetShowHideBody and ForMovieRoleUnderSeaDo1 forget the stored colours, so
 * SetMaterialChangeColor has to come after them.
 */
#include "client/actions/CRoleAction.h"

#include "client/actions/LayerOrder.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CChangeItemColorData.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/rules/PictureRules.h"
#include "client/base/types/E_ColorRegion.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/ui/CSpriteAnimationGroup.h"
#include "client/chars/Cplayer.h"
#include "client/items/CItemAniManager.h"
#include "client/items/TEquip.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"

using enum E_PlayerShowPart;

static const TypeName<CRoleAction> kName;

namespace {

constexpr int kHiddenBody = 9100, kBodyUnderSea = 6027;  // atlases
constexpr int kNoPicture = 1000;                         // of an item that doesn't show
constexpr uint8_t kCareerCape = 142;                     // a special ability: takes the colour of the eyes

// Flags of an item's ShowOrder.
constexpr int kHidesOthers = 0x10, kStays = 0x20, kHidesHair = 0x40;

struct Named {
    E_PlayerShowPart part;
    const char* child;
};
// The order must be that of E_PlayerShowPart from Body on, because Place() gives one index for
// both this table and m_layers. The strings name the child objects of the container.
constexpr Named kParts[] = {{Body, "Body"},
                            {Hair, "Hair"},
                            {Equip_Head, "Equip_Head"},
                            {Equip_Body, "Equip_Body"},
                            {Equip_Hand, "Equip_Hand"},
                            {Equip_Wrist, "Equip_Wrist"},
                            {Equip_Boot, "Equip_Boot"},
                            {Equip_Spec, "Equip_Spec"}};

constexpr size_t Place(E_PlayerShowPart part) {
    return static_cast<size_t>(part) - static_cast<size_t>(Body);
}
// Slot 1 gives index 2, Equip_Head, and slot 6 gives index 7, Equip_Spec. Slot 0 comes out as
// Hair, so code that means equipment has to check the lower bound itself.
constexpr E_PlayerShowPart PartOfSlot(int slot) { return kParts[slot + Place(Hair)].part; }

Ref<Atlas> RoleAtlas(int number) {
    const auto atlases = CAtlasManager::Current();
    return atlases ? atlases->GetAtlas_Role(number) : nullptr;
}

const COneItemData& Item(int id) {
    // Stands in while there is no item data, so that callers can read the fields without a check.
    static const COneItemData kNone{};
    return DataMgrs::ItemData ? DataMgrs::ItemData->GetOneItem(id) : kNone;
}

// Eight fields of four bits each.
void ShiftHue(Material& material, uint32_t shift) {
    material.SetShader("Unlit/Transparent Colored ChangeHSV2");
    for (const char* name : {"_HueFrom", "_HueTo", "_HueFrom2", "_HueTo2", "_HueFrom3", "_HueTo3"}) {
        // The lowest four bits come first: with 0xA5000021, _HueFrom gets 1, _HueTo gets 2 and the
        // other four get 0.
        material.SetFloat(name, static_cast<float>(shift & 0xF));
        shift >>= 4;
    }
    // Six shifts leave only the top byte, 0xA5 in that example, which gives a _SatTo of 0.5 and a
    // _ValTo of 1.
    material.SetFloat("_SatTo", static_cast<float>(shift & 0xF) / 10);
    material.SetFloat("_ValTo", static_cast<float>(shift >> 4) / 10);
}

}  // namespace

void CRoleAction::Describe(Description<CRoleAction>& type) {
    type.Base<CBaseRoleAction>();
    type.Field("tap-lift", &CRoleAction::TestY);
}

void CRoleAction::OnDestroy() {
    for (Layer& layer : m_layers) DropOwn(layer);
}

void CRoleAction::SetDataSource(Ref<CBasePlayer> cPlr) {
    m_cPlayerSource = cPlr;
    if (const auto panel = MyPanel()) panel->SetStandsOut(IsLocalPlayer());
    // A career's cape takes its colour from the player, so the back is painted again once the
    // player is known.
    Paint(Equip_Spec);
    if (cPlr) SetUpGuildName();
}

// Without the first test, a figure with no player would count as local whenever nobody is in the
// game, since two empty references are equal.
bool CRoleAction::IsLocalPlayer() const { return m_cPlayerSource && m_cPlayerSource == QZ::InGamePlayer(); }

void CRoleAction::SetDirection(int direction) {
    CBaseRoleAction::SetDirection(direction);
    if (m_cPlayerSource) m_cPlayerSource->RecShowDirection();
}

// --- Layers

CRoleAction::Layer& CRoleAction::Part(E_PlayerShowPart part) {
    Layer& layer = m_layers.at(Place(part));
    // The sprite is looked up on first use, and again at each call until it is found, so a layer
    // may come back without one.
    const auto container = layer.sprite ? nullptr : FShowContainer();
    if (const auto object = container ? container->Child(kParts[Place(part)].child) : nullptr) {
        layer.sprite = object->Get<Sprite>();
        // A copy of another figure still has its atlas.
        if (layer.sprite) layer.sprite->SetAtlas(nullptr);
    }
    return layer;
}

Ref<CSpriteAnimationGroup> CRoleAction::Animations() {
    const auto container = FShowContainer();
    return container ? container->GetOrAdd<CSpriteAnimationGroup>() : nullptr;
}

void CRoleAction::SetAtlas(E_PlayerShowPart part, Ref<Atlas> atlas) {
    Layer& layer = Part(part);
    if (!layer.sprite) return;
    // A picture asked for earlier must not arrive later and replace this one.
    CancelDownload(layer.sprite);
    layer.sprite->SetAtlas(atlas);
    // The old copy goes only after the sprite has been given another atlas. Paint then makes a new
    // copy if there is something to dye.
    DropOwn(layer);
    Paint(part);
    Refresh();
}

void CRoleAction::SetOrFetchAtlas(E_PlayerShowPart part, Ref<Atlas> atlas, int picture,
                                  std::string_view colors) {
    // An empty atlas clears the layer, so the old picture doesn't stay in view while the new one
    // is fetched.
    SetAtlas(part, atlas);
    // When memory is short, other players go without.
    if (!atlas)
        DoAtlasDownload(Part(part).sprite, picture, colors, E_TemplateUseType::RoleAtlas, !IsLocalPlayer());
}

void CRoleAction::AfterAtlasDownloadDo(Ref<Sprite> sprite, E_TemplateUseType) {
    // The Paint in SetAtlas had no atlas to work on and did nothing, so the colours go on now.
    for (const auto& [part, child] : kParts)
        if (Part(part).sprite == sprite) Paint(part);
    Refresh();
}

// --- Colours

bool CRoleAction::MakeOwn(Layer& layer) {
    if (!layer.sprite || !layer.sprite->GetAtlas()) return false;
    // A copy that the sprite still shows is used again, so that skin, eyes and clothes are dyed on
    // the same material. If the sprite has been given another atlas since, the copy is out of date
    // and is replaced.
    if (layer.own && layer.sprite->GetAtlas() == layer.own) return true;
    DropOwn(layer);
    layer.own = CDupFunc::DuplicateAtlasAndMat(layer.sprite);
    return static_cast<bool>(layer.own);
}

void CRoleAction::DropOwn(Layer& layer) {
    // The field is emptied first, so a second call finds nothing to destroy.
    if (const auto own = std::exchange(layer.own, nullptr)) Destroy(&own->Object());
}

void CRoleAction::Dye(E_PlayerShowPart part, E_ColorRegion region, std::string_view digits) {
    if (MakeOwn(Part(part))) gGameRuleFunc::ChangeMaterialColor(Part(part).sprite, region, digits);
}

void CRoleAction::Paint(E_PlayerShowPart part) {
    Layer& layer = Part(part);
    // The stored colours are for the player's own body; that of an NPC is left as it came.
    if (part == Body && m_colors && !m_wBodyOffID) {
        Dye(Body, E_ColorRegion::Skin, m_colors->Text(rPallet::Skin));
        Dye(Body, E_ColorRegion::Eye, m_colors->Text(rPallet::Eye));
        Dye(Body, E_ColorRegion::Clothes, m_colors->Text(rPallet::Clothes));
    }
    if (part == Hair && m_colors) Dye(Hair, E_ColorRegion::Hair, m_colors->Text(rPallet::Hair));
    const auto& item = Item(layer.item);
    // A hue from SetHue goes before the one of the item. If both are 0, the shader stays as it is.
    const uint32_t hue = layer.hue ? layer.hue : static_cast<uint32_t>(item.SpareInt1);
    if (hue && MakeOwn(layer)) ShiftHue(*layer.own->GetMaterial(), hue);
    // A career's cape is dyed whatever look it was given.
    const auto worn = m_cPlayerSource ? m_cPlayerSource->Equip[gRoleConst::Equip_Spec] : nullptr;
    // Both the item and the colour are read from the player, not from the layer or m_colors, so
    // this works before SetMaterialChangeColor too. It comes last, on top of a changed hue.
    if (part == Equip_Spec && worn && Item(worn->ID()).SpecialAbility == kCareerCape)
        Dye(part, E_ColorRegion::Eye, m_cPlayerSource->PlayerPallet.Text(rPallet::Eye));
}

void CRoleAction::SetMaterialChangeColor(const rPallet& playerPlallet) {
    // Kept so that an atlas which is set or arrives later is dyed as well.
    m_colors = playerPlallet;
    for (const auto part : {Body, Hair, Equip_Spec}) Paint(part);
}

// Dyes what is shown now and leaves m_colors alone, so the next atlas of the layer goes back to
// the stored colours. The eyes are dyed on the back piece first and then, by falling through, on
// the body.
void CRoleAction::ChangeColorRegion(E_ColorRegion eColorRegion, std::string_view strColorValue) {
    switch (eColorRegion) {
        case E_ColorRegion::Hair:
            return Dye(Hair, eColorRegion, strColorValue);
        case E_ColorRegion::Eye:
            Dye(Equip_Spec, eColorRegion, strColorValue);
            [[fallthrough]];
        case E_ColorRegion::Skin:
        case E_ColorRegion::Clothes:
            return Dye(Body, eColorRegion, strColorValue);
        default:
            return;
    }
}

// --- The look

void CRoleAction::SetSex(uint8_t sex) {
    m_Sex = sex;
    m_isHidden = false;
    // Must happen before SetAtlas, whose Paint would dye the new body with the old colours.
    m_colors.reset();
    // Sex 1 gives atlas 2000. ClearBodyOff has to come before SetSex, because PlaceBody measures
    // by the NPC as long as m_wBodyOffID is set.
    SetAtlas(Body, RoleAtlas(sex * 1000 + 1000));
    PlaceBody();
}

// Sex 1 with head 3 gives 2103.
void CRoleAction::SetHair(uint8_t sex, uint8_t head) { SetAtlas(Hair, RoleAtlas(sex * 1000 + 1100 + head)); }
void CRoleAction::ClearHair() { SetAtlas(Hair, nullptr); }

// Sex 1 with head 3 gives 2603 here and 2663 in GetFightHead. From head 60 on, these numbers would
// run into the ones for fights.
Ref<Atlas> CRoleAction::GetHeadPic(uint8_t sex, uint8_t head) { return RoleAtlas(sex * 1000 + 1600 + head); }
Ref<Atlas> CRoleAction::GetFightHead(uint8_t sex, uint8_t head) {
    return RoleAtlas(sex * 1000 + 1660 + head);
}

void CRoleAction::SetEquip(uint8_t sex, int wItemID) {
    const auto& item = Item(wItemID);
    if (item.ID == 0 || item.FitType < 1 || item.FitType > gRoleConst::MaxEquip) return;
    // Done before the tests below, so an item that shows no picture can still glow.
    if (ShowsItemAni()) SetItemAni(Part(PartOfSlot(item.FitType)), item.ID);
    const int picture = DataMgrs::ItemData->GetEquipPic(sex, wItemID);
    // The layer keeps its former item and atlas, so WornItem doesn't report this one.
    if (picture == kNoPicture) return;
    // On servers that let the player see everybody, others are drawn without what they wear on their wrists.
    const auto server = Manager<ServerSettings>();
    if (item.FitType == gRoleConst::Equip_Wrist && m_cPlayerSource && !IsLocalPlayer() && server &&
        server->DBShowAllOtherPlayers())
        return;
    const auto part = PartOfSlot(item.FitType);
    Layer& layer = Part(part);
    if (!layer.sprite) return;

    // Set before the atlas, because Paint finds the hue through it.
    layer.item = wItemID;
    const auto tints = DataMgrs::ChangeItemColorData;
    layer.sprite->SetColor(tints ? tints->Find(item.ID, static_cast<uint16_t>(picture)) : Color());
    // A changed hue starts from the colours of the picture.
    const std::string colors =
        item.SpareInt1 ? std::string(36, '4') : DataMgrs::ItemData->GetEquipColorTable(wItemID, sex);
    const auto atlases = CAtlasManager::Current();
    SetOrFetchAtlas(part, atlases ? atlases->GetAtlas_Equip(picture, colors) : nullptr, picture, colors);
}

void CRoleAction::SetItemAni(Layer& layer, uint16_t item) {
    const auto animations = Manager<CItemAniManager>();
    if (!animations) return;
    // The glow of the former item is cleared only when the item changes. Item 0 clears it and asks
    // for no new one.
    if (layer.animated != item) animations->ClearItemAni(std::exchange(layer.animated, item), &Object());
    if (item) animations->GetItemAni(item, &Object());
}

void CRoleAction::UpdateItemAniPos() {
    const auto body = FShowContainer();
    for (const Layer& layer : m_layers)
        if (const auto glow = CItemAniManager::Of(layer.animated, &Object()); glow && body)
            glow->SetPosition({glow->Position().x, body->Position().y, glow->Position().z});
}

void CRoleAction::ClearEquip() {
    for (uint8_t slot = 1; slot <= gRoleConst::MaxEquip; ++slot) ClearEquip(slot);
}

void CRoleAction::ClearEquip(uint8_t byFitType) {
    // Slot 0 would otherwise undress the hair, as PartOfSlot(0) is Hair.
    if (byFitType < 1 || byFitType > gRoleConst::MaxEquip) return;
    Layer& layer = Part(PartOfSlot(byFitType));
    // Emptied before SetAtlas asks for a new drawing, so that the flags of the removed item no
    // longer hide other layers. A hue from SetHue stays for the next item.
    layer.item = 0;
    SetItemAni(layer, 0);
    SetAtlas(PartOfSlot(byFitType), nullptr);
    if (layer.sprite) layer.sprite->SetColor({});
}

// The slot isn't checked here; it has to be from 1 to MaxEquip.
int CRoleAction::WornItem(uint8_t slot) { return Part(PartOfSlot(slot)).item; }

std::array<int, 6> CRoleAction::ShownItems() {
    std::array<int, 6> items{};
    // An item whose atlas is still being fetched stays 0 here, while WornItem already gives its
    // number.
    for (int slot = 1; slot <= gRoleConst::MaxEquip; ++slot)
        if (const Layer& layer = Part(PartOfSlot(slot)); layer.sprite && layer.sprite->GetAtlas())
            items[slot - 1] = layer.item;
    return items;
}

// --- Other bodies

void CRoleAction::SetBodyOff(uint16_t wBodyOffID) {
    m_isHidden = false;
    // A figure that is only dressed anew may have lost its shadow to a mount or a bath.
    if (std::exchange(m_wBodyOffID, wBodyOffID) != wBodyOffID)
        SetShadowActive(DataMgrs::NpcData->GetShadowSize(wBodyOffID) != 2);
    // m_wBodyOffID has its new value by now, as it must: Paint goes by it to leave the NPC undyed,
    // and PlaceBody takes the size from it.
    const int picture = DataMgrs::NpcData->GetBodyPicNum(wBodyOffID);
    const std::string colors = DataMgrs::NpcData->GetColorTable(wBodyOffID);
    const auto atlases = CAtlasManager::Current();
    SetOrFetchAtlas(Body, atlases ? atlases->GetAtlas_Npc(picture, colors) : nullptr, picture, colors);
    PlaceBody();
}

void CRoleAction::ClearBodyOff() {
    // Otherwise the NPC's picture could still arrive after the figure has its own body back.
    CancelDownload(Part(Body).sprite);
    // The shadow is touched only if there was another body, and stays off for a figure that is
    // undressed.
    if (std::exchange(m_wBodyOffID, uint16_t{0})) SetShadowActive(m_wears != Wears::Nothing);
}

// NPCs come in two sizes of pictures, and may be shown larger than those.
void CRoleAction::PlaceBody() {
    using namespace gRoleConst;
    const auto body = Part(Body).sprite;
    if (!body) return;
    float scale = 1;
    int height = C_BiaseY_128;
    if (m_wBodyOffID) {
        const auto& npcs = *DataMgrs::NpcData;
        const int larger = npcs.GetVisibleKind(m_wBodyOffID);
        // A kind of 1 means double size; other values are added as percent, so 50 gives 1.5 and 0
        // gives 1.
        scale = larger == 1 ? 2 : 1 + static_cast<float>(larger) * 0.01f;
        if (npcs.GetBodySizeKind(m_wBodyOffID) == E_JmaPicSize::_256) height = C_BiaseY_256;
    }
    SceneObject& object = body->Object();
    object.SetScale({scale, scale, 1});
    // The height grows with the scale, so a body drawn at 1.5 is also placed one and a half times
    // as high.
    object.SetPosition({object.Position().x, static_cast<float>(height) * scale, object.Position().z});
}

void CRoleAction::SetShowHideBody() {
    m_isHidden = true;
    // Keeps Paint from dyeing this body in the player's colours.
    m_colors.reset();
    SetOrFetchAtlas(Body, RoleAtlas(kHiddenBody), kHiddenBody, "");
    PlaceBody();
}

void CRoleAction::ForMovieRoleUnderSeaDo1() {
    m_colors.reset();
    SetAtlas(Body, RoleAtlas(kBodyUnderSea));
    // Hides the hair too, unlike Wears::Nothing. It lasts until Undress or ChangeToNormalPic.
    m_wears = Wears::BodyOnly;
}

void CRoleAction::Undress(E_Pose pose) {
    // The layers keep their items and atlases, so ChangeToNormalPic can show the clothes again
    // without loading them.
    m_wears = Wears::Nothing;
    SetNowForcePose(pose);
    SetShadowActive(false);
    Refresh();
}

void CRoleAction::ChangeToNormalPic(E_Pose ePose) {
    m_wears = Wears::All;
    SetNowForcePose(E_Pose::None);
    SetPose(ePose);
    SetShadowActive(true);
    Refresh();
}

// --- Drawing

// What is worn may hide the rest.
void CRoleAction::ChooseLayers() {
    // The back piece has no say in what is hidden, but it is hidden with the rest.
    int flags = 0;
    for (const auto part : {Equip_Head, Equip_Body, Equip_Hand, Equip_Wrist, Equip_Boot})
        flags |= Item(Part(part).item).ShowOrder;
    for (const auto& [part, child] : kParts) {
        const bool stays = part != Equip_Spec && Item(Part(part).item).ShowOrder & (kHidesOthers | kStays);
        // If the body piece has 0x10 and the boots 0x20, only these two stay, and the hair goes as
        // well. If the head piece has 0x40 and nothing has 0x10, only the hair goes. Shows draws
        // the body in either case.
        Part(part).shown = flags & kHidesOthers ? stays : part != Hair || !(flags & kHidesHair);
    }
}

void CRoleAction::SetShowOrder() {
    if (!DataMgrs::ItemData) return;
    const auto& order = LayerOrder::Of(
        {m_Sex, CurrPose(), Direction(), CurrStep(), Part(Equip_Body).item, Part(Equip_Spec).item});
    const auto body = Part(Body).sprite;
    // The body is the lowest. Going from the last place down to 1, each sprite found gets the next
    // depth, so the layer in place 1 ends up with the highest; place 0 isn't used.
    int depth = body ? body->Depth() : 0;
    for (size_t place = order.size() - 1; place > 0; --place)
        if (const auto sprite = Part(PartOfSlot(order[place])).sprite) sprite->SetDepth(++depth);
}

bool CRoleAction::Shows(E_PlayerShowPart part) {
    // The sprite must exist; Show skips layers without one before it asks.
    if (IsHiddenSprite(*Part(part).sprite)) return false;
    if (part == Body) return true;
    // Clothes that are off can't hide the hair, so the flags don't count here.
    if (part == Hair && m_wears == Wears::Nothing) return true;
    if (part == Equip_Hand && NowForcePose() == E_Pose::Sit) return false;  // the weapon is put away
    return m_wears == Wears::All && Part(part).shown;
}

void CRoleAction::Show() {
    ChooseLayers();
    const std::string picture = GetActionPicName(CurrPose(), Direction()) + "-";
    for (const auto& [part, child] : kParts) {
        const auto sprite = Part(part).sprite;
        if (!sprite) continue;
        // An atlas without a first frame for this pose and direction hides its layer instead of
        // leaving a wrong picture.
        const bool shows = Shows(part) && sprite->GetAtlas() && sprite->GetAtlas()->Has(picture + "1");
        sprite->Object().SetActive(shows);
        if (shows)
            CommSetSpriteAnim(sprite->Object().GetOrAdd<UISpriteAnimation3>(), CurrPose(), Direction());
    }
    DoResetAndSyncPlay();
    // Comes after the restart, because the order depends on CurrStep, which reads the animation's
    // index.
    SetShowOrder();
    if (m_byForceStep == kNoStep) return;
    // The restart above set the animations going, so a figure that is held still has to be paused
    // after it.
    if (const auto group = Animations()) group->Pause();
    for (const Layer& layer : m_layers)
        if (layer.sprite) layer.sprite->SetPicture(picture + std::to_string(m_byForceStep));
}

void CRoleAction::SetForceStep(uint8_t step) {
    // Frames count from 1, so 0 becomes 1. The value 255 passes through as kNoStep and ends the
    // hold.
    m_byForceStep = std::max<uint8_t>(step, 1);
    Refresh();
}

int CRoleAction::CurrStep() {
    if (m_byForceStep != kNoStep) return m_byForceStep;
    const auto group = Animations();
    // The index counts from 0 and the frames from 1.
    return group ? group->Index() + 1 : 1;
}

void CRoleAction::DoResetAndSyncPlay() {
    if (const auto group = Animations()) group->ResetAndSyncPlay();
}

void CRoleAction::PauseSyncAndShow(bool bPause) {
    // Only the alpha changes, so the choice of visible layers made by Show is kept.
    if (const auto panel = MyPanel()) panel->SetAlpha(bPause ? 0 : 1);
    if (const auto group = Animations()) bPause ? group->Pause() : group->Play();
}

// The offset is added to the present place, so repeated calls add up and the opposite values undo
// one. The name and the glows are then moved along.
void CRoleAction::ModifyHumShowOffset(float fModiX, float fModiY) {
    if (const auto container = FShowContainer())
        container->SetPosition(container->Position() + Vec3(fModiX, fModiY));
    AdjRoleNamePos();
    UpdateItemAniPos();
}
