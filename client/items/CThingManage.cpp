#include "client/items/CThingManage.h"

#include <algorithm>
#include <vector>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"

namespace {

// What all messages about an item tell in the same order.
ThingState ReadState(PacketReader& in) {
    ThingState state;
    state.Damage = in.Read<uint8_t>();
    state.Element = in.Read<uint8_t>();
    state.ElementValue = in.Read<uint8_t>();
    state.Durable = in.Read<int32_t>();
    state.Firing = in.Read<uint16_t>();
    state.MagicSparId = in.Read<uint16_t>();
    state.AvailTime = in.Read<double>();
    state.BeatLv = in.Read<uint8_t>();
    state.Differ = in.Read<uint8_t>();
    state.Modeling = in.Read<uint16_t>();
    state.GetItemID = in.Read<uint16_t>();
    return state;
}

}  // namespace

void CThingManage::RevPlayerThing(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    for (const auto& thing : player->Thing) thing->Clear();
    constexpr size_t kRecord = 32;
    const bool isOld = in.Left() % kRecord != 0;  // without the level of enhancement
    while (!in.AtEnd()) {
        const auto place = in.Read<uint8_t>();
        const auto id = in.Read<uint16_t>();
        const auto quantity = in.Read<uint8_t>();
        ThingState state = ReadState(in);
        state.SaddleBeatLv = in.Read<uint8_t>();
        if (!isOld) state.EnhanceLv = in.Read<uint16_t>();
        player->Thing.at(place)->AddItem(id, quantity, state);
    }
}

void CThingManage::RevAddItemIdx(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    const auto place = in.Read<uint8_t>();
    const auto id = in.Read<uint16_t>();
    const auto quantity = in.Read<uint8_t>();
    ThingState state = ReadState(in);
    if (in.Read<bool>()) QZ::PlaySEB("wav0152");
    state.SaddleBeatLv = in.Read<uint8_t>();
    state.EnhanceLv = in.Read<uint8_t>();
    player->Thing.at(place)->AddItem(id, quantity, state);
}

void CThingManage::RevDelItemIdx(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    const auto place = in.Read<uint8_t>();
    player->Thing.at(place)->DelItem(in.Read<uint8_t>());
}

void CThingManage::RevDelItem(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    const auto id = in.Read<uint16_t>();
    int left = in.Left() == 1 ? in.Read<uint8_t>() : in.Read<uint16_t>();
    while (const uint8_t place = left > 0 ? player->FindItem(id, 0) : 0)
        left -= player->Thing[place]->DelItem(left);
}

void CThingManage::RevMoveItem(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    CThing& from = *player->Thing.at(in.Read<uint8_t>());
    const auto quantity = in.Read<uint8_t>();
    CThing& to = *player->Thing.at(in.Read<uint8_t>());
    if (quantity <= from.Quant()) from.DelItem(to.AddItem(from.ID(), quantity, from));
}

void CThingManage::SedUseItem(uint8_t slot, uint8_t pet) {
    constexpr uint8_t kQuantity = 1, kType = 0;
    Manager<CConnect>()->SedMessage(23, 15, PacketWriter().Write<uint8_t>(slot, kQuantity, pet, kType));
}

namespace {

enum Stat { Life, Spirit, kStats };
constexpr int kNothingToDo = 1400223;
constexpr int kUsedUp[] = {1400219, 1400220}, kFilled[] = {1400221, 1400222};

struct Patient {
    uint8_t pet;  // its place in the line, 0 for the player
    std::array<int, kStats> has, most;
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
    if (kind > kStats) return player.EMagicBottleSaveNum.at(kind - kStats);
    return std::max(DataMgrs::ItemData->GetOneItem(bottle.ID()).Value[0] - bottle.Durable - 100, 0);
}

}  // namespace

// The server does it; here we only keep count of what the bottles will have given.
void CThingManage::DoAllRecovery() {
    const auto player = QZ::InGamePlayer();
    if (!player || QZ::IsFighting()) return;
    auto patients = Patients(*player);
    const auto lacks = [&](int stat) {
        return std::ranges::any_of(patients, [&](const Patient& one) { return one.Lacks(stat) > 0; });
    };
    const std::array<bool, kStats> needed{lacks(Life), lacks(Spirit)};
    if (!needed[Life] && !needed[Spirit]) return Tell(kNothingToDo);

    for (uint8_t slot = 1; slot < player->Thing.size(); ++slot) {
        const CThing& thing = *player->Thing[slot];
        const int kind = DataMgrs::ItemData->IsMagicBottle(thing.ID());
        const int stat = (kind + 1) % kStats;
        if (kind == 0 || !lacks(stat)) continue;
        const int content = ContentOf(*player, thing, kind);
        for (Patient& one : patients) {
            if (one.Lacks(stat) == 0) continue;
            one.has[stat] += std::min(content, one.Lacks(stat));
            SedUseItem(slot, one.pet);
        }
    }
    for (const int stat : {Life, Spirit})
        if (needed[stat]) Tell(lacks(stat) ? kUsedUp[stat] : kFilled[stat]);
}
