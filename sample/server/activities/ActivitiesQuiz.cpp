// The quiz: ten questions for whoever asks the examiner, against three residents. Each right answer is worth
// a stamp; of a day's rounds the best one counts.
#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/activities/Activities.h"
#include "sample/server/events/Events.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/items/Ground.h"

using GTransWordsFunc::ToLocalStr;

namespace {

struct QuizQuestion {
    const char* text;
    std::array<const char*, 4> answers;
    uint8_t right;  // from 1
};
constexpr QuizQuestion kQuestions[] = {
    {"青禾鎮的廣場中間有什麼？", {"一座鐘樓", "一口水井", "一棵大樹", "一座石像"}, 2},
    {"鎮上的客棧是誰開的？", {"鐵蘭", "禾爺爺", "圓嬸", "司機大福"}, 3},
    {"彩虹有幾種顏色？", {"七種", "五種", "六種", "九種"}, 1},
    {"蝌蚪長大以後會變成什麼？", {"小魚", "烏龜", "蜻蜓", "青蛙"}, 4},
    {"出了南門，會走到哪裡？", {"螢火森林", "星落湖", "金風原野", "水晶洞"}, 2},
    {"哪一個節日要吃月餅？", {"端午節", "元宵節", "中秋節", "重陽節"}, 3},
    {"北極星在哪一個星座裡？", {"獵戶座", "天鵝座", "獅子座", "小熊座"}, 4},
    {"想結婚，應該去找誰？", {"紅娘阿喜", "書記阿文", "錢掌櫃", "磨坊老白"}, 1},
    {"一打雞蛋有幾個？", {"十個", "十二個", "十六個", "二十個"}, 2},
    {"漏掉的簽到，要用什麼來補？", {"半價券", "練功券", "補簽卡", "慶典印花"}, 3},
};
constexpr const char* kRivals[] = {"秋生", "螢兒", "阿柴"};
constexpr int kLives = 6, kRivalsKnow = 65;  // percent
constexpr double kToAnswer = 6.5, kPause = 4;

enum Kind : uint8_t { kQuestion = 1, kPlayers, kEnter, kLeave, kResult, kOnlyToWatch = 7, kOver = 9, kRanks };
enum Request : uint8_t { kLeaves = 2, kAnswers };
enum Result : uint8_t { kRight = 1, kWrong, kMissed };

// One round, kept for each visitor on its own. Begin fills it, then AskNext and Judge call each
// other by way of the timer until the questions run out; Finish shows the ranks, and Leave empties
// it. An empty list of players is the sign that no round runs.
struct Quiz {
    struct Player {
        int32_t id;
        PacketText name;
        int lives = kLives;
        size_t lasted = 0;  // who has none left: until which question
    };
    std::vector<Player> players;  // the visitor first; none while no quiz runs
    // How many were asked: the number of the current question from 1, and also the index of the
    // next.
    size_t asked = 0;
    // From the question until the first valid answer or the judgement, and only for a visitor with
    // lives left.
    bool isOpen = false;
    // 0 for none, which can't equal a right answer, as those count from 1.
    uint8_t answer = 0;
    int right = 0;
    ServerClock::Timer next = 0;
};
struct Rewarded {
    int day = 0, stamps = 0;
};

void Send(Visitor& one, Kind kind, const PacketText& fields = {}) {
    one.Send(57, 8, PacketWriter().Write<uint8_t>(kind).WriteBytes(fields));
}

// At most one step is pending. The new one replaces the old, so an early answer moves Judge
// forward instead of letting it run twice.
void Later(Visitor& one, double seconds, void (*step)(Visitor&)) {
    ServerClock::Timer& next = one.State<Quiz>().next;
    one.server.clock.Cancel(next);
    next = one.After(seconds, step);
}

void Reward(Visitor& one) {
    // Set to 0 here, because Finish and then Leave both come through this function for the same
    // round.
    const int right = std::exchange(one.State<Quiz>().right, 0);
    Rewarded& rewarded = one.character->State<Rewarded>();
    const int today = static_cast<int>(one.server.clock.Date());
    if (rewarded.day != today) rewarded = {today};
    if (right <= rewarded.stamps) return;
    // Only the gain over the day's best is paid: after a round with 6 right, one with 8 brings 2
    // more stamps, and one with 5 brings none.
    const int more = right - std::exchange(rewarded.stamps, right);
    GiveOrDrop(one, {kFestivalStamp, static_cast<uint8_t>(more)});
}

void Leave(Visitor& one) {
    Quiz& quiz = one.State<Quiz>();
    if (quiz.players.empty()) return;
    Reward(one);
    // The timer has to go before the state is cleared, since its handle is kept in there.
    // Otherwise the step would still run, on an empty round.
    one.server.clock.Cancel(quiz.next);
    quiz = {};
    Send(one, kLeave);
}

// The visitor, those who answer at the same time, and the residents.
std::vector<Quiz::Player> Everybody(Visitor& one) {
    // A copy, into which the others are inserted behind the visitor. The visitor's own list must
    // not be empty, or begin() + 1 would lie past its end. Of the others only the first player is
    // taken, so that the residents don't appear twice.
    auto players = one.State<Quiz>().players;
    for (Visitor* other : one.server.Players())
        if (const auto& theirs = other->State<Quiz>().players; other != &one && !theirs.empty())
            players.insert(players.begin() + 1, theirs.front());
    return players;
}

void SendThoseStillIn(Visitor& one) {
    auto players = Everybody(one);
    std::erase_if(players, [](const Quiz::Player& player) { return player.lives == 0; });
    PacketWriter out;
    out.Write<uint8_t>(players.size());
    for (const auto& player : players) out.Write<int32_t>(player.id);
    Send(one, kPlayers, out);
}

void Finish(Visitor& one) {
    Send(one, kOver);
    SendThoseStillIn(one);
    auto ranks = Everybody(one);
    // More lives come first, then those who lasted longer: of two without lives, the one out at
    // question 9 stands before the one out at 7. Equal ones keep their order, the visitor in
    // front.
    std::ranges::stable_sort(ranks, std::greater(), [](const Quiz::Player& player) {
        return std::pair(player.lives, player.lasted);
    });
    PacketWriter out;
    out.Write<uint8_t>(ranks.size());
    for (const auto& player : ranks) out.WriteText(player.name);
    Send(one, kRanks, out);
    Reward(one);
    Later(one, 2 * kPause, Leave);
}

void Judge(Visitor& one);

void AskNext(Visitor& one) {
    Quiz& quiz = one.State<Quiz>();
    if (quiz.asked == std::size(kQuestions)) return Finish(one);
    const QuizQuestion& question = kQuestions[quiz.asked++];
    quiz.answer = 0;
    // Without lives the visitor only watches: the text goes out alone, without the number and the
    // answers, and Hear accepts nothing.
    quiz.isOpen = quiz.players[0].lives > 0;
    PacketWriter out;
    if (quiz.isOpen) out.Write<uint16_t>(quiz.asked);
    out.WriteText(ToLocalStr(question.text));
    if (quiz.isOpen)
        for (const char* answer : question.answers) out.WriteText(ToLocalStr(answer));
    Send(one, quiz.isOpen ? kQuestion : kOnlyToWatch, out);
    Later(one, kToAnswer, Judge);
}

void Judge(Visitor& one) {
    Quiz& quiz = one.State<Quiz>();
    // AskNext has already counted this question, hence the - 1.
    const uint8_t right = kQuestions[quiz.asked - 1].right;
    quiz.isOpen = false;
    quiz.right += quiz.answer == right;
    for (auto& player : quiz.players) {
        const bool knows =
            player.id == one.Id() ? quiz.answer == right : one.server.Chance("quiz").Percent(kRivalsKnow);
        // Who has no lives left is skipped, so lives never fall below 0 and lasted keeps the
        // question at which the last one went.
        if (!knows && player.lives && --player.lives == 0) player.lasted = quiz.asked;
    }
    const Result result = quiz.answer == right ? kRight : quiz.answer ? kWrong : kMissed;
    Send(one, kResult, PacketWriter().Write<uint8_t>(right, quiz.players[0].lives, result));
    SendThoseStillIn(one);
    Later(one, kPause, AskNext);
}

Then Begin(Visitor& one, CommandWords&) {
    // A round still running is ended and rewarded before the new one begins.
    Leave(one);
    auto& players = one.State<Quiz>().players;
    // The visitor must be the first: AskNext and Judge read players[0] for the visitor's lives,
    // and Everybody relies on it too.
    players.push_back({one.Id(), one.character->name});
    for (const char* name : kRivals)
        if (const Visitor* rival = one.server.Find(ToLocalStr(name)))
            players.push_back({rival->Id(), rival->character->name});
    Send(one, kEnter);
    SendThoseStillIn(one);
    Later(one, kPause, AskNext);
    return Then::End;
}

void Hear(Visitor& one, PacketReader& in) {
    Quiz& quiz = one.State<Quiz>();
    const auto request = in.Read<uint8_t>(), answer = in.Read<uint8_t>();
    if (request == kLeaves) return Leave(one);
    // An answer to an earlier question is dropped without closing the current one, because the
    // exchange comes last. After it a second answer finds the question closed.
    if (request != kAnswers || in.Read<uint16_t>() != quiz.asked || !std::exchange(quiz.isOpen, false))
        return;
    quiz.answer = answer;
    Later(one, 1, Judge);  // the residents are quick
}

const Answers kQuiz{{57, 8, Hear}};
const EventActions kActions{{"quiz", Begin}};
const On kGoesAway{Hooks::LeaveScene, Leave};
const On kPeace{Hooks::IsLeftInPeace, [](Visitor& one) { return !one.State<Quiz>().players.empty(); }};

}  // namespace
