/*
 * Reads a text in which the lines depend on those before: a count, then for each item its number,
 * its position and two lists of seats. The members m_known and m_seats carry the state from line
 * to line.
 */
#include "client/base/data/CFurnitureSettingDataMgr.h"

void CFurnitureSettingDataMgr::Clear() {
    FurnitureDatas.clear();
    m_wFurnitureCount = 0;
    m_known = false;
    m_seats = nullptr;
}

void CFurnitureSettingDataMgr::ReadLine(std::string_view line) {
    const Fields fields = Split(line, ' ');
    const bool leftBottom = Same(fields[0], "SitPos_LB");
    if (Same(fields[0], "FurnitureCount")) {
        // Starts afresh. Until a good count is read the limit is 0, and the first item ends the
        // reading.
        Clear();
        m_wFurnitureCount = Needed<uint16_t>(fields, 1, 1);
    } else if (Same(fields[0], "FurnitureID")) {
        m_known = false;  // the lines behind a bad one belong to nobody
        m_seats = nullptr;
        const auto item = Needed<uint16_t>(fields, 1, 1);
        if (FurnitureDatas.size() == m_wFurnitureCount) return StopReading();
        FurnitureDatas.emplace_back().ID = item;
        m_known = true;
    } else if (Same(fields[0], "PutPosition")) {
        m_seats = nullptr;
        if (fields.size() < 2) throw BadLine("the position is missing");
        // A position of 9 becomes 4, and a word reads as 0 and becomes 1.
        if (m_known) FurnitureDatas.back().byPutPosition = std::clamp(Number<int>(fields, 1), 1, 4);
    } else if (leftBottom || Same(fields[0], "SitPos_RB")) {
        // Picks the list by member, not by address, so it stays valid when FurnitureDatas grows.
        m_seats = leftBottom ? &rOneFurnitureData::v2SitPos_LB : &rOneFurnitureData::v2SitPos_RB;
        if (m_known && fields.size() > 1 && Same(fields[1], "Ride"))
            FurnitureDatas.back().byPose = E_Pose::Riding;
    } else if (m_known && m_seats && fields.size() > 1) {
        (FurnitureDatas.back().*m_seats).push_back({Number<float>(fields, 0), Number<float>(fields, 1)});
    }
}

const rOneFurnitureData& CFurnitureSettingDataMgr::FindOne(uint16_t item) const {
    // Each list has its unused element 0, so GetSeatCount gives 1 - 1 = 0.
    static const rOneFurnitureData kNone{0, 0, E_Pose::Walk, {{}}, {{}}};
    const auto found = std::find_if(FurnitureDatas.begin(), FurnitureDatas.end(),
                                    [item](const auto& furniture) { return furniture.ID == item; });
    return item && found != FurnitureDatas.end() ? *found : kNone;
}
