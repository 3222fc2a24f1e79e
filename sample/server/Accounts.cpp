/*
 * Keeps accounts in a map by name and checks passwords against salted digests. An account from
 * Create has no password yet, and Accepts refuses whatever it is given until SetPassword has
 * stored salt and digest. The pointers from Find and Create lead into the map; they stay valid
 * while others come and go, until that account is removed.
 */
#include "sample/server/Accounts.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <cctype>
#include <stdexcept>

#include "client/base/types/GBig5Fun.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/types/gRoleConst.h"

namespace {

// Both length limits are included. The characters pass as unsigned char because std::isalnum is
// undefined for negative values.
bool IsAccountName(const std::string& name) {
    return name.size() >= gGameSysConst::C_MinAccountLen && name.size() <= gGameSysConst::C_MaxAccountLen &&
           std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c); });
}

// Slow on purpose: who gets hold of the digests can't try many passwords on them.
std::string Digest(const std::string& password, const std::string& salt) {
    constexpr int kRounds = 100'000;
    std::string digest(32, 0);
    if (PKCS5_PBKDF2_HMAC(password.data(), static_cast<int>(password.size()),
                          reinterpret_cast<const unsigned char*>(salt.data()), static_cast<int>(salt.size()),
                          kRounds, EVP_sha256(), static_cast<int>(digest.size()),
                          reinterpret_cast<unsigned char*>(digest.data())) != 1)
        throw std::runtime_error("no digest of a password");
    return digest;
}

}  // namespace

void Account::SetPassword(const std::string& password) {
    // A new salt each time, so that equal passwords get different digests.
    salt.resize(16);
    if (RAND_bytes(reinterpret_cast<unsigned char*>(salt.data()), static_cast<int>(salt.size())) != 1)
        throw std::runtime_error("no random numbers");
    digest = Digest(password, salt);
}

bool Account::Accepts(const std::string& password) const {
    // The comparison takes equally long wherever the digests differ; both have 32 bytes.
    return HasPassword() && CRYPTO_memcmp(Digest(password, salt).data(), digest.data(), digest.size()) == 0;
}

Accounts::Accounts() {
    for (const char* name : {"demo", "demo2"}) Create(name)->SetPassword(name);
    Account& ready = *Find("demo");
    Character& played = *(ready.characters[0] = Character::Begin(gRoleConst::Role_Boy, 0));
    played.id = ready.id;
    played.name = GBig5Fun::GetBytes("小滿");
    played.level = 12;
    played.job = 3;
    played.vip = 12;
    played.experience = 4660;
    played.gold = 12800;
    played.hp -= 30;
    played.sp -= 20;
}

Account* Accounts::Find(const std::string& name) {
    const auto found = m_accounts.find(name);
    return found == m_accounts.end() ? nullptr : &found->second;
}

Account* Accounts::Create(const std::string& name) {
    if (!IsAccountName(name) || m_accounts.contains(name)) return nullptr;
    Account& account = m_accounts[name];
    // Ids count up from 1 and don't come back after a removal: "demo" gets 1, "demo2" gets 2.
    account.id = ++m_lastId;
    account.name = name;
    return &account;
}

// The name is copied because the account holding it is destroyed here. References to the account
// are invalid afterwards.
void Accounts::Remove(const Account& account) { m_accounts.erase(std::string(account.name)); }

bool Accounts::IsTaken(const PacketText& characterName) const {
    return std::ranges::any_of(m_accounts, [&](const auto& entry) {
        // Either slot may be empty, so it is tested before its name is read.
        return std::ranges::any_of(entry.second.characters,
                                   [&](const auto& one) { return one && one->name == characterName; });
    });
}
