#pragma once
// Putting equipment on and taking it off: who may wear what, the requests, and the server's answers. A wearer
// is named by his place in the line: 0 the player, 1 to 4 a pet.

class PacketReader;

namespace CEquipManager {

// The player is told what speaks against it.
void SedFitEquip(int bagSlot, int wearer);
void SedUnFitEquip(int wornPlace, int bagSlot, int wearer);  // slot 0 for the first with room

// Equipment that is bound to one pet and open to some others.
bool CheckIsPublicEquip(int item);
bool CheckPublicEquipToFNpc(int item, int npc);

// --- The player's
void RevFitEquip(PacketReader& in);        // all that he wears
void RevOneEquip(PacketReader& in);        // one piece, from nowhere
void RevItemIdxToEquip(PacketReader& in);  // from the bag
void RevEquipToItem(PacketReader& in);     // back into it
void RevDamageInfo(PacketReader& in);
// --- A pet's
void RevOneEquipFNpc(PacketReader& in);
void RevItemIdxToEquipFNpc(PacketReader& in);
void RevEquipToItemFNpc(PacketReader& in);
void RevFNpcFightDamage(PacketReader& in);
// --- Anybody's piece has broken
void RevDamageEquip(PacketReader& in);

}  // namespace CEquipManager
