/*
 * Encrypts and decrypts short texts with OpenSSL, writing the bytes as hexadecimal digits or
 * Base64. The four public functions only convert between text and bytes; Cipher does the work in
 * both directions and reads key and vector from the settings at each call. Failures travel as
 * std::runtime_error up to OrEmpty, which turns them into a warning and an empty text.
 */
#include "client/base/types/DesTexts.h"

#include <openssl/evp.h>

#include <charconv>
#include <memory>

#include "engine/core/Log.h"
#include "engine/resource/Config.h"
#include "engine/text/Utf8.h"

namespace {

// In bytes; key and vector have this length too.
constexpr size_t kBlock = 8;

unsigned char* Raw(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

std::string Cipher(std::string in, bool encrypt) {
    const std::string key = Config::Text("des.key");
    std::string vector = Config::Text("des.iv");
    if (key.size() != kBlock || vector.size() != kBlock)
        throw std::runtime_error("des.key and des.iv need 8 characters each");
    // Triple DES encrypts, decrypts and encrypts again. With equal keys the second step undoes the
    // first, and one encryption remains.
    std::string thrice = key + key + key;  // so triple DES is single DES, which the library has put away
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  EVP_CIPHER_CTX_free);
    // Padding adds 1 to 8 bytes: 5 bytes become 8, and 8 become 16.
    std::string out(in.size() + kBlock, '\0');
    int first = 0, last = 0;
    // The order matters: the last call adds the padding or checks and removes it, and writes
    // behind what the update wrote. When decrypting, it fails on a length that isn't a multiple of
    // 8.
    if (!context ||
        !EVP_CipherInit_ex(context.get(), EVP_des_ede3_cbc(), nullptr, Raw(thrice), Raw(vector), encrypt) ||
        !EVP_CipherUpdate(context.get(), Raw(out), &first, Raw(in), static_cast<int>(in.size())) ||
        !EVP_CipherFinal_ex(context.get(), Raw(out) + first, &last))
        throw std::runtime_error("the text wasn't encrypted with this key");
    out.resize(first + last);
    return out;
}

// Catches std::runtime_error and what derives from it; other exceptions pass through.
template <class Work>
std::string OrEmpty(Work work) try {
    return work();
} catch (const std::runtime_error& error) {
    Log::Warning("DES", "{}", error.what());
    return {};
}

// Each character beyond ASCII becomes one question mark, however many bytes it had.
std::string Ascii(std::string_view text) {
    std::string ascii;
    for (size_t at = 0; at < text.size();) {
        const char32_t character = Utf8::Next(text, at);
        ascii += character < 0x80 ? static_cast<char>(character) : '?';
    }
    return ascii;
}

}  // namespace

std::string g_Func::EncryptDES(std::string_view text) {
    return OrEmpty([&] {
        std::string digits;
        // The byte must be unsigned, or values from 0x80 on would be printed as negative numbers.
        for (const unsigned char byte : Cipher(Ascii(text), true)) digits += fmt::format("{:02X}", byte);
        return digits;
    });
}

std::string g_Func::DecryptDES(std::string_view digits) {
    return OrEmpty([&] {
        // Two digits make a byte. A pair such as "4G" stops the parsing early and throws.
        std::string bytes(digits.size() / 2, '\0');
        for (size_t i = 0; i < bytes.size(); ++i)
            if (const char* pair = &digits[2 * i];
                std::from_chars(pair, pair + 2, Raw(bytes)[i], 16).ptr != pair + 2)
                throw std::runtime_error("the text isn't hexadecimal");
        return Ascii(Cipher(std::move(bytes), false));
    });
}

// Unlike EncryptDES, it encrypts the bytes of the text as they are, so characters beyond ASCII
// survive.
std::string g_Func::EncryptDESBase64(std::string_view text) {
    return OrEmpty([&] {
        // Three bytes become four characters, rounded up, and EVP_EncodeBlock adds a terminator: 8
        // bytes need 12 + 1.
        std::string bytes = Cipher(std::string(text), true), base64((bytes.size() + 2) / 3 * 4 + 1, '\0');
        base64.resize(EVP_EncodeBlock(Raw(base64), Raw(bytes), static_cast<int>(bytes.size())));
        return base64;
    });
}

std::string g_Func::DecryptDESBase64(std::string_view base64) {
    return OrEmpty([&] {
        std::string in(base64), bytes(in.size(), '\0');
        const int size = EVP_DecodeBlock(Raw(bytes), Raw(in), static_cast<int>(in.size()));
        if (size < 0) throw std::runtime_error("the text isn't Base64");
        // 12 characters decode to 9 bytes, which are cut to 8. The test for a negative size must
        // come first, as the division is unsigned.
        bytes.resize(size / kBlock * kBlock);  // without the zeros that stand for its padding
        return Cipher(std::move(bytes), false);
    });
}
