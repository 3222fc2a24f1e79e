// Compounding, spars, smithing, enhancing, borrowed looks and the furnace.
#include "client/base/data/CItemDataManager.h"
#include "client/base/rules/RoleTables.h"
#include "client/base/types/gItemConst.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/types/gSpecialItem.h"
#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/events/Events.h"
#include "sample/server/fight/Fighter.h"
#include "sample/server/fight/Skills.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/items/Equipment.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"

using namespace gSpecialIDConst;

namespace {

constexpr uint8_t kDone = 1, kFailed = 2;

struct Luck {
    std::optional<bool> fixed;  // by a tour
};

bool Succeeds(Visitor& one, int percent) {
    // The roll is made even when the luck is fixed, because value_or gets its argument already
    // evaluated.
    return one.character->State<Luck>().fixed.value_or(one.server.Chance("crafts").Percent(percent));
}

// Null if no equipment lies at that place. The pointer leads into the bag itself, so changes
// through it last, and it must not be used once the piece has been taken out.
CarriedThing* EquipmentAt(Visitor& one, uint8_t place) {
    return Items(one).IsEquipItemId(one.character->ItemAt(place)) ? &one.character->bag.at(place) : nullptr;
}

// --- Compounding

struct Recipe {
    std::vector<uint16_t> of;  // in the order of their numbers
    uint16_t makes;
};
// Compound compares a whole row with its sorted materials, so a row written out of order would not
// be found.
const Recipe kRecipes[] = {{{30001, 30002}, 10011},
                           {{30003, 30004}, 36001},
                           {{30002, 30004}, 36010},
                           {{30002, 30003}, 36000},
                           {{26006, 36021}, 36022}};
// Comes out when the mixture has no recipe or the luck fails.
constexpr uint16_t kAshes = 36020;

bool Inlay(Visitor& one, uint8_t place, uint8_t sparPlace) {
    CarriedThing* piece = EquipmentAt(one, place);
    // False means that nothing was touched, and Compound goes on to treat the two as an ordinary
    // mixture. That is also the way of a piece that already has a spar.
    if (!piece || piece->spar || !Items(one).IsMagicSpar(one.character->ItemAt(sparPlace))) return false;
    piece->spar = TakeAt(one, sparPlace)->item;
    one.Send(23, 77, ByteFields(place).Write<uint16_t>(piece->spar));
    return true;
}

// It takes one of each stack. A mix scroll makes it sure, and the special compound always is.
void Compound(Visitor& one, PacketReader& in) {
    using namespace gSkillConst;
    // The kind of the message decides the chance in percent and the skill that must have been
    // learned, 0 for none. The last case serves kind 14.
    const auto [percent, skill] = in.Kind() == 115   ? std::pair<int, uint16_t>(100, 0)
                                  : in.Kind() == 101 ? std::pair<int, uint16_t>(100, C_Skill_Alchemy3)
                                  : in.Kind() == 87  ? std::pair<int, uint16_t>(85, C_Skill_Alchemy2)
                                                     : std::pair<int, uint16_t>(70, 0);
    std::vector<uint8_t> places(in.Read<uint8_t>());
    for (uint8_t& place : places) place = in.Read<uint8_t>();
    // A true answer from IsCanCompound rules the item out here, whatever its name suggests. A
    // place named twice is refused too, or one stack would count as two materials.
    const auto isUnfit = [&](uint8_t place) {
        return Items(one).IsCanCompound(one.character->ItemAt(place)) ||
               std::ranges::count(places, place) > 1;
    };
    if (places.size() < 2 || std::ranges::any_of(places, isUnfit) ||
        (skill && !one.character->State<Skills>().learned.contains(skill)))
        return;
    // Both orders are tried, since the spar may be named before the piece.
    if (places.size() == 2 && (Inlay(one, places[0], places[1]) || Inlay(one, places[1], places[0]))) return;
    // All that is made takes one cell, and the last of a stack leaves one.
    const auto isLast = [&](uint8_t place) { return one.character->bag.at(place).quantity == 1; };
    // This has to be settled before anything is taken. The ashes stand for whatever will be made.
    if (!FindRoom(one, kAshes) && std::ranges::none_of(places, isLast)) return SayNoRoom(one);
    std::vector<uint16_t> materials;
    for (const uint8_t place : places) materials.push_back(TakeAt(one, place)->item);
    // The number of scrolls erased turns into true if there was one. They must be out of the list
    // before it is compared: a scroll, 30002 and 30001 leave 30001 and 30002, which make 10011.
    const bool isSure = std::erase_if(materials, [&](int item) { return Items(one).IsMixScroll(item); });
    std::ranges::sort(materials);
    const auto recipe = std::ranges::find(kRecipes, materials, &Recipe::of);
    // Luck is asked only for a known recipe without a scroll.
    const uint16_t made =
        recipe != std::end(kRecipes) && (isSure || Succeeds(one, percent)) ? recipe->makes : kAshes;
    // Asked before Give changes the bag, while the next free place is still the one that will be
    // filled.
    const uint8_t place = PlaceOfNext(one, made);
    if (Give(one, made)) one.Send(23, 13, PacketWriter().Write<uint16_t>(made).Write<uint8_t>(1, place));
}

// What the special compound works on makes a pet stronger for good.
bool FeedSweet(Visitor& one, uint8_t place, uint8_t petPlace) {
    Pet* pet = one.character->State<Pets>().At(petPlace);
    // Both tests come before the taking, so a refused item stays in the bag.
    if (!pet || !Items(one).IsUpStatsItem(one.character->ItemAt(place))) return false;
    const COneItemData& sweet = Items(one).GetOneItem(TakeAt(one, place)->item);
    constexpr uint8_t kStronger = 22;  // and the next one for the constitution
    // The same number picks the kind of bonus and the pet's attribute, and is added to the message
    // kind. An attribute without a bonus is skipped.
    for (int which : {Character::kStrength, Character::kConstitution}) {
        const int more = BonusOf(sweet, kAttributeKinds[which]);
        if (!more) continue;
        AddPetAttribute(one, *pet, which, more);
        one.Send(20, kStronger + which, ByteFields(more));
    }
    return true;
}

// These are the skills that Compound asks for with kinds 87 and 101.
Then TeachCompounding(Visitor& one, CommandWords&) {
    TeachSkill(one, gSkillConst::C_Skill_Alchemy2);
    TeachSkill(one, gSkillConst::C_Skill_Alchemy3);
    return Then::GoOn;
}

// --- Spars

void Confuse(Visitor& one, PacketReader& in) {
    constexpr int kOnWornPiece = 5, kLevels = 16;
    const auto place = in.Read<uint8_t>(), stone = in.Read<uint8_t>(), worn = in.Read<uint8_t>(),
               owner = in.Read<uint8_t>();
    Pet* pet = one.character->State<Pets>().At(owner);
    // A pet that is named but not found ends the request, or the stone would work on the player's
    // own piece instead.
    if (worn > one.character->equipment.size() || (owner && !pet)) return;
    // A worn of 0 means the piece in the bag at place; other values count the slots from 1, on the
    // pet if there is one and otherwise on the player.
    CarriedThing* piece = !worn ? EquipmentAt(one, place)
                          : pet ? &pet->equipment[worn - 1]
                                : &WornAt(*one.character, worn);
    if (!piece || !piece->item || !CItemDataManager::EnhanceToolKind(one.character->ItemAt(stone))) return;
    // Gives a level, with 0 for a spar that is not of this sort.
    int level = CItemDataManager::IsConfuseStoneID(piece->spar);
    // A piece with another sort of spar is refused, and so is one at the highest level; a piece
    // without a spar starts from 0.
    if ((piece->spar && !level) || level == kLevels) return;
    TakeAt(one, stone);
    const auto& rows = gRoleConst::EquipAttrValueAry;
    // Column 2 holds the chance of reaching a level and column 1 the spar that stands for it.
    // Success goes one up and failure one down, but not below 0: from 5 to 6 or to 4.
    level = Succeeds(one, rows[level + 1][2]) ? level + 1 : std::max(level - 1, 0);
    piece->spar = static_cast<uint16_t>(rows[level][1]);
    PacketWriter out = worn ? ByteFields(kOnWornPiece, level, worn, owner) : ByteFields(kDone, level, place);
    one.Send(23, 214, out.Write<uint16_t>(piece->spar));
    // A piece in the bag adds nothing to anybody's strength, so only worn ones need this.
    if (worn) pet ? TellPetStrength(one, *pet) : TellStrength(one);
}

void Dismantle(Visitor& one, PacketReader& in) {
    using namespace gSpecialItem;
    constexpr int kInBag = 1, kWear = 20, kBroken = 250;
    constexpr int kShows = 151;  // from here on the text of the piece tells it
    const auto place = in.Read<uint8_t>(), toolPlace = in.Read<uint8_t>();
    const uint16_t tool = one.character->ItemAt(toolPlace);
    CarriedThing* piece = EquipmentAt(one, place);
    if (!piece || !piece->spar || !Items(one).Exists(piece->spar)) return;
    // Spars made by Confuse need a tool of their own, and the others accept either of two.
    const bool fits = CItemDataManager::IsConfuseStoneID(piece->spar)
                          ? tool == SpItem_Plier2
                          : tool == SpItem_Plier || tool == SpItem_Pincer;
    if (!fits) return;
    // The spar is given back before the tool and the piece are touched, so a full bag costs
    // nothing.
    if (!Give(one, piece->spar)) return SayNoRoom(one);
    TakeAt(one, toolPlace);
    piece->spar = 0;
    // Damage grows by 20 but ends between 151 and 250: 0 gives 151, 200 gives 220 and 240 gives
    // 250. The sum is an int, so it cannot wrap round before it is limited.
    piece->damage = static_cast<uint8_t>(std::clamp(piece->damage + kWear, kShows, kBroken));
    one.Send(23, 143, ByteFields(kDone, kInBag, place).Write<int32_t>(piece->damage).Write<uint8_t>(0));
}

// --- Levels

void Smith(Visitor& one, PacketReader& in) {
    constexpr int kHighest = 200;
    const auto tool = in.Read<uint8_t>(), place = in.Read<uint8_t>();
    CarriedThing* piece = EquipmentAt(one, place);
    if (!piece || piece->beatLevel >= kHighest || !Items(one).IsReinforceItem(one.character->ItemAt(tool)))
        return one.Send(23, 210, ByteFields(kFailed));
    TakeAt(one, tool);
    // Adds 1 or 0. The tool is gone either way, and bad luck is still answered with kDone and the
    // old level; kFailed means that nothing was tried.
    piece->beatLevel += Succeeds(one, 80);
    one.Send(23, 210, ByteFields(kDone, place, piece->beatLevel));
}

void Enhance(Visitor& one, PacketReader& in) {
    constexpr int kUseAll = 2;
    const auto mode = in.Read<uint8_t>(), place = in.Read<uint8_t>();
    CarriedThing* piece = EquipmentAt(one, place);
    const int fit = piece ? Items(one).GetFitType(piece->item) : 0;
    // Wrist pieces and shoes have their own oil, and whatever else is equipment takes the third,
    // which also has its own limit below.
    const uint16_t oil = fit == gItemFitType::EquipWrist   ? EquipStrongHand
                         : fit == gItemFitType::EquipShoes ? EquipStrongShoe
                                                           : EquipStrongZeus;
    const int most =
        oil == EquipStrongZeus ? gItemConst::MaxZeusHolySwordEnhanceLv : gItemConst::MaxEnhanceLv;
    // No more oil is used than there are points left to the limit: with 10 oils and 3 points to
    // go, 3 are used. Modes other than kUseAll use one at most.
    const int used = piece ? std::min(mode == kUseAll ? CountOf(one, oil) : 1, most - piece->enhancement) : 0;
    if (!Take(one, oil, used)) return one.Send(23, 216, ByteFields(kFailed));
    // Each oil is rolled for separately and adds at most one point, so the limit holds.
    for (int i = 0; i < used; ++i) piece->enhancement += Succeeds(one, 90);
    one.Send(23, 216, ByteFields(kDone, place).Write<uint16_t>(piece->enhancement));
}

// --- Two pieces become one

bool IsPair(Visitor& one, const CarriedThing* first, const CarriedThing* second) {
    // The two must be different things in the bag, because one of them is used up by the other.
    return first && second && first != second &&
           Items(one).GetFitType(first->item) == Items(one).GetFitType(second->item);
}

void ChangeLook(Visitor& one, PacketReader& in) {
    enum { kSew = 1, kRestore, kSeparate };
    const auto operation = in.Read<uint8_t>(), toolPlace = in.Read<uint8_t>(), place = in.Read<uint8_t>(),
               lookPlace = in.Read<uint8_t>();
    const uint16_t tool = one.character->ItemAt(toolPlace);
    CarriedThing *piece = EquipmentAt(one, place), *look = EquipmentAt(one, lookPlace);
    if (operation == kSew) {
        if ((tool != HussifID && tool != WeaponMoldID) || !IsPair(one, piece, look))
            return one.Send(23, 105, ByteFields(kFailed));
        // A look that was itself borrowed is passed on, rather than the item beneath it. It has to
        // be read before the piece that lends it is taken away.
        piece->modeling = look->modeling ? look->modeling : look->item;
        TakeAt(one, lookPlace);
        TakeAt(one, toolPlace);
        return one.Send(23, 105, ByteFields(kDone, place).Write<uint16_t>(piece->modeling));
    }
    // Operations other than kSew and kRestore are treated as kSeparate and need its box.
    if (!piece || !piece->modeling || tool != (operation == kRestore ? MagicBoxID : SeparateBox)) return;
    // Separating returns the look as an item, so it needs room before anything is cleared;
    // restoring just drops the look.
    if (operation != kRestore && !Give(one, piece->modeling)) return SayNoRoom(one);
    piece->modeling = 0;
    TakeAt(one, toolPlace);
    one.Send(23, operation == kRestore ? 109 : 223, ByteFields(place));
}

void Inherit(Visitor& one, PacketReader& in) {
    in.Skip(1);
    const auto toolPlace = in.Read<uint8_t>(), place = in.Read<uint8_t>(), heirPlace = in.Read<uint8_t>();
    const uint16_t tool = one.character->ItemAt(toolPlace);
    if ((tool != EquipmentInheritID && tool != DamagedEquipmentInheritID) ||
        !IsPair(one, EquipmentAt(one, place), EquipmentAt(one, heirPlace)))
        return one.Send(23, 225, ByteFields(kFailed));
    TakeAt(one, toolPlace);
    // Both pieces are copied out before one goes back. The first brings its levels and its spar,
    // the heir its item number, its differ and its look.
    CarriedThing made = *TakeAt(one, place);
    const CarriedThing heir = *TakeAt(one, heirPlace);
    made.item = heir.item;
    made.differ = heir.differ;
    made.modeling = heir.modeling;
    if (tool == DamagedEquipmentInheritID) {
        // The damaged tool lowers the number of the spar by 2, and the spar is lost if that is not
        // a magic spar.
        made.spar = Items(one).IsMagicSpar(made.spar - 2) ? made.spar - 2 : 0;
        // Four fifths remain, rounded to the nearest: 13 gives 10.4 and so 10, 7 gives 5.6 and so
        // 6.
        made.beatLevel = static_cast<uint8_t>(std::lround(made.beatLevel * 0.8));
        made.enhancement = static_cast<uint16_t>(std::lround(made.enhancement * 0.8));
    }
    // The heir has just left this place, so the new piece can take it.
    GiveAt(one, made, heirPlace);
    one.Send(23, 225, ByteFields(kDone));
}

// `crafted ITEM beat|points|spar|look N` fails unless the bag has such a piece.
void CheckPiece(Visitor& one, CommandWords& words) {
    const int item = words.Number();
    const std::string what = words.Word();
    const int expected = words.Number();
    for (const auto& [place, piece] : one.character->bag) {
        // An unknown word makes at throw, but only when a piece with the wanted item number is
        // met.
        const std::map<std::string, int> values{{"beat", piece.beatLevel},
                                                {"points", piece.enhancement},
                                                {"spar", piece.spar},
                                                {"look", piece.modeling}};
        if (piece.item == item && values.at(what) == expected) return;
    }
    throw std::runtime_error("the bag has no such piece");
}

const Answers kAnswers{{23, 14, Compound},  {23, 87, Compound},    {23, 101, Compound}, {23, 115, Compound},
                       {23, 86, Dismantle}, {23, 105, ChangeLook}, {23, 121, Smith},    {23, 127, Confuse},
                       {23, 137, Enhance},  {23, 225, Inherit}};
const On kFeed{Hooks::UseItem, FeedSweet};
const EventActions kActions{{"teach-compounding", TeachCompounding}};
// A word other than good fixes the luck to failure. Once set, it takes the place of the rolls in
// Succeeds.
const Commands kCommands{{"crafted", CheckPiece}, {"craft-luck", [](Visitor& one, CommandWords& words) {
                                                       one.character->State<Luck>().fixed =
                                                           words.Word() == "good";
                                                   }}};

}  // namespace
