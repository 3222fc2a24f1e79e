/*
 * Shows the states, life and spirit of the own side during a fight. OnCreate looks up the widgets
 * and keeps a hidden model, from which AddPlayer copies one panel for each player into StatusList,
 * under the player's number. Pets have no entry there: whatever concerns a pet goes to the panel
 * of its master, so the master must be added first. Calls for a number without a panel do nothing.
 * The player's own numbers are compared each frame and written when they differ.
 */
#include "client/fightui/CFightStatusUI.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/COneFighterInfo.h"
#include "client/fightui/CStatusInfo.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/fightui/autoplay/CUI_AutoPlayForm.h"
#include "client/hud/PowerUpList.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

static const TypeName<CFightStatusUI> kName;

namespace {

constexpr uint16_t kMadness = 25383;
constexpr int kBossRound = 1400949, kBossDamage = 1400950, kReplayRound = 1400502;
constexpr double kSpeedLightShows = 1;  // seconds

}  // namespace

void CFightStatusUI::OnCreate() {
    CSingleView::OnCreate();
    m_Grid_Status = Child("StatusGrid");
    m_model = Child("StatusGrid/FightStatus");
    if (m_model) m_model->SetName("Model");  // its name goes to the player's own panel
    m_Panel_PlayerInfo = Child("PlayerStaus");
    m_Label_PlayerHP = Child<Label>("PlayerStaus/HP");
    m_Label_PlayerSP = Child<Label>("PlayerStaus/SP");
    m_Btn_Fettle = Child("Btn_Fettle");
    SpeedLight = Child<Sprite>("SpeedLight");
    HeadLight_L = Child<Sprite>("HeadLight_L");
    HeadLight_R = Child<Sprite>("HeadLight_R");
    if (const auto button = Child<Button>("Btn_Fettle"); button && PowerUpList::Instance())
        button->onClick.Set(Callback::To(PowerUpList::Instance(), &PowerUpList::ShowPowerUpList));
    if (const auto button = Child<Button>("FightReview_Parent/Btn_Close_s"))
        button->onClick.Set(Callback::To(Manager<CFightManager>(), &CFightManager::Return));
    m_Btn_AutoPlay = Child("Btn_AutoPlay");
    if (const auto button = Child<Button>("Btn_AutoPlay"))
        button->onClick.Set(Callback::To(Form<CUI_AutoPlayForm>(), &CBaseForm::TriggerAppear));
    // The model stays hidden for good, as only its copies are switched on. The two buttons are
    // decided anew in each frame, and the parent of the replay's bar waits for
    // OpenFightReivewForm.
    for (const auto& hidden : {m_model, m_Btn_Fettle, m_Btn_AutoPlay, Child("FightReview_Parent")})
        g_Func::SetGOActive(hidden, false);
    InFight(false);
    CloseSpeedLight();

    const auto me = QZ::InGamePlayer();
    if (!me) return;
    const float gained = ShowExp(Child<Label>("PlayerStaus/EXP"), me->Exp, me->Lv(), me->Degree);
    // With 0.3 of the level gained, the black sprite fills 0.7 of the bar.
    SetFill(Child<Sprite>("PlayerStaus/EXP/Black"), 1 - gained);  // covers what is missing
    g_Func::SetLabelShow(Child<Label>("PlayerStaus/Gold"), std::to_string(me->Gold()));
}

void CFightStatusUI::OnFrame() {
    g_Func::SetGOActive(m_Btn_Fettle, PowerUpList::HasAny());
    g_Func::SetGOActive(m_Btn_AutoPlay, CAutoPlayManager::Works());
    ShowOwnNumbers();
}

void CFightStatusUI::ShowOwnNumbers() {
    const auto me = Manager<CFightManager>()->PlayerFighter();
    // A change in one of the four values is enough to write both labels. Without a fighter of the
    // player's own they keep their last text.
    if (!me || !m_numbers.Changed(me->HP, me->MaxHP, me->SP, me->MaxSP)) return;
    g_Func::SetLabelShow(m_Label_PlayerHP, Format("{0}/{1}", me->HP, me->MaxHP));
    g_Func::SetLabelShow(m_Label_PlayerSP, Format("{0}/{1}", me->SP, me->MaxSP));
}

void CFightStatusUI::InFight(bool shown) {
    g_Func::SetGOActive(m_Grid_Status, shown);
    g_Func::SetGOActive(m_Panel_PlayerInfo, shown);
    ShowOwnNumbers();
}

// --- The panels

Ref<CStatusInfo> CFightStatusUI::PanelOf(int id) const {
    const auto found = StatusList.find(id);
    return found == StatusList.end() ? nullptr : found->second;
}

// They stand in the order of their names, and so the player's own comes first.
void CFightStatusUI::AddPlayer(int id) {
    const auto player = CFightUnit::GetBasePlayerInfo(id);
    // ShowOwnSide in CFightUI calls this again for the same players whenever a unit is placed, so
    // a number that has its panel must end here.
    if (!player || !m_model || PanelOf(id)) return;
    const bool isMe = player == QZ::InGamePlayer();
    // The own panel is plain "FightStatus", the next ones "FightStatus1", "FightStatus2" and so
    // on. The count doesn't go down when a panel is removed, so a name isn't given twice.
    const auto panel =
        m_model->Copy(m_Grid_Status, "FightStatus" + (isMe ? "" : std::to_string(iPlayerCount++)));
    panel->SetActive(true);
    (StatusList[id] = panel->Add<CStatusInfo>())->Show(*player);
}

void CFightStatusUI::AddFNPC(int col, int row) {
    const auto pet = Manager<CFightManager>()->GetFighterInfo(col, row);
    // A pet whose master has no panel yet is passed over here; it shows up when this is called
    // again after AddPlayer.
    if (const auto panel = pet ? PanelOf(pet->MasterID) : nullptr) panel->ShowPet(pet);
}

void CFightStatusUI::RemovePlayer(const COneFighterInfo& fighter) {
    // A master's number other than 0 marks a pet, and then the panel is looked up by the master,
    // not by the pet's own PID.
    const bool isPet = fighter.MasterID != 0;
    const auto panel = PanelOf(isPet ? fighter.MasterID : fighter.PID);
    if (!panel || !(isPet || fighter.IsCharacter())) return;
    // The panel stays, since it is the master's. It gets whatever pet the master has now, which is
    // why the one that leaves must be off the field before this call.
    if (isPet) return panel->ShowPet(Manager<CFightManager>()->GetFNPCFighterInfo(fighter.MasterID));
    Destroy(&panel->Object());
    StatusList.erase(fighter.PID);
    if (QZ::InGamePlayer()->IsMe(fighter.PID)) g_Func::SetGOActive(m_Panel_PlayerInfo, false);
}

void CFightStatusUI::SetStatusIcon(int id, uint16_t skill, bool remove, bool follower) {
    if (const auto panel = PanelOf(id)) panel->SetStatusIcon(skill, remove, follower);
}

bool CFightStatusUI::IsMadState(int id, bool follower) const {
    const auto panel = PanelOf(id);
    return panel && panel->HasStatus(kMadness, follower);
}

void CFightStatusUI::RefreshMaxHP(int id, int value) {
    const auto fight = Manager<CFightManager>();
    // The manager sets values by cell and not by number, so the player's record is looked up first
    // for its column and row.
    if (const auto fighter = fight->GetPlayerFighterInfo(id))
        fight->SetFighterAttr(fighter->Col, fighter->Row, E_AttrKind::MaxHp, value, 0);
}

// --- What only some fights have

void CFightStatusUI::SetWorldBossDmgInfo(uint16_t round, uint32_t damage) {
    if (Manager<CFightManager>()->FFWarType() != E_FWSType::FWS_WorldBossFight) return;
    g_Func::SetLabelShow(Child<Label>("Lab_RoundNum"), gString::STR(kBossRound, round));
    g_Func::SetLabelShow(Child<Label>("Lab_PlayerDmgOut"), gString::STR(kBossDamage, damage));
}

void CFightStatusUI::OpenFightReivewForm() {
    g_Func::SetGOActive(Child("FightReview_Parent"), true);
    g_Func::SetLabelShow(Child<Label>("Lab_turn"), "");
}

void CFightStatusUI::SetFightReviewRound(uint16_t round) {
    g_Func::SetLabelShow(Child<Label>("Lab_turn"), gString::STR(kReplayRound, round));
}

void CFightStatusUI::ReadyCallCloseSpeedLight() {
    // A second call starts the wait afresh: with calls at 0 and 0.6 seconds the lights go out at
    // 1.6. Without the cancelling, the first call would put them out at 1.
    CancelDelayed(&CFightStatusUI::CloseSpeedLight);
    Delay(kSpeedLightShows, &CFightStatusUI::CloseSpeedLight);
}

void CFightStatusUI::CloseSpeedLight() {
    for (const auto& light : {SpeedLight, HeadLight_L, HeadLight_R}) g_Func::SetGOActive(light, false);
}
