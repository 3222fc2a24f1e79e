/*
 * Holds fixed drawing orders as tables. Entry 0 is 0 in each and is not part of the order; entries
 * 1 to 7 hold the slots 0 to 6 once each, so a 0 there means slot 0. A changed table must stay
 * such a permutation, or a slot is lost or named twice.
 */
#pragma once
// How the parts that a figure wears are drawn over its body: entries 1 to 7 name the equipment slots from the
// top one down.
#include <array>
#include <cstdint>

namespace gRoleConst {

using ShowOrder = std::array<uint8_t, 8>;
// In the first four, slot 6 lies at the bottom and only the order of 2, 4 and 5 changes.
inline constexpr ShowOrder ShowOrder1{0, 3, 1, 0, 2, 4, 5, 6};
inline constexpr ShowOrder ShowOrder2{0, 3, 1, 0, 4, 2, 5, 6};
inline constexpr ShowOrder ShowOrder3{0, 3, 1, 0, 5, 2, 4, 6};
inline constexpr ShowOrder ShowOrder4{0, 3, 1, 0, 4, 5, 2, 6};
// The same four orders of 2, 4 and 5, with slot 6 raised to just below slot 3.
inline constexpr ShowOrder ShowOrder5{0, 3, 6, 1, 0, 2, 4, 5};
inline constexpr ShowOrder ShowOrder6{0, 3, 6, 1, 0, 4, 2, 5};
inline constexpr ShowOrder ShowOrder7{0, 3, 6, 1, 0, 5, 2, 4};
inline constexpr ShowOrder ShowOrder8{0, 3, 6, 1, 0, 4, 5, 2};
// Again the same four, with slot 6 right below slot 0.
inline constexpr ShowOrder ShowOrder9{0, 3, 1, 0, 6, 2, 4, 5};
inline constexpr ShowOrder ShowOrder10{0, 3, 1, 0, 6, 4, 2, 5};
inline constexpr ShowOrder ShowOrder11{0, 3, 1, 0, 6, 5, 2, 4};
inline constexpr ShowOrder ShowOrder12{0, 3, 1, 0, 6, 4, 5, 2};
// From here to ShowOrder16, slot 0 lies below slot 6 and some of 2, 4 and 5.
inline constexpr ShowOrder ShowOrder13{0, 3, 1, 2, 6, 0, 4, 5};
inline constexpr ShowOrder ShowOrder14{0, 3, 1, 4, 2, 6, 0, 5};
inline constexpr ShowOrder ShowOrder15{0, 3, 1, 5, 2, 6, 0, 4};
inline constexpr ShowOrder ShowOrder16{0, 3, 1, 4, 5, 2, 6, 0};
// The one order in which slot 3 is not on top.
inline constexpr ShowOrder ShowOrder1b{0, 6, 3, 1, 0, 2, 4, 5};
inline constexpr ShowOrder ShowOrder5a{0, 3, 1, 0, 6, 2, 4, 5};
inline constexpr ShowOrder ShowOrder6a{0, 3, 1, 0, 6, 4, 2, 5};
inline constexpr ShowOrder ShowOrder7a{0, 3, 1, 0, 6, 5, 2, 4};
inline constexpr ShowOrder ShowOrder8a{0, 3, 1, 0, 6, 4, 5, 2};

}  // namespace gRoleConst
