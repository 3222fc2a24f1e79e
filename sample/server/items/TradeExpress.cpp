// Pet express: the parcel stays in the sender's bag until the pet arrives.
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/items/Things.h"
#include "sample/server/items/Trade.h"

namespace {

constexpr int kTrade = 25;
constexpr size_t kPlaces = 4;
constexpr double kWaySeconds = 5;

enum Refusal { kNotThisItem = 1, kNotNear, kNoRoom, kNothingToSend, kUnderWay, kNotThisPet };

// One for each sender, and a pet of 0 means that none is under way. The parcel lists copies by
// their places in the bag, while the things themselves stay there.
struct Delivery {
    uint16_t pet = 0, look = 0;
    int32_t receiver = 0;
    std::map<uint8_t, CarriedThing> parcel;
    int number = 0;  // tells the arrival of one that was stopped from that of the next
};

void Refuse(Visitor& one, Refusal why, uint16_t item = 0) {
    PacketWriter out = PacketWriter().Write<uint8_t>(why);
    // Only the refusal of an item names it; the other reasons are a single byte.
    one.Send(kTrade, 22, why == kNotThisItem ? out.Write<uint16_t>(item) : out);
}

enum Run { kLeaves = 1, kComesAndLeaves, kComesBack };
void ShowCourier(Visitor& to, const Delivery& delivery, Run run) {
    to.Send(kTrade, 21,
            PacketWriter().Write<int32_t>(delivery.pet).Write<uint16_t>(delivery.look).Write<uint8_t>(run));
}

void ComeBack(Visitor& one) {
    Delivery& delivery = one.State<Delivery>();
    if (!delivery.pet) return;
    ShowCourier(one, delivery, kComesBack);
    one.Send(kTrade, 20, PacketWriter().Write<int32_t>(delivery.pet).Write<uint8_t>(2));
    // Clears the delivery but raises its number, which disarms the timer still running: recalled
    // as number 0, the next one sets off as 1, and the old timer finds that 0 no longer matches.
    delivery = {.number = delivery.number + 1};
}

void Notify(Visitor& one, int kind, const Visitor& other, const CarriedThing& thing) {
    PacketWriter out = PacketWriter().Write<uint8_t>(kind).Write<int32_t>(other.Id());
    one.Send(kTrade, 23, out.Write<uint16_t>(thing.item).Write<uint8_t>(thing.quantity));
}

void HandOver(Visitor& one, const Delivery& delivery) {
    // Looked up again on arrival, as the receiver may have left in the meantime.
    Visitor* receiver = FindNear(one, delivery.receiver);
    if (!receiver) return Refuse(one, kNotNear);
    ShowCourier(*receiver, delivery, kComesAndLeaves);
    // The delivery must be a copy and not the one in the state, since TakeAt calls TakenFrom, and
    // its listener below erases from that parcel during this loop.
    for (const auto& [place, thing] : delivery.parcel) {
        const auto found = one.character->bag.find(place);
        if (found == one.character->bag.end() || found->second.item != thing.item) continue;
        // Tested before the thing is taken, so it stays with the sender when there is no room.
        // What was handed over in earlier rounds stays with the receiver.
        if (!HasRoomFor(*receiver, thing.item, thing.quantity)) {
            SayNoRoom(*receiver);
            return Refuse(one, kNoRoom);
        }
        const auto taken = TakeAt(one, place, thing.quantity);
        if (!taken) continue;
        Give(*receiver, *taken, Giving::Silent);
        Notify(*receiver, 1, one, *taken);
        Notify(one, 2, *receiver, *taken);
    }
}

void SetOff(Visitor& one, PacketReader& in) {
    Delivery& current = one.State<Delivery>();
    Pets& pets = one.character->State<Pets>();
    // Both ids are read before the first refusal, in the order of the message; the places of the
    // parcel follow them.
    const Pet* pet = pets.OfKind(in.Read<int32_t>());
    const Visitor* receiver = FindNear(one, in.Read<int32_t>());
    if (current.pet) return Refuse(one, kUnderWay);
    // A pet that fights or is ridden can't be sent.
    if (!pet || pet == pets.Fighting() || pet->place == pets.ridden) return Refuse(one, kNotThisPet);
    if (!receiver) return Refuse(one, kNotNear);
    Delivery delivery{pet->npc, pet->look, receiver->Id(), {}, current.number};
    while (!in.AtEnd() && delivery.parcel.size() < kPlaces) {
        const auto found = one.character->bag.find(in.Read<uint8_t>());
        const auto quantity = in.Read<uint8_t>();
        // Only whole stacks travel. A wrong quantity or an empty place is skipped, while a thing
        // that may not change hands refuses the whole delivery.
        if (found == one.character->bag.end() || quantity != found->second.quantity) continue;
        if (!MayChangeHands(one, found->second)) return Refuse(one, kNotThisItem, found->second.item);
        delivery.parcel.insert(*found);
    }
    if (delivery.parcel.empty()) return Refuse(one, kNothingToSend);
    // Stored only after all checks, so a refusal leaves no trace. From here on the pet counts as
    // away and the places as held.
    current = delivery;
    one.Send(kTrade, 20, PacketWriter().Write<int32_t>(delivery.pet).Write<uint8_t>(1));
    ShowCourier(one, delivery, kLeaves);
    // The timer keeps only the number and reads the parcel when it fires, so it delivers what is
    // left by then.
    one.After(kWaySeconds, [number = delivery.number](Visitor& sender) {
        const Delivery arriving = sender.State<Delivery>();
        if (arriving.number != number) return;
        HandOver(sender, arriving);
        // The pet returns even when the handing over was refused, which frees the sender for
        // another delivery.
        ComeBack(sender);
    });
}

const Answers kAnswers{{25, 20, SetOff}, {25, 21, [](Visitor& one, PacketReader&) { ComeBack(one); }}};
const On kAway{Hooks::PetIsAway,
               [](Visitor& one, const Pet& pet) { return one.State<Delivery>().pet == pet.npc; }};
const On kHolds{Hooks::HoldsPlace,
                [](Visitor& one, uint8_t place) { return one.State<Delivery>().parcel.contains(place); }};
// Only what is left is on its way.
const On kTaken{Hooks::TakenFrom, [](Visitor& one, uint8_t place) {
                    auto& parcel = one.State<Delivery>().parcel;
                    // TakeAt calls this after the bag has changed. An emptied place leaves the
                    // parcel, and a smaller stack replaces its copy: of 10 sent with 4 used on the
                    // way, 6 arrive. With the old copy TakeAt would be asked for 10 and give
                    // nothing.
                    if (!one.character->ItemAt(place))
                        parcel.erase(place);
                    else if (parcel.contains(place))
                        parcel[place] = one.character->bag.at(place);
                }};

}  // namespace
