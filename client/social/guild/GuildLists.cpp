// Who wants to join the player's guild, and the guilds that he might join.
#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/Numbers.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/hud/HintMarks.h"
#include "client/social/guild/COrganManager.h"
#include "client/social/guild/CUI_GuildForm.h"
#include "client/social/guild/CUI_RecommendGuildForm.h"

namespace {

constexpr size_t kMostRanked = 100;
constexpr int kSearchFail = 2000009, kHasApplied = 2000005, kCantApply = 2000002, kIsFull = 2000011;

// `Length` is what counts the bytes of a name. One that is cut short has no serial number.
template <class Length>
TNJ_SuggestOrg ReadGuild(PacketReader& in) {
    // Reads the length first, then that many bytes. The braces below evaluate their fields from
    // left to right, so the order of the fields is also the order of reading and must match the
    // message.
    const auto name = [&] { return ReadName(in, in.Read<Length>()); };
    TNJ_SuggestOrg guild{.OrgSerialNo = in.Read<uint32_t>(),
                         .OrgName = name(),
                         .OrgWinNum = in.Read<int32_t>(),
                         .OrgMemberCount = in.Read<int32_t>(),
                         .OrgLv = in.Read<uint8_t>()};
    // Even an empty chief's name has its length in the message, so a complete guild cannot end
    // here.
    if (in.AtEnd()) return {};
    guild.ChiefName = name();
    return guild;
}

}  // namespace

void COrganManager::SetApplyJoinOrgNum(int count) {
    m_byApplyJoinOrgNum = Limit<uint8_t>(count);
    Manager<HintMarks>()->SetOrganSocialRedHint(count > 0, m_byApplyJoinOrgNum);
}

// Adds the applicants that aren't listed yet. With a count of 2, a message of three that repeats
// one known applicant adds two and makes the count 4.
void COrganManager::RevPlayerApplyAddOrg(PacketReader& in) {
    int added = 0;
    for (int left = in.Read<uint8_t>(); left > 0; --left) {
        TNJ_ApplyJoinOrgInfo one{.ID = in.Read<int32_t>()};
        PlayerLook& look = one.look;
        look.name = ReadName(in);
        look.level = in.Read<uint8_t>();
        look.job = static_cast<E_CareerType>(in.Read<uint8_t>());
        for (uint8_t* field : {&look.element, &look.sex, &look.head}) *field = in.Read<uint8_t>();
        // Both colour numbers must still be there. An applicant that is cut short is dropped
        // together with the rest, but those added before him stay and are counted.
        if (in.Left() < 2 * sizeof(int32_t)) break;
        for (const int group : {1, 5}) look.colors.SeparatePatt(in.Read<int32_t>(), group);
        // Skips only after all fields are read, otherwise the next applicant would be read from
        // the middle of this one.
        if (one.ID == 0 || std::ranges::count(Applicants, one.ID, &TNJ_ApplyJoinOrgInfo::ID)) continue;
        Applicants.push_back(std::move(one));
        ++added;
    }
    if (added == 0) return;
    SetApplyJoinOrgNum(m_byApplyJoinOrgNum + added);
    Changed();
    Form<CUI_GuildForm>()->TellOfApplicants();
}

void COrganManager::RevClearApplyInfo(PacketReader& in) {
    // The id is read once, as the lambda is made, and then compared with each applicant.
    std::erase_if(Applicants, [id = in.Read<int32_t>()](const auto& one) { return one.ID == id; });
    Changed();
}

void COrganManager::RevClearAllApplyInfo() {
    Applicants.clear();
    Changed();
}

void COrganManager::RevRandomOrgList(PacketReader& in) {
    // The limit also bounds the loop below, however large the number in the message. Zero or less
    // empties the form instead.
    const int count = std::min(in.Read<int32_t>(), gTeamConst::Org_SuggestMax);
    const auto form = Form<CUI_RecommendGuildForm>();
    if (count <= 0) return form->DoReset();
    NJ_SuggestOrgList.clear();
    for (int left = count; left > 0; --left)
        if (auto guild = ReadGuild<uint32_t>(in); guild.OrgSerialNo != 0) NJ_SuggestOrgList.push_back(guild);
    // The form gets a copy. The list stays here because RevApplyAddOrgAns looks up the answered
    // guild in it.
    form->UpdateList(NJ_SuggestOrgList);
}

void COrganManager::RevApplyAddOrgAns(PacketReader& in) {
    // An answer about a guild outside the suggestions is dropped before its result is read.
    if (!std::ranges::count(NJ_SuggestOrgList, in.Read<uint32_t>(), &TNJ_SuggestOrg::OrgSerialNo)) return;
    const auto result = in.Read<uint8_t>();
    Refuse({{result == 1, kHasApplied}, {result == 2 || result == 3, kCantApply}, {result == 4, kIsFull}});
}

// Only a found guild is followed by data. Its name lengths take one byte, where the suggestions
// use four.
void COrganManager::RevSearchOrgAns(PacketReader& in) {
    constexpr uint8_t kNotFound = 1, kFound = 2;
    const auto result = in.Read<uint8_t>();
    if (result == kNotFound) Tell(kSearchFail);
    if (result != kFound) return;
    TNJ_SuggestOrg guild = ReadGuild<uint8_t>(in);
    guild.CanApplyOrg = static_cast<E_CanApplyOrg>(in.Read<uint8_t>());
    if (const auto form = Form<CUI_GuildForm>(); form->Visible()) form->ShowSearchOrgAns(guild);
    if (const auto form = Form<CUI_RecommendGuildForm>(); form->Visible()) form->ShowSearchOrgAns(guild);
}

// A guild's place in the list is its rank, so the order of the message is kept. New entries start
// with IsSendApply false, and pointers into the old list become invalid.
void COrganManager::RevTop100OrganList(PacketReader& in) {
    Top100List.clear();
    while (!in.AtEnd() && Top100List.size() < kMostRanked) Top100List.push_back({ReadGuild<uint8_t>(in)});
    Changed();
}
