#pragma once
// The small windows of the settings. Each is a component of its part of "Form_System", and ends with it.
#include <string>

#include "client/base/net/PendingRequest.h"
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Rows.h"

class ProgressBar;
class TextInput;

class SystemPanel : public CBaseView {
public:
    virtual void Open();
    virtual void Close() { Object().SetActive(false); }

protected:
    void OnCreate() override;  // hides it, and lets "Btn_X" close it
    virtual void OnOpen() {}
};

// The other game servers of this database.
class ServerPanel final : public SystemPanel {
public:
    static std::string CurrentName();  // "database-server"; empty when the list doesn't have it

private:
    void OnCreate() override;
    void OnOpen() override;
    void SelectGSBtnFunc(int index);
    void ShowRows();
    void StartChangeGS();

    Rows m_rows;
    int SelectGSidx = -1;
};

// The titles that the player has won, of which one stands over the figure.
class TitlePanel final : public SystemPanel {
    void OnCreate() override;
    void OnOpen() override;
    void ChangeTitleFunc(uint8_t title);

    Rows m_rows;
};

class GiftCodePanel final : public SystemPanel {
public:
    void Clear();

private:
    void OnCreate() override;
    void StartSerialExchange();

    Ref<TextInput> m_SerialInput;
    std::string m_sent;
    PendingRequest m_request{{35, 5}};
};

// How far the download of everything has come.
class DownloadPanel final : public SystemPanel {
public:
    void Open() override;  // asks first, unless it has begun

private:
    void OnCreate() override;
    void OnFrame() override;
    void OpenDownload();

    Ref<ProgressBar> m_DLSlider;
};

// Takes the password twice; then the window "Deleteaccount" beside it asks a last time.
class DeleteAccountPanel final : public SystemPanel {
public:
    void Close() override;  // both windows, and forgets the password

private:
    void OnCreate() override;
    void OnDestroy() override;
    void ConfirmPassForDelete();
    void ConfirmDeleteAccount();
    void ClearInputs();

    Ref<TextInput> m_Input_PassforDelete, m_Input_CheckPassforDelete;
    Ref<SceneObject> m_Panel_CheckDeleteAccount;
    std::string Darkword;
};
