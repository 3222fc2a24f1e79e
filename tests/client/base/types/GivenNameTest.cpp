/*
 * Checks that typed names are shown literally, marks included, while names from a table keep their
 * colours.
 */
#include <gtest/gtest.h>

#include "client/base/types/GivenName.h"
#include "engine/text/Label.h"

namespace {

TEST(GivenNames, ShowEveryMarkThatWasTypedAndGiveItBack) {
    for (const std::string typed :
         {"Ann", "[u]Ann", "[FF0000]", "[-][/s]", "[[b]]", "a[", "[url=x]y[/url]", "[", "#n", "[#r]/#", ""}) {
        const GivenName name(typed);
        // The text around the name tries to join its brackets: a[ followed by s/] must not become
        // a mark.
        EXPECT_EQ(StripMarks("[b]" + name.Shown() + "s/]"), typed + "s/]");
        EXPECT_EQ(name.Typed(), typed);
        EXPECT_EQ(name.empty(), typed.empty());
    }
}

TEST(GivenNames, OfATableKeepItsColours) {
    const GivenName name = GivenName::OfTable("[FF0000]ox");
    EXPECT_EQ(name.Shown(), "[FF0000]ox");
    EXPECT_EQ(name.Typed(), "ox");
}

}  // namespace
