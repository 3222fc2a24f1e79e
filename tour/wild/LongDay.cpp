// One client plays all tours, one after the other and several times over. Does it grow?
#include <filesystem>

#include "client/base/app/Managers.h"
#include "client/login/LoginRecords.h"
#include "engine/input/Input.h"
#include "engine/resource/Files.h"
#include "tour/wild/Round.h"

bool Wild::Day(const Options& options) {
    constexpr double kMostGrowth = 1.05;  // from one time through to the next
    const std::string pictures = options.world + "/../pictures-of-the-day/";
    std::filesystem::create_directories(pictures);
    std::seed_seq seed{options.seed};
    Round game(options.world, options.tours[0], seed, pictures);
    bool good = true;
    for (int round = 1, before = 0; round <= options.rounds; ++round) {
        int most = 0, failed = 0;
        for (const std::string& tour : options.tours) {
            failed += !game.Play(tour);
            most = std::max(most, App::UsedMemoryMB());
            fmt::print("{} MB after {}\n", App::UsedMemoryMB(), tour);
            Input::Reset();
            game.serversRun = true;
            game.client.ForgetSettingsAndTime();  // or the login would offer the last account
            game.LoseLine();
            game.BeginAnew();
            Manager<LoginRecords>()->m_rAutoLoginInfo = {};
        }
        const int now = App::UsedMemoryMB();
        fmt::print("time {}: {} MB at the end, {} at most; {} tours stopped early\n", round, now, most,
                   failed);
        good = good && now <= options.count && (before == 0 || now < before * kMostGrowth);
        before = now;
    }
    Files::Remove(pictures);
    return good;
}
