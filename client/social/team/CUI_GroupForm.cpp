/*
 * Fills the team tab from the players' records and turns its buttons into requests to the server.
 * A click changes neither a record nor a row; the rows follow once the server's answer has altered
 * the records. Both tabs are refreshed through OnFrame, which serves the one that is open, and
 * ShowTab calls it at once so that a newly opened tab doesn't show old contents. The row numbers
 * bound in OnCreateDo are later used as places in the own team record.
 */
#include "client/social/team/CUI_GroupForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gTeamConst.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/MainButton.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/social/PlayerRow.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/TextInput.h"
#include "engine/widgets/Toggle.h"

using namespace g_Func;
using gTeamConst::CY_MaxPartner;

namespace {

const MainButton<CUI_GroupForm> kButton("Btn_BackGround_2/Btn_4");

constexpr uint8_t kTeams = 13, kLeave = 4, kExpel = 9, kLeadership = 10, kOffer = 1;
constexpr int kNotInHouse = 1900007, kNotOnVehicle = 50343;

// Gives nobody for an empty place and for a member whom the client doesn't know, so callers have
// to test the result.
Ref<CBasePlayer> PartnerAt(int place) {
    const auto me = QZ::InGamePlayer();
    const int id = me ? me->Team.Partner.at(place).ID : 0;
    return id ? FindPlayer(id) : nullptr;
}

}  // namespace

void CUI_GroupForm::OnCreateDo() {
    m_Panel_PlayerTeam = Child("Panel_Team");
    m_Panel_FNpc = Child("Panel_Pets");
    OnClick("Btn_Close", &CUI_GroupForm::Disappear);
    OnClick("Btn_Dismiss", &CUI_GroupForm::LeaveTeam);
    OnClick("Btn_Leave", &CUI_GroupForm::LeaveTeam);
    for (const bool team : {true, false})
        if (const auto tab = Child<Toggle>(team ? "Tog_Team" : "Tog_Pets"))
            tab->onChange.Set(Action<Ref<Toggle>>::Do(this, [this, team](Ref<Toggle> changed) {
                // A toggle also reports being switched off. Only the one that goes on may change
                // the tab, and the choice is remembered for the next opening.
                if (changed->Value()) ShowTab(m_choseTeam = team);
            }));
    for (int row = 1; row <= CY_MaxPartner; ++row) {
        const auto panel = mCtrlPlayersPnl[row] = Child("Mate" + std::to_string(row));
        OnRowClick(panel, "Btn_Lead", Callback::To(this, &CUI_GroupForm::AskAssignNewLeader, row));
        OnRowClick(panel, "Btn_Expel", Callback::To(this, &CUI_GroupForm::BanMember, row));
    }
    LinkPets();
}

void CUI_GroupForm::OnAppearDo() {
    for (PetRow& row : m_pets) row.pet = {};    // a name that the server didn't take goes
    // m_choseTeam itself stays as it is, so after a fight the form opens on the tab chosen before.
    ShowTab(m_choseTeam && !QZ::FightShows());  // there only the pets can be told what to do
}

void CUI_GroupForm::AppearWithTeam() {
    // Set before Appear, because OnAppearDo picks the tab by it.
    m_choseTeam = true;
    Appear();
}

void CUI_GroupForm::ShowTab(bool team) {
    // Set silently, since a reported change would call ShowTab again from the handlers in
    // OnCreateDo.
    for (const auto& [name, shown] : {std::pair{"Tog_Team", team}, {"Tog_Pets", !team}})
        if (const auto tab = Child<Toggle>(name)) tab->SetSilently(shown);
    SetGOActive(m_Panel_PlayerTeam, team);
    SetGOActive(m_Panel_FNpc, !team);
    SwitchSubPanel(0);
    OnFrame();
}

void CUI_GroupForm::OnFrame() {
    const auto me = QZ::InGamePlayer();
    // Stands before the test for visibility, so that the request to leave also ends while the form
    // is closed.
    if (me && me->m_TeamStatus == E_TeamStatus::None) m_leaving.End();
    if (!Visible() || !m_Panel_PlayerTeam || !me) return;
    m_Panel_PlayerTeam->IsSelfActive() ? RefreshTeam() : RefreshNpcAbout();
}

void CUI_GroupForm::RefreshTeam() {
    const Cplayer& me = *QZ::InGamePlayer();
    std::vector<int> mates;
    if (me.Team.LeaderID != 0 && !me.IsMe(me.Team.LeaderID)) mates.push_back(me.Team.LeaderID);
    // For a leader nothing is skipped, so row n shows Partner[n], which AskAssignNewLeader and
    // BanMember rely on. A member sees the leader first and not himself: with leader 7, members 8
    // and 9 and himself as 9, the list begins 7, 8.
    for (int place = 1; place <= CY_MaxPartner; ++place)
        if (const int id = me.Team.Partner[place].ID; !me.IsMe(id)) mates.push_back(id);
    // Ensures one entry for each row, as the loop below reads them without a check. An entry of 0
    // hides its row.
    mates.resize(CY_MaxPartner);

    const bool leads = me.m_TeamStatus == E_TeamStatus::Leader;
    for (int row = 1; row <= CY_MaxPartner; ++row) {
        const auto panel = mCtrlPlayersPnl[row];
        const auto mate = mates[row - 1] ? FindPlayer(mates[row - 1]) : nullptr;
        SetGOActive(panel, static_cast<bool>(mate));
        if (!mate) continue;
        ShowPlayerRow(panel, PlayerLook::Of(*mate));
        SetFill(GetChildComponent<Sprite>(panel, "Hp"), FillOf(mate->Hp, mate->MaxHp()));
        SetFill(GetChildComponent<Sprite>(panel, "Sp"), FillOf(mate->Sp, mate->MaxSp()));
        ShowRowPart(panel, "Crown", mate->m_TeamStatus == E_TeamStatus::Leader);
        ShowRowPart(panel, "Btn_Lead", leads);
        ShowRowPart(panel, "Btn_Expel", leads);
    }
    ShowRowPart(m_Panel_PlayerTeam, "Btn_Dismiss", leads);
    ShowRowPart(m_Panel_PlayerTeam, "Btn_Leave", me.m_TeamStatus == E_TeamStatus::Member);
    ShowRowPart(m_Panel_PlayerTeam, "Lab_Empty", me.m_TeamStatus == E_TeamStatus::None);
}

// The leader's leaving disbands the team.
void CUI_GroupForm::LeaveTeam() {
    if (const auto me = QZ::InGamePlayer(); me && me->m_TeamStatus != E_TeamStatus::None)
        m_leaving.Send(kTeams, kLeave, PacketWriter().Write<int32_t>(me->Team.LeaderID));
}

void CUI_GroupForm::AskAssignNewLeader(int idx) {
    const auto me = QZ::InGamePlayer();
    const auto member = PartnerAt(idx);
    // The whole list is evaluated before Refuse runs, so its conditions may not look into member,
    // which can still be null. The test of me stands outside for the same reason.
    if (!me || Refuse({
                   {gGameRuleFunc::IsFurSysSceneNum(me->SceneNum()), kNotInHouse},
                   {!member, Refusal::kSilently},
                   {me->isTrafficTool() == E_TrafficUse::Use, kNotOnVehicle},
               }))
        return;
    Manager<CConnect>()->SedMessage(kTeams, kLeadership,
                                    PacketWriter().Write<uint8_t>(kOffer).Write<int32_t>(member->ID()));
}

void CUI_GroupForm::BanMember(int idx) {
    if (const auto member = PartnerAt(idx))
        Manager<CConnect>()->SedMessage(kTeams, kExpel, PacketWriter().Write<int32_t>(member->ID()));
}
