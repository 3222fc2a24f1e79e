#pragma once
// The login screen, a component of the object "UI_Login": shows one form at a time, and fetches it when it is
// first needed. What the forms do, the parts beside it know: the servers, the accounts, the characters and
// their making, and the automatic login.
#include <set>
#include <string>

#include "client/base/ui/CBaseView.h"

enum class E_LoginUIState : uint8_t {
    None,
    StartUI,
    AccPassLogin,
    SelectChara,
    CreateRole,
    ChangeDB,
    Connecting  // an answer of the server is awaited
};

class CUI_Login final : public CSingleView<CUI_Login> {
public:
    template <class T>
    static Ref<T> Part() {
        const auto screen = Instance();
        return screen ? screen->Get<T>() : nullptr;
    }

    E_LoginUIState CurrUIState() const { return m_eCurrUIState; }
    // Shows the form of a state, or the object at a path in its place, and then goes on. What is missing is
    // fetched first; the next call takes the place of one that waits for that.
    void DoEnterState(E_LoginUIState eVal, std::string strActiveObjName = {}, Callback tAfterFunc = {});
    void DoReturnToStartUI() { DoEnterState(E_LoginUIState::StartUI); }
    void RevConfirmNoAccountExist();  // back to the start after a refusal
    void DoClearCache();              // at the next start

    void OnCompleteDownloadOne(const std::string& strObjName);
    void OnFailedOneDownload(const std::string& strObjName);

    // Reasons of the loading animation.
    static constexpr const char *kLoggingIn = "PreNowLoading", *kWaiting = "WaitingCharacterSelect";
    static void SetLoginNowLoading(bool bAdd, const std::string& strWaitMsg);
    static void EndWaiting();  // all of them; for the next scene

private:
    struct Entry {
        E_LoginUIState state = E_LoginUIState::None;
        std::string open;
        Callback then;
    };
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;
    void OpenStart();
    void WatchServer();
    bool DoBeforeChangeState(E_LoginUIState eNewState);
    bool GetThisForm(const std::string& strObjName);
    bool MakeForm(const std::string& strObjName);
    void TryEnterTempState();
    void Enter(Entry entry);
    void FormEnable(Ref<SceneObject> goEnable);
    void AskToRetry(Entry entry);

    E_LoginUIState m_eCurrUIState = E_LoginUIState::None;
    Entry m_waiting;  // for its forms, unless it is None
    std::set<std::string> m_tLoadingList;
    bool m_missing = false;  // a form could not be fetched
    bool FHeaderProcessReady = false;
    double m_idle = 0;  // when the server last owed no answer
};
