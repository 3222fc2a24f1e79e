/*
 * Feeds the client the server's messages about the bag, then checks what lies in the player's
 * slots, which slots are held, and what goes out. Contents come from Fill or a received list, and
 * the outcome is read with Held, Sent and Told. Places run from 1 to 50 in rows of five, so a
 * thing of 2 by 2 cells at place 1 also covers 2, 6 and 7. Sent and Told hand over what has
 * gathered since they were last read, so the order of the checks matters.
 */
#include "client/base/net/PendingRequest.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemSale.h"
#include "client/items/SlotLock.h"
#include "tests/client/items/ItemsTest.h"

using namespace CThingManage;

namespace {

class Bag : public ItemsTest {
protected:
    static void Gain(int item, int quantity) {
        Receive(23, 6, PacketWriter().Write<uint16_t>(item, quantity));
    }
    // One record in the older width, 30 bytes; the newer one has two more for EnhanceLv, which the
    // tests append. The 5 arrives as Damage and the closing 7 as SaddleBeatLv.
    static PacketText Record(int place, int item, int quantity) {
        PacketWriter out;
        out.Write<uint8_t>(place).Write<uint16_t>(item).Write<uint8_t>(quantity, 5, 0, 0).Write<int32_t>(0);
        out.Write<uint16_t>(0, 0).Write<double>(0).Write<uint8_t>(0, 0).Write<uint16_t>(0, 0).Write<uint8_t>(
            7);
        return out;
    }
};

TEST_F(Bag, FollowsTheServer) {
    const PacketText enhanced = PacketWriter().Write<uint16_t>(300);
    Receive(23, 5, Record(4, 1, 9) + enhanced + Record(50, 2, 1) + enhanced);
    EXPECT_EQ(Held(), (Content{{4, 1, 9}, {50, 2, 1}}));
    EXPECT_EQ(QZ::InGamePlayer()->Thing[50]->EnhanceLv, 300);

    // A list replaces the whole bag, so places 4 and 50 are emptied by not being named.
    Receive(23, 5, Record(3, 2, 1));  // as older servers write it
    EXPECT_EQ(Held(), (Content{{3, 2, 1}}));
    EXPECT_EQ(QZ::InGamePlayer()->Thing[3]->SaddleBeatLv, 7);

    Receive(23, 8, Record(1, 1, 4));
    // Place 3 held a single item, so losing one empties it. The 200 further down is more than the
    // 4 at place 1 and empties that too.
    Receive(23, 9, PacketWriter().Write<uint8_t>(3, 1));
    EXPECT_EQ(Held(), (Content{{1, 1, 4}}));
    Receive(23, 9, PacketWriter().Write<uint8_t>(1, 200));
    EXPECT_EQ(Held(), Content());
}

// The second list rewrites place 4 but finds the same item there, so the sale and its price of 300
// remain. Once tea lies there instead of buns, the sale is over.
TEST_F(Bag, AListLeavesTheOpenStallOnSale) {
    Fill({{4, kBun, 3}, {9, kTea, 1}});
    Receive(23, 30, PacketWriter().Write<uint8_t>(0, 1, 4).Write<int32_t>(300));
    const PacketText enhanced = PacketWriter().Write<uint16_t>(0);
    Receive(23, 5, Record(4, kBun, 3) + enhanced + Record(1, kTea, 1) + enhanced);
    EXPECT_TRUE(Me()->Thing[4]->IsOnSale());
    EXPECT_EQ(Me()->Thing[4]->Price, 300);
    Receive(23, 5, Record(4, kTea, 1) + enhanced);
    EXPECT_FALSE(Me()->Thing[4]->IsOnSale());
}

// The offer may come before or after the list that brings the buns; either way place 4 is busy,
// and it stays so when one of the three is sold. The endings take the other two by place, by item,
// by a move to 6, or by a list without them. New buns at 4 are then idle, so the hold belongs to
// the goods and not to the place.
TEST_F(Bag, GoodsOfAShelfAreBusyUntilTheyLeaveTheirPlace) {
    const PacketText enhanced = PacketWriter().Write<uint16_t>(0);
    const auto offer = [] {  // of place 4
        PacketWriter out;
        out.Write<int32_t>(kMyId).Write<uint16_t>(1, 9).Write<uint8_t>(1, 4, 3).Write<int32_t>(30);
        out.Write<uint8_t>(0).Write<uint16_t>(kBun).Write<uint8_t>(3);
        Receive(62, 21, out.WriteBytes({std::string(51, '\0')}));
    };
    // Of a sale elsewhere the owner hears only what happens to his bag.
    const std::function<void()> endings[] = {
        [] { Receive(23, 9, Fields(4, 2)); },
        [] { Receive(23, 7, PacketWriter().Write<uint16_t>(kBun, 2)); },
        [] { Receive(23, 10, Fields(4, 2, 6)); },
        [&] { Receive(23, 5, Record(6, kTea, 1) + enhanced); },
        [&] { Receive(23, 5, Record(4, kTea, 1) + enhanced); },
    };
    for (const bool shelfComesFirst : {true, false})
        for (const auto& end : endings) {
            Fill({});
            if (shelfComesFirst) offer();
            Receive(23, 5, Record(4, kBun, 3) + enhanced);
            if (!shelfComesFirst) offer();
            EXPECT_FALSE(ThingIsIdle(4));
            Receive(23, 9, Fields(4, 1));
            Receive(23, 5, Record(4, kBun, 2) + enhanced);
            EXPECT_FALSE(ThingIsIdle(4));
            end();
            Receive(23, 8, Record(4, kBun, 2));
            EXPECT_TRUE(ThingIsIdle(4));
        }
}

TEST_F(Bag, ThingsMoveAndGoWhereverTheyLie) {
    Receive(23, 8, Record(4, 1, 9));
    Receive(23, 8, Record(7, 2, 1));
    // The bytes are from, count and to. Three of the nine go to 6, and the next message changes
    // nothing because 7 is more than the 6 left.
    Receive(23, 10, PacketWriter().Write<uint8_t>(4, 3, 6));
    Receive(23, 10, PacketWriter().Write<uint8_t>(4, 7, 6));  // more than there is
    Receive(23, 10, PacketWriter().Write<uint8_t>(7, 1, 1));
    EXPECT_EQ(Held(), (Content{{1, 2, 1}, {4, 1, 6}, {6, 1, 3}}));
    EXPECT_EQ(QZ::InGamePlayer()->Thing[1]->Damage, 5);
    // A loss by item starts at the lowest place: 6 come from place 4 and 1 from place 6, which
    // keeps 2. The count may be one byte, as here, or two, as below.
    Receive(23, 7, PacketWriter().Write<uint16_t>(1).Write<uint8_t>(7));
    EXPECT_EQ(Held(), (Content{{1, 2, 1}, {6, 1, 2}}));
    Receive(23, 7, PacketWriter().Write<uint16_t>(1, 300));
    EXPECT_EQ(Held(), (Content{{1, 2, 1}}));
}

TEST_F(Bag, HasFiftyPlaces) {
    Logged logged;
    // The two zero bytes bring the record to the newer width. Each of the three messages must
    // refuse place 51 with one logged line.
    for (const int kind : {5, 8, 9}) Receive(23, kind, Record(51, 1, 4) + PacketText{std::string(2, '\0')});
    EXPECT_EQ(logged.lines.size(), 3u);
    EXPECT_EQ(Held(), Content());
}

TEST_F(Bag, AGarbledListLeavesWhatWasThere) {
    const PacketText enhanced = PacketWriter().Write<uint16_t>(0);
    Receive(23, 5, Record(4, kBun, 9) + enhanced + Fields(0));  // a byte too many
    Logged logged;
    // Place 99 spoils the whole list: 5 is not filled, and 4 is not cleared.
    Receive(23, 5, Record(5, kBun, 1) + enhanced + Record(99, kBun, 1) + enhanced);
    EXPECT_EQ(Held(), (Content{{4, kBun, 9}}));

    // Length alone cannot tell the widths apart here, as 16 times 30 and 15 times 32 are both 480
    // bytes.
    PacketText sixteenOld;  // as long as fifteen new ones
    for (int slot = 35; slot <= 50; ++slot) sixteenOld += Record(slot, 200, 1);
    Receive(23, 5, sixteenOld);
    EXPECT_EQ(Held().size(), 16u);
    EXPECT_EQ(Held().back(), (std::array{50, 200, 1}));
}

TEST_F(Bag, WhatIsGainedFillsStacksAndThenTheFirstRoomOfItsSize) {
    Fill({{1, kTea, 1}, {3, kBun, 45}, {9, kSword, 1}});
    // Of the 60 buns, 5 complete the stack at 3, 50 fill place 2 and the last 5 start place 4.
    Gain(kBun, 60);
    const int free = GetEmptyGridCount();
    // The chest takes 6, 7, 11 and 12, hence four empty cells fewer. Swords do not stack, so the
    // two gained next go to 5 and 8.
    Gain(kChest, 1);  // not at 5, where it would stick out
    EXPECT_EQ(GetEmptyGridCount(), free - 4);
    Gain(kSword, 2);
    EXPECT_EQ(Held(), (Content{{1, kTea, 1},
                               {2, kBun, 50},
                               {3, kBun, 50},
                               {4, kBun, 5},
                               {5, kSword, 1},
                               {6, kChest, 1},
                               {8, kSword, 1},
                               {9, kSword, 1}}));
    Gain(kChest, 20);
    EXPECT_EQ(Told(), Texts{"#40042"});
}

TEST_F(Bag, HasRoomForWhatCanBeAddedToIt) {
    constexpr uint16_t kMelon = 9;  // a stack of them takes 2 by 2 cells
    LoadItems({{.ID = kMelon, .FitType = 8, .ItemW = 2, .ItemH = 2}});
    // With 45 buns at 3 and 9 open, 5 + 50 = 55 more fit. Cells 5, 6, 10 and 11 make no square,
    // since 5 ends its row. Melons at 6 leave only 1 and 2, a single row, so just the 2 missing
    // from their stack fit; melons at 3 leave 1, 2, 6 and 7 for a second stack, so 52 do.
    const struct {
        std::vector<int> open;  // the other cells are full of tea
        Content things;         // within those
        int item, most;
    } kCases[] = {{{}, {}, kBun, 0},
                  {{3}, {{3, kBun, 45}}, kBun, 5},
                  {{3, 9}, {{3, kBun, 45}}, kBun, 55},
                  {{3, 9, 14}, {}, kBun, 150},
                  {{3, 9, 14}, {{3, kSword, 1}}, kSword, 2},
                  {{1, 2, 3, 4}, {}, kChest, 0},
                  {{5, 6, 10, 11}, {}, kChest, 0},
                  {{1, 2, 3, 6, 7, 8}, {}, kChest, 1},
                  {{1, 2, 6, 7}, {{1, kMelon, 48}}, kMelon, 2},
                  {{1, 2, 6, 7, 11, 12}, {{6, kMelon, 48}}, kMelon, 2},
                  {{1, 2, 3, 4, 6, 7, 8, 9}, {{3, kMelon, 48}}, kMelon, 52}};
    for (const auto& [open, things, item, most] : kCases) {
        SCOPED_TRACE(testing::PrintToString(open) + " for " + std::to_string(item));
        Content content = things;
        for (int slot = 1; slot < 50; ++slot)
            if (!std::ranges::count(open, slot)) content.push_back({slot, kTea, 50});
        Fill(content);
        Me()->Thing[50]->AddItem(item, 1, {});
        Me()->Thing[50]->SetVender(5);  // nothing is added to what is for sale
        // Asking for far more than can fit yields the limit. Gaining exactly that many must pass
        // without a notice and one more must raise it, so the forecast and the real gain have to
        // agree.
        EXPECT_EQ(BagGrid().Add(item, 1000), most);
        EXPECT_EQ(HasRoomFor(item, 0), most > 0) << "at least one is meant";
        EXPECT_FALSE(HasRoomFor(item, most + 1));
        Gain(item, most);
        EXPECT_EQ(Told(), Texts());
        Gain(item, 1);
        EXPECT_EQ(Told(), Texts{"#40042"});
    }
}

TEST_F(Bag, MovingTakesWhatTheTargetTook) {
    Fill({{1, kBun, 30}, {2, kBun, 45}, {3, kTea, 1}});
    // Place 2 has room for 5 of the 20, so place 1 keeps 25. The tea takes none, and a move onto
    // itself changes nothing.
    for (const int to : {2, 3, 1}) Receive(23, 10, Fields(1, 20, to));
    EXPECT_EQ(Held(), (Content{{1, kBun, 25}, {2, kBun, 50}, {3, kTea, 1}}));
}

TEST_F(Bag, AsksToMoveOrSwap) {
    Fill({{1, kBun, 5}, {2, kTea, 3}, {12, kChest, 1}});
    // A whole stack dropped on another item becomes a request to swap. The target is held as well
    // until the refusal below.
    for (int drag = 0; drag < 2; ++drag) SedMoveItem(1, 5, 2, true);
    EXPECT_EQ(Sent(), Only(23, 135, 1, 2)) << "the second one would swap them back";
    EXPECT_FALSE(IsFree(2)) << "the other one may lie there by now";
    Receive(23, 25);              // refused
    // The chest at 12 also covers 13, 17 and 18. With true as the last argument the drop is led to
    // a free cell beside it; with false it is not sent.
    SedMoveItem(1, 5, 13, true);  // onto the chest: the first free neighbour
    EXPECT_EQ(Sent(), Only(23, 10, 1, 5, 7));
    SedMoveItem(1, 5, 13, false);
    // At 50 the chest would stick out of the grid. At 13 it needs 13, 14, 18 and 19, and the cells
    // it covers now do not count against it.
    SedMoveItem(12, 1, 50, false);
    EXPECT_EQ(Sent(), Messages());
    SedMoveItem(12, 1, 13, false);  // over its own cells
    EXPECT_EQ(Sent(), Only(23, 10, 12, 1, 13));
    Me()->Thing[7]->AddItem(kBun, 3, {});
    Me()->Thing[7]->SetVender(5);
    SedMoveItem(1, 5, 13, true);  // not to those that are for sale
    EXPECT_EQ(Sent(), Only(23, 10, 1, 5, 8));
}

TEST_F(Bag, LargeStacksJoinOnlyWhole) {
    constexpr uint16_t kMelon = 9;
    LoadItems({{.ID = kMelon, .FitType = 8, .ItemW = 2, .ItemH = 2}});
    Fill({{1, kMelon, 3}, {23, kMelon, 4}});
    // The melons at 23 cover 23, 24, 28 and 29; a stack at 22 would share 23 and 28 with them.
    SedMoveItem(1, 3, 22, false);  // half of it would lie on the others
    EXPECT_EQ(Sent(), Messages());
    SedMoveItem(1, 3, 23, false);
    EXPECT_EQ(Sent(), Only(23, 10, 1, 3, 23));
}

TEST_F(Bag, PursesRefuseWhatTheyCannotHoldOrGive) {
    Me()->SetGold(9'999'990);
    // Gold stays between 0 and 9,999,999. A gain of 10 would pass the top and one of -9,999,991
    // would end at -1, so both are refused; -5 and 9 lead to 9,999,994. A loss of -6 would pass
    // the top again, and -5 ends exactly on it.
    for (const int amount : {10, -9'999'991, -5, 9}) Receive(26, 1, PacketWriter().Write<int32_t>(amount));
    for (const int amount : {-6, -5}) Receive(26, 2, PacketWriter().Write<int32_t>(amount));
    EXPECT_EQ(Me()->Gold(), 9'999'999);
    EXPECT_EQ(Told().size(), 3u);
}

TEST_F(Bag, DestroysOnlyWhatWasAskedAbout) {
    const PacketText question = PacketWriter().Write<uint8_t>(0, 4).Write<uint16_t>(kBun).Write<uint8_t>(0);
    Fill({{4, kBun, 3}});
    Receive(23, 212, question);
    Step();
    Tap("Btn_Confirm");
    EXPECT_EQ(Sent(), Only(23, 124, 4, 3, 2));

    Receive(23, 212, question);
    // Place, item and count are the same as before, yet the question lapses: it is tied to the
    // stack and not to its description.
    Fill({{4, kBun, 3}});  // others of the same kind
    Step();
    EXPECT_FALSE(Shown("Btn_Confirm"));

    Receive(23, 212, question);
    LogOut();
    Step();
    EXPECT_FALSE(Shown("Btn_Confirm"));
    EXPECT_EQ(Sent(), Messages());
}

TEST_F(Bag, WhatGoesIsHeldUntilItHasGone) {
    for (const auto& give :
         {std::function([] { SedThrowThing(4, 1); }), std::function([] { SedDestroyThing(4); }),
          std::function([] { ItemSale::SellWithinAllowance(4); })}) {
        Fill({{4, kBun, 1}});
        EXPECT_TRUE(IsFree(4));
        give();
        EXPECT_FALSE(IsFree(4)) << "something else may lie there by now";
    }
}

TEST_F(Bag, AHeldSlotIsRefusedUntilTheRequestIsOver) {
    Fill({{4, kBun, 3}});
    SlotLock lock(gLockConst::SelectedKind_ItemStall), second(gLockConst::SelectedKind_ItemStall);
    // The pair names the message that answers this request.
    PendingRequest request{{23, 250}};
    // An answer, a long silence and a cut line must each end the request and free its slot.
    const std::function<void()> endings[] = {[&] { Receive(23, 250); }, [&] { Wait(16); },
                                             [&] { CutLine(); }};
    for (const auto& end : endings) {
        ASSERT_TRUE(lock.Take(4));
        ASSERT_TRUE(request.Send(23, 121));
        // From here on the request owns the lock, so the slot is released when the request ends.
        // The emptied lock takes the slot anew in the next round.
        request.Keep(std::move(lock));
        EXPECT_FALSE(request.Send(23, 121));
        EXPECT_FALSE(second.Take(4));
        SedThrowThing(4, 1);
        EXPECT_THAT(Told(), testing::Contains("#90221"));
        EXPECT_THAT(Sent(), testing::Not(testing::Contains(Message(23, 3, Fields(4, 1, 1)))));
        end();
        EXPECT_FALSE(request.Waiting());
        EXPECT_EQ(IsClientLockCheck(4, false), 0);
    }
}

TEST_F(Bag, WhatTheServerTakesIsGoneAlsoFromABusySlot) {
    Fill({{1, kBun, 3}, {2, kBun, 3}});
    SlotLock lock(gLockConst::SelectedKind_Trade);
    lock.Take(1);
    lock.ServerKnows(gLockConst::Lock_Trading);
    // The idle slot 2 gives its three first, and the held slot 1 only the fourth.
    Receive(23, 7, PacketWriter().Write<uint16_t>(kBun, 4));
    EXPECT_EQ(Held(), (Content{{1, kBun, 2}}));
    Receive(23, 5, Record(1, kBun, 2));
    EXPECT_TRUE(lock);
    // Losing the last two ends the hold. The bun gained next lands in slot 1 again and must not
    // inherit it.
    Receive(23, 9, Fields(1, 2));
    Gain(kBun, 1);
    EXPECT_FALSE(lock);
    EXPECT_TRUE(ThingIsIdle(1));
}

}  // namespace
