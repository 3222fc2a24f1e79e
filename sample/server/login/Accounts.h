#pragma once
// Who may log in, and with which characters. All of it lasts while the server runs.
#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "sample/server/Character.h"

// Who bore one of these would pass for somebody who works here, or offend. For characters, guilds and stalls.
bool IsReserved(std::string_view name);

struct Account : States {
    int32_t id = 0;
    std::string name;
    std::string salt, digest;  // of the password; empty until it is set
    int digestRounds = 0;
    std::array<std::optional<Character>, 2> characters;  // left and right

    bool HasPassword() const { return !digest.empty(); }
    void SetPassword(const std::string& password, int rounds = 100'000);
    bool Accepts(const std::string& password) const;
};

class Accounts {
public:
    Account* Find(const std::string& name);
    Account* Create(const std::string& name);  // nothing when the name is taken or no good
    Account& CreateForResident(int32_t id);    // nobody can log in to it; with 0 it gets the next free number
    void Remove(const Account& account);

    bool IsTaken(const PacketText& characterName) const;
    enum NameResult : uint8_t { kFree, kTaken, kNotAllowed };  // as messages tell it
    NameResult Judge(const PacketText& characterName) const;

private:
    std::map<std::string, Account> m_accounts;
    int32_t m_lastId = 0, m_lastResident = 900'000;
};
