#pragma once
// Takes the spar out of a piece of equipment, with the pliers that opened it or others of the bag.
#include "client/craftforms/CraftForm.h"

class CUI_DismantleForm final : public CraftForm {
public:
    enum class E_ToolKind : uint8_t { None, Plier, SmallPlier, Plier2 };  // the last is for confuse spars
    static E_ToolKind ToolKindOf(int item);

    void Toggle(int toolSlot);
    void OnLateFrame() override;

private:
    std::string MyObjName() const override { return "Form_Dismantle"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClose() override { m_tool = m_item = {}; }
    void Choose(int slot) override;
    void DoUse();

    ChosenThing m_tool, m_item;
    Watch<uint16_t> m_shownTool;
};
