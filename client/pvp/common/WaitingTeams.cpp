/*
 * Shows a page of waiting teams and reports taps by team id. Show fills the rows and the pager
 * from what its caller passes and keeps only the ids, while Fill binds the clicks of each row. A
 * turned page goes out through onPage, and the rows stay as they are until Show is called again.
 */
#include "client/pvp/common/WaitingTeams.h"

#include "client/base/app/Managers.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/chars/CBasePlayer.h"
#include "client/chars/Players.h"
#include "client/pvp/common/Pager.h"

using namespace g_Func;

static const TypeName<WaitingTeams> kName;

void WaitingTeams::OnCreate() {
    m_rows = Rows(Child("Teams/Team"));
    // Reads onPage at the tap, so the owner may set it after OnCreate.
    m_pager = Pager::Link(Child("Pager"), Action<int>::Do(this, [this](int page) { onPage(page); }));
}

PlayerLook WaitingTeams::LookOf(int player) {
    const auto found = FindPlayer(player);
    return found ? PlayerLook::Of(*found) : PlayerLook{.name = GivenName("—"), .element = kNoElement};
}

void WaitingTeams::Show(std::span<const WaitingTeam> teams, int page, int pages, std::string pageLabel) {
    m_rows.Fill(static_cast<int>(std::min(teams.size(), kPerPage)), [&](Ref<SceneObject> row, int i) {
        Fill(row, teams[i]);
        // LetReadRow runs when the row gets another team, not when the same one is refreshed.
        if (std::exchange(m_ids[i], teams[i].id) != teams[i].id) LetReadRow(row);
    });
    SetGOActive(Child("Lab_Empty"), teams.empty());
    if (m_pager) m_pager->Show(page, pages, std::move(pageLabel));
}

void WaitingTeams::Fill(Ref<SceneObject> row, const WaitingTeam& team) {
    ShowPlayerRow(row, team.leader);
    ShowRowPart(row, "Level", team.leader.level != 0);
    SetRowText(row, "Lab_Title", team.title);
    SetRowText(row, "Lab_Count", Format(countFormat, team.members, team.size));
    // Copied now, so onRow and onChoose must be set before Show. A row without onRow acts as its
    // button, unless the team isn't usable.
    const Action<int> onTap = onRow || !team.usable ? onRow : onChoose;
    OnRowClick(row, "", Callback::Do(this, [onTap, id = team.id] { onTap(id); }));
    const auto buttons = row->Find("Buttons");
    if (!buttons) return;
    for (const auto& button : buttons->GetAllBelow<Button>()) {
        SetGOActive(button, button->Object().Name() == team.button);
        button->SetUsable(team.usable);
        button->onClick.Set(Callback::Do(this, [this, id = team.id] { onChoose(id); }));
    }
}
