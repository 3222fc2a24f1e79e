#pragma once
// Teams and guilds.
#include <cstdint>

namespace gTeamConst {

inline constexpr int CY_MaxPartner = 3;  // in a team, without its leader

inline constexpr int OrgMember_Max = 100, OrgChief_Max = 1, OrgSubChief_Max = 4, OrgStaff_Max = 95;
inline constexpr int OrgTitle = 14, OrgRule = 200;  // Big5 bytes of a guild's name and of its notice
inline constexpr int Org_SuggestMax = 10;           // guilds that are recommended at once

enum GuildRank : uint8_t { Org_None, Org_Chief, Org_SubChief, Org_Staff, Org_Error = 255 };
// What a member may do. There is room for ten such rights.
enum GuildRight : uint8_t {
    Org_Organize = 1,
    Org_InviteJoin,
    Org_WarehouseView,
    Org_WarehouseUse,
    Org_EditEmblem,
    Org_MaxAuthorityNum = 10
};

}  // namespace gTeamConst
