#pragma once
// What people say in events, by number.
#include "client/base/data/CDataBehaviour_Bytes.h"
#include "client/base/data/COneTalkData.h"

class CTalkDataManager final : public CDataBehaviour_Bytes<COneTalkData> {
public:
    std::string GetTalkMemo(uint16_t id) const { return DataMap[id].TalkMemo; }
};
