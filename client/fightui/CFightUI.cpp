/*
 * Holds the units of a fight by cell, updates them each frame, and moves the fight's camera. Place
 * puts a unit into m_FightPool. TakeOff moves it from there to m_left, where it is still updated
 * but no longer found by its cell. m_PlayerFighter is set when the player's own unit is placed,
 * and until then the own side has no panels. OnFrame also watches the count-down, whose end closes
 * the choosing, and sends the pressed target when the finger lets go.
 */
#include "client/fightui/CFightUI.h"

#include <algorithm>
#include <utility>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/COnceAttackMng.h"
#include "client/fight/COneFighterInfo.h"
#include "client/fight/replay/CFightReviewManage.h"
#include "client/fightui/CFightStatusUI.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "engine/core/World.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"
#include "engine/widgets/Motion.h"

static const TypeName<CFightUI> kName;

namespace {

constexpr float C_CameraSpeed = 6, kReturnSpeed = 2 * C_CameraSpeed;  // units a step
constexpr float kCameraReach = 240, kPushedBy = 40;
constexpr float kHurryAt = 5.5f;  // seconds, from which on the count-down is red

bool IsOnField(int col, int row) {
    return col >= 1 && col <= CFightUI::C_MaxColm && row >= 1 && row <= CFightUI::C_MaxRow;
}

// Column 2, row 3 gives (2 - 1) * 4 + 3 - 1 = 6. It doesn't check the range, so callers must know
// that the cell is on the field.
size_t IndexOf(int col, int row) { return (col - 1) * CFightUI::C_MaxRow + row - 1; }

// True when it has arrived.
bool StepTowards(SceneObject& object, Vec3 goal, float step) {
    const Vec3 way = goal - object.Position();
    const float distance = way.Length();
    // With 30 to go and a step of 6 it moves a fifth of the way; with 4 to go it lands on the goal
    // itself. A distance of 0 takes the first branch too, and so never divides.
    object.SetPosition(distance <= step ? goal : object.Position() + way * (step / distance));
    return distance <= step;
}

}  // namespace

void CFightUI::OnCreate() {
    CSingleView::OnCreate();
    m_FightCamera = World::Find("FightCamera");
    // This is the rest position that the camera returns to, so it must be read before anything
    // moves the camera.
    if (m_FightCamera) m_OriCameraPos = m_FightCamera->Position();
    m_DefaultUnit = Child("RolePanel/FightUnit");
    m_CountDown = Child("Label_CountDown");
    m_LabelCountDown = Child<Label>("Label_CountDown");
    m_Panel_SkillInfo = Child("Panel_SkillInfo");
    m_Label_SkillName = Child<Label>("Label_SkillName");
    OnClick("Btn_CancelSkill", &CFightUI::CancelCurrentChoose);
    for (const auto& hidden : {m_DefaultUnit, m_CountDown, m_Panel_SkillInfo})
        g_Func::SetGOActive(hidden, false);
    LinkCommands();
}

void CFightUI::OnDestroy() { ClearAllFightUnit(); }

void CFightUI::OnStart() {
    // Who joins while the others act waits for the next round.
    if (Manager<CFightManager>()->CountDownTime() > 0 && !m_CurrentChooseFighter) ShowChoosePanel();
}

void CFightUI::OnFrame() {
    ShowCountDown();
    if (const auto me = QZ::InGamePlayer(); me && m_body.Changed(me->BodyOffId)) {
        RefreshCommands();
        Form<CUI_HotKeyForm>()->RefresHotImg();
    }
    for (const auto unit : m_FightPool)
        if (unit) unit->DoUpdate();
    for (const auto unit : m_left) unit->DoUpdate();
    // The flag drops by itself on arrival. Until then each frame brings the camera up to 12 units
    // closer.
    if (m_bIsReturnCamera && m_FightCamera)
        m_bIsReturnCamera = !StepTowards(*m_FightCamera, m_OriCameraPos, kReturnSpeed);
    if (m_pressed && Input::ReleasedNow()) {
        // The target is copied first, so that SetTarget doesn't depend on what hiding the arrows
        // leaves in m_pressed. A touch that was lost rather than let go sends nothing.
        const auto target = m_pressed;
        HideAllYellowArrow();
        if (!Input::LostNow()) SetTarget(target->Col(), target->Row());
    }
}

void CFightUI::ShowCountDown() {
    const auto fight = Manager<CFightManager>();
    const float left = fight->CountDownTime();
    const bool watches = fight->PlayerWarType() == E_WarType::War_Guest, counts = left > 0 && !watches;
    g_Func::SetGOActive(m_Btn_ExitGuest, watches);
    // True only in the frame in which the count-down stops, so the forms are closed once and not
    // again in every frame after it.
    if (std::exchange(m_counting, counts) && !counts) HideAllOtherUI();
    g_Func::SetGOActive(m_CountDown, counts);
    if (!counts || !m_LabelCountDown) return;
    // Rounded to the nearest second: 5.5 shows as 06 and 5.4 as 05. As kHurryAt is 5.5 too, the
    // colour turns just when 05 appears.
    g_Func::SetLabelShow(m_LabelCountDown, FormatNumber(static_cast<int>(left + 0.5f), "00"));
    m_LabelCountDown->SetColor(left < kHurryAt ? Color{1, 0.55f, 0.5f, 1} : Color{1, 0.96f, 0.85f, 1});
}

// Nothing can be chosen any more in this round.
void CFightUI::HideAllOtherUI() {
    m_CurrentChooseFighter = nullptr;
    HideChoosePanel();
    HideAllArrow();
    UIHandle::DisappearAllCanCloseForm();
}

// --- The field

Ref<CFightUnit> CFightUI::GetFighter(int col, int row) const {
    return IsOnField(col, row) ? m_FightPool[IndexOf(col, row)] : nullptr;
}

E_FightPartyKind CFightUI::PlayerPartyKind() const {
    return m_PlayerFighter ? m_PlayerFighter->FightPartyKind() : E_FightPartyKind::None;
}

void CFightUI::SetNPC(const COneFighterInfo& fighter) { Place(fighter, /*replayed=*/false); }
void CFightUI::Review_SetNPC(const COneFighterInfo& fighter) { Place(fighter, /*replayed=*/true); }

void CFightUI::Place(const COneFighterInfo& fighter, bool replayed) {
    const auto me = QZ::InGamePlayer();
    // A cell that is taken keeps its unit, so naming the same fighter twice does no harm. For a
    // new look the old unit must be taken off first.
    if (!me || !IsOnField(fighter.Col, fighter.Row) || GetFighter(fighter.Col, fighter.Row)) return;
    const auto unit = m_FightPool[IndexOf(fighter.Col, fighter.Row)] = Record::Make<CFightUnit>();
    if (fighter.IsCharacter() && me->IsMe(fighter.PID)) m_PlayerFighter = unit;
    if (replayed)
        unit->Review_CreateNew(Manager<CFightManager>()->GetFighterInfo(fighter.Col, fighter.Row),
                               m_DefaultUnit);
    else if (fighter.IsCharacter())
        unit->CreateNew(fighter.Col, fighter.Row, m_DefaultUnit, fighter.PID, 0, 0);
    else
        unit->CreateNew(fighter.Col, fighter.Row, m_DefaultUnit, fighter.MasterID,
                        static_cast<uint16_t>(fighter.PID), fighter.PetModelingID());
    // A newcomer jumps in for who runs away, and takes the place of who lies there.
    for (const auto before : m_left) {
        // Several who left may share this cell, hence no break after the first.
        if (before->Cell() != unit->Cell() || !before->UnitObj()) continue;
        if (before->IsDead())
            before->Clear();
        else if (unit->RoundAction())
            unit->RoundAction()->JumpIn();
    }
    // The command that has called a pet was also the pet's turn.
    if (!fighter.IsCharacter() && me->IsMe(fighter.MasterID) && m_PlayerFighter && m_PlayerFighter->IsChoosed)
        unit->IsChoosed = true;
    ShowOwnSide();
}

// All of them each time, since the server may name team
// mates before the player, and pets before their masters.
void CFightUI::ShowOwnSide() {
    if (!FightStausUI || !m_PlayerFighter) return;
    FightStausUI->InFight(true);
    // Players come in the first pass and pets in the second, because AddFNPC needs the panel of
    // the master and does nothing without it.
    for (const bool characters : {true, false})
        for (const auto unit : m_FightPool) {
            const auto fighter = unit ? unit->Info() : nullptr;
            if (!fighter || fighter->IsCharacter() != characters ||
                fighter->Cell().Side() != PlayerPartyKind())
                continue;
            unit->SetInfoVisible(false);  // the panels tell level and element
            if (!characters)
                FightStausUI->AddFNPC(fighter->Col, fighter->Row);
            else if (unit == m_PlayerFighter || fighter->HumanKind == E_HumKind::Players)
                FightStausUI->AddPlayer(fighter->PID);
        }
}

void CFightUI::TakeOff(FightCell cell) {
    const auto unit = GetFighter(cell.Col, cell.Row);
    if (!unit) return;
    // The cell is free from here on, so a newcomer can be placed while this unit is still running
    // away in m_left.
    m_FightPool[IndexOf(cell.Col, cell.Row)] = nullptr;
    m_left.push_back(unit);
    unit->ShowArrow(false, false);
    unit->ShowYellowArrow(false);
    unit->SetTouch(false);
    unit->RevFlee();
    // Comes last, when the unit is already out of the pool and its cell reads as empty.
    if (unit == m_CurrentChooseFighter) CurrentFightFlee();
}

void CFightUI::ChangePos(FightCell from, FightCell to) {
    // Both cells must be on the field, but one may be empty; the swap then simply moves the
    // other's unit. Afterwards each unit is told the cell in which it is now found.
    std::swap(m_FightPool[IndexOf(from.Col, from.Row)], m_FightPool[IndexOf(to.Col, to.Row)]);
    for (const FightCell cell : {from, to})
        if (const auto unit = GetFighter(cell.Col, cell.Row)) unit->MoveTo(cell);
    PlaceChoosePanel();
}

void CFightUI::ClearAllFightUnit() {
    g_Func::DestroyAll(m_FightPool);
    g_Func::DestroyAll(m_left);
}

void CFightUI::ClearAllSkillMotion() {
    for (const auto unit : m_FightPool)
        if (unit && !unit->IsDead()) unit->ClearOnce();
    // Runs over a copy, so that the loop holds even if m_left changes while a motion is being
    // cleared.
    for (const auto unit : std::vector(m_left))
        if (unit && !unit->IsDead()) unit->ClearOnce();
}

void CFightUI::RevFlee(int col) {
    HideChoosePanel();
    // Forgotten before the loop. Otherwise TakeOff would meet the choosing unit and call
    // CurrentFightFlee in the middle of the flight.
    m_CurrentChooseFighter = nullptr;
    for (const auto unit : m_FightPool) {
        // Columns 1 and 2 are one side, 3 and 4 the other. With col 1, a unit in column 2 flees
        // and one in column 3 stays.
        if (!unit || unit->IsDead() || (unit->Col() < 3) != (col < 3)) continue;
        if (unit->IsDef()) unit->ResetChoose();
        Manager<CFightManager>()->TakeOff(unit->Cell());
    }
}

// --- The camera

void CFightUI::MoveCameraToTarget(Vec3 target) {
    // Otherwise OnFrame would go on pulling the camera back against this step.
    m_bIsReturnCamera = false;
    if (!m_FightCamera) return;
    // One call moves at most 6 units, so whoever follows a target must call again until the camera
    // is there. Only the target's x counts: 300 is cut to 240, while height and depth come from
    // the rest position, plus 40 in depth when pushed.
    StepTowards(*m_FightCamera,
                {std::clamp(target.x, -kCameraReach, kCameraReach), m_OriCameraPos.y,
                 m_OriCameraPos.z + (IsPushCamera ? kPushedBy : 0)},
                C_CameraSpeed);
}

// Shakes this screen's own object and not the camera, whose position the steps above rely on.
void CFightUI::ShakeFightScene() { Motion::Shake(&Object(), {6, 3, 0}, 0.1f); }
