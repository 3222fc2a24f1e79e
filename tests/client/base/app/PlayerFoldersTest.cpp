/*
 * Checks which folder a client gets for its settings, saves and downloads, depending on its
 * configuration, and what it takes over from the folder that clients once shared. Each start
 * writes the configuration and address list into a temporary home, lets PlayerFolders choose, and
 * then opens the settings found in the chosen folder. Tests therefore switch between operators by
 * starting again within one home, where earlier folders remain.
 */
#include <gmock/gmock.h>

#include "client/base/app/PlayerFolders.h"
#include "engine/resource/Config.h"
#include "engine/resource/Files.h"
#include "engine/resource/Secrets.h"
#include "engine/resource/Settings.h"
#include "tests/client/base/data/Tables.h"
#include "tests/engine/TestFolder.h"

namespace {

class FoldersOfPlayers : public testing::Test {
protected:
    FoldersOfPlayers() {
        setenv("XDG_DATA_HOME", m_home.Path("data").c_str(), 1);
        setenv("XDG_CACHE_HOME", m_home.Path("cache").c_str(), 1);
        Config::Override("download.address", "");
    }
    // The environment and the resource folders belong to the whole process and would otherwise
    // reach the tests that run after this one.
    ~FoldersOfPlayers() override {
        Resources::SetFolders({});
        for (const char* variable : {"XDG_DATA_HOME", "XDG_CACHE_HOME"}) unsetenv(variable);
    }

    // As that operator's client starts. Returns the folder.
    std::string Start(const std::string& settings, const std::string& addresses = "HK::http://a.example/") {
        m_home.Write("shipped/Data/DownloadUrlPath.txt", addresses);
        Resources::SetFolders({m_home.Path("shipped")});
        Config::Load(m_home.Write("client.json", settings));
        // Drops the folders of the previous start before Choose settles new ones; the settings can
        // be opened only after that, since their path comes from the choice.
        Files::SetFolders({}, {});
        PlayerFolders::Choose();
        Settings::Open(Files::DataFolder() + "/settings.json");
        // What follows the common folder, such as "/d.example". The cache must end in the same
        // part, so that both kinds of files are separated alike.
        const std::string folder = Files::DataFolder().substr(m_common.size());
        EXPECT_EQ(Files::CacheFolder(), m_home.Path("cache/world-client") + folder);
        return folder;
    }

    // Must stay above m_common, whose initializer uses it.
    const TestFolder m_home;
    const std::string m_common = m_home.Path("data/world-client");
};

TEST_F(FoldersOfPlayers, HaveAFolderForEachOperator) {
    const std::string titled = R"({"window": {"title": "My world"}})", address = "HK::https://b.example/";
    // A set keeps equal folders once, so seven starts here and one with an overridden address make
    // eight only if no two share a folder.
    std::set<std::string> folders{
        Start("{}"),
        Start("{}", address),
        Start(titled),
        Start(titled, address),
        Start(R"({"player": {"folder": "d.example"}})"),
        Start(R"({"player": {"folder": "D.example"}})"),
        Start(R"({"player": {"folder": "云溪物语"}})"),
    };
    Config::Override("download.address", "https://c.example/");
    folders.insert(Start("{}"));
    Config::Override("download.address", "");
    EXPECT_THAT(folders, testing::SizeIs(8));
    EXPECT_FALSE(folders.contains(""));
    // The lines ahead of the HK address have no influence on the folder.
    EXPECT_EQ(Start(titled, "// moved\nDEVELOP::http://x/\n" + address), Start(titled, address));
    // A folder given by name outweighs both title and address, so changing those leaves the
    // player's files where they are.
    EXPECT_EQ(Start(R"({"player": {"folder": "d.example"}, "window": {"title": "New"}})", address),
              "/d.example");

    const std::string own = Start("{}");
    const std::string tooLong(300, 'a');
    // A refused name leaves the client in the folder it would have without one, and logs a single
    // line. The c_str() keeps the list to one element type, which its deduction needs.
    for (const std::string name : {".", "..", "../a", "/a", "a/../..", tooLong.c_str(), "a\\\\b", "SaveData",
                                   "SaveData/a", "settings.json", "key"}) {
        const Logged log;
        EXPECT_EQ(Start(R"({"player": {"folder": ")" + name + "\"}}"), own) << name;
        EXPECT_THAT(log.lines,
                    testing::ElementsAre("client.json: \"player.folder\" is no name for a folder"));
    }
    EXPECT_EQ(Start(R"({"player": {"folder": ""}})"), own);
}

TEST_F(FoldersOfPlayers, KeepWhatOlderClientsLeftButForTheirPasswords) {
    Files::SetFolders(m_common, m_home.Path("cache"));
    Settings::Open(m_common + "/settings.json");
    Settings::Set("volume", 3);
    const std::string password = Secrets::Seal("secret");
    EXPECT_TRUE(Settings::Save());
    m_home.Write("data/world-client/SaveData/FightReviewData/1_7.dat", "a fight");
    const std::string download = m_home.Write("cache/world-client/bundles/old", "a bundle");

    for (const char* client : {"a.example", "b.example"}) {
        Start(R"({"player": {"folder": ")" + std::string(client) + "\"}}");
        // The second client also finds 3, not the 5 saved by the first: each takes over the common
        // folder's settings, not another client's.
        EXPECT_EQ(Settings::GetInt("volume"), 3) << client;
        EXPECT_EQ(Files::ReadText(Files::DataFolder() + "/SaveData/FightReviewData/1_7.dat"), "a fight");
        EXPECT_EQ(Secrets::Unseal(password), std::nullopt);
        EXPECT_FALSE(Files::Exists(download));
        Settings::Set("volume", 5);
        EXPECT_TRUE(Settings::Save());
    }
    Start(R"({"player": {"folder": "a.example"}})");
    // A folder that has settings of its own is not filled from the common one again, or this would
    // be 3.
    EXPECT_EQ(Settings::GetInt("volume"), 5);

    Files::SetFolders(m_common, m_home.Path("cache"));  // the older client once more
    Settings::Open(m_common + "/settings.json");
    // The common folder was copied from, not moved or changed, so the older client still reads its
    // volume and its password.
    EXPECT_EQ(Settings::GetInt("volume"), 3);
    EXPECT_EQ(Secrets::Unseal(password), "secret");
}

}  // namespace
