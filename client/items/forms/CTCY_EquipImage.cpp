/*
 * Keeps one cell in step with its item and passes on what the player does with it. HandleCreate
 * ties the component to the parts of the cell. After that OnLateFrame looks the item up anew,
 * through the source if one is set and else by kind and index, and draws only when something has
 * changed. Taps and drags go to the head of a large item, whose callbacks the form has set.
 */
#include "client/items/forms/CTCY_EquipImage.h"

#include <algorithm>

#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/items/CBankThing.h"
#include "client/items/CThing.h"
#include "client/items/forms/CustomDragDropItem.h"
#include "client/items/forms/ItemCells.h"
#include "engine/draw/Sprite.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"
#include "engine/widgets/Toggle.h"

namespace {

constexpr int kOnlyFromBag = 80902;

Ref<CBaseThing> PlayersThing(E_Itemkind kind, int index) {
    using enum E_Itemkind;
    // Pairs each kind with the player's list that holds its things, so a further storage needs
    // just one more row. The bank isn't among them and is handled before the loop.
    static constexpr std::pair<E_Itemkind, Things Cplayer::*> kPlaces[] = {
        {Body, &Cplayer::Thing},
        {TradeOwnItem, &Cplayer::TradeItemOwnSpace},
        {TradeOtherItem, &Cplayer::TradeItemOtherSpace},
        {GarageSpace, &Cplayer::Storage50Space},
        {BookCaseSaveItem, &Cplayer::BookCaseSpace},
        {BookDeskSaveItem, &Cplayer::BookDeskSpace},
        {PledgeItem, &Cplayer::PledgeBoxSpace},
        {PicnicBoxItem, &Cplayer::PicnicBoxSpace},
        {ExpBoxItem, &Cplayer::ExpBoxSpace},
        {StoreBox, &Cplayer::StoreBoxSpace},
        {MedicalBox, &Cplayer::MedicalBoxSpace},
        {PotionBox, &Cplayer::PotionBoxSpace},
        {Express, &Cplayer::ExpressSpace},
    };
    const auto player = QZ::InGamePlayer();
    // Indexes begin at 1, so 0 finds nothing. An index beyond the end of its list gives null as
    // well.
    if (!player || index < 1) return nullptr;
    if (kind == Bank) return index < std::ssize(player->BankThing) ? player->BankThing[index] : nullptr;
    for (const auto& [its, places] : kPlaces)
        if (its == kind && index < std::ssize(*player.*places)) return (*player.*places)[index];
    return nullptr;
}

bool IsVeiled(const CBaseThing& thing) {
    // Just a CThing can be on sale; for other things the cast gives null and SelectedKind alone
    // decides.
    const auto* carried = dynamic_cast<const CThing*>(&thing);
    return thing.SelectedKind() || (carried && carried->IsOnSale());
}

}  // namespace

Ref<CTCY_EquipImage> CTCY_EquipImage::HandleCreate(Ref<SceneObject> cell, E_Itemkind kind, int index) {
    if (!cell) return nullptr;
    // A second call for the same object finds the component that is there and links it again with
    // the new kind and index.
    const auto image = cell->GetOrAdd<CTCY_EquipImage>();
    image->mItemKind = kind;
    image->mIndex = index;
    image->Link();
    return image;
}

void CTCY_EquipImage::Link() {
    SceneObject& cell = Object();
    m_cItemSpr = g_Func::GetChildComponent<Sprite>(&cell, "ItemPic");
    m_cQuantLab = g_Func::GetChildComponent<Label>(&cell, "quant");
    m_cSelectedSpr = g_Func::GetChildComponent<Sprite>(&cell, "sprite");
    m_cPinkLockSpr = g_Func::GetChildComponent<Sprite>(&cell, "Lock");
    m_cBlueBigBgSpr = g_Func::GetChildComponent<Sprite>(&cell, "BigItemBg");
    m_cSeleTog = g_Func::GetChildComponent<Toggle>(&cell, "Selection");
    if (m_cSeleTog) m_cSeleTog->onChange.Set(Action<Ref<Toggle>>::To(this, &CTCY_EquipImage::OnSelection));
    m_uiDragDrop = cell.GetOrAdd<CustomDragDropItem>();
    m_uiDragDrop->SetWaitsForCode(true);
    const auto trigger = cell.GetOrAdd<EventTrigger>();
    trigger->onClick.Set(Callback::To(this, &CTCY_EquipImage::Tap));
    trigger->onDragStart.Set(Callback::To(this, &CTCY_EquipImage::StartDrag));
}

void CTCY_EquipImage::SetReferenceThing(Ref<CBaseThing> thing) {
    // The lambda keeps the reference. With null there is still a source, one that gives nothing,
    // so the kind and index are no longer asked.
    SetSource([thing] { return thing; });
}

void CTCY_EquipImage::ShowItem(uint16_t id, int quantity) {
    // Needed before the id is set: as long as Thing() finds something, ID() and number() go by
    // that and not by m_id and m_quantity.
    SetReferenceThing(nullptr);
    m_id = id;
    m_quantity = quantity;
}

Ref<CBaseThing> CTCY_EquipImage::Thing() const {
    return m_source ? m_source() : PlayersThing(mItemKind, mIndex);
}

uint16_t CTCY_EquipImage::ID() const {
    const auto thing = Thing();
    return thing ? thing->ID() : m_id;
}

int CTCY_EquipImage::number() const {
    const auto thing = Thing();
    return thing ? thing->Quant() : m_quantity;
}

void CTCY_EquipImage::OnDrop(Action<Ref<CTCY_EquipImage>> take) {
    DropTarget::On(&Object(), std::move(take));
}

void CTCY_EquipImage::ShowInfoOnTap(E_PopInfoShowkind kind, bool onRight) {
    onTap = Action<Ref<CTCY_EquipImage>>::Do(
        this, [=](Ref<CTCY_EquipImage> tapped) { tapped->ShowInfo(kind, onRight); });
}

void CTCY_EquipImage::OnDropFromBag(Action<int> take) {
    OnDrop(Action<Ref<CTCY_EquipImage>>::Do(this, [take](Ref<CTCY_EquipImage> source) {
        source->Item_Kind() == E_Itemkind::Body ? take(source->Index()) : Tell(kOnlyFromBag);
    }));
}

Ref<CTCY_EquipImage> CTCY_EquipImage::Head() {
    // A cell outside a grid, or one without a head, is its own head.
    const auto head = m_cells ? m_cells->HeadOf(mIndex) : nullptr;
    return head ? head : Ref(this);
}

void CTCY_EquipImage::Tap() {
    // With a second finger on the screen it isn't meant as a tap.
    if (Input::TouchCount() > 1) return;
    const auto head = Head();
    (Input::IsSecondTap() ? head->onDoubleTap : head->onTap)(head);
}

void CTCY_EquipImage::StartDrag() {
    const auto head = Head();
    // The head decides and gives the item, but the drag begins at the cell that was touched, which
    // may be another one of a large item.
    if (head->canDrag && head->ID()) head->m_uiDragDrop->Begin(*head, Object().Position());
}

void CTCY_EquipImage::ShowInfo(E_PopInfoShowkind kind, bool onRight, PopItem buttons) {
    const auto box = Form<CUI_PopInfo>();
    if (!ID()) return box->PopInfoClose();
    DoSwitchSelectionShow(true);
    buttons.item = ID();
    // An item from ShowItem has no thing behind it, so its state keeps the defaults.
    if (const auto thing = Thing()) buttons.state = *thing;
    buttons.selection = m_cSeleTog;
    box->ShowPopItemInfo(buttons, kind, onRight);
}

void CTCY_EquipImage::DoSwitchSelectionShow(bool selected) {
    OnLateFrame();  // or it would take an item that has just come for a change
    if (m_cSeleTog) m_cSeleTog->Set(selected);
}

bool CTCY_EquipImage::IsSelected() const { return m_cSeleTog && m_cSeleTog->Value(); }

void CTCY_EquipImage::OnSelection() {
    g_Func::SetGOActive(m_cSelectedSpr, IsSelected());
    // Closes the box if it belongs to this toggle, so a cell that loses its selection doesn't shut
    // the box of another.
    if (!IsSelected()) Form<CUI_PopInfo>()->ClosePopInfoIfToggle(m_cSeleTog);
}

void CTCY_EquipImage::SetGrayLockPicActive(bool active) {
    g_Func::SetGOActive(Object().Child("LockPic"), active);
}

void CTCY_EquipImage::OnLateFrame() {
    if (!m_uiDragDrop) return;  // the copy that follows a finger
    const auto thing = Thing();
    const uint16_t id = thing ? thing->ID() : m_id, look = thing ? thing->ShowID() : m_id;
    const int quantity = thing ? thing->Quant() : m_quantity;
    const bool veiled = showsLock && thing && IsVeiled(*thing);
    // The first watch asks whether another item has come, which ends the selection and a drag
    // under way. The second one, below, asks whether the picture differs, so a new veil or
    // quantity redraws the cell without touching the selection by itself.
    if (m_item.Changed(thing, thing ? thing->Stamp() : 0, id)) {
        if (m_cSeleTog) m_cSeleTog->Set(false);
        m_uiDragDrop->CancelDragging();
    }
    // The look may differ from the id, but without an id there is nothing to draw, so look 0 is
    // passed.
    if (m_drawn.Changed(id, look, quantity, veiled)) Draw(id ? look : 0, quantity, veiled);
}

void CTCY_EquipImage::Draw(uint16_t look, int quantity, bool veiled) {
    // Positions count upwards, so a cell further down has a negative y, and height subtracts it. A
    // reach of (54, -54) gives 108 by 108 around the middle (27, -27); a single cell has reach (0,
    // 0) and stays at 54 by 54.
    const Vec2 reach = m_cells ? m_cells->Reach(mIndex, ID()) : Vec2();  // to the last cell that it covers
    const Vec3 middle = reach * 0.5f;
    const int width = kSide + RoundEven(reach.x), height = kSide - RoundEven(reach.y);
    for (const auto& cover : {m_cBlueBigBgSpr, m_cPinkLockSpr, m_cSelectedSpr}) {
        if (!cover) continue;
        cover->Object().SetPosition(middle);
        cover->SetSize(width - 2, height - 2);
    }
    g_Func::SetGOActive(m_cBlueBigBgSpr, reach != Vec2());
    g_Func::SetGOActive(m_cPinkLockSpr, veiled);
    g_Func::SetLabelShow(m_cQuantLab, look && quantity ? std::to_string(quantity) : "");
    // Near the lower right corner of the last cell covered: (21, -24) from its middle.
    if (m_cQuantLab) m_cQuantLab->Object().SetPosition(reach + Vec2(kSide / 2 - 6, 3 - kSide / 2));
    if (!m_cItemSpr) return;
    m_cItemSpr->Object().SetPosition(middle);
    // The icon takes five sixths of the shorter side: 45 in a single cell, 90 where both sides are
    // 108.
    if (look && DataMgrs::ItemData->Exists(look))
        return ShowItemIcon(m_cItemSpr, look, std::min(width, height) * 5 / 6);
    ShowNoIcon(m_cItemSpr);
    if (const auto frame = Get<Sprite>(); look && frame) {
        m_cItemSpr->SetAtlas(frame->GetAtlas());
        g_Func::SetspriteName(m_cItemSpr, "Item_Unknown");
    }
}
