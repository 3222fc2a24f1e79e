#pragma once
// Makes the files of a map from one SVG file. docs/maps.md tells how to draw one.
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "sample/pack/Packer.h"
#include "sample/pack/Pictures.h"

// What stands on maps, by name: the pictures of elements/.
struct MapThing {
    std::string number;
    int width = 0, height = 0;
    int footWidth = 0, footHeight = 0;  // of the ground that it covers
    Image picture;                      // with one pixel to a unit
};
std::map<std::string, MapThing> ReadMapThings(const std::filesystem::path& content, const Pictures& pictures);

// The ground in squares of 1024 units, named by column and row: "0102".
std::vector<Picture> DrawGround(const Pictures& pictures, const std::filesystem::path& map, double scale);
// As the client reads it. A thing closes the ground that it covers, and that on which it would hide a person.
Packer::Bytes MakeMapData(const Pictures& pictures, const std::filesystem::path& map,
                          const std::map<std::string, MapThing>& things);
// All that the client needs of it: that, the ground, and the small map.
Packer::Output MakeMap(const Pictures& pictures, const std::filesystem::path& map,
                       const std::map<std::string, MapThing>& things);
