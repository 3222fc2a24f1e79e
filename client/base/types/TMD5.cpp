/*
 * Hashes the bytes in one call and writes the digest as text, two digits a byte.
 */
#include "client/base/types/TMD5.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <span>
#include <stdexcept>

std::string TMD5::ToMD5(std::string_view bytes) {
    // Has room for the largest digest of OpenSSL; size tells how much of it is filled.
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr))
        throw std::runtime_error("the system has no MD5");
    std::string text;
    // The padding keeps leading zeros: 10 becomes "0A".
    for (const unsigned char byte : std::span(digest, size)) text += fmt::format("{:02X}", byte);
    return text;
}
