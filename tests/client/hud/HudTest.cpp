// What needs the whole game behind it.
#include <functional>

#include "client/base/data/CItemDataManager.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/chars/Cplayer.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/hud/system/CUI_SystemForm.h"
#include "client/items/CThing.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "client/shop/mall/CUI_Shop.h"
#include "client/social/team/CUI_GroupForm.h"
#include "engine/draw/Panel.h"
#include "engine/resource/Settings.h"
#include "tests/client/fixtures/GameTest.h"

using Hud = GameTest;

TEST_F(Hud, AMaintenanceNoticeExplainsOnlyTheLossThatItAnnounces) {
    // In each case the notice arrives first, then the step runs, and then the line is cut. Only a
    // notice that is still open takes the place of the warning.
    const struct {
        const char* what;
        std::function<void()> then;
        bool isWarned;
    } cases[] = {
        {"the notice shows", [] {}, false},
        {"it was closed", [&] { Tap("Form_maintain/Btn_Sliced"); }, true},
        {"it was for an earlier login", [&] { LogOut(); }, true},
    };
    for (const auto& [what, then, isWarned] : cases) {
        // Starts each case afresh, since the one before ended with its line cut.
        LogOut();
        Receive(5, 25, PacketWriter().Write<uint8_t>(10).WriteText({"Soon"}));
        Step();
        EXPECT_TRUE(Shown("Form_maintain")) << what;
        then();
        CutLine();
        EXPECT_EQ(Shown("Form_WarningMsg"), isWarned) << what;
        Form<CUI_WarningMsgForm>()->Disappear();
    }
}

TEST_F(Hud, WhoHasAnotherBodySpeaksWithHisOwnFace) {
    Me()->OldSex = 3;
    Me()->Sex = 0;
    Me()->BodyOffId = 35145;
    Form<TSe_TalkMsgFormPlus>()->showMsg(Callback(), "Hello", Me(), true);
    // The face itself is not looked at: it is enough that its atlas has been asked for. Sex and
    // OldSex differ, so a wrong choice between them can show in the name.
    EXPECT_TRUE(Manager<CDownloadManager>()->FindOneInDownloadSystem("Atlas_Role_4600"));
}

TEST_F(Hud, WhoAsksTwiceDoesntSpeakTheNextQuestion) {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    const Callback answer = Callback::Do(box.Get(), [] {});
    for (int time = 0; time < 2; ++time) {
        // The speaker is set before each question, but bNoRepeat drops the second one. The speaker
        // set for it must be dropped too, or he would be left over for the question about the
        // card.
        box->SetTalkingHuman(Me(), true);
        box->showMsg(answer, answer, "Ride with me?", /*bNoRepeat=*/true);
    }
    EXPECT_TRUE(Shown("Face_Player"));
    box->showMsg(answer, answer, "Draw a card?", true);
    // One click is enough to reach the card question, because the repeated one was never queued.
    box->OnClickBtn_OK();
    EXPECT_FALSE(Shown("Face_Player"));
}

TEST_F(Hud, WhoSpeaksOnTheMapDoesntAskWhatAFightAsks) {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    const Callback answer = Callback::Do(box.Get(), [] {});
    // This line is still open when the fight starts. It has to make way for the fight's question,
    // stay hidden after that is answered, and return with its face once the fight is over.
    box->showMsg(answer, "Hello", Me(), true);
    Me()->SetWar_Style(E_WarType::War_Server);
    Step();
    box->showMsg(answer, answer, "Will you lead?", false);
    EXPECT_FALSE(Shown("Face_Player"));
    box->OnClickBtn_OK();
    EXPECT_FALSE(Shown("se_TalkMsgFormPlus")) << "or his line's sound would be heard in the fight";
    Me()->SetWar_Style(E_WarType::War_None);
    Step();
    EXPECT_TRUE(Shown("Face_Player"));
}

TEST_F(Hud, OnlyTheMainScreensButtonCountsAsTheDaysVisitToTheShop) {
    const auto visited = [] { return Settings::GetInt("ShopHint7") != 0; };
    ShowMainScreen();
    // Opened by code and not by the button, so the visit must not be noted.
    Form<CUI_Shop>()->Appear();
    Step();
    EXPECT_FALSE(visited());
    Form<CUI_Shop>()->Disappear();
    Tap("Btn_BackGround_1/Btn_9");
    EXPECT_TRUE(visited());
}

TEST_F(Hud, AnnouncementsCoverNeitherATitleNorTheHotKeys) {
    // Where a panel clips its content, the clip area is what can be seen, so it is measured
    // instead of the widget's own size.
    const auto onScreen = [](std::string_view path) {
        const auto object = Find(path);
        const auto panel = object->Get<Panel>();
        return Around(object->ToWorld(), panel ? panel->ClipRect() : object->Get<Widget>()->LocalRect());
    };
    const auto screen = ShowMainScreen();
    Form<CUI_HotKeyForm>()->Appear();
    for (const char* strip : {"MarqueeMsgParent", "MarqueeMsgParentForFight"}) {
        screen->Find(strip)->SetActive(true);
        Step(2);
        // Taken with the hot keys on show but without the system window, whose closing must bring
        // the strip back to exactly this place.
        const Rect before = onScreen(strip);
        Form<CUI_SystemForm>()->Appear();
        Step(2);
        for (const char* covered : {"Form_System/@系统", "Form_System/Btn_BGM", "Bg_HotKey"})
            EXPECT_FALSE(onScreen(strip).Overlaps(onScreen(covered))) << strip << " over " << covered;
        Form<CUI_SystemForm>()->Disappear();
        Step(2);
        EXPECT_EQ(onScreen(strip), before);
    }

    // A fight's menu lies at the lower edge, but behind the bag.
    QZ::InstanceGameObject("MainFight", QZ::FormRoot())->Find("Panel_Shift")->SetPosition({0, -76});
    Form<CUI_ItemForm>()->Appear();
    Step(2);
    EXPECT_FALSE(onScreen("MarqueeMsgParentForFight").Overlaps(onScreen("Form_Equipment/Items/1")));
}

TEST_F(Hud, TheSignOfMusicThatIsOnItsWayCoversNoWindow) {
    const auto depth = [](std::string_view path) { return Find(path)->Get<Panel>()->FullDepth(); };
    Form<CUI_ItemForm>()->Appear();
    QZ::PlayBGM("BGM0099");
    EXPECT_LT(depth("ProgressBar_NowLoading"), depth("Form_Equipment"));
    // The same sign serves both: music alone leaves it behind the windows, while a payment lifts
    // it above them.
    Manager<CLoadingAnimManager>()->NeedShowLoadAdd(std::string("a payment"));
    EXPECT_GT(depth("ProgressBar_NowLoading"), depth("Form_Equipment"));
}

class Late final : public CBaseForm {
    std::string MyObjName() const override { return "Form_Late"; }
    void OnCreateDo() override {}
};

TEST_F(Hud, ADoubleTapOpensAWindowAlsoWhenThatDoesNotCoverTheButton) {
    const std::string button = "Btn_BackGround_1/Btn_9";
    ShowMainScreen();
    const Ref<CBaseForm> isLate = Form<Late>(), isSmall = Form<CUI_GroupForm>();
    for (const auto& form : {isLate, isSmall}) {
        // Set replaces what the button did before, so one button can open both windows in turn.
        Find(button)->Get<Button>()->onClick.Set(Callback::To(form, &CBaseForm::TriggerAppear));
        Tap(button);
        // TriggerAppear closes a window that is open, so a second quick tap would undo the first
        // if it counted. After Wait(1) a tap is a new one and does close it.
        Tap(button);
        EXPECT_TRUE(form->Visible());
        Wait(1);
        Tap(button);
        EXPECT_FALSE(form->Visible());
        Wait(1);
    }
}

TEST_F(Hud, ADoubleTapOpensEachBottleOnce) {
    constexpr uint16_t kBottle = 401;
    Load(DataMgrs::ItemData,
         {COneItemData{.ID = kBottle, .Attribute = {25}, .Value = {200}, .SpecialAbility = 151}});
    Me()->Thing[1]->AddItem(kBottle, 1, {});
    Me()->SetMaxHp(100), Me()->Hp = 60;
    ShowMainScreen();
    Step();
    Sent();
    // Both fingers are down before either is lifted, so two clicks fall on a single bottle before
    // any answer from the server.
    for (const int finger : {0, 1}) Press("Btn_Restore", finger);
    for (const int finger : {0, 1}) Release(finger);
    EXPECT_EQ(Sent().size(), 1u);
}

TEST_F(Hud, TheForumIsHiddenAsSoonAsTheServerSaysSo) {
    ShowMainScreen();
    Step();
    EXPECT_TRUE(Shown("Btn_Firum"));
    Tap("Btn_Firum");
    EXPECT_THAT(Told(), testing::ElementsAre("#1700011"));  // nobody has set an address
    // The order comes without a body, and after one Step the button must be gone although the main
    // screen stays open.
    Receive(35, 22);
    Step();
    EXPECT_FALSE(Shown("Btn_Firum"));
}
