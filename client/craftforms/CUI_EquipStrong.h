#pragma once
// Enhances wrist bands, shoes and the holy swords: each enhance item adds points, and points make levels.
#include "client/base/net/PendingRequest.h"
#include "client/craftforms/CraftForm.h"

class CUI_EquipStrong final : public CraftForm {
public:
    void Toggle(uint16_t enhanceItem);
    void ShowEnhanceLight();
    void OnLateFrame() override;

private:
    enum Mode : uint8_t { UseOne = 1, UseAll };

    std::string MyObjName() const override { return "EquipStrong"; }
    void OnCreateDo() override;
    void OnAppearDo() override { OnSlotsChange(); }
    void OnSlotsChange() override;
    void OnClose() override;
    void Choose(int slot) override;
    void RefreshEnhanceItem();
    bool CheckTarget() const;  // the player is told why not
    void CheckClickUse(Mode mode);
    void OnClickUse(Mode mode);

    uint16_t m_iEnhanceID = 0;
    Cell m_EnhanceItem;
    Watch<Cell, uint16_t, int> m_shownStock;
    ItemSlot m_target{*this, gLockConst::SelectedKind_BeatItem};
    PendingRequest m_request{{23, 216}};
};
