#pragma once
// The page on which the rules for fights are set, and the small one above it on which an action is chosen. It
// works on a copy of one rule set, which the manager gets when the player confirms.
#include <functional>
#include <vector>

#include "client/base/ui/CBaseView.h"
#include "client/fightui/autoplay/AutoPlaySettings.h"

struct RuleSlot;
enum class E_AdvSettingKind;

class RuleEditor final : public CBaseView {
public:
    void Appear_AdvSettingForm();
    void Disappear_AdvSettingForm();

private:
    // A button that shows one of three values, and opens a list of them.
    struct PopList {
        Ref<SceneObject> object;
        std::array<int, 3> texts;
        std::function<int()> value;       // 0 hides it
        std::function<bool(int)> choose;  // false for what isn't allowed
    };

    void OnCreate() override;
    void LinkRules();
    void Link_AdvSelectForm();
    void AddList(PopList list);
    void AddTargetList(const char* name, rAutoPlaySkillInfo& action, std::function<bool()> shows);
    void OpenOnly(Ref<SceneObject> list);
    void Show();

    bool OfPet() const;
    void TurnTo(E_AdvSettingKind kind);
    void ChangeAdvSettingKind(E_AdvSettingKind kind);
    void DoAdvForm_Confirm();

    void Aappear_AdvSelect(const RuleSlot* slot);
    void Disappear_AdvSelect();
    bool Choose(E_IDKind kind, uint16_t id);
    bool SetSelectFormSkillPic(E_IDKind kind, uint16_t id);  // chooses and confirms
    void MarkChoice(const char* choice);
    void DoOpenSkillForm();
    void DoOpenItemForm();
    void DoSelectForm_Confirm();

    E_AdvSettingKind m_ECurAdvSettingKind{};  // whose copy it is
    rAdvSettingInfo m_AdvSettingInfo;
    const RuleSlot* m_ESetWhoSkill = nullptr;  // for which an action is being chosen
    rAutoPlaySkillInfo m_TmpSkillInfo;
    std::vector<PopList> m_lists;
};
