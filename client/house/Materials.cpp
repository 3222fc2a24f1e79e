/*
 * Works out which gas, bag items and standing furniture an order would use up, and packs that
 * choice into the fields of its message. Count offers the sources to one shared tally of what is
 * still needed, so those offered earlier are spent first: gas, plain things in the bag, forged
 * things, furniture. The result tells what the player has, whether it is enough, and what to send.
 */
#include "client/house/Materials.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/chars/Cplayer.h"
#include "client/house/CShelfManager.h"
#include "client/house/CUtensilManage.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/trade/TradeTerms.h"

namespace {

// A piece passes only if it stands in the house with nothing in it or on it, the player neither
// sits nor bathes in it, and no stall goods are listed for it.
bool MayBeUsedUp(const CUtensilManage& model, int furniture) {
    const rdRE_Furniture& record = model.Furniture(furniture);
    const auto player = QZ::InGamePlayer();
    return record.IsPlaced() && !record.HoldsAnything() && !model.CheckHaveAboveFur(furniture) &&
           player->mSitHomeIdx != furniture && player->isBathFuridx != furniture &&
           Manager<CShelfManager>()->GetStallInFurItemList(furniture).empty();
}

}  // namespace

int Materials::MostBatches(const COneCompoundItemRdData& recipe) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    if (!items.GetCanOverlap(recipe.ItemId) || items.IsCanPutInHome(recipe.ItemId) == 0) return 1;
    // Rounds down but gives at least one batch: if a slot held 50, a recipe making 20 at a time
    // would allow 2. The inner max keeps a MakeNum of 0 from dividing by zero.
    return std::max(1, CThing::MaxThingGridQuant / std::max<int>(1, recipe.MakeNum));
}

Materials Materials::Count(const COneCompoundItemRdData& recipe, int batches, uint16_t machine) {
    constexpr int kMostCounted = 9999;
    const auto player = QZ::InGamePlayer();
    const auto model = Manager<CUtensilManage>();
    Materials found;
    Counts need{};
    for (int i = 1; i <= KindsOf(recipe); ++i) need[i] = batches * recipe.StuffAry[i].Num;
    // How many of these the order takes.
    const auto offer = [&](uint16_t item, int count) {
        // One stack can serve several rows with the same material. With rows needing 3 and 2, a
        // stack of 4 gives 3 and then 1, and one piece is still needed.
        int taken = 0;
        for (int i = 1; item && i <= KindsOf(recipe); ++i) {
            if (recipe.StuffAry[i].StuffId != item) continue;
            // Counts the whole stack, even where nothing more is needed, as this is what the
            // player has and not what is taken.
            found.OwnThingQuant[i] = std::min(kMostCounted, found.OwnThingQuant[i] + count);
            const int part = std::min(count - taken, need[i]);
            need[i] -= part;
            taken += part;
        }
        return taken;
    };

    PacketWriter fields;
    fields.Write<uint8_t>(batches);
    for (const int gas : {player->HasSmallGasCan ? int{player->SmallGasCount} : 0,
                          player->HasGasCan ? int{player->GasCount} : 0}) {
        // A can that is missing still writes its two fields as zeros, so the layout stays the
        // same.
        const int taken = offer(gFurConst::C_GasID, gas);
        fields.Write<uint8_t>(taken ? machine : 0).Write<uint16_t>(taken);
    }
    // The number of entries goes before the entries and is known only after the loops, so they are
    // gathered apart.
    PacketWriter slots, pieces;
    int slotCount = 0, pieceCount = 0;
    for (const bool isImproved : {false, true})  // what the player has forged goes last
        for (int slot = 1; const auto thing = CThingManage::ThingAt(slot); ++slot)
            if (TradeTerms::IsImproved(*thing) == isImproved && CThingManage::ThingIsIdle(slot))
                if (const int taken = offer(thing->ID(), thing->Quant()))
                    slots.Write<uint8_t>(slot, taken), ++slotCount;
    // The offer comes last in the condition because it already lowers the need.
    for (int furniture = 1; furniture <= CUtensilManage::kMost; ++furniture)
        if (const uint16_t item = model->Furniture(furniture).ID;
            std::ranges::count(recipe.StuffAry, item, &rMixStuffRd::StuffId) &&
            MayBeUsedUp(*model, furniture) && offer(item, 1))
            pieces.Write<uint16_t>(furniture), ++pieceCount;
    found.SedMsg =
        fields.Write<uint8_t>(slotCount).WriteBytes(slots).Write<uint8_t>(pieceCount).WriteBytes(pieces);
    found.enough = need == Counts{};
    return found;
}
