#pragma once
// The pop-up menu on another player. An entry that goes through closes it; a refusal leaves it open.
#include "client/base/ui/CBaseForm.h"

class CBasePlayer;

class CUI_ClickPlayer final : public CBaseForm {
public:
    void ShowPlayer(Ref<CBasePlayer> clickPlayer, bool NeedShowBackToList = false);
    void Disappear() override;

private:
    std::string MyObjName() const override { return "Form_ClickPlayer"; }
    void OnCreate() override;
    void OnCreateDo() override;
    void OnAppearDo() override;
    void Choose(size_t entry);
    void BackToList();
    void MakeWay();

    Ref<CBasePlayer> m_ClickPlayer;
    bool m_cameFromList = false;
};
