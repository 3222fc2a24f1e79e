/*
 * Runs the forms for logging in with an account and for making a new one. A click that passes its
 * checks enters the Connecting state and goes through ConnectAs, which connects to the selected
 * server, records the login and only then sends the request. Refusals come back through the two
 * Rev methods, which lead to a form or a warning. FReqNewAccPass tells a request for a server-made
 * account from one with a name the player typed.
 */
#include "client/login/LoginAccounts.h"

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/resources/UH_CBeforeGameStartDownloadsHandler.h"
#include "client/base/types/IsOneOf.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Tell.h"
#include "client/chars/CHumManage.h"
#include "client/login/AutoLogin.h"
#include "client/login/LoginRecords.h"
#include "client/login/LoginRequests.h"
#include "client/login/LoginServers.h"
#include "engine/text/Utf8.h"
#include "engine/widgets/PopupList.h"
#include "engine/widgets/TextInput.h"

static const TypeName<LoginAccounts> kName;

namespace {

enum Text {
    kTaken = 1800001,
    kAskedAlready = 1800002,
    kNoNewAccounts = 1800004,
    kDoesNotExist = 1800005,
    kWrongLength = 1800006
};

}  // namespace

void LoginAccounts::Describe(Description<LoginAccounts>& type) {
    type.Method("clickGetAccount", &LoginAccounts::clickGetAccount);
    type.Method("clickLogin", &LoginAccounts::clickLogin);
    type.Method("OnClickCreateAccount", &LoginAccounts::OnClickCreateAccount);
}

void LoginAccounts::OnStart() { OnClick("Btn_OtherID", &LoginAccounts::ClickLoginOtherBtn); }

void LoginAccounts::OnCreateForm(const std::string& name) {
    if (name == "Form_IdPassword") {
        Input_Account = Child<TextInput>("Input_Account");
        Input_Password = Child<TextInput>("Input_Password");
        Pop_Account = Child<PopupList>("Popup_List");
        OnClick("Btn_Login_L", &LoginAccounts::clickLogin);
        OnClick("Btn_applyID_1", &LoginAccounts::DoOpenCreateAccountForm);
        OnClick("Btn_Prev_L", &LoginAccounts::DoCancelButtonDown);
        if (Pop_Account)
            Pop_Account->onChange.Set(Action<Ref<PopupList>>::To(this, &LoginAccounts::OnPopAccounTagUp));
    } else if (name == "Form_Createaccount") {
        FInp_CreateAccount = Child<TextInput>("Label_account");
        OnSpend("Btn_Createaccount", &LoginAccounts::OnClickCreateAccount);
        OnClick("Btn_Close", &LoginAccounts::DoReturnToStartUI);
    }
}

// --- Logging in

void LoginAccounts::ClickLoginOtherBtn() {
    Manager<GameRoot>()->ClearReloginSetting();
    // Until the downloads are complete the click only clears the relogin setting; the form stays
    // closed.
    if (!UH_CBeforeGameStartDownloadsHandler::IsComplete()) return;
    const auto& last = Manager<LoginRecords>()->m_rAutoLoginInfo;
    // Replaces whatever the inputs hold. OnEnterState then finds them filled and leaves them
    // alone.
    if (last.IsCompleteManual()) SetInputs(last.Account, last.Password);
    Login()->DoEnterState(E_LoginUIState::AccPassLogin);
}

void LoginAccounts::OnEnterState(E_LoginUIState state) {
    // Back at the start or arrived at the characters, the request for an account is over and may
    // be made again.
    if (state == E_LoginUIState::StartUI || state == E_LoginUIState::SelectChara) FReqNewAccPass = false;
    if (state != E_LoginUIState::AccPassLogin || !Input_Account || !Input_Password) return;
    const auto records = Manager<LoginRecords>();
    if (Pop_Account) {
        Pop_Account->Clear();
        for (const std::string& account : records->Accounts()) Pop_Account->Add(account);
        Pop_Account->Object().SetActive(Pop_Account->Count() > 0);
    }
    const auto& last = records->m_rAutoLoginInfo;
    // Fills in the last login only if both inputs are empty, so that half-typed text survives a
    // return to this form.
    if (Input_Account->Value().empty() && Input_Password->Value().empty() && last.IsCompleteManual())
        SetInputs(last.Account, last.Password);
}

void LoginAccounts::SetInputs(const std::string& account, const std::string& password) {
    if (Input_Account) Input_Account->SetValue(account);
    if (Input_Password) Input_Password->SetValue(password);
}

void LoginAccounts::OnPopAccounTagUp() {
    const std::string account = Pop_Account->ChosenText();
    // The password is dropped only when another account is picked, as it belonged to the former
    // one. Picking the same account again keeps it.
    if (Input_Account && Input_Account->Value() != account) SetInputs(account, "");
}

void LoginAccounts::clickLogin() {
    constexpr int kIsMissing = 1709652;
    if (!Input_Account || !Input_Password) return;
    // The account comes first in the list, so with both inputs empty the focus goes there. Each
    // check stands before the change of state, so a failed one leaves the player in the form.
    for (const auto& input : {Input_Account, Input_Password})
        if (input->Value().empty()) return input->Focus(), Tell(kIsMissing);
    if (!LoginRequests::CanBeSent(Input_Account->Value()) ||
        !LoginRequests::CanBeSent(Input_Password->Value()))
        return;
    Get<AutoLogin>()->m_eReconnectType = E_ReconnectType::ManualSelect;
    Login()->DoEnterState(E_LoginUIState::Connecting);
    DoSendAccPass(Input_Account->Value(), Input_Password->Value());
}

void LoginAccounts::DoSendAccPass(const std::string& strAccount, const std::string& strPassword) {
    // Captures copies of both strings, because the request goes out once the connection stands,
    // when the caller's strings may be gone.
    ConnectAs(strAccount, strPassword, [=] { LoginRequests::LogIn(strAccount, strPassword); });
}

// The common way to the server for all three requests. The order in the callback matters: the
// player and the login record are in place before connected() sends anything, so an answer finds
// the record of this login and not of the one before.
void LoginAccounts::ConnectAs(const std::string& account, const std::string& password,
                              std::function<void()> connected) {
    const auto servers = Get<LoginServers>();
    servers->DoConnectToSelectedDBGS(false, Callback::Do(this, [=] {
                                         Manager<CHumManage>()->LoginCallCreatePlayer();
                                         Manager<LoginRecords>()->m_rManualLoginInfo = {
                                             servers->SelectedDBNo(), account, password};
                                         connected();
                                     }));
}

void LoginAccounts::DoCancelButtonDown() {
    Manager<CConnect>()->DoDisconnect();
    CUI_Login::EndWaiting();
    // Reads and clears the flag in one step, before the return to the start, since entering
    // StartUI clears it too. Inputs typed for an ordinary login are kept.
    if (std::exchange(FReqNewAccPass, false)) SetInputs("", "");
    Login()->DoReturnToStartUI();
}

void LoginAccounts::RevAccountNotExists() {
    const auto game = Manager<GameRoot>();
    auto& login = Manager<LoginRecords>()->m_rManualLoginInfo;
    // Takes the account out of the record while building the text, so the warning still names it
    // but the record no longer holds it.
    game->ShowWarning(std::exchange(login.Account, {}) + gString::STR(kDoesNotExist),
                      Callback::To(game, &GameRoot::DisconnectToLoginOther), {});
    FReqNewAccPass = false;
    CUI_Login::EndWaiting();
}

// --- A new account

void LoginAccounts::DoOpenCreateAccountForm() {
    if (FInp_CreateAccount) FInp_CreateAccount->SetValue("");
    Login()->DoEnterState(E_LoginUIState::CreateRole);
}

void LoginAccounts::OnClickCreateAccount() {
    if (!FInp_CreateAccount) return;
    const std::string account = FInp_CreateAccount->Value();
    const size_t length = Utf8::Count(account);
    // Both bounds are allowed lengths, measured by Utf8::Count and not in bytes.
    if (length < gGameSysConst::C_MinAccountLen || length > gGameSysConst::C_MaxAccountLen)
        return Tell(kWrongLength);
    if (!LoginRequests::CanBeSent(account)) return;
    Login()->DoEnterState(E_LoginUIState::Connecting);
    // The empty password marks the account as unfinished: RevCharacterToSelect does not remember
    // such a login, and LoginCreation::DoCreateRole fills the password in later.
    ConnectAs(account, "", [account] { LoginRequests::CreateAccount(account); });
}

void LoginAccounts::clickGetAccount() {
    CUI_Login::SetLoginNowLoading(false, CUI_Login::kLoggingIn);
    if (FReqNewAccPass) return Tell(kAskedAlready);
    Login()->DoEnterState(E_LoginUIState::Connecting);
    // The flag is set when the request goes out, not at the click, so an attempt that never
    // connects does not block the next one.
    ConnectAs("", "", [this] {
        FReqNewAccPass = true;
        LoginRequests::AskForAccount();
    });
}

void LoginAccounts::RevRequestAccPassResult(PacketReader& in) {
    constexpr int kNewAccount = 2;
    if (in.Read<uint8_t>() != kNewAccount) return;
    const auto result = in.Read<uint8_t>();
    if (!IsOneOf(result, {1, 2})) return;
    // The flag chooses the form to go back to, so it is cleared only afterwards. Bytes 2, 1 after
    // a typed name lead to CreateRole and text 1800001; bytes 2, 2 after clickGetAccount lead to
    // AccPassLogin and 1800004. A player who has left Connecting gets the text alone.
    if (Login()->CurrUIState() == E_LoginUIState::Connecting)
        Login()->DoEnterState(FReqNewAccPass ? E_LoginUIState::AccPassLogin : E_LoginUIState::CreateRole);
    FReqNewAccPass = false;
    Tell(result == 1 ? kTaken : kNoNewAccounts);
}
