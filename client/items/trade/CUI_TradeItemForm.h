#pragma once
// The trade with another player: both confirm an offer of up to three items and gold, then both agree.
// Closing it in any way cancels the trade.
#include <array>

#include "client/items/forms/CUI_ItemGridForm.h"
#include "client/items/trade/TradeTerms.h"

class CUI_TradeItemForm final : public CUI_ItemGridForm {
public:
    static constexpr int kPlaces = 3;

    void DoInTrade(int iID);
    void DoDisappear();            // the server has ended the trade: there is nothing to cancel
    void SetOtherOffer(int gold);  // the items lie in the player's TradeItemOtherSpace
    void OnLateFrame() override;

private:
    enum class E_TradeItem_Kind { Confirm, WaitConfirm, Trade, WaitTrade };

    std::string MyObjName() const override { return "Form_TradeItem"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClose() override;
    void LinkSides();
    void ShowState();
    void ShowGold();

    E_TradeItem_Kind State() const;
    void SetUseItem(int slot);
    void CancelUseItem(int place, Ref<CTCY_EquipImage> cell);
    void DoConfirm();
    void DoTrade();
    void MaskMessage();

    ItemSlot OfferSlot() { return {*this, gLockConst::SelectedKind_Trade}; }
    Ref<ItemCells> m_bag;
    std::array<ItemSlot, kPlaces> m_offer{OfferSlot(), OfferSlot(), OfferSlot()};
    int iTradeID = 0;  // the partner
    int m_iOtherMoney = 0;
    bool m_isConfirm = false, m_isRevMsg = false, m_hasAgreed = false;
    Subject m_session;
    Watch<int64_t, TradeTerms::Allowance, TradeTerms::Allowance> m_gold;
};
