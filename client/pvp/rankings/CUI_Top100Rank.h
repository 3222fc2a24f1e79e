#pragma once
// The lists of the best, one at a time and ten places to a page. The server opens it.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Rows.h"
#include "client/base/ui/Watch.h"
#include "client/pvp/rankings/CTop100Manager.h"

class Pager;

class CUI_Top100Rank final : public CBaseForm {
public:
    void Reset();                               // to the first page of levels
    void PageHasCome(RankKind kind, int page);  // only the list that is looked at turns to it

private:
    std::string MyObjName() const override { return "Form_Rank"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnLateFrame() override;

    void ChooseList(RankKind kind);
    void TurnTo(int page);
    void AskForList() const;
    void RefreshPage();

    RankKind m_byKind = RankKind::Lv;
    int m_byPage = 1;
    bool m_bIsSend = false;  // an arrow has asked for a page

    Rows m_rows;
    Ref<Pager> m_pager;
    Watch<int, int> m_others;  // the changes of the lists that other managers keep
};
