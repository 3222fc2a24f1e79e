#pragma once
// The items that lie on the map, by the slot under which the server knows them, and those that grow on the
// upper floors of a house.
#include <map>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/base/types/TPoint.h"

class OneGoodItem;
class PacketReader;

class CGroundGoodManager final : public CBaseManage {
public:
    void RevInitSceneThing(PacketReader& in);  // those of a scene; they show a second later
    void RevThrowThingToScene(PacketReader& in);
    void RevDelGdThing(PacketReader& in);
    void ClearGdThing();                        // before another map
    void ForgetWaiting() { m_GdInfo.clear(); }  // those that don't show yet
    void PickUp(const OneGoodItem& item);
    void PickUpUnderPointer();  // for those who stand in front of it

    void RevGrowInSpecFloor(PacketReader& in);
    void RevClearSpecDoorItem(PacketReader& in);  // whose has gone
    void ClearSpecDoorItem() { Clear(m_own); }
    void CheckSpecDoorItem();  // shows what has grown on this floor

    void OnFrame() override;

private:
    struct TOneGoodItemInfo {
        int ItemID = 0;
        TPoint At;
        int BaseOffSetY = 0;
        bool falls = false;  // from the top of the screen
    };
    struct Grown {
        TOneGoodItemInfo item;
        uint16_t slot = 0;  // while it is shown
    };

    void ResetOnLogout() override;
    uint16_t AddItem(const TOneGoodItemInfo& item);  // into the first free slot; 0 when there is none
    void SetOneGoodObj(uint16_t wIdx, const TOneGoodItemInfo& item);
    void DelItem(uint16_t wIdx);
    void Show(Grown& grown);
    void Clear(Grown& grown);

    std::map<uint16_t, Ref<OneGoodItem>> m_GdThing;
    std::map<uint16_t, TOneGoodItemInfo> m_GdInfo;  // that wait for their map
    float m_fCheckTime = 0;                         // since their list came
    Grown m_own, m_owners;                          // the player's, and that of the house that is visited
};
