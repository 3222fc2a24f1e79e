#pragma once
// The repairer's form: the player picks a worn vehicle of the bag, and pays with points.
#include "client/base/ui/Watch.h"
#include "client/items/forms/CUI_ItemGridForm.h"

class CUI_RepairVehicleForm final : public CUI_ItemGridForm {
public:
    void SetVisible(bool visible) override;  // it opens only in a conversation

private:
    std::string MyObjName() const override { return "Form_RepairVehicle"; }
    void OnCreateDo() override;
    void OnAppearDo() override { OnSlotsChange(); }
    void OnSlotsChange() override;
    void OnFrame() override;
    static int WhyNot(const CThing& thing);
    bool CheckRepair();
    void DoAskRepair();
    void DoRepair();

    ItemSlot m_vehicle{*this, gLockConst::SelectedKind_FixTraffic, WhyNot};
    Watch<uint32_t> m_points;
};
