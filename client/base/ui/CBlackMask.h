#pragma once
// Covers the screen while the player has to answer the warning box above it.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Requesters.h"

class CBlackMask final : public CBaseForm {
public:
    void RegisterAppear(const Requester& requester);
    void LeaveRegDisappear(const Requester& requester);

private:
    std::string MyObjName() const override { return "BlackMask"; }
    unsigned ClosedBy() const override { return ByNothing; }
    void OnCreateDo() override { StayAtDepth(20999); }

    Requesters m_requesters;
};
