/*
 * Holds what the server has told of the boss, the ranking, the rewards and the player's fights,
 * checks his wishes against it and sends the requests that pass. The Rev methods read a message
 * field by field in the order sent, and m_changes is raised for the form to watch; BossTeams hears
 * of its notices from RevMsg. A single fight goes from the form through CheckHasFight and
 * SetSettingInfo to IntoBossFight. After it, AfterBossFight starts the next by way of GoOn, as
 * long as the setting, the target in m_iCheckFightNum and the free fights allow.
 */
#include "client/pvp/boss/CWorldBossManage.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "client/activities/games/CSportManage.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/TextParts.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/TMapNpc.h"
#include "client/events/CEventManage.h"
#include "client/events/NowScene.h"
#include "client/hud/HintMarks.h"
#include "client/pvp/boss/BossRequests.h"
#include "client/pvp/boss/CUI_WorldBossForm.h"
#include "client/shop/CShoppingManager.h"
#include "engine/resource/Settings.h"

namespace {

constexpr float C_MaxDistance = 200;
constexpr double kBetweenFights = 2;  // seconds
constexpr int kNotOpen = 1400937;

// The order counts twice: kNoticeTexts is indexed by the value less 1, and RevMsg takes C_IsKicked
// to C_IsLeaveTeam as one range.
enum Notice : uint8_t {
    C_BagFull = 1,
    C_UsePointPlay,
    C_UsePointAddCount,
    C_CreatSuccess,
    C_NoEmptyTeam,
    C_JoinSuccess,
    C_TeamIsFull,
    C_IsKicked,
    C_IsDisband,
    C_IsLeaveTeam,
    C_SingleFightFall
};
constexpr int kNoticeTexts[] = {1400944, 1400952, 1400953, 1400955, 1400956, 1400957,
                                1400958, 1400959, 1400960, 1400965, 1400963};

std::string SettingKey(const Cplayer& me) { return Format("WorldBossSetting_{0}", me.ID()); }
void ShowLoadingMark(bool shown) { Manager<HintMarks>()->SetRedHint(HintMarks::ActivityLoading, shown); }

bool IsTooFar(const Cplayer& me, const TMapNpc& boss) {
    const TPoint there = boss.MapXY();
    // The size of y matters, not its sign. From (100, -300) to a boss at (220, 460) it is 120 one
    // way and 160 the other, so 200, which is still near enough.
    return std::hypot(me.LocalPos().x - static_cast<float>(there.x),
                      std::abs(me.LocalPos().y) - std::abs(static_cast<float>(there.y))) > C_MaxDistance;
}

}  // namespace

void CWorldBossManage::ResetOnLogout() {
    CancelAllDelayed();
    m_RankInfos.clear();
    m_Rewards.clear();
    m_SettingInfo = {};
    m_BossInfo = {};
    m_PlayInfo = {};
    m_SaveInfo = {};
    teams = {};
    m_iCheckFightNum = m_byBossActiveStart = m_byBossHpPercentage = 0;
    OneClickSingleChallenge = false;
    // Raised, not reset, so that a Watch notices that everything is empty.
    ++m_changes;
}

// --- The boss

void CWorldBossManage::C_SSendGetWorldBossHp() { Send(BossRequest::Life); }

void CWorldBossManage::RevBossHpPercentage(PacketReader& in) {
    constexpr int kDefeated = 1400964;
    const uint8_t before = std::exchange(m_byBossHpPercentage, in.Read<uint8_t>());
    RevActiveStatus(in);
    const auto npc = in.Read<uint16_t>();
    // Told at the moment life falls to 0. The percentage starts at 0, so a first message about a
    // boss already beaten says nothing.
    if (before != 0 && m_byBossHpPercentage == 0) Tell(kDefeated, DataMgrs::NpcData->GetName(npc), 2);
}

// Other messages carry this byte too, so their handlers must call this at the byte's own place in
// the reading.
void CWorldBossManage::RevActiveStatus(PacketReader& in) {
    m_byBossActiveStart = in.Read<uint8_t>();
    ++m_changes;
}

void CWorldBossManage::RevOpenForm(PacketReader& in) {
    // Braces read the fields from left to right, which the order of the message relies on;
    // arguments in parentheses would have no such order.
    m_BossInfo = {in.Read<uint8_t>(), in.Read<uint16_t>(), in.Read<uint16_t>()};
    Form<CUI_WorldBossForm>()->Appear();
    Manager<CEventManage>()->GoOnAtOnce();
}

void CWorldBossManage::RevBossSetting(PacketReader& in) {
    RevActiveStatus(in);
    m_PlayInfo = {in.Read<uint8_t>(), in.Read<uint8_t>(), in.Read<uint16_t>(), in.Read<uint16_t>(),
                  in.Read<uint16_t>()};
    m_Rewards.resize(in.Read<uint8_t>());
    for (rRewardInfo& reward : m_Rewards)
        reward = {in.Read<uint16_t>(), in.Read<uint8_t>(), in.Read<uint32_t>()};
}

// Bought fights aren't told here. They count until all fights are counted anew, as on the next day.
void CWorldBossManage::RevSaveInfo(PacketReader& in) {
    const rSaveInfo before = m_SaveInfo;
    in.Skip(4);  // the damage to this one boss
    m_SaveInfo = {.m_byGetRewardStep = in.Read<uint8_t>(),
                  .m_bGetRankReward = in.Read<bool>(),
                  .m_byCurFights = in.Read<uint8_t>(),
                  .m_monthDwCurDmg = in.Read<uint32_t>()};
    // A lower count means that counting has begun anew, so the bought fights stay at 0 and the
    // target of the series moves down. With 3 done and a target of 5, a new count of 0 gives a
    // target of 2, so 2 fights are still to come.
    if (m_SaveInfo.m_byCurFights >= before.m_byCurFights)
        m_SaveInfo.m_byCostAddCount = before.m_byCostAddCount;
    else
        m_iCheckFightNum -= before.m_byCurFights;
    ++m_changes;
}

void CWorldBossManage::RevMsg(PacketReader& in) {
    const auto notice = in.Read<uint8_t>();
    if (notice < C_BagFull || notice > C_SingleFightFall) return;
    if (notice == C_UsePointAddCount) in.Skip(1);
    Tell(kNoticeTexts[notice - 1], in.Read<int32_t>());  // two of them name points
    if (notice == C_CreatSuccess) teams.OnCreated();
    if (notice == C_JoinSuccess) {
        teams.OnJoined();
        Form<CUI_WorldBossForm>()->showMember();
    }
    if (notice >= C_IsKicked && notice <= C_IsLeaveTeam) {
        teams.OnLeft();
        Form<CUI_WorldBossForm>()->BeKicked();
    }
}

// --- Ranking and rewards

void CWorldBossManage::AskRankInfo() { Send(BossRequest::Ranking); }

void CWorldBossManage::RevGetRankInfo(PacketReader& in) {
    m_RankInfos.clear();
    for (int left = in.Read<uint8_t>(); left > 0; --left) {
        rOneRankInfo row{in.Read<uint16_t>(), in.Read<int32_t>()};
        row.look = {.name = ReadName(in),
                    .level = in.Read<uint8_t>(),
                    .sex = in.Read<uint8_t>(),
                    .head = in.Read<uint8_t>(),
                    .element = UINT8_MAX};
        for (const int group : {1, 5}) row.look.colors.SeparatePatt(in.Read<int32_t>(), group);
        row.look.job = static_cast<E_CareerType>(in.Read<uint8_t>());
        row.m_dwDamage = in.Read<uint32_t>();
        // A player listed twice keeps one row, in which the later entry replaces the earlier.
        // Entries with an ID of 0 or less get -1 and are all added.
        const int known = GetRankInfoByID(row.m_iPID);
        (known < 0 ? m_RankInfos.emplace_back() : m_RankInfos[known]) = std::move(row);
    }
    RevActiveStatus(in);
    ++m_rankAnswers;
}

int CWorldBossManage::GetRankInfoByID(int iPID) const {
    const auto row = std::ranges::find(m_RankInfos, iPID, &rOneRankInfo::m_iPID);
    return iPID > 0 && row != m_RankInfos.end() ? static_cast<int>(row - m_RankInfos.begin()) : -1;
}

// Goes by the ranking last received, so it is false until AskRankInfo has been answered.
bool CWorldBossManage::IsRanked() const {
    return QZ::InGamePlayer() && GetRankInfoByID(QZ::InGamePlayer()->ID()) >= 0;
}

bool CWorldBossManage::IsRankRewardDue() const {
    return m_byBossHpPercentage == 0 && m_byBossActiveStart == CanClaimRewards &&
           !m_SaveInfo.m_bGetRankReward && IsRanked();
}

void CWorldBossManage::AskRankReward() {
    constexpr int kNotOverYet = 1400940, kTaken = 1400935, kNotRanked = 1400941;
    if (!Refuse({{m_byBossActiveStart != CanClaimRewards, kNotOverYet},
                 {m_SaveInfo.m_bGetRankReward, kTaken},
                 {!IsRanked(), kNotRanked}}))
        Send(BossRequest::RankReward);
}

int CWorldBossManage::DmgRewardsDue() const {
    const uint32_t damage = m_SaveInfo.m_monthDwCurDmg;
    // Rewards are taken in their order, so the first m_byGetRewardStep are skipped. With needs of
    // 100, 500 and 2000, 1 taken and 600 damage, 1 is due; without damage none is, even at a need
    // of 0.
    const size_t taken = std::min<size_t>(m_SaveInfo.m_byGetRewardStep, m_Rewards.size());
    const auto isDue = [&](const rRewardInfo& reward) { return damage && reward.dwNeedDmg <= damage; };
    return static_cast<int>(std::ranges::count_if(m_Rewards | std::views::drop(taken), isDue));
}

void CWorldBossManage::AskDmgReward() {
    constexpr int kTooLittleDamage = 1400942;
    if (!Refuse({{!CheckCanGetDmgReward(), kTooLittleDamage}})) Send(BossRequest::DamageReward);
}

// --- Fights

bool CWorldBossManage::CheckIsOpen() const {
    return !Refuse({{m_byBossActiveStart != CanBeFought, kNotOpen}});
}

bool CWorldBossManage::CheckCanFight() const {
    constexpr int kNoFightsLeft = 1400945, kFights = 1400939, kInTeam = 1400934, kInEvent = 1400936,
                  kKeepsStall = 1400938, kOtherScene = 1400930, kNoBoss = 1400931, kOtherNpc = 1400932,
                  kTooFar = 1400933;
    const auto me = QZ::InGamePlayer();
    if (!me || !CheckIsOpen()) return false;
    const auto boss = NowScene::MapNpc(m_BossInfo.byNpcIdx);
    // The whole list is evaluated before Refuse sees it, so the later conditions test boss again
    // before using it.
    return !Refuse({{Manager<CSportManage>()->Sport_Kind != 0, Refusal::kSilently},
                    {FreeFightsLeft() + m_PlayInfo.byPayCount <= 0, kNoFightsLeft},
                    {me->War_Style() != E_WarType::War_None, kFights},
                    {me->m_TeamStatus != E_TeamStatus::None, kInTeam},
                    {Manager<CEventManage>()->DoingEvent(), kInEvent},
                    {me->m_byTraOrgIdx != 0, Texts::kInCrew},
                    {me->KeepsStall(), kKeepsStall},
                    {m_BossInfo.wNpcID == 0, Refusal::kSilently},
                    {me->SceneNum() != m_BossInfo.wSceneNum, kOtherScene},
                    {!boss, kNoBoss},
                    {boss && boss->ID != m_BossInfo.wNpcID, kOtherNpc},
                    {boss && IsTooFar(*me, *boss), kTooFar}});
}

void CWorldBossManage::IntoBossFight() {
    CancelDelayed(&CWorldBossManage::GoOn);  // the player was quicker
    ShowLoadingMark(false);
    if (CheckCanFight()) Send(BossRequest::Fight, PacketWriter().Write<uint8_t>(m_SettingInfo.m_byAtkUpKind));
}

// A double tap means one fight, however soon the answer comes.
void CWorldBossManage::AskQuickFight() {
    m_quickFight.Send(189, static_cast<uint8_t>(BossRequest::QuickFight));
}

void CWorldBossManage::RevQuickFight(PacketReader& in) {
    constexpr int kWon = 1400961, kLost = 1400962;
    Tell(in.Read<bool>() ? kWon : kLost);
}

bool CWorldBossManage::CheckHasFight() {
    constexpr int kBuyOne = 1400954, kNoneForSale = 1400966;
    if (FightsLeft() > 0) return true;
    if (m_purchase.Waiting()) return false;  // or an impatient player would buy two
    // The price is captured by value, so the condition fails when it changes or when a fight is
    // left again, and an old question can be told from the current offer.
    const Subject sameOffer = [this, price = m_PlayInfo.wPayCost] {
        return FightsLeft() <= 0 && m_PlayInfo.wPayCost == price;
    };
    // Fights left and fights still for sale add up to this sum, as the bought ones cancel out: 5
    // free and 3 for sale with 6 done leave 2, however many are bought.
    if (!Refuse({{FreeFightsLeft() + m_PlayInfo.byPayCount <= 0, kNoneForSale}}))
        Ask(gString::STR(kBuyOne, m_PlayInfo.wPayCost), sameOffer,
            Callback::To(this, &CWorldBossManage::ConfirmDoCostAddCount));
    return false;
}

void CWorldBossManage::ConfirmDoCostAddCount() {
    constexpr int kTooFewPoints = 1200233;
    // Checked now, because time has passed since the question: the boss may be closed or the
    // points spent.
    if (CheckIsOpen() &&
        !Refuse({{Manager<CShoppingManager>()->SavePoint() < m_PlayInfo.wPayCost, kTooFewPoints}}))
        m_purchase.Send(189, static_cast<uint8_t>(BossRequest::BuyFight));
}

void CWorldBossManage::RevAddCount(PacketReader& in) {
    m_SaveInfo.m_byCostAddCount = in.Read<uint8_t>();
    ++m_changes;
}

// --- One fight after the other

void CWorldBossManage::SetSettingInfo(const rSettingInfo& setting) {
    m_SettingInfo = setting;
    // The target counts from now: with 2 done and 3 wanted, fights go on until 5 are done. Storing
    // the setting again starts a new series.
    m_iCheckFightNum = m_SaveInfo.m_byCurFights + setting.m_byContinueFightNum;
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    Settings::Set(SettingKey(*me),
                  Format("{0},{1},{2}", setting.m_byAtkUpKind, setting.m_bUseContinueFight ? "True" : "False",
                         setting.m_byContinueFightNum));
    Settings::Save();
}

void CWorldBossManage::GetSettingIfoSave() {
    const auto me = QZ::InGamePlayer();
    const std::string stored = me ? Settings::GetString(SettingKey(*me)) : "";
    // A short text is still read: the missing parts turn into 0 and false.
    if (!stored.empty() && std::ranges::count(stored, ',') < 2)
        Log::Warning("CWorldBossManage", "the stored setting \"{}\" has too few parts", stored);
    std::string_view rest = stored;
    // Each call takes the next part off rest, so the three calls below must run in order, as the
    // braces ensure. The text 2,True,3 gives kind 2, on, and 3 fights.
    const auto next = [&] { return Trim(g_Func::CutStrBeforeKey(rest, ",")); };
    m_SettingInfo = {ParseNumber<uint8_t>(next()).value_or(0), Lower(next()) == "true",
                     ParseNumber<uint8_t>(next()).value_or(0)};
    m_iCheckFightNum = m_SaveInfo.m_byCurFights + m_SettingInfo.m_byContinueFightNum;
}

bool CWorldBossManage::CheckContinueFight() const {
    // Bought fights don't count here, so a series ends with the free ones and doesn't use up what
    // the player has paid for.
    return m_SettingInfo.m_bUseContinueFight && m_SaveInfo.m_byCurFights < m_iCheckFightNum &&
           FreeFightsLeft() > 0;
}

void CWorldBossManage::OnFightBegins(bool asTeam) {
    // Kept for AfterBossFight, since the team itself is forgotten on the next line.
    m_isTeamFight = asTeam;
    teams.Forget();
}

// Who has fought as one of a team didn't ask for fights alone, which may cost points.
void CWorldBossManage::AfterBossFight() {
    if (m_isTeamFight || !CheckContinueFight()) return;
    ShowLoadingMark(true);
    // At most one next fight may be waiting, also when this is called twice.
    CancelDelayed(&CWorldBossManage::GoOn);
    Delay(kBetweenFights, &CWorldBossManage::GoOn);
}

// The player may have changed his mind meanwhile.
void CWorldBossManage::GoOn() { CheckContinueFight() ? IntoBossFight() : ShowLoadingMark(false); }

void CWorldBossManage::StopContinuing() {
    constexpr int kNoLongerByItself = 1400951;
    if (!m_SettingInfo.m_bUseContinueFight) return;
    Tell(kNoLongerByItself);
    // Goes through SetSettingInfo so that the series stays off after the next login as well.
    SetSettingInfo({m_SettingInfo.m_byAtkUpKind, false, m_SettingInfo.m_byContinueFightNum});
}
