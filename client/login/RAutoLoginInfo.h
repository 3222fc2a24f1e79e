#pragma once
// A login as the client remembers it.
#include <string>
#include <string_view>

enum class E_SelectLR { None, Left, Right };  // which of the account's two characters

struct RAutoLoginInfo {
    int DBNo = 0;
    std::string Account, Password;
    E_SelectLR eCharLR = E_SelectLR::None;

    bool IsCompleteManual() const {
        return DBNo >= 1 && !Account.empty() && !Password.empty() && eCharLR != E_SelectLR::None;
    }

    // "version;database;account;password;side". The password is sealed. What isn't whole, or of another
    // version, reads as nothing.
    static RAutoLoginInfo FromSaveString(std::string_view text);
    std::string ToSaveString() const;
};
