#pragma once
// Repairs worn equipment of the bag, one piece at a time, with the repair tool that opened it or another one.
#include "client/items/forms/CUI_ItemGridForm.h"

class CUI_RepairForm final : public CUI_ItemGridForm {
public:
    void Toggle(int toolSlot);
    void OnLateFrame() override;

private:
    std::string MyObjName() const override { return "Form_Repair"; }
    void OnCreateDo() override;
    void OnAppearDo() override { SetAndShowToolsInfo(); }
    void OnClose() override { m_tool = m_item = {}; }
    void SetAndShowToolsInfo();
    void SetSelectItem(int slot);
    void DoUse();

    ChosenThing m_tool, m_item;
    Watch<uint16_t> m_shownTool;
    // A repair has no answer of its own: it is done when the damage goes down, or else was refused.
    struct Sent {
        ChosenThing item;
        uint8_t damage;
        double until;
    };
    bool IsOver(const Sent& repair);
    std::vector<Sent> m_sent;
};
