// The whole client against the servers of the sample world, played by script from the first picture on.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/app/CGame.h"
#include "client/app/Managers.h"
#include "client/app/QZ.h"
#include "client/boot/AutoLogin.h"
#include "client/boot/LoginCharacters.h"
#include "client/boot/LoginRecords.h"
#include "client/chars/Cplayer.h"
#include "client/fightui/CAutoPlayManager.h"
#include "client/types/gString.h"
#include "engine/app/App.h"
#include "engine/app/Driver.h"
#include "engine/resource/Config.h"
#include "engine/resource/Files.h"
#include "engine/resource/Settings.h"
#include "sample/pack/Content.h"
#include "sample/pack/ControlFiles.h"
#include "sample/pack/Packer.h"
#include "sample/pack/Tables.h"
#include "sample/server/FileServer.h"
#include "sample/server/GameServer.h"
#include "tests/engine/TestFolder.h"

namespace {

// Lets the server answer within the client's frames.
class ServerPump final : public Component {
public:
    std::vector<GameServer*> servers;

private:
    void OnFrame() override {
        for (GameServer* server : servers) server->Update();
    }
};

class Login : public testing::Test {
protected:
    static void SetUpTestSuite() {
        s_world = std::make_unique<TestFolder>();
        std::filesystem::create_directories(s_world->Path("source/pictures"));
        Packer packer(s_world->Path("out"));
        const std::string content = PROJECT_FOLDER "/sample/content";
        // Of the pictures only those that give buttons their size.
        for (const char* part : {"Style.css", "Common.svg", "parts", "interface", "login"})
            std::filesystem::copy(content + "/pictures/" + part, s_world->Path("source/pictures/") + part,
                                  std::filesystem::copy_options::recursive);
        s_world->Write("source/pictures/Atlases.xml",
                       "<atlases><atlas name='Atlas_Common' from='interface'/>"
                       "<atlas name='Atlas_Login' from='login/Login.svg'/></atlases>");
        PackPictures(packer, s_world->Path("source"));
        PackForms(packer, content);
        PackTexts(packer, content);
        PackTables(packer, content);
        PackControlFiles(packer, content);
        ASSERT_EQ(packer.Run(), 0);
        ListBundles(s_world->Path("out"));
    }
    static void TearDownTestSuite() { s_world.reset(); }

    Login() {
        Files::SetFolders(m_folder.Path("data"), m_folder.Path("cache"));
        Settings::Open(m_folder.Path("data/settings.json"));
        Config::Override("download.address", "http://127.0.0.1:" + std::to_string(m_files.Port()));
        Config::Override("wire.port", std::to_string(m_server.Port()));
        Resources::SetFolders({s_world->Path("out/shipped")});
        Start();
    }

    void Start() {
        m_app.emplace(App::Options{.width = 800, .height = 450, .display = App::Options::Display::None});
        const auto pump = SceneObject::Create("Pump");
        pump->KeepOnLoad();
        pump->Add<ServerPump>()->servers = {&m_server, &m_other};
        SceneLoader::Load("0_Game");
    }
    void Restart() {
        m_app.reset();
        Settings::Open(m_folder.Path("data/settings.json"));
        Start();
    }

    // True when every step of the script held. Nobody sees the pictures.
    bool Follow(std::string_view script) {
        std::string steps = "speed 5\n";
        while (!script.empty())
            if (const auto line = NextLine(script); !line.starts_with("picture"))
                steps.append(line).append("\n");
        return Driver(*m_app, m_folder.Write("script.txt", steps)).Run() == 0;
    }
    bool LogIn(const std::string& account, const std::string& password) {
        return Follow(
            "until shown Btn_OtherID 60\ntap Btn_OtherID\nuntil shown Form_IdPassword\n"
            "tap Input_Account\ntype " +
            account + "\ntap Input_Password\ntype " + password + "\ntap Btn_Login_L\n");
    }
    bool Says(int text) {
        return Follow("until shown Form_WarningMsg 60\nexpect Lab_Msg has \"" + gString::STR(text) + "\"\n");
    }

    static inline std::unique_ptr<TestFolder> s_world;
    TestFolder m_folder;
    FileServer m_files{s_world->Path("out/served")};
    GameServer m_server, m_other{"127.0.0.2", m_server.Port(), 0, 101};
    std::optional<App> m_app;
};

TEST_F(Login, TheWayOfTheTourLeadsIntoTheGame) {
    ASSERT_TRUE(Follow(Files::ReadText(PROJECT_FOLDER "/tour/login.txt").value()));
    EXPECT_EQ(QZ::InGamePlayer()->Name, "小满儿");
    EXPECT_EQ(QZ::InGamePlayer()->m_strAccount, "newcomer");
    ASSERT_TRUE(m_other.accounts.Find("newcomer"));
    const Character& made = m_other.accounts.Find("newcomer")->characters[0].value();
    EXPECT_EQ(made.figure, 2);
    EXPECT_EQ(made.element, 3);
    EXPECT_EQ(made.colours1, 444'644'444);  // redder hair
    EXPECT_THAT(made.attributes, testing::ElementsAre(4, 4, 2, 1, 7));

    // The next time one tap is enough. Nobody can read the password in the meantime.
    const std::string settings = Files::ReadText(m_folder.Path("data/settings.json")).value();
    EXPECT_THAT(settings, testing::HasSubstr("newcomer"));
    EXPECT_THAT(settings, testing::Not(testing::HasSubstr("secret")));
    Restart();
    ASSERT_TRUE(
        Follow("until shown Btn_PLAYimmediately 60\nexpect Label_DBTitle text 秋枫\n"
               "tap Btn_PLAYimmediately\nuntil gone UI_Login 60"));
    EXPECT_EQ(QZ::InGamePlayer()->Name, "小满儿");
}

TEST_F(Login, TellsWhyItWasRefusedAndLetsThePlayerTryAgain) {
    ASSERT_TRUE(LogIn("nobody", "secret"));
    ASSERT_TRUE(Says(1800005));
    ASSERT_TRUE(
        Follow("expect Lab_Msg has nobody\ntap Btn_Confirm\nuntil shown Form_IdPassword\n"
               "expect Input_Account text nobody"));
    ASSERT_TRUE(Follow("tap Btn_Prev_L"));
    ASSERT_TRUE(LogIn("demo2", "wrong"));
}

}  // namespace
