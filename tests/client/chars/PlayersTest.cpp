/*
 * Tests the record of a player by itself and as messages change it: position and pose, look,
 * money, missions, worn things, fight values and the places of the bag. Many tests make a lone
 * Cplayer, with a bare CRoleAction where a figure is needed. Two build a game with CHumManage and
 * feed it, one by calling its handlers directly and one through RevMessage, and then read the
 * player it holds. The fixture loads the items; NPC and formula rows are loaded by the tests that
 * need them.
 */
#include <gtest/gtest.h>

#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/base/data/CFormulaDataManager.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/E_ElementType.h"
#include "client/base/types/ItemRecords.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightManager.h"
#include "client/items/CBankThing.h"
#include "client/items/TEquip.h"
#include "tests/client/base/data/Tables.h"

namespace {

constexpr int kSword = 1, kApple = 2, kHat = 3;

class Players : public testing::Test {
protected:
    // Members are built before this body runs, so the world is there when the table is made. The
    // FitType of 3 is also the place where the sword is worn.
    Players() {
        DataMgrs::ItemData = MakeManager<CItemDataManager>();
        DataMgrs::ItemData->Load(FileOf<COneItemData>({{.ID = kSword, .FitType = 3, .SkillLink = 77},
                                                       {.Kind = 20, .ID = kApple},
                                                       {.ID = kHat, .FitType = 1}}));
    }
    World m_world;
};

TEST_F(Players, BeginInTheColoursOfThePictures) {
    const auto player = Record::Make<Cplayer>();
    EXPECT_EQ(player->PlayerPallet, rPallet(4));
    for (const auto& item : player->Equip) EXPECT_EQ(item->ID(), 0);
    // Places count from 1 to 50, and FindItem answers 0 when nothing is found.
    EXPECT_EQ(player->Thing.size(), 51u);
    player->DestX = 30;
    player->DestY = 40;
    EXPECT_EQ(player->LocalPos(), (Vec2{30, -40}));
    EXPECT_EQ(player->Pose_Kind(), E_Pose::None);
    Destroy(player);
    EXPECT_EQ(Record::Count(), 0u);  // with all of its things
}

TEST_F(Players, StandWhereTheyArePutAndLookWhereTheyGo) {
    const auto player = Record::Make<Cplayer>();
    player->SetRole(SceneObject::Create("Figure")->Add<CRoleAction>());
    // Both signs of y mean the same point.
    for (const int y : {5, -5}) {
        player->SetMapXY({10, y});
        EXPECT_EQ(player->LocalPos(), (Vec2{10, -5}));
    }
    player->Direction2({100, -5});
    EXPECT_EQ(player->Direction(), 6);
    EXPECT_EQ(player->Role()->Direction(), 6);
}

TEST_F(Players, ChangedBodiesCantDoEverything) {
    using enum E_Pose;
    DataMgrs::NpcData = MakeManager<CNpcDataManager>();
    // Body 1 is marked by NpcKind and body 2 by Kind. The first stands when asked to run and takes
    // Long for a jump; the second may run but can't wave.
    DataMgrs::NpcData->Load(FileOf<COneNpcData>({{.ID = 1, .NpcKind = 1}, {.Kind = 1, .ID = 2}}));
    const auto player = Record::Make<Cplayer>();
    player->SetRole(SceneObject::Create("Figure")->Add<CRoleAction>());
    const struct {
        int body;
        E_Pose asked, shown;
    } cases[] = {{0, Wave, Wave}, {1, Run, Stand}, {1, Jump, Long},
                 {1, Sit, Stand}, {2, Run, Run},   {2, Wave, Stand}};
    for (const auto& [body, asked, shown] : cases) {
        player->BodyOffId = static_cast<uint16_t>(body);
        player->SetPose_Kind(asked);
        EXPECT_EQ(player->Pose_Kind(), shown) << "body " << body << ", pose " << static_cast<int>(asked);
    }
}

// The server tells of poses in one number each, and of bodies that change and change back.
TEST_F(Players, ShowWhatTheServerSaysOfThem) {
    DataMgrs::NpcData = MakeManager<CNpcDataManager>();
    DataMgrs::NpcData->Load(FileOf<COneNpcData>({{.ID = 1}, {.ID = 2}}));
    const auto game = SceneObject::Create("Game");
    game->Add<CFightManager>();
    const auto people = game->Add<CHumManage>();
    people->LoginCallCreatePlayer();
    const auto player = people->GetInGamePlayer();
    player->SetID(7);
    player->SetRole(SceneObject::Create("Figure")->Add<CRoleAction>());
    const auto tell = [&](void (CHumManage::*handler)(PacketReader&), const PacketText& fields) {
        PacketReader in(fields);
        (*people.*handler)(in);
    };
    // Pose and direction share one number: 12 is 8 + 4 and stands towards 4, 52 is 46 + 6 and sits
    // towards 6.
    const std::tuple<int, E_Pose, int> poses[] = {
        {17, E_Pose::Prepare, 6}, {12, E_Pose::Stand, 4}, {52, E_Pose::Sit, 6}};
    for (const auto& [code, pose, direction] : poses) {
        tell(&CHumManage::RevPose,
             PacketWriter().Write<int32_t>(8).Write<uint8_t>(3).Write<int32_t>(7).Write<uint8_t>(code));
        EXPECT_EQ(player->Pose_Kind(), pose) << code;
        EXPECT_EQ(player->Direction(), direction) << code;
    }

    player->Sex = 3;
    player->PlayerPallet = rPallet(9);
    // The second change meets a player whose Sex is already 0. The look kept for the way back has
    // to stay that from before the first change, or Sex 3 would be lost.
    for (const int npc : {1, 2}) {
        tell(&CHumManage::RevBodyOff, PacketWriter().Write<int32_t>(7).Write<uint16_t>(npc));
        EXPECT_EQ(player->BodyOffId, npc);
        EXPECT_EQ(player->Sex, 0);
    }
    // Colours taken on in the changed body end with it, and those from before come back.
    player->PlayerPallet = rPallet(1);
    tell(&CHumManage::RevBodyOff, PacketWriter().Write<int32_t>(7).Write<uint16_t>(0));
    EXPECT_EQ(player->BodyOffId, 0);
    EXPECT_EQ(player->Sex, 3);
    EXPECT_EQ(player->PlayerPallet, rPallet(9));
}

TEST_F(Players, TakeWhatTheServerSendsThem) {
    const auto game = SceneObject::Create("Game");
    game->Add<CFlyMsgManager>();
    const auto people = game->Add<CHumManage>();
    const auto receive = [](int type, int kind, const PacketText& fields) {
        RevMessage(PacketWriter().Write<uint8_t>(type, kind).WriteBytes(fields));
    };
    const auto gold = [&](int type, int kind, int amount) {
        receive(type, kind, PacketWriter().Write<int32_t>(amount));
    };
    gold(26, 4, 9'999'990);
    const auto player = people->GetInGamePlayer();
    ASSERT_TRUE(player);
    // The sum would be 10,000,000, so the whole amount is refused and not cut down to what fits; 9
    // still fits.
    gold(26, 1, 10);  // more than anybody can carry
    EXPECT_EQ(player->Gold(), 9'999'990);
    gold(26, 1, 9);
    EXPECT_EQ(player->Gold(), 9'999'999);
    gold(26, 2, 9'999'995);
    gold(26, 2, 5);
    EXPECT_EQ(player->Gold(), 4);
    gold(29, 4, 50);
    gold(29, 2, 20);
    EXPECT_EQ(player->BankGold, 30);
    gold(26, 10, 399'999'990);
    // Here the amount is cut, at 400,000,000. The plain sum of 2,399,999,990 doesn't fit into 32
    // bits with a sign, so it must not be formed in such a type.
    gold(26, 8, 2'000'000'000);
    EXPECT_EQ(player->ATMGold, 400'000'000);
    gold(26, 9, 2'000'000'000);
    EXPECT_EQ(player->ATMGold, 0);

    // The bytes come in pairs, a number and its eight bits: 128 in the first is mission 8, and 3
    // in the second is missions 9 and 10. The next message takes 10 away again.
    receive(24, 7, PacketWriter().Write<uint8_t>(1, 128, 2, 3));
    receive(24, 5, PacketWriter().Write<uint16_t>(10).Write<uint8_t>(2));
    EXPECT_TRUE(people->DetectBitMission(8));
    EXPECT_TRUE(people->DetectBitMission(9));
    EXPECT_FALSE(people->DetectBitMission(10));

    player->SetID(7);
    const int clothes = player->Patt2;
    receive(23, 53, PacketWriter().Write<int32_t>(7, 123456789));
    EXPECT_EQ(player->Patt1, 123456789);
    EXPECT_EQ(player->Patt2, clothes);
    EXPECT_NE(player->PlayerPallet, rPallet(4));
}

TEST_F(Players, WearThingsInTheirPlaces) {
    const auto player = Record::Make<Cplayer>();
    player->FitEquip(kSword, {.Damage = 7, .Modeling = 9}, false);
    EXPECT_EQ(player->Equip[3]->ID(), kSword);
    EXPECT_EQ(player->Equip[3]->ShowID(), 9);
    // Places on the body run from 1 to 6, and the two beside them are passed over.
    for (const int nowhere : {0, 7}) player->SetEquip(nowhere, {.ID = kHat}, false);
    player->SetEquip(1, {.ID = kHat, .BeatLv = 3}, false);
    EXPECT_EQ(player->Equip[1]->BeatLv, 3);

    // The list holds places and not skills: at 3 sits the sword, whose row links to 77. A 0 means
    // no link and must not match.
    player->EquipSkillIDList = {3};
    EXPECT_TRUE(player->HaveExtraSkill(77));
    EXPECT_FALSE(player->HaveExtraSkill(0));

    const auto copy = Record::Make<CBasePlayer>();
    copy->CopyFromBase(player);
    EXPECT_EQ(copy->Equip[3]->Damage, 7);
}

TEST_F(Players, FightAsTheFormulasSay) {
    DataMgrs::FormulaData = MakeManager<CFormulaDataManager>();
    DataMgrs::FormulaData->Load(FileOf<COneFormulaData>({{.aW1 = 2, .aW2 = 1, .aW3 = 1, .aW4 = 1}}));
    const auto pet = Record::Make<CFollowNpc>();
    pet->Stg = 10;
    pet->Lv = 5;
    pet->EAtkEx = 3;
    pet->Element = static_cast<uint8_t>(E_ElementType::Fire);
    pet->Job = E_CareerType::Asn;
    EXPECT_EQ(pet->GetAttr(E_AttrKind::Atk), 36);
    pet->EAtkEx = -100;
    EXPECT_EQ(pet->GetAttr(E_AttrKind::Atk), 0);

    // Darkness has a rule of its own, for players only.
    const auto player = Record::Make<Cplayer>();
    player->Element = static_cast<uint8_t>(E_ElementType::Dark);
    player->Int = 10;
    player->SetLv(20);
    EXPECT_EQ(player->GetAttr(E_AttrKind::MAtk), 78);
    // The bonus waits for FHorse: 78 without one, 78 + 5 with it.
    player->RideMAtkEx = 5;  // while it rides
    EXPECT_EQ(player->GetAttr(E_AttrKind::MAtk), 78);
    player->FHorse = pet;
    EXPECT_EQ(player->GetAttr(E_AttrKind::MAtk), 83);
}

TEST_F(Players, TakeTheAttributesOfOthersAsTheyCome) {
    const auto player = Record::Make<CBasePlayer>();
    player->SetMaxHp(9);
    // The value is kept within 16 bits without a sign but not within MaxHp, so 12 stays although
    // the maximum is 9.
    for (const auto& [sent, kept] : {std::pair{-5, 0}, {70000, 65535}, {12, 12}}) {
        player->SetAttr(E_AttrKind::Hp, sent, 0);
        EXPECT_EQ(player->Hp, kept);
    }
    player->SetAttr(E_AttrKind::SpringHp, 3, 0);
    EXPECT_EQ(player->MaxHp(), 9);
}

TEST_F(Players, KeepAsManyOfAKindTogetherAsFit) {
    const auto player = Record::Make<Cplayer>();
    int changes = 0;
    CThing& place = *player->Thing[4];
    place.DoBaseThingInit(Callback::Do(&place, [&] { ++changes; }));
    // AddItem answers how many it took. A place holds 50 apples, so after 45 a further 10 finds
    // room for 5 and the next for none, which is also no change to report.
    EXPECT_EQ(place.AddItem(kApple, 45, {.Damage = 3}), 45);
    EXPECT_EQ(place.Damage, 0);
    EXPECT_EQ(place.AddItem(kApple, 10, {}), 5);
    EXPECT_EQ(place.AddItem(kApple, 10, {}), 0);
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(player->FindItem(kApple, 0), 4);
    EXPECT_EQ(player->FindItem(kApple, 4), 0);
    EXPECT_EQ(place.DelItem(60), 50);
    EXPECT_EQ(place.ID(), 0);
    EXPECT_EQ(changes, 3);

    // A sword doesn't stack: one of five is taken, and the next one replaces it. Together the two
    // calls report one change.
    EXPECT_EQ(place.AddItem(kSword, 5, {.Damage = 3}), 1);
    EXPECT_EQ(place.Quant(), 1);
    EXPECT_EQ(place.AddItem(kSword, 1, {.Damage = 4}), 1);
    EXPECT_EQ(place.Damage, 4);
    EXPECT_EQ(changes, 4);

    // A bank cell drops the Damage of apples as the bag does, but keeps their Durable.
    CBankThing& cell = *player->BankThing[1];
    cell.AddItem(kApple, 2, {.Damage = 3, .Durable = 8});
    EXPECT_EQ(cell.Damage, 0);
    EXPECT_EQ(cell.Durable, 8);
}

}  // namespace
