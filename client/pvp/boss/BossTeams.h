#pragma once
// The teams that wait to fight the world boss:
// the page of them that the server has sent last, and the player's own.
#include <optional>
#include <vector>

#include "client/pvp/common/TeamSeats.h"

class PacketReader;

class BossTeams {
public:
    struct rTeamInfo {
        uint8_t m_TeamTag = 0, m_NeedPpl = 0, m_NowPpl = 0;
        std::vector<rCooperateFighterInfo> members;  // the leader first, and without gaps
        int32_t LeaderID() const { return members.front().iPID; }
        bool operator==(const rTeamInfo&) const = default;
    };
    struct rTeamList {
        uint8_t m_ListNowPage = 0, m_ListMaxPage = 0, m_AllTeamCount = 0;
        std::vector<rTeamInfo> teams;
    };

    const rTeamList& List() const { return m_list; }
    int Answers() const { return m_answers; }  // pages that have come; for Watch
    const std::optional<rTeamInfo>& Mine() const { return m_mine; }
    bool Leads() const;

    void AskForPage(int page);
    void AskAgain();
    void Create(int size);
    void Join(int tag);  // nothing when that team is no longer on the page
    void Leave();        // its leader disbands it
    void Kick(int32_t member);
    void Fight();

    void RevTeamInfo(PacketReader& in);
    void OnCreated();
    void OnJoined();
    void OnLeft();
    void Forget() { m_mine.reset(); }

private:
    bool FindMine(const rTeamList& page);

    rTeamList m_list;
    int m_page = 0;  // that the player reads, or has turned to
    std::optional<rTeamInfo> m_mine, m_joining;
    std::optional<int> m_pagesSearched;  // for the player's own team
    int m_answers = 0;
};
