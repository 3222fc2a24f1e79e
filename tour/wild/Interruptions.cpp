// Things come in between, one while the other still shows: the line breaks during a question, a fight begins
// under a finger. There is always a way on, and nobody answers what he can't have read.
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/net/Session.h"
#include "client/base/types/GBig5Fun.h"
#include "engine/core/World.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "sample/server/fight/Fights.h"
#include "tour/wild/Round.h"

namespace {

// Notes what was answered before anybody could have read it.
class Questions {
public:
    // Runs after each step of the round. A hidden form counts as empty text, so a question that
    // closes and comes back with the same words starts its reading time anew.
    void Look() {
        for (Box& box : m_boxes) {
            std::string text;
            if (const auto form = World::Find(box.form); form && form->IsActive()) {
                for (const auto& label : form->GetAllBelow<Label>(false))
                    text += StripMarks(label->Text()) + " ";
                // Buttons can be made while a form is open, so they are looked up again at each
                // call; Watch skips those it knows.
                for (const auto& button : form->GetAllBelow<Button>(false)) Watch(*button, box);
            }
            if (text != box.text) box.text = text, box.since = World::RealTime();
        }
    }
    std::set<std::string> unread;

private:
    // The handlers from Watch keep a reference to their box, so boxes must not move. A fixed array
    // sees to that; a growing vector would not.
    struct Box {
        const char* form;
        std::string text;
        double since = 0;
    };

    void Watch(Button& button, const Box& box) {
        constexpr double kReading = 0.3;  // seconds
        // Look comes by with the same buttons frame after frame. Without the set of ids each call
        // would hang one more handler on the button.
        if (!m_watched.insert(Ref<Button>(&button).Id()).second) return;
        button.onClick.Add(Callback::Do(&button, [&] {
            // Text and time are those of the last Look, which runs at the end of a step, so they
            // tell what showed before this click and not what the click changes. A question first
            // seen at 12.0 s and answered at 12.2 s is noted; answered at 12.4 s it is not.
            if (World::RealTime() - box.since < kReading) unread.insert(box.text);
        }));
    }

    Box m_boxes[3]{{"Form_WarningMsg"}, {"se_TalkMsgFormPlus"}, {"AC_ShorMsgForm"}};
    std::set<uint64_t> m_watched;
};

struct Interruption {
    const char* name;
    const char* command;  // of the server
};
// ComeFromOthers goes by how a command begins: "send 0 " is followed by a cut of the line, and
// "fight" is left out where no fight can begin. A new entry has to fit these prefixes.
constexpr Interruption kByServer[] = {
    {"lost line", "cut"},
    {"login elsewhere", "send 0 19"},
    {"sent away", "send 0 255"},
    {"restart", "send 0 65"},
    {"maintenance", "send 5 25 10 t:維護"},
    {"fight", "fight 12001"},
    {"end of a fight", "leave-fight"},
    {"another map", "goto 102 520 800"},
    {"another place", "goto 101 1010 1020"},
    {"new level", "level 60"},
    {"next day", "next-day"},
    {"ten minutes", "skip 600"},
    {"new goods", "new-goods"},
};
// The id is filled in by fmt at run time, so a literal brace would have to be doubled, and a bad
// field shows only when its entry is drawn.
constexpr Interruption kByStranger[] = {
    // {0} is the player
    {"challenge", "ask 11 2 2 i:{0} w:0"}, {"invitation", "ask 13 7 i:{0}"},
    {"wish to join", "ask 13 1 i:{0}"},    {"friendship", "ask 14 2 i:{0}"},
    {"trade", "ask 25 1 i:{0}"},
};

// Nothing when it isn't possible now.
std::string ComeFromOthers(Round& round) {
    const bool isByServer = round.dice.Percent(60);
    const Interruption& one = isByServer ? round.dice.Pick(kByServer) : round.dice.Pick(kByStranger);
    const std::string_view command = one.command;
    const Visitor* me = Round::IsPlaying() ? round.FindMe() : nullptr;
    // An empty name tells the callers that nothing came, and Interrupt leaves it out of its list.
    // "leave-fight" passes, as it doesn't begin with "fight".
    if (!me || (command.starts_with("fight") && !CanFight(*me))) return "";
    if (isByServer) {
        round.Do(fmt::format("server {}", command));
        if (command.starts_with("send 0 ")) {  // it hangs up then
            // Up to five frames lie between the message and the cut, so the client meets the lost
            // line at different stages of its reaction. If it has left by itself by then, there is
            // nobody to cut off.
            round.Steps(round.dice.Roll(0, 5));
            if (round.FindMe()) round.Do("server cut");
        }
    } else {
        // The frame number keeps apart strangers who come at different times: frame 12345 gives
        // 路人345.
        const std::string name = fmt::format("路人{}", World::FrameCount() % 1000);
        round.Do("server resident " + name);
        // Looked up again, because the command may have changed who is connected. The stranger
        // asks only if he stands in the player's scene.
        me = round.FindMe();
        if (!me || !me->server.Find(GBig5Fun::GetBytes(name))->SharesSceneWith(*me)) return "";
        round.Do(fmt::format("server as {} {}", name, fmt::format(fmt::runtime(one.command), me->Id())));
    }
    return one.name;
}

// Under a finger that rests or moves, too.
std::string ComeUnderFinger(Round& round) {
    // Half the time both places are the same, so the finger rests. It is finger 1, while
    // Round::Tap uses finger 0.
    const Vec2 from = round.Somewhere(), to = round.dice.Percent(50) ? from : round.Somewhere();
    Input::FeedPointer(1, Input::Phase::Began, from);
    round.Steps(round.dice.Roll(1, 15));
    Input::FeedPointer(1, Input::Phase::Moved, to);
    std::string name = ComeFromOthers(round);
    round.Steps(round.dice.Roll(1, 15));
    // Lifted even when nothing came, or the finger would stay down during all that follows.
    Input::FeedPointer(1, Input::Phase::Ended, to);
    round.Step();
    return name.empty() ? name : name + " under a finger";
}

std::string ComeFromPlayer(Round& round) {
    const int chance = round.dice.Roll(1, 100);
    if (chance <= 30) return round.PressBack(), "back key";
    // When a log-out isn't possible, these ten percent go to the double tap as well.
    if (chance <= 40 && Round::IsPlaying() && !Round::ShownForms().contains("Form_WarningMsg"))
        return Manager<GameRoot>()->DoAskLogout(), "log-out";
    const Vec2 place = round.Somewhere();
    round.Tap(place);
    round.Steps(round.dice.Roll(0, 20));
    round.Tap(place);
    return "double tap";
}

void Interrupt(Round& round) {
    constexpr int kLongestPause = 180;  // frames
    std::vector<std::string> all;
    for (int left = round.dice.Roll(2, 3); left > 0; --left) {
        const int chance = round.dice.Roll(1, 100);
        const std::string name = chance <= 40   ? ComeFromOthers(round)
                                 : chance <= 60 ? ComeUnderFinger(round)
                                                : ComeFromPlayer(round);
        // Half of the pauses are at most 18 frames long, so that the next thing often comes while
        // the last one still shows; the others may last up to 180.
        const int pause = round.dice.Roll(0, round.dice.Percent(50) ? kLongestPause : kLongestPause / 10);
        round.Steps(pause);
        if (!name.empty()) all.push_back(fmt::format("{}, {:.1f} s", name, pause * World::kFrame));
    }
    fmt::print("    {}\n", fmt::join(all, "; "));
    std::fflush(stdout);
}

}  // namespace

// Each round plays a part of its tour, then interrupts it options.count times. After each time the
// game must find its way back by itself or with plain answers, and is then examined.
bool Wild::Interruptions(const Options& options) {
    Log::SetLevel(Log::Level::Error);  // the lost lines are no news
    return Round::Each("interruptions", options, [&](Round& round) {
        Questions questions;
        round.afterStep = [&] { questions.Look(); };
        round.PlayPart();
        round.Steps(20);  // what the tour leaves open has been read
        for (int time = 0; time < options.count; ++time) {
            round.ForgetErrors();
            const unsigned session = Session::Number();
            Interrupt(round);
            round.EndStagedFight();
            round.ComeBack();
            // With the same session number the running client must still agree with the server.
            // After a new login it is also compared with a client that has just started, as forms
            // or held items of the old session might be left over.
            session == Session::Number() ? round.ExpectOrder() : round.ExpectFreshGame();
            if (!questions.unread.empty())
                throw std::runtime_error(
                    fmt::format("answered unread: {}", fmt::join(questions.unread, "; ")));
        }
    });
}
