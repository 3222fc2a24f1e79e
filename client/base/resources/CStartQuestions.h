#pragma once
// What the player is asked while the game gets ready:
// one question after the other, each until it is answered.
#include <deque>
#include <string>

#include "engine/core/Component.h"

class CStartQuestions final : public Component {
public:
    void Ask(std::string text, Callback confirmed, Callback declined = {});
    void AskToRetry(Callback confirmed, Callback declined = {});  // what could not be fetched

private:
    void OnFrame() override;
    void Answer(bool confirmed);

    struct Question {
        std::string text;
        Callback confirmed, declined;
    };
    std::deque<Question> m_questions;  // the first one is shown
};
