#pragma once
// Who may log in, and with which characters. All of it lasts while the server runs.
#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "sample/server/Character.h"

struct Account {
    int32_t id = 0;
    std::string name;
    std::string salt, digest;                            // of the password; empty until it is set
    std::array<std::optional<Character>, 2> characters;  // left and right

    bool HasPassword() const { return !digest.empty(); }
    void SetPassword(const std::string& password);
    bool Accepts(const std::string& password) const;
};

class Accounts {
public:
    Accounts();  // "demo", who has a character, and "demo2"; the passwords are the same

    Account* Find(const std::string& name);
    Account* Create(const std::string& name);  // nothing when the name is taken or no good
    void Remove(const Account& account);

    bool IsTaken(const PacketText& characterName) const;

private:
    std::map<std::string, Account> m_accounts;
    int32_t m_lastId = 0;
};
