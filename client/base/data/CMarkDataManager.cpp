/*
 * Files each mission under its number and, unless that is 0, under its bit, whose index restarts
 * at each load.
 */
#include "client/base/data/CMarkDataManager.h"

bool CMarkDataManager::LoadDataFromBytes(Bytes file) {
    FBitToData = {};
    m_maxBit = 0;
    return CDataBehaviour_Bytes::LoadDataFromBytes(std::move(file));
}

void CMarkDataManager::HandleAddOne(const COneMarkData& mark) {
    Add(mark.ID, mark);
    if (mark.ID && FBitToData.Add(mark.BitID, mark)) m_maxBit = std::max(m_maxBit, mark.BitID);
}
