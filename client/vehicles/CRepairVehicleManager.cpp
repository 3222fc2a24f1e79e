/*
 * Sends the request to repair a vehicle and takes in the answers. From the request on, the chosen
 * thing is remembered and its slot is locked. An answer that ends the repair lets go of both,
 * while one that opens the form or tells of work under way leaves them as they are.
 */
#include "client/vehicles/CRepairVehicleManager.h"

#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/SlotLock.h"
#include "client/vehicles/CUI_RepairVehicleForm.h"

using gString::STR;

static const TypeName<CRepairVehicleManager> kName;

namespace {

constexpr int kRepair = 72210, kSucceeded = 80011, kFailed = 80012, kNotPaid = 1200233;
constexpr const char* C_SuccessSound = "wav0152";

}  // namespace

void CRepairVehicleManager::Repair(uint8_t slot) {
    // Unless the request goes out, nothing is chosen or locked, and what an earlier one holds
    // stays.
    if (!m_request.Send(23, 95, PacketWriter().Write<uint8_t>(slot))) return;
    m_vehicle = ChosenThing(slot);
    SlotLock lock(gLockConst::SelectedKind_FixTraffic);
    lock.Hold(CThingManage::ThingAt(slot), slot);
    lock.ServerKnows(gLockConst::Lock_FixTraffic);
    m_request.Keep(std::move(lock));
}

void CRepairVehicleManager::RevServerPacket(PacketReader& in) {
    enum { kOpen, kAtWork, kRepaired, kNotRepaired, kRefused };
    switch (in.Read<uint8_t>()) {
        case kOpen:
            return Form<CUI_RepairVehicleForm>()->Appear();
        case kRepaired:
            // If the vehicle can't be found any more, its durability stays unread; nothing after
            // it is read from the packet.
            if (const auto thing = m_vehicle.Thing()) thing->Durable = in.Read<int32_t>();
            QZ::PlaySEB(C_SuccessSound);
            Tell(STR(kRepair) + STR(kSucceeded));
            break;
        case kNotRepaired:
            Tell(STR(kRepair) + STR(kFailed));
            break;
        case kRefused:
            Tell(kNotPaid);
            break;
        default:  // at work: the vehicle is held already
            return;
    }
    m_vehicle = {};
    m_request.End();
}
