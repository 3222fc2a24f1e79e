// Merchants: their stores, whose lists stand in the events, what they buy, and the activity's exchange.
#include "client/base/data/events/SceneEvents.h"
#include "client/base/types/FixedRecord.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/ItemRecords.h"
#include "sample/server/GameServer.h"
#include "sample/server/events/Events.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"

namespace {

constexpr uint8_t kStores = 27, kMostSlots = 10;
enum Deal : uint8_t { kEquipment, kThings };

// Slot by slot; what the bag has no room for stays in the store.
void Buy(Visitor& one, PacketReader& in) {
    enum : uint8_t { kBought = 1, kNoRoom, kNoGold, kRefused };
    const auto answer = [&](uint8_t result) { one.Send(kStores, 1, PacketWriter().Write<uint8_t>(result)); };
    const TSurface* store = EventMenu(one);
    const auto slots = in.Read<uint8_t>();
    // Without an open store, or with one whose list is a box, there is nothing to buy.
    if (!store || store->ListActMode == TSurface::Box || slots > kMostSlots) return answer(kRefused);
    // What is worn in the last equipment place can halve all prices.
    const int part = Items(one).IsHalfStorePriceItem(one.character->equipment.back()) ? 2 : 1;
    bool fits = true;
    for (int slot = 0; slot < slots; ++slot) {
        const size_t row = in.Read<uint8_t>();
        const int quantity = in.Read<uint8_t>();
        if (row < 1 || row > store->Sentence.size() || quantity < 1) return answer(kRefused);
        const uint16_t item = store->Sentence[row - 1].DBNo;
        // Multiplied in 64 bits, so that a large quantity cannot overflow, and halved last: three
        // pieces at 5 come to 15 / 2 = 7, not 3 * 2 = 6.
        const int64_t price = int64_t{Items(one).GetPrice(item)} * quantity / part;
        if (price > one.character->gold) return answer(kNoGold);
        // The gold was compared with the price just before, so payment follows only once the bag
        // has taken the item. The gold left over then decides about the next slot.
        if (Give(one, item, quantity))
            TakeGold(one, price, Giving::Silent);
        else
            fits = false;
    }
    answer(fits ? kBought : kNoRoom);
}

void Sell(Visitor& one, PacketReader& in) {
    enum : uint8_t { kSold = 1, kNotWanted, kPurseFull, kRefused };
    const auto answer = [&](uint8_t result) { one.Send(kStores, 2, PacketWriter().Write<uint8_t>(result)); };
    // The last byte tells equipment from other things, and those before it are the slots to sell.
    const std::string fields = in.ReadRest().bytes;
    if (!IsInEvent(one) || fields.empty()) return answer(kRefused);
    for (const uint8_t slot : fields.substr(0, fields.size() - 1)) {
        if (!one.character->bag.contains(slot)) return answer(kRefused);
        // A copy, as the entry in the bag may be gone after TakeAt.
        const CarriedThing thing = one.character->bag.at(slot);
        // Despite the names, a result other than 0 means that the merchant does not take the
        // thing.
        if (fields.back() == kEquipment ? Items(one).IsCanSellEquipToNpc(thing.item)
                                        : Items(one).IsCanSellItemToNpc(thing.item))
            return answer(kNotWanted);
        // Paid before the thing is taken, so a purse that is too full leaves it in the bag. Slots
        // sold earlier in the same message stay sold.
        if (!GiveGold(one, int64_t{Items(one).GetOneItem(thing.item).SellPrice} * thing.quantity))
            return answer(kPurseFull);
        TakeAt(one, slot, thing.quantity);
    }
    answer(kSold);
}

// Kind is the message that opens the window on the client, 3 for things and 4 for equipment; the
// event waits for the client after it.
template <uint8_t Kind>
Then OpenBuyer(Visitor& one, CommandWords&) {
    one.Send(kStores, Kind);
    return Then::WaitForClient;
}

// The same record is sent on entering and consulted by Exchange, so the offers shown are those
// that count. Its lists run side by side, with place 0 left empty because rows start at 1: row 2
// gives six of 33200 for two tickets.
rActivityExchange AutumnExchange() {
    constexpr uint16_t kTicket = 35300;
    constexpr double kFarFuture = 100'000;
    rActivityExchange exchange{.NpcID = 11091,
                               .EndTime = kFarFuture,
                               .ID = {0, 33003, 33200, 35301, 22011, 25091},
                               .Quant = {0, 3, 6, 1, 1, 1},
                               .NeedID = {0, kTicket, kTicket, kTicket, kTicket, kTicket},
                               .NeedQuant = {0, 1, 2, 5, 12, 30}};
    const PacketText name = PacketWriter().WriteText(GBig5Fun::GetBytes("換貨小梅"));
    std::ranges::copy(name.bytes, exchange.NpcName.begin());
    return exchange;
}

void Exchange(Visitor& one, PacketReader& in) {
    enum : uint8_t { kDone, kTooFew, kNoRoom, kRefused = 4 };
    const auto answer = [&](uint8_t result) { one.Send(kStores, 7, PacketWriter().Write<uint8_t>(result)); };
    const rActivityExchange offers = AutumnExchange();
    const auto slots = in.Read<uint8_t>();
    if (in.Read<uint8_t>() != 1 || slots > kMostSlots) return answer(kRefused);
    bool fits = true;
    for (int slot = 0; slot < slots; ++slot) {
        const size_t row = in.Read<uint8_t>();
        // Row 0 is the empty place and is refused like one past the end.
        if (row < 1 || row >= offers.ID.size()) return answer(kRefused);
        // Counted afresh for each slot, after the tickets for earlier ones are gone, so naming a
        // row twice needs tickets for both. The answer names the item that is lacking.
        if (CountOf(one, offers.NeedID[row]) < offers.NeedQuant[row])
            return one.Send(kStores, 7,
                            PacketWriter().Write<uint8_t>(kTooFew).Write<uint16_t>(offers.NeedID[row]));
        // Tickets are taken only for what found room. A slot without room does not stop the rest,
        // but makes the final answer kNoRoom.
        if (Give(one, offers.ID[row], offers.Quant[row]))
            Take(one, offers.NeedID[row], offers.NeedQuant[row]);
        else
            fits = false;
    }
    answer(fits ? kDone : kNoRoom);
}

const Answers kAnswers{{27, 1, Buy}, {27, 2, Sell}, {27, 4, Exchange}};
const EventActions kActions{{"buy-things", OpenBuyer<3>}, {"buy-equipment", OpenBuyer<4>}};
const On kEnter{
    Hooks::EnterGame, [](Visitor& one) {
        one.Send(1, 31,
                 PacketWriter().Write<uint8_t>(1).WriteBytes(g_Func::StructToByteAry(AutumnExchange())));
    }};

}  // namespace
