/*
 * Offers guilds to a player who has none. Appearing empties the form and asks the server for
 * suggestions, which UpdateList later receives. Applications from a row and from the search both
 * go through Apply, which remembers the serial number so that ShowRows can mark the guild as
 * waiting.
 */
#include "client/social/guild/CUI_RecommendGuildForm.h"

#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/ScrollRows.h"
#include "client/social/guild/COrganManager.h"
#include "client/social/guild/GuildSearch.h"

void CUI_RecommendGuildForm::OnCreateDo() {
    OnClick("Btn_Close", &CUI_RecommendGuildForm::Disappear);
    m_search = GuildSearch::Link(Child("Search"), E_HaveOrg::None);
    if (m_search) m_search->onApply = Action<uint32_t>::To(this, &CUI_RecommendGuildForm::Apply);
}

void CUI_RecommendGuildForm::OnAppearDo() {
    DoReset();
    COrganManager::AskForSuggestions();
}

void CUI_RecommendGuildForm::DoReset() {
    m_applied.clear();
    UpdateList({});
    if (m_search) m_search->CancelSearchInfo();
}

// m_applied is kept here, so a guild that is suggested again still shows as waiting. Only DoReset
// forgets the applications.
void CUI_RecommendGuildForm::UpdateList(std::vector<TNJ_SuggestOrg> guilds) {
    m_guilds = std::move(guilds);
    ShowRows();
    if (const auto list = Child<ScrollRows>("List")) list->ToStart();
}

void CUI_RecommendGuildForm::ShowRows() {
    const auto list = Child<ScrollRows>("List");
    if (!list) return;
    g_Func::SetGOActive(Child("Lab_Empty"), m_guilds.empty());
    // Rows read m_guilds when they are filled, so whoever changes it must call ShowRows to renew
    // the row count too.
    list->Fill(static_cast<int>(m_guilds.size()), [this](Ref<SceneObject> row, int index) {
        const uint32_t serial = m_guilds.at(index).OrgSerialNo;
        ShowGuild(row, m_guilds[index]);
        ShowRowPart(row, "Btn_Apply", !m_applied.contains(serial));
        ShowRowPart(row, "Lab_Waiting", m_applied.contains(serial));
        OnRowClick(row, "Btn_Apply", Callback::To(this, &CUI_RecommendGuildForm::Apply, serial));
    });
}

void CUI_RecommendGuildForm::ShowSearchOrgAns(const TNJ_SuggestOrg& guild) {
    if (m_search) m_search->ShowSearchOrgAns(guild);
}

// Redraws without ToStart, unlike UpdateList, as the guilds and their order stay the same.
void CUI_RecommendGuildForm::Apply(uint32_t serial) {
    COrganManager::SendApplyJoinOrg(serial);
    m_applied.insert(serial);
    ShowRows();
}
