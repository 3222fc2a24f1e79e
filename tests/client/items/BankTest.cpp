/*
 * Checks how the bank's messages fill Me()->BankThing, where new things are put, and which
 * requests the bank form sends for drags, ticks, rows and gold. Stock and Open deliver the
 * contents and the unlocked rows as server messages, and taps and drags then work on the open
 * form. Cells count from 1 in rows of five, and one row is open without any unlock. Requests wait
 * for answers, so a Receive between two taps decides what the second may send.
 */
#include "client/base/app/Managers.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/CBankThing.h"
#include "client/items/CBankThingManage.h"
#include "client/items/forms/CUI_BankForm.h"
#include "engine/widgets/TextInput.h"
#include "tests/client/items/ItemsTest.h"

class BankTest : public ItemsTest {
protected:
    // Up to the bound item.
    static PacketWriter Head(int item, int quantity) {
        // The filler numbers differ from one another, so fields read in the wrong order show up in
        // ThingState.
        return PacketWriter()
            .Write<uint16_t>(item)
            .Write<uint8_t>(quantity, 1, 2, 3)
            .Write<uint16_t>(4)
            .Write<double>(5.5)
            .Write<uint8_t>(6, 7)
            .Write<uint16_t>(8, 9);
    }
    static PacketText Durability() { return PacketWriter().Write<int32_t>(10).Write<uint16_t>(11); }
    static PacketText Levels() { return PacketWriter().Write<uint8_t>(12).Write<uint16_t>(300); }
    static PacketText Whole(int item, int quantity) {
        return Head(item, quantity).WriteBytes(Durability()).WriteBytes(Levels());
    }
    static void Stock(const Content& content) {
        PacketWriter out;
        for (const auto& [cell, item, quantity] : content)
            out.Write<uint8_t>(cell).WriteBytes(Whole(item, quantity));
        Receive(30, 1, out);
    }
    static Content Banked() {
        Content banked;
        for (int cell = 0; cell <= 50; ++cell)
            if (const auto& thing = Me()->BankThing[cell]; thing->ID())
                banked.push_back({cell, thing->ID(), thing->Quant()});
        return banked;
    }
    // One row is added for each unlock: 1 opens cells 1 to 10.
    void Open(int unlocks) {
        Receive(30, 11, Fields(unlocks, 0));
        Form<CUI_BankForm>()->OpenWithoutEvent();
        Step(2);
    }
};

TEST_F(BankTest, EachMessageHasItsOwnLayout) {
    Stock({{1, kSword, 1}});
    // This message names no cell, so the sword goes to the first empty one, 2. The next has its
    // cell, 9, between durability and levels. The last starts with its cell, 10, and carries no
    // durability, hence the zeros expected there.
    Receive(30, 2, Whole(kSword, 1));
    Receive(30, 10, Head(kSword, 1).WriteBytes(Durability()).Write<uint8_t>(9).WriteBytes(Levels()));
    Receive(30, 4, PacketWriter().Write<uint8_t>(10).WriteBytes(Head(kSword, 1)).WriteBytes(Levels()));
    ThingState expected{1, 2, 3, 10, 11, 4, 5.5, 6, 12, 300, 7, 8, 9};
    for (const int cell : {1, 2, 9}) EXPECT_EQ(ThingState(*Me()->BankThing[cell]), expected) << cell;
    expected.Durable = expected.Firing = 0;
    EXPECT_EQ(ThingState(*Me()->BankThing[10]), expected);
}

TEST_F(BankTest, FollowsGainsAndLosses) {
    // The second list replaces the first, so nothing doubles. The entry for cell 0 is ignored.
    for (int twice = 0; twice < 2; ++twice) Stock({{1, kChest, 1}, {4, kBun, 45}, {0, kTea, 1}});
    // The chest covers 1, 2, 6 and 7. Five buns complete cell 4, 50 go to 3 and 5 to 5, which
    // leaves 8 as the first cell for the tea.
    Receive(30, 2, Whole(kBun, 60));
    Receive(30, 2, Whole(kTea, 1));
    EXPECT_EQ(Banked(), (Content{{1, kChest, 1}, {3, kBun, 50}, {4, kBun, 50}, {5, kBun, 5}, {8, kTea, 1}}));
    // Cell 3 gives 50 of the 70 and cell 4 the other 20.
    Receive(30, 3, PacketWriter().Write<uint16_t>(kBun).Write<uint8_t>(70));
    Receive(30, 5, Fields(1, 1));
    EXPECT_EQ(Banked(), (Content{{4, kBun, 30}, {5, kBun, 5}, {8, kTea, 1}}));
    EXPECT_EQ(CBankThingManage::FindEmpty(kChest), 1);
    Receive(30, 8);
    EXPECT_EQ(Banked(), Content{});
}

TEST_F(BankTest, TheSearchKeepsItsOddLastColumn) {
    // The size is width and then height, and 0 means that no place was found. A thing one cell
    // wide and two or three high is not put into the last column, so 40, 45 and 50 yield 0, while
    // a single cell at 50 is accepted. Cells 5 and 6 lie in different rows and make no pair,
    // unlike 49 and 50.
    const auto find = [](TPoint size, std::vector<int> free) {
        return BankCells::FindEmpty(size, [&](int cell) { return std::ranges::count(free, cell) > 0; });
    };
    EXPECT_EQ(find({1, 1}, {50}), 50);
    EXPECT_EQ(find({1, 3}, {40, 45, 50}), 0);
    EXPECT_EQ(find({1, 3}, {39, 44, 49}), 39);
    EXPECT_EQ(find({1, 2}, {45, 50}), 0);
    EXPECT_EQ(find({2, 1}, {5, 6, 49, 50}), 49);
}

TEST_F(BankTest, DragsAreCheckedBeforeTheyAreSent) {
    constexpr uint16_t kNeverTicked = 39111;  // but it may be dragged, and the server judges
    LoadItems({{.ID = kNeverTicked, .FitType = 8, .Restrict = 0x20}});
    Fill({{1, kBun, 5}, {2, kChest, 1}, {4, kTea, 50}, {5, kNeverTicked, 1}});
    Stock({{1, kBun, 50}, {2, kBun, 49}, {3, kTea, 1}});
    Open(1);
    // Between bag and bank the target is sent first: 30, 4 has the cell and then the slot, 30, 5
    // the slot and then the cell. Within the bank, 30, 3 has the source first. Cell 2 with 49 buns
    // accepts a drag of 5, since one still fits. With one unlock the open cells end at 10.
    const std::tuple<const char*, const char*, Messages> drags[] = {
        {"Items/1", "Bank/1", {}},  // a full stack
        {"Items/1", "Bank/2", Only(30, 4, 2, 1)},
        {"Items/1", "Bank/3", {}},   // another item
        {"Items/1", "Bank/11", {}},  // locked
        {"Items/2", "Bank/5", {}},   // sticks out
        {"Items/2", "Bank/4", Only(30, 4, 4, 2)},
        {"Items/5", "Bank/4", Only(30, 4, 4, 5)},
        {"Bank/2", "Bank/1", {}},
        {"Bank/1", "Bank/3", Only(30, 3, 1, 3)},
        {"Bank/2", "Items/1", Only(30, 5, 1, 2)},
        {"Bank/3", "Items/4", {}},
        {"Bank/3", "Items/8", {}},  // below the chest
    };
    for (const auto& [from, to, sent] : drags) {
        Drag(from, to);
        EXPECT_EQ(Sent(), sent) << from << " to " << to;
    }
}

TEST_F(BankTest, TicksHoldTheirItemsUntilTheAnswer) {
    Fill({{1, kBun, 5}, {2, kTea, 1}, {3, kSword, 1}, {4, kHat, 1}});
    Stock({{1, kTea, 1}});
    Open(0);
    // The second tap on Items/2 takes its tick back.
    for (const char* cell : {"Items/4", "Items/1", "Items/2", "Items/2", "Items/3", "Bank/1"}) Tap(cell);
    Fill({{1, kBun, 5}, {3, kHat, 1}});  // what has left its slot is no longer ticked
    // The buns in slot 1 are new ones without a tick, so this tap ticks them again.
    Tap("Items/1");
    Tap("Btn_ToBank");
    // The tick in the bank has to wait: nothing is taken out while a saving is unanswered.
    Tap("Btn_ToBody");
    EXPECT_EQ(Sent(), Only(30, 2, 1));
    Tap("Items/3");
    Tap("Btn_ToBank");
    EXPECT_EQ(Sent(), Only(30, 2, 3)) << "more, before the answer";
    // Answers belong to the requests in the order of sending, so this one frees slot 1 and not
    // slot 3.
    Receive(30, 7);
    EXPECT_EQ(Me()->Thing[1]->SelectedKind(), 0);
    EXPECT_NE(Me()->Thing[3]->SelectedKind(), 0) << "that was the answer to the first";
    Tap("Btn_ToBody");
    EXPECT_EQ(Sent(), Messages{});
    Receive(30, 7);
    EXPECT_EQ(Me()->Thing[3]->SelectedKind(), 0);
    Tap("Btn_ToBody");
    EXPECT_EQ(Sent(), Only(30, 1, 1));
    // Closing the form does not free a cell whose withdrawal is under way; message 6 does.
    Tap("Btn_Close1");
    EXPECT_NE(Me()->BankThing[1]->SelectedKind(), 0);
    Receive(30, 6);
    EXPECT_EQ(Me()->BankThing[1]->SelectedKind(), 0);
}

TEST_F(BankTest, SavingWarnsWhenNotAllWillFit) {
    // The notice does not stop the saving, and one request goes out in each case. With 45 buns in
    // cell 4 the 5 new ones complete the stack and the sword gets cell 3; with 46, one bun is left
    // over and needs that cell too. In the last case tea at 2 and 4 leaves no two columns side by
    // side for the chest.
    const struct {
        int unlocked;
        Content banked;
        std::vector<std::string> ticked;
        bool fits;
    } kCases[] = {
        {0, {{1, kTea, 50}, {2, kTea, 50}, {4, kBun, 45}, {5, kTea, 50}}, {"Items/1", "Items/2"}, true},
        {0, {{1, kTea, 50}, {2, kTea, 50}, {4, kBun, 46}, {5, kTea, 50}}, {"Items/1", "Items/2"}, false},
        {0, {}, {"Items/3"}, false},  // it needs two rows
        {1, {{3, kTea, 50}}, {"Items/3"}, true},
        {1, {{2, kTea, 50}, {4, kTea, 50}}, {"Items/3"}, false}};
    for (const auto& [unlocked, banked, ticked, fits] : kCases) {
        Fill({{1, kBun, 5}, {2, kSword, 1}, {3, kChest, 1}});
        Receive(30, 8);
        Stock(banked);
        Open(unlocked);
        for (const std::string& cell : ticked) Tap(cell);
        Tap("Btn_ToBank");
        EXPECT_EQ(Sent().size(), 1u);
        EXPECT_EQ(Told(), fits ? Texts() : Texts{"#1400336"});
        Receive(30, 7);
        Tap("Btn_Close1");
    }
}

TEST_F(BankTest, ARowIsUnlockedOnceAndNotForTheNextAccount) {
    // The 20 is enough for the row after two unlocks, of which 16 is the first cell, but not for
    // the one after that.
    Receive(35, 4, PacketWriter().Write<uint32_t>(20));
    Open(2);
    Tap("Bank/16");
    Tap("Form_WarningMsg/Btn_Confirm");
    // Waiting does not make the form forget its request, so the next tap brings a notice and no
    // second purchase.
    Wait(20);  // the server is silent
    Tap("Btn_ReleaseLock");
    EXPECT_EQ(Sent(), Messages{Message(30, 11)});
    EXPECT_EQ(Told(), Texts{"#1400325"});
    Receive(30, 11, Fields(3, 1));
    Tap("Btn_ReleaseLock");
    Tap("Form_WarningMsg/Btn_Confirm");
    EXPECT_EQ(Sent(), Messages{}) << "it costs 40";
    LogOut();
    EXPECT_EQ(Manager<CBankThingManage>()->GetMaxValidGridIdx(), 5);
}

TEST_F(BankTest, GoldMovesOnlyWhereThereIsSome) {
    Receive(26, 4, PacketWriter().Write<int32_t>(300));
    Receive(29, 4, PacketWriter().Write<int32_t>(40));
    Receive(29, 5);
    Step(2);
    // Both fingers press before either lets go, and still one message at most may follow.
    const auto move = [this](const char* field, const char* amount, const char* button) {
        Find(field)->Get<TextInput>()->SetValue(amount);
        for (const int finger : {0, 1}) Press(button, finger);  // a double tap counts as one
        for (const int finger : {0, 1}) Release(finger);
        Step(30);
    };
    // Exactly what is there may be moved. Of the others, 301 brings the notice, and -5 and x are
    // dropped without one.
    for (const char* amount : {"300", "-5", "x", "301"}) move("Inp_R_Deposit", amount, "Btn_ToL_Deposit");
    EXPECT_EQ(Told(), Texts{"#90186"});
    Find("Inp_R_Deposit")->Get<TextInput>()->SetValue("300");
    Tap("Btn_ToL_Deposit");  // the first has no answer yet
    // The bank's new balance serves as the answer and lets the next request go out.
    Receive(29, 4, PacketWriter().Write<int32_t>(40));
    for (const char* amount : {"40", "41"}) move("Inp_L_Widhdraw", amount, "Btn_ToR_Withdraw");
    EXPECT_EQ(Sent(), (Messages{Message(29, 2, PacketWriter().Write<int32_t>(300)),
                                Message(29, 1, PacketWriter().Write<int32_t>(40))}));
    EXPECT_EQ(Told(), Texts{"#90187"});
}
