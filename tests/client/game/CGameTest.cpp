/*
 * Runs the client with no display from the scene "0_Game" up to the login, then throws the running
 * game away and checks that the same steps bring up a new CGame object.
 */
#include <gtest/gtest.h>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/gString.h"
#include "client/game/CGame.h"
#include "engine/app/App.h"
#include "engine/resource/Resources.h"
#include "tests/Folders.h"
#include "tests/engine/TestFolder.h"

namespace {

class Client : public testing::Test {
protected:
    Client() {
        m_shipped.Write("Data/Messages.txt", "\uFEFF10=first");  // as some editors save it
        Resources::SetFolders({ProjectPath("sample/content/forms"), m_shipped.Path("")});
        SceneLoader::Load("0_Game");
        m_app.Step(3);
    }
    // The folders are static state that would outlast this test, and the destructor body runs
    // before m_shipped goes, so the list is empty again before its folder does.
    ~Client() override { Resources::SetFolders({}); }
    TestFolder m_shipped;
    App m_app{{.display = App::Options::Display::None}};
};

TEST_F(Client, ComesUpWithTheLoginScene) {
    EXPECT_EQ(SceneLoader::Current(), "Login");
    EXPECT_FALSE(Manager<CGame>()->IsLoading());
    EXPECT_TRUE(QZ::MainCamera());
    EXPECT_EQ(gString::STR(10), "first");
}

TEST_F(Client, StartsAnewFromNothing) {
    const auto before = Manager<CGame>();
    before->DisconnectTo0_Game();
    EXPECT_TRUE(QZ::GameClosed());
    EXPECT_FALSE(Manager<CGame>());
    m_app.Step(3);
    EXPECT_FALSE(QZ::GameClosed());
    EXPECT_EQ(SceneLoader::Current(), "Login");
    EXPECT_NE(Manager<CGame>(), before);
}

}  // namespace
