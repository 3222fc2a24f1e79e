#pragma once
// Asks another player to trade, and hands what the server says of it to the trade form, which has the state.
#include "engine/core/Ref.h"

class CBasePlayer;
class PacketReader;

namespace CTradeItemManager {

void ClickTradePlayers(Ref<CBasePlayer> cFocusPL);

void RevStartTrade(PacketReader& in);
void RevFail(PacketReader& in);       // every end of a trade, also the good one
void RevTradeInfo(PacketReader& in);  // the partner's whole offer

}  // namespace CTradeItemManager
