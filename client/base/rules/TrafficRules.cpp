/*
 * Tells what kind of vehicle an item is, how it moves and is drawn, how long it lasts and where it
 * may be used. The built-in list Vehicles is asked first, through Known and KnownKind; the vehicle
 * table answers for what isn't there, and a fixed answer stands in while that table is null. A
 * kind is also its place in Vehicles, so the list must keep the order of E_TrafficKind.
 */
#include "client/base/rules/TrafficRules.h"

#include <algorithm>
#include <cmath>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/CTrafficSettingDataMgr.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/gTrafficConst.h"
#include "client/base/types/gTrafficToolConst.h"

using gTrafficToolConst::Vehicle;
using gTrafficToolConst::Vehicles;

namespace {

// Null for a kind without items here: the vehicle table tells about it.
const Vehicle* Known(E_TrafficKind kind) {
    const auto index = static_cast<size_t>(kind);
    return index < Vehicles.size() && Vehicles[index].Items[0] ? &Vehicles[index] : nullptr;
}

E_TrafficKind KnownKind(int item) {
    const auto found = std::find_if(Vehicles.begin(), Vehicles.end(), [item](const Vehicle& vehicle) {
        // Item 0 is kept out, since a kind without items has 0 in its list and would match.
        return item != 0 &&
               std::find(vehicle.Items.begin(), vehicle.Items.end(), item) != vehicle.Items.end();
    });
    return found == Vehicles.end() ? E_TrafficKind::None
                                   : static_cast<E_TrafficKind>(found - Vehicles.begin());
}

const Ref<CTrafficSettingDataMgr>& Table() { return DataMgrs::TrafficSettingDataMgr; }

}  // namespace

E_TrafficKind gGameRuleFunc::GetTrafficKind(int item) {
    const E_TrafficKind kind = KnownKind(item);
    // None from the list sends the item on to the table; without a table None stays.
    return kind == E_TrafficKind::None && Table() ? Table()->GetTrafficKind(item) : kind;
}

E_TrafficWay gGameRuleFunc::GetTrafficWayKind(E_TrafficKind kind) {
    if (const Vehicle* known = Known(kind)) return known->Way;
    return Table() ? Table()->GetTrafficWayKind(kind) : E_TrafficWay::None;
}

E_TrafficWay gGameRuleFunc::GetTrafficWayKind(uint16_t item) {
    return GetTrafficWayKind(GetTrafficKind(item));
}

bool gGameRuleFunc::GetHasCoverPic(E_TrafficKind kind) {
    if (const Vehicle* known = Known(kind)) return known->CoverPic;
    return Table() && Table()->GetHasCoverPic(kind);
}

bool gGameRuleFunc::IsTrafficShowBody(int item) {
    if (const Vehicle* known = Known(KnownKind(item))) return known->ShowHum;
    // A kind below Max shows the body without a look at GetShowHum, and so does an item outside
    // the list while there is no table.
    return !Table() || Table()->GetTrafficKind(item) < E_TrafficKind::Max || Table()->GetShowHum(item);
}

int gGameRuleFunc::GetTrafficDurable(uint16_t item) {
    using namespace gTrafficToolConst;
    if (item == 0 || !DataMgrs::ItemData) return 0;
    const float level = DataMgrs::ItemData->GetLevel(item);
    // Rounded up before multiplying, so a power of 2.3 gives 3 times MaxDurable.
    return static_cast<int>(std::ceil(std::pow(level, DurableVar))) * MaxDurable;
}

E_TransmiKind gGameRuleFunc::IsTransmiTool(uint16_t item) {
    using namespace gTrafficConst;
    // A tool and its capsule give the same kind.
    switch (item) {
        case C_UFO:
        case C_Capsule_UFO:
            return E_TransmiKind::UFO;
        case C_Submarine:
        case C_Capsule_Submarine:
            return E_TransmiKind::Submarine;
        case C_LandingCraft:
        case C_Capsule_LandingCraft:
        case 48058:
            return E_TransmiKind::LandingCraft;
        case 48062:
            return E_TransmiKind::GoldenCloud;
        default:
            return E_TransmiKind::None;
    }
}

bool gGameRuleFunc::FitsLand(uint16_t item, E_LandType land) {
    using enum E_LandType;
    using namespace gTrafficConst;
    // In rooms and caves just these three items fit; for other lands the item isn't looked at.
    if (land == InRoom || land == Cave)
        return item == C_Robot || item == C_Capsule_Robot || item == C_Blanket;
    constexpr E_LandType kNever[] = {Ship,   FightBG, WorldMap, Piece_SuspensionLava, Piece_SuspensionWater,
                                     InWater};
    // Lands outside kNever take whatever item is asked about, vehicle or not.
    return std::ranges::count(kNever, land) == 0;
}
