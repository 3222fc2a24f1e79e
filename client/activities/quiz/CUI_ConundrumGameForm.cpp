/*
 * Draws the quiz from the state that CConundrumGameMgr keeps, and hands clicks back to it. The
 * manager calls in when something has come, and these calls switch between waiting, question and
 * result; OnFrame follows the values that change in between, such as the countdown and the
 * pointer. Each switch goes through ClearResult, which also stops the delayed calls of the screen
 * before. Most entry points return at once while the form or its template isn't there, and
 * OnAppearDo catches up from the state.
 */
#include "client/activities/quiz/CUI_ConundrumGameForm.h"

#include "client/actions/CRoleAction.h"
#include "client/activities/quiz/CConundrumGameMgr.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/chars/Cplayer.h"
#include "client/chars/looks/CharacterView.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/WidgetEvents.h"
#include "engine/text/Label.h"

using g_Func::SetGOActive;
using g_Func::SetLabelShow;

namespace {

constexpr int kWaitForQuestion = 72234, kWaitForRanks = 72233;
constexpr const char *kNewLifeSound = "wav0150", *kRightSound = "wav1610";
constexpr int C_MaxCountDown = 10;  // pictures
constexpr double kResultSeconds = 3;
constexpr uint8_t kFacesFront = 3, kFacesLeft = 2;

const QuizState& Quiz() { return Manager<CConundrumGameMgr>()->State(); }
std::string AnswerPart(int answer, const char* part) { return Format("Choose/Choose_{0}/{1}", answer, part); }

}  // namespace

void CUI_ConundrumGameForm::OnCreateDo() {
    m_answers = Child("Choose");
    m_names = Rows(Child("parent_PlayerNameList"));
    OnClick("Btn_Exit", &CUI_ConundrumGameForm::LeaveGame);
    for (int answer = 1; answer <= QuizState::QAnswerCount; ++answer) {
        const std::string path = Format("Choose/Choose_{0}", answer);
        OnClick(path, &CUI_ConundrumGameForm::ClickAnswer, answer);
        const auto button = Child<Button>(path);
        if (!button) continue;
        const auto trigger = button->Object().GetOrAdd<EventTrigger>();
        trigger->onHoverOver.Set(Callback::To(this, &CUI_ConundrumGameForm::PointAt, answer));
        // Leaving a button points at answer 0, which matches none of the four and so removes the
        // frame.
        trigger->onHoverOut.Set(Callback::To(this, &CUI_ConundrumGameForm::PointAt, 0));
    }
}

void CUI_ConundrumGameForm::OnAppearDo() {
    if (const auto me = QZ::InGamePlayer()) CharacterView::Of(*FShowObj()).Show(*me);
    // Drops the values remembered from the last showing, so that they aren't taken for what is on
    // the screen now.
    m_drawn = {};
    FocusAns = 0;
    ShowPlayerNameList();
    // The first question may have come before the template.
    Quiz().QuestionStr.empty() ? ShowWaiting() : SetNewQuestion();
    // Draws marks, time and lives at once instead of a frame later.
    OnFrame();
}

void CUI_ConundrumGameForm::OnFrame() {
    if (!Showing()) return;
    const QuizState& quiz = Quiz();
    // A chosen answer holds the frame wherever the pointer goes: with 2 chosen and the pointer on
    // 3, both values are 2. With none chosen they are 0 and 3 for chosen and focus. Once the right
    // answer is known both are 0, which leaves the room to the result icons.
    const int chosen = quiz.GetAns ? 0 : quiz.Ans, focus = quiz.GetAns || chosen ? chosen : FocusAns;
    if (!m_drawn.Changed(focus, chosen, quiz.miCountDown, quiz.PlayerLife)) return;
    MarkAnswer("Icon_Focus", focus);
    MarkAnswer("Label_Chosen", chosen);  // the frame alone is also that of the pointer
    ShowLast("TimeBox/Time{0}", C_MaxCountDown, quiz.miCountDown);
    ShowLast("parent_Lifes/Life{0}", QuizState::QDefLifeCount, quiz.PlayerLife);
}

void CUI_ConundrumGameForm::ShowLast(const char* pictures, int all, int shown) {
    // The pictures go out from the first on: with 6 of 10 seconds left, 5 to 10 are lit, and with
    // 2 of 6 lives, 5 and 6. At 0 none is.
    for (int i = 1; i <= all; ++i) SetGOActive(Child(Format(pictures, i)), i > all - shown);
}

void CUI_ConundrumGameForm::MarkAnswer(const char* mark, int answer) {
    for (int i = 1; i <= QuizState::QAnswerCount; ++i) SetGOActive(Child(AnswerPart(i, mark)), i == answer);
}

void CUI_ConundrumGameForm::Pose(E_Pose pose, uint8_t direction) {
    const auto figure = Child<CRoleAction>("Role");
    if (!figure) return;
    figure->SetDirection(direction);
    figure->SetPose(pose);
}

void CUI_ConundrumGameForm::ClearResult() {
    // Stops a ShowWaiting still due from the last result, which would hide a new question, and the
    // CountDots chain, which would otherwise run twice after a second ShowWaiting.
    CancelAllDelayed();
    Pose(E_Pose::Stand, kFacesFront);
    MarkAnswer("Icon_correct", 0);
    MarkAnswer("Icon_incorrect", 0);
    SetGOActive(Child("Icon_miss"), false);
    ShowIcons();
}

void CUI_ConundrumGameForm::ShowIcons() {
    const QuizState& quiz = Quiz();
    // Until the final list is in, having no lives means lost. From then on the list decides,
    // whatever the lives say.
    const bool lost = quiz.IsLastResult ? quiz.IsMissEnd : quiz.PlayerLife == 0;
    SetGOActive(Child("Icon_gameover"), lost);
    SetGOActive(Child("Icon_gameclear"), quiz.IsLastResult && !lost);
}

void CUI_ConundrumGameForm::ShowWaiting() {
    if (!Showing()) return;
    ClearResult();
    SetGOActive(Child("Question_parent"), false);
    SetGOActive(m_answers, false);
    SetGOActive(Child("Label_WaittinMsg"), true);
    m_dots = FocusAns = 0;
    CountDots();
}

void CUI_ConundrumGameForm::CountDots() {
    if (!Showing()) return;
    const std::string text = gString::STR(Quiz().IsEnd ? kWaitForRanks : kWaitForQuestion);
    SetLabelShow(Child<Label>("Label_WaittinMsg"), text + std::string(m_dots, '.'));
    // Runs through 0, 1 and 2 dots, one step a second.
    m_dots = (m_dots + 1) % 3;
    Delay(1, &CUI_ConundrumGameForm::CountDots);
}

void CUI_ConundrumGameForm::SetNewQuestion() {
    if (!Showing()) return;
    const QuizState& quiz = Quiz();
    ClearResult();
    SetGOActive(Child("Label_WaittinMsg"), false);
    SetGOActive(Child("Question_parent"), true);
    SetLabelShow(Child<Label>("Question_parent/Question"), quiz.QuestionStr);
    // A player without lives sees the question but gets no buttons.
    SetGOActive(m_answers, quiz.PlayerLife > 0);
    for (int i = 0; i < QuizState::QAnswerCount; ++i) {
        SetLabelShow(Child<Label>(AnswerPart(i + 1, "Label")), quiz.AnswerList[i]);
        WidgetEvents::LetRead(Child(Format("Choose/Choose_{0}", i + 1)));  // a wrong answer costs a life
    }
}

void CUI_ConundrumGameForm::ShowAnswerAndLife(uint8_t result, int livesBefore) {
    using enum CConundrumGameMgr::Result;
    if (!Showing()) return;
    const QuizState& quiz = Quiz();
    ClearResult();
    // Somebody who was out before this question gets no result, just the cleared screen. Losing
    // the last life, from 1 to 0, still goes on below.
    if (livesBefore == 0 && quiz.PlayerLife == 0) return;
    // ClearResult has just lit it if the lives are at 0. ShowWaiting lights it again when the
    // result's time is up.
    SetGOActive(Child("Icon_gameover"), false);  // not before the result that ends it has been seen
    SetGOActive(Child("Icon_miss"), result == kMissed);
    MarkAnswer("Icon_correct", quiz.GetAns);
    if (result == kWrong) {
        MarkAnswer("Icon_incorrect", quiz.Ans);
        Pose(E_Pose::Hit, kFacesLeft);
    }
    // A right answer can also bring a life: going from 3 to 4 plays the sound for that instead of
    // the usual one.
    if (result == kRight) QZ::PlaySEB(quiz.PlayerLife > livesBefore ? kNewLifeSound : kRightSound);
    // A question that comes sooner cancels this through ClearResult.
    Delay(kResultSeconds, &CUI_ConundrumGameForm::ShowWaiting);
}

void CUI_ConundrumGameForm::ShowPlayerNameList() {
    if (!Showing()) return;
    const auto& names = Quiz().QNameList;
    m_names.Fill(static_cast<int>(names.size()), [&](Ref<SceneObject> row, int index) {
        SetLabelShow(g_Func::GetChildComponent<Label>(row, "Label_PlayerName"), names[index].Shown());
    });
    // The final list can change who has lost, so the icons are judged anew.
    if (Quiz().IsLastResult) ShowIcons();
}

void CUI_ConundrumGameForm::ClickAnswer(int answer) {
    // The result can be ignored: a refused click leaves the state as it is, and an accepted one is
    // drawn by OnFrame from Ans.
    Manager<CConundrumGameMgr>()->C_SSendChooseAns(answer);
}

void CUI_ConundrumGameForm::LeaveGame() {
    Manager<CConundrumGameMgr>()->SendLeave();
    Disappear();
}
