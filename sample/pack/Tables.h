#pragma once
// Turns the readable tables of the sample world into the files
// that the client loads. docs/tables.md describes them.
#include <filesystem>
#include <map>
#include <string>

#include "sample/pack/Packer.h"

// All tables of a folder, by the names that the client asks for. Throws a Mistake.
Packer::Output MakeTables(const std::filesystem::path& folder, bool rough = false);

// The numbers that a table gives to names of one word, such as those of pictures.
std::map<std::string, std::string> ReadNumbers(const std::filesystem::path& table);

void PackTables(Packer& packer, const std::filesystem::path& content, bool rough = false);
