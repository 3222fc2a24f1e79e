#pragma once
// Reads the values of the game's data files one after the other:
// little-endian numbers and Big5 texts of fixed length.
#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>
#include <limits>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

enum class E_GuideConditionType : uint8_t {
    None,
    Mark,
    Item,
    Lv,
    NonePet,
    Pet,
    Traffic,
    Fur,
    Gold,
    Money,
    BeenScene,
    NotNowScene,
    NowScene,
    InnPet,
    CampPet,
    NoInnPet,
    NoCampPet,
    Max
};
enum class E_GuideResultType : uint8_t {
    None,
    ShowOnUI,
    MarkDesc,
    ChangeUIDesc,
    GuidePoint,
    AskChangePet,
    Max
};
enum class E_ValueCompareType : uint8_t {
    None,
    NotEqualTo,
    EqualBigger,
    EqualSmaller,
    InRange,
    EqualTo,
    Bigger,
    Smaller,
    Max
};

// The results that describe a step, and those that a tap on it brings.
inline constexpr E_GuideResultType C_AllGuideDescTypes[] = {E_GuideResultType::ChangeUIDesc,
                                                            E_GuideResultType::MarkDesc};
inline constexpr E_GuideResultType C_AllGuideClickTypes[] = {E_GuideResultType::GuidePoint,
                                                             E_GuideResultType::AskChangePet};

namespace gDataFunc {

// How a file scrambles its bytes, words and 32-bit integers: (value + Bias) ^ key. Zeros leave them as they
// are. Values of other kinds are never scrambled.
struct Keys {
    uint8_t Byte = 0;
    uint16_t Word = 0;
    int32_t Int = 0;
    uint8_t Bias = 0;

    template <class T>
    constexpr T For() const {
        if constexpr (std::is_same_v<T, uint8_t>)
            return Byte;
        else if constexpr (std::is_same_v<T, uint16_t>)
            return Word;
        else
            return Int;
    }
};

template <class T>
constexpr bool kScrambled =
    std::is_same_v<T, uint8_t> || std::is_same_v<T, uint16_t> || std::is_same_v<T, int32_t>;

// False, with the value 0, when the keys would make a byte or a word negative.
template <class T>
bool Unscramble(T& value, const Keys& keys) {
    const int64_t plain = int64_t{T(value ^ keys.For<T>())} - keys.Bias;
    const bool fits = std::is_signed_v<T> || plain >= 0;
    value = fits ? static_cast<T>(plain) : T{};
    return fits;
}
// The way back. False when the bias leaves no room for the value.
template <class T>
bool Scramble(T& value, const Keys& keys) {
    const int64_t biased = int64_t{value} + keys.Bias;
    value = static_cast<T>(biased) ^ keys.For<T>();
    return std::is_signed_v<T> || biased <= std::numeric_limits<T>::max();
}

// Reads one value and moves the position behind it.
// At the end of the data the value is 0 and the position stays. False, with the value 0,
// when the value starts inside the data but doesn't fit, or can't be unscrambled.
template <class T>
    requires std::is_arithmetic_v<T>
bool ReadData(std::span<const uint8_t> data, size_t& position, T& value, const Keys& keys = {}) {
    static_assert(std::endian::native == std::endian::little);
    value = {};
    const size_t left = position < data.size() ? data.size() - position : 0;
    if (left < sizeof(T)) return left == 0;
    if constexpr (std::is_same_v<T, bool>)
        value = data[position] != 0;
    else
        std::memcpy(&value, data.data() + position, sizeof(T));
    position += sizeof(T);
    if constexpr (kScrambled<T>) return Unscramble(value, keys);
    return true;
}

// So many values in a row.
template <class T>
bool ReadData(std::span<const uint8_t> data, size_t& position, std::vector<T>& values, size_t count,
              const Keys& keys = {}) {
    values.clear();
    if (count == 0 || position > data.size() || (data.size() - position) / sizeof(T) < count) return false;
    values.resize(count);
    return std::all_of(values.begin(), values.end(),
                       [&](T& value) { return ReadData(data, position, value, keys); });
}

// How a text lies in its field of fixed length, whose last byte never belongs to the text.
enum class TextOrder {
    Plain,     // from the first byte to the first zero
    Mirrored,  // the same, stored backwards
    Block,     // the first byte tells the length
    MirroredBlock,
};
bool ReadData(std::span<const uint8_t> data, size_t& position, std::string& text, size_t length,
              TextOrder order = TextOrder::Plain);

// Splits a line at each `key`, dropping what is empty,
// when the first piece is a number. Else gives nothing, and 0.
std::vector<std::string> DoSplitDataAndGetID(std::string_view source, std::string_view key, int32_t& id);

// The keywords of the mission guide. Other words give None.
E_GuideConditionType ConditionNameToType(std::string_view name);
E_GuideResultType ResultNameToType(std::string_view name);
E_ValueCompareType OprNameToType(std::string_view name);

}  // namespace gDataFunc
