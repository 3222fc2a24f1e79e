/*
 * Shows a delivery pet that runs between the local player and the right edge of the screen.
 * ReBadoDeliver reads the order, makes the figure and sends it off or lets it come in. If it is to
 * leave again, OnFrame waits for its arrival and then calls Leave.
 */
#include "client/chars/Courier.h"

#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/chars/Cplayer.h"

namespace {

enum Mode { kLeaves = 1, kComesAndLeaves, kComesAndVanishes, kReturnsAndLeaves };
constexpr uint8_t kSpeedLevel = 36;

}  // namespace

void Courier::ReBadoDeliver(PacketReader& in) {
    const int npc = in.Read<int32_t>();
    const auto modeling = in.Read<uint16_t>();
    const int mode = in.Read<uint8_t>();
    const auto me = QZ::InGamePlayer();
    // Modes outside 1 to 4 are ignored. The player's figure is needed for the parent of the new
    // one.
    if (!me->Role() || mode < kLeaves || mode > kReturnsAndLeaves) return;
    const auto figure = CNpcAction::GetShowNpc(nullptr, 0, npc, modeling, me->Role()->Object().Parent(),
                                               false, "DeliverBado");
    if (!figure) return;
    figure->FollowNpcCheckShow();
    const auto courier = figure->Object().GetOrAdd<Courier>();
    courier->m_figure = figure;
    if (mode == kLeaves) return courier->Leave();

    courier->m_bLeavesAgain = mode != kComesAndVanishes;
    // A courier that leaves again must outlast its arrival at the player; Leave sets the vanishing
    // for the way out.
    figure->ArriveEffectType = courier->m_bLeavesAgain ? 0 : CNpcAction::kVanishOnArrival;
    const Vec2 here = me->LocalPos();
    figure->SetPosition(QZ::MainCamRC().right, here.y);
    figure->Movement(here.x, here.y, kSpeedLevel);
}

void Courier::OnFrame() {
    if (m_bLeavesAgain && m_figure->IsArrive() && QZ::InGamePlayer()) Leave();
}

void Courier::Leave() {
    // Cleared so that OnFrame doesn't take the arrival at the edge for another one at the player.
    m_bLeavesAgain = false;
    const Vec2 here = QZ::InGamePlayer()->LocalPos();
    m_figure->ArriveEffectType = CNpcAction::kVanishOnArrival;
    m_figure->SetPosition(here.x, here.y);
    m_figure->Movement(QZ::MainCamRC().right, here.y, kSpeedLevel);
}
