// Using items, from the bag or from a hot key, and what food, bottles and healing skills do.
#include "sample/server/items/ItemUse.h"

#include "client/base/data/CSkillDataManager.h"
#include "client/base/types/E_AttrKind.h"
#include "client/base/types/IsOneOf.h"
#include "client/base/types/gItemConst.h"
#include "client/base/types/gSkillConst.h"
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/fight/FightField.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/fight/Skills.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"

namespace {

// The table stores values shifted by kNoChange: kNoChange + 50 restores 50, and anything at or
// below kNoChange restores 0. The first entry for the attribute counts.
int Restores(const COneItemData& item, E_AttrKind attribute) {
    for (size_t i = 0; i < item.Attribute.size(); ++i)
        if (item.Attribute[i] == static_cast<int>(attribute))
            return std::max(0, item.Value[i] - gItemConst::kNoChange);
    return 0;
}

// A bottle gives what is missing until it is empty.
bool Consume(Visitor& visitor, uint8_t place, uint8_t petPlace) {
    // False means that this isn't something to consume, or that the chosen pet isn't there, and
    // UseAt may then say that it has no use. True means that the player has had an answer, even if
    // nothing was consumed.
    constexpr int kMostFaith = 100;
    Character& one = *visitor.character;
    CarriedThing& thing = one.bag.at(place);
    Pet* pet = one.State<Pets>().At(petPlace);
    const COneItemData& item = Items(visitor).GetOneItem(thing.item);
    const int holdsLife = Restores(item, E_AttrKind::Hp), holdsSpirit = Restores(item, E_AttrKind::Sp);
    const int faith = pet ? Restores(item, E_AttrKind::Faith) : 0;
    if ((petPlace && !pet) || holdsLife + holdsSpirit + faith == 0) return false;
    const int lacksLife = pet ? pet->MaxHp() - pet->hp : one.maxHp - one.hp;
    const int lacksSpirit = pet ? pet->MaxSp() - pet->sp : one.maxSp - one.sp;
    // Nothing is taken when nothing is lacking. The pet can be read here without a check, since
    // faith is above 0 only if there is one.
    if (!(holdsLife && lacksLife > 0) && !(holdsSpirit && lacksSpirit > 0) &&
        !(faith && pet->faith < kMostFaith))
        return ShowText(visitor, 80601), true;
    // A bottle of 1000 with 900 used has 100 left, so someone who lacks 300 gets 100. The lower
    // bound of 0 covers a value above its maximum. Life and spirit share the one count of what is
    // used.
    const int life = std::max(std::min(lacksLife, holdsLife - thing.used), 0);
    const int spirit = std::max(std::min(lacksSpirit, holdsSpirit - thing.used), 0);
    if (pet)
        SetPetLife(visitor, *pet, pet->hp + life, pet->sp + spirit);
    else
        SetLife(visitor, one.hp + life, one.sp + spirit);
    if (faith)
        TellPetAttr(visitor, *pet, E_AttrKind::Faith, pet->faith = std::min(pet->faith + faith, kMostFaith));
    // Charges the larger amount, not the sum: 100 life and 40 spirit use up 100. If the thing
    // stays, the bag is sent again, because its wear has changed.
    if (IsUsedUp(visitor, thing, std::max(life, spirit)))
        TakeAt(visitor, place);
    else
        SendBag(visitor);
    return true;
}

void UseAt(Visitor& visitor, uint8_t place, uint8_t pet) {
    constexpr int kNoUse = 1709604;
    // Read before the hook runs, as a handler may take the thing out of the bag.
    const uint16_t item = visitor.character->ItemAt(place);
    const bool isForHome = Items(visitor).IsHomeKind(item) || Items(visitor).IsComponent(item);
    if (!Hooks::UseItem(visitor, place, pet) && !isForHome)  // of which the client tells where it goes
        ShowText(visitor, kNoUse);
}

void UseThing(Visitor& visitor, PacketReader& in) {
    const auto place = in.Read<uint8_t>();
    in.Skip(1);  // how many: one at a time
    const auto pet = in.Read<uint8_t>();
    // Consume reads the bag with at(), which throws for an empty cell, so the cell is checked
    // here.
    if (visitor.character->bag.contains(place)) UseAt(visitor, place, pet);
}

// Heals as it does in a fight.
void UseSkill(Visitor& visitor, uint16_t skill, uint8_t petPlace) {
    using namespace gSkillConst;
    const auto& skills = visitor.server.Table<CSkillDataManager>();
    Pet* pet = visitor.character->State<Pets>().At(petPlace);
    // Only the three healing ways pass, outside a fight. A pet that was asked for but isn't there
    // refuses the skill, and doesn't turn it on the user.
    if (IsFighting(visitor) || (petPlace && !pet) ||
        !IsOneOf(skills.FindOne(skill).FightWay, {AtkM_addhp, AtkM_addSp, AtkM_AddHPSP}))
        return;
    // A field made for this one act, with the user and perhaps the pet on the same side and nobody
    // opposite. Without a pet, the target is the user himself.
    FightField field(skills, visitor.server.Chance("skills"));
    Fighter& user = *field.Add(Fighter::Of(visitor), /*left=*/true);
    const Fighter& target = pet ? *field.Add(Fighter::Of(visitor, *pet), /*left=*/true) : user;
    if (!field.MayCommand(user, {skill})) return;
    field.Act(user, {skill, target.cell});
    // Brings the outcome from the field back to the character and, below, to the pet. The user is
    // set even when the pet was healed, since acting may have changed his own values.
    SetLife(visitor, user.hp, user.sp);
    if (pet) SetPetLife(visitor, *pet, target.hp, target.sp);
    PractiseSkill(visitor, skill);
}

// What waited on a hot key until the player had chosen whom it is for.
void UseHotKey(Visitor& visitor, PacketReader& in) {
    constexpr int kItem = 1, kSkill = 2;
    const auto kind = in.Read<uint8_t>();
    const auto number = in.Read<uint16_t>();
    in.Skip(2);
    const auto pet = in.Read<uint8_t>();
    if (kind == kSkill) return UseSkill(visitor, number, pet);
    const auto& bag = visitor.character->bag;
    // A hot key names an item, not a cell, so the first cell with that item is used, passing over
    // those that a hook holds.
    const auto thing = std::ranges::find_if(bag, [&](const auto& entry) {
        return entry.second.item == number && !Hooks::HoldsPlace(visitor, entry.first);
    });
    if (kind == kItem && thing != bag.end()) UseAt(visitor, thing->first, pet);
}

void SetHotKey(Visitor& visitor, PacketReader& in) {
    const auto kind = in.Read<uint8_t>();
    const auto number = in.Read<uint16_t>();
    const auto page = in.Read<uint8_t>(), place = in.Read<uint8_t>();
    // Three pages of six keys, so no more than 18 are ever kept through here.
    if (page < 1 || page > 3 || place < 1 || place > 6) return;
    auto& keys = visitor.character->hotKeys;
    // Kind 0 clears the key; any other replaces what was on it.
    if (kind == 0)
        keys.erase({page, place});
    else
        keys[{page, place}] = {kind, number};
}

// Each key takes five bytes: kind, number, page and place. Keys that are not set are left out.
void SendHotKeys(Visitor& visitor) {
    PacketWriter out;
    for (const auto& [at, key] : visitor.character->hotKeys)
        out.Write<uint8_t>(key.kind).Write<uint16_t>(key.number).Write<uint8_t>(at.first, at.second);
    visitor.Send(40, 1, out);
}

const Answers kUse{{23, 15, UseThing}, {23, 20, UseHotKey}, {40, 1, SetHotKey}};
const On kConsume{Hooks::UseItem, Consume, 100};     // unless a feature knows better
const On kEnter{Hooks::EnterGame, SendHotKeys, 10};  // after the items and skills that they name

}  // namespace

// Anything but a magic bottle is gone after one use, and its wear isn't touched. For a bottle,
// this is also where the use is added up, so it must be called just once for each use.
bool IsUsedUp(Visitor& by, CarriedThing& thing, int restored) {
    constexpr int kIsEmpty = 1709610;
    if (!Items(by).IsMagicBottle(thing.item)) return true;
    const COneItemData& bottle = Items(by).GetOneItem(thing.item);
    thing.used += restored;
    // Measured against the larger of the two contents, as both share one count: with 1000 life and
    // 600 spirit, the bottle is empty once 1000 are used.
    if (thing.used < std::max(Restores(bottle, E_AttrKind::Hp), Restores(bottle, E_AttrKind::Sp)))
        return false;
    ShowText(by, kIsEmpty);
    return true;
}
