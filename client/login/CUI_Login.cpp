/*
 * Runs the login screen as a set of states. DoEnterState asks for the forms that a state needs; if
 * one is on its way, the entry waits in m_waiting and the old form stays, until the downloads
 * report back and TryEnterTempState lets it in. Enter shows the form, tells each LoginPart and
 * then runs the caller's follow-up. The parts are components added in OnCreate. OnFrame also opens
 * the start once the first downloads are complete, and drops a server that has gone silent.
 */
#include "client/login/CUI_Login.h"

#include <algorithm>
#include <array>
#include <span>
#include <utility>
#include <vector>

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/CStartQuestions.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/resources/UH_CBeforeGameStartDownloadsHandler.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/Times.h"
#include "client/base/types/gConst.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/login/AutoLogin.h"
#include "client/login/LoginAccounts.h"
#include "client/login/LoginCharacters.h"
#include "client/login/LoginCreation.h"
#include "client/login/LoginPicture.h"
#include "client/login/LoginRecords.h"
#include "client/login/LoginServers.h"
#include "engine/app/App.h"
#include "engine/core/World.h"
#include "engine/resource/Files.h"
#include "engine/resource/Settings.h"
#include "engine/text/Label.h"
#include "engine/web/WebRequest.h"

static const TypeName<CUI_Login> kName;

namespace {

constexpr const char* kDownloading = "Login Download";
constexpr const char* kClearCache = "ClearCache";
constexpr double kPatience = 30;  // seconds

// What a state shows, and what it needs besides. The first two are there from the beginning.
struct StateForms {
    const char* shown = "";
    std::vector<const char*> needed;
};
// Indexed by the value of the state, so the rows must keep the order of E_LoginUIState: ChangeDB
// is 5 and finds Form_ChangeServer. A state added without a row makes at() throw.
const StateForms& FormsOf(E_LoginUIState state) {
    static const std::array<StateForms, 7> kForms{{
        {"Form_Loading"},  // until everybody can log in
        {"StartUI"},
        {"Form_IdPassword", {"Form_IdPassword"}},
        {"Form_CharacterSelect", {"Form_CharacterSelect", "Form_InputPw_2"}},
        {"Form_Createaccount", {"Form_Createaccount", "Form_CreateRole", "Form_InputPw_1"}},
        {"Form_ChangeServer", {"Form_ChangeServer"}},
        {},
    }};
    return kForms.at(static_cast<size_t>(state));
}

}  // namespace

void CUI_Login::SetLoginNowLoading(bool bAdd, const std::string& strWaitMsg) {
    const auto animation = Manager<CLoadingAnimManager>();
    if (!animation) return;
    if (bAdd)
        animation->NeedShowLoadAdd(strWaitMsg);
    else
        animation->NeedShowLoadRemove(strWaitMsg);
}

void CUI_Login::EndWaiting() {
    for (const char* reason : {kLoggingIn, kWaiting, kDownloading}) SetLoginNowLoading(false, reason);
}

void CUI_Login::OnCreate() {
    CSingleView::OnCreate();
    // Set by DoClearCache in an earlier run. The flag goes back to "f" only after both removals,
    // so a clearing cut short is repeated.
    if (Settings::GetString(kClearCache) == "t") {
        Log::Info("CUI_Login", "cache cleared: {}", BundleCache::Clear());
        Files::Remove(CDownloadManager::UnpackedFolder());
        Settings::Set(kClearCache, "f");
    }
    for (const TypeInfo* part :
         {&TypeOf<LoginServers>(), &TypeOf<LoginAccounts>(), &TypeOf<LoginCharacters>(),
          &TypeOf<LoginCreation>(), &TypeOf<AutoLogin>(), &TypeOf<LoginPicture>()})
        Object().Add(*part);
}

void CUI_Login::OnStart() {
    OnClick("Btn_ClearCache", &CUI_Login::DoClearCache);
    g_Func::SetLabelShow(Child<Label>("Label_Ver"),
                         fmt::format("v{}.{}", gConst::C_Version, gConst::C_SubVersion));
    // The state is still None here, so this shows Form_Loading, without telling the parts of a
    // state.
    FormEnable(Object().Child(FormsOf(m_eCurrUIState).shown));
}

void CUI_Login::OnFrame() {
    if (!FHeaderProcessReady && UH_CBeforeGameStartDownloadsHandler::IsComplete()) OpenStart();
    WatchServer();
}

// A server that takes the line and then says nothing would keep the player waiting for ever.
void CUI_Login::WatchServer() {
    const auto animation = Manager<CLoadingAnimManager>();
    const auto connection = Manager<CConnect>();
    const bool isAsked = connection->IsConnecting() && !Manager<GameRoot>()->IsChangingPlayerScene() &&
                         (animation->IsNeededBy(kLoggingIn) || animation->IsNeededBy(kWaiting));
    // Pushed forward each frame while no answer is owed, so the 30 seconds run from the question
    // or from the last sign of the server, whichever is later: asked at 100 and heard at 110, it
    // gives up at 140.
    if (!isAsked) m_idle = World::Time();
    if (!g_Func::IsOnTime(std::max(m_idle, connection->LastHeard()), kPatience)) return;
    connection->DoDisconnect();
    LoginServers::TellNoConnection();
}

void CUI_Login::OpenStart() {
    FHeaderProcessReady = true;
    // The start is entered first, so that it can be seen while the form for the account is still
    // being fetched. The exchange below clears the wish, so it works once.
    DoReturnToStartUI();
    if (std::exchange(Manager<LoginRecords>()->FStartAtLoginOther, false))
        DoEnterState(E_LoginUIState::AccPassLogin);  // to correct what was typed
}

void CUI_Login::OnDestroy() {
    if (const auto records = Manager<LoginRecords>()) records->SaveManualLoginInfo();
    Settings::Save();
}

void CUI_Login::RevConfirmNoAccountExist() {
    Get<AutoLogin>()->Reset();
    EndWaiting();
    OpenStart();
}

void CUI_Login::DoClearCache() {
    Settings::Set(kClearCache, "t");
    Settings::Save();
    App::Quit();
}

// --- States

void CUI_Login::DoEnterState(E_LoginUIState eVal, std::string strActiveObjName, Callback tAfterFunc) {
    // An entry that still waits is dropped; its downloads go on, and their forms are kept for
    // later.
    m_waiting = {};
    Entry entry{eVal, std::move(strActiveObjName), std::move(tAfterFunc)};
    // Entering the present state again, say to open another step, skips the check of the forms.
    if (eVal != m_eCurrUIState && !DoBeforeChangeState(eVal))
        m_waiting = std::move(entry);
    else
        Enter(std::move(entry));
}

// Asks for all that is missing, and answers whether nothing is on its way.
bool CUI_Login::DoBeforeChangeState(E_LoginUIState eNewState) {
    SetLoginNowLoading(false, kWaiting);
    m_missing = false;
    bool ready = true;
    // GetThisForm stands before ready, so that && cannot skip it: CreateRole asks for its three
    // forms at once instead of one after another.
    for (const char* form : FormsOf(eNewState).needed) ready = GetThisForm(form) && ready;
    return ready;
}

void CUI_Login::Enter(Entry entry) {
    if (!Manager<GameRoot>()->InLoginScene()) return;  // the game begins, and this screen ends with the frame
    const E_LoginUIState state = m_eCurrUIState = entry.state;
    if (state == E_LoginUIState::SelectChara || state == E_LoginUIState::CreateRole)
        SetLoginNowLoading(false, kLoggingIn);
    if (state == E_LoginUIState::Connecting) SetLoginNowLoading(true, kWaiting);

    auto shown = entry.open.empty() ? nullptr : Object().Child(entry.open);
    if (!shown) shown = Object().Child(FormsOf(state).shown);
    FormEnable(shown);
    for (const auto& part : Object().GetAllBelow<LoginPart>()) part->OnEnterState(state);
    entry.then();
    // Looked at last, so that the screen and its parts are in the new state when the question
    // comes; the exchange keeps one failure from being asked about twice.
    if (std::exchange(m_missing, false)) AskToRetry(std::move(entry));
}

// Hides all other forms, and all other steps of the same form.
void CUI_Login::FormEnable(Ref<SceneObject> goEnable) {
    const auto showOnly = [](SceneObject& parent, Ref<SceneObject> shown) {
        // Goes through a copy of the list, since SetActive may run code that changes the children.
        for (SceneObject* child : std::vector(parent.Children()))
            if (child->Name().starts_with("Form_") || child->Name().starts_with("STEP_") ||
                child->Name() == "StartUI")
                child->SetActive(shown == child);
    };
    // Works upwards from the object: for Form_A/STEP_2 it shows STEP_2 among its siblings, then
    // Form_A among the forms. With null, all forms are hidden.
    while (goEnable && goEnable->Parent() != &Object()) {
        showOnly(*goEnable->Parent(), goEnable);
        goEnable = goEnable->Parent();
    }
    showOnly(Object(), goEnable);
}

// --- Forms

bool CUI_Login::GetThisForm(const std::string& strObjName) {
    // True means that there is nothing to wait for, not that the form exists: a download that
    // cannot start also gives true, with m_missing set. False is given while one runs, and it is
    // not requested a second time.
    if (Object().Child(strObjName) || MakeForm(strObjName)) return true;
    if (m_tLoadingList.contains(strObjName)) return false;
    if (!QZ::CallDownload(strObjName, gGameSysConst::C_DownloadSubDir_Login, E_TemplateUseType::LoginForms)) {
        m_missing = true;
        return true;  // there is nothing to wait for
    }
    m_tLoadingList.insert(strObjName);
    SetLoginNowLoading(true, kDownloading);
    return false;
}

bool CUI_Login::MakeForm(const std::string& strObjName) {
    const auto form = QZ::InstanceGameObject(strObjName, &Object());
    if (!form) return false;
    form->SetActive(false);
    // Each part gets the form while it is still hidden, before Enter can show it.
    for (const auto& part : Object().GetAllBelow<LoginPart>()) part->TakeForm(strObjName, form);
    return true;
}

void CUI_Login::OnCompleteDownloadOne(const std::string& strObjName) {
    // Names that this screen is not waiting for are ignored.
    if (m_tLoadingList.erase(strObjName) == 0) return;
    if (!MakeForm(strObjName)) m_missing = true;
    TryEnterTempState();
}

void CUI_Login::OnFailedOneDownload(const std::string& strObjName) {
    if (m_tLoadingList.erase(strObjName) == 0) return;
    m_missing = true;
    if (QZ::IsDeveShowLoginState()) Log::Warning("CUI_Login", "登入介面物件{}下載失敗!", strObjName);
    TryEnterTempState();
}

void CUI_Login::TryEnterTempState() {
    // One state may need several forms, so the entry waits until the last has come or failed.
    if (!m_tLoadingList.empty()) return;
    SetLoginNowLoading(false, kDownloading);
    // Emptied before Enter runs, since the follow-up may ask for another state, which then waits
    // here.
    if (m_waiting.state != E_LoginUIState::None) Enter(std::exchange(m_waiting, {}));
}

// Without its form a state has no way out.
void CUI_Login::AskToRetry(Entry entry) {
    Manager<CStartQuestions>()->AskToRetry(Callback::Do(this,
                                                        [this, entry] {
                                                            // Without None, DoEnterState would take the state as
                                                            // entered already and not ask for the missing form
                                                            // again.
                                                            m_eCurrUIState = E_LoginUIState::None;
                                                            DoEnterState(entry.state, entry.open, entry.then);
                                                        }),
                                           Callback::To(this, &CUI_Login::DoReturnToStartUI));
}
