#pragma once
// The rules of a fight, without its messages and its clock: who acts when, and what an action does.
//
// The faster one acts first, but guarding holds from the start of a round. A strike sets attack against
// defence, a spell magic against resistance; earth beats water, water fire, fire wind, and wind earth. Who
// guards takes half and may hit back. Seals hold a fighter, poison wears it down but never fells it.
#include <deque>
#include <functional>

#include "client/base/types/E_AttrKind.h"
#include "sample/server/fight/Fighter.h"

class CSkillDataManager;
class Dice;
struct COneItemData;
struct COneSkillData;

// What a fighter has done, as clients have to show it.
struct FightAction {
    enum Reaction : uint8_t { kPlain, kGuards, kDodges };
    struct Change {
        E_AttrKind what;
        int by = 0;
    };
    struct Hit {
        Cell cell;
        bool works = true;
        Reaction reaction = kPlain;
        std::vector<Change> changes;
    };
    Cell actor;
    uint16_t skill = 0;
    std::vector<Hit> hits;  // the one that was aimed at first, unless the actor is among them
    int counter = 0;        // life that the actor has lost by it
    bool counterIsMagic = false;
};

class FightField {
public:
    FightField(const CSkillDataManager& skills, Dice& dice) : m_skills(skills), m_dice(dice) {}

    std::deque<Fighter> fighters;  // nobody leaves this list; see Fighter::gone

    // Characters stand behind their pets. Nothing when there is no room.
    Fighter* Add(Fighter fighter, bool left);
    Fighter* At(Cell cell);
    bool SideStands(bool left) const;

    // --- Choosing
    static bool CanChoose(const Fighter& one);
    bool MayCommand(const Fighter& one, const FightCommand& command) const;
    FightCommand Think(const Fighter& one);  // for beasts and residents

    // --- A round. An action without hits has found nobody.
    std::vector<Fighter*> BeginRound();  // who acts, in their order
    FightAction Act(Fighter& actor, const FightCommand& command);
    FightAction UseItem(Fighter& actor, const COneItemData& item, Cell aim, int used = 0);
    // Who is caught is gone.
    FightAction Catch(Fighter& actor, Cell aim, const std::function<bool(const Fighter&)>& possible);
    bool Escapes(const Fighter& one);
    std::vector<FightAction> EndRound();  // what poison has done

    // States that have ended since the last time, or have begun in a way that an action doesn't show.
    struct StateNews {
        Cell cell;
        FighterState state;
        bool ended;
    };
    std::vector<StateNews> TakeStateNews();

private:
    template <class Test>
    std::vector<Fighter*> Those(Test test);
    Fighter* Aim(const Fighter& actor, const COneSkillData& skill, Cell aim);
    FightAction Perform(Fighter& actor, const COneSkillData& skill, Cell aim);
    void Harm(Fighter& actor, const COneSkillData& skill, Fighter& target, FightAction& action);
    void Help(const Fighter& actor, const COneSkillData& skill, Fighter& target, FightAction::Hit& hit);
    void PutUnder(const COneSkillData& skill, Fighter& target, FightAction::Hit& hit);
    void Wound(Fighter& one, int damage);
    template <class Test>
    bool EndStates(Fighter& one, Test test);

    const CSkillDataManager& m_skills;
    Dice& m_dice;
    std::vector<StateNews> m_news;
};
