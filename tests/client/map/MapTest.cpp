/*
 * Drives the player over a small map by taps, far walks and server messages, and checks what is
 * sent, where figures stand and which pictures are shown or fetched. The fixture prepares the
 * ground, a test adds its walls, and Enter builds the map around the player; Legs then runs the
 * game until he stands and reads his route from the sent messages. Blocks are 20 units wide and
 * counted from 1, so 510 is the middle of block 26. Scene positions have the map's y negated. Sent
 * and Told hand over only what has gathered since they were last read.
 */
#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/GameRoot.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/CWemDataManager.h"
#include "client/base/data/OneWMG.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/CSpecPreloadMap.h"
#include "client/base/types/gGameSysConst.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/items/TEquip.h"
#include "client/items/trade/CVenderManager.h"
#include "client/map/CFootPrintManager.h"
#include "client/map/CGroundDataManager.h"
#include "client/map/CMap.h"
#include "client/map/COneGroundData.h"
#include "client/map/CUI_MiniMapForm.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "client/vehicles/CTrafficManage.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/Joystick.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Map : public GameTest {
protected:
    Map() {
        ground->mMapWidth = 5000;
        ground->mMapHeight = 1500;
        ground->mNewID = 101;
        // 5000 by 1500 units at 20 to a block. A test that changes the size alone leaves the grid
        // as large as it is here.
        ground->arybyTempBlock = BlockGrid(250, 75);
    }
    // Takes map units with y downwards. The destination has to be set before the map is made,
    // since that is where the player appears. The map shares the ground with the fixture, so walls
    // added afterwards still count for later walks. Calling it again builds another map on the
    // same ground.
    void Enter(int x = 510, int y = 510) {
        Me()->DestX = x;
        Me()->DestY = y;
        map = Resources::Make("Prefabs/Map", QZ::GameRootObj())->Add<CMap>();
        map->DoCompleteMapDataLoad(ground);
        map->MainEveScenePrepare();
        map->LoadSceneGround(101);
        Step(2);
        ASSERT_THAT(Sent(), testing::Contains(Message(12, 1)));
    }
    // Closes column x from row top to row bottom, both included. Rows 1 to 75 close the whole
    // height, and leaving out row 1 or 75 leaves a single gap there.
    void Wall(int x, int top, int bottom) {
        for (int y = top; y <= bottom; ++y) ground->arybyTempBlock.Set({x, y}, E_Block::Land);
    }
    // Knows only this one decoration, and puts it there.
    void Decorate(uint32_t element, int16_t x, int16_t y) {
        Bytes table;
        const ROneWemData data{.Number = static_cast<int32_t>(element), .Width = 50, .Height = 50};
        ROneWemData::Layout().Write(table, &data, {});
        // The record lies at the start of the table, hence the 0. Its length has to be taken here,
        // before the entry itself is appended, or the entry would count as part of the record.
        const OneWMG entry{Big5("\t" + std::to_string(element) + ".png"), 0,
                           static_cast<int32_t>(table.size())};
        OneWMG::Layout().Write(table, &entry, {});
        // The table ends with the number of its entries, one, low byte first.
        table.insert(table.end(), {1, 0});
        DataMgrs::WemData->Load(table);
        ground->aryElmInfo = {{element, x, y}};
    }
    // Where the player has told the server to go, leg by leg, until he stands.
    std::vector<std::pair<int, int>> Legs() {
        // The limit keeps a walk that never ends from hanging the test. A far walk that is still
        // being searched for counts as walking too, so the loop waits for its outcome.
        for (int i = 0; i < 5000 && map->IsWalking(); ++i) Step();
        std::vector<std::pair<int, int>> legs;
        for (const std::string& sent : Sent()) {
            // Coordinates are sent with the low byte first: 610 arrives as 98 and 2, and 98 + 2 *
            // 256 = 610. The cast keeps bytes above 127 from turning negative.
            const auto word = [&](int at) { return uint8_t(sent[at]) + 256 * uint8_t(sent[at + 1]); };
            // Other messages are passed over, so a test may cause them without spoiling its list
            // of legs.
            if (sent.starts_with("\6\1")) legs.emplace_back(word(3), word(5));
        }
        return legs;
    }
    static void LoadAircraft() {
        const auto vehicle = [](uint16_t id) {
            COneItemData item{};
            item.ID = id, item.Kind = 39, item.Level = 1;
            return item;
        };
        Load(DataMgrs::ItemData, {vehicle(kBalloon), vehicle(kSaucer)});
    }
    void Board(uint16_t vehicle) {
        Receive(
            15, 10,
            PacketWriter().Write<uint8_t>(3).Write<int32_t>(kMyId).Write<uint16_t>(vehicle).Write<uint8_t>(
                0, 0));
        Step(2);
    }
    // Asks the download manager for the file by name; it is enough that the file has been
    // requested, and no picture has to arrive.
    static bool IsFetched(const char* file) {
        return bool(Manager<CDownloadManager>()->FindOneInDownloadSystem(file));
    }

    static constexpr uint16_t kBalloon = 48001, kSaucer = 48013;
    std::shared_ptr<COneGroundData> ground = std::make_shared<COneGroundData>();
    Ref<CMap> map;
};

TEST_F(Map, ATapWalksToTheMiddleOfItsBlockOrRoundWhatIsInTheWay) {
    // The wall covers x 660 to 680 and y 420 to 560, so the second walk has to pass below it,
    // through row 29.
    Wall(34, 22, 28);
    Enter();
    // Taps are given from the middle of the screen, where the player stands, with y upwards. This
    // one hits 614, 507, which lies in block 31, 26, and the walk goes to its middle at 610, 510.
    // It begins while the finger is still down.
    Press("104,3");
    EXPECT_GT(Me()->LocalPos().x, 510);
    Release();
    EXPECT_THAT(Legs(), ElementsAre(std::pair(610, 510)));
    EXPECT_TRUE(Me()->Arrive());
    Tap("140,0");
    EXPECT_THAT(Legs(), ElementsAre(std::pair(650, 570), std::pair(750, 580), std::pair(750, 540)));
    // Column 44 is closed from top to bottom, so there is no way round. It begins at x 860, and
    // the last open block before it has its middle at 850.
    Wall(44, 1, 75);
    Tap("200,0");  // as far as it goes
    EXPECT_THAT(Legs(), ElementsAre(std::pair(850, 530)));
}

TEST_F(Map, WhoIsHeldDoesNotWalk) {
    Enter();
    Me()->isVender = true;
    Tap("100,0");
    map->UseAStarSearchPath({2510, -110});
    // One message for the tap and one for the far walk, which are refused separately.
    EXPECT_THAT(Told(), ElementsAre("#40039", "#40039"));
    Me()->isVender = false;
    Me()->m_TeamStatus = E_TeamStatus::Member;
    Tap("100,0");
    Me()->m_TeamStatus = E_TeamStatus::None;
    Me()->m_byTraOrgIdx = 1;
    Tap("100,0");
    // A member of a team and somebody with this index set are told the same. Told is read before
    // the far walk below, so that one is judged by its missing legs alone.
    EXPECT_THAT(Told(), ElementsAre("#1709620", "#1709620"));
    map->UseAStarSearchPath({2510, -110});
    EXPECT_THAT(Legs(), IsEmpty());
    Me()->m_byTraOrgIdx = 0;
    // These states don't hold him. A far walk ends them itself, and the server has to hear of both
    // before anything else is sent, which is why the first two messages are checked by their
    // place.
    Me()->isDoFishing = true;
    Me()->MarryId = 9;
    Me()->SetDoLoveBath(true);
    map->UseAStarSearchPath({610, -510});
    const Messages sent = Sent();
    EXPECT_EQ(sent.at(0), Message(23, 54));
    EXPECT_EQ(sent.at(1), Message(45, 8, PacketWriter().Write<int32_t>(kMyId)));
}

TEST_F(Map, WhoIsTakenAwayFromHisFishingStandsThereWithoutARod) {
    // Set before the map exists, as when the player is moved to another scene in the middle of it.
    Me()->isDoFishing = true;
    Enter();
    EXPECT_EQ(Me()->Pose_Kind(), E_Pose::Stand);
    EXPECT_FALSE(Shown("Role/FishingRod"));
}

TEST_F(Map, NobodyWalksOffTheMapOrStaysInAWall) {
    // Only the width shrinks; the grid still has open blocks beyond 600, so it must be the width
    // that stops him there.
    ground->mMapWidth = 600;
    Wall(26, 1, 75);
    // Columns 25 and 26 cover x 480 to 520, and he starts at 490, inside them. A closed start must
    // not keep him from leaving.
    Wall(25, 1, 75);
    Enter(490, 510);
    EXPECT_TRUE(map->FindPathAndWalk({900, -510}, true));
    EXPECT_THAT(Legs(), ElementsAre(std::pair(600, 510)));
}

TEST_F(Map, AFarWalkYieldsToATapAndIsTakenUpAfterAFight) {
    // Only row 75 stays open, which makes the search long enough to be still running after the
    // call.
    Wall(100, 1, 74);
    Enter();
    map->UseAStarSearchPath({2510, -110});
    ASSERT_THAT(map->WalkPathList(), IsEmpty());  // still searching
    Tap("-100,0");
    // The tap's leg is the only one, so the search it replaced must not deliver its path later.
    EXPECT_THAT(Legs(), ElementsAre(std::pair(410, 510)));

    Me()->SetWar_Style(E_WarType{1});
    // During a fight the request sends no leg, but its goal is kept and can be taken up once the
    // fight is over.
    map->UseAStarSearchPath({2510, -110});
    EXPECT_THAT(Legs(), IsEmpty());
    Me()->SetWar_Style(E_WarType{});
    map->DoSearchPath_AfterInterrupt();
    EXPECT_EQ(Legs().back(), std::pair(2510, 120));

    // From 2510 to 2210 are 15 blocks, and both lie beyond the wall.
    map->UseAStarSearchPath({2210, -110});  // one leg
    while (!Me()->Role()->IsWalking()) Step();
    Step(5);
    // Stops the figure itself and not the map's walk, so the map still knows the goal and can go
    // there again.
    Me()->Role()->StopMove();  // as the beginning of a fight does
    map->DoSearchPath_AfterInterrupt();
    EXPECT_EQ(Legs().back(), std::pair(2210, 110));

    // Who has lost the fight is taken to another map.
    map->UseAStarSearchPath({2510, -110});
    while (!Me()->Role()->IsWalking()) Step();
    Me()->Role()->StopMove();
    // Throws away the legs sent so far, so that the check at the end sees only what follows the
    // change of scene.
    Sent();
    Me()->DataSceneNum = 102;
    Manager<GameRoot>()->StartChangePlayerGameScene();
    // The goal belonged to the old map, and its coordinates would mean another place on the new
    // one.
    map->DoSearchPath_AfterInterrupt();
    Me()->Role()->StopMove();  // the server would take it for a place there
    EXPECT_THAT(Legs(), IsEmpty());
}

TEST_F(Map, AFarWalkWithoutAWayIsNotTakenUpAgain) {
    Wall(100, 1, 75);
    Enter();
    map->UseAStarSearchPath({2510, -110});
    // True although no figure moves yet, because the search counts as part of the walk.
    EXPECT_TRUE(map->IsWalking());
    EXPECT_THAT(Legs(), IsEmpty());
    // A failed search drops its goal. If it were kept, the same hopeless search would start after
    // each interruption.
    EXPECT_FALSE(map->DoSearchPath_AfterInterrupt());
}

TEST_F(Map, WhoJoinsATeamOnAFarWalkGoesNoFurther) {
    Wall(100, 1, 74);
    Enter();
    // In the first round he is already on his first leg and finishes it, which makes one leg. In
    // the second the path isn't found yet, and none may be sent.
    for (const bool stillSearches : {false, true}) {
        Me()->m_TeamStatus = E_TeamStatus::None;
        map->UseAStarSearchPath({2510, -110});
        while (!stillSearches && !Me()->Role()->IsWalking()) Step();
        Me()->m_TeamStatus = E_TeamStatus::Member;
        EXPECT_EQ(Legs().size(), stillSearches ? 0u : 1u);
        // The rest of the path has to be dropped as well, or he would leave the team's side at the
        // next step.
        EXPECT_THAT(map->WalkPathList(), IsEmpty());
    }
}

// Each beginning has to do two things: stop the figure and forget the goal. Stopping alone would
// not be enough, because the walk could be taken up again behind the window that has just opened.
TEST_F(Map, WhatADoorWouldEndEndsAFarWalk) {
    Enter();
    const auto byte = [](int value) { return PacketWriter().Write<uint8_t>(value); };
    const std::tuple<const char*, int, int, PacketText> kBeginnings[] = {
        {"a paid game", 57, 1, byte(gGameSysConst::Sport_CatchDoll)},
        {"the quiz", 57, 8, byte(3)},
        {"a riddle", 16, 1, byte(1)},
        {"the training", 105, 4, byte(10)},
        {"a trade", 25, 1, PacketWriter().Write<int32_t>(9)},
        {"a career", 79, 1, {}},
        {"his pet's career", 23, 211, PacketWriter().Write<uint8_t>(2, 1)},
        {"lost property", 86, 1, {}},
        {"his stall", 23, 30, byte(0)}};
    // The career of a pet needs a pet, so one is made the fighting one beforehand.
    Me()->m_cGoFightNpc = Me()->AddFollowNpc(5);
    Manager<CEventManage>()->SetDoingEvent(true);
    const auto goesOn = [&](auto begin) {
        map->UseAStarSearchPath({2510, -110});
        while (!Me()->Role()->IsWalking()) Step();
        begin();
        // The second call is reached only if he has stopped, and it would really set him going
        // again. So false means that he stands and that no goal is left.
        return map->IsWalking() || map->DoSearchPath_AfterInterrupt();
    };
    EXPECT_FALSE(goesOn([] { Manager<CVenderManager>()->LookAt(9); })) << "the stall of somebody else";
    for (const auto& [what, type, kind, fields] : kBeginnings)
        EXPECT_FALSE(goesOn([&] { Receive(type, kind, fields); })) << what;
}

TEST_F(Map, NorDoesAFingerOnTheStickPushHimOn) {
    SceneObject::Create("WidgetStick", QZ::GameRootObj())->Add<Joystick>();
    Enter();
    // The finger is never lifted in this test. The stick stays pushed while the trade opens, and
    // its next report must not start the walk again.
    Press("100,0");
    Wait(0.5);
    Move("250,0");
    Wait(2);
    EXPECT_TRUE(map->IsWalking());
    Receive(25, 1, PacketWriter().Write<int32_t>(9));
    Wait(2);
    EXPECT_FALSE(map->IsWalking());
}

TEST_F(Map, WhoFishesOrGathersWhileHisWayIsStillSoughtStaysWithIt) {
    constexpr int kCleaner = 5;
    Load(DataMgrs::ItemData, {COneItemData{.ID = kCleaner, .SpecialAbility = 117}});
    Me()->Equip.back()->SetID(kCleaner);
    // Puts water three blocks to the right of where he stands, which is in block 26, 26.
    ground->arybyTempBlock.Set({29, 26}, E_Block::Sea);
    Wall(100, 1, 74);
    Enter();
    for (const bool fishes : {true, false}) {
        map->UseAStarSearchPath({2510, -110});
        // Both begin directly after the request, without a step between, so the search is still
        // running. Its result must neither move him nor end what he has begun.
        fishes ? Me()->DoFishing(1, 1) : Me()->DoStartAutoGather(1);
        EXPECT_TRUE(fishes ? Me()->isDoFishing : Me()->m_bisAutoGather);
        EXPECT_THAT(Legs(), IsEmpty());
    }
}

TEST_F(Map, WhoHasSetOffBeforeTheServerLetsHimFishWalksOn) {
    ground->arybyTempBlock.Set({29, 26}, E_Block::Sea);
    Enter();
    // Fishing is only asked for here. The tap sets him off before the answer comes, and the late
    // consent must not put a rod into the hands of somebody who walks.
    Me()->DoFishing(1, 1);
    Tap("100,0");
    Receive(23, 123, PacketWriter().Write<int32_t>(kMyId).Write<uint8_t>(1));
    EXPECT_EQ(Me()->Pose_Kind(), E_Pose::Walk);
    EXPECT_FALSE(Shown("Role/FishingRod"));
}

TEST_F(Map, WhoHasSetOffFromHisTrainingDoesntGoOnStriking) {
    const PacketText begun = PacketWriter().Write<int32_t>(kMyId).Write<uint16_t>(1, 2);
    Enter();
    // The consent to the training arrives either before he sets off or when he is already walking.
    // In both orders he keeps walking, and the server is told with 105, 3 that the training is
    // over.
    for (const bool isLate : {true, false}) {
        if (!isLate) Receive(105, 2, begun);
        map->UseAStarSearchPath({2510, -110});
        while (!Me()->Role()->IsWalking()) Step();
        if (isLate) Receive(105, 2, begun);
        Wait(1);
        EXPECT_EQ(Me()->Pose_Kind(), E_Pose::Walk);
        EXPECT_THAT(Sent(), testing::Contains(Message(105, 3)));
        // Ends the far walk, so that the second round starts from a standing figure.
        map->RoleStopMove();
    }
}

TEST_F(Map, WhoIsOnHisWayWhenTheNextMapIsFetchedStandsAtTheNextBend) {
    Wall(34, 22, 28);
    Enter();
    // The goal lies behind the wall, so the path has several legs. Only the first has been sent
    // when the change of scene begins; he finishes it and gets no other.
    Tap("240,0");
    Me()->DataSceneNum = 102;
    Manager<GameRoot>()->StartChangePlayerGameScene();
    EXPECT_THAT(Legs(), testing::SizeIs(1));
    EXPECT_EQ(Me()->Pose_Kind(), E_Pose::Stand);
}

TEST_F(Map, WhoIsTakenToAnotherMapWhileWalkingStandsThere) {
    Enter();
    Press("100,0");
    Release();
    EXPECT_FALSE(Me()->Arrive());
    // Takes the map away in the middle of a leg. The player's data outlive it, and the old walk
    // must not go on when Enter gives him a new place.
    Destroy(&map->Object());
    Step();
    Enter();
    EXPECT_TRUE(Me()->Arrive());
}

// The server tells first that it is broken, or that it is put away.
TEST_F(Map, AFarWalkGoesOnOnFootWhenTheVehicleBreaks) {
    LoadAircraft();
    // The only gap is row 1, at y 0 to 20.
    Wall(60, 2, 75);  // no obstacle for a saucer
    Enter();
    const PacketText me = PacketWriter().Write<int32_t>(kMyId), slot = PacketWriter().Write<uint8_t>(3);
    for (const bool brokenFirst : {true, false}) {
        // The first round ends at the goal, so he is put back to the start for the second.
        Me()->SetMapXY({510, 510});
        Board(kSaucer);
        map->UseAStarSearchPath({2510, -510});
        while (!Me()->Role()->IsWalking()) Step();
        Step(5);
        // Drops the legs that were sent in the air; those read below are the ones on foot.
        Sent();
        if (brokenFirst) Receive(15, 15, me);
        Receive(15, 13, slot);
        if (!brokenFirst) Receive(15, 15, me);
        const auto legs = Legs();
        // A y below 40 can only come from the way through the gap in row 1, since straight ahead
        // he would stay near 510.
        EXPECT_THAT(legs, testing::Contains(testing::Pair(testing::_, testing::Lt(40))));  // round the wall
        EXPECT_EQ(legs.back(), std::pair(2510, 520));
    }
}

TEST_F(Map, AFarWalkGoesOnByVehicleWhenThePlayerGetsIn) {
    LoadAircraft();
    Wall(60, 2, 75);
    Enter();
    map->UseAStarSearchPath({2510, -510});
    while (!Me()->Role()->IsWalking()) Step();
    // He gets in while a leg on foot is under way. The goal must survive the change of vehicle.
    Board(kSaucer);
    EXPECT_EQ(Legs().back(), std::pair(2510, 520));
}

TEST_F(Map, ARaftLandsWhereThePlayerTapsBesideItAndElseAtTheShore) {
    constexpr uint16_t kRaft = 48005;
    COneItemData raft{};
    raft.ID = kRaft, raft.Kind = 39, raft.Level = 1;
    Load(DataMgrs::ItemData, {raft});
    // Columns 1 to 30 are sea, so the shore runs along x 600.
    for (int x = 1; x <= 30; ++x)
        for (int y = 1; y <= 75; ++y) ground->arybyTempBlock.Set({x, y}, E_Block::Sea);
    Enter();
    Board(kRaft);
    const std::pair<TPoint, const char*> cases[] = {
        {{590, 518}, "60,120"},   // it could go on by a few steps
        {{550, 510}, "80,-20"}};  // or by more, but the shore is at hand
    for (const auto& [place, tap] : cases) {
        Me()->SetMapXY(place);
        Step();
        Sent();
        Tap(tap);
        // The single message asks for the raft to be put away, and no leg goes with it. No answer
        // comes, so he is still on the raft in the next case.
        EXPECT_THAT(Sent(), ElementsAre(testing::StartsWith("\x0f\n"))) << tap;  // puts the raft away
    }

    // But nobody gets through a wall.
    Wall(31, 1, 75);
    // Columns 31 and 32 close the shore from x 600 to 640 along its whole length. The tap aims
    // beyond them, and neither a landing nor a leg may be sent.
    Wall(32, 1, 75);
    Me()->SetMapXY({583, 518});
    Tap("160,120");
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(Map, WhoWadesDoesntWalkThroughAWall) {
    for (int x = 1; x <= 250; ++x) {
        ground->arybyTempBlock.Set({x, 26}, E_Block::Water);
        Wall(x, 27, 28);
    }
    // He stands at y 520, the line between the water of row 26 and the wall of rows 27 and 28. The
    // tap aims at y 600, on the far side, and the wall runs across the whole map.
    Enter(510, 520);
    Tap("0,-80");
    EXPECT_THAT(Legs(), IsEmpty());
}

TEST_F(Map, WhoLosesHisAircraftOverARoofComesDownBesideIt) {
    LoadAircraft();
    // The roof covers columns 100 to 104, x 1980 to 2080. From 2010, in column 101, the nearest
    // open column is 99 with its middle at 1970; on the other side it would be 105, four columns
    // away.
    for (int x = 100; x <= 104; ++x) Wall(x, 20, 30);
    Enter();
    Board(kBalloon);
    const auto vehicles = Manager<CTrafficManage>();
    vehicles->SedRecycleTraffic({530, 490});  // for the saucer
    vehicles->SendSerThrowAndUseTraffic(4, kSaucer, {530, 490});
    Receive(15, 13, PacketWriter().Write<uint8_t>(3));
    Receive(15, 18,
            PacketWriter()
                .Write<uint8_t>(4)
                .Write<int32_t>(kMyId)
                .Write<uint16_t>(kSaucer)
                .Write<int32_t>(0, 0)
                .Write<uint8_t>(0, 0));
    Board(kSaucer);
    // This request gets no answer of its own, and he flies on. The loss that follows over the roof
    // must still bring him down beside it and not at the place named here.
    vehicles->SedRecycleTraffic({530, 490});  // refused
    Me()->SetMapXY({2010, 510});
    Receive(15, 13, PacketWriter().Write<uint8_t>(4));
    Step(2);
    EXPECT_EQ(Me()->LocalPos(), (Vec2{1970, -510}));
}

TEST_F(Map, WhoRodeAlongOverARoofComesDownBesideHisLeader) {
    for (int x = 100; x <= 104; ++x) Wall(x, 20, 30);
    Enter();
    const auto figure = Me()->Role();
    const auto leader = Resources::Make("Prefabs/Role", figure->Object().Parent())->Get<CRoleAction>();
    // The leader stands in column 99, the last open one before the roof, and his follower is put
    // into column 101, on it. Nobody sends a message here; following alone has to correct the
    // place.
    leader->SetPosition(1970, 510);
    figure->SetPosition(2010, 510);
    figure->SetFollowTarget(&leader->Object());
    Step(2);
    EXPECT_EQ(Me()->LocalPos(), (Vec2{1970, -510}));
}

TEST_F(Map, APassengerComesDownFromARoofWhenHisDriverLeavesTheGame) {
    constexpr int kDriver = 8, kGuild = 5;
    LoadAircraft();
    for (int x = 100; x <= 104; ++x) Wall(x, 20, 30);
    Enter();
    const auto ints = [](auto... values) { return PacketWriter().Write<int32_t>(values...); };
    // Each ride has the messages that make him a passenger and those that still come after the
    // driver has left. In the first nothing more comes; in the second the end of the team is told
    // separately.
    const std::pair<std::vector<PacketText>, std::vector<PacketText>> rides[] = {
        {{PacketWriter().Write<uint8_t>(15, 31).WriteBytes(ints(kDriver)).Write<uint8_t>(1, 2),
          PacketWriter().Write<uint8_t>(15, 31).WriteBytes(ints(kMyId)).Write<uint8_t>(2, 2)},
         {}},
        {{PacketWriter().Write<uint8_t>(13, 5).WriteBytes(ints(kDriver, kMyId))},
         {PacketWriter().Write<uint8_t>(13, 4).WriteBytes(ints(kDriver))}},
    };
    for (const auto& [joins, afterwards] : rides) {
        const auto driver = Manager<CHumManage>()->OtherPlayers[kDriver] = Record::Make<COtherPlayer>();
        driver->SetID(kDriver);
        // The driver has to be in the same scene and have a figure of his own, or there would be
        // nobody to ride with.
        driver->SetSceneNum(Me()->SceneNum());
        driver->OrgSerial = Me()->OrgSerial = kGuild;
        driver->SetRole(Resources::Make("Prefabs/Role", Me()->Role()->Object().Parent())->Get<CRoleAction>());
        Receive(15, 10,
                PacketWriter()
                    .Write<uint8_t>(1)
                    .WriteBytes(ints(kDriver))
                    .Write<uint16_t>(kSaucer)
                    .Write<uint8_t>(0, 0));
        for (const PacketText& message : joins) Receive(message);
        Step(2);
        // He has never boarded himself, so the saucer can only have come to him through the
        // driver.
        ASSERT_EQ(Me()->TrafficID(), kSaucer);
        Me()->SetMapXY({2010, 510});
        Receive(1, 1, ints(kDriver));
        Step(2);
        for (const PacketText& message : afterwards) Receive(message);
        Step(2);
        EXPECT_EQ(Me()->LocalPos(), (Vec2{1970, -510}));
    }
}

// As in a bath for the whole team, which stands on closed ground.
TEST_F(Map, WhoWasLedOnFootStaysWhereHeIsWhenHisTeamEnds) {
    constexpr int kLeader = 8;
    // Column 100 covers x 1980 to 2000, and he is put at 1990, inside it. Without a vehicle in
    // play the end of the team must not move him, unlike the passengers above.
    Wall(100, 20, 30);
    Enter();
    const auto leader = Manager<CHumManage>()->OtherPlayers[kLeader] = Record::Make<COtherPlayer>();
    leader->SetID(kLeader);
    leader->SetSceneNum(Me()->SceneNum());
    Receive(13, 5, PacketWriter().Write<int32_t>(kLeader, kMyId));
    Step(2);
    Me()->SetMapXY({1990, 510});
    Step(2);
    Receive(13, 4, PacketWriter().Write<int32_t>(kLeader));
    Step(2);
    EXPECT_EQ(Me()->m_TeamStatus, E_TeamStatus::None);
    EXPECT_EQ(Me()->LocalPos(), (Vec2{1990, -510}));
}

TEST_F(Map, APetComesDownFromARoofWithItsMaster) {
    constexpr int kCat = 105;
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kCat, .GRole = 5001}});
    for (int x = 100; x <= 104; ++x) Wall(x, 20, 30);
    // The master stands in column 99, right beside the roof.
    Enter(1970, 510);
    const auto pet = Me()->aryFollowNpc[1] = Record::Make<CFollowNpc>();
    pet->DoFNpcInit(1, Me(), 1);
    pet->LoadFromNpcID(kCat);
    Me()->SetGoFightNpc(kCat);
    Wait(1);
    ASSERT_TRUE(pet->CurrentShowObj());
    // 2050 is in column 103, on the roof. As long as the pet is in its walking pose it is left
    // there; once it stands, it is brought to its master.
    pet->CurrentShowObj()->JumpTo({2050, -510});
    pet->CurrentShowObj()->FinishDo2();
    pet->SetPose_Kind(E_Pose::Walk);  // as on a treadmill
    Wait(1);
    EXPECT_EQ(pet->GetFNpcPos(), (Vec2{2050, -510}));
    EXPECT_EQ(pet->CurrentShowObj()->CurrPose(), E_Pose::Walk);
    pet->SetPose_Kind(E_Pose::Stand);
    Wait(1);
    // 25 to the left of and above the master, in open column 98. The same distance to the right
    // would be 1995, in column 100.
    EXPECT_EQ(pet->GetFNpcPos(), (Vec2{1945, -485}));  // the other side is still the roof
    // Closes the columns to the left too, so that the master's own column is the only open one and
    // the pet has to share his place.
    for (const int x : {97, 98, 100}) Wall(x, 20, 30);
    Wait(1);
    EXPECT_EQ(pet->GetFNpcPos(), (Vec2{1970, -510}));  // in a narrow place it stays behind him
    EXPECT_EQ(pet->CurrentShowObj()->CurrPose(), E_Pose::Stand);
}

TEST_F(Map, ShowsTheGroundThatIsInSight) {
    Enter(510, 510);
    // A ground tile is 1024 wide and the view reaches 400 to each side, so from 510 it ends at 910
    // and tile 0201 is not needed yet.
    EXPECT_TRUE(Shown("Ground/0101") && IsFetched("Atlas_Map101_0101"));
    EXPECT_FALSE(Shown("Ground/0201") || IsFetched("Atlas_Map101_0201"));
    // Tile 05, 02 lies at (5 - 1) * 1024 and (2 - 1) * 1024. It already has its object, though
    // hidden.
    EXPECT_EQ(Find("Ground/0502")->Position(), Vec3(4096, -1024));
    // While he walks, the tiles at the start have to stay along with those at the goal: the view
    // around 2600 lies within the third column, which runs from 2048 to 3072.
    map->RefreshMap({2600, -510}, true);  // a walk begins
    Step();
    EXPECT_TRUE(Shown("Ground/0101") && Shown("Ground/0301"));
    Me()->Role()->JumpTo({4990, -1490});  // and nobody says so
    Step();
    // The camera stops half a view before the map's edges: 5000 - 400 = 4600 and 1500 - 225 =
    // 1275.
    EXPECT_EQ(TPoint::Round(QZ::CameraObj()->Position().XY()), (TPoint{4600, -1275}));
    EXPECT_TRUE(Shown("Ground/0502"));
    // Only the end of the walk lets go of the tiles that were kept for it.
    map->RoleStopMove();
    Step();
    EXPECT_FALSE(Shown("Ground/0101"));
}

TEST_F(Map, TheGroundLagsBehindFloatingIslands) {
    Load(DataMgrs::SceneData, {COneSceneData{.ID = 101, .LandType = 9}});
    Enter();
    // The ground follows at half the camera's x, so 1000 gives 500, but has to cover the view. At
    // 600 half would be 300, and the view's left edge at 600 - 400 = 200 holds it back; at 4500 it
    // is pushed on from 2250 to 2400. The y of -75 is the view's upper edge, 225 above -300.
    for (const auto& [camera, offset] : {std::pair(600, 200), {1000, 500}, {4500, 2400}}) {
        Me()->Role()->JumpTo({float(camera), -300});
        Step();
        EXPECT_EQ(TPoint::Round(map->GroundObj()->Position().XY()), (TPoint{offset, -75}));
    }
}

TEST_F(Map, TheTownIsZoomedAndDraggedInsteadOfWalked) {
    Me()->SetSceneNum(25000);
    Enter(1000, 700);
    Drag("100,0", "0,0");
    EXPECT_NEAR(Me()->LocalPos().x, 1100, 1);  // 75 from where the press became a drag, at the scale 0.75
    EXPECT_THAT(Legs(), IsEmpty());
    map->OnPress_DecSale();
    Wait(2);
    // Zooming out ends at half size, and a single press the other way leads from there to full
    // size, not back to the 0.75 of the beginning.
    EXPECT_EQ(map->MapScale(), 0.5f);
    map->OnPress_AddScale();
    Wait(2);
    EXPECT_EQ(map->MapScale(), 1);
}

TEST_F(Map, LaysTheTilesOfAMazeAndTakesThemAway) {
    ground->mMazeKind = ground->mMazeCol = 1;
    ground->mMazeRow = 2;
    // The third and the fifth number become letters in the tiles' names, 1 as A and 6 as F. The
    // fourth is added to the second, so 10000 and 13 with a 2 give 10013B.
    ground->aryMazeElmInfo = {{300, 10000, 1, 13, 2, 77}, {299, 10000, 6, 17, 1, 88}};
    Decorate(20001, 380, 200);
    Enter(400, 225);
    const auto tile = [](const char* name) {
        const auto object = Find(name);
        return std::array{int(object->Position().x), int(object->Position().y),
                          object->GetBelow<Sprite>()->Height(), object->Get<Panel>()->Depth()};
    };
    EXPECT_THAT(tile("MazeGround_300A"), ElementsAre(181, -1, 333, -198));
    EXPECT_THAT(tile("MazeGround_299F"), ElementsAre(1, -91, 184, -197));
    EXPECT_THAT(tile("MazeElm_10013B"), ElementsAre(181, -21, 332, 77));
    EXPECT_THAT(tile("MazeElm_10013B_B"), ElementsAre(181, -4, 332, 2));
    EXPECT_THAT(tile("MazeElm_10017A"), ElementsAre(1, -187, 184, 1));
    for (const char* file : {"Atlas_Map101_0101", "Atlas_Maze_300", "Atlas_Maze_10013", "Atlas_Elm_20001"}) {
        // Cancelling succeeds only for a file that was asked for, so this also checks the first
        // request. The refresh afterwards has to ask for it again.
        EXPECT_TRUE(Manager<CDownloadManager>()->CancelOneDownload(file));  // it fails
        map->DoMapRefresh();
        Step();
        EXPECT_TRUE(IsFetched(file));
    }
    map->LoadUniqueMovieGround(102);
    // Another ground takes the maze's tiles with it, though nobody removes them one by one.
    EXPECT_FALSE(Find("MazeGround_300A"));
}

TEST_F(Map, OnlyAMazeShowsTheMinutesOfItsDungeon) {
    // The dungeon is under way in both rounds, so only the kind of maze decides whether the label
    // is seen.
    Me()->DupStatus = {gDuplication::DupStatus_Start, Me()->SceneNum()};
    Form<CUI_MiniMapForm>()->Appear();
    for (const uint8_t kind : {0, 1}) {
        ground->mMazeKind = kind;
        Enter();
        Form<CUI_MiniMapForm>()->SetDupRemainTimeShow(30);
        EXPECT_EQ(Find("Label_DupRemainTime")->IsSelfActive(), kind == 1);
    }
}

TEST_F(Map, AsksAgainForThePicturesOfTheOwnPet) {
    constexpr int kKnight = 105, kBlade = 6;
    // Four colours of nine digits each make up the 36 digits in the name of a picture.
    const std::string blue(36, '5');
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kKnight, .GRole = 5001, .BodyKind = 1, .WeaponPic = 4301}});
    // Each list of colours is filled with one and the same number, so whichever entry is picked,
    // the name comes out as 36 fives.
    COneItemData blade{.ID = kBlade, .BoyGID = 4302, .FitType = 3};
    for (auto* colors : {&blade.TopColorNo, &blade.MiddleColorNo, &blade.BottomColorNo, &blade.WeaponColorNo})
        colors->fill(555555555);
    Load(DataMgrs::ItemData, {blade});
    Enter();
    const auto pet = Me()->aryFollowNpc[1] = Record::Make<CFollowNpc>();
    pet->DoFNpcInit(1, Me(), 1);
    pet->LoadFromNpcID(kKnight);
    Me()->SetGoFightNpc(kKnight);
    Wait(1);
    ASSERT_TRUE(pet->CurrentShowObj());
    EXPECT_FALSE(pet->CurrentShowObj()->WeaponShowSprite());  // others of its kind carry one
    pet->FitEquip_FNpc(kBlade, {});
    for (const std::string& file : {"Atlas_Role_5001_" + std::string(36, '0'), "Atlas_Role_4302_" + blue}) {
        EXPECT_TRUE(Manager<CDownloadManager>()->CancelOneDownload(file)) << file;  // it fails
        // The view goes away and comes back, with a step for each, and that has to be enough for
        // the failed picture to be requested anew.
        map->RefreshMap({600, -600}, true);
        Step();
        map->RefreshMap({500, -500}, true);
        Step();
        EXPECT_TRUE(IsFetched(file.c_str())) << file;
    }
    EXPECT_FALSE(IsFetched(("Atlas_Role_4302_" + std::string(36, '4')).c_str()));
}

TEST_F(Map, ACutScenesFileAndThePlayersLeaveEachOtherAlone) {
    Enter();
    const auto files = Manager<CGroundDataManager>();
    // Requests with the map and requests without it each keep one file. So 12 replaces 11, while
    // 20, which was asked for with the map, stays.
    files->PrepareNextGround(11);
    files->PrepareNextGround(20, map);
    files->PrepareNextGround(12);
    EXPECT_TRUE(!IsFetched("11.map") && IsFetched("12.map") && IsFetched("20.map"));
    files->PrepareNextGround(12, map);
    // 21 takes the place of 12 among the requests with the map, but 12 is still wanted by the
    // other side and must not be cancelled.
    files->PrepareNextGround(21, map);
    EXPECT_TRUE(IsFetched("12.map") && !IsFetched("20.map"));
    LogOut();
    EXPECT_FALSE(IsFetched("12.map") || IsFetched("21.map"));
}

TEST_F(Map, APreloadedPictureLiesWhereThePlayerArrives) {
    const auto pictures = Manager<CSpecPreloadMap>();
    // A line holds a name, the scene left, the scene entered and the place. The second line lacks
    // a field and the third a name, so both are passed over.
    pictures->LoadData("abc, 101, 102, 500, -300 // a comment\nshort,101,102,500\n ,101,102,500,-300");
    EXPECT_FALSE(pictures->IsComplete());
    const auto placed = [&](int from, float x) {
        const auto layer = SceneObject::Create("Layer");
        pictures->OnPlayerChangeGameScene(layer, from, 102, {x, -300});
        return layer->ChildCount();
    };
    // A scene of 0 matches the entry for 101, while 103 does not. 100 and 900 are equally far from
    // the picture's 500, yet only the first, which has it to the right, gets it.
    EXPECT_THAT((std::array{placed(101, 100), placed(0, 500), placed(103, 500), placed(101, 900)}),
                ElementsAre(1, 1, 0, 0));
}

TEST_F(Map, FootprintSettingsHaveDefaults) {
    const auto prints = Manager<CFootPrintManager>();
    // The fifth number is in thousandths, so 20 becomes 0.02. A line whose third field is no
    // number is dropped; later fields that are missing, unreadable or 0 get the defaults 5, 0.01
    // and 5.
    prints->SuccessDownloadSettingData("// none\n5 7 3 4 20 2//close\n6 7 x\n8 9 2\n9 9 2 x 0\n");
    using Setting = CFootPrintManager::Setting;
    EXPECT_THAT(prints->FootPrintSetting(),
                ElementsAre(Setting{5, "7", 3, 4, 0.02f, 2}, Setting{8, "9", 2, 5, 0.01f, 5},
                            Setting{9, "9", 2, 5, 0.01f, 5}));
}

TEST_F(Map, TheCameraStaysOnAMapThatIsShownSmaller) {
    Enter(10, 10);
    map->SetMapAndOthersScale(0.5f);
    Step();
    // At half size the map measures 2500 by 750, and the player is in its upper left corner. The
    // camera still keeps half a view, 400 and 225, from the edges.
    EXPECT_EQ(TPoint::Round(QZ::CameraObj()->Position().XY()), (TPoint{400, -225}));
}

}  // namespace
