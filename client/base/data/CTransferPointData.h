#pragma once
// The places to which one can be carried, by their order in the list.
#include <map>

#include "client/base/data/CDataBehaviour_Text.h"

struct rOneTransferPointData {
    uint8_t OrderNum = 0;
    uint8_t OpenToWho = 0;
    uint8_t Region = 0;
    uint16_t ShowMapX = 0, ShowMapY = 0;  // on the picture of the form
    uint16_t MarkID = 0;                  // the mission that opens it
    uint16_t SceneID = 0, MapX = 0, MapY = 0;
    std::string MapName;
    uint16_t TargetObjLv = 0;
};

class CTransferPointData final : public CDataBehaviour_Text {
public:
    CTransferPointData() : CDataBehaviour_Text(BadLines::GoOn, Comments::BeforeTheBlank) {}
    std::string DataFileName() const override { return "MobileMap"; }
    size_t Count() const override { return m_TransferPointDataList.size(); }

    // The highest number; not all below it have a place.
    int LastOrder() const { return Count() ? m_TransferPointDataList.rbegin()->first : 0; }
    const rOneTransferPointData& GetData(uint8_t order) const;  // zeros when there is none
    uint16_t SceneIDToMarkID(uint16_t scene) const;

private:
    void Clear() override;
    void ReadLine(std::string_view line) override;

    std::map<uint8_t, rOneTransferPointData> m_TransferPointDataList;
    std::map<uint16_t, uint16_t> m_tSceneIdToMarkID;
};
