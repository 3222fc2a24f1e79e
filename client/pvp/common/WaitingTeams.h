#pragma once
// A page of teams that wait for players, with the buttons that turn it:
// for dungeons, cooperative fights and the world boss. The style "WaitingTeams"
// has the parts. The server keeps the pages; this only asks for them.
#include <array>
#include <span>
#include <string>

#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Rows.h"
#include "client/social/PlayerRow.h"

class Pager;

struct WaitingTeam {
    int id = 0;  // the server's number for it, which is what a tap reports: its row may soon hold another
    PlayerLook leader;
    std::string title;
    int members = 0, size = 0;
    std::string button = "Btn_Join";  // the child of the row's "Buttons" that shows; empty for none
    bool usable = true;
};

class WaitingTeams final : public CBaseView {
public:
    static constexpr size_t kPerPage = 4;
    static constexpr uint8_t kNoElement = UINT8_MAX;

    Action<int> onPage;    // the page to ask for
    Action<int> onChoose;  // the team whose button was tapped
    Action<int> onRow;     // the team whose row was tapped; without it, that is as good as the button

    std::string countFormat = "{0:D}/{1:D}";  // members of a team, and its seats

    void Show(std::span<const WaitingTeam> teams, int page, int pages, std::string pageLabel = {});

    static PlayerLook LookOf(int player);  // a dash for somebody who isn't in the scene

private:
    void OnCreate() override;
    void Fill(Ref<SceneObject> row, const WaitingTeam& team);

    Rows m_rows;
    std::array<int, kPerPage> m_ids{};  // whose they are; leaders who are elsewhere all have the same name
    Ref<Pager> m_pager;
};
