// The words of tours in fights.
#include "sample/server/fight/Fight.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <map>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/COneFighterInfo.h"
#include "engine/app/Driver.h"
#include "engine/app/Target.h"
#include "tour/program/Playthrough.h"

namespace {

using Numbers = std::map<int, std::pair<int, int>>;  // life and spirit, by column and row
constexpr int kLongestFight = 600 * 60;              // frames
constexpr float kChest = 30;                         // above the feet

Numbers g_before, g_last;  // with which the last two fights ended

// Cells without a fighter get no entry, so an empty map means that nobody was shown.
Numbers Shown() {
    Numbers numbers;
    for (uint8_t col = 1; col <= 4; ++col)
        for (uint8_t row = 1; row <= 4; ++row)
            if (const auto one = Manager<CFightManager>()->GetFighterInfo(col, row))
                numbers[one->Cell().Key()] = {one->HP, one->SP};
    return numbers;
}

// Waits until the map shows again. All the while the client has to count as the server does. Who has left
// keeps the numbers that he had then.
void PlayOut(Driver& driver, const Driver::Words&) {
    if (!Manager<CFightManager>()->IsOpen()) throw std::runtime_error("there is no fight");
    // Fetched while the fight is open and read once it has closed. If it is null, the client's
    // numbers are kept but compared with nothing.
    const auto fight = Playthrough::Current().Me().State<Fighting>().fight;
    // The last fight moves back by one, and the new one starts empty, so no fighter of the old one
    // is left in it.
    g_before = std::exchange(g_last, {});
    for (int frame = 0; Manager<CFightManager>()->IsOpen(); ++frame) {
        if (frame == kLongestFight) throw std::runtime_error("the fight doesn't end");
        // Read before each frame, since the frame may be the one that closes the fight.
        for (const auto& [cell, numbers] : Shown()) g_last[cell] = numbers;
        driver.Frame();
    }
    if (!fight) return;
    Numbers counted;
    for (const Fighter& one : fight->Fighters())
        if (const int key = one.cell.col * 10 + one.cell.row; g_last.contains(key))
            counted[key] = {one.hp, one.sp};
    if (counted != g_last)
        throw std::runtime_error(fmt::format("the client has {}, the server {}", g_last, counted));
}

void SameNumbers(const Driver::Words&) {
    // Two fights must have been played out. After a single one g_before is still empty and
    // differs; the test for an empty g_last keeps two empty maps from passing as equal.
    if (g_last.empty() || g_last != g_before)
        throw std::runtime_error(fmt::format("one ended with {}, the other with {}", g_before, g_last));
}

void Caught(const Driver::Words& words) {
    const int npc = std::stoi(words[0]);
    if (std::ranges::none_of(QZ::InGamePlayer()->aryFollowNpc,
                             [&](auto pet) { return pet && pet->ID == npc; }))
        throw std::runtime_error("there is no such pet");
}

// "fighter:2,3"
Vec2 PlaceOfFighter(std::string_view cell) {
    // "2,3" gives column 2 and row 3 by taking '0' from each digit. A word of another length finds
    // nobody and ends in the same error as an empty cell.
    const auto unit =
        cell.size() == 3 ? CFightUnit::At({uint8_t(cell[0] - '0'), uint8_t(cell[2] - '0')}) : nullptr;
    if (!unit || !unit->RoleContainer()) throw std::runtime_error("nobody stands there");
    return Target::PixelOf(unit->RoleContainer()->ToWorld().Point(Vec2{0, kChest}));
}

const Driver::Steps kSteps{{"play-out", 0, 0, PlayOut}};
const Driver::Conditions kConditions{{"same-numbers", 0, SameNumbers}, {"caught", 1, Caught}};
const Target::Places kPlaces{{"fighter", PlaceOfFighter}};

}  // namespace
