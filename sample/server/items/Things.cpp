/*
 * Keeps the bag as a grid in which things cover one or more cells, and keeps the purse within its
 * limits. Giving first plans the places with Spread, or tests one place with FitsAt, and changes
 * the bag only when everything fits. Taking goes through TakeAt, which changes the bag, tells the
 * client and then calls Hooks::TakenFrom, so listeners see the bag as it is afterwards. The client
 * places announced gifts by itself, so Spread has to follow the same order as the client does.
 * Gold changes pass through ChangeGold, which refuses whatever would leave the range from 0 to
 * kMostGold.
 */
#include "sample/server/items/Things.h"

#include <bitset>

#include "sample/server/GameServer.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/social/SocialChat.h"

namespace {

// With 50 places this makes 10 rows. Places count from 1 along the rows, so place 7 is the second
// cell of the second row.
constexpr int kColumns = 5;
using Cells = std::bitset<kBagPlaces + 1>;

// The cells that an item covers with its top left at a place; none when it would stick out of the bag.
Cells CellsOf(const COneItemData& item, int place) {
    // An item that lacks either measure counts as a single cell.
    const bool isSized = item.ItemW && item.ItemH;
    const int width = isSized ? item.ItemW : 1, height = isSized ? item.ItemH : 1;
    Cells cells;
    // At place 5 a width of 2 gives 4 + 2 = 6 columns, which is too wide; at place 46 a height of
    // 2 reaches place 51, which is too low. The empty result means that the item can't lie there,
    // and callers must test for it, because an empty set overlaps nothing.
    if ((place - 1) % kColumns + width > kColumns || place + (height - 1) * kColumns > kBagPlaces)
        return cells;
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) cells.set(place + row * kColumns + column);
    return cells;
}

// One step of a plan by Spread: how many pieces go to which place, be it a stack that is there
// already or a new one.
struct Share {
    uint8_t place, quantity;
};

// Where items go, as the client has it: onto the stacks of their kind, then to the first places where they
// fit. Empty when they don't.
std::vector<Share> Spread(Visitor& one, uint16_t item, int quantity) {
    const auto& items = Items(one);
    if (!items.Exists(item)) throw std::runtime_error(fmt::format("there is no item {}", item));
    // What can't be stacked gets a place of its own for each piece.
    const int most = items.GetCanOverlap(item) ? kMostInStack : 1;
    std::vector<Share> shares;
    // Lowers the quantity still to be placed with each share. A full stack has no room left and
    // gets no share, and neither does anything once the quantity is used up.
    const auto put = [&](int place, int room) {
        const int part = std::min(quantity, room);
        if (part <= 0) return;
        shares.push_back({static_cast<uint8_t>(place), static_cast<uint8_t>(part)});
        quantity -= part;
    };
    Cells taken;
    // The whole bag is walked even when the stacks take everything, so that the cells of all
    // things are known before new places are sought. A held place still covers its cells but gets
    // nothing added.
    for (const auto& [place, thing] : one.character->bag) {
        taken |= CellsOf(items.GetOneItem(thing.item), place);
        if (thing.item == item && !Hooks::HoldsPlace(one, place)) put(place, most - thing.quantity);
    }
    for (int place = 1; place <= kBagPlaces && quantity > 0; ++place) {
        const Cells cells = CellsOf(items.GetOneItem(item), place);
        // No cells means that the item would stick out; a shared cell means that something lies
        // there or was planned there just before.
        if (cells.none() || (cells & taken).any()) continue;
        taken |= cells;
        put(place, most);
    }
    // A part that fits is worth nothing to the callers. For 70 pieces of one cell with a stack of
    // 30 at place 1 and place 2 free, the plan is 20 and 50; without a free place it is empty. A
    // quantity of 0 or less also gives an empty plan.
    if (quantity > 0) shares.clear();
    return shares;
}

void PutAway(Character& owner, const CarriedThing& thing, const std::vector<Share>& shares) {
    for (const auto [place, part] : shares) {
        // A new place gets a copy of the thing with all its qualities, but its quantity is
        // replaced by the share. A stack that is there already keeps its own qualities and only
        // grows.
        const auto [there, isNew] = owner.bag.try_emplace(place, thing);
        there->second.quantity = (isNew ? 0 : there->second.quantity) + part;
    }
}

// What all messages about an item have in common.
PacketText Qualities(const CarriedThing& thing) {
    // The order and widths of the fields are the message format, shared by gifts and SendBag, so a
    // change here alters both.
    PacketWriter out;
    out.Write<uint8_t>(thing.damage, thing.element, thing.elementValue).Write<int32_t>(thing.used);
    out.Write<uint16_t>(thing.firing, thing.spar).Write<double>(thing.until);
    return out.Write<uint8_t>(thing.beatLevel, thing.differ).Write<uint16_t>(thing.modeling, thing.madeFrom);
}

PacketText Gift(const CarriedThing& thing, bool isAnnounced) {
    // The enhancement has one byte here, which is why GiveMany and GiveAt send the whole bag after
    // a value above 255.
    return PacketWriter()
        .WriteBytes(Qualities(thing))
        .Write<bool>(isAnnounced)
        .Write<uint8_t>(thing.saddleLevel, Limit<uint8_t>(thing.enhancement));
}

void SendSilentGift(Visitor& to, const CarriedThing& thing, int place, int quantity) {
    PacketWriter out;
    out.Write<uint8_t>(place).Write<uint16_t>(thing.item).Write<uint8_t>(quantity);
    to.Send(23, 8, out.WriteBytes(Gift(thing, false)));
}

bool GiveMany(Visitor& to, const CarriedThing& thing, int quantity, Giving how) {
    // The plan is made before anything changes, so a refusal leaves both the bag and the client
    // alone.
    const auto shares = Spread(to, thing.item, quantity);
    if (shares.empty()) return false;
    PutAway(*to.character, thing, shares);
    if (how == Giving::Silent)
        for (const auto [place, part] : shares) SendSilentGift(to, thing, place, part);
    // The message that announces names no places; the client finds the same ones.
    if (how == Giving::Announced)
        to.Send(23, 6, PacketWriter().Write<uint16_t>(thing.item, quantity).WriteBytes(Gift(thing, true)));
    if (!std::in_range<uint8_t>(thing.enhancement)) SendBag(to);  // neither message has room for it
    return true;
}

bool ChangeGold(Visitor& one, int64_t change, Giving how) {
    int32_t& gold = one.character->gold;
    // Compares with what is still free in the purse: with 9,999,990 held, 9 more fit and 10 are
    // refused. Passing this also means that the change fits the 32 bits it is cast to below.
    if (change > kMostGold - gold || change < -gold) return false;
    if (change == 0) return true;
    gold += static_cast<int32_t>(change);
    // The silent message carries the new total, the announced ones only the difference, without
    // its sign: kind 1 for a gain, kind 2 for a loss.
    if (how == Giving::Silent)
        one.Send(26, 4, PacketWriter().Write<int32_t>(gold));
    else
        one.Send(26, change > 0 ? 1 : 2, PacketWriter().Write<int32_t>(std::abs(change)));
    return true;
}

void SendBelongings(Visitor& visitor) {
    SendBag(visitor);
    visitor.Send(26, 4, PacketWriter().Write<int32_t>(visitor.character->gold));
}
const On kEnter{Hooks::EnterGame, SendBelongings, -10};

void GiveCommand(Visitor& one, CommandWords& words) {
    const auto item = Narrow<uint16_t>(words.Number());
    if (!Give(one, item, words.Number(1), Giving::Silent)) throw std::runtime_error("the bag has no room");
}
void TakeCommand(Visitor& one, CommandWords& words) {
    const auto item = Narrow<uint16_t>(words.Number());
    if (!Take(one, item, words.Number(1))) throw std::runtime_error("the bag holds less than that");
}
void HoldsCommand(Visitor& one, CommandWords& words) {
    const int held = CountOf(one, Narrow<uint16_t>(words.Number()));
    // A check for scripts: it changes nothing and throws unless the count is exactly the number
    // given.
    if (held != words.Number()) throw std::runtime_error(fmt::format("the bag holds {}", held));
}
void GoldCommand(Visitor& one, CommandWords& words) {
    // The number is the purse wanted, not a change: 500 asked for with 800 held becomes -300. The
    // subtraction is done in 64 bits so that it can't overflow.
    if (!ChangeGold(one, int64_t{words.Number()} - one.character->gold, Giving::Silent))
        throw std::runtime_error("no purse holds that");
}
const Commands kThings{
    {"give", GiveCommand}, {"take", TakeCommand}, {"holds", HoldsCommand}, {"gold", GoldCommand}};

}  // namespace

bool GiveAt(Visitor& to, const CarriedThing& thing, uint8_t place) {
    auto& bag = to.character->bag;
    const int there = bag.contains(place) ? bag[place].quantity : 0;
    // The stack must take the whole quantity, as nothing is spread to other places from here: 30
    // and 20 make a full stack, 30 and 21 don't. Then FitsAt decides, and the stack itself is in
    // the way.
    const bool stacks = there && bag[place].item == thing.item && there + thing.quantity <= kMostInStack &&
                        Items(to).GetCanOverlap(thing.item);
    if (!stacks && !FitsAt(to, thing.item, place)) return false;
    bag.try_emplace(place, thing).first->second.quantity = Narrow<uint8_t>(there + thing.quantity);
    SendSilentGift(to, thing, place, thing.quantity);
    if (!std::in_range<uint8_t>(thing.enhancement)) SendBag(to);
    return true;
}

bool Give(Visitor& to, uint16_t item, int quantity, Giving how) {
    return GiveMany(to, {item}, quantity, how);
}
bool Give(Visitor& to, const CarriedThing& thing, Giving how) {
    return GiveMany(to, thing, thing.quantity, how);
}
bool HasRoomFor(Visitor& one, uint16_t item, int quantity) { return !Spread(one, item, quantity).empty(); }

bool HasRoomFor(Visitor& one, const std::vector<std::pair<uint16_t, int>>& things) {
    auto bag = one.character->bag;
    // Spread and PutAway work on the visitor's own bag, so the copy takes its place for the trial
    // and the original waits in the local variable. Each thing is put away before the next is
    // tried, so two can't claim the same cells.
    std::swap(bag, one.character->bag);  // it is tried on the copy
    const bool fits = std::ranges::all_of(things, [&](const auto& thing) {
        const auto shares = Spread(one, thing.first, thing.second);
        PutAway(*one.character, {thing.first}, shares);
        return !shares.empty();
    });
    std::swap(bag, one.character->bag);
    return fits;
}

uint8_t PlaceOfNext(Visitor& one, uint16_t item) {
    const auto shares = Spread(one, item, 1);
    return shares.empty() ? 0 : shares.front().place;
}

// Once for all that finds none at the same time.
void SayNoRoom(Visitor& one) {
    struct Told {
        // Below zero, so that the first message gets through even when the clock stands at 0.
        double at = -1;
    };
    double& told = one.State<Told>().at;
    const double now = one.server.clock.Now();
    // Calls that are swallowed don't move the time, so a steady stream of them still shows the
    // text about twice a second.
    if (now - told < 0.5) return;
    told = now;
    ShowText(one, 73006);
}

bool FitsAt(Visitor& one, uint16_t item, int place, int leaving) {
    // Place 0 must be stopped here: in CellsOf its column would come out as -1 and pass the test
    // for width.
    if (place < 1 || place > kBagPlaces) return false;
    const auto& items = Items(one);
    const Cells cells = CellsOf(items.GetOneItem(item), place);
    // The default of 0 for `leaving` leaves out nothing, because no thing lies at place 0.
    return cells.any() && std::ranges::none_of(one.character->bag, [&](const auto& lying) {
               return lying.first != leaving &&
                      (CellsOf(items.GetOneItem(lying.second.item), lying.first) & cells).any();
           });
}

uint8_t FindRoom(Visitor& one, uint16_t item, int leaving) {
    for (uint8_t place = 1; place <= kBagPlaces; ++place)
        if (FitsAt(one, item, place, leaving)) return place;
    return 0;
}

bool Take(Visitor& from, uint16_t item, int quantity) {
    // The total is checked before the first piece goes, so a shortage takes nothing.
    if (quantity <= 0 || CountOf(from, item) < quantity) return false;
    // The first round spares the held places and the second uses them. The loop walks a copy,
    // because TakeAt erases emptied places while it runs. Taking 60 from stacks of 50 and 30 takes
    // 50, then 10; after that the part is 0, which TakeAt refuses without effect.
    for (const bool held : {false, true})
        for (const auto& [place, thing] : std::map(from.character->bag)) {
            if (thing.item != item || Hooks::HoldsPlace(from, place) != held) continue;
            const int part = std::min<int>(quantity, thing.quantity);
            if (TakeAt(from, place, part)) quantity -= part;
        }
    return true;
}

std::optional<CarriedThing> TakeAt(Visitor& from, uint8_t place, int quantity) {
    auto& bag = from.character->bag;
    const auto found = bag.find(place);
    if (found == bag.end() || quantity <= 0 || found->second.quantity < quantity) return std::nullopt;
    // Copied before the place may be erased, so the caller gets the qualities along with the
    // quantity taken.
    CarriedThing taken = found->second;
    taken.quantity = static_cast<uint8_t>(quantity);
    if ((found->second.quantity -= taken.quantity) == 0) bag.erase(found);
    from.Send(23, 9, PacketWriter().Write<uint8_t>(place, quantity));
    Hooks::TakenFrom(from, place);
    return taken;
}

// The client reads the uses left from its wear.
void UseOnce(Visitor& one, uint8_t place) {
    enum { kWear = 1, kUsedUp, kInBag = 1, kWornOut = 250 };
    CarriedThing& thing = one.character->bag.at(place);
    // An item without a use count is good for one use.
    const int uses = std::max<int>(Items(one).GetUseCount(thing.item), 1);
    // Uses left before this one, rounded up, less one. The rounding makes good what the division
    // below loses: with 3 uses the first leaves 2 and a wear of 250 - 166 = 84. Next time 3 * 166
    // = 498 rounds up to 2 and leaves 1; rounded down it would leave 0 and cost the player a use.
    const int left = (uses * (kWornOut - thing.damage) + kWornOut - 1) / kWornOut - 1;
    if (left > 0) {
        thing.damage = static_cast<uint8_t>(kWornOut - left * kWornOut / uses);
        one.Send(23, 140,
                 PacketWriter()
                     .Write<uint8_t>(kWear, kInBag, place)
                     .Write<int32_t>(thing.damage)
                     .Write<uint8_t>(0));
    } else {
        one.character->bag.erase(place);
        one.Send(23, 140, PacketWriter().Write<uint8_t>(kUsedUp, kInBag, place));
    }
}

int CountOf(const Visitor& one, uint16_t item) {
    int count = 0;
    for (const auto& [place, thing] : one.character->bag) count += thing.item == item ? thing.quantity : 0;
    return count;
}

// Negative amounts are refused here and in TakeGold, since ChangeGold would turn a gift into a
// loss and the other way round.
bool GiveGold(Visitor& to, int64_t amount, Giving how) { return amount >= 0 && ChangeGold(to, amount, how); }
bool TakeGold(Visitor& from, int64_t amount, Giving how) {
    return amount >= 0 && ChangeGold(from, -amount, how);
}

void SendBag(Visitor& visitor) {
    PacketWriter out;
    for (const auto& [place, thing] : visitor.character->bag) {
        out.Write<uint8_t>(place)
            .Write<uint16_t>(thing.item)
            .Write<uint8_t>(thing.quantity)
            .WriteBytes(Qualities(thing));
        // The enhancement has its full two bytes here, unlike in the gift messages.
        out.Write<uint8_t>(thing.saddleLevel).Write<uint16_t>(thing.enhancement);
    }
    visitor.Send(23, 5, out);
}

// The enhancement must stay the last field, since the message for a pet's piece in Polish.cpp cuts
// a byte off the end.
PacketText WornRecord(const CarriedThing& piece) {
    PacketWriter out;
    out.Write<uint16_t>(piece.item).Write<uint8_t>(piece.damage, piece.element, piece.elementValue);
    out.Write<uint16_t>(piece.spar).Write<double>(piece.until).Write<uint8_t>(piece.beatLevel, piece.differ);
    return out.Write<uint16_t>(piece.modeling)
        .Write<uint8_t>(piece.saddleLevel)
        .Write<uint16_t>(piece.enhancement);
}
