#pragma once
// What lies over a house: its buttons, the bar of whoever makes something, and the panels for furniture,
// posts, music and making. It is no managed form, and lasts as long as the house is shown.
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Rows.h"
#include "client/base/ui/Watch.h"

class CFollowNpc;

class CHouseForm final : public CSingleView<CHouseForm> {
public:
    static CallbackList& OnClosePanels();  // forms of others that give way to its panels close themselves
    static int PanelsClosed() { return s_closed; }  // how often; questions that give way to them end then

    Ref<CFollowNpc> MakeNpc;  // the pet that makes something; the bar follows it

    void Appear();  // the menu of the selected furniture
    void OpenOwnFur();
    void OpenComputerForm();
    void OpenPillarForm();
    void OpenMusicCenter();
    void MakeFormDisAppear();
    void ClosePanels();

    void OnFrame() override;

private:
    void OnCreate() override;
    void CompleteMake();
    void DoAskSavePillar();
    void SelectBGMFunc(int track);
    void ShowTimeBar();

    inline static int s_closed = 0;
    Ref<SceneObject> Form_OwnFur, Form_MusicCenter, Form_Pillar, m_menu;
    Rows m_tracks;
    Watch<bool> m_fights;
    Ref<SceneObject> BtnOwnFur, BtnCompleteMake, BtnOpenComputerForm, TimeBar;
};
