#pragma once
// The quiz: the server puts questions with four answers to all who take part, and each wrong one costs a
// life. Keeps the question, the answer, the lives and the names; CUI_ConundrumGameForm shows them.
#include <array>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/base/types/GivenName.h"

class PacketReader;

struct QuizState {
    static constexpr int QAnswerCount = 4, QDefLifeCount = 6;

    bool TakesPart = false;   // until the player or the server ends it
    uint16_t AnsKey = 0;      // goes back with the answer
    std::string QuestionStr;  // empty once it is settled
    std::array<std::string, QAnswerCount> AnswerList;
    int miCountDown = 0;  // only shows the time; the server ends it
    bool IsCanAns = false;
    uint8_t Ans = 0, GetAns = 0;  // the player's and the right one, from 1; 0 for none yet
    uint8_t PlayerLife = QDefLifeCount;

    std::vector<GivenName> QNameList;  // who is still in; at the end the ranks
    bool IsEnd = false;
    bool IsLastResult = false;  // a list has come after the end
    bool IsMissEnd = false;     // and lacks the player
};

class CConundrumGameMgr final : public CBaseManage {
public:
    enum Result : uint8_t { kRight = 1, kWrong, kMissed };

    const QuizState& State() const { return m_state; }
    bool C_SSendChooseAns(int index);  // false when the player may not answer
    void SendLeave();

    void RevQuestion(PacketReader& in);
    void RevQuestionOnGameover(PacketReader& in);  // without answers, for those who are out
    void RevAnswerAndLife(PacketReader& in);
    void RevAnswerAgain();
    void RevRank(PacketReader& in);
    void RevFinallyRank(PacketReader& in);
    static void RevMsg(PacketReader& in);
    void RevEnterGame();
    void RevLeaveGame();
    void RevActivityOver();

private:
    void ResetOnLogout() override { m_state = {}; }
    void StartQuestion();
    void RunCountDown();
    void ForgetQuestion();

    QuizState m_state;
};
