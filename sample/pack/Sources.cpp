/*
 * Finds the files that packing jobs read and decides where their results go. Lists of files and
 * folders are sorted, since a directory is walked in no fixed order, and a missing folder counts
 * as an empty one. WithNamesakes builds on FeatureFolders, so a table and its additions in the
 * folders of features are found together.
 */
#include "sample/pack/Sources.h"

#include <algorithm>
#include <cctype>

#include "engine/core/Text.h"
#include "sample/pack/Atlases.h"

namespace fs = std::filesystem;

std::vector<fs::path> FilesIn(const fs::path& folder, std::string_view ending) {
    std::vector<fs::path> files;
    if (!fs::exists(folder)) return files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.path().extension() == ending) files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

std::vector<fs::path> FeatureFolders(const fs::path& folder) {
    std::vector<fs::path> folders;
    if (!fs::exists(folder)) return folders;
    for (const auto& entry : fs::directory_iterator(folder))
        if (entry.is_directory() &&
            std::islower(static_cast<unsigned char>(entry.path().filename().string()[0])))
            folders.push_back(entry.path());
    std::ranges::sort(folders);
    return folders;
}

std::vector<fs::path> WithNamesakes(const fs::path& file) {
    // The file itself stands first and its namesakes follow in sorted order. It may be missing
    // while a namesake exists.
    std::vector<fs::path> files{file};
    for (const auto& folder : FeatureFolders(file.parent_path())) files.push_back(folder / file.filename());
    std::erase_if(files, [](const fs::path& one) { return !fs::exists(one); });
    return files;
}

std::vector<fs::path> CodeOf(std::initializer_list<const char*> files) {
    // The program lies in build/PRESET of its checkout, and the content anywhere.
    const fs::path checkout = fs::read_symlink("/proc/self/exe").parent_path() / "../..";
    std::vector<fs::path> code;
    for (const char* name : files)
        if (auto file = checkout / "sample/pack" / name; fs::exists(file)) code.push_back(std::move(file));
    return code;
}

Packer::Output Place(const std::string& place, Packer::Output files) {
    if (place.starts_with("Android/")) return {{"served/" + place + ".bundle", MakeBundle(files)}};
    // Without a slash rfind gives npos, and adding 1 makes that 0, so the folder is just shipped/.
    // For Data/a.txt it is shipped/Data/.
    const std::string folder = "shipped/" + place.substr(0, place.rfind('/') + 1);
    Packer::Output placed;
    for (auto& [name, bytes] : files) placed[folder + name] = std::move(bytes);
    return placed;
}

std::string NameOf(const std::string& place) { return std::string(LastPart(place)); }

std::vector<PackStep::Function>& PackStep::All() {
    // Made on first use, so a PackStep that is a global of another file can add to it in whatever
    // order globals are set up.
    static std::vector<Function> steps;
    return steps;
}
