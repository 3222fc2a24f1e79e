#pragma once
// Shows the places of a GPS tool, one at a time: the player notes where he stands there, or is carried to it.
#include "client/base/ui/CBaseForm.h"

class CUI_GPSForm final : public CBaseForm {
private:
    std::string MyObjName() const override { return "Form_GPS"; }
    void OnCreate() override;
    void OnCreateDo() override;
    void OnAppearDo() override;
    void AfterShowStateChange() override;
    void OnThingsChange() override;

    void ShowPoint(int index);
    void ShowLocated(int index);
    void TurnPage(int by);
    void DoLocate();
    void SendLocate(uint8_t index);
    void DoDeliver();
    void Send(uint8_t kind, uint8_t index);

    uint8_t m_byPointIdx = 1;
    bool m_isOpen = false;
};
