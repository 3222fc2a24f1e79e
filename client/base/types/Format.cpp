/*
 * Fills the places in braces of a text with values, written by standard formats such as D2 or N1
 * or by pictures such as #,##0.0#. FormatList finds the braces, Fill reads index, width and
 * format, and FormatValue::Text turns the value into a Decimal. NumberText then shifts and rounds
 * that number and hands it to Fixed, Shortest or ByPicture. Rounding comes before writing, because
 * the writers take the digits as they are. Faulty places stay in the text as they were.
 */
#include "client/base/types/Format.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>
#include <vector>

#include "client/base/types/Numbers.h"
#include "engine/text/Utf8.h"

namespace {

constexpr int kMostPlaces = 99;  // in any one number; a text that asks for more is faulty

// A decimal number, digit by digit, so that halves are rounded away from zero as a reader expects.
class Decimal {
public:
    // Takes plain digits or the scientific form. In the latter one digit stands before the point,
    // so "1.25e-02" gives the digits 125 and the point -1, which is 0.125 shifted one place down.
    explicit Decimal(std::string_view plain) {  // "-123", "1.25e+03"
        if (plain.starts_with('-')) {
            m_negative = true;
            plain.remove_prefix(1);
        }
        const size_t exponent = plain.find('e');
        for (const char c : plain.substr(0, exponent))
            if (c != '.') m_digits += c;
        m_point = exponent == plain.npos ? static_cast<int>(m_digits.size())
                                         : ParseNumber<int>(plain.substr(exponent + 1)).value_or(0) + 1;
        Tidy();
    }

    bool Negative() const { return m_negative; }
    bool IsZero() const { return m_digits.empty(); }
    int Exponent() const { return m_point - 1; }
    // Zero stays as Tidy left it, without digits and with its point at 0.
    void Shift(int places) {
        if (!IsZero()) m_point += places;
    }

    // Negative decimals round before the point: -2 makes 1234 into 1200.
    void Round(int decimals) {
        // How many digits stay. It is below 0 when even the first digit lies beyond the place
        // after the last one kept; the number then becomes zero.
        const int keep = m_point + decimals;
        if (keep >= static_cast<int>(m_digits.size())) return;
        const bool up = keep >= 0 && m_digits[keep] >= '5';
        m_digits.resize(std::max(keep, 0));
        if (up) {
            // 9.96 to one decimal keeps 99, which becomes 099 and then 100. Tidy leaves the digit
            // 1 with the point at 2, which is 10. The added zero also stops the loop over the
            // nines.
            m_digits.insert(m_digits.begin(), '0');  // room for the carry
            ++m_point;
            size_t at = m_digits.size() - 1;
            while (m_digits[at] == '9') m_digits[at--] = '0';
            ++m_digits[at];
        }
        Tidy();
    }

    // Without leading zeros; empty below 1.
    std::string Whole() const {
        if (m_point <= 0) return {};
        std::string whole = m_digits.substr(0, m_point);
        // The digits lack their trailing zeros, so they are put back here: 12 with the point at 4
        // is 1200.
        whole.resize(m_point, '0');
        return whole;
    }
    // Without trailing zeros.
    std::string Fraction() const {
        if (m_point >= static_cast<int>(m_digits.size())) return {};
        // With a point below 0, zeros come first: 125 at -1 gives "0125", for 0.0125.
        return std::string(std::max(-m_point, 0), '0') + m_digits.substr(std::max(m_point, 0));
    }
    const std::string& Digits() const { return m_digits; }

private:
    // Keeps the rule that the others rely on: no zeros at either end, and zero has no digits and
    // no sign. So -0.4 rounded to a whole number shows as "0", not "-0". Only leading zeros move
    // the point.
    void Tidy() {
        const size_t leading = std::min(m_digits.find_first_not_of('0'), m_digits.size());
        m_digits.erase(0, leading);
        m_point -= static_cast<int>(leading);
        m_digits.erase(m_digits.find_last_not_of('0') + 1);
        if (m_digits.empty()) {
            m_point = 0;
            m_negative = false;
        }
    }

    std::string m_digits;
    int m_point = 0;  // stands before this digit
    bool m_negative = false;
};

std::string Padded(std::string digits, int places) {
    const int missing = places - static_cast<int>(digits.size());
    return missing > 0 ? std::string(missing, '0') + digits : digits;
}

std::string WithThousands(std::string whole) {
    // Goes from right to left, so that a comma doesn't shift the places still to come: 1234567
    // becomes 1234,567 and then 1,234,567.
    for (int at = static_cast<int>(whole.size()) - 3; at > 0; at -= 3) whole.insert(at, ",");
    return whole;
}

// "12.50": the number must be rounded to those decimals.
std::string Fixed(const Decimal& number, int decimals, bool thousands) {
    std::string text = Padded(number.Whole(), 1);
    if (thousands) text = WithThousands(std::move(text));
    if (decimals > 0) {
        std::string fraction = number.Fraction();
        fraction.resize(decimals, '0');
        text += '.' + fraction;
    }
    return (number.Negative() ? "-" : "") + text;
}

// Uses an exponent when the whole part needs more digits than are significant, or below 0.00001:
// with 7 digits, 10000000 becomes "1E+07", while 0.00001 stays plain. Zero is exempt, as its
// exponent means nothing.
std::string Shortest(const Decimal& number, int significant) {
    const int exponent = number.Exponent();
    const std::string sign = number.Negative() ? "-" : "";
    if (!number.IsZero() && (exponent >= significant || exponent < -5)) {
        const std::string& digits = number.Digits();
        return sign + digits[0] + (digits.size() > 1 ? "." + digits.substr(1) : "") +
               fmt::format("E{}{:02}", exponent < 0 ? '-' : '+', std::abs(exponent));
    }
    const std::string fraction = number.Fraction();
    return sign + Padded(number.Whole(), 1) + (fraction.empty() ? "" : "." + fraction);
}

// One part of a picture such as #,##0.0#;(0);"none".
struct Picture {
    enum Kind { Whole, Point, Decimals, Literal };
    std::vector<std::pair<Kind, char>> pieces;
    // The counts of places as written, and the fewest digits to show; these come from the zeros
    // among the places.
    int whole = 0, leastWhole = 0, decimals = 0, leastDecimals = 0, percents = 0;
    bool thousands = false, hasPoint = false;

    void Read(char c) {
        if (c == '0' || c == '#') {
            int& places = hasPoint ? decimals : whole;
            ++places;
            // The last 0 decides, so ".0#0" always shows three decimals and ".0#" at least one.
            if (hasPoint && c == '0') leastDecimals = decimals;
            // From the first 0 on each place counts, even a #: "#,##0" asks for at least 1 digit
            // and "0#" for 2.
            if (!hasPoint) leastWhole += c == '0' || leastWhole > 0;
            pieces.emplace_back(hasPoint ? Decimals : Whole, c);
        } else if (c == '.') {
            if (!std::exchange(hasPoint, true)) pieces.emplace_back(Point, c);
        } else if (c == ',') {
            thousands = true;
        } else {
            // The sign is shown as a literal, and each one also multiplies the number by 100.
            percents += c == '%';
            pieces.emplace_back(Literal, c);
        }
    }

    // Walks through the pieces and gives each place its digits, with literals staying between
    // them. The number must already be rounded to the picture's decimals, since further ones would
    // be left out.
    std::string Show(const Decimal& number) const {
        const std::string before = Padded(number.Whole(), leastWhole);
        std::string behind = number.Fraction();
        behind.resize(std::max<size_t>(behind.size(), leastDecimals), '0');
        const int count = static_cast<int>(before.size());
        // Starts below 0 when there are more places than digits, so the first ones show nothing.
        // Starts above 0 when there are too few, and the first place then takes the surplus: 12345
        // in "00-00" gives "123-45".
        int place = count - whole, shown = 0;
        size_t decimal = 0;
        std::string text;
        for (const auto& [kind, character] : pieces) {
            if (kind == Literal) text += character;
            if (kind == Decimals && decimal < behind.size()) {
                // The point is written only with a first decimal, so 3 in "0.#" gives "3".
                if (decimal == 0) text += '.';
                text += behind[decimal++];
            }
            if (kind == Whole) ++place;
            if (kind != Whole && kind != Point) continue;
            // At the point all remaining whole digits are written, even if the picture has no
            // place for them: 12.5 in ".0" gives "12.5".
            for (; shown < (kind == Point ? count : place); ++shown) {
                text += before[shown];
                const int left = count - shown - 1;
                if (thousands && left > 0 && left % 3 == 0) text += ',';
            }
        }
        return text;
    }
};

// Semicolons part the pictures for positive, negative and zero. A backslash or quotes make
// characters literal, so that they can hold a semicolon or a 0.
std::string ByPicture(Decimal number, std::string_view how) {
    std::vector<Picture> parts(1);
    for (size_t at = 0; at < how.size(); ++at) {
        const char c = how[at];
        if (c == ';') {
            parts.emplace_back();
        } else if (c == '\\' && at + 1 < how.size()) {
            parts.back().pieces.emplace_back(Picture::Literal, how[++at]);
        } else if (c == '"' || c == '\'') {
            while (++at < how.size() && how[at] != c)
                parts.back().pieces.emplace_back(Picture::Literal, how[at]);
        } else {
            parts.back().Read(c);
        }
    }
    // A picture for negative numbers brings its own sign, so -5 in "0;(0)" gives "(5)". If it is
    // empty, the first one is used with a minus.
    const bool ownNegative = number.Negative() && parts.size() > 1 && !parts[1].pieces.empty();
    const Picture* part = &parts[ownNegative ? 1 : 0];
    // Percents must be applied before rounding, or 0.256 in "0%" would lose its digits instead of
    // giving "26%".
    number.Shift(2 * part->percents);
    number.Round(part->decimals);
    // Tested after rounding, so 0.001 in "0.0;-0.0;none" gives "none".
    if (number.IsZero() && parts.size() > 2) part = &parts[2];
    return (number.Negative() && !ownNegative ? "-" : "") + part->Show(number);
}

std::string NumberText(Decimal number, int significant, std::string_view how) {
    // Clearing this bit makes a small letter a capital.
    const char kind = how.empty() ? 'G' : static_cast<char>(how[0] & ~0x20);
    const std::string_view digits = how.empty() ? how : how.substr(1);
    // -1 stands for a letter without a number; each format then takes its own default.
    const auto places = digits.empty() ? std::optional(-1) : ParseNumber<int>(digits);
    // What isn't a known letter with a number up to 99 is read as a picture.
    if (std::string_view("DFGNP").find(kind) == std::string_view::npos || !places || *places > kMostPlaces)
        return ByPicture(std::move(number), how);
    const int decimals = *places < 0 ? 2 : *places;
    switch (kind) {
        case 'D':
            number.Round(0);
            return (number.Negative() ? "-" : "") + Padded(number.Whole(), std::max(*places, 1));
        case 'G':
            if (*places > 0) {
                significant = *places;
                // Leaves just that many digits: 1234 with G2 is rounded by -2 decimals to 1200 and
                // shown as "1.2E+03".
                number.Round(significant - number.Exponent() - 1);
            }
            return Shortest(number, significant);
        case 'P':
            number.Shift(2);
            break;
    }
    number.Round(decimals);
    return Fixed(number, decimals, kind != 'F') + (kind == 'P' ? "%" : "");
}

// The value for what stands between two braces: "0", "1,-5", "0:D2".
std::optional<std::string> Fill(std::string_view place, std::initializer_list<FormatValue> values) {
    const size_t colon = std::min(place.find(':'), place.size());
    const std::string_view how = place.substr(std::min(colon + 1, place.size()));
    place = place.substr(0, colon);
    const size_t comma = std::min(place.find(','), place.size());
    const auto index = ParseNumber<size_t>(place.substr(0, comma));
    // The width is the fewest characters: positive puts the blanks in front, negative behind.
    // "1,-5" pads the second value on its right.
    const auto width = comma == place.size() ? std::optional(0) : ParseNumber<int>(place.substr(comma + 1));
    if (!index || *index >= values.size() || !width || std::abs(*width) > kMostPlaces) return std::nullopt;
    std::string text = values.begin()[*index].Text(how);
    // Counts characters rather than bytes, so that texts beyond ASCII line up too.
    const int blanks = std::abs(*width) - Utf8::Count(text);
    if (blanks > 0) text.insert(*width > 0 ? 0 : text.size(), blanks, ' ');
    return text;
}

}  // namespace

std::string FormatValue::Text(std::string_view how) const {
    return std::visit(
        [how]<class T>(T value) -> std::string {
            if constexpr (std::same_as<T, std::string_view>) {
                return std::string(value);
            } else if constexpr (std::integral<T>) {
                const fmt::format_int plain(value);
                // A shortcut: these formats give the plain digits anyway.
                if (how.empty() || how == "D" || how == "G") return plain.str();
                // 20 digits hold any 64-bit number, so an integer gets an exponent only if the
                // format asks for fewer.
                return NumberText(Decimal({plain.data(), plain.size()}), 20, how);
            } else {
                // These have no digits for Decimal to read.
                if (!std::isfinite(value)) return std::isnan(value) ? "NaN" : value < 0 ? "-∞" : "∞";
                // More digits than the type really holds would only show its errors.
                constexpr int kDigits = std::same_as<T, float> ? 7 : 15;
                // One digit stands before the point, hence one decimal less. The double 0.1 + 0.2
                // thus shows as 0.3.
                return NumberText(Decimal(fmt::format("{:.{}e}", value, kDigits - 1)), kDigits, how);
            }
        },
        m_value);
}

std::string FormatList(std::string_view text, std::initializer_list<FormatValue> values) {
    std::string filled;
    while (!text.empty()) {
        const size_t brace = std::min(text.find_first_of("{}"), text.size());
        filled += text.substr(0, brace);
        text.remove_prefix(brace);
        // Doubled braces must be tested first, or "{{0}}" would be taken for a place instead of
        // giving "{0}".
        if (text.starts_with("{{") || text.starts_with("}}")) {
            filled += text[0];
            text.remove_prefix(2);
        } else if (!text.empty()) {
            const size_t end = text[0] == '{' ? text.find('}') : text.npos;
            const auto value = end == text.npos ? std::nullopt : Fill(text.substr(1, end - 1), values);
            if (value)
                filled += *value;
            else
                filled += text[0];
            // After a failure only the brace is passed over, and the rest is read as usual: "{5}"
            // with one value stays "{5}". Each round takes at least one character, so the loop
            // ends.
            text.remove_prefix(value ? end + 1 : 1);
        }
    }
    return filled;
}
