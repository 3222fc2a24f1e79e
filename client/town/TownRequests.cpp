// What the player asks of the server about the town.
#include <utility>

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/shop/CShoppingManager.h"
#include "client/town/CTownManager.h"
#include "client/town/TownNotices.h"
#include "engine/core/World.h"

using namespace gTownConst;

namespace {

constexpr uint8_t kTown = 93;
// The values are sent as they are. A name without a number is one above the name before it, so
// kCancelWork is 7, kSearch 16 and kRefarm 43, and a name put in between would shift those after
// it.
enum Request : uint8_t {
    kEnter = 1,
    kLeave,
    kBuild,
    kRemove,
    kUpgrade,
    kRepair,
    kCancelWork,
    kLayRoad = 12,
    kRemoveRoad,
    kRepairRoad = 15,
    kSearch,
    kMove = 40,
    kSkip,
    kReset,
    kRefarm,
    kBuyForSlot = 51,
    kBuyOne,
    kBuyForType
};
// The price is put between these two texts.
constexpr int kSkipFor = 45000, kSkipForEnd = 45001;
constexpr int kNotFrom10009 = 45076, kInHouse = 45077, kNotFrom10004 = 45078, kKeepsStall = 45079;
constexpr int kInVehicle = 45080, kFishes = 45081, kGathers = 45082;
constexpr double kMovePatience = 5;  // seconds

void Send(uint8_t kind, const PacketText& fields = {}) {
    Manager<CConnect>()->SedMessage(kTown, kind, fields);
}

// Roads are numbered from 1 in the messages, so the slot kFirstRoad becomes 1.
int RoadNumber(int slot) { return slot - CTownManager::kFirstRoad + 1; }

}  // namespace

void CTownManager::Send_EnterTown() {
    const auto player = QZ::InGamePlayer();
    // On the way he is counted as there, and a second tap would lead him back.
    if (!player || Manager<GameRoot>()->IsChangingPlayerScene()) return;
    const uint16_t scene = player->SceneNum();
    // A request belongs to the scene it was made in. When the scene has changed since, the old one
    // is ended before a new one is sent.
    if (std::exchange(m_askedIn, scene) != scene) m_journey.End();  // he has got somewhere
    // The same button leads in and out, and leaving is not held up by the reasons below.
    if (gGameRuleFunc::IsTownSceneNum(scene))
        return void(m_journey.Send(kTown, kLeave, {}, PendingRequest::kShortPatience));
    // When several reasons hold, the first in this order is the one the player is told.
    if (const int reason = FirstReason({{gGameRuleFunc::IsFurSysSceneNum(scene), kInHouse},
                                        {scene == 10009, kNotFrom10009},
                                        {scene == 10004, kNotFrom10004},
                                        {player->KeepsStall(), kKeepsStall},
                                        {player->isTrafficTool() != E_TrafficUse::None, kInVehicle},
                                        {player->isDoFishing, kFishes},
                                        {player->m_bisAutoGather, kGathers},
                                        {player->m_byTraOrgIdx != 0, Texts::kInCrew}}))
        return Tell(reason);
    m_journey.Send(kTown, kEnter, PacketWriter().Write<int32_t>(player->ID()),
                   PendingRequest::kShortPatience);
}

void CTownManager::Send_MakeBuild(int type, TownPlace place) {
    // The server counts places in its own way, and the conversion depends on the type. A road is
    // sent with its cell alone, without type or turn.
    const TownPlace at = TownRules::CLxyrToGSxyr(place, type);
    if (type == kRoad)
        Send(kLayRoad, PacketWriter().Write<uint8_t>(at.x, at.y));
    else
        Send(kBuild, PacketWriter().Write<uint16_t>(type).Write<uint8_t>(at.x, at.y).Write<bool>(at.turned));
}

void CTownManager::SendAbout(uint8_t kind, int slot, int number) {
    // The number is passed apart from the slot because roads are sent by their road number, while
    // the type is looked up by slot.
    Send(kind, PacketWriter().Write<uint8_t>(number).Write<uint16_t>(Building(slot).BuildID));
}

// Once it is gone, something new may have its number, and a second request would take that along.
bool CTownManager::BeginEnd(int slot) {
    // Removing and cancelling share this time, so either of them also holds back the other. After
    // kPatience seconds without an effect the player can ask again.
    double& endsBy = m_Buildings.at(slot).EndsBy;
    if (World::Time() < endsBy) return false;
    endsBy = World::Time() + PendingRequest::kPatience;
    return true;
}

void CTownManager::Send_DelBuild(int slot) {
    if (!BeginEnd(slot)) return;
    if (slot < kFirstRoad)
        SendAbout(kRemove, slot, slot);
    else
        Send(kRemoveRoad, PacketWriter().Write<uint8_t>(RoadNumber(slot)));
}

void CTownManager::Send_RepairBuild(int slot) {
    if (slot < kFirstRoad)
        SendAbout(kRepair, slot, slot);
    else
        SendAbout(kRepairRoad, slot, RoadNumber(slot));
}

void CTownManager::Send_UpgrateBuild(int slot) { SendAbout(kUpgrade, slot, slot); }
void CTownManager::Send_CancleBuilding(int slot) {
    if (BeginEnd(slot)) SendAbout(kCancelWork, slot, slot);
}
void CTownManager::Send_SearchBuild(int slot) { SendAbout(kSearch, slot, slot); }
void CTownManager::Send_ResetTown() { Send(kReset); }

void CTownManager::Send_MoveBuild(int slot, TownPlace place) {
    const TownPlace at = TownRules::CLxyrToGSxyr(place, Building(slot).BuildID);
    // Ended first so that a new move does not have to wait for the one before.
    m_move.End();  // the answer to a former move finds its building all the same
    m_move.Send(kTown, kMove, PacketWriter().Write<uint8_t>(0, slot, at.x, at.y).Write<bool>(at.turned),
                kMovePatience);
}

void CTownManager::AskToSkipBuilding(int slot, Callback afterYes) {
    // Widened before the multiplication, so that a long work time cannot overflow an int.
    const int64_t price = int64_t{Building(slot).BuildTime} * CostPoint_PerMin;
    if (Manager<CShoppingManager>()->SavePoint() < price) return Tell(TownNotices::kNoPointsToSkip, price);
    Ask(gString::STR(kSkipFor) + std::to_string(price) + gString::STR(kSkipForEnd), SameWork(slot),
        Callback::Do(this, [this, slot, afterYes] {
            // Looked up after the yes and not when the question is put, since the queue may have
            // moved on meanwhile. Places run from 1 to MaxTownMaking; the search ends at 0 if none
            // holds the slot.
            int place = MaxTownMaking;
            while (place > 0 && m_TownMakeIdx[place] != slot) --place;
            // Once the server has heard of it, another building may have that place in the queue.
            m_skip.SendOnce(kTown, kSkip, PacketWriter().Write<uint8_t>(place),
                            PendingRequest::kLongPatience);
            // Runs as soon as the request has been handed over, without waiting for an answer.
            afterYes();
        }));
}

void CTownManager::Send_TownYubeFram(int slot, int times) {
    Send(kRefarm, PacketWriter().Write<uint8_t>(times, slot));
}

void CTownManager::Send_BuyBuildSource(int slot, int type, int purpose) {
    // A building still being placed has no number on the server yet, so its type is sent instead.
    if (slot != kNewSlot)
        m_allMissing.SendOnce(kTown, kBuyForSlot, PacketWriter().Write<uint8_t>(purpose, slot));
    else
        m_allMissing.SendOnce(kTown, kBuyForType,
                              PacketWriter().Write<uint8_t>(purpose).Write<uint16_t>(type));
}

void CTownManager::Send_BuyOneSource(int resource, int amount) {
    // Resources count from 0 here and from 1 in the message. The amount has to fit into 16 bits.
    m_purchase.SendOnce(kTown, kBuyOne, PacketWriter().Write<uint8_t>(resource + 1).Write<uint16_t>(amount));
}
