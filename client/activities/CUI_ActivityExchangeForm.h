#pragma once
// The hub's page of the activity exchange: a row for each offer, and the question with its price.
#include "client/activities/CActivityExchangeManage.h"
#include "client/base/ui/Watch.h"
#include "client/pvp/hub/HubPage.h"

class CUI_ActivityExchangeForm final : public HubPage {
    using Offer = CActivityExchangeManage::Offer;

    E_Page Page() const override { return E_Page::exchange; }
    bool Offered() const override;
    void OnCreate() override;
    void OnAppearDo() override;
    void OnFrame() override;

    void ShowOffers();
    void SetOneShopInfo(Ref<SceneObject> row, int index);
    void OnClickBagItem(uint16_t item);
    void OnClickExchange(int index);
    void ConfirmExchange2();
    void CancelExchange2();

    std::vector<Offer> m_ExchangeMenu;
    Offer m_CurrentExchangeNeedInfo;  // as the question shows it
    Watch<unsigned> m_shown;
};
