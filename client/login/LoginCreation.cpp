/*
 * Leads the player through the making of a character, gathering the choices in m_role and m_points
 * until DoCreateRole sends them. DoCreateChara asks for a place, RevCreateRole answers and Begin
 * resets everything, as the role and the forms are used again for the next character. Steps follow
 * each other through OnNext and OnPrev, except that step 2 opens only when RevNameResult accepts
 * the name. An account without a password passes through one more form before the end. Arrays for
 * steps, pictures, attributes and elements count from 1.
 */
#include "client/login/LoginCreation.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/net/PacketReader.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/rules/RoleTables.h"
#include "client/base/types/Format.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/IsOneOf.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Tell.h"
#include "client/chars/CBasePlayer.h"
#include "client/chars/looks/CharacterView.h"
#include "client/chars/looks/PaletteEditor.h"
#include "client/chars/looks/StartingLooks.h"
#include "client/items/TEquip.h"
#include "client/login/LoginAccounts.h"
#include "client/login/LoginRecords.h"
#include "client/login/LoginRequests.h"
#include "engine/core/Text.h"
#include "engine/text/Label.h"
#include "engine/text/Utf8.h"
#include "engine/widgets/TextInput.h"
#include "engine/widgets/Toggle.h"

using StartingLooks::RowOf, StartingLooks::TakeLook;

static const TypeName<LoginCreation> kName;

namespace {

// Big5 takes two bytes for a Chinese character and one for an ASCII letter, so five of the former
// or ten of the latter fit.
constexpr int kLongestName = 10;  // bytes in Big5

enum Text {
    kNoName = 50021,
    kNameTaken = 50040,
    kNameRefused = 50041,
    kPointsLeft = 50053,
    kNoPassword = 20421,
    kNoSecondPassword = 20422,
    kPasswordTooShort = 20425,
    kPasswordTooLong = 20426,
    kPasswordsDiffer = 20427
};

}  // namespace

void LoginCreation::Describe(Description<LoginCreation>& type) {
    type.Method("DoCreateRole", &LoginCreation::DoCreateRole);
}

void LoginCreation::OnStart() { m_role = Record::Make<CBasePlayer>(); }
void LoginCreation::OnDestroy() { Destroy(m_role); }

// --- The forms

void LoginCreation::OnCreateForm(const std::string& name) {
    if (name == "Form_CreateRole") {
        // In the order of the steps: step 3 takes kParts[2], CreateElements. A new step needs its
        // entry here and a higher kSteps.
        constexpr void (LoginCreation::* kParts[])() = {
            &LoginCreation::CreatePictures, &LoginCreation::CreatePoints, &LoginCreation::CreateElements,
            &LoginCreation::CreateColors, &LoginCreation::CreateBirthplaces};
        const auto form = m_form;
        for (int step = 1; step <= kSteps; ++step) {
            // m_form stands for the step while its parts are made, which CreateColors relies on;
            // form keeps the whole, in which the next step is looked up.
            m_form = m_steps[step] = form->Child(Format("STEP_{0}", step));
            if (!m_form) continue;
            OnClick("Btn_Next", &LoginCreation::OnNext, step);
            OnClick("Btn_Prev", &LoginCreation::OnPrev, step);
            OnClick(Format("Btn_CreateRole_{0}_ArrL", step), &LoginCreation::Turn, step, false);
            OnClick(Format("Btn_CreateRole_{0}_ArrR", step), &LoginCreation::Turn, step, true);
            const auto create = kParts[step - 1];
            (this->*create)();
        }
    } else if (name == "Form_InputPw_1") {
        for (size_t i = 0; i < m_passwords.size(); ++i)
            m_passwords[i] = Child<TextInput>(Format("InputPw1_{0:D}", i + 1));
        m_account = Child<Label>("Label_account");
        // The caption must be read before SetPwFormAccount writes the account behind it, or the
        // account would become part of the caption.
        if (m_account) m_accountCaption = m_account->Text();
        OnClick("Btn_InputPw1_Ok", &LoginCreation::DoCreateRole);
        OnClick("Btn_InputPw1_Prev", &LoginCreation::OpenStep, kSteps);
        // The account may have been set before this form existed, so it is taken from the record.
        SetPwFormAccount(Manager<LoginRecords>()->m_rManualLoginInfo.Account);
    }
}

void LoginCreation::SetPwFormAccount(const std::string& strAccount) {
    Manager<LoginRecords>()->m_rManualLoginInfo.Account = strAccount;
    g_Func::SetLabelShow(m_account, m_accountCaption + strAccount);
}

void LoginCreation::OpenStep(int step) {
    // The role is drawn by the callback that goes with the change of state, not right here.
    Login()->DoEnterState(E_LoginUIState::CreateRole, Format("Form_CreateRole/STEP_{0}", step),
                          Callback::To(this, &LoginCreation::ShowRole, step));
}

// Undressed and in its own colours where those are chosen.
void LoginCreation::ShowRole(int step) {
    const auto form = m_steps.at(step);
    if (!form) return;
    // Only step 4 shows the role's own palette, and undressed; the other steps show the default
    // colours with clothes on.
    const bool dyeing = step == 4;
    form->GetOrAdd<CharacterView>()->Show(*m_role, dyeing ? m_role->PlayerPallet : rPallet(), !dyeing);
    for (int i = 1; i <= kPictures; ++i)
        g_Func::SetGOActive(form->Child(Format("RolePic/RolePic_{0}", i)), i == m_picture);
}

// Step 1 only sends the name off; RevNameResult moves on. Step 2 holds the player until no point
// is left. After step 5 an account with a password creates the character at once, while another
// gets the password form, whose Ok button calls DoCreateRole.
void LoginCreation::OnNext(int step) {
    if (step == 1) return CheckName();
    if (step == 2 && m_points[0] != 0) return Tell(kPointsLeft);
    if (step < kSteps) return OpenStep(step + 1);
    if (m_hasPassword) return DoCreateRole();
    Login()->DoEnterState(E_LoginUIState::CreateRole, "Form_InputPw_1");
}

void LoginCreation::OnPrev(int step) {
    if (step > 1) return OpenStep(step - 1);
    LoginRequests::CancelCreation();
    Login()->DoEnterState(E_LoginUIState::SelectChara);
}

void LoginCreation::Turn(int step, bool right) {
    if (const auto view = m_steps.at(step)->Get<CharacterView>()) view->FaceTurnRight(right);
}

// --- Beginning

void LoginCreation::DoCreateChara(int no) {
    // Kept here and not yet in the login record. DoCreateRole copies it there, and by that
    // RevNameResult knows that the character itself was sent.
    m_side = static_cast<E_SelectLR>(no);
    LoginRequests::ChooseCharacter(m_side);
    Login()->DoEnterState(E_LoginUIState::Connecting);
}

void LoginCreation::RevCreateRole(PacketReader& in) {
    m_hasPassword = in.Read<uint8_t>() != 0;
    // Begin is handed over as a callback because it works on the widgets and the starting points
    // that OnCreateForm collects.
    Login()->DoEnterState(E_LoginUIState::CreateRole, "Form_CreateRole/STEP_1",
                          Callback::To(this, &LoginCreation::Begin));
}

void LoginCreation::Begin() {
    m_role->PlayerPallet = rPallet();
    if (m_colors) m_colors->Reset();
    m_points = m_pointsAtStart;
    if (m_birthplaces[0]) m_birthplaces[0]->Set(true);
    for (const auto& input : {m_name, m_passwords[0], m_passwords[1]})
        if (input) input->SetValue("");
    ChoosePicture(1);
    SelectElement(1);
    ShowPoints();
}

// --- Step 1: figure and name

void LoginCreation::CreatePictures() {
    m_name = Child<TextInput>("Input_NameField");
    for (int picture = 1; picture <= kPictures; ++picture) {
        const std::string item = Format("Window Panel/Scroll View/UIGrid/Item_{0:D2}", picture);
        OnClick(item, &LoginCreation::ChoosePicture, picture);
        m_pictures[picture] = Child(item);
    }
}

void LoginCreation::ChoosePicture(int picture) {
    // Set first, since IsDark and ShowRole below read it.
    m_picture = picture;
    for (int i = 1; i <= kPictures; ++i)
        if (m_pictures[i]) g_Func::SetGOActive(m_pictures[i]->Child("Sprite"), i == picture);
    const int row = RowOf(picture);
    TakeLook(*m_role, row);
    for (int i = 1; i <= kAttributes; ++i) {
        // The tables go by row, not by picture, hence RowOf. A bonus of 2 is shown as "+2", one of
        // 0 as an empty label.
        const int bonus = gRoleConst::InitialAttr.at(row)[i];
        g_Func::SetLabelShow(m_bonusLabels[i], bonus ? Format("+{0}", bonus) : "");
    }
    // The last element is offered to the two dark rows alone. If a dark figure had element 5 and
    // the player changes to another row, the toggle disappears and the element falls back to 1.
    g_Func::SetGOActive(m_elements[kElements], IsDark());
    if (m_role->Element == kElements && !IsDark()) SelectElement(1);
    ShowRole(1);
    // Who tries all looks would fill the memory with them.
    if (const auto atlases = CAtlasManager::Current()) atlases->ReleaseFigures();
}

bool LoginCreation::IsDark() const {
    const int row = RowOf(m_picture);
    return row == gRoleConst::Lady_Dark || row == gRoleConst::Man_Dark;
}

void LoginCreation::CheckName() {
    // Converted to the form that is sent and back again, so the player sees the name as it comes
    // out of the conversion. The length is measured on the sent bytes: six Chinese characters make
    // 12 and are refused.
    const PacketText sent = GTransWordsFunc::ToLocalStr(m_name ? m_name->Value() : "",
                                                        /*bTranslationTraditional=*/true);
    const std::string name = GTransWordsFunc::GetString(sent, /*bTranslationSimplified=*/true);
    if (Trim(name).empty()) return Tell(kNoName);
    if (sent.bytes.size() > kLongestName) return Tell(Texts::kNameIsTooLong);
    LoginRequests::CheckName(sent);
    // Role and input get the same name, which RevNameResult compares to see whether the answer
    // still fits. The input exists here, as without it the name would have been empty above.
    m_role->Name = GivenName(name);
    m_name->SetValue(name);
}

void LoginCreation::RevNameResult(PacketReader& in) {
    auto& chosen = Manager<LoginRecords>()->m_rManualLoginInfo.eCharLR;
    // Somebody else may take the name until the character is made.
    const bool isMade = Login()->CurrUIState() == E_LoginUIState::Connecting && chosen != E_SelectLR::None &&
                        chosen == m_side;
    const auto form = Child("Form_CreateRole");
    const bool isAwaited = form && form->IsActive() && m_name && GivenName(m_name->Value()) == m_role->Name;
    if (!isMade && !isAwaited) return;  // the player has left it, or is thinking of another name
    const auto result = in.Read<uint8_t>();
    // Acceptance opens step 2 only for a name check. For a character already sent, 0 falls through
    // to the next line and is ignored.
    if (result == 0 && !isMade) return OpenStep(2);
    if (!IsOneOf(result, {1, 2})) return;
    Tell(result == 1 ? kNameTaken : kNameRefused);
    // Takes the choice back, so that the answer to the next name check does not count as one about
    // a sent character.
    if (isMade) chosen = E_SelectLR::None;
    OpenStep(1);  // also after an earlier name has led on
}

// --- Step 2: attribute points

void LoginCreation::CreatePoints() {
    for (int i = 0; i <= kAttributes; ++i) {
        m_pointLabels[i] = Child<Label>(Format("Label_Attr_{0}", i));
        // The starting points come from the texts of the form; a text that is no number counts as
        // 0. Begin restores them from here.
        if (m_pointLabels[i]) m_pointsAtStart[i] = ParseNumber<int>(m_pointLabels[i]->Text()).value_or(0);
        // Entry 0 is the rest to give out and has neither bonus nor buttons.
        if (i == 0) continue;
        m_bonusLabels[i] = Child<Label>(Format("InitialAttr_{0}", i));
        for (const auto& [side, change] : {std::pair{"L", -1}, {"R", 1}}) {
            const std::string button = Format("Btn_{0}Attr_{1}", side, i);
            OnClick(button, &LoginCreation::ChangePoints, i, change);
            DimUnless::On(Child(button), [this, i, change] { return MayChange(i, change); });
        }
    }
}

bool LoginCreation::MayChange(int attribute, int by) const {
    // Neither side may fall below 0. With nothing left, +1 fails on 0 - 1; with an attribute at 0,
    // -1 fails on the second test. The floor is 0, not the starting value.
    return m_points[0] - by >= 0 && m_points[attribute] + by >= 0;
}

void LoginCreation::ChangePoints(int attribute, int change) {
    if (!MayChange(attribute, change)) return;
    // What one side loses the other gains, so the sum stays the same: 3 left and an attribute of 1
    // become 2 and 2.
    m_points[0] -= change;
    m_points[attribute] += change;
    ShowPoints();
}

void LoginCreation::ShowPoints() {
    for (int i = 0; i <= kAttributes; ++i)
        g_Func::SetLabelShow(m_pointLabels[i], std::to_string(m_points[i]));
}

// --- Step 3: element

void LoginCreation::CreateElements() {
    for (int i = 1; i <= kElements; ++i) {
        const auto toggle = m_elements[i] = Child<Toggle>(Format("ElementTab/Tab {0}", i));
        if (toggle)
            toggle->onChange.Set(Action<Ref<Toggle>>::Do(this, [this, i](Ref<Toggle> changed) {
                // A toggle that goes off reports a change too, and must not select its element.
                if (changed->Value()) SelectElement(i);
            }));
    }
}

void LoginCreation::SelectElement(int element) {
    m_role->Element = static_cast<uint8_t>(element);
    // Keeps the tab in step when the choice comes from Begin or ChoosePicture and not from a
    // click.
    if (m_elements.at(element)) m_elements[element]->Set(true);
    ShowRole(3);
}

// --- Step 4: colours

void LoginCreation::CreateColors() {
    m_colors = m_form->Add<PaletteEditor>();
    // Each change goes into the role at once, since DoCreateRole packs the colours from there.
    m_colors->onChange = Callback::Do(this, [this] {
        m_role->PlayerPallet = m_colors->Colors();
        CharacterView::Of(m_colors->Object()).Recolor(m_role->PlayerPallet);
    });
}

// --- Step 5: place of birth

void LoginCreation::CreateBirthplaces() {
    // The order decides the number sent: the first is place 1, the second place 2.
    m_birthplaces = {Child<Toggle>("Check_Qzo"), Child<Toggle>("Check_Nso")};
}

// --- The end

bool LoginCreation::CheckPasswords() {
    const std::string first = m_passwords[0] ? m_passwords[0]->Value() : "",
                      second = m_passwords[1] ? m_passwords[1]->Value() : "";
    // The braces matter: minmax of a list returns values, while minmax of two arguments would
    // return references to temporaries that are gone by the next line. Lengths 3 and 8 give
    // shortest 3 and longest 8.
    const auto [shortest, longest] = std::minmax({Utf8::Count(first), Utf8::Count(second)});
    if (first.empty()) return Tell(kNoPassword), false;
    if (second.empty()) return Tell(kNoSecondPassword), false;
    if (shortest < gGameSysConst::C_MinPasswdLen) return Tell(kPasswordTooShort), false;
    if (longest > gGameSysConst::C_MaxPasswdLen) return Tell(kPasswordTooLong), false;
    if (first != second) return Tell(kPasswordsDiffer), false;
    return LoginRequests::CanBeSent(first);
}

void LoginCreation::DoCreateRole() {
    if (!m_hasPassword && !CheckPasswords()) return;
    m_role->Patt1 = m_role->PlayerPallet.CombinePattToInt(1);
    m_role->Patt2 = m_role->PlayerPallet.CombinePattToInt(5);
    // Place 2 needs its toggle to be on; otherwise, also without the toggle, it is 1.
    const uint8_t birthplace = m_birthplaces[1] && m_birthplaces[1]->Value() ? 2 : 1;
    std::array<uint8_t, kAttributes> points;
    // Shifted by one, as the rest in m_points[0] is not sent.
    for (int i = 0; i < kAttributes; ++i) points[i] = Narrow<uint8_t>(m_points[i + 1]);
    if (m_hasPassword) {
        LoginRequests::CreateRole(*m_role, birthplace, points, nullptr);
    } else {
        // The second password, for what is dear, follows from the first.
        const std::string password = m_passwords[0]->Value();
        // "abc" gives "abc1". A password of the greatest length loses its last character instead,
        // so the result stays within the limit; Utf8::Offset finds the byte where that character
        // begins.
        const std::string second =
            Utf8::Count(password) < gGameSysConst::C_MaxPasswdLen
                ? password + "1"
                : password.substr(0, Utf8::Offset(password, gGameSysConst::C_MaxPasswdLen - 1));
        const LoginRequests::NewPasswords passwords{password, second};
        LoginRequests::CreateRole(*m_role, birthplace, points, &passwords);
        const auto records = Manager<LoginRecords>();
        records->m_rManualLoginInfo.Password = password;
        Get<LoginAccounts>()->SetInputs(records->m_rManualLoginInfo.Account, password);
        records->RememberAccount(records->m_rManualLoginInfo.Account);
    }
    // Together with Connecting this tells RevNameResult that a refusal now concerns the finished
    // character.
    Manager<LoginRecords>()->m_rManualLoginInfo.eCharLR = m_side;
    Login()->DoEnterState(E_LoginUIState::Connecting);
}
