#pragma once
// The file in which a character's replays are kept; docs/replays.md tells its layout.
#include <optional>
#include <string>
#include <string_view>

#include "client/fight/replay/CFightReviewData.h"

namespace ReplayFile {

// Of one fight. The file of all twenty can then be read again.
inline constexpr size_t kMostMessages = 20000, kMostBytes = 3 << 20;

std::string Encode(const std::vector<CFightReviewData>& fights);
std::optional<std::vector<CFightReviewData>> Decode(std::string_view file);  // nothing unless all is sound

// A file that is there but can't be read gets another name, so that saving doesn't destroy it.
std::vector<CFightReviewData> Load(const std::string& path);

}  // namespace ReplayFile
