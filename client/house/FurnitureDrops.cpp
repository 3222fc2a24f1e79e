// What it means when an item or a piece of furniture is dropped on the floor, the work platform or a bin.
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/house/CHouseManager.h"
#include "client/house/CShelfManager.h"
#include "client/house/CUtensilManage.h"
#include "client/house/Recycling.h"
#include "client/house/TGdUtensil.h"
#include "client/hud/CShortMsgForm.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/SlotLock.h"

using namespace gFurConst;

namespace {

constexpr int kNoUtensil = 80107, kTooBig = 80103, kIsThereAlready = 80102, kSomethingOnTop = 80315,
              kNotWhileMaking = 1200093, kInUse = 90264, kGoodsOnShelf = 90294, kNoRoomForScrap = 80319,
              kNoRoomForStoredScrap = 80320, kNotForHouses = 80303, kNeedsPlatform = 80304,
              kTooSmallAPart = 80317, kGivesPoints = 1400413, kPetsSleepInIt = 90325;
// What recycling leaves in the bag, for items that leave anything.
constexpr uint16_t kScrap = 11031;

void Send(uint8_t kind, const PacketText& fields) { Manager<CConnect>()->SedMessage(62, kind, fields); }

void AskToRecycle(uint16_t item, Subject about, Callback yes) {
    const int question = Recycling::Question(item), points = DataMgrs::ItemData->GetPurplePoint(item);
    // Only the plain question of loss gives way to the one that names the points; any other
    // question for the item stays, even if it gives points.
    const std::string text = question == Recycling::kGoneForGood && points
                                 ? gString::STR(kGivesPoints, points)
                                 : gString::STR(question);
    Form<CShortMsgForm>()->Ask(text, std::move(about), std::move(yes));
}

// What is recycled from the bag leaves its own place to the scrap. Some things leave none.
bool HasRoomForScrapOf(uint16_t item, int bagSlot = 0) {
    // Tried out on a local grid: the whole stack is taken from its slot, then one scrap is added.
    // Thus a full bag still has room when the dropped stack frees its own slot.
    CTRE_ItemGrid bag = CThingManage::BagGrid();
    bag.RemoveItem(bagSlot, CThing::MaxThingGridQuant);
    return !Recycling::LeavesScrap(item) || bag.AddAll(kScrap, 1);
}

}  // namespace

void CUtensilManage::DropItemToFloor(uint16_t item, int bagSlot, int kept, TPoint cell) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    const auto house = CHouseManager::Instance();
    if (!house) return;
    // Kinds 1 to 3 are refusals, each with its own text; any other value goes on to the floor or
    // wall.
    switch (items.IsCanPutInHome(item)) {
        case 1:
            return Tell(kNotForHouses);
        case 2:
            return Tell(items.GetName(item) + gString::STR(kNeedsPlatform));
        case 3:
            return Tell(kTooSmallAPart);
    }
    // These cover the whole room, so the cell is not sent, only the bag slot, as message 10 or 11.
    if (items.IsSrickItem(item) || items.IsWallpaperItem(item))
        return Send(items.IsSrickItem(item) ? 10 : 11, PacketWriter().Write<uint8_t>(bagSlot));

    const FloorPlan& plan = house->Plan();
    PacketWriter fields;
    // The first field differs in width, two bytes for stored furniture and one for a bag slot, and
    // must match the kind 3 or 1 chosen at the end.
    kept ? fields.Write<uint16_t>(kept) : fields.Write<uint8_t>(bagSlot);
    // The third number is the item's GetDefaultFurL for wall pieces and 1 for everything else.
    fields.Write<int32_t>(cell.x, cell.y, plan.IsWallPiece(item) ? items.GetDefaultFurL(item) : 1);
    // In the corner it comes to hang on the left wall.
    const bool onLeftWall = plan.IsWallPiece(item) && cell.x == ValidRect().Left;
    Send(kept ? 3 : 1,
         fields.Write<uint8_t>(onLeftWall ? FurDir_RB : plan.WallDirection(item, cell, FurDir_LB)));
}

void CUtensilManage::DropItemToUtensil(int bagSlot, int furniture) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    const uint16_t target = Furniture(furniture).ID, item = CThingManage::IdAt(bagSlot);
    // Ends without a word when the slot is empty or the target is neither platform nor bin.
    if (!item || (target != WorkPlatformID && !Recycling::IsBin(target)) || !CThingManage::CheckFree(bagSlot))
        return;
    if (target == WorkPlatformID) {
        // The platform takes utensils only, none of the big ones, and one of each item.
        if (Refuse({{!items.IsUtensilId(item), kNoUtensil},
                    {items.IsBigSizeItem(item), kTooBig},
                    {HoldsItem(furniture, item), kIsThereAlready}}))
            return;
        return Send(4, PacketWriter().Write<uint8_t>(bagSlot).Write<uint16_t>(furniture));
    }
    if (Recycling::IsBarred(item) || items.IsSpecialCape(item)) return Recycling::TellBarred(item);
    // A drop on a bin means the whole stack; the bin's own form is the way to give part of it.
    const int quantity = CThingManage::ThingAt(bagSlot)->Quant();
    if (Refuse({{QZ::InGamePlayer()->MakingThingIdx != 0, kNotWhileMaking},
                {!HasRoomForScrapOf(item, bagSlot), kNoRoomForScrap}}))
        return;
    // The question depends on both the stack and the bin, as either may be gone before the player
    // answers.
    AskToRecycle(
        item, Both(SameThing(bagSlot), SamePiece(furniture)),
        Callback::To(this, &CUtensilManage::DoOkItemRecycel, ChosenThing(bagSlot), quantity, furniture));
}

void CUtensilManage::DoOkItemRecycel(ChosenThing thing, int quantity, int bin) {
    // Asked once more, because the bag may have filled up while the question was open.
    if (!HasRoomForScrapOf(thing.ID(), thing.Slot())) return Tell(kNoRoomForScrap);
    SendTaking({thing.Slot()}, 62, 5,
               PacketWriter().Write<uint8_t>(thing.Slot(), quantity).Write<uint16_t>(bin), quantity);
}

void CUtensilManage::DropStoredToUtensil(Ref<CThing> thing, int place, int garage, int furniture) {
    // A missing thing becomes item 0 and ends here with the empty ones.
    const uint16_t item = thing ? thing->ID() : 0;
    if (!item || !Recycling::IsBin(Furniture(furniture).ID)) return;
    if (Recycling::IsBarred(item) || DataMgrs::ItemData->IsSpecialCape(item))
        return Recycling::TellBarred(item);
    // No slot is passed: the thing lies outside the bag, so recycling it frees no place there and
    // the scrap needs room of its own.
    if (Refuse({{QZ::InGamePlayer()->MakingThingIdx != 0, kNotWhileMaking},
                {!HasRoomForScrapOf(item), kNoRoomForStoredScrap}}))
        return;
    const int quantity = thing->Quant();
    // Compares with the item and number seen at the drop: if 5 of a stack of 8 are taken away
    // meanwhile, the question no longer holds.
    const Subject sameStack = [=] { return thing && thing->ID() == item && thing->Quant() == quantity; };
    // Written before the question, so a yes sends just the place, number and garage that were
    // asked about.
    const PacketText request =
        PacketWriter().Write<uint8_t>(place, quantity).Write<uint16_t>(furniture, garage);
    AskToRecycle(item, Both(sameStack, SamePiece(furniture)),
                 Callback::Do(this, [this, request] { m_recycled.SendOnce(62, 12, request); }));
}

void CUtensilManage::DropUtensilToUtensil(int source, int destination) {
    const uint16_t item = Furniture(source).ID, target = Furniture(destination).ID;
    const auto player = QZ::InGamePlayer();
    // Something on top blocks both targets. CheckHaveAboveFur is also true for an empty source, so
    // from here on item is a real one.
    if (source == destination || !player || Refuse({{CheckHaveAboveFur(source), kSomethingOnTop}})) return;
    const PacketText both = PacketWriter().Write<uint16_t>(source, destination);
    if (target == WorkPlatformID) {
        // The test for utensils, made for things from the bag, isn't repeated for furniture that
        // already stands here.
        if (!Refuse({{DataMgrs::ItemData->IsBigSizeItem(item), kTooBig},
                     {HoldsItem(destination, item), kIsThereAlready}}))
            Send(4, both);
        return;
    }
    if (!Recycling::IsBin(target)) return;
    // The owner's bath can't go while he sits in it. Only the owner is told why; for a guest the
    // drop just ends.
    if (const auto owner = FindPlayer(OwnerId);
        owner && owner->isDoBathinHome && owner->isBathFuridx == source)
        return isOwner() ? Tell(kInUse) : void();
    // Barred here by item, apart from what Recycling::IsBarred says about things from the bag.
    if (item == SpecFur_LoveHouse || item == WorkPlatformID) return Recycling::TellBarred(item);
    // Goods on its shelves or pets in a bed would lose their place with the piece, so it must be
    // emptied first.
    if (Refuse({{player->MakingThingIdx != 0, kNotWhileMaking},
                {!Manager<CShelfManager>()->GetStallInFurItemList(source).empty(), kGoodsOnShelf},
                {DataMgrs::ItemData->isBedFur(item) && Furniture(source).HoldsAnything(), kPetsSleepInIt},
                {!HasRoomForScrapOf(item), kNoRoomForScrap}}))
        return;
    const auto piece = GetGdUtensilByFurIdx(source);
    // The question holds as long as both widgets do, source and bin. The yes goes through the
    // source's own Removal, with the pair of indexes packed above.
    AskToRecycle(item, Both(SameObject(piece), SamePiece(destination)),
                 Callback::Do(piece.Get(), [=] { piece->Removal.Send(62, 6, both); }));
}

// A widget ends with its piece, and with the visit.
Subject CUtensilManage::SamePiece(int furniture) const { return SameObject(GetGdUtensilByFurIdx(furniture)); }
