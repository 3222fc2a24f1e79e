#pragma once
// Gathering by the item that does it for the player: he sits down until the server ends it. Shows everybody
// in the scene who does so.
#include <deque>

#include "client/base/app/CBaseManage.h"

class CBasePlayer;
class PacketReader;

class CAutoGatherManage final : public CBaseManage {
public:
    bool IsAutoGather() const { return m_bIsAutoGather; }  // the own player
    void C_GSSendUseAutoGatherItem(int slot);
    void ClearWaittingShowAutoGatherEffectList() { mWaittingList.clear(); }
    static void ShowAgain(CBasePlayer& player);           // by a new figure, if he gathers
    static void ShowPetAgain(const CBasePlayer& player);  // by a new figure of his pet

    void RevStartAutoGather(PacketReader& in);
    void RevCloseAutoGather(PacketReader& in);

    void OnFrame() override;
    void ResetOnLogout() override;

private:
    void DoStartAutoGather(int id);

    bool m_bIsAutoGather = false;
    std::deque<int> mWaittingList;  // who has begun while the scene was on its way
};
