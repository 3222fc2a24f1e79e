// What the server tells CStorageManager. A place that a storage doesn't have costs the record that names it.
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/FixedRecord.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/house/CUtensilManage.h"
#include "client/household/ThisHouse.h"
#include "client/household/storage/CStorageManager.h"
#include "client/items/CTRE_ItemGrid.h"
#include "client/items/CThing.h"
#include "client/items/ThingRecords.h"

using gString::STR;

namespace {

constexpr int kGot = 40049, kPiecesOf = 40050, kWentInto = 1400067;

// Index 0 is no place, so a list of 51 entries answers for 1 to 50. Null covers both a missing
// player and a number out of range, and callers test just that.
Ref<CThing> PlayersThing(Things Cplayer::* things, int place) {
    const auto player = QZ::InGamePlayer();
    return player && place >= 1 && place < std::ssize(*player.*things) ? (*player.*things)[place] : nullptr;
}

rThingBuf ReadThing(PacketReader& in) {
    return g_Func::ByteAryToStruct<rThingBuf>(in.ReadBytes(g_Func::RecordSize<rThingBuf>()));
}

// A record without ID or quantity empties the place. SetItemContents relies on this when it passes
// a blank record.
void Fill(CThing& thing, const rThingBuf& from) {
    if (!from.ID || !from.Quant) return thing.Clear();
    thing.Refill(from.ID, from.Quant, StateOf(from));
}

// The two runs of fields in which the messages of the garage agree.
void ReadWear(PacketReader& in, rThingBuf& thing) {
    // The order of reads is the order on the wire, and the loop takes its four bytes in the order
    // listed.
    thing.ID = in.Read<uint16_t>();
    for (uint8_t* field : {&thing.Quant, &thing.Damage, &thing.Element, &thing.ElementValue})
        *field = in.Read<uint8_t>();
    thing.Durable = in.Read<int32_t>();
    thing.Firing = in.Read<uint16_t>();
}

void ReadForging(PacketReader& in, rThingBuf& thing) {
    thing.MagicSparId = in.Read<uint16_t>();
    thing.AvailTime = in.Read<double>();
    thing.BeatLv = in.Read<uint8_t>();
    thing.Differ = in.Read<uint8_t>();
    thing.Modeling = in.Read<uint16_t>();
}

// Place 0 asks for a free place that suits the item, so the item's ID has to be read before this
// is called. If the search yields 0 as well, PlayersThing turns it into null.
Ref<CThing> GaragePlace(int place, int item) {
    const auto player = QZ::InGamePlayer();
    if (player && !place) place = CTRE_ItemGrid::Of(player->Storage50Space).FindEmpty(item);
    return PlayersThing(&Cplayer::Storage50Space, place);
}

// Furniture 0 stands for none in particular.
struct Address {
    // Members are initialized in the order of their declaration, which must therefore stay
    // furniture, place, row as in the message.
    explicit Address(PacketReader& in)
        : furniture(in.Read<uint16_t>()), place(in.Read<uint8_t>()), row(in.Read<uint8_t>()) {}
    bool IsInCupboard() const {
        return row <= gFurConst::MaxFurSavItemNum &&
               (!furniture || DataMgrs::ItemData->IscupboardFur(ThisHouse::ItemOf(furniture)));
    }
    // Row starts at 1 here because it picks the entry of CarCaseItem. Place may be 0. With orApron
    // a piece of the apron kind passes as well.
    bool IsInCarCase(bool orApron) const {
        const int item = ThisHouse::ItemOf(furniture);
        return place <= gFurConst::MaxCarCaseKindNum && row >= 1 && row <= gFurConst::MaxCarCaseKindNum &&
               (!furniture || CItemDataManager::IsCarCase(item) ||
                (orApron && CItemDataManager::IsApronCase(item)));
    }
    uint16_t furniture;
    uint8_t place, row;
};

}  // namespace

// --- The garage

// A row replaces what its place held, so that a list which comes again doubles nothing.
void CStorageManager::RevGarage(PacketReader& in) {
    // A row is 1 byte for the place, 12 of wear, 14 of forging and 5 after them, which makes 32.
    // With 66 bytes left the loop runs twice and stops at the 2 that belong to the furniture. A
    // field added to a row has to be added here too.
    constexpr size_t kRow = 32, kFurnitureAtEnd = 2;
    while (in.Left() >= kRow + kFurnitureAtEnd) {
        const int place = in.Read<uint8_t>();
        rThingBuf row;
        ReadWear(in, row);
        ReadForging(in, row);
        row.GetItemID = in.Read<uint16_t>();
        row.SaddleBeatLv = in.Read<uint8_t>();
        row.EnhanceLv = in.Read<uint16_t>();
        // The whole row has been read by now, so a place that doesn't exist skips this row and the
        // next one still starts at the right byte.
        if (const auto thing = GaragePlace(place, row.ID)) Fill(*thing, row);
    }
}

// The fields don't lie as in RevGarage: the place follows the wear, SaddleBeatLv comes before
// GetItemID, and EnhanceLv has one byte instead of two. The tail can't be shared for that reason.
void CStorageManager::AddGarageItem(PacketReader& in) {
    rThingBuf more;
    ReadWear(in, more);
    const auto thing = GaragePlace(in.Read<uint8_t>(), more.ID);
    ReadForging(in, more);
    more.SaddleBeatLv = in.Read<uint8_t>();
    more.GetItemID = in.Read<uint16_t>();
    const bool announced = in.Read<bool>();
    more.EnhanceLv = in.Read<uint8_t>();
    if (!thing) return;
    // Adds to what the place holds, whereas the full list replaces it.
    thing->AddItem(more.ID, more.Quant, StateOf(more));
    if (announced)
        Tell(STR(kGot) + std::to_string(more.Quant) + STR(kPiecesOf) + DataMgrs::ItemData->GetName(more.ID));
}

void CStorageManager::DelGarageItemIdx(PacketReader& in) {
    // The place is read in the condition and the quantity after it, which matches the message.
    if (const auto thing = PlayersThing(&Cplayer::Storage50Space, in.Read<uint8_t>()))
        thing->DelItem(in.Read<uint8_t>());
}

// --- Cupboards and the car case

void CStorageManager::SetItemContents() {
    // Rebuilds all places of the open cupboard from the house's records. Each place names a row,
    // and the row holds the thing. Row 0 or one beyond the table leaves the place empty.
    if (!IsCupboard()) return;
    const auto& rows = Manager<CUtensilManage>()->SIFItemary;
    for (int place = 1; place <= gFurConst::MaxBigCupboardNum; ++place) {
        const int row = ThisHouse::Content(m_UseFurIdx, place);
        Fill(*CupBoardItem[place],
             row >= 1 && row < std::ssize(rows) ? rows[row].SaveThingData : rThingBuf());
    }
}

void CStorageManager::RevCupboardItem(PacketReader& in) {
    const Address to(in);
    if (!to.IsInCupboard()) return;
    // The row and the link from place to row are both written before SetItemContents, which
    // follows that link to find the thing.
    Manager<CUtensilManage>()->SIFItemary[to.row] = {to.furniture, to.place, ReadThing(in)};
    ThisHouse::SetContent(to.furniture, to.place, to.row);
    SetItemContents();
}

void CStorageManager::RevCupboardItemGone(PacketReader& in) {
    const Address from(in);
    if (!from.IsInCupboard()) return;
    // Empties the row and looks at what it held in one step. If it was empty already, the link of
    // the place stays as it is and nothing is redrawn.
    if (!std::exchange(Manager<CUtensilManage>()->SIFItemary[from.row], {}).SaveThingData.ID) return;
    ThisHouse::SetContent(from.furniture, from.place, 0);
    SetItemContents();
}

// Car case things lie directly in CarCaseItem under their row, without the table that cupboards
// use, so no refresh follows.
void CStorageManager::RevCarCaseItem(PacketReader& in) {
    const Address to(in);
    if (!to.IsInCarCase(/*orApron=*/true)) return;
    Fill(*CarCaseItem[to.row], ReadThing(in));
    ThisHouse::SetContent(to.furniture, to.place, to.row);
}

void CStorageManager::RevCarCaseItemGone(PacketReader& in) {
    const Address from(in);
    // Unlike an arrival, a removal that names an apron is ignored.
    if (!from.IsInCarCase(/*orApron=*/false)) return;
    CarCaseItem[from.row]->Clear();
    ThisHouse::SetContent(from.furniture, from.place, 0);
}

// The player may have opened another storage meanwhile.
void CStorageManager::RevOpenCarCase(PacketReader& in) {
    // Stored before Open, since the window asks for the type when it works out its usable places.
    m_carCaseType = in.Read<uint8_t>();
    if (m_eStorageKind == E_StorageKind::CarCase) Open(m_eStorageKind, m_UseFurIdx);
}

// --- Boxes

void CStorageManager::RevMutiBoxResult(PacketReader& in) {
    // Two codes each, from 3 on: the odd one has put in, the even one has taken out.
    static constexpr Things Cplayer::* kBoxes[] = {&Cplayer::StoreBoxSpace, &Cplayer::PotionBoxSpace,
                                                   &Cplayer::PledgeBoxSpace, &Cplayer::MedicalBoxSpace};
    const int code = in.Read<uint8_t>();
    // Codes pair up by whole division: 7 and 8 both give 2, the pledge box, where 7 puts in and 8
    // takes out. Codes outside 3 to 10 are dropped before a place is read.
    const auto thing =
        code >= 3 && code <= 10 ? PlayersThing(kBoxes[(code - 3) / 2], in.Read<uint8_t>()) : nullptr;
    if (!thing) return;
    if (code % 2 == 0) return thing->Clear();
    thing->SetID(in.Read<uint16_t>());
    thing->SetQuant(in.Read<uint8_t>());
}

// The place comes before the branch because all three messages carry it. Only the stored one has
// more fields, which RevStoreExpP reads.
void CStorageManager::RevExpBox(PacketReader& in) {
    enum { kStored = 1, kCleared, kUsed };
    const int what = in.Read<uint8_t>();
    const auto thing = PlayersThing(&Cplayer::ExpBoxSpace, in.Read<uint8_t>());
    if (!thing) return;
    if (what == kStored) RevStoreExpP(*thing, in);
    if (what == kCleared) thing->Clear();
    if (what != kUsed) return;
    m_useOfPotion.End();
    thing->DelItem(1);
    // The player exists here, as PlayersThing gives no thing without one.
    QZ::InGamePlayer()->isExpDBUse = 1;  // which may be told later, and costs no second one
    Coins();
}

void CStorageManager::RevStoreExpP(CThing& place, PacketReader& in) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    const int id = in.Read<uint16_t>(), more = in.Read<uint8_t>();
    // Leaves the place untouched unless the item is of the open-used sort and has either fit type
    // 8 or a spec other than 127.
    if (!items.IsOpenUsed(id) || (items.GetFitType(id) != 8 && items.GetSpec(id) == 127)) return;
    // The sum stops at 255: 250 and 10 more give 255.
    const int quantity = std::min(place.Quant() + more, 255);
    place.SetID(id);
    place.SetQuant(quantity);
    // The contents are already updated. This flag decides only whether the player gets the message
    // and the sound.
    if (!in.Read<bool>()) return;
    Tell(std::to_string(more) + STR(Texts::kPieces) + items.GetName(id) + STR(kWentInto) +
         items.GetName(gSpecialIDConst::ExpBoxID));
    Coins();
}
