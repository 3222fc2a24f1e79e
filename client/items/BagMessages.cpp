// What the server tells about the bag.
#include "client/actions/CFollowNpc.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/types/gItemConst.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/guide/CMissionGuideManager.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/items/CBankThing.h"
#include "client/items/CThingManage.h"
#include "client/items/ChosenThing.h"
#include "client/items/TEquip.h"
#include "client/items/ThingRecords.h"

using gString::STR;

using gGameSysConst::MaxThingGrid;

namespace CThingManage {

namespace {

// The values of the place byte in the damage messages. For a value not listed, Place returns null.
enum Where { InBag = 1, Worn = 2, WornByPet = 3, InBank = 7 };

struct BagRecord {
    uint8_t slot;
    uint16_t id;
    uint8_t quantity;
    ThingState state;
};

BagRecord ReadBagRecord(PacketReader& in) {
    // Braces evaluate their parts from left to right, so the fields are read in the order of the
    // message. Arguments in parentheses would not promise that.
    return {in.Read<uint8_t>(), in.Read<uint16_t>(), in.Read<uint8_t>(), ReadThingState(in)};
}

// A slot of the bag that a message names.
uint8_t Checked(uint8_t slot) {
    // Slot 0 is refused too. The callers check before they change the bag, so a bad number throws
    // and leaves it as it was.
    if (slot < 1 || slot > MaxThingGrid) throw std::out_of_range(Format("the bag has no slot {0}", slot));
    return slot;
}

Ref<CBaseThing> Place(const Cplayer& player, int where, int slot, int pet) {
    switch (where) {
        case InBag:
            return player.Thing.at(slot);
        case Worn:
            return player.Equip.at(slot);
        case WornByPet:
            // The pet number matters in this case alone. An empty place in the line gives null,
            // while a number outside a list throws.
            return player.aryFollowNpc.at(pet) ? player.aryFollowNpc[pet]->Equips.at(slot) : nullptr;
        case InBank:
            return player.BankThing.at(slot);
    }
    return nullptr;
}

// False for null, for an empty slot and for things that can be piled, so the damage messages pass
// over those.
bool IsSingle(Ref<CBaseThing> thing) {
    return thing && thing->ID() && !DataMgrs::ItemData->GetCanOverlap(thing->ID());
}

std::string DestroyQuestion(int notice, const COneItemData& item, int quantity) {
    constexpr int kPieces = 1500088, kGoneForGood = 78727, kGivesCrystals = 1400414, kAreYouSure = 80663;
    constexpr int kLeads[] = {1100035, 72141, 78728};
    const std::string red = "[FF0000FF]", what = red + item.Name.Str() + " " + std::to_string(quantity);
    // Notices 1 to 3 have a lead of their own: 2 takes the second one and a line break, 3 the
    // third without a break. Any other notice starts with the thing itself.
    std::string text = notice >= 1 && notice <= 3
                           ? STR(kLeads[notice - 1]) + (notice < 3 ? "\n" : "") + what + STR(kPieces) + red
                           : what + GBig5Fun::ToStringSimplified("個\n");
    text += STR(kGoneForGood);
    // The crystals are mentioned when the item yields more than none.
    if (item.PurplePoint) text += STR(kGivesCrystals, item.PurplePoint) + "\n";
    return text + STR(kAreYouSure);
}

}  // namespace

void RevPlayerThing(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const auto read = [](PacketReader& rest, bool isOld) {
        BagRecord record = ReadBagRecord(rest);
        record.state.SaddleBeatLv = rest.Read<uint8_t>();
        // The older form of the record lacks this field; reading it there would shift everything
        // after it.
        if (!isOld) record.state.EnhanceLv = rest.Read<uint16_t>();
        return record;
    };
    const auto records = ReadRecords(in, 32, read, [](const BagRecord& one) { return !ThingAt(one.slot); });
    // Starts zeroed, so a slot that the list doesn't name ends up with id 0 and is emptied below.
    // If a slot is named twice, the later record counts.
    std::array<BagRecord, MaxThingGrid + 1> bySlot{};
    for (const BagRecord& record : records)
        if (record.slot) bySlot[Checked(record.slot)] = record;  // a garbled list leaves the bag as it was
    for (int slot = 1; slot <= MaxThingGrid; ++slot) {
        CThing& thing = *player->Thing[slot];
        // Copies the ThingUse part before Refill. It is put back if the slot still holds the same
        // id, so a fresh list doesn't disturb it; another thing doesn't inherit it. The ids must
        // be compared before Refill replaces the old one.
        const ThingUse use = thing;
        const bool stays = thing.ID() == bySlot[slot].id;
        thing.Refill(bySlot[slot].id, bySlot[slot].quantity, bySlot[slot].state);
        if (stays) static_cast<ThingUse&>(thing) = use;
    }
    Manager<CMissionGuideManager>()->OnCompleteRecvOne(E_PlayerInfoGot::Things);
}

void RevGetItem(PacketReader& in) {
    constexpr int kGot = 40049, kPiecesOf = 40050;
    const auto player = QZ::InGamePlayer();
    if (Manager<GameRoot>()->InLoginScene()) return;
    const auto id = in.Read<uint16_t>(), quantity = in.Read<uint16_t>();
    ThingState state = ReadThingState(in);
    const bool announce = in.Read<bool>();
    state.SaddleBeatLv = in.Read<uint8_t>();
    // One byte here, but two in the full list, so the two readers can't be shared as they are.
    state.EnhanceLv = in.Read<uint8_t>();
    player->AddItem(id, quantity, state);
    // The item has been added by now; the flag decides about the text and the sound.
    if (!announce) return;
    const CItemDataManager& items = *DataMgrs::ItemData;
    std::string name = items.GetName(id);
    // Ordinary equipment is named with its level, such as "+3"; special equipment and shop weapons
    // are not.
    if (items.IsEquipItemId(id) && items.GetFitType(id) != gItemFitType::EquipSpecial &&
        !items.IsShopWeapon(id))
        name += "+" + std::to_string(state.BeatLv);
    Tell(Format("{0:G}{1:D}{2:G}{3:G}", STR(kGot), quantity, STR(kPiecesOf), name));
    Coins();
}

void RevAddItemIdx(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    auto [slot, id, quantity, state] = ReadBagRecord(in);
    const bool sound = in.Read<bool>();
    state.SaddleBeatLv = in.Read<uint8_t>();
    state.EnhanceLv = in.Read<uint8_t>();
    // Slot 0 means that the message names none and is passed on as 0; any other number must be a
    // slot of the bag.
    player->AddItem(id, quantity, state, slot ? Checked(slot) : 0);
    if (sound) Coins();
}

void RevDelItem(PacketReader& in) {
    const auto id = in.Read<uint16_t>();
    // The quantity comes in one byte or two, and what is left of the message tells which.
    const int quantity = in.Left() == 1 ? in.Read<uint8_t>() : in.Read<uint16_t>();
    QZ::InGamePlayer()->DelItem(id, quantity);
}

void RevDelItemIdx(PacketReader& in) {
    const auto slot = in.Read<uint8_t>(), quantity = in.Read<uint8_t>();
    QZ::InGamePlayer()->DelItemIdx(Checked(slot), quantity);
}

void RevMoveItem(PacketReader& in) {
    const auto source = in.Read<uint8_t>(), quantity = in.Read<uint8_t>(), destination = in.Read<uint8_t>();
    QZ::InGamePlayer()->MoveItem(Checked(source), quantity, Checked(destination));
}

void RevSomeThingDamage(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const auto where = in.Read<uint8_t>(), slot = in.Read<uint8_t>();
    // Limited before it is narrowed to a byte: -5 becomes 0, and 300 becomes kBroken instead of
    // wrapping to 44.
    const int damage = std::clamp(in.Read<int32_t>(), 0, int{CBaseThing::kBroken});
    // The pet byte is read for every place, and after the other fields, as the message has it.
    const auto thing = Place(*player, where, slot, in.Read<uint8_t>());
    if (!IsSingle(thing)) return;
    thing->Damage = static_cast<uint8_t>(damage);
    thing->KeepAll();  // a tool that wears is the answer to its use
}

void RevDamageSomeThing(PacketReader& in) {
    constexpr int kInYourBag = 72256, kIsUsedUp = 1200077;
    if (in.Read<uint8_t>() != InBag) return;
    const auto slot = in.Read<uint8_t>();
    const auto thing = ThingAt(slot);
    if (!IsSingle(thing)) return;
    // Told before the removal, while the thing still has its name.
    if (CItemDataManager::IsMagicMap(thing->ID())) Tell(STR(kInYourBag) + thing->Name() + STR(kIsUsedUp));
    QZ::InGamePlayer()->DelItemIdx(slot, thing->Quant());
}

void RevSellItemMsg(PacketReader& in) {
    constexpr int kSold = 1400311;
    const auto player = QZ::InGamePlayer();
    const int gold = in.Read<int32_t>();
    const auto slot = Checked(in.Read<uint8_t>()), quantity = in.Read<uint8_t>();
    // The name is taken first, because the slot may be empty after DelItemIdx.
    const std::string name = ThingAt(slot)->Name();
    player->DelItemIdx(slot, quantity);
    player->AddGold(gold);
    Coins();
    Tell(kSold, name, quantity, gold);
}

void ThrowSpecItemCheck(PacketReader& in) {
    const auto notice = in.Read<uint8_t>(), slot = in.Read<uint8_t>();
    const auto id = in.Read<uint16_t>();
    // The question is dropped if the slot no longer holds the thing that the message is about.
    if (!id || IdAt(slot) != id) return;
    Form<CUI_PopInfo>()->PopInfoClose();
    const auto thing = ThingAt(slot);
    // A function rather than a finished text, so the quantity is read when the question is
    // written, not when the message arrives.
    const auto text = [=] {
        return DestroyQuestion(notice, DataMgrs::ItemData->GetOneItem(id), thing->Quant());
    };
    AskAboutPile(thing, text, Callback::Do(thing.Get(), [slot] { SedDestroyThing(slot); }));
}

void KeepAll() {
    // The loop has no limit of its own: it ends at the first slot for which ThingAt gives null.
    for (int slot = 1; const auto thing = ThingAt(slot); ++slot) thing->KeepAll();
}

}  // namespace CThingManage
