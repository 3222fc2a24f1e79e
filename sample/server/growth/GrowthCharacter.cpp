// Potential, upgrades of abilities, and careers.
#include "client/base/data/CItemDataManager.h"
#include "client/base/rules/CareerRules.h"
#include "client/base/rules/RoleTables.h"
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/events/Events.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/items/Equipment.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"

namespace {

// --- Potential. The higher it is, the more often a try fails, which costs the material.

constexpr int kTopPotential = 12, kNotAwake = 1709380;
// The chance to fail is the current level times lostPerLevel: with 34269 a try at level 5 fails in
// 5 * 8 = 40 percent of cases, at level 11 in 88. 34289 loses nothing, but takes only those who
// are at 10 already.
constexpr struct Material {
    uint16_t item;
    int leastLevel, lostPerLevel;  // percent of the chance
} kMaterials[] = {{34269, 0, 8}, {34350, 0, 5}, {34476, 7, 3}, {34289, 10, 0}};

// One handler serves the character and the pets. A target with a number must have a pet at that
// place; target 0 with no pet there means the character.
void RaisePotential(Visitor& one, PacketReader& in) {
    const auto place = in.Read<uint8_t>();
    const auto target = in.Read<uint8_t>();
    const auto material = std::ranges::find(kMaterials, one.character->ItemAt(place), &Material::item);
    Pet* pet = one.character->State<Pets>().At(target);
    if (material == std::end(kMaterials) || (target && !pet)) return;
    // A reference into the chosen record, so that the same ++level below raises either the pet's
    // potential or the character's.
    uint8_t& level = pet ? pet->potential : one.character->potential;
    if (level >= kTopPotential || level < material->leastLevel) return;
    // Taken before the chance is drawn, so a failed try costs the material as well. Whatever can
    // refuse the try has to stand above this line.
    TakeAt(one, place);
    if (!one.server.Chance("potential").Percent(level * material->lostPerLevel)) {
        // PotentialAry is read as a running total, so one step gives only the difference between
        // two neighbours. It must be read before ++level; level + 1 is 12 at most because of the
        // check against kTopPotential.
        const int more = gRoleConst::PotentialAry[level + 1] - gRoleConst::PotentialAry[level];
        ++level;
        for (int which = 0; which < std::ssize(kAttributeKinds); ++which)
            pet ? AddPetAttribute(one, *pet, which, more) : AddAttribute(one, which, more);
        TellStrength(one);
    } else {
        ShowText(one, kNotAwake);
    }
    // Sent after success and failure alike. As level is a reference, it carries the new value or
    // the unchanged one.
    one.Send(23, 213, PacketWriter().Write<uint8_t>(1, target, level));
}

// --- Upgrades

constexpr int kTopUpgrade = 200;

// Sends pairs of kind and level. Kinds count from 1, while the array counts from 0.
void SendUpgrades(Visitor& one) {
    PacketWriter out;
    for (int kind = 0; const uint8_t level : one.character->upgrades) out.Write<uint8_t>(++kind, level);
    one.Send(184, 2, out);
}

// The item decides which abilities may rise: one of the kind Random allows each that is still
// below the top, another one just its own kind.
void Upgrade(Visitor& one, PacketReader& in) {
    const auto place = in.Read<uint8_t>();
    const E_AbilityKind forWhich = CItemDataManager::GetAbilityKind(one.character->ItemAt(place));
    auto& levels = one.character->upgrades;
    std::vector<int> open;
    for (int kind = 1; kind <= std::ssize(levels); ++kind)
        if (levels[kind - 1] < kTopUpgrade &&
            (forWhich == E_AbilityKind::Random || static_cast<int>(forWhich) == kind))
            open.push_back(kind);
    // An item that is no use here, or whose ability is at 200, leaves the list empty. Returning
    // now keeps the item, and Pick always has something to choose from.
    if (open.empty()) return;
    TakeAt(one, place);
    const int kind = one.server.Chance("upgrade").Pick(open);
    // Raises the stored level and sends it in one go; kind - 1 turns the number back into an
    // index.
    one.Send(184, 3, PacketWriter().Write<uint8_t>(kind, ++levels[kind - 1]));
    SendUpgrades(one);
    TellStrength(one);
}

// --- Careers. The first is free; another one takes the staff.

constexpr uint16_t kStaff = 34018;
constexpr int kCareerLevel = 10;

// Answers both 79/1, the free choice, and 79/2, the choice by staff; the kind of the message tells
// which.
void ChooseCareer(Visitor& one, PacketReader& in) {
    enum Refusal { kNone, kTooYoung, kHasOne, kPointsLeft, kNotNow, kUnsuited };
    Character& is = *one.character;
    const bool byStaff = in.Kind() == 2;
    const auto career = in.Read<uint8_t>();
    const auto staff = in.Read<uint8_t>();
    const bool suits = gGameRuleFunc::SuitsCareer(E_CareerType{career}, is.attributes[Character::kStrength],
                                                  is.attributes[Character::kIntelligence], is.element);
    // The first reason that holds wins, and its number goes to the client, so the order of the
    // enum is part of the message. A character of level 9 with points left hears 1, too young, and
    // not 3.
    const Refusal refusal = IsFighting(one) || (byStaff && one.character->ItemAt(staff) != kStaff) ? kNotNow
                            : is.level < kCareerLevel                                              ? kTooYoung
                            : is.job == career || (is.job && !byStaff)                             ? kHasOne
                            : is.attributePoints ? kPointsLeft
                            : !suits             ? kUnsuited
                                                 : kNone;
    if (refusal) return one.Send(79, 2, PacketWriter().Write<uint8_t>(refusal));
    if (byStaff) TakeAt(one, staff);
    is.job = career;
    one.SendToScene(5, 23, PacketWriter().Write<int32_t>(one.Id()).Write<uint8_t>(career));
    TellStrength(one);
    SayInChat(one, "轉職成功！名字旁邊的徽章，就是你的職業。");
}

const Answers kAnswers{
    {23, 126, RaisePotential}, {79, 1, ChooseCareer}, {79, 2, ChooseCareer}, {184, 1, Upgrade}};
const On kEnter{Hooks::EnterGame, SendUpgrades};
const EventActions kActions{{"choose-career", [](Visitor& one, CommandWords&) {
                                 one.Send(79, 1);
                                 return Then::End;
                             }}};
const EventTests kTests{{"has-career", [](Visitor& one, CommandWords&) { return one.character->job != 0; }}};
const Commands kCommands{{"spend-points",
                          [](Visitor& one, CommandWords&) {
                              // The points are set to 0 in the same step that reads them, so they
                              // can't be spent twice. AddAttribute knows nothing of that, hence
                              // the message about AttrPot afterwards.
                              AddAttribute(one, Character::kStrength,
                                           std::exchange(one.character->attributePoints, 0));
                              TellAttr(one, E_AttrKind::AttrPot, 0);
                          }},
                         {"has-career", [](Visitor& one, CommandWords& words) {
                              // Changes nothing: it fails the command unless the career has this
                              // number.
                              if (one.character->job != words.Number())
                                  throw std::runtime_error("it is another career");
                          }}};

}  // namespace
