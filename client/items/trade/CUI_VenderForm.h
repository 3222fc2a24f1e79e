#pragma once
// A stall: the player's own, to fill, name, open and close,
// or another player's, to buy from. It follows CVenderManager.
#include "client/base/net/PendingRequest.h"
#include "client/items/forms/CUI_ItemGridForm.h"
#include "client/items/trade/CVenderManager.h"
#include "client/items/trade/TradeTerms.h"

class CUI_VenderForm final : public CUI_ItemGridForm {
public:
    void SetVisible(bool visible) override;
    void OnLateFrame() override;

private:
    enum class Mode { Preparing, Opening, Open, Looking };
    using Articles = std::array<StallArticle, CVenderManager::kPlaces>;

    std::string MyObjName() const override { return "Form_PlayerSell"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClose() override;

    Mode CurrentMode() const;
    StallArticle ArticleAt(int place) const;
    std::string StallName();
    void Fresh();
    void ShowPlace(int place);
    void DoShowItemInfo(int place);

    void DoChooseItem(int place);
    void DoSelectBodyItem(int slot);
    void DoConfirmItem();
    void TakeBack();
    void CloseSelectForm();
    void DoSetShop();
    void DoUnSetShop();

    void AskBuy(int place);
    void DoBuy(int place);

    Ref<ItemCells> m_bag;
    int m_bySellGridIdx = 0;  // the place that is being filled
    ChosenThing m_chosen;
    PendingRequest m_opening{{23, 30}, kRefusalText};
    Watch<Mode, Articles, TradeTerms::Allowance, TradeTerms::Allowance> m_drawn;
};
