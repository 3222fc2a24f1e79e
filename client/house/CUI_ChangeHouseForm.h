#pragma once
// Chooses how the own house looks on the map, among the styles that a tool allows.
#include "client/base/ui/CBaseForm.h"
#include "client/items/SlotLock.h"

class PacketReader;

class CUI_ChangeHouseForm final : public CBaseForm {
public:
    void UseChangeItem(uint8_t slot, uint8_t kind);
    void RevUseClay(PacketReader& in);
    void RevCantMsg(PacketReader& in);
    void OnFrame() override;

private:
    std::string MyObjName() const override { return "Form_ChangeHouse"; }
    void OnCreateDo() override;
    void OnAppearDo() override { Turn(0); }
    void AfterShowStateChange() override;
    void Turn(int pages);
    void ClickConfirmDo();

    SlotLock m_tool{gLockConst::SelectedKind_Palette};
    uint8_t m_byToolKind = 0;
    int m_byCampAryIndex = 1;
};
