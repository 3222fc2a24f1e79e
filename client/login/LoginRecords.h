#pragma once
// What the client remembers of logins, here and on disk: the one in use, the last one for each database, and
// the names of the last accounts.
#include <string>
#include <vector>

#include "client/login/RAutoLoginInfo.h"
#include "engine/core/Component.h"

class LoginRecords final : public Component {
public:
    RAutoLoginInfo m_rAutoLoginInfo;    // repeated by the next automatic login
    RAutoLoginInfo m_rManualLoginInfo;  // in use now; complete once a character has been chosen
    bool FStartAtLoginOther = false;    // the login screen is to open with the form for another account

    // Both answer whether there is a login to repeat.
    bool LoadAutoLoginInfo();
    bool LoadLoginInfo(int DBNo);  // the last one on that database

    void SaveManualLoginInfo();  // if it is complete
    void ChangeGSDoSave();       // and the next screen repeats it

    std::vector<std::string> Accounts() const;  // the latest first
    void RememberAccount(const std::string& name);

private:
    void Save();
};
