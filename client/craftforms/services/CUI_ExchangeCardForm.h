#pragma once
// Trades exchange cards in for one item of their list.
#include "client/base/types/gItemConst.h"
#include "client/base/ui/Pages.h"
#include "client/craftforms/services/CExchangeCardManager.h"
#include "client/items/forms/CUI_ItemGridForm.h"

class CUI_ExchangeCardForm final : public CUI_ItemGridForm {
public:
    void TryOpenForm(int slot);  // asks the server for a list that isn't known, and the server opens the form
    void Open(int slot);

private:
    static constexpr int kRows = gItemConst::C_MaxECPageQuant;

    std::string MyObjName() const override { return "Form_ExchangeCard"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClose() override { m_card = {}; }
    CExchangeCardManager::rItemRd Entry(int index) const;  // from 0; empty outside the list
    void SetItemInfo();

    void TurnPage(int by);
    void DoChooseItem(int row);
    void ShowPopInfo(int row);
    void OnKeyinExchangeDo();
    void DoAskExchange();
    void DoExchange(int cards);

    ChosenThing m_card;
    Pages m_pages{kRows};
    int m_ticked = -1;  // in the whole list
};
