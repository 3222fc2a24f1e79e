#pragma once
// A shelf with its two places: the owner puts items up and takes them down, a visitor buys them. What is for
// sale stands in CShelfManager.
#include "client/house/CShelfManager.h"
#include "client/items/forms/CUI_ItemGridForm.h"

class CUI_ShelfForm final : public CUI_ItemGridForm {
public:
    void Open(uint16_t shelf);
    void OnFrame() override;

private:
    std::string MyObjName() const override { return "Form_Shelf"; }
    void OnCreate() override;
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClose() override { m_chosen.Release(); }
    void OnShelfChange(CShelfManager::Change change);
    void ShowPlace(const std::string& page, int place, const CStallInFurItem* goods);
    void FreshTradeRuleInfo();
    const CStallInFurItem* GoodsAt(int place) const;
    Subject SameGoods(int place) const;

    void DoItemUp(int place);  // opens the bag for it; 0 closes that
    void DoSelectBodyItem(int slot);
    void DoConfirm();
    void AskDoItemDown(int place);
    void DoItemDown(int place);
    void AskDoBuy(int place);
    void DoBuy(int place);

    uint16_t m_shelf = 0;
    int m_bySellGridIdx = 0;  // the place for which an item is being chosen
    SlotLock m_chosen{gLockConst::SelectedKind_ShelfSellItem};
    Watch<int> m_gold;
};
