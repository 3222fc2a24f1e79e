/*
 * Links the buttons of a sliding panel to the forms that they open, and carries the hot keys
 * along. A slide hides both arrows and plays the tween, whose end brings back the one arrow that
 * fits. Each frame hands the panel's height to the hot key form, which goes back to its own parent
 * once this form is hidden.
 */
#include "client/fightui/CFightBottomUI.h"

#include "client/base/app/Managers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/UIHandle.h"
#include "client/craftforms/CUI_ComPoundForm.h"
#include "client/fight/CFightManager.h"
#include "client/growth/CUI_SkillForm.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/hud/system/CUI_SystemForm.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "client/social/chat/CUI_NewChatMsgForm.h"
#include "client/social/team/CUI_GroupForm.h"
#include "engine/draw/Panel.h"
#include "engine/widgets/Tween.h"

void CFightBottomUI::OnCreateDo() {
    StayAt(Layer::FightPanel);
    m_Btn_UP = Child("Btn_up");
    m_Btn_Down = Child("Btn_Down");
    OnClick("Btn_up", &CFightBottomUI::Slide, true);
    OnClick("Btn_Down", &CFightBottomUI::Slide, false);
    Toggles("Btn_System", Form<CUI_SystemForm>());
    Toggles("Btn_skill", Form<CUI_SkillForm>());
    Toggles("Btn_Team", Form<CUI_GroupForm>());
    if (const auto chat = Child<Button>("Btn_chat"))
        chat->onClick.Set(Callback::To(Form<CUI_NewChatMsgForm>(), &CUI_NewChatMsgForm::SwitchActiveFalse));
    Toggles("Btn_compound", Form<CUI_ComPoundForm>());
    Toggles("Btn_item", Form<CUI_ItemForm>());
    m_Tween_Shift = Child<TweenPosition>("Panel_Shift");
    if (!m_Tween_Shift) return;
    m_Tween_Shift->onFinished.Add(Callback::To(this, &CFightBottomUI::CheckUPDownBtnShow));
    // Puts the panel at the end that m_bIsUP names, without a slide; the arrows are then set by
    // hand below.
    m_Tween_Shift->JumpTo(m_bIsUP ? 1 : 0);
    CheckUPDownBtnShow();
}

void CFightBottomUI::Toggles(const char* name, Ref<CBaseForm> form) {
    if (const auto button = Child<Button>(name))
        button->onClick.Set(Callback::To(form, &CBaseForm::TriggerAppear));
}

void CFightBottomUI::OnShowStateChange() {
    if (!Visible()) Form<CUI_HotKeyForm>()->ReturnToDefaultParent();
}

void CFightBottomUI::OnFrame() {
    if (!Visible() || !m_Tween_Shift) return;
    const bool shows = Manager<CFightManager>()->PlayerWarType() != E_WarType::War_Guest;
    // Only the alpha changes. Were the form hidden, the check above would end this method before
    // it could show the form again.
    FShowObj()->Get<Panel>()->SetAlpha(shows ? 1 : 0);
    const float shift = shows ? m_Tween_Shift->Object().Position().y : 0;
    Form<CUI_HotKeyForm>()->ChangeToFightBottomUI(static_cast<int>(shift));
}

void CFightBottomUI::Slide(bool up) {
    if (!m_Tween_Shift) return;
    m_bIsUP = up;
    g_Func::SetGOActive(m_Btn_UP, false);
    g_Func::SetGOActive(m_Btn_Down, false);
    up ? m_Tween_Shift->PlayForward() : m_Tween_Shift->PlayBackward();
}

void CFightBottomUI::CheckUPDownBtnShow() {
    // The factor is 0 with the panel down and 1 with it up. Anywhere between, say at 0.5, both
    // arrows stay hidden.
    g_Func::SetGOActive(m_Btn_UP, m_Tween_Shift->Factor() == 0);
    g_Func::SetGOActive(m_Btn_Down, m_Tween_Shift->Factor() == 1);
}
