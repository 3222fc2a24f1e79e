/*
 * Keeps settings as text under flat keys and converts them whenever they are asked for. Find looks
 * into g_overrides before g_values, so the command line wins over the file. A value that doesn't
 * fit is logged through Refuse, and the caller gets its fallback.
 */
#include "engine/resource/Config.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "engine/core/Log.h"
#include "engine/resource/Files.h"

namespace {

std::map<std::string, std::string, std::less<>> g_values, g_overrides;
std::set<std::string, std::less<>> g_wrong;  // keys whose values have been refused

// {"wire": {"key": 5}} is read as "wire.key" = "5".
void Flatten(const nlohmann::json& value, const std::string& key) {
    if (value.is_object()) {
        for (const auto& [name, part] : value.items()) Flatten(part, key.empty() ? name : key + "." + name);
    } else {
        // Strings are kept without quotes, so 5 and "5" in the file read the same. Lists are kept
        // as their JSON text.
        g_values[key] = value.is_string() ? value.get<std::string>() : value.dump();
    }
}

const std::string* Find(std::string_view key) {
    for (const auto* values : {&g_overrides, &g_values})
        if (const auto found = values->find(key); found != values->end()) return &found->second;
    return nullptr;
}

}  // namespace

void Config::Load(const std::string& file) {
    // The overrides stay, so they hold across a second Load. Clearing g_wrong lets mistakes be
    // logged anew.
    g_values.clear();
    g_wrong.clear();
    const auto text = Files::ReadText(file);
    if (!text) return;
    // Flatten runs only after the whole text has been parsed, so a syntax error leaves no settings
    // from the file rather than half of them.
    Log::Guard(file, [&] {
        const auto whole = nlohmann::json::parse(*text, nullptr, true, /*ignore_comments=*/true);
        if (!whole.is_object()) throw std::invalid_argument("is no list of settings");
        Flatten(whole, "");
    });
}

void Config::Override(std::string_view key, std::string_view value) {
    g_overrides.insert_or_assign(std::string(key), value);
}

void Config::Check(std::span<const std::string_view> known) {
    for (const auto* values : {&g_overrides, &g_values})
        for (const auto& [key, value] : *values)
            if (std::ranges::find(known, key) == known.end()) Refuse(key, "is no setting");
}

// Once, since some are read all the time.
void Config::Refuse(std::string_view key, std::string_view why) {
    const auto place = g_overrides.contains(key) ? "--set" : "client.json";
    if (g_wrong.emplace(key).second) Log::Error(place, "\"{}\" {}", key, why);
}

std::string Config::Text(std::string_view key, std::string_view fallback) {
    const std::string* value = Find(key);
    return value ? *value : std::string(fallback);
}

int Config::Number(std::string_view key, int fallback, int least, int most) {
    const std::string* value = Find(key);
    if (!value) return fallback;
    int number = 0;
    const auto [end, error] = std::from_chars(value->data(), value->data() + value->size(), number);
    // from_chars stops at the first character that doesn't fit, so "5x" and "1.5" are refused by
    // the test of `end`, and a number too large for an int by `error`.
    const bool isNumber = error == std::errc() && end == value->data() + value->size();
    // A number out of range isn't moved to the nearest bound; the fallback is used, which itself
    // isn't checked.
    if (isNumber && number >= least && number <= most) return number;
    Refuse(key, fmt::format("is no whole number between {} and {}", least, most));
    return fallback;
}

bool Config::Flag(std::string_view key, bool fallback) {
    const std::string* value = Find(key);
    if (!value) return fallback;
    if (*value == "true" || *value == "false") return *value == "true";
    Refuse(key, "is neither true nor false");
    return fallback;
}
