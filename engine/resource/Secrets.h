#pragma once
// Seals short texts, such as passwords, so that they can be kept where others may read them. The key lies in
// a file of the data folder that only this user can open.
#include <optional>
#include <string>
#include <string_view>

namespace Secrets {

// Letters, digits and "+/=". The same text gives another one each time. Throws std::runtime_error when there
// can be no key.
std::string Seal(std::string_view text);
// Nothing when it was sealed with another key, or changed since.
std::optional<std::string> Unseal(std::string_view sealed);

}  // namespace Secrets
