#pragma once
#include <cstdint>

enum class E_HotKeyKind : uint8_t { HotKey_None, HotKey_Item, HotKey_Skill };

// What lies on a hot key: an item or a skill, by its number.
struct THotKey {
    uint16_t ID = 0;
    E_HotKeyKind Kind{};

    explicit operator bool() const { return ID != 0; }
    bool operator==(const THotKey&) const = default;
};
