/*
 * Keeps what the server tells of the siege: the states with their owners and scores, the wait for
 * a fight and the last result. A join goes from AskToJoin to RevJoinFightResult, which marks the
 * player and his leader as waiting; RevInFight, RevLeaveTeamResult and the end of the siege take
 * the marks off. A result passes through FreshFightResult and a short delay before the form opens.
 * m_changes goes up when the kept data change, so that others can notice it.
 */
#include "client/pvp/siege/COrgOccupiedBattleMgr.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/Format.h"
#include "client/base/types/TMD5.h"
#include "client/base/types/TextParts.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/hud/HintMarks.h"
#include "client/items/CThingManage.h"
#include "client/pvp/arena/CPkManager.h"
#include "client/pvp/siege/CUI_OrgOccupiedBattleForm.h"
#include "client/pvp/siege/SiegeRequests.h"
#include "client/social/guild/COrganManager.h"
#include "engine/resource/Config.h"

using namespace SiegeRequests;

namespace {

// The first is how long an unanswered request to join blocks another one, the second how long a
// result waits before it shows.
constexpr double kJoinPatience = 8, kResultDelay = 2;  // seconds
constexpr int kChest1Score = 10, kSoloChest1Score = 30, kChest3Score = 70;
constexpr int kMostSoloRanks = 10;

constexpr int kNotMade = 1400672, kHasBegun = 1400668, kIsOver = 1400669, kLeftTheQueue = 1400694;
constexpr int kNeedsGuild = 1400660, kTooFewMembers = 1400664, kOnlyAlone = 1400739;

void Send(uint8_t kind, const PacketText& fields = {}) {
    Manager<CConnect>()->SedMessage(kSiege, kind, fields);
}
// Ids below 1 stand for nobody; m_MySideFace holds 0 in its empty places.
Ref<CBasePlayer> Find(int32_t id) { return id > 0 ? FindPlayer(id) : nullptr; }
bool FormShows() { return Form<CUI_OrgOccupiedBattleForm>()->Visible(); }

// Who isn't in the scene is left to the server.
bool LeadsStranger(const Cplayer& me) {
    // Only a leader's team is tested, and one partner of another guild is enough.
    return me.m_TeamStatus == E_TeamStatus::Leader &&
           std::ranges::any_of(me.Team.Partner, [&](const auto& one) {
               const auto partner = Find(one.ID);
               return partner && partner->OrgSerial != me.OrgSerial;
           });
}

}  // namespace

// Covers the whole wait: m_bSendJoinFight from the request to its answer, then m_byWaittingFight,
// the number of the state, until the fight begins or the wait ends.
bool COrgOccupiedBattleMgr::HoldsPlayer() {
    const auto siege = Manager<COrgOccupiedBattleMgr>();
    const auto me = QZ::InGamePlayer();
    return (siege && siege->m_bSendJoinFight) || (me && me->m_byWaittingFight);
}

void COrgOccupiedBattleMgr::ResetOnLogout() {
    // A result still on its delay would otherwise open the form after the logout.
    CancelAllDelayed();
    // Has to come before m_MySideFace is emptied, because StopWaiting finds the leader there.
    StopWaiting();
    StateInfoList = {};
    state4RankList.clear();
    m_MySideFace = {};
    m_iClickStateIdx = 0;
    m_byFightResul = None;
    m_bGetStateInfo = m_bStartAction = m_bSendJoinFight = m_bIsOpenUI = false;
    // Raised and not set back to 0, so that whoever remembers the old number sees a difference.
    ++m_changes;
}

// --- States and their scores

const COneState& COrgOccupiedBattleMgr::GetStateInfo(int state) const {
    // A number outside 1 to kStates gives this empty state, so callers can read scores and owners
    // without a test of their own.
    static const COneState kNone;
    return state >= 1 && state <= kStates ? StateInfoList[state - 1] : kNone;
}

// The way to write to a state: it counts the change at once, so the caller must go on to fill the
// state in. State 0 becomes a huge index, and at() throws for it as for any number past the last
// state.
COneState& COrgOccupiedBattleMgr::Change(int state) {
    ++m_changes;
    return StateInfoList.at(static_cast<size_t>(state - 1));
}

bool COrgOccupiedBattleMgr::IsMine(int state) const {
    const auto me = QZ::InGamePlayer();
    // Without the test of OrgSerial, a player with no guild, whose number is 0, would own each
    // state whose owner is 0.
    return me && me->OrgSerial && GetStateInfo(state).OwnOrgSerialNo == static_cast<uint32_t>(me->OrgSerial);
}

int COrgOccupiedBattleMgr::GetOwnStateCount() const {
    int count = 0;
    for (int state = 1; state <= kStates; ++state) count += IsMine(state);
    return count;
}

void COrgOccupiedBattleMgr::C_SSendGetStateInfo() {
    // The flag tells whether an answer has come since the last phase or result, both of which
    // clear it.
    Send(kStateInfo, PacketWriter().Write<bool>(m_bGetStateInfo));
}

void COrgOccupiedBattleMgr::RevStateInfo(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    m_bGetStateInfo = true;
    const int count = in.Read<uint8_t>();
    const bool open = in.Read<bool>();
    for (int number = 1; number <= count; ++number) {
        COneState& state = Change(number);
        // The chests already taken are kept on the player, one bit for each; IsChestTaken reads
        // them there.
        me->SetMyGetStateBoxStatusList(number, in.Read<uint8_t>());
        state.MyScore = in.Read<uint16_t>();
        state.MyWinCount = in.Read<uint16_t>();
        state.MyLostCount = in.Read<uint16_t>();
    }
    // With 0 here no owners follow, and those known from an earlier answer stay.
    const bool withOwners = in.Read<uint16_t>() != 0;
    for (int number = 1; withOwners && number <= count; ++number) {
        COneState& state = Change(number);
        in.Skip(1);  // its number once more
        state.OwnOrgSerialNo = in.Read<uint32_t>();
        state.OwnOrgName = ReadName(in);
        state.OwnOrgChiefName = ReadName(in);
    }
    // The answer can also call for the form to open, not only fill it.
    if (open && !FormShows()) Form<CUI_OrgOccupiedBattleForm>()->Appear();
    // During the siege no chest is due, so the hint waits for the end.
    if (!m_bStartAction) ShowRewardHint();
}

// The lists tell also of the members of the player's guild, which may be another one by now.
void COrgOccupiedBattleMgr::C_SSendGetStateAllOrgScoreInfo(int state) {
    const auto me = QZ::InGamePlayer();
    if (!me || state < 1 || state > kStates) return;
    if (std::exchange(m_scoresFor, me->OrgSerial) != me->OrgSerial)
        for (COneState& known : StateInfoList) {
            // With the old version kept, an answer that bears the same number would be dropped as
            // known, and the lists of the former guild would stay.
            known.version = 0;
            known.MyOneOrgOccupiedScore = {};
            known.MemberID_Score.clear();
        }
    Send(kScores, PacketWriter().Write<uint8_t>(state).Write<uint16_t>(GetStateInfo(state).version));
}

void COrgOccupiedBattleMgr::RevStateAllOrgScoreInfo(PacketReader& in) {
    const auto version = in.Read<uint16_t>();
    COneState& state = Change(in.Read<uint8_t>());
    // The same version means that the lists here are current; the rest of the packet is left
    // unread. The new version is stored in the same step.
    if (std::exchange(state.version, version) == version) return;
    // Reads both lists, which differ only in the type of the id: the argument's type counts, not
    // its value. The packet holds no ranks; they are numbered from 1 in the order of arrival.
    const auto readList = [&]<class Id>(Id) {
        std::vector<SiegeScore> list(in.Read<uint8_t>());
        for (int rank = 0; SiegeScore & one : list) {
            one = {.id = in.Read<Id>(), .Rank = ++rank, .Score = in.Read<uint16_t>()};
            // Here the name comes after the score, while SiegeScore declares it before, and
            // designated initialisers must keep the declared order. So the name needs a statement
            // of its own.
            one.Name = ReadName(in);
        }
        return list;
    };
    state.OrgOccupiedScoreList = readList(uint32_t{});
    SiegeScore& mine = state.MyOneOrgOccupiedScore = {};
    // This byte tells whether an entry for the player's guild follows; if not, the one just
    // emptied stays empty.
    if (in.Read<uint8_t>()) {
        mine = {.Rank = in.Read<uint16_t>(), .Score = in.Read<uint16_t>()};
        mine.Name = ReadName(in);
    }
    state.MemberID_Score = readList(int32_t{});
}

void COrgOccupiedBattleMgr::RevState4RankList(PacketReader& in) {
    if (in.Read<uint8_t>() != kSoloState) return;
    // Lines past the tenth are left unread.
    state4RankList.resize(std::min<int>(in.Read<uint8_t>(), kMostSoloRanks));
    for (int rank = 0; SiegeScore & one : state4RankList)
        one = {.Rank = ++rank, .Name = ReadName(in), .Score = in.Read<int32_t>()};
    ++m_changes;
}

void COrgOccupiedBattleMgr::RevMakingItemResult(PacketReader& in) {
    in.Skip(2);  // the state and its item; the panel follows the bag
    if (!in.Read<bool>()) Tell(kNotMade);
}

// --- The phases

void COrgOccupiedBattleMgr::RevActivityStatus(PacketReader& in) {
    // A new phase makes the old knowledge stale: the flag has the state info asked for afresh, and
    // version 0 lets the next score lists through.
    m_bGetStateInfo = false;
    for (COneState& state : StateInfoList) state.version = 0;
    m_bStartAction = in.Read<bool>();
    ++m_changes;
    UIHandle::ChatMsgFormAdd(0, gString::STR(m_bStartAction ? kHasBegun : kIsOver), 0);
    // When the siege ends no fight will come, so the waiting marks go.
    if (!m_bStartAction) StopWaiting();
    if (m_bStartAction && FormShows()) C_SSendGetStateInfo();
    Form<CUI_OrgOccupiedBattleForm>()->OnPhaseChange();
}

void COrgOccupiedBattleMgr::RevActivityResult() {
    // Cleared before the request, which sends this very flag along.
    m_bGetStateInfo = false;
    if (FormShows()) C_SSendGetStateInfo();
}

void COrgOccupiedBattleMgr::RevActivityOpenStatue(PacketReader& in) {
    // True lights the mark on the siege button. The value is kept so that ShowMarks can set the
    // mark again later.
    m_bActivityNoOpen = in.Read<bool>();
    Manager<HintMarks>()->SetRedHint(HintMarks::SiegeBtn, m_bActivityNoOpen);
}

void COrgOccupiedBattleMgr::ShowMarks() {
    Manager<HintMarks>()->SetRedHint(HintMarks::SiegeBtn, m_bActivityNoOpen);
    ShowRewardHint();
}

// --- Chests

bool COrgOccupiedBattleMgr::IsChestTaken(int state, int chest) const {
    const auto me = QZ::InGamePlayer();
    // Chest 1 is the lowest bit: a status of 5, binary 101, means that chests 1 and 3 are taken.
    return me && (me->GetMyGetStateBoxStatusList(state) >> (chest - 1) & 1);
}

bool COrgOccupiedBattleMgr::IsChestDue(int state, int chest) const {
    const int score = GetStateInfo(state).MyScore;
    if (m_bStartAction || IsChestTaken(state, chest)) return false;
    // Chest 2 asks for the state to belong to the player's guild and for any score at all; the
    // others go by score alone. With 25 points chest 1 is due in an ordinary state but not in the
    // solo state, which asks for 30, and chest 3 needs 70 in both.
    if (chest == 1) return score >= (state == kSoloState ? kSoloChest1Score : kChest1Score);
    return chest == 2 ? score > 0 && IsMine(state) : score >= kChest3Score;
}

// Any score counts here, also one that is too low for the chest.
bool COrgOccupiedBattleMgr::CheckRewardNotGet() const {
    // Chest 2 counts only in a state of the player's guild; chest 3 isn't looked at.
    for (int state = 1; state <= kStates; ++state)
        if (GetStateInfo(state).MyScore &&
            (!IsChestTaken(state, 1) || (IsMine(state) && !IsChestTaken(state, 2))))
            return true;
    return false;
}

void COrgOccupiedBattleMgr::ShowRewardHint() {
    Manager<HintMarks>()->SetRedHint(HintMarks::SiegeReward, CheckRewardNotGet());
}

void COrgOccupiedBattleMgr::AskForChest(int state, int chest) {
    constexpr int kJoinAGuild = 1400676, kAfterTheSiege = 1400677, kBagIsFull = 1400371, kTaken = 1400678,
                  kNoScore = 1400680, kScoreTooLow = 1400736;
    const auto me = QZ::InGamePlayer();
    const int score = GetStateInfo(state).MyScore;
    // Only the plain cases are turned down here. A score of 5 for chest 1 gets past these tests,
    // and the server has to answer it.
    if (!me || Refuse({{me->OrgSerial < 1, kJoinAGuild},
                       {m_bStartAction, kAfterTheSiege},
                       {CThingManage::GetEmptyGridCount() == 0, kBagIsFull},
                       {IsChestTaken(state, chest), kTaken},
                       {score == 0, kNoScore},
                       {chest == 3 && score < kChest3Score, kScoreTooLow}}))
        return;
    Send(kGetReward, PacketWriter().Write<uint8_t>(state, chest));
}

void COrgOccupiedBattleMgr::RevGetRewardResult(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    const int state = in.Read<uint8_t>();
    // The server sends the whole set of bits, so it replaces the old one instead of adding a chest
    // to it.
    me->SetMyGetStateBoxStatusList(state, in.Read<uint8_t>());
    ++m_changes;
    ShowRewardHint();
}

// --- Joining and waiting

bool COrgOccupiedBattleMgr::CheckCanJoinFight(int state) const {
    constexpr int kInArenaQueue = 1400697, kInDungeon = 1400698, kCooperates = 1400699, kNotBegun = 1400673,
                  kAlreadyJoined = 1400667, kOnlyTheLeader = 1400661, kOtherGuild = 1400665;
    const auto me = QZ::InGamePlayer();
    // The conditions are all worked out before Refuse is called, and several read the player, so
    // the test of me has to stand in front.
    return me &&
           !Refuse({{me->KeepsStall(), Texts::kKeepsStall},
                    {Manager<CPkManager>()->IsInPkQueue(), kInArenaQueue},
                    {me->DupStatus.Status != 0, kInDungeon},
                    {me->m_iCooperateFightIdx >= 1, kCooperates},
                    {me->m_byTraOrgIdx != 0, Texts::kInCrew},
                    {!m_bStartAction, kNotBegun},
                    {HoldsPlayer(), kAlreadyJoined},
                    {me->m_TeamStatus == E_TeamStatus::Member, kOnlyTheLeader},
                    {me->OrgSerial > 0 && Manager<COrganManager>()->GetMemberCount() == 0, kTooFewMembers},
                    {me->OrgSerial < 1, kNeedsGuild},
                    {state == kSoloState && me->m_TeamStatus != E_TeamStatus::None, kOnlyAlone},
                    {LeadsStranger(*me), kOtherGuild}});
}

void COrgOccupiedBattleMgr::AskToJoin(int state) {
    if (!CheckCanJoinFight(state)) return;
    // Set before the request goes out: from here HoldsPlayer makes CheckCanJoinFight refuse a
    // second click.
    m_bSendJoinFight = true;
    Delay(kJoinPatience, &COrgOccupiedBattleMgr::EndJoinRequest);
    Send(kJoinFight, PacketWriter().Write<uint8_t>(state));
}

// Serves both as the end of the delay and as the reaction to an answer. Without the cancelling, a
// timer could cut a later request short: asked at 0 s, answered at 1 s and asked again at 5 s, the
// first timer would end the second request at 8 s, after only 3.
void COrgOccupiedBattleMgr::EndJoinRequest() {
    m_bSendJoinFight = false;
    CancelDelayed(&COrgOccupiedBattleMgr::EndJoinRequest);
}

void COrgOccupiedBattleMgr::RevJoinFightResult(PacketReader& in) {
    static constexpr int kRefusals[] = {kNeedsGuild, 1400663, kTooFewMembers, 1400670, 1400674,
                                        1400675,     1400662, 1400666,        1400800, 1400801,
                                        1400802,     1400803, 1400737,        1400738, kOnlyAlone};
    const auto me = QZ::InGamePlayer();
    // Any answer ends the request, also a refusal; otherwise the player would have to sit out the
    // delay before he can try again.
    EndJoinRequest();
    const auto state = in.Read<uint8_t>(), refusal = in.Read<uint8_t>();
    // A member can't ask himself, as CheckCanJoinFight lets only leaders and single players
    // through. The answer reaches him through his leader's request, so he is told of no refusal.
    const bool follows = me->m_TeamStatus == E_TeamStatus::Member;
    if (refusal) {  // who waits already has asked twice on a stalled line
        if (!follows && !me->m_byWaittingFight) TellReason(refusal, kRefusals);
        return;
    }
    me->SetWaittingFight(state);
    // The first place belongs to the leader, or to the player himself when he follows nobody; the
    // others start at 0.
    m_MySideFace = {follows ? me->Team.LeaderID : me->ID()};
    // A member's leader may not be in the scene. Then only his id is known, and the places of the
    // partners stay empty.
    const Ref<CBasePlayer> leader = follows ? Find(me->Team.LeaderID) : Ref<CBasePlayer>(me);
    if (leader && me->m_TeamStatus != E_TeamStatus::None) {
        leader->SetWaittingFight(state);
        // Starts at 1, because the first place is already filled above.
        for (size_t place = 1; place < m_MySideFace.size(); ++place)
            m_MySideFace[place] = leader->Team.Partner[place].ID;
    }
    ++m_changes;
    if (FormShows()) Form<CUI_OrgOccupiedBattleForm>()->OpenWaitFightForm();
}

void COrgOccupiedBattleMgr::LeaveTeam() { Send(kLeaveTeam); }

void COrgOccupiedBattleMgr::RevLeaveTeamResult(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    const auto id = in.Read<int32_t>();
    if (id < 1) return;
    ++m_changes;
    // When another partner goes, only his place is emptied and the wait goes on. When the player
    // himself or the one in the first place goes, it is over for this player.
    if (id != me->ID() && id != m_MySideFace[0]) {
        std::ranges::replace(m_MySideFace, id, 0);
        return;
    }
    // Before the faces are emptied, as the leader's id is taken from the first of them.
    StopWaiting();
    m_MySideFace = {};
    Tell(kLeftTheQueue);
}

// A member has put the mark on his leader, too, who may lead him no longer.
void COrgOccupiedBattleMgr::StopWaiting() {
    if (const auto me = QZ::InGamePlayer()) me->SetWaittingFight(0);
    if (const auto leader = Find(m_MySideFace[0])) leader->SetWaittingFight(0);
}

void COrgOccupiedBattleMgr::RevShowMsg(PacketReader& in) {
    static constexpr int kNotices[] = {1400681, 1400682, 1400685, 1400695, 1400715, 1400716, 1400735};
    const auto notice = in.Read<uint8_t>();
    if (notice == 5 || notice == 6) EndJoinRequest();  // not for so many seconds or minutes
    // Notices count from 1, so notice 3 takes kNotices[2]; an unknown number shows nothing. The
    // byte after it is the number for the text.
    if (notice >= 1 && notice <= std::size(kNotices)) Tell(kNotices[notice - 1], in.Read<uint8_t>());
}

// --- The fight

void COrgOccupiedBattleMgr::RevInFight(PacketReader& in) {
    if (!QZ::InGamePlayer()) return;
    EndJoinRequest();
    // m_MySideFace stays filled during the fight; RevFightResult empties it.
    StopWaiting();
    m_iClickStateIdx = in.Read<uint8_t>();
    Form<CUI_OrgOccupiedBattleForm>()->Disappear();
}

void COrgOccupiedBattleMgr::RevFightResult(PacketReader& in) {
    m_byFightResul = static_cast<FightResult>(in.Read<uint8_t>());
    m_resultState = in.Read<uint8_t>();
    COneState& state = Change(m_resultState);
    state.MyWinCount = in.Read<uint16_t>();
    m_lastLoseCount = state.MyLostCount = in.Read<uint16_t>();
    m_MySideFace = {};
    // The result can come while the fight is still running. The flag then leaves the showing to
    // AfterFight.
    m_bIsOpenUI = QZ::IsFighting();
    if (!m_bIsOpenUI) FreshFightResult();
}

void COrgOccupiedBattleMgr::AfterFight() {
    // Taking the flag down in the same step shows a result once, and a fight without a waiting
    // result opens nothing.
    if (std::exchange(m_bIsOpenUI, false)) FreshFightResult();
}

void COrgOccupiedBattleMgr::FreshFightResult() {
    // Two results in quick succession share one timer, which starts again with the second.
    CancelDelayed(&COrgOccupiedBattleMgr::DelayFreshFightResult);
    Delay(kResultDelay, &COrgOccupiedBattleMgr::DelayFreshFightResult);
}

// Meanwhile the next fight may have begun, or the player has opened the form and chosen another state.
void COrgOccupiedBattleMgr::DelayFreshFightResult() {
    // If a fight shows by now, the flag goes up again and AfterFight starts the delay anew, so the
    // result is put off and not lost.
    m_bIsOpenUI = QZ::FightShows();
    if (m_bIsOpenUI) return;
    m_iClickStateIdx = m_resultState;
    Form<CUI_OrgOccupiedBattleForm>()->AppearWithResult();
}

// Sends a digest over the player's id, his wins and losses in one state, and a key from the
// configuration. Which state it is changes with the number of fights.
void COrgOccupiedBattleMgr::C_SSendMd5Check() {
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    const std::string key = Config::Text("siege.key");
    std::string reduction = Config::Text("siege.reduction");
    // Each character is used as the number of a state below, so a text that is empty or has
    // anything but 1 to 5 in it is replaced.
    if (reduction.empty() || reduction.find_first_not_of("12345") != reduction.npos) reduction = "12345";
    size_t fights = 0;
    for (const COneState& state : StateInfoList) fights += state.MyWinCount + state.MyLostCount;
    // With "12345" and 7 fights in all states together, 7 % 5 = 2 picks the character '3' and so
    // state 3. The next fight moves on to state 4.
    const COneState& state = GetStateInfo(reduction[fights % reduction.size()] - '0');
    const std::string digest =
        TMD5::ToMD5(Format("{0}{1}{2}", me->ID(), state.MyWinCount, state.MyLostCount) + key);
    Send(kMd5Check, PacketWriter().WriteText(PacketText{digest}));
}

// --- The read-me

void COrgOccupiedBattleMgr::SuccessDownloadReadMeData(std::string_view text) {
    // A second download replaces the text of the first instead of adding to it.
    readMeString.clear();
    while (!text.empty()) {
        // NextLine has to take the line off the front of text, or the loop would not end.
        std::string_view line = NextLine(text);
        // Trimmed after the cut, so that a line with nothing but blanks left is dropped like an
        // empty one.
        line = Trim(g_Func::CutStrBeforeKey(line, "//"));
        if (!line.empty()) readMeString.append(line).append("\n");
    }
}
