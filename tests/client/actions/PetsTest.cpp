// Pets join, grow, follow, carry their masters and stay at the inn.
#include <functional>
#include <future>

#include "client/actions/CFollowNpc.h"
#include "client/actions/CINNManager.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/actions/CUI_INNForm.h"
#include "client/base/data/CFormulaDataManager.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/types/TMD5.h"
#include "client/base/types/gRidePetConst.h"
#include "client/base/ui/FormHelpers.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/hud/CLevelUPAniManager.h"
#include "client/items/TEquip.h"
#include "engine/resource/Config.h"
#include "engine/resource/Resources.h"
#include "engine/text/Label.h"
#include "sample/server/WebServer.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

using testing::ElementsAre;

constexpr int kCat = 101, kDog = 102, kElephant = 103, kHired = 104, kClaws = 5, kSkill = 77, kAnn = 20;

// Loads the three tables that pets are built from and offers messages as the server sends them:
// lists of pets, joining, leaving, mounting and changes of a value. These work without a figure on
// the map; a test that needs one calls StandOnMap.
class Pets : public GameTest {
protected:
    Pets() {
        Load(DataMgrs::NpcData, {COneNpcData{.Name = TableText("[FF0000]ox"), .ID = kCat, .Element = 4},
                                 {.ID = kDog},
                                 {.ID = kElephant, .GRole = gRidePetConst::Pet_Elephant},
                                 {.ID = kHired, .MercenaryTime = 1}});
        Load(DataMgrs::ItemData, {COneItemData{.ID = kClaws, .FitType = 3, .SkillLink = kSkill}});
        // Attack is twice the strength; life 1000 a level.
        Load(DataMgrs::FormulaData, {COneFormulaData{.aW1 = 2, .aW32 = 1000, .aW36 = 10}});
    }

    // As the lists of pets and of the inn begin.
    static PacketWriter Values(int place, int npc) {
        // The fields have no names in the message, so their order and width are all that tells
        // them apart. The life of 66000 is over 65535 and shows whether four bytes are read.
        PacketWriter out;
        out.Write<uint8_t>(place).Write<uint16_t>(npc).Write<int32_t>(500).Write<uint8_t>(
            70);                                                       // experience, level
        out.Write<int32_t>(66000).Write<uint16_t>(30, 1, 2, 3, 4, 5);  // life, spirit, attributes
        out.Write<uint8_t>(0, 80, 1).Write<uint16_t>(6).WriteText({"Pip"});
        for (int skill = 1; skill <= 3; ++skill) out.Write<uint8_t>(skill).Write<int32_t>(10 * skill);
        return out;
    }
    // Older lists give an item's EnhanceLv one byte instead of two and lack the closing number,
    // which makes a record 6 + 2 = 8 bytes shorter. The 200 fits both widths.
    static PacketText Record(int place, int npc, bool older = false) {
        PacketWriter out = Values(place, npc);
        for (int slot = 1; slot <= 6; ++slot) {
            out.Write<uint16_t>(slot == 3 ? kClaws : 0)
                .Write<uint8_t>(9, 1, 2)
                .Write<uint16_t>(3)
                .Write<double>(45000.5);
            out.Write<uint8_t>(4, 5).Write<uint16_t>(0).Write<uint8_t>(7);
            older ? out.Write<uint8_t>(200) : out.Write<uint16_t>(200);
        }
        out.Write<uint8_t>(1, 2, 0, 4);
        return older ? out : out.Write<uint16_t>(0);
    }
    // No place is given: the pet takes the first free one. There is no name either, so it goes by
    // that of the table.
    static void Join(int npc, int level = 5) {
        PacketWriter out;
        out.Write<int32_t>(kMyId, npc)
            .Write<uint8_t>(1)
            .Write<uint16_t>(11, 12, 13, 14, 15)
            .Write<uint8_t>(level)
            .Write<int32_t>(99);
        for (int skill = 1; skill <= 3; ++skill) out.Write<uint8_t>(1).Write<int32_t>(0);
        Receive(15, 1,
                out.Write<uint8_t>(61).Write<uint16_t>(kClaws).Write<uint8_t>(0, 0, 0).Write<uint16_t>(0));
    }
    static void Leave(int place) {
        Receive(15, 2, PacketWriter().Write<int32_t>(kMyId).Write<uint8_t>(place));
    }
    static void Mount(int place, int npc, int player = kMyId) {
        Receive(15, 16, PacketWriter().Write<uint8_t>(place).Write<int32_t>(player, npc).Write<uint16_t>(0));
    }
    // The value is the new one, not a difference, and sign 2 makes it negative.
    static void Change(int place, E_AttrKind kind, int value, int sign = 1) {
        Receive(8, 2,
                PacketWriter()
                    .Write<uint8_t>(4)
                    .Write<uint16_t>(place)
                    .Write<uint8_t>(kind, sign)
                    .Write<int32_t>(value, 0));
    }
    static Ref<CFollowNpc> Pet(int place) { return Me()->GetFollowNpc(place); }
    static Ref<CRoleAction> StandOnMap() {
        const auto figure = Resources::Make("Prefabs/Role", QZ::GameRootObj())->Get<CRoleAction>();
        Me()->SetRole(figure);
        figure->SetPosition(100, 100);
        return figure;
    }
};

TEST_F(Pets, ComeInBothLayouts) {
    for (const bool older : {false, true}) {
        LogOut();
        // Place 3 stands first in the list and so comes first in line: PosOrder follows the list,
        // not the places.
        Receive(15, 8, Record(3, kCat, older) + Record(1, kDog, older));
        ASSERT_TRUE(Pet(3) && Pet(1) && !Pet(2) && !Pet(4)) << older;
        const CFollowNpc& cat = *Pet(3);
        EXPECT_EQ(
            std::tuple(cat.Name.Typed(), cat.PosOrder, cat.Element, cat.Lv, cat.Exp, cat.Faith, cat.SkillPot),
            std::tuple("Pip", 1, 4, 70, 500, 80, 6));
        // Atk is worked out as 2 × 2 from Stg, and m_iMaxHP below as 70 × 1000 from the level.
        EXPECT_EQ(std::tuple(cat.Int, cat.Stg, cat.Con, cat.Agi, cat.Wis, cat.Atk),
                  std::tuple(1, 2, 3, 4, 5, 4));
        EXPECT_EQ(std::tuple(cat.HP, cat.m_iMaxHP, cat.Skills[3].Exp, cat.PotentialEnergy),
                  std::tuple(66000, 70000, 30, 4));
        EXPECT_EQ(std::tuple(cat.Equips[3]->AvailTime, cat.Equips[3]->SaddleBeatLv, cat.Equips[3]->EnhanceLv),
                  std::tuple(45000.5, 7, 200));
        EXPECT_TRUE(cat.HaveExtraSkill(kSkill));
        EXPECT_EQ(Pet(1)->PosOrder, 2);
    }
}

TEST_F(Pets, ADamagedListChangesNothing) {
    PacketText cut = Record(1, kCat) + Record(2, kDog);
    cut.bytes.pop_back();
    // A list cut by one byte, or with place 0 or 5 in it, is dropped whole, along with a good pet
    // before the bad one.
    for (const PacketText& list : {cut, Record(1, kCat) + Record(0, kDog), Record(5, kCat)})
        Receive(15, 8, list);
    EXPECT_EQ(Me()->FollowNpcNum, 0);

    // This record has its full length, so reading goes on after it. The dog becomes first in line
    // but keeps place 2.
    Receive(15, 8, Record(1, 999) + Record(2, kDog));  // an unknown kind costs only itself
    EXPECT_EQ(std::tuple(Me()->FollowNpcNum, Me()->FindOrderFNpc(1)), std::tuple(1, 2));
}

TEST_F(Pets, JoinAndLeaveALine) {
    // The second dog adds nothing, since a kind is held once.
    for (const int npc : {kCat, kDog, kDog, kElephant}) Join(npc);
    EXPECT_EQ(Me()->FollowNpcNum, 3);
    EXPECT_EQ(std::tuple(Pet(2)->Stg, Pet(2)->Agi, Pet(2)->HP, Pet(2)->Faith, Pet(2)->Equips[3]->ID()),
              std::tuple(11, 15, 5000, 61, kClaws));

    // The dog is sent to fight and the cat is ridden, so both links must be cut when the two
    // leave. Leaving place 1 again, or places 0 and 9, finds no pet and changes nothing.
    Receive(19, 1, PacketWriter().Write<int32_t>(kDog));
    Mount(1, kCat);
    for (const int place : {2, 1, 1, 0, 9}) Leave(place);
    EXPECT_FALSE(Me()->m_cGoFightNpc || Me()->FHorse);
    // The elephant keeps place 3 but is now first in line; the next to join takes the free place 1
    // and comes second.
    EXPECT_EQ(std::tuple(Me()->FollowNpcNum, Pet(3)->PosOrder), std::tuple(1, 1));
    Join(kHired);
    EXPECT_EQ(Pet(1)->PosOrder, 2);
}

TEST_F(Pets, TheFightingOneMayBeNamedBeforeTheList) {
    // No dog is known yet. Its number is kept, and the list that brings the dog makes it the
    // fighter.
    Receive(19, 4, PacketWriter().Write<int32_t>(kDog));
    Receive(15, 8, Record(1, kCat) + Record(2, kDog));
    ASSERT_TRUE(Pet(2));
    EXPECT_EQ(Me()->m_cGoFightNpc, Pet(2));
}

TEST_F(Pets, ANewLevelCountsAtOnce) {
    Join(kCat);
    Told();
    // The limit rises with the level at once, from 5000 to 90 × 1000, and cuts 100000 to 90000.
    // Then 5 with sign 2 would set the life to -5, and it stops at 0.
    Change(1, E_AttrKind::Lv, 90);
    Change(1, E_AttrKind::Hp, 100000);
    EXPECT_EQ(std::tuple(Pet(1)->HP, Pet(1)->m_iMaxHP), std::tuple(90000, 90000));
    Change(1, E_AttrKind::Hp, 5, 2);
    EXPECT_EQ(Pet(1)->HP, 0);
    Change(1, E_AttrKind::Faith, 58);
    // Cut to one byte, 257 would be place 1; the single note below shows that the cat is not
    // touched.
    Change(257, E_AttrKind::Faith, 1);
    EXPECT_THAT(Told(), ElementsAre("ox#500653"));
}

TEST_F(Pets, AreReportedWhenNew) {
    WebServer service;
    std::promise<httplib::Params> posted;
    // The promise keeps the first report that comes. The dog joins without a salt and the elephant
    // above level 1; a report of either would show in PID.
    service.Post("/zek/Pet.aspx", [&](const auto& ask, auto&) { posted.set_value(ask.params); });
    service.set_keep_alive_max_count(1);
    service.Begin();
    Me()->m_strAccount = "a&b";
    Receive(1, 9, PacketWriter().Write<uint16_t>(1203));
    Config::Override("pets.address", "http://127.0.0.1:" + std::to_string(service.Port()));
    Join(kDog, 1);  // no salt is set
    Config::Override("pets.salt", "pepper");
    Join(kElephant, 2);
    Join(kCat, 1);
    for (const char* key : {"pets.address", "pets.salt"}) Config::Override(key, "");

    auto fields = posted.get_future();
    const bool came = fields.wait_for(std::chrono::seconds(20)) == std::future_status::ready;
    // The service ends before the ASSERT, which leaves the function when it fails.
    service.End();
    ASSERT_TRUE(came);
    // ServerID is 1203 without its last two digits. The hashed text is GameName, ServerID, PID,
    // PMark and the salt one after the other; RoleID is not in it. The & in the account must not
    // split the field when it is posted.
    EXPECT_EQ(fields.get(), (httplib::Params{{"GameName", "a&b"},
                                             {"ServerID", "12"},
                                             {"RoleID", "1"},
                                             {"PID", "101"},
                                             {"PMark", "0"},
                                             {"Sign", TMD5::ToMD5("a&b121010pepper")}}));
}

TEST_F(Pets, OfOthersAreKnownWhileTheyAreSeen) {
    const auto ann = Manager<CHumManage>()->OtherPlayers[kAnn] = Record::Make<COtherPlayer>();
    ann->SetID(kAnn);
    const auto entry = [](int player) {
        return PacketWriter()
            .Write<int32_t>(player, kDog)
            .Write<uint8_t>(0, 1)
            .WriteText({"Rex"})
            .Write<uint16_t>(kClaws, kCat);
    };
    // Nobody with number 99 is here. That entry is passed over, and Ann's after it still counts.
    Receive(15, 4, entry(99).WriteBytes(entry(kAnn)));
    ASSERT_TRUE(ann->m_cGoFightNpc);
    EXPECT_EQ(std::tuple(ann->m_cGoFightNpc->Name.Typed(), ann->m_cGoFightNpc->ModelingID()),
              std::tuple("Rex", kCat));
    Receive(19, 7, PacketWriter().Write<int32_t>(kAnn));
    EXPECT_EQ(ann->FollowNpcNum, 0);

    // One who fights gets on afterwards; a mount without a place ends with the ride.
    ann->SetWar_Style(E_WarType::War_Event);
    const auto ride = [](int place) {
        return PacketWriter().Write<uint8_t>(place).Write<int32_t>(kAnn).Write<uint16_t>(kElephant, 0);
    };
    Receive(23, 116, ride(5).WriteBytes(ride(2)));
    EXPECT_FALSE(ann->isRiding());
    ann->SetWar_Style(E_WarType::War_None);
    const auto mount = ann->FHorse;
    ASSERT_TRUE(mount);
    Receive(15, 17, PacketWriter().Write<int32_t>(kAnn));
    EXPECT_FALSE(mount);
}

TEST_F(Pets, WalkAStepBehindAndBackIntoTheirMasters) {
    const auto master = StandOnMap();
    Join(kCat);
    master->SetRoleName(GivenName("Annabelle"), E_HumKind::Player);
    Pet(1)->SetName(GivenName("Whiskers"));
    Receive(19, 1, PacketWriter().Write<int32_t>(kCat));
    Wait(2);
    EXPECT_EQ(Pet(1)->GetFNpcPos(), (Vec2{125, -75}));
    // Names are centred, so half the printed width to either side gives the edge, in units of the
    // map.
    const auto edge = [](Ref<Label> name, float side) {
        return QZ::GameRootObj()->FromWorld(name->Object().WorldPosition().XY()).x +
               side * name->PrintedSize().x / 2;
    };
    const auto name = Pet(1)->CurrentShowObj()->LabelName();  // can be read beside its master's
    EXPECT_TRUE(Shown("@Whiskers") && name->Alpha() == 1);
    EXPECT_GT(edge(name, -1), edge(master->LabelName(), 1));
    // The pet waits 25 to the right of (100, -100) and 25 up. A master 40 from his old place is
    // still near; at 41 the pet sets out, to the place he left.
    master->SetPosition(140, 100);
    Wait(2);
    EXPECT_EQ(Pet(1)->GetFNpcPos(), (Vec2{125, -75}));
    master->SetPosition(141, 100);
    Wait(2);
    EXPECT_EQ(Pet(1)->GetFNpcPos(), (Vec2{100, -100}));

    // Called back, the pet first walks into its master; its figure is gone once it gets there.
    Receive(19, 2);
    EXPECT_TRUE(Pet(1)->CurrentShowObj());
    Wait(2);
    EXPECT_FALSE(Pet(1)->CurrentShowObj());
}

TEST_F(Pets, HaveTheEmblemOfANewLevelAtTheirFigure) {
    StandOnMap();
    Join(kCat);
    Receive(19, 1, PacketWriter().Write<int32_t>(kCat));
    Wait(2);
    const auto emblem = Form<CLevelUPAniManager>();
    for (const float size : {0.6f, 1.f}) {
        emblem->SetSize(size);
        emblem->Appear();
        // At full size the emblem is in the middle of the forms; smaller, it is at the pet, whose
        // place on the map has to be turned into one on the screen.
        EXPECT_EQ(
            emblem->FShowObj()->WorldPosition(),
            size == 1 ? QZ::FormRoot()->WorldPosition() : PlaceOnScreen(Pet(1)->CurrentShowObj()->Object()));
    }
}

TEST_F(Pets, CarryTheirMastersAlsoInTheNextScene) {
    StandOnMap();
    Join(kElephant);
    Mount(1, kElephant);
    // The old figure goes as it does with its scene. The ride is kept with the player, so the next
    // figure set as his is on the pet within two frames.
    Destroy(&Me()->Role()->Object());
    const auto rider = StandOnMap();
    Step(2);
    ASSERT_TRUE(Pet(1)->CurrentShowObj());
    EXPECT_EQ(Pet(1)->CurrentShowObj()->Object().Parent().Get(), &rider->Object());
    EXPECT_EQ(rider->CurrPose(), E_Pose::Sit);
    // The pet's figure hangs below the rider's and moves with it, so his walking shows in the
    // pet's pose. He is made to sit until he gets off.
    rider->WalkTo_MapPt(300, 100);
    EXPECT_EQ(Pet(1)->Pose_Kind(), E_Pose::Walk);

    Receive(15, 17, PacketWriter().Write<int32_t>(kMyId));
    EXPECT_FALSE(Pet(1)->CurrentShowObj());
    EXPECT_EQ(rider->NowForcePose(), E_Pose::None);
}

// Who fights or bathes gets off, and on again afterwards, if there is still something to ride.
TEST_F(Pets, CarryTheirMastersAgainAfterAFight) {
    const auto ann = Manager<CHumManage>()->OtherPlayers[kAnn] = Record::Make<COtherPlayer>();
    ann->SetID(kAnn);
    const auto follow = [](int player, int npc, int ridden) {
        Receive(15, 4,
                PacketWriter()
                    .Write<int32_t>(player, npc)
                    .Write<uint8_t>(ridden, 1)
                    .WriteText({})
                    .Write<uint16_t>(0, 0));
    };
    const auto about = [](int player) { return PacketWriter().Write<int32_t>(player); };
    // In each case before puts the player on a mount, during happens while he fights, and ridden
    // is the kind he sits on afterwards, 0 for none. The water stands last, since its flag is not
    // taken back.
    const struct {
        const char* what;
        int player;
        std::function<void()> before, during;
        int ridden;
    } cases[] = {
        {"her first pet, while another one fights", kAnn,
         [&] { follow(kAnn, kDog, 0), Mount(1, kElephant, kAnn); }, [] {}, kElephant},
        {"the pet that fights, too", kAnn, [&] { follow(kAnn, kDog, 1); }, [] {}, 0},
        {"has got off", kAnn, [] { Mount(2, kElephant, kAnn); }, [&] { Receive(15, 17, about(kAnn)); }, 0},
        {"mine", kMyId, [] { Mount(1, kCat); }, [] {}, kCat},
        {"mine has got off", kMyId, [] { Mount(1, kCat); }, [&] { Receive(15, 17, about(kMyId)); }, 0},
        {"mine has left", kMyId, [] { Mount(1, kCat); }, [] { Leave(1); }, 0},
        {"in the water", kMyId, [] { Mount(1, kCat); }, [] { Me()->isDoBathSpring = true; }, 0},
    };
    for (const auto& [what, id, before, during, ridden] : cases) {
        // Adds nothing while the cat is still there, and brings it back after the case in which it
        // left.
        Join(kCat);
        before();
        const Ref<CBasePlayer> player = id == kMyId ? Ref<CBasePlayer>(Me()) : ann;
        ASSERT_TRUE(player->isRiding()) << what;
        player->SetWar_Style(E_WarType::War_Event);
        EXPECT_FALSE(player->isRiding()) << what;
        during();
        player->SetWar_Style(E_WarType::War_None);
        EXPECT_EQ(player->FHorse ? player->FHorse->ID : 0, ridden) << what;
        Receive(15, 17, about(id));
        Receive(19, 7, about(kAnn));
    }
}

// The server's two messages may come in either order.
TEST_F(Pets, WalkBesideTheirMastersWhenSentToFightFromBelowThem) {
    StandOnMap();
    Join(kCat);
    // Getting off removes the mount's figure, while a pet sent to fight needs one, so in both
    // orders a figure must be there at the end.
    for (const bool getsOffFirst : {true, false}) {
        Mount(1, kCat);
        if (getsOffFirst) Receive(15, 17, PacketWriter().Write<int32_t>(kMyId));
        Receive(19, 1, PacketWriter().Write<int32_t>(kCat));
        if (!getsOffFirst) Receive(15, 17, PacketWriter().Write<int32_t>(kMyId));
        Wait(2);
        ASSERT_TRUE(Pet(1)->CurrentShowObj()) << getsOffFirst;
        EXPECT_EQ(Pet(1)->GetFNpcPos(), (Vec2{125, -75}));
        Receive(19, 2);
    }
}

class Inn : public Pets {
protected:
    static void Fill(int count) {
        // The inn's list has just the ids of the six items, without their values, then Degree and
        // at the end ModelingID. Here one kind may fill several places.
        PacketWriter out;
        for (int place = 1; place <= count; ++place)
            out.WriteBytes(Values(place, kDog))
                .Write<uint16_t>(0, 0, kClaws, 0, 0, 0)
                .Write<uint8_t>(1, 2)
                .Write<uint16_t>(kCat);
        Receive(31, 6, out);
    }
    Ref<CINNManager> inn = Manager<CINNManager>();
};

TEST_F(Inn, GivesAPetBackAsItCame) {
    Receive(15, 8, Record(1, kCat));
    // The inn hears of the pet before it leaves the line, while its record is still there to be
    // taken over.
    Receive(31, 3, PacketWriter().Write<uint8_t>(4, 1));
    Receive(31, 3, PacketWriter().Write<uint8_t>(11, 1));
    Leave(1);
    EXPECT_TRUE(inn->CheckPetExist(kCat));
    Told();

    // Join brings level 5, life 5000 and no name, yet the note already says Pip. The inn's
    // messages then put the kept values in place of these; the first comes twice, which must not
    // spoil them.
    Join(kCat);
    EXPECT_THAT(Told(), ElementsAre("Pip#40040"));
    Receive(31, 4, PacketWriter().Write<uint8_t>(4));
    Receive(31, 4, PacketWriter().Write<uint8_t>(4));
    Receive(31, 11, PacketWriter().Write<uint8_t>(4, 1));
    EXPECT_FALSE(inn->CheckPetExist(kCat));
    const CFollowNpc& cat = *Pet(1);
    EXPECT_EQ(std::tuple(cat.Name.Typed(), cat.Lv, cat.HP, cat.m_iMaxHP, cat.Stg),
              std::tuple("Pip", 70, 66000, 70000, 2));
    EXPECT_EQ(std::tuple(cat.Equips[3]->Damage, cat.Equips[3]->EnhanceLv, cat.Equips[3]->AvailTime),
              std::tuple(9, 200, 45000.5));
}

TEST_F(Inn, AsksOnlyForWhatCanBe) {
    for (const int npc : {kCat, kElephant, kHired}) Join(npc);
    Mount(2, kElephant);
    Fill(9);
    EXPECT_EQ(std::tuple(inn->INNFNpcList()[9].Equips[3].ID, inn->INNFNpcList()[9].Degree,
                         inn->INNFNpcList()[9].ModelingID),
              std::tuple(kClaws, 1, kCat));
    Told();
    Sent();
    // None of these six requests may reach the server. Place 3 is the hired one, 2 is ridden and 4
    // is empty. Fetching two beside three, or three in exchange for one, would make five pets at
    // the player's side, which has four places.
    inn->SavePet({1, 3});
    inn->SwapPet({5}, {1, 2});
    inn->SavePet({3});
    inn->SavePet({4});
    inn->GetPet({1, 2});
    inn->SwapPet({1, 2, 3}, {1});
    EXPECT_THAT(Told(), ElementsAre("#80142", "#80143", "#72188", "#80141", "#80141"));
    EXPECT_EQ(Sent(), Messages{});

    // 3 - 1 + 2 = 4 just fits. The message holds the number of his pets and their places, then the
    // same for the inn.
    inn->SwapPet({7, 2}, {1});
    EXPECT_EQ(Sent(), Messages{Message(31, 4, PacketWriter().Write<uint8_t>(1, 1, 2, 7, 2))});
    LogOut();
    EXPECT_FALSE(inn->CheckPetExist(kDog));
}

TEST_F(Inn, AFirstTapShowsAndASecondChooses) {
    Join(kCat);
    Fill(2);
    Receive(31, 7);
    EXPECT_FALSE(Shown("Form_INN"));  // there is no event

    Form<CUI_INNForm>()->OpenWithoutEvent();
    Step();
    Sent();
    Told();
    // The empty place beside him is where it will be.
    for (const char* place :
         {"FNpc_9902", "InnNpc_01", "InnNpc_02", "InnNpc_01", "Btn_ToPlayer", "InnNpc_9910"})
        Tap(place);
    // The taps on 01, 02 and 01 again each show another pet than before, so none counts as a
    // second tap and the button finds nobody chosen. The 80 belongs to the inn's pet; the cat at
    // his side has 61.
    EXPECT_EQ(TextOf("Form_INN/Label_Friendly"), "80");
    EXPECT_EQ(Sent(), Messages{});
    EXPECT_THAT(Told(), ElementsAre("#1709320", "#1709450"));
    // 01 is still the one on show, so a single tap now chooses it.
    for (const char* place : {"InnNpc_01", "Btn_ToPlayer"}) Tap(place);
    Wait(5);
    Tap("Btn_ToPlayer");  // the line is slow
    Receive(31, 4, {"\5"});
    for (const char* place : {"FNpc_01", "FNpc_01", "Btn_ToInn"}) Tap(place);
    // Three presses make two messages, as the second came before the answer to the first. With a
    // pet chosen on each side the last press asks for an exchange of 1 for 1.
    EXPECT_THAT(Sent(), ElementsAre(Message(31, 2, {"\1"}), Message(31, 4, {"\1\1\1\1"})));
    Receive(31, 12);
    Tap("Btn_ToInn");  // a double tap counts as one
    EXPECT_EQ(Sent(), Messages{});
    EXPECT_THAT(Told(), ElementsAre());
}

TEST_F(Inn, FollowsThePetsAtThePlayersSide) {
    Join(kCat);
    Form<CUI_INNForm>()->OpenWithoutEvent();
    Step();
    // The open form has to pick up a new name, and below a pet's leaving, with the next frame.
    Receive(15, 9, PacketWriter().Write<int32_t>(kMyId).Write<uint8_t>(1).WriteBytes({"Tom"}));
    Step();
    EXPECT_EQ(TextOf("FNpc_01/Label_Name"), "Tom");
    Leave(1);
    Step();
    EXPECT_FALSE(Shown("FNpc_01"));
}

}  // namespace
