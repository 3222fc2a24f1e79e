/*
 * Holds the player's five ability levels and sends the request to use an item that raises one of
 * them. A use is checked here against the bag, a running fight and the maximum, but the levels
 * themselves change only when RevAbilityValue reads them from a packet or on logout. Kinds count
 * from 1 and the array from 0, so 1 is taken off at each access.
 */
#include "client/growth/CUpgradeAbilityManage.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/Tell.h"
#include "client/items/CThingManage.h"

static const TypeName<CUpgradeAbilityManage> kName;

namespace {

constexpr int kAllAtTheTop = 1400315, kAtTheTop = 1400316, kNotForPets = 1400317, kRisesTo = 1400318,
              kInFight = 1300104;
constexpr const char* kNames[] = {"ATK", "DEF", "MATK", "MDEF", "SPD"};

// Lets 1 to 5 pass. Kind 0 or 6 would lead outside the five names and levels.
bool IsAbility(size_t kind) { return kind >= 1 && kind <= std::size(kNames); }

}  // namespace

void CUpgradeAbilityManage::UseAbilityUpgradeItem(int slot, bool forPet) {
    if (forPet) return Tell(kNotForPets);
    if (!CThingManage::ThingAt(slot) || !CThingManage::CheckFree(slot)) return;
    if (QZ::IsFighting()) return Tell(kInFight);
    const uint16_t item = CThingManage::IdAt(slot);
    const E_AbilityKind kind = CItemDataManager::GetAbilityKind(item);
    if (kind == E_AbilityKind::None) return;
    if (kind == E_AbilityKind::Random) {  // the server chooses among those that can still rise
        // The lowest level decides: 200, 200, 200, 200 and 199 still let the item be used, five
        // times 200 do not.
        if (std::ranges::min(m_levels) >= C_MaxAbilityValue) return Tell(kAllAtTheTop);
    } else if (m_levels.at(static_cast<size_t>(kind) - 1) >= C_MaxAbilityValue) {
        return Tell(kAtTheTop, DataMgrs::ItemData->GetName(item));
    }
    Manager<CConnect>()->SedMessage(184, 1, PacketWriter().Write<uint8_t>(slot));
    QZ::PlaySEB("wav0150");
}

void CUpgradeAbilityManage::RevAbilityValue(PacketReader& in) {
    while (in.Left() >= 2) {
        const auto kind = in.Read<uint8_t>();
        // Both bytes are read before the kind is tested, so an unknown kind does not shift the
        // pairs behind it.
        const auto level = in.Read<uint8_t>();
        if (IsAbility(kind)) m_levels[kind - 1] = level;
    }
}

void CUpgradeAbilityManage::RevMsg(PacketReader& in) {
    const auto kind = in.Read<uint8_t>();
    // This only tells of the rise; the stored level is left to RevAbilityValue.
    if (IsAbility(kind)) Tell(kNames[kind - 1] + gString::STR(kRisesTo) + std::to_string(in.Read<uint8_t>()));
}
