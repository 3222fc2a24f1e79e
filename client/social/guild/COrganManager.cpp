/*
 * Keeps the roster of the player's guild in step with the server and answers questions about it.
 * Messages are read field by field, in the order in which they arrive, and change the roster
 * through Add, Remove and SetRank, which keep it sorted by rank and free of duplicates. Box holds
 * the chest's own list of members, so whoever joins or leaves has to be entered or removed there
 * as well. Changed() closes an update: it raises the counter that the forms watch and works out
 * the red hint anew, so it must come after the last field is written.
 */
#include "client/social/guild/COrganManager.h"

#include <algorithm>

#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/OleDate.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/hud/HintMarks.h"
#include "client/pvp/arena/CPkManager.h"
#include "client/social/PlayerNews.h"
#include "client/social/friends/CFriendManager.h"
#include "client/social/guild/CUI_GuildChest.h"
#include "client/social/guild/CUI_GuildForm.h"
#include "client/social/guild/CUI_RecommendGuildForm.h"
#include "engine/core/Log.h"

using namespace gTeamConst;
using gString::STR;

namespace {

constexpr int kEndsOn = 20801, kGoesOn = 20803, kDefaultBulletin = 40159, kBeforeName = 50066,
              kHasLeft = 40176, kIsDeputyNow = 1900016, kNewChiefIs = 80802;

// From the name to the colours. Only a newcomer has a face in between.
void ReadLook(PacketReader& in, TSe_ArmyMember& member, bool withFace = false) {
    PlayerLook& look = member.look;
    look.name = ReadName(in);
    look.level = in.Read<uint8_t>();
    look.job = static_cast<E_CareerType>(in.Read<uint8_t>());
    // The list gives the order of the bytes in the message, so it can't be rearranged.
    for (uint8_t* field : {&member.Degree, &look.element, &look.sex, &look.head}) *field = in.Read<uint8_t>();
    if (withFace) member.Face = in.Read<uint8_t>();
    for (const int group : {1, 5}) look.colors.SeparatePatt(in.Read<int32_t>(), group);
}

// Members are drawn even while other players are hidden.
void ShowMembers() { Manager<CHumManage>()->AddOtherPlayersAllToScene(); }

}  // namespace

void TTH_authority::Set(int right, bool value) {
    bool* const flags[] = {&organize, &InviteJoin, &WarehouseView, &WarehouseUse, &EditEmblem};
    // The array is indexed by the right's number less one, so its order must match the numbers:
    // right 2 sets flags[1], which is InviteJoin. A number outside the known rights is ignored, as
    // it comes straight from a message.
    if (right >= Org_Organize && right <= Org_EditEmblem) *flags[right - 1] = value;
}

void COrganManager::Changed() {
    ++m_changes;
    const auto me = QZ::InGamePlayer();
    // The hint needs a player who is in the game and in a guild; without one it is switched off.
    Manager<HintMarks>()->SetRedHint(HintMarks::GuildChest,
                                     me && me->OrgSerial != 0 && Box.WaitsFor(me->ID()));
}

// --- Questions about the roster

int COrganManager::FindMemberIdx(int iPID) const {
    const auto member = std::ranges::find(m_members, iPID, &TSe_ArmyMember::ID);
    // Counted from 1 so that 0 can stand for a stranger: the third entry gives 3, and whoever uses
    // the result as an index has to take 1 off again.
    return member == m_members.end() ? 0 : static_cast<int>(member - m_members.begin()) + 1;
}

const TSe_ArmyMember* COrganManager::FindMember(int iPID) const {
    const int idx = FindMemberIdx(iPID);
    return idx ? &m_members[idx - 1] : nullptr;
}

// For changes in place, such as a name or a state. The rank must not be changed through it, since
// the order of the roster depends on it; that is what SetRank is for. Adding or removing a member
// makes the pointer invalid.
TSe_ArmyMember* COrganManager::Member(int iPID) { return const_cast<TSe_ArmyMember*>(FindMember(iPID)); }

GivenName COrganManager::GetMemberName(int idx) const {
    return idx >= 1 && idx <= GetMemberCount() ? m_members[idx - 1].look.name : GivenName();
}

int COrganManager::ChiefID() const {
    // Add sorts by rank, which puts the chief in front, so a look at the first entry is enough.
    // The result is 0 for an empty roster and for one whose first entry isn't a chief.
    return !m_members.empty() && m_members.front().rank == Org_Chief ? m_members.front().ID : 0;
}

TTH_authority COrganManager::GetMemberAuthority(int iPID) const {
    const auto* member = FindMember(iPID);
    return member ? member->authority : TTH_authority{};
}

bool COrganManager::IsGeneral(int iPID) const {
    const auto* member = FindMember(iPID);
    return member && member->rank != Org_Staff;
}

bool COrganManager::IsOnline(int iPID) const {
    const auto* member = FindMember(iPID);
    return member && member->OnState_Kind == TSe_ArmyMember::OnlineStatus;
}

bool COrganManager::IsMemberLeaderID(int iPID) const {
    return std::ranges::any_of(m_members, [=](const TSe_ArmyMember& member) {
        if (member.OnState_Kind != TSe_ArmyMember::OnlineStatus) return false;
        // A member counts only if he is online and FindPlayer knows him, because his team is read
        // from his player object and not from the roster.
        const auto player = FindPlayer(member.ID);
        return player && player->m_TeamStatus == E_TeamStatus::Member && player->Team.LeaderID == iPID;
    });
}

int COrganManager::TotalWinsOf(int iPID) {
    // The player's own total comes from his own record as long as it isn't 0; for others, and for
    // a 0 of his own, the arena's list is asked.
    if (const auto me = QZ::InGamePlayer(); me && me->IsMe(iPID) && me->m_uPKWinNum_Total != 0)
        return me->m_uPKWinNum_Total;
    return Manager<CPkManager>()->GetTotalWinNum(iPID);
}

int64_t COrganManager::OrgTotalWin() const {
    int64_t wins = 0;
    for (const TSe_ArmyMember& member : m_members) wins += TotalWinsOf(member.ID);
    return wins;
}

std::string COrganManager::DissmissWarning() const {
    return DismissDate > 0 ? STR(kEndsOn, OleDate::Text(DismissDate, "yyyy-MM-dd")) : "";
}

// --- Changes of it

bool COrganManager::Add(TSe_ArmyMember member) {
    if (member.ID <= 0 || FindMember(member.ID)) return false;
    if (GetMemberCount() >= OrgMember_Max) {
        Log::Warning("COrganManager", "the roster has no room for player {}", member.ID);
        return false;
    }
    // upper_bound finds the place behind the last member of the same rank. With a chief, two
    // deputies and three others, a new deputy goes to index 3, behind the deputies and before the
    // others. The insertion may move the entries, so pointers from FindMember don't survive it.
    m_members.insert(std::ranges::upper_bound(m_members, member.rank, {}, &TSe_ArmyMember::rank), member);
    Changed();
    return true;
}

void COrganManager::Remove(int iPID) {
    std::erase_if(m_members, [=](const TSe_ArmyMember& member) { return member.ID == iPID; });
    Changed();
}

bool COrganManager::SetRank(int iPID, GuildRank rank) {
    // The places of the deputies are counted before anything is touched, so a refusal leaves the
    // roster as it was. A member who already is a deputy is refused too when all places are taken.
    if (!FindMember(iPID) || (rank == Org_SubChief &&
                              std::ranges::count(m_members, rank, &TSe_ArmyMember::rank) >= OrgSubChief_Max))
        return false;
    // The copy has to be made before Remove destroys the entry. As Remove frees a place, Add finds
    // room even in a full roster, and it puts the member last among his new rank.
    TSe_ArmyMember moved = *FindMember(iPID);
    moved.rank = rank;
    Remove(iPID);
    return Add(std::move(moved));
}

bool COrganManager::SetAsChief(int iPID, GuildRank formerChiefs) {
    // Noted before the ranks change: in a roster without a chief, ChiefID() would afterwards name
    // the new one, who would then be demoted or removed himself.
    const int former = ChiefID();
    // For a moment there may be two chiefs, the new one behind the former. The steps below take
    // the former away from the front, and from then on ChiefID() gives the new one.
    if (iPID == former || !SetRank(iPID, Org_Chief)) return false;
    // Any rank but these two means that the former chief leaves the guild, and his entry in the
    // chest goes with him.
    if (formerChiefs != Org_SubChief && formerChiefs != Org_Staff) {
        Box.Remove(former);
        Remove(former);
    } else if (!SetRank(former, formerChiefs)) {
        SetRank(former, Org_Staff);
    }
    if (const auto me = QZ::InGamePlayer()) me->GeneralID = iPID;
    return true;
}

void COrganManager::ReNameCheckMember(int iPID, const GivenName& strName) {
    if (auto* member = Member(iPID)) member->look.name = strName;
    Changed();
}

void COrganManager::UpdateOneMemberVIP(int iPID, uint8_t byVIPLevel) {
    if (auto* member = Member(iPID)) member->look.vip = byVIPLevel;
    Changed();
}

void COrganManager::Reset() {
    Name = {};
    Declaration.clear();
    DismissDate = BirthDay = 0;
    m_members.clear();
    Applicants.clear();
    // The lists of other guilds are kept here, since they don't depend on membership; only
    // ResetOnLogout clears them.
    SetApplyJoinOrgNum(0);
    Box.ForgetGuild();
    Changed();
    if (const auto form = Form<CUI_GuildForm>(); form && form->Visible()) form->Disappear();
    if (const auto form = Form<CUI_GuildChest>(); form && form->Visible()) form->Disappear();
}

void COrganManager::ResetOnLogout() {
    Reset();
    Box = {};
    NOAllyFuncFlag = false;
    NJ_SuggestOrgList.clear();
    Top100List.clear();
    // Reset has worked out the hint before Box was replaced, so it is switched off once more
    // without any condition.
    Manager<HintMarks>()->SetRedHint(HintMarks::GuildChest, false);
}

// --- What the server says

// Its places are the chief's, four for deputies, of which the empty ones take no bytes, and the others'.
void COrganManager::Receive(PacketReader& in) {
    Name = ReadName(in);
    const int deputyNum = in.Read<uint8_t>(), Se_MemberNum = in.Read<uint8_t>();
    m_members.clear();
    for (int slot = 1; slot <= Se_MemberNum && !in.AtEnd(); ++slot) {
        const GuildRank rank = slot == 1 ? Org_Chief : slot - 1 <= OrgSubChief_Max ? Org_SubChief : Org_Staff;
        // An empty place is skipped without reading. With two deputies, slots 2 and 3 are read, 4
        // and 5 are passed over, and slot 6 is the first of the others; a Se_MemberNum of 8 thus
        // stands for six entries.
        if (rank == Org_SubChief && slot - 1 > deputyNum) continue;
        TSe_ArmyMember member{
            .ID = in.Read<int32_t>(), .rank = rank, .OnState_Kind = TSe_ArmyMember::OfflineStatus};
        ReadLook(in, member);
        member.Nickname = ReadName(in);
        member.look.vip = in.Read<uint8_t>();
        member.DonateValue = in.Read<int32_t>();
        // Without enough bytes for the rights, the entry is given up and the rest is consumed, so
        // that nothing below takes the middle of an entry for the bulletin or a date.
        if (in.Left() < Org_MaxAuthorityNum) {
            Log::Warning("COrganManager", "the entry of member {} is cut short", member.ID);
            in.ReadRest();
            break;
        }
        for (int right = 1; right <= Org_MaxAuthorityNum; ++right)
            member.authority.Set(right, in.Read<bool>());
        // Add refuses a repeated or invalid ID, and such an entry must not get into the chest
        // either.
        if (Add(member)) Box.Enter(member.ID, /*isNew=*/false);
    }
    Declaration = ReadLine(in);
    DismissDate = in.Read<double>();
    BirthDay = in.Read<double>();
    NOAllyFuncFlag = in.Read<bool>();
    if (const auto me = QZ::InGamePlayer()) {
        me->GeneralID = ChiefID();
        me->ArmyGroupName = Name;
        me->FHaveArmyGroup = true;
    }
    // Add has already counted changes, but the bulletin, the dates and the player's own record
    // were filled in after that.
    Changed();
    // The offers are meant for somebody without a guild, so if they are open, the guild's own
    // window takes their place.
    if (const auto offers = Form<CUI_RecommendGuildForm>(); offers->Visible()) {
        offers->Disappear();
        Form<CUI_GuildForm>()->Appear();
    }
    ShowMembers();
}

void COrganManager::RevDelMember(PacketReader& in) {
    const int id = in.Read<int32_t>();
    if (!FindMember(id)) return;
    // The name has to be told first; after Remove, FindMember gives null.
    TellOfPlayer(kBeforeName, FindMember(id)->look.name, kHasLeft);
    Box.Remove(id);
    Remove(id);
}

void COrganManager::RevAddMember(PacketReader& in) {
    TSe_ArmyMember member{.ID = in.Read<int32_t>()};
    // The message may consist of the ID alone; the member then keeps the default look.
    if (!in.AtEnd()) {
        ReadLook(in, member, /*withFace=*/true);
        member.look.vip = in.Read<uint8_t>();
    }
    if (!Add(member)) return;
    Box.Enter(member.ID, /*isNew=*/true);
    // Add has called this before the chest knew the newcomer, so it is repeated for the forms and
    // the hint to take in his entry.
    Changed();
    ShowMembers();
}

void COrganManager::RevSceneAllTitle(PacketReader& in) {
    while (in.Left() > 2 * sizeof(int32_t)) {
        const int id = in.Read<int32_t>(), serial = in.Read<int32_t>();
        const GivenName name = ReadName(in);
        // All fields of a record are read before the search for the player, so that skipping
        // somebody who isn't found leaves the reader at the start of the next record. The friend
        // list gets the name in either case.
        const double since = in.Read<double>();
        Manager<CFriendManager>()->RefreshGuildName(id, name);
        const auto player = FindPlayer(id);
        if (!player) continue;
        player->ArmyGroupName = name;
        player->OrgSerial = serial;
        player->JoinOrganTime = since;
        if (player->Role()) player->Role()->SetUpGuildName();
        if (const auto me = QZ::InGamePlayer(); me->IsMe(id)) {
            Name = name;
            Changed();
        }
    }
}

void COrganManager::RevNewMemo(PacketReader& in) {
    Declaration = GTransWordsFunc::GetString(in.ReadRest(), true);
    Changed();
}

void COrganManager::RevUseDefineText() {
    Declaration = STR(kDefaultBulletin);
    Changed();
}

void COrganManager::RevSetDeputy(PacketReader& in) {
    const int id = in.Read<int32_t>();
    // The chief and the deputies are left out: the chief would lose his rank here, and the guild
    // its chief. The member is looked up again for the text, because SetRank has moved his entry.
    if (!IsGeneral(id) && SetRank(id, Org_SubChief)) Tell(kIsDeputyNow, FindMember(id)->look.name.Shown());
}

void COrganManager::RevSetNonDeputy(PacketReader& in) {
    // The chief can't be demoted this way, as nobody would follow him; that takes SetAsChief.
    if (const int id = in.Read<int32_t>(); IsGeneral(id) && id != ChiefID()) SetRank(id, Org_Staff);
}

void COrganManager::RevSetChief(PacketReader& in) {
    // The rank comes before the ID. It is read in a statement of its own because C++ doesn't fix
    // the order in which arguments are evaluated.
    const auto formerChiefs = static_cast<GuildRank>(in.Read<uint8_t>());
    SetAsChief(in.Read<int32_t>(), formerChiefs);
}

// The two change places.
void COrganManager::RevAbdicate(PacketReader& in) {
    const int id = in.Read<int32_t>();
    // The rank is read before the call changes it, so the former chief receives what the new one
    // had. Afterwards the new chief stands first, which is why his name is found at 1.
    if (FindMember(id) && SetAsChief(id, FindMember(id)->rank))
        Tell(STR(kNewChiefIs) + GivenName("[" + GetMemberName(1).Typed() + "]").Shown());
}

void COrganManager::RevDismissData(PacketReader& in) {
    DismissDate = in.Read<double>();
    Changed();
    UIHandle::ChatMsgFormAdd(0, DismissDate > 0 ? DissmissWarning() : STR(kGoesOn), 0);
}

void COrganManager::RevSetDuty(PacketReader& in) {
    auto* member = Member(in.Read<int32_t>());
    if (!member) return;
    // Each pair takes two bytes, the right and its value. The loop ends with the announced number
    // or with the bytes, whichever runs out first.
    for (int left = in.Read<uint8_t>(); left > 0 && in.Left() >= 2; --left) {
        const int right = in.Read<uint8_t>();
        member->authority.Set(right, in.Read<bool>());
    }
    Changed();
}

void COrganManager::RevUpdateMemberInfo(PacketReader& in) {
    auto* member = Member(in.Read<int32_t>());
    if (!member) return;
    ReadLook(in, *member);
    member->Nickname = ReadName(in);
    if (!in.AtEnd()) member->look.vip = in.Read<uint8_t>();
    Changed();
}

void COrganManager::RevUpdateMemberConnectStatus(PacketReader& in) {
    while (in.Left() > sizeof(int32_t)) {
        auto* member = Member(in.Read<int32_t>());
        // The state is read even for a stranger, or the next ID would start one byte too early.
        // The whole batch counts as one change.
        const auto state = in.Read<uint8_t>();
        if (member) member->OnState_Kind = state;
    }
    Changed();
}
