#pragma once
// Members, applicants and other guilds, as the server tells of them.
#include <cstdint>

#include "client/base/types/gTeamConst.h"
#include "client/social/PlayerRow.h"

struct TTH_authority {
    bool organize = false, InviteJoin = false, WarehouseView = false, WarehouseUse = false,
         EditEmblem = false;

    void Set(int right, bool value);  // a gTeamConst::GuildRight; other numbers change nothing
};

struct TSe_ArmyMember {
    static constexpr uint8_t OnlineStatus = 0, OfflineStatus = 3;

    int32_t ID = 0;
    gTeamConst::GuildRank rank = gTeamConst::Org_Staff;
    PlayerLook look;
    uint8_t Face = 0, Degree = 0;
    GivenName Nickname;
    TTH_authority authority;
    int32_t DonateValue = 0;
    uint8_t OnState_Kind = OnlineStatus;
};

struct TNJ_ApplyJoinOrgInfo {
    int32_t ID = 0;
    PlayerLook look;
};

enum class E_CanApplyOrg : uint8_t { None, Cant, Can };
enum class E_HaveOrg : uint8_t { None, Have };

// A guild that was recommended, found or ranked.
struct TNJ_SuggestOrg {
    uint32_t OrgSerialNo = 0;
    GivenName OrgName;
    int32_t OrgWinNum = 0, OrgMemberCount = 0;
    uint8_t OrgLv = 0;
    GivenName ChiefName;
    E_CanApplyOrg CanApplyOrg{};
};

struct T_OrganWin : TNJ_SuggestOrg {
    bool IsSendApply = false;
};
