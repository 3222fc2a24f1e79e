#pragma once
// What the server has told of the arena.
#include <array>
#include <string>
#include <vector>

#include "client/base/types/GivenName.h"
#include "client/base/types/T_OnePkRankStr.h"

// Whether others may fight a likeness of the player while he is away.
enum class OfflineFights : uint8_t { NotChosen, On, Off };

struct ArenaTreasure {
    enum State : uint8_t { Empty, Ready, Opened, Closed };
    uint8_t state = Empty;
    uint16_t kind = 0;

    bool TakesItsSlot() const { return state != Empty && kind != 0; }
    bool operator==(const ArenaTreasure&) const = default;
};

struct ArenaReward {
    uint16_t item;
    uint8_t count;
};

struct ArenaStanding {
    static constexpr int kSlots = 3;
    std::array<ArenaTreasure, kSlots> treasures;  // slot 1 first
    uint8_t Energy = 0, MinutesTilEnergyRegain = 0;
    uint8_t Pk_RewardRank_Today = 0;      // the place whose reward waits
    bool m_bDontShowTodayRank10 = false;  // the player's group of ten was dissolved
    OfflineFights offline = OfflineFights::On;
    int offlineAnswers = 0;  // also those that leave it as it is: the player's choice is taken back then
    std::string resetTime,
        resetTimeOnPage;  // when an open chest is cleared away: in dialogs, below the chests

    bool operator==(const ArenaStanding&) const = default;
};

enum class ArenaDialog {
    None,
    SpaceFullBefore,
    SpaceFullAfter,
    EnergyShortage,
    AddEnergy,
    ClearChest,
    LostLink
};

// The best first. A row that hasn't come has no ID.
template <class Row>
struct ArenaList {
    std::vector<Row> rows;
    bool awaitsRest = false;  // the long ones come in two parts
    int arrivals = 0;         // goes up with each new list
};

struct ArenaLists {
    static constexpr int kMostPlayers = 300, kMostGuilds = 100, kToday = 10;
    struct Guild {
        uint32_t OrgSerialNo;
        GivenName OrgName;
        int OrgWinNum;
    };

    ArenaList<T_OnePkRankStr> top, review;  // of this season and the last one
    ArenaList<Guild> guilds;                // of the last season
    ArenaList<T_OnePkRankStr> today;        // the player's group of ten
    ArenaList<T_OnePkRankStr> nearby;       // two ahead, the player, one behind
    int firstNearby = 0;                    // the place of the first of those
};
