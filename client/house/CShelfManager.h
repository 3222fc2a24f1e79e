#pragma once
// What is for sale on the shelves of the house, in rows from 1 to 50. A shelf shows two of them.
#include <array>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/base/types/ItemRecords.h"
#include "client/base/types/gFurConst.h"

class PacketReader;

struct CStallInFurItem {
    uint16_t ID = 0;    // the item; 0 for a free row
    int32_t Owner = 0;  // of the house
    uint16_t FurIdx = 0;
    uint8_t ItemInFurIdx = 0;        // the place on that shelf, 1 or 2
    uint16_t ItemInStallaryIdx = 0;  // the row
    uint8_t ItemQuant = 0;
    int32_t StallPrice = 0;  // of one
    uint8_t BagIdx = 0;      // known to the owner only
    rThingBuf TheThing;
};

class CShelfManager final : public CBaseManage {
public:
    static constexpr int kPlaces = 2;

    const CStallInFurItem* GetStallInFurItem(int row) const;        // null for a wrong number
    const CStallInFurItem* ItemAt(int furniture, int place) const;  // null where nothing stands
    std::vector<CStallInFurItem> GetStallInFurItemList(int furniture) const;
    uint32_t GetTotalSellPrice() const;
    void AddAllItemToStall() const;  // shows the goods on the furniture

    enum class Change { PutUp, TakenDown, Bought };
    ActionList<Change> onChange;  // for the shelf's form

    void RevShelfSellItem(PacketReader& in);
    void RevShelfRetrieveSellItem(PacketReader& in);
    void RevBuyShelfItem(PacketReader& in);
    void ClearFor(int owner);  // the player is going into that house, whose goods the server will tell
    void Clear();
    void ResetOnLogout() override { Clear(); }

private:
    CStallInFurItem* SoldAt(int row, int furniture);
    void Remove(CStallInFurItem& goods);

    std::array<CStallInFurItem, gFurConst::MaxFurStallItemNum + 1> m_StallInFurItemList{};
};
