#pragma once
// A pet beside what it would become, with the bonuses that the server has rolled. CPetCareerManager opens it
// and keeps what it is about; it closes when the pet or the item is gone.
#include <array>

#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Watch.h"
#include "client/growth/PetCard.h"

class CUI_PetCareerForm final : public CBaseForm {
public:
    void OnFrame() override;

private:
    std::string MyObjName() const override { return "Form_PetCareer"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void AfterShowStateChange() override;
    void DoRandAttr();
    void DoCareer();
    void Show();

    Watch<PetCard, PetCard> m_cards;
    Watch<std::array<int, 5>, std::array<uint8_t, 5>> m_attributes;
};
