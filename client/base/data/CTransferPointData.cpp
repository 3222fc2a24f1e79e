/*
 * Makes a place of each line, kept by its order, and a second map from its scene to its MarkID.
 * Closed places enter neither, so asking for one gives the same zeros as an unknown number.
 */
#include "client/base/data/CTransferPointData.h"

void CTransferPointData::Clear() {
    m_TransferPointDataList.clear();
    m_tSceneIdToMarkID.clear();
}

void CTransferPointData::ReadLine(std::string_view line) {
    const Fields fields = Split(line, ' ');
    if (fields.size() < 14) throw BadLine("a place has 14 fields");
    rOneTransferPointData point;
    point.OrderNum = Needed<uint8_t>(fields, 0);
    point.OpenToWho = Needed<uint8_t>(fields, 1);
    point.Region = Needed<uint8_t>(fields, 2);
    point.ShowMapX = Needed<uint16_t>(fields, 3);
    point.ShowMapY = Needed<uint16_t>(fields, 4);
    point.MarkID = Needed<uint16_t>(fields, 5);
    point.SceneID = Needed<uint16_t>(fields, 6);
    point.MapX = Needed<uint16_t>(fields, 7);
    point.MapY = Needed<uint16_t>(fields, 8);
    point.TargetObjLv = Needed<uint16_t>(fields, 9);
    // Fields 10 to 12 are passed over, though they must be there for the name to be the 14th.
    point.MapName = fields[13];
    // Tested after the numbers are read, so a bad number in a closed place is still an error.
    if (point.OpenToWho == 1) return;  // closed
    // emplace keeps what is there: if two open places share a scene, the earlier line's MarkID
    // answers.
    m_tSceneIdToMarkID.emplace(point.SceneID, point.MarkID);
    m_TransferPointDataList.emplace(point.OrderNum, std::move(point));
}

const rOneTransferPointData& CTransferPointData::GetData(uint8_t order) const {
    static const rOneTransferPointData kNone;
    const auto found = m_TransferPointDataList.find(order);
    return found == m_TransferPointDataList.end() ? kNone : found->second;
}

uint16_t CTransferPointData::SceneIDToMarkID(uint16_t scene) const {
    const auto found = m_tSceneIdToMarkID.find(scene);
    return found == m_tSceneIdToMarkID.end() ? 0 : found->second;
}
