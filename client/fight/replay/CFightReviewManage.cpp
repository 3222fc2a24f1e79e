/*
 * Records the messages of a fight with the pauses between them, keeps a list of such recordings in
 * a file for each player, and plays one back through CFightManager::PlayRecorded. StartRecording
 * opens a recording, AddFightReviewData fills it, and CloseRecording moves it into the list and
 * saves. Playing works on a copy of the messages and resumes itself by a delayed call for each
 * pause. SetPlayReview resets the state of playing on both start and end, and no recording starts
 * while a replay runs.
 */
#include "client/fight/replay/CFightReviewManage.h"

#include <algorithm>
#include <utility>

#include "client/activities/games/CSportManage.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/Format.h"
#include "client/base/types/OleDate.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/fight/CFightManager.h"
#include "client/fight/replay/ReplayFile.h"
#include "client/pvp/arena/CPkManager.h"
#include "client/pvp/siege/COrgOccupiedBattleMgr.h"
#include "engine/core/World.h"
#include "engine/resource/Files.h"

namespace {

constexpr int kMostRecordings = 20;

void TellServer(bool plays) { Manager<CConnect>()->SedMessage(11, 252, PacketWriter().Write<bool>(plays)); }

// The text that tells why the player can't look at a replay now; 0 when he can.
int WhyNotNow(const Cplayer& me) {
    constexpr int kInEvent = 1300108, kCooperates = 1400421, kInDungeon = 1400698, kNotHere = 72230,
                  kInTeam = 1400024, kInVehicle = 1400026, kWaitsForSiege = 1400696, kInArenaQueue = 1400697,
                  kPlaysGame = 1300107;
    const uint16_t scene = me.SceneNum();
    // The whole list is built before the call, so each condition is evaluated even when an earlier
    // one holds; none can serve as a guard for a later one.
    return FirstReason({
        {Manager<CEventManage>()->DoingEvent(), kInEvent},
        {me.War_Style() != E_WarType::War_None, Texts::kInFight},
        {me.m_iCooperateFightIdx != 0, kCooperates},
        {me.DupStatus.Status != 0, kInDungeon},
        {scene == 12064 || scene == 11073 || gGameRuleFunc::IsDrifterScene(scene) ||
             gGameRuleFunc::IsQGameScene(scene),
         kNotHere},
        {me.m_TeamStatus != E_TeamStatus::None, kInTeam},
        {me.isTrafficTool() != E_TrafficUse::None || me.m_bUseTraOrg, kInVehicle},
        {me.m_byTraOrgIdx != 0, Texts::kInCrew},
        {COrgOccupiedBattleMgr::HoldsPlayer(), kWaitsForSiege},
        {Manager<CPkManager>()->IsInPkQueue(), kInArenaQueue},
        {Manager<CSportManage>()->Sport_Kind != 0, kPlaysGame},
    });
}

}  // namespace

// --- Recording

void CFightReviewManage::StartRecording() {
    // Closing first stores a recording still open from the fight before. A full list blocks a new
    // one only if all its fights are marked, as CloseRecording can otherwise drop an unmarked one.
    CloseRecording();
    LoadSave();
    const bool isFull = (GetCount() >= kMostRecordings &&
                         std::ranges::all_of(m_FightReviewDatas, &CFightReviewData::SaveStatus)) ||
                        Files::FreeBytes(Files::DataFolder()) < Files::leftToOthers;
    if (m_bIsPlayReview || isFull) return;
    m_recording.emplace();
    m_recordedBytes = 0;
    RevPacketTime = World::Time();
}

void CFightReviewManage::AddFightReviewData(const PacketText& message) {
    // Type and kind take two bytes, which PlayRecorded skips without a check of its own.
    if (!m_recording || message.bytes.size() < 2) return;
    auto& messages = m_recording->strPackets;
    if (messages.size() == ReplayFile::kMostMessages) return;
    // The count grows even for a message that is refused. So the first one over the limit is
    // logged and later ones are dropped silently, however small, and the recording ends at one
    // point without gaps after it.
    const size_t before = std::exchange(m_recordedBytes, m_recordedBytes + message.bytes.size());
    if (m_recordedBytes > ReplayFile::kMostBytes) {
        if (before <= ReplayFile::kMostBytes)
            Log::Error("replays", "the fight has more than {} bytes; the rest is left out", before);
        return;
    }
    if (messages.empty()) m_recording->Time = OleDate::Now();
    // Seconds since the message before; for the first, since StartRecording. Playing ignores that
    // first pause and begins at once.
    const double pause = World::Time() - std::exchange(RevPacketTime, World::Time());
    messages.push_back({static_cast<float>(pause), message});
}

void CFightReviewManage::CloseRecording() {
    // Taking the recording out first makes a second call harmless: it finds nothing and leaves the
    // list and the file alone.
    auto recording = std::exchange(m_recording, std::nullopt);
    if (!recording || recording->strPackets.empty()) return;
    auto& list = m_FightReviewDatas;
    const auto isMarked = &CFightReviewData::SaveStatus;
    if (GetCount() >= kMostRecordings) {
        // New fights go in before the first unmarked one, so the last unmarked is the oldest. The
        // base of a reverse iterator points one past its element, hence the std::prev.
        const auto oldest = std::ranges::find(list.rbegin(), list.rend(), false, isMarked);
        if (oldest == list.rend()) return;  // marked during the fight
        list.erase(std::prev(oldest.base()));
    }
    const auto unmarked = std::ranges::find(list, false, isMarked);
    // With A marked and C, B unmarked, the list becomes A, new, C, B.
    list.insert(unmarked == list.end() ? list.begin() : unmarked, std::move(*recording));
    Save();
}

void CFightReviewManage::EndFight() {
    CloseRecording();
    SetPlayReview(false);
    TellServer(false);
}

// --- The list

const CFightReviewData* CFightReviewManage::GetData(int index) const {
    // Indexes count from 1, as the list is shown to callers; 0 and anything past the end give
    // null.
    return index >= 1 && index <= GetCount() ? &m_FightReviewDatas[index - 1] : nullptr;
}

void CFightReviewManage::ChangeSaveStatus(bool keep, int index) {
    if (!GetData(index)) return;
    m_FightReviewDatas[index - 1].SaveStatus = keep;
    // Marked fights come first, the newest first within each group. Marking C of day 9 in A
    // (marked, day 10), B (day 12), C gives A, C, B, so an index or pointer held from before may
    // now mean another fight.
    std::ranges::stable_sort(m_FightReviewDatas, std::greater(), [](const CFightReviewData& fight) {
        return std::pair(fight.SaveStatus, fight.Time);
    });
    Save();
}

void CFightReviewManage::LoadSave() {
    const auto me = QZ::InGamePlayer();
    // A path that is set means the list is loaded already; reading again would replace it.
    // ResetOnLogout empties the path, so the next player gets his own file.
    if (!m_SavePath.empty() || !me || me->ID() < 1) return;
    m_SavePath = Files::DataFolder() + Format("/SaveData/FightReviewData/{0}_{1}_FightReviewSave.dat",
                                              Manager<ServerSettings>()->DatabaseID(), me->ID());
    m_FightReviewDatas = ReplayFile::Load(m_SavePath);
}

// With each change, so that nothing depends on how the program ends.
void CFightReviewManage::Save() const {
    if (!m_SavePath.empty() && !Files::Write(m_SavePath, ReplayFile::Encode(m_FightReviewDatas)))
        Log::Warning("replays", "{} can't be written", m_SavePath);
}

void CFightReviewManage::ResetOnLogout() {
    // Must come before the path and the list are cleared, since it still saves the last fight to
    // this player's file.
    CloseRecording();
    SetPlayReview(false);
    m_FightReviewDatas.clear();
    m_SavePath.clear();
}

// --- Playing

bool CFightReviewManage::DoPlayFightReview(int index) {
    const auto me = QZ::InGamePlayer();
    if (!me || m_bIsPlayReview) return false;
    if (const int why = WhyNotNow(*me)) {
        Tell(why);
        return false;
    }
    const CFightReviewData* fight = GetData(index);
    if (!fight || fight->strPackets.empty()) return false;
    SetPlayReview(true);
    // Only after SetPlayReview, which empties m_playing. Being a copy, it isn't disturbed when the
    // list is sorted or shortened during the replay.
    m_playing = fight->strPackets;
    TellServer(true);
    PlayFightReivew();
    return true;
}

void CFightReviewManage::SetPlayReview(bool plays) {
    // Without this a pause still pending would wake up later and go on with whatever is being
    // played by then.
    CancelDelayed(&CFightReviewManage::PlayFightReivew);
    m_playing.clear();
    m_iPacketIndex = 0;
    m_bIsPlayReview = plays;
}

// Messages that came together play together.
void CFightReviewManage::PlayFightReivew() {
    const auto fight = Manager<CFightManager>();
    while (m_iPacketIndex < m_playing.size()) {
        try {
            // The index moves on before the message is played, so one that throws isn't tried
            // again; the replay breaks off there.
            PacketReader message(m_playing[m_iPacketIndex++].strPacket);
            fight->PlayRecorded(message);
        } catch (const std::exception& error) {
            Log::Error("replays", "a recorded message can't be played: {}", error.what());
            fight->Return();
            break;
        }
        // With pauses of 0, 0 and 1.5 the first two messages play in one go and the third 1.5
        // seconds later.
        if (m_iPacketIndex < m_playing.size() && m_playing[m_iPacketIndex].fSecs > 0)
            return Delay(m_playing[m_iPacketIndex].fSecs, &CFightReviewManage::PlayFightReivew);
    }
    // If a message or Return() has ended the replay through SetPlayReview, m_playing is empty, the
    // loop stops, and there is nothing left to finish.
    if (!m_bIsPlayReview) return;
    fight->IsOpen() ? fight->SetIsRevFightResult(true) : EndFight();
}
