/*
 * Carries the outcome of a fight from the Fighter copies back to the character and the pet they
 * were made from. Practise and ShowWounds serve single moments of a fight; SettleWounds, Reward
 * and KeepAsPet make lasting changes. A Fighter is only read here, so one that has fallen still
 * counts as fallen for Reward, even after SettleWounds has put its character back on his feet.
 */
#include "sample/server/fight/FightGains.h"

#include <algorithm>

#include "client/base/data/CNpcDataManager.h"
#include "client/base/rules/LevelRules.h"
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/chars/Boosts.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/fight/Skills.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/items/Ground.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"

namespace {

constexpr int kBeastsToALevel = 5, kGoldOfALevel = 3, kFallsToLoseAll = 20;
constexpr int kDropChance = 30;  // in a hundred

// The place alone isn't enough: another pet may stand there by now, so its npc must match too.
// Callers have to expect null and then leave the pet out.
Pet* PetBehind(Visitor& one, const Fighter& fighter) {
    Pet* pet = one.character->State<Pets>().At(fighter.petPlace);
    return pet && pet->npc == fighter.id ? pet : nullptr;
}

// In experience, and never a level. It is by this loss that a client counts deaths.
int32_t PriceOfAFall(const auto& who) {
    const int32_t gained = std::max(0, who.experience - ExperienceOf(who.level, who.degree));
    // Rounded up, so that whoever has gained anything loses at least 1: a gain of 1 costs 1, 41
    // costs 3, and 0 costs nothing.
    return (gained + kFallsToLoseAll - 1) / kFallsToLoseAll;
}

// Somebody without experience to lose would hear nothing of a defeat.
void Console(Visitor& one, const FightOutcome& outcome) {
    constexpr int kHasFallen = 1709001;
    // A tenth is what SettleWounds leaves to the fallen, so this limit has to match the one there.
    if (outcome.result == FightOutcome::Lost && one.character->hp <= std::max(1, one.character->maxHp / 10))
        ShowText(one, kHasFallen);
}
const On kBack{Hooks::AfterFight, Console};

}  // namespace

void Practise(Visitor& one, const Fighter& own, uint16_t skill) {
    if (own.IsCharacter())
        PractiseSkill(one, skill);
    else if (Pet* pet = PetBehind(one, own))
        PractisePetSkill(one, *pet, skill);
}

void ShowWounds(Visitor& one, const Fighter& own) {
    if (own.IsCharacter()) {
        TellAttr(one, E_AttrKind::Hp, own.hp);
        TellAttr(one, E_AttrKind::Sp, own.sp);
    } else if (const Pet* pet = PetBehind(one, own)) {
        TellPetAttr(one, *pet, E_AttrKind::Hp, own.hp);
        TellPetAttr(one, *pet, E_AttrKind::Sp, own.sp);
    }
}

void SettleWounds(Visitor& one, Fighters own, bool harms) {
    // In a harmless fight the higher value wins: 80 before and 30 now stays 80, but 95 now is
    // kept.
    const auto left = [harms](int now, int before) { return harms ? now : std::max(now, before); };
    for (const Fighter* fighter : own) {
        const bool pays = harms && fighter->hp <= 0;
        // With a maxHp of 250 the fallen one gets up with 25, with 7 it gets 1, never 0.
        const int hp = pays ? std::max(1, fighter->maxHp / 10) : fighter->hp;
        if (fighter->IsCharacter()) {
            const Character& is = *one.character;
            SetLife(one, left(hp, is.hp), left(fighter->sp, is.sp));
            if (pays) GiveExperience(one, -PriceOfAFall(is));
        } else if (Pet* pet = PetBehind(one, *fighter)) {
            SetPetLife(one, *pet, left(hp, pet->hp), left(fighter->sp, pet->sp));
            if (pays) GivePetExperience(one, *pet, -PriceOfAFall(*pet));
        }
    }
}

// Experience is for those who still stand.
void Reward(Visitor& one, Fighters own, Fighters beaten, Dice& dice) {
    int32_t experience = 0, gold = 0;
    for (const Fighter* beast : beaten) {
        // Only beasts without an owner pay; beaten characters and their pets bring nothing.
        if (beast->Owner()) continue;
        experience += std::max(1, gGameRuleFunc::GetUpExp(beast->level, 0) / kBeastsToALevel);
        gold += beast->level * kGoldOfALevel;
        std::vector<uint16_t> goods;
        // The identity serves as the test here: it drops the zeros among the goods.
        std::ranges::copy_if(one.server.Table<CNpcDataManager>().FindOne(beast->id).Goods,
                             std::back_inserter(goods), std::identity());
        // A caught beast still counts for experience and gold, but leaves no goods.
        if (!beast->gone && !goods.empty() && dice.Percent(DropChance(one, kDropChance)))
            GiveOrDrop(one, {dice.Pick(goods)});
    }
    // Each ownerless beast gives at least 1, so zero means that there was none.
    if (experience == 0) return;
    // Cut to the room that is left below kMostGold.
    GiveGold(one, std::min(gold, kMostGold - one.character->gold));
    for (const Fighter* fighter : own) {
        // Each one standing gets the whole sum, not a share; only the character's is boosted.
        if (!fighter->Stands()) continue;
        if (fighter->IsCharacter())
            GiveExperience(one, Boosted(one, experience));
        else if (Pet* pet = PetBehind(one, *fighter))
            GivePetExperience(one, *pet, experience);
    }
}

void KeepAsPet(Visitor& one, const Fighter& beast) {
    // The cast loses nothing for a fighter made by Fighter::Beast, whose id comes from a 16-bit
    // number.
    GivePet(one, static_cast<uint16_t>(beast.id), beast.level);
}
