#pragma once
// Who is who: the questions that every feature asks. All can be asked before the login, too.
#include <string>

#include "client/base/types/GivenName.h"
#include "engine/core/Ref.h"

class CBasePlayer;
class CFollowNpc;
class PacketReader;

int MyId();  // 0 without a player
bool IsMe(int id);
bool IsMe(Ref<CBasePlayer> player);
Ref<CFollowNpc> MyPetAt(int place);  // from 1; empty for a free place

Ref<CBasePlayer> FindPlayer(int id);             // the player, or another one whom the client knows
Ref<CBasePlayer> ReadPlayer(PacketReader& in);   // by the id that comes next in a message
GivenName NameOfPlayer(int id);                  // also of who has left the game; empty for a stranger
std::string ShownName(Ref<CBasePlayer> player);  // nothing for nobody
