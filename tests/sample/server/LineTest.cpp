// The whole client on the line to the sample world, and what becomes of it when the line ends.
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <random>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/resources/UH_CBeforeGameStartDownloadsHandler.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CBlackMask.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/base/ui/UIHandle.h"
#include "client/game/CGame.h"
#include "engine/app/App.h"
#include "engine/core/Log.h"
#include "engine/text/Label.h"
#include "tests/sample/WorldTest.h"

namespace {

class Line : public WorldTest {
protected:
    // Each test begins where a login is possible. ASSERT_TRUE can't be used in a constructor, as
    // it returns from the function.
    Line() { EXPECT_TRUE(Until(MayLogIn)); }

    // Before that, questions about missing files could come in between.
    static bool MayLogIn() {
        return UH_CBeforeGameStartDownloadsHandler::IsComplete() && !Manager<CGame>()->IsLoading();
    }
    // Lets both sides go on until something holds.
    bool Until(const std::function<bool()>& holds) {
        // Gives up after 600 steps and asks once more at the end, so that success in the last step
        // counts.
        for (int i = 0; i < 600 && !holds(); ++i) Step();
        return holds();
    }
    bool Connect(int port) {
        // Stays empty until the client reports, which tells "no answer yet" from "failed".
        std::optional<bool> connected;
        Manager<CConnect>()->DoConnect(
            "127.0.0.1", port,
            Action<bool>::Do(Manager<CGame>().Get(), [&](bool worked) { connected = worked; }));
        return Until([&] { return connected.has_value(); }) && *connected;
    }
    bool Connect() {
        // Waits for earlier visitors to leave first, so that visitors.back() is the new line
        // afterwards. The client may know of the connection before the server does, hence the
        // second wait.
        return Until([&] { return server.visitors.empty(); }) && Connect(server.Port()) &&
               Until([&] { return !server.visitors.empty(); });
    }
    bool Asks(int text) {
        return Until([&] {
            // The form alone isn't enough: it is shared by all questions, so its label must also
            // show the text with this number.
            const auto box = Form<CUI_WarningMsgForm>();
            const auto label = World::Find("UI Root_Form/Form_WarningMsg/Lab_Msg");
            return box->FormVisible() && (label && label->Get<Label>()->Text() == gString::STR(text));
        });
    }
    void EnterGame() {
        Manager<CGame>()->DoLoadLevel(E_GameScene::GameScene);
        ASSERT_TRUE(Until(QZ::IsInGame));
    }
};

TEST_F(Line, LeadsBackToTheLoginWhenItEnds) {
    ASSERT_TRUE(Connect());
    EnterGame();

    server.visitors.back().Send(0, 39);
    ASSERT_TRUE(Asks(10300));
    EXPECT_TRUE(Form<CBlackMask>()->Visible());
    Form<CUI_WarningMsgForm>()->DoClickConfirm();
    ASSERT_TRUE(Until([] { return Manager<CGame>()->InLoginScene() && !Manager<CGame>()->IsLoading(); }));
    EXPECT_FALSE(Form<CBlackMask>()->Visible());
    EXPECT_FALSE(Manager<CConnect>()->IsConnecting());

    ASSERT_TRUE(Connect());  // the same client goes on
    EXPECT_TRUE(Manager<CConnect>()->IsConnecting());
}

// Here the test itself plays the server on a bare port. It sends the first 50 bytes of a message
// that holds 100 and closes, so the client is left with an unfinished piece.
TEST_F(Line, ThatBreaksInAMessageIsReportedAndLeavesNothingBehind) {
    GamePort broken;
    ASSERT_TRUE(Connect(broken.Number()));
    EnterGame();
    // Connect has succeeded before this call, since the system completes connections to a
    // listening port by itself and keeps them until they are accepted.
    const int socket = broken.Accept();
    ASSERT_GE(socket, 0);
    const std::string message = Frame({std::string(100, '\1')});
    ASSERT_EQ(send(socket, message.data(), 50, 0), 50);
    ::close(socket);
    ASSERT_TRUE(Asks(10060));
    Form<CUI_WarningMsgForm>()->DoClickConfirm();
    ASSERT_TRUE(Until([] { return Manager<CGame>()->InLoginScene() && !Manager<CGame>()->IsLoading(); }));

    ASSERT_TRUE(Connect());
    server.visitors.back().Send(0, 39);  // is understood, whatever the last line has left unfinished
    EXPECT_TRUE(Asks(10300));
}

TEST_F(Line, CanAskTheClientToStartAnewOrToQuit) {
    const auto before = Manager<CGame>();
    ASSERT_TRUE(Connect());
    server.visitors.back().Send(0, 65);
    ASSERT_TRUE(Asks(72116));
    Form<CUI_WarningMsgForm>()->DoClickConfirm();
    // Confirming replaces the managers at once: the reference taken at the start no longer leads
    // to a living CGame.
    EXPECT_FALSE(before);
    ASSERT_TRUE(Until(MayLogIn));

    ASSERT_TRUE(Connect());
    server.visitors.back().Send(0, 65);
    ASSERT_TRUE(Asks(72116));
    EXPECT_FALSE(App::IsQuitting());
    Form<CUI_WarningMsgForm>()->DoClickCancel();
    EXPECT_TRUE(App::IsQuitting());
}

TEST_F(Line, BringsNoticesThatRiseOverThePicture) {
    EnterGame();
    // Handed to the client directly, without a connection: type 0x39, kind 3 and one field with
    // the value 2. The escape \x39 ends at the next backslash, so these are three bytes.
    RevMessage({"\x39\3\2"});
    const auto line = [] { return World::Find("UI Root_Form/FlyMsgPanel/Msg"); };
    ASSERT_TRUE(Until([&] { return bool(line()); }));
    EXPECT_EQ(line()->Get<Label>()->Text(), "[00FF00]" + gString::STR(80057) + gString::STR(80056));
}

// Every type and kind with random fields, to all who handle messages. MESSAGE_ROUNDS=100 tries longer.
TEST_F(Line, CarriesNothingThatTheClientCannotStand) {
    EnterGame();
    const char* wanted = std::getenv("MESSAGE_ROUNDS");
    const int rounds = wanted ? std::atoi(wanted) : 1;
    std::mt19937 random(1);
    Log::SetLevel(static_cast<Log::Level>(4));  // thousands of complaints are right here
    for (int round = 0; round < rounds; ++round)
        for (int message = 0; message < 0x10000; ++message) {
            // The high byte is the type and the low one the kind: 0x3903 becomes type 0x39, kind
            // 3. One round covers all 65536 pairs.
            std::string bytes{static_cast<char>(message >> 8), static_cast<char>(message)};
            // Most messages get fewer than 60 random bytes, and about one in eight gets up to
            // 1999, for handlers that read long lists.
            bytes.resize(2 + random() % (random() % 8 ? 60 : 2000));
            for (size_t i = 2; i < bytes.size(); ++i) bytes[i] = static_cast<char>(random());
            RevMessage({std::move(bytes)});
            // One step after the last kind of each type lets the client's objects act on what they
            // were told, which may fail later than the message itself.
            if (message % 256 == 255) Step();
        }
    Log::SetLevel(Log::Level::Info);
    // Whatever state the noise has left, the way back to the login must still work.
    Manager<CGame>()->DisconnectToLogin();
    EXPECT_TRUE(Until([] { return Manager<CGame>()->InLoginScene() && !Manager<CGame>()->IsLoading(); }));
}

}  // namespace
