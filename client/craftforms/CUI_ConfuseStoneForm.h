#pragma once
// Raises the level of an item's confuse spar with a confuse stone, and shows it as a ring of sixteen fires.
// The item lies in the bag, or is worn by the player or a pet.
#include "client/base/net/PendingRequest.h"
#include "client/craftforms/CraftForm.h"

class CUI_ConfuseStoneForm final : public CraftForm {
public:
    // Each shows the form, or hides it if it shows.
    void ToggleWithStone(int slot);
    void ToggleWithItem(int slot);
    void ToggleWithWorn(ChosenThing piece, int owner);  // 0 the player, else the pet's place with its master

    bool WorksOn(const CBaseThing& thing) const { return m_item.Thing().Get() == &thing; }
    void ShowItemInfo();
    void LetLevelBeRead();  // just won: however quickly one taps, the next stone may take it back
    void OnLateFrame() override;

private:
    std::string MyObjName() const override { return "Form_ItemStrengthen"; }
    void OnCreateDo() override;
    void OnClose() override {
        m_item = m_stone = {};
        m_opensInfo = false;
    }
    void Choose(int slot) override;
    void SetSelectItem(ChosenThing item);
    bool HasOtherSpar() const;
    void FreshAllFireEffect();
    void CheckClickUse();
    void DoUse();

    ChosenThing m_item, m_stone;
    PendingRequest m_request{{23, 214}};
    bool m_isWorn = false;
    bool m_opensInfo = false;  // once the form is there, and the item box has closed whose button led here
    uint8_t m_owner = 0;
    Cell m_itemCell, m_crystal;
    Watch<Cell, Ref<CBaseThing>, uint16_t, Ref<CBaseThing>> m_shown;
};
