#pragma once
// The places to which a teleport item carries the player, as a list and as points on a picture of the world.
// The item is the one that the player's m_byToolGridIdx and m_byToolsKind name.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Rows.h"
#include "client/items/ChosenThing.h"

class ScrollView;

class CUI_TransferForm final : public CBaseForm {
private:
    std::string MyObjName() const override { return "Form_Teleport"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void AfterShowStateChange() override;
    void OnThingsChange() override;

    // Points count from 1.
    void FillEntry(Ref<SceneObject> entry, int point);
    void ClickMapObj(int point);
    void CheckIsArrive(int point);
    void DoTransfer(int point);
    void DoNoTransfer();
    void DoScrollToTarget(int point);
    void ShowMapPointHighlight(int point);
    void CloseShowMapPointHighlight() { ShowMapPointHighlight(0); }
    void SetClickFocus(int point);  // 0 for none
    Ref<SceneObject> MapPoint(int point);

    Rows m_rows;
    std::vector<Ref<SceneObject>> m_entries;
    Ref<ScrollView> m_ScrollView_Transfer;
    Vec2 m_v3InitSpringPanelTargetPos;  // where the list rests
    int m_byCurShowMapPointIdx = 0;
    ChosenThing m_tool;
    Question m_question;
    bool m_isOpen = false;
};
