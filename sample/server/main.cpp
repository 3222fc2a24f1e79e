// The servers of the sample world: one for the game and one for the files that the client downloads.
#include <fmt/format.h>

#include <chrono>
#include <map>

#include "client/base/types/Numbers.h"
#include "client/base/types/OleDate.h"
#include "engine/core/World.h"
#include "sample/server/FileServer.h"
#include "sample/server/GameServer.h"
#include "sample/server/fight/FightWilds.h"

namespace {

// Printed for --help, and also the text of the error for a wrong command line. The defaults named
// here repeat those in Read, so change both together.
constexpr const char* kHelp =
    "usage: server --files FOLDER [--files-port 8080] [--address 127.0.0.1] [--port 6414] [--key 0] "
    "[--number 201]\n"
    "The folder is \"served\" of the packed world. A port 0 is any that is free.\n";

using Options = std::map<std::string, std::string>;

// Words in pairs: --port 0 --files build/world
Options Read(int count, char** words) {
    // Every known option is in the map from the start. That is how unknown words are found out,
    // and why at() finds each name that main asks for.
    Options options{{"address", "127.0.0.1"}, {"port", "6414"}, {"key", "0"},
                    {"number", "201"},        {"files", ""},    {"files-port", "8080"}};
    for (int i = 1; i < count; i += 2) {
        const std::string word = words[i];
        const auto option = word.starts_with("--") ? options.find(word.substr(2)) : options.end();
        // The second condition catches a last option without its value.
        if (option == options.end() || i + 1 == count) throw std::invalid_argument(kHelp);
        option->second = words[i + 1];
    }
    return options;
}

template <class T>
T Number(const Options& options, const std::string& name) {
    const auto number = ParseNumber<T>(options.at(name));
    if (!number) throw std::invalid_argument(fmt::format("--{} can't be {}", name, options.at(name)));
    return *number;
}

}  // namespace

// The try spans the whole function, so a bad option or a server that fails to start ends with its
// message and code 1.
int main(int count, char** words) try {
    if (count == 2 && std::string_view(words[1]) == "--help") return fmt::print(kHelp), 0;
    const Options options = Read(count, words);
    const std::string& address = options.at("address");
    const FileServer files(options.at("files"), address, Number<uint16_t>(options, "files-port"));
    GameServer game({.files = options.at("files"),
                     .address = address,
                     .port = Number<uint16_t>(options, "port"),
                     .key = Number<uint8_t>(options, "key"),
                     .number = Number<uint16_t>(options, "number"),
                     .seed = std::random_device()(),
                     .date = OleDate::Now()});
    game.State<Wilds>().awake = true;
    // The ports are asked of the servers, not of the options, because a 0 there leaves the choice
    // open.
    fmt::print("files: http://{0}:{1}/\ngame: {0}:{2}\n", address, files.Port(), game.Port());
    // The loop below has no end of its own, so a reader at a pipe might wait long for these lines
    // without the flush.
    std::fflush(stdout);
    for (const auto start = std::chrono::steady_clock::now();;) {
        game.Update(static_cast<int>(World::kFrame * 1000));
        // Measured from the one start, not from the last round, so that small delays don't add up.
        // With 20 seconds passed and the game's clock at 19.95, Step gets 0.05.
        const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
        game.Step(passed.count() - game.clock.Now());
    }
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
}
