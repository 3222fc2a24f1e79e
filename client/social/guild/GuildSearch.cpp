/*
 * Searches for a guild by name within a page of another form, and draws guilds for the ranking,
 * the suggestions and the search alike. A search goes to the server through COrganManager, and the
 * owning form hands the answer to ShowSearchOrgAns, which keeps it. Applying is left to the owner
 * through onApply.
 */
#include "client/social/guild/GuildSearch.h"

#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/UIHandle.h"
#include "client/social/guild/COrganManager.h"
#include "client/social/guild/CUI_GuildRank.h"
#include "engine/widgets/TextInput.h"

using g_Func::SetGOActive;

void ShowGuild(Ref<SceneObject> card, const TNJ_SuggestOrg& guild) {
    SetRowText(card, "Lab_Name", guild.OrgName.Shown());
    SetRowText(card, "Lab_Chief", guild.ChiefName.Shown());
    SetRowText(card, "Lab_Level", std::to_string(guild.OrgLv));
    SetRowText(card, "Lab_Members", std::to_string(guild.OrgMemberCount));
    SetRowText(card, "Lab_Wins", std::to_string(guild.OrgWinNum));
}

// Adds a new search at each call, so a form calls it once, when it is created. Without a page it
// returns null, which callers must check.
Ref<GuildSearch> GuildSearch::Link(Ref<SceneObject> page, E_HaveOrg searcher) {
    if (!page) return nullptr;
    const auto search = page->Add<GuildSearch>();
    search->m_searcher = searcher;
    search->OnClick("Btn_Search", &GuildSearch::SendSearchOrg);
    search->OnClick("Btn_Apply", &GuildSearch::ClickApplyOrgBySearch);
    search->OnClick("Btn_Fold", &GuildSearch::ClickCloseSearch);
    OnRowClick(page, "Btn_Rank", Callback::To(Form<CUI_GuildRank>(), &CUI_GuildRank::TriggerAppear));
    if (const auto input = search->Child<TextInput>("Input_Search"))
        input->onSubmit.Set(Action<Ref<TextInput>>::To(search, &GuildSearch::SendSearchOrg));
    search->CancelSearchInfo();
    return search;
}

void GuildSearch::SendSearchOrg() {
    const auto input = Child<TextInput>("Input_Search");
    if (!input) return;
    // A repeated name is answered from the kept result, without a request. An empty one must not
    // match, as the kept name is empty after a reset; it goes on to SedSearchOrgName, which
    // refuses it.
    if (!input->Value().empty() && input->Value() == tNJ_SuggestOrgInfo_Search.OrgName.Typed())
        ShowSearchOrgAns(tNJ_SuggestOrgInfo_Search);
    else
        COrganManager::SedSearchOrgName(input->Value(), m_searcher);
}

// Takes a copy because SendSearchOrg passes the very member that is assigned at the end.
void GuildSearch::ShowSearchOrgAns(TNJ_SuggestOrg guild) {
    const auto card = Child("Found");
    ShowGuild(card, guild);
    if (m_searcher == E_HaveOrg::Have || guild.CanApplyOrg == E_CanApplyOrg::Cant)
        ShowRowPart(card, "Btn_Apply", false);
    else if (guild.CanApplyOrg == E_CanApplyOrg::Can)
        ShowRowPart(card, "Btn_Apply", true);
    SetGOActive(card, true);
    tNJ_SuggestOrgInfo_Search = std::move(guild);
}

void GuildSearch::ClickApplyOrgBySearch() {
    // Kept with the result, so that searching for the same name again doesn't bring the button
    // back.
    tNJ_SuggestOrgInfo_Search.CanApplyOrg = E_CanApplyOrg::Cant;
    SetGOActive(Child("Btn_Apply"), false);
    onApply(tNJ_SuggestOrgInfo_Search.OrgSerialNo);
}

void GuildSearch::ShowFound() { SetGOActive(Child("Found"), tNJ_SuggestOrgInfo_Search.OrgSerialNo != 0); }

// Only hides the card. The result stays, so ShowFound can show it again until CancelSearchInfo
// clears it.
void GuildSearch::ClickCloseSearch() { SetGOActive(Child("Found"), false); }

void GuildSearch::CancelSearchInfo() {
    tNJ_SuggestOrgInfo_Search = {};
    if (const auto input = Child<TextInput>("Input_Search")) input->SetValue("");
    ClickCloseSearch();
}
