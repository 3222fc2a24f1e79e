#pragma once
// The window in which automatic play is set up, started and stopped. What is changed on its first page counts
// from the next start on, and is dropped when the window closes; the rules for fights have their RuleEditor.
#include <array>

#include "client/items/forms/CUI_ItemGridForm.h"

class CUI_AutoThrowForm;
class RuleEditor;

class CUI_AutoPlayForm final : public CUI_ItemGridForm {
public:
    void DoStopWork(bool bSendGS);
    void OnThingsChange() override { ShowRepairTools(); }

private:
    std::string MyObjName() const override { return "Form_AutoPlay"; }
    bool CanBeAllClose() const override;
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClose() override;
    void OpensWith(const char* box, Action<bool> open);
    Ref<CUI_AutoThrowForm> LinkList(const char* panel, const char* box, const char* pictures, bool sells);
    void ShowPercents();
    void StartOrAsk();
    void DoStartWork();

    void ShowRepairTools();
    void OpenChooseRepairToolsForm(size_t tool);
    void SetRepairToolID(size_t tool, int bagSlot);

    std::array<uint16_t, 2> TmpRepairTools{};
    Ref<CUI_AutoThrowForm> m_AutoThrowForm, m_AutoDisposeForm;
    Ref<RuleEditor> m_rules;
};
