#include "client/pvp/common/WaitingTeams.h"

#include "client/base/app/Managers.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/chars/CBasePlayer.h"
#include "client/chars/CHumManage.h"
#include "engine/text/Label.h"

using namespace g_Func;

static const TypeName<WaitingTeams> kName;

void WaitingTeams::OnCreate() { m_rows = Rows(Child("Teams/Team")); }

PlayerLook WaitingTeams::LookOf(int player) {
    const auto found = Manager<CHumManage>()->FindPlayer(player);
    return found ? PlayerLook::Of(*found) : PlayerLook{.name = "—", .element = UINT8_MAX};
}

void WaitingTeams::Show(std::span<const WaitingTeam> teams, int page, int pages) {
    m_rows.Fill(static_cast<int>(std::min(teams.size(), kPerPage)),
                [&](Ref<SceneObject> row, int i) { Fill(row, teams[i]); });
    SetGOActive(Child("Lab_Empty"), teams.empty());
    SetLabelShow(Child<Label>("Label_Page"), Format("{0:D}/{1:D}", page, pages));
    Offer("Btn_arrow_First", 1, page > 1);
    Offer("Btn_PrevPage", std::min(page - 1, pages), page > 1);
    Offer("Btn_NextPage", page + 1, page < pages);
    Offer("Btn_arrow_last", pages, page != pages);
}

void WaitingTeams::Fill(Ref<SceneObject> row, const WaitingTeam& team) {
    ShowPlayerRow(row, team.leader);
    ShowRowPart(row, "Level", team.leader.level != 0);
    SetRowText(row, "Lab_Title", EscapeMarks(team.title));
    SetRowText(row, "Lab_Count", Format("{0:D}/{1:D}", team.members, team.size));
    OnRowClick(row, "", Callback::Do(this, [this, id = team.id] { onRow(id); }));
    const auto buttons = row->Find("Buttons");
    if (!buttons) return;
    for (const auto& button : buttons->GetAllBelow<Button>()) {
        SetGOActive(button, button->Object().Name() == team.button);
        button->SetUsable(team.usable);
        button->onClick.Set(Callback::Do(this, [this, id = team.id] { onChoose(id); }));
    }
}

void WaitingTeams::Offer(const char* name, int page, bool possible) {
    const auto button = Child<Button>(name);
    if (!button) return;
    button->SetUsable(possible);
    button->onClick.Set(Callback::Do(this, [this, page] { onPage(page); }));
}
