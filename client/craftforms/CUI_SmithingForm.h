#pragma once
// Raises the beat level of a piece of equipment with the smithing tool that opened it.
#include "client/base/net/PendingRequest.h"
#include "client/craftforms/CraftForm.h"

class CUI_SmithingForm final : public CraftForm {
public:
    void Toggle(int toolSlot);

private:
    std::string MyObjName() const override { return "Form_Smithing"; }
    void OnCreateDo() override;
    void OnAppearDo() override { OnSlotsChange(); }
    void OnSlotsChange() override;
    void Choose(int slot) override;
    void OnClickSmithingDo();
    void DoReinforce();

    ChosenThing m_tool;
    ItemSlot m_item{*this, gLockConst::SelectedKind_Reinforce};
    PendingRequest m_request{{23, 210}};
};
