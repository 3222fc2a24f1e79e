// Events from their text to what the server sends, and the sample world's own.
#include "client/base/data/events/CEveDataManager.h"
#include "client/base/data/events/SceneEvents.h"
#include "client/base/rules/MapRules.h"
#include "client/map/COneGroundData.h"
#include "sample/pack/Events.h"
#include "sample/pack/TablesSource.h"
#include "sample/server/events/Events.h"
#include "sample/server/events/Missions.h"
#include "sample/server/items/Ground.h"
#include "sample/server/items/Things.h"
#include "tests/sample/WorldTest.h"

namespace {

using testing::HasSubstr;

TEST(EventSources, MistakesNameTheirLine) {
    const std::string head = "scene 青禾鎮\nperson 禾爺爺 at 1,1\n";
    const std::pair<std::string, std::string> cases[] = {
        {"person 沒有人 at 1,1", "a.txt:3: there is no \"沒有人\""},
        {"person 鐵蘭", "a.txt:3: no line says where the person \"鐵蘭\" is"},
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
        // A new folder for each case, so that its a.txt is the only source and no earlier mistake
        // is found instead.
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
    const std::map<uint16_t, SceneEvents>& Scenes() {
        // Read once and kept for the test. It needs a player on the server, so Enter has to come
        // first.
        if (!m_scenes.empty()) return m_scenes;
        const auto& archive = Me().server.Table<CEveDataManager>();
        for (const auto& [scene, block] : archive.EveMrgList())
            m_scenes[scene] = SceneEvents::From(archive.ReadEve(*archive.FindOne(scene)).value(),
                                                [](auto) { return false; });
        return m_scenes;
    }
    // The middles of all blocks to which one can walk from there.
    std::vector<Vec2> Reached(uint16_t scene, TPoint from) {
        const auto& archive = Me().server.Table<CEveDataManager>();
        const int map = archive.ReadEve(*archive.FindOne(scene))->MapNo;
        BlockGrid blocks =
            COneGroundData::LoadGround(*server.files.Data(fmt::format("Map/{}.map", map)))->arybyTempBlock;
        // A flood fill with a stack of its own. It begins at the block under the given point, and
        // if that one is blocked or off the map, nothing is reached.
        std::vector<TPoint> open{gGameRuleFunc::MapToBlockPos(from.ToV2())};
        std::vector<Vec2> places;
        while (!open.empty()) {
            const auto [x, y] = open.back();
            open.pop_back();
            // Neighbours are pushed unchecked, so this test also guards against blocks beyond the
            // edge and has to ask Has before IsBlocked.
            if (!blocks.Has({x, y}) || blocks.IsBlocked({x, y}, E_TrafficWay::None)) continue;
            // Counts as blocked for somebody on foot. Without that mark two neighbours would push
            // each other for ever.
            blocks.Set({x, y}, E_Block::Land);  // not again
            const Vec2 middle = gGameRuleFunc::BlockToMapPos(TPoint{x, y}, true);
            // The events give y as a positive number, so the sign is dropped to make the two
            // comparable.
            places.push_back({middle.x, std::abs(middle.y)});
            open.insert(open.end(), {{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}});
        }
        return places;
    }
    // Returns with the talk still open at the expected words. What closes it or goes on is up to
    // the caller.
    bool Talk(const std::string& person, const std::string& says) {
        return Follow("until shown Map/@" + person + "\nwait 1\ntap Map/@" + person +
                      "\nuntil says se_TalkMsgFormPlus " + says);
    }

private:
    std::map<uint16_t, SceneEvents> m_scenes;
};

TEST_F(Events, NameOnlyActionsThatAFeatureHas) {
    ASSERT_TRUE(Enter());
    EXPECT_THAT(UnknownEventActions(Me().server), testing::IsEmpty());
}

TEST_F(Events, NoDoorLeadsIntoAnother) {
    ASSERT_TRUE(Enter());
    int links = 0;
    for (const auto& [scene, events] : Scenes())
        for (const auto& [slot, to] : events.SceneInfoArray) {
            // The scenes on the list are those with events of their own; a target without any has
            // no doors to compare with.
            if (!Scenes().contains(to.EveFileName)) continue;  // a house
            // Whoever arrives inside a door's zone would be sent on at once, perhaps straight
            // back.
            const TPoint place{to.PlayerAppearX, to.PlayerAppearY};
            for (const auto& [other, door] : Scenes().at(to.EveFileName).DoorArray)
                EXPECT_FALSE(door.Contains(place.ToV2())) << scene << " to " << to.EveFileName;
            ++links;
        }
    // Keeps the test from passing merely because no links were found.
    EXPECT_GE(links, 10);
}

// What stands on a map closes the ground that it hides, too.
TEST_F(Events, EverybodyAndEveryDoorIsWithinReachOfWhereOneArrives) {
    ASSERT_TRUE(Enter());
    for (const auto& [from, events] : Scenes())
        for (const auto& [slot, to] : events.SceneInfoArray) {
            if (!Scenes().contains(to.EveFileName)) continue;
            SCOPED_TRACE(fmt::format("{} to {}", from, to.EveFileName));
            const SceneEvents& there = Scenes().at(to.EveFileName);
            // Worked out anew for each link, as two ways into the same scene may arrive on
            // different sides of an obstacle.
            const auto places = Reached(to.EveFileName, {to.PlayerAppearX, to.PlayerAppearY});
            // People and things may stand on closed ground themselves, so it is enough to get
            // near: within 60 of a person and 30 of a thing. For doors and zones a reachable
            // block's middle has to lie inside.
            const auto isNear = [&](TPoint goal, float distance) {
                return std::ranges::any_of(
                    places, [&](Vec2 place) { return (place - goal.ToV2()).Length() < distance; });
            };
            // Entries without an NPCID are empty places and pass.
            for (const TRole& person : there.NPCArray)
                EXPECT_TRUE(!person.NPCID || isNear({person.RoleBasisX, person.RoleBasisY}, 60))
                    << person.NPCID;
            for (const auto& [place, thing] : there.GoodsArray)
                EXPECT_TRUE(isNear({thing.PosX, thing.PosY}, 30)) << thing.DBID;
            const auto isOpen = [&](const TZone& zone) {
                return std::ranges::any_of(places, [&](Vec2 place) { return zone.Contains(place); });
            };
            for (const auto& [number, door] : there.DoorArray) EXPECT_TRUE(isOpen(door)) << "door " << number;
            for (const auto& [number, zone] : there.MineArray) EXPECT_TRUE(isOpen(zone)) << "zone " << number;
        }
}

TEST_F(Events, AFullBagLosesNoReward) {
    ASSERT_TRUE(Enter());
    SetMissionStep(Me(), 500, 3);
    // None may be left over: a started stack would have room for the reward even in a full bag,
    // and the count of 2 below has to be the reward alone.
    Take(Me(), 33003, CountOf(Me(), 33003));
    Give(Me(), 30001, 4, Giving::Silent);
    // Gives whole stacks until one is refused. The four pieces above had to come before, since
    // nothing fits afterwards.
    while (Give(Me(), 33002, kMostInStack, Giving::Silent)) {
    }
    ASSERT_TRUE(
        Follow("server goto 101 1440 1190\nuntil shown Map/@磨坊老白\nwait 1\ntap Map/@磨坊老白\nuntil told "
               "背包放不下\nuntil event-over"));
    // The refusal takes nothing and leaves the mission at its step, so the same talk can be had
    // again.
    EXPECT_EQ(std::pair(CountOf(Me(), 30001), MissionStep(Me(), 500)), std::pair(4, 3));

    // With two stacks gone the exchange goes through: three of the four pieces are handed over and
    // two of the reward come back.
    Take(Me(), 33002, 2 * kMostInStack);
    ASSERT_TRUE(Talk("磨坊老白", "木头正好"));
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
    // The first present would have fitted into the one free place. That it is missing shows that
    // room for all is checked before anything is given.
    EXPECT_EQ(CountOf(Me(), kHourglass), 0);

    // The second free place makes the difference: now one hourglass and three whetstones come
    // together.
    Take(Me(), kTea, kMostInStack);
    ASSERT_TRUE(Talk("守林人老松", "这片空地") && Follow("tap se_TalkMsgFormPlus\nuntil event-over"));
    EXPECT_EQ(std::pair(CountOf(Me(), kHourglass), CountOf(Me(), kWhetstone)), std::pair(1, 3));

    Take(Me(), kHourglass);  // another one, but no more presents
    ASSERT_TRUE(Talk("守林人老松", "再给你一个") && Follow("tap se_TalkMsgFormPlus\nuntil event-over"));
    // The whetstones stay at three, so only the lost hourglass is replaced and the presents aren't
    // given twice.
    EXPECT_EQ(std::pair(CountOf(Me(), kHourglass), CountOf(Me(), kWhetstone)), std::pair(1, 3));
}

TEST_F(Events, WhatIsEarnedWaitsAtTheFeetOfWhoseBagIsFull) {
    constexpr uint16_t kCake = 33003, kTea = 33002;
    ASSERT_TRUE(Enter());
    // A started stack would take the two cakes even when no place is free, and nothing would fall
    // to the ground.
    Take(Me(), kCake, CountOf(Me(), kCake));
    while (Give(Me(), kTea, kMostInStack, Giving::Silent)) {
    }
    GiveOrDrop(Me(), {kCake, 2});
    ASSERT_TRUE(Follow("until told 背包的空位不够"));
    EXPECT_EQ(CountOf(Me(), kCake), 0);
    // The cakes don't come by themselves once there is room; they are asked for from the ground.
    Take(Me(), kTea, kMostInStack);
    ASSERT_TRUE(Follow("server ask 23 2 i:1\nwait 1"));
    EXPECT_EQ(CountOf(Me(), kCake), 2);
}

TEST_F(Events, PlantsArePickedFromBehindOneselfAndOnesPet) {
    ASSERT_TRUE(Enter());
    // The count has to go from 1 to 2, so each of the two taps must pick a plant of its own.
    EXPECT_TRUE(Follow(
        "server goto 103 720 605\nuntil scene 103\nwait 1\ntap map:720,590\nuntil server holds 30712 1\n"
        "server goto 103 585 660\nwait 1\ntap map:620,610\nuntil server holds 30712 2"));
}

TEST_F(Events, AnErrandKeepsNobodyFromTheRodOrTheStar) {
    ASSERT_TRUE(Enter());
    // At this step the errand has its own words for the visitor. Closing them must still lead to
    // the choice with the rod.
    SetMissionStep(Me(), 502, 1);
    ASSERT_TRUE(Follow("server goto 104 410 550") && Talk("钓鱼阿渡", "青草茶换"));
    ASSERT_TRUE(
        Follow("tap Btn_Close_1\nuntil says se_TalkMsgFormPlus 借我一根钓竿\n"
               "tap btn_cancel_1\nuntil event-over"));
    // The errand stays open while the story reaches the step for which the three plants are
    // needed; its talk has to come through all the same.
    SetMissionStep(Me(), 7100, 5);
    Give(Me(), 30712, 3);
    EXPECT_TRUE(Talk("钓鱼阿渡", "等天黑"));
}

TEST_F(Events, TheStoryKeepsNobodyFromTheShopOrTheRod) {
    ASSERT_TRUE(Enter());
    // One case for each step at which the story speaks first: where to go, whom to ask, the
    // story's words, how to get past them and the everyday offer that must follow. The loop below
    // unpacks the fields in this order.
    const struct {
        int step;
        const char *place, *person, *says, *then, *offers;
    } cases[] = {{2, "101 460 690", "铁兰", "连锤子都", "tap Btn_Close_1\nread 再饿一会儿", "买装备"},
                 {4, "101 460 690", "铁兰", "我的盒饭呢", "tap se_TalkMsgFormPlus", "买装备"},
                 {5, "104 410 550", "钓鱼阿渡", "没有灯芯", "tap se_TalkMsgFormPlus", "借我一根钓竿"}};
    for (const auto& [step, place, person, says, then, offers] : cases) {
        SetMissionStep(Me(), 7100, step);
        ASSERT_TRUE(Follow(fmt::format("server goto {}", place)) && Talk(person, says));
        EXPECT_TRUE(Follow(fmt::format("{}\nuntil says se_TalkMsgFormPlus {}", then, offers)));
    }
}

TEST_F(Events, WhoHasMislaidTheLunchGetsAnother) {
    ASSERT_TRUE(Enter());
    // The step is set directly and no lunch is given with it, which is the state of somebody who
    // has lost it.
    SetMissionStep(Me(), 7100, 4);
    ASSERT_TRUE(Follow("server goto 101 460 690") && Talk("铁兰", "我的盒饭呢"));
    ASSERT_TRUE(Follow("server goto 102 410 470") && Talk("圆婶", "多做了一份"));
    // Only a second visit with the new lunch takes the story on, to step 5.
    ASSERT_TRUE(Follow("server goto 101 460 690") && Talk("铁兰", "灯好了"));
    EXPECT_EQ(MissionStep(Me(), 7100), 5);
}

TEST_F(Events, FriendsSeeEachOtherAtTheQuiz) {
    ASSERT_TRUE(Enter() && EnterOther("rich"));
    // They begin one after the other, so the second has to find the first there already, and the
    // form of the first has to take in somebody who comes later.
    EXPECT_TRUE(Follow(R"(
        server goto 108 600 1060
        server as 金穗 goto 108 640 1060
        wait 2
        tap Map/@考官阿墨
        until says se_TalkMsgFormPlus 开始答题
        tap text:se_TalkMsgFormPlus:开始答题
        other tap Map/@考官阿墨
        other until says se_TalkMsgFormPlus 开始答题
        other tap text:se_TalkMsgFormPlus:开始答题
        other until says Form_Conundrum 小满
        until says Form_Conundrum 金穗 20)"));
}

TEST_F(Events, BeingTakenAwayEndsTheEvent) {
    ASSERT_TRUE(Enter() && Follow("server goto 101 960 800") && Talk("禾爷爷", "欢迎"));
    // The server moves the player in the middle of a talk. The form has to go as well, and the
    // talk that follows shows that no event is left hanging.
    EXPECT_TRUE(Follow("server goto 104 380 580\nuntil event-over\nuntil gone se_TalkMsgFormPlus"));
    EXPECT_TRUE(Talk("钓鱼阿渡", "鱼在听"));
}

}  // namespace
