/*
 * Turns the server's bank messages into changes of the player's BankThing cells. Each handler
 * reads its record in the layout of that message, then adds, refills or removes through
 * CBankThing. An item has its number in its first cell alone, while HeadIdx marks every cell that
 * it covers, so MarkFootprints has to run after changes to what lies where, before FindEmpty is
 * asked again. Without a player in the game the cells can't be reached, and the handlers leave
 * them alone.
 */
#include "client/items/CBankThingManage.h"

#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/Format.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/items/CBankThing.h"
#include "client/items/ThingRecords.h"

using BankCells::kCount;
using BankCells::kInRow;

namespace {

constexpr int kBankFull = 30046, kRowUnlocked = 1400326;

// A cell that a message names.
CBankThing& Checked(int cell) {
    // ThingAt also answers null without a player, so callers make sure of one first, or this
    // throws even for a good cell number.
    const auto thing = CBankThingManage::ThingAt(cell);
    if (!thing) throw std::out_of_range(Format("the bank has no cell {0}", cell));
    return *thing;
}

// Each cell learns anew which item covers it.
void MarkFootprints() {
    // All marks go first, because an item that has left would otherwise keep its cells covered.
    for (int cell = 1; cell <= kCount; ++cell) Checked(cell).HeadIdx = 0;
    for (uint8_t head = 1; head <= kCount; ++head) {
        if (!Checked(head).ID()) continue;
        // An item of 2 by 2 with its head in cell 1 marks cells 1, 2, 1 + kInRow and 2 + kInRow.
        // Cells that would fall beyond the bank are passed over.
        const TPoint size = CTRE_ItemGrid::GetItemSize(Checked(head).ID());
        for (int y = 0; y < size.y; ++y)
            for (int x = 0; x < size.x; ++x)
                if (const auto covered = CBankThingManage::ThingAt(head + x + kInRow * y))
                    covered->HeadIdx = head;
    }
}

// The messages share a record up to the bound item, and differ in what follows it.
struct BankRecord {
    explicit BankRecord(PacketReader& in)
        : item(in.Read<uint16_t>()), quantity(in.Read<uint8_t>()), state(ReadBankedState(in)) {}

    BankRecord& WithDurability(PacketReader& in) {
        state.Durable = in.Read<int32_t>();
        state.Firing = in.Read<uint16_t>();
        return *this;
    }
    BankRecord& WithLevels(PacketReader& in) {
        state.SaddleBeatLv = in.Read<uint8_t>();
        state.EnhanceLv = in.Read<uint16_t>();
        return *this;
    }

    // Members are initialised in the order of these declarations, so it must stay the order of the
    // fields in the message.
    uint16_t item;
    uint8_t quantity;
    ThingState state;
};

}  // namespace

Ref<CBankThing> CBankThingManage::ThingAt(int cell) {
    const auto player = QZ::InGamePlayer();
    // The null beyond the last cell is what ends the loops in FindID and ClearAllThing.
    return player && cell >= 1 && cell <= kCount ? player->BankThing[cell] : nullptr;
}

CTRE_ItemGrid CBankThingManage::Grid(int lastCell) {
    const auto player = QZ::InGamePlayer();
    // Index 0 of the array goes along unused, so that cell numbers serve as indexes: 50 cells make
    // a span of 51.
    return player ? CTRE_ItemGrid::Of(std::span(player->BankThing).first(lastCell + 1)) : CTRE_ItemGrid(0);
}

uint8_t CBankThingManage::FindID(int item, bool checkSpace) {
    for (uint8_t cell = 1; const auto thing = ThingAt(cell); ++cell)
        if (thing->ID() == item && thing->Quant() > 0 &&
            (!checkSpace || thing->Quant() < CBaseThing::MaxThingGridQuant))
            return cell;
    return 0;
}

// A covered cell has no number of its own, so HeadIdx has to be 0 as well before a cell counts as
// free.
uint8_t CBankThingManage::FindEmpty(int item) {
    return BankCells::FindEmpty(CTRE_ItemGrid::GetItemSize(item), [](int cell) {
        const auto thing = ThingAt(cell);
        return thing && !thing->ID() && !thing->HeadIdx;
    });
}

void CBankThingManage::AddBankItem(int item, int quantity, const ThingState& state) {
    // Fills stacks that have room, then opens new cells. With 30 in a stack, 70 more put 20 there
    // and 50 into a free cell. Items that don't stack go in one per round, as AddItem then answers
    // 1.
    while (item && quantity > 0) {
        uint8_t cell = DataMgrs::ItemData->GetCanOverlap(item) ? FindID(item, /*checkSpace=*/true) : 0;
        if (!cell) cell = FindEmpty(item);
        if (!cell) return Tell(kBankFull);
        quantity -= ThingAt(cell)->AddItem(item, quantity, state);
        // Inside the loop, since the next FindEmpty must see the cells that this piece covers.
        MarkFootprints();
    }
}

void CBankThingManage::AddBankItem2(int item, int quantity, const ThingState& state, int cell) {
    if (!item || !quantity) return;
    if (!cell) cell = FindEmpty(item);
    if (!cell) return Tell(kBankFull);
    CBankThing& thing = Checked(cell);
    if (thing.ID() != item) thing.Clear();  // the server knows better what lies there
    thing.AddItem(item, quantity, state);
    MarkFootprints();
}

void CBankThingManage::DelBankItem(int item, int quantity) {
    // Takes from the first cell with the item, then the next: 60 pieces empty a stack of 50 and
    // take 10 from another. It ends early when no cell has any left.
    while (const uint8_t cell = quantity > 0 ? FindID(item, /*checkSpace=*/false) : 0)
        quantity -= ThingAt(cell)->DelItem(quantity);
    MarkFootprints();
}

void CBankThingManage::RevInitThing(PacketReader& in) {
    constexpr size_t kRecordBytes = 32;
    while (QZ::InGamePlayer() && in.Left() >= kRecordBytes) {
        const auto cell = in.Read<uint8_t>();
        const BankRecord record = BankRecord(in).WithDurability(in).WithLevels(in);
        // Tested after the whole record is read, so that the next one starts at its proper byte.
        if (!cell) continue;
        // Refill replaces the contents rather than adding to them, and keeps the stamp and lock of
        // an unchanged item.
        Checked(cell).Refill(record.item, record.quantity, record.state);
        MarkFootprints();
    }
}

void CBankThingManage::RevGetItem(PacketReader& in) {
    const BankRecord record = BankRecord(in).WithDurability(in).WithLevels(in);
    if (QZ::InGamePlayer()) AddBankItem(record.item, record.quantity, record.state);
}

void CBankThingManage::RevGetItemIdx(PacketReader& in) {
    const auto cell = in.Read<uint8_t>();
    const BankRecord record = BankRecord(in).WithLevels(in);
    if (QZ::InGamePlayer() && cell) AddBankItem2(record.item, record.quantity, record.state, cell);
}

void CBankThingManage::RevMoveItem(PacketReader& in) {
    BankRecord record = BankRecord(in).WithDurability(in);
    // In this message the cell stands between the durability and the levels, which is why the
    // record is read in two parts.
    const auto cell = in.Read<uint8_t>();
    record.WithLevels(in);
    // A cell of 0 is let through here, and AddBankItem2 then looks for a free one.
    if (QZ::InGamePlayer()) AddBankItem2(record.item, record.quantity, record.state, cell);
}

void CBankThingManage::RevDelItem(PacketReader& in) {
    const auto item = in.Read<uint16_t>();
    if (QZ::InGamePlayer()) DelBankItem(item, in.Read<uint8_t>());
}

void CBankThingManage::RevDelItemIdx(PacketReader& in) {
    const auto cell = in.Read<uint8_t>(), quantity = in.Read<uint8_t>();
    if (!QZ::InGamePlayer() || !cell) return;
    Checked(cell).DelItem(quantity);
    MarkFootprints();
}

void CBankThingManage::ClearAllThing(PacketReader&) {
    // Clear also resets HeadIdx through CBankThing::Empty, so the footprints need no new marking.
    for (int cell = 1; const auto thing = ThingAt(cell); ++cell) thing->Clear();
}

void CBankThingManage::RevReleaseBankGridResult(PacketReader& in) {
    m_byCurrentReleaseLockCount = std::min<int>(in.Read<uint8_t>(), C_MaxReleaseLockCount);
    if (in.Read<bool>()) Tell(kRowUnlocked);
}
