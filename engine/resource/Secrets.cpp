/*
 * Encrypts short texts with a key from the data folder and writes the result as base64. Seal makes
 * the key if there is none, while Unseal only reads it and gives nothing without one. Both rely on
 * the same layout of nonce, tag and cipher text, so a change to one needs the same change in the
 * other, and makes texts that were sealed before unreadable.
 */
#include "engine/resource/Secrets.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>
#include <stdexcept>

#include "engine/resource/Files.h"

namespace {

// AES-256 in Galois/counter mode. A sealed text is the nonce, the tag and the cipher text.
constexpr size_t kKey = 32, kNonce = 12, kTag = 16;
// Limits the base64 text. Seal takes at most half as many bytes: 32768 and the 28 in front make
// 43728 letters, which still fit.
constexpr size_t kLongest = 1 << 16;
using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

std::string KeyFile() { return Files::DataFolder() + "/key"; }

Bytes RandomBytes(size_t count) {
    Bytes bytes(count);
    if (RAND_bytes(bytes.data(), static_cast<int>(count)) != 1) throw std::runtime_error("no random numbers");
    return bytes;
}

std::optional<Bytes> Key() {
    auto key = Files::Read(KeyFile());
    // A key of the wrong length counts as missing, so the next Seal replaces it.
    if (key && key->size() != kKey) key.reset();
    return key;
}

// Clients that start for the first time at the same moment get the same one.
Bytes KeyOrNewOne() {
    const Files::Turn turn(KeyFile());
    if (auto key = Key()) return *key;
    Bytes key = RandomBytes(kKey);
    // Without a stored key the sealed text could not be opened again, so failing here comes before
    // any sealing.
    if (!Files::Write(KeyFile(), key)) throw std::runtime_error("no key for secrets");
    return key;
}

std::string ToText(const Bytes& bytes) {
    // Each 3 bytes begun become 4 letters, and EVP_EncodeBlock adds a zero byte, hence the 1. For
    // 28 bytes there is room for 41, and 40 are kept.
    std::string text(4 * ((bytes.size() + 2) / 3) + 1, 0);
    const int length = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), bytes.data(),
                                       static_cast<int>(bytes.size()));
    text.resize(static_cast<size_t>(length));
    return text;
}

Bytes FromText(std::string_view text) {
    if (text.empty() || text.size() % 4 != 0 || text.size() > kLongest) return {};
    Bytes bytes(text.size() / 4 * 3);
    if (EVP_DecodeBlock(bytes.data(), reinterpret_cast<const unsigned char*>(text.data()),
                        static_cast<int>(text.size())) < 0)
        return {};
    // EVP_DecodeBlock counts the padding as zero bytes. Forty letters that end with "==" give 30
    // bytes, of which 28 are real.
    bytes.resize(bytes.size() - static_cast<size_t>(text.ends_with("==") ? 2 : text.ends_with('=')));
    return bytes;
}

}  // namespace

std::string Secrets::Seal(std::string_view text) {
    if (text.size() > kLongest / 2) throw std::length_error("too long for a secret");
    const Bytes key = KeyOrNewOne();
    // GCM must not see the same nonce twice under one key, so each call draws a new one. Resizing
    // keeps it in front; a text of 5 bytes then takes 12 + 16 + 5 = 33.
    Bytes sealed = RandomBytes(kNonce);
    sealed.resize(kNonce + kTag + text.size());
    const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int written = 0, rest = 0;
    unsigned char* const output = sealed.data() + kNonce + kTag;
    if (!cipher ||
        EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, key.data(), sealed.data()) != 1 ||
        EVP_EncryptUpdate(cipher.get(), output, &written, reinterpret_cast<const unsigned char*>(text.data()),
                          static_cast<int>(text.size())) != 1 ||
        EVP_EncryptFinal_ex(cipher.get(), output + written, &rest) != 1 ||
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, kTag, sealed.data() + kNonce) != 1)
        throw std::runtime_error("a secret can't be sealed");
    return ToText(sealed);
}

std::optional<std::string> Secrets::Unseal(std::string_view text) {
    const auto key = Key();
    Bytes sealed = FromText(text);
    // Also keeps the subtraction below from wrapping around when the text is too short.
    if (!key || sealed.size() < kNonce + kTag) return std::nullopt;
    std::string opened(sealed.size() - kNonce - kTag, 0);
    auto* const output = reinterpret_cast<unsigned char*>(opened.data());
    const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int written = 0, rest = 0;
    // The tag has to be set before the final step, which compares it. What Update has written
    // until then is unverified and must not be returned.
    if (!cipher ||
        EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, key->data(), sealed.data()) != 1 ||
        EVP_DecryptUpdate(cipher.get(), output, &written, sealed.data() + kNonce + kTag,
                          static_cast<int>(opened.size())) != 1 ||
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, kTag, sealed.data() + kNonce) != 1 ||
        EVP_DecryptFinal_ex(cipher.get(), output + written, &rest) != 1)
        return std::nullopt;
    return opened;
}
