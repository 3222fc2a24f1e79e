/*
 * Keeps the pets at a character's side: they join, leave, fight, carry their master, learn and
 * grow. The line of pets is the character's state, where `fighting` and `ridden` hold the place of
 * a pet, or 0 for none. Requests, commands and hooks all end in the same public functions, which
 * change that state and tell the client, and the others in the scene where they can see it.
 * GivePet and TakePet add and remove pets, and the inn uses them as well.
 */
#include "sample/server/actions/Pets.h"

#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/chars/Figures.h"
#include "sample/server/events/Missions.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/items/Equipment.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"

using gGameRuleFunc::CalcTrueLv;

namespace {

constexpr uint16_t kCat = 14156, kDog = 14081, kPony = 14302;
constexpr uint16_t kCatRests = 7104;  // under way while it doesn't fight, for the guide
constexpr uint8_t kMayBeKept = 1;     // by the inn and in furniture
constexpr size_t kWeapon = 2, kLongestName = 10;

Pets& PetsOf(Visitor& visitor) { return visitor.character->State<Pets>(); }

// The pointer leads into the vector, so it is void once a pet joins or leaves.
template <class Test>
Pet* Find(std::vector<Pet>& pets, Test test) {
    const auto found = std::ranges::find_if(pets, test);
    return found == pets.end() ? nullptr : &*found;
}

// Each level adds a point, to one attribute after the other.
void Grow(Pet& pet, int level) {
    while (pet.level < level) ++pet.attributes[pet.level++ % pet.attributes.size()];
    // The loop above goes round the five attributes: leaving level 7 adds a point to number 7 % 5
    // = 2. The maxima depend on level and attributes, so they are asked for only now. A pet that
    // gains no level is filled up all the same.
    pet.hp = pet.MaxHp();
    pet.sp = pet.MaxSp();
}

// Every slot is written, also those without a skill, so the list has a fixed length.
void WriteSkills(PacketWriter& out, const Pet& pet) {
    for (size_t i = 0; i < pet.skillLevels.size(); ++i)
        out.Write<uint8_t>(pet.skillLevels[i]).Write<int32_t>(pet.skillExperience[i]);
}

// --- What the others see: the pet that walks along, and the one that is ridden

void ShowFighting(Visitor& viewer, Visitor& master) {
    const Pet* pet = PetsOf(master).Fighting();
    if (!pet) return;
    PacketWriter out =
        About(master).Write<int32_t>(pet->npc).Write<uint8_t>(0, kMayBeKept).WriteText(pet->name);
    viewer.Send(15, 4, out.Write<uint16_t>(pet->equipment[kWeapon].item, pet->look));
}

PacketText Mount(Visitor& master, const Pet& pet) {
    return PacketWriter()
        .Write<uint8_t>(pet.place)
        .Write<int32_t>(master.Id(), pet.npc)
        .Write<uint16_t>(pet.look);
}

void ShowPets(Visitor& viewer, Visitor& master) {
    ShowFighting(viewer, master);
    // Places begin at 1, so `ridden` at 0 finds no pet.
    if (const Pet* pet = PetsOf(master).At(PetsOf(master).ridden)) viewer.Send(15, 16, Mount(master, *pet));
}

void SendPets(Visitor& visitor) {
    Pets& pets = PetsOf(visitor);
    PacketWriter out;
    for (const Pet& pet : pets.line) {
        WritePetValues(out, pet);
        for (const CarriedThing& worn : pet.equipment) out.WriteBytes(WornRecord(worn));
        out.Write<uint8_t>(0, 0, pet.degree, pet.potential).Write<uint16_t>(pet.look);
    }
    // The list goes first, since the two messages after it refer to pets in it.
    visitor.Send(15, 8, out);
    if (const Pet* pet = pets.Fighting()) visitor.Send(19, 4, CBaseConnect::IntToChar(pet->npc));
    if (const Pet* pet = pets.At(pets.ridden)) visitor.Send(15, 16, Mount(visitor, *pet));
}

// --- Requests

void AskToFight(Visitor& visitor, PacketReader& in) {
    // The kind is enough to find the pet, as HasRoomForPet refuses a second one of the same kind.
    const Pet* pet = PetsOf(visitor).OfKind(in.Read<int32_t>());
    if (!pet || Hooks::PetIsAway(visitor, *pet)) return;
    SendPetToFight(visitor, pet->place);
    ChangePetInFight(visitor);
}

void AskToRest(Visitor& visitor, PacketReader&) {
    SendPetToFight(visitor, 0);
    ChangePetInFight(visitor);
}

void AskToRide(Visitor& visitor, PacketReader& in) {
    const Pet* pet = PetsOf(visitor).At(in.Read<uint8_t>());
    // The kind must match too, so a request made before the place changed hands doesn't mount
    // another pet.
    if (pet && pet->npc == in.Read<int32_t>() && !Hooks::PetIsAway(visitor, *pet)) Ride(visitor, pet->place);
}

void Rename(Visitor& visitor, PacketReader& in) {
    Pet* pet = PetsOf(visitor).At(in.Read<uint8_t>());
    if (!pet || in.AtEnd() || in.Left() > kLongestName) return;
    pet->name = in.ReadRest();
    visitor.Send(15, 9, About(visitor).Write<uint8_t>(pet->place).WriteBytes(pet->name));
    // The others know a name only from the message about the fighting pet, so they get that one
    // again. If none fights, nothing is sent.
    for (Visitor* other : visitor.server.Around(visitor)) ShowFighting(*other, visitor);
}

void Dismiss(Visitor& visitor, PacketReader& in) {
    // The hook runs once the pet has left the line, and not at all for an empty place.
    if (const auto gone = TakePet(visitor, in.Read<uint8_t>())) Hooks::PetDismissed(visitor, gone->npc);
}

const Answers kAnswers{
    {15, 2, Dismiss},    {15, 6, Rename},
    {15, 11, AskToRide}, {15, 12, [](Visitor& visitor, PacketReader&) { Ride(visitor, 0); }},
    {19, 1, AskToFight}, {19, 2, AskToRest},
};

// Players begin with a cat. Of the residents a few walk a dog.
void GiveFirstPet(Visitor& visitor) {
    const bool isResident = !visitor.account->HasPassword();
    // Residents with the ids 2, 7, 12 and so on get the dog.
    if (isResident && visitor.Id() % 5 != 2) return;
    // Relies on GivePet succeeding: the kind must be in the table and the line must have room.
    SendPetToFight(visitor, GivePet(visitor, isResident ? kDog : kCat, 3)->place);
}
void GiveMorePets(Visitor& visitor) {
    for (const uint16_t npc : {kDog, kPony}) GivePet(visitor, npc, visitor.character->level / 2);
}

const On kNew{Hooks::NewCharacter, GiveFirstPet};
const On kDemo{Hooks::PrepareDemo, GiveMorePets, -10};
const On kRich{Hooks::PrepareRich, GiveMorePets, -10};
const On kEnter{Hooks::EnterGame, SendPets, -10};
const On kIntroduce{Hooks::Introduce, ShowPets};

const Commands kCommands{
    {"pet",
     [](Visitor& one, CommandWords& words) {
         const auto npc = Narrow<uint16_t>(words.Number());
         // Covers an unknown kind as well as a refusal by HasRoomForPet.
         if (!GivePet(one, npc, words.Number(1))) throw std::runtime_error("that pet can't join");
     }},
    {"pet-fights", [](Visitor& one, CommandWords& words) { SendPetToFight(one, words.Number()); }},
    {"ride", [](Visitor& one, CommandWords& words) { Ride(one, words.Number()); }},
};

}  // namespace

// Worked out anew each time, so it follows level, degree, attributes and equipment at once. The
// current life doesn't: whoever changes one of these has to call SetPetLife to bring it within the
// new limit.
int32_t Pet::MaxHp() const {
    return gGameRuleFunc::CalcMaxHp(CalcTrueLv(level, degree), attributes[Character::kConstitution],
                                    wornLimits.hp, 0, 0);
}
int32_t Pet::MaxSp() const {
    return gGameRuleFunc::CalcMaxSp(CalcTrueLv(level, degree), attributes[Character::kWisdom], wornLimits.sp,
                                    0, 0);
}

Pet* Pets::At(int place) {
    return Find(line, [=](const Pet& pet) { return pet.place == place; });
}
Pet* Pets::OfKind(int npc) {
    return Find(line, [=](const Pet& pet) { return pet.npc == npc; });
}

// Shared by the list of pets and that of the inn, each of which adds its own fields behind it; a
// change here alters both messages.
void WritePetValues(PacketWriter& out, const Pet& pet) {
    const auto& [strength, constitution, intelligence, wisdom, agility] = pet.attributes;
    out.Write<uint8_t>(pet.place)
        .Write<uint16_t>(pet.npc)
        .Write<int32_t>(pet.experience)
        .Write<uint8_t>(pet.level);
    // The client's order differs from that of the array: intelligence, strength, constitution,
    // agility, wisdom.
    out.Write<int32_t>(pet.hp).Write<uint16_t>(pet.sp, intelligence, strength, constitution, agility, wisdom);
    out.Write<uint8_t>(0, pet.faith, kMayBeKept).Write<uint16_t>(0).WriteText(pet.name);
    WriteSkills(out, pet);
}

bool HasRoomForPet(Visitor& visitor, int npc) {
    constexpr int kHasFourPets = 1709004;
    Pets& pets = PetsOf(visitor);
    // A pet of the same kind is the first reason looked for, so with a full line he is still told
    // of that one.
    const int refusal = pets.OfKind(npc) ? kHasSuchAPet : pets.line.size() >= kPetPlaces ? kHasFourPets : 0;
    if (refusal) ShowText(visitor, refusal);
    return !refusal;
}

Pet* GivePet(Visitor& visitor, uint16_t npc, int level) {
    const COneNpcData& kind = visitor.server.Table<CNpcDataManager>().FindOne(npc);
    if (kind.ID == 0) return nullptr;
    // The experience is set to suit the level, because GivePetExperience later derives the level
    // from it.
    Pet pet{.npc = npc,
            .name = GTransWordsFunc::ToLocalStr(std::string(kind.Name), true),
            .experience = ExperienceOf(level, 0),
            .attributes = {kind.Stg, kind.Con, kind.Int, kind.Wis, kind.Agi}};
    // Slots count from 0 here and from 1 in the table. A skill the kind has begins at level 1, the
    // rest stay at 0.
    for (size_t i = 0; i < pet.skillLevels.size(); ++i) pet.skillLevels[i] = kind.Skill[i + 1] != 0;
    Grow(pet, Narrow<uint8_t>(level));
    return GivePet(visitor, std::move(pet));
}

// The client puts it into its first free place, and takes it to be at full strength.
Pet* GivePet(Visitor& visitor, Pet pet) {
    Pets& pets = PetsOf(visitor);
    if (!HasRoomForPet(visitor, pet.npc)) return nullptr;
    // The lowest free place, which must be the one the client picks by itself: with 1 and 3 taken
    // it is 2.
    for (pet.place = 1; pets.At(pet.place);) ++pet.place;
    PacketWriter out = About(visitor).Write<int32_t>(pet.npc).Write<uint8_t>(kMayBeKept);
    for (const uint16_t value : pet.attributes) out.Write<uint16_t>(value);
    WriteSkills(out.Write<uint8_t>(pet.level).Write<int32_t>(pet.experience), pet);
    out.Write<uint8_t>(pet.faith).Write<uint16_t>(pet.equipment[kWeapon].item);
    visitor.Send(15, 1, out.Write<uint8_t>(0, pet.degree, pet.potential).Write<uint16_t>(pet.look));
    // The message about joining has no name in it, so the name follows, by place.
    visitor.Send(15, 9, About(visitor).Write<uint8_t>(pet.place).WriteBytes(pet.name));
    Pet& joined = pets.line.emplace_back(std::move(pet));
    TellPetStrength(visitor, joined);
    // Corrects the client's belief in full strength, for a pet that comes back hurt from the inn.
    SetPetLife(visitor, joined, joined.hp, joined.sp);
    // TakePet has noted whether it was fighting, so a pet that returns takes up its post again
    // unless another has it.
    if (joined.fought && !pets.fighting) SendPetToFight(visitor, joined.place);
    return &joined;
}

std::optional<Pet> TakePet(Visitor& visitor, int place) {
    Pets& pets = PetsOf(visitor);
    if (!pets.At(place)) return std::nullopt;
    // Noted before SendPetToFight clears it. The pet stops fighting and is dismounted while still
    // in the line, so that no place is left pointing at a pet that is gone.
    const bool fights = pets.fighting == place;
    if (fights) SendPetToFight(visitor, 0);
    if (pets.ridden == place) Ride(visitor, 0);
    Pet gone = *pets.At(place);
    gone.fought = fights;
    std::erase_if(pets.line, [=](const Pet& pet) { return pet.place == place; });
    visitor.Send(15, 2, About(visitor).Write<uint8_t>(place));
    return gone;
}

void SendPetToFight(Visitor& visitor, int place) {
    Pets& pets = PetsOf(visitor);
    const Pet* pet = pets.At(place);
    // A pet can't fight and be ridden at once. Ride and SendPetToFight call each other for this,
    // but with 0, which finds no pet, so it ends there.
    if (pet && pets.ridden == place) Ride(visitor, 0);
    // The others lose sight of the former pet first, also when another takes its post.
    if (pets.fighting) visitor.SendToOthers(19, 7, About(visitor));
    // Must be set before ShowFighting, which looks up the fighting pet itself.
    pets.fighting = pet ? pet->place : 0;
    SetMissionStep(visitor, kCatRests, !pet || pet->npc != kCat);
    if (!pet) return visitor.Send(19, 2);
    visitor.Send(19, 1, CBaseConnect::IntToChar(pet->npc));
    for (Visitor* other : visitor.server.Around(visitor)) ShowFighting(*other, visitor);
}

void Ride(Visitor& visitor, int place) {
    Pets& pets = PetsOf(visitor);
    const Pet* pet = pets.At(place);
    // Getting off without being mounted tells nobody anything. With a pet ridden, any place that
    // holds none means getting off.
    if (!pet && !pets.ridden) return;
    if (pet && pets.fighting == place) SendPetToFight(visitor, 0);
    pets.ridden = pet ? pet->place : 0;
    if (pet)
        visitor.SendToScene(15, 16, Mount(visitor, *pet));
    else
        visitor.SendToScene(15, 17, About(visitor));
}

void TellPetAttr(Visitor& visitor, const Pet& pet, E_AttrKind kind, int32_t value, int32_t parameter) {
    constexpr uint8_t kOfPet = 4;
    visitor.Send(8, 2,
                 PacketWriter().Write<uint8_t>(kOfPet).Write<uint16_t>(pet.place).WriteBytes(
                     AttrFields(kind, value, parameter)));
}

void PractisePetSkill(Visitor& visitor, Pet& pet, uint16_t skill) {
    // Answers the slot counted from 1, or 0 if the kind lacks the skill; slot 1 is index 0 below.
    const int place = visitor.server.Table<CNpcDataManager>().FindNpcSkill(pet.npc, skill);
    if (place == 0) return;
    uint8_t& level = pet.skillLevels.at(place - 1);
    int32_t& experience = pet.skillExperience.at(place - 1);
    // At its highest level a skill gathers no more experience.
    if (level >= visitor.server.Table<CSkillDataManager>().FindOne(skill).LvLimit) return;
    // Experience isn't reset by a new level, so the amount needed counts from the beginning. One
    // use raises the skill by one level at most.
    if (++experience >= gGameRuleFunc::GetSkillLvNeedExp(level + 1))
        TellPetAttr(visitor, pet, E_AttrKind::Skill, ++level, skill);
    TellPetAttr(visitor, pet, E_AttrKind::SkillExp, experience, skill);
}

void GivePetExperience(Visitor& visitor, Pet& pet, int32_t amount) {
    // Added in 64 bits, so the sum can't overflow before it is fitted into 32.
    pet.experience = Limit<int32_t>(int64_t{pet.experience} + amount);
    TellPetAttr(visitor, pet, E_AttrKind::Exp, pet.experience);
    const int level = LevelFor(pet.experience, pet.level, pet.degree);
    if (level == pet.level) return;
    // Adds the points for all levels gained at once and fills up life and spirit, so the messages
    // below must come after it.
    Grow(pet, level);
    for (size_t i = 0; i < pet.attributes.size(); ++i)
        TellPetAttr(visitor, pet, kAttributeKinds[i], pet.attributes[i]);
    TellPetAttr(visitor, pet, E_AttrKind::Lv, level);
    TellPetStrength(visitor, pet);
    // Grow has set these already; the call is there to tell the client.
    SetPetLife(visitor, pet, pet.hp, pet.sp);
}

void SetPetLife(Visitor& visitor, Pet& pet, int32_t hp, int32_t sp) {
    // What is stored and what is told is the limited value, so callers may pass too much or less
    // than nothing.
    TellPetAttr(visitor, pet, E_AttrKind::Hp, pet.hp = std::clamp(hp, 0, pet.MaxHp()));
    TellPetAttr(visitor, pet, E_AttrKind::Sp, pet.sp = std::clamp(sp, 0, pet.MaxSp()));
}

void AddPetAttribute(Visitor& visitor, Pet& pet, int which, int points) {
    // at() throws for a wrong index before anything is changed or kAttributeKinds is read with it.
    uint16_t& value = pet.attributes.at(which);
    value = Limit<uint16_t>(value + points);
    TellPetAttr(visitor, pet, kAttributeKinds[which], value);
    TellPetStrength(visitor, pet);
    TellPetAttr(visitor, pet, E_AttrKind::MaxHp, pet.MaxHp());
    // Passing the present values fits them to the new maxima: if the highest life falls from 300
    // to 280, a pet with 290 is left with 280.
    SetPetLife(visitor, pet, pet.hp, pet.sp);
}
