/*
 * Leads the player from a group of careers to one career and sends the choice to the server. Open
 * or StaffOpen prepares the state and shows the form, ShowStep draws a step, DoChoose marks a
 * figure, and Confirm either goes on to the group's step or sends the career. One index into
 * kChoices stands for a choice everywhere, and the step, the panel and the group are all reckoned
 * from it. Hiding the form forgets the choice and the staff.
 */
#include "client/growth/CUI_CareerForm.h"

#include "client/actions/CRoleAction.h"
#include "client/actions/CareerClothes.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/CareerRules.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/chars/looks/CharacterView.h"
#include "client/items/CThingManage.h"
#include "client/map/CMap.h"
#include "engine/text/Label.h"

static const TypeName<CUI_CareerForm> kName;

using namespace g_Func;
using gString::STR;

namespace {

using Step = CUI_CareerForm::E_CareerFormType;

constexpr int kPointsLeft = 1200202, kUnmet = 1200265, kCannotChoose = 1200266, kStaffGone = 2480001;
constexpr int kRefusals[] = {1200212, 1200307, 1200308, 1200301, kCannotChoose};  // by the reason, from 1

// Three to a step, from left to right. Those of the first step open the others.
constexpr int kPerStep = 3;
// The position carries meaning: 0 to 2 are the groups, 3 to 5 belong to Fight, 6 to 8 to Magic and
// 9 to 11 to alien. An entry that moves changes its step and its place in the panel. Groups have
// no condition, hence the 0.
constexpr struct Choice {
    E_CareerType career;  // whose clothes it shows; none for what can't be had yet
    E_Pose pose;
    int text, condition = 0;
} kChoices[] = {
    {E_CareerType::Asn, E_Pose::Short, 1200209},
    {E_CareerType::Sage, E_Pose::Magic, 1200210},
    {E_CareerType::Dragon, E_Pose::Long, 1200258},
    {E_CareerType::Asn, E_Pose::Short, 1200203, 1200217},
    {E_CareerType::Samurai, E_Pose::Short, 1200204, 1200218},
    {E_CareerType::Knight, E_Pose::Long, 1200205, 1200219},
    {E_CareerType::Sage, E_Pose::Magic, 1200206, 1200220},
    {E_CareerType::Clergyman, E_Pose::Magic, 1200207, 1200221},
    {E_CareerType::Prophet, E_Pose::Magic, 1200208, 1200222},
    {E_CareerType::Dragon, E_Pose::Long, 1200259, 1200260},
    {E_CareerType::None, E_Pose::Long, 1200261, 1200262},
    {E_CareerType::None, E_Pose::Long, 1200263, 1200264},
};
constexpr int kChoiceCount = std::size(kChoices);

bool IsGroup(int choice) { return choice < kPerStep; }
// Choice 7 gives 7 / 3 + 1 = 3, which is Magic; its area is the second there, as 7 % 3 + 1 = 2, so
// the path is Select_3/Icon_Select_2.
Step StepOf(int choice) { return static_cast<Step>(choice / kPerStep + 1); }
std::string PanelOf(Step step) { return Format("Select_{0}", static_cast<int>(step)); }
std::string AreaOf(int choice) {
    return PanelOf(StepOf(choice)) + Format("/Icon_Select_{0}", choice % kPerStep + 1);
}

// A group can be chosen by anyone; a career depends on strength, intellect and element, and on
// there being a player.
bool CanChoose(int choice) {
    const auto me = QZ::InGamePlayer();
    return IsGroup(choice) ||
           (me && gGameRuleFunc::SuitsCareer(kChoices[choice].career, me->GetAttr(E_AttrKind::Str),
                                             me->GetAttr(E_AttrKind::Int), me->Element));
}

// Walks from slot 1 up to the first one that holds nothing and takes the first cape. The 0 for
// none goes to the server as it is.
int CheckCape() {
    for (int slot = 1; CThingManage::ThingAt(slot); ++slot)
        if (DataMgrs::ItemData->IsCareerCape(CThingManage::IdAt(slot))) return slot;
    return 0;
}

}  // namespace

void CUI_CareerForm::Open() {
    CMap::StayHere();  // a door on the way would close it
    CareerStaffTag = false;
    // Set before Appear, because showing the form draws the step that is stored here.
    m_eType = Step::Balance;
    Appear();
}

void CUI_CareerForm::StaffOpen(int slot) {
    Open();
    // Set after Open, which clears the tag for the way without a staff.
    CareerStaffTag = true;
    m_staff = ChosenThing(slot);
}

void CUI_CareerForm::RevErrorMsg(PacketReader& in) { TellReason(in.Read<uint8_t>(), kRefusals); }

void CUI_CareerForm::OnCreateDo() {
    OnClick("background/Btn_Close", &CUI_CareerForm::Disappear);
    for (int choice = 0; choice < kChoiceCount; ++choice)
        OnClick(AreaOf(choice), &CUI_CareerForm::DoChoose, choice);
    for (const Step step : {Step::Balance, Step::Fight, Step::Magic, Step::alien}) {
        const std::string confirm = PanelOf(step) + "/Btn_Sliced";
        // Confirming a group only turns to its step; in the other steps it sends the career, so
        // those buttons are bound as ones that spend.
        step == Step::Balance ? OnClick(confirm, &CUI_CareerForm::Confirm)
                              : OnSpend(confirm, &CUI_CareerForm::Confirm);
        DimUnless::On(Child(confirm), [this] { return m_choice != kNothing; });
        OnClick(PanelOf(step) + "/Btn_Cancel", &CUI_CareerForm::Cancel);
    }
}

void CUI_CareerForm::AfterShowStateChange() {
    // Only hiding clears the state. On showing, the choice is reset by ShowStep, and the staff
    // must stay.
    if (Visible()) return;
    m_choice = kNothing;
    CareerStaffTag = false;
    m_staff = {};
}

void CUI_CareerForm::ShowStep(Step step) {
    m_eType = step;
    // The old choice belongs to the step that is being left; kept, it could be confirmed while
    // another panel shows.
    m_choice = kNothing;
    SetGOActive(Child("Select/Select"), false);
    SetLabelShow(Child<Label>("Select/Label"), "");
    SetGOActive(Child("Select/Lab_Hint"), true);
    for (const Step each : {Step::Balance, Step::Fight, Step::Magic, Step::alien})
        SetGOActive(Child(PanelOf(each)), each == step);
    Dress(Child("Own"), kNothing);
    // Only the figures of this step are dressed, so those of another one are brought up to date
    // when their panel opens.
    for (int choice = 0; choice < kChoiceCount; ++choice)
        if (StepOf(choice) == step) Dress(Child(AreaOf(choice)), choice);
}

// Without a choice the figure wears what the player does.
Ref<CRoleAction> CUI_CareerForm::Dress(Ref<SceneObject> stand, int choice) {
    const auto me = QZ::InGamePlayer();
    const auto figure = GetChildComponent<CRoleAction>(stand, "Role");
    if (!me || !figure) return nullptr;
    const rPallet& colors = me->OwnPallet();
    // For a choice the player's own clothes are left off, and the career's are put on afterwards.
    // The colours follow last, once the figure wears what it is to show.
    CharacterView::Of(*stand).Show(*me, colors, /*dressed=*/choice == kNothing);
    if (choice != kNothing) gGameRuleFunc::SetCareerEquip(me->OwnSex(), figure, kChoices[choice].career);
    figure->SetMaterialChangeColor(colors);
    figure->bUpdateDepth = false;
    figure->SetPose(E_Pose::Prepare);
    return figure;
}

void CUI_CareerForm::DoChoose(int choice) {
    m_choice = choice;
    const Choice& chosen = kChoices[choice];
    if (const auto frame = Child("Select/Select"), area = Child(AreaOf(choice)); frame && area) {
        frame->SetActive(true);
        frame->SetPosition(area->Position());
    }
    std::string text = "[0000FF]" + STR(chosen.text);
    if (!IsGroup(choice)) text += "\n[FF0000]" + STR(chosen.condition);
    SetGOActive(Child("Select/Lab_Hint"), false);
    // A career that doesn't suit can still be looked at: the text begins with the unmet notice in
    // red, and only Confirm refuses it.
    SetLabelShow(Child<Label>("Select/Label"), CanChoose(choice) ? text : "[FF0000]" + STR(kUnmet) + text);
    // Goes through all the choices, so the figure chosen before returns to its waiting pose.
    for (int each = 0; each < kChoiceCount; ++each)
        if (const auto figure = GetChildComponent<CRoleAction>(Child(AreaOf(each)), "Role"))
            figure->SetPose(each == choice ? chosen.pose : E_Pose::Prepare);
}

void CUI_CareerForm::Confirm() {
    const auto me = QZ::InGamePlayer();
    // Points not yet given out stop the player already at the choice of a group, since the career
    // depends on the attributes.
    if (!me || Refuse({{me->AttrPot != 0, kPointsLeft}, {m_choice == kNothing, Refusal::kSilently}})) return;
    if (!CanChoose(m_choice)) return Tell(kCannotChoose);
    // The second group is choice 1: (1 + 1) * 3 = 6 is the first career of Magic, and its step is
    // the one to show.
    if (IsGroup(m_choice)) return ShowStep(StepOf((m_choice + 1) * kPerStep));
    PacketWriter out = PacketWriter().Write<uint8_t>(kChoices[m_choice].career);
    // By the staff, the message also names its slot and that of a cape. If the staff has gone or
    // its slot isn't free, nothing is sent.
    if (!CareerStaffTag)
        Manager<CConnect>()->SedMessage(79, 1, out);
    else if (!m_staff)
        Tell(kStaffGone);
    else if (CThingManage::CheckFree(m_staff.Slot()))
        Manager<CConnect>()->SedMessage(79, 2, out.Write<uint8_t>(m_staff.Slot(), CheckCape()));
    // Closes the form whether or not something was sent. It has to come last, since hiding clears
    // the choice, the tag and the staff that are read above.
    Disappear();
}

// From a group's step this goes back to the groups; only from there does it close the form.
void CUI_CareerForm::Cancel() { m_eType == Step::Balance ? Disappear() : ShowStep(Step::Balance); }
