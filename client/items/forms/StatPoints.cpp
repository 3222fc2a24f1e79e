/*
 * Lets the player spread free attribute points over the base stats, see what they would bring, and
 * send them off. The buttons only change the pending array, and OnLateFrame notices the change and
 * redraws from it, so no handler has to refresh the view. Confirming sends the pending points and
 * empties the array; closing empties it without sending. Stats are numbered as in BaseStats::kAll
 * throughout, so the array, the buttons and the preview rows must keep that order.
 */
#include "client/items/forms/StatPoints.h"

#include <numeric>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/CombatValues.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "client/hud/HintMarks.h"
#include "client/items/BaseStats.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "engine/text/Label.h"

static const TypeName<StatPoints> kName;

namespace {

constexpr int kNotInFight = 80451;

std::string PlusOf(int stat) {
    return Format("LargePoints/Btns/Btn{0}_Add{1}", stat + 1, BaseStats::kAll[stat].name);
}

}  // namespace

void StatPoints::OnCreate() {
    OnClick("Points/Btn1_AddStr", &StatPoints::OpenBigPointUI);
    for (int stat = 0; stat < std::ssize(BaseStats::kAll); ++stat) {
        OnClick(PlusOf(stat), &StatPoints::OnBtn_AbilityUpTagUp, stat);
        OnClick(Format("Btn_Dec{0}", BaseStats::kAll[stat].name), &StatPoints::TakeBack, stat);
    }
    OnSpend("Btn_Confirm", &StatPoints::ConfirmAddStates);
    OnClick("Btn_Cancle", &StatPoints::CancleAddStates);
    OnClick("Btn_Close", &StatPoints::Close);
}

int StatPoints::SetAside() const { return std::reduce(m_AbilityUpValAry.begin(), m_AbilityUpValAry.end()); }

void StatPoints::OnLateFrame() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    // If the free points fall below what is set aside, say 3 free with 5 set aside, the whole
    // choice is dropped rather than trimmed.
    if (SetAside() > player->AttrPot) m_AbilityUpValAry = {};
    // While FocusHum() gives something, the form acts as if no points were free. What is set aside
    // stays, so the difference can be negative and is held at 0.
    const int points = Form<CUI_ItemForm>()->FocusHum() ? 0 : player->AttrPot,
              left = std::max(points - SetAside(), 0);
    const bool isNew = Manager<HintMarks>()->All()[HintMarks::LevelUp].active;
    const bool fights = player->IsFighter();
    if (!m_drawn.Changed(points, m_AbilityUpValAry, isNew, fights)) return;
    for (int stat = 0; stat < std::ssize(BaseStats::kAll); ++stat)
        if (const auto plus = Child<Button>(PlusOf(stat))) plus->repeats = !fights;  // it only tells why not
    g_Func::SetGOActive(Child("Points"), points > 0);
    g_Func::SetGOActive(Child("redhint"), isNew);
    // Once all free points are set aside the plus buttons go, but the panel stays for confirming
    // or taking back.
    g_Func::SetGOActive(Child("LargePoints/Btns"), left > 0);
    for (const char* label : {"Label_Point", "LargePoints/Ability_Labels/Label_Point"})
        g_Func::SetLabelShow(Child<Label>(label), std::to_string(left));
    ShowPreview();
}

// What is set aside, and what each value of a fight will gain by it.
void StatPoints::ShowPreview() {
    // Row by row in step with BaseStats::kAll: each stat is paired with the one value whose gain
    // is shown for it.
    constexpr std::pair<E_AttrKind, const char*> kValues[] = {{E_AttrKind::Atk, "Atk"},
                                                              {E_AttrKind::Def, "Def"},
                                                              {E_AttrKind::MAtk, "Mat"},
                                                              {E_AttrKind::MDef, "Mdf"},
                                                              {E_AttrKind::Spd, "Spd"}};
    const auto write = [this](const std::string& label, int more) {
        g_Func::SetLabelShow(Child<Label>(label), more ? Format("+{0}", more) : "");
    };
    const CombatStats now = gGameRuleFunc::CombatStatsOf(*QZ::InGamePlayer());
    CombatStats then = now;
    for (size_t stat = 0; stat < m_AbilityUpValAry.size(); ++stat) {
        const int points = m_AbilityUpValAry[stat];
        const auto& [value, name] = kValues[stat];
        // Only the copy is raised, so the gain is the difference to the untouched values. With 3
        // points on a stat its label reads "+3"; with 0 it is blank.
        then.Base[stat] += points;
        write(std::string("Lab_Add") + BaseStats::kAll[stat].name, points);
        write(std::string("Lab_More") + name, CombatValue(value, then) - CombatValue(value, now));
        g_Func::SetGOActive(Child(std::string("Btn_Dec") + BaseStats::kAll[stat].name), points != 0);
    }
}

void StatPoints::OpenBigPointUI() {
    Form<CUI_PopInfo>()->PopInfoClose();
    g_Func::SetGOActive(Child("LargePoints"), true);
}

void StatPoints::Close() {
    m_AbilityUpValAry = {};
    g_Func::SetGOActive(Child("LargePoints"), false);
}

void StatPoints::OnBtn_AbilityUpTagUp(int stat) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    if (player->IsFighter()) return Tell(kNotInFight);
    // The cap counts what is already set aside. With an attribute of 98, 2 points pending and a
    // cap of 100, another press does nothing.
    const int value = player->GetAttr(BaseStats::kAll[stat].kind) + m_AbilityUpValAry[stat];
    if (SetAside() < player->AttrPot && value < BaseStats::Most(player->PotentialEnergy))
        ++m_AbilityUpValAry[stat];
}

void StatPoints::TakeBack(int stat) { m_AbilityUpValAry[stat] = std::max(m_AbilityUpValAry[stat] - 1, 0); }

void StatPoints::CancleAddStates() {
    // Works in two steps: the first press takes back what is set aside and leaves the panel open,
    // and a press with nothing set aside closes it.
    if (SetAside() == 0) Close();
    m_AbilityUpValAry = {};
}

void StatPoints::ConfirmAddStates() {
    const auto player = QZ::InGamePlayer();
    // Checked again here because the free points may have changed since the last frame.
    if (!player || SetAside() > player->AttrPot) return;
    if (player->IsFighter()) {
        Tell(kNotInFight);
        return CancleAddStates();
    }
    // Written apart because the count goes before the entries and is known only after the loop.
    // With 2 points on one stat and 1 on another, the count is 2 and two pairs of kind and amount
    // follow.
    PacketWriter entries;
    int count = 0;
    for (size_t stat = 0; stat < m_AbilityUpValAry.size(); ++stat) {
        if (!m_AbilityUpValAry[stat]) continue;
        entries.Write<uint8_t>(BaseStats::kAll[stat].kind).Write<int32_t>(m_AbilityUpValAry[stat]);
        ++count;
    }
    Manager<CConnect>()->SedMessage(8, 1, PacketWriter().Write<uint8_t>(0, count).WriteBytes(entries));
    player->AttrPot -= SetAside();  // they can't be spent again before the server has answered
    // The array is emptied last, since the subtraction above still needs its sum. With 5 free and
    // 3 spent, 2 remain and the panel stays open for them.
    if (count == 0 || player->AttrPot == 0) Close();
    m_AbilityUpValAry = {};
}
