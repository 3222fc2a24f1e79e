#pragma once
// What becomes of the folders in sample/content. The output has two of its own: "served" is what the HTTP
// server hands out, "shipped" is the resource folder of the client.
#include <filesystem>

class Packer;

// All of it. Answers how many parts failed; each is printed.
// A rough one has the longest texts that fit its tables.
int PackWorld(const std::filesystem::path& content, const std::filesystem::path& out,
              const std::filesystem::path& cache = {}, bool rough = false);

// Reads all forms as the client will. Answers how many mistakes it found; each is printed.
int CheckForms(const std::filesystem::path& content);

void PackPictures(Packer& packer, const std::filesystem::path& content);
void PackMaps(Packer& packer, const std::filesystem::path& content);
void PackFigures(Packer& packer, const std::filesystem::path& content);
void PackSounds(Packer& packer, const std::filesystem::path& content);
void PackForms(Packer& packer, const std::filesystem::path& content);
void PackTexts(Packer& packer, const std::filesystem::path& content);
