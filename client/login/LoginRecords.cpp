/*
 * Writes the login in use to the settings twice, under "QZF_AutoLogin" and under that key with the
 * database's number, such as "QZF_AutoLogin3". Loading fills m_rAutoLoginInfo while saving takes
 * m_rManualLoginInfo, so neither disturbs the other until ChangeGSDoSave copies the one in use.
 * The account names have numbered keys of their own.
 */
#include "client/login/LoginRecords.h"

#include <algorithm>

#include "client/base/types/Format.h"
#include "engine/core/Log.h"
#include "engine/resource/Settings.h"

namespace {

const std::string C_AutoLoginKey = "QZF_AutoLogin";
constexpr const char *kAccountKey = "Account_{0}", *kPasswordKey = "Password_{0}";
constexpr size_t C_SaveRememberCount = 5;

}  // namespace

bool LoginRecords::LoadAutoLoginInfo() {
    const std::string text = Settings::GetString(C_AutoLoginKey);
    if (text.empty()) return false;
    m_rAutoLoginInfo = RAutoLoginInfo::FromSaveString(text);
    return m_rAutoLoginInfo.IsCompleteManual();
}

// The common record wins if it is of this database; otherwise the database's own record replaces
// what was just loaded, even when that leaves nothing to repeat.
bool LoginRecords::LoadLoginInfo(int DBNo) {
    if (LoadAutoLoginInfo() && m_rAutoLoginInfo.DBNo == DBNo) return true;
    m_rAutoLoginInfo =
        RAutoLoginInfo::FromSaveString(Settings::GetString(C_AutoLoginKey + std::to_string(DBNo)));
    return m_rAutoLoginInfo.IsCompleteManual();
}

void LoginRecords::SaveManualLoginInfo() {
    if (m_rManualLoginInfo.IsCompleteManual()) Save();
}

void LoginRecords::ChangeGSDoSave() {
    m_rAutoLoginInfo = m_rManualLoginInfo;
    Save();
}

void LoginRecords::Save() {
    Log::Guard("LoginRecords", [&] {
        const std::string text = m_rManualLoginInfo.ToSaveString();
        Settings::Set(C_AutoLoginKey, text);
        Settings::Set(C_AutoLoginKey + std::to_string(m_rManualLoginInfo.DBNo), text);
        Settings::Save();
    });
}

std::vector<std::string> LoginRecords::Accounts() const {
    std::vector<std::string> names;
    for (size_t i = 0; i < C_SaveRememberCount; ++i)
        if (std::string name = Settings::GetString(Format(kAccountKey, i)); !name.empty())
            names.push_back(std::move(name));
    return names;
}

void LoginRecords::RememberAccount(const std::string& name) {
    if (name.empty()) return;
    Settings::TakeOver("Account_");  // or the list would mix with that of another client
    // The name moves to the front without a double: A, B, C becomes C, A, B when C is remembered
    // again. A sixth name pushes the oldest out, since the loop writes slots 0 to 4 only.
    auto names = Accounts();
    std::erase(names, name);
    names.insert(names.begin(), name);
    for (size_t i = 0; i < C_SaveRememberCount; ++i) {
        const std::string account = Format(kAccountKey, i), password = Format(kPasswordKey, i);
        if (i < names.size()) {
            Settings::Set(account, names[i]);
            Settings::Set(password, "");
        } else {
            Settings::Remove(account);
            Settings::Remove(password);
        }
    }
    Settings::Save();
}
