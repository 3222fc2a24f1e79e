#pragma once
// The skills from which a fighter chooses in a round, below the three that it used last. Those that it can't
// use now are grey, and say why.
#include <cstdint>
#include <vector>

#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Rows.h"

class ScrollView;

class CUI_BattleSkill final : public CBaseForm {
public:
    void ShowFor(uint16_t npc);  // the pet that fights, or with 0 the player

private:
    struct Entry {
        uint16_t skill;
        bool bIsColor = true;    // the weapon suits it
        bool bEquipTorF = true;  // and so do the clothes
    };
    std::string MyObjName() const override { return "Form_BattleSkill"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    std::vector<Entry> Listed() const;
    Entry Remembered(int place) const;
    void SetSkillSlot(Ref<SceneObject> slot, const Entry& entry);
    void OnClickSkill(uint16_t skill);
    void Scroll(float units);
    void CloseUI();

    uint16_t m_npc = 0;
    Rows m_Slots;
    Ref<ScrollView> m_Scroll_Skills;
};
