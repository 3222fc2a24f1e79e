#pragma once
// Offers a function for shop points, unless it is paid for or unwanted today.
#include "client/base/net/PendingRequest.h"
#include "client/base/ui/CBaseForm.h"

class CAdvertisementForm final : public CBaseForm {
public:
    void SetVisible(bool visible) override;

private:
    std::string MyObjName() const override { return "Form_Advertisement"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void AskBuyFunc();
    void DoBuyFunc();

    PendingRequest m_purchase{{106, 1}, kRefusalText};
};
