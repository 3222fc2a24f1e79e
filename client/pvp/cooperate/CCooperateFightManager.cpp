/*
 * Keeps the state of cooperative fights and handles their messages. The Rev methods read each
 * packet in its fixed order, store the result here or in the player, and tell the page if OpenPage
 * finds it in view. SendGetPageInfo asks for a page of teams, and RevTeamList replaces the list
 * with one from the server. The player's own team index and status live in Cplayer, with his seat
 * mirrored in m_seats, so both must change together.
 */
#include "client/pvp/cooperate/CCooperateFightManager.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/ReadName.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/hud/HintMarks.h"
#include "client/pvp/cooperate/CUI_CooperateFightForm.h"
#include "client/pvp/hub/CUI_DuplicationForm.h"

using namespace gCooperateFight;

namespace {

enum Text {
    kPetIsFighting = 60062,
    kListFull = 1400372,
    kMemberFull = 1400373,
    kNotExist = 1400374,
    kCreated = 1400375,
    kJoined = 1400381,
    kWaitForOthers = 1400387,
    kHasTeam = 1400390,
    kMateLacksItem = 1400394,
    kLacksItem = 1400395,
    kLacksPointsToCreate = 1400400,
    kPointsTaken = 1400404,
    kMateLacksPoints = 1400406,
    kLacksPoints = 1400407,
    kHasDungeon = 1400418,
    kWrongFight = 1400420,
    kPetIsBound = 1400421
};

Ref<CUI_CooperateFightForm> OpenPage() {
    return Form<CUI_DuplicationForm>()->InView<CUI_CooperateFightForm>();
}

// Somebody in the team can't pay for the fight.
void TellWhoLacks(PacketReader& in, Text own, Text mates) {
    const auto me = QZ::InGamePlayer();
    // The name is read only if the id is somebody else's; an empty name tells nothing.
    const auto id = in.Read<int32_t>();
    if (me && me->IsMe(id))
        Tell(own);
    else if (const GivenName name = ReadName(in); !name.empty())
        Tell(mates, name.Shown());
    // The form closes whoever lacks the means, even if no text was shown.
    if (OpenPage()) Form<CUI_DuplicationForm>()->Disappear();
}

}  // namespace

void CCooperateFightManager::ResetOnLogout() {
    m_list = {};
    m_seats.clear();
    m_events.clear();
    m_byWinStage = m_byMaxRewardCount = 0;
    m_chestWaits = m_bIsOpenCooperateUI = false;
}

// --- The teams that wait

const CCooperateFightManager::rTeamInfo* CCooperateFightManager::FindTeam(int32_t index) const {
    // The pointer leads into m_list.teams, so it must not be kept past the next RevTeamList or
    // logout.
    const auto found = std::ranges::find(m_list.teams, index, &rTeamInfo::iAryIdx);
    return found == m_list.teams.end() ? nullptr : &*found;
}

void CCooperateFightManager::AskForFirstPage() {
    // The old number of pages no longer counts; until the list arrives, requests stay at page 1.
    m_list.pages = 1;
    SendGetPageInfo(1);
}

void CCooperateFightManager::SendGetPageInfo(int page) {
    // Not std::clamp, which needs a low bound no higher than the high one: an empty list has 0
    // pages, and the result is then 0. With 5 pages, a wish for 7 becomes 5.
    m_list.page = std::min(std::max(page, 1), m_list.pages);
    Manager<CConnect>()->SedMessage(kMessages, 9, PacketWriter().Write<uint16_t>(m_list.page));
}

void CCooperateFightManager::RevTeamList(PacketReader& in) {
    // Values in braces are read from left to right, so the order of the members is that of the
    // packet. The assignment also drops the old teams.
    m_list = {.page = in.Read<uint16_t>(), .pages = in.Read<uint16_t>(), .waiting = in.Read<uint16_t>()};
    // Entries beyond C_OnePageCount stay unread.
    for (size_t left = std::min<size_t>(in.Read<uint8_t>(), C_OnePageCount); left > 0; --left) {
        const rTeamInfo team{.action = {in.Read<uint8_t>(), in.Read<uint8_t>()},
                             .iAryIdx = in.Read<int32_t>(),
                             .byMaxCooperatePeopleCount = in.Read<uint8_t>(),
                             .byCurMemberCount = in.Read<uint8_t>(),
                             .iPID = in.Read<int32_t>()};
        // An entry with index 0 is read to the end, to keep the packet in step, but not stored.
        if (team.iAryIdx != 0) m_list.teams.push_back(team);
    }
}

void CCooperateFightManager::RevAskFreshListInfo(PacketReader& in) {
    const int changed = in.Read<uint16_t>();
    in.Skip(1);
    Manager<HintMarks>()->SetRedHint(HintMarks::CooperatePK, in.Read<uint16_t>() != 0);
    // Asks again only if the changed page is the one on show.
    if (OpenPage() && changed == m_list.page) SendGetPageInfo(changed);
}

void CCooperateFightManager::RevMsg(PacketReader& in) {
    // Kinds without a case, such as 5, are passed over silently.
    switch (const int kind = in.Read<uint8_t>()) {
        case 1:
            return Tell(kListFull);
        case 2:
        case 3:
            // The team that was tapped is full or gone, so the page is out of date and is asked
            // for again.
            if (OpenPage()) SendGetPageInfo(m_list.page);
            return Tell(kind == 2 ? kMemberFull : kNotExist);
        case 4:
            return Tell(kHasTeam);
        case 6:
            return TellWhoLacks(in, kLacksItem, kMateLacksItem);
        case 7:
            return Tell(kLacksPointsToCreate);
        case 8:
            return TellWhoLacks(in, kLacksPoints, kMateLacksPoints);
        case 9:
        case 10:
            return Tell(kPointsTaken);
        case 11:
            return Tell(kHasDungeon);
        case 12:
            return Tell(kWrongFight);
        case 13:
            return Tell(kPetIsBound);
    }
}

// --- The player's own

void CCooperateFightManager::RevMemberInfo(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    const auto team = in.Read<int32_t>();
    const int seats = in.Read<uint8_t>();
    const bool created = in.Read<bool>(), joined = in.Read<bool>();
    // These flags make the team the player's own. That has to happen before the check of the index
    // below, which would otherwise turn away the first news of a new team.
    if (created || joined) {
        me->m_iCooperateFightIdx = team;
        me->m_byCooperateStatus = C_Status_Idle;
    }
    if (created) Tell(kCreated);
    if (joined) Tell(kJoined);
    // News of a team that the player isn't in must not overwrite his seats.
    if (team != me->m_iCooperateFightIdx) return;

    // Seats beyond kMost are not read. The free ones are kept, so the size of m_seats is that of
    // the team, not the number of its members.
    m_seats.resize(std::min(seats, TeamSeats::kMost));
    for (auto& seat : m_seats) {
        seat = {in.Read<int32_t>(), in.Read<uint8_t>(), in.Read<int32_t>(),
                in.Read<int32_t>(), in.Read<int32_t>(), in.Read<int32_t>()};
        if (!me->IsMe(seat.iPID)) continue;
        // The status in his seat replaces the idle one set above for a new team.
        me->m_byCooperateStatus = seat.byStatus;
        me->ShowCooperateMark();
    }
    if (const auto page = OpenPage(); page && joined) page->ShowMember();
}

void CCooperateFightManager::RevAskFreshMemberInfo(PacketReader& in) {
    if (const auto page = OpenPage()) page->AskFreshMemberInfo(in.Read<int32_t>());
}

void CCooperateFightManager::DoSendStandBy(Status status) {
    const auto me = QZ::InGamePlayer();
    if (!me || me->m_iCooperateFightIdx == 0) return;
    // Set without waiting for the server, in the player and in his seat alike; the next
    // RevMemberInfo overwrites both.
    me->m_byCooperateStatus = status;
    for (auto& seat : m_seats)
        if (me->IsMe(seat.iPID)) seat.byStatus = status;
    if (status == C_Status_Standby && m_seats.size() > 1) Tell(kWaitForOthers);
    Manager<CConnect>()->SedMessage(kMessages, 7,
                                    PacketWriter()
                                        .Write<uint16_t>(static_cast<uint16_t>(me->m_iCooperateFightIdx))
                                        .Write<uint8_t>(status));
}

void CCooperateFightManager::RevLeaveTeam() {
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    // The player's own record and the seats go together, as the one names the team that the other
    // describes.
    me->ClearCooperateInfo();
    m_seats.clear();
}

// --- Its fights

rOneCooperateEventFightData CCooperateFightManager::FindCooperateEventFightData(uint8_t byNpcIdx) const {
    const auto found = std::ranges::find(m_events, byNpcIdx, &rOneCooperateEventFightData::byNpcIdx);
    // 0 means no fight, so it never matches an entry. The result is a copy and outlives a change
    // of m_events.
    return byNpcIdx == 0 || found == m_events.end() ? rOneCooperateEventFightData() : *found;
}

void CCooperateFightManager::RevCooperateEventFightData(PacketReader& in) {
    m_events.clear();
    // Stops at the end of the packet even if the count promises more.
    for (int left = in.Read<uint8_t>(); left > 0 && !in.AtEnd(); --left)
        m_events.push_back({in.Read<uint8_t>(), in.Read<uint16_t>(), in.Read<uint16_t>(), in.Read<uint8_t>(),
                            in.Read<uint8_t>(), in.Read<uint8_t>()});
}

void CCooperateFightManager::RevFightCountInfo(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    me->m_byFightCount = in.Read<uint8_t>();
    // The fight that the marker waits for won't come.
    if (me->m_byFightCount == 0) Manager<HintMarks>()->SetRedHint(HintMarks::ActivityLoading, false);
}

void CCooperateFightManager::RevCantChangePet(PacketReader& in) {
    QZ::InGamePlayer()->m_bCooperateFightAssignNpc = in.Read<bool>();
}

bool CCooperateFightManager::CheckCanChangePet(bool bShowMsg) {
    const auto me = QZ::InGamePlayer();
    if (!me || !me->m_bCooperateFightAssignNpc) return true;
    // The same bar has two texts: one during a fight, one while the pet is merely assigned to it.
    if (bShowMsg) Tell(QZ::IsFighting() ? kPetIsFighting : kPetIsBound);
    return false;
}

void CCooperateFightManager::AfterFight() {
    // The wish is cleared as it is read, so one request from the server opens the form once.
    if (std::exchange(m_bIsOpenCooperateUI, false))
        Form<CUI_DuplicationForm>()->OpenOn(E_Page::CooperateFight);
}

// --- The chest

void CCooperateFightManager::RevRewardStatus(PacketReader& in) {
    m_byMaxRewardCount = in.Read<uint8_t>();
    m_byWinStage = in.Read<uint8_t>();
    const auto chest = in.Read<uint8_t>();
    if (in.Read<bool>() && !OpenPage()) {
        // During a fight the wish stays here until AfterFight is called; otherwise it is met at
        // once.
        m_bIsOpenCooperateUI = true;
        if (!QZ::IsFighting()) AfterFight();
    }
    // Looked up again, as AfterFight may just have opened the form.
    const auto page = OpenPage();
    if (chest == C_CanGetReward) {
        // Remembered even without a page, so that ChestWaits is right when one opens later.
        m_chestWaits = true;
        if (page) page->FreshoChestStatus();
    } else if (chest == C_HasGetReward && std::exchange(m_chestWaits, false) && page) {
        // Plays only if the chest was waiting before; a repeated message finds m_chestWaits
        // already false. The flag is cleared even when no page is open, and then the opening isn't
        // made up for later.
        page->OpenChest();
    }
}

void CCooperateFightManager::RevRewardInfo(PacketReader& in) {
    const auto page = OpenPage();
    // The items serve only the effect and aren't stored, so without a page the packet is dropped.
    if (!page) return;
    std::vector<std::pair<uint16_t, int>> items;
    for (int left = in.Read<uint8_t>(); left > 0; --left)
        items.push_back({in.Read<uint16_t>(), in.Read<uint8_t>()});
    page->ShowGetRewardEffect(items);
}
