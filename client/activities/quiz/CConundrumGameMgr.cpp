/*
 * Turns the quiz packets into QuizState and tells the form what to draw. A round is opened for
 * answering by RevQuestion, closed by C_SSendChooseAns and settled by RevAnswerAndLife, while a
 * local countdown ticks beside it. After RevActivityOver the lists that arrive are taken as
 * results. The state is changed before the form is called, because the form reads it back from
 * here.
 */
#include "client/activities/quiz/CConundrumGameMgr.h"

#include "client/activities/quiz/CUI_ConundrumGameForm.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/ReadName.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/map/CMap.h"

using gString::STR;

namespace {

constexpr int kSeconds = 6;  // for an answer
constexpr const char *kTickSound = "wav0145", *kAnswerSound = "wav0152";
constexpr int kAnswerAgain = 73024, kTheRanks = 72280, kBeforeRank = 30096, kAfterRank = 30097,
              kColon = 80201;
constexpr int kNotNow = 1200157, kHasBegun = 1200153;
enum Request : uint8_t { kLeave = 2, kAnswer };

void Send(const PacketText& fields) { Manager<CConnect>()->SedMessage(57, 8, fields); }

}  // namespace

void CConundrumGameMgr::RevEnterGame() {
    CMap::StayHere();
    m_state = {.TakesPart = true};
    Form<CUI_ConundrumGameForm>()->Appear();
}

void CConundrumGameMgr::RevLeaveGame() {
    m_state = {};
    Form<CUI_ConundrumGameForm>()->Disappear();
}

void CConundrumGameMgr::RevMsg(PacketReader& in) {
    const auto code = in.Read<uint8_t>();
    if (code == 1 || code == 2) Tell(code == 1 ? kNotNow : kHasBegun);
}

void CConundrumGameMgr::SendLeave() {
    // Keeps StartQuestion from opening the form again if another question still arrives.
    m_state.TakesPart = false;
    Send(PacketWriter().Write<uint8_t>(kLeave));
}

void CConundrumGameMgr::RevQuestion(PacketReader& in) {
    m_state.AnsKey = in.Read<uint16_t>();
    m_state.QuestionStr = ReadLine(in);
    for (std::string& answer : m_state.AnswerList) answer = ReadLine(in);
    m_state.Ans = m_state.GetAns = 0;
    m_state.IsCanAns = true;
    StartQuestion();
}

void CConundrumGameMgr::RevQuestionOnGameover(PacketReader& in) {
    // Ans, GetAns and IsCanAns stay as the last round left them, so a GetAns still set goes on
    // refusing clicks.
    m_state.QuestionStr = ReadLine(in);
    StartQuestion();
}

void CConundrumGameMgr::StartQuestion() {
    m_state.miCountDown = kSeconds;
    const auto form = Form<CUI_ConundrumGameForm>();
    // A form that was hidden, as by a fight, is opened by the next question and draws it on
    // appearing. Otherwise SetNewQuestion draws it, or does nothing if the form isn't showing.
    const bool isBackFromFight = m_state.TakesPart && !form->Visible() && !QZ::FightShows();
    isBackFromFight ? form->Appear() : form->SetNewQuestion();
    // A tick left over from the last question would run beside the new one and count down twice a
    // second.
    CancelDelayed(&CConundrumGameMgr::RunCountDown);
    Delay(1, &CConundrumGameMgr::RunCountDown);
}

void CConundrumGameMgr::RunCountDown() {
    // A state reset between two ticks has set the count to 0, which ends the chain here without a
    // sound.
    if (m_state.miCountDown < 1) return;
    QZ::PlaySEB(kTickSound);
    // Six seconds give six ticks: the first turns 6 into 5, the last turns 1 into 0 and orders no
    // other.
    if (--m_state.miCountDown > 0) Delay(1, &CConundrumGameMgr::RunCountDown);
}

bool CConundrumGameMgr::C_SSendChooseAns(int index) {
    // One answer a round: Ans and IsCanAns bar a second one until RevQuestion or RevAnswerAgain
    // resets both, and GetAns bars one that comes after the solution.
    if (!m_state.IsCanAns || m_state.GetAns || m_state.Ans || index < 1 || index > QuizState::QAnswerCount)
        return false;
    m_state.Ans = static_cast<uint8_t>(index);
    m_state.IsCanAns = false;
    Send(PacketWriter().Write<uint8_t>(kAnswer, m_state.Ans).Write<uint16_t>(m_state.AnsKey));
    QZ::PlaySEB(kAnswerSound);
    return true;
}

void CConundrumGameMgr::RevAnswerAgain() {
    m_state.Ans = 0;
    m_state.IsCanAns = true;
    UIHandle::ChatMsgFormAdd(0, STR(kAnswerAgain), 0);
}

void CConundrumGameMgr::RevAnswerAndLife(PacketReader& in) {
    m_state.GetAns = in.Read<uint8_t>();
    // Stores the new count and keeps the old one for the form: going from 3 lives to 2 leaves 3
    // here and 2 in the state.
    const int livesBefore = std::exchange(m_state.PlayerLife, in.Read<uint8_t>());
    const auto result = in.Read<uint8_t>();
    // With the question emptied, a form that appears now shows the waiting text instead of a
    // settled question.
    ForgetQuestion();
    if (!m_state.IsEnd) Form<CUI_ConundrumGameForm>()->ShowAnswerAndLife(result, livesBefore);
}

void CConundrumGameMgr::ForgetQuestion() {
    m_state.QuestionStr.clear();
    m_state.AnswerList = {};
}

void CConundrumGameMgr::RevActivityOver() {
    m_state.IsEnd = true;
    ForgetQuestion();
    Form<CUI_ConundrumGameForm>()->ShowWaiting();
}

void CConundrumGameMgr::RevRank(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    m_state.QNameList.clear();
    // Assumed until the player is found in the list below. Before the end it has no effect, since
    // the form looks at it only once IsLastResult is set.
    m_state.IsMissEnd = true;
    // Stops early when fewer than four bytes are left, even if the count promises more entries.
    for (int left = in.Read<uint8_t>(); left > 0 && in.Left() >= 4; --left) {
        const auto player = ReadPlayer(in);
        if (player) m_state.QNameList.push_back(player->Name);
        if (!m_state.IsEnd) continue;
        m_state.IsLastResult = true;
        if (player.Get() == me.Get()) m_state.IsMissEnd = false;
    }
    Form<CUI_ConundrumGameForm>()->ShowPlayerNameList();
}

void CConundrumGameMgr::RevFinallyRank(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    m_state.QNameList.clear();
    UIHandle::ChatMsgFormAdd(me->ID(), STR(kTheRanks), 0);
    const int count = in.Read<uint8_t>();
    for (int rank = 1; rank <= count && !in.AtEnd(); ++rank) {
        m_state.QNameList.push_back(ReadName(in));
        const std::string place = STR(kBeforeRank) + std::to_string(rank) + STR(kAfterRank) + STR(kColon);
        UIHandle::ChatMsgFormAdd(me->ID(), place + m_state.QNameList.back().Shown(), 0);
    }
    Form<CUI_ConundrumGameForm>()->ShowPlayerNameList();
}
