/*
 * Builds, from a line-based text table, a map from each target scene to the doors that lead into
 * it, and answers two queries from that map. A section line sets the source scene, which stays in
 * m_wTempSceneID for the door lines after it, so the order of the lines matters. Doors are filed
 * by target, since both queries start from the scene to be reached.
 */
#include "client/base/data/events/CEveDoorLinkData.h"

#include <algorithm>

#include "client/base/types/TextParts.h"
#include "client/base/types/gDataConst.h"

constexpr size_t kMostDoors = 1000;  // from one scene to another

void CEveDoorLinkData::ReadLine(std::string_view line) {
    constexpr std::string_view kSection = gDataConst::C_DoorLink_EveKey;
    const auto& separators = gDataConst::C_DoorLinkMapPosKey;
    if (line.find(kSection) != line.npos) {
        m_wTempSceneID = ParseNumber<uint16_t>(Trim(ReplaceAll(line, kSection, ""))).value_or(0);
        if (!m_wTempSceneID) throw BadLine("事件ID錯誤!");
        return;
    }
    if (line.find(separators[0]) == line.npos) return;

    std::string parted(line);
    // With each separator turned into a line break, one split yields the numbers; dropping the
    // empty pieces lets separators stand side by side.
    for (const std::string_view separator : separators) parted = ReplaceAll(parted, separator, "\n");
    Fields pieces = Split(parted, '\n');
    std::erase(pieces, "");
    std::array<int, 5> numbers{};
    if (pieces.size() != numbers.size()) throw BadLine("內容資料元素不足5個!");
    for (size_t i = 0; i < numbers.size(); ++i) {
        const auto number = ParseNumber<int>(Trim(pieces[i]));
        if (!number) throw BadLine(fmt::format("第 {}個數值錯誤!", i));
        numbers[i] = *number;
    }

    const auto [x, y, target, arriveX, arriveY] = numbers;
    COneSceneLinkData& links = m_links[target];
    auto& doors = links.LinkFromMap[m_wTempSceneID];
    // The list is empty just once, as a door is added below, so a source is listed a single time
    // for a target.
    if (doors.empty()) links.sources.push_back(m_wTempSceneID);
    const ROneDoorData door{{x, y}, {arriveX, arriveY}};
    if (std::ranges::find(doors, door) != doors.end()) return;
    if (doors.size() < kMostDoors)
        doors.push_back(door);
    else if (!std::exchange(m_isFull, true))
        Log::Error(DataFileName(), "more than {} doors lead from {} to {}", kMostDoors, m_wTempSceneID,
                   target);
}

std::span<const uint16_t> CEveDoorLinkData::GetLinkSceneID(int target) const {
    const auto links = m_links.find(target);
    if (links == m_links.end()) return {};
    return links->second.sources;
}

std::optional<TPoint> CEveDoorLinkData::FindLinkPos(uint16_t target, uint16_t source,
                                                    TPoint& reference) const {
    const auto links = m_links.find(target);
    if (links == m_links.end() || !links->second.LinkFromMap.contains(source)) return std::nullopt;
    const auto& doors = links->second.LinkFromMap.at(source);
    // The list is never empty, because ReadLine puts a door into each list it creates. Of doors
    // equally near, the first in the table wins.
    const auto nearest = std::ranges::min_element(
        doors, {}, [&](const ROneDoorData& door) { return reference.GetDistance(door.FromPos); });
    if (nearest != doors.begin()) reference = nearest->ArrivePos;
    return nearest->FromPos;
}
