#pragma once
// What the town tells the player.
#include <string>

class PacketReader;

namespace TownNotices {

constexpr int kNothingToRepair = 45004, kAtTopLevel = 45006, kAtLimit = 45007, kNeedsAnInstitute = 45010;
constexpr int kTooFewPeople = 45011, kCannotStandHere = 45036, kRoadRepaired = 45039, kTooLittleMetal = 45050;
constexpr int kNothingToSearch = 45051, kNoPointsToSkip = 45054, kStoreIsFull = 45055, kNoPointsToBuy = 45056;
constexpr int kInstituteUnfinished = 45073;

void TellAbout(int type, int text);  // the building's name, then the text
// The question whether to buy so much of a resource for as many points.
std::string AskToBuy(int resource, int amount, bool isMissing);
std::string AskToBuyAllMissing(int64_t points);

// Messages that change nothing of what stands there.
void RevFinished(PacketReader& in);
void RevRaid(PacketReader& in);
void RevFortune(PacketReader& in, int before, int behind);  // a number between two texts
void RevRepaired(PacketReader& in);
void RevResult(PacketReader& in);
void RevPurchase(PacketReader& in);
void RevFinds(PacketReader& in);
void RevIncome(PacketReader& in);

}  // namespace TownNotices
