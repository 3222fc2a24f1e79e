#pragma once
// What the program remembers between runs, by key. Each Set is safe on disk once Save has returned; a crash
// in the middle leaves the former state. Clients that run at the same time share the file: each goes on with
// its own values, and saves only those that it has changed.
#include <string>
#include <string_view>

namespace Settings {

void Open(const std::string& file);  // a file that can't be read counts as empty and is kept aside

bool Has(std::string_view key);
int GetInt(std::string_view key, int fallback = 0);
float GetFloat(std::string_view key, float fallback = 0);
std::string GetString(std::string_view key, std::string_view fallback = {});
void Set(std::string_view key, int value);
void Set(std::string_view key, float value);
void Set(std::string_view key, std::string_view value);
void Remove(std::string_view key);
bool Save();                             // false when the disk refuses; nothing is lost by trying again
void TakeOver(std::string_view prefix);  // what others have saved under keys that begin so

}  // namespace Settings
