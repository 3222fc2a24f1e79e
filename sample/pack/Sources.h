#pragma once
// What all packing jobs need: finding their sources, and placing what they make.
#include "sample/pack/Packer.h"

// All files with that ending in a folder and below it, in a fixed order.
std::vector<std::filesystem::path> FilesIn(const std::filesystem::path& folder, std::string_view ending);

// The folders of features within a folder of the content,
// such as tables/bag. Their names begin with a small letter.
std::vector<std::filesystem::path> FeatureFolders(const std::filesystem::path& folder);

// The file of that name, and its namesakes in the folders of features beside it; only those that exist.
std::vector<std::filesystem::path> WithNamesakes(const std::filesystem::path& file);

// Files of sample/pack as sources, so that things are made anew when the packer learns to make them better.
std::vector<std::filesystem::path> CodeOf(std::initializer_list<const char*> files);

// A place that begins with "Android/" becomes a bundle of that name on the server. Elsewhere the files ship
// with the client as they are, in the place's folder.
Packer::Output Place(const std::string& place, Packer::Output files);
std::string NameOf(const std::string& place);

// Adds the jobs for a format of its own, from any file of the packer:
//
//   const PackStep kEvents{[](Packer& packer, const std::filesystem::path& content) { packer.Add(…); }};
struct PackStep {
    using Function = void (*)(Packer&, const std::filesystem::path& content);
    PackStep(Function add) { All().push_back(add); }
    static std::vector<Function>& All();
};
