/*
 * Keeps numbers and texts by key in memory and writes them to a JSON file on request. Setters note
 * which keys they touch; Save reads the file again and puts just those keys into it, so that
 * values saved by other clients survive. Open has to come first, since without a file name Save
 * does nothing and reports success.
 */
#include "engine/resource/Settings.h"

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <set>

#include "engine/core/Log.h"
#include "engine/resource/Files.h"

namespace {

using Values = std::map<std::string, nlohmann::json, std::less<>>;

std::string g_file;
Values g_values;
std::set<std::string, std::less<>> g_changed;  // keys, since the last save

std::optional<Values> Load() {
    const auto text = Files::ReadText(g_file);
    if (!text) return std::nullopt;
    const auto whole = nlohmann::json::parse(*text, nullptr, /*allow_exceptions=*/false);
    // A text that isn't JSON is parsed into a discarded value, which is no object either, so this
    // catches both kinds of mistake.
    if (!whole.is_object()) {
        Log::Error(g_file, "can't be read; kept as {}.broken", g_file);
        std::error_code error;
        std::filesystem::rename(g_file, g_file + ".broken", error);
        return std::nullopt;
    }
    Values values;
    // Other kinds, such as lists and booleans, are left out here and so vanish from the file with
    // the next writing Save.
    for (const auto& [key, value] : whole.items())
        if (value.is_number() || value.is_string()) values[key] = value;
    return values;
}

void SetValue(std::string_view key, nlohmann::json value) {
    // A new key starts as null, which differs from what is set, so it is noted as changed. The
    // types are compared because 2 equals 2.0 in JSON, yet GetInt would go on giving its fallback
    // for the latter.
    auto& stored = g_values[std::string(key)];
    // A whole number from the file has another type than one that is set.
    if (stored == value && stored.is_number_float() == value.is_number_float()) return;
    stored = std::move(value);
    g_changed.emplace(key);
}

const nlohmann::json* Find(std::string_view key) {
    const auto found = g_values.find(key);
    return found == g_values.end() ? nullptr : &found->second;
}

}  // namespace

void Settings::Open(const std::string& file) {
    g_file = file;
    g_values = Load().value_or(Values());
    g_changed.clear();
}

bool Settings::Has(std::string_view key) { return Find(key) != nullptr; }

int Settings::GetInt(std::string_view key, int fallback) {
    const auto* value = Find(key);
    return value && value->is_number_integer() ? value->get<int>() : fallback;
}

float Settings::GetFloat(std::string_view key, float fallback) {
    const auto* value = Find(key);
    return value && value->is_number() ? value->get<float>() : fallback;
}

std::string Settings::GetString(std::string_view key, std::string_view fallback) {
    const auto* value = Find(key);
    return value && value->is_string() ? value->get<std::string>() : std::string(fallback);
}

void Settings::Set(std::string_view key, int value) { SetValue(key, value); }
void Settings::Set(std::string_view key, float value) { SetValue(key, value); }
void Settings::Set(std::string_view key, std::string_view value) { SetValue(key, value); }

// The key stays noted without a value, which tells Save to erase it from the file.
void Settings::Remove(std::string_view key) {
    const auto found = g_values.find(key);
    if (found == g_values.end()) return;
    g_values.erase(found);
    g_changed.emplace(key);
}

bool Settings::Save() {
    if (g_changed.empty() || g_file.empty()) return true;
    const Files::Turn turn(g_file);
    // If the file holds a=1 and b=3, and this client has b=2 but changed only a to 5, a=5 and b=3
    // are written. Without a readable file, all own values are.
    Values saved = Load().value_or(g_values);
    for (const std::string& key : g_changed)
        if (const auto* value = Find(key))
            saved[key] = *value;
        else
            saved.erase(key);
    // Texts may hold bytes that are no UTF-8; they must not cost the other settings.
    const auto text = nlohmann::json(saved).dump(1, ' ', false, nlohmann::json::error_handler_t::replace);
    // After a failure the changed keys stay noted, so another Save tries them again.
    if (!Files::Write(g_file, text)) return false;
    g_changed.clear();
    return true;
}

void Settings::TakeOver(std::string_view prefix) {
    // Own changes must reach the file first, or the values read back would overwrite them.
    if (!Save()) return;
    for (auto& [key, value] : Load().value_or(Values()))
        if (key.starts_with(prefix)) g_values[key] = std::move(value);
}
