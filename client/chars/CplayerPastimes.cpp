// What the own player does while standing still: sitting down, fishing, gathering.
#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/MapRules.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/Times.h"
#include "client/base/types/gTrafficConst.h"
#include "client/base/ui/Tell.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/chars/TMapNpc.h"
#include "client/events/CEventManage.h"
#include "client/events/NowScene.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/items/TEquip.h"
#include "client/map/CMap.h"
#include "engine/core/World.h"

namespace {

constexpr double kSitsAfter = 60, kGathersEvery = 185;  // seconds
constexpr int kFishingBegins = 1400337, kFishingEnds = 1400338, kNotAfloat = 90202, kNoWater = 90204;

// Searches a square of 14 by 14 blocks, column by column: around (20, 30) x runs from 14 to 27 and
// y from 24 to 37. The first hit is returned, which need not be the nearest water.
std::optional<TPoint> FindSea(TPoint block) {
    for (int x = block.x - 6; x <= block.x + 7; ++x)
        for (int y = block.y - 6; y <= block.y + 7; ++y)
            if (CMap::GetBlock(x, y) == E_Block::Sea) return TPoint{x, y};
    return std::nullopt;
}

// Null if the map has no such npc, or if its current object is null, so callers have to test it.
Ref<CNpcAction> FigureOf(int mapNpc) {
    const auto npc = NowScene::MapNpc(mapNpc);
    return npc ? npc->CurrentShowObj() : nullptr;
}

// Shared by UnDoFishing and by the message of the server. A player may have no figure, and then
// only his fields are reset.
void StopFishing(CBasePlayer& player) {
    player.isDoFishing = false;
    player.FishIdx = player.FishKind = 0;
    if (player.Role()) player.Role()->SetFishingRodActive(false);
}

}  // namespace

void Cplayer::DoUpdate(Ref<Cplayer> MainPPL) {
    AutoSitdownOnNoAction();
    CBasePlayer::DoUpdate(MainPPL);
    UpdateDoAutoGather();
}

// --- Sitting down

void Cplayer::AutoSitdownOnNoAction() {
    const auto figure = Role();
    if (!figure || bIsBridal || KeepsStall()) return;
    // Looked at in each frame that gets here, because the callback belongs to the figure, and
    // another figure may come without one.
    if (figure->OnWalkToDo.Dead()) figure->OnWalkToDo = Callback::To(this, &Cplayer::ClearCDTime);
    // Frames that returned above add nothing: without a figure, as a bridal pair or at his stall
    // the time stands still.
    if ((m_idleSeconds += World::FrameTime()) < kSitsAfter) return;
    ClearCDTime();
    if (figure->CurrPose() != E_Pose::Stand || QZ::IsFighting() || isDoBathSpring || isDoBathinHome ||
        m_bisAutoGather || Manager<CEventManage>()->DoingEvent() ||
        !figure->CheckCanChangePose(E_Pose::Sit, 0))
        return;
    figure->SetPose(E_Pose::Sit);
    C_GSSendChangePose(CBaseRoleAction::GetRj(E_Pose::Sit, figure->Direction()));

    if (!m_cGoFightNpc) return;
    // Both places are rounded to whole numbers first, so a fraction of a step doesn't decide which
    // way the pet looks.
    const auto whole = [](Vec2 place) { return TPoint::Round(place).ToV2(); };
    const E_Face face = gGameRuleFunc::GetDirection(static_cast<E_Face>(m_cGoFightNpc->Direction()),
                                                    whole(m_cGoFightNpc->GetFNpcPos()), whole(LocalPos()));
    m_cGoFightNpc->SetPose_Kind(E_Pose::Sit);
    // Setting the lowest bit moves an even direction to the next odd one: 4 becomes 5, and 5
    // stays.
    m_cGoFightNpc->SetShowDirection(static_cast<uint8_t>(face) | 1);  // one sits only aslant
}

// --- Fishing

void Cplayer::DoFishing(uint8_t slot, uint8_t kind) {
    constexpr int kFishesAlready = 90205, kInFight = 90209, kInTeam = 90207, kWalks = 90206,
                  kKeepsStall = 90201, kRides = 50081;
    if (!Role()) return;
    // Asked before the pose changes or the server hears of it, so a refusal leaves nothing to
    // undo.
    if (const int refusal = FirstReason({{isDoFishing, kFishesAlready},
                                         {War_Style() != E_WarType::War_None, kInFight},
                                         {m_TeamStatus != E_TeamStatus::None, kInTeam},
                                         {!Arrive(), kWalks},
                                         {KeepsStall(), kKeepsStall},
                                         {isRiding(), kRides}}))
        return Tell(refusal);
    const TPoint block = gGameRuleFunc::MapToBlockPos(LocalPos());
    const E_Block below = CMap::GetBlock(block.x, block.y);
    // Two ways to fish: from a vehicle, which must be one for the sea and be on a sea block, or
    // from land, with water inside the square of FindSea. Only the second makes him sit and turn.
    if (isTrafficTool() != E_TrafficUse::None) {
        if (TrafficWayKind() != E_TrafficWay::Sea || below != E_Block::Sea) return Tell(kNotAfloat);
    } else {
        // On a block of another kind he is refused without a message.
        if (below != E_Block::None) return;
        // In a house the blocks of furniture have the value of water.
        if (gGameRuleFunc::IsFurSysSceneNum(SceneNum()) || !FindSea(block)) return Tell(kNoWater);
        Role()->SetPose(E_Pose::Sit);
        TurnToSea();
    }
    CMap::StayHere();  // the guide, or a way that is still sought, would lead him on
    // Set before the server answers. If he has broken off with UnDoFishing by then,
    // RevFishingBegins finds it unset and looks whether he is walking.
    isDoFishing = true;
    // The two fields are filled while they are written into the packet.
    Manager<CConnect>()->SedMessage(23, 53, PacketWriter().Write<uint8_t>(FishIdx = slot, FishKind = kind));
}

// On a vehicle, or with no water in reach, the direction stays as it is.
void CBasePlayer::TurnToSea() {
    const auto sea = isTrafficTool() == E_TrafficUse::None ? FindSea(gGameRuleFunc::MapToBlockPos(LocalPos()))
                                                           : std::nullopt;
    // Aims at the block one less in both directions: for sea at (12, 9) he turns towards (11, 8).
    if (sea) Direction2(gGameRuleFunc::BlockToMapPos(TPoint{sea->x - 1, sea->y - 1}, /*bUseCenter=*/false));
}

void Cplayer::UnDoFishing() {
    // The rod is put away at once, without waiting for an answer.
    Manager<CConnect>()->SedMessage(23, 54);
    StopFishing(*this);
}

// Serves the own player and others alike, so the fields are set on the player read from the
// packet, not on this one.
void Cplayer::RevFishingBegins(PacketReader& in) {
    const auto player = ReadPlayer(in);
    if (!player) return;
    if (IsMe(player->ID()) && !isDoFishing) {
        if (!Arrive()) return;  // he has set off again meanwhile, and said so
        Tell(kFishingBegins);
    }
    player->isDoFishing = true;
    player->FishKind = in.Read<uint8_t>();
    // Without a figure, or in a submarine, only the two fields are kept: there is no pose to take
    // and no rod to show.
    if (!player->Role() || player->TrafficID() == gTrafficConst::C_Submarine) return;
    player->Role()->SetPose(E_Pose::Sit);
    player->TurnToSea();
    player->Role()->SetFishingRodActive(true);
}

void Cplayer::RevFishingEnds(PacketReader& in) {
    const auto player = ReadPlayer(in);
    if (!player) return;
    // Has to be asked before StopFishing clears the flag. After UnDoFishing it is clear already,
    // and he is told nothing.
    if (IsMe(player->ID()) && isDoFishing) Tell(kFishingEnds);
    StopFishing(*player);
}

// --- Gathering

void Cplayer::DoStartAutoGather(int iMapNpcIndex) {
    // The tool has to be worn in the last place of Equip. Each of these reasons refuses without a
    // message.
    if (m_bisAutoGather || isDoFishing || KeepsStall() || isRiding() || CAutoPlayManager::Works() ||
        !DataMgrs::ItemData->IsVacuumCleaner(Equip.back()->ID()))
        return;
    CMap::StayHere();
    AutoGatherIdx = iMapNpcIndex;
    SetAutoGather(true);
    // If the figure isn't there, gathering begins all the same, and he just doesn't turn.
    if (const auto figure = FigureOf(iMapNpcIndex)) Direction2(figure->GetPosition());
    Manager<CConnect>()->SedMessage(23, 73, PacketWriter().Write<int32_t>(iMapNpcIndex));
    // The wait counts from here, so UpdateDoAutoGather makes its first click after 185 seconds and
    // not in the next frame.
    m_gatheredAt = World::RealTime();
}

void Cplayer::UpdateDoAutoGather() {
    if (!m_bisAutoGather) return;
    // An index below 1 is nothing to gather from. The state ends here without a message to the
    // server.
    if (AutoGatherIdx < 1) return SetAutoGather(false);
    if (!g_Func::WaitTime(m_gatheredAt, kGathersEvery)) return;
    if (const auto figure = FigureOf(AutoGatherIdx)) figure->OnClickMe();
}

// Sends the same message as the beginning, with 0 in place of the npc. RevGatherers resets the
// same two fields but sends nothing, since there the server has spoken first.
void Cplayer::DisAutoGather() {
    SetAutoGather(false);
    AutoGatherIdx = 0;
    Manager<CConnect>()->SedMessage(23, 73, PacketWriter().Write<int32_t>(0));
}

// The own player only ever begins by himself.
void Cplayer::RevGatherers(PacketReader& in) {
    constexpr uint8_t kBegin = 138;
    // The packet is a bare list of ids up to its end, and its kind says for all of them whether
    // they begin or stop.
    while (!in.AtEnd()) {
        const int id = in.Read<int32_t>();
        if (const auto other = Manager<CHumManage>()->FindOther(id))
            other->SetAutoGather(in.Kind() == kBegin);
        if (id < 1 || !IsMe(id) || in.Kind() == kBegin) continue;
        SetAutoGather(false);
        AutoGatherIdx = 0;
    }
}
