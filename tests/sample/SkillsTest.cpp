#include <gtest/gtest.h>

#include <map>

#include "client/base/data/CSkillDataManager.h"
#include "sample/server/GameServer.h"
#include "tests/Folders.h"

namespace {

// The keys of the five trees follow one another; a player has one of them, and may learn all the others.
TEST(Skills, ThatOnePlayerMayLearnDifferInTheirPictures) {
    constexpr int kTrees = 5, kFirstOfTrees = 101, kOnTree = 18, kMostKeys = 500;
    World world;
    GameServer server{{.files = BuildPath("world/served")}};
    const auto& skills = server.Table<CSkillDataManager>();
    for (int tree = 0; tree < kTrees; ++tree) {
        std::map<int, int> shown{{skills.GetSkillIcon(10001), 10001}, {skills.GetSkillIcon(60021), 60021}};
        for (int key = 1; key <= kMostKeys; ++key) {
            const int place = key - kFirstOfTrees, skill = skills.FindIdByKey(key);
            if (skill == 0 || (place >= 0 && place < kTrees * kOnTree && place / kOnTree != tree)) continue;
            const auto [other, isNew] = shown.emplace(skills.GetSkillIcon(skill), skill);
            EXPECT_TRUE(isNew) << skill << " looks like " << other->second;
        }
    }
}

}  // namespace
