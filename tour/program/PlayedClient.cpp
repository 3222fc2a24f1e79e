/*
 * Runs the whole client in a temporary folder of its own, on a clock that is the starting date
 * plus the frames stepped so far. The constructor sets folders, addresses, clock and random seed
 * before Restart makes the App, so that the App starts with them in place. They are shared by the
 * whole process, so the destructor ends the App first, takes the clock back and removes the folder
 * last.
 */
#include "tour/program/PlayedClient.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "client/base/resources/CDownloadManager.h"
#include "client/base/types/OleDate.h"
#include "engine/core/Errand.h"
#include "engine/core/Random.h"
#include "engine/input/Input.h"
#include "engine/resource/Config.h"
#include "engine/resource/Files.h"
#include "engine/resource/Settings.h"

PlayedClient::PlayedClient(Options options)
    : m_options(std::move(options)), m_folder(std::filesystem::temp_directory_path() / "tour-XXXXXX") {
    // mkdtemp writes the real name over the six X, in place, so m_folder is a usable path only
    // from here on.
    if (!mkdtemp(m_folder.data())) throw std::runtime_error(m_folder + " can't be made");
    Files::SetFolders(m_folder + "/data", m_folder + "/cache");
    Config::Override("download.address", fmt::format("http://127.0.0.1:{}", m_options.filesPort));
    Config::Override("wire.port", std::to_string(m_options.gamePort));
    Resources::SetFolders({m_options.world + "/shipped"});
    // The date counts in days: 43200 seconds of play move it by 0.5. The lambda holds this object,
    // so the destructor has to replace it.
    OleDate::UseClock([this] { return m_options.date + m_seconds / 86400; });
    SeedRandom(1);
    CDownloadManager::patience = std::chrono::hours(1);  // all machines show the same
    Restart();
}

PlayedClient::~PlayedClient() {
    m_app.reset();
    Resources::SetFolders({});
    OleDate::UseClock({});
    Errand::AwaitAll();
    Files::Remove(m_folder);
}

void PlayedClient::Restart() {
    // The old App has to go before input and settings are renewed; emplace alone would end it only
    // after that.
    m_app.reset();
    Input::Reset();
    Settings::Open(Files::DataFolder() + "/settings.json");
    using enum App::Options::Display;
    App::Options options{.display = m_options.draws ? Offscreen : None};
    if (const char* size = std::getenv("TOUR_SCREEN");
        size && std::sscanf(size, "%5dx%5d", &options.width, &options.height) != 2)
        throw std::invalid_argument("TOUR_SCREEN is a size in pixels, such as 960x720");
    m_app.emplace(options);
    SceneLoader::Load("0_Game");
}

void PlayedClient::ForgetSettingsAndTime() {
    for (const char* kept : {"/settings.json", "/SaveData"}) Files::Remove(Files::DataFolder() + kept);
    Settings::Open(Files::DataFolder() + "/settings.json");
    m_seconds = 0;
    SeedRandom(1);
}

void PlayedClient::Step() {
    Errand::AwaitAll();
    m_seconds += World::kFrame;
    m_app->Step();
}
