/*
 * Describes the rows of Mark.dat and cuts the text of a single step out of a mission's Desc. That
 * text holds all steps in one string, parted by markers of a # and two digits.
 */
#include "client/base/data/COneMarkData.h"

#include <fmt/format.h>

#include "client/base/data/TableFormat.h"
#include "client/base/data/TableKeys.h"
#include "client/base/types/gDataConst.h"
#include "client/base/types/gString.h"

const TableFormat& COneMarkData::Format() {
    using T = COneMarkData;
    // "BitID" is given as a string, so renaming the member doesn't change it.
    static const TableFormat format(
        "Mark.dat", TableKeys::Mark, {"BitID", 4},
        {FIELD(Name, 255),  FIELD(Kind),       FIELD(ID),         FIELD(BitID),      FIELD(GainWay),
         FIELD(Desc, 255),  FIELD(Difficult),  FIELD(Visible),    FIELD(SpareByte1), FIELD(SpareByte2),
         FIELD(SpareByte3), FIELD(SpareByte4), FIELD(SpareByte5), FIELD(SpareWord1), FIELD(SpareWord2),
         FIELD(SpareWord3), FIELD(SpareWord4), FIELD(SpareWord5), FIELD(SpareInt1),  FIELD(SpareInt2),
         FIELD(SpareInt3),  FIELD(SpareInt4),  FIELD(SpareInt5)});
    return format;
}

std::string COneMarkData::GetStepDesc(uint8_t step) const {
    constexpr int kFinished = gDataConst::C_EndStepDescNum;
    constexpr int kMissionDone = 1802003;
    std::string text = Desc;
    if (text.empty()) return text;
    // A text without a marker in front counts as step 1. The change is made to a copy; Desc stays
    // as it is.
    if (!text.starts_with('#')) text.insert(0, "#01");
    // Each marker is looked for behind the one before it: what looks like an earlier one belongs to the text.
    int current = 0;
    size_t begin = 0;
    for (int next = 1; next <= kFinished; ++next) {
        // In "#01a#03b#02c" step 1 is "a#03b" and step 2 is "c": once #02 is found, #03 is sought
        // only behind it.
        const size_t found = text.find(fmt::format("#{:02}", next), begin);
        if (found == std::string::npos) continue;
        // A step ends where the next marker found begins: "#01Go#03Back" gives "Go" for step 1.
        // Testing current first keeps step 0 from matching the start.
        if (current && current == step) return text.substr(begin, found - begin);
        current = next;
        begin = found + 3;
    }
    // The last marker has none behind it, so its text runs to the end. If nothing follows a last
    // #99, the result is empty and the general text below isn't used.
    if (current && current == step) return text.substr(begin);
    return step == kFinished ? gString::STR(kMissionDone) : std::string();
}
