/*
 * Handles the training ticket on the player's side: the server's messages on it, the text on the
 * time left, and the question whether to go to the training scenes. RevTrainMsg keeps the kind of
 * ticket and the time in the player's record, and TimeLeftText takes the name from that kind. A
 * yes to the question leads to DoGoToTrainScene, which checks whether the player may leave before
 * it asks the server.
 */
#include "client/chars/Training.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/Times.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/hud/PowerUpList.h"

using gString::STR;

namespace {

constexpr int kTimeLeft = 73043, kOver = 73044, kNeeds = 73046, kNeedsEnd = 73050, kFull = 73049,
              kAskGo = 1400356;

std::string TicketName(int kind) {
    constexpr int kTickets[] = {34181, 34763};
    // Kinds count from 1 and the table from 0, so kind 2 takes the second item. Any other kind
    // gives an empty name.
    return kind == 1 || kind == 2 ? DataMgrs::ItemData->GetName(kTickets[kind - 1]) : "";
}

bool HoldsPlayers(uint16_t scene) {
    using namespace gGameRuleFunc;
    return IsGPSRestrainScene(scene) || IsQGameScene(scene) || IsTreasureScene(scene) ||
           IsTreasureScene2(scene) || IsTowerSceneNum(scene) || IsFurSysSceneNum(scene) ||
           IsCastleWarScene(scene) || DataMgrs::SceneData->IsNoTravel(scene) ||
           DataMgrs::SceneData->GetLandType(scene) == E_LandType::InWater;
}

void DoGoToTrainScene() {
    constexpr int kInVehicle = 72179, kNotFromHere = 72163;
    const auto player = QZ::InGamePlayer();
    // In a fight the wish is dropped without a word; the refusals below are told.
    if (!player || player->War_Style() != E_WarType::War_None) return;
    // The order of the pairs matters: when several hold, the player is told only the first.
    if (const int refusal = FirstReason({{player->KeepsStall(), Texts::kKeepsStall},
                                         {player->TrafficID() != 0, kInVehicle},
                                         {player->m_byTraOrgIdx != 0, Texts::kInCrew},
                                         {HoldsPlayers(player->SceneNum()), kNotFromHere}}))
        return Tell(refusal);
    Manager<CConnect>()->SedMessage(23, 111, PacketWriter().Write<uint8_t>(2));
}

}  // namespace

std::string Training::TimeLeftText(int minutes) {
    return TicketName(QZ::InGamePlayer()->TrainingKind) + STR(kTimeLeft) +
           g_Func::GetTrainRemainTimeMsg(minutes);
}

void Training::RevTrainMsg(PacketReader& in) {
    enum { InUse = 1, Over, NoTicket, Full };
    const auto player = QZ::InGamePlayer();
    switch (in.Read<uint8_t>()) {
        case InUse: {
            const auto kind = in.Read<uint8_t>();
            // Kept before the kind is looked at, so a message with a kind other than 1 or 2 still
            // brings the time up to date, but changes nothing else.
            player->m_wTrainRemainTime = in.Read<uint16_t>();
            if (kind != 1 && kind != 2) return;
            // Has to be set before TimeLeftText is called, which reads the kind from the player.
            player->TrainingKind = kind;
            if (PowerUpList::IsAsked())
                PowerUpList::Tell(E_PowerType::Train, TimeLeftText(player->m_wTrainRemainTime));
            return;
        }
        case Over:
            player->TrainingKind = 0;
            return Tell(TicketName(1) + STR(kOver));
        case NoTicket:
            return Tell(STR(kNeeds) + TicketName(1) + STR(kNeedsEnd));
        case Full:
            return Tell(TicketName(1) + STR(kFull));
    }
}

void Training::AskGoToTrainScene() {
    // The conditions are checked on the answer and not here, as the player may open a stall or
    // enter a vehicle while the question stands.
    Ask(STR(kAskGo), {}, Callback::Do(QZ::InGamePlayer().Get(), DoGoToTrainScene));
}
