#pragma once
// Gold in the bank and gold at hand, and a field for each way between them.
#include "client/base/net/PendingRequest.h"
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Watch.h"
#include "client/events/EventTurn.h"

class CUI_MoneyBankForm final : public CBaseForm {
public:
    void OpenInEvent();
    void Disappear() override;
    void OnLateFrame() override;

private:
    std::string MyObjName() const override { return "Form_MoneyBank"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClickDespsit();
    void OnClickWithdraw();
    int AmountIn(const char* field);
    void Move(const char* field, int source, int target, int lacksText, uint8_t kind);

    EventTurn m_turn;
    Watch<int, int> m_shown;
    PendingRequest m_request{{29}, {26, 3}, kRefusalText};
};
