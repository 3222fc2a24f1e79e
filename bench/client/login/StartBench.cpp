// What somebody waits for who starts the client, in frames as long as on a screen, with the files of a real
// server on this machine.
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <unistd.h>

#include <filesystem>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/login/CUI_Login.h"
#include "engine/app/App.h"
#include "engine/resource/Config.h"
#include "engine/resource/Files.h"
#include "engine/resource/Resources.h"
#include "engine/resource/Settings.h"
#include "sample/pack/Atlases.h"
#include "sample/pack/Content.h"
#include "sample/server/FileServer.h"
#include "tests/Folders.h"

namespace fs = std::filesystem;

namespace {

// A new player's computer.
class Computer {
public:
    // The folders are set before the settings are opened, and both lie in a folder of this
    // process, so a run neither reads nor changes what a real player has there.
    Computer() {
        Files::SetFolders(m_folder / "data", m_folder / "cache");
        Settings::Open(m_folder / "data/settings.json");
    }
    // Everything goes with the object, so the next benchmark in the same process, which gets the
    // same folder name, starts with an empty one.
    ~Computer() { fs::remove_all(m_folder); }
    fs::path Folder() const { return m_folder; }

private:
    const fs::path m_folder = fs::temp_directory_path() / fmt::format("start-{}", getpid());
};

// The port is known only once the server exists, so the address is set after it.
void UseServer(const FileServer& server) {
    Config::Override("download.address", fmt::format("http://127.0.0.1:{}", server.Port()));
}

// Where ./play has its world, too. Made when it isn't there, which takes a while.
fs::path World() {
    // Found from the program's own path, not from the working directory, so it doesn't matter
    // where the benchmark is started.
    const fs::path world = fs::read_symlink("/proc/self/exe").parent_path() / "world";
    // Being static, this packs once in a process, however often World is called. Its result stays,
    // so after a failure each later call throws as well.
    static const int failed = PackWorld(ProjectPath("sample/content"), world);
    if (failed) throw std::runtime_error("the sample world can't be packed");
    return world;
}

bool MayLogIn() {
    return CUI_Login::Instance() && CUI_Login::Instance()->CurrUIState() == E_LoginUIState::StartUI;
}

// Both kinds of start take the same way; they differ only in whether the cache is emptied before
// each pass.
void ToTheLogin(benchmark::State& state, bool firstTime) {
    // Declared first and so destroyed last: the folder is removed only when the server and the
    // clients are gone.
    const Computer computer;
    FileServer server(World() / "served");
    server.BeAway(std::chrono::milliseconds(state.range()));
    UseServer(server);
    // Used for the trial start and for the measured ones. It returns the app, so that its end can
    // be kept out of the time.
    const auto start = [] {
        Resources::SetFolders({World() / "shipped"});
        auto app = std::make_unique<App>(App::Options{.display = App::Options::Display::Offscreen});
        SceneLoader::Load("0_Game");
        while (!MayLogIn()) app->RunFrame();
        app->RunFrame();  // with which one sees it
        return app;
    };
    // The result is dropped, so this client ends at once. It leaves a filled cache for the later
    // starts, and the packing of the world is done before the clock runs.
    start();
    for (auto _ : state) {
        state.PauseTiming();
        if (firstTime) Files::Remove(Files::CacheFolder());
        state.ResumeTiming();
        auto app = start();
        state.PauseTiming();
        app.reset();
        Resources::SetFolders({});
        // The timer has to run again at the end of a pass, because the next one begins by pausing
        // it.
        state.ResumeTiming();
    }
}

// The argument is how many milliseconds away the server is.
void FirstStart(benchmark::State& state) { ToTheLogin(state, true); }
void LaterStart(benchmark::State& state) { ToTheLogin(state, false); }
// Waiting for a server takes hardly any processor time, so the real time is what counts.
BENCHMARK(FirstStart)->Arg(0)->Arg(60)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(LaterStart)->Arg(0)->Unit(benchmark::kMillisecond)->UseRealTime();

void SmallFiles(benchmark::State& state) {
    constexpr int kCount = 500;
    const Computer computer;
    // Five hundred bundles of one 3000-byte picture each, under the names that are asked for
    // below.
    for (int i = 0; i < kCount; ++i)
        Files::Write(computer.Folder() / fmt::format("served/Android/Item/Atlas_Item_{}.bundle", i),
                     MakeBundle({{fmt::format("{}.png", i), Packer::Bytes(3000)}}));
    const FileServer server(computer.Folder() / "served");
    UseServer(server);
    App app({.display = App::Options::Display::None});
    const auto downloads = SceneObject::Create("Game")->Add<CDownloadManager>();
    downloads->Initialize(3, {}, {});
    downloads->SetMaxDownloadPerOnceUpdate(20);
    for (auto _ : state) {
        state.PauseTiming();
        // With an empty cache, each pass has to fetch all the files again.
        Files::Remove(Files::CacheFolder());
        // The count goes on from pass to pass, so only its growth tells what this pass has
        // fetched.
        const int before = downloads->AllDownloadFile();
        state.ResumeTiming();
        // All are asked for before the first frame runs, and then frames pass until nothing is
        // under way or waiting.
        for (int i = 0; i < kCount; ++i)
            QZ::CallDownload(fmt::format("Atlas_Item_{}", i), "Item/", E_TemplateUseType::DownloadAll);
        while (downloads->NowDownloadingCount() + downloads->WaitingCount() > 0) app.RunFrame();
        // The queues could also run empty because files failed, so their number is checked.
        if (downloads->AllDownloadFile() - before != kCount) state.SkipWithError("some could not be fetched");
    }
}
BENCHMARK(SmallFiles)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
