/*
 * Checks that iteration follows the order in which keys were inserted, through overwriting,
 * erasing and copying.
 */
#include <gmock/gmock.h>

#include "engine/core/OrderedMap.h"

using testing::ElementsAre;
using testing::Pair;

TEST(OrderedMap, KeepsTheOrderOfInsertionThroughErasingAndCopying) {
    OrderedMap<int, std::string> map;
    for (const int key : {9, 2, 5}) map[key] = std::to_string(key);
    map[9] = "again";
    EXPECT_FALSE(map.try_emplace(5, "ignored").second);
    EXPECT_TRUE(map.erase(2));
    // An erased key goes to the end when it comes back, while the overwritten 9 kept its place.
    map[2] = "last";

    OrderedMap<int, std::string> copy;
    copy = map;
    map.clear();
    EXPECT_THAT(copy, ElementsAre(Pair(9, "again"), Pair(5, "5"), Pair(2, "last")));
    EXPECT_EQ(copy.at(5), "5");
    EXPECT_THROW(map.at(5), std::out_of_range);
}
