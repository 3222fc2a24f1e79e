#pragma once
// The settings: switches and volumes, the way back to a safe place, logging out, and the buttons that open
// the panels beside this file.
#include "client/base/ui/CBaseForm.h"

class CUI_SystemForm final : public CBaseForm {
public:
    void ClearSerialInput();  // the gift code has been taken

private:
    std::string MyObjName() const override { return "Form_System"; }
    void OnCreate() override;
    void OnCreateDo() override;
    void OnAppearDo() override;
    void AfterShowStateChange() override;

    template <class View>
    void AddPanel(const char* path, const char* button);
    void ShowSwitches();
    void Switch(int flag);
    void ChangeVolume(bool music, float step);
    void ShowVolumes();

    void OnClickReturn();
    void OnSelectRebornPos(int idx);
    void OnClickReviewFight();
};
