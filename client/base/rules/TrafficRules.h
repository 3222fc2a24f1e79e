#pragma once
// What a vehicle is and does, by its item or kind. Those that the program doesn't know by itself are looked
// up in the vehicle table.
#include <cstdint>

enum class E_LandType : uint8_t;
enum class E_TrafficKind : uint8_t;
enum class E_TrafficWay : uint8_t;
enum class E_TransmiKind;

namespace gGameRuleFunc {

E_TrafficKind GetTrafficKind(int item);
E_TrafficWay GetTrafficWayKind(E_TrafficKind kind);
E_TrafficWay GetTrafficWayKind(uint16_t item);
bool GetHasCoverPic(E_TrafficKind kind);  // a part of its picture is drawn over the riders
bool IsTrafficShowBody(int item);         // the rider is drawn

bool FitsLand(uint16_t item, E_LandType land);  // it may be used in such a scene

int GetTrafficDurable(uint16_t item);  // how long a new one lasts; 0 for no item

E_TransmiKind IsTransmiTool(uint16_t item);  // the vehicles that carry the player to one of a few places

}  // namespace gGameRuleFunc
