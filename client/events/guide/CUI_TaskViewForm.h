#pragma once
// The mission book: what the player has finished and what is under way, and how far he is with one of them.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Rows.h"
#include "client/base/ui/Watch.h"

class CUI_TaskViewForm final : public CBaseForm {
private:
    struct rOneTaskInfo {
        uint16_t ID;         // the mark that is set at its end, and has its name
        uint16_t MissionID;  // the one that has its steps
        bool Finished;
    };

    std::string MyObjName() const override { return "Form_TaskView"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnFrame() override;
    void RefreshShowObj();
    void TaskCheck();
    void TurnPage(int by);
    void SelTaskTitle(uint16_t uID);

    Rows m_rows;
    std::vector<rOneTaskInfo> TaskList;
    int byNowPage = 1;
    uint16_t m_chosen = 0, m_mission = 0;  // the latter has the steps that are shown
    Watch<uint8_t> m_step;
};
