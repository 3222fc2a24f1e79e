// What the server says of the character that is played here, and the forms that change it.
#include "client/actions/CRoleAction.h"
#include "client/base/data/CFormulaDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/chars/CChangeBodyManager.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/PlayerRules.h"
#include "client/chars/looks/CUI_ChangeName.h"
#include "client/chars/looks/CUI_ChangeRoleForm.h"
#include "client/chars/looks/CUI_PlayerChangeColor.h"
#include "client/hud/HintMarks.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "engine/resource/Resources.h"
#include "engine/resource/Settings.h"
#include "tests/client/items/ItemsTest.h"

namespace {

using enum E_AttrKind;
using testing::ElementsAre;
using testing::IsEmpty;

// The rows for kMirror and kSigil differ in nothing but their ID, so what these two do hangs on
// the number itself. The dye, the mask and the renaming item have a SpecialAbility, and the food
// has its Kind.
constexpr int kEyeDye = 10, kRename = 11, kMask = 12, kFood = 13, kMirror = 34648, kSigil = 34196;

class OwnPlayer : public ItemsTest {
protected:
    void SetUp() override {
        LoadItems({{.ID = kEyeDye, .FitType = 10, .SpecialAbility = 102},
                   {.ID = kRename, .FitType = 10, .SpecialAbility = 201},
                   {.ID = kMask, .FitType = 10, .SpecialAbility = 66},
                   {.Kind = 23, .ID = kFood},
                   {.ID = kMirror, .FitType = 10},
                   {.ID = kSigil, .FitType = 10}});
        // Weights that are easy to check by hand: a true level of 290 gives an attack of 290 x 1,
        // a greatest Hp of 290 x 1000 and a greatest Sp of 290 x 10.
        Load(DataMgrs::FormulaData, {COneFormulaData{.aW2 = 1, .aW32 = 1000, .aW36 = 10}});
        Me()->Sex = 1;
    }
    // Sends one attribute as the server does. The sign has a byte of its own, 2 below zero and
    // otherwise 1, so -5 travels as 2 and 5. For a skill the parameter is its ID.
    static void Change(E_AttrKind kind, int value, int parameter = 0) {
        Receive(8, 1,
                PacketWriter()
                    .Write<uint8_t>(kind, value < 0 ? 2 : 1)
                    .Write<int32_t>(std::abs(value), parameter));
    }
    static bool LevelHint() { return Manager<HintMarks>()->All()[HintMarks::LevelUp].active; }
    // Puts the item at place 4, which is why the requests expected below carry a 4. The step lets
    // a form opened by the use appear.
    void Use(int item) {
        Fill({{4, item, 1}});
        ItemUse::Begin(4, 0);
        Step();
    }
    static Ref<CRoleAction> Figure() {
        return Resources::Make("Prefabs/Role", QZ::GameRootObj())->Get<CRoleAction>();
    }
};

// With Degree 1 a level of 300 counts as 290, still past the 255 of a byte. The million asked for
// Hp is cut to 290 x 1000 plus the 5 of PetAidMHp.
TEST_F(OwnPlayer, GrowsBeyondWhatAByteHolds) {
    Change(Degree, 1);
    Change(Lv, 189);
    EXPECT_FALSE(LevelHint());
    Change(Lv, 190);
    Change(Lv, 300);
    Change(PetAidMHp, 5);
    Change(Hp, 1'000'000);
    EXPECT_EQ(std::tuple(Me()->GetAttr(TrueLv), Me()->GetAttr(Atk), Me()->Hp, Me()->MaxSp()),
              std::tuple(290, 290, 290'005, 2900));
    Change(MaxHp, 70);
    Change(Sp, -5);
    EXPECT_EQ(std::tuple(Me()->Hp, Me()->Sp), std::tuple(70, 0));

    Change(AttrPot, 3);
    EXPECT_TRUE(LevelHint());
    Change(AttrPot, 2);
    EXPECT_FALSE(LevelHint());
}

TEST_F(OwnPlayer, IsToldOfALevelInEitherOrder) {
    Change(Lv, 10);
    // After this the level may already stand at 11, so the hint can't rest on the next message
    // bringing a different number.
    Receive(5, 18, PacketWriter().Write<int32_t>(kMyId).Write<uint8_t>(11));  // as all in the scene are
    Change(Lv, 11);
    EXPECT_TRUE(LevelHint());
}

TEST_F(OwnPlayer, LearnsASkillOnce) {
    Load(DataMgrs::SkillData, {COneSkillData{.ID = 900, .Key = 4}});
    // The second 2 changes nothing and 901 has no row in the table, so neither is told, and the
    // unknown skill must not end up in entry 0. Skill 900 is kept under its Key 4.
    for (const int level : {1, 2, 2}) Change(Skill, level, 900);
    Change(Skill, 1, 901);
    Change(SkillExp, 55, 900);
    EXPECT_THAT(Me()->SkillIDList, ElementsAre(900));
    EXPECT_EQ(std::tuple(Me()->Skill[4].Lv, Me()->Skill[4].Exp, Me()->Skill[0].Lv), std::tuple(2, 55, 0));
    EXPECT_THAT(Told(), ElementsAre("#80129#80201", "#80128#80205#80206#80127#802012"));
}

TEST_F(OwnPlayer, IsToldOfTimes) {
    // The mask is set by hand because the first 23, 119 message brings times but no kinds. Its
    // 1500 and 5 belong to the two kinds set here; the nines belong to others and must not show up
    // in the text.
    Me()->AttrAddPlusKind = 0x2000300;  // attack of a kind without an amount, and speed
    // Times are split at 60: 59 stays one number, 60 is told as 1 and 0, 90 as 1 and 30, and the
    // 125 of the changed body as 2 and 5.
    const struct {
        int type, kind;
        PacketText fields;
        std::string told;
    } cases[] = {
        {5, 14, Fields(1, 59), "#110001359#72263"},
        {5, 14, PacketWriter().Write<uint8_t>(1).Write<int32_t>(60), "#11000131#722640#72263"},
        {5, 17, PacketWriter().Write<uint8_t>(3, 1).Write<int32_t>(90).Write<uint8_t>(20),
         "2#12000541#7226430#72263"},
        {23, 119, PacketWriter().Write<uint8_t>(1).Write<uint16_t>(1500, 9, 9, 9, 5),
         "\n#73070+0: 1#721941#72196\n#73074+200: 5#72263"},
        {23, 119, PacketWriter().Write<uint8_t>(2).Write<int32_t>(0x300).Write<uint8_t>(0), "#73074 #73079"},
        {23, 207, PacketWriter().Write<uint8_t>(2).Write<uint16_t>(125), "#14001212#721965#72255"},
        {5, 25, PacketWriter().Write<uint8_t>(9).Write<uint16_t>(1500), "#730431#721941#72264"},
        {23, 57, Fields(42), "#1300405"},
    };
    for (const auto& [type, kind, fields, told] : cases) {
        Receive(type, kind, fields);
        EXPECT_THAT(Told(), ElementsAre(told));
    }
    Receive(23, 57, Fields(69));  // its text belongs to a form
    EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(OwnPlayer, AsksForItsChangedBodyOnlyOnLand) {
    const auto bodies = Manager<CChangeBodyManager>();
    Receive(23, 207, Fields(1, 3));  // kept for later
    Me()->isDoBathSpring = true;
    bodies->UnChangeBody();
    EXPECT_EQ(Sent(), Only(23, 114, 2));  // how long it lasts can be seen anywhere
    // A refusal in the bath must not use up the offer: the same call goes through below once the
    // flag is gone.
    bodies->Acquire_Yes();
    EXPECT_THAT(Sent(), IsEmpty());
    EXPECT_THAT(Told(), ElementsAre("#1400131"));
    Me()->isDoBathSpring = false;
    bodies->Acquire_Yes();
    EXPECT_EQ(Sent(), Only(23, 114, 3));
}

TEST_F(OwnPlayer, TellsOfEachChangeOfItsGold) {
    int told = 0;
    Cplayer::InfoChanged().Add(Callback::Do(Me().Get(), [&] { ++told; }));
    Receive(26, 4, PacketWriter().Write<int32_t>(300));
    EXPECT_EQ(told, 1);
}

TEST_F(OwnPlayer, SeesWhatItsEquipmentBrings) {
    // The comparison needs the attributes from before, so the copy is taken ahead of the changes.
    // The text then has a line for the gain of 5 and one for the loss of 30.
    Manager<CHumManage>()->TempAttr = *Me();
    Me()->EAtkEx += 5;
    Me()->EMHpEx -= 30;
    Me()->ShowFitEquipInfo(kEyeDye, E_EquipState::Equip);
    EXPECT_THAT(Told(), ElementsAre("[  ] #50023\n#80151#80159 5\n#80158#80156 #8016030"));
}

TEST_F(OwnPlayer, StaysForAnEventBeforeAStall) {
    Receive(20, 61);
    Me()->isVender = true;
    EXPECT_TRUE(gGameRuleFunc::IsForbidTrans());
    EXPECT_THAT(Told(), ElementsAre("#1200128"));
}

TEST_F(OwnPlayer, BottlesAndFoodKeepToTheirPlaces) {
    Fill({{2, kTea, 1}});
    // Place 2 gets 10 and then 5 more, which makes 15. Place 51 lies outside the bag and is passed
    // over. Of the bottle stores, place 3 goes to entry 1 and place 2 to entry 2, while place 5
    // has none.
    for (const auto [what, place, value] :
         {std::array{3, 2, 10}, {1, 2, 5}, {1, 51, 5}, {2, 3, 30}, {2, 2, 40}, {2, 5, 50}})
        Receive(23, 208, PacketWriter().Write<uint8_t>(what, place).Write<int32_t>(value));
    EXPECT_EQ(Me()->Thing[2]->Durable, 15);
    EXPECT_THAT(Me()->EMagicBottleSaveNum, ElementsAre(0, 30, 40));

    for (const auto [place, item] : {std::array<int, 2>{15, kFood}, {16, kFood}, {1, kSword}})
        Receive(23, 217, PacketWriter().Write<uint8_t>(1, place).Write<uint16_t>(item).Write<uint8_t>(2, 0));
    EXPECT_EQ(Me()->PicnicBoxSpace[1]->ID(), 0);
    // One bite is the player's and the other a pet's. The pet's is not told, yet place 15 is empty
    // after both.
    for (int bite = 0; bite < 2; ++bite)
        Receive(23, 217, PacketWriter().Write<uint8_t>(3, 15, bite).Write<uint16_t>(0, 8));
    EXPECT_THAT(Told(), ElementsAre("Me#401128"));  // there is no pet to feed
    EXPECT_EQ(Me()->PicnicBoxSpace[15]->ID(), 0);
}

TEST_F(OwnPlayer, HearsOfMaintenanceAndIsAskedForMusic) {
    Receive(5, 25, PacketWriter().Write<uint8_t>(10).WriteText({"Back\\nsoon"}));
    Step();
    EXPECT_TRUE(Shown("Form_maintain"));

    Sent();
    Receive(62, 59, Fields(2));
    for (const char* music : {"BGM", "BGM0011"}) {
        Settings::Set("7-Music", music);
        Receive(62, 59, Fields(2));
    }
    EXPECT_EQ(Sent(), Messages{Message(62, 61, PacketWriter().Write<int32_t>(11).WriteBytes({"BGM0011"}))});
}

TEST_F(OwnPlayer, MembersFollowTheNearestOneWhoIsSeen) {
    std::map<int, Ref<CRoleAction>> figures;
    for (const int id : {20, 21, 22}) {
        const auto other = Manager<CHumManage>()->OtherPlayers[id] = Record::Make<COtherPlayer>();
        other->SetID(id);
        if (id != 22) other->SetRole(figures[id] = Figure());
    }
    Me()->SetRole(Figure());
    Me()->m_TeamStatus = E_TeamStatus::Member;
    // 22 stands nearer in the row than 21 but has no figure to walk after, so the search goes on
    // to 21.
    Me()->Team = {.LeaderID = 20, .Partner = {{{}, {21}, {22}, {kMyId}}}};
    Me()->RefreshFollowTarget();
    EXPECT_EQ(Me()->Role()->FollowTarget().Get(), &figures[21]->Object());
    // As the first partner he has nobody between himself and the leader.
    Me()->Team.Partner[1].ID = kMyId;
    Me()->RefreshFollowTarget();
    EXPECT_EQ(Me()->Role()->FollowTarget().Get(), &figures[20]->Object());
}

TEST_F(OwnPlayer, AQuestionAboutAnItemEndsWithIt) {
    Me()->MarryId = 9;
    Use(kSigil);
    Sent();
    Tap("Form_WarningMsg/Btn_Confirm");
    EXPECT_EQ(Sent(), Only(23, 113, 4));

    Use(kMask);
    ItemUse::Begin(4, 0);  // nothing has happened so far
    EXPECT_EQ(Sent(), Only(23, 114, 1, 4));
    Receive(23, 207, Fields(1, 1));
    Use(kMask);
    EXPECT_TRUE(Shown("Form_WarningMsg"));
    // The item goes while its question is open. The form has to close by itself, or a late yes
    // would ask for the use of an empty place.
    Fill({});
    Step();
    EXPECT_FALSE(Shown("Form_WarningMsg"));
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(OwnPlayer, DyesFromThePresentColourAndOnlyWithTheDye) {
    // The eyes are the middle three digits of the second number: red 9, green 1 and blue 6.
    Me()->SetColors(444'444'444, 444'916'444);
    Use(kEyeDye);
    Sent();
    // The same colour is worth no dye, also when it comes back after others.
    for (const char* button :
         {"Btn_determine", "Color_B/Btn_ToL", "Color_B/Btn_ToR", "Btn_determine", "Color_R/Btn_ToR",
          "Color_R/Btn_ToL", "Color_G/Btn_ToL", "Color_B/Btn_ToR", "Color_B/Btn_ToR", "Btn_determine"})
        Tap(button);
    EXPECT_EQ(Sent(), Only(23, 38, 4, 8, 1, 7));
    ItemUse::Begin(4, 0);  // nothing has happened so far
    Step();
    EXPECT_FALSE(Shown("Btn_determine"));

    Use(kEyeDye);
    // Another item now lies at place 4. The form has to look at what is there, or it would spend
    // the bun.
    Fill({{4, kBun, 1}});
    for (const char* button : {"Color_R/Btn_ToL", "Btn_determine"}) Tap(button);
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(OwnPlayer, AsksForANameOnceAndMayTryAnother) {
    Sent();
    Use(kRename);
    EXPECT_EQ(Sent(), Only(23, 181, 4));
    Receive(23, 179);
    Step();
    Type("Label_NewName", "一二三四五6");
    Receive(23, 179);  // he has used it twice
    Tap("Form_ChangeName/Btn_Confirm");
    EXPECT_THAT(Told(), ElementsAre("#1500048"));

    Tap("Form_ChangeName/Btn_Cancel");
    Receive(23, 179);
    Type("Label_NewName", "😀");  // can't be sent
    Tap("Form_ChangeName/Btn_Confirm");
    EXPECT_THAT(Told(), ElementsAre("#50021"));
    EXPECT_THAT(Sent(), IsEmpty());

    // Dropping the character that can't be sent would leave a valid name, so the whole name is
    // refused instead. The lone one before left nothing at all, which has a message of its own.
    Type("Label_NewName", "Bo😀");
    Tap("Form_ChangeName/Btn_Confirm");
    EXPECT_THAT(Told(), ElementsAre("#90277"));
    EXPECT_THAT(Sent(), IsEmpty()) << "nobody chose to be Bo";

    Tap("Form_ChangeName/Btn_Cancel");
    Receive(23, 179);
    Type("Label_NewName", "Bo");
    const auto request = Message(10, 5, PacketWriter().Write<int32_t>(4).WriteBytes({"Bo"}));
    // The second tap finds a request under way and sends nothing. The answer 1 is a refusal and
    // frees the form for another try; 0 is success and closes it.
    for (const int answer : {1, 0}) {
        for (int i = 0; i < 2; ++i) Tap("Form_ChangeName/Btn_Confirm");
        EXPECT_EQ(Sent(), Messages{request});
        Receive(10, 7, Fields(answer));
    }
    EXPECT_THAT(Told(), ElementsAre("#50040", "#50092"));
    EXPECT_FALSE(Shown("Form_ChangeName"));

    Manager<CHumManage>()->OtherPlayersNameList[20] = GivenName("Ann");
    Receive(10, 6, PacketWriter().Write<int32_t>(20).WriteText({"Anna"}));
    EXPECT_EQ(Manager<CHumManage>()->NameFindID("Anna"), 20);
}

TEST_F(OwnPlayer, TakesANewLook) {
    Use(kMirror);
    // The place is locked while the form is open, and line for line the request below relies on
    // the item still being there.
    EXPECT_FALSE(CThingManage::CheckFree(4));
    Sent();
    // Two steps up take the red of the hair from 4 to 6, and one step down takes the blue of the
    // eyes from 4 to 3. The other digits are sent as they were.
    for (const char* button : {"Item_13", "STEP_1/Btn_Next", "Btn_AddColorR", "Btn_AddColorR", "Check_Eye",
                               "Btn_DecColorB", "Btn_Ok"}) {
        Tap(button);
        Step();
    }
    EXPECT_EQ(
        Sent(),
        Messages{Message(
            10, 6, PacketWriter().Write<uint8_t>(3, 0, 3, 0).Write<int32_t>(444'644'444, 444'443'444))});
    EXPECT_FALSE(CThingManage::CheckFree(4)) << "another one would change nothing";

    // A later dye leaves the other new colours alone.
    Receive(
        10, 8,
        PacketWriter().Write<int32_t>(kMyId).Write<uint8_t>(3, 3).Write<int32_t>(444'644'444, 444'443'444));
    // This message carries the first colour number alone, so the eyes, which sit in the second,
    // must keep their 443.
    Receive(23, 53, PacketWriter().Write<int32_t>(kMyId, 444'111'444));
    EXPECT_EQ(std::tuple(Me()->Sex, Me()->HeadStyle, Me()->PlayerPallet.Text(rPallet::Eye)),
              std::tuple(3, 3, "443"));
}

}  // namespace
