#include "client/map/CGPSManager.h"

#include "client/base/net/PacketReader.h"
#include "client/chars/Players.h"

namespace {
constexpr std::pair<uint16_t, E_GPSKind> kTools[] = {
    {34006, E_GPSKind::Slot_1}, {34195, E_GPSKind::Slot_2}, {34373, E_GPSKind::Slot_3}};
}

void CGPSManager::SetToolGridIdx(uint8_t slot) {
    m_tool = slot ? ChosenThing(slot) : ChosenThing();
    onToolChange();
}

E_GPSKind CGPSManager::GPSKind() const {
    for (const auto& [item, kind] : kTools)
        if (item == m_tool.ID()) return kind;
    return E_GPSKind::Slot_1;
}

rMapPoint CGPSManager::GetMapPoint(int index) const {
    return m_owner == MyId() && index >= 1 && index <= C_MaxGpsPt ? GPSPoint[index] : rMapPoint{};
}

void CGPSManager::RevGPSLocateResult(PacketReader& in) {
    const int index = in.Read<uint8_t>();
    const rMapPoint point{in.Read<uint16_t>(), in.Read<uint16_t>(), in.Read<uint16_t>()};
    if (index < 1 || index > C_MaxGpsPt) return;
    if (const int me = MyId(); std::exchange(m_owner, me) != me) GPSPoint = {};
    GPSPoint[index] = point;
    onLocated(index);
}
