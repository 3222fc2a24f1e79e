// Events from their text to what the server sends, and the sample world's own.
#include "client/base/data/events/CEveDataManager.h"
#include "client/base/data/events/SceneEvents.h"
#include "sample/pack/Events.h"
#include "sample/pack/TablesSource.h"
#include "sample/server/Events.h"
#include "sample/server/Ground.h"
#include "sample/server/Missions.h"
#include "sample/server/Things.h"
#include "tests/sample/WorldTest.h"

namespace {

using testing::HasSubstr;

TEST(EventSources, MistakesNameTheirLine) {
    const std::string head = "scene 青禾鎮\nperson 禾爺爺 at 1,1\n";
    const std::pair<std::string, std::string> cases[] = {
        {"person 沒有人 at 1,1", "a.txt:3: there is no \"沒有人\""},
        {"person 鐵蘭", "a.txt:3: no line says where"},
        {"person 禾爺爺 at 2,2", "a.txt:3: \"禾爺爺\" has a place already"},
        {"  on tap\n    say \"open", "a.txt:4: a text lacks"},
        {"  on tap\n     stop\n    stop", "a.txt:5: is indented"},
        {"  on tap\n    dance", "a.txt:4: there is no step"},
        {"  on tap\n    say 鐵蘭 \"hi\"", "a.txt:4: nobody in this scene"},
        {"  on tap if mission 失物日記 2\n    stop", "a.txt:3: one of these must follow"},
        {"  on tap\n    go 星落湖 1,1\n    stop", "a.txt:5: would never happen"},
        {"  greets \"hi\"\n  on tap\n    stop", "no condition either"},
        {"  offers \"tea\"", "a.txt:3: who offers"},
        {"  on tap\n    ask \"?\"\n      yes\n      choice \"a\"", "a.txt:4: a question has"},
    };
    for (const auto& [lines, message] : cases) {
        const TestFolder folder;
        folder.Write("a.txt", head + lines);
        TablesSource tables(ProjectPath("sample/content/tables"));
        EXPECT_THAT([&] { MakeEvents(folder.Path(), tables); },
                    testing::ThrowsMessage<Mistake>(HasSubstr(message)))
            << lines;
    }
}

class Events : public WorldTest {
protected:
    bool Talk(const std::string& person, const std::string& says) {
        return Follow("until shown Map/@" + person + "\nwait 1\ntap Map/@" + person +
                      "\nuntil says se_TalkMsgFormPlus " + says);
    }
};

TEST_F(Events, NameOnlyActionsThatAFeatureHas) {
    ASSERT_TRUE(Enter());
    EXPECT_THAT(UnknownEventActions(Me().server), testing::IsEmpty());
}

TEST_F(Events, NoDoorLeadsIntoAnother) {
    ASSERT_TRUE(Enter());
    const auto& archive = Me().server.Table<CEveDataManager>();
    const auto eventsOf = [&](uint16_t scene) {
        return SceneEvents::From(archive.ReadEve(*archive.FindOne(scene)).value(),
                                 [](auto) { return false; });
    };
    int links = 0;
    for (const auto& [scene, block] : archive.EveMrgList())
        for (const auto& [slot, to] : eventsOf(scene).SceneInfoArray) {
            if (!archive.FindOne(to.EveFileName)) continue;  // a house
            const TPoint place{to.PlayerAppearX, to.PlayerAppearY};
            for (const auto& [other, door] : eventsOf(to.EveFileName).DoorArray)
                EXPECT_FALSE(door.Contains(place.ToV2())) << scene << " to " << to.EveFileName;
            ++links;
        }
    EXPECT_GE(links, 10);
}

TEST_F(Events, AFullBagLosesNoReward) {
    ASSERT_TRUE(Enter());
    SetMissionStep(Me(), 500, 3);
    Take(Me(), 33003, CountOf(Me(), 33003));
    Give(Me(), 30001, 4, Giving::Silent);
    while (Give(Me(), 33002, kMostInStack, Giving::Silent)) {
    }
    ASSERT_TRUE(
        Follow("server goto 101 1440 1190\nuntil shown Map/@磨坊老白\nwait 1\ntap Map/@磨坊老白\nuntil told "
               "背包放不下\nuntil event-over"));
    EXPECT_EQ(std::pair(CountOf(Me(), 30001), MissionStep(Me(), 500)), std::pair(4, 3));

    Take(Me(), 33002, 2 * kMostInStack);
    ASSERT_TRUE(Talk("磨坊老白", "转起来了"));
    EXPECT_EQ(std::pair(CountOf(Me(), 30001), CountOf(Me(), 33003)), std::pair(1, 2));
    EXPECT_TRUE(IsMissionDone(Me(), 501));
}

TEST_F(Events, WhatIsGivenTogetherComesWholeOrNotAtAll) {
    constexpr uint16_t kHourglass = 35700, kWhetstone = 35701, kTea = 33002;
    ASSERT_TRUE(Enter());
    while (Give(Me(), kTea, kMostInStack, Giving::Silent)) {
    }
    Take(Me(), kTea, kMostInStack);  // the hourglass would fit, and the whetstones no longer
    ASSERT_TRUE(Follow("server goto 103 520 600") && Talk("守林人老松", "这片空地"));
    ASSERT_TRUE(Follow("tap se_TalkMsgFormPlus\nuntil told 背包放不下\nuntil event-over"));
    EXPECT_EQ(CountOf(Me(), kHourglass), 0);

    Take(Me(), kTea, kMostInStack);
    ASSERT_TRUE(Talk("守林人老松", "这片空地") && Follow("tap se_TalkMsgFormPlus\nuntil event-over"));
    EXPECT_EQ(std::pair(CountOf(Me(), kHourglass), CountOf(Me(), kWhetstone)), std::pair(1, 3));

    Take(Me(), kHourglass);  // another one, but no more presents
    ASSERT_TRUE(Talk("守林人老松", "再给你一个") && Follow("tap se_TalkMsgFormPlus\nuntil event-over"));
    EXPECT_EQ(std::pair(CountOf(Me(), kHourglass), CountOf(Me(), kWhetstone)), std::pair(1, 3));
}

TEST_F(Events, WhatIsEarnedWaitsAtTheFeetOfWhoseBagIsFull) {
    constexpr uint16_t kCake = 33003, kTea = 33002;
    ASSERT_TRUE(Enter());
    Take(Me(), kCake, CountOf(Me(), kCake));
    while (Give(Me(), kTea, kMostInStack, Giving::Silent)) {
    }
    GiveOrDrop(Me(), {kCake, 2});
    ASSERT_TRUE(Follow("until told 背包没有空位"));
    EXPECT_EQ(CountOf(Me(), kCake), 0);
    Take(Me(), kTea, kMostInStack);
    ASSERT_TRUE(Follow("server ask 23 2 i:1\nwait 1"));
    EXPECT_EQ(CountOf(Me(), kCake), 2);
}

TEST_F(Events, BeingTakenAwayEndsTheEvent) {
    ASSERT_TRUE(Enter() && Follow("server goto 101 960 800") && Talk("禾爷爷", "欢迎"));
    EXPECT_TRUE(Follow("server goto 104 380 580\nuntil event-over\nuntil gone se_TalkMsgFormPlus"));
    EXPECT_TRUE(Talk("钓鱼阿渡", "鱼在听"));
}

}  // namespace
