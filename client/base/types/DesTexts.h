#pragma once
// DES (CBC, PKCS #7) for services that speak it; it keeps nothing secret today, see Secrets.h for that. Key
// and vector are the settings "des.key" and "des.iv". What goes wrong gives a warning and an empty text.
#include <string>
#include <string_view>

namespace g_Func {

std::string EncryptDES(std::string_view text);  // as ASCII, into hexadecimal digits
std::string DecryptDES(std::string_view digits);
std::string EncryptDESBase64(std::string_view text);
std::string DecryptDESBase64(std::string_view base64);

}  // namespace g_Func
