// The servers of the sample world: one for the game and one for the files that the client downloads.
#include <fmt/format.h>

#include <map>

#include "client/base/types/Numbers.h"
#include "sample/server/FileServer.h"
#include "sample/server/GameServer.h"

namespace {

using Options = std::map<std::string, std::string>;

// Words in pairs: --port 0 --files build/world
Options Read(int count, char** words) {
    Options options{{"address", "127.0.0.1"}, {"port", "6414"}, {"key", "0"},
                    {"number", "201"},        {"files", ""},    {"files-port", "8080"}};
    for (int i = 1; i < count; i += 2) {
        const std::string word = words[i];
        const auto option = word.starts_with("--") ? options.find(word.substr(2)) : options.end();
        if (option == options.end() || i + 1 == count)
            throw std::invalid_argument(
                "usage: server [--address 127.0.0.1] [--port 6414] [--key 0] [--number 201] "
                "[--files FOLDER] [--files-port 8080]\n"
                "A port 0 is any that is free.");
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

int main(int count, char** words) try {
    const Options options = Read(count, words);
    const std::string& address = options.at("address");
    std::optional<FileServer> files;
    if (!options.at("files").empty()) {
        files.emplace(options.at("files"), address, Number<uint16_t>(options, "files-port"));
        fmt::print("files: http://{}:{}/\n", address, files->Port());
    }
    GameServer game(address, Number<uint16_t>(options, "port"), Number<uint8_t>(options, "key"),
                    Number<uint16_t>(options, "number"));
    fmt::print("game: {}:{}\n", address, game.Port());
    std::fflush(stdout);
    while (true) game.Update(1000);
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
}
