// The own player on a real map, against the sample server.
#include "client/actions/CFollowNpc.h"
#include "client/actions/CINNManager.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/chars/Cplayer.h"
#include "client/chars/TMapNpc.h"
#include "client/events/CEventManage.h"
#include "client/events/NowScene.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/items/TEquip.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "client/map/CMap.h"
#include "client/social/chat/ChatBuffer.h"
#include "client/social/guild/COrganManager.h"
#include "client/town/CTownManager.h"
#include "engine/resource/Config.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/fight/Fighter.h"
#include "sample/server/items/Equipment.h"
#include "sample/server/pvp/Arena.h"
#include "sample/server/social/Guilds.h"
#include "sample/server/town/OwnTown.h"
#include "tests/sample/WorldTest.h"

namespace {

// The tool without which gathering doesn't start.
constexpr int kVacuumCleaner = 25730;

// Each test begins with the player alone in the world, so that no resident gets in his way.
// Player() asks for him at every call, while Me() is his counterpart on the server.
class PlayerInWorld : public WorldTest {
protected:
    void SetUp() override { ASSERT_TRUE(Enter() && Follow("server residents-leave")); }
    static Ref<Cplayer> Player() { return QZ::InGamePlayer(); }
};

TEST_F(PlayerInWorld, SitsDownAfterAMinuteWithoutAStep) {
    // The walk starts the minute anew: 50 seconds after it he still stands, though more than 80
    // have passed since the login. Another 11 make 61, and he sits.
    ASSERT_TRUE(Follow("wait 30\nwalk 1100,1060\nwait 50"));
    EXPECT_EQ(Player()->Pose_Kind(), E_Pose::Stand);
    ASSERT_TRUE(Follow("wait 11"));
    EXPECT_EQ(Player()->Pose_Kind(), E_Pose::Sit);
}

TEST_F(PlayerInWorld, FishesOnlyAtTheWaterAndUntilHeWalks) {
    Player()->DoFishing(1, 1);
    EXPECT_TRUE(Follow("until told 附近没有水"));

    // Eastwards the river runs through the town.
    int bank = 1010;
    while (bank < 4000 && CMap::GetMapBlock(bank + 60, 780) != E_Block::Sea) bank += 20;
    // The search went eastwards in steps of 20 until the point 60 ahead was water. With water from
    // x 1300 on, it would stop at 1250, as 1310 is wet and 1290 was not.
    ASSERT_TRUE(Follow(fmt::format("server goto 101 {} 780\nwait 2", bank)));
    // The bag is emptied first so that the rod lies at place 1, which UseItem is given below.
    ASSERT_TRUE(Follow("server empty-bag\nserver give 34041\nwait 0.2"));  // a rod
    Player()->DoFishing(1, 1);
    ASSERT_TRUE(Follow("wait 0.2"));
    EXPECT_EQ(std::tuple(Player()->isDoFishing, Player()->FishKind, Player()->Pose_Kind()),
              std::tuple(true, 1, E_Pose::Sit));
    // A tap to the left makes him walk, and that ends the fishing.
    ASSERT_TRUE(Follow("tap -80,0\nwait 0.2"));
    EXPECT_FALSE(Player()->isDoFishing);

    // The walk led him away from the bank, so he is put back before the rod is tried.
    ASSERT_TRUE(Follow(fmt::format("server goto 101 {} 780\nwait 2", bank)));
    for (const char* then : {"wait 0.5", "until told 不钓了"}) {  // the rod begins it, and ends it
        Form<CUI_ItemForm>()->UseItem(1);
        EXPECT_TRUE(Follow(then));
    }
}

TEST_F(PlayerInWorld, GathersOnlyWithTheTool) {
    Player()->DoStartAutoGather(1);
    EXPECT_FALSE(Player()->m_bisAutoGather);
    // The tool is put on in the client alone; the server doesn't know of it.
    Player()->Equip.back()->SetID(kVacuumCleaner);
    Player()->DoStartAutoGather(1);
    ASSERT_TRUE(Follow("wait 1"));
    EXPECT_EQ(Player()->AutoGatherIdx, 1);
    // The server's message names him together with a zero, and has to clear both the flag and the
    // number of what he gathers.
    ASSERT_TRUE(Follow(fmt::format("server send 23 137 i:0 i:{}\nwait 0.2", Me().Id())));
    EXPECT_FALSE(Player()->m_bisAutoGather || Player()->AutoGatherIdx);
}

// The server counts him as there already, and would take everybody's number for that of a stranger.
TEST_F(PlayerInWorld, LeavesThePeopleOfAMapAloneOnceHeIsLedToTheNext) {
    Player()->Equip.back()->SetID(kVacuumCleaner);
    Player()->DoStartAutoGather(1);
    ASSERT_TRUE(Follow("server goto 104 380 660"));
    // Steps one by one to stop within the change, when the new map has been announced but isn't
    // there yet. Waiting for the scene would miss that moment.
    for (int i = 0; i < 100 && !Manager<GameRoot>()->IsChangingPlayerScene(); ++i) Step();
    ASSERT_TRUE(Manager<GameRoot>()->IsChangingPlayerScene());
    EXPECT_FALSE(Player()->m_bisAutoGather);
    const auto events = Manager<CEventManage>();
    // The old map's events still run, so its people can still be tapped.
    ASSERT_EQ(events->NowRunningEve(), 101);
    // Taps everybody on the old map and skips numbers that nobody has. None of these taps may
    // begin an event or the gathering.
    for (int person = 1; person <= events->NPCCount(); ++person)
        if (const auto npc = NowScene::MapNpc(person)) CNpcAction::TapMapNpc(npc->ID, person);
    EXPECT_FALSE(events->DoingEvent() || Player()->m_bisAutoGather);
    EXPECT_TRUE(Follow("until scene 104"));
}

TEST_F(PlayerInWorld, PassesADoorWhileTheDownloadServerIsAway) {
    const std::string address = Config::Text("download.address");
    // Nothing answers at this address, so fetching the map fails until the right one is put back.
    // The client then has to go on by itself, without a second order from the server.
    Config::Override("download.address", "http://127.0.0.1:1");
    ASSERT_TRUE(Follow("server goto 104 380 660\nwait 8"));
    Config::Override("download.address", address);
    ASSERT_TRUE(Follow("until scene 104"));
    EXPECT_EQ(Manager<CEventManage>()->NowRunningEve(), 104);
}

TEST_F(PlayerInWorld, DoesntGoHomeForWantOfFoodWhileTheNextMapIsFetched) {
    const std::string address = Config::Text("download.address");
    const auto play = Manager<CAutoPlayManager>();
    // With one point of life and nine rice balls he has reason to eat and enough to do it with, so
    // going home would be wrong.
    ASSERT_TRUE(Follow("server empty-bag\nserver give 35700\nserver give 33001 9\nserver life 1\nwait 0.2"));
    for (const auto flag : {E_AutoFlags::EndFightEat, E_AutoFlags::NoneFoodLeave})
        play->settings.Flag(flag) = true;
    play->DoStartWork();
    Config::Override("download.address", "http://127.0.0.1:1");
    // Automatic play goes on for the twelve seconds in which the map can't be fetched. That he
    // can't eat meanwhile must not be taken for a lack of food.
    ASSERT_TRUE(Follow("server goto 104 380 660\nwait 12"));
    Config::Override("download.address", address);
    // He is looked at again five seconds after arriving, as going home might begin late.
    EXPECT_TRUE(Follow("until scene 104\nwait 5\nexpect scene 104"));
    // From one point to more than half shows that he has eaten.
    EXPECT_GT(Player()->Hp, Player()->MaxHp() / 2);
}

TEST_F(PlayerInWorld, DrinksABottleUpToTheLastDrop) {
    constexpr const char* kDrink = "server life 1\nserver ask 23 15 bag:33100 1 0 0\nwait 0.1";
    ASSERT_TRUE(Follow("server empty-bag\nserver give 33100"));
    // The bottle is nearly used up on the server, which spares the test hundreds of drinks.
    Me().character->bag.at(Player()->FindItem(33100, 0)).used = 2990;
    ASSERT_TRUE(Follow(kDrink));
    // From 1 to 11 means that the bottle gave the last 10 it had.
    EXPECT_EQ(Player()->Hp, 11);
    EXPECT_TRUE(Follow("until told 瓶子空了\nexpect server holds 33100 0\nexpect same-bag"));
}

TEST_F(PlayerInWorld, DeletesHisAccount) {
    ASSERT_TRUE(Follow("server ask 35 6 t:demo\nwait 0.2"));
    EXPECT_EQ(server.accounts.Find("demo"), nullptr);
}

TEST_F(PlayerInWorld, GetsOffWhereHeGotOn) {
    const auto body = Player()->Role()->FShowContainer();
    const Vec3 before = body->Position();
    // Two rides, since a height that isn't taken back completely might show on the second one. He
    // walks back to where he began before he gets off, so the places can be compared exactly.
    for (int ride = 0; ride < 2; ++ride) {
        ASSERT_TRUE(Follow("server ride 3\nwait 1\nwalk 1100,1060\nwalk 1010,1020"));
        EXPECT_GT(body->Position().y, before.y);
        ASSERT_TRUE(Follow("server ride 0\nwait 0.2"));
        EXPECT_EQ(body->Position(), before);
    }
}

TEST_F(PlayerInWorld, WhatIsWornRaisesTheMostLifeOfHimAndHisPet) {
    // A reference into the server's state, so its most life is the present one whenever it is
    // asked.
    const Pet& pet = Me().character->State<Pets>().line.at(0);
    // Compares client and server for both at every call, then returns the two numbers for the next
    // comparison.
    const auto most = [&] {
        EXPECT_EQ(Player()->MaxHp(), Me().character->maxHp);
        EXPECT_EQ(Player()->GetFollowNpc(1)->m_iMaxHP, pet.MaxHp());
        return std::pair(Player()->MaxHp(), pet.MaxHp());
    };
    const auto [his, its] = most();
    ASSERT_TRUE(Follow("server empty-bag\nserver give 11221 2"));  // swords with 10 life
    Me().character->bag.at(1).enhancement = 1;                     // and 3 more for each level
    // He puts on the sword from place 1, which was enhanced and brings 10 + 3, and the pet gets
    // the plain one from place 2, which brings 10.
    Me().Ask(23, 11, PacketWriter().Write<uint8_t>(1));
    Me().Ask(23, 17, PacketWriter().Write<uint8_t>(pet.place, 2));
    ASSERT_TRUE(Follow("wait 0.2"));
    EXPECT_EQ(most(), std::pair(his + 13, its + 10));
    ASSERT_TRUE(Follow("server level 30\nwait 0.2"));
    // The level raises his most life, and his life has to be filled up to it. The most is read
    // anew here and after the next request.
    EXPECT_EQ(Player()->Hp, most().first);
    Me().Ask(23, 12, PacketWriter().Write<uint8_t>(3, 1));
    ASSERT_TRUE(Follow("wait 0.2"));
    EXPECT_EQ(Player()->Hp, most().first);
}

TEST_F(PlayerInWorld, ExchangesPetsAsTheServerDoes) {
    const auto inn = Manager<CINNManager>();
    // A reference to the server's line of pets. The first one is fetched anew by its index each
    // time, because the exchange replaces it.
    auto& line = Me().character->State<Pets>().line;
    line[0].equipment[2].item = 11221;  // a sword with 10 life
    // The sword was written straight into the server's state, so the client has to be told of the
    // new strength and life before the two are compared.
    TellPetStrength(Me(), line[0]);
    SetPetLife(Me(), line[0], line[0].MaxHp(), 0);
    inn->SavePet({1});
    ASSERT_TRUE(Follow("wait 0.2"));
    EXPECT_EQ(inn->INNFNpcList()[1].HP, inn->INNFNpcList()[1].MaxHp());
    // One pet from the inn and two other things go in, and a single pet comes out, so the line has
    // one member again.
    inn->SwapPet({1}, {3, 2});
    ASSERT_TRUE(Follow("wait 0.2\nexpect quiet"));
    ASSERT_EQ(line.size(), 1u);
    const auto cat = Player()->GetFollowNpc(Player()->FindOrderFNpc(1));
    // Place, kind and most life are taken from the server's pet, so the client must have worked
    // out the same result by itself.
    EXPECT_EQ(std::tuple(Player()->FollowNpcNum, cat->m_byIndex, cat->ID, cat->m_iMaxHP, cat->Name.Typed()),
              std::tuple(1, line[0].place, line[0].npc, line[0].MaxHp(), "铃铛猫"));
    EXPECT_EQ(cat->Atk, Fighter::Of(Me(), line[0]).attack);
    EXPECT_TRUE(inn->CheckPetExist(14081) && inn->CheckPetExist(14302) && !inn->CheckPetExist(14156));

    // Every new pet stands second behind the cat and goes straight to the inn. The rounds from 2
    // to 7 find room, and in round 8 he is told that there is none left.
    for (int boarded = 2; boarded < 9; ++boarded) {
        ASSERT_TRUE(Follow("server pet 14302"));
        inn->SavePet({2});
        ASSERT_TRUE(Follow(boarded < 8 ? "wait 0.1\nexpect quiet" : "until told 客栈没有空位了"));
    }
}

TEST_F(PlayerInWorld, FindsNoWaterBesideTheSofa) {
    ASSERT_TRUE(Follow("server furnish 39156 36 42\nserver house\nuntil storey 0\nwalk 640,560"));
    Player()->DoFishing(1, 1);
    EXPECT_TRUE(Follow("until told 附近没有水"));
}

TEST_F(PlayerInWorld, HearsOnceWhatAllFieldsBringOrThatNothingFitsIn) {
    // Works on the town that the server keeps for this player, so changes to it take effect
    // without a message from the client.
    OwnTown town(Me());
    town.Found(OwnTown::Plan::Full);
    ASSERT_TRUE(Follow("tap Btn_Town\nuntil scene 25000"));
    // Sets the minutes to 59, so that the one minute which passes completes the hour. Every field
    // is sown once before that, and the store decides whether the harvest fits in.
    const auto harvest = [&town](int store) {
        town.kept.have.fill(store);
        town.kept.minutes = 59;
        for (auto& [slot, one] : town.kept.slots) one.sowings = 1;
        town.PassMinute();
    };
    harvest(0);  // 300, more than one message can tell
    // The two messages together make the 300: 255 and the remaining 45.
    EXPECT_TRUE(Follow("until told 多了255份\nuntil told 多了45份"));
    harvest(99999);
    ASSERT_TRUE(Follow("wait 0.2"));
    // Counts over the whole chat, so one line for each field that found no room would fail.
    EXPECT_EQ(std::ranges::count_if(
                  Manager<ChatBuffer>()->ChatListBuff(),
                  [](const ChatLine& line) { return line.text.find("放不下") != std::string::npos; }),
              1);
}

TEST_F(PlayerInWorld, GetsTheTaxesThatHisTownShowsAlsoForTheTimeAway) {
    OwnTown town(Me());
    town.Found(OwnTown::Plan::Grown);
    town.kept.have.fill(99999);  // nothing grows in the meantime
    const auto passHour = [&town] {
        town.kept.minutes = 59;
        town.PassMinute();
    };
    const int32_t gold = Me().character->gold;
    // The first hour passes while he is outside, the second below while he is in his town. Both
    // have to bring the same sum.
    passHour();
    ASSERT_TRUE(Follow("tap Btn_Town\nuntil scene 25000\nwait 1.5"));
    const int taxes = Manager<CTownManager>()->Figures().back();
    EXPECT_GT(taxes, 0);
    // With 1000 gold and taxes of 40, this is 1040 here and 1080 after the second hour.
    EXPECT_EQ(Me().character->gold, gold + taxes);
    passHour();
    EXPECT_EQ(Me().character->gold, gold + 2 * taxes);
}

TEST_F(PlayerInWorld, BringsHisWinsIntoTheGuildThatHeFounds) {
    // The wins have to be there before the founding, since the guild takes them over from its
    // founder.
    Me().character->State<ArenaRecord>().wins = 3;
    const auto serial =
        static_cast<uint32_t>(FoundGuild(server, GuildCard::Of(*Me().character), {"new"}).serial);
    ASSERT_TRUE(Follow("wait 1"));
    const auto guilds = Manager<COrganManager>();
    EXPECT_EQ(guilds->OrgTotalWin(), 3);
    const auto listed = std::ranges::find(guilds->Top100List, serial, &T_OrganWin::OrgSerialNo);
    // The entry is read below, so the test has to stop here if the guild isn't listed.
    ASSERT_NE(listed, guilds->Top100List.end());
    EXPECT_EQ(listed->OrgWinNum, 3);
}

// This world has one server for each database, so the client is told that it is on a second one.
TEST_F(PlayerInWorld, ChangesTheServerWithoutAskingForThePassword) {
    ASSERT_TRUE(
        Follow("server send 1 9 w:202 1\ntap Btn_BackGround_2/Btn_6\nuntil shown Form_System\n"
               "tap Btn_ChangeServer\nwait 0.1"));
    // Without a choice the button can't be tapped, so the script itself has to fail.
    EXPECT_FALSE(Follow("tap ChangeServer/Btn_OK")) << "before one is chosen";
    // The old UI_Main has to go first. Waiting at once for it to be shown would be met before the
    // change had begun.
    ASSERT_TRUE(
        Follow("tap ChangeServer/01\ntap ChangeServer/Btn_OK\n"
               "until gone UI_Main\nuntil shown UI_Main 20"));
    EXPECT_EQ(Manager<ServerSettings>()->ServerID(), 201);
}

// After some seconds without an answer he may ask again. Once the server has answered he is counted as there,
// but sees the button until the map has come.
TEST_F(PlayerInWorld, ComesToHisTownAndBackAlsoWithASecondTap) {
    // The same request leads him to the town in the first round and back in the second.
    for (const char* way : {"until scene 25000", "until scene 101"}) {
        const auto town = Manager<CTownManager>();
        ASSERT_TRUE(Follow("servers freeze"));
        // The second request follows at once, while the first is still without an answer, and must
        // not count as a wish to go back.
        for (int i = 0; i < 2; ++i) town->Send_EnterTown();
        ASSERT_TRUE(Follow("wait 3.5"));
        town->Send_EnterTown();
        ASSERT_TRUE(Follow("servers wake"));
        for (int i = 0; i < 100 && !Manager<GameRoot>()->IsChangingPlayerScene(); ++i) Step();
        // By now the server has answered but the map is still on its way, so this tap comes too
        // late and has to be ignored.
        town->Send_EnterTown();
        // The scene is checked again after two seconds, since one request too many would have led
        // him back by then.
        EXPECT_TRUE(Follow(std::string(way) + "\nwait 2\n" + way + " 0.1\nexpect not told 现在不能这么做"));
    }
}

}  // namespace
