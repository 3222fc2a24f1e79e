/*
 * Plays seeded random rounds on top of a Playthrough and decides whether the game has come through
 * them. Round::Each makes one Round for each seed, hands it to the play and counts an exception as
 * a failed round, so the checks report by throwing. A play acts through steps, taps and driver
 * lines, gets back into the game with ComeBack and then calls one of the two large checks,
 * ExpectOrder or ExpectFreshGame. While a round lives, it listens to the log; the errors gathered
 * there make ExpectNoErrors fail until ForgetErrors drops them.
 */
#include "tour/wild/Round.h"

#include <filesystem>
#include <mutex>
#include <regex>
#include <span>

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CBlackMask.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/events/CEventManage.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/items/CThing.h"
#include "client/login/LoginAccounts.h"
#include "client/map/CMap.h"
#include "engine/app/Driver.h"
#include "engine/app/Target.h"
#include "engine/core/World.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/widgets/Button.h"
#include "tour/program/StagedFight.h"

namespace {

constexpr int kAskQuit = 20394;
constexpr int kMostAnswers = 3000;       // on the way back to the map; a fight takes many
constexpr double kLongestWayBack = 900;  // seconds, to the game
constexpr double kPuzzled = 10;          // seconds, until somebody who can't go on tries the back key

std::mutex g_logLock;  // others than the game's thread log, too

// Where a finger can press it now; nothing when it is hidden or covered.
std::optional<Vec2> Pressable(std::string_view path) {
    try {
        // PlaceToPress throws std::runtime_error when there is nowhere to press. For the callers
        // here that is an ordinary answer; other exceptions pass through.
        return Target::PlaceToPress(path);
    } catch (const std::runtime_error&) {
        return std::nullopt;
    }
}

// Form_WarningMsg serves for other questions as well, so only its text tells this one apart.
bool AsksToQuit() {
    const auto question = Target::Find("Form_WarningMsg/Lab_Msg");
    return Target::IsShown(question) && Target::TextOf(*question) == gString::STR(kAskQuit);
}

// Goes by the buttons' names, in capitals or not: "Btn_Close_1" and "Btn_X" fit, "Btn_Max"
// doesn't, as the x must follow an underscore or stand alone. A button counts only if a finger at
// its centre would hit the button itself.
std::vector<Vec2> ClosingButtons() {
    static const std::regex kCloses("close|fold|exit|cancel|leave|later|refuse|prev$|_x$|^x$",
                                    std::regex::icase);
    std::vector<Vec2> places;
    for (const auto& button : QZ::FormRoot()->GetAllBelow<Button>(false)) {
        if (!std::regex_search(button->Object().Name(), kCloses)) continue;
        const Vec2 place = Target::PixelsOf(button->Object()).Center();
        if (Input::ObjectAtPixels(place) == &button->Object()) places.push_back(place);
    }
    return places;
}

void ExpectFreeThings() {
    const Cplayer& me = *QZ::InGamePlayer();
    // Begins at slot 1. While the automatic play works, it may hold items, so nothing is expected
    // then.
    for (int slot = 1; slot < std::ssize(me.Thing); ++slot)
        if (me.Thing[slot]->SelectedKind() && !CAutoPlayManager::Works())
            throw std::runtime_error(fmt::format("something still holds the item in slot {}", slot));
}

// Empty when the map is free. Only the middle of the screen is tried, so the forms along the edges
// don't matter, and neither does something of the scene itself that stands there.
std::string WhatHidesTheMap() {
    if (!QZ::IsInGame()) return "the scene doesn't come";
    if (QZ::IsFighting()) return "a fight goes on";
    const auto cover = Input::ObjectAtPixels(Vec2(Screen::PixelWidth(), Screen::PixelHeight()) * 0.5f);
    return cover && cover->IsBelow(*QZ::FormRoot()) ? cover->Path() + " stays" : "";
}

}  // namespace

Round::Round(const std::string& world, std::string aTour, std::seed_seq& seed, const std::string& pictures)
    : Playthrough(world, pictures), tour(std::move(aTour)), dice(seed) {
    const std::lock_guard guard(g_logLock);  // somebody may log before the former one is known
    m_former = Log::Listen([this](Log::Level level, std::string_view where, std::string_view text) {
        const std::lock_guard guard(g_logLock);
        // The former listener still gets everything; this one only adds the errors to its set,
        // where the same message counts once.
        if (m_former) m_former(level, where, text);
        if (level == Log::Level::Error) m_errors.insert(fmt::format("{}: {}", where, text));
    });
}

// The listener refers to this round, so it has to be gone before the round is.
Round::~Round() { Log::Listen(m_former); }

bool Round::Each(const char* kind, const Wild::Options& options, const std::function<void(Round&)>& play,
                 const std::function<void(uint32_t)>& prepare) {
    int failed = 0;
    // A round depends on its own seed only, so that it can be played again alone.
    for (uint32_t seed = options.seed; seed < options.seed + options.rounds; ++seed) {
        // With three tours, seed 7 takes the one at index 1. A start at seed 7 with one round
        // therefore plays just that round again, as long as the list of tours is the same.
        const std::string& tour = options.tours[seed % options.tours.size()];
        fmt::print("wild {}: seed {} in {}\n", kind, seed, std::filesystem::path(tour).stem().string());
        std::fflush(stdout);
        // Comes before the round is made, so a game that it plays itself is over by then. It also
        // stands outside the try: a failure that should count must be passed on to the play, as
        // Late does.
        if (prepare) prepare(seed);
        std::seed_seq sequence{seed};
        Round round(options.world, tour, sequence);
        try {
            play(round);
        } catch (const std::exception& error) {
            fmt::print("wild {}: seed {} FAILED: {}\n", kind, seed, error.what());
            ++failed;
        }
    }
    fmt::print("wild {}: {} of {} rounds failed\n", kind, failed, options.rounds);
    return failed == 0;
}

void Round::PlayPart() {
    const double share = dice.Roll(0, 1000) / 1000.0;
    // A draw of 437 in a tour of 50 steps gives 21.85, so the tour stops at step 22, or at the
    // first one after it at which the player is in the game. If there is none, the tour runs to
    // its end.
    const auto stops = [&](size_t step, size_t steps) { return step >= share * steps && IsPlaying(); };
    if (!Play(tour, stops)) throw std::runtime_error("the tour itself fails");
    Input::Reset();  // a finger may still be down
    outage.reset();  // in a tour about that
    serversRun = true;
    if (!QZ::IsInGame()) LogIn("rich");
}

void Round::Do(const std::string& line) {
    // The driver waits by means of Step, so afterStep and the restart after quitting work during
    // its waits, too.
    Driver(client.Application(), tour, {[this] { Step(); }, "", false}).Do(line);
}

// The order of the paths is their rank: only the first one that can be pressed gets a tap.
bool Round::TapFirst(std::span<const char* const> paths) {
    for (const char* path : paths)
        if (const auto place = Pressable(path)) return Tap(*place), true;
    return false;
}

void Round::Step() {
    Playthrough::Step();
    // An interruption or a stray tap may end the program. It is started again, as a player would
    // do, and the round goes on.
    if (App::IsQuitting()) {
        client.Restart();
        for (int i = 0; i < 2; ++i) Playthrough::Step();
    }
    if (afterStep) afterStep();
}

void Round::Steps(int frames) {
    for (int i = 0; i < frames; ++i) Step();
}

// Down and up each get a frame of their own, so a tap lasts two steps. SlowLine counts on that.
void Round::Tap(Vec2 pixels) {
    for (const auto phase : {Input::Phase::Began, Input::Phase::Ended}) {
        Input::FeedPointer(0, phase, pixels);
        Step();
    }
}

void Round::PressBack() {
    for (const bool down : {true, false}) {
        Input::FeedKey({Input::Key::Back, down, false, false});
        Step();
    }
}

std::set<std::string> Round::ShownForms() {
    std::set<std::string> names;
    // Only the forms directly below the root. FlyMsgPanel is left out, so that it never counts as
    // a difference between two screens.
    for (SceneObject* form : QZ::FormRoot()->Children())
        if (form->IsActive() && form->Name() != "FlyMsgPanel") names.insert(form->Name());
    return names;
}

void Round::LoseLine() {
    for (GameServer* one : {&server, &secondServer})
        for (Visitor& visitor : one->visitors) visitor.line.Disconnect();
    // Goes on until the login scene is there and no message is left to confirm, since one may
    // still cover it. After 100 tries of ten frames it gives up.
    for (int i = 0; !Manager<GameRoot>()->InLoginScene() || Pressable("Form_WarningMsg/Btn_Confirm"); ++i) {
        if (i == 100) throw std::runtime_error("the loss of the line doesn't lead to the login");
        Steps(10);
        if (const auto confirm = Pressable("Form_WarningMsg/Btn_Confirm")) Tap(*confirm);
    }
}

// Waits for the login screen itself, so it may be called while that is still loading. The account
// goes into both inputs.
void Round::LogIn(const std::string& account) {
    Do("until shown UI_Login 20");
    Do("wait 1");
    if (const auto read = Pressable("Form_maintain/Btn_Sliced")) Tap(*read);
    // The form for the account may be open already; the button that leads to it is needed only
    // otherwise.
    if (!Target::IsShown(Target::Find("Form_IdPassword"))) {
        Do("until shown Btn_OtherID 20");
        Do("tap Btn_OtherID");
        Do("until shown Form_IdPassword");
    }
    LoginAccounts::Instance()->SetInputs(account, account);
    Do("tap Btn_Login_L");
    Do("until shown Form_CharacterSelect");
    Do("tap Select_L/Btn_Login");
    Do("until shown UI_Main 20");  // a new day's calendar may hide the rest
    Do("wait 1");
}

// A fight or an open question counts as playing, too; only the connection, the scene and the
// loading matter.
bool Round::IsPlaying() {
    const auto game = Manager<GameRoot>();
    return QZ::IsInGame() && Manager<CConnect>()->IsConnecting() && !game->InLoginScene() &&
           !game->IsLoading() && !Form<CBlackMask>()->Visible();
}

void Round::ComeBack() {
    constexpr const char* kWays[] = {"Form_WarningMsg/Btn_Confirm", "Form_maintain/Btn_Sliced",
                                     "Btn_PLAYimmediately", "Btn_Login_L", "Select_L/Btn_Login"};
    const double end = World::Time() + kLongestWayBack;
    double last = World::Time();                                     // that something happened
    // Three looks in a row, 30 frames apart, must find him playing. One that doesn't sets the
    // count back to 0.
    for (int calm = 0; calm < 3; IsPlaying() ? ++calm : calm = 0) {  // the line may break once more
        if (World::Time() > end) throw std::runtime_error("there is no way back");
        Steps(30);
        const bool hasChoice = Pressable("Form_WarningMsg/Btn_Cancel").has_value();  // the player's alone
        // While the game logs in again by itself, nobody taps in between, unless it puts a
        // question with a choice. The continue still runs the loop's counting of calm looks.
        if (IsPlaying() || (Manager<CAutoPlayManager>()->m_bIsRelogin && !hasChoice)) continue;
        const bool isPuzzled = World::Time() > last + kPuzzled;
        if (isPuzzled) PressBack();
        // Either the back key or one of the ways, never both in one turn. Both set the time back,
        // so the back key comes only after ten seconds in which nothing could be pressed.
        if (isPuzzled || TapFirst(kWays)) last = World::Time();
    }
}

// Does nothing outside a fight, without a player on the server, or when the fight isn't a staged
// one.
void Round::EndStagedFight() {
    if (Visitor* me = QZ::IsFighting() ? FindMe() : nullptr)
        if (auto& staged = StagedFight::Current(*me)) staged->End();
}

// Presses back until the game asks whether to quit, which is taken as the sign that the back key
// finds nothing more to close. Whatever opens on the way gets an answer.
void Round::BackToMap() {
    // The ways out before the ways on.
    constexpr const char* kAnswers[] = {"Form_WarningMsg/Btn_Cancel",     "Form_WarningMsg/Btn_Confirm",
                                        "Form_maintain/Btn_Sliced",       "se_TalkMsgFormPlus/btn_cancel_1",
                                        "se_TalkMsgFormPlus/Btn_Close_1", "se_TalkMsgFormPlus/btn_ok_1",
                                        "AC_ShorMsgForm/btn_cancel_1",    "AC_ShorMsgForm/btn_ok_1"};
    std::string inTheWay = "something stays open";
    for (int i = 0; i < kMostAnswers; ++i, Steps(20)) {
        if (Manager<GameRoot>()->InLoginScene()) LogIn("rich");
        // Comes before the answers below, or one of them might confirm the question and end the
        // program.
        if (AsksToQuit()) {
            PressBack();
            inTheWay = WhatHidesTheMap();
            if (inTheWay.empty()) return;
            // The back key closes only some forms; the others have a button for it.
            if (const auto buttons = ClosingButtons(); !buttons.empty()) Tap(dice.Pick(buttons));
        }
        std::optional<Vec2> answer;
        if (QZ::IsFighting()) answer = Pressable("Form_WarningMsg/Btn_Confirm");  // flee
        // Some games are left only by giving them up.
        for (const char* path : std::span(kAnswers).subspan(i > kMostAnswers / 2))
            if (!answer) answer = Pressable(path);
        // Any of six choices, so that a talk which leads round in a circle is left sooner or
        // later. One that isn't there gives no place, and the tap below moves the talk on.
        if (!answer) answer = Pressable(fmt::format("se_TalkMsgFormPlus/Selection {}", dice.Roll(1, 6)));
        if (answer)
            Tap(*answer);
        else if (Target::IsShown(Target::Find("se_TalkMsgFormPlus")))
            Tap({Screen::PixelWidth() * 0.5f, Screen::PixelHeight() * 0.8f});
        else
            PressBack();
    }
    throw std::runtime_error("the back key doesn't lead to the map: " + inTheWay);
}

// The errors come last, so that those which the walking and the waiting bring about count as well.
void Round::ExpectOrder() {
    EndStagedFight();
    ExpectWalking();
    Do("until same-bag");
    Do("until same-balances");
    ExpectNoErrors();
}

void Round::ExpectFreshGame() {
    const uint16_t scene = QZ::InGamePlayer()->SceneNum();
    // Noted before ExpectOrder, which closes forms on its way to the map. The same goes for the
    // held items and the loading picture.
    auto shown = ShownForms();
    shown.erase("Form_Loginbonus");                                                // opens once a day
    if (Manager<CEventManage>()->DoingEvent()) shown.erase("se_TalkMsgFormPlus");  // as the server told
    ExpectFreeThings();
    if (Manager<CLoadingAnimManager>()->IsShowing()) throw std::runtime_error("the loading picture stays");
    ExpectOrder();
    client.Restart();
    Steps(60);
    ComeBack();
    // Another scene may show other forms, so the comparison would mean nothing.
    if (QZ::InGamePlayer()->SceneNum() != scene) return;  // he has walked through a door meanwhile
    const auto usual = ShownForms();
    // Only forms that the old client had in excess are a failure; what shows just after the
    // restart may differ freely.
    for (const std::string& form : shown)
        if (!usual.contains(form)) throw std::runtime_error(form + " still shows");
}

void Round::ExpectWalking() {
    constexpr const char* kPause[] = {"AC_ShorMsgForm/btn_ok_1"};  // who makes something is asked first
    for (int i = 0; i < 60; ++i) {
        BackToMap();                                           // the last tap may have hit somebody
        if (const auto wayOut = Pressable("TopInfo/Btn_1")) {  // of the own town, where nobody walks
            Tap(*wayOut);
            Steps(60);
            continue;
        }
        const auto player = QZ::InGamePlayer();
        if (CMap::IsLedByOthers(*player) || player->isVender) return;  // he may not, then
        const Vec2 before = player->LocalPos();
        // Somewhere in the middle part of the screen, away from the edges. A single tap may hit an
        // obstacle or a person, hence up to 60 tries at different places.
        Tap({Screen::PixelWidth() * dice.Roll(30, 70) / 100.f,
             Screen::PixelHeight() * dice.Roll(30, 75) / 100.f});
        Steps(30);
        // He may have gone with his scene during the steps, so the pointer is tested again.
        if (player && player->LocalPos() != before) return;
        TapFirst(kPause);
    }
    const auto player = QZ::InGamePlayer();
    throw std::runtime_error(fmt::format("the player can't walk in scene {} at {}, {}", player->SceneNum(),
                                         player->LocalPos().x, player->LocalPos().y));
}

void Round::Quietly(const std::function<void()>& provoke) {
    constexpr auto kAboveAll = static_cast<Log::Level>(static_cast<int>(Log::Level::Error) + 1);
    Log::SetLevel(kAboveAll);
    // A shared_ptr calls its deleter even for a null pointer, so the level is set back at the end
    // of the scope, also when provoke throws.
    const std::shared_ptr<void> restore(nullptr, [](void*) { Log::SetLevel(Log::Level::Warning); });
    provoke();
    // Clears everything noted so far, not only what provoke caused. Errors that should count have
    // to be checked before.
    server.unanswered.clear();
    ForgetErrors();
}

void Round::ExpectNoErrors() {
    // Requests without an answer are logged as errors, so the listener puts them into m_errors
    // with the rest.
    for (const auto& [type, kind] : server.unanswered)
        Log::Error("server", "has no answer to ({}, {})", type, kind);
    // Locked only after the logging above: the listener takes the same lock, which one thread
    // can't take twice.
    const std::lock_guard guard(g_logLock);
    if (!m_errors.empty())
        throw std::runtime_error(fmt::format("the log says: {}", fmt::join(m_errors, "; ")));
}
