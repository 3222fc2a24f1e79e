/*
 * Lets the player spread free points over the base stats and sends them in one message. Taps are
 * counted in m_AbilityUpValAry while player->AttrPot stays untouched; ConfirmAddStates sends the
 * counts and then lowers AttrPot. OnLateFrame draws from both and drops the counts when they no
 * longer fit.
 */
#include "client/itemforms/StatPoints.h"

#include <numeric>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/hud/HintMarks.h"
#include "client/itemforms/CUI_ItemForm.h"
#include "client/items/BaseStats.h"
#include "engine/text/Label.h"

static const TypeName<StatPoints> kName;

namespace {

constexpr int kNotInFight = 80451;

}  // namespace

void StatPoints::OnCreate() {
    OnClick("Points/Btn1_AddStr", &StatPoints::OpenBigPointUI);
    // Buttons count from 1 and stats from 0: stat 0 belongs to "Btn1_Add" followed by its name.
    for (int stat = 0; stat < std::ssize(BaseStats::kAll); ++stat)
        OnClick(Format("LargePoints/Btns/Btn{0}_Add{1}", stat + 1, BaseStats::kAll[stat].name),
                &StatPoints::OnBtn_AbilityUpTagUp, stat);
    OnClick("Btn_Confirm", &StatPoints::ConfirmAddStates);
    OnClick("Btn_Cancle", &StatPoints::CancleAddStates);
    OnClick("Btn_Close", &StatPoints::Close);
}

int StatPoints::SetAside() const { return std::reduce(m_AbilityUpValAry.begin(), m_AbilityUpValAry.end()); }

void StatPoints::OnLateFrame() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    // AttrPot can fall while points are set aside. With 5 aside and 3 left to spend, all 5 are
    // dropped, not just 2.
    if (SetAside() > player->AttrPot) m_AbilityUpValAry = {};
    // While FocusHum() holds, no points are offered, though the counts are kept; max keeps left at
    // 0 instead of below.
    const int points = Form<CUI_ItemForm>()->FocusHum() ? 0 : player->AttrPot,
              left = std::max(points - SetAside(), 0);
    const bool isNew = Manager<HintMarks>()->All()[HintMarks::LevelUp].active;
    if (!m_drawn.Changed(points, m_AbilityUpValAry, isNew)) return;
    g_Func::SetGOActive(Child("Points"), points > 0);
    g_Func::SetGOActive(Child("redhint"), isNew);
    g_Func::SetGOActive(Child("LargePoints/Btns"), left > 0);
    for (const char* label : {"Label_Point", "LargePoints/Ability_Labels/Label_Point"})
        g_Func::SetLabelShow(Child<Label>(label), std::to_string(left));
    for (size_t stat = 0; stat < m_AbilityUpValAry.size(); ++stat)
        g_Func::SetLabelShow(Child<Label>(Format("Lab_Add{0}", BaseStats::kAll[stat].name)),
                             m_AbilityUpValAry[stat] ? Format("+{0}", m_AbilityUpValAry[stat]) : "");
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
    // Points set aside count towards the limit: with 98 in the stat, 1 aside and a limit of 100,
    // one more fits and the next doesn't.
    const int value = player->GetAttr(BaseStats::kAll[stat].kind) + m_AbilityUpValAry[stat];
    if (SetAside() < player->AttrPot && value < BaseStats::Most(player->PotentialEnergy))
        ++m_AbilityUpValAry[stat];
}

void StatPoints::CancleAddStates() {
    // The first press takes the points back; a press with none aside closes the window.
    if (SetAside() == 0) Close();
    m_AbilityUpValAry = {};
}

void StatPoints::ConfirmAddStates() {
    const auto player = QZ::InGamePlayer();
    if (!player || SetAside() > player->AttrPot) return;
    if (player->IsFighter()) {
        Tell(kNotInFight);
        return CancleAddStates();
    }
    // Written apart, because the number of entries stands before them and is known after the loop.
    // Stats without points are left out.
    PacketWriter entries;
    int count = 0;
    for (size_t stat = 0; stat < m_AbilityUpValAry.size(); ++stat) {
        if (!m_AbilityUpValAry[stat]) continue;
        entries.Write<uint8_t>(BaseStats::kAll[stat].kind).Write<int32_t>(m_AbilityUpValAry[stat]);
        ++count;
    }
    Manager<CConnect>()->SedMessage(8, 1, PacketWriter().Write<uint8_t>(0, count).WriteBytes(entries));
    player->AttrPot -= SetAside();  // they can't be spent again before the server has answered
    // While points remain, the window stays open for them. The counts are cleared last, since
    // SetAside reads them above.
    if (count == 0 || player->AttrPot == 0) Close();
    m_AbilityUpValAry = {};
}
