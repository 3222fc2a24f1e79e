#pragma once
// The mall's smithy: a piece of equipment from the bag is beaten for shop points, once or ten times; a weapon
// of the shop becomes the next of its chain.
#include <optional>

#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"
#include "client/items/SlotLock.h"

class BeatPanel final : public CSingleView<BeatPanel> {
public:
    void Open();                   // its page shows
    void MarkBusy(int slot);       // the server is at work on the item
    void TakeSuccessor(int slot);  // the shop weapon there was replaced

private:
    // What the player agrees to.
    struct Order {
        bool tenTimes = false;
        int cost = 0;
        bool operator==(const Order&) const = default;
    };

    void OnFrame() override;
    void OnDestroy() override { m_item.reset(); }
    void SetUseItemInfo(int slot);
    void Hold(int slot);
    void CheckClickUse(bool tenTimes);
    void OnClickBeat(bool tenTimes);
    void Confirm();
    void CloseSmithCheck();
    int BeatIdx() const { return m_item ? m_item->Slot() : 0; }

    std::optional<SlotLock> m_item;
    std::optional<Order> m_asked, m_agreed;  // more of the same go without a question
    Watch<int, uint16_t, int, int> m_shown;
    bool m_isBuilt = false;
};
