#pragma once
// The lists of the best of the whole server, which come ten places at a time; CUI_Top100Rank shows them.
#include <map>
#include <string>

#include "client/base/app/CBaseManage.h"
#include "client/base/types/GivenName.h"

class PacketReader;

// The server numbers the first five. Those of guilds and of the world boss are kept by their own managers.
enum class RankKind : uint8_t { Lv = 1, Gold, QA, PK, Damage = 7, OrgRank, WorldBossRank };

struct RankLine {
    GivenName Name;
    uint32_t value = 0;  // a level, wins or damage
    uint8_t Job = 0;
};

struct RankList {
    int count = 0;
    std::map<int, RankLine> lines;  // by place, as far as they have come
    int ownPlace = 0;
    uint32_t ownValue = 0;
};

class CTop100Manager final : public CBaseManage {
public:
    static constexpr int C_Line = 10;  // places on a page

    const RankList& List(RankKind kind) { return m_lists[kind]; }
    const std::string& UpdateDate() const { return m_updateDate; }

    void InGameDo();  // asks how long the lists are
    static void AskForPage(RankKind kind, int page);

    void RevData(PacketReader& in);
    void RevDmgData(PacketReader& in);

private:
    void ResetOnLogout() override;
    void ReadCounts(PacketReader& in);
    void ReadPage(PacketReader& in, RankKind kind, int page);
    void ReadWins(PacketReader& in);
    void ReadDamage(PacketReader& in, int page);

    std::map<RankKind, RankList> m_lists;
    std::string m_updateDate;
};
