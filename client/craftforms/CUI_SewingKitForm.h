#pragma once
// Gives a piece of clothing, or a weapon, the look of another one, which is used up. The kit tells which.
#include "client/craftforms/MergeForm.h"

class CUI_SewingKitForm final : public MergeForm {
public:
    CUI_SewingKitForm();

private:
    std::string MyObjName() const override { return "Form_SewingKit"; }
    std::string WhyNot(const CThing& thing, Place place) const override;
    std::pair<int, int> Captions() const override;
    void ShowOutcome() override;
    void Confirm() override;
    void ApplyResult(PacketReader& in) override;

    bool IsForWeapons() const;
    std::string WhyNotWeapon(const COneItemData& item, Place place) const;
    std::string WhyNotClothing(const COneItemData& item, Place place) const;
};
