#pragma once
// The skills of the player or of a pet, in four lists by their kind, and the tree of the player's element. A
// tap tells of a skill; it can be put on a hot key.
#include <cstdint>
#include <string>
#include <vector>

#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Rows.h"
#include "client/base/ui/Watch.h"

class CFollowNpc;
class DragItem;
class HotKeyStrip;
class SkillUser;

class CUI_SkillForm final : public CBaseForm {
public:
    enum class E_Tabs { None, Physic, Magic, Assist, Life, Expla };

    int NowHumIdx() const { return m_byNowHumIdx; }  // 0 the player, 1 to 4 a pet
    void ShowRole(int index);
    // For another form, which hears of each tapped skill until this one closes.
    void AppearToPick(int role, Action<uint16_t> pick);
    void OnFrame() override;

private:
    struct Entry {
        uint16_t skill;
        int level;
        std::string name;
        bool operator==(const Entry&) const = default;
    };
    std::string MyObjName() const override { return "Form_Skills"; }
    void OnCreateDo() override;
    void OnAppearDo() override { OnFrame(); }
    void AfterShowStateChange() override;
    Ref<CFollowNpc> PetAt(int index) const;
    SkillUser User() const;
    void ChangeRole(int step);
    void ChangeTabs(E_Tabs tab);

    std::vector<Entry> Listed() const;
    void ShowList(const std::vector<Entry>& entries);
    void TapSkill(uint16_t skill);
    void ShowCmmonSkillInfo(uint16_t skill);  // 0 for none
    void SetSkillHotKey();
    void onDragStart(Ref<DragItem> icon);
    void onDragEnd(Ref<DragItem> icon, uint16_t skill);

    void AddSkillTree();
    void ShowSkillInfo(int node);  // from 1; 0 for none

    int m_byNowHumIdx = 0;
    E_Tabs UITabs = E_Tabs::Physic;
    uint16_t m_HotSetId = 0;  // the skill that was tapped
    Action<uint16_t> m_pick;
    Rows m_list, m_tree;
    std::vector<std::pair<int, Ref<SceneObject>>> m_marks;  // of the rows that show, by skill or node
    Ref<HotKeyStrip> m_strip;
    Watch<Ref<CFollowNpc>, E_Tabs, int, std::vector<Entry>> m_shown;
};
