#pragma once
// Logs in without a question: repeats the last login when the player taps "play", when he changes the game
// server, and when the server or automatic play asks for it.
#include "client/login/LoginPart.h"

enum class E_AutoLoginStep {
    None,       // there is no login to repeat
    SaveReady,  // there is one
    Start,      // an address is to be chosen
    SeledSer,   // a connection is to be made, or is being made
    Connected,
    SedAccPass,  // the characters are awaited
    RecvdChara,
    SeledLR  // one was chosen; the game begins with the answer
};
enum class E_ReconnectType { None, AutoLogin, ManualSelect };

class AutoLogin final : public LoginPart {
public:
    static Ref<AutoLogin> Instance() { return CUI_Login::Part<AutoLogin>(); }

    E_AutoLoginStep CurrAutoLoginStep() const { return m_eAutoLoginStep; }
    E_ReconnectType m_eReconnectType = E_ReconnectType::None;  // how the last login was asked for

    void clickAnim_Load0();  // "play"
    void Reset();            // until the next "play"
    void LoadLoginInfo(int DBNo);
    bool OnCharacterList();    // false when the player is to choose
    void SetBasicCountTime();  // the server asks to come back in a moment

private:
    void OnStart() override;
    void OnFrame() override;
    void OnEnterState(E_LoginUIState state) override;
    bool DoAutoPlayRelogin();
    void IntoLoginProcess();
    void DelayChangeGS();
    void UpdateAutoLoginStepDo();
    void OnAutoLoginDo_SelectServer();
    void OnAutoLoginDo_ConnectToSer();
    void OnConnected(bool connected);
    void OnAutoLoginDo_SendAccPass();
    void OnAutoLoginDo_SelectLR();
    void ComeBack();

    E_AutoLoginStep m_eAutoLoginStep = E_AutoLoginStep::None;
    std::string sConnectIP;
    int m_iTryConnectCount = 0;
    double OverTime2 = 0;  // when this screen came, or automatic play last logged in
    bool m_connecting = false;
    bool FNeedUpdateOpen_Auto = false;  // "play" was tapped before the game was ready
};
