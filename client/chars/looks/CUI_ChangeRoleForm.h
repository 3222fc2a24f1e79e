#pragma once
// Gives the character another body and other colours, for an item of the bag.
#include "client/base/ui/CBaseForm.h"
#include "client/items/SlotLock.h"

class CBasePlayer;
class PaletteEditor;

class CUI_ChangeRoleForm final : public CBaseForm {
public:
    void SetFormTypeThenOpen(uint8_t byIdx);  // the item's place

private:
    std::string MyObjName() const override { return "Form_ChangeRole"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void AfterShowStateChange() override;
    void OnDestroy() override;

    void DoPicBtnTagUp(int picture);
    void ShowPage(Ref<SceneObject> page);
    bool IsNewLook() const;
    void DoChangeRole();

    SlotLock m_item{gLockConst::SelectedKind_ChangeRole};
    Ref<CBasePlayer> TempPlayer;         // as it would be
    Ref<SceneObject> m_looks, m_colors;  // the two pages
    Ref<PaletteEditor> m_editor;
};
