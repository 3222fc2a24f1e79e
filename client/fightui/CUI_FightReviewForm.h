#pragma once
// The list of recorded fights, ten to a page:
// one can be played, or marked so that newer ones don't replace it.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Rows.h"

class Toggle;

class CUI_FightReviewForm final : public CBaseForm {
    std::string MyObjName() const override { return "Form_battlesave"; }
    void OnCreateDo() override;
    void OnAppearDo() override { ShowPage(1); }
    void ShowPage(int page);
    void TurnPage(int step) { ShowPage(m_iCurrentPage + step); }
    void DoChangeSaveStatus(int number, Ref<Toggle> toggle);
    void DoRePlay(int number);

    Rows m_FightReviews;
    int m_iCurrentPage = 1;
};
