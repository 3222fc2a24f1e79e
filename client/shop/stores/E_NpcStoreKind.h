#pragma once
// What a merchant deals in.
#include <cstdint>
#include <string>

enum class E_NpcStoreKind : uint8_t { Equip, Thing, Exchange };

inline std::string NameOf(E_NpcStoreKind kind) {  // as in the names of pictures
    return kind == E_NpcStoreKind::Equip ? "Equip" : kind == E_NpcStoreKind::Thing ? "Thing" : "Exchange";
}
