// The client program. `client --help` tells its options.
#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <stdexcept>

#include "client/base/app/OperatorKeys.h"
#include "client/base/app/PlayerFolders.h"
#include "client/base/types/Numbers.h"
#include "engine/app/App.h"
#include "engine/app/Driver.h"
#include "engine/core/Log.h"
#include "engine/resource/Config.h"
#include "engine/resource/Files.h"
#include "engine/resource/Resources.h"
#include "engine/resource/Settings.h"

namespace {

constexpr const char* kHelp =
    "client [options]\n"
    "  --content FOLDER   scenes, forms and pictures that ship with the client (content beside the program)\n"
    "  --config FILE      what the operator sets (client.json beside the program)\n"
    "  --data FOLDER      keeps settings and downloads there\n"
    "  --set KEY=VALUE    goes before the same key in the file; may be repeated\n"
    "  --log LEVEL        debug, info, warning or error\n"
    "  --size WxH         of the window, in pixels\n"
    "  --offscreen        draws without a window\n"
    "  --script FILE      plays by itself, and ends with the script\n";

// The defaults start from the program's own folder, not the working one, as /proc/self/exe is a
// link to the running program. home has to stay above content and config, since members are
// initialised in the order of declaration.
struct Options {
    std::filesystem::path home = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    std::string content = home / "content", config = home / "client.json", data, script;
    App::Options app;
};

void SetLogLevel(std::string_view name) {
    constexpr std::string_view kLevels[] = {"debug", "info", "warning", "error"};
    // The place in kLevels is cast to Log::Level below, so the names must keep the order of that
    // enum; "warning" becomes 2.
    const auto level = std::ranges::find(kLevels, name);
    if (level == std::end(kLevels))
        throw std::invalid_argument(fmt::format("there is no log level {}", name));
    Log::SetLevel(static_cast<Log::Level>(level - kLevels));
}

void SetSize(App::Options& options, std::string_view size) {
    // For 1280x720 x is 4 and the height starts at 5. Without an x find gives npos, which min
    // brings down to the length; substr then gets a start within range and yields an empty height,
    // so that the message below appears instead of substr's own exception.
    const auto x = std::min(size.find('x'), size.size());
    const auto width = ParseNumber<int>(size.substr(0, x)),
               height = ParseNumber<int>(size.substr(std::min(x + 1, size.size())));
    if (!width || !height || *width < 1 || *height < 1)
        throw std::invalid_argument("--size is written like 1280x720");
    options.width = *width;
    options.height = *height;
}

Options Read(int count, char** words) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string_view option = words[i];
        // Moves i on to the word after the option, so the loop doesn't take the value for an
        // option itself. An option at the end of the line has none and throws.
        const auto value = [&]() -> std::string {
            if (++i == count) throw std::invalid_argument(fmt::format("{} needs a value", option));
            return words[i];
        };
        if (option == "--content") {
            options.content = value();
        } else if (option == "--config") {
            options.config = value();
        } else if (option == "--data") {
            options.data = value();
        } else if (option == "--set") {
            const std::string setting = value();
            // The first = divides, so the value may have more of them: a=b=c sets a to b=c.
            const auto equals = setting.find('=');
            if (equals == setting.npos) throw std::invalid_argument("--set needs a key, = and a value");
            Config::Override(setting.substr(0, equals), setting.substr(equals + 1));
        } else if (option == "--log") {
            SetLogLevel(value());
        } else if (option == "--size") {
            SetSize(options.app, value());
        } else if (option == "--offscreen") {
            options.app.display = App::Options::Display::Offscreen;
        } else if (option == "--script") {
            options.script = value();
        } else {
            throw std::invalid_argument(fmt::format("there is no option {}\n{}", option, kHelp));
        }
    }
    return options;
}

// Config must be loaded by now, for the title. The App is made before the first scene is loaded
// and is gone when this returns, before main lets go of the resources.
int Play(Options options) {
    options.app.title = Config::Text("window.title", options.app.title);
    options.app.icon = "Icon";
    App app(options.app);
    SceneLoader::Load("0_Game");
    return options.script.empty() ? app.Run() : Driver(app, options.script).Run();
}

}  // namespace

int main(int count, char** words) try {
    // As the sole option. Beside others --help reaches Read, which refuses it as unknown.
    if (count == 2 && std::string_view(words[1]) == "--help") return fmt::print(kHelp), 0;
    const Options options = Read(count, words);
    // The order matters: Read has already handed over the --set values, Check looks at what Load
    // has read, and the settings are opened in the data folder once it has been chosen. A
    // std::exception on the way ends as a message on stderr and status 1.
    Config::Load(options.config);
    Config::Check(kOperatorKeys);
    Resources::SetFolders({options.content});
    PlayerFolders::Choose(options.data);
    Settings::Open(Files::DataFolder() + "/settings.json");
    if (!Files::Read(options.content + "/Scenes/0_Game.xml"))  // else one would look at a black window
        throw std::runtime_error(fmt::format(
            "{}: there is nothing that ships with the client, or it can't be read", options.content));
    const int status = Play(options);
    Resources::SetFolders({});  // lets go of all that was read
    return status;
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
}
