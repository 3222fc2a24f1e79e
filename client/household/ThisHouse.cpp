/*
 * Reads and changes the furniture of the current house by index, on top of the records in
 * CUtensilManage. Reading goes through Furniture, while the two functions that write use
 * FurnitureAry directly. They therefore test ItemOf first, which is 0 for a free or impossible
 * index.
 */
#include "client/household/ThisHouse.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/chars/Cplayer.h"
#include "client/house/CHouseManager.h"
#include "client/house/CUtensilManage.h"

namespace {

CUtensilManage& Model() { return *Manager<CUtensilManage>(); }
bool IsPlace(int place) { return place >= 1 && place <= gFurConst::MaxUtensilContent; }

}  // namespace

int ThisHouse::OwnerId() { return Model().OwnerId; }
bool ThisHouse::IsOwn() { return Model().isOwner(); }
uint16_t ThisHouse::ItemOf(int furniture) { return Model().Furniture(furniture).ID; }
int ThisHouse::BedCapacity(int furniture) { return DataMgrs::ItemData->isBedFur(ItemOf(furniture)); }

bool ThisHouse::IsOnPlayersFloor(int furniture) {
    const auto player = QZ::InGamePlayer();
    // The item is tested too, so that the floor number of a free record is never taken for the
    // player's floor.
    return player && ItemOf(furniture) && Model().Furniture(furniture).FloorIdx == player->NowFloorIdx;
}

int ThisHouse::Content(int furniture, int place) {
    return IsPlace(place) ? Model().Furniture(furniture).ContentIdxAry[place] : 0;
}

void ThisHouse::SetContent(int furniture, int place, int content) {
    if (ItemOf(furniture) && IsPlace(place))
        Model().FurnitureAry[furniture].ContentIdxAry[place] = static_cast<uint16_t>(content);
}

void ThisHouse::ChangeItem(int furniture, uint16_t item) {
    if (!ItemOf(furniture) || !DataMgrs::ItemData->Exists(item)) return;
    Model().FurnitureAry[furniture].ID = item;
    // Without a house object only the record changes, and there is no picture to refresh.
    if (const auto house = CHouseManager::Instance()) house->Refresh();
}
