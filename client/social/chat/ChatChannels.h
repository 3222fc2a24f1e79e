#pragma once
// Chat channels, and the tabs by which the player chooses one.
#include <cstdint>
#include <limits>

enum class E_ChatChannel : uint8_t {
    System,  // what the client itself has to say
    All,     // the whole world; needs a transceiver
    Talk,
    Private,
    GM,
    Team,
    Group,  // the guild
    Ally,
    Broadcast = 10,  // brings its sender's name
    Notice,
};

enum class E_ChatTab : uint8_t { Talk = 1, Private, Team, Group, All };

inline constexpr int32_t kAllFriends = std::numeric_limits<int32_t>::max();  // as the target of a whisper
