// What other players and their pets put on and take off, and whose bodies they have.
#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/Lookups.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/gRoleConst.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "client/fight/CFightManager.h"
#include "client/items/TEquip.h"

using namespace gRoleConst;
using gGameRuleFunc::CanShowThisPlayer, gGameRuleFunc::TakeItemColors;

namespace {

// Only these values of in.Kind() change anything in RevEquip_OtherPlayer; with another kind the
// equipment stays as it is and just the fight view is refreshed.
enum Change : uint8_t { TakeOff = 1, PutOn = 2, CapeLook = 29 };

// A shade shows nothing of what it wears.
void ShowWorn(COtherPlayer& player, uint8_t slot) {
    const auto figure = player.Role();
    if (!figure || figure->isShowHideBody()) return;
    figure->ClearEquip(slot);
    figure->SetEquip(player.Sex, player.Equip[slot]->ID());
}

// Stores the item first and draws last, because ShowWorn reads the id back from Equip. Item 0
// empties the slot: ID, Equip_Kind and OrgID all become 0. When one item replaces another, OrgID
// is kept.
void Wear(COtherPlayer& player, uint8_t slot, uint16_t item) {
    player.Equip[slot]->SetID(item);
    player.Equip[slot]->Equip_Kind = item ? slot : 0;
    if (!item) player.Equip[slot]->SetOrgID(0);
    ShowWorn(player, slot);
}

// Some items take the place of the clothes, whose colours come back when they are taken off.
void Uncover(const Cplayer& me, COtherPlayer& player, uint16_t item) {
    const uint16_t clothes = player.Equip[Equip_Body]->ID();
    // The clothes are still in Equip_Body while something else covers them, so their colours can
    // be taken from there again. Without clothes the palette stays as it is.
    if (clothes && me.IsChangeShow(item) == Equip_Body)
        TakeItemColors(player.Pallet, player.Sex, clothes, Equip_Body);
}

void PutOnItem(const Cplayer& me, COtherPlayer& player, uint8_t slot, uint16_t item) {
    // This has to come before Wear, which overwrites the id of the item that is being replaced.
    Uncover(me, player, player.Equip[slot]->ID());
    const uint16_t onTheBack = player.Equip[Equip_Spec]->ID();
    // An item that stands in for the clothes gives its colours to the body's part of the palette,
    // not to its own slot. Otherwise the item in Equip_Spec may be covering this very slot, and
    // then its colours stay: new clothes put on under a covering cape don't change what is seen.
    if (me.IsChangeShow(item) == Equip_Body)
        TakeItemColors(player.Pallet, player.Sex, item, Equip_Body);
    else
        TakeItemColors(player.Pallet, player.Sex, me.IsChangeShow(onTheBack) == slot ? onTheBack : item,
                       slot);
    Wear(player, slot, item);
}

}  // namespace

void CHumManage::RevEquip_OtherPlayer(PacketReader& in) {
    const auto player = FindOther(in.Read<int32_t>());
    const auto item = in.Read<uint16_t>();
    if (!player || !Items().IsEquipItemId(item)) return;
    const uint8_t slot = Items().GetFitType(item);
    // Taken before the change, since CanShowThisPlayer also looks at the cape; the same question
    // is asked again below and the two answers are compared.
    const bool wasShown = CanShowThisPlayer(player);
    if (in.Kind() == PutOn) {
        PutOnItem(*m_Player, *player, slot, item);
    } else if (in.Kind() == TakeOff) {
        // Uncover runs while Equip still holds the clothes, which Wear would remove if they were
        // the item taken off.
        Uncover(*m_Player, *player, item);
        Wear(*player, slot, 0);
    } else if (in.Kind() == CapeLook && slot == Equip_Spec) {
        // Only OrgID changes here; the worn ID stays, and ShowWorn isn't called.
        player->Equip[slot]->SetOrgID(item);
    }
    // Some capes decide whether their wearer is seen.
    if (CanShowThisPlayer(player) != wasShown) {
        player->DropFigure();
        AddOtherPlayersToScene(player);
    }
    Manager<CFightManager>()->RefreshEquip(player->ID(), /*isPet=*/false);
}

// Replaces the whole outfit: after the player's id the message is a row of item ids up to its end.
// An id that is no equipment is skipped and the reading goes on.
void CHumManage::RevEquipAll(PacketReader& in) {
    const auto player = FindOther(in.Read<int32_t>());
    if (!player) return;
    // Slots that the message doesn't name must end up empty, so all ids are cleared before the
    // listed ones are filled in.
    for (const auto& worn : player->Equip) worn->SetID(0);
    while (!in.AtEnd()) {
        const auto item = in.Read<uint16_t>();
        if (!Items().IsEquipItemId(item)) continue;
        const uint8_t slot = Items().GetFitType(item);
        player->Equip[slot]->SetID(item);
        player->Equip[slot]->Equip_Kind = slot;
        // As in PutOnItem, a cape that replaces the clothes colours the body's part of the
        // palette.
        const bool covers = slot == Equip_Spec && m_Player->IsChangeShow(item) == Equip_Body;
        TakeItemColors(player->Pallet, player->Sex, item, covers ? uint8_t{Equip_Body} : slot);
    }
    // Drawn once everything is stored; slots count from 1, and an Equip_Kind of 0 stands for
    // nothing worn.
    for (uint8_t slot = 1; slot <= MaxEquip; ++slot) ShowWorn(*player, slot);
}

void CHumManage::RevFightNpcEquip(PacketReader& in) {
    const auto player = FindOther(in.Read<int32_t>());
    const auto item = in.Read<uint16_t>();
    const auto pet = player ? player->GetFollowNpc(1) : nullptr;
    if (!pet || pet->ID <= 0 || !Items().Exists(item)) return;
    pet->FitEquip_FNpc(item, {});
    // TakeItemColors does nothing for a sex below 1, so a pet with sex 0 is raised to 1 and takes
    // the first colour column.
    if (DataMgrs::NpcData->GetBodyKind(pet->ID))
        TakeItemColors(pet->Pallet, std::max<uint8_t>(pet->Sex, 1), item, Items().GetFitType(item));
    Manager<CFightManager>()->RefreshEquip(player->ID(), /*isPet=*/true);
}

void CHumManage::RevFightNpcUnfit(PacketReader& in) {
    const auto player = FindPlayer(in.Read<int32_t>());
    if (!player) return;
    // Unlike RevFightNpcEquip, this also serves the own player, whose pet is held in
    // m_cGoFightNpc; for others it is the one at place 1.
    const auto pet = player == m_Player ? player->m_cGoFightNpc : player->GetFollowNpc(1);
    if (!pet || pet->ID == 0) return;
    pet->UnFitEquip_FNpc(Equip_Hand);
    Manager<CFightManager>()->RefreshEquip(player->ID(), /*isPet=*/true);
}

void CHumManage::RevBodyOff(PacketReader& in) {
    while (!in.AtEnd()) {
        const auto player = FindPlayer(in.Read<int32_t>());
        // Read even if the player is unknown, or the next id would be read from the wrong
        // position.
        const auto npc = in.Read<uint16_t>();
        if (player) player->ChangeBody(npc);
    }
}
