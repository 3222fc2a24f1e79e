#pragma once
// What the server says of the things that help the player for a while: whether they are in force, and how
// long they still last. Their clocks run there.
class PacketReader;

namespace Boosts {

void UpdateExpDBUse(PacketReader& in);  // double experience
void RevLuckyGrassData(PacketReader& in);
void UpdateSIUse(PacketReader& in);  // a hot spring
void RevExpPotionData(PacketReader& in);
void RevAttrAddPlusResult(PacketReader& in);
void RevReserveExpData(PacketReader& in);
void RevWoodManExpTime(PacketReader& in);
void RevMercenaryMsg(PacketReader& in);
void RevUseMagicBottle(PacketReader& in);  // how much life or spirit a bottle holds

}  // namespace Boosts
