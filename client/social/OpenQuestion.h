#pragma once
// The one yes/no question of another player that may be open at a time: an invitation into a team or a guild,
// a wish to join, a friend request. It times out after ten seconds, and ends unanswered at logout.
#include <functional>
#include <string>

#include "client/base/app/CBaseManage.h"

class OpenQuestion final : public CBaseManage {
public:
    static constexpr float C_AutoResonseTime = 10;

    enum Answer : uint8_t { Yes = 1, No, NoAnswer };  // as the server knows them

    struct Question {
        int from = 0;      // the player who asks, and stands beside the text
        std::string text;  // without one no box shows, and only the time answers
        bool portrait = false;
        std::function<void(Answer)> send;  // called once at most
        std::function<bool()> mayAccept;   // optional; false, and the player is asked again
    };

    bool IsBusy() const;  // with a question, a fight or a cut-scene: refuse a new one at once
    void Ask(Question question);

private:
    void OnFrame() override;
    void ResetOnLogout() override;
    void Show();
    void Reply(Answer answer);
    void Withdraw();

    Question m_open;  // without `send` there is none
    int m_box = 0;    // its number in the dialogue box
    float m_fWaitResponeTime = 0;
};
