// The whole client against the servers of the sample world, played by script from the first picture on.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/CStreamManager.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/chars/Cplayer.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/game/CGame.h"
#include "client/hud/HintMarks.h"
#include "client/login/AutoLogin.h"
#include "client/login/CChangeServerManager.h"
#include "client/login/CUI_Login.h"
#include "client/login/LoginRecords.h"
#include "client/login/LoginServers.h"
#include "engine/app/App.h"
#include "engine/draw/TextureWidget.h"
#include "engine/resource/Config.h"
#include "engine/resource/Files.h"
#include "engine/resource/Settings.h"
#include "engine/text/Label.h"
#include "tests/sample/OwnWorld.h"
#include "tests/sample/WorldTest.h"

namespace fs = std::filesystem;

namespace {

// OwnWorld has to stand before WorldTest among the bases, since bases are built in that order and
// WorldTest is given the path of m_links. The tests move and rewrite files under that same path to
// change what the client gets.
class Login : protected OwnWorld, public WorldTest {
protected:
    Login() : WorldTest(m_links.Path()) {}

    // True means only that the script ran as far as the tap on Btn_Login_L, not that the server
    // agreed. The caller has to wait for the outcome, with Asks for a refusal or with
    // Form_CharacterSelect for success.
    bool LogIn(const std::string& account, const std::string& password) {
        // The fields keep what an earlier attempt typed, so each is emptied first. Ten strokes are
        // enough for the names and passwords used here, the longest of which has eight letters; a
        // longer one would leave a rest in front of the new text.
        const std::string empty = Repeat("key backspace\n", 10);
        return Follow(
            "until shown Btn_OtherID 60\ntap Btn_OtherID\nuntil shown Form_IdPassword\n"
            "tap Input_Account\n" +
            empty + "type " + account + "\ntap Input_Password\n" + empty + "type " + password +
            "\ntap Btn_Login_L");
    }
    // The box with that question comes, and is confirmed.
    bool Asks(const std::string& text) {
        return Follow("until shown Form_WarningMsg 60\nexpect Lab_Msg text \"" + text +
                      "\"\ntap Btn_Confirm");
    }
    // A short message rises.
    bool Tells(int text) {
        // Each round makes a step before it looks, so a message that rises in answer to the last
        // tap is found. After 2000 frames without it the answer is false. The whole text has to
        // agree once the marks are stripped, not a part of it.
        for (int i = 0; i < 2000; ++i) {
            Step();
            const auto messages = World::Find("FlyMsgPanel");
            // No panel counts as no message in this frame, and the search goes on.
            if (!messages) continue;
            for (const auto& label : messages->GetAllBelow<Label>())
                if (StripMarks(label->Text()) == gString::STR(text)) return true;
        }
        return false;
    }
    // The pieces are joined with nothing between them, so a script line must bring its own line
    // break. Zero times gives an empty text.
    static std::string Repeat(std::string_view line, int times) {
        std::string lines;
        while (times-- > 0) lines += line;
        return lines;
    }
};

TEST_F(Login, TheWayOfTheTourLeadsIntoTheGame) {
    ASSERT_TRUE(Play(ProjectPath("tour/login.txt")));
    EXPECT_EQ(QZ::InGamePlayer()->Name.Typed(), "小满儿");
    EXPECT_EQ(QZ::InGamePlayer()->m_strAccount, "newcomer");
    EXPECT_TRUE(Manager<CStreamManager>()->GetAudioClip("wav1603"));  // the sounds have come meanwhile
    ASSERT_TRUE(secondServer.accounts.Find("newcomer"));
    // The character was made on the second server, in the first place. value() throws when that
    // place is empty, so the checks below can't pass by accident.
    const Character& made = secondServer.accounts.Find("newcomer")->characters[0].value();
    EXPECT_EQ(made.figure, 2);
    EXPECT_EQ(made.element, 3);
    EXPECT_EQ(made.colours1, 444'644'444);  // redder hair
    EXPECT_THAT(made.attributes, testing::ElementsAre(4, 4, 2, 1, 7));

    // The next time one tap is enough. Nobody can read the password in the meantime.
    const std::string settings = Files::ReadText(Files::DataFolder() + "/settings.json").value();
    // The account has to be found as well, because settings in which nothing was saved would also
    // pass the check that the password isn't there.
    EXPECT_THAT(settings, testing::HasSubstr("newcomer"));
    EXPECT_THAT(settings, testing::Not(testing::HasSubstr("secret")));
    client.Restart();
    // Nothing is typed after the restart, so account, password and character all have to come from
    // what was saved.
    ASSERT_TRUE(
        Follow("until shown Btn_PLAYimmediately 60\nexpect Label_DBTitle text 秋枫\n"
               "tap Btn_PLAYimmediately\nuntil gone UI_Login 60"));
    EXPECT_EQ(QZ::InGamePlayer()->Name.Typed(), "小满儿");
}

TEST_F(Login, TellsWhyItWasRefusedAndLetsThePlayerTryAgain) {
    ASSERT_TRUE(LogIn("nobody", "secret"));
    ASSERT_TRUE(Asks("nobody" + gString::STR(1800005)));
    // The account still stands in its field after the refusal. Six backspaces take away just the
    // six letters of "secret", so the next tap tries an empty password, and the form has to stay
    // open. Btn_Prev_L then leads back to Btn_OtherID, where LogIn begins.
    ASSERT_TRUE(
        Follow("until shown Form_IdPassword\nexpect Input_Account text nobody\ntap Input_Password\n"
               "repeat 6 key backspace\ntap Btn_Login_L\nuntil told 请输入\nexpect shown Form_IdPassword\n"
               "tap Btn_Prev_L"));
    ASSERT_TRUE(LogIn("demo", "wrong"));
    ASSERT_TRUE(Asks(gString::STR(20690)));
    ASSERT_TRUE(LogIn("demo", "demo"));
    ASSERT_TRUE(
        Follow("until shown Form_CharacterSelect\nexpect Select_L/Name text 小满\n"
               "expect shown Select_Empty_R/Btn_CreateChara\ntap Select_L/Btn_Login\n"
               "until gone UI_Login"));
    // Three attempts with an account and a password were made, but only the account that got in
    // may be remembered, and only once.
    EXPECT_THAT(Manager<LoginRecords>()->Accounts(), testing::ElementsAre("demo"));
}

TEST_F(Login, IsRepeatedAfterTheLogoutAndOnAnotherServer) {
    ASSERT_TRUE(Enter());
    Manager<CGame>()->DoAskLogout();
    ASSERT_TRUE(Asks(gString::STR(20393)));
    ASSERT_TRUE(Follow("until shown Btn_PLAYimmediately\ntap Btn_PLAYimmediately\nuntil gone UI_Login"));
    EXPECT_EQ(QZ::InGamePlayer()->Name.Typed(), "小满");

    // The account exists on both servers under the same name of its character, so one of them is
    // renamed to show which server answered. The server holds the traditional 小楓, and the client
    // shows it as the simplified 小枫.
    secondServer.accounts.Find("demo")->characters[0]->name = GBig5Fun::GetBytes("小楓");
    Manager<LoginRecords>()->ChangeGSDoSave();
    Manager<CChangeServerManager>()->ChangeGS(1, 0);
    // There is no tap here: after a change of server the login has to go through by itself.
    ASSERT_TRUE(Follow("until shown UI_Login\nuntil gone UI_Login 20"));
    EXPECT_EQ(QZ::InGamePlayer()->Name.Typed(), "小枫");
}

// What he has saved for that one is none of the other's business.
TEST_F(Login, WhoChoosesAnotherDatabaseNoLongerChangesTheServer) {
    ASSERT_TRUE(Enter());
    const auto records = Manager<LoginRecords>();
    const RAutoLoginInfo played = records->m_rManualLoginInfo;
    // A second login is saved for database 1 under another account, and then the one just played
    // is put back. Without that step ChangeGSDoSave would work with the account "rich" instead of
    // the one that is in the game.
    records->m_rManualLoginInfo = {1, "rich", "rich", E_SelectLR::Left};
    records->SaveManualLoginInfo();
    records->m_rManualLoginInfo = played;
    records->ChangeGSDoSave();
    Manager<CChangeServerManager>()->ChangeGS(0, 0);
    // In the test before, the change of server ended in a login without a tap. Here the choice of
    // a database calls that off: the play button comes back and still stands after a wait of 3, so
    // only the tap leads in.
    EXPECT_TRUE(
        Follow("until shown Btn_ChooseServer\nexpect gone Btn_PLAYimmediately\ntap Btn_ChooseServer\n"
               "until shown Form_ChangeServer\ntap Btn_Server_2\nwait 3\nexpect shown Btn_PLAYimmediately"));
    EXPECT_TRUE(server.visitors.empty());
    EXPECT_TRUE(Follow("tap Btn_PLAYimmediately\nuntil gone UI_Login"));
    EXPECT_EQ(secondServer.visitors.size(), 1u);
}

TEST_F(Login, StaysWithItsDatabase) {
    ASSERT_TRUE(Enter());
    // The number is read before the disconnect, as the choice of Btn_Server_1 below might alter
    // the record.
    const int played = Manager<LoginRecords>()->m_rManualLoginInfo.DBNo;
    Manager<CGame>()->DisconnectToLogin();
    ASSERT_TRUE(
        Follow("until shown Btn_ChooseServer\ntap Btn_ChooseServer\nuntil shown Form_ChangeServer\ntap "
               "Btn_Server_1"));
    const auto records = Manager<LoginRecords>();
    // Saving puts the login under the database that the record names. If the mere choice in the
    // form had changed that number, the account would now turn up under database 1, where it was
    // never used.
    records->SaveManualLoginInfo();  // as when the client ends
    // If the played database were 1, the two expectations below would contradict each other, so
    // the test stops here instead.
    ASSERT_NE(played, 1);
    EXPECT_FALSE(records->LoadLoginInfo(1));
    EXPECT_TRUE(records->LoadLoginInfo(played));
}

TEST_F(Login, AsksForAFormAgainThatIsMissing) {
    const std::string form = m_links.Path("served/Android/Form/Login/Form_IdPassword.bundle");
    ASSERT_TRUE(Follow("until shown Btn_OtherID 60"));
    std::filesystem::rename(form, form + ".away");
    // Btn_Cancel gives the form up for this time only. The second tap has to try again and bring
    // the box again, not remember the first failure.
    ASSERT_TRUE(
        Follow("tap Btn_OtherID\nuntil shown Form_WarningMsg 60\ntap Btn_Cancel\n"
               "tap Btn_OtherID\nuntil shown Form_WarningMsg 60"));
    // The form is put back while the box is still open. No other tap on Btn_OtherID follows, so it
    // must be the confirmation that fetches it.
    std::filesystem::rename(form + ".away", form);
    EXPECT_TRUE(Follow("tap Btn_Confirm\nuntil shown Form_IdPassword 60"));
}

TEST_F(Login, AsksForAListAgainThatIsMissing) {
    const std::string list = m_links.Path("served/Android/Data/Preload_Map.txt");
    // This one is taken away before the script begins, because the list is needed on the way to
    // the first picture and not after a tap. Confirming has to carry the start on from where it
    // stopped.
    std::filesystem::rename(list, list + ".away");
    ASSERT_TRUE(Follow("until shown Form_WarningMsg 60"));
    std::filesystem::rename(list + ".away", list);
    EXPECT_TRUE(Follow("tap Btn_Confirm\nuntil shown Btn_PLAYimmediately 60"));
}

TEST_F(Login, TheLoadingBarShowsInTheGameToo) {
    ASSERT_TRUE(Follow("until ProgressBar_NowLoading/Label2 has /"));  // files that the login needs
    ASSERT_TRUE(Enter());
    // The bar is the one whose label showed a slash during the start. In the game it has to come
    // up again with an empty label, not with the rest of that text.
    Manager<CLoadingAnimManager>()->NeedShowLoadAdd("test");
    EXPECT_TRUE(
        Follow("expect shown ProgressBar_NowLoading/Bar\nexpect ProgressBar_NowLoading/Label2 text \"\""));
}

TEST_F(Login, ShowsTheServersAndThePictureThatAreListed) {
    const std::string data = m_links.Path("served/Android/Data/"),
                      servers = Files::ReadText(data + "SERVER.INI.txt").value();
    std::filesystem::copy(m_links.Path("shipped/Atlas_Login.png"), data + "Picture.png");
    // A comment, an empty line and an address that yields no picture stand before the good one.
    // None of them may keep the picture from coming.
    Files::Write(
        data + "LoginPicList.txt",
        "// pictures\n\nftp://nowhere\n" + Config::Text("download.address") + "/Android/Data/Picture.png");
    Files::Write(data + "SERVER.INI.txt", servers + "\n<--CurrentVersion:1\n<--1[Review]9\n<--gs*127.0.0.1");
    EXPECT_TRUE(
        Follow("until shown Btn_PLAYimmediately 60\nexpect Label_DBTitle text Review\n"
               "expect gone Btn_ChooseServer"));
    const auto picture = World::Find("UI_Login/LogPic")->Get<TextureWidget>();
    // The picture is fetched apart from the forms and may come later than the play button, so it
    // gets up to 1000 more frames. The loop ends early once it is there.
    for (int i = 0; i < 1000 && !picture->GetTexture(); ++i) Step();
    EXPECT_TRUE(picture->GetTexture());
    Files::Write(data + "SERVER.INI.txt", servers);
    Files::Remove(data + "LoginPicList.txt");
}

TEST_F(Login, AReviewerChangesTheServer) {
    const std::string list = m_links.Path("served/Android/Data/SERVER.INI.txt"),
                      servers = Files::ReadText(list).value();
    // The group gets two servers at two loopback addresses. They share one port number, so the
    // address alone decides which is reached, and the renamed character on the second one shows
    // that ChangeServer/02 led there.
    Files::Write(list, servers + "\n<--CurrentVersion:1\n<--1[Review]2\n<--one*127.0.0.1\n<--two*127.0.0.2");
    secondServer.accounts.Find("demo")->characters[0]->name = GBig5Fun::GetBytes("小楓");
    ASSERT_TRUE(Enter());
    EXPECT_TRUE(
        Follow("tap Btn_BackGround_2/Btn_6\nuntil shown Form_System\ntap Btn_ChangeServer\n"
               "tap ChangeServer/02\ntap ChangeServer/Btn_OK\nuntil shown UI_Login\nuntil gone UI_Login 20"));
    EXPECT_EQ(QZ::InGamePlayer()->Name.Typed(), "小枫");
    Files::Write(list, servers);
}

TEST_F(Login, TheCacheIsClearedAtTheNextStart) {
    ASSERT_TRUE(Follow("until shown Btn_ClearCache 60"));
    const std::string unpacked = CDownloadManager::UnpackedFolder() + "Role/A.bundle";
    Files::Write(unpacked, "from an archive");
    // The request leaves the flag "t" in the settings and ends the client. The next start acts on
    // it and sets it to "f"; if it stayed "t", each start would clear the cache again.
    CUI_Login::Instance()->DoClearCache();
    EXPECT_TRUE(App::IsQuitting());
    EXPECT_EQ(Settings::GetString("ClearCache"), "t");
    client.Restart();
    ASSERT_TRUE(Follow("until shown Btn_ClearCache 60"));
    EXPECT_EQ(Settings::GetString("ClearCache"), "f");
    EXPECT_FALSE(Files::Exists(unpacked));
}

TEST_F(Login, SixAttemptsAreEnough) {
    ASSERT_TRUE(Follow("until shown Btn_PLAYimmediately 60"));
    // The login is saved before the restart, so that the client finds it by itself. Its account is
    // one that the server will refuse, which serves the last check.
    Manager<LoginRecords>()->m_rManualLoginInfo = {2, "demo2", "secret", E_SelectLR::Left};
    Manager<LoginRecords>()->SaveManualLoginInfo();
    client.Restart();
    // Nobody listens on this port, so each attempt fails at once. It is set before the tap, as the
    // attempts begin with it.
    Config::Override("wire.port", "1");
    ASSERT_TRUE(Follow("until shown Btn_PLAYimmediately 60\ntap Btn_PLAYimmediately"));
    ASSERT_TRUE(Asks(gString::STR(1200246)));
    EXPECT_FALSE(Manager<CLoadingAnimManager>()->IsShowing());
    Config::Override("wire.port", std::to_string(server.Port()));
    ASSERT_TRUE(Follow("tap Btn_PLAYimmediately"));
    // This is the text for a wrong password, as with "demo" above. Only a server that was reached
    // can say it, so the new port is in use and the earlier failures don't block another attempt.
    EXPECT_TRUE(Asks(gString::STR(20690)));
}

TEST_F(Login, AServerThatNeverAnswersIsGivenUp) {
    ASSERT_TRUE(Follow("until shown Btn_OtherID 60"));
    // The servers get no more turns, but their ports remain. This differs from the test before:
    // the client isn't turned away, it just hears nothing.
    serversRun = false;
    ASSERT_TRUE(LogIn("demo", "demo"));
    // Patience has to last longer than 25, so a slow server isn't given up too soon. Only then
    // does Asks wait for the box.
    ASSERT_TRUE(Follow("wait 25\nexpect gone Form_WarningMsg"));
    ASSERT_TRUE(Asks(gString::STR(1200246)));
    EXPECT_TRUE(Follow("until shown Btn_OtherID"));
    EXPECT_FALSE(Manager<CLoadingAnimManager>()->IsShowing());
}

TEST_F(Login, ABusyServerIsWaitedForWhileItSpeaks) {
    ASSERT_TRUE(LogIn("demo", "demo"));
    ASSERT_TRUE(Follow("until shown Form_CharacterSelect"));
    // The characters are already listed, so the login is put back by hand into the state in which
    // it waits for the server, with the line still open.
    CUI_Login::Instance()->DoEnterState(E_LoginUIState::Connecting);
    ASSERT_TRUE(Follow("wait 20"));
    // One packet in the middle has to start the waiting anew. 20 before it and 20 after it make 40
    // without the box; then the server stays silent, and the box has to come.
    server.visitors.back().Send(255, 0);
    ASSERT_TRUE(Follow("wait 20\nexpect gone Form_WarningMsg"));
    EXPECT_TRUE(Asks(gString::STR(1200246)));
}

TEST_F(Login, KeepsTheStepUntilWhatItAsksForIsGood) {
    ASSERT_TRUE(LogIn("demo", "demo"));
    ASSERT_TRUE(
        Follow("until shown Form_CharacterSelect\ntap Select_Empty_R/Btn_CreateChara\n"
               "until shown STEP_1\ntap STEP_1/Btn_Next"));
    EXPECT_TRUE(Tells(50021));
    // The wait lets the first message go, since the same text is expected again and the old one
    // could be taken for it. The name is no longer empty now, yet has to be refused like an empty
    // one.
    ASSERT_TRUE(Follow("wait 3\ntap Input_NameField\ntype 😀\ntap STEP_1/Btn_Next"));
    EXPECT_TRUE(Tells(50021));  // nothing of it can be sent
    ASSERT_TRUE(Follow("tap Input_NameField\nkey backspace\ntype 一二三四五六\ntap STEP_1/Btn_Next"));
    EXPECT_TRUE(Tells(1500048));
    // Six backspaces clear the six characters that were too many. 小满 is the name of the character
    // in the first place of this account, so it is taken.
    ASSERT_TRUE(
        Follow("tap Input_NameField\n" + Repeat("key backspace\n", 6) + "type 小满\ntap STEP_1/Btn_Next"));
    EXPECT_TRUE(Tells(50040));
    ASSERT_TRUE(
        Follow("tap Input_NameField\ntype 儿\ntap Item_15\ntap STEP_1/Btn_Next\nuntil shown STEP_2\n"
               "tap STEP_2/Btn_Next"));
    EXPECT_TRUE(Tells(50053));
    // Eleven taps have to leave the label at 10, so a tap without points left changes nothing. The
    // way back to STEP_1 keeps the points, as STEP_2 is passed again without a tap on them. "Tab
    // 5" was chosen for Item_15 and is gone with Item_14, so the choice has to fall back to one
    // that is allowed.
    ASSERT_TRUE(Follow(Repeat("tap Btn_RAttr_3\n", 11) +
                       "expect Label_Attr_3 text 10\ntap STEP_2/Btn_Next\n"
                       "until shown STEP_3\ntap \"Tab 5\"\ntap STEP_3/Btn_Prev\ntap STEP_2/Btn_Prev\n"
                       "tap Item_14\ntap STEP_1/Btn_Next\nuntil shown STEP_2\ntap STEP_2/Btn_Next\n"
                       "expect gone \"Tab 5\"\ntap STEP_3/Btn_Next\ntap STEP_4/Btn_Next\n"
                       "tap Check_Nso\ntap STEP_5/Btn_Next\nuntil gone UI_Login"));
    const Character& made = server.accounts.Find("demo")->characters[1].value();
    EXPECT_EQ(made.element, 1);  // darkness is for two looks only
    EXPECT_EQ(made.scene, 102);
    EXPECT_EQ(made.figure, 4);
    EXPECT_EQ(made.hair, 7);

    Manager<CAutoPlayManager>()->m_bIsRelogin = true;  // which takes a new character back, too
    server.visitors.back().line.Disconnect();
    EXPECT_TRUE(Follow("until shown Btn_PLAYimmediately\nuntil gone UI_Login 70"));
    // The left place holds 小满, so this name shows that the new character on the right was
    // remembered.
    EXPECT_EQ(QZ::InGamePlayer()->Name.Typed(), "小满儿");
}

TEST_F(Login, ANameThatIsTakenInTheMeantimeIsAskedForAgain) {
    ASSERT_TRUE(LogIn("demo", "demo"));
    const auto records = Manager<LoginRecords>();
    ASSERT_TRUE(
        Follow("until shown Form_CharacterSelect\ntap Select_Empty_R/Btn_CreateChara\nuntil shown STEP_1\n"
               "tap Btn_Prev\nuntil shown Form_CharacterSelect"));
    EXPECT_EQ(records->m_rManualLoginInfo.eCharLR, E_SelectLR::None);  // there is nobody
    ASSERT_TRUE(Follow(
        "tap Select_Empty_R/Btn_CreateChara\nuntil shown STEP_1\ntap Input_NameField\ntype 小楼\n"
        "tap STEP_1/Btn_Next\nuntil shown STEP_2\n" +
        Repeat("tap Btn_RAttr_3\n", 10) + "tap STEP_2/Btn_Next\ntap STEP_3/Btn_Next\ntap STEP_4/Btn_Next"));
    // The name was free when STEP_1 asked and is taken before STEP_5 sends the character. Changing
    // it earlier would end the test at STEP_1.
    server.accounts.Find("rich")->characters[0]->name = GBig5Fun::GetBytes("小樓");
    ASSERT_TRUE(Follow("tap STEP_5/Btn_Next"));
    EXPECT_TRUE(Tells(50040));
    EXPECT_EQ(records->m_rManualLoginInfo.eCharLR, E_SelectLR::None);
    // The field still holds 小楼, so one more character makes it 小楼儿. The points are kept too:
    // STEP_2 is left without new taps.
    ASSERT_TRUE(
        Follow("tap Input_NameField\ntype 儿\ntap STEP_1/Btn_Next\nuntil shown STEP_2\ntap STEP_2/Btn_Next\n"
               "tap STEP_3/Btn_Next\ntap STEP_4/Btn_Next\ntap STEP_5/Btn_Next\nuntil gone UI_Login"));
    EXPECT_EQ(QZ::InGamePlayer()->Name.Typed(), "小楼儿");
}

// The line is slow, and he thinks of another one before the answer.
TEST_F(Login, OnlyTheNameThatStandsInTheFieldLeadsOn) {
    const std::string next = "tap STEP_1/Btn_Next\n", correct = "tap Input_NameField\nkey backspace\n";
    ASSERT_TRUE(LogIn("demo", "demo"));
    // First 小满儿 is asked about and cut to 小满 before the servers wake, so the answer for the longer
    // name may not lead on. Then both names are asked about in turn, and two answers arrive
    // together: the longer is free, but 小满 stands in the field and is taken.
    ASSERT_TRUE(
        Follow("until shown Form_CharacterSelect\ntap Select_Empty_R/Btn_CreateChara\nuntil shown STEP_1\n"
               "tap Input_NameField\ntype 小满儿\nservers freeze\n" +
               next + correct + "servers wake\nwait 1\nexpect shown STEP_1\nservers freeze\ntype 儿\n" +
               next + correct + next + "servers wake"));
    EXPECT_TRUE(Tells(50040));  // somebody has that one
    // Now he leaves the whole form while the question is open. The answer may not pull him out of
    // Form_Createaccount.
    EXPECT_TRUE(
        Follow("expect shown STEP_1\nservers freeze\n" + next +
               "tap STEP_1/Btn_Prev\ntap Form_CharacterSelect/Btn_Prev\ntap Btn_applyID_1\nservers wake\n"
               "wait 1\nexpect shown Form_Createaccount"));
}

// An answer that comes late has nothing to do with the character that is chosen.
TEST_F(Login, ALateAnswerAboutANameDisturbsNoLogin) {
    ASSERT_TRUE(LogIn("demo", "demo"));
    ASSERT_TRUE(
        Follow("until shown Form_CharacterSelect\ntap Select_Empty_R/Btn_CreateChara\nuntil shown STEP_1\n"
               "tap Btn_Prev\nuntil shown Form_CharacterSelect"));
    serversRun = false;
    ASSERT_TRUE(Follow("tap Select_L/Btn_Login"));
    server.visitors.back().Send(9, 3, PacketWriter().Write<uint8_t>(1));
    // The servers stand still, so nobody else empties the line. Without this call the answer would
    // stay in the buffer and the test would show nothing.
    server.visitors.back().line.Send();
    ASSERT_TRUE(Follow("wait 0.2\nexpect gone STEP_1"));
    serversRun = true;
    EXPECT_TRUE(Follow("until gone UI_Login"));
    EXPECT_EQ(Manager<LoginRecords>()->m_rManualLoginInfo.eCharLR, E_SelectLR::Left);
}

TEST_F(Login, ComesBackWhenTheServerAsksForIt) {
    ASSERT_TRUE(LogIn("demo", "demo"));
    ASSERT_TRUE(Follow("until shown Form_CharacterSelect"));
    // The second round shows that coming back works more than once on the same line, and the count
    // of visitors below that no second line was opened beside it.
    for (int times = 2; times > 0; --times) {
        server.visitors.back().Send(1, 22);
        ASSERT_TRUE(
            Follow("until gone Form_CharacterSelect\nwait 2.8\nexpect gone Form_CharacterSelect\n"
                   "until shown Form_CharacterSelect"));
    }
    EXPECT_EQ(server.visitors.size(), 1u);
}

TEST_F(Login, ComesBackWithTheAccountOfTheChosenDatabase) {
    ASSERT_TRUE(Follow("until shown Btn_PLAYimmediately 60"));
    const auto records = Manager<LoginRecords>();
    for (const int database : {1, 2}) {
        // The account carries the number of its database, so the name alone tells which record was
        // used. Database 2 is saved last and is therefore the one in the record when the choice
        // falls on the other.
        records->m_rManualLoginInfo = {database, "demo" + std::to_string(database), "secret",
                                       E_SelectLR::Left};
        records->SaveManualLoginInfo();
    }
    ASSERT_TRUE(
        Follow("tap Btn_ChooseServer\nuntil shown Form_ChangeServer\ntap Btn_Server_2\n"
               "until gone Form_ChangeServer"));
    ASSERT_EQ(CUI_Login::Part<LoginServers>()->SelectedDBNo(), 1);
    records->m_rManualLoginInfo = {1, "demo1", "secret"};  // the characters haven't been listed yet
    // The count is started by hand. A little more than 3 later the login has to be prepared with
    // demo1, the account of the chosen database, and not with demo2.
    CUI_Login::Part<AutoLogin>()->SetBasicCountTime();
    ASSERT_TRUE(Follow("wait 3.2"));
    EXPECT_EQ(records->m_rAutoLoginInfo.Account, "demo1");
}

TEST_F(Login, AutomaticPlayLogsInAgainAfterAMinute) {
    ASSERT_TRUE(Enter());
    Manager<CAutoPlayManager>()->m_bIsRelogin = true;
    server.visitors.back().line.Disconnect();
    ASSERT_TRUE(
        Follow("until shown Btn_PLAYimmediately\nwait 55\nexpect shown Btn_PLAYimmediately\n"
               "until gone UI_Login"));
    EXPECT_EQ(QZ::InGamePlayer()->Name.Typed(), "小满");

    // What was said of the last line, and of an attempt that was refused, doesn't cover the game.
    Account& account = *server.accounts.Find("demo");
    Manager<CAutoPlayManager>()->m_bIsRelogin = true;
    // The saved password is wrong from here on, so the next automatic attempt is refused and
    // brings its box. Line and password are then put right in turn, and the last attempt gets in.
    account.SetPassword("other", 1);
    server.visitors.back().Send(5, 25, PacketWriter().Write<uint8_t>(10).WriteText({"maintenance"}));
    server.visitors.back().line.Disconnect();
    ASSERT_TRUE(Follow(
        "until shown Btn_PLAYimmediately\nexpect shown Form_maintain\nuntil shown Form_WarningMsg 70"));
    server.visitors.back().line.Disconnect();
    ASSERT_TRUE(Follow("until shown BlackMask"));
    account.SetPassword("demo", 1);
    EXPECT_TRUE(Follow("until gone UI_Login 70"));
    // A form that was never built and one that is hidden both count as gone.
    for (const char* form : {"Form_maintain", "Form_WarningMsg", "BlackMask"})
        EXPECT_FALSE(World::Find(form) && World::Find(form)->IsActive()) << form;
}

TEST_F(Login, WhoLeavesItWhileTheMapIsFetchedStaysOutside) {
    ASSERT_TRUE(LogIn("demo", "demo"));
    ASSERT_TRUE(Follow("until shown Form_CharacterSelect\ntap Select_L/Btn_Login"));
    for (int i = 0; i < 100 && !Manager<CGame>()->IsChangingPlayerScene(); ++i) Step();
    // The line has to break within the change of scene. Had the loop run out before it began, the
    // test would pass without having tried anything.
    ASSERT_TRUE(Manager<CGame>()->IsChangingPlayerScene());
    Manager<CConnect>()->DoDisconnect();
    EXPECT_TRUE(Follow("wait 1\nexpect shown UI_Login"));
}

TEST_F(Login, WhoWasNotLetInLeavesNothingToTheNextAccount) {
    // The map of this character's scene is missing, so "rich" is accepted by the server but
    // doesn't get into the game. Whatever his login had already brought has to be gone when "demo"
    // enters.
    server.accounts.Find("rich")->characters[0]->scene = 103;
    const std::string map = m_links.Path("served/Android/Data/Map/103.map.bundle");
    fs::rename(map, map + ".away");
    ASSERT_TRUE(LogIn("rich", "rich"));
    ASSERT_TRUE(Follow("until shown Form_CharacterSelect\ntap Select_L/Btn_Login"));
    ASSERT_TRUE(Asks(gString::STR(1600001)));
    ASSERT_TRUE(LogIn("demo", "demo"));
    ASSERT_TRUE(Follow("until shown Form_CharacterSelect\ntap Select_L/Btn_Login\nuntil gone UI_Login"));
    EXPECT_EQ(QZ::InGamePlayer()->ArmyGroupName.Typed(), "");
    EXPECT_EQ(Manager<HintMarks>()->GetSocialRedHint(), 0);
}

TEST_F(Login, IsOfferedWhenTheLineBreaksWhileTheMapChanges) {
    ASSERT_TRUE(Enter());
    // The line is cut right after the order to go to another map, so the break meets the client in
    // the middle of the change. The box still has to take the tap and lead to the login.
    EXPECT_TRUE(
        Follow("server goto 103 1400 720\nserver cut\nuntil shown Form_WarningMsg\nwait 0.1\n"
               "tap Form_WarningMsg/Btn_Confirm\nuntil shown UI_Login"));
}

TEST_F(Login, ShowsOnlyWhatTheServerSaysOfTheCharacters) {
    ASSERT_TRUE(LogIn("demo", "demo"));
    ASSERT_TRUE(Follow("until shown Form_CharacterSelect"));
    Visitor& visitor = server.visitors.back();
    visitor.Send(35, 2, PacketWriter().Write<uint8_t>(3));
    EXPECT_TRUE(Tells(20672));
    visitor.Send(63, 1, PacketWriter().Write<uint8_t>(7, 1, 97, 1, 1));  // neither place nor end
    visitor.Send(9, 3, PacketWriter().Write<uint8_t>(0));                // nobody waits for a name
    // The last byte is the place, 0 for the left and 1 for the right. The right one was empty from
    // the start, so emptying a place twice has to be harmless.
    visitor.Send(35, 2, PacketWriter().Write<uint8_t>(1, 0));
    visitor.Send(35, 2, PacketWriter().Write<uint8_t>(1, 1));
    EXPECT_TRUE(Follow("until shown Select_Empty_L\nexpect shown Select_Empty_R"));
}

}  // namespace
