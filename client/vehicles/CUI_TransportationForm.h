#pragma once
// The places to which the player's vehicle goes by itself, if it is one of those that do.
#include "client/base/net/PendingRequest.h"
#include "client/base/types/E_TrafficKind.h"
#include "client/base/ui/CBaseForm.h"

class CUI_TransportationForm final : public CBaseForm {
public:
    void ShowTransmi(uint16_t vehicle);  // nothing for an item that goes nowhere
    void Arrive();                       // the player has been put somewhere

private:
    std::string MyObjName() const override { return "Form_Transportation"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnFrame() override;
    void Select(int place);
    void TransTo();

    uint16_t m_vehicle = 0;
    int m_bySelectIdx = 0;  // from 1
    PendingRequest m_journey{{15, 23}, kRefusalText};
};
