// The whole client on the sample's maps, also when their files are no good.
#include "client/base/app/QZ.h"
#include "client/base/net/PacketWriter.h"
#include "client/chars/Cplayer.h"
#include "client/chars/TMapNpc.h"
#include "client/events/NowScene.h"
#include "client/map/CMap.h"
#include "engine/app/Target.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "tests/engine/ZipFile.h"
#include "tests/sample/OwnWorld.h"
#include "tests/sample/WorldTest.h"

namespace {

// OwnWorld comes first among the bases, so its folder of links is there before WorldTest is given
// the path, and goes after it.
class Maps : protected OwnWorld, public WorldTest {
protected:
    // No checksum shields the client from what a test serves.
    Maps() : WorldTest(m_links.Path()) {
        // The link is removed before the file is written. Writing through it would change the
        // packed world that the other tests share.
        const std::string versions = "served/Android/Data/PackagesVersion.txt";
        std::filesystem::remove(m_links.Path(versions));
        m_links.Write(versions, "103.map;1");
    }
    // Takes the link away and leaves the packed file itself alone.
    void Remove(const std::string& file) {
        std::filesystem::remove(m_links.Path("served/Android/" + file + ".bundle"));
    }
    // Replaces the map's bundle by one with a single entry. The entry may bear another name than
    // the map, which is how a bundle without the map is made.
    void ServeMap(const std::string& entry, const std::string& bytes) {
        Remove("Data/Map/103.map");
        m_links.Write("served/Android/Data/Map/103.map.bundle", MakeZip({{entry, bytes}}));
    }
    void ExpectToBeToldAndLedOut() {
        EXPECT_TRUE(
            Follow("server goto 103 700 640\nuntil says Form_WarningMsg 没有下载成功\ntap Btn_Confirm\n"
                   "until shown UI_Login"));
    }
};

TEST_F(Maps, AMissingFileCallsTheChangeOff) {
    ASSERT_TRUE(Enter());
    Remove("Data/Map/103.map");
    ExpectToBeToldAndLedOut();
}

TEST_F(Maps, ABundleWithoutTheMapCallsTheChangeOff) {
    ASSERT_TRUE(Enter());
    ServeMap("other.map", "x");
    ExpectToBeToldAndLedOut();
}

TEST_F(Maps, EachVisitFetchesTheFileAnewAndACutOneIsRefused) {
    ASSERT_TRUE(Enter());
    // The first visit succeeds with the whole file. If the client kept that one, the cut file
    // served afterwards would go unnoticed.
    ASSERT_TRUE(
        Follow("server goto 103 700 640\nuntil scene 103\nserver goto 101 1010 1020\nuntil scene 101"));
    const auto whole = server.files.Data("Map/103.map").value();
    // The zip around the 500 bytes is whole, so it is the map inside that has to be found too
    // short.
    ServeMap("103.map", {whole.begin(), whole.begin() + 500});
    ExpectToBeToldAndLedOut();
}

TEST_F(Maps, WhatBeginsBeforeTheMapIsThereWaitsForIt) {
    ASSERT_TRUE(Enter());
    // While the servers are frozen the change of map, the fight and the new place pile up, and
    // they reach the client together. It has to end at 720,640, which the last message names, not
    // at 700,640 from the first.
    EXPECT_TRUE(
        Follow("servers freeze\nserver goto 103 700 640\nserver fight 12001\n"
               "server send 12 id:小滿 w:103 w:720 w:640\nservers wake\nuntil scene 103\nuntil shown "
               "Panel_FightChoose\nexpect at 720,640"));
}

TEST_F(Maps, OneWalksOnWithoutPicturesAndFromOutsideTheMap) {
    // These go before the login, so that the client can't have fetched them yet. The map's own
    // file stays.
    for (const char* file : {"Map/Atlas_Map103_0101", "Wem/Atlas_Elm_20001", "MiniMap/Atlas_MiniMap_103",
                             "Map/PreloadMap/Atlas_Preload_MapPreload_101"})
        Remove(file);
    ASSERT_TRUE(Enter());
    EXPECT_TRUE(
        Follow("server goto 103 700 640\nuntil scene 103\nwait 2\nexpect shown Ground/0101/Coarse\n"
               "tap map:800,600\nuntil at 800,600\n"
               "server goto 103 2300 420\nwait 0.5\ntap map:1750,490\nuntil at 1750,490"));
}

// At the edges of a map, and in a room, the player isn't in the middle of the screen.
TEST_F(Maps, TheStickLeadsWhereItIsPushed) {
    ASSERT_TRUE(Enter());
    // The finger goes down at -100,-20, so the first push is 44 downwards and the second 14 to the
    // left. The way is a unit vector in local coordinates, where downwards is negative.
    const struct {
        const char *to, *push;
        Vec2 way;
    } cases[] = {{"server goto 101 1900 1300\nwait 3\nwalk 1900,1350", "-100,-64", {0, -1}},
                 {"server goto 102 500 800\nwait 3\nwalk 130,800", "-114,-20", {-1, 0}}};
    for (const auto& [to, push, way] : cases) {
        ASSERT_TRUE(Follow(to + std::string("\nwait 0.5")));
        const Vec2 start = QZ::InGamePlayer()->LocalPos();
        // The second after the release lets him come to rest before he is measured.
        ASSERT_TRUE(Follow(fmt::format(
            "press -100,-20\nuntil shown WidgetStick\nwait 0.2\nmove {}\nwait 2.5\nrelease\nwait 1", push)));
        const Vec2 walked = QZ::InGamePlayer()->LocalPos() - start;
        // The product is the part of his walk that runs along the way, and 0.9 allows about 25
        // degrees to either side. A walk of 10,-60 is 60.8 long with 60 of it downwards, more than
        // the 54.7 needed.
        EXPECT_GT(walked.x * way.x + walked.y * way.y, 0.9f * walked.Length()) << to;
        EXPECT_GT(walked.Length(), 40) << to;
    }
}

TEST_F(Maps, AFingerOnTheStickDoesNotReadALineAway) {
    ASSERT_TRUE(Enter("rich"));
    // The finger is not lifted again, so the line has to stay for three seconds under a stick that
    // is still held.
    EXPECT_TRUE(
        Follow("server give 34441\nserver goto 101 1900 1300\nwait 3\nwalk 1900,1350\n"  // to a treasure
               "press -100,-20\nuntil shown WidgetStick\nwait 0.2\nmove -44,-60\n"
               "until says se_TalkMsgFormPlus 芦苇 15\nwait 3\nexpect says se_TalkMsgFormPlus 芦苇"));
}

TEST_F(Maps, SceneryMovesAndPrintsFade) {
    ASSERT_TRUE(Enter("rich"));
    ASSERT_TRUE(Follow("server goto 108 760 600\nuntil scene 108\nwait 0.5\ntap map:640,620\nwait 0.5"));
    const auto fire = Target::FindShown("Elm_20008");
    EXPECT_EQ(fire->Get<Panel>()->Depth(), 660 + 60);
    std::set<std::string> frames;
    // The names of the pictures are gathered over 30 steps. A fire that stood still would give one
    // instead of four.
    for (int i = 0; i < 30; ++i) Step(), frames.insert(fire->GetBelow<Sprite>()->Picture());
    EXPECT_EQ(frames.size(), 4u);
    // Counts the prints that lie on the current map at the moment of the call.
    const auto prints = [] {
        return std::ranges::count_if(CMap::Current()->Object().Children(), [](SceneObject* child) {
            return child->Name().starts_with("FootPrint");
        });
    };
    EXPECT_GE(prints(), 3);
    ASSERT_TRUE(Follow("wait 2"));
    EXPECT_EQ(prints(), 0);
}

TEST_F(Maps, TheMiniMapMarksSignsAsLongAsTheyAreSet) {
    ASSERT_TRUE(Enter());
    // The sign is taken away while the mini map is closed, so opening it must not bring back what
    // it showed before. Map 102 has no mini map at all.
    EXPECT_TRUE(
        Follow("until shown MiniMap\nserver send 22 12 1 w:1 2\nuntil shown MiniMap/MapNpc_1\n"
               "tap Form_MiniMap/Btn_Minimize\nexpect gone MiniMap\nserver send 22 12 1 w:1 0\ntap "
               "Form_MiniMap/Btn_Windows\n"
               "expect shown MiniMap\nexpect gone MiniMap/MapNpc_1\n"
               "server goto 102 520 800\nuntil scene 102\nwait 1\nexpect gone MiniMap"));
}

TEST_F(Maps, SignsOfASceneThatWasOnlyOnTheWayAreForgotten) {
    ASSERT_TRUE(Enter());
    // The sign belongs to map 102, which the client hears of and leaves again in one go. It must
    // not turn up at the person with the same number on 103.
    EXPECT_TRUE(
        Follow("servers freeze\nserver goto 102 520 800\nserver send 22 12 1 w:1 2\n"
               "server goto 103 700 640\nservers wake\n"
               "until scene 103\nuntil shown MiniMap\nwait 1\nexpect gone MiniMap/MapNpc_1"));
}

TEST_F(Maps, ATapOnASignOfTheMiniMapWalksToItsOwner) {
    constexpr int kSmith = 11003;  // before a house that her sign covers
    ASSERT_TRUE(Enter());
    // People are numbered from 1 and the search ends at the first number without anybody, so the
    // check below tells finding her from running out.
    int smith = 1;
    while (NowScene::MapNpc(smith) && NowScene::MapNpc(smith)->ID != kSmith) ++smith;
    ASSERT_TRUE(NowScene::MapNpc(smith));
    ASSERT_TRUE(
        Follow(fmt::format("until shown MiniMap/MapNpc_{0}\ntap MiniMap/MapNpc_{0}\nwait 10", smith)));
    const TPoint place = NowScene::MapNpc(smith)->MapXY();
    // Map coordinates grow downwards and local ones upwards, so y changes its sign: 500,300
    // becomes 500,-300.
    const float distance = (QZ::InGamePlayer()->LocalPos() - TPoint{place.x, -place.y}.ToV2()).Length();
    EXPECT_GT(distance, 35);  // not upon her
    EXPECT_LT(distance, 70);
}

TEST_F(Maps, WhatAClientStillSaysOfTheLastStoreyDoesNotCountOnTheNext) {
    ASSERT_TRUE(Enter("rich") && Follow("server house\nuntil storey 0"));
    // The server moves him to the next storey at 500,500, before the client can know of it.
    Me().MoveTo(Me().character->scene, 500, 500, Me().sceneCopy + 1);
    // A step to 700,600, as the client would still report it from the storey below, has to be
    // dropped.
    Me().Ask(6, 1, PacketWriter().Write<uint8_t>(1).Write<uint16_t>(700, 600).Write<uint8_t>(0, 0));
    EXPECT_EQ(Me().character->x, 500);
    // This report is stale as well. If it counted, he would be led through the door again instead
    // of staying on storey 1.
    Me().Ask(20, 8, PacketWriter().Write<uint16_t>(1));  // the step in front of the door
    EXPECT_TRUE(Follow("until storey 1\nwait 1\nexpect storey 1"));
}

}  // namespace
