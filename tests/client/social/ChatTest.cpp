#include "client/base/types/gString.h"
#include "client/items/TEquip.h"
#include "client/social/chat/CUI_ChatMsgForm.h"
#include "client/social/chat/CUI_NewChatMsgForm.h"
#include "client/social/chat/ChatBuffer.h"
#include "client/social/chat/ChatText.h"
#include "client/social/friends/CFriendManager.h"
#include "client/social/friends/CUI_FriendForm.h"
#include "engine/app/App.h"
#include "engine/draw/Panel.h"
#include "engine/input/Input.h"
#include "engine/resource/Resources.h"
#include "engine/text/Label.h"
#include "engine/text/TextList.h"
#include "engine/widgets/TextInput.h"
#include "tests/client/social/SocialTest.h"

namespace {

class Chat : public SocialTest {
protected:
    Chat() {
        Meet(11);
        Form<CUI_NewChatMsgForm>()->Appear();
        Step();
    }
    static PacketText Utf16(std::u16string_view text) {
        PacketWriter out;
        for (const char16_t unit : text) out.Write<uint16_t>(static_cast<int>(unit));
        return out;
    }
    static std::string Last() { return FormatChatLine(Manager<ChatBuffer>()->ChatListBuff().back(), false); }
    static Ref<TextInput> Bar() {
        return Find(Manager<CUI_ChatMsgForm>()->SendChannel == E_ChatChannel::Private ? "InputBar2/Input_Chat"
                                                                                      : "InputBar/Input_Chat")
            ->Get<TextInput>();
    }
    // Answers with what stays in the input.
    std::string Say(E_ChatTab tab, const std::string& text) {
        CUI_ChatMsgForm::OpenTab(tab);
        Step();
        Bar()->SetValue(text);
        Tap("Btn_Send");
        EXPECT_TRUE(Shown("ChatArea"));
        return Bar()->Value();
    }
    static void WriteTo(const char* name) { Find("Input_Name")->Get<TextInput>()->SetValue(name); }
};

TEST_F(Chat, EachChannelHasItsLayoutTagAndColour) {
    const std::string link = "[u][url=P11]P11[/url][/u]";
    const std::tuple<int, PacketText, std::string> lines[] = {
        {1, Ints(11).WriteBytes(Utf16(u"好")), "[FFFFB2]#20614" + link + ":好"},
        {2, Ints(99).WriteBytes(Utf16(u"a")), "[FFFF00]#20615:a"},
        {3, Ints(11).WriteBytes(Utf16(u"ab")), "[FFA000]#20621" + link + ":ab"},
        {3, Ints(kMyId, 11).WriteBytes(Utf16(u"ab")), "[FFA000]#20621Me:ab"},
        {4, Ints(0).WriteBytes({"gm"}), "#20619:gm"},
        {5, Ints(kMyId).WriteBytes(Utf16(u"a")), "[00FF00]#20622Me:a"},
        {6, Ints(11), "[00FFFF]#20624" + link + ":"},
        {10, Ints(0).WriteText({"Far"}).Write<uint8_t>(9).WriteBytes(Utf16(u"a")), "#20627Far:a"},
        {10, Ints(0).Write<uint8_t>(200).WriteBytes({"x"}), "#20627x:"},
        {11, Ints(0).WriteBytes({"no#endte"}), "[FF0000]note"},
        {77, Ints(0).WriteBytes({"odd"}), ""},
    };
    for (const auto& [channel, fields, text] : lines) {
        Receive(2, channel, fields);
        EXPECT_EQ(Last(), text);
    }
}

TEST_F(Chat, WhatOthersTypeIsNeverObeyed) {
    Manager<CHumManage>()->FindPlayer(11)->Name = GivenName("a][b][");
    Receive(2, 2, Ints(11).WriteBytes(Utf16(u"[FF0000][url=x]y[[-]]\n\u2029z")));
    EXPECT_EQ(StripMarks(Last()), "#20615a][b][:[FF0000][url=x]y[[-]]  z");
}

TEST_F(Chat, AFloodOfAnyBytesKeepsTheLastLines) {
    for (int i = 0; i < 1000; ++i) Receive(2, i % 15, Ints(11).WriteBytes({std::string(i * 5, char(i))}));
    Receive(2, 2, Ints(11).WriteBytes(Utf16(u"last")));
    Step();
    EXPECT_EQ(Manager<ChatBuffer>()->ChatListBuff().size(), ChatBuffer::kKept);
    EXPECT_THAT(TextOf("ChatArea/Lines"), testing::EndsWith("P11:last"));

    LogOut();
    Form<CUI_NewChatMsgForm>()->Appear();
    UIHandle::ChatMsgFormAdd(0, "new", 0);
    Step();
    EXPECT_EQ(TextOf("ChatArea/Lines"), "new");
}

TEST_F(Chat, ASystemLineAlsoFliesOverTheScreen) {
    Receive(20, 56, Bytes(1));
    CUI_ChatMsgForm::SwitchActive();
    EXPECT_TRUE(Shown("ChatArea2"));
    CUI_ChatMsgForm::SwitchActive();
    Receive(20, 56, Bytes(2));
    EXPECT_EQ(Told(), (Texts{"#1200118", "#1200119"}));
    CUI_ChatMsgForm::SwitchActive();
    Step();
    EXPECT_EQ(TextOf("ChatArea/Lines"), "#1200118\u2029#1200119");
}

TEST_F(Chat, SendsOnTheChannelOfTheTab) {
    EXPECT_EQ(Say(E_ChatTab::Talk, "[b]"), "[b]");
    EXPECT_EQ(Say(E_ChatTab::Talk, "[b]你好"), "");
    EXPECT_EQ(Say(E_ChatTab::Team, "t"), "");
    EXPECT_EQ(Say(E_ChatTab::Group, "g"), "");
    EXPECT_EQ(Say(E_ChatTab::All, "w"), "w");
    Me()->Equip[6]->SetID(34076);
    Me()->Sp = 14;
    EXPECT_EQ(Say(E_ChatTab::All, "w"), "w");
    Me()->Sp = 15;
    EXPECT_EQ(Say(E_ChatTab::All, "w"), "");
    EXPECT_EQ(Told(), (Texts{"#90332", "#90333"}));
    EXPECT_EQ(Sent(), (Messages{Message(2, 2, Utf16(u"你好")), Message(2, 5, Utf16(u"t")),
                                Message(2, 6, Utf16(u"g")), Message(2, 1, Utf16(u"w"))}));
    EXPECT_EQ(Manager<ChatBuffer>()->ChatListBuff().size(), 2u);  // the others come back from the server
}

TEST_F(Chat, WhispersReachWhoIsThereAndEachFriendOnce) {
    gString::LoadDataFromTextAsset("1500045=all");
    ReceiveFriends({21, 22, 23});
    Receive(14, 9, Ints(21).Write<uint8_t>(0).Write<int32_t>(23).Write<uint8_t>(0));
    Manager<CFriendManager>()->AddMarryToTop(Meet(23), 0);
    Meet(12);
    Receive(10, 6, Ints(12).WriteText({"[u]P11"}));  // renamed
    for (const char* name : {"P11", "elevenbytes", "[u]P11", "F22", "nobody", "all", "P11"}) {
        WriteTo(name);
        EXPECT_EQ(Say(E_ChatTab::Private, "x"), "");
    }
    Messages expected;
    for (const int id : {11, 12, 23, 21, 11})
        expected.push_back(Message(2, 3, Ints(id).WriteBytes(Utf16(u"x"))));
    EXPECT_EQ(Sent(), expected);
    EXPECT_THAT(Told(), testing::IsSupersetOf({"#1500048", "#40116"}));
    // The server repeats each; those to all friends stand there already, as one line.
    const auto lines = [] { return Manager<ChatBuffer>()->Added(); };
    const auto before = lines();
    for (const int id : {23, 21, 23}) Receive(2, 3, Ints(kMyId, id).WriteBytes(Utf16(u"x")));
    EXPECT_EQ(lines() - before, 1);
}

TEST_F(Chat, AWhisperGoesToWhoseNameStandsInItsField) {
    Manager<CHumManage>()->OtherPlayersNameList[10] = GivenName();  // it hasn't come yet
    const auto window = Form<CUI_NewChatMsgForm>();
    const auto expectReader = [&](int id, const char* when) {
        EXPECT_EQ(Say(E_ChatTab::Private, "x"), "");
        EXPECT_EQ(Sent(), id ? Messages{Message(2, 3, Ints(id).WriteBytes(Utf16(u"x")))} : Messages())
            << when;
    };
    CUI_ChatMsgForm::OnAddPrivateBtn(GivenName("P11"), 11);
    expectReader(11, "chosen");
    for (const char* name : {"", "elevenbytes", "P1"}) {
        WriteTo(name);
        expectReader(0, name);
    }
    WriteTo("P12");
    Meet(12);
    expectReader(12, "he has come since");
    Receive(10, 6, Ints(11).WriteText({"P12"}));
    expectReader(12, "another one took that name");
    CUI_ChatMsgForm::OnAddPrivateBtn(GivenName("P12"), 12);
    expectReader(12, "chosen of the two");
    Receive(10, 6, Ints(12).WriteText({"P13"}));
    expectReader(12, "he has a new one");
    window->Disappear();
    Destroy(window->FShowObj());
    Step();
    window->Appear();
    Step();
    expectReader(12, "in the next scene");
    LogOut();
    Meet(12);
    Form<CUI_NewChatMsgForm>()->Appear();
    Step();
    expectReader(0, "another account");
}

TEST_F(Chat, TakesWhatAnInputMethodSettlesAndWhatIsPasted) {
    CUI_ChatMsgForm::SwitchActive();
    Step();
    Tap("Input_Chat");
    Input::FeedComposition("nihao");
    Step();
    EXPECT_EQ(Bar()->Value(), "");
    Input::FeedComposition("");
    Input::FeedText("你好");
    Step();
    App::SetClipboard("世界\n😀");
    for (const Input::KeyEvent key :
         {Input::KeyEvent{Input::Key::V, true, false, true}, {Input::Key::Enter, true}}) {
        Input::FeedKey(key);
        Step();
    }
    EXPECT_EQ(Sent(), Messages{Message(2, 2, Utf16(u"你好世界 😀"))});
}

TEST_F(Chat, TheNextAccountGetsANewSmallWindow) {
    for (int account = 0; account < 2; ++account) {
        Receive(2, 11, Ints(0).WriteBytes({"news"}));
        Step(2);
        EXPECT_TRUE(Shown("ChatArea"));
        EXPECT_EQ(TextOf("ChatArea/Lines"), "#20611news");
        EXPECT_EQ(Manager<CUI_ChatMsgForm>()->SendChannel, E_ChatChannel::Talk);
        CUI_ChatMsgForm::OpenTab(E_ChatTab::Team);
        const auto shown = Form<CUI_NewChatMsgForm>()->FShowObj();
        LogOut();
        Destroy(shown);  // with the scene
        Form<CUI_NewChatMsgForm>()->Appear();
    }
}

TEST_F(Chat, TheTabAndAHalfWrittenLineGoAlongIntoTheNextScene) {
    const auto chat = Form<CUI_NewChatMsgForm>();
    const auto input = [] { return Find("InputBar/Input_Chat")->Get<TextInput>(); };
    CUI_ChatMsgForm::OpenTab(E_ChatTab::Team);
    for (const std::string written : {"wait for", ""}) {
        input()->Focus();
        input()->SetValue(written);
        chat->Disappear();
        Destroy(chat->FShowObj());
        Step();
        chat->Appear();
        Step();
        EXPECT_EQ(input()->Value(), written);
        EXPECT_TRUE(input()->HasFocus());
        EXPECT_EQ(Manager<CUI_ChatMsgForm>()->SendChannel, E_ChatChannel::Team);  // it isn't for everybody
    }
}

TEST_F(Chat, LiesInFrontOfOtherWindowsWhileItIsLargeAndElseBehindThem) {
    const auto isInFront = [] {
        const auto place = [](Ref<CBaseForm> form) {
            return std::ranges::find(Panel::InOrder(), form->FShowObj()->Get<Panel>().Get());
        };
        return place(Form<CUI_NewChatMsgForm>()) > place(Form<CUI_FriendForm>());
    };
    Form<CUI_FriendForm>()->Appear();
    Step();
    EXPECT_FALSE(isInFront());
    for (const auto mode : {CUI_NewChatMsgForm::Large, CUI_NewChatMsgForm::Small}) {
        Form<CUI_NewChatMsgForm>()->SwitchChatMode(mode);
        Step();
        EXPECT_EQ(isInFront(), mode == CUI_NewChatMsgForm::Large);
    }
}

TEST_F(Chat, ShowsInAFightWhatIsSaidDuringItAlsoWhenItWasHidden) {
    using Window = CUI_NewChatMsgForm;
    const auto says = [](const char* text) { UIHandle::ChatMsgFormAdd(0, text, 0); };
    for (const std::string fight : {"first", "second"}) {
        says("before");
        Form<Window>()->SwitchChatMode(Window::Hidden);
        Me()->SetWar_Style(E_WarType::War_Server);
        Step();
        says(fight.c_str());
        Form<Window>()->SwitchChatMode(Window::Small);
        Step(2);
        EXPECT_EQ(TextOf("ChatAreaInFight/Lines"), fight);
        Wait(10);  // it lies over the field
        EXPECT_EQ(TextOf("ChatAreaInFight/Lines"), "");
        EXPECT_FALSE(Shown("ChatAreaInFight/Background"));
        Form<Window>()->SwitchChatMode(Window::Hidden);
        Me()->SetWar_Style(E_WarType::War_None);
        Step();
    }
}

TEST_F(Chat, ItsButtonTellsThatTheWindowCannotBeFetched) {
    ShowMainScreen();
    Step();
    Destroy(Form<CUI_NewChatMsgForm>()->FShowObj());  // with the last scene
    Resources::SetFolders({});
    Tap("Btn_Chat");
    UIHandle::DoOnComplete("Form_NewChatMsgForm");  // in vain
    EXPECT_EQ(Told(), Texts{"#1600001"});
}

TEST_F(Chat, OpensLargeForWhoHasTappedBeforeItsWindowHadCome) {
    const auto window = Form<CUI_NewChatMsgForm>();
    Destroy(window->FShowObj());  // with the last scene
    Resources::SetFolders({});
    for (int tap = 0; tap < 2; ++tap) window->SwitchActiveFalse();
    EXPECT_EQ(Manager<CUI_ChatMsgForm>()->byChatMode, CUI_NewChatMsgForm::Large);
}

TEST_F(Chat, LeavesTapsToTheGroundWhileItIsEmpty) {
    const auto takesTaps = [this] {
        Step();
        return Input::ObjectAt(Find("ChatArea/Lines")->WorldPosition().XY()) == Find("ChatArea/Lines");
    };
    EXPECT_FALSE(takesTaps());
    UIHandle::ChatMsgFormAdd(0, "hello", 0);
    EXPECT_TRUE(takesTaps());
    Manager<ChatBuffer>()->Clear();
    EXPECT_FALSE(takesTaps());
}

TEST_F(Chat, FoldsWhenAFightBeginsUnlessOneTypes) {
    const auto window = Form<CUI_NewChatMsgForm>();
    for (const auto& [typesInto, isHidden] :
         {std::pair{"", false}, {"", true}, {"InputBar2/Input_Chat", true}, {"Input_Name", false}}) {
        window->OnAddPrivateName("Ann", 0);
        Step();
        Bar()->Unfocus();
        if (*typesInto) Type(typesInto, "n");
        if (isHidden) window->Disappear();  // during a scene that leads into the fight
        Me()->SetWar_Style(E_WarType::War_Server);
        Step(2);
        window->Appear();
        EXPECT_EQ(Shown("ChatArea2"), *typesInto != 0) << typesInto << isHidden;
        Me()->SetWar_Style(E_WarType::War_None);
        Step();
    }
}

TEST_F(Chat, ATapOnANameBeginsAWhisper) {
    const auto isUnderlined = [](const char* list) {
        return Find(list)->Get<Label>()->Text().find("[u]") != std::string::npos;
    };
    Receive(2, 2, Ints(11).WriteBytes(Utf16(u"hello")));
    Step(2);
    EXPECT_EQ(TextOf("ChatArea/Lines"), "#20615P11:hello");
    EXPECT_FALSE(isUnderlined("ChatArea/Lines"));  // a tap there is one on the ground
    CUI_ChatMsgForm::SwitchActive();
    Step(2);
    EXPECT_TRUE(isUnderlined("ChatArea2/Lines"));
    EXPECT_EQ(TextOf("InputBar/Popup_Tab/Label"), "附近");
    const auto lines = Find("ChatArea2/Lines")->Get<Label>();
    const Rect name = lines->RangeRects(7, 8).at(0);
    const Vec2 at = QZ::FormRoot()->ToWorld().Inverse().Point(lines->Object().ToWorld().Point(name.Center()));
    Tap(std::to_string(at.x) + "," + std::to_string(at.y));
    EXPECT_TRUE(Shown("InputBar2"));
    EXPECT_EQ(Form<CUI_NewChatMsgForm>()->ChatID(), 11);
    EXPECT_TRUE(Find("InputBar2/Input_Chat")->Get<TextInput>()->HasFocus());
}

}  // namespace
