/*
 * Turns the words of a command line into Options, calls the run that the first word names and
 * passes its answer on.
 */
#include "tour/wild/Wild.h"

#include <cstdlib>
#include <filesystem>

#include "engine/core/Log.h"

bool Wild::Run(const std::vector<std::string>& words) {
    const std::map<std::string, bool (*)(const Options&)> kKinds{
        {"server", Server}, {"player", Player}, {"line", Line},       {"outage", Outage},
        {"order", Order},   {"day", Day},       {"evening", Evening}, {"interruptions", Interruptions},
        {"late", Late}};
    // Six words are the least, so words[5], the first tour, is there for the lines below.
    if (words.size() < 6 || !kKinds.contains(words[0]))
        throw std::invalid_argument(
            "usage: tour --wild server|player|line|outage|interruptions|order|late|day|evening WORLD SEED "
            "ROUNDS COUNT TOUR…");
    // Replaces the whole search path of the process, so programs started by bare name are looked
    // for only in wild/browser beside the first tour.
    setenv("PATH", (std::filesystem::absolute(words[5]).parent_path() / "wild/browser").c_str(), 1);
    return kKinds.at(words[0])({words[1],
                                static_cast<uint32_t>(std::stoul(words[2])),
                                std::stoi(words[3]),
                                std::stoi(words[4]),
                                {words.begin() + 5, words.end()}});
}
