// One client plays all tours, one after the other and several times over. Does it grow?
#include <sys/resource.h>

#include <algorithm>
#include <filesystem>

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/login/LoginRecords.h"
#include "engine/input/Input.h"
#include "engine/resource/Files.h"
#include "tour/program/Heap.h"
#include "tour/wild/Round.h"

namespace {

long PeakMB() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss >> 10;
}

// To the login screen of a world in which nobody has played yet.
void LogOut(Round& game) {
    Input::Reset();
    game.serversRun = true;
    game.client.ForgetSettingsAndTime();  // or the login would offer the last account
    game.LoseLine();
    game.BeginAnew();
    // A tour that ends on the login screen has left its account there.
    const auto records = Manager<LoginRecords>();
    records->m_rAutoLoginInfo = records->m_rManualLoginInfo = {};
    Manager<GameRoot>()->DoLoadLevel(E_GameScene::LoginScreen);
    game.Steps(10);
}

}  // namespace

bool Wild::Day(const Options& options) {
    constexpr double kMostGrowth = 1.05;  // from one time through to the next
    const std::string pictures = options.world + "/../pictures-of-the-day/";
    std::filesystem::create_directories(pictures);
    std::seed_seq seed{options.seed};
    Round game(options.world, options.tours[0], seed, pictures);
    std::vector<std::string> tours = options.tours;  // that of the login watches the program start
    std::ranges::stable_partition(tours, [](const std::string& tour) { return tour.ends_with("login.txt"); });
    bool good = true;
    double before = HUGE_VAL;
    for (int time = 1; time <= options.rounds; ++time) {
        int failed = 0, most = 0;
        for (const std::string& tour : tours) {
            failed += !game.Play(tour);
            const int process = App::UsedMemoryMB();
            most = std::max(most, process);
            LogOut(game);
            game.client.Application().SavePicture(pictures + "login.png");  // drawing frees graphics memory
            fmt::print("{}: process {} MB, peak so far {}; heap at the login {:.1f} MB\n", tour, process,
                       PeakMB(), HeapMB());
            std::fflush(stdout);
        }
        // Like for like: each time ends on the same screen after the same tour.
        const double heap = HeapMB();
        fmt::print(
            "time {}: at most {} MB after a tour; at the end heap {:.1f} MB, process {} MB; {} tours "
            "failed\n",
            time, most, heap, App::UsedMemoryMB(), failed);
        good = good && failed == 0 && PeakMB() < options.count && heap < before * kMostGrowth;
        before = heap;
    }
    Files::Remove(pictures);
    return good;
}
