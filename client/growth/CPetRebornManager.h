#pragma once
// Rebirth at the priest's: the growth pets that can come back, the choice among them, and the price in stars.
#include <cstdint>
#include <vector>

#include "client/base/app/CBaseManage.h"

class PacketReader;

class CPetRebornManager final : public CBaseManage {
public:
    void RevRebornList(PacketReader& in);
    void RevDelNpcId(PacketReader& in);
    void OpenRebornForm() { ShowPage(0); }
    void ShowPriestTalk();
    void ResetOnLogout() override { AllPetInfoList.clear(); }

private:
    void ShowPage(int page);  // from 0; the nearest that there is
    void RebornSelectNpc(uint16_t npc);
    void DoChooseNpcReborn(uint16_t npc);
    bool IsListed(uint16_t npc) const;

    std::vector<uint16_t> AllPetInfoList;  // their NPCs
};
