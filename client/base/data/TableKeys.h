#pragma once
// How our binary tables are scrambled. The reader and whoever writes the files take these values; other
// content may come with others. The bias stays 0 here: above it, the highest values of a byte or a word
// couldn't be stored.
#include "client/base/data/gDataFunc.h"

namespace TableKeys {

using gDataFunc::Keys;
inline constexpr Keys Scene{0x4B, 0x6A1F, 0x2D7C19E3};
inline constexpr Keys Item{0xC5, 0x31D8, 0x5E0B46A7};
inline constexpr Keys Building{0x92, 0x7F24, 0x18C3D05B};
inline constexpr Keys Compound{0x6E, 0xB913, 0x03A95C7E};
inline constexpr Keys Talk{0x37, 0x4CE6, 0x719D280F};
inline constexpr Keys Mark{0xD1, 0x085A, 0x46F2B31C};
inline constexpr Keys Npc{0x58, 0xE7C4, 0x2A106D95};
inline constexpr Keys Skill{0xAF, 0x1B72, 0x63D8E94A};
inline constexpr Keys Formula{};  // always as they are
inline constexpr Keys Wem{};

}  // namespace TableKeys
