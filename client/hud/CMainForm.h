#pragma once
// The main screen: what stays over the map while one walks about. It opens what lies behind its buttons, and
// makes room for fights and cut-scenes. Its panels (StatusPanel, FollowerPanel, PowerUpList …) are
// components of the same object; each follows the records that it shows by itself.
#include "client/base/ui/CBaseView.h"

class CJoinFightManager;
class CUI_MarqueeMsgForm;
class TweenColor;

class CMainForm final : public CSingleView<CMainForm> {
public:
    static void Describe(Description<CMainForm>& type);

    void Appear() { SetVisible(true); }  // around cut-scenes
    void Disappear() { SetVisible(false); }
    void ShowButtons();  // none over a fight; each frame, and at once when a field comes or goes
    void InTown();       // until the scene ends: the panel of the player's town in place of the upper buttons

    // The friends, the guild and whatever else one does with others stand in a panel of their own. Any form
    // that shows closes it.
    void TriggerSocialPanel();
    void CloseSocialPanel();
    bool HasClosePopInfo();  // for the back key; false when there was nothing to close

    enum class PKBtn { Normal, Pressed = 2 };
    void SetPKBtnStatus(PKBtn state);

    // What the template binds to buttons. The first one is for those behind which there is nothing yet.
    void ShowUnPublished();
    void OpenBtn_AnnouncementForm();
    void ShowOwnPage();   // of the bag, for the own portrait
    void ShowPetsPage();  // and for that of the pet
    void OpenForum();
    void DoAllRecovery();

    void StopChatFlash();  // the chat button flashes from a new line on, until the chat is opened

    // Announcements pass over the screen, on the map or in fights.
    void PlayMarquee();
    void MoveMarquee(bool toFight);  // the one that runs goes on there

private:
    void SetVisible(bool visible);
    void ShowSocialPanel(bool shown);
    void ChooseFightMode(void (CJoinFightManager::*mode)());
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

    Ref<CUI_MarqueeMsgForm> m_MarqueeMsgForm, m_MarqueeMsgFormForFight;
    Ref<TweenColor> m_btnChat_ColorTween;
    Ref<SceneObject> m_town, m_Panel_Social, m_Btn_Town, m_btn_Firum, m_Icon_AutoPlaying;
};
