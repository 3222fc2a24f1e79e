#include "client/map/CGPSManager.h"

#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"

namespace {
constexpr std::pair<uint16_t, E_GPSKind> kTools[] = {
    {34006, E_GPSKind::Slot_1}, {34195, E_GPSKind::Slot_2}, {34373, E_GPSKind::Slot_3}};
}

uint16_t CGPSManager::ToolID() const {
    const auto player = QZ::InGamePlayer();
    const auto thing =
        player && m_byToolGridIdx < player->Thing.size() ? player->Thing[m_byToolGridIdx] : nullptr;
    return thing ? thing->ID() : 0;
}

void CGPSManager::SetToolGridIdx(uint8_t slot) {
    m_byToolGridIdx = slot;
    for (const auto& [item, kind] : kTools)
        if (item == ToolID()) m_EGPSKind = kind;
    onToolChange();
}

void CGPSManager::Clear() {
    m_byUpgradeGPSItemIdx = 0;
    m_EGPSKind = E_GPSKind::Slot_1;
    SetToolGridIdx(0);
}

void CGPSManager::ResetOnLogout() {
    GPSPoint = {};
    Clear();
}

rMapPoint CGPSManager::GetMapPoint(int index) const {
    return index >= 1 && index <= C_MaxGpsPt ? GPSPoint[index] : rMapPoint{};
}

void CGPSManager::RevGPSLocateResult(PacketReader& in) {
    const int index = in.Read<uint8_t>();
    const rMapPoint point{in.Read<uint16_t>(), in.Read<uint16_t>(), in.Read<uint16_t>()};
    if (index < 1 || index > C_MaxGpsPt) return;
    GPSPoint[index] = point;
    onLocated(index);
}
