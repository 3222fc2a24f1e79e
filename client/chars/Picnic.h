#pragma once
// The food in the picnic box, as the server tells of it.
class PacketReader;

namespace Picnic {

void RevSaveToPicnicBox(PacketReader& in);
void RevClearFood(PacketReader& in);
void RevEatFood(PacketReader& in);

}  // namespace Picnic
