// How fighters look, which may be told and change at any time.
#include "client/base/data/CItemDataManager.h"
#include "client/base/resources/CStreamManager.h"
#include "client/fight/replay/CFightReviewManage.h"
#include "client/fight/show/CFightRoleAction.h"
#include "client/items/TEquip.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "tests/client/fight/Field.h"
#include "tests/engine/PngFile.h"
#include "tests/engine/ZipFile.h"

namespace {

// Supplies two items whose FitType equals the slot that Worn() is asked for: 3 for the stick, 1
// for the hat. Boy and girl numbers are the same, so a fighter's sex does not matter to them.
class Looks : public Field {
protected:
    static constexpr int kFriend = 99, kStick = 10011, kHat = 10012;
    static constexpr FightCell kFriendsPet{3, 1};

    Looks() {
        Load(
            DataMgrs::ItemData,
            {COneItemData{.ID = kStick, .BoyGID = 5, .GirlGID = 5, .BoyGID2 = 5, .GirlGID2 = 5, .FitType = 3},
             COneItemData{.ID = kHat, .BoyGID = 6, .GirlGID = 6, .BoyGID2 = 6, .GirlGID2 = 6, .FitType = 1}});
    }
    static int Worn(FightCell cell, int slot) { return Unit(cell)->FightRoleAct()->WornItem(slot); }
};

TEST_F(Looks, MayBeToldBeforeTheListOfFightersOrAfterIt) {
    // The first packet dresses the friend's pet and names it Tom, the second dresses the beast.
    // Both point to the wearer by its cell, which may have no fighter in it yet when they arrive.
    const auto tell = [] {
        PacketWriter looks;
        looks.Write<int32_t>(kFriend).Write<uint8_t>(20, 3, 0, 4, 0).Write<int32_t>(444444444, 444444444);
        looks.Write<uint8_t>(2).WriteText({"Far"}).Write<uint8_t>(1).Write<uint16_t>(0, 0);
        looks.Write<uint8_t>(1).WriteBytes(At(kFriendsPet)).Write<uint16_t>(kStick, kCat);
        Receive(11, 13, looks.WriteText({"Tom"}).Write<uint16_t>(0));
        Receive(11, 251, PacketWriter().Write<int32_t>(0, 0).WriteBytes(At(kBeast)).Write<uint16_t>(kStick));
    };
    // The number is how many frames pass between the list and the looks: -1 tells the looks first,
    // 0 tells them right after the list with no frame between, and 10 lets the fight run a little
    // before.
    for (const int framesAfter : {-1, 0, 10}) {
        SCOPED_TRACE(framesAfter);
        if (framesAfter < 0) tell();
        Receive(11, 250,
                List({Fighter(2, kMyId, kMe), Fighter(2, kFriend, {4, 1}),
                      Fighter(4, kCat, kFriendsPet, kFriend), Fighter(3, kJelly, kBeast)}));
        if (framesAfter > 0) Step(framesAfter);
        if (framesAfter >= 0) tell();
        Step(2);
        EXPECT_TRUE(Shown("StatusGrid/FightStatus1/FNpcStatus"));
        EXPECT_EQ(std::pair(Worn(kBeast, 3), Worn(kFriendsPet, 3)), std::pair(kStick, kStick));
        EXPECT_THAT(Unit(kFriendsPet)->FightRoleAct()->LabelName()->Text(), testing::HasSubstr("Tom"));
        // Ends the fight so that the next round starts from a new list and not with fighters
        // already dressed by this one.
        Fight()->Return();
        Step();
    }
}

TEST_F(Looks, AnAnimalWearsNothingUntilItIsAPersonAgain) {
    // A body of 0 gives the player his own shape back; another number turns him into that NPC.
    const auto change = [](uint16_t body) {
        Receive(5, 5, PacketWriter().Write<int32_t>(kMyId).Write<uint16_t>(body));
    };
    Me()->Equip[1]->SetID(kHat);
    change(kJelly);
    Begin();
    // Even an explicit refresh must leave the slot at 0 while he is a jelly. Turning back then has
    // to bring the hat by itself, as no second refresh follows.
    Fight()->RefreshEquip(kMyId, /*isPet=*/false);
    EXPECT_EQ(Worn(kMe, 1), 0);
    change(0);
    EXPECT_EQ(Worn(kMe, 1), kHat);
}

TEST_F(Looks, InAReplayChangeAsTheyDid) {
    // The two leading bytes are the packet's head, written here because Receive is later given the
    // whole packet in one piece.
    const auto puts = [](bool isPet, uint8_t place, uint16_t item) {
        return PacketWriter()
            .Write<uint8_t>(11, 252)
            .Write<int32_t>(kMyId)
            .Write<bool>(isPet)
            .Write<uint8_t>(place)
            .Write<uint16_t>(item);
    };
    const auto turnsInto = [](uint16_t npc) {
        return PacketWriter().Write<uint8_t>(5, 5).Write<int32_t>(kMyId).Write<uint16_t>(npc);
    };
    Receive(11, 253);
    Begin();
    // One change comes at each second from 1 to 5: pet's stick, pet's hat, jelly, own hat, person
    // again.
    for (const PacketText& change : {puts(true, 3, kStick), puts(true, 1, kHat), turnsInto(kJelly),
                                     puts(false, 1, kHat), turnsInto(0)}) {
        Wait(1);
        Receive(change);
    }
    Fight()->Return();
    ASSERT_TRUE(Manager<CFightReviewManage>()->DoPlayFightReview(1));
    std::vector<int> hats, petsWeapons;
    // Sixty frames make a second, and the reading falls in its middle, at 0.5, 1.5 and so on, well
    // away from the changes. The own hat arrives at 4 but shows only at 5.5, since he is a jelly
    // until 5; the pet's stick shows from 1.5 and its hat does not displace it.
    for (int second = 0; second < 6; ++second) {
        Step(30);
        hats.push_back(Worn(kMe, 1));
        petsWeapons.push_back(Worn(kPet, 3));
        Step(30);
    }
    EXPECT_THAT(hats, testing::ElementsAre(0, 0, 0, 0, 0, kHat));
    EXPECT_THAT(petsWeapons, testing::ElementsAre(0, kStick, kStick, kStick, kStick, kStick));
}

// Animals may have pictures for standing only, and their pictures are there from the map.
TEST_F(Looks, AChangedBodyTakesAPoseThatItHas) {
    constexpr int kFox = 12500, kPicture = 10050;
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kFox, .GRole = kPicture}});
    // Builds an atlas in memory with a single picture, named after the pose and frame 1, so a body
    // drawn from it has no other pose to take.
    const auto draw = [](int number, const std::string& pose) {
        const std::string name = "Atlas_Role_" + std::to_string(number),
                          xml = "<atlas picture=\"1.png\"><picture name=\"" + pose +
                                "-1\" at=\"0,0\" size=\"4,4\"/></atlas>",
                          zip = MakeZip({{name + ".xml", xml}, {"1.png", MakePng(4, 4)}});
        Manager<CStreamManager>()->AddDownloadedStream(name, Bundle::Open({zip.begin(), zip.end()}, name),
                                                       E_DownloadType::SingleTemplate);
    };
    Me()->Sex = 2;
    draw(3000, "16");
    draw(kPicture, "11");
    Begin();
    // The sprite is fetched once, so the same one has to stay active and change its picture
    // through all three bodies: own, fox and own again.
    const auto body = Unit(kMe)->FightRoleAct()->RoleSprite();
    for (const auto& [npc, picture] : {std::pair{0, "16-1"}, {kFox, "11-1"}, {0, "16-1"}}) {
        Receive(5, 5, PacketWriter().Write<int32_t>(kMyId).Write<uint16_t>(npc));
        Step(2);
        EXPECT_TRUE(body->Object().IsActive()) << npc;
        EXPECT_EQ(body->Picture(), picture);
    }
}

}  // namespace
