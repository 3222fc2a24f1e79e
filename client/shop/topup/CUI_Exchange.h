#pragma once
// Topping up shop points: on the web page, after a check of the membership, or in this form by prepaid cards
// and the phone's payment apps.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Rows.h"
#include "engine/core/Routine.h"

class CUI_Exchange final : public CBaseForm {
public:
    // Members get the web page, the others are asked to become one.
    void CheckIsMember();
    void TriggerAppear() override;  // opens that page, and not the form

private:
    std::string MyObjName() const override { return "Form_Exchange"; }
    void OnCreate() override;
    void OnCreateDo() override;
    void OnAppearDo() override { ShowPanel("ChoseKind"); }
    Routine Poster(std::string address);
    void ShowPanel(std::string_view name);
    void OnClickChoseKind(int channel);
    void OnList1TagUp(int channel, int package);
    void OpenCard(int cardType);
    void OnClickCardRefill();
    void OpenCardBilling();

    Rows m_packages;
    int m_cardType = 0;
    RoutineHandle m_memberCheck;
};
