#include "client/fightui/autoplay/AutoFight.h"

#include <optional>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/Lookups.h"
#include "client/base/types/gSkillConst.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/COneFighterInfo.h"
#include "client/fightui/CFightUI.h"
#include "client/fightui/CommandRules.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/items/CThingManage.h"

using namespace gSkillConst;

namespace {

using Deed = rAutoPlaySkillInfo;
using Side = E_FightPartyKind;

constexpr uint16_t kGivesSpiritToOthers = 15075;

E_TargetType AimOf(uint16_t skill) { return static_cast<E_TargetType>(SkillOf(skill).TargetKind); }
bool NeedsNoTarget(uint16_t skill) { return skill == C_Skill_Def || skill == C_Skill_Esc; }

Ref<COneFighterInfo> RecordAt(FightCell cell) {
    return Manager<CFightManager>()->GetFighterInfo(cell.Col, cell.Row);
}
uint8_t OuterColumn(Side side) { return side == Side::Left ? 1 : 4; }  // of the players
uint8_t InnerColumn(Side side) { return side == Side::Left ? 2 : 3; }  // of their pets

// --- Searches. The cell 0,0 is nobody.

// Of a side's fighters that get a rank, the one with the lowest;
// the first of equals, from the outer column on.
template <class Rank>
FightCell Find(Side side, Rank rankOf) {
    FightCell best;
    std::optional<int64_t> lowest;
    for (const uint8_t col : {OuterColumn(side), InnerColumn(side)})
        for (uint8_t row = 1; row <= CFightUI::C_MaxRow; ++row) {
            const auto fighter = RecordAt({col, row});
            if (!fighter || !fighter->PID) continue;
            const std::optional<int64_t> rank = rankOf(*fighter, CFightUnit::At({col, row}));
            if (rank && (!lowest || rank < lowest)) lowest = rank, best = {col, row};
        }
    return best;
}

// The inner column first.
FightCell FindNearest(Side side, bool fallen) {
    return Find(side, [&](const COneFighterInfo& fighter, Ref<CFightUnit> unit) -> std::optional<int64_t> {
        if ((fighter.HP <= 0) != fallen || !unit || unit->IsFlyOut) return {};
        return fighter.Col == InnerColumn(side) ? 0 : 1;
    });
}
FightCell FindEmemy(Side side) { return FindNearest(side, false); }
FightCell FindDied(Side side) { return FindNearest(side, true); }

enum class Measure { LowHP, MaxHP, LowSP };

// Of those who stand and aren't under the deed's state already.
FightCell FindBy(Measure measure, Side side, const Deed& deed, FightCell caster) {
    const uint16_t skill = deed.EIDKind == E_IDKind::SKill ? deed.ID : 0;
    return Find(side, [&](const COneFighterInfo& fighter, Ref<CFightUnit> unit) -> std::optional<int64_t> {
        if (fighter.HP < 1 || (skill && unit && !unit->IsFlyOut && unit->Statuses.HasState(skill))) return {};
        if (measure != Measure::LowSP) return measure == Measure::LowHP ? fighter.HP : -int64_t{fighter.HP};
        if (skill == kGivesSpiritToOthers && fighter.Cell() == caster) return {};
        return fighter.SP;
    });
}

// One unit's turn. Each rule answers whether it has sent a command.
class Turn {
public:
    Turn(CFightUI& screen, bool isPet)
        : m_screen(screen),
          m_unit(screen.CurrentChooseFighter()),
          m_own(screen.PlayerPartyKind()),
          m_enemy(m_own == Side::Left ? Side::Right : Side::Left),
          m_roundsUsed(QZ::InGamePlayer()->AutoProcCount[isPet ? 2 : 1]) {}

    bool Follow(const rAdvSettingInfo& set) {
        return (set.UseOnDie && OnMySideDie(set.ID_OnDie)) ||
               (set.UseOnWhenHPSP_Enemy && OnEnemyLessThanHP(set)) ||
               (set.UseOnWhenHPSP &&
                (OnMySideLessThan(Measure::LowHP, set.ESideType_LessThanHP, set.HPValue, set.ID_LessThanHP) ||
                 OnMySideLessThan(Measure::LowSP, set.ESideType_LessThanSP, set.SPValue,
                                  set.ID_LessThanSP))) ||
               (set.UseOnRound && OnRoundProcess(set)) || (set.UseAssignSkill && OnOrderProcess(set)) ||
               UseSkill(C_Skill_Hand, FindEmemy(m_enemy));
    }

private:
    bool OnMySideDie(const Deed& deed) {
        const FightCell fallen = FindDied(m_own);
        return deed && fallen.OnField() && Do(deed, Redirected(deed, fallen, NeedsNoTarget(deed.ID)));
    }

    bool OnEnemyLessThanHP(const rAdvSettingInfo& set) {
        const Deed& deed = set.ID_LessThanHP_Enemy;
        const bool less = set.ECompareKind_HP_Enemy == E_CompareKind::LessThan;
        const auto enemy =
            RecordAt(FindBy(less ? Measure::LowHP : Measure::MaxHP, m_enemy, deed, m_unit->Cell()));
        return deed && enemy && (less ? enemy->HP < set.HPValue_Enemy : enemy->HP > set.HPValue_Enemy) &&
               UseSkill(deed.ID, FindCastTarget(deed));
    }

    bool OnMySideLessThan(Measure measure, E_SideType whose, int bound, const Deed& deed) {
        const FightCell cell =
            whose == E_SideType::My
                ? FindBy(measure, m_own, deed, m_unit->Cell())
                : FightCell{whose == E_SideType::Player ? OuterColumn(m_own) : InnerColumn(m_own),
                            m_unit->Row()};
        const auto needy = RecordAt(cell);
        return deed && needy && (measure == Measure::LowHP ? needy->HP : needy->SP) < bound &&
               Do(deed, Redirected(deed, cell, AimOf(deed.ID) == E_TargetType::Me));
    }

    // An entry that can't be used is used up, too.
    bool OnRoundProcess(const rAdvSettingInfo& set) {
        while (m_roundsUsed < std::ssize(set.IDList_Round))
            if (const Deed& deed = set.IDList_Round[m_roundsUsed++]; deed && Do(deed, FindCastTarget(deed)))
                return true;
        return false;
    }

    bool OnOrderProcess(const rAdvSettingInfo& set) {
        for (const Deed& deed : set.IDList_Order)
            if (deed && UseSkill(deed.ID, NeedsNoTarget(deed.ID) ? m_unit->Cell() : FindEmemy(m_enemy)))
                return true;
        return false;
    }

    // --- Targets

    FightCell FindCastTarget(const Deed& deed) const {
        if (deed.EIDKind == E_IDKind::SKill && NeedsNoTarget(deed.ID)) return m_unit->Cell();
        const bool isFriend = deed.EToWho == E_ToWho::Player || deed.EToWho == E_ToWho::FollowNpc;
        return isFriend ? m_unit->FindCastTarget(static_cast<int>(deed.EToWho)) : FindEmemy(m_enemy);
    }

    // A rule about a friend may answer with a skill that isn't for friends.
    FightCell Redirected(const Deed& deed, FightCell friendly, bool isForCaster) const {
        if (deed.EIDKind != E_IDKind::SKill) return friendly;
        if (isForCaster) return m_unit->Cell();
        return AimOf(deed.ID) == E_TargetType::Enemy ? FindEmemy(m_enemy) : friendly;
    }

    // --- Sending. A target that would be refused is no reason to wait for the end of the count-down.

    bool Do(const Deed& deed, FightCell target) {
        if (deed.EIDKind == E_IDKind::Item) return AutoUseItemInFight(deed.ID, target);
        return deed.EIDKind == E_IDKind::SKill && UseSkill(deed.ID, target);
    }

    bool UseSkill(uint16_t skill, FightCell target) {
        return m_screen.SkillUseCheck(skill, m_unit->Col(), m_unit->Row(), target.Col, target.Row) &&
               m_screen.SetCurrentFightChoose(skill) && SendTo(skill, target);
    }

    bool AutoUseItemInFight(uint16_t item, FightCell target) {
        if (CommandRules::ForbidsItems()) return false;
        const uint8_t slot = CThingManage::FindFree(item);
        if (!slot) return false;
        m_screen.SetCurrentUseItem(slot, item, 0);
        return m_unit->ChooseItemId == item && SendTo(m_unit->ItemSkillID, target);
    }

    bool SendTo(uint16_t skill, FightCell cell) {
        const auto target = CFightUnit::At(cell);
        if (!target || CommandRules::WhyNotTarget(*m_unit, SkillOf(skill), *target)) return false;
        m_screen.SetTarget(cell.Col, cell.Row);
        return true;
    }

    CFightUI& m_screen;
    Ref<CFightUnit> m_unit;
    Side m_own, m_enemy;
    int& m_roundsUsed;
};

}  // namespace

bool AutoSetToFight(CFightUI& screen) {
    const auto unit = screen.CurrentChooseFighter();
    const auto fighter = unit ? unit->Info() : nullptr;
    if (!fighter || screen.PlayerPartyKind() == Side::None) return false;
    const bool isPet = fighter->HumanKind == E_HumKind::FollowNpc;
    if (!isPet && fighter->HumanKind != E_HumKind::Players) return false;
    const auto play = Manager<CAutoPlayManager>();
    return Turn(screen, isPet).Follow(play->GetAdvSettingInfo(play->RulesInForce(isPet)));
}
