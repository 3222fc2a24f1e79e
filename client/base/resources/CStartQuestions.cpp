/*
 * Queues questions and shows the first in the shared message box. OnFrame puts it up whenever the
 * box is free, and Answer takes it off the queue, so a question whose box was taken over by others
 * comes up again.
 */
#include "client/base/resources/CStartQuestions.h"

#include "client/base/types/gString.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/UIHandle.h"

void CStartQuestions::Ask(std::string text, Callback confirmed, Callback declined) {
    m_questions.push_back({std::move(text), std::move(confirmed), std::move(declined)});
}

void CStartQuestions::AskToRetry(Callback confirmed, Callback declined) {
    constexpr int kTryAgain = 1600002;
    Ask(gString::STR(Texts::kNotDownloaded) + "\n" + gString::STR(kTryAgain), std::move(confirmed),
        std::move(declined));
}

void CStartQuestions::OnFrame() {
    // Others use the box too, and take it from whoever has it.
    if (m_questions.empty()) return;
    const auto box = Form<CUI_WarningMsgForm>();
    if (!box || box->Visible()) return;
    const Question& question = m_questions.front();
    const auto answer = [this](bool confirmed) {
        return Callback::To(this, &CStartQuestions::Answer, confirmed);
    };
    // Without a `declined` callback the box gets an empty one, so Answer(false) never runs for
    // such a question.
    box->showMsg(answer(true), question.declined ? answer(false) : Callback(), question.text);
}

void CStartQuestions::Answer(bool confirmed) {
    // Taken off before its callback runs, since that may ask anew.
    const Question question = std::move(m_questions.front());
    m_questions.pop_front();
    (confirmed ? question.confirmed : question.declined)();
}
