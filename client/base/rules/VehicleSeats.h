#pragma once
// Where riders sit on the vehicles that the program knows by itself.
#include <optional>

#include "client/base/types/E_TrafficKind.h"
#include "engine/core/Math.h"

namespace gTrafficToolConst {

enum Seat { Riding_None, Riding_Front, Riding_Back, Riding_Back2, Riding_Back3 };  // Front drives

// How far the driver's figure is from the vehicle's, by body kind (gRoleConst::RoleSex) and direction.
// Nothing for kinds of the vehicle table, which tells their seats.
std::optional<Vec2> RiderSeat(E_TrafficKind kind, int body, int direction);
Vec2 MotorcyclePassengerSeat(int body, int direction);

}  // namespace gTrafficToolConst
