/*
 * Reads what guilds can make on each continent and works out the better terms for owners of
 * states. There are two sets of areas, a general one and one for a group of servers; Clear and
 * ReadLine write to whichever m_reading points at. ReadLine depends on the order of lines: the
 * number of continents, then an Index, then the MakingInfo lines that belong to it.
 */
#include "client/base/data/COrgOccupiedBattleData.h"

#include <algorithm>
#include <cmath>

#include "client/base/app/QZ.h"
#include "client/base/resources/DownloadKinds.h"

std::span<const rMakingMaterial> CMakingInfo::Materials() const {
    // Slot 0 is unused, and the first MID of 0 ends the list. The span points into this object,
    // which must outlive it.
    const auto all = std::span(MakingMaterials).subspan(1);
    return {all.begin(), std::ranges::find(all, 0, &rMakingMaterial::MID)};
}

// In single precision, as servers count: with four states 100 becomes 61.
CMakingInfo CMakingInfo::ForOwnerOf(int states) const {
    // From ten states on the factor is 0, never negative.
    const float factor = static_cast<float>(std::max(100 - 10 * states, 0)) / 100;
    const auto lower = [&](auto& amount) {
        const auto lowered = static_cast<int64_t>(std::ceil(factor * static_cast<float>(amount)));
        amount = Limit<std::remove_reference_t<decltype(amount)>>(lowered);
    };
    CMakingInfo terms = *this;
    // A rate of 75 with four states would be 115 and is held at 100.
    terms.MakingRate = static_cast<uint8_t>(std::min(MakingRate + 10 * states, 100));
    lower(terms.MakingCost);
    for (rMakingMaterial& material : terms.MakingMaterials) lower(material.MQuant);
    return terms;
}

const std::vector<CMakingInfo>& COrgOccupiedBattleData::GetOne(int continent) const {
    // Static, so that the reference returned for an unknown continent stays valid.
    static const std::vector<CMakingInfo> kNone;
    const auto found = Current().making.find(continent);
    return found == Current().making.end() ? kNone : found->second;
}

void COrgOccupiedBattleData::DoDownloadFileForSpecificDB(uint16_t server) {
    // Servers 1200 to 1299 share group 12. The areas of another group are dropped at once, and the
    // number is set before GroupFileName puts it into the file name.
    const uint16_t group = server / 100;
    if (group != m_SpecificDBNum) m_groupAreas = {};
    m_SpecificDBNum = group;
    if (!QZ::CallDownload(GroupFileName(), "Data/", E_TextKind::OrgOccupiedBattleExtraData)) DownloadFailDo();
}

std::string COrgOccupiedBattleData::GroupFileName() const {
    return fmt::format("{}{}.txt", DataFileName(), m_SpecificDBNum);
}

bool COrgOccupiedBattleData::LoadDataFromTextResourceForSpecificDBData(std::string_view text) {
    // Lets the same parser fill the group's areas; afterwards the pointer goes back to the general
    // ones, whether the text was good or not.
    m_reading = &m_groupAreas;
    const bool good = LoadDataFromTextResource(text);
    m_reading = &m_areas;
    return good;
}

void COrgOccupiedBattleData::DownloadFailDo() {
    m_SpecificDBNum = 0;
    m_groupAreas = {};
}

void COrgOccupiedBattleData::Clear() {
    *m_reading = {};
    m_area = 0;
}

void COrgOccupiedBattleData::ReadLine(std::string_view line) {
    Fields fields = Split(line, ' ');
    // Several spaces in a row leave empty fields, which would shift the numbers behind them.
    std::erase(fields, "");
    if (Same(fields[0], "OpenContinentsNum")) {
        *m_reading = {Needed<int>(fields, 1, 1), {}};
        m_area = 0;
    } else if (Same(fields[0], "Index")) {
        m_area = 0;  // what stands behind a bad one belongs to nobody
        const int area = Needed<int>(fields, 1, 1);
        // The count comes from OpenContinentsNum, which also empties the set, so that line must
        // come first.
        if (area > m_reading->count) throw BadLine("there is no such continent");
        m_area = area;
    } else if (Same(fields[0], "MakingInfo")) {
        if (!m_area) throw BadLine("belongs to no continent");
        // Eight fields are the keyword, five numbers and one material with its amount.
        if (fields.size() < 8) throw BadLine("a material is missing");
        CMakingInfo info;
        info.IsOrgItem = static_cast<uint8_t>(Number<int>(fields, 1));
        info.MakingID = static_cast<uint16_t>(Needed<int>(fields, 2, 1));
        info.MakingQuant = static_cast<uint8_t>(Needed<int>(fields, 3, 1));
        const int rate = Number<int>(fields, 4), cost = Number<int>(fields, 5);
        if (rate < 0 || cost < 0) throw BadLine("rate and cost can't be negative");
        info.MakingRate = static_cast<uint8_t>(rate);
        info.MakingCost = cost;
        // Material i takes fields 2i + 4 and 2i + 5, so the first is in 6 and 7. A last field
        // without a partner is ignored.
        for (size_t i = 1; i < info.MakingMaterials.size() && 2 * i + 5 < fields.size(); ++i) {
            info.MakingMaterials[i].MID = static_cast<uint16_t>(Needed<int>(fields, 2 * i + 4, 1));
            info.MakingMaterials[i].MQuant = static_cast<uint8_t>(Needed<int>(fields, 2 * i + 5, 1));
        }
        // Reached only when the whole line was good, so a line that throws leaves no half-read
        // entry.
        m_reading->making[m_area].push_back(info);
    }
}
