/*
 * Wires the buttons of the main screen to the forms and managers behind them, and decides in each
 * frame which of them show. OnCreate makes the connections once; after that OnFrame reads the
 * player, the settings and the chat buffer, while taps and announcements come in as callbacks. The
 * social panel is registered as a form of its own, so that others coming up can close it. Two
 * marquees, one for the map and one for fights, share the announcements, and a running text can be
 * handed from one to the other.
 */
#include "client/hud/CMainForm.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CForumData.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/MainButton.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/base/ui/WebPage.h"
#include "client/chars/Cplayer.h"
#include "client/events/guide/CUI_MissionGuideForm.h"
#include "client/fight/CJoinFightManager.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/fightui/autoplay/CUI_AutoPlayForm.h"
#include "client/hud/Announcements.h"
#include "client/hud/CUI_Form_Announcement.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/hud/CUI_MarqueeMsgForm.h"
#include "client/hud/HintMarks.h"
#include "client/hud/PowerUpList.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "client/pvp/siege/COrgOccupiedBattleMgr.h"
#include "client/shop/mall/CUI_Shop.h"
#include "client/social/chat/CUI_ChatMsgForm.h"
#include "client/social/chat/CUI_NewChatMsgForm.h"
#include "client/social/chat/ChatBuffer.h"
#include "client/social/guild/CUI_GuildForm.h"
#include "client/town/CTownManager.h"
#include "engine/input/Input.h"
#include "engine/widgets/Tween.h"

static const TypeName<CMainForm> kName;

namespace {

constexpr int kNotOpenYet = 1700011;
constexpr int kTownLevel = 10;

// Looks pressed as long as what it has opened is there.
void Hold(Ref<Button> button, bool held) {
    // Callers pass the result of a lookup, so a template may lack the button.
    if (!button) return;
    const char* pressed = "Button_Round_Pressed";
    // The held look is got by putting the pressed picture in place of the normal and hover ones;
    // the button stays usable and can be tapped again to close what it opened.
    button->SetPictures(held ? pressed : "Button_Round", held ? pressed : "Button_Round_Hover", pressed);
}

}  // namespace

// The strings are what templates refer to, so renaming one here breaks the buttons bound to it,
// even though the code still compiles.
void CMainForm::Describe(Description<CMainForm>& type) {
    type.Method("ShowUnPublished", &CMainForm::ShowUnPublished);
    type.Method("TriggerSocialPanel", &CMainForm::TriggerSocialPanel);
    type.Method("CloseSocialPanel", &CMainForm::CloseSocialPanel);
    type.Method("OpenBtn_AnnouncementForm", &CMainForm::OpenBtn_AnnouncementForm);
    type.Method("DoAllRecovery", &CMainForm::DoAllRecovery);
    type.Method("ShowOwnPage", &CMainForm::ShowOwnPage);
    type.Method("ShowPetsPage", &CMainForm::ShowPetsPage);
}

void CMainForm::OnCreate() {
    // Both events lead to the same method, which does nothing while the panel is closed, so it
    // doesn't matter if a form raises both.
    UIHandle::FormAppeared().Add(Callback::To(this, &CMainForm::CloseSocialPanel));
    UIHandle::FormCameInFront().Add(Callback::To(this, &CMainForm::CloseSocialPanel));
    CSingleView::OnCreate();
    for (const auto& [path, get] : MainButtons())
        if (const auto form = get()) form->OpenWith(Child<Button>(path));
    m_Panel_Social = Child("Socially");
    m_Btn_Town = Child("Btn_Town");
    if (const auto button = Child<Button>("Btn_Town"))
        button->onClick.Set(Callback::To(Manager<CTownManager>(), &CTownManager::Send_EnterTown));
    g_Func::SetGOActive(m_Panel_Social, false);
    Collider::MarkSpending(Child("Btn_Restore"));
    // The three buttons share one handler, and each hands it the manager's method that sets its
    // mode.
    OnClick("Btn_Watch", &CMainForm::ChooseFightMode, &CJoinFightManager::SetGuest);
    OnClick("Btn_Join", &CMainForm::ChooseFightMode, &CJoinFightManager::SetJoin);
    OnClick("Btn_Challenge", &CMainForm::ChooseFightMode, &CJoinFightManager::SetPK);
    // Both marquees are components of this object and differ in the display that they create. Both
    // must exist before the announcements are connected below.
    m_MarqueeMsgForm = Object().Add<CUI_MarqueeMsgForm>();
    m_MarqueeMsgForm->CreateObjForNormal();
    m_MarqueeMsgFormForFight = Object().Add<CUI_MarqueeMsgForm>();
    m_MarqueeMsgFormForFight->CreateObjForFight();
    if (const auto form = Form<CUI_MissionGuideForm>())
        form->SetMainFormBtn(Child<Button>("Btn_mission"), Child<Button>("Btn_missionClose"));
    if (const auto mall = Child<Button>("Btn_BackGround_1/Btn_9")) {  // usable also while the mall loads
        mall->onClick.Set(Callback::To(Form<CUI_Shop>(), &CBaseForm::TriggerAppear));
        // Added beside the first action, so one tap both toggles the mall and tells the hint
        // marks.
        mall->onClick.Add(Callback::To(Manager<HintMarks>(), &HintMarks::ShopOpened));
    }
    if (const auto guild = Child<Button>("Btn_19"))
        guild->onClick.Set(Callback::Do(this, CUI_GuildForm::OpenGuild));
    if (const auto siege = Child<Button>("Btn_SiegeWar"))
        siege->onClick.Set(
            Callback::To(Manager<COrgOccupiedBattleMgr>(), &COrgOccupiedBattleMgr::C_SSendGetStateInfo));
    if (const auto chat = Child<Button>("Btn_Chat"))
        chat->onClick.Set(Callback::Do(this, CUI_ChatMsgForm::SwitchActive));
    m_Icon_AutoPlaying = Child("Icon_AutoPlaying");
    if (const auto icon = Child<Button>("Icon_AutoPlaying"))
        icon->onClick.Set(Callback::To(Form<CUI_AutoPlayForm>(), &CBaseForm::TriggerAppear));
    m_btnChat_ColorTween = Child<TweenColor>("Btn_Chat");
    m_btn_Firum = Child("Btn_Firum");
    OnClick("Btn_Firum", &CMainForm::OpenForum);  // not by name, or any template could open a page
    if (const auto texts = Manager<Announcements>()) {
        texts->onNew.Add(Callback::To(this, &CMainForm::PlayMarquee));
        // Clearing empties both, since either may hold a text when the player logs out.
        for (const auto& marquee : {m_MarqueeMsgForm, m_MarqueeMsgFormForFight})
            texts->onCleared.Add(Callback::To(marquee, &CUI_MarqueeMsgForm::ResetData));
    }
}

void CMainForm::OnDestroy() {
    if (const auto texts = Manager<Announcements>()) texts->onNew.Remove(this, &CMainForm::PlayMarquee);
}

// Chooses by the state at the moment the text comes in; one that is already running changes over
// through MoveMarquee.
void CMainForm::PlayMarquee() { (QZ::IsFighting() ? m_MarqueeMsgFormForFight : m_MarqueeMsgForm)->Play(); }

void CMainForm::OnFrame() {
    ShowButtons();
    const auto player = QZ::InGamePlayer();
    // Hidden up to level 9, shown from level 10, and hidden as long as there is no player.
    g_Func::SetGOActive(m_Btn_Town, player && player->Lv() >= kTownLevel);
    g_Func::SetGOActive(m_Icon_AutoPlaying, CAutoPlayManager::Works() && !QZ::FightShows());
    const auto settings = Manager<ServerSettings>();
    // Without settings the button shows; only a setting that says review hides it.
    g_Func::SetGOActive(m_btn_Firum, !settings || !settings->isReview());
    const auto chat = Manager<ChatBuffer>();
    // The exchange takes the mark off even if the flash can't start, so one packet counts once. A
    // tween that is already running is left alone, or each new line would start the flash over.
    if (chat && std::exchange(chat->IsGetChatPack, false) && m_btnChat_ColorTween &&
        !m_btnChat_ColorTween->Enabled())
        m_btnChat_ColorTween->PlayForward();
}

void CMainForm::StopChatFlash() {
    if (!m_btnChat_ColorTween) return;
    m_btnChat_ColorTween->Rewind();
    // Switched off as well as rewound, because OnFrame starts the flash only when the tween isn't
    // enabled.
    m_btnChat_ColorTween->SetEnabled(false);
}

void CMainForm::SetVisible(bool visible) {
    Object().SetActive(visible);
    // The hot keys and the chat lines are forms of their own and have to be switched along with
    // this object.
    Form<CUI_HotKeyForm>()->SetVisible(visible);
    const auto chat = Form<CUI_NewChatMsgForm>();
    visible ? chat->Appear() : chat->Disappear();
}

void CMainForm::MoveMarquee(bool toFight) {
    const auto to = toFight ? m_MarqueeMsgFormForFight : m_MarqueeMsgForm;
    const auto from = toFight ? m_MarqueeMsgForm : m_MarqueeMsgFormForFight;
    // Only a running text is handed over, and before the other marquee is told to play, so that it
    // goes on there. With nothing running, the other one is still told to play.
    if (from->mbMarqueeEnable()) to->ChangeShowObj(from);
    to->Play();
}

void CMainForm::ShowButtons() {
    const bool fights = QZ::FightShows();
    for (const char* part : {"Status", "Btn_BackGround_2", "Btn_BackGround_3"})
        g_Func::SetGOActive(Child(part), !fights);
    // At most one of these two shows: the upper buttons until InTown has made the town's panel,
    // that panel afterwards, and neither over a fight.
    g_Func::SetGOActive(Child("Btn_BackGround_1"), !fights && !m_town);
    g_Func::SetGOActive(m_town, !fights);
    if (fights) CloseSocialPanel();
}

void CMainForm::InTown() { m_town = QZ::InstanceGameObject("TownPanel", &Object()); }

void CMainForm::TriggerSocialPanel() {
    if (!m_Panel_Social || Input::IsSecondTap()) return;  // a double tap counts as one
    // Closed whichever way the panel is about to turn, so the two lists don't lie over each other.
    if (const auto list = PowerUpList::Instance()) list->ClosePoweUpList();
    ShowSocialPanel(!m_Panel_Social->IsSelfActive());
}

// It closes when another form comes in front; so it may only show after it has come there itself.
void CMainForm::ShowSocialPanel(bool shown) {
    shown ? UIHandle::AddOneAppearForm(m_Panel_Social) : UIHandle::DelOneDisappearForm(m_Panel_Social);
    // Comes after the registration: the event raised there calls CloseSocialPanel, which finds the
    // panel still inactive and leaves it. The other way round, the panel would close as it opens.
    m_Panel_Social->SetActive(shown);
    Hold(Child<Button>("Btn_BackGround_1/Btn_5"), shown);
}

void CMainForm::CloseSocialPanel() {
    if (m_Panel_Social && m_Panel_Social->IsSelfActive()) ShowSocialPanel(false);
}

bool CMainForm::HasClosePopInfo() {
    // False lets the back key go on to something else; true tells the caller that this press has
    // been used up.
    if (!m_Panel_Social || !m_Panel_Social->IsSelfActive()) return false;
    CloseSocialPanel();
    return true;
}

void CMainForm::ChooseFightMode(void (CJoinFightManager::*mode)()) {
    CloseSocialPanel();
    (*Manager<CJoinFightManager>().*mode)();
}

void CMainForm::SetPKBtnStatus(PKBtn state) {
    // Only Pressed holds the button down; another state gives it its normal pictures back.
    Hold(Child<Button>("Btn_BackGround_1/Btn_1"), state == PKBtn::Pressed);
}

void CMainForm::ShowUnPublished() { Tell(kNotOpenYet); }

void CMainForm::OpenForum() { ShowWebPage(DataMgrs::ForumData->ForumURL(), kNotOpenYet); }

void CMainForm::OpenBtn_AnnouncementForm() {
    if (Input::IsSecondTap()) return;  // a double tap counts as one
    Manager<HintMarks>()->SetRedHint(HintMarks::Announcement, false);
    const auto news = Form<CUI_Form_Announcement>();
    // An open form is toggled shut. Otherwise only the download starts here; the form appears by
    // itself once the file has come or has failed for good.
    news->Visible() ? news->TriggerAppear() : news->LoadAnnouncementSetting();
}

void CMainForm::DoAllRecovery() { CThingManage::DoAllRecovery(); }

void CMainForm::ShowOwnPage() { Form<CUI_ItemForm>()->TogglePage(0); }

void CMainForm::ShowPetsPage() {
    const auto player = QZ::InGamePlayer();
    // The pet's PosOrder serves as the page of the bag, where page 0 is the player's own. Without
    // a fighting pet the tap does nothing.
    if (player && player->m_cGoFightNpc) Form<CUI_ItemForm>()->TogglePage(player->m_cGoFightNpc->PosOrder);
}
