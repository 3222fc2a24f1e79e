/*
 * Keeps up to 25 rows and finds a scene's row by arithmetic on its number.
 */
#include "client/base/data/CDupReward.h"

int CDupReward::GetDupRewardNPCNumber(uint16_t scene) const {
    constexpr int kFirstCopy = 61501, kCopies = 10;
    // Ten scenes share a row: 61510 gives row 0, 61511 row 1. A smaller number gets a row past the
    // end.
    const size_t row = scene < kFirstCopy ? dupRewardData.size() : (scene - kFirstCopy) / kCopies;
    return row < dupRewardData.size() ? dupRewardData[row].NPCNumber : 0;
}

void CDupReward::ReadLine(std::string_view line) {
    constexpr size_t kDungeons = 25;
    if (dupRewardData.size() == kDungeons) return;
    const Fields fields = Split(line, ' ');
    dupRewardData.push_back({Needed<int32_t>(fields, 0, INT32_MIN), Needed<int32_t>(fields, 1, INT32_MIN),
                             Needed<int32_t>(fields, 2, INT32_MIN)});
}
