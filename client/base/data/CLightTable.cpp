/*
 * Reads the lights from lines of text into a map by name and looks them up there. ReadLine builds
 * each record on top of the one before, so the order of lines matters, and Clear drops that
 * carried record with the map.
 */
#include "client/base/data/CLightTable.h"

const rLightInfo& CLightTable::GetOneLightInfo(const std::string& name) const {
    static const rLightInfo kNone;
    const auto found = m_Dic_LightTable.find(name);
    return found == m_Dic_LightTable.end() ? kNone : found->second;
}

void CLightTable::Clear() {
    m_Dic_LightTable.clear();
    m_last = {};
}

void CLightTable::ReadLine(std::string_view line) {
    const Fields fields = Split(line, ',');
    if (fields.size() < 6) throw BadLine("a light has 6 fields");
    // What a line leaves out is as in the line before it.
    const auto take = [&](auto& value, size_t index) {
        // After "a,1,4,64,32,0", the line "b,,3,,," changes only the name and Num.
        if (const auto given = Number<std::decay_t<decltype(value)>>(fields, index)) value = given;
    };
    if (!fields[0].empty()) m_last.Name = fields[0];
    take(m_last.Type, 1);
    take(m_last.Num, 2);
    take(m_last.Width, 3);
    take(m_last.Height, 4);
    if (!m_Dic_LightTable.emplace(fields[0], m_last).second) throw BadLine("this light was described before");
}
