// The whole client from its first frame, with the sample world's files, against servers of all kinds.
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <mutex>
#include <regex>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CDupReward.h"
#include "client/base/data/CFightLightData.h"
#include "client/base/data/CForumData.h"
#include "client/base/data/CPackingIDData.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/CPackageVersionManager.h"
#include "client/base/resources/CServerIPData.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/base/ui/UIHandle.h"
#include "client/game/CGame.h"
#include "client/hud/system/CUI_SystemForm.h"
#include "client/login/CChangeServerManager.h"
#include "client/login/CUI_Login.h"
#include "client/login/LoginServers.h"
#include "engine/app/App.h"
#include "engine/app/Driver.h"
#include "engine/resource/Config.h"
#include "engine/resource/Files.h"
#include "engine/resource/Settings.h"
#include "engine/widgets/Button.h"
#include "sample/pack/Content.h"
#include "sample/pack/ControlFiles.h"
#include "sample/pack/Packer.h"
#include "sample/pack/Tables.h"
#include "sample/server/WebServer.h"
#include "tests/Folders.h"
#include "tests/engine/TestFolder.h"
#include "tests/engine/ZipFile.h"

using namespace std::string_literals;

namespace {

// Starts the client against a web server in the same process. The packed files are shared by the
// suite, while server, data folder and client belong to one test. A test calls Begin, steps the
// client with Until, bends the answers with SetFault and learns from Asked how often a file was
// wanted. The server answers on other threads, so what it shares with the test is locked or
// atomic.
class WholeStart : public testing::Test {
protected:
    using Answer = std::function<void(httplib::Response&)>;

    // All but the pictures, which take a while to draw.
    static void SetUpTestSuite() {
        const std::string content = ProjectPath("sample/content");
        s_world = std::make_unique<TestFolder>();
        Packer packer(s_world->Path());
        PackForms(packer, content);
        PackTexts(packer, content);
        PackTables(packer, content);
        PackControlFiles(packer, content);
        s_world->Write("served/Android/BGM/BGM0013.bundle", MakeZip({{"Login", ""}}));
        // An assertion here would only skip the tests, and ctest doesn't mind that.
        if (packer.Run() != 0 || ListBundles(s_world->Path()) != 0) std::exit(EXIT_FAILURE);
    }
    static void TearDownTestSuite() { s_world.reset(); }

    WholeStart() {
        Log::SetLevel(Log::Level::Error);
        // One folder for the length of a test: a second Begin finds what the first one stored,
        // another test doesn't.
        Files::SetFolders(folder.Path("data"), folder.Path("data/cache"));
        Settings::Open(folder.Path("data/settings.json"));
        Resources::SetFolders({s_world->Path("shipped")});
        server.set_keep_alive_max_count(1);  // so that it stops at once
        server.set_mount_point("/", s_world->Path("served"));
        // Counts a request before it looks for a fault, so that failed ones count, too. Unhandled
        // passes the request on to the mounted folder and to handlers that a test adds.
        server.set_pre_routing_handler([this](const auto& ask, auto& answer) {
            const std::lock_guard lock(mutex);
            ++asked[ask.path];
            if (!fault) return httplib::Server::HandlerResponse::Unhandled;
            fault(answer);
            return httplib::Server::HandlerResponse::Handled;
        });
        // The port is asked for once the server has begun, and the address has to be set before
        // Begin makes the client.
        server.Begin();
        Config::Override("download.address", "http://127.0.0.1:" + std::to_string(server.Port()));
        Config::Override("download.patience", "1");
    }
    // The client goes first, while its server still answers. Then ending lets go of a handler that
    // waits for it, before the server is told to end. Folders and log level outlive the test, so
    // they are put back.
    ~WholeStart() override {
        app.reset();
        ending = true;
        server.End();
        Resources::SetFolders({});
        Log::SetLevel(Log::Level::Info);
    }

    void Begin() {
        app.emplace(App::Options{.display = App::Options::Display::None});
        SceneLoader::Load("0_Game");
    }
    // Steps until something holds; a question ends it, too.
    template <class Condition>
    bool Until(Condition holds, double seconds = 30) {
        // The condition is looked at before a step, so one that holds already costs none. Time is
        // real, not counted in steps, because the answers come from other threads; the short sleep
        // leaves them room to work.
        const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
        while (!holds()) {
            if (std::chrono::steady_clock::now() > end) return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            app->Step();
        }
        return true;
    }
    static bool MayLogIn() {
        return CUI_Login::Instance() && CUI_Login::Instance()->CurrUIState() == E_LoginUIState::StartUI;
    }
    static bool IsAsked() { return Form<CUI_WarningMsgForm>() && Form<CUI_WarningMsgForm>()->Visible(); }
    void SetFault(Answer answer) {
        const std::lock_guard lock(mutex);
        fault = std::move(answer);
    }
    int Asked(const std::string& file) {
        const std::lock_guard lock(mutex);
        return asked["/Android/" + file];
    }

    // What a test changes in the served folder stays for those that run after it, unless it writes
    // the old text back.
    static inline std::unique_ptr<TestFolder> s_world;
    TestFolder folder;
    WebServer server;
    std::optional<App> app;
    std::atomic<bool> ending = false;

private:
    std::mutex mutex;
    Answer fault;
    std::map<std::string, int> asked;
};

TEST_F(WholeStart, FetchesBundlesOnceOnly) {
    // Both starts use the same data folder. The second finds its bundles there, but asks for the
    // list of versions again, which makes 2.
    for (int start = 0; start < 2; ++start) {
        Begin();
        ASSERT_TRUE(Until(MayLogIn));
        EXPECT_FALSE(IsAsked());
        app.reset();
    }
    for (const char* file : {"Data/Item.Dat", "BGM/BGM0013"})  // the latter for the first screen
        EXPECT_EQ(Asked(file + ".bundle"s), 1) << file;
    EXPECT_EQ(Asked("Data/PackagesVersion.txt"), 2);
}

TEST_F(WholeStart, CanFetchEverythingWhileOnePlays) {
    Begin();
    ASSERT_TRUE(Until(MayLogIn));
    const auto downloads = Manager<CDownloadManager>();
    // Files that haven't begun, that are on their way and that wait in line: 0 means that nothing
    // is to come.
    const auto left = [&] {
        return downloads->DownloadAllFilesLeft() + downloads->NowDownloadingCount() +
               downloads->WaitingCount();
    };
    const auto endAll = [&] {  // a busy machine may take long for all, but not for the next one
        for (int before = left(); before > 0; before = left())
            if (!Until([&] { return left() < before; })) return false;
        return true;
    };
    downloads->DownloadAllFiles();
    ASSERT_TRUE(Until([&] { return downloads->DownloadAllFileCount() > 0; }));
    app->Step(10);
    EXPECT_EQ(downloads->DownloadAllFilesLeft(), downloads->DownloadAllFileCount());  // not before

    Manager<CGame>()->DoLoadLevel(E_GameScene::GameScene);
    ASSERT_TRUE(Until([&] {  // what a change of map calls off comes later
        // There may be nothing to call off yet, so this is tried on each step until it succeeds.
        // The count has to grow then: a file that is called off goes back among those left.
        const int before = downloads->DownloadAllFilesLeft();
        return QZ::CancelDownload("Form_Group") && downloads->DownloadAllFilesLeft() > before;
    }));
    ASSERT_TRUE(endAll());
    const auto form = QZ::CallDownload("Form_IdPassword", "Form/Login/", E_TemplateUseType::LoginForms);
    ASSERT_TRUE(form);  // it lies on the disk, and takes no memory
    ASSERT_TRUE(Until([&] { return !form; }));
    EXPECT_EQ(Asked("Form/Login/Form_IdPassword.bundle"), 1);

    const auto system = Form<CUI_SystemForm>();
    system->Appear();
    ASSERT_TRUE(Until([&] { return bool(system->FShowObj()); }));
    // Takes the count before it closes the panel, then waits until the list of files is asked for
    // again. Half a second has to do for new work to show, since nothing tells that none will
    // come.
    const auto fetchesMore = [&] {  // when the panel is closed
        const int asked = Asked("AllFileList.txt");
        system->FShowObj()->Find("exit_form")->Get<Button>()->onClick();
        return Until([&] { return Asked("AllFileList.txt") > asked; }) &&
               Until([&] { return left() > 0; }, 0.5);
    };
    EXPECT_FALSE(fetchesMore());
    EXPECT_TRUE(downloads->HasAllFiles());

    // Gives all entries of the list the same new version, which makes the files on the disk out of
    // date. Form_IdPassword is therefore asked for a second time.
    const auto publish = [](const char* version) {
        const std::string list = "served/Android/Data/PackagesVersion.txt";
        const std::string before = *Files::ReadText(s_world->Path(list));
        s_world->Write(list, std::regex_replace(before, std::regex(";[0-9]+"), version));
    };
    publish(";2");
    EXPECT_TRUE(fetchesMore());
    ASSERT_TRUE(endAll());
    EXPECT_EQ(Asked("Form/Login/Form_IdPassword.bundle"), 2);
    EXPECT_TRUE(downloads->HasAllFiles());

    publish(";3");
    EXPECT_TRUE(fetchesMore());
    // Set after fetchesMore, since the list itself had to come through. Files that fail leave the
    // queue as well, so endAll gets to its end, but HasAllFiles must say no.
    SetFault([](auto& answer) { answer.status = 503; });
    ASSERT_TRUE(endAll());
    SetFault({});
    EXPECT_FALSE(downloads->HasAllFiles());
    EXPECT_TRUE(fetchesMore());  // what was lost on the way
}

TEST_F(WholeStart, FetchesNothingAnewWhileTheLastFileIsOnItsWay) {
    const std::string list = s_world->Path("served/Android/AllFileList.txt");
    // The name is put at the end of the list, so that it is alone on its way when all else is
    // done.
    Files::Write(list, *Files::ReadText(list) + "\nForm/Slow\n");
    // Holds its answer back until the destructor sets ending, which keeps the download going.
    server.Get("/Android/Form/Slow.bundle", [this](const auto&, auto&) {
        while (!ending) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    });
    // Longer than the fixture's 1, or the client might give the file up before the second call.
    Config::Override("download.patience", "20");
    Begin();
    ASSERT_TRUE(Until(MayLogIn));
    Manager<CGame>()->DoLoadLevel(E_GameScene::GameScene);
    const auto downloads = Manager<CDownloadManager>();
    downloads->DownloadAllFiles();
    ASSERT_TRUE(Until([&] {
        return Asked("Form/Slow.bundle") > 0 && downloads->DownloadAllFilesLeft() == 0 &&
               downloads->NowDownloadingCount() == 1;
    }));
    downloads->DownloadAllFiles();
    ASSERT_TRUE(Until([&] { return Asked("AllFileList.txt") == 2; }));
    // The list came a second time, yet neither the file on its way nor those on the disk may be
    // queued again: nothing may turn up for half a second.
    EXPECT_FALSE(Until([&] { return downloads->DownloadAllFilesLeft() > 0; }, 0.5));
}

TEST_F(WholeStart, AWindowThatCouldNotBeFetchedIsOpenedLater) {
    Begin();
    ASSERT_TRUE(Until(MayLogIn));
    Manager<CGame>()->DoLoadLevel(E_GameScene::GameScene);
    ASSERT_TRUE(Until(QZ::IsInGame));
    const auto button = World::Find("Btn_BackGround_2/Btn_4")->Get<Button>();
    SetFault([](auto& answer) { answer.status = 503; });
    // A tap starts the download and locks the button until that has ended, well or badly. The
    // failed one has to be gone from the download system before the next tap.
    button->onClick();
    EXPECT_FALSE(button->IsEnabled());
    ASSERT_TRUE(Until([&] { return button->IsEnabled(); }));
    EXPECT_FALSE(Manager<CDownloadManager>()->FindOneInDownloadSystem("Form_Group"));
    SetFault({});
    button->onClick();
    EXPECT_TRUE(Until([] { return bool(World::Find("Form_Group")); }));

    // One that the server doesn't have isn't asked for again at once, but its button takes every tap.
    const auto other = World::Find("Btn_BackGround_2/Btn_2")->Get<Button>();
    SetFault([](auto& answer) { answer.status = 404; });
    for (int tap = 0; tap < 2; ++tap) {
        other->onClick();
        EXPECT_TRUE(Until([&] { return other->IsEnabled(); }));
    }
    // The player hears of it, for a double tap once, and can try again at once. First, what he heard before
    // has to fly away.
    const auto follow = [&](const std::string& steps) {
        return Driver(*app, folder.Write("steps.txt", steps)).Run();
    };
    const std::string tap = "tap Btn_BackGround_2/Btn_1\n";
    EXPECT_EQ(
        follow("wait 5\n" + tap + "wait 0.2\n" + tap + "until shown @有些文件没有下载成功。\nwait 0.6\n"), 0);
    EXPECT_EQ(QZ::FormRoot()->Child("FlyMsgPanel")->ChildCount(), 1);
    SetFault({});
    EXPECT_EQ(follow(tap + "until shown Form_Equipment 5\n"), 0);
}

TEST_F(WholeStart, AGameServerIsFoundWhereItHasGone) {
    Begin();
    ASSERT_TRUE(Until(MayLogIn));
    const auto login = CUI_Login::Instance();
    const auto servers = login->Get<LoginServers>();
    login->DoEnterState(E_LoginUIState::ChangeDB);
    ASSERT_TRUE(Until([&] { return login->CurrUIState() == E_LoginUIState::ChangeDB; }));
    const std::string list = s_world->Path("served/Android/Data/SERVER.INI.txt"),
                      before = *Files::ReadText(list);
    // Database 1 was A and becomes B, while A is now number 2 and has a new address.
    Files::Write(list, "1[B]1\nb*127.0.0.3\n2[A]2\na*127.0.0.4");
    servers->ConnectTo("127.0.0.99", {});
    EXPECT_TRUE(Until(
        [] { return Manager<CServerIPData>()->FindOneByDBNo(2)->GSIpList.front().IPAddr == "127.0.0.4"; }));
    Files::Write(list, before);
    // The first tag still says A, and the choice goes by that name: it is number 2 in the list
    // held now, not 1.
    servers->OnChangeDBTagUp(1);  // which still bears the name that it had
    EXPECT_EQ(servers->SelectedDBNo(), 2);
}

TEST_F(WholeStart, OtherServersAreChosenWhileOnePlays) {
    Begin();
    ASSERT_TRUE(Until(MayLogIn));
    Manager<CGame>()->DoLoadLevel(E_GameScene::GameScene);
    ASSERT_TRUE(Until(QZ::IsInGame));
    const auto change = Manager<CChangeServerManager>();
    // Pairs that lead to no server, numbers below zero among them. They have to be turned down
    // before a change begins, so that the player stays in the game.
    for (const auto& [database, server] : {std::pair(0, 1), {9, 0}, {-1, 0}, {0, -1}}) {
        change->ChangeGS(database, server);
        EXPECT_FALSE(change->isChange());
    }
    EXPECT_TRUE(QZ::IsInGame());
    change->ChangeGS(1, 0);
    EXPECT_EQ(change->NewConnectIP(), "127.0.0.2");
    EXPECT_TRUE(Until(MayLogIn));
}

// No file can grow any more.
class FullDisk {
public:
    // Sets the soft limit for the size of files to 0 but leaves the hard one, without which it
    // couldn't simply be raised again. The signal has to be ignored first: by default it ends the
    // process, whereas ignored it lets the write fail with an error.
    FullDisk() {
        getrlimit(RLIMIT_FSIZE, &m_before);
        m_handler = std::signal(SIGXFSZ, SIG_IGN);
        const rlimit none{0, m_before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    // In this order, so that no write meets the limit once the signal counts again.
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &m_before);
        std::signal(SIGXFSZ, m_handler);
    }

private:
    rlimit m_before{};
    void (*m_handler)(int);
};

TEST_F(WholeStart, NeedsNoRoomOnTheDisk) {
    // Made before Begin, so that the start can't store anything either. It holds for the whole
    // process, so the test itself can't write files from here on.
    const FullDisk full;
    Begin();
    ASSERT_TRUE(Until([] { return MayLogIn() || IsAsked(); }));
    EXPECT_TRUE(MayLogIn());

    // Settings are tried again, but don't fill the log.
    int complaints = 0;
    // Adds 1 for a message about the settings file. The listener refers to a local, so the former
    // one has to be back before the test ends.
    const auto former = Log::Listen(
        [&](auto, std::string_view where, auto) { complaints += where.ends_with("settings.json"); });
    Settings::Set("number", 1);
    app->Step(600);
    Log::Listen(former);
    EXPECT_EQ(complaints, 1);
}

TEST_F(WholeStart, SurvivesEveryKindOfServer) {
    // An answer goes to all requests of a start. The redirect therefore leads to a path that
    // redirects again, without end.
    const std::pair<const char*, Answer> faults[] = {
        {"lacks everything", [](auto& answer) { answer.status = 404; }},
        {"is broken", [](auto& answer) { answer.status = 500; }},
        {"sends a page of its own",
         [](auto& answer) {
             answer.set_content("<html>\n<script>a[0] = 1;</script>\nWelcome to the hotel", "text/html");
         }},
        {"sends nothing", [](auto&) {}},
        {"sends nonsense",
         [](auto& answer) {
             // The s after the literal keeps the zero byte inside the text instead of ending it
             // there.
             answer.set_content("\x80\0\xFF;1\n[*::;//\r\n\xFE"s, "application/octet-stream");
         }},
        {"breaks off",
         [](auto& answer) {
             // Promises 100000 bytes, sends 4 and gives up, so the length doesn't agree with what
             // came.
             answer.set_content_provider(100000, "text/plain", [](size_t, size_t, httplib::DataSink& sink) {
                 sink.write("half", 4);
                 return false;
             });
         }},
        {"sends in circles", [](auto& answer) { answer.set_redirect("/Android/Data/SERVER.INI.txt"); }},
    };
    for (const auto& [what, answer] : faults) {
        SetFault(answer);
        Begin();
        ASSERT_TRUE(Until(IsAsked)) << "A server that " << what;
        EXPECT_FALSE(MayLogIn()) << what;
        SetFault({});
        // Several files may have to be asked about.
        ASSERT_TRUE(Until([&] {
            if (IsAsked()) Form<CUI_WarningMsgForm>()->DoClickConfirm();
            return MayLogIn();
        })) << "After a server that "
            << what;
        // What nobody waits for comes, too.
        EXPECT_TRUE(Until([] {
            return !DataMgrs::ForumData->ForumURL().empty() && DataMgrs::PackingIDData->Count() > 0 &&
                   DataMgrs::DupReward->Count() > 0 &&
                   !DataMgrs::FightLightData->Get3DObjectName("S201F").empty();
        })) << what;
        EXPECT_NE(Manager<CPackageVersionManager>()->GetPackageCRC("Item.Dat"), 0u) << what;
        // The client goes before its cache. If the cache stayed, the next start could find its
        // files on the disk and wouldn't meet the fault.
        app.reset();
        Files::Remove(Files::CacheFolder());
    }
}

}  // namespace
