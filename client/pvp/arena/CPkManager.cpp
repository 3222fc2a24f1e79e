/*
 * Runs the player's side of the arena: the queue for a fight, wins and energy, the day's group of
 * ten and the chests. Requests go out through Send or a PendingRequest, and the Rev methods read
 * the answers, mostly into m_state. What is shown rests on the server's word: asking to join or
 * quit doesn't change the queue, only the answer does. Counters such as m_refreshes go up when
 * there is news. One dialog is current at a time, and answers close it when they settle its
 * question.
 */
#include "client/pvp/arena/CPkManager.h"

#include <algorithm>

#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/Format.h"
#include "client/base/types/IsOneOf.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/hud/HintMarks.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "client/pvp/common/ContestRules.h"
#include "client/shop/CShoppingManager.h"
#include "client/shop/topup/CUI_LinkToExchange.h"
#include "client/social/guild/COrganManager.h"

namespace {

// Names without a number count on: kQuit is 2, kEnergy 12 and kToday 13.
enum : uint8_t { kJoin = 1, kQuit, kWinNum = 9, kTreasure = 11, kEnergy, kToday, kOffline = 17 };

constexpr int kIsQueued = 1400163, kNotAtHome = 1400314, kNotTransformed = 1400303, kNotInTeam = 1400313,
              kNotInCrew = 2000023, kOfflineChanged = 1700017, kEnergyRegained = 1900025,
              kChestCleared = 1900027, kBagIsFull = 1950005;
constexpr double kJoinPatience = 8;  // seconds
constexpr const char* kClearedEverySixHours = "[FFFFFFFF](每6小时自动清除一个已开启宝箱)";

PacketText Byte(int value) { return PacketWriter().Write<uint8_t>(value); }
PacketText OwnId() { return PacketWriter().Write<int32_t>(QZ::InGamePlayer()->ID()); }

// Slots count from 1, as in the messages, while the array counts from 0; hence the slot - 1
// wherever treasures is used.
bool IsSlot(int slot) { return slot >= 1 && slot <= ArenaStanding::kSlots; }

void ShowFullBag() {
    Tell(kBagIsFull);
    Form<CUI_ItemForm>()->Open();
}

}  // namespace

// Takes the ID out of the message whether or not it matches, so it must be called exactly where
// the ID stands, and once.
bool CPkManager::ReadsOwnId(PacketReader& in) { return IsMe(in.Read<int32_t>()); }

// Keeps no record that an answer is due; requests that need one go through a PendingRequest, and
// joining sets its own delay.
void CPkManager::Send(uint8_t kind, const PacketText& fields) {
    Manager<CConnect>()->SedMessage(C_Type_PK, kind, fields);
}

// The queue is left first, while the old state still stands, so that the mark on the player's
// figure goes too. m_refreshes and m_winChanges aren't part of the state and keep their values.
void CPkManager::ResetOnLogout() {
    SetInPkQueue(false);
    CancelAllDelayed();
    m_state = {};
    m_lists = {};
}

// --- The queue

bool CPkManager::IsJoining() const { return IsDelayed(&CPkManager::CheckIsInPkQueue); }

void CPkManager::JoinPkSequence() {
    const auto me = QZ::InGamePlayer();
    // The conditions read from the player, so the test for null has to come before the list is
    // built. A join already under way is refused without a text.
    if (!me || Refuse({{gGameRuleFunc::IsFurSysSceneNum(me->SceneNum()), kNotAtHome},
                       {me->BodyOffId != 0, kNotTransformed},
                       {me->m_TeamStatus != E_TeamStatus::None, kNotInTeam},
                       {me->m_byTraOrgIdx != 0, kNotInCrew},
                       {IsJoining(), Refusal::kSilently}}))
        return;
    // Full slots are reported before missing energy, and either dialog takes the place of the
    // request. SendJoinPkSequence itself looks at neither.
    if (std::ranges::all_of(Standing().treasures, &ArenaTreasure::TakesItsSlot))
        ShowDialog(ArenaDialog::SpaceFullBefore);
    else if (Standing().Energy == 0)
        ShowDialog(ArenaDialog::EnergyShortage);
    else
        SendJoinPkSequence();
}

void CPkManager::SendJoinPkSequence() {
    ShowDialog(ArenaDialog::None);
    // Checked again because this can be called later than JoinPkSequence, when the player may have
    // joined meanwhile.
    if (!QZ::InGamePlayer() || IsJoining() || IsInPkQueue() || ContestRules::RefuseBusy()) return;
    Send(kJoin, OwnId());
    // SetInPkQueue cancels this when an answer comes in time.
    Delay(kJoinPatience, &CPkManager::CheckIsInPkQueue);
}

// This call comes only when the server has said nothing for so long.
void CPkManager::CheckIsInPkQueue() {
    // A quit request still under way is given up as well. Should the answer to the join come after
    // all, NewPlayerInQueue closes the dialog again.
    m_quit.End();
    ShowDialog(ArenaDialog::LostLink);
}

void CPkManager::QuitPkSequence() {
    if (QZ::InGamePlayer()) m_quit.Send(C_Type_PK, kQuit, OwnId(), kJoinPatience);
}

// Entering and leaving both settle whatever was under way, so the check on joining and the pending
// quit end in either case.
void CPkManager::SetInPkQueue(bool waits) {
    CancelDelayed(&CPkManager::CheckIsInPkQueue);
    m_quit.End();
    m_state.isInPkQueue = waits;
    if (const auto me = QZ::InGamePlayer(); me && me->Role()) me->Role()->SetWaittingPKMsg(waits);
}

void CPkManager::ShowMainformPKBtnMsg() {
    const auto marks = Manager<HintMarks>();
    marks->SetRedHint(HintMarks::SearchingPK, IsInPkQueue());
    // The player's own search hides the invitation: with three others waiting and the player in
    // the queue, only SearchingPK is lit.
    marks->SetRedHint(HintMarks::InvitePK, !IsInPkQueue() && !m_state.waiting.empty());
    // Each scene has a new figure.
    if (const auto me = QZ::InGamePlayer(); me && me->Role() && IsInPkQueue())
        me->Role()->SetWaittingPKMsg(true);
}

bool CPkManager::AddOnePlayerInfo(int iPID) {
    // True only for a newly added player. IDs below 1, players that FindPlayer doesn't know and
    // those already waiting give false, and the latter keep their entry. A new entry starts with
    // false, which RevChangePKStatus turns to true.
    return iPID >= 1 && FindPlayer(iPID) && m_state.waiting.try_emplace(iPID).second;
}

void CPkManager::NewPlayerInQueue(PacketReader& in) {
    const auto id = in.Read<int32_t>();
    AddOnePlayerInfo(id);
    if (IsMe(id)) {
        SetInPkQueue(true);
        if (Dialog() == ArenaDialog::LostLink) ShowDialog(ArenaDialog::None);
        Tell(kIsQueued);
    }
    ShowMainformPKBtnMsg();
}

void CPkManager::OldPlayerLeaveQueue(PacketReader& in) {
    const auto id = in.Read<int32_t>();
    // Before the marks are set, because InvitePK depends on whether anyone is left.
    m_state.waiting.erase(id);
    if (IsMe(id)) SetInPkQueue(false);
    ShowMainformPKBtnMsg();
}

void CPkManager::RevChangePKStatus(PacketReader& in) {
    while (!in.AtEnd()) {
        const auto player = m_state.waiting.find(in.Read<int32_t>());
        // The exchange sets the entry and tells what it was, so a repeated message causes no
        // second refresh. IDs that aren't waiting are passed over.
        if (player != m_state.waiting.end() && !std::exchange(player->second, true)) ++m_refreshes;
    }
}

// --- The standing

void CPkManager::RequireWinNum() { Send(kWinNum); }

void CPkManager::LoginRevInfo(PacketReader& in) {
    constexpr int kMostWaiting = 1000;
    m_state.standing.offline = static_cast<OfflineFights>(in.Read<uint8_t>());
    // Read into locals first: even without a player, these bytes must be taken before the chests
    // and the IDs behind them.
    const auto total = in.Read<int32_t>();
    const auto victories = in.Read<uint16_t>();
    ReadTreasures(in);
    if (const auto me = QZ::InGamePlayer()) {
        me->m_uPKWinNum_Total = total;
        me->m_uPKVictoryCount = victories;
    }
    m_state.waiting.clear();
    // The IDs fill the rest of the message. The limit counts those read, not those added, so it
    // bounds the loop even if none is accepted.
    for (int read = 0; read < kMostWaiting && !in.AtEnd(); ++read) AddOnePlayerInfo(in.Read<int32_t>());
    ++m_refreshes;
    ShowMainformPKBtnMsg();
}

// The form asks for it when it opens. An answer without news mustn't take the page from the player that he
// has chosen since.
void CPkManager::RevMyVictoryCount(PacketReader& in) {
    if (!ReadsOwnId(in)) return;
    const auto me = QZ::InGamePlayer();
    const std::pair known{me->m_uPKWinNum_Total, me->m_uPKVictoryCount};
    me->m_uPKWinNum_Total = in.Read<int32_t>();
    me->m_uPKVictoryCount = in.Read<uint16_t>();
    me->m_iPkRankToday = in.Read<int32_t>();
    // Only the two win counts are news here; a change of rank alone is stored without a refresh.
    if (known != std::pair{me->m_uPKWinNum_Total, me->m_uPKVictoryCount}) ++m_refreshes;
}

// 0 stands both for no wins and for a player whose number hasn't come.
int CPkManager::GetTotalWinNum(int iPID) const {
    const auto wins = m_state.totalWins.find(iPID);
    return wins != m_state.totalWins.end() ? wins->second : 0;
}

void CPkManager::RefreshTotalWinNum(int iPID, int iTotalWinNum) {
    m_state.totalWins[iPID] = iTotalWinNum;
    ++m_winChanges;
    Manager<COrganManager>()->Changed();
}

void CPkManager::RevTotalWinNum(PacketReader& in) {
    // The ID gets its own statement because the order in which function arguments are evaluated
    // isn't fixed, and it must be read before the wins.
    const auto id = in.Read<int32_t>();
    RefreshTotalWinNum(id, in.Read<int32_t>());
}

// The choice isn't stored here; RevOffLineFightFlag does that with the answer, and tells the
// player only if it differs from the last one.
void CPkManager::SendOffLineFight(OfflineFights choice) { Send(kOffline, Byte(static_cast<int>(choice))); }

void CPkManager::RevOffLineFightFlag(PacketReader& in) {
    const auto choice = static_cast<OfflineFights>(in.Read<uint8_t>());
    ++m_state.standing.offlineAnswers;
    if (std::exchange(m_state.standing.offline, choice) != choice) Tell(kOfflineChanged);
}

enum : uint8_t { kEnergyIs = 1, kDrinkGave, kRegainTime, kBuyEnergy };

void CPkManager::SendGreenDimondRegainEnergy() {
    m_energy.Send(C_Type_PK, kEnergy, Byte(kBuyEnergy));
    ShowDialog(ArenaDialog::None);
}

void CPkManager::RevEnergy(PacketReader& in) {
    // The value is read for each kind, also for kBuyEnergy, which makes no use of it.
    const auto what = in.Read<uint8_t>(), value = in.Read<uint8_t>();
    if (what == kEnergyIs) m_state.standing.Energy = value;
    if (what == kDrinkGave) Tell(kEnergyRegained, value);
    if (what == kRegainTime) m_state.standing.MinutesTilEnergyRegain = value;
    // Only the answer to a purchase ends the request; the other kinds also come without one and
    // must leave it pending.
    if (what != kBuyEnergy) return;
    m_energy.End();
    if (Dialog() == ArenaDialog::AddEnergy) ShowDialog(ArenaDialog::None);  // asked again meanwhile
}

// --- Today's group of ten

enum : uint8_t { kPlayersInfo = 1, kRankReward = 3, kRankRewardAnswer, kResetGroup };

void CPkManager::RequireGetReward_Pk_10RankToday() {
    // Room is checked here to spare a request, but the bag may fill up before the answer, so
    // kNoRoom is handled there too.
    if (!CThingManage::GetEmptyGridCount()) return ShowFullBag();
    m_rankReward.Send(C_Type_PK, kToday, Byte(kRankReward));
}

void CPkManager::RevPK_Today_10Rank(PacketReader& in) {
    uint8_t& rewardedPlace = m_state.standing.Pk_RewardRank_Today;
    switch (in.Read<uint8_t>()) {
        case kPlayersInfo:
            return Analyse10PkRankPlayersInfo(in);
        case kRankReward:
            if (!ReadsOwnId(in)) return;
            // A 0 leaves a place noted earlier as it is; that one is taken back when the reward
            // has been given.
            if (const auto place = in.Read<uint8_t>()) rewardedPlace = place;
            return;
        case kRankRewardAnswer: {
            constexpr uint8_t kNoRoom = 0, kGiven = 1;
            const auto result = in.Read<uint8_t>();
            // Whatever the result, the request is over. With one other than 0 or 1 nothing else
            // happens, and the reward keeps waiting.
            m_rankReward.End();
            if (result == kNoRoom) ShowFullBag();
            if (result == kGiven) rewardedPlace = 0;
            return;
        }
        case kResetGroup:
            if (ReadsOwnId(in)) m_state.standing.m_bDontShowTodayRank10 = true;
    }
}

// --- Chests

void CPkManager::SendGetDailyRewardOrResetTreasure(int slot) {
    if (!IsSlot(slot)) return;
    // The state decides: a ready or closed chest is requested at once, an opened one needs the
    // player's consent first, and an empty slot does nothing.
    const uint8_t state = Standing().treasures[slot - 1].state;
    if (state == ArenaTreasure::Ready || state == ArenaTreasure::Closed)
        SendGetRewardorResetTreasureSpace(slot);
    if (state != ArenaTreasure::Opened) return;
    m_state.slotToClear = slot;
    ShowDialog(ArenaDialog::ClearChest);
}

void CPkManager::ClearAskedTreasure() {
    // SetTreasure closes the dialog when the chest in question changes. This test then keeps a
    // late consent from being spent on whatever lies in the slot now.
    if (Dialog() != ArenaDialog::ClearChest) return;
    ShowDialog(ArenaDialog::None);
    SendGetRewardorResetTreasureSpace(m_state.slotToClear);
}

// The server takes a second request for an opened chest as one to clear it away, for points.
void CPkManager::SendGetRewardorResetTreasureSpace(int slot) {
    m_chest.Send(C_Type_PK, kTreasure, Byte(slot), PendingRequest::kLongPatience);
}

void CPkManager::SetTreasure(int slot, ArenaTreasure treasure) {
    if (!IsSlot(slot)) return Log::Warning("CPkManager", "there is no slot {} for chests", slot);
    const bool changed = std::exchange(m_state.standing.treasures[slot - 1], treasure) != treasure;
    // Sending the same chest again leaves the question open; only a real change in that very slot
    // withdraws it.
    if (changed && slot == m_state.slotToClear && Dialog() == ArenaDialog::ClearChest)
        ShowDialog(ArenaDialog::None);
}

void CPkManager::ReadTreasures(PacketReader& in) {
    // Three bytes for each slot, the state before the kind; the braces guarantee that order.
    for (int slot = 1; slot <= ArenaStanding::kSlots; ++slot)
        SetTreasure(slot, {.state = in.Read<uint8_t>(), .kind = in.Read<uint16_t>()});
}

void CPkManager::RevServerGetDaliyReward(PacketReader& in) {
    enum { kAllStates = 1, kOneState, kAnswered, kNew, kAll, kOpened, kClearFailed, kNoSpace, kResetTime };
    // For messages that bring a state without a kind: the kind known so far is kept. With a slot
    // out of range the state is still read, and SetTreasure logs the slot and drops it.
    const auto readState = [&](int slot) {
        SetTreasure(slot,
                    {in.Read<uint8_t>(), IsSlot(slot) ? Standing().treasures[slot - 1].kind : uint16_t{}});
    };
    const auto what = in.Read<uint8_t>();
    // These kinds settle a request for a chest. kAnswered does so only with the player's own ID,
    // and the remaining ones leave it pending.
    if (IsOneOf(what, {kOneState, kNew, kOpened, kClearFailed, kNoSpace})) m_chest.End();
    switch (what) {
        case kAllStates:
            for (int slot = 1; slot <= ArenaStanding::kSlots; ++slot) readState(slot);
            return;
        case kOneState:
            return readState(in.Read<uint8_t>());
        case kAnswered:
            if (ReadsOwnId(in)) m_chest.End();
            return;
        case kNew: {
            const auto slot = in.Read<uint8_t>();
            // Here the kind comes before the state, the reverse of ReadTreasures, so it is read on
            // its own ahead of the braces.
            const auto kind = in.Read<uint16_t>();
            const ArenaTreasure treasure{in.Read<uint8_t>(), kind};
            SetTreasure(slot, treasure);
            // State 0 together with kind 0 means that the slot has been emptied.
            if (IsSlot(slot) && treasure == ArenaTreasure{}) Tell(kChestCleared);
            return;
        }
        case kAll:
            return ReadTreasures(in);
        case kOpened: {
            const auto slot = in.Read<uint8_t>();
            // The count is one byte, so at most 255 rewards of three bytes each. They are read
            // before the slot is checked.
            std::vector<ArenaReward> rewards(in.Read<uint8_t>());
            for (ArenaReward& reward : rewards) reward = {in.Read<uint16_t>(), in.Read<uint8_t>()};
            if (IsSlot(slot)) onChestOpened(slot, rewards);
            return;
        }
        case kClearFailed: {
            constexpr uint32_t kPriceOfClearing = 5;
            // With enough points the failure has another cause, and the exchange isn't offered.
            if (Manager<CShoppingManager>()->SavePoint() < kPriceOfClearing)
                Form<CUI_LinkToExchange>()->Appear();
            return;
        }
        case kNoSpace:
            return ShowDialog(ArenaDialog::SpaceFullAfter);
        case kResetTime:
            return SetPkTreasureResetTime(in);
    }
}

void CPkManager::SetPkTreasureResetTime(PacketReader& in) {
    constexpr uint8_t kRuns = 1, kRests = 2;
    ArenaStanding& standing = m_state.standing;
    // A new time replaces the old one, so a countdown still running must not go on writing its
    // texts.
    CancelDelayed(&CPkManager::CountTreasureResetSec);
    const auto mode = in.Read<uint8_t>();
    // The minutes are read only in the mode kRuns; any other counts as 0.
    const int minutes = mode == kRuns ? in.Read<uint16_t>() : 0;
    if (mode == kRests) {
        standing.resetTime = kClearedEverySixHours;
        standing.resetTimeOnPage.clear();
    } else if (minutes == 0) {
        standing.resetTime.clear();
    } else if (minutes == 1) {
        // Only the last minute is counted here. CountTreasureResetSec takes one off before it
        // writes, so the first text says 59.
        m_state.resetSeconds = 60;
        Repeat(1, 1, &CPkManager::CountTreasureResetSec);
    } else {
        // 125 minutes become 2 hours and 05 minutes. No timer runs for this text, which stands
        // until the next message.
        const int hours = minutes / 60, rest = minutes % 60;
        standing.resetTime = Format("自动清除宝箱 : {0}小时{1:D2}分后", hours, rest);
        standing.resetTimeOnPage =
            Format("[FFFF00FF]{0}时{1:D2}分[FFFFFFFF]后自动清除一个已开启宝箱", hours, rest);
    }
}

void CPkManager::CountTreasureResetSec() {
    const int seconds = --m_state.resetSeconds;
    m_state.standing.resetTime = Format("自动清除宝箱 : {0}秒后", seconds);
    m_state.standing.resetTimeOnPage = Format("[FFFF00FF]{0}秒[FFFFFFFF]后自动清除一个已开启宝箱", seconds);
    // The texts for 0 are still written; then the countdown stops itself before it can go below.
    if (seconds == 0) CancelDelayed(&CPkManager::CountTreasureResetSec);
}
