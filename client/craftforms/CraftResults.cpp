/*
 * Applies the server's answers about crafting to the items themselves and tells the player how it
 * went. New levels, points and spars are swapped in with std::exchange, and the old value then
 * decides which text and sound follow. The item is changed before any form is consulted. Fields
 * must be read in the order of the message, which differs between the handlers.
 */
#include "client/craftforms/CraftResults.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/net/PacketReader.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/craftforms/CUI_ConfuseStoneForm.h"
#include "client/craftforms/CUI_EquipStrong.h"
#include "client/items/CThingManage.h"
#include "client/items/TEquip.h"

using gString::STR;

namespace {

constexpr int kFailed = 72219, kForged = 72220, kNotBetter = 72242, kLevelUp = 1700031, kNoPoints = 1700032,
              kSparTaken = 1300001;
constexpr const char *kSuccessSound = "SEB0300", *kFailureSound = "wav1607";

void Announce(const CThing& thing, int text, const char* sound) {
    Tell("[" + thing.Name() + "]" + STR(text));
    QZ::PlaySEB(sound);
}

void AnnounceConfusion(int level, uint16_t sparBefore) {
    // An equal level is no gain: if the old spar yields 2, a 2 brings just the text, while a 3
    // brings the sound and lets the level be read.
    if (level <= CItemDataManager::IsConfuseStoneID(sparBefore)) return Tell(kNotBetter);
    QZ::PlaySEB(kSuccessSound);
    Form<CUI_ConfuseStoneForm>()->LetLevelBeRead();
}

}  // namespace

void CSmithingManager::RevReinForceSuccess(PacketReader& in) {
    CThing& thing = CraftForm::NamedThing(in.Read<uint8_t>());
    const auto before = std::exchange(thing.BeatLv, in.Read<uint8_t>());
    // The item already holds the new level here, even a lower one. From 12 to 13 counts as forged,
    // from 12 to 12 or 11 as failed.
    thing.BeatLv > before ? Announce(thing, kForged, kSuccessSound) : Announce(thing, kFailed, kFailureSound);
}

void CSmithingManager::RevEnhaceSuccess(PacketReader& in) {
    using gGameRuleFunc::GetEnhanceLevel;
    CThing& thing = CraftForm::NamedThing(in.Read<uint8_t>());
    const auto before = std::exchange(thing.EnhanceLv, in.Read<uint16_t>());
    CraftForm::CloseItemBox();
    if (thing.EnhanceLv <= before) return Announce(thing, kNoPoints, kFailureSound);
    // Points that grow within the same level are stored without a word; the player hears of it
    // when they reach another level.
    if (GetEnhanceLevel(thing.EnhanceLv) == GetEnhanceLevel(before)) return;
    Announce(thing, kLevelUp, kSuccessSound);
    Form<CUI_EquipStrong>()->ShowEnhanceLight();
}

void CSmithingManager::RevFail(PacketReader&) { Tell(kFailed); }

void CConfuseStoneManager::RevResult(PacketReader& in) {
    // The level comes before the slot here, the other way round than in the smithing messages.
    const auto level = in.Read<uint8_t>();
    CThing& thing = CraftForm::NamedThing(in.Read<uint8_t>());
    const auto before = std::exchange(thing.MagicSparId, in.Read<uint16_t>());
    const auto form = Form<CUI_ConfuseStoneForm>();
    // The spar is stored by now, so leaving here skips just the announcement and the refresh.
    if (!form->WorksOn(thing)) return;
    AnnounceConfusion(level, before);
    form->ShowItemInfo();
}

void CConfuseStoneManager::ResultOnEquipedEquipment(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    // Declarators are evaluated from left to right, so the bytes are taken as level, place and
    // owner.
    const auto level = in.Read<uint8_t>(), place = in.Read<uint8_t>(), owner = in.Read<uint8_t>();
    const auto pet = owner ? player->GetFollowNpc(owner) : nullptr;
    // Owner 0 is the player. Another owner whose pet isn't found gives no piece, rather than
    // falling back to the player's equipment.
    const auto piece = owner && !pet ? nullptr : (pet ? pet->Equips : player->Equip).at(place);
    uint16_t before = 0;  // also when the pet has left meanwhile, or has taken it off
    if (piece && piece->ID()) before = std::exchange(piece->MagicSparId, in.Read<uint16_t>());
    AnnounceConfusion(level, before);
    Form<CUI_ConfuseStoneForm>()->ShowItemInfo();
}

// Behind its first byte it is a message about wear, whose slot is that of the item.
void CDismantleManager::RevDismantle(PacketReader& in) {
    in.Skip(1);
    // The copy keeps its place at the start of the wear message while the original reads on to the
    // slot.
    PacketReader wear = in;
    in.Skip(1);
    CThing& thing = CraftForm::NamedThing(in.Read<uint8_t>());
    Tell(thing.Name() + STR(kSparTaken));
    CThingManage::RevSomeThingDamage(wear);
    thing.MagicSparId = 0;
}
