/*
 * Follows a player through a house, his own or that of owner 99, and checks that the client asks
 * the server only for what still holds when the player confirms. Board, doorplate, maid, shelf and
 * pet beds each get their state from packets, and the forms are then worked by taps or direct
 * calls. Many cases put a change between a question and its answer, such as a new price or a
 * costume that is gone. House().OwnerId decides whether the player acts as guest or as owner, so
 * the tests set it before they open a form.
 */
#include "client/actions/CFollowNpc.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/house/CShelfManager.h"
#include "client/household/CMaidManager.h"
#include "client/household/CUI_BlackBoard.h"
#include "client/household/CUI_Doorplate.h"
#include "client/household/CUI_ShelfForm.h"
#include "client/household/pets/CBedStorageNpcForm.h"
#include "client/household/pets/CIdleNpcInHouseManager.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "engine/resource/Settings.h"
#include "tests/client/household/HouseholdTest.h"

namespace {

using Household = HouseholdTest;

// The notes mix unusable ones with good ones, and the reader has to find the start of the next
// after each bad one. A note with an overlong name is passed over by its stated length, the lone 0
// takes one byte, and the negative length at the end stops the reading without losing notes 2 and
// 3.
TEST_F(Household, ABadNoteCostsOnlyItself) {
    const auto note = [](int number, std::string name, double time, std::string words) -> PacketText {
        return Bytes(number)
            .Write<int32_t>(name.size())
            .WriteBytes({name})
            .Write<double>(time)
            .Write<int32_t>(words.size())
            .WriteBytes({words});
    };
    House().OwnerId = 99;
    Form<CUI_BlackBoard>()->Open();
    Receive(72, 1,
            note(6, "Ann", 1, "no") + note(1, std::string(15, 'x'), 1, "no") + Zeros(1) +
                note(2, "Ann", 45000.5, "Hello") + note(3, "Me", 1e300, "Mine") +
                Bytes(4).Write<int32_t>(-1));
    Step(2);
    // The time counts days, with the fraction as the time of day: 45000 is 15 March 2023 and .5 is
    // noon. The 1e300 of note 3 is no date, so its label stays empty while the note itself
    // remains.
    EXPECT_EQ(TextOf("MessageLattice2/Label_Date") + " " + TextOf("MessageLattice2/Label_Time"),
              "2023/03/15 12 : 00 : 00");
    EXPECT_EQ(TextOf("MessageLattice3/Label_Date"), "");
    EXPECT_FALSE(Shown("MessageLattice2/Btn_Delete"));

    Tap("MessageLattice2");
    Type("MessageLattice1", "Hi");
    // Deleting sends nothing while the new note is still being written. The same tap after
    // Btn_Confirm does, which is why 72, 3 appears once and after 72, 2.
    Tap("MessageLattice3/Btn_Delete");
    Tap("Btn_Confirm");
    Tap("MessageLattice3/Btn_Delete");
    EXPECT_EQ(Told(), (Messages{"#90391", "#90392"}));
    EXPECT_EQ(Sent(),
              (Messages{Message(72, 1, Int(99)), Message(72, 2, Int(99).Write<uint8_t>(1).WriteBytes({"Hi"})),
                        Message(72, 3, Int(99).Write<uint8_t>(3))}));

    House().OwnerId = kMyId;  // who may delete what a guest has written, and is asked
    Receive(72, 2, Zeros(1));
    Tap("MessageLattice2/Btn_Delete");
    EXPECT_EQ(Sent(), Messages());
    Tap("Form_WarningMsg/Btn_Confirm");
    EXPECT_EQ(Sent(), (Messages{Message(72, 3, Int(kMyId).Write<uint8_t>(2))}));
}

// Confirming the plate unchanged sends nothing, and neither does the character typed onto the long
// text. Once 62, 45 has come for this house, the new words go out without the spaces around them.
TEST_F(Household, TheDoorPlateKeepsToItsLengthAndSendsOnlyNews) {
    Receive(62, 46, Int(99).WriteText({"far"}).Write<int32_t>(kMyId).WriteText({"Thirteen long"}));
    Form<CUI_Doorplate>()->Appear();
    Step(2);
    Tap("Btn_Confirm");
    Type("DoorplateWords", "中");
    Tap("Btn_Confirm");
    EXPECT_EQ(Sent(), Messages());
    Receive(62, 45, Int(kMyId));
    Form<CUI_Doorplate>()->Appear();
    Type("DoorplateWords", " Tea ");
    Tap("Btn_Confirm");
    EXPECT_EQ(Sent(), Messages{Message(62, 46, {"Tea"})});
}

TEST_F(Household, TheMaidGetsTheCostumeThatWasChosen) {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    // Each text has to be tapped away before its choices can be clicked, hence the pair of calls
    // for each line.
    const auto chooseCat = [&] {
        Manager<CMaidManager>()->Talk(kMaidAt);
        for (const int line : {2, 3}) box->OnClickScreenToContinue(), box->OnClickSelection(line);
    };
    Carry(7, 34177);
    chooseCat();
    // The costume leaves slot 7 between the choice and the last tap. The slot must be looked at
    // again then, or the request would hand over a bun.
    Carry(7, kBun);
    for (int times = 0; times < 2; ++times) box->OnClickScreenToContinue();
    EXPECT_EQ(Sent(), Messages());

    // Two costumes would allow two requests, but the second is held back while the first has no
    // answer.
    Carry(8, 34177, 2);
    for (int times = 0; times < 2; ++times) chooseCat(), box->OnClickScreenToContinue();
    EXPECT_EQ(Sent(), Messages{Message(76, 3, Bytes(kMaidAt, 3, 8))});
    Manager<CMaidManager>()->Talk(kMaidAt);
    box->OnClickScreenToContinue();
    box->OnClickSelection(4);  // takes his leave before she has changed
    Receive(76, 3, Bytes(kMaidAt).Write<uint16_t>(39119));
    EXPECT_EQ(House().Furniture(kMaidAt).ID, 39119);
}

// A request to buy carries no price, so a yes given at one price must not be used at another. The
// client has to drop the question when the offer changes and ask again.
TEST_F(Household, APurchaseIsOfTheOfferThatWasAskedAbout) {
    const auto offer = [](int price) {
        Receive(62, 21,
                Int(99)
                    .Write<uint16_t>(3, kShelfAt)
                    .Write<uint8_t>(2, 1, 4)
                    .Write<int32_t>(price)
                    .WriteBytes(Thing(kBun, 4, 77)));
    };
    const auto box = Form<CUI_WarningMsgForm>();
    House().OwnerId = 99;
    Me()->SetAttr(E_AttrKind::Lv, 100, 0);
    Me()->AddGold(100);
    offer(1 << 30);  // four of them cost nothing in 32 bits
    Form<CUI_ShelfForm>()->Open(kShelfAt);
    Step(2);
    EXPECT_FALSE(Shown("Btn_Buy2")) << "while the owner is out";
    // The buy button depends on the owner being present, so he is added and the form opened anew.
    Manager<CHumManage>()->OtherPlayers[99] = Record::Make<COtherPlayer>();
    Form<CUI_ShelfForm>()->Open(kShelfAt);
    Told();
    Tap("Btn_Buy2");
    EXPECT_EQ(Told(), Messages{"#40077"});
    EXPECT_FALSE(box->Visible()) << "since it can't be bought";

    offer(5);
    Step(2);
    Tap("Btn_Buy2");
    // The price changes while the question is open, so the confirmation that follows must not buy.
    // Asked again, four at 25 cost 100, exactly the gold the player has, and the request goes out.
    offer(25);
    box->DoClickConfirm();
    Sent();
    Step(2);
    EXPECT_EQ(Sent(), Messages());
    Tap("Btn_Buy2");
    box->DoClickConfirm();
    EXPECT_EQ(
        Sent(),
        Messages{Message(
            62, 23, Int(99).Write<uint16_t>(3).Write<uint8_t>(4).Write<uint16_t>(kBun).Write<uint32_t>(77))});
}

// The choice of slot 3 outlasts closing the selection, so its whole stack of 4 is offered at 30.
// For the second place the choice is taken back before the price 9 is confirmed, which therefore
// sends nothing, and only 12 counts once slot 5 is chosen again.
TEST_F(Household, TheShelfKeepsTheChosenItemButNoOldPrice) {
    Me()->SetAttr(E_AttrKind::Lv, 100, 0);
    Carry(3, kBun, 4);
    Carry(5, kBun);
    Form<CUI_ShelfForm>()->Open(kShelfAt);
    Step(2);
    const auto offer = [this](const char* price) {
        Type("Input_Money", price);
        Tap("Btn_DoConfirmItem");
    };
    const auto request = [](int slot, int quantity, int price, int place) {
        return Message(62, 21,
                       Word(kShelfAt)
                           .Write<uint16_t>(kBun)
                           .Write<uint8_t>(slot, quantity)
                           .Write<int32_t>(price)
                           .Write<uint8_t>(place));
    };
    Tap("Btn_UP");
    Tap("Form_Shelf/Items/3");
    Tap("Btn_CloseSelectForm");
    Tap("Btn_UP");
    offer("30");
    Tap("Btn_UP2");
    Tap("Form_Shelf/Items/5");
    Tap("Form_Shelf/Items/9");  // an empty one takes the choice back
    offer("9");
    Tap("Form_Shelf/Items/5");
    offer("12");
    EXPECT_EQ(Sent(), (Messages{request(3, 4, 30, 1), request(5, 1, 12, 2)}));
}

// The offer names bag slot 6, which marks the thing there as on sale. Clearing for another's house
// must leave that mark alone; clearing for the player's own removes it, or a slot whose sale ended
// meanwhile would stay blocked.
TEST_F(Household, ComingHomeFreesTheSlotsOfWhatWasSoldMeanwhile) {
    Receive(62, 21,
            Int(kMyId)
                .Write<uint16_t>(3, kShelfAt)
                .Write<uint8_t>(2, 6, 4)
                .Write<int32_t>(5)
                .WriteBytes(Thing(kBun, 4, 77)));
    Carry(6, kBun);
    for (const int house : {99, kMyId}) {
        Manager<CShelfManager>()->ClearFor(house);
        EXPECT_EQ(Me()->Thing[6]->isStallInHome, house == 99);
    }
}

constexpr uint16_t kCat = 11000;

// One pet as the packets carry it. The length of the name comes before the ID and the name itself
// after it. The values that a later test reads back are distinct, such as 20 for HP, 700 for Exp
// and 90 for Faith, so a shifted field would be noticed.
PacketText Tom() {
    PacketWriter pet;
    pet.Write<uint8_t>(3).Write<uint16_t>(kCat).WriteBytes({"Tom"}).Write<uint16_t>(20, 10, 1, 2, 3, 4, 5);
    pet.Write<uint8_t>(6).Write<int32_t>(700).Write<uint16_t>(8).Write<uint8_t>(0, 90).WriteBytes(
        {std::string(4 * 5 + 7 * 39, '\0')});
    return pet.Write<uint8_t>(1)
        .Write<uint16_t>(0)
        .Write<uint8_t>(0, 11)
        .Write<uint16_t>(0)
        .Write<uint8_t>(0, 12)
        .Write<uint16_t>(0);
}

// No step runs between the call and the check, so the order can't wait for the pet to walk
// anywhere. Both messages go out at once, the first with the position 300, 400 that the server
// told before.
TEST_F(Household, APetWithoutAFigureGoesOnWithAnOrder) {
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kCat}});
    Receive(65, 15, Bytes(5, 0).Write<uint16_t>(kBedAt).Write<uint8_t>(2, 4).WriteBytes(Tom()));
    Receive(65, 15, Bytes(4, 1, 4, 6).Write<uint16_t>(300, 400));
    Receive(64, 1, Bytes(1).Write<uint16_t>(kBun).Write<uint32_t>(0).Write<uint8_t>(1));
    Manager<CIdleNpcInHouseManager>()->C_SSendMakeThing(4);
    EXPECT_EQ(
        Sent(),
        (Messages{
            Message(65, 13, Bytes(8).Write<uint16_t>(kCat).Write<uint8_t>(4, 6).Write<uint16_t>(300, 400)),
            Message(64, 2, Word(0).Write<uint8_t>(1, 0, 0, 8).Write<int32_t>(kCat))}));
    Receive(64, 11);
    EXPECT_EQ(Me()->MarkHuman, 0) << "after a refusal it is free again";
}

TEST_F(Household, APetComesBackFromItsBedAsItWas) {
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kCat}});
    const PacketText pet = Tom();
    Receive(62, 43,
            Word(kBedAt).Write<uint8_t>(3, 1).WriteBytes(pet).WriteBytes(Zeros(30)));  // it has two places
    Receive(62, 43, Word(kBedAt).Write<uint8_t>(2, 7).WriteBytes(pet).WriteBytes(Zeros(30)));
    EXPECT_FALSE(House().CheckCampPetExist(kCat));
    Receive(62, 43, Word(kBedAt).Write<uint8_t>(2, 4).WriteBytes(pet).WriteBytes(Zeros(30)));
    Receive(65, 15, Bytes(5, 0).Write<uint16_t>(kBedAt).Write<uint8_t>(2, 4).WriteBytes(pet));

    const auto pets = Manager<CIdleNpcInHouseManager>();
    // Two entries, of which the first names a pet, 9, that was never announced. It has to be read
    // to its end all the same, or the position of pet 4 would be taken from the wrong bytes.
    Receive(65, 15, Bytes(4, 2, 9, 0).Write<uint16_t>(1, 1).Write<uint8_t>(4, 6).Write<uint16_t>(300, 400));
    pets->C_SSendShowNpc(kBedAt, 2, true);  // it is out already
    pets->SetIsShowList(99, 4, false);
    pets->C_SSendShowNpc(kBedAt, 2, true);
    EXPECT_EQ(Sent(), Messages{Message(65, 13, Bytes(6, 4, 6).Write<uint16_t>(300, 400))});
    Receive(65, 15, Bytes(8, 4).Write<int32_t>(kMyId));
    Form<CBedStorageNpcForm>()->Open(kBedAt);
    Step(2);
    Tap("Info_Storage/2");
    Tap("Btn_TakeOut");
    // The 1 at index 4 belongs to pet 4. It stays after the request and is cleared only by the
    // server's 62, 44.
    EXPECT_EQ(Settings::GetString("7_BedNpc"), "0000100") << "the player may have no room for it";

    // The follower has to exist before the packet arrives. That packet holds only bed, place and
    // two numbers, so name and values must come from what the bed kept.
    const auto back = Me()->AddFollowNpc(kCat);
    Receive(62, 44, Word(kBedAt).Write<uint8_t>(2, 4, 1));
    EXPECT_EQ(Settings::GetString("7_BedNpc"), "0000000");
    EXPECT_EQ(std::tuple(back->Name.Typed(), back->HP, back->Stg, back->Agi, back->Exp, back->Faith,
                         back->SportExp, back->PotentialEnergy),
              std::tuple("Tom", 20, 1, 5, 700, 90, 11, 12));
    EXPECT_FALSE(House().CheckCampPetExist(kCat));
}

}  // namespace
