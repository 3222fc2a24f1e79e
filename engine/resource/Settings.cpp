#include "engine/resource/Settings.h"

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/resource/Files.h"

namespace {

std::string g_file;
std::map<std::string, nlohmann::json, std::less<>> g_values;
bool g_changed = false;

void SetValue(std::string_view key, nlohmann::json value) {
    auto& stored = g_values[std::string(key)];
    if (stored == value && stored.type() == value.type()) return;
    stored = std::move(value);
    g_changed = true;
}

const nlohmann::json* Find(std::string_view key) {
    const auto found = g_values.find(key);
    return found == g_values.end() ? nullptr : &found->second;
}

}  // namespace

void Settings::Open(const std::string& file) {
    g_file = file;
    g_values.clear();
    g_changed = false;
    const auto text = Files::ReadText(file);
    if (!text) return;
    const auto whole = nlohmann::json::parse(*text, nullptr, /*allow_exceptions=*/false);
    if (!whole.is_object()) {
        Log::Error(file, "can't be read; kept as {}.broken", file);
        std::error_code error;
        std::filesystem::rename(file, file + ".broken", error);
        return;
    }
    for (const auto& [key, value] : whole.items())
        if (value.is_number() || value.is_string()) g_values[key] = value;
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

void Settings::Remove(std::string_view key) {
    const auto found = g_values.find(key);
    if (found == g_values.end()) return;
    g_values.erase(found);
    g_changed = true;
}

bool Settings::Save() {
    if (!g_changed || g_file.empty()) return true;
    // Texts may hold bytes that are no UTF-8; they must not cost the other settings.
    const auto text = nlohmann::json(g_values).dump(1, ' ', false, nlohmann::json::error_handler_t::replace);
    g_changed = !Files::Write(g_file, text);
    return !g_changed;
}
