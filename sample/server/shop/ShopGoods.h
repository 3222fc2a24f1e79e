/*
 * Holds the mall's goods as constant tables: for points, for bonus points, for purple, and by
 * exchange for things or gold. The shop code finds a row by its place and keeps limits and stock
 * under the same number, so a row's place is also its identity. A new row belongs at the end of
 * its table, or the numbers of those behind it shift.
 */
#pragma once
// What the sample's mall sells. A row's index in messages is its place in its list, from 1; those of the
// bonus shop begin behind kFirstBonusRow.
#include <cstdint>

namespace ShopGoods {

enum Category : uint8_t { Weapons = 1, Clothes, Stacks, Packs, Home };
enum Mark : uint8_t { Plain, New, Hot, ForAWhile, Chosen, FewLeft, FewEach };

struct Article {
    uint16_t item;
    Category category;
    uint16_t price;
    Mark mark = Plain;
    uint8_t quantity = 1;
    // A discount on the price, rounded down but at least 1 point: 200 at 80 percent costs 160. An
    // offer replaces both price and percent.
    uint8_t percent = 100;
    uint16_t offer = 0;  // today's price, if it has one
    // Counts purchases, not pieces; 0 means no limit.
    uint8_t limit = 0;   // for each player
    // The count of a daily row starts again when the date changes.
    bool daily = false;
    // 0 means that the row cannot sell out.
    uint8_t stock = 0;  // for all players together
};

inline constexpr Article kForPoints[] = {
    {.item = 21691, .category = Clothes, .price = 320, .mark = New, .offer = 199},
    {.item = 35301, .category = Stacks, .price = 30, .offer = 18, .limit = 5, .daily = true},
    {.item = 25960, .category = Clothes, .price = 240, .mark = Hot, .offer = 168},
    {.item = 33003, .category = Stacks, .price = 6, .offer = 4},
    {.item = 17001, .category = Weapons, .price = 260, .mark = ForAWhile, .offer = 188},
    {.item = 34107, .category = Stacks, .price = 25, .offer = 15, .limit = 3, .daily = true},
    {22008, Clothes, 80, Hot},
    {21013, Clothes, 150, New},
    {.item = 21002, .category = Clothes, .price = 200, .percent = 80},
    {.item = 21016, .category = Clothes, .price = 360, .mark = FewLeft, .stock = 3},
    {21011, Clothes, 180, Chosen},
    {24426, Clothes, 90},
    {25959, Clothes, 220, Hot},
    {21006, Clothes, 120},
    {22005, Clothes, 45},
    {25091, Clothes, 130, New},
    {23397, Clothes, 110},
    {11101, Weapons, 150, Hot},
    {10012, Weapons, 220, Chosen},
    {.item = 15002, .category = Weapons, .price = 140, .percent = 70},
    {19001, Weapons, 160, New},
    {14001, Weapons, 120},
    {13001, Weapons, 120},
    {33001, Packs, 8, Hot, 10},
    {26002, Stacks, 20, New},
    {33200, Stacks, 2},
    {.item = 35140, .category = Packs, .price = 60, .mark = FewEach, .limit = 1},
    {34435, Stacks, 12, Chosen},
    {.item = 35142, .category = Stacks, .price = 40, .percent = 50},
    {35144, Stacks, 30},
    {34022, Packs, 50, ForAWhile},
    {35300, Packs, 10, Plain, 5},
    {34108, Home, 180, Hot},
    {39041, Home, 25},
    {39033, Home, 15, New},
    {.item = 30046, .category = Home, .price = 500, .percent = 90},
    {39046, Home, 60, Chosen},
    {39405, Home, 35},
    {34007, Packs, 45, Plain, 5},
    {34008, Packs, 45, Plain, 5},
    {34175, Home, 20, New},
    {34176, Home, 30},
    {34177, Home, 30},
};

// Keeps the two lists apart, as their purchases are counted in the same maps: the first bonus row
// is 1001, so kForPoints must stay within 1000 rows.
inline constexpr int kFirstBonusRow = 1000;
inline constexpr Article kForBonus[] = {
    {33002, Packs, 10, Hot, 5}, {33006, Packs, 10, Chosen, 5}, {22003, Clothes, 40, New},
    {21009, Clothes, 90},       {18001, Weapons, 70, Hot},     {33210, Packs, 8, Plain, 5},
    {39033, Home, 30},
};

// Once for each player.
struct Rarity {
    uint16_t item, price;
    uint8_t quantity = 1;
};
// At most eight rows, since the client hears of those already taken as bits of one byte.
inline constexpr Rarity kForPurple[] = {{34269, 10, 3}, {25703, 60}, {35145, 40},
                                        {21017, 120},   {36010, 30}, {34373, 200}};

struct Barter {
    uint16_t item;
    uint8_t quantity;
    // Left empty it asks for 0 pieces of item 0, which is always met, and nothing is taken for it.
    struct Need {
        uint16_t item = 0;
        uint8_t quantity = 0;
    } first, second;
    int32_t gold;
    uint8_t limit;  // for each player
};
// The last row asks for no things: three pieces of 35300 for 270 gold, up to five times.
inline constexpr Barter kForItems[] = {{10011, 1, {30002, 3}, {30001, 1}, 0, 1},
                                       {22001, 1, {30003, 2}, {}, 20, 2},
                                       {33003, 1, {33001, 5}, {}, 0, 0},
                                       {35300, 3, {}, {}, 270, 5}};

}  // namespace ShopGoods
