/*
 * Checks the filling of numbered places in a text and the drawing of single numbers by a picture.
 * Format takes its values by position and leaves alone what it can't fill, while FormatNumber
 * works on one value and one picture. Both must cope with numbers of any size and with those that
 * aren't finite.
 */
#include <gtest/gtest.h>

#include <limits>

#include "client/base/types/Format.h"

namespace {

TEST(Format, FillsInTexts) {
    // Digits asked for by D exclude the sign, so -7 with D3 is -007. Widths count characters, not
    // columns: 中 gets three spaces to reach 4. 1.005 rounds to 1.01 as it is written, and -0.04
    // loses its minus once it rounds to zero.
    const struct {
        std::string filled, expected;
    } cases[] = {
        {Format("{0}:{1}", 7, "abc"), "7:abc"},
        {Format("{1}{0}{1}", 1, 2), "212"},
        {Format("{0:D2}:{1:D2}", 5, 12), "05:12"},
        {Format("{0:D3}", -7), "-007"},
        {Format("{0:G} {0:D} {0:G}", uint8_t{200}), "200 200 200"},
        {Format("{0:S}  ({1:D})", std::string("劍"), 3), "劍  (3)"},
        {Format("/{0,3} {1,-4}|", 12, "中"), "/ 12 中   |"},
        {Format("{0:F2} {1:F2} {2:F1}", 1.005, 2.5f, -0.04), "1.01 2.50 0.0"},
        {Format("{0} {1} {2}", 0.1f, 0.1 + 0.2, 1e20), "0.1 0.3 1E+20"},
        {Format("{0:N0} {1:P0}", 1234567, 0.256), "1,234,567 26%"},
        {Format("{{0}} {0}}}", 1), "{0} 1}"},
        {Format("{0}", std::numeric_limits<long long>::min()), "-9223372036854775808"},
        {Format("{0:D}", std::numeric_limits<uint64_t>::max()), "18446744073709551615"},
    };
    for (const auto& [filled, expected] : cases) EXPECT_EQ(filled, expected);
}

TEST(Format, KeepsWhatCantBeFilledIn) {
    for (const char* text :
         {"{1}", "{", "}", "{0", "{x}", "{-1}", "{}", "{0,999999999}", "{0,}", "a{99999999999999999999}b"})
        EXPECT_EQ(Format(text, 1), text);
    // One place without a value doesn't stop the others from being filled.
    EXPECT_EQ(Format("{0} {1} {0}", 5), "5 {1} 5");
    EXPECT_EQ(Format("{0}", "{0}{1}"), "{0}{1}");  // values are not texts to fill in
}

TEST(Format, DrawsNumbersByPicture) {
    // A 0 forces a digit and a # shows only one that counts. Sections stand for positive, negative
    // and zero. Surplus digits go to the first place: 12345678 by 00-00-00 gives 1234-56-78.
    const struct {
        FormatValue value;
        const char *how, *expected;
    } cases[] = {
        {7, "000", "007"},
        {1234, "00", "1234"},
        {1.5, "0.000", "1.500"},
        {0.0125, "0.000", "0.013"},
        {12.5, "##.##", "12.5"},
        {12, "##.##", "12"},
        {0.5, "##.##", ".5"},
        {0, "##.##", ""},
        {3.14159, ".00", "3.14"},
        {0.256, "0%", "26%"},
        {0.2567, "0.0#%", "25.67%"},
        {1234567.891, "#,##0.00", "1,234,567.89"},
        {-5, "000", "-005"},
        {-5, "0;(0)", "(5)"},
        {0, "0;(0);none", "none"},
        {-0.001, "0.00", "0.00"},
        {99.996, "0.00", "100.00"},
        {42, "0 'ms'", "42 ms"},
        {12345678, "00-00-00", "1234-56-78"},
    };
    for (const auto& [value, how, expected] : cases) EXPECT_EQ(FormatNumber(value, how), expected) << how;
}

TEST(Format, SurvivesAnyNumber) {
    EXPECT_EQ(Format("{0:D2}", std::numeric_limits<double>::infinity()), "∞");
    EXPECT_EQ(Format("{0:F2}", std::numeric_limits<float>::quiet_NaN()), "NaN");
    // A one and 300 further digits: the result needs a buffer that grows with the number.
    EXPECT_EQ(Format("{0:D}", 1e300).size(), 301u);
    EXPECT_EQ(Format("{0:F2}", -1e-300), "0.00");
}

}  // namespace
