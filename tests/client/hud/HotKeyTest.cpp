/*
 * Drives the hot key bar from outside: server records come in, keys are tapped or dragged, and the
 * tests compare what lies on the keys, what was sent and what the player was told. SetUp first
 * fills the data tables and the bag, then opens the bar. Sent() and Told() hand over what has
 * gathered since they were last asked, so a bare call throws away the traffic of earlier steps.
 * What needs a target waits in the bar's Use until someone is clicked.
 */
#include <gmock/gmock.h>

#include "client/actions/CFollowNpc.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/ui/CBlackMask.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/chars/Cplayer.h"
#include "client/craftforms/services/CUI_RepairForm.h"
#include "client/fight/CJoinFightManager.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/items/CThing.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Collider.h"
#include "engine/widgets/Anchor.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

using Bar = CUI_HotKeyForm;
using enum E_HotKeyKind;
constexpr uint16_t kTea = 301, kSoup = 302, kSword = 303, kPresent = 304, kHeal = 19001, kFire = 19002,
                   kLick = 19003;

class HotKeys : public GameTest {
protected:
    void SetUp() override {
        // Tea and soup differ in SpecialAbility: a tap on tea waits for a target, while soup is
        // used at once. The sword and the present are there to be refused.
        DataMgrs::ItemData->Load(FileOf<COneItemData>({
            {.Name = Big5("Tea"),
             .ID = kTea,
             .Attribute = {25, 26},
             .Value = {150, 120},
             .FitType = 8,
             .SpecialAbility = 118},
            {.Name = Big5("Soup"), .ID = kSoup, .Attribute = {25, 0}, .Value = {110, 0}, .FitType = 8},
            {.Name = Big5("Sword"), .Kind = 2, .ID = kSword, .FitType = 3},
            {.Name = Big5("Present"), .Kind = 17, .ID = kPresent, .PresentID = kTea},
        }));
        // Key is the index into the player's Skill array, so fire becomes usable once Skill[41].Lv
        // is 1. Heal costs 5 Sp, and exactly 5 are enough.
        DataMgrs::SkillData->Load(FileOf<COneSkillData>({
            {.ID = kHeal, .ReduceSP = 5, .FightWay = 7, .Key = 40},
            {.ID = kFire, .FightWay = 1, .Key = 41},
            {.ID = kLick, .FightWay = 1, .Key = 42},
        }));
        DataMgrs::NpcData->Load(FileOf<COneNpcData>({{.ID = 77, .Skill = {0, kLick}}}));
        Me()->Thing[3]->AddItem(kTea, 2, {});
        Me()->Thing[4]->AddItem(kSoup, 1, {});
        Me()->Thing[5]->AddItem(kSword, 1, {});
        Me()->Thing[6]->AddItem(kPresent, 1, {});
        Form<Bar>()->Appear();
    }

    // One key as it travels in both directions: a byte of kind, two bytes of id, then a byte each
    // for page and key, five in all. Pages and keys count from 1.
    static PacketText Record(int kind, int id, int page, int key) {
        return PacketWriter().Write<uint8_t>(kind).Write<uint16_t>(id).Write<uint8_t>(page, key);
    }
    static std::string Change(E_HotKeyKind kind, int id, int page, int key) {
        return (PacketText{"\x28\x01"} + Record(static_cast<int>(kind), id, page, key)).bytes;
    }
    static std::string Key(int key) { return "HotKey_" + std::to_string(key); }
    // Reads only the page on show and gives 0 for an empty key. Kinds are not compared here.
    static std::vector<int> Content() {
        std::vector<int> ids;
        for (int key = 1; key <= Bar::kKeys; ++key) ids.push_back(Form<Bar>()->GetHotKeyAry(key).ID);
        return ids;
    }
    using Ids = std::vector<int>;
};

TEST_F(HotKeys, ShowWhatTheServerKeeps) {
    // Tea and heal land on keys 2 and 6 of page 1. The record of kind 0 and the unknown item 999
    // leave their keys at 0, fire waits on page 3, and the two bytes at the end, too few for a
    // record, change nothing.
    Receive(40, 1,
            Record(1, kTea, 1, 2) + Record(2, kHeal, 1, 6) + Record(0, 9, 1, 1) + Record(1, 999, 1, 3) +
                Record(2, kFire, 3, 1) + PacketText{"\1\2"});
    EXPECT_EQ(Content(), (Ids{0, kTea, 0, 0, 0, kHeal}));
    // Going up from page 1 shows what was stored for page 3, so the pages run in a circle.
    Click<Bar>("btn_changeup");
    EXPECT_EQ(Content(), (Ids{kFire, 0, 0, 0, 0, 0}));
    Click<Bar>("btn_changedown");
    EXPECT_EQ(Content().at(1), kTea);

    Logged logged;
    // Page 4 does not exist and ends the reading of this packet: the fire before it is kept, but
    // the one meant for key 2 after it is not, so tea stays there. Key 200 in the next packet
    // accounts for the second logged line.
    Receive(40, 1, Record(2, kFire, 1, 1) + Record(2, kFire, 4, 1) + Record(2, kFire, 1, 2));
    Receive(40, 1, Record(2, kFire, 1, 200));
    EXPECT_EQ(logged.lines.size(), 2u);
    EXPECT_EQ(Content(), (Ids{kFire, kTea, 0, 0, 0, kHeal}));
}

TEST_F(HotKeys, TakeOnlyWhatCanLieThere) {
    EXPECT_TRUE(Form<Bar>()->SetHotKey({kTea, HotKey_Item}, 2));
    EXPECT_EQ(Sent(), Messages{Change(HotKey_Item, kTea, 1, 2)});
    EXPECT_EQ(Told(), Messages{"#20327"});
    EXPECT_EQ(Form<Bar>()->GetEmptyHotKeyIndex(), 1);
    for (const uint16_t item : {kSword, kPresent}) {
        EXPECT_FALSE(Form<Bar>()->SetHotKey({item, HotKey_Item}, 2));
        EXPECT_EQ(Told(), Messages{"#40332"});
    }
    EXPECT_FALSE(Form<Bar>()->SetHotKey({999, HotKey_Item}, 2));  // not in the bag
    EXPECT_FALSE(Form<Bar>()->SetHotKey({kTea, HotKey_Item}, 7));
    EXPECT_FALSE(Form<Bar>()->SetHotKey({kTea, HotKey_Item}));  // no key is chosen
    EXPECT_EQ(Content(), (Ids{0, kTea, 0, 0, 0, 0}));

    // The first skill of another look stands for that of the player's own.
    Me()->Sex = gRoleConst::Role_Girl;
    Form<Bar>()->SetHotKey({12049, HotKey_Skill}, 3);
    EXPECT_EQ(Content().at(2), CSkillDataManager::FindRoleFirstSkill(Me()->Sex, Me()->HeadStyle));
}

TEST_F(HotKeys, AreMovedWithTheFinger) {
    Receive(40, 1, Record(1, kTea, 1, 2) + Record(2, kHeal, 1, 5));
    Drag(Key(2), Key(5));
    EXPECT_EQ(Content(), (Ids{0, kHeal, 0, 0, kTea, 0}));
    // A drop on a taken key swaps the two. Both places are first emptied on the server and only
    // then filled, in just this order.
    EXPECT_EQ(Sent(), (Messages{Change(HotKey_None, 0, 1, 2), Change(HotKey_None, 0, 1, 5),
                                Change(HotKey_Item, kTea, 1, 5), Change(HotKey_Skill, kHeal, 1, 2)}));
    EXPECT_EQ(Told(), (Messages{"#20327", "#20327"}));
    Drag(Key(1), Key(2));          // nothing lies there
    Drag(Key(2), "btn_changeup");  // on another part of the bar
    EXPECT_EQ(Content(), (Ids{0, kHeal, 0, 0, kTea, 0}));
    Drag(Key(2), "0,125");
    EXPECT_EQ(Content(), (Ids{0, 0, 0, 0, kTea, 0}));
    // The single message also proves that the two drags without effect sent nothing. Clearing a
    // key is a record of kind HotKey_None with id 0.
    EXPECT_EQ(Sent(), Messages{Change(HotKey_None, 0, 1, 2)});
}

TEST_F(HotKeys, StandWhereTheyStoodWhenAFightEndsInAnotherScene) {
    const auto place = [] { return Find("Form_HotKey/Widget")->Get<Anchor>()->bottom.offset; };
    const int usual = place();
    Form<Bar>()->ChangeToFightBottomUI(60);
    EXPECT_EQ(place(), usual + 60);
    // The bar is lost while it is still raised by 60, and the new one starts at its usual place.
    // If the return took the 60 off again, it would end at usual - 60.
    Destroy(Form<Bar>()->FShowObj());
    Step();
    Form<Bar>()->Appear();
    Form<Bar>()->ReturnToDefaultParent();
    EXPECT_EQ(place(), usual);
}

TEST_F(HotKeys, StayDarkUntilTheLastShadeIsGone) {
    const auto lies = [] { return Form<Bar>()->FShowObj()->Get<Panel>()->Depth(); };
    Form<CBlackMask>()->Appear();
    Form<CUI_WarningMsgForm>()->Appear();
    Step();
    EXPECT_LT(lies(), 0);
    // Two shades lie over the bar, so closing one must not lift it: the mask still holds it below
    // 0.
    Form<CUI_WarningMsgForm>()->Disappear();
    EXPECT_LT(lies(), 0);
    Form<CBlackMask>()->Disappear();
    EXPECT_EQ(lies(), Layer::HotKeys);

    const auto backdrop = Resources::Make("Prefabs/BlackMask", QZ::GameRootObj());  // of a maze
    backdrop->GetBelow<Collider>()->SetEnabled(false);
    Step(2);
    EXPECT_EQ(lies(), Layer::HotKeys);
}

TEST_F(HotKeys, LoseWhatIsUsedUp) {
    Receive(40, 1, Record(1, kTea, 1, 1) + Record(1, kSoup, 1, 2));
    Me()->Thing[3]->DelItem(1);
    Step();
    EXPECT_EQ(Content().at(0), kTea);
    Me()->Thing[3]->DelItem(1);
    for (int i = 0; i < 2; ++i) Step();
    EXPECT_EQ(Content(), (Ids{0, kSoup, 0, 0, 0, 0}));
    // Soup is still in bag slot 4, so its key is emptied by the end of the forms and not for want
    // of soup.
    UIHandle::EndForms({});  // as at a logout
    EXPECT_EQ(Content(), (Ids{0, 0, 0, 0, 0, 0}));
}

TEST_F(HotKeys, TakeTheNextPileWhileTheLastPieceIsOnItsWay) {
    Me()->Thing[9]->AddItem(kSoup, 1, {});
    Receive(40, 1, Record(1, kSoup, 1, 1));
    Sent();
    // No answer comes from the server, so slots 4 and 9 still show one soup each. The bar must
    // remember what it has asked for: the third tap finds no free pile and sends nothing.
    for (int i = 0; i < 3; ++i) Tap(Key(1));
    const auto use = [](int slot) { return Message(23, 15, PacketWriter().Write<uint8_t>(slot, 1, 0, 0)); };
    EXPECT_EQ(Sent(), (Messages{use(4), use(9)}));
}

TEST_F(HotKeys, TellWhoCanDoASkill) {
    const auto can = [](uint16_t skill) { return Form<Bar>()->IsCanUse({skill, HotKey_Skill}); };
    EXPECT_TRUE(can(10001));
    EXPECT_TRUE(can(15003));
    EXPECT_FALSE(can(kFire));
    EXPECT_FALSE(can(kLick));
    Me()->Skill[41].Lv = 1;
    EXPECT_TRUE(can(kFire));
    const auto pet = Me()->aryFollowNpc[2] = Record::Make<CFollowNpc>();
    pet->ID = 77;
    pet->Used = true;
    EXPECT_TRUE(can(kLick));
}

TEST_F(HotKeys, AreBrightAgainWhenAFightEndsWithThePetsTurn) {
    const auto isGrey = [] { return Find(Key(1))->Get<Sprite>()->Picture().ends_with("_g"); };
    Me()->Skill[41].Lv = 1;
    Receive(40, 1, Record(static_cast<int>(HotKey_Skill), kFire, 1, 1));
    Me()->SetWar_Style(E_WarType::War_Server);
    Form<Bar>()->ShowHotImg(2);
    EXPECT_TRUE(isGrey());
    // Leaving the fight must brighten the key, and the next fight must not bring back the grey of
    // the last one.
    for (const auto style : {E_WarType::War_None, E_WarType::War_Server}) {
        Me()->SetWar_Style(style);
        Step();
        EXPECT_FALSE(isGrey());
    }
}

TEST_F(HotKeys, AreGreyInAFightForAFirstSkillThatIsRefusedThere) {
    constexpr THotKey kFirst{gSkillConst::FirstSkill, HotKey_Skill};
    EXPECT_TRUE(Form<Bar>()->IsCanUse(kFirst));
    Me()->SetWar_Style(E_WarType::War_Server);  // without the clothes that it needs
    EXPECT_FALSE(Form<Bar>()->IsCanUse(kFirst));
}

TEST_F(HotKeys, TellFirstThatNothingWorksInThisScene) {
    Receive(40, 1, Record(2, kFire, 1, 1));
    // Fire is not learned, so two refusals apply in scene 10701, and the one about the scene wins.
    // In scene 101 only the missing skill, #80122, is left to tell.
    for (const int scene : {10701, 101}) {
        Me()->SetSceneNum(scene);
        Tap(Key(1));
        EXPECT_EQ(Told(), std::vector<std::string>{scene == 10701 ? "#40097" : "#80122"});
    }
}

TEST_F(HotKeys, MedicineWaitsForItsPatient) {
    Receive(40, 1, Record(1, kTea, 1, 1));
    Me()->SetMaxHp(100);
    Me()->Hp = 100;
    Me()->SetMaxSp(50);
    Me()->Sp = 50;
    HotKeyUse& use = Form<Bar>()->Use;
    use.ClickPlayer();  // nothing waits
    Tap(Key(1));
    EXPECT_TRUE(use.Choosing());
    EXPECT_TRUE(Shown("Select_1"));
    EXPECT_EQ(Told(), Messages{"#80617#80619"});
    use.ClickPlayer();
    // A refusal does not end the waiting, so the next click can succeed without another tap on the
    // key.
    EXPECT_EQ(Told(), Messages{"#80601"});  // in the best of health
    Me()->Sp = 49;
    use.ClickPlayer();
    EXPECT_EQ(Told(), Messages{"#1300150 Tea"});
    EXPECT_FALSE(use.Choosing());
    Step();
    EXPECT_FALSE(Shown("Select_1"));
    // The message for a use with a target. The target byte is 2 for the player, with zeros for the
    // pet, and 4 for a follower, whose m_byIndex and ID then follow.
    const auto used = [](E_HotKeyKind kind, int id, int target, int pet, int petId) {
        return (PacketText{"\x17\x14"} + PacketWriter()
                                             .Write<uint8_t>(kind)
                                             .Write<uint16_t>(id)
                                             .Write<uint8_t>(0, target, pet)
                                             .Write<int32_t>(petId))
            .bytes;
    };
    EXPECT_EQ(Sent(), Messages{used(HotKey_Item, kTea, 2, 0, 0)});

    const auto pet = Me()->aryFollowNpc[2] = Record::Make<CFollowNpc>();
    pet->m_byIndex = 2;
    pet->ID = 77;
    pet->m_iMaxHP = 10;
    Tap(Key(1));
    use.ClickFollowNpc(pet);
    EXPECT_EQ(Sent(), Messages{used(HotKey_Item, kTea, 4, 2, 77)});
    Tap(Key(1));
    // The last taps have told things that nobody has read. They are cleared so that Told() shows
    // just what ReturnHotState(true) says; with false it says nothing.
    Manager<CFlyMsgManager>()->OnLogoutClear();
    use.ReturnHotState(true);  // the map was tapped
    EXPECT_EQ(Told(), Messages{"#1700010"});
    EXPECT_FALSE(use.Choosing());
}

TEST_F(HotKeys, NothingWaitsForAPatientWhoseTimeIsOver) {
    // Each change must end the waiting and yet leave tea on key 1 of the page on show, because the
    // next round taps it again. So the pages and the drag go there and back, and the change that
    // empties the bag's tea slot comes last.
    const std::function<void()> changes[] = {
        [&] {
            for (const auto style : {E_WarType::War_Server, E_WarType::War_None}) {
                Me()->SetWar_Style(style);
                Step();
            }
        },
        [&] {  // on another map the bar is a new one
            Destroy(Form<Bar>()->FShowObj());
            Step();
            Form<Bar>()->Appear();
        },
        // The mark would be on something else.
        [&] { Tap(Key(2)); },
        [&] { Tap("btn_changedown"), Tap("btn_changeup"); },
        [&] { Drag(Key(1), Key(2)), Drag(Key(2), Key(1)), Sent(); },
        [&] {
            Me()->Thing[3]->Clear();
            Form<Bar>()->Use.ClickPlayer();
            EXPECT_EQ(Told(), Messages{"#1700010"});
        },
    };
    Me()->SetMaxHp(100);  // he could use it
    Receive(40, 1, Record(1, kTea, 1, 1) + Record(2, kFire, 1, 2));
    for (const auto& change : changes) {
        Tap(Key(1));
        EXPECT_TRUE(Form<Bar>()->Use.Choosing());
        Told();
        change();
        EXPECT_FALSE(Form<Bar>()->Use.Choosing());
    }
    EXPECT_EQ(Sent(), Messages{});
}

TEST_F(HotKeys, TheBackKeyFirstLetsGoOfWhatIsDraggedOrWaitsForATap) {
    Receive(40, 1, Record(1, kTea, 1, 1));
    Manager<CJoinFightManager>()->SetGuest();
    Tap(Key(1));
    Told();
    Wait(1);
    Press(Key(1));
    Move("0,100");
    // Back takes one thing at a time: first the drag, so that the release off the bar clears no
    // key, then the waiting tea, and only then comes the question.
    Back();
    Release();
    EXPECT_EQ(Content().at(0), kTea);  // and not thrown off the bar
    EXPECT_TRUE(Form<Bar>()->Use.Choosing());
    Back();
    EXPECT_EQ(Told(), (Messages{"#1700007", "#1700010"}));
    EXPECT_FALSE(Shown("Form_WarningMsg"));
    Back();
    EXPECT_TRUE(Shown("Form_WarningMsg"));  // whether to leave the game
}

TEST_F(HotKeys, LoseOnlyWhatTheirTemplateLacks) {
    WithoutEachPart("Form/Form_HotKey", [&] {
        Form<Bar>()->Appear();
        Receive(40, 1, Record(1, kTea, 1, 1) + Record(2, kHeal, 1, 6));
        Form<Bar>()->NextHotPage();
        Form<Bar>()->PreHotPage();
        Form<Bar>()->ChangeToFightBottomUI(10);
        EXPECT_EQ(Content(), (Ids{kTea, 0, 0, 0, 0, kHeal}));
    });
}

TEST_F(HotKeys, UseThingsAtOnceOrTellWhyNot) {
    Receive(40, 1, Record(1, kSoup, 1, 1) + Record(2, kFire, 1, 2) + Record(2, kHeal, 1, 3));
    Tap(Key(6));  // empty
    EXPECT_EQ(Told(), Messages{});
    Tap(Key(1));
    // The length is given because the message ends in two zero bytes, at which a plain C string
    // would stop.
    EXPECT_EQ(Sent(), (Messages{{"\x17\x0F\x04\x01\0\0", 6}}));
    // The refusals come in a fixed order: the skill is not learned, it belongs in a fight, there
    // is too little Sp. Each step below removes one reason.
    Tap(Key(2));
    EXPECT_EQ(Told(), Messages{"#80122"});
    Me()->Skill[40].Lv = Me()->Skill[41].Lv = 1;
    Tap(Key(2));
    EXPECT_EQ(Told(), Messages{"#40094"});  // for fights
    Tap(Key(3));
    EXPECT_EQ(Told(), Messages{"#40032"});  // no strength left
    Me()->Sp = 5;
    Tap(Key(3));
    EXPECT_TRUE(Form<Bar>()->Use.Choosing());
    EXPECT_EQ(Told(), Messages{"#80617#80619"});
    Form<Bar>()->Use.ReturnHotState(false);
    Me()->isVender = true;
    Tap(Key(1));
    EXPECT_EQ(Told(), Messages{"#90241"});
}

TEST_F(HotKeys, DoWhatTheBagDoesOrTellWhyNot) {
    constexpr uint16_t kWhetstone = 305, kMap = 34004, kFirework = 34251, kBubble = 34378;
    // Puts two pieces of the item into slot 7 and lays it on key 1, then drops the traffic this
    // caused, so that the checks see only the tap.
    const auto tap = [&](uint16_t item, uint8_t ability) {
        Load(DataMgrs::ItemData, {COneItemData{.ID = item, .FitType = 7, .SpecialAbility = ability}});
        Me()->Thing[7]->Refill(item, 2, {});
        EXPECT_TRUE(Form<Bar>()->SetHotKey({item, HotKey_Item}, 1));
        Told();
        Sent();
        Tap(Key(1));
    };
    tap(kWhetstone, 130);
    EXPECT_TRUE(Form<CUI_RepairForm>()->Visible());
    Form<CUI_RepairForm>()->Disappear();
    tap(kMap, 0);
    EXPECT_EQ(Sent(), Messages{Message(23, 15, PacketWriter().Write<uint8_t>(7, 1, 0, 0))});
    for (const uint16_t item : {kFirework, kBubble}) {
        tap(item, 0);
        EXPECT_EQ(Told(), Messages{"#20365"}) << item;
    }
    // The bubble still lies on key 1, and being busy is now told instead of its own #20365.
    Me()->Thing[7]->isUseBone = true;  // busy
    Tap(Key(1));
    EXPECT_EQ(Told(), Messages{"#72289"});
}

}  // namespace
