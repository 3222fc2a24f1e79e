/*
 * Holds the chosen GPS tool and the places that the server reports. As the places outlast a
 * logout, they are tagged with their owner: GetMapPoint gives anyone else an empty point, and the
 * first valid result for a new owner clears the old places before it is stored.
 */
#include "client/map/CGPSManager.h"

#include "client/base/app/Managers.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/net/PacketReader.h"
#include "client/chars/Players.h"

namespace {

constexpr std::pair<uint16_t, E_GPSKind> kTools[] = {
    {34006, E_GPSKind::Slot_1}, {34195, E_GPSKind::Slot_2}, {34373, E_GPSKind::Slot_3}};

std::pair<int, int> Owner() { return {Manager<ServerSettings>()->DatabaseID(), MyId()}; }

}  // namespace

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
    return m_owner == Owner() && index >= 1 && index <= C_MaxGpsPt ? GPSPoint[index] : rMapPoint{};
}

void CGPSManager::RevGPSLocateResult(PacketReader& in) {
    const int index = in.Read<uint8_t>();
    // Initialisers in braces are evaluated from left to right, so the reads follow the packet's
    // order.
    const rMapPoint point{in.Read<uint16_t>(), in.Read<uint16_t>(), in.Read<uint16_t>()};
    if (index < 1 || index > C_MaxGpsPt) return;
    if (const auto me = Owner(); std::exchange(m_owner, me) != me) GPSPoint = {};
    GPSPoint[index] = point;
    onLocated(index);
}
