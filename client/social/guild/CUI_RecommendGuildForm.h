#pragma once
// What a player without a guild sees instead of the guild form: guilds to apply to, a search and the ranking.
#include <set>

#include "client/base/ui/CBaseForm.h"
#include "client/social/guild/GuildRecords.h"

class GuildSearch;

class CUI_RecommendGuildForm final : public CBaseForm {
public:
    void UpdateList(std::vector<TNJ_SuggestOrg> guilds);
    void ShowSearchOrgAns(const TNJ_SuggestOrg& guild);
    void DoReset();

private:
    std::string MyObjName() const override { return "Form_RecommendGuild"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void ShowRows();
    void Apply(uint32_t serial);

    Ref<GuildSearch> m_search;
    std::vector<TNJ_SuggestOrg> m_guilds;
    std::set<uint32_t> m_applied;
};
