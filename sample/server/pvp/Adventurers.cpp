/*
 * Lends out residents as companions for players. HireAdventurer gives the first one in the table
 * who is free and moves people in only when they are needed. BringAlong puts a companion near the
 * player, and DismissAdventurer frees him and sends him home. Until then he stays hired, and
 * nobody else can have him.
 */
#include "sample/server/pvp/Adventurers.h"

#include "sample/server/GameServer.h"
#include "sample/server/Residents.h"

namespace {

constexpr uint16_t kCaveMouth = 105;

struct Adventurer {
    const char* name;
    uint8_t figure, hair, level;
    int32_t colours;
};
constexpr Adventurer kAdventurers[] = {
    {"石頭", 3, 3, 22, 444'333'433},   {"朝露", 4, 7, 18, 444'644'444}, {"遠山", 3, 0, 31, 444'222'444},
    {"小滿月", 2, 1, 14, 444'553'444}, {"聽泉", 4, 2, 26, 444'346'444}, {"阿岩", 3, 1, 20, 444'444'332},
    {"紅豆", 2, 0, 16, 444'633'444},   {"松風", 3, 5, 28, 444'354'444}, {"白露", 4, 5, 24, 444'666'444},
    {"長河", 3, 2, 33, 444'335'444},   {"銀杏", 4, 0, 21, 444'542'444}, {"飛羽", 4, 6, 25, 444'446'444},
    {"大川", 3, 3, 27, 444'543'433},   {"夏至", 2, 1, 19, 444'364'444}};

struct Band {
    std::vector<int32_t> ids;  // of those who are in the game, in the order of the table
};
struct Engagement {
    int number = -1;  // in the table; -1 for other visitors
    bool hired = false;
};

// Behind the fire, where they hide neither the straw man nor the priest.
std::pair<uint16_t, uint16_t> HomeOf(int number) { return {330 + number % 7 * 64, 625 - number / 7 * 70}; }

Visitor& MoveIn(GameServer& server, int number) {
    const Adventurer& who = kAdventurers[number];
    const auto [x, y] = HomeOf(number);
    Character character = Character::Named(who.name, kCaveMouth, x, y, who.figure, who.hair);
    character.level = who.level;
    // Goes round from 1 to 4: number 5 gets element 2.
    character.element = static_cast<uint8_t>(1 + number % 4);
    character.colours1 = who.colours;
    character.attributes.fill(who.level);
    Visitor& one = server.AddResident(std::move(character));
    one.State<Engagement>().number = number;
    return one;
}

}  // namespace

Visitor* HireAdventurer(GameServer& server) {
    auto& ids = server.State<Band>().ids;
    for (size_t i = 0; i < std::size(kAdventurers); ++i) {
        // Rows are added in order, so ids[i] is always the one from row i. Who has left the game
        // is passed over and not replaced.
        if (i == ids.size()) ids.push_back(MoveIn(server, static_cast<int>(i)).Id());
        Visitor* one = server.Find(ids[i]);
        if (one && !std::exchange(one->State<Engagement>().hired, true)) return one;
    }
    return nullptr;
}

void DismissAdventurer(Visitor& one) {
    Engagement& engagement = one.State<Engagement>();
    // Other visitors were never hired, so they stop here and their number -1 never reaches HomeOf.
    if (!std::exchange(engagement.hired, false)) return;
    const auto [x, y] = HomeOf(engagement.number);
    one.MoveTo(kCaveMouth, x, y);
}

void BringAlong(Visitor& adventurer, Visitor& player, int place) {
    const Character& at = *player.character;
    // Places 0 and 1 are to the left, 2 and 3 to the right; odd ones are above. For a player at
    // 500, 400, place 3 is at 570, 364. Near the edge the 0 keeps a negative result from wrapping
    // round to a huge one.
    const auto x = static_cast<uint16_t>(std::max(at.x - 70 + place / 2 * 140, 0));
    const auto y = static_cast<uint16_t>(std::max(at.y + (place % 2 ? -36 : 40), 0));
    if (adventurer.SharesSceneWith(player))
        WalkResident(adventurer, x, y);
    else
        adventurer.MoveTo(at.scene, x, y, player.sceneCopy);
}
