#pragma once
// Puts pictures onto one sheet and writes the files of an atlas or a bundle.
#include <string>
#include <vector>

#include "sample/pack/Packer.h"
#include "sample/pack/Pictures.h"

// The PNG and XML files, by their names. Cuts off what is empty, and keeps equal pictures once. The pictures
// have `scale` pixels to a unit.
Packer::Output MakeAtlas(const std::string& name, std::vector<Picture> pictures, int scale,
                         const std::string& shader = {});

// A zip whose bytes depend on nothing but the files.
Packer::Bytes MakeBundle(const Packer::Output& files);
