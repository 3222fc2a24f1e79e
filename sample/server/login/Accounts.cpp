/*
 * Keeps the accounts in a map by name, checks passwords, and judges the names that players choose.
 * SetPassword stores salt, rounds and digest together, and Accepts derives a digest from the same
 * salt and rounds to compare. Residents share the map with players, under names that begin with
 * "#", which Create refuses. Judge turns a name down for its form or its words before it looks
 * whether another character has it.
 */
#include "sample/server/login/Accounts.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <cctype>
#include <regex>
#include <stdexcept>

#include "client/base/types/GBig5Fun.h"
#include "client/base/types/gGameSysConst.h"
#include "engine/core/Text.h"
#include "engine/text/Utf8.h"

namespace {

bool IsAccountName(const std::string& name) {
    return name.size() >= gGameSysConst::C_MinAccountLen && name.size() <= gGameSysConst::C_MaxAccountLen &&
           std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c); });
}

// Slow on purpose: who gets hold of the digests can't try many passwords on them.
std::string Digest(const std::string& password, const std::string& salt, int rounds) {
    std::string digest(32, 0);
    // The same password, salt and rounds give the same digest again, which Accepts relies on.
    if (PKCS5_PBKDF2_HMAC(password.data(), static_cast<int>(password.size()),
                          reinterpret_cast<const unsigned char*>(salt.data()), static_cast<int>(salt.size()),
                          rounds, EVP_sha256(), static_cast<int>(digest.size()),
                          reinterpret_cast<unsigned char*>(digest.data())) != 1)
        throw std::runtime_error("no digest of a password");
    return digest;
}

// Small letters of the common width; Chinese texts may have wide ones, too.
std::string PlainLetters(std::string_view text) {
    constexpr char32_t kFirstWide = 0xFF01, kLastWide = 0xFF5E;
    std::string plain;
    for (size_t at = 0; at < text.size();) {
        const char32_t one = Utf8::Next(text, at);
        // The wide signs stand in the same order as those from '!' to '~'. Wide G is 0xFF27: 38
        // after the first, and '!' is 33, which makes 71, the common G.
        Utf8::Append(plain, one >= kFirstWide && one <= kLastWide ? one - kFirstWide + '!' : one);
    }
    return Lower(plain);
}

}  // namespace

bool IsReserved(std::string_view name) {
    constexpr std::string_view kWords[] = {"管理员", "系统", "客服", "官方", "混蛋", "白痴", "笨蛋"};
    // Letters next to "gm" make it part of a word: "gm01" is reserved, "sigma" is not. The words
    // above count anywhere in a name.
    static const std::regex kMaster("(^|[^a-z])gm($|[^a-z])");
    const std::string text = PlainLetters(GBig5Fun::ToStringSimplified(name));
    const auto has = [&](std::string_view word) { return text.find(word) != text.npos; };
    return std::regex_search(text, kMaster) || std::ranges::any_of(kWords, has);
}

void Account::SetPassword(const std::string& password, int rounds) {
    salt.resize(16);
    if (RAND_bytes(reinterpret_cast<unsigned char*>(salt.data()), static_cast<int>(salt.size())) != 1)
        throw std::runtime_error("no random numbers");
    digestRounds = rounds;
    digest = Digest(password, salt, rounds);
}

bool Account::Accepts(const std::string& password) const {
    // Without HasPassword an empty digest would be compared over 0 bytes, which counts as equal,
    // and any password would open a resident's account.
    return HasPassword() &&
           CRYPTO_memcmp(Digest(password, salt, digestRounds).data(), digest.data(), digest.size()) == 0;
}

// The pointer holds until the account is removed, since a map doesn't move its entries.
Account* Accounts::Find(const std::string& name) {
    const auto found = m_accounts.find(name);
    return found == m_accounts.end() ? nullptr : &found->second;
}

Account* Accounts::Create(const std::string& name) {
    // The name must be new: for a known one, the line below would yield the existing account, and
    // its id would be overwritten.
    if (!IsAccountName(name) || m_accounts.contains(name)) return nullptr;
    Account& account = m_accounts[name];
    account.id = ++m_lastId;
    account.name = name;
    return &account;
}

Account& Accounts::CreateForResident(int32_t id) {
    // The first number given out is 900001, with the name "#900001".
    if (id == 0) id = ++m_lastResident;
    const std::string name = "#" + std::to_string(id);
    if (m_accounts.contains(name)) throw std::logic_error("there are two residents " + name);
    Account& account = m_accounts[name];
    account.id = id;
    account.name = name;
    return account;
}

// The name is copied because the original lies in the entry that is being erased.
void Accounts::Remove(const Account& account) { m_accounts.erase(std::string(account.name)); }

bool Accounts::IsTaken(const PacketText& characterName) const {
    return std::ranges::any_of(m_accounts, [&](const auto& entry) {
        return std::ranges::any_of(entry.second.characters,
                                   [&](const auto& one) { return one && one->name == characterName; });
    });
}

Accounts::NameResult Accounts::Judge(const PacketText& characterName) const {
    constexpr size_t kLongest = 10;  // bytes
    const std::string text = GBig5Fun::GetString(characterName);
    const bool plain =
        std::ranges::all_of(text, [](unsigned char c) { return c >= 0x80 || std::isalnum(c); });
    // The length is that of the bytes as sent. Five characters of two bytes just fit, though they
    // take 15 in UTF-8.
    if (text.empty() || !plain || characterName.bytes.size() > kLongest || IsReserved(text))
        return kNotAllowed;
    return IsTaken(characterName) ? kTaken : kFree;
}
