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
    bool CanBeAllClose() const override { return false; }
    void OnCreateDo() override { StayAt(Layer::Mask); }

    Requesters m_requesters;
};
