// The missions of the player: those under way with their steps, and a bit for each mark that was reached.
#include <algorithm>

#include "client/activities/CActivityManage.h"
#include "client/activities/gifts/CCheckinManage.h"
#include "client/activities/gifts/COnlineLotteryManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/ui/Tell.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/events/guide/CMissionGuideManager.h"

namespace {

// New missions get slots 1 to 199. Bit 4000 is the highest that SetBitMission accepts; it lies in
// byte 500.
constexpr int kLastNewSlot = 199, kLastBit = 4000;

// Marks that stand for a challenge, with what the player is told when it begins.
constexpr uint16_t kSingle = CActivityManage::kSingleChallenge, kTeam = CActivityManage::kTeamChallenge;
constexpr std::pair<uint16_t, int> kChallenges[] = {
    {kSingle, 90182}, {50015, 90183}, {kTeam, 90184}, {50127, 90376}};
constexpr int kChallengeIsOver = 90323;

bool HasMark(uint16_t mark) { return Manager<CHumManage>()->CheckPlayerMissionFinished(mark); }

// After the bit of a mark has changed.
void TellOfChallenge(uint16_t mark, bool set) {
    // Most marks aren't challenges and end here.
    const auto* challenge = std::ranges::find(kChallenges, mark, [](const auto& one) { return one.first; });
    if (challenge == std::end(kChallenges)) return;
    CActivityManage::ShowPKSign();
    // Asked after the bit has changed, so a challenge that has just ended no longer counts.
    const bool anotherGoesOn = HasMark(kSingle) || HasMark(kTeam);
    // A beginning is always told. An end is kept quiet if the single or the team challenge still
    // goes on and there is no fight.
    if (set || QZ::IsFighting() || !anotherGoesOn) Tell(set ? challenge->second : kChallengeIsOver);
}

}  // namespace

// Returns the slot, or 0 for "not found", which is why slot 0 is left out of the search. Empty
// slots have ID 0, so looking for mission 0 would find one of them; the test prevents that.
int Cplayer::FindMission(uint16_t wMissionID) const {
    const auto found = std::ranges::find(Mission.begin() + 1, Mission.end(), wMissionID, &TMission::ID);
    return wMissionID && found != Mission.end() ? static_cast<int>(found - Mission.begin()) : 0;
}

uint8_t Cplayer::GetMissionStep(uint16_t wMissionID) const {
    const int slot = FindMission(wMissionID);
    return slot ? Mission[slot].Quantity : 0;
}

// Gives the lowest free slot, or 0 when all are taken or the count has passed 199.
int Cplayer::GetMissionSpace() const {
    for (int slot = 1; slot <= kLastNewSlot && MissionCount <= kLastNewSlot; ++slot)
        if (Mission[slot].ID == 0) return slot;
    return 0;
}

// A known mission has its step changed, a new one takes a free slot. Returns the slot, or 0 for
// mission 0 or a full list. BolChgMsn is set only when a slot is filled or emptied, not for a mere
// step.
int Cplayer::AddMission(uint16_t wMissionID, uint8_t byQuant) {
    int slot = FindMission(wMissionID);
    if (slot) {
        Mission[slot].ModifyQuantity(byQuant, false);
    } else {
        slot = wMissionID ? GetMissionSpace() : 0;
        if (slot == 0) return 0;
        Mission[slot] = {wMissionID, byQuant};
        ++MissionCount;
        BolChgMsn = true;
    }
    TellInfoChange();
    return slot;
}

int Cplayer::DelMission(uint16_t wMissionID, uint8_t byQuant) {
    const int slot = FindMission(wMissionID);
    // More than there is can't be taken: the unsigned step would wrap round to a high number.
    if (slot == 0 || Mission[slot].Quantity < byQuant) return 0;
    Mission[slot].Quantity -= byQuant;
    TellInfoChange();
    // With step 3, taking 2 leaves 1 and keeps the slot, while taking 3 empties it. Both return
    // the slot.
    return Mission[slot].Quantity ? slot : FreeMission(wMissionID);
}

int Cplayer::FreeMission(uint16_t wMissionID) {
    const int slot = FindMission(wMissionID);
    if (slot == 0) return 0;
    Mission[slot] = {};
    if (MissionCount) --MissionCount;
    BolChgMsn = true;
    TellInfoChange();
    return slot;
}

void Cplayer::SetBitMission(uint16_t wMissionIdx, uint8_t byVal) {
    if (wMissionIdx > kLastBit) return;
    // The old state must be read before the byte is written, as everything below depends on
    // whether it changed.
    const bool before = Manager<CHumManage>()->DetectBitMission(wMissionIdx), set = byVal == 1;
    // Bits count from 1: 1 is the lowest bit of byte 1, 8 its highest, and 9 the lowest of byte 2.
    const int bit = 1 << (wMissionIdx + 7) % 8;
    uint8_t& byte = BitMission[(wMissionIdx + 7) / 8];
    byte = static_cast<uint8_t>(set ? byte | bit : byte & ~bit);
    BolChgBitMsn = true;
    const uint16_t mark = DataMgrs::MarkData->FindOne2(wMissionIdx).ID;
    if (set != before) TellOfChallenge(mark, set);
    // Only on the step from unset to set, so a repeated message doesn't start this again.
    if (set && !before && mark == C_FirstMissionID) {
        Manager<COnlineLotteryManager>()->CheckAndSetLotteryBtnActive();
        Manager<CCheckinManage>()->OnArrivalIsland();
    }
    TellInfoChange();
}

void Cplayer::RevAddMission(PacketReader& in) {
    // Read into a variable first, since C++ doesn't fix the order in which arguments are
    // evaluated.
    const auto mission = in.Read<uint16_t>();
    AddMission(mission, in.Read<uint8_t>());
}

void Cplayer::RevDelMission(PacketReader& in) {
    const auto mission = in.Read<uint16_t>();
    DelMission(mission, in.Read<uint8_t>());
}

void Cplayer::RevFreeMission(PacketReader& in) { FreeMission(in.Read<uint16_t>()); }

void Cplayer::RevBitMission(PacketReader& in) {
    const auto bit = in.Read<uint16_t>();
    SetBitMission(bit, in.Read<uint8_t>());
}

void Cplayer::RevInitMission(PacketReader& in) {
    // An entry takes four bytes: slot, two for the mission, step. A shorter rest is ignored, and
    // slots that aren't named keep what they hold.
    while (in.Left() >= 4) {
        const size_t slot = in.Read<uint8_t>();
        const TMission mission{in.Read<uint16_t>(), in.Read<uint8_t>()};
        if (slot < Mission.size()) Mission[slot] = mission;
    }
    // Counted afresh, because entries may have replaced or emptied slots. Slot 0 is left out here
    // too.
    MissionCount =
        std::count_if(Mission.begin() + 1, Mission.end(), [](const TMission& one) { return one.ID != 0; });
    BolChgMsn = true;
    Manager<CMissionGuideManager>()->OnCompleteRecvOne(E_PlayerInfoGot::MarksSetp);
}

void Cplayer::RevInitBitMission(PacketReader& in) {
    while (in.Left() >= 2) {
        const auto place = in.Read<uint8_t>();
        // Sets eight marks at once: place 2 holds bits 9 to 16. TellOfChallenge isn't called, so
        // challenges already under way aren't announced as new.
        BitMission[place] = in.Read<uint8_t>();
    }
    BolChgBitMsn = true;
    CActivityManage::ShowPKSign();
    Manager<CMissionGuideManager>()->OnCompleteRecvOne(E_PlayerInfoGot::MarksBit);
}
