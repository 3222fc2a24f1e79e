#pragma once
// Looks a guild up by its name and shows it on a card. The style "GuildSearch" has the parts.
#include "client/base/ui/CBaseView.h"
#include "client/social/guild/GuildRecords.h"

// Into "Lab_Name", "Lab_Chief", "Lab_Level", "Lab_Members" and "Lab_Wins" of a row or a card.
void ShowGuild(Ref<SceneObject> card, const TNJ_SuggestOrg& guild);

class GuildSearch final : public CBaseView {
public:
    // On the object that holds "Input_Search", "Btn_Search", "Btn_Rank" and "Found".
    static Ref<GuildSearch> Link(Ref<SceneObject> page, E_HaveOrg searcher);

    void ShowSearchOrgAns(TNJ_SuggestOrg guild);
    void ShowFound();  // the last result, also after it was folded
    void CancelSearchInfo();
    Action<uint32_t> onApply;  // with the guild's serial number

private:
    void SendSearchOrg();
    void ClickApplyOrgBySearch();
    void ClickCloseSearch();

    E_HaveOrg m_searcher{};
    TNJ_SuggestOrg tNJ_SuggestOrgInfo_Search;
};
