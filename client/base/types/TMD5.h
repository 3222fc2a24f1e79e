#pragma once
// The digest with which the game's web pages want to see their requests signed.
#include <string>
#include <string_view>

namespace TMD5 {

std::string ToMD5(std::string_view bytes);  // 32 hexadecimal digits in capitals

}  // namespace TMD5
