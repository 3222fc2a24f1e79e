#pragma once
// The bag in a window of its own, and nothing else: the least that a grid form is.
#include "client/items/forms/CUI_ItemGridForm.h"

class CUI_KeepItemForm : public CUI_ItemGridForm {
    std::string MyObjName() const override { return "Form_KeepItem"; }
    void OnCreateDo() override {
        CreateBag(E_PopInfoShowkind::TradeOwnItem);
        OnClick("Btn_Close", &CBaseForm::Disappear);
    }
};

class CUI_KeepPetForm final : public CUI_KeepItemForm {
    std::string MyObjName() const override { return "Form_KeepPet"; }
};

class CUI_KeepUtensilForm final : public CUI_KeepItemForm {
    std::string MyObjName() const override { return "Form_KeepUtensil"; }
};

// For trading pets and furniture, which no server offers.
class CUI_TradePetForm final : public CUI_KeepItemForm {
    std::string MyObjName() const override { return "Form_TradePet"; }
};

class CUI_TradeUtensilForm final : public CUI_KeepItemForm {
    std::string MyObjName() const override { return "Form_TradeUtensil"; }
};
