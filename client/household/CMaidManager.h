#pragma once
// The talk with a maid, who is a piece of furniture: she opens the bank and the inn, and changes her costume,
// which turns her into another item.
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/base/net/PendingRequest.h"
#include "client/base/types/gFurConst.h"
#include "client/items/ChosenThing.h"

class PacketReader;
class TBaseNpc;

class CMaidManager final : public CBaseManage {
public:
    void Talk(uint16_t furniture);
    void RevMaidCommand(PacketReader& in);
    void ResetOnLogout() override { MaidFurIdx = 0; }

private:
    void OnDestroy() override;
    Ref<TBaseNpc> Speaker();
    bool IsPolite() const;  // one costume speaks other words
    void Say(int text, Callback next);
    void SayLast(int text);
    void Offer(const std::vector<int>& lines, Action<int> chosen);

    void ShowMenu();
    void MaidCommandProc(int line);
    void TalkOfCostumes(int page);
    void ShowCostumes(int page);
    void DoCostumeSelected(int code);
    void DoAlterMaidCostume(int code);

    uint16_t MaidFurIdx = 0;  // with whom the player talks; 0 for nobody
    Ref<TBaseNpc> MaidObject;
    ChosenThing m_costume;
    PendingRequest m_change{{76, gFurConst::Maid_AlterCostume}, {76, gFurConst::Maid_Canncel}};
};
