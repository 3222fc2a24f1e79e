// What using a GPS tool or a teleport item does.
#include "client/base/app/Managers.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/items/ItemUse.h"
#include "client/map/CGPSManager.h"
#include "client/map/CUI_GPSForm.h"
#include "client/map/CUI_TransferForm.h"

namespace {

constexpr int kWalkingMap = 34163, kPaperCrane = 34435;

void UseGPS(const ItemUse& use) {
    Manager<CGPSManager>()->SetToolGridIdx(use.slot);
    Form<CUI_GPSForm>()->TriggerAppear();
    use.CloseBag();
}

// The handler holds its own copy of `toolKind`, since it lives on in `kUses` after this call.
auto UseTransfer(uint8_t toolKind) {
    return [toolKind](const ItemUse& use) {
        // A refusal leaves the bag open and the player's fields as they were.
        if (!use.CheckAndUseTransfer(use.slot)) return;
        // The form isn't handed the slot and the kind, so they are left with the player before it
        // appears.
        use.player.m_byToolGridIdx = use.slot;
        use.player.m_byToolsKind = toolKind;
        use.CloseBag();
        Form<CUI_TransferForm>()->Appear();
    };
}

const ItemUses kUses{
    {UseStep::Request, &CItemDataManager::IsGPS, UseGPS},
    {UseStep::Request, kWalkingMap, UseTransfer(1)},
    {UseStep::Request, &CItemDataManager::IsAlderfly, UseTransfer(2)},
    {UseStep::Request, kPaperCrane, UseTransfer(3)},
};

}  // namespace
