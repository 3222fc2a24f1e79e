// Other players come, walk, change what they wear, fight and leave.
#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/house/CUtensilManage.h"
#include "client/items/TEquip.h"
#include "engine/draw/Panel.h"
#include "engine/resource/Resources.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

using namespace gGameSysConst;

// kAnn is also the size of the crowd in the tests that let everybody up to her appear. FitType
// decides where a thing is worn: the apple's 8 is no place on the body, so it has to be dropped.
constexpr int kAnn = 20, kHat = 1, kCoat = 2, kApple = 3, kCap = 4, kCape = 5, kSword = 6, kPlan = 7;

class SceneMembers : public GameTest {
protected:
    SceneMembers() {
        Load(DataMgrs::ItemData, {COneItemData{.ID = kHat, .FitType = 1},
                                  {.ID = kCoat, .FitType = 2},
                                  {.ID = kApple, .FitType = 8},
                                  {.ID = kCap, .FitType = 1},
                                  {.ID = kCape, .FitType = 6},
                                  {.ID = kSword, .FitType = 3},
                                  {.ID = kPlan, .SpecialAbility = 103}});
        Receive(1, 9, PacketWriter().Write<uint16_t>(201).Write<uint8_t>(1));  // everybody may be shown
        Me()->SetRole(Resources::Make("Prefabs/Role", map)->Get<CRoleAction>());
        // The camera sees 400 to each side, so a walk to 1000 leads out of sight and one to 100
        // back into it.
        QZ::SetMainCamRC({-400, -400, 400, 400});
    }
    // The rectangle is set on QZ and not on the fixture, so it is cleared for whoever comes next.
    ~SceneMembers() override { QZ::SetMainCamRC({}); }

    // Writes the message of a player who comes into view. Three worn things are counted and then
    // listed. The 9999 and the nines fill fields that are not looked at here, and a reader that
    // slips by a field would pick them up. The 123 in the first colour number is the hair.
    static void Appear(int id, int scene = 101, const std::string& name = "Ann") {
        PacketWriter out;
        out.Write<uint8_t>(4).Write<int32_t>(id).Write<uint8_t>(2, 3, 40);  // sex, element, level
        out.Write<uint16_t>(scene, 100, 60).Write<uint8_t>(5, 1, 6).Write<int32_t>(444'123'444, 444'444'444);
        out.Write<uint8_t>(3).Write<uint16_t>(kCoat, kApple, kHat, 9999);
        out.Write<uint8_t>(9, 9, 9, 1, 4).WriteText({name}).WriteText({"ignored"}).Write<uint8_t>(9, 12, 1);
        Receive(out);
    }
    // Returned unsent, so that a test can add the floor or the size of a house at the end.
    static PacketWriter Move(int id, int scene, int x = 30, int y = 40) {
        return PacketWriter().Write<uint8_t>(7).Write<int32_t>(id).Write<uint16_t>(scene, x, y);
    }
    static void Walk(int id, int x, int y) {
        Receive(6, 1, PacketWriter().Write<int32_t>(id).Write<uint8_t>(2).Write<uint16_t>(x, y));
    }
    static void TakePet(int npc) {  // Ann does
        Receive(15, 4,
                PacketWriter().Write<int32_t>(kAnn, npc).Write<uint8_t>(0, 1).WriteText({}).Write<uint16_t>(
                    0, 0));
    }
    // Looked up afresh on each call, as her record dies when she leaves and a new one comes with
    // her.
    static Ref<COtherPlayer> Ann() { return Manager<CHumManage>()->FindOther(kAnn); }
    static void Switch(SystemFlag flag) { Manager<CSystemFlagManager>()->SwitchFlag(flag); }

    Ref<SceneObject> map = SceneObject::Create("Map", QZ::GameRootObj());
};

TEST_F(SceneMembers, APlayerComesWalksAndLeaves) {
    Appear(kAnn);
    Appear(kAnn);
    const auto ann = Ann();
    EXPECT_EQ(std::tuple(ann->Sex, ann->Element, ann->Lv(), ann->Face, ann->HeadStyle, ann->BodyStyle),
              std::tuple(2, 3, 40, 5, 1, 6));
    EXPECT_EQ(std::tuple(ann->Degree, int(ann->Job), ann->VIPLevel, ann->ShowVIPLight),
              std::tuple(1, 4, 12, 1));
    EXPECT_EQ(ann->PlayerPallet.Text(rPallet::Hair), "123");
    EXPECT_EQ(std::tuple(ann->Equip[0]->ID(), ann->Equip[1]->ID(), ann->Equip[2]->ID()),
              std::tuple(0, kHat, kCoat));
    EXPECT_EQ(Manager<CHumManage>()->OtherPlayersID, std::vector{kAnn});
    EXPECT_EQ(ann->LocalPos(), (Vec2{100, -60}));
    EXPECT_TRUE(Shown("@Ann/VIPNumber"));

    Walk(kAnn, 1000, 60);
    Wait(1);
    EXPECT_EQ(ann->Pose_Kind(), E_Pose::Walk);
    EXPECT_TRUE(Shown("@Ann"));
    Wait(5);
    EXPECT_EQ(ann->LocalPos(), (Vec2{1000, -60}));
    EXPECT_EQ(ann->Pose_Kind(), E_Pose::Stand);
    EXPECT_FALSE(Shown("@Ann"));  // out of sight
    Receive(32, 2, PacketWriter().Write<int32_t>(kAnn).Write<uint8_t>(8 + 1));
    EXPECT_EQ(ann->Direction(), 1);
    ann->Role()->StopMove();
    EXPECT_EQ(Sent(), Messages{});  // nothing in our name

    Receive(1, 1, PacketWriter().Write<int32_t>(kAnn));
    // The reference doesn't keep her alive: it turns empty when her record is destroyed. Her name
    // stays known until we log out.
    EXPECT_FALSE(ann);
    EXPECT_EQ(map->ChildCount(), 1);
    EXPECT_EQ(Manager<CHumManage>()->NameFindID("Ann"), kAnn);
    LogOut();
    EXPECT_EQ(Manager<CHumManage>()->NameFindID("Ann"), 0);
}

TEST_F(SceneMembers, WhoComesIntoSightWithACrewIsSeen) {
    Appear(kAnn);
    Walk(kAnn, 1000, 60);
    Wait(6);
    EXPECT_FALSE(Shown("@Ann"));
    // The index of a crew, set while she is out of sight, must not keep her hidden when she
    // returns.
    Ann()->m_byTraOrgIdx = 1;
    Walk(kAnn, 100, 60);
    Wait(6);
    EXPECT_TRUE(Shown("@Ann"));
}

TEST_F(SceneMembers, OnlyThoseInTheSceneAndOnTheFloorAreSeen) {
    Appear(kAnn, 102);
    // Both longer tails start with the bytes 2 and 0. If two bytes are left, the first is the
    // floor, 2; if three are left, the first two are a word and the floor is the last, 0. So the
    // length decides.
    const std::pair<PacketText, bool> moves[] = {
        {Move(kAnn, 103), false},
        {Move(kAnn, 101), true},
        {Move(kAnn, 101).Write<uint8_t>(2, 0), false},                 // the floor comes at once,
        {Move(kAnn, 101).Write<uint16_t>(2).Write<uint8_t>(0), true},  // or behind a word
    };
    for (const auto& [message, seen] : moves) {
        Receive(message);
        Step();
        EXPECT_EQ(bool(Find("@Ann")), seen);
    }
    EXPECT_EQ(Ann()->LocalPos(), (Vec2{30, -40}));
}

TEST_F(SceneMembers, NobodyOfTheNextMapIsSeenOnTheOldOne) {
    Switch(C_SystemFlag_OthersName);  // on, which stand in for missing figures
    // We are sent to 102 while the old map is still on the screen, so somebody who shares our
    // scene by its number has no place there yet.
    Receive(Move(kMyId, 102));
    Appear(kAnn, 102);
    Step();
    EXPECT_FALSE(Find("@Ann"));
}

TEST_F(SceneMembers, TheLocalPlayerChangesItsMap) {
    Appear(kAnn);
    // A move within the same scene loads nothing and keeps the others.
    Receive(Move(kMyId, 101));
    EXPECT_EQ(Me()->LocalPos(), (Vec2{30, -40}));
    EXPECT_EQ(SceneLoads(), 0);
    EXPECT_EQ(Manager<CHumManage>()->PlayersInScene().size(), 1u);

    // Scene and shown map are two numbers: 10025 uses the map 10002, and 63501 picks one by the
    // floor, 10000 for 1 and 10083 for 3.
    const struct {
        int scene, floor, map;
    } cases[] = {{10025, 0, 10002}, {101, 0, 101}, {63501, 1, 10000}, {63501, 3, 10083}};
    for (const auto& [scene, floor, shownMap] : cases) {
        Receive(Move(kMyId, scene).Write<uint8_t>(floor));
        EXPECT_EQ(Me()->DataSceneNum, shownMap);
    }
    EXPECT_EQ(Ann()->SceneNum(), 0);  // until the server tells who is still there

    const auto house = Manager<CUtensilManage>();
    // Here the size is the last byte, after a word and the floor. With two bytes in all the 9 is
    // not taken for a size, and the 3 from before stays.
    Receive(Move(kMyId, 63501).Write<uint16_t>(9).Write<uint8_t>(0, 3));
    EXPECT_EQ(house->HomeSceneSize, 3);
    Receive(Move(kMyId, 63501).Write<uint8_t>(0, 9));  // too short to have a size
    EXPECT_EQ(house->HomeSceneSize, 3);
}

// What is told only to those who stand by may end while nobody looks.
TEST_F(SceneMembers, WhoWasOutOfSightIsMetAnew) {
    constexpr int kCat = 14156, kPony = 14157;
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kCat}, COneNpcData{.ID = kPony}});
    // The ID with which many of these messages begin. PacketWriter(ann) copies it, so what one
    // message adds isn't in the next.
    const auto ann = PacketWriter().Write<int32_t>(kAnn);
    // War_Style comes first and is 0 before the fight; the other eight are set by the messages and
    // the call below.
    const auto states = [] {
        const COtherPlayer& her = *Ann();
        return std::vector<int>{int(her.War_Style()), her.KeepsStall(),    her.isDoFishing,
                                her.m_bUseHangingNet, her.m_bisAutoGather, her.bIsBridal,
                                her.BodyOffId,        her.isRiding(),      her.FollowNpcNum};
    };
    // Four ways to lose sight of her: either of us changes the scene, or just the floor. The last
    // move in each brings us together again.
    const std::pair<const char*, std::vector<PacketText>> absences[] = {
        {"I went", {Move(kMyId, 102), Move(kMyId, 101)}},
        {"I went upstairs", {Move(kMyId, 63501).Write<uint8_t>(2), Move(kMyId, 101)}},
        {"she went", {Move(kAnn, 102), Move(kAnn, 101)}},
        {"she went upstairs", {Move(kAnn, 101).Write<uint8_t>(2), Move(kAnn, 101)}},
    };
    for (const auto& [who, moves] : absences) {
        Appear(kAnn);
        TakePet(kCat);
        Receive(15, 16, PacketWriter().Write<uint8_t>(1).Write<int32_t>(kAnn, kPony).Write<uint16_t>(0));
        Receive(23, 123, PacketWriter(ann).Write<uint8_t>(2));
        Receive(105, 5, PacketWriter(ann).Write<uint16_t>(1, 2).Write<bool>(true));
        Receive(23, 138, ann);
        Receive(45, 30, PacketWriter(ann).Write<bool>(true));
        Receive(5, 5, PacketWriter(ann).Write<uint16_t>(kCat));
        Ann()->SetVender(GivenName("Apples"), 1);
        EXPECT_EQ(states(), (std::vector{0, 1, 1, 1, 1, 1, kCat, 1, 1})) << who;
        // The fight starts last, because the vector above expects a War_Style of 0. IsFighter is
        // checked by itself.
        Receive(11, 4, PacketWriter().Write<uint8_t>(2).WriteBytes(ann).Write<uint16_t>(0).Write<uint8_t>(1));
        EXPECT_TRUE(Ann()->IsFighter());

        for (const PacketText& move : moves) Receive(move);
        Appear(kAnn);
        // The new appearance says nothing of these states, so whatever was left of them would
        // stay.
        EXPECT_EQ(states(), std::vector<int>(9)) << who;
    }
}

TEST_F(SceneMembers, WhoeverTrainedWhenHeLeftTheGameComesBackIdle) {
    Appear(kAnn);
    Receive(105, 5, PacketWriter().Write<int32_t>(kAnn).Write<uint16_t>(1, 2).Write<bool>(true));
    Wait(1.5);
    EXPECT_EQ(Ann()->Pose_Kind(), E_Pose::Magic);
    Receive(1, 1, PacketWriter().Write<int32_t>(kAnn));
    Appear(kAnn);
    Wait(1.5);
    EXPECT_EQ(Ann()->Pose_Kind(), E_Pose::Stand);
}

TEST_F(SceneMembers, WhoComesLooksAtUs) {
    Appear(kAnn, 102);
    // The second round meets a record that is already there and was turned to 1, and her coming
    // has to turn her to 4 again.
    for (int time = 0; time < 2; ++time) {
        Receive(Move(kAnn, 101));
        EXPECT_EQ(Ann()->Role()->Direction(), 4);
        Receive(32, 2, PacketWriter().Write<int32_t>(kAnn).Write<uint8_t>(8 + 1));
        EXPECT_EQ(Ann()->Role()->Direction(), 1);
        Receive(Move(kAnn, 102));
    }
}

TEST_F(SceneMembers, WhoIsDressedAnewStaysHiddenAndWithoutShadow) {
    constexpr int kPony = 14157;
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kPony}});
    const auto hasShadow = [] { return Ann()->Role()->Object().Child("Shadow")->IsSelfActive(); };
    Appear(kAnn);
    EXPECT_TRUE(hasShadow());
    Receive(15, 16, PacketWriter().Write<uint8_t>(1).Write<int32_t>(kAnn, kPony).Write<uint16_t>(0));
    Wait(1);
    // Puts the others into the scene anew. The rider has no shadow, and this must not switch it on
    // again.
    Manager<CHumManage>()->AddOtherPlayersAllToScene();
    EXPECT_FALSE(hasShadow());

    Ann()->isDoBathinHome = true;  // with a team, of which only two are shown
    Ann()->Role()->Object().SetActive(false);
    // A figure that was hidden stays hidden here; the message that she moved is what shows her.
    Manager<CHumManage>()->AddOtherPlayersAllToScene();
    EXPECT_FALSE(Shown("@Ann"));
    Receive(Move(kAnn, 101));
    EXPECT_TRUE(Shown("@Ann"));
}

TEST_F(SceneMembers, WalkingAwayEndsTheGatheringOnTheServerToo) {
    Me()->SetAutoGather(true);
    // Walking ends the gathering, and the server hears of it by a 0. The check asks whether that
    // message is among those sent, as the walk may send its own.
    Me()->Role()->WalkTo_MapPt(50, 50);
    EXPECT_FALSE(Me()->m_bisAutoGather);
    EXPECT_THAT(Sent(), testing::Contains(Message(23, 73, PacketWriter().Write<int32_t>(0))));
}

TEST_F(SceneMembers, ACrowdGetsItsFiguresBitByBit) {
    // Lets kAnn - 1 others appear, which makes kAnn children with the own figure. She comes last,
    // so hers isn't made yet when her pose is told.
    for (int id = 1; id <= kAnn; ++id)
        if (id != kMyId) Appear(id);
    ASSERT_FALSE(Ann()->Role());
    Receive(32, 2, PacketWriter().Write<int32_t>(kAnn).Write<uint8_t>(46 + 3));
    Step(10);
    EXPECT_EQ(map->ChildCount(), kAnn);
    EXPECT_EQ(Ann()->Pose_Kind(), E_Pose::Sit);
}

// Their poses are told first, as they last took one by themselves.
TEST_F(SceneMembers, WhoIsBusyBeforeTheFigureComesIsSeenAtIt) {
    constexpr int kFisher = kAnn - 1;
    for (int id = 1; id <= kAnn; ++id)
        if (id != kMyId) Appear(id);
    for (const int id : {kFisher, kAnn}) {
        ASSERT_FALSE(Manager<CHumManage>()->FindOther(id)->Role());
        Receive(32, 2, PacketWriter().Write<int32_t>(id).Write<uint8_t>(8 + 2));
    }
    // Both were told to stand and now get busy, still without a figure. When it comes, it must
    // show what they do and not the last pose told.
    Receive(23, 123, PacketWriter().Write<int32_t>(kFisher).Write<uint8_t>(2));
    Receive(23, 138, PacketWriter().Write<int32_t>(kAnn));
    Step(10);
    EXPECT_EQ(Manager<CHumManage>()->FindOther(kFisher)->Pose_Kind(), E_Pose::Sit);
    EXPECT_EQ(Ann()->Pose_Kind(), E_Pose::Prepare);
}

TEST_F(SceneMembers, NamesAndSmokeStandInForMissingFigures) {
    // Joins the names of what hangs in the map besides the own figure, which is called Role. The
    // steps before let figures, names and smoke come and go.
    const auto there = [&] {
        Step(2);
        std::string names;
        for (const SceneObject* child : map->Children())
            if (child->Name() != "Role") names += child->Name();
        return names;
    };
    Switch(C_SystemFlag_OthersName);  // on
    Appear(kAnn);
    Ann()->SetWar_Style(E_WarType::War_Event);
    EXPECT_EQ(there(), "Players20");
    EXPECT_TRUE(Shown("@Ann/FightSmoke"));
    Switch(C_SystemFlag_OthersPlayer);
    EXPECT_EQ(there(), "FightSmoke");
    // The depth follows y on the map. The smoke has just her 60; the name lies 88 above it, with
    // 388 at 300 and 128 at 40.
    EXPECT_EQ(Ann()->m_NoRoleFightSmoke->Get<Panel>()->Depth(), 60);
    Ann()->SetWar_Style(E_WarType::War_None);
    EXPECT_EQ(there(), "FloatingName");
    Walk(kAnn, 100, 300);
    Wait(2);
    EXPECT_EQ(Ann()->NamePanel()->Depth(), 388);
    Receive(Move(kAnn, 101));
    Step(2);
    EXPECT_EQ(Ann()->NamePanel()->Depth(), 128);
    Switch(C_SystemFlag_OthersName);
    EXPECT_EQ(there(), "");

    Ann()->SetWar_Style(E_WarType::War_Event);
    // The others are switched on again, but she still fights, so the smoke stays and no figure is
    // made.
    Switch(C_SystemFlag_OthersPlayer);
    EXPECT_EQ(there(), "FightSmoke");
    // The smoke hangs in the map by itself, so it has to be removed when she leaves the scene.
    Receive(Move(kAnn, 102));
    EXPECT_EQ(there(), "");
    Switch(C_SystemFlag_OthersName);
    Receive(Move(kAnn, 101));
    EXPECT_EQ(there(), "Players20");
    Switch(C_SystemFlag_OthersPlayer);
    Ann()->SetWar_Style(E_WarType::War_Guest);  // gets a figure only after the fight
    Switch(C_SystemFlag_OthersPlayer);
    EXPECT_EQ(there(), "FloatingName");
    Ann()->SetWar_Style(E_WarType::War_None);
    EXPECT_EQ(there(), "Players20");
}

// Only the wearer of such a cape sees them, and no more than a shade.
TEST_F(SceneMembers, WhoHidesShowsNeitherClothesNorPets) {
    constexpr int kCat = 14156, kFox = 12500, kSeeingCape = 25703;
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kCat}, COneNpcData{.ID = kFox}});
    Load(DataMgrs::ItemData, {COneItemData{.ID = kCoat, .FitType = 2}, {.ID = kSeeingCape, .FitType = 6}});
    const auto ann = PacketWriter().Write<int32_t>(kAnn);
    // With this cape we get a figure of her although the others are switched off, so there is
    // something whose clothes can be asked.
    Me()->Equip[6]->SetID(kSeeingCape);
    Switch(C_SystemFlag_OthersPlayer);
    Appear(kAnn);
    TakePet(kCat);
    Receive(5, 12, PacketWriter(ann).Write<uint8_t>(1));
    // Going into another body and out of it must not bring the clothes back while she is hidden.
    Receive(5, 5, PacketWriter(ann).Write<uint16_t>(kFox));
    Receive(5, 5, PacketWriter(ann).Write<uint16_t>(0));
    Step(2);
    ASSERT_TRUE(Ann()->m_cGoFightNpc);
    EXPECT_FALSE(Ann()->m_cGoFightNpc->CurrentShowObj());
    EXPECT_EQ(Ann()->Role()->WornItem(2), 0);
    Switch(C_SystemFlag_OthersPlayer);
    Step(2);
    EXPECT_TRUE(Ann()->m_cGoFightNpc->CurrentShowObj());
    EXPECT_EQ(Ann()->Role()->WornItem(2), kCoat);
}

TEST_F(SceneMembers, APetStaysAwayWhileItsMasterIsBusy) {
    constexpr int kCat = 14156;
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kCat}});
    // The pet is sent again each time, so the answer depends on what its master does now.
    const auto isSeen = [&] {
        TakePet(kCat);
        Step(2);
        return bool(Ann()->m_cGoFightNpc->CurrentShowObj());
    };
    Appear(kAnn);
    EXPECT_TRUE(isSeen());
    Ann()->SetWar_Style(E_WarType::War_Event);
    EXPECT_FALSE(isSeen());
    Ann()->SetWar_Style(E_WarType::War_None);
    EXPECT_TRUE(isSeen());
    Ann()->SetDoLoveBath(true);
    Ann()->SetTeamStatus(E_TeamStatus::Leader);
    // The bath is over, but she leads a team by now, and that keeps the pet away as well.
    Ann()->SetDoLoveBath(false);
    Step(2);
    EXPECT_FALSE(Ann()->m_cGoFightNpc->CurrentShowObj());
}

TEST_F(SceneMembers, WhoGetsOffOnTheWayWalksOn) {
    constexpr int kPony = 14157;
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kPony}});
    Appear(kAnn);
    Receive(15, 16, PacketWriter().Write<uint8_t>(1).Write<int32_t>(kAnn, kPony).Write<uint16_t>(0));
    Walk(kAnn, 1000, 60);
    Step(5);
    // Getting off changes how she moves and not where she goes: the pose has to be Walk at once,
    // without a stop in Stand.
    Receive(15, 17, PacketWriter().Write<int32_t>(kAnn));
    EXPECT_EQ(Ann()->Pose_Kind(), E_Pose::Walk);
}

TEST_F(SceneMembers, AVipStandsInLightIfHeWantsTo) {
    Appear(kAnn);
    Ann()->SetVIPLightLevel(3);
    EXPECT_TRUE(Shown("@Ann/VIP_MagicCircle"));
    Ann()->ShowVIPLight = 0;  // he has never chosen
    Ann()->SetVIPLightLevel(3);
    EXPECT_FALSE(Shown("@Ann/VIP_MagicCircle"));
}

TEST_F(SceneMembers, NamesReadAsTheyWereTyped) {
    constexpr int kCat = 14156;
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kCat}});
    // Labels can take brackets as codes, such as the [00FF00] for a colour. In a name they are
    // plain text and have to survive in the figure, the floating name and the messages.
    Appear(kAnn, 101, "[u]Ann");
    EXPECT_TRUE(Shown("@[u]Ann/Body"));
    Switch(C_SystemFlag_OthersName);  // on
    Switch(C_SystemFlag_OthersPlayer);
    Step(2);
    EXPECT_EQ(TextOf("FloatingName"), "[u]Ann");
    Me()->AddFollowNpc(kCat)->SetName(GivenName("[u]Tom"));
    Me()->DelFollowNpcFIdx(1);
    EXPECT_EQ(Told(), std::vector<std::string>{"[u]Tom#40041"});
}

// Whatever began or ended meanwhile, he looks like somebody who was seen all the time.
TEST_F(SceneMembers, WhoWasHiddenGoesOnWithWhatHeDoes) {
    constexpr int kPony = 14157, kFox = 12500;
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kFox}, COneNpcData{.ID = kPony}});
    const auto tell = [](int type, int kind, auto... bytes) {
        return PacketWriter().Write<uint8_t>(type, kind).Write<int32_t>(kAnn).Write<uint8_t>(bytes...);
    };
    // The word is written as two bytes, the low one first: 12500 becomes 212 and 48.
    const auto body = [&](int npc) { return tell(5, 5, npc & 0xff, npc >> 8); };
    const struct {
        const char* what;
        PacketText begins, ends;
        E_Pose pose;
    } cases[] = {
        {"sits", tell(32, 2, 46 + 5), tell(32, 2, 8 + 3), E_Pose::Sit},
        {"rides", PacketWriter().Write<uint8_t>(15, 16, 1).Write<int32_t>(kAnn, kPony).Write<uint16_t>(0),
         tell(15, 17), E_Pose::Riding},
        {"fishes", tell(23, 123, 2), tell(23, 122), E_Pose::Sit},
        {"gathers", tell(23, 138), tell(23, 137), E_Pose::Prepare},
        {"gathers alone", tell(185, 1), tell(185, 2), E_Pose::Sit},
        {"trains", tell(105, 5, 1, 0, 2, 0, 1), tell(105, 5, 1, 0, 2, 0, 0), E_Pose::Magic},
        {"is a fox", body(kFox), body(0), E_Pose::Stand},
    };
    // When hidden, she is switched off before the message and then on, off and on again. These are
    // four switches, so the figure is back when it is read. The waits let it settle into its pose.
    const auto look = [&](const PacketText& message, bool hidden) {
        if (hidden) Switch(C_SystemFlag_OthersPlayer);
        Receive(message);
        Wait(1.5);
        for (int times = 0; hidden && times < 3; ++times) {
            Switch(C_SystemFlag_OthersPlayer);
            Wait(1.5);
        }
        const auto figure = Ann()->Role();
        return std::tuple(figure->CurrPose(), figure->NowForcePose(), +figure->Direction(), Ann()->BodyOffId,
                          Shown("@Ann/AutoGatherEffect"));
    };
    for (const auto& [what, begins, ends, pose] : cases) {
        SCOPED_TRACE(what);
        // Each run starts with her standing towards 7 and ends with her leaving, so nothing passes
        // from the seen run to the hidden one.
        const auto looks = [&](bool hidden) {
            Appear(kAnn);
            Receive(tell(32, 2, 8 + 7));
            const auto busy = look(begins, hidden), idle = look(ends, hidden);
            Receive(1, 1, PacketWriter().Write<int32_t>(kAnn));
            return std::pair(busy, idle);
        };
        // The run in plain sight is the measure. The table fixes its first pose alone; the rest is
        // compared between the two runs.
        const auto seen = looks(false);
        EXPECT_EQ(std::get<0>(seen.first), pose);
        EXPECT_EQ(looks(true), seen);
    }
}

TEST_F(SceneMembers, WearWhatTheServerSays) {
    const auto worn = [](int slot) { return Ann()->Equip[slot]->ID(); };
    const auto about = [](auto... items) {
        return PacketWriter().Write<int32_t>(kAnn).Write<uint16_t>(items...);
    };
    Appear(kAnn);
    // 5, 2 puts a thing on, 5, 1 takes one off, and 5, 0 gives the whole set, so the cap missing
    // in it goes too. 777 has no row and the apple no place, and neither may land in slot 0.
    Receive(5, 2, about(kCap));
    EXPECT_EQ(worn(1), kCap);
    Receive(5, 1, about(kCoat));
    EXPECT_EQ(worn(2), 0);
    Receive(5, 0, about(777, kApple, kCoat));
    EXPECT_EQ(std::tuple(worn(0), worn(1), worn(2)), std::tuple(0, 0, kCoat));

    Receive(5, 29, about(kHat));  // only what is worn on the back has an item behind its look
    Receive(5, 29, about(kCape));
    EXPECT_EQ(std::tuple(Ann()->Equip[1]->OrgID(), Ann()->Equip[6]->OrgID()), std::tuple(0, kCape));
    Receive(5, 12, PacketWriter().Write<int32_t>(kAnn).Write<uint8_t>(1));
    EXPECT_EQ(std::tuple(Ann()->Sex, Ann()->HeadStyle), std::tuple(2, 0));
}

TEST_F(SceneMembers, TheirPetsTakeAndLoseWeapons) {
    constexpr int kCat = 14156;
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kCat}});
    const auto ann = PacketWriter().Write<int32_t>(kAnn);
    Appear(kAnn);
    Receive(23, 70, ann);  // there is none yet
    // Place 3 takes what has a FitType of 3. The apple has another, so it is refused and the sword
    // stays.
    const auto weapon = Ann()->AddFollowNpc(kCat)->Equips[3];
    Receive(23, 69, PacketWriter(ann).Write<uint16_t>(kSword));
    Receive(23, 69, PacketWriter(ann).Write<uint16_t>(kApple));
    EXPECT_EQ(weapon->ID(), kSword);
    Receive(23, 70, ann);
    EXPECT_EQ(weapon->ID(), 0);
}

TEST_F(SceneMembers, TheShelvesTakeOnlyBlueprints) {
    // Place 10 is the one watched: nothing lands there when 11 is named, the plan goes in, the
    // apple can't push it out, and 0 empties it.
    for (const auto& [kind, shelf] : {std::pair(13, Me()->BookCaseSpace), {24, Me()->BookDeskSpace}}) {
        const auto put = [&](int place, int item) {
            Receive(5, kind, PacketWriter().Write<uint8_t>(place).Write<uint16_t>(item));
            return std::pair<int, int>(shelf[10]->ID(), shelf[10]->Quant());
        };
        EXPECT_EQ(put(11, kPlan), std::pair(0, 0));
        EXPECT_EQ(put(10, kPlan), std::pair(kPlan, 1));
        EXPECT_EQ(put(10, kApple), std::pair(kPlan, 1));
        EXPECT_EQ(put(10, 0), std::pair(0, 0));
    }
}

TEST_F(SceneMembers, AStallIsAskedForByItsSign) {
    Appear(kAnn);
    Ann()->SetVender(GivenName("Apples"), 1);
    Step();
    EXPECT_EQ(TextOf("VenderName"), "Apples");
    Tap("VenderPic");
    EXPECT_EQ(Sent(), Messages{Message(23, 32, PacketWriter().Write<int32_t>(kAnn))});
    Ann()->UnSetVender();
    EXPECT_FALSE(Shown("VenderPic"));
}

TEST_F(SceneMembers, WhatMakesNoSenseChangesNothing) {
    Appear(kAnn);
    // The first three speak of an ID nobody has. The others break off too early: a walk without
    // its goal, a move without its scene, and an appearance that must not leave half a player 21
    // behind.
    Walk(999, 5, 5);
    Receive(Move(999, 101));
    Receive(1, 1, PacketWriter().Write<int32_t>(999));
    Receive(6, 1, PacketWriter().Write<int32_t>(kAnn).Write<uint8_t>(2));
    Receive(PacketWriter().Write<uint8_t>(7).Write<int32_t>(kMyId));
    Receive(PacketWriter().Write<uint8_t>(4).Write<int32_t>(21).Write<uint8_t>(1));
    Wait(1);
    EXPECT_EQ(Manager<CHumManage>()->OtherPlayers.size(), 1u);
    EXPECT_EQ(Ann()->LocalPos(), (Vec2{100, -60}));
    EXPECT_EQ(Me()->SceneNum(), 101);
}

}  // namespace
