#pragma once
// The book case and the book desk, which keep ten blueprints each.
#include "client/household/storage/CUI_BaseUtensilStorageForm.h"

class BlueprintForm : public CUI_BaseUtensilStorageForm {
protected:
    // The request to take out follows the one to put in.
    BlueprintForm(const Layout& layout, uint8_t putKind, int fullText)
        : CUI_BaseUtensilStorageForm(layout), m_putKind(putKind), m_fullText(fullText) {}

private:
    void DoPutInMethod() override;
    void DoTakeOutMethod() override;
    bool DoSelectBodyItemMethod(int slot) override;

    uint8_t m_putKind;
    int m_fullText;
};

class CUI_BookCaseStorageForm final : public BlueprintForm {
public:
    CUI_BookCaseStorageForm();
};

class CUI_BookDeskStorageForm final : public BlueprintForm {
public:
    CUI_BookDeskStorageForm();
};
