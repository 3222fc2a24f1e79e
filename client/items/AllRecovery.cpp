/*
 * Uses the bottles in the bag to refill life and spirit of the player and the pets in use.
 * Patients copies their values, and DoAllRecovery walks the slots, requests each use and adds the
 * expected gain to the copies. The closing texts come from these copies, not from an answer of the
 * server.
 */
#include <algorithm>
#include <vector>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/gItemConst.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"

namespace {

enum Stat { Life, Spirit, kStats };
constexpr int kNothingToDo = 1400223;
constexpr int kUsedUp[] = {1400219, 1400220}, kFilled[] = {1400221, 1400222};

struct Patient {
    uint8_t pet;  // its place in the line, 0 for the player
    std::array<int, kStats> has, most;
    // Never negative, even when a value stands above its maximum.
    int Lacks(int stat) const { return std::max(most[stat] - has[stat], 0); }
};

std::vector<Patient> Patients(const Cplayer& player) {
    std::vector<Patient> all{{0, {player.Hp, player.Sp}, {player.MaxHp(), player.MaxSp()}}};
    for (const auto& pet : player.aryFollowNpc)
        if (pet && pet->Used)
            all.push_back({pet->PosOrder, {pet->HP, pet->SP}, {pet->m_iMaxHP, pet->m_iMaxSP}});
    return all;
}

// Bottles of the first two kinds hold what they give themselves, the others what the player has saved.
int ContentOf(const Cplayer& player, const CThing& bottle, int kind) {
    // Kind 3 reads place 1 of the saved amounts, kind 4 place 2.
    if (kind > kStats) return player.EMagicBottleSaveNum.at(kind - kStats);
    return std::max(
        DataMgrs::ItemData->GetOneItem(bottle.ID()).Value[0] - gItemConst::kNoChange - bottle.Durable, 0);
}

}  // namespace

// The server does it; here we only keep count of what the bottles will have given.
void CThingManage::DoAllRecovery() {
    const auto player = QZ::InGamePlayer();
    if (!player || QZ::IsFighting()) return;
    auto patients = Patients(*player);
    // Reads the running copies, so a later call takes into account what earlier bottles gave.
    const auto lacks = [&](int stat) {
        return std::ranges::any_of(patients, [&](const Patient& one) { return one.Lacks(stat) > 0; });
    };
    // Kept from before the loop, so that a stat which was full from the start gets no text.
    const std::array<bool, kStats> needed{lacks(Life), lacks(Spirit)};
    if (!needed[Life] && !needed[Spirit]) return Tell(kNothingToDo);

    for (uint8_t slot = 1; slot < player->Thing.size(); ++slot) {
        const CThing& thing = *player->Thing[slot];
        const int kind = DataMgrs::ItemData->IsMagicBottle(thing.ID());
        // Odd kinds give life, even ones spirit: 1 and 3 lead to 0, 2 and 4 to 1. Kind 0 is no
        // bottle and is skipped below.
        const int stat = (kind + 1) % kStats;
        if (kind == 0 || !lacks(stat) || !IsFree(slot)) continue;
        int left = ContentOf(*player, thing, kind);
        for (Patient& one : patients) {
            if (one.Lacks(stat) == 0) continue;
            // With 300 in the bottle, a player lacking 200 and a pet lacking 150, they get 200 and
            // 100; the pet's last 50 wait for the next bottle.
            const int given = std::min(left, one.Lacks(stat));
            one.has[stat] += given;
            left -= given;
            SedUseItem(slot, 1, one.pet);
        }
    }
    for (const int stat : {Life, Spirit})
        if (needed[stat]) Tell(lacks(stat) ? kUsedUp[stat] : kFilled[stat]);
}
