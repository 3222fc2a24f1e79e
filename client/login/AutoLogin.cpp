/*
 * Repeats a stored login as a chain of steps, carried on by OnFrame: choose an address, connect,
 * send account and password, wait for the characters, choose one. A tap or automatic play starts
 * it through FNeedUpdateOpen_Auto. Answers from the connection and the character list move
 * m_eAutoLoginStep on, and a later frame acts on the new step. A change of server enters the chain
 * at the connection, with the address already given.
 */
#include "client/login/AutoLogin.h"

#include <algorithm>

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/resources/CServerIPData.h"
#include "client/base/resources/UH_CBeforeGameStartDownloadsHandler.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/Times.h"
#include "client/base/ui/Tell.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/hud/Announcements.h"
#include "client/login/CChangeServerManager.h"
#include "client/login/LoginAccounts.h"
#include "client/login/LoginCharacters.h"
#include "client/login/LoginRecords.h"
#include "client/login/LoginServers.h"
#include "client/social/chat/ChatBuffer.h"

namespace {

constexpr double C_ReConnectSecs = 3, C_ReConnectSecsForAutoPlay = 60, kChangeDelay = 1;
constexpr int kMostAttempts = 6, kMostRelogins = 10;
constexpr int kLastServerGone = 1800007, kChanging = 1500058, kChangeFailed = 1500059;

}  // namespace

void AutoLogin::OnStart() {
    OnClick("Btn_PLAYimmediately", &AutoLogin::clickAnim_Load0);
    OverTime2 = World::Time();
    if (Manager<LoginRecords>()->LoadAutoLoginInfo()) m_eAutoLoginStep = E_AutoLoginStep::SaveReady;
}

void AutoLogin::Reset() {
    // Relies on the order of the steps: SeledSer falls back to SaveReady, while None stays None,
    // since there is still no login to repeat.
    m_eAutoLoginStep = std::min(m_eAutoLoginStep, E_AutoLoginStep::SaveReady);
    m_iTryConnectCount = 0;
    m_connecting = false;
}

void AutoLogin::LoadLoginInfo(int DBNo) {
    const bool found = Manager<LoginRecords>()->LoadLoginInfo(DBNo);
    m_eAutoLoginStep = found ? E_AutoLoginStep::SaveReady : E_AutoLoginStep::None;
}

// --- "Play"

void AutoLogin::clickAnim_Load0() {
    CUI_Login::SetLoginNowLoading(true, CUI_Login::kLoggingIn);
    FNeedUpdateOpen_Auto = true;
}

// A step past SaveReady is left alone, so a second tap does not restart a login under way.
void AutoLogin::IntoLoginProcess() {
    if (m_eAutoLoginStep == E_AutoLoginStep::SaveReady) {
        m_eAutoLoginStep = E_AutoLoginStep::Start;
        m_iTryConnectCount = 0;
    } else if (m_eAutoLoginStep == E_AutoLoginStep::None) {
        CUI_Login::SetLoginNowLoading(false, CUI_Login::kLoggingIn);
        Get<LoginAccounts>()->ClickLoginOtherBtn();
    }
}

void AutoLogin::OnFrame() {
    if (!UH_CBeforeGameStartDownloadsHandler::IsComplete()) return;
    if (DoAutoPlayRelogin()) return;
    if (std::exchange(FNeedUpdateOpen_Auto, false)) IntoLoginProcess();
    UpdateAutoLoginStepDo();
}

// Acts only when 60 seconds have passed since this screen started or since the last try, and while
// the count kept in CAutoPlayManager is below ten. On true the frame ends here; the next one finds
// SaveReady and the flag, and starts the chain.
bool AutoLogin::DoAutoPlayRelogin() {
    const auto play = Manager<CAutoPlayManager>();
    if (!play->m_bIsRelogin || play->m_byReloginCount >= kMostRelogins ||
        !g_Func::IsOnTime(OverTime2, C_ReConnectSecsForAutoPlay))
        return false;
    ++play->m_byReloginCount;
    OverTime2 = World::Time();
    Manager<LoginRecords>()->m_rAutoLoginInfo = play->m_rLogin;
    m_eAutoLoginStep = E_AutoLoginStep::SaveReady;
    clickAnim_Load0();
    return true;
}

void AutoLogin::UpdateAutoLoginStepDo() {
    switch (m_eAutoLoginStep) {
        case E_AutoLoginStep::Start:
            return OnAutoLoginDo_SelectServer();
        case E_AutoLoginStep::SeledSer:
            return OnAutoLoginDo_ConnectToSer();
        case E_AutoLoginStep::Connected:
            return OnAutoLoginDo_SendAccPass();
        case E_AutoLoginStep::RecvdChara:
            return OnAutoLoginDo_SelectLR();
        default:
            return;
    }
}

void AutoLogin::OnAutoLoginDo_SelectServer() {
    const COneDBInfo* database = Get<LoginServers>()->Database();
    sConnectIP = database ? database->GetOneRandomGSIp() : "";
    const auto isLast = [](const GSInfo& server) { return server.IPAddr == LoginServers::LastAddress(); };
    // The count is raised only when connecting, so it is 0 on the first pass. That pass takes the
    // last address if the setting is on and the database still lists it; later passes keep the
    // random one.
    if (QZ::IsDeveAutoLoginLastIP() && database && std::ranges::any_of(database->GSIpList, isLast)) {
        if (m_iTryConnectCount == 0)
            sConnectIP = LoginServers::LastAddress();
        else if (m_iTryConnectCount == 1 && database->GSIpList.size() > 1)
            Tell(kLastServerGone);
    }
    // The count goes to 6, OnAutoLoginDo_ConnectToSer raises it to 7, and OnConnected gives up at
    // once.
    if (sConnectIP.empty()) m_iTryConnectCount = kMostAttempts;  // there is no use in trying again
    m_eAutoLoginStep = E_AutoLoginStep::SeledSer;
}

void AutoLogin::OnAutoLoginDo_ConnectToSer() {
    // Called each frame while the step is SeledSer; the flag keeps a second connection from being
    // asked for.
    if (m_connecting) return;
    ++m_iTryConnectCount;
    if (sConnectIP.empty()) return OnConnected(false);
    // Set before the call, so that an answer given within it is not overwritten.
    m_connecting = true;
    Get<LoginServers>()->ConnectTo(sConnectIP, Action<bool>::To(this, &AutoLogin::OnConnected));
}

void AutoLogin::OnConnected(bool connected) {
    m_connecting = false;
    const auto change = Manager<CChangeServerManager>();
    if (connected) {
        change->Done();
        m_eAutoLoginStep = E_AutoLoginStep::Connected;
    } else if (m_iTryConnectCount >= kMostAttempts) {
        change->Done();
        Reset();
        LoginServers::TellNoConnection();
    } else if (change->isChange()) {
        // The step stays SeledSer, so the next frame connects to the last address; going back to
        // Start would choose one anew.
        sConnectIP = LoginServers::LastAddress();
        Tell(kChangeFailed);
    } else {
        m_eAutoLoginStep = E_AutoLoginStep::Start;
    }
}

void AutoLogin::OnAutoLoginDo_SendAccPass() {
    const auto& login = Manager<LoginRecords>()->m_rAutoLoginInfo;
    // The step moves before the call, since OnCharacterList accepts the list in SedAccPass alone.
    m_eAutoLoginStep = E_AutoLoginStep::SedAccPass;
    m_eReconnectType = E_ReconnectType::AutoLogin;
    Get<LoginAccounts>()->DoSendAccPass(login.Account, login.Password);
}

bool AutoLogin::OnCharacterList() {
    if (m_eAutoLoginStep != E_AutoLoginStep::SedAccPass) return false;
    m_eAutoLoginStep = E_AutoLoginStep::RecvdChara;
    return true;
}

void AutoLogin::OnAutoLoginDo_SelectLR() {
    m_eAutoLoginStep = E_AutoLoginStep::SeledLR;
    Get<LoginCharacters>()->SendSelectChar(Manager<LoginRecords>()->m_rAutoLoginInfo.eCharLR);
}

// --- Another game server

void AutoLogin::OnEnterState(E_LoginUIState state) {
    // The return planned by SetBasicCountTime holds only while Connecting lasts; a player who has
    // moved on is not pulled back by a late ComeBack.
    if (state != E_LoginUIState::Connecting) CancelDelayed(&AutoLogin::ComeBack);
    CancelDelayed(&AutoLogin::DelayChangeGS);
    if (state == E_LoginUIState::SelectChara) Reset();  // the player goes on by hand
    const bool byHand = state == E_LoginUIState::AccPassLogin || state == E_LoginUIState::ChangeDB;
    const auto change = Manager<CChangeServerManager>();
    if (byHand) change->Done();  // or the other server would get the login of the one that he chooses
    // A login under way is broken off together with its connection, or its answers could arrive
    // while the player types another.
    if (byHand && m_eAutoLoginStep > E_AutoLoginStep::SaveReady) {
        Reset();
        CUI_Login::EndWaiting();
        Manager<CConnect>()->DoDisconnect();
    }
    if (state != E_LoginUIState::StartUI) return;
    for (const char* button : {"Btn_PLAYimmediately", "Btn_OtherID"})
        g_Func::SetGOActive(Child(button), !change->isChange());
    if (!change->isChange()) return;
    // With the address in hand the chain is entered at SeledSer; Start would overwrite it.
    sConnectIP = change->NewConnectIP();
    Tell(kChanging);
    Delay(kChangeDelay, &AutoLogin::DelayChangeGS);
}

void AutoLogin::DelayChangeGS() {
    CUI_Login::SetLoginNowLoading(true, CUI_Login::kLoggingIn);
    m_eAutoLoginStep = E_AutoLoginStep::SeledSer;
}

// --- The server asks to come back

void AutoLogin::SetBasicCountTime() {
    const auto records = Manager<LoginRecords>();
    auto& login = records->m_rManualLoginInfo;  // lacks the side until the characters have been listed
    // Filled in before saving, or the stored login would not tell which character to choose.
    if (login.eCharLR == E_SelectLR::None) login.eCharLR = records->m_rAutoLoginInfo.eCharLR;
    records->SaveManualLoginInfo();
    Manager<CConnect>()->DoDisconnect();
    Manager<Announcements>()->Clear();
    Manager<ChatBuffer>()->Clear();
    Login()->DoEnterState(E_LoginUIState::Connecting);
    Delay(C_ReConnectSecs, &AutoLogin::ComeBack);
}

void AutoLogin::ComeBack() {
    // Comes first, as it sets SaveReady or None, and the automatic way depends on that: SaveReady
    // starts the chain again, None makes IntoLoginProcess call ClickLoginOtherBtn.
    LoadLoginInfo(Get<LoginServers>()->SelectedDBNo());
    if (m_eReconnectType == E_ReconnectType::AutoLogin) return clickAnim_Load0();
    if (m_eReconnectType == E_ReconnectType::None) return Login()->DoReturnToStartUI();
    const RAutoLoginInfo login = Manager<LoginRecords>()->m_rManualLoginInfo;
    Get<LoginAccounts>()->DoSendAccPass(login.Account, login.Password);
}
