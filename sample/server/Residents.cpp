/*
 * Brings the residents into the new world and keeps them busy. MoveIn adds each of them and starts
 * Live, which takes one turn, by feeling, walking or sitting, and then sets the timer for the
 * next. What a resident is up to is in its Habits, shared by Live, SitDown and HoldResident. Other
 * features can take one over with HoldResident and steer it with WalkResident; its turns go on
 * meanwhile, but do nothing.
 */
#include "sample/server/Residents.h"

#include "client/base/rules/MapRules.h"
#include "client/base/types/E_Face.h"
#include "client/base/types/E_Pose.h"
#include "client/base/types/gRoleConst.h"
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/social/SocialTeams.h"

namespace {

using enum gRoleConst::RoleSex;

constexpr uint16_t kTown = 101, kInn = 102, kMeadow = 108;
constexpr double kPace = 157;  // map units a second
constexpr float kEarshot = 260;
constexpr int kHappy = 101;
constexpr int kMoods[] = {kHappy, 102, 108, 109, 113, 115, 116, 121, 122};

// The round needs at least one point: MoveIn and SitDown take its front, and Live divides by its
// size.
struct Resident {
    const char* name;
    uint8_t figure, hair, level;
    int32_t colours;            // of hat, hair and skin
    std::vector<TPoint> round;  // walked again and again; one point is a seat
    int looks = 4;              // where he who sits looks
    uint16_t scene = kTown;
};
// clang-format off
const Resident kResidents[] = {
    {"阿福", Role_Man,   1,  8, 444'444'444, {{880, 830}, {860, 975}, {1150, 965}, {1130, 810}, {1000, 780}}},
    {"小桃", Role_Girl,  0, 11, 444'644'444, {{1020, 1130}, {1000, 1400}, {1015, 1600}, {1025, 1330}}},
    {"林風", Role_Man,   0, 34, 444'333'433, {{640, 1000}, {480, 985}, {220, 985}, {500, 965}}},
    {"晚晴", Role_Woman, 7, 27, 444'444'444, {{1010, 660}, {1010, 760}}},
    {"海棠", Role_Woman, 0, 19, 444'543'444, {{1320, 1000}, {1400, 1150}, {1500, 1240}, {1390, 1130}}},
    {"鐵山", Role_Man,   3, 45, 444'222'332, {{620, 1240}, {630, 1500}, {880, 1540}, {860, 1260}}},
    {"青竹", Role_Woman, 5, 15, 444'344'444, {{480, 660}, {560, 780}, {600, 900}, {520, 740}}},
    {"墨白", Role_Man,   5, 62, 444'444'444, {{1390, 700}, {1150, 735}, {1100, 770}, {1150, 735}}},
    {"芽芽", Role_Girl,  1,  5, 444'553'444, {{820, 1170}}, 5},
    {"雲舒", Role_Woman, 2, 53, 444'444'444, {{890, 1175}}, 3},
    {"子衿", Role_Man,   2, 23, 444'334'444, {{925, 1320}}, 5},
    {"月牙", Role_Woman, 6, 38, 444'556'444, {{1210, 1040}}, 3},
    // Round the tables of the inn, and the camp fire.
    {"茶茶", Role_Woman, 1, 21, 444'445'444, {{265, 645}}, 5, kInn},
    {"半夏", Role_Man,   4, 33, 444'434'443, {{570, 730}}, 5, kInn},
    {"桂圓", Role_Girl,  1, 12, 444'664'444, {{780, 725}}, 3, kInn},
    {"秋生", Role_Man,   2, 40, 444'332'444, {{775, 690}}, 5, kMeadow},
    {"螢兒", Role_Woman, 4, 18, 444'455'444, {{860, 645}}, 4, kMeadow},
    {"阿柴", Role_Boy,   0,  9, 444'244'444, {{950, 700}}, 3, kMeadow},
};
// clang-format on

struct Habits {
    // Points into kResidents, which lasts as long as the program. Null marks everybody whom MoveIn
    // didn't bring, players included.
    const Resident* resident = nullptr;  // of those above; others bring their own ways
    size_t at = 0;
    bool held = false, sits = false;
};

Dice& DiceOf(Visitor& one) { return one.server.Chance("residents"); }
// On the map y grows downwards, so it is negated here. WalkResident has to do the same with its
// goal, or direction and distance would be wrong.
Vec2 PositionOf(const Character& one) { return {static_cast<float>(one.x), -static_cast<float>(one.y)}; }
void Feel(Visitor& one, int emotion) { one.Ask(32, 1, PacketWriter().Write<uint8_t>(emotion)); }

// On the one point of his round. Answers for how many seconds he walks there first.
double SitDown(Visitor& one) {
    Habits& habits = one.State<Habits>();
    const TPoint seat = habits.resident->round.front();
    // Away from his seat he only sets off, and sits stays false, so that a later turn of Live
    // comes back here to seat him.
    if (one.character->x != seat.x || one.character->y != seat.y) return WalkResident(one, seat.x, seat.y);
    habits.sits = true;
    one.Ask(32, 2, PacketWriter().Write<uint8_t>(static_cast<int>(E_Pose::Sit) + habits.resident->looks));
    return 0;
}

void Live(Visitor& one) {
    Habits& habits = one.State<Habits>();
    const auto& round = habits.resident->round;
    // 2 to 7 seconds until the next turn, to which a walk adds its own time.
    double seconds = DiceOf(one).Roll(20, 70) / 10.0;
    // A bus may have left him elsewhere.
    if (const Resident& is = *habits.resident;
        one.character->scene != is.scene && !habits.held && !IsInTeam(one))
        one.MoveTo(is.scene, static_cast<uint16_t>(round[habits.at].x),
                   static_cast<uint16_t>(round[habits.at].y));
    // Asked after the move above, so somebody just brought home can act in this same turn. One who
    // stays elsewhere with his team does nothing.
    const bool free = !habits.held && one.character->scene == habits.resident->scene;
    if (free && DiceOf(one).Percent(30)) {
        Feel(one, DiceOf(one).Pick(kMoods));
    } else if (free && round.size() > 1) {
        habits.at = (habits.at + 1) % round.size();
        // The time of the walk is added so that the next turn doesn't come before he has arrived:
        // with 4 seconds rolled and 100 units to go, it is 2 + 0.64.
        seconds = seconds / 2 + WalkResident(one, round[habits.at].x, round[habits.at].y);
    } else if (free && !habits.sits) {
        seconds += SitDown(one);
    }
    // Needed on every path, held or not, for without it the resident would never have another
    // turn. One who is let go thus takes up his ways again by himself.
    one.After(seconds, Live);
}

void MoveIn(GameServer& server) {
    for (const Resident& resident : kResidents) {
        const TPoint home = resident.round.front();
        Character character = Character::Named(resident.name, resident.scene, static_cast<uint16_t>(home.x),
                                               static_cast<uint16_t>(home.y), resident.figure, resident.hair);
        character.level = resident.level;
        // From 1 to 4: level 8 gives 1, level 11 gives 4.
        character.element = static_cast<uint8_t>(1 + resident.level % 4);
        character.colours1 = resident.colours;
        Visitor& one = server.AddResident(std::move(character));
        one.State<Habits>().resident = &resident;
        if (resident.round.size() == 1) SitDown(one);
        // The first turns are spread over 0.5 to 3 seconds, so that the residents don't all act at
        // once.
        one.After(DiceOf(one).Roll(5, 30) / 10.0, Live);
    }
}

// Only players are answered, or residents would never stop smiling at each other.
void GreetBack(Visitor& one, PacketReader& in) {
    const Visitor* player = one.server.Find(in.Read<int32_t>());
    if (!player || player->IsResident() || !one.State<Habits>().resident) return;
    // In a straight line: 150 across and 200 down make 250, which is near enough, while 200 and
    // 200 make about 283, which isn't.
    if ((PositionOf(*player->character) - PositionOf(*one.character)).Length() < kEarshot)
        one.After(0.6, [](Visitor& greeted) { Feel(greeted, kHappy); });
}

// For tours that need the square to themselves.
void SendAway(Visitor& player, CommandWords&) {
    // Players() returns a vector of its own, so the loop doesn't walk the server's lists while
    // residents leave them.
    for (Visitor* one : player.server.Players())
        if (one->State<Habits>().resident) one->LogOut();
}

void HoldAll(Visitor& player, CommandWords&) {
    // This marks players as well, which has no effect on them, as Live runs only for those from
    // MoveIn.
    for (Visitor* one : player.server.Players()) HoldResident(*one, true);
}

// After the accounts, which open at -100, and before hooks with the usual 0.
const On kStart{Hooks::Start, MoveIn, -50};
// Nobody sees them eat, but they and their pets are well again for the next fight.
const On kEats{Hooks::AfterFight, [](Visitor& one, const FightOutcome&) {
                   if (!one.IsResident()) return;
                   SetLife(one, one.character->maxHp, one.character->maxSp);
                   for (Pet& pet : one.character->State<Pets>().line)
                       SetPetLife(one, pet, pet.MaxHp(), pet.MaxSp());
               }};
const Reactions kReactions{{32, 1, GreetBack}};
const Commands kCommands{{"residents-leave", SendAway}, {"residents-stay", HoldAll}};

}  // namespace

void HoldResident(Visitor& resident, bool held) {
    Habits& habits = resident.State<Habits>();
    // True if he was held until now, whatever comes next. With sits false, Live sends one with a
    // seat back to it; otherwise he would count as seated wherever he was left.
    if (std::exchange(habits.held, held)) habits.sits = false;  // he has been elsewhere
}

// Answers how many seconds the way takes at kPace, in a straight line, so that the caller can wait
// for the arrival: 314 units take 2. It doesn't ask whether he is held, so whoever holds him can
// use it.
double WalkResident(Visitor& resident, int x, int y) {
    const Vec2 from = PositionOf(*resident.character), to{static_cast<float>(x), -static_cast<float>(y)};
    const E_Face direction = gGameRuleFunc::GetDirection(E_Face{}, from, to);
    resident.Ask(6, 1, PacketWriter().Write<uint8_t>(direction).Write<uint16_t>(x, y).Write<uint8_t>(0, 0));
    return (to - from).Length() / kPace;
}
