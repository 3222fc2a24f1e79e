/*
 * Turns the number of the chosen database into a name on the start form and into a connection.
 * Entering StartUI settles the number, entering ChangeDB fills the form's buttons from the server
 * list, and a click on one changes the number before it connects, because the address is looked up
 * by that number. Connecting runs through ConnectTo, which answers by a callback; on failure the
 * player gets a warning that leads back to the login.
 */
#include "client/login/LoginServers.h"

#include <vector>

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/resources/CServerIPData.h"
#include "client/base/types/Format.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/login/AutoLogin.h"
#include "client/login/LoginRecords.h"
#include "engine/resource/Settings.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"

namespace {

constexpr std::string_view kButton = "Btn_Server_";
constexpr int kNoConnection = 1200246;
constexpr const char* kLastAddress = "QZF_LastGSAddr";

}  // namespace

void LoginServers::OnStart() {
    OnClick("Btn_ChooseServer", &LoginServers::DoOpenSelectDB);
    FLab_CurrSeleSerName = Child<Label>("Label_DBTitle");
}

// --- Choosing

const COneDBInfo* LoginServers::Database() const {
    const auto servers = Manager<CServerIPData>();
    if (!servers) return nullptr;
    // For reviewers the chosen number plays no part.
    return servers->IsForReveiwer() ? servers->GetReviewerDB() : servers->FindOneByDBNo(m_iSelectDBNo);
}

void LoginServers::DoOpenSelectDB() {
    Manager<GameRoot>()->ClearReloginSetting();
    Login()->DoEnterState(E_LoginUIState::ChangeDB);
}

void LoginServers::OnCreateForm(const std::string& name) {
    if (name != "Form_ChangeServer") return;
    Form_ChangeDB = m_form;
    OnClick("Btn_Xclose", &LoginServers::DoReturnToStartUI);
    // The number at the end of the name becomes the argument: "Btn_Server_3" calls
    // OnChangeDBTagUp(3). Buttons with another name, or with no number there, are left alone.
    for (const auto& button : m_form->GetAllBelow<Button>()) {
        std::string_view number = button->Object().Name();
        if (!number.starts_with(kButton)) continue;
        number.remove_prefix(kButton.size());
        if (const auto value = ParseNumber<int>(number))
            button->onClick.Set(Callback::To(this, &LoginServers::OnChangeDBTagUp, *value));
    }
}

void LoginServers::OnEnterState(E_LoginUIState state) {
    if (state == E_LoginUIState::StartUI) RefreshCurrDBShow();
    if (state != E_LoginUIState::ChangeDB || !Form_ChangeDB) return;
    const auto offered = Manager<CServerIPData>()->CanSelectDBs();  // the n-th button is for the n-th
    m_offered.clear();
    // The loop ends at the first name that isn't found, so the buttons have to be numbered from 1
    // without a gap. With five buttons and three databases, 1 to 3 are shown and recorded in
    // m_offered, 4 and 5 are hidden.
    for (size_t i = 0;; ++i) {
        const auto button = Form_ChangeDB->Find(Format("Btn_Server_{0:D}", i + 1));
        if (!button) break;
        button->SetActive(i < offered.size());
        if (i >= offered.size()) continue;
        m_offered.push_back(offered[i]->DBNo);
        g_Func::SetLabelShow(g_Func::GetChildComponent<Label>(button, "ServerID"), offered[i]->DBName);
    }
}

void LoginServers::OnChangeDBTagUp(int number) {
    if (number < 1 || number > std::ssize(m_offered)) return;
    const int chosen = m_offered[number - 1];
    if (chosen != m_iSelectDBNo) {
        DoChangeSelectedDBNo(chosen);
        Manager<LoginRecords>()->m_rManualLoginInfo = {};  // it belongs to the other database
        Get<AutoLogin>()->Reset();
        Get<AutoLogin>()->LoadLoginInfo(chosen);
        // True, or a connection to the previous database would be taken as good enough and no new
        // one made.
        DoConnectToSelectedDBGS(true, {});
    }
    Login()->DoReturnToStartUI();
}

void LoginServers::DoChangeSelectedDBNo(int iVal) {
    m_iSelectDBNo = iVal;
    ShowDatabase();
}

void LoginServers::ShowDatabase() {
    if (!FLab_CurrSeleSerName) return;
    const COneDBInfo* database = Database();
    FLab_CurrSeleSerName->SetText(database ? database->DBName : "");
    g_Func::SetGOParentActive(&FLab_CurrSeleSerName->Object(), database != nullptr);
}

// The one of the last login, while it is still there.
void LoginServers::RefreshCurrDBShow() {
    const auto servers = Manager<CServerIPData>();
    g_Func::SetGOActive(Child("Btn_ChooseServer"),
                        !servers->IsForReveiwer() && servers->CanSelectDBs().size() > 1);
    // A number below 1 means that none has been chosen yet, so the remembered login decides. If
    // its database is no longer listed, the one from GetLastCanSelect takes its place, and with
    // none at all the number falls back to 0.
    if (m_iSelectDBNo < 1) m_iSelectDBNo = Manager<LoginRecords>()->m_rAutoLoginInfo.DBNo;
    const COneDBInfo* chosen = servers->FindOneByDBNo(m_iSelectDBNo);
    if (!chosen) chosen = servers->GetLastCanSelect();
    DoChangeSelectedDBNo(chosen ? chosen->DBNo : 0);
}

// --- Connecting

std::string LoginServers::LastAddress() { return Settings::GetString(kLastAddress); }

void LoginServers::ConnectTo(const std::string& address, Action<bool> done) {
    // The lambda keeps copies of address and done, as both are needed when the answer comes. Only
    // an address that worked is stored.
    Manager<CConnect>()->DoConnect(address, QZ::ConnectPort(), Action<bool>::Do(this, [=](bool connected) {
                                       if (connected)
                                           Settings::Set(kLastAddress, address);
                                       else
                                           Manager<CServerIPData>()->DoCallDownload();  // it may have moved
                                       done(connected);
                                   }));
}

void LoginServers::DoConnectToSelectedDBGS(bool bDisConnOld, Callback connected) {
    // Without bDisConnOld a connection that is there already will do, and the callback runs at
    // once.
    if (Manager<CConnect>()->IsConnecting() && !bDisConnOld) return connected();
    const COneDBInfo* database = Database();
    const std::string address = database ? database->GetOneRandomGSIp() : "";
    if (address.empty()) return TellNoConnection();
    // Each way out has to end this wait: success takes it back by the same kLoggingIn, failure
    // goes through TellNoConnection and its EndWaiting.
    CUI_Login::SetLoginNowLoading(true, CUI_Login::kLoggingIn);
    ConnectTo(address, Action<bool>::Do(this, [=](bool isConnected) {
                  if (!isConnected) return TellNoConnection();
                  CUI_Login::SetLoginNowLoading(false, CUI_Login::kLoggingIn);
                  connected();
              }));
}

void LoginServers::TellNoConnection() {
    CUI_Login::EndWaiting();
    Manager<CServerIPData>()->DoCallDownload();  // or trying again later would be of no use
    const auto game = Manager<GameRoot>();
    game->ShowWarning(gString::STR(kNoConnection), Callback::To(game, &GameRoot::DisconnectToLogin), {});
}
