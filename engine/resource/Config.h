#pragma once
// What an operator sets: client.json, read once.
// Missing keys are empty or zero; docs/client.md lists them all.
#include <climits>
#include <span>
#include <string>
#include <string_view>

namespace Config {

void Load(const std::string& file);                           // a missing file is none at all
void Override(std::string_view key, std::string_view value);  // from the command line: --set key=value
void Check(std::span<const std::string_view> known);          // logs the other keys, which somebody misspelt
void Refuse(std::string_view key, std::string_view why);      // logs a wrong value, once
std::string Text(std::string_view key, std::string_view fallback = {});  // "wire.key"
int Number(std::string_view key, int fallback = 0, int least = 0, int most = INT_MAX);
bool Flag(std::string_view key, bool fallback = false);

}  // namespace Config
