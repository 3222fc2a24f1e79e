/*
 * Drives the crafting windows through the interface a player uses: a test fills the bag, taps or
 * drags pieces into a window, then compares the messages sent and the texts told with what it
 * expects. Server answers are injected with Receive, so a test decides when an answer comes, if it
 * comes at all. Much of the checking concerns holding: slots named in a request stay held, and
 * IsFree turns true again on an answer, a refusal or a cut line. Two tests skip the windows and
 * ask CraftRules directly.
 */
#include "client/craftforms/CUI_ComPoundForm.h"
#include "client/craftforms/CUI_ConfuseStoneForm.h"
#include "client/craftforms/CUI_DismantleForm.h"
#include "client/craftforms/CUI_EquipStrong.h"
#include "client/craftforms/CUI_EquipmentInheritFurnaceForm.h"
#include "client/craftforms/CUI_SewingKitForm.h"
#include "client/craftforms/CUI_SmithingForm.h"
#include "client/craftforms/LookBoxes.h"
#include "client/craftforms/services/CUI_RepairForm.h"
#include "client/hud/CShortMsgForm.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "engine/input/WidgetEvents.h"
#include "tests/client/items/ItemsTest.h"

using CThingManage::IsFree;
using CThingManage::ThingAt;

// The fixture loads its own small item table before each test, so the expected refusals depend on
// the kinds, places and abilities given here.
class CraftTest : public ItemsTest {
protected:
    // clang-format off
    enum : uint16_t {
        // Values without a number count on from the one before: kOre is 20, so kBand is 28, and
        // kRepairTool is 34486. Inserting a name in the middle shifts the ones after it.
        kOre = 20, kScroll, kSpar, kWeaponSpar, kCandy, kBlade, kCoat, kCape, kBand,
        kEarlyBlade = 15086, kSpear = 12001, kKit = 34167, kBox = 34198, kOldFurnace = 34592, kDust = 34238,
        kOil = 34481, kOilForShoes = 34485, kRepairTool, kPliers = 34152, kConfusePliers = 34677, kStone = 61062, kFirstFire = 61063,
    };
    // clang-format on

    static COneItemData Piece(uint16_t id, uint8_t kind, uint8_t place, uint8_t ability = 0) {
        // Only id, kind, place and ability vary between pieces. With the level fixed at 5, a
        // difference in how two pieces are judged comes from those four or from the state a test
        // sets on the thing.
        return {.Kind = kind,
                .ID = id,
                .Attribute = {210, 0},
                .Value = {105, 0},
                .Level = 5,
                .FitType = place,
                .SpecialAbility = ability,
                .Spare1 = 1};
    }
    void SetUp() override {
        std::vector<COneItemData> items{Piece(kOre, 31, 0),       Piece(kScroll, 0, 7, 141),
                                        Piece(kSpar, 52, 7),      Piece(kWeaponSpar, 54, 7),
                                        Piece(kCandy, 20, 7),     Piece(kCoat, 13, 2),
                                        Piece(kCape, 16, 6, 142), Piece(kBand, 14, 4)};
        // The three weapons are alike except for their ids, so the different verdicts on them in
        // the forging test can come only from the id.
        for (const uint16_t id : {kBlade, kEarlyBlade, kSpear}) items.push_back(Piece(id, 2, 3));
        for (const uint16_t id :
             {kKit, kBox, kOldFurnace, kDust, kOil, kOilForShoes, kPliers, kConfusePliers, kStone})
            items.push_back({.ID = id, .FitType = 7});
        // Listed apart from the other tools because it needs an ability, 130, while they are
        // recognised without one.
        items.push_back({.ID = kRepairTool, .FitType = 7, .SpecialAbility = 130});
        LoadItems(items);
    }
    // Closes the item box before tapping, so that a box opened by an earlier tap is not in the
    // way.
    void Choose(int slot) {
        Step(2);
        Form<CUI_PopInfo>()->PopInfoClose();
        Tap("Items/" + std::to_string(slot));
    }
    // The steps come first because the warning window has to be up before its button can be
    // tapped.
    void Agree() {
        Step(2);
        Tap("Form_WarningMsg/Btn_Confirm");
    }
    // An empty cell gives 0, which the tests use to check that a piece has left.
    static uint16_t ShownIn(std::string_view cell) { return Find(cell)->Get<CTCY_EquipImage>()->ID(); }
};

// One card buys 40 buns. With one free cell, two cards (80 buns) pass, but three (120) need two
// cells and are refused. With no free cell even 40 are refused, although slot 2 already holds 20.
TEST_F(CraftTest, ACardTellsHowManyCellsItsGoodsNeed) {
    constexpr int kForOneCard = 40;
    PacketWriter list = PacketWriter().Write<uint8_t>(2).Write<uint16_t>(1, kDust).Write<uint8_t>(1, 1);
    Receive(23, 108, list.Write<uint16_t>(kBun).Write<uint8_t>(kForOneCard));
    const struct {
        int freeCells, cards;
        Texts told;
    } kCases[] = {{0, 1, {"#73006\n#731331#73134"}}, {1, 2, {}}, {1, 3, {"#73006\n#731332#73134"}}};
    for (const auto& [freeCells, cards, told] : kCases) {
        Content content{{1, kDust, 5}, {2, kBun, 20}};
        // Tea fills the bag from slot 3 to 50 minus the free cells. For one free cell it stops at
        // 49 and leaves slot 50 empty.
        for (int slot = 3; slot <= 50 - freeCells; ++slot) content.push_back({slot, kTea, 1});
        Fill(content);
        Receive(23, 108, Fields(4, 1));
        Step(2);
        Tap("List_1/checkBOX");
        Type("Label_Number", std::to_string(cards));
        Tap("Btn_OK");
        EXPECT_EQ(Told(), told);
        EXPECT_EQ(Shown("Form_WarningMsg"), told.empty());
        // A refused exchange opens no warning window, so there is nothing to agree to and no slot
        // to check.
        if (!told.empty()) continue;
        Agree();
        EXPECT_FALSE(IsFree(1)) << "the next exchange waits for this one";
    }
}

// The content slot is the place on the table, and an empty refusal means the compound is allowed.
// The scroll cases show that it belongs in the second place, one at a time and with something
// after it; a gap does not matter, as the ore in place 5 shows.
TEST_F(CraftTest, WhatMayBeCompounded) {
    const std::pair<Content, std::string> cases[] = {
        {{{1, kOre, 9}}, "#80114"},
        {{{1, kOre, 9}, {2, kBun, 1}}, "#80111"},
        {{{1, kScroll, 1}, {2, kOre, 1}, {3, kOre, 1}}, "#1200175"},
        {{{1, kOre, 1}, {2, kScroll, 2}, {3, kOre, 1}}, "#1200171"},
        {{{1, kOre, 1}, {2, kScroll, 1}}, "#1200170"},
        {{{1, kOre, 1}, {2, kScroll, 1}, {5, kOre, 1}}, ""},
        {{{1, kCandy, 1}, {2, kCandy, 1}, {3, kOre, 1}}, "#1300304"},
        {{{1, kBlade, 1}, {2, kSpar, 2}}, "#81256"},
        {{{1, kBlade, 1}, {2, kSpar, 1}, {3, kOre, 1}}, "#81256"},
        {{{1, kCoat, 1}, {2, kWeaponSpar, 1}}, "[  ]#1500007"},
        {{{1, kCape, 1}, {2, kOre, 1}}, "#1200215"},
        {{{1, kCape, 1}, {2, kSpar, 1}}, ""},
    };
    for (const auto& [laid, refusal] : cases) {
        Fill(laid);
        // A new table for each case, since places that a case does not lay must stay empty.
        CraftRules::CompoundTable table;
        for (const auto& [slot, item, quantity] : laid) table[slot - 1] = ThingAt(slot);
        EXPECT_EQ(CraftRules::JudgeCompound(table).refusal, refusal) << testing::PrintToString(laid);
    }
}

// The levels sit on both sides of each limit: tool 14 still takes the blade at 199 while 15 does
// not, and 15 takes the early blade at 118 but not at 119. Refusal 0 means the tool may be used.
TEST_F(CraftTest, WhatEachToolMayForge) {
    const std::array<int, 4> cases[] = {// item, level, kind of tool, refusal
                                        {kBlade, 99, 1, 0},           {kBlade, 100, 8, 1500075},
                                        {kBlade, 99, 9, 1500076},     {kBlade, 199, 14, 0},
                                        {kBlade, 199, 15, 1500077},   {kBlade, 200, 9, 72218},
                                        {kEarlyBlade, 118, 15, 0},    {kEarlyBlade, 119, 15, 2000151},
                                        {kEarlyBlade, 120, 9, 72221}, {kSpear, 0, 1, 72221},
                                        {kSpear, 199, 29, 0},         {kBlade, 0, 29, 72221},
                                        {kBlade, 100, 24, 1500075},   {kCape, 0, 1, 73082}};
    for (const auto [item, level, tool, refusal] : cases) {
        Fill({{1, item, 1}});
        ThingAt(1)->BeatLv = static_cast<uint8_t>(level);
        EXPECT_EQ(CraftRules::WhyNotSmith(*ThingAt(1), tool), refusal) << item << " at " << level;
    }
}

// A single tap already lays a piece on the table and another takes it back. The second tap of a
// quick pair must therefore be ignored, or a double tap would leave the cell empty.
TEST_F(CraftTest, ADoubleTapPutsAThingIn) {
    Fill({{1, kKit, 1}, {2, kCoat, 1}, {3, kCoat, 1}, {4, kOre, 2}});
    const auto tapTwice = [&](int slot) {
        for (int i = 0; i < 2; ++i) Choose(slot);
        // Ends the pair, so that the next tap counts as a new one.
        Wait(1);
    };
    Form<CUI_ComPoundForm>()->Appear();
    tapTwice(4);
    EXPECT_EQ(ShownIn("Material1"), kOre);
    Choose(4);
    EXPECT_EQ(ShownIn("Material1"), 0);
    Form<CUI_ComPoundForm>()->Disappear();

    Form<CUI_SewingKitForm>()->SetFormTypeThenOpen(1);
    tapTwice(2);
    // Laying a piece in the Look cell raises a warning first; the Values cell asks nothing, so the
    // second pair of taps needs no agreement.
    Agree();
    tapTwice(3);
    EXPECT_FALSE(IsFree(2) || IsFree(3));
    EXPECT_EQ(ShownIn("Form_SewingKit/Look"), kCoat);
    EXPECT_EQ(ShownIn("Form_SewingKit/Values"), kCoat);
}

TEST_F(CraftTest, ACompoundAlwaysLandsHoweverLateItsAnswerComes) {
    Fill({{7, kOre, 3}, {8, kOre, 1}, {2, kOre, 1}, {3, kCandy, 1}, {4, kCandy, 1}});
    Form<CUI_ComPoundForm>()->Appear();
    for (const int slot : {3, 4}) Choose(slot);
    Tap("Btn_Compound");
    EXPECT_EQ(Sent(), Only(23, 115, 2, 3, 4));
    // Slot 3 belongs to the compound still under way. The two taps on it leave no trace in the
    // next message, which names slots 7 and 2 only.
    for (const int slot : {7, 3, 2, 3}) Choose(slot);
    Tap("Btn_Compound");
    EXPECT_EQ(Sent(), Only(23, 14, 2, 7, 2));
    EXPECT_FALSE(IsFree(7) || IsFree(2)) << "what has been made may lie there by now";
    Choose(8);  // for the next try
    Wait(6);
    // A record is the id with its low byte first, a 9 and the slot, so 24, 0, 9, 3 puts candy in
    // slot 3. Slot 200 lies beyond the bag and the last 9 begins a record that never ends; neither
    // may stop the two good ones.
    Receive(23, 13, Fields(kCandy, 0, 9, 3, kOre, 0, 9, 200, kCandy, 0, 9, 4, 9));
    Step(2);
    // The ore laid for the next try must survive the answer to the earlier compounds.
    EXPECT_EQ(ShownIn("Material1"), kOre);
    EXPECT_TRUE(Shown("FlyItem"));
    // While the candy flies its cells look empty, and only after the flight do they show it. The
    // sum is 0 only if both ids are 0.
    EXPECT_EQ(ShownIn("Items/3") + ShownIn("Items/4"), 0);
    Wait(3);
    EXPECT_FALSE(Shown("FlyItem"));
    EXPECT_EQ(ShownIn("Items/3"), kCandy);
    EXPECT_EQ(ShownIn("Items/4"), kCandy);
}

// Three compounds are started before any answer arrives. The answers must free the slots in the
// order of asking, one pair at a time, and a refusal must free the last pair as well.
TEST_F(CraftTest, TheNextCompoundIsHeldWhenTheLastOneIsDone) {
    Fill({{1, kBlade, 1}, {2, kSpar, 1}, {3, kOre, 1}, {4, kOre, 2}, {5, kOre, 1}, {6, kOre, 2}});
    ThingAt(1)->BeatLv = 1;
    Form<CUI_ComPoundForm>()->Appear();
    for (const int slot : {1, 2, 3, 4, 5, 6}) {
        Choose(slot);
        if (slot % 2 == 0) Tap("Btn_Compound");
    }
    Receive(23, 9, Fields(2, 1));
    Receive(23, 77, Fields(1, kSpar, 0));
    // Free here means not held, not empty: the blade still lies in slot 1.
    EXPECT_TRUE(IsFree(1));
    EXPECT_FALSE(IsFree(3) || IsFree(4)) << "what has been made may lie there by now";
    for (const int slot : {3, 4}) Receive(23, 9, Fields(slot, 1));
    Receive(23, 13, Fields(kCandy, 0, 9, 3));
    EXPECT_TRUE(IsFree(4));
    EXPECT_FALSE(IsFree(5) || IsFree(6));
    Receive(23, 25);  // refused
    EXPECT_TRUE(IsFree(5) && IsFree(6));
}

// The compound is judged before the question is shown, so an OK must not send it once the table
// differs. One change swaps the thing inside a slot already laid, the other lays a third piece.
TEST_F(CraftTest, AQuestionEndsWithWhatLiesOnTheTable) {
    const std::function<void()> changes[] = {[] { ThingAt(2)->Refill(kCoat, 1, {}); }, [this] { Choose(3); }};
    for (const auto& change : changes) {
        Fill({{1, kBlade, 1}, {2, kOre, 1}, {3, kOre, 1}});
        Receive(23, 77, Fields(1, kSpar, 0));
        Form<CUI_ComPoundForm>()->Appear();
        for (const int slot : {1, 2}) Choose(slot);
        Tap("Btn_Compound");
        Step(2);
        EXPECT_TRUE(Shown("AC_ShorMsgForm"));
        change();
        Form<CShortMsgForm>()->OnClickBtn_OK();
        EXPECT_EQ(Sent(), Messages{});
        // Takes the form down so that the second change starts with an empty table.
        Form<CUI_ComPoundForm>()->Disappear();
    }
}

TEST_F(CraftTest, SewingHoldsItsItemsUntilTheAnswerOrTheEndOfTheLine) {
    Fill({{1, kKit, 1}, {2, kCoat, 1}, {3, kCoat, 1}});
    ThingAt(2)->BeatLv = ThingAt(3)->BeatLv = 1;
    const auto sew = [&] {
        const auto form = Form<CUI_SewingKitForm>();
        form->SetFormTypeThenOpen(1);
        form->Drop(3, MergeForm::Values);
        form->Drop(2, MergeForm::Look);
        Agree();
        Tap("Form_SewingKit/Btn_Confirm");
        // The message names the kit, then the Values piece, then the Look piece, whatever the
        // order in which they were dropped.
        EXPECT_EQ(Sent(), Only(23, 105, 1, 1, 3, 2));
        EXPECT_FALSE(IsFree(1) || IsFree(2) || IsFree(3));
    };
    sew();
    // The new look comes low byte first: 0x39, 0x30 is 0x3039, or 12345. The answer also frees the
    // three slots, without which the second sewing could not start.
    Receive(23, 105, Fields(1, 3, 0x39, 0x30));
    EXPECT_EQ(ThingAt(3)->Modeling, 12345);
    sew();
    CutLine();
    EXPECT_TRUE(IsFree(1) && IsFree(2) && IsFree(3));
}

TEST_F(CraftTest, TheServerJudgesAnEmptyPlace) {
    Fill({{1, kKit, 1}, {3, kCoat, 1}});
    ThingAt(3)->BeatLv = 1;
    Form<CUI_SewingKitForm>()->SetFormTypeThenOpen(1);
    Form<CUI_SewingKitForm>()->Drop(3, MergeForm::Values);
    Step(2);
    Tap("Form_SewingKit/Btn_Confirm");
    // The empty Look cell goes out as slot 0, and the form does not refuse it by itself.
    EXPECT_EQ(Sent(), Only(23, 105, 1, 1, 3, 0));
}

TEST_F(CraftTest, EachRepairIsAnnouncedOnceItIsDone) {
    Fill({{1, kDust, 1}, {2, kBlade, 1}, {3, kCoat, 1}});
    Form<CUI_RepairForm>()->Toggle(1);
    for (const int slot : {2, 3}) {
        ThingAt(slot)->Damage = 100;
        Choose(slot);
        Tap("Btn_determine");
    }
    // Asking for a repair tells nothing yet; each text waits for the answer to its own slot.
    EXPECT_EQ(Told(), Texts{});
    for (const int slot : {2, 3}) {
        Receive(23, 140, PacketWriter().Write<uint8_t>(1, 1, slot).Write<int32_t>(0).Write<uint8_t>(0));
        Step();
        EXPECT_EQ(Told(), Texts{"#1200080"});
    }
    ThingAt(2)->Damage = 100;
    Choose(2);
    Tap("Btn_determine");
    // No answer comes, so the wait lets the request lapse. Damage that falls to 0 afterwards must
    // not be announced as that repair.
    Wait(16);  // refused
    ThingAt(2)->Damage = 0;
    Step();
    EXPECT_EQ(Told(), Texts{});
    Form<CUI_RepairForm>()->Toggle(1);
    EXPECT_FALSE(Form<CUI_RepairForm>()->Visible());
}

TEST_F(CraftTest, TheOldFurnaceWarnsOfLevelsThatFall) {
    Fill({{1, kOldFurnace, 1}, {2, kCoat, 1}, {3, kCoat, 1}});
    ThingAt(2)->BeatLv = ThingAt(3)->BeatLv = 5;
    const auto form = Form<CUI_EquipmentInheritFurnaceForm>();
    form->SetFormTypeThenOpen(1);
    form->Drop(2, MergeForm::Look);
    Agree();
    form->Drop(3, MergeForm::Values);
    Step(2);
    // Both coats are at level 5, and the preview already shows the result one level lower.
    EXPECT_EQ(Find("Preview")->Get<CTCY_EquipImage>()->Thing()->BeatLv, 4);
    Tap("Form_Inherit/Btn_Confirm");
    // The falling level needs a second agreement. After the first one nothing may have been sent.
    Agree();
    EXPECT_EQ(Sent(), Messages{});
    Agree();
    EXPECT_EQ(Sent(), Only(23, 225, 1, 1, 3, 2));
    Receive(23, 225, Fields(2));
    EXPECT_EQ(Told(), Texts{"#73147"});
}

TEST_F(CraftTest, APieceCanBeDraggedIntoTheOtherCell) {
    Fill({{1, kOldFurnace, 1}, {2, kCoat, 1}});
    Form<CUI_EquipmentInheritFurnaceForm>()->SetFormTypeThenOpen(1);
    Step(2);
    Drag("Items/2", "Form_Inherit/Values");
    EXPECT_EQ(ShownIn("Form_Inherit/Values"), kCoat);
    // The same coat cannot lie in both cells: once the warning is agreed to, it moves to Look and
    // Values becomes empty.
    Drag("Items/2", "Form_Inherit/Look");
    Agree();
    Step();
    EXPECT_EQ(ShownIn("Form_Inherit/Look"), kCoat);
    EXPECT_EQ(ShownIn("Form_Inherit/Values"), 0);
    Drag("Items/2", "Items/9");  // it is still held
    EXPECT_EQ(Sent(), Messages{});
}

TEST_F(CraftTest, ABoxsAnswerCountsAfterTheFormHasClosed) {
    Fill({{1, kBox, 1}, {2, kCoat, 1}, {3, kCoat, 1}});
    ThingAt(2)->Modeling = ThingAt(3)->Modeling = kCape;
    Form<CUI_MagicBox>()->SetFormTypeThenOpen(1);
    Choose(2);
    // The second tap comes before any answer and must not send a second request.
    for (int i = 0; i < 2; ++i) Tap("Form_Revivification/Btn_Confirm");
    EXPECT_EQ(Sent(), Only(23, 105, 2, 1, 2));
    Tap("Form_Revivification/Btn_Close");
    // Slot 3 was never asked for, so its answer changes nothing. The answer for slot 2 still
    // counts although the form is closed.
    for (const int slot : {3, 2}) Receive(23, 109, Fields(slot));
    EXPECT_EQ(ThingAt(2)->Modeling, 0);
    EXPECT_EQ(ThingAt(3)->Modeling, kCape);
}

TEST_F(CraftTest, SmithingNamesTheToolFirst) {
    Fill({{1, kDust, 1}, {2, kBlade, 1}});
    Form<CUI_SmithingForm>()->Toggle(1);
    Choose(2);
    Tap("Btn_Smithing");
    Agree();
    EXPECT_EQ(Sent(), Only(23, 121, 1, 2));
    // The same success comes twice and is told differently, because the second finds the blade
    // already at 7 and brings no rise. The last answer is a plain failure.
    for (const auto& result : {Fields(1, 2, 7), Fields(1, 2, 7), Fields(2)}) Receive(23, 210, result);
    EXPECT_EQ(Told(), (Texts{"[]#72220", "[]#72219", "#72219"}));
}

TEST_F(CraftTest, AFailedEnhancementIsToldAndTheNextMayBeAsked) {
    Fill({{1, kOil, 5}, {2, kBand, 1}});
    // One short of 1275, the sum of 1 to 50. The numbers up to 49 make 1225, which leaves 49 of
    // the 50 still needed and fits the bar's 49/50.
    ThingAt(2)->EnhanceLv = 1274;
    Form<CUI_EquipStrong>()->Toggle(kOil);
    Choose(2);
    for (int i = 0; i < 2; ++i) {
        Tap("Btn_USE");
        // Two toggles close and reopen the form. The unanswered request must outlast this, so the
        // second tap on the button sends nothing.
        for (int opens = 0; opens < 2; ++opens) Form<CUI_EquipStrong>()->Toggle(kOil);
        Choose(2);
    }
    EXPECT_EQ(TextOf("Label_BAR"), "49/50");
    EXPECT_EQ(TextOf("Label_Increased"), "#80166+98");
    EXPECT_EQ(Sent(), Only(23, 137, 1, 2));
    Receive(23, 216, Fields(2));
    Tap("Btn_USEAll");
    EXPECT_EQ(Sent(), Only(23, 137, 2, 2));
    // 0xFB, 0x04 is 0x04FB, or 1275, the full amount. The next tap therefore only tells that
    // nothing more can be added.
    Receive(23, 216, Fields(1, 2, 0xFB, 0x04));
    Tap("Btn_USE");
    EXPECT_EQ(TextOf("Label_BAR"), "50/50");
    EXPECT_EQ(Told(), (Texts{"#72219", "[]#1700031", "#1700037"}));
}

TEST_F(CraftTest, AConfuseStoneWorksOnWhatAPetWears) {
    Fill({{4, kStone, 5}});
    const auto piece = AddPet()->Equips[2];
    // The piece starts with the fifth fire, so the later check that Parent_Fire5 is no longer big
    // shows that the answer replaced it.
    piece->AddItem(kCoat, 1, {.MagicSparId = kFirstFire + 4});
    Form<CUI_ConfuseStoneForm>()->ToggleWithWorn(ChosenThing(piece, 2), 3);
    Form<CUI_PopInfo>()->PopInfoClose();  // as after any button of the box
    Step();
    EXPECT_TRUE(Form<CUI_PopInfo>()->Visible());
    Choose(4);
    Form<CUI_PopInfo>()->PopInfoClose();
    Tap("Btn_determine");
    Tap("Btn_determine");
    // A worn piece has no bag slot, so 0 stands in its place, followed by the stone's slot 4 and
    // the 2 and 3 the form was opened with.
    EXPECT_EQ(Sent(), Only(23, 127, 0, 4, 2, 3));  // a second stone would wait for the first
    EXPECT_TRUE(Form<CUI_PopInfo>()->Visible());
    Receive(23, 214, PacketWriter().Write<uint8_t>(5, 1, 2, 3).Write<uint16_t>(kFirstFire));
    // These answers name 4 and 7 instead of the 3 asked about. They are still told, but leave the
    // shown fire alone.
    for (const int gone : {4, 7})
        Receive(23, 214, PacketWriter().Write<uint8_t>(5, 0, 2, gone).Write<uint16_t>(0));
    Step(2);
    EXPECT_EQ(Told(), (Texts{"#72242", "#72242", "#72242"}));
    EXPECT_TRUE(Shown("Parent_Fire1/Big") && Shown("Parent_Fire2/Small"));
    EXPECT_FALSE(Shown("Parent_Fire2/Big") || Shown("Parent_Fire5/Big"));
}

// Two fingers press the same button, and the answer arrives between their releases. By then no
// request is pending, so holding the slots alone would let the second release send again.
TEST_F(CraftTest, ADoubleTapTriesItsLuckOnce) {
    Fill({{1, kStone, 5}, {2, kOil, 5}, {3, kBand, 1}});
    ThingAt(3)->BeatLv = 1;
    const auto tapTwice = [&](std::string_view button, int kind, const PacketText& answer) {
        Choose(3);
        Press(button);
        Press(button, 1);
        Release();
        Receive(23, kind, answer);
        Release(1);
    };
    Form<CUI_ConfuseStoneForm>()->ToggleWithStone(1);
    // The fire's id is split into bytes, low byte first: 61063 is 0xEE87, sent as 0x87 and 0xEE.
    tapTwice("Btn_determine", 214, Fields(1, 1, 3, kFirstFire & 0xFF, kFirstFire >> 8));
    EXPECT_EQ(Sent(), Only(23, 127, 3, 1, 0, 0));
    const auto slips = [] { return WidgetEvents::Slips(Find("Btn_determine"), {}); };
    EXPECT_TRUE(slips()) << "the next stone may take back the level";
    Wait(0.5);
    Tap("Btn_determine");
    // The same fire as before, so the piece gains nothing and the button need not ignore taps.
    Receive(23, 214, Fields(1, 1, 3, kFirstFire & 0xFF, kFirstFire >> 8));
    EXPECT_FALSE(slips()) << "this one has won nothing";
    // Drops the messages gathered so far, so that the last check sees only the enhancement.
    Sent();
    Form<CUI_ConfuseStoneForm>()->Disappear();
    Form<CUI_EquipStrong>()->Toggle(kOil);
    tapTwice("Btn_USE", 216, Fields(1, 3, 1, 0));
    EXPECT_EQ(Sent(), Only(23, 137, 1, 3));
}

TEST_F(CraftTest, WhatACardOffersHasNoConditionYet) {
    Fill({{1, kKit, 1}});
    PacketWriter list = PacketWriter().Write<uint8_t>(2).Write<uint16_t>(1, kKit).Write<uint8_t>(1, 1);
    Receive(23, 108, list.Write<uint16_t>(kCoat).Write<uint8_t>(1));
    Receive(23, 108, Fields(4, 1));
    Step(2);
    // The icon belongs to an offer, not to a thing in the bag, so the box describes the coat but
    // must leave out the line on its condition.
    Tap("List_1/Icon_item");
    const std::string text = TextOf("PopInfo/Sprite/Label");
    EXPECT_THAT(text, testing::HasSubstr("#80593"));
    EXPECT_THAT(text, testing::Not(testing::HasSubstr("#20356")));
}

// Using a tool while its bench is already open has two outcomes: with the bag in view the bench
// comes to the front, and without the bag it closes.
TEST_F(CraftTest, AToolClosesItsBenchOnlyInSight) {
    const auto bag = Form<CUI_ItemForm>();
    const std::pair<uint16_t, Ref<CBaseForm>> benches[] = {{kOil, Form<CUI_EquipStrong>()},
                                                           {kPliers, Form<CUI_DismantleForm>()},
                                                           {kRepairTool, Form<CUI_RepairForm>()},
                                                           {kDust, Form<CUI_SmithingForm>()},
                                                           {kStone, Form<CUI_ConfuseStoneForm>()}};
    for (const auto& [tool, bench] : benches) {
        SCOPED_TRACE(tool);
        Fill({{1, tool, 1}});
        bench->Appear();
        // Opened after the bench, so the bag lies in front and the check on the foremost form
        // proves that the bench was raised.
        bag->Appear();
        Step(2);
        ItemUse::Begin(1, 0);
        EXPECT_EQ(UIHandle::FormInFront(), bench->FShowObj());
        bag->Disappear();
        ItemUse::Begin(1, 0);  // as from a hot key
        EXPECT_FALSE(bench->Visible());
    }
}

TEST_F(CraftTest, NothingStaysOnTheBenchForAnotherStone) {
    Fill({{1, kOil, 5}, {2, kBand, 1}, {3, kOilForShoes, 1}});
    Form<CUI_EquipStrong>()->Toggle(kOil);
    Choose(2);
    EXPECT_EQ(ShownIn("Item_Equip"), kBand);
    Form<CUI_ItemForm>()->Appear();
    Step(2);
    // Another kind of oil takes over the open bench. The band was laid for the first oil, so it
    // must leave its cell.
    ItemUse::Begin(3, 0);
    Step(2);
    EXPECT_EQ(ShownIn("Item_EquipStrong"), kOilForShoes);
    EXPECT_EQ(ShownIn("Item_Equip"), 0);
}

TEST_F(CraftTest, PliersWorkOnlyOnTheItemThatShows) {
    Fill({{1, kPliers, 1}, {2, kBlade, 1}, {3, kCoat, 1}, {4, kConfusePliers, 1}});
    ThingAt(2)->MagicSparId = kSpar;
    ThingAt(3)->MagicSparId = kFirstFire;
    Form<CUI_DismantleForm>()->Toggle(1);
    // The plain pliers refuse the coat, whose spar is a fire, and the blade chosen before it must
    // not stay behind unseen. The button then tells a text instead of sending slot 2.
    for (const int slot : {2, 3}) Choose(slot);
    Tap("Btn_determine");
    EXPECT_EQ(Told(), (Texts{"#1400209", "#1700023"}));
    for (const int slot : {4, 3}) Choose(slot);
    Tap("Btn_determine");
    EXPECT_EQ(Sent(), Only(23, 86, 3, 4, 3));
    Receive(23, 143, PacketWriter().Write<uint8_t>(9, 1, 3).Write<int32_t>(300).Write<uint8_t>(0));
    // Compares the whole state, so anything left on the coat besides the damage fails the test
    // too.
    EXPECT_EQ(ThingState(*ThingAt(3)), ThingState{.Damage = 250});
}
