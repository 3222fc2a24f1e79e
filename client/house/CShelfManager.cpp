/*
 * Keeps the goods for sale in a fixed table indexed by the row that the server names, and draws
 * them on the shelves. RevShelfSellItem fills a row; the two other packets find it through SoldAt
 * and shrink or free it. After a row is filled or freed, AddAllItemToStall draws the shelves anew,
 * and onChange is called last. The mark on the player's bag slot is set with an own row and
 * cleared with it.
 */
#include "client/house/CShelfManager.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/FixedRecord.h"
#include "client/base/ui/Icons.h"
#include "client/chars/Cplayer.h"
#include "client/house/CUtensilManage.h"
#include "client/house/TGdUtensil.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "engine/draw/Sprite.h"

namespace {

bool IsSaleShelf(int furniture) {
    return DataMgrs::ItemData->IsShelfFur(Manager<CUtensilManage>()->Furniture(furniture).ID) == 1;
}

// Who is brought into somebody's house by his team's leader also knows what he sells at home.
bool IsHere(const CStallInFurItem& goods) {
    return goods.ID && goods.Owner == Manager<CUtensilManage>()->OwnerId;
}

void MarkBagSlot(int slot, bool forSale) {
    if (const auto thing = CThingManage::ThingAt(slot)) thing->isStallInHome = forSale;
}

}  // namespace

// Rows count from 1 and the table has one entry more than there are rows, so entry 0 stays unused.
const CStallInFurItem* CShelfManager::GetStallInFurItem(int row) const {
    return row >= 1 && row <= gFurConst::MaxFurStallItemNum ? &m_StallInFurItemList[row] : nullptr;
}

const CStallInFurItem* CShelfManager::ItemAt(int furniture, int place) const {
    for (const CStallInFurItem& goods : m_StallInFurItemList)
        if (IsHere(goods) && goods.FurIdx == furniture && goods.ItemInFurIdx == place) return &goods;
    return nullptr;
}

std::vector<CStallInFurItem> CShelfManager::GetStallInFurItemList(int furniture) const {
    std::vector<CStallInFurItem> list;
    std::ranges::copy_if(m_StallInFurItemList, std::back_inserter(list),
                         [&](const auto& goods) { return IsHere(goods) && goods.FurIdx == furniture; });
    return list;
}

uint32_t CShelfManager::GetTotalSellPrice() const {
    // Price times quantity can pass 32 bits: 3 pieces at 2000000000 make 6000000000, so the sum is
    // kept in 64 bits until the end.
    int64_t sum = 0;
    for (const CStallInFurItem& goods : m_StallInFurItemList)
        if (IsHere(goods) && IsSaleShelf(goods.FurIdx)) sum += int64_t{goods.StallPrice} * goods.ItemQuant;
    return Limit<uint32_t>(sum);
}

void CShelfManager::AddAllItemToStall() const {
    constexpr int kBox = 28;
    for (int furniture = 1; furniture <= CUtensilManage::kMost; ++furniture) {
        const auto shelf = CUtensilManage::GetGdUtensilByFurIdx(furniture);
        for (int place = 1; shelf && IsSaleShelf(furniture) && place <= kPlaces; ++place) {
            const auto picture = shelf->Extra("Goods" + std::to_string(place));
            if (!picture) continue;
            // A mirrored picture takes its goods along by itself.
            const bool toTheLeft =
                shelf->rdFur.Direction == gFurConst::FurDir_RB && shelf->uiSprite()->Object().Scale().x > 0;
            // The first place is at (0, 35), the second at (30, 20), or at (-30, 20) to the left.
            picture->Object().SetPosition(
                TPoint{(toTheLeft ? -30 : 30) * (place - 1), 50 - 15 * place}.ToV2());
            const CStallInFurItem* goods = ItemAt(furniture, place);
            // An empty place loses its icon, so one pass also removes goods that are gone.
            goods ? ShowItemIcon(picture, goods->ID, kBox) : ShowNoIcon(picture);
        }
    }
}

// What was taken down while the player was out has left its mark on the bag's slot.
void CShelfManager::ClearFor(int owner) {
    Clear();
    if (const auto player = QZ::InGamePlayer(); player && player->IsMe(owner))
        for (int slot = 1; slot < std::ssize(player->Thing); ++slot) MarkBagSlot(slot, false);
}

void CShelfManager::Clear() { m_StallInFurItemList = {}; }

void CShelfManager::RevShelfSellItem(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    CStallInFurItem goods{.Owner = in.Read<int32_t>()};
    const bool isOwn = player && player->IsMe(goods.Owner);
    goods.ItemInStallaryIdx = in.Read<uint16_t>();
    goods.FurIdx = in.Read<uint16_t>();
    goods.ItemInFurIdx = in.Read<uint8_t>();
    goods.BagIdx = in.Read<uint8_t>();
    goods.ItemQuant = in.Read<uint8_t>();
    goods.StallPrice = in.Read<int32_t>();
    const std::string block = in.ReadRest().bytes;
    // The row is checked before it is used as an index, and a refused packet leaves the table as
    // it was.
    if (!GetStallInFurItem(goods.ItemInStallaryIdx) || !CUtensilManage::IsFurIdx(goods.FurIdx) ||
        goods.ItemInFurIdx < 1 || goods.ItemInFurIdx > kPlaces)
        return Log::Warning("CShelfManager", "no shelf has row {} at place {}", goods.ItemInStallaryIdx,
                            goods.ItemInFurIdx);
    goods.TheThing =
        g_Func::ByteAryToStruct<rThingBuf>({reinterpret_cast<const uint8_t*>(block.data()), block.size()});
    // A row counts as taken by this number, which comes out of the item's own record.
    goods.ID = goods.TheThing.ID;
    // Another owner's slot number says nothing about this player's bag, so it is dropped before
    // the marking.
    if (!isOwn) goods.BagIdx = 0;
    MarkBagSlot(goods.BagIdx, true);
    m_StallInFurItemList[goods.ItemInStallaryIdx] = goods;
    AddAllItemToStall();
    onChange(Change::PutUp);
}

// Gives null for a row that is out of range or free, and for furniture that isn't a sale shelf.
// The range check must precede the index.
CStallInFurItem* CShelfManager::SoldAt(int row, int furniture) {
    return GetStallInFurItem(row) && m_StallInFurItemList[row].ID && IsSaleShelf(furniture)
               ? &m_StallInFurItemList[row]
               : nullptr;
}

void CShelfManager::Remove(CStallInFurItem& goods) {
    // The slot number is lost once the row is emptied, so the mark goes first.
    MarkBagSlot(goods.BagIdx, false);
    goods = {};
    AddAllItemToStall();
}

void CShelfManager::RevShelfRetrieveSellItem(PacketReader& in) {
    in.Read<int32_t>();  // the owner
    const int row = in.Read<uint16_t>();
    CStallInFurItem* goods = SoldAt(row, in.Read<uint16_t>());
    if (!goods) return;
    Remove(*goods);
    onChange(Change::TakenDown);
}

void CShelfManager::RevBuyShelfItem(PacketReader& in) {
    in.Read<int32_t>();  // the owner
    const int row = in.Read<uint16_t>();
    const auto bought = in.Read<uint8_t>();
    CStallInFurItem* goods = SoldAt(row, in.Read<uint16_t>());
    if (!goods) return;
    // Of 5 pieces, buying 2 leaves 3; buying 5 or more frees the row, so the unsigned quantity
    // can't wrap below 0.
    if (bought < goods->ItemQuant)
        goods->ItemQuant -= bought;
    else
        Remove(*goods);
    onChange(Change::Bought);
}
