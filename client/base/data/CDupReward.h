#pragma once
// Who gives the reward of each dungeon, in the order of the dungeons in the scene table.
#include "client/base/data/CDataBehaviour_Text.h"

struct rOnedupRewardData {
    int32_t Scene, NPCID, NPCNumber;
};

class CDupReward final : public CDataBehaviour_Text {
public:
    CDupReward() : CDataBehaviour_Text(BadLines::GoOn, Comments::BeforeTheBlank) {}
    std::string DataFileName() const override { return "DupReward"; }
    size_t Count() const override { return dupRewardData.size(); }

    bool DoesDataDownloaded() const { return IsLoadOk(); }
    // For the running copy of a dungeon in which the player is; 0 when nobody gives one.
    int GetDupRewardNPCNumber(uint16_t scene) const;

private:
    void Clear() override { dupRewardData.clear(); }
    void ReadLine(std::string_view line) override;

    std::vector<rOnedupRewardData> dupRewardData;
};
