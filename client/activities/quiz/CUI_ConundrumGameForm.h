#pragma once
// The screen of the quiz: question, answers, time, lives, who is still in, and the player's own figure. The
// server opens it, and CConundrumGameMgr tells it what has come.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Rows.h"
#include "client/base/ui/Watch.h"

enum class E_Pose;

class CUI_ConundrumGameForm final : public CBaseForm {
public:
    void SetNewQuestion();
    void ShowAnswerAndLife(uint8_t result, int livesBefore);  // for three seconds
    void ShowWaiting();                                       // for the next question, or for the ranks
    void ShowPlayerNameList();

private:
    std::string MyObjName() const override { return "Form_Conundrum"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnFrame() override;
    bool Showing() const { return Visible() && m_answers; }

    void ClickAnswer(int answer);
    void PointAt(int answer) { FocusAns = answer; }
    void LeaveGame();
    void ClearResult();
    void ShowIcons();
    void CountDots();
    void Pose(E_Pose pose, uint8_t direction);
    void MarkAnswer(const char* mark, int answer);  // 0 for none
    void ShowLast(const char* pictures, int all, int shown);

    Ref<SceneObject> m_answers;
    Rows m_names;
    int FocusAns = 0;  // under the pointer
    int m_dots = 0;    // behind the waiting text
    Watch<int, int, int, int> m_drawn;
};
