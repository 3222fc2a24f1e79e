/*
 * Carries a pet through its change into another NPC, from an item's use or a server event to the
 * new figure. UseTranPetItem marks the item's slot and sends the use; the answer comes through
 * RevServerPacket, sets m_pet and m_newNpc and opens the form. Request then asks for bonuses or
 * for the change itself, and a later packet leads to ChangeFightingPet, which writes the result
 * into the pet. ClearUseItemData resets the shared state, so it has to run before a new attempt is
 * stored.
 */
#include "client/growth/CPetCareerManager.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/RoleTables.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/cutscene/CMovieObjDataManager.h"
#include "client/growth/CPotentialEnergyManager.h"
#include "client/growth/CUI_PetCareerForm.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/items/TEquip.h"
#include "client/map/CMap.h"
#include "engine/core/Text.h"
#include "engine/text/Label.h"

static const TypeName<CPetCareerManager> kName;

using Refusal::kSilently;

namespace {

constexpr int kLeastLevel = 100;
// One skipped byte, 10 for the five attributes, 5 for level and experience, 3 single bytes and two
// 2-byte values make 23. The other 15 are three skills of 5 bytes each, so the number has to
// follow the size of Skills.
constexpr size_t kUpdateSize = 38;  // of what follows the NPCs
constexpr int kNotForThisPet = 1500037, kLevelTooLow = 40106, kWearsSomething = 1300523,
              kNotFighting = 1400651, kChanged = 1400656;

enum Column { kOldNpc, kCareerNpc, kCutscene = 4 };  // of gRoleConst::PetArray
enum Result : uint8_t { kGrowthPet = 1, kHasEquipment, kNoGrowPet };

// Null when nobody is in the game as well as when no pet fights, so callers need only one test.
Ref<CFollowNpc> FightingPet() {
    const auto me = QZ::InGamePlayer();
    return me ? me->m_cGoFightNpc : nullptr;
}

}  // namespace

void CPetCareerManager::OnCreate() {
    m_use.onEnd = Callback::To(this, &CPetCareerManager::ReleaseUnlessPreviewed);
}

// RevServerPacket ends m_use after RevNews, so m_newNpc already tells whether the answer led to a
// preview. If it did, the slot stays marked until the change is over.
void CPetCareerManager::ReleaseUnlessPreviewed() {
    if (!m_newNpc) m_mark.Release();
}

void CPetCareerManager::ClearUseItemData() {
    m_request.End();
    m_mark.Release();
    m_item = {};
    m_pet = {};
    m_PetUp = {};
    m_newNpc = m_quantity = m_useType = 0;
    m_isUseItem = false;
}

// --- Items

void CPetCareerManager::UseTranPetItem(const ItemUse& use) {
    const auto pet = use.pet;
    // Without a pet the place is 0, which the check refuses, as places start at 1. Its own texts
    // come before the general ones below.
    if (use.item.SpecialAbility == kNoGrowItem &&
        !CheckNoGrowNpcCondition(use.slot, pet ? pet->m_byIndex : 0))
        return;
    if (!pet || pet->ID != use.item.AssignId) return Tell(kNotForThisPet);
    if (pet->TrueLv() < use.item.NeedLV) return Tell(kLevelTooLow, use.item.NeedLV);
    // Comes after the test for null because only the pet that fights may change, and a missing one
    // would compare equal to no fighting pet.
    if (Refuse({{pet != use.player.m_cGoFightNpc, kNotFighting}, {m_use.Waiting(), kSilently}})) return;
    Form<CUI_PetCareerForm>()->Disappear();  // with the change that it was about
    if (!m_mark.Take(use.slot)) return;
    // Kept beyond this request: Request sends slot, quantity and use type once more when the
    // change is made for good.
    m_item = ChosenThing(use.slot);
    m_quantity = use.quantity;
    m_useType = use.useType;
    // If nothing went out, no answer will come to free the slot, so it is freed here.
    if (!m_use.Send(23, 139, PacketWriter().Write<uint8_t>(use.slot, m_quantity, pet->m_byIndex, m_useType)))
        m_mark.Release();
}

// Runs twice for one item: before the use is sent, and again in RevUseItem, since a fight may have
// begun or the pet may have changed in between.
bool CPetCareerManager::CheckNoGrowNpcCondition(int slot, int place) const {
    const auto me = QZ::InGamePlayer();
    if (!me) return false;
    const COneItemData& item = DataMgrs::ItemData->GetOneItem(CThingManage::IdAt(slot));
    const ChosenPet chosen(place);
    const auto pet = chosen.Pet();
    // The conditions of one list are all evaluated before Refuse looks at them. Those that go
    // through the pet therefore stand in a second call, reached only when the first has found that
    // there is a pet.
    if (Refuse({{me->War_Style() != E_WarType::War_None, Texts::kInFight},
                {!CThingManage::ThingAt(slot), kNotForThisPet},
                {!CThingManage::ThingIsIdle(slot) || item.SpecialAbility != kNoGrowItem, kSilently},
                {place < 1 || place >= std::ssize(me->aryFollowNpc), kNotForThisPet},
                {!pet || !DataMgrs::NpcData->FindOne(item.PresentID).ID, kSilently}}) ||
        Refuse({{pet == me->DeliverFNpc, kSilently},
                {pet->ID != item.AssignId || DataMgrs::NpcData->GetGrowKey(pet->ID), kNotForThisPet}}))
        return false;
    // A pet of level 99 is told of the level even if it wears something; from 100 on only the
    // equipment can still stop it.
    if (pet->TrueLv() >= kLeastLevel) return !Refuse({{chosen.WearsSomething(), kWearsSomething}});
    Tell(kLevelTooLow, kLeastLevel);
    return false;
}

// --- The preview

void CPetCareerManager::RevServerPacket(PacketReader& in) {
    const auto what = in.Read<uint8_t>();
    // Bonuses answer Request and not the use of an item, so this returns before m_use is ended.
    if (what == 1) {
        for (uint8_t& bonus : m_PetUp) bonus = in.Read<uint8_t>();
        return;
    }
    RevNews(what, in);
    m_use.End();
}

void CPetCareerManager::RevNews(uint8_t what, PacketReader& in) {
    // Text 0 frees the item without a word, as kind 10 does. The level is passed with each text,
    // though it matters only to one that has a place for it.
    const auto refused = [this](int text) {
        if (text) Tell(text, kLeastLevel);
        m_mark.Release();
    };
    switch (what) {
        case 2:
            return RevEveData(in);
        case 3:
            return UpdataNpc(in);
        case 5:
            return RevUseItem(in);
        case 6:
            return refused(kNotForThisPet);
        case 7:
            return refused(kLevelTooLow);
        case 8:
            return refused(kWearsSomething);
        case 9:
            return UpdataNoGrowNpc(in);
        case 10:
            return refused(0);
    }
}

void CPetCareerManager::RevEveData(PacketReader& in) {
    const auto pet = FightingPet();
    if (!pet) return;
    const auto result = in.Read<uint8_t>();
    if (result == kHasEquipment) Tell(kWearsSomething);
    if (result != kGrowthPet) return;
    CMap::StayHere();  // a door on the way would close it
    // Has to come before m_pet is set, since it empties that too. It also frees the item of an
    // earlier attempt and clears m_isUseItem, by which Request knows the way through an event.
    ClearUseItemData();
    m_pet = ChosenPet(pet->m_byIndex);
    Preview(GrowthCareer());
}

void CPetCareerManager::RevUseItem(PacketReader& in) {
    const ChosenPet pet(in.Read<uint8_t>());
    const auto result = in.Read<uint8_t>();
    if (!pet) return;
    if (result == kHasEquipment) {
        Tell(kWearsSomething);
        m_mark.Release();
    }
    if (result != kGrowthPet && result != kNoGrowPet) return;
    m_isUseItem = true;
    // Stored before the preview, because GrowthCareer and IsStillPossible both read m_pet.
    m_pet = pet;
    if (result == kGrowthPet) return Preview(GrowthCareer());
    const bool suits = CheckNoGrowNpcCondition(m_item.Slot(), pet.Place());
    // PresentID is the NPC that the item turns the pet into. With 0 the form stays hidden and
    // m_newNpc is empty, so the end of m_use frees the item.
    Preview(suits ? DataMgrs::ItemData->GetOneItem(m_item.ID()).PresentID : 0);
}

// 0 means that there is nothing to preview: the pet is gone or is below level 100.
uint16_t CPetCareerManager::GrowthCareer() const {
    const auto pet = Pet();
    if (!pet || pet->TrueLv() < kLeastLevel) return 0;
    return CNpcDataManager::OldNpcToNewNpc(static_cast<uint16_t>(pet->ID));
}

void CPetCareerManager::Preview(uint16_t newNpc) {
    // Both values are set before the form shows, as it reads them from here. The bonuses start
    // from zero so that those of an earlier preview don't appear with this pet.
    m_newNpc = newNpc;
    m_PetUp = {};
    Form<CUI_PetCareerForm>()->SetVisible(newNpc && IsStillPossible());
}

// Each way has a pair of kinds: one for new bonuses, the next for the change itself.
void CPetCareerManager::Request(bool forGood) {
    if (!IsStillPossible()) return;
    const int ability = DataMgrs::ItemData->GetSpec(m_item.ID());
    // For example, the item for other pets gives 5 for bonuses and 5 + 1 = 6 for the change. An
    // item with neither ability gives 0, and nothing is sent.
    const int kind = !m_isUseItem ? 1 : ability == kGrowthItem ? 3 : ability == kNoGrowItem ? 5 : 0;
    if (!kind) return;
    if (!m_isUseItem && Pet() != FightingPet()) return Tell(kNotFighting);  // the request names no pet
    PacketWriter out = PacketWriter().Write<uint8_t>(kind + forGood);
    if (m_isUseItem) out.Write<uint8_t>(m_pet.Place());
    // A growth item thus sends 3 and the place for bonuses, but 4, place, slot, quantity and use
    // type for the change.
    if (m_isUseItem && forGood) out.Write<uint8_t>(m_item.Slot(), m_quantity, m_useType);
    m_request.Send(23, 123, out);
}

// --- The result

void CPetCareerManager::UpdataNpc(PacketReader& in) {
    in.Skip(4);
    const auto career = in.Read<int32_t>();
    const auto& table = gRoleConst::PetArray;
    // The packet names only the new NPC. The table is searched backwards for the old one, which
    // ChangeFightingPet compares with the pet that fights now.
    const auto row = std::ranges::find_if(table, [&](const auto& one) { return one[kCareerNpc] == career; });
    if (row == table.end() || !ChangeFightingPet(in, (*row)[kOldNpc], career, true)) return;
    if (const int cutscene = (*row)[kCutscene])
        Manager<CMovieObjDataManager>()->CallPlayMovie(std::to_string(cutscene), E_MovieState::DebugPlaying);
}

void CPetCareerManager::UpdataNoGrowNpc(PacketReader& in) {
    in.Skip(4);
    const auto oldNpc = in.Read<uint16_t>();
    const auto newNpc = in.Read<uint16_t>();
    if (ChangeFightingPet(in, oldNpc, newNpc, false)) Tell(kChanged);
}

// Returns false with the pet untouched: every test stands before the first write. The fields must
// be read in exactly this order, whether they are used at once or later.
bool CPetCareerManager::ChangeFightingPet(PacketReader& in, int oldNpc, int newNpc, bool redrawsWeapon) {
    const auto pet = FightingPet();
    if (!pet || !oldNpc || pet->ID != oldNpc) return false;
    if (in.Left() < kUpdateSize || !DataMgrs::NpcData->FindOne(newNpc).ID) {
        Log::Warning("pets", "the change into NPC {} is cut, or there is no such one", newNpc);
        return false;
    }
    const GivenName name = pet->Name;
    // Compared before the look changes, while the old NPC's name is still the measure. A pet
    // called just like its kind counts as unnamed and takes the name of the new kind.
    const bool wasNamed = Trim(name.Typed()) != Trim(StripMarks(DataMgrs::NpcData->GetName(oldNpc)));

    in.Skip(1);
    for (uint16_t* value : {&pet->Stg, &pet->Con, &pet->Int, &pet->Wis, &pet->Agi})
        *value = in.Read<uint16_t>();
    pet->Lv = in.Read<uint8_t>();
    pet->Exp = in.Read<int32_t>();
    // The first entry of Skills isn't in the packet and keeps its value.
    for (size_t i = 1; i < pet->Skills.size(); ++i) {
        pet->Skills[i].Lv = in.Read<uint8_t>();
        pet->Skills[i].Exp = in.Read<int32_t>();
    }
    pet->Faith = in.Read<uint8_t>();
    pet->Degree = in.Read<uint8_t>();
    pet->PotentialEnergy = std::min<uint8_t>(in.Read<uint8_t>(), CPotentialEnergyManager::C_MaxFireNum);
    const auto item = in.Read<uint16_t>();

    const auto me = QZ::InGamePlayer();
    // The pet leaves the fight while its look changes and returns below under the ID it has by
    // then. The local reference was taken earlier, so it doesn't depend on the player's field.
    me->DelGoFightNpc();
    pet->SetLook(newNpc, in.Read<uint16_t>());
    pet->Element = DataMgrs::NpcData->FindOne(newNpc).Element;
    // A name given by the player is put back after the new look. Otherwise the server is told the
    // name that the pet has now.
    if (wasNamed) {
        pet->SetName(name);
    } else {
        const PacketText newName = GTransWordsFunc::ToLocalStr(pet->Name.Typed(), true);
        Manager<CConnect>()->SedMessage(15, 6,
                                        PacketWriter().Write<uint8_t>(pet->m_byIndex).WriteBytes(newName));
    }
    // The new item takes over the state of what the hand holds; 0 means that none came with the
    // change.
    if (item) pet->FitEquip_FNpc(item, ThingState(*pet->Equips[gRoleConst::Equip_Hand]), redrawsWeapon);
    // Comes after attributes, skills, element and equipment, so that it reckons with the new ones.
    pet->SetFNpcCalParam();
    if (pet == me->FHorse) pet->SetVisible(true);  // the rider gets the new figure under him
    me->SetGoFightNpc(pet->ID);
    me->TellInfoChange();
    Form<CUI_PetCareerForm>()->Disappear();
    return true;
}
