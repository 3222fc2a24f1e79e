#pragma once
// Variation: one pet gives its look to another.
// On each of two pages the player steps through the pets and locks one.
#include <array>

#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Watch.h"
#include "client/growth/ChosenPet.h"
#include "client/growth/PetCard.h"
#include "client/items/ChosenThing.h"

class CUI_PetvaryForm final : public CBaseForm {
public:
    void Open(int toolSlot);
    void OnFrame() override;

private:
    enum { C_ModelingPetIdx, C_ValuePetIdx, C_PageCount };  // whose look is taken, and who stays
    struct Page {
        ChosenPet pet;
        bool isLocked = false;
        uint8_t Locked() const { return isLocked ? pet.Place() : 0; }
    };

    std::string MyObjName() const override { return "Form_petvary"; }
    void OnCreateDo() override;
    void OnAppearDo() override { OnFrame(); }
    void AfterShowStateChange() override;

    void StepPet(int page, int step);
    void DoLockPet(int page);
    void DoUnLockPet(int page);
    bool IsLocked(int place) const;
    int WhyNot(int page) const;  // a text, or 0 when its pet may take part
    void DoAskConfirm();
    void DoConfirm();

    std::array<Page, C_PageCount> m_pages;
    std::array<Watch<PetCard, bool>, C_PageCount> m_shown;
    ChosenThing m_tool;
    Question m_question;
};
