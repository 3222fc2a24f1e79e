/*
 * Shows the ranked guilds from COrganManager's Top100List, and a card for the chosen one. Clicks
 * on a guild or its button draw nothing themselves: they change m_chosen or a guild's IsSendApply,
 * and OnFrame redraws list and card together once m_shown reports a change. The choice is kept as
 * a serial number, which Chosen looks up again in the current list.
 */
#include "client/social/guild/CUI_GuildRank.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/ScrollRows.h"
#include "client/chars/Cplayer.h"
#include "client/social/guild/COrganManager.h"
#include "client/social/guild/GuildSearch.h"

void CUI_GuildRank::OnCreateDo() {
    OnClick("Btn_Close", &CUI_GuildRank::Disappear);
    OnClick("Btn_Fold", &CUI_GuildRank::CloseSearch);
    OnClick("Btn_Apply", &CUI_GuildRank::OnClickApply);
}

void CUI_GuildRank::OnAppearDo() {
    CloseSearch();
    m_shown = {};
    OnFrame();
    if (const auto list = Child<ScrollRows>("List")) list->ToStart();
}

void CUI_GuildRank::OnFrame() {
    // Changed comes last in the condition, so news that arrives while the form is hidden is still
    // unseen when it next shows.
    if (Visible() && QZ::InGamePlayer() && m_shown.Changed(Manager<COrganManager>()->Changes(), m_chosen))
        RefreshTop100Organ();
}

void CUI_GuildRank::RefreshTop100Organ() {
    const auto list = Child<ScrollRows>("List");
    if (!list) return;
    const Cplayer& me = *QZ::InGamePlayer();
    std::vector<std::pair<int, T_OrganWin>> ranked;
    // A guild without members is left out but still uses up its rank: if the second of three is
    // empty, the rows show 1 and 3.
    for (int rank = 1; const T_OrganWin& guild : Manager<COrganManager>()->Top100List) {
        if (guild.OrgMemberCount != 0) ranked.emplace_back(rank, guild);
        ++rank;
    }
    const auto own = static_cast<uint32_t>(me.OrgSerial);
    list->Fill(static_cast<int>(ranked.size()), [this, ranked, own](Ref<SceneObject> row, int index) {
        const auto& [rank, guild] = ranked[index];
        ShowGuild(row, guild);
        SetRowText(row, "Lab_Rank", std::to_string(rank));
        ShowRowPart(row, "Own", guild.OrgSerialNo == own);
        OnRowClick(row, "", Callback::To(this, &CUI_GuildRank::OnClickOneOrgan, guild.OrgSerialNo));
    });

    const auto card = Child("Details");
    const T_OrganWin* guild = Chosen();
    g_Func::SetGOActive(card, guild != nullptr);
    if (!guild) return;
    ShowGuild(card, *guild);
    ShowRowPart(card, "Btn_Apply", !me.FHaveArmyGroup && !guild->IsSendApply);
    ShowRowPart(card, "Lab_Waiting", !me.FHaveArmyGroup && guild->IsSendApply);
}

// The pointer leads into Top100List, so it must not be kept until a new list arrives. Serial
// number 0 means no choice.
T_OrganWin* CUI_GuildRank::Chosen() const {
    auto& guilds = Manager<COrganManager>()->Top100List;
    const auto guild = std::ranges::find(guilds, m_chosen, &T_OrganWin::OrgSerialNo);
    return m_chosen != 0 && guild != guilds.end() ? &*guild : nullptr;
}

void CUI_GuildRank::OnClickOneOrgan(uint32_t serial) {
    if (!Chosen()) m_chosen = serial;
}

void CUI_GuildRank::OnClickApply() {
    const auto me = QZ::InGamePlayer();
    T_OrganWin* guild = Chosen();
    if (!me || me->FHaveArmyGroup || !guild) return;
    COrganManager::SendApplyJoinOrg(guild->OrgSerialNo);
    guild->IsSendApply = true;
    // IsSendApply is not among the watched values, so the watch is emptied to make OnFrame swap
    // the button for the waiting label.
    m_shown = {};
}
