#pragma once
// What lucky bags may hold, and with which chances. Kept with a version, so that the server sends each once.
#include <cstdint>
#include <map>
#include <vector>

#include "client/base/app/CBaseManage.h"

class LuckyBagPanel;
class PacketReader;

struct TOneBagItemInfo {
    struct Prize {
        uint16_t item;
        uint8_t quantity;
        int weight;
    };
    uint8_t Version = 0;
    std::vector<Prize> ItemList;
    std::vector<uint16_t> Probability;  // as it came, ahead of the prizes
    int SumProbability = 0;
};

class CLuckyBagManager final : public CBaseManage {
public:
    // That panel lists what the bag may hold, once the answer has come.
    void SendCheckLuckyBagVer(uint16_t wItemID, Ref<LuckyBagPanel> panel);
    const TOneBagItemInfo* Find(uint16_t wItemID) const;

    void RevWeights(PacketReader& in);
    void RevContents(PacketReader& in);

private:
    void ResetOnLogout() override {}  // the bags are the same for everybody

    std::map<uint16_t, TOneBagItemInfo> m_LuckyBagList;
    Ref<LuckyBagPanel> m_panel;  // of the last request
};
