// What is for sale lies in its owner's bag until somebody has paid for it, and client and server agree on
// that.
#include "client/base/app/Managers.h"
#include "client/house/CShelfManager.h"
#include "client/items/CThingManage.h"
#include "sample/server/house/House.h"
#include "sample/server/items/Things.h"
#include "tests/sample/WorldTest.h"

namespace {

// The scripts below write 33001 out, so both have to change together.
constexpr uint16_t kRiceBall = 33001, kTea = 33002;

// Each test begins with five rice balls at place 1 and nothing else in the bag. They are then
// offered on a stall or a shelf, or handed to a pet.
class ForSale : public WorldTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(Enter() && Follow("server residents-leave\nserver empty-bag\nserver give 33001 5"));
    }
    bool OpenStall() { return Follow("server ask 23 30 t:小滿 1 bag:33001 i:30\nwait 0.5"); }
    // The shelf has to stand before the owner goes in, and he has to be inside before he offers
    // the five rice balls on it.
    bool OfferOnShelf() {
        return Follow(
            "server furnish 39059 33 45\nserver house\nuntil storey 0\n"
            "server ask 62 21 w:1 w:33001 bag:33001 5 i:30 1\nwait 0.5");
    }
    // This reads the server's bag. What the client believes is compared with it by "until
    // same-bag" in the scripts.
    std::vector<std::pair<int, int>> Bag() {
        std::vector<std::pair<int, int>> stacks;
        for (const auto& [place, thing] : Me().character->bag) stacks.push_back({place, thing.quantity});
        return stacks;
    }
    using Stacks = std::vector<std::pair<int, int>>;

    // Needs the five offered rice balls at place 1 and an otherwise empty bag, and leaves the bag
    // full.
    void ExpectHeld() {
        EXPECT_FALSE(CThingManage::ThingIsIdle(1));
        // Three more go to place 2. Added to the goods they would make eight at place 1.
        EXPECT_TRUE(Give(Me(), kRiceBall, 3));
        EXPECT_TRUE(Follow("until same-bag"));
        EXPECT_EQ(Bag(), (Stacks{{1, 5}, {2, 3}}));
        // Taking prefers the stack that isn't offered: 3 - 2 leaves 1 at place 2, and the five
        // stay.
        EXPECT_TRUE(Take(Me(), kRiceBall, 2));
        EXPECT_EQ(Bag(), (Stacks{{1, 5}, {2, 1}}));
        // The last free rice ball goes, then 49 other things fill the places beside the goods.
        // Another rice ball could now only join the offered stack, so it has to be refused.
        EXPECT_TRUE(Follow("server take 33001 1\nrepeat 49 server give 22001"));
        EXPECT_FALSE(Give(Me(), kRiceBall)) << "the bag is full";
    }
};

TEST_F(ForSale, NothingIsAddedToTheGoodsOfAStall) {
    ASSERT_TRUE(OpenStall());
    ExpectHeld();
}

TEST_F(ForSale, AHotKeyLeavesTheGoodsOfAStallAlone) {
    ASSERT_TRUE(OpenStall() && Give(Me(), kRiceBall, 3));
    // Life is lowered so that there is something to heal. One rice ball is eaten from the three at
    // place 2, not from the goods.
    ASSERT_TRUE(Follow("server life 100\nserver ask 23 20 1 w:33001 0 2 0 i:0\nuntil same-bag"));
    EXPECT_EQ(Bag(), (Stacks{{1, 5}, {2, 2}}));
}

TEST_F(ForSale, NothingIsAddedToTheGoodsOfAShelfAlsoAfterTheNextLogin) {
    ASSERT_TRUE(OfferOnShelf());
    EXPECT_FALSE(CThingManage::ThingIsIdle(1));
    // After the servers have stopped, the client confirms the warning and logs in again, so it has
    // to learn anew which place is held.
    ASSERT_TRUE(
        Follow("servers stop 1\nuntil shown Form_WarningMsg\ntap Form_WarningMsg/Btn_Confirm\nwait 3\n"
               "follow \"" +
               ProjectPath("tour/ways/play-again.txt") + "\""));
    ExpectHeld();
}

TEST_F(ForSale, WhatIsSoldWhileTheOwnerIsOutFreesItsPlace) {
    ASSERT_TRUE(OfferOnShelf());
    ASSERT_TRUE(Follow("server goto 101 1010 1020\nuntil scene 101"));
    Visitor& guest = server.AddResident(Character::Named("甲", 101, 900, 900));
    ASSERT_TRUE(EnterHouse(guest, Me().Id()));
    PacketWriter purchase = PacketWriter().Write<int32_t>(Me().Id()).Write<uint16_t>(1).Write<uint8_t>(5);
    guest.Ask(62, 23, purchase.Write<uint16_t>(kRiceBall).Write<uint32_t>(1));
    // The tea shows that place 1 is free again: it lands there, and no rice ball is left.
    ASSERT_TRUE(Give(Me(), kTea, 3));
    ASSERT_TRUE(Follow("until same-bag"));
    EXPECT_EQ(Bag(), (Stacks{{1, 3}}));
    EXPECT_TRUE(CThingManage::ThingIsIdle(1));
}

TEST_F(ForSale, GoodsThatAreTakenLeaveTheShelfToo) {
    ASSERT_TRUE(OfferOnShelf());
    // Looks the shelf's slot up at every call, so that it reads the present number.
    const auto offered = [] { return Manager<CShelfManager>()->GetStallInFurItem(1)->ItemQuant; };
    ASSERT_TRUE(Take(Me(), kRiceBall, 2) && Follow("until same-bag"));
    EXPECT_EQ(offered(), 3);
    EXPECT_FALSE(CThingManage::ThingIsIdle(1));
    // Taking the last three empties place 1 and ends the offer. The 1 + 4 that follow share that
    // place as ordinary goods, and the shelf stays at zero.
    ASSERT_TRUE(Take(Me(), kRiceBall, 3) && Give(Me(), kRiceBall, 1) && Give(Me(), kRiceBall, 4));
    EXPECT_TRUE(Follow("until same-bag"));
    EXPECT_EQ(offered(), 0);
    EXPECT_EQ(Bag(), (Stacks{{1, 5}}));
    EXPECT_TRUE(CThingManage::ThingIsIdle(1));
}

TEST_F(ForSale, GoodsStayWhereTheyAreAndLeaveTheShelfWithTheBag) {
    // Four requests in a row must leave the goods and the free stack as they were.
    ASSERT_TRUE(OfferOnShelf() && Give(Me(), kRiceBall, 3) && Follow(R"(
        server ask 23 10 1 5 4
        server ask 23 10 2 1 1
        server ask 23 135 2 1
        server ask 27 3 1
        wait 0.5)"));
    EXPECT_EQ(Bag(), (Stacks{{1, 5}, {2, 3}}));
    ASSERT_TRUE(Follow("server empty-bag\nuntil same-bag"));
    EXPECT_EQ(Manager<CShelfManager>()->GetStallInFurItem(1)->ItemQuant, 0);
    EXPECT_TRUE(CThingManage::ThingIsIdle(1));
}

TEST_F(ForSale, GoodsThatAreTakenFromAStallFreeTheirPlace) {
    ASSERT_TRUE(OpenStall());
    // Once the five are gone the place is no longer held, so 3 + 3 make one stack of six. A place
    // still held would have kept the second three apart.
    ASSERT_TRUE(Take(Me(), kRiceBall, 5) && Give(Me(), kRiceBall, 3) && Give(Me(), kRiceBall, 3));
    EXPECT_TRUE(Follow("until same-bag"));
    EXPECT_EQ(Bag(), (Stacks{{1, 6}}));
}

TEST_F(ForSale, APetDeliversWhatIsLeftOfItsParcel) {
    const Visitor& neighbour = server.AddResident(Character::Named("甲", 101, 900, 900));
    // The neighbour may own rice balls already, so the difference is what counts.
    const int before = CountOf(neighbour, kRiceBall);
    ASSERT_TRUE(Follow("server pet 11290\nserver ask 25 20 i:11290 id:甲 bag:33001 5"));
    // Two of the five are taken while the pet is on its way, which leaves three to deliver.
    ASSERT_TRUE(Take(Me(), kRiceBall, 2) && Follow("wait 7\nuntil same-bag"));
    EXPECT_EQ(CountOf(neighbour, kRiceBall), before + 3);
    EXPECT_EQ(Bag(), Stacks{});
}

}  // namespace
