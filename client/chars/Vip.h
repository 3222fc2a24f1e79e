#pragma once
// VIP levels, which rise with the VIP items that a player has used,
// and the light at the feet of those who have one.
#include <cstdint>

class CBasePlayer;
class PacketReader;

namespace Vip {

inline constexpr uint8_t kLightShown = 1, kLightHidden = 2;  // CBasePlayer::ShowVIPLight
void ShowLight(CBasePlayer& player, bool shown);

// --- Of anybody
void RevVIPLevelList(PacketReader& in);  // how many items each level takes
void RevOneVIPLevel(PacketReader& in);
void RevVIPLightLevel(PacketReader& in);
void RevVIPShow(PacketReader& in);

// --- Of the own player
void RevVIPLevelUseItemSum(PacketReader& in);
void RevLoginInitVIPLevelAndQuant(PacketReader& in);
void RevVIPTimeCountdown(PacketReader& in);
void RevGetVIPRewards(PacketReader& in);
void RevVIPItemID(PacketReader& in);

}  // namespace Vip
