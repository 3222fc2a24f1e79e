#pragma once
// Turns the readable tables of the sample world into the files that the client loads. docs/tables.md
// describes them.
#include <filesystem>

#include "sample/pack/Packer.h"

// All tables of a folder, by the names that the client asks for. Throws a Mistake.
Packer::Output MakeTables(const std::filesystem::path& folder);

void PackTables(Packer& packer, const std::filesystem::path& content);
