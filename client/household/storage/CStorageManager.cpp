/*
 * Picks places for items that go into or out of the open storage and sends the requests. Open or
 * AskForCarCase sets the kind and furniture that the moving methods read, so one of them has to
 * come first. Boxes and the garage keep their contents in the player, cupboards and the car case
 * in lists held here, and ThingAt hides the difference. The garage sends whole lists or grid
 * moves, while other kinds go through DoSaveItem and DoGetItem. UpdateCheck works apart from the
 * open storage and uses potions from the experience box.
 */
#include "client/household/storage/CStorageManager.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/household/ThisHouse.h"
#include "client/household/storage/CUI_ApronForm.h"
#include "client/household/storage/CUI_StorageForm.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"

using enum E_StorageKind;
using namespace gFurConst;

namespace {

constexpr int kIsFull = 90290, kTooWide = 90288, kTooBig = 90415, kNotForCupboards = 90318;
constexpr int kNoRoomInBag = 90324, kWrongKind = 72213, kOnlyTwoPlaces = 72128;
constexpr int kNoCamp = 80607, kCannotGoIn = 1100016;
constexpr int kUsesPotions = 1400262, kUsesNoPotions = 1400233;
using Refusal::kSilently;

struct Storage {
    E_StorageKind kind;
    int places;
    Things Cplayer::* things = nullptr;
    uint8_t putCode = 0;  // of a box; the next one takes out
};
constexpr Storage kStorages[] = {
    {S5, MaxSmallCupboardNum},
    {S10, MaxBigCupboardNum},
    {S50, MaxGarageSpace, &Cplayer::Storage50Space},
    {StoreBox, MaxStoreBoxSpace, &Cplayer::StoreBoxSpace, 3},
    {PotionBox, MaxPotionBoxSpace, &Cplayer::PotionBoxSpace, 5},
    {MedicalBox, MaxMedicalBoxSpace, &Cplayer::MedicalBoxSpace, 9},
    {CarCase, MaxCarCaseKindNum},
    {ExpBox, MaxExpBoxSpace, &Cplayer::ExpBoxSpace},
};

// A kind missing from the table, such as None, gets no places, so ThingAt finds nothing in it.
Storage StorageOf(E_StorageKind kind) {
    const auto found = std::ranges::find(kStorages, kind, &Storage::kind);
    return found == std::end(kStorages) ? Storage{kind, 0} : *found;
}

// Entry 0 is never handed out. Null for a place past the end is what stops the loops in Contents
// and UpdateCheck.
Ref<CThing> At(const Things& things, int place) {
    return place >= 1 && place < std::ssize(things) ? things[place] : nullptr;
}

bool FitsStoreBox(int id) {
    const int kind = DataMgrs::ItemData->GetKind(id);
    if (DataMgrs::ItemData->IsComponent(id)) return DataMgrs::ItemData->GetCanOverlap(id);
    return kind == 31 || (kind >= 33 && kind <= 38) || kind == 51;
}

bool IsExpPotion(int id) {
    return DataMgrs::ItemData->GetFitType(id) == 8 && DataMgrs::ItemData->GetSpec(id) == 127;
}

// Moves the whole stack to the place, or to a neighbour of it.
void SendGarageMove(uint8_t kind, Ref<CThing> thing, int from, const CTRE_ItemGrid& target, int to,
                    bool within, uint16_t furniture) {
    if (!thing || !thing->ID()) return;
    // The old place is passed only for a move inside the same grid; a thing from elsewhere has
    // none there, hence 0. If no place is found, nothing is sent.
    if (const int place = target.FindNearPlace(to, thing->ID(), thing->Quant(), within ? from : 0))
        Manager<CConnect>()->SedMessage(
            62, kind, PacketWriter().Write<uint8_t>(from, place, thing->Quant()).Write<uint16_t>(furniture));
}

void SendGarageList(uint8_t kind, uint16_t furniture, std::span<const int> cells) {
    PacketWriter out;
    out.Write<uint16_t>(furniture);
    for (const int cell : cells) out.Write<uint8_t>(cell);
    Manager<CConnect>()->SedMessage(62, kind, out);
}

}  // namespace

// One more than the maximum is made, since places count from 1. The cupboard list suits the big
// kind, and the small one uses its beginning.
void CStorageManager::OnCreate() {
    while (std::ssize(CupBoardItem) <= MaxBigCupboardNum) CupBoardItem.push_back(Record::Make<CThing>());
    while (std::ssize(CarCaseItem) <= MaxCarCaseKindNum) CarCaseItem.push_back(Record::Make<CThing>());
}

void CStorageManager::OnDestroy() {
    g_Func::DestroyAll(CupBoardItem);
    g_Func::DestroyAll(CarCaseItem);
}

void CStorageManager::ResetOnLogout() {
    m_eStorageKind = None;
    m_UseFurIdx = m_carCaseType = Exhibit = 0;
    for (const Things* things : {&CupBoardItem, &CarCaseItem})
        for (const Ref<CThing>& thing : *things) thing->Clear();
    m_expBox = {};
    m_autoUse = false;
}

// --- The open storage

void CStorageManager::Open(E_StorageKind kind, uint16_t furniture) {
    // The form is closed while the old storage is still set, and shown only after the new contents
    // are in place.
    const auto form = Form<CUI_StorageForm>();
    form->Disappear();
    m_eStorageKind = kind;
    m_UseFurIdx = furniture;
    SetItemContents();
    form->Appear();
}

void CStorageManager::OpenExpBox(int bagSlot) {
    // The box is remembered first, so that ExpBoxIdx can find it later. It lies in the bag, so the
    // furniture is 0.
    m_expBox = ChosenThing(bagSlot);
    Open(ExpBox, 0);
    Form<CUI_StorageForm>()->SetLockIdx(bagSlot);
}

void CStorageManager::AskForCarCase(uint16_t furniture) {
    Form<CUI_StorageForm>()->Disappear();
    m_eStorageKind = CarCase;
    m_UseFurIdx = furniture;
    Manager<CConnect>()->SedMessage(62, 51, PacketWriter().Write<uint16_t>(furniture));
}

int CStorageManager::Places() const { return StorageOf(m_eStorageKind).places; }

bool CStorageManager::IsCupboard() const { return m_eStorageKind == S5 || m_eStorageKind == S10; }

Ref<CThing> CStorageManager::CarCaseAt(int place) const { return At(CarCaseItem, place); }

Ref<CThing> CStorageManager::ThingAt(int place) const {
    const auto player = QZ::InGamePlayer();
    // The small cupboard shares its list with the big one, so its own limit has to be checked
    // here; At knows only the list's length.
    if (!player || place > Places()) return nullptr;
    if (const auto things = StorageOf(m_eStorageKind).things) return At(*player.*things, place);
    return At(IsCupboard() ? CupBoardItem : CarCaseItem, place);
}

std::vector<CStorageManager::Stack> CStorageManager::Contents() const {
    // The -1 is not 0, so the place isn't free, and it is no real item, so nothing joins it. Thus
    // a place still waiting for an answer isn't picked again by a later call.
    constexpr Stack kOnItsWay{-1};
    std::vector<Stack> contents(1);
    for (int place = 1; const auto thing = ThingAt(place); ++place)
        contents.push_back(thing->IsAwaited() ? kOnItsWay : Stack{thing->ID(), thing->Quant()});
    return contents;
}

// --- Putting in

// Only the experience box has stacks that grow.
bool CStorageManager::Joins(int item, const Stack& there) const {
    return m_eStorageKind == ExpBox && there.item == item && there.quantity < CThing::MaxThingGridQuant;
}

// A free place, or else a stack of its kind; 0 for none.
int CStorageManager::FindPlace(int item, const std::vector<Stack>& contents) const {
    // Free places go first: with item A in place 1, B in 2 and nothing in 3, more of A goes to 3.
    // Stacks grow only when no place is free.
    for (const bool isFree : {true, false})
        for (size_t place = 1; place < contents.size(); ++place)
            if (isFree ? !contents[place].item : Joins(item, contents[place])) return static_cast<int>(place);
    return 0;
}

// The text that tells why an item doesn't belong into the open storage; 0 when it does.
int CStorageManager::WhyNot(int bagSlot) const {
    const CItemDataManager& items = *DataMgrs::ItemData;
    const int id = CThingManage::IdAt(bagSlot);
    if (!id) return kSilently;
    constexpr int kStaysOutOfCupboards = 0x20;  // a bit of Restrict
    switch (m_eStorageKind) {
        case S5:
        case S10:
            return FirstReason({{CTRE_ItemGrid::GetItemSize(id) != TPoint{1, 1}, kTooWide},
                                {items.IsBigSizeItem(id), kTooBig},
                                {(items.GetRestrict(id) & kStaysOutOfCupboards) != 0, kNotForCupboards},
                                {items.IsCampItem(id), kNoCamp}});
        case StoreBox:
            return FitsStoreBox(id) ? 0 : kWrongKind;
        case PotionBox:
            return items.IsPotionItem(id) ? 0 : kWrongKind;
        case MedicalBox:
            return items.IsMedicalItem(id) ? 0 : kWrongKind;
        case ExpBox:
            return !items.IsOpenUsed(id) ? kSilently : IsExpPotion(id) ? 0 : kWrongKind;
        case CarCase:
            // Closed places depend on the place and not on the item, so DoSaveItem checks them.
            return 0;
        default:
            return kSilently;
    }
}

// Place 0 stands for a storage without a free one.
bool CStorageManager::DoSaveItem(int bagSlot, int place) {
    int refusal = WhyNot(bagSlot);
    if (!refusal && !place) refusal = kIsFull;
    // FindPlace doesn't know of closed places. For type 1 it may give 3, which is refused here
    // since 3 > 2.
    if (!refusal && m_eStorageKind == CarCase && IsClosedPlace(m_carCaseType, place))
        refusal = kOnlyTwoPlaces;
    if (Refuse(refusal)) return false;
    // The place is marked before the answer comes, so that Contents reports it as taken. The
    // checks above have ruled out place 0, for which ThingAt gives null.
    ThingAt(place)->Await();
    // The layouts differ: a box gets its furniture in one byte and the place before the bag slot,
    // while cupboards and the car case get two bytes and the bag slot first.
    if (const uint8_t code = StorageOf(m_eStorageKind).putCode)
        Manager<CConnect>()->SedMessage(62, 52,
                                        PacketWriter().Write<uint8_t>(code, m_UseFurIdx, place, bagSlot));
    else if (m_eStorageKind == ExpBox)
        Manager<CConnect>()->SedMessage(23, 132,
                                        PacketWriter().Write<uint8_t>(1, bagSlot, place, 0, ExpBoxIdx()));
    else
        Manager<CConnect>()->SedMessage(
            62, IsCupboard() ? 41 : 47,
            PacketWriter().Write<uint16_t>(m_UseFurIdx).Write<uint8_t>(bagSlot, place));
    return true;
}

void CStorageManager::PutIn(std::span<const int> bagSlots) {
    if (m_eStorageKind == S50) return SendGarageList(18, m_UseFurIdx, bagSlots);
    std::vector<Stack> contents = Contents();  // as they will be once all that is sent has been answered
    for (const int slot : bagSlots) {
        const int item = CThingManage::IdAt(slot);
        // A stack may need several requests. Suppose a limit of 100, no free place, and stacks of
        // 60 and 90 of the same potion: 45 more are split into 40 for the first and 5 for the
        // second.
        for (int left = CThingManage::ThingAt(slot)->Quant(); left > 0;) {
            const int place = FindPlace(item, contents);
            // With a full storage the place is 0 and DoSaveItem refuses, which must end the loop
            // before entry 0 is written.
            if (!DoSaveItem(slot, place)) return;
            Stack& there = contents[place];
            const int part = std::min(left, CThing::MaxThingGridQuant - there.quantity);
            there = {item, there.quantity + part};
            left -= part;
        }
    }
}

void CStorageManager::DropFromBag(int bagSlot, int place) {
    if (m_eStorageKind == S50) return SendMoveItemToGarage(bagSlot, place);
    if (!ThingAt(place)) return;
    const int item = CThingManage::IdAt(bagSlot);
    const std::vector<Stack> contents = Contents();
    const Stack& there = contents[place];
    // If the chosen place is taken, the item goes wherever FindPlace says. There is one request
    // only, without the splitting of PutIn.
    DoSaveItem(bagSlot, !there.item || Joins(item, there) ? place : FindPlace(item, contents));
}

// --- Taking out

void CStorageManager::DoGetItem(int place) {
    // A vehicle on show has to leave the apron before it leaves the car case.
    if (m_eStorageKind == CarCase) Form<CUI_ApronForm>()->StopShowing(place);
    // The code to take out follows the one to put in: 3 and 4, 5 and 6, 9 and 10.
    if (const uint8_t code = StorageOf(m_eStorageKind).putCode)
        Manager<CConnect>()->SedMessage(62, 52, PacketWriter().Write<uint8_t>(code + 1, m_UseFurIdx, place));
    else if (m_eStorageKind == ExpBox)
        Manager<CConnect>()->SedMessage(23, 132, PacketWriter().Write<uint8_t>(2, place, 0, ExpBoxIdx()));
    else
        Manager<CConnect>()->SedMessage(62, IsCupboard() ? 42 : 48,
                                        PacketWriter().Write<uint16_t>(m_UseFurIdx).Write<uint8_t>(place));
}

void CStorageManager::TakeOut(std::span<const int> places) {
    if (m_eStorageKind == S50) return SendGarageList(19, m_UseFurIdx, places);
    // The grid is a working copy to which each fitting item is added, so later ones are measured
    // against a bag that already holds the earlier.
    CTRE_ItemGrid bag = CThingManage::BagGrid();
    for (const int place : places) {
        const auto thing = ThingAt(place);
        if (!thing || !thing->ID()) continue;
        const bool fits = bag.AddAll(thing->ID(), thing->Quant());
        fits ? DoGetItem(place)
             : Tell(StorageOf(m_eStorageKind).things ? Texts::kBagHasNoRoom : kNoRoomInBag);
        if (!fits && m_eStorageKind != CarCase) return;  // the next vehicle may be smaller
    }
}

// --- Drags of the garage

void CStorageManager::SendMoveItemToGarage(int bagSlot, int place) {
    if (ThisHouse::ItemOf(m_UseFurIdx) && !ThisHouse::IsOnPlayersFloor(m_UseFurIdx))
        return Form<CUI_StorageForm>()->Disappear();
    const int id = CThingManage::IdAt(bagSlot);
    if (DataMgrs::ItemData->IsCampItem(id)) return Tell(kNoCamp);
    if (CItemDataManager::IsItemBag(id) || id == SpecFur_LoveHouse)
        return Tell(DataMgrs::ItemData->GetName(id) + gString::STR(kCannotGoIn));
    SendGarageMove(7, CThingManage::ThingAt(bagSlot), bagSlot,
                   CTRE_ItemGrid::Of(QZ::InGamePlayer()->Storage50Space), place, false, m_UseFurIdx);
}

void CStorageManager::SendMoveGarageItem(int from, int to) {
    SendGarageMove(8, ThingAt(from), from, CTRE_ItemGrid::Of(QZ::InGamePlayer()->Storage50Space), to, true,
                   m_UseFurIdx);
}

void CStorageManager::SendMoveGarageToItem(int place, int bagSlot) {
    SendGarageMove(9, ThingAt(place), place, CThingManage::BagGrid(), bagSlot, false, m_UseFurIdx);
}

// --- The experience box

// It may have been moved in the bag since it was opened.
uint8_t CStorageManager::ExpBoxIdx() const {
    return m_expBox ? m_expBox.Slot() : QZ::InGamePlayer()->FindItem(gSpecialIDConst::ExpBoxID, 0);
}

void CStorageManager::DoCheckAutoUse() {
    m_autoUse = !m_autoUse;
    Tell(m_autoUse ? kUsesPotions : kUsesNoPotions);
    // Ending the wait lets UpdateCheck send at once when the use is switched on again.
    m_useOfPotion.End();
}

void CStorageManager::UpdateCheck() {
    // This runs each frame, so the pending request is what keeps it to one potion at a time.
    if (!m_autoUse || m_useOfPotion.Waiting() || !QZ::IsInGame() || QZ::IsFighting()) return;
    constexpr int kNoPotionWorks = 2;
    const auto player = QZ::InGamePlayer();
    if (!player || player->isExpDBUse != kNoPotionWorks) return;
    // Uses the first filled place and then leaves, even when no box was found and nothing was
    // sent.
    for (int place = 1; const auto thing = At(player->ExpBoxSpace, place); ++place) {
        if (!thing->ID()) continue;
        if (const uint8_t box = ExpBoxIdx())
            m_useOfPotion.Send(23, 132, PacketWriter().Write<uint8_t>(3, place, 1, box),
                               PendingRequest::kLongPatience);
        return;
    }
}
