/*
 * Reads lines of the form item;picture_a_b_c_d into a map by item and picture, where a later line
 * replaces an earlier one with the same pair.
 */
#include "client/base/data/CChangeItemColorData.h"

Color CChangeItemColorData::Find(uint16_t item, uint16_t picture) const {
    const auto found = m_colors.find({item, picture});
    return found == m_colors.end() ? Color() : found->second;
}

void CChangeItemColorData::ReadLine(std::string_view line) {
    const Fields sides = Split(line, ';');
    if (sides.size() < 2) return;
    const auto item = Needed<uint16_t>(sides, 0);
    const Fields fields = Split(sides[1], '_');
    if (fields.size() < 4) return;  // an item without a tint
    // Divided by 255, so 51 becomes 0.2; a negative number makes the line bad.
    const auto channel = [&](size_t index) { return Needed<float>(fields, index) / 255; };
    m_colors[{item, Needed<uint16_t>(fields, 0)}] = {channel(1), channel(2), channel(3), channel(4)};
}
