#pragma once
// Fills in texts: Format("{0:D2}:{1:D2}", minutes, seconds). They come from outside, so nothing here throws:
// what can't be filled in stays as it is written.
//
//   {0}                         the first value
//   {0,5} {0,-5}                at least 5 wide, to the right or to the left
//   {0:D2}                      a whole number of 2 digits
//   {0:F2} {0:N2} {0:P2}        2 decimals; with thousands; as a percentage
//   {0:G}                       as short as it goes
//   {0:000} {0:0.0#} {0:#,##0%} by a picture of the number
//   {{ and }}                   a single brace
#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

class FormatValue {
public:
    template <std::signed_integral T>
    FormatValue(T value) : m_value(static_cast<long long>(value)) {}
    template <std::unsigned_integral T>
    FormatValue(T value) : m_value(static_cast<unsigned long long>(value)) {}
    FormatValue(float value) : m_value(value) {}
    FormatValue(double value) : m_value(value) {}
    FormatValue(const char* value) : m_value(std::string_view(value)) {}
    FormatValue(const std::string& value) : m_value(std::string_view(value)) {}
    FormatValue(std::string_view value) : m_value(value) {}
    FormatValue(char) = delete;  // neither a number nor a text by itself
    FormatValue(bool) = delete;

    // As in {0:how}, without the braces.
    std::string Text(std::string_view how = {}) const;

private:
    std::variant<long long, unsigned long long, float, double, std::string_view> m_value;
};

std::string FormatList(std::string_view text, std::initializer_list<FormatValue> values);

template <class... Values>
std::string Format(std::string_view text, const Values&... values) {
    return FormatList(text, {FormatValue(values)...});
}

// One number: FormatNumber(7, "000") is "007".
inline std::string FormatNumber(FormatValue value, std::string_view how) { return value.Text(how); }
