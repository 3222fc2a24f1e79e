#pragma once
// The hundred best guilds. A tap on one shows its card, from which a player without a guild can apply.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Watch.h"

struct T_OrganWin;

class CUI_GuildRank final : public CBaseForm {
    std::string MyObjName() const override { return "GuildRank"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnFrame() override;

    void RefreshTop100Organ();
    void OnClickOneOrgan(uint32_t serial);
    void OnClickApply();
    void CloseSearch() { m_chosen = 0; }
    T_OrganWin* Chosen() const;

    uint32_t m_chosen = 0;         // by its serial number, as a new list may rank it elsewhere
    Watch<int, uint32_t> m_shown;  // the guilds' changes, and the choice
};
