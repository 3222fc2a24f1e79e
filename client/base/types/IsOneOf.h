/*
 * Compares a value with each of a short list, for whole numbers and enums alike; an empty list
 * gives false.
 */
#pragma once
// Whether a value is among a few: IsOneOf(kind, {23, 24, 32}).
#include <algorithm>
#include <initializer_list>
#include <type_traits>

constexpr bool IsOneOf(int number, std::initializer_list<int> numbers) {
    return std::ranges::find(numbers, number) != numbers.end();
}

template <class Enum>
    requires std::is_enum_v<Enum>
constexpr bool IsOneOf(Enum value, std::initializer_list<Enum> values) {
    return std::ranges::find(values, value) != values.end();
}
