/*
 * Using the gathering item sends a request; the figures change when the server names a player who
 * has begun, and again when it says he has ended. Both messages go through SetPlayerAndFnpcPose,
 * which sets GathersByItem on the player and poses him and his pet. For the own player they also
 * switch m_bIsAutoGather, which bars a second use of the item. A beginning that arrives before the
 * game scene is entered waits in mWaittingList, and OnFrame replays one entry per frame once it
 * is.
 */
#include "client/items/CAutoGatherManage.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/map/CMap.h"

namespace {

constexpr int kRides = 50081, kBodyChanged = 1400130, kBegins = 1400319, kEnds = 1400320, kBagFull = 1400321;
constexpr int kGatheringItem = 34451;
constexpr uint8_t kAslant = 3;

// The pose that is held against all others, and the one below it.
std::pair<E_Pose, E_Pose> PosesAfterwards(const CBasePlayer& player) {
    using enum E_Pose;
    // The first match wins, so a rider who ends gathering is held in the saddle pose whatever else
    // is true of him.
    if (player.isRiding()) return {Riding, Riding};
    if (player.isTrafficTool() == E_TrafficUse::Use) return {Sit, Sit};
    if (player.m_bisAutoGather) return {None, Prepare};
    if (player.isDoFishing) return {None, Sit};
    return {None, Stand};
}

void PoseFigure(CBasePlayer& player, bool gathers) {
    const auto [forced, pose] = gathers ? std::pair(E_Pose::Sit, E_Pose::Sit) : PosesAfterwards(player);
    // Set before the figure is looked for, so a player without one has the right pose already;
    // ShowAgain does the rest for a new figure.
    player.SetPose_Kind(pose);
    if (gathers) player.SetDirection(kAslant);
    const auto figure = player.Role();
    if (!figure) return;
    figure->SetNowForcePose(forced);
    player.C_GSSendChangePose(CBaseRoleAction::GetRj(figure->CurrPose(), figure->Direction()));
    figure->CreateAndShowAutoGatherEffect(gathers);
}

void PosePet(const CBasePlayer& player, bool gathers) {
    const auto figure = player.m_cGoFightNpc ? player.m_cGoFightNpc->CurrentShowObj() : nullptr;
    const E_Pose pose = gathers ? E_Pose::Sit : E_Pose::Stand;
    if (!figure || !figure->CheckCanChangePose(pose, kAslant)) return;
    if (gathers) figure->SetDirection(kAslant);
    figure->SetNowForcePose(gathers ? E_Pose::Sit : E_Pose::None);
    // A pet still on its way to its place gets Walk instead of the pose asked for.
    figure->SetPose(figure->IsArrive() ? pose : E_Pose::Walk);
}

void SetPlayerAndFnpcPose(bool gathers, CBasePlayer& player) {
    player.GathersByItem = gathers;
    PoseFigure(player, gathers);
    PosePet(player, gathers);
}

const ItemUses kUses{{UseStep::General, kGatheringItem, [](const ItemUse& use) {
                          Manager<CAutoGatherManage>()->C_GSSendUseAutoGatherItem(use.slot);
                      }}};

}  // namespace

void CAutoGatherManage::C_GSSendUseAutoGatherItem(int slot) {
    const auto me = QZ::InGamePlayer();
    if (m_bIsAutoGather) return Tell(Texts::kGathers);
    if (CThingManage::IdAt(slot) != kGatheringItem || !me->Role() || !ItemUse::CheckCanUse()) return;
    if (Refuse({{me->isRiding(), kRides},
                {me->IsChangeStus == 1, kBodyChanged},
                {!CThingManage::GetEmptyGridCount(), kBagFull}}) ||
        !CThingManage::CheckFree(slot))
        return;
    // Reached when nothing stands against it. The own flag stays false here, since
    // DoStartAutoGather sets it on the server's answer.
    CMap::StayHere();
    Manager<CConnect>()->SedMessage(185, 1, PacketWriter().Write<uint8_t>(slot));
    ItemUse::CloseBag();
}

void CAutoGatherManage::RevStartAutoGather(PacketReader& in) { DoStartAutoGather(in.Read<int32_t>()); }

void CAutoGatherManage::DoStartAutoGather(int id) {
    const auto me = QZ::InGamePlayer();
    const auto player = me ? FindPlayer(id) : nullptr;
    if (!player || player->SceneNum() != me->SceneNum()) return;
    if (!QZ::IsInGame()) {
        // An id waits once however often its beginning is repeated.
        if (std::ranges::count(mWaittingList, id) == 0) mWaittingList.push_back(id);
        return;
    }
    SetPlayerAndFnpcPose(true, *player);
    if (id != me->ID()) return;
    m_bIsAutoGather = true;
    Tell(kBegins);
}

void CAutoGatherManage::RevCloseAutoGather(PacketReader& in) {
    const int id = in.Read<int32_t>();
    // Done before the player is looked up: otherwise a beginning still in the list would be
    // replayed after its end and leave him sitting.
    std::erase(mWaittingList, id);
    const auto me = QZ::InGamePlayer();
    const auto player = me ? FindPlayer(id) : nullptr;
    if (!player) return;
    SetPlayerAndFnpcPose(false, *player);
    if (id != me->ID()) return;
    m_bIsAutoGather = false;
    Tell(kEnds);
}

void CAutoGatherManage::ShowAgain(CBasePlayer& player) {
    // GathersByItem belongs to the player and not to the figure, so it still tells what a newly
    // made figure has to show.
    if (player.GathersByItem) SetPlayerAndFnpcPose(true, player);
}

void CAutoGatherManage::ShowPetAgain(const CBasePlayer& player) {
    if (player.GathersByItem) PosePet(player, true);
}

void CAutoGatherManage::OnFrame() {
    if (mWaittingList.empty() || !QZ::IsInGame()) return;
    const int id = mWaittingList.front();
    // Taken off first. As the scene is entered by now, DoStartAutoGather won't put the id back.
    mWaittingList.pop_front();
    DoStartAutoGather(id);
}

void CAutoGatherManage::ResetOnLogout() {
    m_bIsAutoGather = false;
    mWaittingList.clear();
}
