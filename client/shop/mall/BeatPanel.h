#pragma once
// The mall's smithy: a piece of equipment from the bag is beaten for shop points, once or ten times; a weapon
// of the shop becomes the next of its chain.
#include <optional>

#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"
#include "client/items/SlotLock.h"

class BeatPanel final : public CSingleView<BeatPanel> {
public:
    void Open();              // its page shows
    void MarkBusy(int slot);  // the server is at work on the item

private:
    // What the player agrees to.
    struct Order {
        bool tenTimes = false;
        int cost = 0;
        bool operator==(const Order&) const = default;
    };

    void OnFrame() override;
    void OnDestroy() override { m_item.Release(); }
    void SetUseItemInfo(int slot);
    void Hold(int slot);
    void CheckClickUse(bool tenTimes);
    void OnClickBeat(bool tenTimes);
    void Confirm();
    void CloseSmithCheck();
    void CancelSmithSlot();
    int BeatIdx() const { return m_item.Slot(); }

    SlotLock m_item{gLockConst::SelectedKind_BeatItem};
    int m_shopWeaponSlot = 0;                // where the next one of the chain will lie
    std::optional<Order> m_asked, m_agreed;  // more of the same go without a question
    Watch<int, uint16_t, int, int> m_shown;
    bool m_isBuilt = false;
};
