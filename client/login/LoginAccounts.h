#pragma once
// The account: the form to log in with one, and the form to make a new one.
#include <functional>
#include <string>

#include "client/login/LoginPart.h"

class Label;
class PacketReader;
class PopupList;
class TextInput;

class LoginAccounts final : public LoginPart {
public:
    static Ref<LoginAccounts> Instance() { return CUI_Login::Part<LoginAccounts>(); }
    static void Describe(Description<LoginAccounts>& type);

    void ClickLoginOtherBtn();  // opens the form for the account
    void clickLogin();
    void DoSendAccPass(const std::string& strAccount, const std::string& strPassword);
    void DoCancelButtonDown();
    void SetInputs(const std::string& account, const std::string& password);

    void DoOpenCreateAccountForm();
    void OnClickCreateAccount();
    void clickGetAccount();  // the server thinks of a name

    void RevRequestAccPassResult(PacketReader& in);
    void RevAccountNotExists();

private:
    void OnStart() override;
    void OnCreateForm(const std::string& name) override;
    void OnEnterState(E_LoginUIState state) override;
    void OnPopAccounTagUp();
    void ConnectAs(const std::string& account, const std::string& password, std::function<void()> connected);

    Ref<TextInput> Input_Account, Input_Password, FInp_CreateAccount;
    Ref<PopupList> Pop_Account;
    bool FReqNewAccPass = false;  // a new account was asked for
};
