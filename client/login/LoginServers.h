#pragma once
// The server: which database the player plays on, the form
// to choose another one, and the line to one of its game servers.
#include "client/login/LoginPart.h"

class Label;
struct COneDBInfo;

class LoginServers final : public LoginPart {
public:
    int SelectedDBNo() const { return m_iSelectDBNo; }
    const COneDBInfo* Database() const;  // the chosen one, or that for reviewers; null when there is none

    void DoOpenSelectDB();
    void OnChangeDBTagUp(int number);  // of the button, from 1

    // Goes on once there is a connection. Without one the player is told, and is back at the start.
    void DoConnectToSelectedDBGS(bool bDisConnOld, Callback connected);
    void ConnectTo(const std::string& address, Action<bool> done);
    static std::string LastAddress();  // to which there was a connection
    static void TellNoConnection();

private:
    void OnStart() override;
    void OnCreateForm(const std::string& name) override;
    void OnEnterState(E_LoginUIState state) override;
    void DoChangeSelectedDBNo(int iVal);
    void ShowDatabase();
    void RefreshCurrDBShow();

    int m_iSelectDBNo = 0;
    std::vector<int> m_offered;  // the databases of the buttons, also when another list has come meanwhile
    Ref<Label> FLab_CurrSeleSerName;
    Ref<SceneObject> Form_ChangeDB;
};
