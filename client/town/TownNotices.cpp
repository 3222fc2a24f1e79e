/*
 * Turns messages of the server into sentences for the player, put together from numbered texts,
 * building names and amounts, and words the questions before a purchase. The Rev functions read
 * their fields in the order of the message, then tell, and keep nothing for later. Only RevResult
 * goes further and lets an open map react. Codes without a text pass in silence.
 */
#include "client/town/TownNotices.h"

#include "client/base/data/CBuildingDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/gTownConst.h"
#include "client/base/ui/Tell.h"
#include "client/town/CTownMapManager.h"

using gString::STR;
using namespace gTownConst;

namespace {

constexpr int kNoLoss = 45024, kLost = 45025, kLostEnd = 45026;
constexpr int kUpgraded = 45037, kBuilt = 45038, kRepaired = 45041, kFirstResult = 45042, kResults = 5;
constexpr int kPay = 45057, kPointsFor = 45058, kFirstResource = 45060, kBuyEnd = 45064;
constexpr int kBoughtToBuild = 45065, kBoughtToRepair = 45066, kBoughtToUpgrade = 45067;
constexpr int kAllMissing = 45068, kMissing = 45069, kAnd = 45070, kGot = 45071, kFinds = 45072,
              kGold = 45075;

}  // namespace

void TownNotices::TellAbout(int type, int text) { Tell(DataMgrs::BuildingData->GetName(type) + STR(text)); }

std::string TownNotices::AskToBuy(int resource, int amount, bool isMissing) {
    // One point buys one unit, so the same number is both price and amount.
    const std::string number = std::to_string(amount);
    return STR(kPay) + number + STR(kPointsFor) + (isMissing ? STR(kMissing) : "") +
           STR(kFirstResource + resource) + number + STR(kBuyEnd);
}

std::string TownNotices::AskToBuyAllMissing(int64_t points) {
    return STR(kPay) + std::to_string(points) + STR(kPointsFor) + STR(kAllMissing);
}

void TownNotices::RevFinished(PacketReader& in) {
    const int type = in.Read<uint16_t>(), what = in.Read<uint8_t>();
    if (what == 2 || what == 3) TellAbout(type, what == 2 ? kUpgraded : kBuilt);
}

void TownNotices::RevRaid(PacketReader& in) {
    in.Skip(8);
    // A message may end after the skipped bytes; then nothing is told, rather than that nothing
    // was lost.
    if (in.AtEnd()) return;
    const int lost = in.Read<uint8_t>();
    Tell(lost ? STR(kLost) + std::to_string(lost) + STR(kLostEnd) : STR(kNoLoss));
}

void TownNotices::RevFortune(PacketReader& in, int before, int behind) {
    Tell(STR(before) + std::to_string(in.Read<uint8_t>()) + STR(behind));
}

// The type comes as a single byte here, not as two like in RevFinished.
void TownNotices::RevRepaired(PacketReader& in) { TellAbout(in.Read<uint8_t>(), kRepaired); }

void TownNotices::RevResult(PacketReader& in) {
    const int result = in.Read<uint8_t>();
    if (result < 1 || result > kResults) return;
    // Results 1 to 5 have their texts in a row: 3 gives 45042 + 2 = 45044.
    Tell(kFirstResult + result - 1);
    if (const auto view = CTownMapManager::Instance()) view->AfterRefusal();
}

void TownNotices::RevPurchase(PacketReader& in) {
    const int purpose = in.Read<uint8_t>();
    if (const int text = FirstReason({{purpose == Struct_Making, kBoughtToBuild},
                                      {purpose == Struct_Repair, kBoughtToRepair},
                                      {purpose == Struct_Upgrade, kBoughtToUpgrade}}))
        Tell(text);
}

void TownNotices::RevFinds(PacketReader& in) {
    const auto who = in.Read<int32_t>();
    std::array<int32_t, kResources> found;
    // The order is that of the message. The array starts uninitialised, so this list has to cover
    // every index that the loop below reads.
    for (const int resource : {kStone, kMetal, kFood, kPeople}) found[resource] = in.Read<int32_t>();
    std::string list;
    // Only amounts above 0 are listed; if there are none, nothing is told.
    for (int resource = 0; resource < kResources; ++resource)
        if (found[resource] > 0)
            list += (list.empty() ? "" : STR(kAnd)) + STR(kFirstResource + resource) +
                    std::to_string(found[resource]);
    if (!list.empty()) Tell(STR(kGot) + std::to_string(who) + STR(kFinds) + list);
}

void TownNotices::RevIncome(PacketReader& in) {
    in.Skip(2);  // the type of the building
    Tell(STR(kGot) + std::to_string(in.Read<int32_t>()) + STR(kGold));
}
