/*
 * Exercises the storages behind CStorageManager, from the cupboard to the experience box, by the
 * packets they exchange with the server. A test feeds server packets in with Receive, opens a
 * storage through Model() or a form, moves things by ticks, drags or direct calls, and compares
 * the requests in Sent() and the notices in Told(). Both lists start empty again once read, so a
 * check covers only what happened since the one before. Several tests send two requests with no
 * answer between them, because places already asked for must count as taken.
 */
#include "client/household/storage/BlueprintForms.h"
#include "client/household/storage/CStorageManager.h"
#include "client/household/storage/CUI_ApronForm.h"
#include "client/household/storage/CUI_StorageForm.h"
#include "client/items/TEquip.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "tests/client/household/HouseholdTest.h"

namespace {

class Storage : public HouseholdTest {
protected:
    static CStorageManager& Model() { return *Manager<CStorageManager>(); }
    // Steps before it taps, so that a form opened just before has had time to settle. The cells
    // are tapped in the order given, which lets a test tick them out of order.
    void Tick(const std::string& grid, std::initializer_list<int> cells) {
        Step(2);
        for (const int cell : cells) Tap("Form_Storage/" + grid + "/" + std::to_string(cell));
    }
};

// The ticks are made as 9, 2, 1, 3, but the slots are worked through in ascending order. Slot 1
// gets place 1, slot 2 passes over the occupied place 2 and gets 3, and the plank in slot 3, two
// cells wide, ends the run with a notice. Slot 9 is therefore not asked for, although its bun
// would fit.
TEST_F(Storage, ACupboardFillsItsFreePlacesUntilSomethingIsTooLarge) {
    Receive(62, 41, Word(kCupboardAt).Write<uint8_t>(2, 50).WriteBytes(Thing(kBlueprint, 1)));
    Receive(62, 41, Word(kCupboardAt).Write<uint8_t>(11, 49).WriteBytes(Thing(kBun, 3)));  // no such place
    Receive(62, 41, Word(kCupboardAt).Write<uint8_t>(3, 51).WriteBytes(Thing(kBun, 3)));   // no such row
    Receive(62, 41, Word(500).Write<uint8_t>(3, 48).WriteBytes(Thing(kBun, 3)));
    for (const int slot : {1, 2, 9}) Carry(slot, kBun);
    Carry(3, kPlank);
    Model().Open(E_StorageKind::S5, kCupboardAt);
    EXPECT_EQ(Model().ThingAt(2)->Damage, 9);
    Tick("Items", {9, 2, 1, 3});
    Tap("Btn_ToStorage");
    EXPECT_EQ(Sent(), (Messages{Message(62, 41, Word(5).Write<uint8_t>(1, 1)),
                                Message(62, 41, Word(5).Write<uint8_t>(2, 3))}));
    EXPECT_EQ(Told(), Messages{"#90288"});

    // Place 1 has only been asked for and holds nothing yet, so of these two ticks just place 2
    // leads to a request.
    Tick("StorageItems", {1, 2});
    Tap("Btn_ToBody");
    EXPECT_EQ(Sent(), Messages{Message(62, 42, Word(5).Write<uint8_t>(2))});
    Me()->Equip[1]->SetID(kBlueprint);
    Form<CUI_ItemForm>()->TriggerAppear();
    Step(2);
    Tap("Btn_LArrow");  // beside the cupboard
    Drag("Equipments/Head", "Form_Storage/StorageItems/4");
    EXPECT_EQ(Told(), Messages{"#80902"}) << "what is worn goes through the bag";
    Receive(62, 42, Word(kCupboardAt).Write<uint8_t>(2, 50));
    EXPECT_EQ(Model().ThingAt(2)->ID(), 0);
}

// No answer comes between the two calls, so the second must see place 1 as promised and choose 2.
// The promises belong to the storage that was open: after the change to the book desk, places
// count from 1 again and the same bag slots may be sent once more.
TEST_F(Storage, WhatIsOnItsWayKeepsItsPlace) {
    for (const int slot : {1, 2}) Carry(slot, kBlueprint);
    Model().Open(E_StorageKind::S5, kCupboardAt);
    for (const int slot : {1, 2}) Model().PutIn(std::vector{slot});
    EXPECT_EQ(Sent(), (Messages{Message(62, 41, Word(5).Write<uint8_t>(1, 1)),
                                Message(62, 41, Word(5).Write<uint8_t>(2, 2))}));

    Form<CUI_StorageForm>()->Disappear();
    Form<CUI_BookDeskStorageForm>()->Appear();
    for (const int slot : {1, 2}) {
        Tick("Items", {slot});
        Tap("Btn_ToStorage");
    }
    EXPECT_EQ(Sent(), (Messages{Message(5, 11, Bytes(1, 1)), Message(5, 11, Bytes(2, 2))}));
}

// The car case opens only when the server answers. An answer that comes after another storage was
// opened must not replace it, while the same answer to a fresh request does open the form.
TEST_F(Storage, ACarCaseThatOpensLateLeavesTheNextStorageOpen) {
    Model().AskForCarCase(20);
    Model().Open(E_StorageKind::S5, kCupboardAt);
    Receive(62, 51, Bytes(1));
    EXPECT_EQ(Model().Kind(), E_StorageKind::S5);
    Model().AskForCarCase(20);
    Receive(62, 51, Bytes(1));
    EXPECT_EQ(Model().Kind(), E_StorageKind::CarCase);
    EXPECT_TRUE(Form<CUI_StorageForm>()->Visible());
}

// The fields carry different numbers, so two that were swapped in reading would show up in the
// comparison.
TEST_F(Storage, TheGarageFollowsTheServerAndFindsANeighbourForADrop) {
    PacketWriter row = Bytes(12)
                           .Write<uint16_t>(kBlueprint)
                           .Write<uint8_t>(1, 2, 3, 4)
                           .Write<int32_t>(5)
                           .Write<uint16_t>(6, 7);
    row.Write<double>(8).Write<uint8_t>(9, 10).Write<uint16_t>(11, 12).Write<uint8_t>(13).Write<uint16_t>(
        300);
    // The row arrives twice and must overwrite rather than add: the quantity checked below stays
    // 1.
    for (int times = 0; times < 2; ++times) Receive(62, 7, PacketWriter(row).Write<uint16_t>(20));
    const ThingState listed{2, 3, 4, 5, 6, 7, 8, 9, 13, 300, 10, 11, 12};
    EXPECT_EQ(ThingState(*Me()->Storage50Space[12]), listed);
    EXPECT_EQ(Me()->Storage50Space[12]->Quant(), 1);

    // This packet orders its fields differently from the row above: a 0 stands between 6 and 7, 13
    // comes before 12, and the last number is a byte. It names no place, and the thing lands in
    // place 1 although 12 was filled first.
    PacketWriter one =
        Word(kBlueprint).Write<uint8_t>(1, 2, 3, 4).Write<int32_t>(5).Write<uint16_t>(6).Write<uint8_t>(0);
    one.Write<uint16_t>(7).Write<double>(8).Write<uint8_t>(9, 10).Write<uint16_t>(11).Write<uint8_t>(13);
    Receive(62, 11, one.Write<uint16_t>(12).Write<uint8_t>(0, 30));
    EXPECT_EQ(ThingState(*Me()->Storage50Space[1]), (ThingState{2, 3, 4, 5, 6, 7, 8, 9, 13, 30, 10, 11, 12}));
    Receive(62, 13, Bytes(1, 1));
    Receive(62, 13, Bytes(51, 3));
    EXPECT_EQ(Me()->Storage50Space[1]->Quant(), 0);

    Carry(7, kBun, 20);
    Carry(3, kBun);
    Model().Open(E_StorageKind::S50, 20);
    Step(2);
    // Place 12 is occupied, so the request names place 6 instead. The ticked slots then go out
    // together in one message, in ascending order and without places.
    Drag("Form_Storage/Items/7", "Form_Storage/StorageItems/12");
    Tick("Items", {7, 3});
    Tap("Btn_ToStorage");
    EXPECT_EQ(Sent(), (Messages{Message(62, 7, Bytes(7, 6, 20).Write<uint16_t>(20)),
                                Message(62, 18, Word(20).Write<uint8_t>(3, 7))}));
}

TEST_F(Storage, BoxesTakeTheirKindAndNoPlaceOutside) {
    // Only some of these pairs name a place that exists; the others must be dropped without
    // touching any box.
    for (const auto& [code, place] : {std::pair{3, 1}, {7, 25}, {9, 11}, {2, 2}, {11, 2}})
        Receive(62, 57, Bytes(code, place).Write<uint16_t>(kBun).Write<uint8_t>(4));
    EXPECT_EQ(Me()->PledgeBoxSpace[25]->Quant(), 4);
    Carry(1, kBun);
    Carry(2, kBlueprint);
    Model().Open(E_StorageKind::StoreBox, 9);
    // Place 1 was filled by the first packet above, so the bun is asked for at place 2. The
    // blueprint is not of the kind this box takes and leads to no request.
    Model().DropFromBag(1, 1);
    Model().DropFromBag(2, 5);
    Tick("StorageItems", {1});
    Model().Open(E_StorageKind::StoreBox, 9);  // ticks don't outlast the form
    Step(2);
    Tick("Items", {2});
    EXPECT_TRUE(Form<CUI_PopInfo>()->Visible());
    // With something still ticked in the box this button would send a request. Here it sends none
    // and only the item information closes.
    Tap("Btn_ToBody");
    EXPECT_FALSE(Form<CUI_PopInfo>()->Visible());
    EXPECT_EQ(Sent(), Messages{Message(62, 52, Bytes(3, 9, 2, 1))});
    EXPECT_EQ(Told(), (Messages{"#72213", "#30024"}));

    for (int place = 1; place <= 10; ++place) Me()->StoreBoxSpace[place]->Refill(kBun, 1, {});
    Model().DropFromBag(1, 5);  // it is full
    EXPECT_EQ(Sent(), Messages());
    EXPECT_EQ(Told(), Messages{"#90290"});
}

// The three things have to be judged together. The bun's 3 join the 47 in slot 1 and need no new
// slot, the first blueprint takes the one slot left, and the second finds nothing. Judged one by
// one, each blueprint would seem to fit and a third request would go out.
TEST_F(Storage, GivesBackAsMuchAsFitsIntoTheBagTogether) {
    for (int slot = 2; slot < 50; ++slot) Carry(slot, kPotion, 50);
    Carry(1, kBun, 47);
    const std::pair<int, int> things[] = {{kBun, 3}, {kBlueprint, 1}, {kBlueprint, 1}};
    for (int place = 1; const auto& [item, quantity] : things) {
        Me()->BookDeskSpace[place]->Refill(item, quantity, {});
        Receive(62, 41, Word(kCupboardAt).Write<uint8_t>(place, place).WriteBytes(Thing(item, quantity)));
        ++place;
    }
    Form<CUI_BookDeskStorageForm>()->Appear();
    Tick("StorageItems", {1, 2, 3});
    Tap("Btn_ToBody");
    EXPECT_EQ(Sent(), (Messages{Message(5, 12, Bytes(1)), Message(5, 12, Bytes(2))}));
    Model().Open(E_StorageKind::S5, kCupboardAt);
    Model().TakeOut(std::vector{1, 2, 3});
    EXPECT_EQ(Sent(), (Messages{Message(62, 42, Word(kCupboardAt).Write<uint8_t>(1)),
                                Message(62, 42, Word(kCupboardAt).Write<uint8_t>(2))}));
    EXPECT_EQ(Told(), (Messages{"#1400187", "#90324"}));
}

// The vehicle in place 2 is also on show outside, so taking it out needs two requests, and the one
// that ends the show (62, 49) has to come before the one that takes it out (62, 48). Putting a bun
// in by a drop is refused with a notice and sends nothing.
TEST_F(Storage, AVehicleLeavesTheApronBeforeTheCarCase) {
    Receive(62, 47, Word(0).Write<uint8_t>(2, 2).WriteBytes(Thing(kBun, 1)));
    Receive(62, 47, Word(0).Write<uint8_t>(0, 0).WriteBytes(Thing(kBun, 1)));
    Receive(23, 144, Int(2).Write<uint8_t>(1).Write<uint16_t>(kBun));
    Model().AskForCarCase(9);
    Receive(62, 51, Bytes(1));
    Carry(1, kBun);
    Model().DropFromBag(1, 3);
    EXPECT_EQ(Told(), Messages{"#72128"});
    Model().TakeOut(std::vector{2});
    EXPECT_EQ(Sent(), (Messages{Message(62, 51, Word(9)), Message(62, 49, Word(2).Write<int32_t>(0, 0)),
                                Message(62, 48, Word(9).Write<uint8_t>(2))}));

    // What is on show must not survive a logout. The packet is received before it and not repeated
    // after, so the later request goes out alone.
    Receive(23, 144, Int(2).Write<uint8_t>(1).Write<uint16_t>(kBun));
    LogOut();
    MoveIn();
    Receive(62, 47, Word(0).Write<uint8_t>(2, 2).WriteBytes(Thing(kBun, 1)));
    Model().AskForCarCase(9);
    Receive(62, 51, Bytes(1));
    Sent();
    Model().TakeOut(std::vector{2});
    EXPECT_EQ(Sent(), Messages{Message(62, 48, Word(9).Write<uint8_t>(2))}) << "nothing is on show yet";
}

TEST_F(Storage, TheExperienceBoxUsesOnePotionAtATimeAndNotTheNextCharacters) {
    // Puts the box into slot 30 and two potions into its place 4. It is used again after the
    // logout, so that the next character has just as much to drink and only the tick in the check
    // box differs.
    const auto fill = [] {
        Carry(30, kExpBox);
        Me()->isExpDBUse = 2;
        Receive(23, 218, Bytes(1, 4).Write<uint16_t>(kPotion).Write<uint8_t>(2, 0));
    };
    fill();
    Model().OpenExpBox(30);
    Step(2);
    Tap("Btn_CheckBox");
    Step(5);
    EXPECT_EQ(Sent(), Messages{Message(23, 132, Bytes(3, 4, 1, 30))});
    Receive(23, 218, Bytes(1, 5).Write<uint16_t>(kPotion).Write<uint8_t>(1, 0));  // put in just before
    Wait(40);
    EXPECT_EQ(Sent(), Messages{}) << "a second potion would end the time of the first";
    // Potions go on being used with the form closed, and the slot of the box is looked up anew for
    // each request: after this move the next one names 31.
    Form<CUI_StorageForm>()->Disappear();
    Me()->MoveItem(30, 1, 31);
    Receive(23, 218, Bytes(3, 4));
    Step(5);
    EXPECT_EQ(Sent(), Messages{}) << "it works, though nobody has told so yet";
    Receive(5, 17, Bytes(4, 2));
    Step(5);
    EXPECT_EQ(Sent(), Messages{Message(23, 132, Bytes(3, 4, 1, 31))});
    // Two potions less the one the server reported as used; the second request has not been
    // answered yet.
    EXPECT_EQ(Me()->ExpBoxSpace[4]->Quant(), 1);

    LogOut();
    fill();
    Sent();
    Step(5);
    EXPECT_EQ(Sent(), Messages());
}

// Slot 1 dropped on place 4 joins the 2 potions there. Place 5 is full with 50, so the drop moves
// to place 1, the first free one, and place 8 is free and taken as it is.
TEST_F(Storage, PotionsJoinThoseOntoWhichTheyAreDropped) {
    Carry(1, kPotion, 3);
    Carry(30, kExpBox);
    for (const auto& [place, quantity] : {std::pair{4, 2}, {5, 50}})
        Receive(23, 218, Bytes(1, place).Write<uint16_t>(kPotion).Write<uint8_t>(quantity, 0));
    Model().OpenExpBox(30);
    for (const int place : {4, 5, 8}) Model().DropFromBag(1, place);
    EXPECT_EQ(Sent(),
              (Messages{Message(23, 132, Bytes(1, 1, 4, 0, 30)), Message(23, 132, Bytes(1, 1, 1, 0, 30)),
                        Message(23, 132, Bytes(1, 1, 8, 0, 30))}));

    for (int place = 1; place <= 9; ++place)
        if (place != 4) Me()->ExpBoxSpace[place]->Refill(kPotion, 50, {});
    Carry(2, kPotion);
    Carry(3, kPotion);
    // A free place comes before a started stack: slot 1 gets place 10 although place 4 has room.
    // Slots 2 and 3 then both join place 4.
    Model().PutIn(std::vector{1, 2, 3});  // the last free place is taken by the first
    EXPECT_EQ(Sent(),
              (Messages{Message(23, 132, Bytes(1, 1, 10, 0, 30)), Message(23, 132, Bytes(1, 2, 4, 0, 30)),
                        Message(23, 132, Bytes(1, 3, 4, 0, 30))}));
    EXPECT_EQ(Told(), Messages());
}

// Place 4 has room for 2 and place 7 for 10, against 15 potions. Slot 1 gives 2 to place 4 and 3
// to place 7, slot 2 gives its 5 to place 7, and slot 3 gives 2, which fills it. Slot 1 thus
// appears in two requests, and the 3 left over bring a single notice.
TEST_F(Storage, TickedPotionsFillOneStackAfterTheOther) {
    Carry(30, kExpBox);
    for (int place = 1; place <= 10; ++place)
        Me()->ExpBoxSpace[place]->Refill(kPotion, place == 4 ? 48 : place == 7 ? 40 : 50, {});
    for (const int slot : {1, 2, 3}) Carry(slot, kPotion, 5);
    Model().OpenExpBox(30);
    Model().PutIn(std::vector{1, 2, 3});
    Messages wanted;
    for (const auto& [slot, place] : {std::pair{1, 4}, {1, 7}, {2, 7}, {3, 7}})
        wanted.push_back(Message(23, 132, Bytes(1, slot, place, 0, 30)));
    EXPECT_EQ(Sent(), wanted);
    EXPECT_EQ(Told(), Messages{"#90290"}) << "three have no room";
}

TEST_F(Storage, TheBookDeskStopsWhenItIsFull) {
    for (int place = 1; place <= 9; ++place) Me()->BookDeskSpace[place]->Refill(kBlueprint, 1, {});
    for (const int slot : {1, 2}) Carry(slot, kBlueprint);
    Carry(3, kBun);
    Carry(4, kBun);
    // Holds slot 4 for a trade until the test ends, so its bun must not be offered to the book
    // desk.
    SlotLock elsewhere(gLockConst::SelectedKind_Trade);
    elsewhere.Take(4);
    Form<CUI_BookDeskStorageForm>()->Appear();
    // Slot 1 gets place 10, the only one left, and slot 2 then finds none. The buns in 3 and 4
    // aren't sent either.
    Tick("Items", {1, 2, 3, 4});
    Tap("Btn_ToStorage");
    Tick("StorageItems", {4});
    Tap("Btn_ToBody");
    EXPECT_EQ(Sent(), (Messages{Message(5, 11, Bytes(1, 10)), Message(5, 12, Bytes(4))}));
    EXPECT_EQ(Told(), (Messages{"#90330", "#1400355"}));
}

}  // namespace
