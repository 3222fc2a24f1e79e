#pragma once
// A blueprint: what it makes, and of what.
#include "client/base/ui/CBaseForm.h"

class CUI_TrafficDesignDrawingForm final : public CBaseForm {
public:
    void View(uint16_t blueprint);

private:
    std::string MyObjName() const override { return "TrafficDesignDrawingForm"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void ShowRow(int row, uint16_t item, std::string text);

    uint16_t m_ViewItemID = 0;
};
