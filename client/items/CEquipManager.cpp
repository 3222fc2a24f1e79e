/*
 * Checks and sends the wish to put equipment on or take it off, for the player and his pets, and
 * carries out what the server answers. SedFitEquip and SedUnFitEquip change nothing worn: they
 * refuse with a text or pass to Request, which keeps the present attributes for comparison and
 * sends. The Rev functions then move the pieces between bag and body, set their damage, and
 * refresh the figure, the fight and the item images. A wearer of 0 is the player, any other number
 * is resolved to one of his pets.
 */
#include "client/items/CEquipManager.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/rules/RoleTables.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/fight/CFightManager.h"
#include "client/fightui/CFightUI.h"
#include "client/items/CThingManage.h"
#include "client/items/PublicItems.h"
#include "client/items/SlotLock.h"
#include "client/items/TEquip.h"
#include "client/items/ThingRecords.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "client/map/CMap.h"

using namespace gRoleConst;
using gString::STR;

namespace CEquipManager {

namespace {

constexpr int kNotThisFighter = 20591, kGathers = 90342, kLevelTooLow = 80502, kNotForHim = 80501,
              kMercenary = 72198, kPetOnSale = 90053, kNotForPets = 40299, kHasBroken = 20360;
using Refusal::kSilently;
constexpr int kPlayersOnly = 0x40;  // a bit of Restrict
constexpr int kWind = 4;

// Who may wear an item, by its field Gender; 4 to 7 are the four bodies.
enum Wearers {
    Males = 1,
    Females,
    Players,
    Boy,
    Girl,
    Man,
    Woman,
    Pets,
    HumanPets,
    Humans,
    Beasts,
    OfWind,
    BeastPets,
    NotReborn,
    Reborn
};

bool SuitsPlayer(const Cplayer& player, int gender) {
    const int sex = player.OwnSex();
    switch (gender) {
        case Males:
            return sex == Role_Boy || sex == Role_Man;
        case Females:
            return sex == Role_Girl || sex == Role_Woman;
        case Boy:
        case Girl:
        case Man:
        case Woman:
            // Both enums must list the four bodies in the same order: Girl is 5, so 5 - 4 makes it
            // the one after Role_Boy.
            return sex == gender - Boy + Role_Boy;
        case Pets:
        case HumanPets:
        case BeastPets:
            return false;
        case OfWind:
            return player.Element == kWind;
        case NotReborn:
            return player.Degree == 0;
        case Reborn:
            return player.Degree != 0;
        default:
            // Values without a case, such as 0, Players and Humans, put no limit on a player.
            // SuitsPet does the opposite and refuses what it doesn't list.
            return true;
    }
}

bool SuitsPet(const CFollowNpc& pet, const COneItemData& item) {
    constexpr uint16_t kBrooches[] = {25847, 25706};
    const int npcKind = DataMgrs::NpcData->GetNpcKind(pet.ID);
    // For a pet whose kind isn't 0, a saddle fits whatever its Gender says, so this comes before
    // the switch.
    if (npcKind != 0 && CItemDataManager::IsSaddle(item.ID)) return true;
    switch (item.Gender) {
        case 0:
        case Pets:
            return true;
        case HumanPets:
        case Humans:
            // The two brooches suit a pet of any kind, even though their field may ask for a human
            // one.
            return npcKind == 0 || std::ranges::count(kBrooches, item.ID);
        case Beasts:
        case BeastPets:
            return npcKind == 1;
        case OfWind:
            return pet.Element == kWind;
        case NotReborn:
            return pet.Degree == 0;
        case Reborn:
            return pet.Degree != 0;
        default:
            return false;
    }
}

bool IsBoundTo(const CFollowNpc& pet, const COneItemData& item) {
    if (pet.ID == item.AssignId) return true;
    // For a public item the table has the last word, and the abilities below aren't looked at.
    if (CheckIsPublicEquip(item.ID)) return CheckPublicEquipToFNpc(item.ID, pet.ID);
    return (item.SpecialAbility == 149 || item.SpecialAbility == 157) &&
           item.AssignId == DataMgrs::NpcData->NewNpcToOldNpc(static_cast<uint16_t>(pet.ID));
}

// The text that tells why it can't be worn; 0 when it can.
int WhyNot(const Cplayer& player, const COneItemData& item) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    // While the player gathers, vacuum cleaners are the one kind that passes this line; they still
    // have to meet the conditions below.
    if (player.m_bisAutoGather && !items.IsVacuumCleaner(item.ID)) return kGathers;
    if (player.Lv() < item.NeedLV) return kLevelTooLow;
    // An item with an AssignId is bound to a pet, so no player can wear it.
    if (!SuitsPlayer(player, item.Gender) || item.AssignId) return kNotForHim;
    return items.IsEquipItemId(item.ID) ? 0 : kSilently;
}

int WhyNot(const CFollowNpc& pet, const COneItemData& item) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    // A bound item is judged by its binding alone, without regard to level, mercenary or Gender.
    // The conditions after this block hold for bound and unbound items alike.
    if (item.AssignId) {
        if (!IsBoundTo(pet, item)) return kNotForHim;
    } else {
        if (pet.Lv < item.NeedLV) return kLevelTooLow;
        if (DataMgrs::NpcData->IsMercenary(pet.ID)) return kMercenary;
        if (!SuitsPet(pet, item)) return kNotForHim;
    }
    const auto npc = static_cast<uint16_t>(pet.ID);
    // Concerns what goes into the hand: each of the two Elin groups takes weapons from its own
    // list and refuses the rest.
    if (item.FitType == Equip_Hand &&
        ((gGameRuleFunc::IsNpcElin(npc) && !items.IsNpcElinWeapon(item.ID)) ||
         (gGameRuleFunc::IsNewNpcElin(npc) && !items.IsNpcNewElinWeaPon(item.ID))))
        return kNotForHim;
    if (pet.isStall) return kPetOnSale;
    if (!items.IsEquipItemId(item.ID) || pet.CanGrow != E_FollowNpcType::None) return kSilently;
    // A Restrict of 0x41 has the bit and is refused; 0x01 hasn't, and the answer is 0, which lets
    // the item through.
    return item.Restrict & kPlayersOnly ? kNotForPets : 0;
}

// Place numbers come from messages and callers and are used as indexes into the worn items, so
// they pass here first.
bool IsWornPlace(int place) { return place >= 1 && place <= MaxEquip; }

// In a fight only he whose turn it is changes his equipment.
bool MayChange(const Cplayer& player, int wearer) {
    // Outside a fight the first test already allows it. Refuse comes last because it tells the
    // player the reason.
    return !player.IsFighter() || wearer == Form<CUI_ItemForm>()->FightInfoPlayer || !Refuse(kNotThisFighter);
}

// What equipment adds now is kept, so that the answer can tell what has changed.
void Request(const rAttr& before, uint8_t kind, const PacketText& fields, int fromSlot = 0) {
    Manager<CHumManage>()->TempAttr = before;
    if (const auto screen = CFightUI::Instance()) screen->SendEquip();
    // What was worn comes into the slot. In a fight the turn is over anyway.
    SendTaking({QZ::IsFighting() ? 0 : fromSlot}, 23, kind, fields);
}

void AfterChange(Cplayer& player, bool ofPet) {
    Manager<CFightManager>()->RefreshEquip(player.ID(), ofPet);
    UIHandle::DoUpdateThingsItemImage();
}

void AfterPlayersChange(Cplayer& player, bool hadCape) {
    if (const auto map = CMap::Current()) map->UpdateRoleFace();
    // Such a cape shows everybody around.
    if (player.IsEquipedShowBodyCape())
        Manager<CHumManage>()->AddOtherPlayersAllToScene();
    else if (hadCape)
        Manager<CHumManage>()->DestroyNoNeedOtherPlayer();
    AfterChange(player, /*ofPet=*/false);
}

// The level takes one byte here, but two in the list that RevFitEquip reads, so the two readers
// can't be exchanged.
ThingState ReadOnePiece(PacketReader& in) {
    ThingState state = ReadWornState(in);
    state.EnhanceLv = in.Read<uint8_t>();
    return state;
}

}  // namespace

bool CheckIsPublicEquip(int item) { return IsPublic(PublicEquipToFNpc, item); }
bool CheckPublicEquipToFNpc(int item, int npc) { return IsPublicFor(PublicEquipToFNpc, item, npc); }

void SedFitEquip(int bagSlot, int wearer) {
    const auto player = QZ::InGamePlayer();
    // MayChange may put up a text, so it is asked after the slot is known to hold something.
    if (!CThingManage::IdAt(bagSlot) || !MayChange(*player, wearer)) return;
    const COneItemData& item = DataMgrs::ItemData->GetOneItem(CThingManage::IdAt(bagSlot));
    if (wearer == 0) {
        if (!Refuse(WhyNot(*player, item)))
            Request(*player, 11, PacketWriter().Write<uint8_t>(bagSlot), bagSlot);
    } else if (const auto pet = MyPetAt(player->FindOrderFNpc(wearer)); pet && !Refuse(WhyNot(*pet, item))) {
        Request(*pet, 17, PacketWriter().Write<uint8_t>(pet->m_byIndex, bagSlot), bagSlot);
    }
}

void SedUnFitEquip(int wornPlace, int bagSlot, int wearer) {
    const auto player = QZ::InGamePlayer();
    if (!player || !IsWornPlace(wornPlace) || !MayChange(*player, wearer)) return;
    const auto pet = wearer ? MyPetAt(player->FindOrderFNpc(wearer)) : nullptr;
    if (wearer && !pet) return;
    const uint16_t item = (pet ? pet->Equips : player->Equip)[wornPlace]->ID();
    // Sought even when the caller names a slot, so a bag without room for the item refuses the
    // request either way.
    const uint8_t room = CThingManage::FindEmpty(item);
    // The whole list is worked out before Refuse sees it, so each line that uses the pet has to
    // test the pointer itself.
    if (Refuse({{!item, kSilently},
                {!pet && wornPlace == Equip_Spec && player->m_bisAutoGather, kGathers},
                {pet && pet->isStall, kPetOnSale},
                {pet && DataMgrs::NpcData->IsMercenary(pet->ID), kMercenary},
                {!room, Texts::kBagHasNoRoom}}))
        return;
    // 0 leaves the choice to the client, which takes the room found above.
    if (!bagSlot) bagSlot = room;
    pet ? Request(*pet, 18, PacketWriter().Write<uint8_t>(pet->m_byIndex, wornPlace, bagSlot))
        : Request(*player, 12, PacketWriter().Write<uint8_t>(wornPlace, bagSlot));
}

void RevFitEquip(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    using Piece = std::pair<uint16_t, ThingState>;
    const auto read = [](PacketReader& rest, bool isOld) {
        Piece piece{rest.Read<uint16_t>(), ReadWornState(rest)};
        // An old record ends before the level, so reading one there would eat into the next
        // record.
        if (!isOld) piece.second.EnhanceLv = rest.Read<uint16_t>();
        return piece;
    };
    const auto pieces = ReadRecords(
        in, 22, read, [](const Piece& piece) { return !DataMgrs::ItemData->IsEquipItemId(piece.first); });
    for (const auto& [id, state] : pieces) player->FitEquip(id, state, /*bShowAtt=*/false);
    // Once after all pieces, as each FitEquip alone would otherwise need its own refresh of the
    // body.
    if (!pieces.empty()) player->DoRefreshBodyOff();
}

void RevOneEquip(PacketReader& in) {
    // Read in a statement of its own: C++ doesn't fix the order in which arguments are evaluated,
    // and the number comes before the state in the message.
    const auto id = in.Read<uint16_t>();
    QZ::InGamePlayer()->FitEquip(id, ReadOnePiece(in), /*bShowAtt=*/false);
}

void RevItemIdxToEquip(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const auto slot = in.Read<uint8_t>(), slotForWorn = in.Read<uint8_t>();
    // Must be asked before the move, since afterwards the cape may lie in the bag and
    // AfterPlayersChange couldn't tell that it was worn.
    const bool hadCape = player->IsEquipedShowBodyCape();
    // When the move fails nothing has changed, and the refresh is spared.
    if (player->ItemIdxToEquip(slot, slotForWorn)) AfterPlayersChange(*player, hadCape);
}

void RevEquipToItem(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const auto place = in.Read<uint8_t>(), slot = in.Read<uint8_t>();
    const bool hadCape = player->IsEquipedShowBodyCape();
    if (!player->UnFitEquip(place, slot)) return;
    // The piece has already moved, so its number is now found in the bag slot and no longer at the
    // worn place.
    player->ShowFitEquipInfo(CThingManage::IdAt(slot), E_EquipState::TakeOff);
    AfterPlayersChange(*player, hadCape);
}

void RevDamageInfo(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const auto place = in.Read<uint8_t>(), damage = in.Read<uint8_t>();
    if (!IsWornPlace(place) || !player->Equip[place]->ID()) return;
    player->Equip[place]->Damage = damage;
    // The damage is stored in any case, and the text appears from 250 on: 249 passes silently.
    if (damage >= CBaseThing::kBroken) Tell(player->Equip[place]->Name() + STR(kHasBroken));
}

void RevOneEquipFNpc(PacketReader& in) {
    const auto pet = MyPetAt(in.Read<uint8_t>());
    const auto id = in.Read<uint16_t>();
    // The number is read even without a pet, and the state only for equipment that a pet can
    // receive; otherwise the rest of the message stays unread.
    if (pet && DataMgrs::ItemData->IsEquipItemId(id)) pet->FitEquip_FNpc(id, ReadOnePiece(in));
}

void RevItemIdxToEquipFNpc(PacketReader& in) {
    const auto pet = MyPetAt(in.Read<uint8_t>());
    const auto player = QZ::InGamePlayer();
    if (pet && player->ItemIdxToEquipFNpc(pet->m_byIndex, in.Read<uint8_t>()))
        AfterChange(*player, /*ofPet=*/true);
}

void RevEquipToItemFNpc(PacketReader& in) {
    const auto pet = MyPetAt(in.Read<uint8_t>());
    // Both are read before the pet is tested; declarators in one line are evaluated from left to
    // right, so place comes first.
    const auto place = in.Read<uint8_t>(), slot = in.Read<uint8_t>();
    const auto player = QZ::InGamePlayer();
    if (!pet || !player->UnFitEquipFNpc(pet->m_byIndex, place, slot)) return;
    pet->ShowFitEquipInfo(CThingManage::IdAt(slot), E_EquipState::TakeOff);
    AfterChange(*player, /*ofPet=*/true);
}

void RevFNpcFightDamage(PacketReader& in) {
    const auto pet = MyPetAt(in.Read<uint8_t>());
    const auto place = in.Read<uint8_t>(), damage = in.Read<uint8_t>();
    if (!pet || !IsWornPlace(place) || !pet->Equips[place]->ID()) return;
    pet->Equips[place]->Damage = damage;
    // Told outside a fight only, whereas RevDamageEquip tells during one.
    if (damage >= CBaseThing::kBroken && !QZ::IsFighting())
        Tell(pet->Name.Shown() + " " + pet->Equips[place]->Name() + STR(kHasBroken));
}

// It stays what the player has made of it, for it can be repaired.
void RevDamageEquip(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const auto owner = in.Read<uint8_t>();
    const auto id = in.Read<uint16_t>();
    const auto pet = MyPetAt(owner);
    // The message names the item and not its place, so the place follows from the kind of item.
    const int place = DataMgrs::ItemData->GetFitType(id);
    // An owner of 0 is the player himself; any other must be a pet that is found.
    if ((owner && !pet) || !IsWornPlace(place)) return;
    const TEquip& worn = *(pet ? pet->Equips : player->Equip)[place];
    if (QZ::IsFighting()) Tell((pet ? pet->Name.Shown() + " " : "") + worn.Name() + STR(kHasBroken));
    // If that very item is worn, its levels and the like are kept and just the damage becomes 250.
    // If another item or none is there, the broken one is put on with an otherwise blank state.
    ThingState broken = worn.ID() == id ? ThingState(worn) : ThingState();
    broken.Damage = CBaseThing::kBroken;
    pet ? pet->FitEquip_FNpc(id, broken) : player->FitEquip(id, broken, /*bShowAtt=*/false);
}

}  // namespace CEquipManager
