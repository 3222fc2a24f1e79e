#pragma once
// The menu of the furniture that the owner has tapped: use it, turn it, or take it back into the bag. What
// using means stands in FurnitureUses.
#include "client/base/ui/CBaseView.h"

class CFurnitureForm final : public CSingleView<CFurnitureForm> {
public:
    void Appear();
    void UseFurniture();  // visitors come here without the menu

private:
    void OnCreate() override;
    void Close() { Object().SetActive(false); }
    void Rotate();
    void Gather();
};
