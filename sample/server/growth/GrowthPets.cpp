// The careers of pets, their rebirth, and one pet taking the look of another.
#include "client/base/data/CNpcDataManager.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/rules/RoleTables.h"
#include "client/base/types/gSpecialItem.h"
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/events/Events.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"

namespace {

// Turns pets into other kinds, brings back growth pets that were sent away, and gives one pet the
// look of another. For a career the client may first have bonuses rolled, which wait in Rolled,
// and then asks for the change. CareerOf decides what the fighting pet may become and tells the
// player the reason for a refusal; TakeUpCareer relies on its answer and rewrites the pet in
// place. Pets that leave are noted by Remember in the character's Departed list, which
// OfferRebirth shows and Rebirth uses up. Vary stands apart and costs both a tool and the pet that
// is copied.
Pets& PetsOf(Visitor& one) { return one.character->State<Pets>(); }
const COneNpcData& KindOf(Visitor& one, int npc) { return one.server.Table<CNpcDataManager>().FindOne(npc); }
bool WearsSomething(const Pet& pet) { return std::ranges::any_of(pet.equipment, &CarriedThing::item); }

// --- Careers

constexpr int kCareerLevel = 100, kGrowthItem = 152, kNoGrowItem = 173;
// The first byte of message 23/211, so the values must stay. After kByItem they run on: kWrongPet
// is 6 and kChanged 9.
enum News : uint8_t { kBonuses = 1, kByEvent, kGrown, kByItem = 5, kWrongPet, kTooLow, kWears, kChanged };

// Held by the visitor, not by the character. Zeros mean that nothing was rolled and add nothing.
struct Rolled {
    std::array<uint8_t, 5> bonuses{};
};

void Tell(Visitor& one, News news, const PacketText& fields = {}) {
    one.Send(23, 211, PacketWriter().Write<uint8_t>(news).WriteBytes(fields));
}

// What the fighting pet becomes, by this item or without any. The player is told when it is nothing.
uint16_t CareerOf(Visitor& one, const COneItemData* item) {
    const Pet* pet = PetsOf(one).Fighting();
    // Without an item the pet is treated as if a growth item had been used, so an event leads to
    // the grown kind.
    const int ability = item ? item->SpecialAbility : kGrowthItem;
    uint16_t career = 0;
    if (pet && (!item || item->AssignId == pet->npc))
        career = ability == kGrowthItem   ? CNpcDataManager::OldNpcToNewNpc(pet->npc)
                 : ability == kNoGrowItem ? item->PresentID
                                          : 0;
    // Also catches a missing fighting pet: career is still 0 then, and the record for 0 must have
    // no ID, or the next line would follow a null pointer. A kind that the player already has is
    // refused, too.
    if (!KindOf(one, career).ID || PetsOf(one).OfKind(career)) return Tell(one, kWrongPet), 0;
    if (gGameRuleFunc::CalcTrueLv(pet->level, pet->degree) < kCareerLevel) return Tell(one, kTooLow), 0;
    // The last of the checks. A refusal yields 0 after the player was told, so callers just stop
    // on 0.
    if (WearsSomething(*pet)) return Tell(one, kWears), 0;
    return career;
}

const COneItemData& ItemOf(Visitor& one, uint8_t place) {
    return Items(one).GetOneItem(one.character->ItemAt(place));
}

// Only a question to the player: the item stays in the bag, and AskAboutCareer checks everything
// again when the answer comes.
void OfferCareer(Visitor& one, PacketReader& in) {
    const COneItemData& item = ItemOf(one, in.Read<uint8_t>());
    if (!CareerOf(one, &item)) return;
    Tell(one, kByItem,
         PacketWriter().Write<uint8_t>(PetsOf(one).fighting, item.SpecialAbility == kGrowthItem ? 1 : 3));
}

// Each roll overwrites all five bonuses, so only the last one counts.
void RollBonuses(Visitor& one) {
    PacketWriter out;
    for (uint8_t& bonus : one.State<Rolled>().bonuses)
        out.Write<uint8_t>(bonus = static_cast<uint8_t>(one.server.Chance("pet career").Roll(1, 9)));
    Tell(one, kBonuses, out);
}

// Needs a fighting pet, which a career other than 0 from CareerOf guarantees. Fields are written
// to the message while the pet changes, so the order of the lines is the layout of the message.
void TakeUpCareer(Visitor& one, uint16_t career, bool grows) {
    Pet& pet = *PetsOf(one).Fighting();
    PacketWriter out = PacketWriter().Write<int32_t>(one.Id());
    // Has to come before pet.npc is overwritten, since a change that isn't growth also sends the
    // old kind.
    grows ? out.Write<int32_t>(career) : out.Write<uint16_t>(pet.npc, career);
    // A look equal to the old kind would make the pet go on looking like that. 0 means that it
    // looks like its own kind.
    if (pet.look == pet.npc) pet.look = 0;
    pet.npc = career;
    // Takes 99 levels off: 120 becomes 21 and 100 becomes 1. The check in CareerOf was on the true
    // level, which counts the degree, so the plain level may be lower and is held at 1.
    pet.level = static_cast<uint8_t>(std::max(pet.level - (kCareerLevel - 1), 1));
    pet.degree = 1;
    // Level and experience have to agree, so the pet starts at the very beginning of its new
    // level.
    pet.experience = ExperienceOf(pet.level, pet.degree);
    out.Write<uint8_t>(0);
    // Taking the bonuses out clears them, so that one roll can't serve two changes.
    const Rolled rolled = std::exchange(one.State<Rolled>(), {});
    for (size_t i = 0; i < pet.attributes.size(); ++i)
        out.Write<uint16_t>(pet.attributes[i] = Limit<uint16_t>(pet.attributes[i] + rolled.bonuses[i]));
    out.Write<uint8_t>(pet.level).Write<int32_t>(pet.experience);
    for (size_t i = 0; i < pet.skillLevels.size(); ++i) {
        // The record counts skills from 1, the pet from 0. A skill that the new kind has starts at
        // 1, but one already trained keeps its level.
        if (KindOf(one, career).Skill[i + 1] && !pet.skillLevels[i]) pet.skillLevels[i] = 1;
        out.Write<uint8_t>(pet.skillLevels[i]).Write<int32_t>(pet.skillExperience[i]);
    }
    out.Write<uint8_t>(pet.faith, pet.degree, pet.potential).Write<uint16_t>(0, pet.look);
    Tell(one, grows ? kGrown : kChanged, out);
    // The maxima are asked only now, after level, attributes and kind are final, and the pet gets
    // all of its life back.
    SetPetLife(one, pet, pet.MaxHp(), pet.MaxSp());
    SendPetToFight(one, pet.place);  // so that the others see it, too
}

// Odd kinds ask for new bonuses, even ones for the change.
void AskAboutCareer(Visitor& one, PacketReader& in) {
    constexpr int kWithoutItem = 2;
    const auto kind = in.Read<uint8_t>();
    if (kind % 2) return RollBonuses(one);
    const bool byItem = kind != kWithoutItem;
    // The byte for the pet is there only when an item is used. It must still name the fighting
    // pet, for the player may have switched since the offer.
    if (byItem && in.Read<uint8_t>() != PetsOf(one).fighting) return Tell(one, kWrongPet);
    const auto place = in.Read<uint8_t>();
    const COneItemData* item = byItem ? &ItemOf(one, place) : nullptr;
    const uint16_t career = CareerOf(one, item);
    if (!career) return;
    TakeUpCareer(one, career, !item || item->SpecialAbility == kGrowthItem);
    // Taken last, so a refusal costs nothing.
    if (byItem) TakeAt(one, place);
}

// --- Rebirth: a growth pet that was sent away comes back as a young one

struct Departed {
    std::vector<uint16_t> pets;
};

// A grown pet is noted as its young kind, since that is what comes back. Only kinds with a GrowKey
// are kept, each of them once.
void Remember(Visitor& one, uint16_t npc) {
    if (const uint16_t young = one.server.Table<CNpcDataManager>().NewNpcToOldNpc(npc)) npc = young;
    auto& pets = one.character->State<Departed>().pets;
    if (KindOf(one, npc).GrowKey && !std::ranges::count(pets, npc)) pets.push_back(npc);
}

Then OfferRebirth(Visitor& one, CommandWords&) {
    auto& pets = one.character->State<Departed>().pets;
    // A pet that the player has again is struck from the stored list itself, not just from the
    // message. This comes before the size is written, so that the count fits the keys that follow.
    std::erase_if(pets, [&](uint16_t npc) { return PetsOf(one).OfKind(npc); });
    PacketWriter out = PacketWriter().Write<uint8_t>(pets.size());
    for (const uint16_t npc : pets) out.Write<uint8_t>(KindOf(one, npc).GrowKey);
    one.Send(66, 14, out);
    one.Send(66, 15);
    return Then::End;
}

void Rebirth(Visitor& one, PacketReader& in) {
    const auto npc = in.Read<uint16_t>();
    auto& pets = one.character->State<Departed>().pets;
    if (!std::ranges::count(pets, npc)) return;
    const int price = gGameSysConst::GrowNpcRebornVal.at(KindOf(one, npc).GrowKey)[2];
    // The stars are counted first and GivePet is tried second, so no pet is given to somebody who
    // can't pay, and nobody pays when there was no place for the pet.
    if (CountOf(one, gSpecialItem::SpItem_Star) < price || !GivePet(one, npc)) return;
    Take(one, gSpecialItem::SpItem_Star, price);
    std::erase(pets, npc);
    one.Send(66, 13, PacketWriter().Write<uint16_t>(npc));
    one.Send(66, 16);
}

// --- Variation: the pet that gives its look is gone

void Vary(Visitor& one, PacketReader& in) {
    constexpr uint16_t kMirror = 34496;
    Pets& pets = PetsOf(one);
    const auto tool = in.Read<uint8_t>();
    const Pet* model = pets.At(in.Read<uint8_t>());
    Pet* stays = pets.At(in.Read<uint8_t>());
    const auto isSpare = [&](const Pet* pet) {
        return pet && pet->place != pets.fighting && pet->place != pets.ridden;
    };
    // isSpare comes first because it turns away null pointers, which the later tests would follow.
    // The model may wear nothing, as it is about to vanish, and may not be a growth pet; the one
    // that stays may be.
    if (one.character->ItemAt(tool) != kMirror || !isSpare(model) || !isSpare(stays) || model == stays ||
        WearsSomething(*model) || KindOf(one, model->npc).GrowKey)
        return;
    TakeAt(one, tool);
    // A look that the model had itself borrowed is passed on. Otherwise its own kind serves as the
    // look.
    stays->look = model->look ? model->look : model->npc;
    one.Send(188, 1, PacketWriter().Write<uint16_t>(stays->npc, stays->look));
    // Comes last, since model points to the pet that is taken away here.
    TakePet(one, model->place);
}

bool CanGrowUp(Visitor& one, CommandWords&) {
    const Pet* pet = PetsOf(one).Fighting();
    return pet && pet->level < kCareerLevel && !pet->degree;
}

// Years of training at once, so that the careers can be tried.
Then GrowUp(Visitor& one, CommandWords&) {
    // Expects a fighting pet without asking; the test pet-can-grow-up is there to be put before
    // it.
    Pet& pet = *PetsOf(one).Fighting();
    // Gives only what is missing up to the start of level 100, so the result doesn't depend on
    // what the pet had.
    GivePetExperience(one, pet, ExperienceOf(kCareerLevel, pet.degree) - pet.experience);
    return Then::GoOn;
}

const Answers kAnswers{{23, 123, AskAboutCareer}, {23, 139, OfferCareer}, {66, 11, Rebirth}, {188, 1, Vary}};
const EventActions kActions{
    {"pet-career",
     [](Visitor& one, CommandWords&) {
         if (CareerOf(one, nullptr)) Tell(one, kByEvent, PacketWriter().Write<uint8_t>(1));
         return Then::End;
     }},
    {"pet-rebirth", OfferRebirth},
    {"pet-grows-up", GrowUp},
};
const EventTests kTests{{"pet-can-grow-up", CanGrowUp}};
const On kDismissed{Hooks::PetDismissed, Remember};
constexpr uint16_t kDuck = 14162;
// Goes through Remember like a real dismissal, so doing it twice adds no second entry.
const On kRich{Hooks::PrepareRich, [](Visitor& one) { Remember(one, kDuck); }};

const Commands kCommands{
    {"pet-level",
     [](Visitor& one, CommandWords& words) {
         Pet* pet = PetsOf(one).OfKind(words.Number());
         if (!pet) throw std::runtime_error("there is no such pet");
         // The first number named the kind, this second one the level. The pet gets the difference
         // between that level's start and what it has.
         GivePetExperience(one, *pet, ExperienceOf(words.Number(), pet->degree) - pet->experience);
     }},
};

}  // namespace
