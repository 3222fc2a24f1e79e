#pragma once
// Sells what the player marks in his bag to a merchant, for as long as the merchant's event lasts.
#include <map>
#include <optional>

#include "client/base/ui/Watch.h"
#include "client/events/EventTurn.h"
#include "client/items/forms/CUI_ItemGridForm.h"
#include "client/shop/stores/E_NpcStoreKind.h"

class CUI_SaleToNpcForm final : public CUI_ItemGridForm {
public:
    void Open(E_NpcStoreKind kind);
    void OnFrame() override;

private:
    std::string MyObjName() const override { return "Form_SaleToNpc"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClose() override;
    void DoSelectOne(int slot);
    int64_t CalcTotalSaleGold() const;
    void OnClickConfirm();

    EventTurn m_turn;
    E_NpcStoreKind mStoreKind = E_NpcStoreKind::Thing;
    std::map<int, SlotLock> m_marked;  // by bag slot
    Watch<int, int64_t, std::optional<int64_t>> m_sums;
};
