#pragma once
// Confirms a purchase or an exchange in the mall. The player pays what it shows: when the server changes the
// row or its price meanwhile, it closes.
#include "client/base/ui/CBaseView.h"
#include "client/shop/ShopCatalogue.h"

class TextInput;

class PurchasePanel final : public CSingleView<PurchasePanel> {
public:
    void Offer(const THL_rdImgShopItemInfo& row);

private:
    void OnCreate() override;
    void OnFrame() override { WithdrawIfChanged(); }
    bool WithdrawIfChanged();
    void ChangeCount(int step) { SetCount(m_iCurrentBuyCount + step); }
    int Allowed(int wanted) const;  // of the row, in one purchase
    void SetCount(int wanted);
    void TypeCount(Ref<TextInput> input);
    void RefreshConfirmInfo();
    void ShowTotal();
    void ShowNeeds();
    void CofirmBuy();
    bool CanPay();
    bool CanPayWithItems() const;
    bool HasRoom() const;
    void CancelBuy();
    int64_t Total() const { return int64_t{m_price} * m_iCurrentBuyCount; }

    THL_rdImgShopItemInfo m_CurrentBuyInfo;
    THL_rdExchangeInfo m_CurrentExchangeInfo;
    int m_price = 0, m_iCurrentBuyCount = 1;
    bool m_counted = false;  // the player chooses how many
    unsigned m_revision = 0;
};
