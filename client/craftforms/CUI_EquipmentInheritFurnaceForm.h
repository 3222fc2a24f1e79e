#pragma once
// Moves the levels and the spar of one piece of equipment onto another. The cracked furnace loses a part.
#include "client/craftforms/MergeForm.h"

class CUI_EquipmentInheritFurnaceForm final : public MergeForm {
public:
    CUI_EquipmentInheritFurnaceForm();

private:
    std::string MyObjName() const override { return "Form_Inherit"; }
    std::string WhyNot(const CThing& thing, Place place) const override;
    std::pair<int, int> Captions() const override { return {1950034, 1950033}; }
    void ShowOutcome() override { ShowPreview(m_look.ID(), Outcome()); }
    void Confirm() override;

    ThingState Outcome() const;
    void ConfirmAndAsk();
    void AskToInherit(int warning, Callback yes);
};
