// tour WORLD SCRIPT PICTURES: plays a script in the packed world, and leaves its pictures in that folder,
// named after it, with a list of the forms that it showed.
#include <fmt/format.h>

#include <filesystem>
#include <fstream>
#include <regex>

#include "engine/app/Target.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "tour/program/OtherClient.h"
#include "tour/program/Playthrough.h"
#include "tour/wild/Wild.h"

namespace fs = std::filesystem;

namespace {

// The name ends at the first hyphen with a digit after it. For the tour "fight",
// "fight-03-hit.png" is removed, while "fight-skills-01.png" belongs to "fight-skills" and stays.
void RemoveOldPictures(const fs::path& folder, const std::string& name) {
    const std::regex numbered(R"((.*?)-\d.*\.png)");
    for (const auto& entry : fs::directory_iterator(folder)) {
        const std::string file = entry.path().filename();
        if (std::smatch parts; std::regex_match(file, parts, numbered) && parts[1] == name) fs::remove(entry);
    }
}

bool Play(const std::string& world, const fs::path& script, const fs::path& pictures) {
    const std::string name = script.stem();
    // The folder has to exist before the old pictures are looked for, since directory_iterator
    // throws on a missing one.
    fs::create_directories(pictures);
    RemoveOldPictures(pictures, name);
    Playthrough game(world, pictures / (name + "-"));
    bool good = game.Play(script);
    // The number in the name makes this picture match the pattern of RemoveOldPictures, so the
    // next run of the tour clears it away. The hint is printed only if the picture could be saved.
    if (const std::string last = pictures / (name + "-99-failed.png");
        !good && game.client.Application().SavePicture(last))
        fmt::print("{} shows how it ended, and TOUR_LOG=1 the whole log\n", last);
    std::ofstream(pictures / (name + ".forms")) << fmt::format("{}\n", fmt::join(game.shownForms, "\n"));
    // A tour whose steps all held still fails if either server has noted a message without an
    // answer or a row. The result is joined after the logging, so the gaps of both servers are
    // listed.
    for (const GameServer* server : {&game.server, &game.secondServer}) {
        for (const auto& [type, kind] : server->unanswered)
            Log::Error(name, "the server has no answer to ({}, {})", type, kind);
        for (const auto& [type, kind] : server->unheard)
            Log::Error(name, "the client has no row for ({}, {})", type, kind);
        good = good && server->unanswered.empty() && server->unheard.empty();
    }
    fmt::print("tour {} {} after {:.0f} s of play\n", name, good ? "passed" : "FAILED",
               game.server.clock.Now());
    return good;
}

}  // namespace

// The exit code is 0 for a tour that passed, 1 for one that failed and 2 for anything thrown, such
// as wrong arguments.
int main(int count, char** words) try {
    constexpr const char* kHelp = "usage: tour WORLD SCRIPT PICTURES\n";
    if (count == 2 && std::string_view(words[1]) == "--help") return fmt::print(kHelp), 0;
    // The last 0 leaves a driver alone that the caller has already chosen in the environment.
    setenv("ALSOFT_DRIVERS", "null", 0);  // nobody wants to hear it
    Log::SetLevel(std::getenv("TOUR_LOG") ? Log::Level::Debug : Log::Level::Warning);
    if (std::getenv("TOUR_ROUGH")) Target::AcceptLongerTexts();
    if (count == 2 && std::string_view(words[1]) == "--other") return OtherClient::Serve();
    if (count > 1 && std::string_view(words[1]) == "--wild")
        return Wild::Run({words + 2, words + count}) ? 0 : 1;
    // Checked after the special first words, which come with other counts.
    if (count != 4) throw std::invalid_argument(kHelp);
    return Play(words[1], words[2], words[3]) ? 0 : 1;
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 2;
}
