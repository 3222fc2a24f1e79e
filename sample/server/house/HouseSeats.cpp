// Sitting, bathing and training in houses.
#include "client/base/rules/LevelRules.h"
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/activities/Activities.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/house/House.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/social/SocialChat.h"
#include "sample/server/social/SocialTeams.h"

namespace {

constexpr int kFullExperience = 100, kExperienceForRound = 10, kTrainingsToALevel = 10;
constexpr double kRoundSeconds = 3;

struct Seat {
    uint16_t furniture = 0;
    uint8_t place = 0;  // 0 in a bath
    ServerClock::Timer training = 0;
};
struct Fitness {
    // By the day, the kind of pet (0 is the character) and its level. Once it is full, the client lets nobody
    // train before the next day or level.
    std::map<std::tuple<int, int, int>, int> experience;
};

int& FitnessOf(Visitor& one, const Pet* pet) {
    const int day = static_cast<int>(one.server.clock.Date());
    return one.character->State<Fitness>()
        .experience[{day, pet ? pet->npc : 0, pet ? pet->level : one.character->level}];
}

enum Sport : uint8_t { kOver = 1, kOwn, kPets };

void TellFitness(Visitor& one, const Pet* pet) {
    PacketWriter out = PacketWriter().Write<uint8_t>(pet ? kPets : kOwn, FitnessOf(one, pet));
    if (pet) out.Write<uint8_t>(pet->place);
    one.Send(23, 162, out.Write<bool>(false));
}

void TellFitnessOfAll(Visitor& one) {
    TellFitness(one, nullptr);
    for (const Pet& pet : one.character->State<Pets>().line) TellFitness(one, &pet);
}

int32_t GainOf(const auto& who) {
    return std::max(1, gGameRuleFunc::GetUpExp(who.level + 1, who.degree) / kTrainingsToALevel);
}

void TellSeat(Visitor& viewer, Visitor& one) {
    const Seat& seat = one.State<Seat>();
    if (seat.furniture)
        viewer.Send(23, seat.place ? 75 : 73,
                    PacketWriter()
                        .Write<int32_t>(one.Id())
                        .Write<uint16_t>(seat.furniture)
                        .Write<uint8_t>(seat.place ? seat.place : 1));
}

std::vector<Visitor*> PeopleOn(GameServer& server, const House& house, uint16_t number) {
    auto people = server.Players();
    std::erase_if(people, [&](Visitor* one) {
        return one->character->scene != house.scene || one->State<Seat>().furniture != number;
    });
    return people;
}

void GetUp(Visitor& one) { one.server.clock.Cancel(std::exchange(one.State<Seat>(), {}).training); }

// The player lifts the weights, and his fighting pet runs.
void Train(Visitor& one) {
    constexpr int kHasGrown = 2;
    const rdRE_Furniture* piece = PieceAround(one, one.State<Seat>().furniture);
    const bool runs = piece && Items(one).isSportRun(piece->ID);
    Pet* pet = runs ? one.character->State<Pets>().Fighting() : nullptr;
    if (runs && !pet) return;
    // A pet from a bed of the house may run, for its client has forgotten how fit it is.
    if (FitnessOf(one, pet) >= kFullExperience) return TellFitness(one, pet);
    const int experience = FitnessOf(one, pet) += kExperienceForRound;
    TellFitness(one, pet);
    if (experience < kFullExperience) return;
    GetUp(one);
    one.SendToScene(23, 162,
                    PacketWriter().Write<uint8_t>(kOver).Write<int32_t>(one.Id()).Write<uint8_t>(kHasGrown));
    if (pet)
        GivePetExperience(one, *pet, GainOf(*pet));
    else
        GiveExperience(one, GainOf(*one.character));
}

void Sit(Visitor& one, PacketReader& in) {
    const auto number = in.Read<uint16_t>();
    const rdRE_Furniture* piece = PieceAround(one, number);
    if (!piece) return;
    GetUp(one);
    const auto& items = Items(one);
    const bool trains = items.IsSportWeight(piece->ID) || items.isSportRun(piece->ID);
    one.State<Seat>() = {number, std::max<uint8_t>(1, in.Read<uint8_t>()),
                         trains ? one.Every(kRoundSeconds, Train) : 0};
    for (Visitor* other : one.server.Around(one)) TellSeat(*other, one);
}

// Who follows somebody would be led out of the tub as he is.
void Bathe(Visitor& one, PacketReader& in) {
    constexpr int kNotInATeam = 1400252;
    if (&LeaderOf(one) != &one) return ShowText(one, kNotInATeam);
    in.Read<int32_t>();  // the owner
    const auto number = in.Read<uint16_t>();
    const rdRE_Furniture* piece = OwnPiece(one, number);
    if (!piece || !Items(one).isBathTool(piece->ID)) return;
    GetUp(one);
    one.State<Seat>() = {number};
    TellSeat(one, one);
    for (Visitor* other : one.server.Around(one)) TellSeat(*other, one);
}

void LeaveSeat(Visitor& one, PacketReader&) {
    if (!one.State<Seat>().place) return;
    GetUp(one);
    one.SendToOthers(23, 76, PacketWriter().Write<int32_t>(one.Id()));
}

void LeaveBath(Visitor& one, PacketReader&) {
    if (one.State<Seat>().place) return;
    GetUp(one);
    one.SendToOthers(23, 74, PacketWriter().Write<int32_t>(one.Id()));
}

void Unheeded(Visitor&, PacketReader&) {}  // hot springs do nothing for those who bathe in them

const Answers kAnswers{{23, 51, Unheeded}, {23, 52, Unheeded},  {23, 55, Bathe}, {23, 56, LeaveBath},
                       {23, 71, Sit},      {23, 72, LeaveSeat}, {23, 99, Sit}};
const On kLeave{Hooks::LeaveScene, GetUp};
const On kArrive{Hooks::Arrive, [](Visitor& one) {
                     for (Visitor* other : one.server.Around(one)) TellSeat(one, *other);
                 }};
// The client looks whether this is a hot spring, and listens for the steps of people from now on.
const On kSettle{Hooks::EnterScene, [](Visitor& one) { one.Send(5, 4); }};
const On kShow{Hooks::ShowHouse, [](Visitor& one, House&) { TellFitnessOfAll(one); }};
// Another day may begin while he stays.
const On kStay{Hooks::EnterGame, [](Visitor& one) {
                   EachMinute(one, [](Visitor& guest) {
                       if (HouseAround(guest) && !guest.State<Seat>().furniture) TellFitnessOfAll(guest);
                   });
               }};
// A guest stands where the piece stood.
const On kGone{Hooks::RemoveFurniture, [](GameServer& server, House& house, uint16_t number) {
                   for (Visitor* guest : PeopleOn(server, house, number)) {
                       const bool sat = guest->State<Seat>().place != 0;
                       const rdRE_Furniture& piece = house.pieces.at(number);
                       const TPoint place = TPoint::Round(CellToPlace({piece.X, piece.Y}));
                       GetUp(*guest);
                       guest->character->x = static_cast<uint16_t>(place.x);
                       guest->character->y = static_cast<uint16_t>(-place.y);
                       guest->SendToScene(23, sat ? 76 : 74, PacketWriter().Write<int32_t>(guest->Id()));
                   }
               }};
const On kInUse{Hooks::KeepsInFurniture, [](GameServer& server, House& house, uint16_t number) {
                    return std::ranges::count(PeopleOn(server, house, number), house.owner, &Visitor::Id) > 0;
                }};

}  // namespace
