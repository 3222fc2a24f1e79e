#pragma once
// The request to repair a vehicle of the bag, which outlasts the form that made it.
#include "client/base/app/CBaseManage.h"
#include "client/base/net/PendingRequest.h"
#include "client/items/ChosenThing.h"

class PacketReader;

class CRepairVehicleManager final : public CBaseManage {
public:
    bool IsSendFix() const { return m_request.Waiting(); }
    void Repair(uint8_t slot);  // the vehicle is held until the server has answered
    void RevServerPacket(PacketReader& in);

private:
    void ResetOnLogout() override { m_vehicle = {}; }

    PendingRequest m_request{std::initializer_list<PendingRequest::Answer>{}};  // not each (23, 81) ends it
    ChosenThing m_vehicle;
};
