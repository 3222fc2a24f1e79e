/*
 * Drives the bag form as a player would, with drags, taps and held fingers, and checks what it
 * asks of the server and what it shows. The fixture fills a few slots and opens the form. A
 * request alone leaves the slots as they were, so later steps start from the same bag until a
 * message or a direct call on a thing changes it. The last test builds a small form of its own
 * around an item slot.
 */
#include "client/base/app/CSystemFlagManager.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "client/items/forms/CUI_PicnicBoxFormForFight.h"
#include "client/items/forms/CUI_ThrowOrDropNumForm.h"
#include "client/items/forms/KeepForms.h"
#include "engine/app/Target.h"
#include "engine/draw/Panel.h"
#include "engine/input/Collider.h"
#include "engine/input/Input.h"
#include "tests/client/items/ItemsTest.h"

namespace {

class BagForm : public ItemsTest {
protected:
    void SetUp() override {
        ItemsTest::SetUp();
        Fill(
            {{1, kBun, 30}, {2, kBun, 35}, {3, kTea, 1}, {4, kSword, 1}, {11, kChest, 1}, {30, kUnknown, 1}});
        AskForQuantities(true);
        Form<CUI_ItemForm>()->TriggerAppear();
        Step(2);
    }
    static void AskForQuantities(bool ask) {
        constexpr auto flag = gGameSysConst::C_SystemFlag_ShowAskQuant;
        // SwitchFlag only toggles, so the present state is compared first; a second call with the
        // same value changes nothing.
        if (Manager<CSystemFlagManager>()->IsOn(flag) != ask) Manager<CSystemFlagManager>()->SwitchFlag(flag);
    }
    static std::string Cell(int slot) { return "Items/" + std::to_string(slot); }

    static constexpr uint16_t kUnknown = 999;
};

TEST_F(BagForm, DraggingMovesSwapsAndWears) {
    // The rows share one bag, which no server answer changes: after the first row the tea is still
    // in slot 3, and dragging from slot 8 finds nothing to send. The bun dropped on the tea gives
    // the swap request 135 instead of the move request 10.
    const struct {
        std::string from, to;
        Messages sent;
    } drags[] = {
        {Cell(3), Cell(8), Only(23, 10, 3, 1, 8)},
        {Cell(3), Cell(3), {}},
        {Cell(8), Cell(9), {}},
        {Cell(17), Cell(21), Only(23, 10, 11, 1, 21)},  // by any of its cells
        {Cell(11), Cell(12), Only(23, 10, 11, 1, 12)},
        {Cell(30), Cell(31), Only(23, 10, 30, 1, 31)},
        {Cell(4), "Equipments/Head", Only(23, 11, 4)},
        {"Equipments/Head", Cell(9), {}},
        {Cell(1), "Btn_TrashCan", Only(23, 3, 1, 1, 1)},
        {Cell(1), Cell(3), Only(23, 135, 1, 3)},
    };
    for (const auto& [from, to, sent] : drags) {
        Drag(from, to);
        EXPECT_EQ(Sent(), sent) << from << " to " << to;
    }
    EXPECT_EQ(TextOf(Cell(2) + "/quant"), "35");
    EXPECT_TRUE(Shown(Cell(11) + "/BigItemBg"));
}

TEST_F(BagForm, AsksHowManyOfAStack) {
    // Slot 2 holds 35 of at most 50. Btn_Increase goes beyond what fits, the first confirm sets
    // the number back to 15 and keeps the question open, Btn_Decrease makes it 14, and that is
    // sent.
    Drag(Cell(1), Cell(2));
    Tap("Btn_Increase");
    Tap("Bg_ThrowOrDropNum/Btn_Confirm");  // more than the 15 that fit, which it offers again
    Tap("Btn_Decrease");
    Tap("Bg_ThrowOrDropNum/Btn_Confirm");
    EXPECT_EQ(Sent(), Only(23, 10, 1, 14, 2));

    Drag(Cell(1), Cell(50));
    // Five of the 30 buns disappear while the question about them is open, and it closes. With the
    // question switched off, the remaining 25 move at once.
    Receive(23, 9, Fields(1, 5));
    Step();
    EXPECT_FALSE(Shown("Input_Quant"));

    AskForQuantities(false);
    Drag(Cell(1), Cell(50));
    EXPECT_EQ(Sent(), Only(23, 10, 1, 25, 50));
}

TEST_F(BagForm, ANumberToThrowAwayStaysWithinTheStack) {
    int chosen = 0;
    const auto form = Form<CUI_ThrowOrDropNumForm>();
    form->AskQuantity(
        5, [] { return true; }, Action<int>::Do(form.Get(), [&](int number) { chosen = number; }));
    Step(2);
    Tap("Btn_Increase");
    EXPECT_EQ(TextOf("Input_Quant"), "5");
    // A text that is no number counts as 1 here, so the next increase gives 2.
    Type("Input_Quant", "x");
    Tap("Btn_Increase");
    Tap("Bg_ThrowOrDropNum/Btn_Confirm");
    EXPECT_EQ(chosen, 2);
    EXPECT_EQ(Told(), Messages());
}

TEST_F(BagForm, APurchaseTellsOnlyWhatIsAdded) {
    std::vector<int> more;
    for (const char* button : {"Btn_plus10", "Btn_less10"}) {
        // The callback gets the increase and not the total: starting from 4, Btn_plus10 reports 10
        // and not 14. After Btn_less10 there is no increase, and confirming calls nothing.
        Form<CUI_ThrowOrDropNumForm>()->LinkAppearBlackOne(
            kBun, 4, Action<int>::Do(Me().Get(), [&](int n) { more.push_back(n); }));
        Step();
        Tap(button);
        Tap("Bg_ThrowOrDropNum2/Btn_Confirm");
    }
    EXPECT_EQ(more, std::vector{10});
}

TEST_F(BagForm, ADragFollowsTheFingerAtOnce) {
    Find("Items")->SetScale(0.7f);
    Press(Cell(3));
    Move(Cell(8));
    const Vec2 goal = Target::PixelsOf(*Find(Cell(45))).Center();
    // Fed directly and followed by one Step, so that a picture trailing its finger by a frame is
    // caught.
    Input::FeedPointer(0, Input::Phase::Moved, goal);
    Step();
    EXPECT_LT((Find("3(Clone)")->Position().XY() - Find(Cell(45))->Position().XY()).Length(), 2);
    Release();
}

TEST_F(BagForm, ADragEndsWithoutADrop) {
    // A second finger, a change of the dragged thing and a reopened form each end the drag, so the
    // later Release must drop nothing. The second row leaves a hat in slot 3, which the third then
    // drags.
    const std::function<void()> interruptions[] = {
        [&] { Press(Cell(50), 1), Step(), Release(1); },
        [&] { Me()->Thing[3]->Refill(kHat, 1, {}); },
        [&] { Form<CUI_ItemForm>()->Disappear(), Form<CUI_ItemForm>()->Appear(); },
    };
    for (const auto& interrupt : interruptions) {
        Press(Cell(3));
        Move(Cell(8));
        ASSERT_TRUE(Find("3(Clone)"));
        interrupt();
        Release();
        EXPECT_FALSE(Find("3(Clone)"));
        EXPECT_EQ(Sent(), Messages());
    }
}

TEST_F(BagForm, TheBoxActsOnTheItemThatWasTappedOrCloses) {
    Tap(Cell(3));
    Tap("Btn_Use");
    EXPECT_EQ(Sent(), Only(23, 15, 3, 1, 0, 0));
    Tap(Cell(3));
    Me()->Thing[3]->Refill(kBun, 1, {});
    Step();
    EXPECT_FALSE(Shown("Btn_Use"));
    Tap("Btn_TrashCan");
    EXPECT_EQ(Told(), Texts{"#20325"});
}

TEST_F(BagForm, ComesForwardForTheFormThatWantsAnItem) {
    UIHandle::AddOneAppearForm(SceneObject::Create("Settings", QZ::FormRoot()));
    Form<CUI_ItemForm>()->Open();
    EXPECT_EQ(UIHandle::FormInFront(), Form<CUI_ItemForm>()->FShowObj());
}

TEST_F(BagForm, ShowsItsThingsToWhoWantsToChooseOne) {
    const auto bag = Form<CUI_ItemForm>();
    // After Btn_LArrow, Open has to show both the stage and the things, also when the form was
    // closed in between. After Btn_RArrow the things are still in sight, so Open leaves the stage
    // folded away.
    for (const bool isOpen : {true, false}) {
        Tap("Btn_LArrow");
        if (!isOpen) bag->Disappear();
        bag->Open();
        EXPECT_TRUE(Shown("Stage") && Shown(Cell(1)));
    }
    Tap("Btn_RArrow");
    bag->Open();
    EXPECT_FALSE(Shown("Stage"));
}

TEST_F(BagForm, ATapOnTheOwnHeadClosesOnlyABagThatIsInSight) {
    const auto bag = Form<CUI_ItemForm>();
    const auto window = SceneObject::Create("Window", QZ::FormRoot());
    window->Add<Panel>();
    window->Add<Collider>();
    UIHandle::AddOneAppearForm(window);
    bag->TogglePage(0);
    EXPECT_EQ(UIHandle::FormInFront(), bag->FShowObj());
    // Covered by the window, the bag came forward at the first toggle instead of closing. Moved
    // aside, the window is in front again but no longer in the way, so the same call now closes
    // the bag.
    window->SetPosition({600, 0});
    UIHandle::AddOneAppearForm(window);
    bag->TogglePage(0);
    EXPECT_FALSE(bag->Visible());
}

TEST_F(BagForm, ThePageOfAPetActsOnThatPet) {
    const auto pet = AddPet();
    // Pet and player both wear a hat, so a request for the wrong wearer would show. The expected
    // one names the pet's place 3 and slot 5, the first free one behind four filled slots.
    pet->FitEquip_FNpc(kHat, {});
    Me()->FitEquip(kHat, {}, false);
    Me()->Thing[3]->SetQuant(2);
    Tap("Btn_LeftArrow");
    EXPECT_EQ(TextOf("Label_PlayerName"), "Pip");
    Tap("Equipments/Head");
    Tap("Btn_take off");
    EXPECT_EQ(Sent(), Only(23, 18, 3, 1, 5));
    Tap(Cell(3));
    Tap("Btn_Use");
    EXPECT_EQ(Sent(), Only(23, 15, 3, 1, 3, 0));
    // With the pet's page folded away, use goes to the player again: the request carries 0 where
    // it had the pet's 3. The page is remembered and returns with Btn_OpenWholeForm.
    Tap("Btn_RArrow");  // where nobody sees it
    Tap(Cell(3));
    Tap("Btn_Use");
    EXPECT_EQ(Sent(), Only(23, 15, 3, 1, 0, 0));
    Tap("Btn_OpenWholeForm");
    EXPECT_EQ(TextOf("Label_PlayerName"), "Pip");

    Tap("Equipments/Head");
    // The pet vanishes while the box about its hat is open. The box has to close, lest its button
    // act on a pet that is gone, and the page falls back to the player.
    Destroy(pet);
    Step();
    EXPECT_FALSE(Shown("Btn_take off"));
    EXPECT_EQ(TextOf("Label_PlayerName"), "Me");
}

TEST_F(BagForm, AFullBagTakesNothingThatIsWorn) {
    Me()->FitEquip(kHat, {}, false);
    for (int slot = 1; slot <= 50; ++slot) Me()->Thing[slot]->Refill(kHat, 1, {});
    Tap("Equipments/Head");
    Tap("Btn_take off");
    Drag("Equipments/Head", Cell(7));
    EXPECT_EQ(Told(), (Texts{"#73006", "#73006"}));
    EXPECT_EQ(Sent(), Messages());
}

TEST_F(BagForm, TheQuestionOfASaleStaysWhileThePileGrows) {
    Drag(Cell(1), "Btn_Sale");
    // The quantity is compared with the last one seen, not with the one asked about: 30 to 31
    // keeps the question, 31 back to 30 closes it.
    const auto holds = [this](int quantity) {
        Me()->Thing[1]->SetQuant(quantity);
        Step();
        return Shown("Form_WarningMsg");
    };
    EXPECT_TRUE(holds(31));
    EXPECT_FALSE(holds(30));
}

TEST_F(BagForm, SellsWithinTheAllowance) {
    Receive(1, 25, PacketWriter().Write<uint8_t>(3).Write<uint32_t>(0, 0, 3500, 0));
    for (const int slot : {1, 2}) {
        Drag(Cell(slot), "Btn_Sale");
        Tap("Form_WarningMsg/Btn_Confirm");
    }
    EXPECT_EQ(Sent(), Only(27, 3, 1));
    EXPECT_EQ(Told(), Texts{"#1400905"});
}

TEST_F(BagForm, PointsAreSpentOnlyWhenConfirmed) {
    Me()->AttrPot = 5;
    Me()->Stg = 599;
    Step();
    Tap("Points/Btn1_AddStr");
    Tap("Btn2_AddCon");
    Tap("Btn_Cancle");
    // The two points cancelled above must not turn up in the message. Three of these taps count,
    // which with the two on Btn5_AddAgi spends exactly 5; if the fourth counted, only one would be
    // left for the other button.
    for (int i = 0; i < 4; ++i) Tap("Btns/Btn1_AddStr");  // the fourth is beyond the limit
    for (int i = 0; i < 2; ++i) Tap("Btn5_AddAgi");
    EXPECT_EQ(Me()->AttrPot, 5);
    Tap("LargePoints/Btn_Confirm");
    EXPECT_EQ(
        Sent(),
        Messages{Message(
            8, 1,
            PacketWriter().Write<uint8_t>(0, 2, 28).Write<int32_t>(3).Write<uint8_t>(30).Write<int32_t>(2))});
    EXPECT_EQ(Me()->AttrPot, 0);
    EXPECT_FALSE(Shown("LargePoints"));
}

TEST_F(BagForm, AHeldPlusTellsOnceWhyNothingIsSpentInAFight) {
    Me()->AttrPot = 5;
    Step();
    Tap("Points/Btn1_AddStr");
    Me()->SetWar_Style(E_WarType::War_Event);
    Step();
    Press("Btns/Btn1_AddStr");
    // Holding repeats the plus, as the second hold shows by spending all 5 points. In a fight the
    // repeats must not tell the same text again.
    Wait(2);
    Release();
    EXPECT_EQ(Told(), Texts{"#80451"});
    Me()->SetWar_Style(E_WarType::War_None);
    Step();
    Press("Btns/Btn1_AddStr");
    Wait(2);
    Release();
    EXPECT_EQ(TextOf("Lab_AddStr"), "+5");
}

TEST_F(BagForm, TheStripShowsSkillsInColourWhoeverCanUseThem) {
    Form<CUI_HotKeyForm>()->SetHotKey({11000, E_HotKeyKind::HotKey_Skill}, 2);
    Step();
    EXPECT_EQ(Find("ItemFormHotKey_2")->Get<Sprite>()->Picture(), "icon_sk0s");
}

TEST_F(BagForm, NoItemBoxCoversWhatActsOnTheItem) {
    std::string longest;
    while (longest.size() < 126) longest += "\xA4\x40";
    LoadItems({{.ID = kUnknown,
                .Attribute = {210, 211},
                .Value = {105, 105},
                .FitType = 3,
                .NeedLV = 9,
                .Desc = TableText(longest.c_str())}});
    Fill({{1, kUnknown, 1}});
    for (const char* button : {"Btn_Resources", "Btn_Sale", "Btn_TrashCan"}) {
        Tap(Cell(1));
        EXPECT_NO_THROW(Tap(button)) << button;
        Back();
    }
}

TEST_F(BagForm, ThePicnicBoxOfAFightHasLinesOfFive) {
    Form<CUI_ItemForm>()->Disappear();
    Form<CUI_PicnicBoxFormForFight>()->Appear();
    const auto at = [](int cell) { return Find("parent_Storages/" + std::to_string(cell))->Position().XY(); };
    EXPECT_EQ(at(2) - at(1), Vec2(54, 0));
    EXPECT_EQ(at(6) - at(1), Vec2(0, -54));
}

TEST_F(BagForm, SetsMovesAndClearsHotKeys) {
    const auto item = [](int key) { return Form<CUI_HotKeyForm>()->GetHotKeyAry(key).ID; };
    Drag(Cell(3), "ItemFormHotKey_4");
    Tap(Cell(1));
    // No key is marked, so the bun goes to key 1. Dragging key 1 onto key 4 then swaps the two,
    // which leaves the tea on 1 and the bun on 4.
    Tap("Btn_SetHotKey");
    Drag("ItemFormHotKey_1", "ItemFormHotKey_4");
    EXPECT_EQ(std::pair(item(1), item(4)), (std::pair<uint16_t, uint16_t>(kTea, kBun)));
    Drag("ItemFormHotKey_1", Cell(40));
    Tap("ItemFormHotKey_4");
    Tap("Btn_TrashCan");
    EXPECT_EQ(item(1) + item(4), 0);

    // An item comes onto the marked key, whichever of the two was tapped first.
    for (const auto& [first, second] :
         {std::pair<std::string, std::string>(Cell(1), "ItemFormHotKey_5"), {"ItemFormHotKey_6", Cell(1)}}) {
        Tap(first);
        Tap(second);
        Tap("Btn_SetHotKey");
    }
    EXPECT_EQ(std::pair(item(5), item(6)), (std::pair<uint16_t, uint16_t>(kBun, kBun)));
}

TEST_F(BagForm, TheBinTakesWhatWasMarkedLastAndThenNothingElse) {
    const std::string key = "ItemFormHotKey_4";
    Me()->FitEquip(kHat, {}, false);
    // The single tea is thrown away once and the second tap sends nothing, while the pile of buns
    // gives one request per tap. A key is only emptied, which leaves the bun marked before it
    // alone.
    const struct {
        std::string first, last;
        Messages sent;
    } cases[] = {
        {Cell(1), key, {Message(40, 1, Fields(0, 0, 0, 1, 4))}},
        {key, Cell(3), Only(23, 3, 3, 1, 1)},
        {key, Cell(1), {Message(23, 3, Fields(1, 1, 1)), Message(23, 3, Fields(1, 1, 1))}},
        {key, "Equipments/Head", {}},
    };
    for (const auto& [first, last, sent] : cases) {
        Drag(Cell(2), key);
        Tap(first);
        Tap(last);
        Sent();
        for (int tap = 0; tap < 2; ++tap) Tap("Btn_TrashCan");
        EXPECT_EQ(Sent(), sent) << first << " and then " << last;
    }
}

TEST_F(BagForm, ADoubleTapOnTheBinTakesOne) {
    Tap(Cell(1));
    for (const int finger : {0, 1}) Press("Btn_TrashCan", finger);
    for (const int finger : {0, 1}) Release(finger);
    EXPECT_EQ(Sent(), Only(23, 3, 1, 1, 1));
}

class WhetForm final : public CUI_ItemGridForm {
public:
    // The function returns 0 to accept a thing, or else the number of the text to tell, so the
    // pile of buns is refused with #123.
    ItemSlot blade{*this, gLockConst::SelectedKind_Compound,
                   [](const CThing& thing) { return thing.Quant() == 1 ? 0 : 123; }};
    int changes = 0;

private:
    std::string MyObjName() const override { return "Form_Whet"; }
    void OnCreateDo() override {
        CreateBag(E_PopInfoShowkind::SewingItem);
        LinkSlot("Blade", blade, E_PopInfoShowkind::SewingItem);
    }
    void OnSlotsChange() override { ++changes; }
};

TEST_F(BagForm, ASlotOfAnotherFormHoldsWhatItAcceptsUntilThatCloses) {
    Form<CUI_ItemForm>()->Disappear();
    // The layout has to be there before the form is created, since OnCreateDo links the slot to
    // the object named Blade.
    Download(
        "Form_Whet",
        R"(<panel><object name="Items"/><use template="Prefabs/ItemGrid" name="Blade" at="330,0"/></panel>)");
    const auto form = Form<WhetForm>();
    form->Appear();
    Step();
    Drag(Cell(1), "Blade");
    Drag(Cell(4), "Blade");
    Drag(Cell(4), Cell(9));
    EXPECT_EQ(Told(), (Texts{"#123", "#90222"}));
    EXPECT_TRUE(Shown(Cell(4) + "/Lock"));
    for (const int to : {9, 4}) {  // also onto its own cell
        Drag(Cell(4), "Blade");
        EXPECT_TRUE(form->blade);
        Drag("Blade", Cell(to));
        EXPECT_FALSE(form->blade) << to;
    }
    Drag(Cell(3), "Blade");
    // The sword goes in and out twice and the tea in once, which makes 5. Refused drags, and
    // dragging the sword while it already lies in the slot, do not count.
    EXPECT_EQ(form->changes, 5);
    form->TriggerAppear();
    EXPECT_EQ(Me()->Thing[3]->SelectedKind(), 0);
    EXPECT_EQ(Sent(), Messages());

    Form<CUI_KeepPetForm>()->Appear();
    Step();
    EXPECT_EQ(TextOf(Cell(1) + "/quant"), "30");
}

}  // namespace
