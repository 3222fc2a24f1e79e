/*
 * Reads name;effect;x;y;speed and finds a light by its name.
 */
#include "client/base/data/CFightLightData.h"

const CFightLightData::Light& CFightLightData::Find(const std::string& light) const {
    static const Light kNone;
    const auto found = m_lights.find(light);
    return found == m_lights.end() ? kNone : found->second;
}

void CFightLightData::ReadLine(std::string_view line) {
    const Fields fields = Split(line, ';');
    if (fields.size() < 2) return;
    const auto decimal = [&](size_t index, float missing) {
        // A missing field takes its default, but one that is there must be a number.
        return index < fields.size() ? Needed<float>(fields, index, -1e9f) : missing;
    };
    Light light{std::string(fields[1]), {decimal(2, 0), decimal(3, 0)}, decimal(4, 1)};
    // The first description stays, and the repeated one counts as a bad line.
    if (!m_lights.emplace(fields[0], std::move(light)).second)
        throw BadLine("this light was described before");
}
