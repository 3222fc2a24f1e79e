#include "client/hud/CMainForm.h"

#include "client/actions/CUI_EmotionActionForm.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CForumData.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CJoinFightManager.h"
#include "client/hud/Announcements.h"
#include "client/hud/CUI_Form_Announcement.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/hud/CUI_MarqueeMsgForm.h"
#include "client/hud/HintMarks.h"
#include "client/hud/PowerUpList.h"
#include "client/hud/system/CUI_SystemForm.h"
#include "client/itemforms/CUI_ItemForm.h"
#include "client/items/CThingManage.h"
#include "engine/web/WebRequest.h"

static const TypeName<CMainForm> kName;

namespace {

constexpr int kNotOpenYet = 1700011;
constexpr int kTownLevel = 10;

// Looks pressed as long as what it has opened is there.
void Hold(Ref<Button> button, bool held) {
    if (!button) return;
    const char* pressed = "Button_Round_Pressed";
    button->SetPictures(held ? pressed : "Button_Round", held ? pressed : "Button_Round_Hover", pressed);
}

}  // namespace

void CMainForm::Describe(Description<CMainForm>& type) {
    type.Method("ShowUnPublished", &CMainForm::ShowUnPublished);
    type.Method("TriggerSocialPanel", &CMainForm::TriggerSocialPanel);
    type.Method("CloseSocialPanel", &CMainForm::CloseSocialPanel);
    type.Method("OpenForum", &CMainForm::OpenForum);
    type.Method("OpenBtn_AnnouncementForm", &CMainForm::OpenBtn_AnnouncementForm);
    type.Method("DoAllRecovery", &CMainForm::DoAllRecovery);
}

void CMainForm::OnCreate() {
    UIHandle::FormAppeared().Add(Callback::To(this, &CMainForm::CloseSocialPanel));
    CSingleView::OnCreate();
    m_Panel_Social = Child("Socially");
    m_Btn_Town = Child("Btn_Town");
    g_Func::SetGOActive(m_Panel_Social, false);
    OnClick("Btn_Watch", &CMainForm::ChooseFightMode, &CJoinFightManager::SetGuest);
    OnClick("Btn_Join", &CMainForm::ChooseFightMode, &CJoinFightManager::SetJoin);
    OnClick("Btn_Challenge", &CMainForm::ChooseFightMode, &CJoinFightManager::SetPK);
    if (const auto form = Form<CUI_SystemForm>()) form->OpenWith(Child<Button>("Btn_BackGround_2/Btn_6"));
    m_MarqueeMsgForm = Object().Add<CUI_MarqueeMsgForm>();
    m_MarqueeMsgForm->CreateObjForNormal();
    m_MarqueeMsgFormForFight = Object().Add<CUI_MarqueeMsgForm>();
    m_MarqueeMsgFormForFight->CreateObjForFight();
    if (const auto form = Form<CUI_ItemForm>()) form->OpenWith(Child<Button>("Btn_BackGround_2/Btn_1"));
    if (const auto form = Form<CUI_EmotionActionForm>()) form->OpenWith(Child<Button>("Btn_20"));
    const auto settings = Manager<ServerSettings>();
    g_Func::SetGOActive(Child("Btn_Firum"), !settings || !settings->isReview());
    if (const auto texts = Manager<Announcements>()) {
        texts->onNew.Add(Callback::To(this, &CMainForm::PlayMarquee));
        for (const auto& marquee : {m_MarqueeMsgForm, m_MarqueeMsgFormForFight})
            texts->onCleared.Add(Callback::To(marquee, &CUI_MarqueeMsgForm::ResetData));
    }
}

void CMainForm::OnDestroy() {
    if (const auto texts = Manager<Announcements>()) texts->onNew.Remove(this, &CMainForm::PlayMarquee);
}

void CMainForm::PlayMarquee() { (QZ::IsFighting() ? m_MarqueeMsgFormForFight : m_MarqueeMsgForm)->Play(); }

void CMainForm::OnFrame() {
    const auto player = QZ::InGamePlayer();
    g_Func::SetGOActive(m_Btn_Town, player && player->Lv() >= kTownLevel);
}

void CMainForm::SetVisible(bool visible) {
    Object().SetActive(visible);
    Form<CUI_HotKeyForm>()->SetVisible(visible);
}

void CMainForm::MoveMarquee(bool toFight) {
    const auto to = toFight ? m_MarqueeMsgFormForFight : m_MarqueeMsgForm;
    const auto from = toFight ? m_MarqueeMsgForm : m_MarqueeMsgFormForFight;
    if (from->mbMarqueeEnable()) to->ChangeShowObj(from);
    to->Play();
}

void CMainForm::InFight(bool bIsInFight) {
    for (const char* part : {"Status", "Btn_BackGround_1", "Btn_BackGround_2", "Btn_BackGround_3"})
        g_Func::SetGOActive(Child(part), !bIsInFight);
    if (bIsInFight) CloseSocialPanel();
}

void CMainForm::TriggerSocialPanel() {
    if (!m_Panel_Social) return;
    if (const auto list = PowerUpList::Instance()) list->ClosePoweUpList();
    m_Panel_Social->SetActive(!m_Panel_Social->IsSelfActive());
    Hold(Child<Button>("Btn_BackGround_1/Btn_5"), m_Panel_Social->IsSelfActive());
}

void CMainForm::CloseSocialPanel() {
    if (m_Panel_Social && m_Panel_Social->IsSelfActive()) TriggerSocialPanel();
}

bool CMainForm::HasClosePopInfo() {
    if (!m_Panel_Social || !m_Panel_Social->IsSelfActive()) return false;
    CloseSocialPanel();
    return true;
}

void CMainForm::ChooseFightMode(void (CJoinFightManager::*mode)()) {
    CloseSocialPanel();
    if (const auto joining = Manager<CJoinFightManager>()) (*joining.*mode)();
}

void CMainForm::SetPKBtnStatus(PKBtn state) {
    Hold(Child<Button>("Btn_BackGround_1/Btn_1"), state == PKBtn::Pressed);
}

void CMainForm::ShowUnPublished() { Tell(kNotOpenYet); }

void CMainForm::OpenForum() {
    const std::string& address = DataMgrs::ForumData->ForumURL();
    if (address.empty() || !Web::OpenInBrowser(address)) ShowUnPublished();
}

void CMainForm::OpenBtn_AnnouncementForm() {
    Manager<HintMarks>()->SetRedHint(HintMarks::Announcement, false);
    Form<CUI_Form_Announcement>()->LoadAnnouncementSetting();
}

void CMainForm::DoAllRecovery() { CThingManage::DoAllRecovery(); }
