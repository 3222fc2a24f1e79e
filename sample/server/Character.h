#pragma once
// A player's character as the server keeps it.
// What only one feature needs stands in that feature's State<T>().
#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <tuple>

#include "client/base/types/PacketText.h"
#include "sample/server/States.h"

struct CarriedThing {
    uint16_t item = 0;
    uint8_t quantity = 1;
    int32_t used = 0;  // of what a bottle holds
    uint8_t damage = 0, element = 0, elementValue = 0;
    uint16_t firing = 0, spar = 0;
    double until = 0;  // the date on which it ends
    uint8_t beatLevel = 0, differ = 0, saddleLevel = 0;
    uint16_t modeling = 0, madeFrom = 0, enhancement = 0;
};
struct HotKey {
    uint8_t kind = 0;  // 1 an item, 2 a skill
    uint16_t number = 0;
};

// What is worn adds to the most life and spirit.
struct WornLimits {
    int32_t hp = 0, sp = 0;
};

struct Character : States {
    int32_t id = 0;
    PacketText name;  // Big5, as it came
    uint8_t level = 1, element = 1, degree = 0, job = 0, vip = 0;
    uint8_t figure = 1, face = 0, hair = 0, body = 0;  // figure: 1 boy, 2 girl, 3 man, 4 woman
    int32_t colours1 = 444'444'444, colours2 = 444'444'444;
    std::array<uint16_t, 6> equipment{};  // head, body, hand, wrist, feet, special; 0 is nothing
    enum { kStrength, kConstitution, kIntelligence, kWisdom, kAgility };
    std::array<uint16_t, 5> attributes{};
    uint16_t attributePoints = 0;       // to give out
    uint8_t potential = 0;              // what it adds is within the attributes
    std::array<uint8_t, 5> upgrades{};  // of attack, defence, magic, resistance and speed
    int32_t hp = 0, maxHp = 0, sp = 0, maxSp = 0, experience = 21, gold = 500;
    WornLimits wornLimits;
    std::map<uint8_t, CarriedThing> bag{
        {1, {33001, 8}}, {2, {33002, 5}}, {3, {33003, 2}}, {4, {33100}}, {5, {33101}}};
    std::map<std::pair<uint8_t, uint8_t>, HotKey> hotKeys{// by page and place
                                                          {{1, 1}, {1, 33001}},
                                                          {{1, 2}, {1, 33002}},
                                                          {{1, 5}, {2, 10001}},
                                                          {{1, 6}, {2, 60021}}};
    uint16_t scene = 101, x = 1010, y = 1020;

    static constexpr std::tuple<uint16_t, uint16_t, uint16_t> kBirthplaces[] = {{101, 1010, 1020},
                                                                                {102, 520, 800}};
    static bool IsColour(int32_t code) { return code >= 0 && code <= 999'999'999; }

    // A new one with what this look begins with; nothing when nobody can look like that.
    static std::optional<Character> Begin(uint8_t figure, uint8_t hair);
    // The same for residents and prepared accounts. The name is written in traditional characters. Throws for
    // a wrong look.
    static Character Named(const std::string& name, uint16_t scene, uint16_t x, uint16_t y,
                           uint8_t figure = 1, uint8_t hair = 0);
    uint16_t ItemAt(uint8_t place) const { return bag.contains(place) ? bag.at(place).item : 0; }
    void Recover();  // to all the strength that its attributes allow
};
