/*
 * Raises the potential of the player or of a pet with a material from the bag. Choose sets the
 * target and others fill in the material; UseMaterial tests both and sends the request. The level
 * itself changes only in RevPotentialEnergyResult, when the server answers.
 */
#include "client/growth/CPotentialEnergyManager.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThingManage.h"

static const TypeName<CPotentialEnergyManager> kName;

namespace {

constexpr int kChooseTarget = 1400284, kNoMaterial = 1400285, kAtTheTop = 1400287;
constexpr const char *C_SuccessSound = "SEB0300", *C_FailedSound = "wav0152";

// In the order in which they are looked for, the dearest last.
constexpr struct Material {
    // The level that the target must already have, and the text for one that is below it. Zeros
    // mean that the material suits every level.
    int item, leastLevel = 0, tooLow = 0;
} kMaterials[] = {{34269}, {34350}, {34476, 7, 1700019}, {34289, 10, 1400288}};

const Material* MaterialOf(int item) {
    const auto found = std::ranges::find(kMaterials, item, &Material::item);
    return found == std::end(kMaterials) ? nullptr : found;
}

}  // namespace

bool CPotentialEnergyManager::IsMaterial(int item) { return MaterialOf(item); }

uint8_t CPotentialEnergyManager::FindMaterial() {
    for (const Material& kind : kMaterials)
        if (const uint8_t slot = CThingManage::FindIDX(kind.item)) return slot;
    return 0;
}

void CPotentialEnergyManager::Choose(int target) {
    m_isPlayer = target == 0;
    m_pet = ChosenPet(target);
}

void CPotentialEnergyManager::Clear() {
    Choose(kNobody);
    material = {};
}

int CPotentialEnergyManager::Level() const {
    // A target that has gone gives 0, the same as one without potential, so NowNo has to tell them
    // apart.
    if (const auto pet = Pet()) return pet->PotentialEnergy;
    const auto player = QZ::InGamePlayer();
    return m_isPlayer && player ? player->PotentialEnergy : 0;
}

void CPotentialEnergyManager::UseMaterial() {
    const Material* kind = MaterialOf(material.ID());
    // The target is tested before the level because nobody has level 0. The last condition also
    // catches an unknown material, whose null would be read just below.
    if (Refuse({{NowNo() == kNobody, kChooseTarget},
                {Level() >= C_MaxFireNum, kAtTheTop},
                {!material || !kind, kNoMaterial}}))
        return;
    // Material 34289, for example, is refused at level 9 and accepted at 10 and 11; 12 has been
    // stopped above.
    if (Level() < kind->leastLevel) return Tell(kind->tooLow, kind->leastLevel);
    if (!CThingManage::CheckFree(material.Slot())) return;
    m_request.Send(23, 126, PacketWriter().Write<uint8_t>(material.Slot(), NowNo()));
}

void CPotentialEnergyManager::RevPotentialEnergyResult(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (in.Left() < 2) return;
    const auto target = in.Read<uint8_t>();
    const auto level = in.Read<uint8_t>();
    const auto pet = player->GetFollowNpc(target);
    // An answer for a pet that has left, or with a level above 12, is dropped before anything is
    // written.
    if ((target && !pet) || level > C_MaxFireNum) return;
    // Keeps the old level for the choice of sound: an equal or lower one sounds as a failure. The
    // level is stored for whichever target the answer names, but only the one chosen now is heard.
    const uint8_t before = std::exchange(target ? pet->PotentialEnergy : player->PotentialEnergy, level);
    if (target == NowNo()) QZ::PlaySEB(level > before ? C_SuccessSound : C_FailedSound);
}
