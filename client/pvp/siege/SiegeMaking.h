#pragma once
// The panel of the siege form on which a state's own items are made. The guild that owns the state pays less
// and succeeds more often, by a tenth for each state that it holds.
#include <string>

#include "client/base/net/PendingRequest.h"
#include "client/base/ui/CBaseView.h"
#include "client/pvp/siege/SiegeRequests.h"

struct CMakingInfo;

class SiegeMaking final : public CBaseView {
public:
    void Open(int state, const std::string& name);
    void SetMakingInfo();

private:
    void OnCreate() override;
    void OnDisable() override;
    const CMakingInfo* Entry() const;  // null for none
    void Choose(int step);
    void ShowItem(int material);  // 0 is what is made
    void SendMakingItem();

    int m_state = 0;
    int m_iMakingItemIdx = 1;
    // It may fail, and takes the materials all the same: the next try waits until the player knows.
    PendingRequest m_request{{SiegeRequests::kSiege, SiegeRequests::kMakeItem}};
};
