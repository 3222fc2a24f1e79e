// The inn: it keeps pets, gives a night's rest,
// and is a place to come back to for those who have slept there.
#include <set>

#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/events/Events.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"

namespace {

constexpr int kStalls = 8, kStallsForRent = 2;
constexpr int kPriceOfRest = 30;

// Kept with the character, so it outlasts a visit.
struct Guest {
    std::map<uint8_t, Pet> stable;  // by place
    bool hasSlept = false, rentsStalls = false;
};
Guest& GuestOf(Visitor& visitor) { return visitor.character->State<Guest>(); }

void SendRent(Visitor& visitor) {
    constexpr uint8_t kPaid = 3;
    if (GuestOf(visitor).rentsStalls) visitor.Send(23, 136, CBaseConnect::ByteToChar(kPaid));
}

void SendInn(Visitor& visitor) {
    PacketWriter out;
    for (const auto& [place, pet] : GuestOf(visitor).stable) {
        WritePetValues(out, pet);
        for (const CarriedThing& worn : pet.equipment) out.Write<uint16_t>(worn.item);
        out.Write<uint8_t>(pet.degree, pet.potential).Write<uint16_t>(pet.look);
    }
    visitor.Send(31, 6, out);
    if (GuestOf(visitor).hasSlept) visitor.Send(5, 21, CBaseConnect::ByteToChar(1));
    SendRent(visitor);
}

// A set, so a place named twice counts once: the bytes 3, 3 give {3}. Exchange could not take the
// same pet out a second time.
std::set<uint8_t> Places(const PacketText& bytes) { return {bytes.bytes.begin(), bytes.bytes.end()}; }

// All of it or nothing. Nobody has two pets of one kind at his side.
bool MayExchange(Visitor& visitor, const std::set<uint8_t>& boarded, const std::set<uint8_t>& fetched) {
    constexpr int kInnIsFull = 80142;
    Pets& pets = visitor.character->State<Pets>();
    const auto& [stable, hasSlept, rentsStalls] = GuestOf(visitor);
    // A second tap comes when they have gone already.
    if (!std::ranges::all_of(boarded, [&](uint8_t place) { return pets.At(place) != nullptr; }) ||
        !std::ranges::all_of(fetched, [&](uint8_t place) { return stable.contains(place); }))
        return false;
    // The kinds he would have at his side afterwards: first those who stay, then those fetched. A
    // pet may be fetched while another of its kind is boarded, as the boarded one is left out.
    std::set<uint16_t> kinds;
    for (const Pet& pet : pets.line)
        if (!boarded.contains(pet.place)) kinds.insert(pet.npc);
    for (const uint8_t place : fetched)
        if (!kinds.insert(stable.at(place).npc).second) return ShowText(visitor, kHasSuchAPet), false;
    // Counts the stable as it will be. With 8 of 8 stalls taken, one pet for another gives 8 + 1 -
    // 1 = 8 and passes; boarding one alone gives 9 and needs the rented stalls. The fetched ones
    // are known to be in the stable, so the subtraction can't wrap.
    if (stable.size() + boarded.size() - fetched.size() > kStalls + (rentsStalls ? kStallsForRent : 0))
        return ShowText(visitor, kInnIsFull), false;
    return kinds.size() <= kPetPlaces;  // the client has counted these
}

// The client remembers who last left a place of the inn, so that place can be filled before he joins.
void Exchange(Visitor& visitor, const std::set<uint8_t>& boarded, const std::set<uint8_t>& fetched) {
    auto& stable = GuestOf(visitor).stable;
    if (MayExchange(visitor, boarded, fetched)) {
        // Three steps in this order: the fetched pets free their stalls, the boarded ones move in
        // and free places at the player's side, and only then do the fetched ones join. Otherwise
        // a full stable or a full line would block an exchange that MayExchange has allowed.
        std::vector<Pet> leaving;
        for (const uint8_t place : fetched) {
            leaving.push_back(stable.extract(place).mapped());
            visitor.Send(31, 4, CBaseConnect::ByteToChar(place));
        }
        for (const uint8_t place : boarded) {
            // The lowest free stall: with 1, 2 and 4 taken it is 3.
            uint8_t stall = 1;
            while (stable.contains(stall)) ++stall;
            visitor.Send(31, 3, PacketWriter().Write<uint8_t>(stall, place));
            (stable[stall] = *TakePet(visitor, place)).place = stall;
        }
        // `pet.place` is still the stall it left, while GivePet works on a copy and answers with
        // the new place. Its own messages go out before this one. It can't refuse here, as kinds
        // and number have been checked.
        for (const Pet& pet : leaving)
            visitor.Send(31, 11, PacketWriter().Write<uint8_t>(pet.place, GivePet(visitor, pet)->place));
    }
    // Sent after a refusal too.
    visitor.Send(31, 12);
}

void Swap(Visitor& visitor, PacketReader& in) {
    // Read in a statement of its own, because the order in which arguments are evaluated isn't
    // fixed and the two lists could change places.
    const auto boarded = Places(in.ReadText());
    Exchange(visitor, boarded, Places(in.ReadText()));
}

void Heal(Visitor& visitor) {
    SetLife(visitor, visitor.character->maxHp, visitor.character->maxSp);
    for (Pet& pet : visitor.character->State<Pets>().line) SetPetLife(visitor, pet, pet.MaxHp(), pet.MaxSp());
}

void Rest(Visitor& visitor, PacketReader&) {
    // The gold is asked for last, so nobody pays outside an event.
    if (IsInEvent(visitor) && TakeGold(visitor, kPriceOfRest)) {
        Heal(visitor);
        GuestOf(visitor).hasSlept = true;
        visitor.Send(5, 21, CBaseConnect::ByteToChar(1));
        visitor.Send(31, 10);
    }
    // Sent whether or not he has rested, because the "rest" action has left the event waiting for
    // the client.
    visitor.Send(31, 1, CBaseConnect::ByteToChar(0));  // the event goes on
}

// To the first of the places where characters begin, or to the second, which is the inn.
void Return(Visitor& visitor, PacketReader& in) {
    constexpr int kNotInFight = 72106;
    if (IsFighting(visitor)) return ShowText(visitor, kNotInFight);
    // The flag is also the index of the birthplace: 2 gives the second, any other value the first.
    const bool toInn = in.Read<uint8_t>() == 2;
    if (toInn && !GuestOf(visitor).hasSlept) return;
    const auto& [scene, x, y] = Character::kBirthplaces[toInn];
    visitor.MoveTo(scene, x, y);
}

// Numbers mean different things in each direction: (31, 2) from the client fetches pets, while the
// one sent to it names the price of a rest.
const Answers kAnswers{
    {5, 17, Return},
    {31, 1, Rest},
    {31, 2, [](Visitor& visitor, PacketReader& in) { Exchange(visitor, {}, Places(in.ReadRest())); }},
    {31, 3, [](Visitor& visitor, PacketReader& in) { Exchange(visitor, Places(in.ReadRest()), {}); }},
    {31, 4, Swap},
};
const EventActions kActions{
    {"heal",
     [](Visitor& one, CommandWords&) {
         Heal(one);
         return Then::GoOn;
     }},
    {"open-stable",
     [](Visitor& one, CommandWords&) {
         one.Send(31, 7);
         return Then::WaitForClient;
     }},
    {"rent-stalls",
     [](Visitor& one, CommandWords&) {
         GuestOf(one).rentsStalls = true;
         SendRent(one);
         return Then::GoOn;
     }},
    {"rest",
     [](Visitor& one, CommandWords&) {
         one.Send(31, 2, CBaseConnect::IntToChar(kPriceOfRest));
         return Then::WaitForClient;
     }},
};
const EventTests kTests{
    {"renting-stalls", [](Visitor& one, CommandWords&) { return GuestOf(one).rentsStalls; }}};
const On kEnter{Hooks::EnterGame, SendInn};

}  // namespace
