/*
 * Checks what LoginRecords keeps between runs: the last manual login of each database and the
 * latest accounts. The fixture gives each test its own folder and settings file, so what is saved
 * goes through Settings to a real file and can be read back or changed there.
 */
#include <gmock/gmock.h>

#include "client/login/LoginRecords.h"
#include "engine/core/World.h"
#include "engine/resource/Files.h"
#include "engine/resource/Secrets.h"
#include "engine/resource/Settings.h"
#include "tests/engine/TestFolder.h"

namespace {

class Remembered : public testing::Test {
protected:
    // m_records is already built when this body runs, so its creation must not need opened
    // settings.
    Remembered() {
        Files::SetFolders(m_folder.Path("data"), m_folder.Path("cache"));
        Settings::Open(m_folder.Path("data/settings.json"));
    }
    TestFolder m_folder;
    World m_world;
    Ref<LoginRecords> m_records = SceneObject::Create("Game")->Add<LoginRecords>();
};

TEST_F(Remembered, LoginsAreReadOnlyWhole) {
    const std::string password = Secrets::Seal("secret"), none = Secrets::Seal("");
    const auto good = RAutoLoginInfo::FromSaveString(" 1 ; 3;anna ; " + password + " ;Right ");
    EXPECT_TRUE(good.IsCompleteManual());
    EXPECT_EQ(good.DBNo, 3);
    EXPECT_EQ(good.Account, "anna");
    EXPECT_EQ(good.Password, "secret");
    EXPECT_EQ(good.eCharLR, E_SelectLR::Right);
    EXPECT_EQ(RAutoLoginInfo::FromSaveString(good.ToSaveString()).Password, "secret");

    // One bad field empties the whole record, so no half-read login is left. A semicolon inside
    // the account gives one field too many, and the password has to be sealed and not empty.
    for (const std::string& text :
         {std::string(), std::string("1"), "x;3;anna;" + password + ";Right",
          "1;x;anna;" + password + ";Right", "1;3;;" + password + ";Right", "1;3;anna;" + none + ";Right",
          std::string("1;3;anna;secret;Right"), "1;3;anna;" + password + ";None",
          "1;3;an;na;" + password + ";Right", "2;3;anna;" + password + ";Right"}) {
        const auto read = RAutoLoginInfo::FromSaveString(text);
        EXPECT_FALSE(read.IsCompleteManual()) << text;
        EXPECT_EQ(read.DBNo, 0) << text;
    }
}

TEST_F(Remembered, TheLastLoginOfEachDatabase) {
    m_records->m_rManualLoginInfo = {1, "anna", "secret", E_SelectLR::Left};
    m_records->SaveManualLoginInfo();
    m_records->m_rManualLoginInfo = {2, "berta", "secret", E_SelectLR::Right};
    m_records->SaveManualLoginInfo();
    // Without a chosen side the login is not saved, so berta stays the last one of database 2. The
    // failed load at the end also clears what the one before had read.
    m_records->m_rManualLoginInfo = {2, "clara", "secret"};  // has chosen no character yet
    m_records->SaveManualLoginInfo();

    EXPECT_TRUE(m_records->LoadAutoLoginInfo());
    EXPECT_EQ(m_records->m_rAutoLoginInfo.Account, "berta");
    EXPECT_TRUE(m_records->LoadLoginInfo(1));
    EXPECT_EQ(m_records->m_rAutoLoginInfo.Account, "anna");
    EXPECT_FALSE(m_records->LoadLoginInfo(3));
    EXPECT_EQ(m_records->m_rAutoLoginInfo.Account, "");
}

TEST_F(Remembered, TheFiveLatestAccounts) {
    // After f the list is f, e, d, c, b, and a has dropped out. The second c moves to the front
    // instead of standing twice, and the empty name is ignored.
    for (const char* name : {"a", "b", "c", "d", "e", "f", "c", ""}) m_records->RememberAccount(name);
    EXPECT_THAT(m_records->Accounts(), testing::ElementsAre("c", "f", "e", "d", "b"));
}

TEST_F(Remembered, AccountsOfTwoClientsAtOnce) {
    const std::string file = m_folder.Path("data/settings.json");
    for (const char* name : {"a", "b", "c"}) m_records->RememberAccount(name);
    const std::string before = *Files::ReadText(file);
    m_records->RememberAccount("a");
    m_records->RememberAccount("d");
    const std::string others = *Files::ReadText(file);

    Files::Write(file, before);
    Settings::Open(file);
    // The file now holds d, a, c, b, as if another client had written it after this one opened its
    // settings. Adding b has to read it again; the old list c, b, a would give b, c, a and lose d.
    Files::Write(file, others);
    m_records->RememberAccount("b");
    Settings::Open(file);
    EXPECT_THAT(m_records->Accounts(), testing::ElementsAre("b", "d", "a", "c"));
}

}  // namespace
