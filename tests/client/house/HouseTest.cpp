/*
 * Plays the player's home from the outside: furniture, posts, machines, the bin, seats, the bath
 * and shelves. A test feeds server messages through Receive, taps or drags what is on the screen,
 * and compares the messages sent back, the texts told and the state of the managers. The fixture
 * loads the item data and the scene first; Enter then delivers the list of furniture and builds
 * the house, so recipes are loaded before a machine is opened. Sent and Told hand over what has
 * gathered since they were last asked, which is why some tests call Sent merely to discard the
 * preparations.
 */
#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/data/CCompound2DataManager.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/house/CHouseForm.h"
#include "client/house/CHouseManager.h"
#include "client/house/CPillarManage.h"
#include "client/house/CShelfManager.h"
#include "client/house/CUI_TrashCanForm.h"
#include "client/house/CUtensilManage.h"
#include "client/house/FurnitureUses.h"
#include "client/house/MakeList.h"
#include "client/house/Materials.h"
#include "client/house/TGdUtensil.h"
#include "client/hud/CShortMsgForm.h"
#include "client/items/CThing.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "engine/draw/Screen.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/Input.h"
#include "engine/resource/Resources.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

// The underlying type is the width in which the packets carry an item. The fixture gives these
// items their data, except kGas, which appears only as a material in a recipe.
enum : uint16_t {
    kTable = 39402,
    kVase = 39404,
    kShelf = 39059,
    kPainting = 39055,
    kArmchair = 39046,
    kTreadmill = 39105,
    kBed = 39009,
    kTub = 39024,
    kPiano = 39110,
    kBin = 38055,
    kStove = 39085,
    kLoom = 39202,
    kCake = 33003,
    kFlour = 33004,
    kScrap = 11031,
    kKettle = 33005,  // leaves scrap
    kSword = 10011,
    kGas = 47009
};

// Takes the columns first, while the data names the rows (SizeH) before the columns (SizeW). With
// put, 1 is given to the table, 2 to what may stand on it and 4 to the picture; a piece left at 0
// is refused on top of the table.
COneItemData Piece(uint16_t id, uint8_t columns, uint8_t rows, uint8_t levels, uint8_t put = 0) {
    return {.Kind = 30,
            .ID = id,
            .SizeH = rows,
            .SizeW = columns,
            .SizeL = levels,
            .Evolution = 1,
            .FurPutKind = put};
}

// Builds one record of the furniture list, 59 bytes long whatever the arguments, so that Enter can
// string records together without separators. The storey counts from 0 and becomes FloorIdx; the
// zeros fill fields that these tests leave alone.
PacketText Standing(int number, int item, int column, int row, int level = 1, int storey = 0) {
    PacketWriter out;
    out.Write<uint16_t>(number, item).Write<int32_t>(column, row, level).Write<uint8_t>(0).Write<uint16_t>(0);
    out.WriteBytes({std::string(22, '\0')}).Write<int32_t>(0, 0).Write<uint8_t>(storey, 0, 0);
    return out.WriteBytes({std::string(7, '\0')});
}

class HouseTest : public GameTest {
protected:
    HouseTest() {
        // Sizes matter to the expected cells further down: the table covers two columns and is two
        // levels high, so what stands on it is on level 3.
        Load(DataMgrs::ItemData,
             {Piece(kTable, 2, 1, 2, 1),
              Piece(kVase, 1, 1, 1, 2),
              Piece(39405, 1, 1, 3, 2),
              Piece(39406, 2, 1, 1, 2),
              Piece(kPainting, 2, 1, 1, 4),
              Piece(kArmchair, 1, 1, 2),
              Piece(kTreadmill, 1, 1, 1),
              Piece(kPiano, 1, 1, 2),
              Piece(kBin, 1, 1, 1),
              Piece(kTub, 2, 2, 1),
              Piece(kStove, 1, 1, 1),
              Piece(kShelf, 2, 1, 1),
              Piece(kLoom, 1, 1, 1),
              Piece(39203, 1, 1, 1),
              COneItemData{.Kind = 33, .ID = kCake},
              COneItemData{.Kind = 33, .ID = kFlour, .Level = 1},
              COneItemData{.Kind = 31, .ID = kScrap},
              COneItemData{.ID = kSword, .FitType = 10},
              COneItemData{.ID = kKettle, .Level = 2, .Spare1 = 1},
              COneItemData{
                  .Kind = 30, .ID = kBed, .SpecialAbility = 108, .SizeH = 1, .SizeW = 1, .SizeL = 1}});
        Me()->SetSceneNum(63501);
        Model().HomeSceneSize = 1;
    }
    static CUtensilManage& Model() { return *Manager<CUtensilManage>(); }
    // Of two cakes.
    static PacketText Order(int row, int passed) {
        // The time passed is taken in seconds and sent in milliseconds.
        return PacketWriter()
            .Write<uint8_t>(row)
            .Write<uint16_t>(kCake)
            .Write<uint32_t>(passed * 1000)
            .Write<uint8_t>(2);
    }
    // The tests ask for the plan only after Enter has built the house.
    static const FloorPlan& Plan() { return CHouseManager::Instance()->Plan(); }
    // The list opens with the owner's id; kMyId makes it the player's own house, while another id
    // makes it a visit. The records are delivered before the House object is created, and the
    // steps afterwards let it settle before a test looks at it.
    void Enter(std::initializer_list<PacketText> records) {
        PacketWriter list;
        list.Write<int32_t>(kMyId);
        for (const PacketText& record : records) list.WriteBytes(record);
        Receive(62, 4, list);
        QZ::InstanceGameObject("House", QZ::GameRootObj());
        Step(2);
    }
};

TEST_F(HouseTest, ARecordThatMakesNoSenseCostsOnlyItself) {
    // Each bad record fails in its own way: number 131, a column of INT32_MAX, level 9, an item
    // without data, and at the end four bytes that are too short for a record. Numbers 3 and 5 are
    // sound, and 5 comes after the bad ones, so it shows that reading goes on.
    Enter({Standing(131, kVase, 30, 40), Standing(1, kVase, INT32_MAX, 40), Standing(2, kVase, 30, 40, 9),
           Standing(3, kVase, 30, 40, 1, 1), Standing(4, 12345, 30, 40), Standing(5, kTable, 44, 50),
           PacketText{"rest"}});
    EXPECT_EQ(Model().CheckEmpty(), 129);
    EXPECT_EQ(Model().Furniture(3).FloorIdx, 1);
    ASSERT_TRUE(Model().GetGdUtensilByFurIdx(5));
    EXPECT_EQ(Model().GetGdUtensilByFurIdx(5)->Place(), Vec2(640, -842));

    // The last byte turns the table, which then covers 30,40 and 30,41 instead of 30,40 and 31,40.
    // So 30,41 must name piece 5, and the cell it came from must be free.
    Receive(62, 3, PacketWriter().Write<uint16_t>(5).Write<int32_t>(30, 40, 1).Write<uint8_t>(1));
    EXPECT_TRUE(Plan().IsFree({44, 50}));
    EXPECT_EQ(Plan().FloorUtensilIdx({30, 41}, 1), 5);
    // The same message takes a piece away at home. In another scene it must leave the list as it
    // is.
    Me()->SetSceneNum(101);
    Receive(62, 2, PacketWriter().Write<uint16_t>(5));
    EXPECT_EQ(Model().Furniture(5).ID, kTable);
}

TEST_F(HouseTest, WhereFurnitureMayStand) {
    // Posts at 29,44 and 30,44: the first two bits of byte 35.
    Receive(65, 11, PacketWriter().Write<uint8_t>(1, 2, 1, 1, 255, 0, 2, 1, 35, 3));
    // The posts were received before this list, so they have to survive the building of the house.
    // The table fills 35,45 and 36,45 on levels 1 and 2: a vase at 36,45 gets level 3, but 39405
    // is three levels high and no longer fits above it. 39406 is two columns wide, so it fits at
    // 35 and hangs over the edge at 36. The armchair carries nothing.
    Enter({Standing(1, kTable, 35, 45), Standing(2, kArmchair, 40, 45)});
    EXPECT_TRUE(Manager<CPillarManage>()->Posts(1).Has({29, 38}));
    // The table at column 44 would reach column 45, outside the room, but turned it takes 44,40
    // and 44,41. A picture needs a wall behind its whole width: row 38 serves one that is not
    // turned, column 29 a turned one. The posts at 29,44 and 30,44 serve as a wall for a picture
    // at 29,45; at 30,45 its second half, in column 31, has no post behind it.
    const struct {
        uint16_t item;
        TPoint cell;
        int direction, level;  // 0 where it is refused
    } cases[] = {
        {kTable, {44, 40}, 0, 0},    {kTable, {44, 40}, 1, 1},    {kTable, {30, 37}, 0, 0},
        {kVase, {36, 45}, 0, 3},     {39405, {36, 45}, 0, 0},     {39406, {35, 45}, 0, 3},
        {39406, {36, 45}, 0, 0},     {kVase, {40, 45}, 0, 0},     {kArmchair, {35, 45}, 0, 0},
        {kVase, {30, 44}, 0, 0},     {kPainting, {33, 38}, 0, 1}, {kPainting, {33, 38}, 1, 0},
        {kPainting, {29, 40}, 1, 1}, {kPainting, {29, 45}, 0, 1}, {kPainting, {30, 45}, 0, 0},
    };
    for (const auto& one : cases) {
        const FloorPlan::Fit fit = Plan().bCheckPlace(one.item, one.cell, one.direction);
        EXPECT_EQ(fit.ok ? fit.level : 0, one.level) << one.item << " at " << one.cell.ToString();
    }
}

TEST_F(HouseTest, WhatLiesInTheBagGoesToTheFloorOrToAnotherSlot) {
    Enter({Standing(2, kVase, 35, 45)});
    // The vase lies in slot 3 but appears as the first cell of the furniture panel. The message
    // for the drag must name slot 3, not the cell's number.
    Me()->AddItem(kVase, 1, {}, 3);
    // Direction 0 goes in, yet the expected message ends with direction 1, because the drop itself
    // chooses the wall.
    Model().DropItemToFloor(kPainting, 4, 0, {29, 38});  // in the corner, and so on the left wall
    Tap("Btn_OwnFur");
    Form<CUI_ItemForm>()->TriggerAppear();
    Form<CUI_ItemForm>()->FShowObj()->SetPosition({300, 0});  // it was dragged aside
    Step(2);
    Drag("Form_OwnFur/Items/1", "Form_Equipment/Items/20");
    Manager<CPillarManage>()->SetMode(E_PillarWorkMode::Add);  // which a piece may be in the way of
    // Each step is a pointer to a member of EventTrigger; .*step picks that callback and the last
    // pair of brackets calls it.
    for (const auto step : {&EventTrigger::onDragStart, &EventTrigger::onDragEnd})
        (*Model().GetGdUtensilByFurIdx(2)->Get<EventTrigger>().*step)();
    // The last message is compared only by its beginning: it matters that piece 2 asks to be moved
    // although posts are being worked on, not where it lands.
    EXPECT_THAT(
        Sent(),
        testing::ElementsAre(
            Message(62, 1, PacketWriter().Write<uint8_t>(4).Write<int32_t>(29, 38, 3).Write<uint8_t>(1)),
            Message(23, 10, PacketWriter().Write<uint8_t>(3, 1, 20)),
            testing::StartsWith(Message(62, 3, PacketWriter().Write<uint16_t>(2)))));
}

TEST_F(HouseTest, APictureAndWhatHasNoRoomBesideItAreNotTurned) {
    // Turned, the table would need 35,46, where the vase stands. The picture has free floor around
    // it and is refused for being a picture.
    Enter({Standing(1, kTable, 35, 45), Standing(2, kVase, 35, 46), Standing(3, kPainting, 33, 38)});
    for (const uint16_t piece : {1, 3}) Model().GetGdUtensilByFurIdx(piece)->SwitchMirror();
    EXPECT_THAT(Told(), testing::ElementsAre("#40097", "#40097"));
    EXPECT_THAT(Sent(), testing::IsEmpty());
}

TEST_F(HouseTest, APieceStaysWhereItWasWhenTheWindowLosesTheMouseOrAFightBegins) {
    Enter({Standing(2, kVase, 35, 45)});
    const auto piece = Model().GetGdUtensilByFurIdx(2);
    const Vec2 place = piece->Place();
    const auto trigger = piece->Get<EventTrigger>();
    // Both rounds make the same drag and differ in what must undo it: first a release that is not
    // meant, then a fight that begins while the piece is held.
    for (const bool fightBegins : {false, true}) {
        Input::FeedPointer(-1, Input::Phase::Began,
                           Screen::WorldToPixels(piece->Object().WorldPosition().XY()));
        Step();
        trigger->onDragStart();
        Step();
        EXPECT_EQ(piece->Object().Child("Pic")->Position().y, 30)
            << "what fits is held a level above its place";
        Input::FeedPointer(-1, Input::Phase::Moved, {});
        Step();
        // Makes sure that the drag has really carried the piece off; otherwise finding it in its
        // old place at the end would prove nothing.
        EXPECT_NE(piece->Place(), place);
        if (fightBegins) Me()->SetWar_Style(E_WarType::War_Server);
        Step();
        // In the second round the release counts as meant, so only the fight can be what sends the
        // piece back.
        Input::FeedPointer(-1, Input::Phase::Ended, {}, /*isMeant=*/fightBegins);
        Step();
        trigger->onDragEnd();
        EXPECT_EQ(piece->Place(), place);
    }
    EXPECT_THAT(Sent(), testing::IsEmpty());
}

TEST_F(HouseTest, AFightClosesThePanelsAndOpensNone) {
    Enter({});
    Tap("Btn_OwnFur");
    EXPECT_TRUE(Shown("Form_OwnFur"));
    Me()->SetWar_Style(E_WarType::War_Server);
    Step();
    EXPECT_FALSE(Shown("Form_OwnFur"));
    CHouseForm::Instance()->OpenOwnFur();  // as the bag does for a piece of furniture
    EXPECT_FALSE(Shown("Form_OwnFur"));
}

TEST_F(HouseTest, TheMusicCentreMarksTheChosenTuneOnTheNextVisitToo) {
    for (int visit = 1; visit <= 2; ++visit) {
        Enter({});
        CHouseForm::Instance()->OpenMusicCenter();
        // On the second visit nothing is tapped. The House object has been destroyed in between,
        // so the choice has to be kept outside it.
        if (visit == 1) Tap("BGM0002");
        EXPECT_TRUE(Shown("BGM0002/Mark")) << visit;
        EXPECT_FALSE(Shown("BGM0001/Mark")) << visit;
        Destroy(Find("House"));
        Step();
    }
}

TEST_F(HouseTest, PostsOfTheUpperStoreyAreSentByTheServersNumbers) {
    // The client counts this storey as 1, the server as 2, and the expected message further down
    // carries the server's number.
    Me()->NowFloorIdx = 1;
    Enter({Standing(9, kVase, 40, 45, 1, 1)});
    CHouseManager::Instance()->SelectFurniture = Model().GetGdUtensilByFurIdx(9);
    const auto posts = Manager<CPillarManage>();
    // The same post is chosen in both rounds. Cancelling must send nothing and leave the cell free
    // to be chosen again, so the one message expected after the loop belongs to the confirmed
    // round.
    for (const char* answer : {"Btn_Cancel", "Btn_Confirm"}) {
        posts->SetMode(E_PillarWorkMode::Add);
        // The vase stands on this cell of the same storey, so no post may go there.
        EXPECT_FALSE(posts->AddOne({40, 45}));
        EXPECT_TRUE(posts->AddOne({30, 38}));
        posts->SetMode(E_PillarWorkMode::None);
        Step();
        Tap(std::string("Form_WarningMsg/") + answer);
    }
    EXPECT_EQ(Sent(), Messages{Message(65, 11, PacketWriter().Write<uint16_t>(9).Write<uint8_t>(2, 1, 2))});
    posts->SetMode(E_PillarWorkMode::Add);
    EXPECT_TRUE(posts->AddOne({31, 38}));
    // The answer repeats the last three bytes of the request behind a leading 1. The post at 31,38
    // was chosen after that request, so the answer must not sweep it away.
    Receive(65, 13, PacketWriter().Write<uint8_t>(1, 2, 1, 2));
    EXPECT_TRUE(posts->Posts(1).Has({31, 38})) << "it was put up since";
}

TEST_F(HouseTest, AnOrderNamesGasAndBagAndItsButtonComesBackAfterARefusal) {
    // Entry 0 of StuffAry stays empty, since materials are counted from 1; StuffNum is 2 here
    // although the array has three entries.
    Load(DataMgrs::Compound2Data, {COneCompoundItemRdData{.ItemId = kCake,
                                                          .MachineId = kLoom,
                                                          .MakeNum = 0,
                                                          .StuffAry = {{{}, {kGas, 10}, {kFlour, 3}}},
                                                          .StuffNum = 2},
                                   COneCompoundItemRdData{.ItemId = kVase, .MachineId = kStove}});
    Enter({Standing(3, kStove, 35, 45), Standing(4, kLoom, 44, 50), Standing(5, 39122, 36, 45),
           Standing(6, 39123, 36, 46)});
    // Three flour are needed and slot 3 holds only two, so the order has to take 2 from slot 3 and
    // 1 from slot 7. These are the bytes 2, 3, 2, 7, 1 in the expected message: two stacks, then
    // slot and amount for each.
    Me()->AddItem(kFlour, 2, {}, 3);
    Me()->AddItem(kFlour, 9, {}, 7);
    Receive(64, 14, PacketWriter().Write<uint16_t>(4).Write<uint8_t>(0));
    Receive(64, 12, PacketWriter().Write<uint16_t>(20).Write<uint8_t>(0, 1));
    // The loom is opened last, so Recipe1 below is the loom's recipe.
    for (const int machine : {3, 4}) ASSERT_TRUE(MakeList::Instance()->Open(machine));  // the stove has tanks
    Step(2);
    Tap("Recipe1");
    const std::string order = Message(64, 1,
                                      PacketWriter()
                                          .Write<uint16_t>(4, 0)
                                          .Write<uint8_t>(1, 4)
                                          .Write<uint16_t>(4)
                                          .Write<uint8_t>(4)
                                          .Write<uint16_t>(6)
                                          .Write<uint8_t>(2, 3, 2, 7, 1, 0, 0, 0, 0)
                                          .Write<int32_t>(0));
    // The second tap comes before any answer and must not order again. Message 64, 11 is the
    // refusal that releases the button, after which the very same order may go out.
    Tap("Form_MakeList2/Btn_OK");
    Tap("Form_MakeList2/Btn_OK");
    EXPECT_EQ(Sent(), Messages{order});
    Receive(64, 11);
    Tap("Form_MakeList2/Btn_OK");
    EXPECT_EQ(Sent(), Messages{order});
}

TEST_F(HouseTest, FurnitureIsUsedUpOnlyWhenNothingStandsOnIt) {
    const COneCompoundItemRdData recipe{.ItemId = kCake, .StuffAry = {{{}, {kTable, 1}}}, .StuffNum = 1};
    const auto free = Standing(7, kTable, 40, 42);
    // Three tables are of the right kind, but two carry a vase: number 3 on its first cell, and
    // number 5, on the upper storey, on its second. Only number 7 counts.
    Enter({Standing(3, kTable, 35, 45), Standing(4, kVase, 35, 45, 3), Standing(5, kTable, 35, 45, 1, 1),
           Standing(6, kVase, 36, 45, 3, 1), free});
    const Materials materials = Materials::Count(recipe, 1, 2);
    EXPECT_EQ(materials.OwnThingQuant[1], 1);
    // The order ends with the pieces used up: a count of 1, then number 7 as two bytes, the low
    // one first. The zero byte is appended separately because a literal turned into a string would
    // end at it.
    EXPECT_EQ(materials.SedMsg.bytes.substr(materials.SedMsg.bytes.size() - 3),
              "\1\7" + std::string(1, '\0'));
    // With number 7 gone, only the two occupied tables are left and the material is short.
    Receive(62, 2, PacketWriter().Write<uint16_t>(7));
    EXPECT_FALSE(Materials::Count(recipe, 1, 2).enough);
}

TEST_F(HouseTest, FurnitureInUseIsNoMaterial) {
    Enter({Standing(3, kBed, 35, 45), Standing(4, kShelf, 38, 45), Standing(5, kArmchair, 42, 45)});
    const auto isMaterial = [](uint16_t item) {
        return Materials::Count({.ItemId = kCake, .StuffAry = {{{}, {item, 1}}}, .StuffNum = 1}, 1, 2).enough;
    };
    // Run before anything is in use, so that the refusals at the end can only come from the pet,
    // the goods and the sitting player.
    for (const uint16_t item : {kBed, kShelf, kArmchair}) EXPECT_TRUE(isMaterial(item)) << item;
    Model().FurnitureAry[3].ContentIdxAry[1] = 1;  // a pet
    // Puts goods on shelf 4; the three other bytes before the price are the shelf's place, the
    // slot in the bag and the amount.
    Receive(62, 21,
            PacketWriter()
                .Write<int32_t>(kMyId)
                .Write<uint16_t>(7, 4)
                .Write<uint8_t>(2, 3, 5)
                .Write<int32_t>(20)
                .Write<uint8_t>(0)
                .Write<uint16_t>(kCake)
                .WriteBytes({std::string(52, '\0')}));
    Me()->mSitHomeIdx = 5;
    for (const uint16_t item : {kBed, kShelf, kArmchair}) EXPECT_FALSE(isMaterial(item)) << item;
}

TEST_F(HouseTest, WhatThePlayerHasForgedIsUsedUpLast) {
    Me()->AddItem(kSword, 1, {.BeatLv = 3}, 3);
    Me()->AddItem(kSword, 1, {}, 7);
    // Cuts off the first seven bytes and leaves the stacks used: their number, then slot and
    // amount for each. One sword gives 1, 7, 1; two give 2, 7, 1, 3, 1, so the forged one in slot
    // 3 comes last although its slot is the lower.
    const auto order = [](int count) {
        return Materials::Count({.ItemId = kCake, .StuffAry = {{{}, {kSword, 1}}}, .StuffNum = 1}, count, 2)
            .SedMsg.bytes.substr(7);
    };
    EXPECT_EQ(order(1), std::string({1, 7, 1, 0}));
    EXPECT_EQ(order(2), std::string({2, 7, 1, 3, 1, 0}));
}

TEST_F(HouseTest, WhatIsMadeAtOnceIsMadeOnceForADoubleTap) {
    Load(DataMgrs::Compound2Data, {COneCompoundItemRdData{.ItemId = kCake, .MachineId = kStove}});
    Enter({Standing(4, kStove, 35, 45)});
    ASSERT_TRUE(MakeList::Instance()->Open(4));
    Step(2);
    Tap("Recipe1");
    const char* make = "Form_MakeList2/Btn_OK";
    // Both fingers are down before either is lifted, and the server's answer arrives between the
    // two releases. A lock that only waits for the answer would be open again by then and let the
    // second order through.
    for (const int finger : {0, 1}) Press(make, finger);
    for (const int finger : {0, 1}) {
        Release(finger);
        Receive(64, 4, PacketWriter().Write<uint8_t>(1).Write<uint16_t>(0));
    }
    EXPECT_EQ(Sent().size(), 1u);
    // Taps that follow one another, each with its answer, must all count; the guard against the
    // double tap may not outlast it.
    for (int time = 0; time < 10; ++time) {
        Tap(make);
        Receive(64, 4, PacketWriter().Write<uint8_t>(1).Write<uint16_t>(0));
    }
    EXPECT_EQ(Sent().size(), 10u);
}

// The rest goes into the places that the materials leave, or waits.
TEST_F(HouseTest, AnOrderNeedsOneFreePlaceOrRoomOnAStack) {
    Load(DataMgrs::Compound2Data,
         {COneCompoundItemRdData{.ItemId = kSword, .MachineId = kStove, .MakeNum = 3},
          COneCompoundItemRdData{.ItemId = kCake, .MachineId = kStove, .MakeNum = 3}});
    // Fills all the places from 1 to 50, so neither recipe finds an empty one nor a stack of its
    // own kind.
    for (int slot = 1; slot <= 50; ++slot) Me()->AddItem(kFlour, 50, {}, slot);
    Enter({Standing(4, kStove, 35, 45)});
    ASSERT_TRUE(MakeList::Instance()->Open(4));
    Step(2);
    // Choosing the recipe comes first, because CheckOrder takes no argument and judges what is
    // chosen. Each refusal also tells the player why, hence two texts at the end.
    const auto mayMake = [&](const char* recipe) {
        Tap(recipe);
        return MakeList::Instance()->CheckOrder();
    };
    EXPECT_FALSE(mayMake("Recipe1"));
    EXPECT_FALSE(mayMake("Recipe2"));
    // Three cakes are made, and 47 + 3 = 50 still go on one stack. Emptying the slot afterwards
    // gives the swords their one free place.
    Me()->Thing[9]->Refill(kCake, 47, {});
    EXPECT_TRUE(mayMake("Recipe2"));
    Me()->DelItemIdx(9, 47);
    EXPECT_TRUE(mayMake("Recipe1"));
    EXPECT_EQ(Told(), Messages(2, "#80335"));
}

TEST_F(HouseTest, MachinesThatNeedEachOtherEndTheSearch) {
    // The cake needs a loom, the loom is made at 39203, and 39203 is made at a loom. The player
    // owns neither, so a search for a machine to start with would go round without end unless it
    // notices the repetition.
    Load(DataMgrs::Compound2Data,
         {COneCompoundItemRdData{
              .ItemId = kCake, .MachineId = kStove, .StuffAry = {{{}, {kLoom, 1}}}, .StuffNum = 1},
          COneCompoundItemRdData{.ItemId = kLoom, .MachineId = 39203},
          COneCompoundItemRdData{.ItemId = 39203, .MachineId = kLoom}});
    Enter({Standing(4, kStove, 35, 45)});
    MakeList::Instance()->Open(4);
    Step(2);
    Tap("Recipe1");
    Step(2);
    Tap("Material1");
    EXPECT_EQ(Told(), std::vector<std::string>(2, "#1400346"));
}

TEST_F(HouseTest, MaterialsForAToolAreBoughtAtAnyPlatformThatHoldsIt) {
    Load(DataMgrs::Compound2Data, {COneCompoundItemRdData{.ItemId = kCake,
                                                          .MachineId = kLoom,
                                                          .StuffAry = {{{}, {kFlour, 1}, {kVase, 1}}},
                                                          .StuffNum = 2}});
    // Two platforms of the same kind stand here, and the next message puts the loom on number 5
    // alone. Looking at whichever platform comes first would miss it.
    Enter({Standing(3, gFurConst::WorkPlatformID, 35, 45), Standing(5, gFurConst::WorkPlatformID, 40, 45)});
    Receive(62, 5, PacketWriter().Write<uint16_t>(6, kLoom, 5));
    ASSERT_TRUE(MakeList::Instance()->Open(5));
    Step(2);
    Tap("Recipe1");
    Step(2);
    Tap("Btn_Obtain");
    EXPECT_EQ(Told(), Messages{"#1100002\n#1400363"});  // no points to pay with
    // Gives the player points, so that the second tap gets as far as the question.
    Receive(35, 4, PacketWriter().Write<uint32_t>(3).Write<uint8_t>(0).Write<int32_t>(0));
    Tap("Btn_Obtain");
    EXPECT_EQ(TextOf("Form_WarningMsg/Lab_Msg"), "#1400504#1400505") << "what has no level comes along";
    // The flour arrives while the question is open. It was asked about materials that are no
    // longer all missing, so it has to go away rather than buy them twice.
    Me()->AddItem(kFlour, 1, {}, 3);
    Step();
    EXPECT_FALSE(Shown("Form_WarningMsg")) << "on a slow line they have only just come";
}

TEST_F(HouseTest, AnOrderGoesOnAtItsOwnMachineWhateverIsTapped) {
    Load(DataMgrs::Compound2Data, {COneCompoundItemRdData{.ItemId = kCake, .MachineId = kStove, .Timez = 5}});
    Enter({Standing(4, kStove, 35, 45), Standing(9, kVase, 40, 45)});
    Receive(64, 1, Order(2, 0));
    Model().DoContinueMaking(false);
    // Another piece is clicked between the choice of the order and the tap on the row. The request
    // must still name machine 4.
    Model().GetGdUtensilByFurIdx(9)->Get<EventTrigger>()->onClick();
    Step(2);
    Tap("Info_player/Row1");
    const std::string request =
        Message(64, 2, PacketWriter().Write<uint16_t>(4).Write<uint8_t>(2, 0, 0, 0).Write<int32_t>(0));
    EXPECT_EQ(Sent(), Messages{request});
    // In the house of player 99 the number 9 belongs to a stove. It is not the player's own, so
    // going on with the order must send nothing.
    Receive(62, 4, PacketWriter().Write<int32_t>(99).WriteBytes(Standing(9, kStove, 35, 45)));
    Model().DoContinueMaking(true);
    EXPECT_EQ(Sent(), Messages{request}) << "during a visit, too";
    Receive(62, 4, PacketWriter().Write<int32_t>(kMyId).WriteBytes(Standing(9, kVase, 40, 45)));
    Model().DoContinueMaking(false);
    EXPECT_EQ(Told(), Messages{"#1400346"}) << "it was packed up";

    EXPECT_FALSE(Model().FindBluePrint({.ItemId = kCake, .BluePrint = 5}));
    EXPECT_EQ(Told(), Messages{"#80322#80334#80209#80209"});
}

TEST_F(HouseTest, WhoeverIsToGoOnWithAnOrderBeginsNoOther) {
    Load(DataMgrs::Compound2Data, {COneCompoundItemRdData{.ItemId = kCake, .MachineId = kStove, .Timez = 5}});
    Enter({Standing(4, kStove, 35, 45)});
    ASSERT_TRUE(MakeList::Instance()->Open(4));
    Step(2);
    Tap("Recipe1");
    // Two cakes at Timez 5 take 600 seconds, so with 600 passed this order is already finished.
    Receive(64, 1, Order(2, 600));
    Model().DoContinueMaking(false);
    Step(2);
    Receive(64, 4, PacketWriter().Write<uint8_t>(2).Write<uint16_t>(0));  // it only waited for room
    // The tap follows the message without a step between, so the row is still there to be hit. It
    // may neither go on with the ended order nor begin the recipe chosen above.
    Tap("Info_player/Row1");
    EXPECT_EQ(Sent(), Messages{});
    EXPECT_FALSE(Shown("Info_player/Row1"));
}

TEST_F(HouseTest, FinishingAtOnceIsPaidOnlyForTheOrderThatWasMeant) {
    Load(DataMgrs::Compound2Data, {COneCompoundItemRdData{.ItemId = kCake, .MachineId = kStove, .Timez = 5}});
    Enter({});
    // Sends an order and then the message that sets its row going; calling it again for the same
    // row replaces the time passed.
    const auto begin = [&](int row, int passed = 60) {
        Receive(64, 1, Order(row, passed));
        Receive(64, 2, PacketWriter().Write<uint8_t>(row));
    };
    begin(2);
    // Two cakes at 5 minutes each make 600 seconds; 60 have passed, which leaves 540. With 400
    // passed it is 200.
    EXPECT_DOUBLE_EQ(Model().SecondsLeft(2), 540);
    begin(2, 400);  // an hourglass was turned
    EXPECT_DOUBLE_EQ(Model().SecondsLeft(2), 200);
    Model().OwnerId = 99;  // orders are also seen from a neighbour's house
    Step();
    EXPECT_TRUE(Shown("Btn_OpenComputerForm"));
    Model().OwnerId = kMyId;
    // Asks about the order in row 2, which then ends while a new one takes the same row. The
    // question must not carry over, since a yes would pay for an order nobody asked about.
    Model().CompleteMake();
    Receive(64, 4, PacketWriter().Write<uint8_t>(2).Write<uint16_t>(0));
    begin(2);
    Step(2);
    EXPECT_FALSE(Shown("AC_ShorMsgForm"));
    Receive(64, 5, PacketWriter().Write<uint8_t>(6));
    Tap("Buttons/Btn_CompleteMake");
    Tap("AC_ShorMsgForm/btn_ok_1");
    EXPECT_EQ(Sent(), Messages{Message(64, 5, PacketWriter().Write<uint8_t>(2))});
}

TEST_F(HouseTest, RecyclingDestroysOnlyWhatWasAskedAbout) {
    Enter({Standing(4, kBin, 35, 45)});
    Me()->AddItem(kFlour, 2, {}, 3);
    // The question is about the flour in slot 3. By the time it is answered a cake lies there, so
    // the yes must send nothing.
    Model().DropItemToUtensil(3, 4);
    Me()->DelItemIdx(3, 2);
    Me()->AddItem(kCake, 5, {}, 3);
    Form<CShortMsgForm>()->OnClickBtn_OK();
    EXPECT_EQ(Sent(), Messages{});
    Me()->AddItem(kVase, 1, {}, 6);
    // An invitation and a question about slot 6 come before the question about slot 3. One tap on
    // the button may answer only the last, so slot 3 with its 5 cakes is all that goes out.
    Form<TSe_TalkMsgFormPlus>()->showMsg(Callback(), "An invitation", nullptr, false);
    Model().DropItemToUtensil(6, 4);
    Model().DropItemToUtensil(3, 4);
    Step();
    Tap("AC_ShorMsgForm/btn_ok_1");
    EXPECT_EQ(Sent(), Messages{Message(62, 5, PacketWriter().Write<uint8_t>(3, 5).Write<uint16_t>(4))});
    Model().DropItemToUtensil(3, 4);  // the line is slow, and the scrap may lie there by now
    Step();
    EXPECT_FALSE(Shown("AC_ShorMsgForm"));

    // The test makes this item itself and has to destroy it at the end.
    const auto stored = Record::Make<CThing>();
    stored->Refill(kFlour, 2, {});
    // Place 1 is thrown away twice without an answer in between. The repetition must send nothing,
    // while place 2 is free to go; hence two requests for three rounds.
    for (const int place : {1, 1, 2}) {
        Model().DropStoredToUtensil(stored, place, 9, 4);
        Step();
        Tap("AC_ShorMsgForm/btn_ok_1");
    }
    const auto request = [](int place) {
        return Message(62, 12, PacketWriter().Write<uint8_t>(place, 2).Write<uint16_t>(4, 9));
    };
    EXPECT_EQ(Sent(), (Messages{request(1), request(2)}));
    Destroy(stored);
}

TEST_F(HouseTest, WhatIsPackedUpOrThrownAwayIsNotTouchedAgainBeforeTheAnswer) {
    Enter({Standing(4, kBin, 35, 45), Standing(5, kVase, 40, 45), Standing(6, kVase, 42, 45)});
    // Tries everything that could send a message about the piece: packing it up, turning it and
    // dragging it. Only the first of these may get through, and none while an answer is awaited.
    const auto touch = [&](int number) {
        const auto piece = Model().GetGdUtensilByFurIdx(number);
        CHouseManager::Instance()->ClickFurniture(piece);
        Step(2);
        Tap("Btn_Gather");
        piece->SwitchMirror();
        for (const auto step : {&EventTrigger::onDragStart, &EventTrigger::onDragEnd})
            (*piece->Get<EventTrigger>().*step)();
    };
    const std::string packsUp = Message(62, 2, PacketWriter().Write<uint16_t>(5));
    touch(5);
    touch(5);
    EXPECT_EQ(Sent(), Messages{packsUp});
    // Either form of refusal must release the piece, and packing it up again locks it anew, so
    // each round yields exactly one request.
    for (const auto& [type, kind] : {std::pair{33, 1}, {62, 2}}) {  // refused, with a word and without
        Receive(type, kind, PacketWriter().Write<uint16_t>(1));
        touch(5);
        EXPECT_EQ(Sent(), Messages{packsUp});
    }

    Model().DropUtensilToUtensil(6, 4);
    Step();
    Tap("AC_ShorMsgForm/btn_ok_1");
    // The piece is on its way into the bin, so the only message expected is the one that throws it
    // there.
    touch(6);
    EXPECT_EQ(Sent(), Messages{Message(62, 6, PacketWriter().Write<uint16_t>(6, 4))});
}

TEST_F(HouseTest, OnlyScrapNeedsRoomInTheBag) {
    Enter({Standing(4, kBin, 35, 45)});
    for (int slot = 1; slot <= 50; ++slot) Me()->AddItem(kFlour, 50, {}, slot);
    const auto stored = Record::Make<CThing>();
    // Recycles the item first from slot 3 of the bag, which must work every time, and then the
    // same item from storage. The result says whether the second attempt got as far as its
    // question.
    const auto recycle = [&](uint16_t item) {
        Me()->Thing[3]->Clear();  // the last one has gone
        Me()->Thing[3]->Refill(item, 1, {});
        Model().DropItemToUtensil(3, 4);
        Step();
        Tap("AC_ShorMsgForm/btn_ok_1");
        EXPECT_EQ(Sent(), Messages{Message(62, 5, PacketWriter().Write<uint8_t>(3, 1).Write<uint16_t>(4))});
        stored->Refill(item, 1, {});
        Model().DropStoredToUtensil(stored, 2, 9, 4);
        Step();
        return Shown("AC_ShorMsgForm");
    };
    EXPECT_TRUE(recycle(kFlour));
    // Closes the question left open by the first call; otherwise the next call would find it on
    // the screen and return true.
    Form<CShortMsgForm>()->Disappear();
    EXPECT_FALSE(recycle(kKettle)) << "from the bag it leaves its own place";
    EXPECT_EQ(Told(), Messages{"#80320"});
    // The bag is still full, but now has a stack of scrap with room on it, which is enough for
    // what the kettle leaves.
    Me()->Thing[7]->Refill(kScrap, 8, {});
    EXPECT_TRUE(recycle(kKettle));
    Destroy(stored);
}

TEST_F(HouseTest, AnEmptyCellTakesTheChoiceForTheBinBack) {
    Enter({Standing(4, kBin, 35, 45)});
    Me()->AddItem(kVase, 1, {}, 6);
    Form<CUI_TrashCanForm>()->Open(4);
    Step(2);
    // In the first round the empty cell 7 is tapped last and takes the choice back, so the recycle
    // button has nothing to ask about. In the second, tapping cell 6 again keeps it chosen.
    for (const char* last : {"Form_TrashCan/Items/7", "Form_TrashCan/Items/6"}) {
        Tap("Form_TrashCan/Items/6");
        Tap(last);
        Step();
        Tap("Btn_Recycle");
        Step();
    }
    Tap("Form_WarningMsg/Btn_Confirm");
    EXPECT_EQ(Sent(), Messages{Message(62, 5, PacketWriter().Write<uint8_t>(6, 1).Write<uint16_t>(4))});
}

TEST_F(HouseTest, ABedIsNotRecycledWithThePetsInIt) {
    Enter({Standing(4, kBin, 35, 45), Standing(5, kBed, 40, 45)});
    Model().FurnitureAry[5].ContentIdxAry[1] = 1;
    Model().DropUtensilToUtensil(5, 4);
    EXPECT_EQ(Told(), Messages{"#90325"});
    Step();
    EXPECT_FALSE(Shown("AC_ShorMsgForm"));
}

TEST_F(HouseTest, OnlyTheLocalPlayerSaysThatHeGetsUp) {
    Enter({Standing(4, kArmchair, 35, 45)});
    const auto guest = Manager<CHumManage>()->OtherPlayers[8] = Record::Make<COtherPlayer>();
    // Both players are seated by the same message. Sitting down also means leaving the bath, and
    // only the client of the seated player reports it, so one message is expected and not two.
    for (const int id : {8, kMyId})
        Receive(23, 75, PacketWriter().Write<int32_t>(id).Write<uint16_t>(4).Write<uint8_t>(1));
    EXPECT_EQ(guest->mSitHomeIdx, 4);
    EXPECT_EQ(Sent(), Messages{Message(23, 56, PacketWriter().Write<int32_t>(kMyId).Write<uint16_t>(0))});
    // Getting into the bath, even with piece 0, must end the guest's seat as well. He is then
    // seated again so that message 76 has something to end.
    Receive(23, 73, PacketWriter().Write<int32_t>(8).Write<uint16_t>(0).Write<uint8_t>(1));
    EXPECT_EQ(guest->mSitHomeIdx, 0);
    Receive(23, 75, PacketWriter().Write<int32_t>(8).Write<uint16_t>(4).Write<uint8_t>(1));
    Receive(23, 76, PacketWriter().Write<int32_t>(8));
    EXPECT_EQ(guest->mSitHomeIdx, 0);
    EXPECT_EQ(Me()->mSitHomeIdx, 4);
    EXPECT_EQ(Sent(), Messages{});
    Receive(23, 73, PacketWriter().Write<int32_t>(kMyId).Write<uint16_t>(5).Write<uint8_t>(1));
    EXPECT_EQ(Me()->mSitHomeIdx, 4) << "he asked for the bath before he sat down";
    Me()->UnsitInHome();
    EXPECT_EQ(Sent(), Messages{Message(23, 72)});
}

TEST_F(HouseTest, WhoIsLedFromNowOnLeavesHisBathAndHisSeat) {
    Enter({Standing(4, kArmchair, 35, 45), Standing(5, kTub, 38, 45)});
    const auto friendOfMine = Manager<CHumManage>()->OtherPlayers[8] = Record::Make<COtherPlayer>();
    friendOfMine->SetID(8);
    const PacketWriter me = PacketWriter().Write<int32_t>(kMyId);
    // In the first round he joins the team of player 8 directly; in the second he leads first and
    // then hands the lead to 8. Either way he is led from then on.
    for (const bool handsOver : {false, true})
        for (const auto& [kind, piece, leaves] :
             {std::tuple{73, 5, Message(23, 56, PacketWriter(me).Write<uint16_t>(5))},
              {75, 4, Message(23, 72)}}) {
            Receive(23, kind, PacketWriter(me).Write<uint16_t>(piece).Write<uint8_t>(1));
            if (handsOver) Receive(13, 5, PacketWriter().Write<int32_t>(kMyId, 8));
            // Discards what sitting down or getting into the bath has sent, so that only the
            // leaving is compared.
            Sent();
            if (handsOver)
                Receive(13, 15, PacketWriter().Write<uint8_t>(3).Write<int32_t>(8, kMyId));
            else
                Receive(13, 5, PacketWriter().Write<int32_t>(8, kMyId));
            EXPECT_EQ(Sent(), Messages{leaves}) << handsOver;
            EXPECT_FALSE(Me()->isDoBathinHome || Me()->mSitHomeIdx) << handsOver;
            // Takes him out of the team again, so that the next round starts with him alone.
            Receive(13, 4, me);
        }
}

TEST_F(HouseTest, WhoGetsAFigureWhileHeBathesIsSeenInTheTub) {
    Enter({Standing(4, kTub, 35, 45)});
    Me()->SetRole(SceneObject::Create("Figure", QZ::GameRootObj())->Add<CRoleAction>());
    const auto guest = Manager<CHumManage>()->OtherPlayers[8] = Record::Make<COtherPlayer>();
    for (const auto& [place, at] : {std::pair{1, Vec2()}, {2, Vec2(20, 6)}}) {
        Receive(23, 73, PacketWriter().Write<int32_t>(8).Write<uint16_t>(4).Write<uint8_t>(place));
        // The message about the bath came when the guest had no figure. Showing him now must apply
        // it to the new figure and put it at his place: on the tub's cell for place 1, 20 and 6
        // beside it for place 2.
        guest->ShowBeside(*Me());
        EXPECT_TRUE(guest->Role()->bBathInHome);
        EXPECT_EQ(guest->LocalPos() - CellToPlace({35, 45}), at);
        guest->DropFigure();
    }
}

// The pet of a guest may be told of after his seat, and gets its figure later than he does.
TEST_F(HouseTest, APetRunsOnItsMastersTreadmillHoweverLateItComes) {
    constexpr int kDog = 14081, kGuest = 8;
    Load(DataMgrs::NpcData, {COneNpcData{.ID = kDog, .BodyKind = 1}});
    Receive(1, 9, PacketWriter().Write<uint16_t>(201).Write<uint8_t>(1));  // everybody may be shown
    Enter({Standing(4, kTreadmill, 35, 45)});
    Me()->SetRole(Resources::Make("Prefabs/Role", QZ::GameRootObj())->Get<CRoleAction>());
    const PacketWriter guest = PacketWriter().Write<int32_t>(kGuest);
    const auto seat = [&] { Receive(23, 75, PacketWriter(guest).Write<uint16_t>(4).Write<uint8_t>(1)); };
    const auto pet = [&] {
        Receive(15, 4,
                PacketWriter(guest).Write<int32_t>(kDog).Write<uint8_t>(0, 1).WriteText({}).Write<uint16_t>(
                    0, 0));
    };
    // Seat and pet are told of in both orders, with a fresh guest each time.
    for (const bool petFirst : {true, false}) {
        const auto player = Manager<CHumManage>()->OtherPlayers[kGuest] = Record::Make<COtherPlayer>();
        player->SetID(kGuest);
        player->SetSceneNum(Me()->SceneNum());
        player->m_bIaValid = true;
        petFirst ? pet() : seat();
        petFirst ? seat() : pet();
        // The second pass shows the guest again after his figure was dropped, and the pet must
        // find its way back onto the treadmill.
        for (int time = 0; time < 2; ++time) {
            player->ShowBeside(*Me());
            Wait(1.5);
            const auto& runner = *player->m_cGoFightNpc;
            EXPECT_EQ(runner.GetFNpcPos() - CellToPlace({35, 45}), Vec2(-20, 0)) << petFirst << time;
            EXPECT_EQ(runner.CurrentShowObj()->CurrPose(), E_Pose::Walk) << petFirst << time;
            player->DropFigure();  // he is hidden for a while
            Step();
        }
        Destroy(player);
    }
}

TEST_F(HouseTest, WhoeverMayNotSitHearsWhy) {
    Enter({Standing(4, kArmchair, 35, 45)});
    Me()->m_TeamStatus = E_TeamStatus::Member;
    EXPECT_FALSE(Me()->sitInHome(4, 1));
    EXPECT_EQ(Told(), Messages{"#1400252"});
    // Empties the list first, so that the check below sees only what Settle sends.
    Sent();
    FurnitureUses::Settle({*Me(), 4, kPiano, Model().Furniture(4), 0});
    EXPECT_EQ(Told(), Messages{"#1400252"});
    EXPECT_EQ(Sent(), Messages{}) << "he leaves the bath";
    // Removes the first reason, so that the second refusal can only come from BodyOffId.
    Me()->m_TeamStatus = E_TeamStatus::None;
    Me()->BodyOffId = 14001;
    EXPECT_FALSE(Me()->sitInHome(4, 1));
    EXPECT_EQ(Told(), Messages{"#1400250"});
}

TEST_F(HouseTest, WhoeverSitsOnAPieceMovesAlongAndStandsWhenItGoes) {
    Me()->SetRole(SceneObject::Create("Figure")->Add<CRoleAction>());
    Enter({Standing(4, kArmchair, 35, 45)});
    Receive(23, 75, PacketWriter().Write<int32_t>(kMyId).Write<uint16_t>(4).Write<uint8_t>(1));
    Sent();
    // Remembers how far the sitter is from the cell of his chair. After the move the distance must
    // be the same, while his direction follows the turned chair from 3 to 5.
    const Vec2 onSeat = Me()->LocalPos() - CellToPlace({35, 45});
    EXPECT_EQ(Me()->Direction(), 3);
    Receive(62, 3, PacketWriter().Write<uint16_t>(4).Write<int32_t>(40, 47, 1).Write<uint8_t>(1));
    EXPECT_EQ(Me()->LocalPos(), CellToPlace({40, 47}) + onSeat);
    EXPECT_EQ(Me()->Direction(), 5);
    EXPECT_EQ(Me()->Pose_Kind(), E_Pose::Sit);
    // Taking the chair away has to free the player and also tell the server that he got up.
    Receive(62, 2, PacketWriter().Write<uint16_t>(4));
    EXPECT_EQ(Me()->mSitHomeIdx, 0);
    EXPECT_EQ(Me()->Pose_Kind(), E_Pose::Stand);
    EXPECT_EQ(Sent(), Messages{Message(23, 72)});
}

TEST_F(HouseTest, WhoGetsOffHisPetOnASeatSitsThere) {
    Me()->SetRole(SceneObject::Create("Figure")->Add<CRoleAction>());
    Enter({Standing(4, kArmchair, 35, 45)});
    Receive(23, 75, PacketWriter().Write<int32_t>(kMyId).Write<uint16_t>(4).Write<uint8_t>(1));
    // Riding replaces the sitting pose but must not forget the seat, or getting off would leave
    // him standing.
    Me()->MountHorse(14302, 1, 0);
    EXPECT_EQ(Me()->Pose_Kind(), E_Pose::Riding);
    Me()->DisMountHorse();
    EXPECT_EQ(Me()->Pose_Kind(), E_Pose::Sit);
}

TEST_F(HouseTest, GoodsOnAShelfHoldTheirPlaceInTheBagUntilAllAreSold) {
    Enter({Standing(4, kShelf, 35, 45)});
    const auto putUp = [](int row) {
        Receive(62, 21,
                PacketWriter()
                    .Write<int32_t>(kMyId)
                    .Write<uint16_t>(row, 4)
                    .Write<uint8_t>(2, 3, 5)
                    .Write<int32_t>(2'000'000'000)
                    .Write<uint8_t>(0)
                    .Write<uint16_t>(kCake)
                    .WriteBytes({std::string(52, '\0')}));
    };
    for (const int row : {51, 7}) putUp(row);
    Me()->AddItem(kCake, 5, {}, 3);
    // Five cakes at 2,000,000,000 make 10,000,000,000, more than 32 bits hold. The sum stops at
    // the largest value instead of wrapping round to a small one.
    EXPECT_EQ(Manager<CShelfManager>()->GetTotalSellPrice(), UINT32_MAX);
    Model().OwnerId = 20;  // his leader has brought him into another house
    EXPECT_FALSE(Manager<CShelfManager>()->ItemAt(4, 2));
    Model().OwnerId = kMyId;
    // The same message, three sold, arrives twice. Of five cakes two remain after the first, so
    // slot 3 stays held; the second uses up the rest and must clear both the mark in the bag and
    // the shelf.
    for (const bool stays : {true, false}) {
        Receive(62, 24,
                PacketWriter().Write<int32_t>(kMyId).Write<uint16_t>(7).Write<uint8_t>(3).Write<uint16_t>(4));
        EXPECT_EQ(Me()->Thing[3]->isStallInHome, stays);
        EXPECT_EQ(Manager<CShelfManager>()->ItemAt(4, 2) != nullptr, stays);
    }
    putUp(7);
    // The goods are put up again and then the player is taken to scene 101, away from the house;
    // what was known of the shelf must not be kept.
    Receive(12, kMyId, PacketWriter().Write<uint8_t>(0, 0, 0).Write<uint16_t>(101, 300, 300));
    EXPECT_FALSE(Manager<CShelfManager>()->ItemAt(4, 2)) << "at the next visit it may be gone";
}

}  // namespace
