#pragma once
// What the server tells of smithing, enhancing, confuse stones and pliers. It changes the item whether or not
// the form still shows; what the player has chosen is kept by the forms.
class PacketReader;

namespace CSmithingManager {

void RevReinForceSuccess(PacketReader& in);  // the new level, which may also be the old one or a lower one
void RevEnhaceSuccess(PacketReader& in);     // likewise the points
void RevFail(PacketReader& in);              // of either

}  // namespace CSmithingManager

namespace CConfuseStoneManager {

void RevResult(PacketReader& in);
void ResultOnEquipedEquipment(PacketReader& in);

}  // namespace CConfuseStoneManager

namespace CDismantleManager {

void RevDismantle(PacketReader& in);

}  // namespace CDismantleManager
