/*
 * Reads a script into a flat list of steps and runs them in order against the program, feeding
 * pointer, text and key events to Input and letting frames pass in between. Steps that concern the
 * scene ask Target for objects and places, and most that find something not ready yet try again
 * frame by frame until their limit. Failures travel as std::runtime_error, gather the script's
 * line on the way up and make Run return 1. The chosen finger and the fingers' last places outlive
 * a step, so a move or a release goes on from what an earlier press left.
 */
#include "engine/app/Driver.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <filesystem>
#include <iomanip>
#include <map>
#include <mutex>
#include <span>
#include <sstream>
#include <stdexcept>
#include <thread>
#include <utility>

#include "engine/app/App.h"
#include "engine/app/Target.h"
#include "engine/core/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Widget.h"
#include "engine/input/Input.h"
#include "engine/input/WidgetEvents.h"
#include "engine/resource/Files.h"
#include "engine/widgets/TextInput.h"

namespace {

using Words = Driver::Words;
using Clock = std::chrono::steady_clock;

constexpr double kPatience = 10;  // seconds of an `until` that names none
// A move passes through 12 places, one a frame, so the game sees a path and not a jump.
constexpr int kDragFrames = 12;
// This also ends a script that follows itself: the main file has level 0, and level 11 fails.
constexpr int kDeepest = 10;  // scripts within scripts

// The type matters: WaitFor and "not" catch std::runtime_error alone, so a failure that may pass
// with time, or that a script may negate, has to be thrown as one.
template <class... Args>
[[noreturn]] void Fail(fmt::format_string<Args...> format, Args&&... args) {
    throw std::runtime_error(fmt::format(format, std::forward<Args>(args)...));
}

// Quotes hold a word with spaces together, and # starts a comment only where a word would begin:
// `tap "a b" # x` gives tap and a b, while a#b stays one word.
Words Split(const std::string& line) {
    std::istringstream in(line);
    Words words;
    for (std::string word; in >> std::ws && in.peek() != '#' && in >> std::quoted(word);)
        words.push_back(word);
    return words;
}

double Positive(const std::string& text) {
    const double number = detail::ReadNumber(text);
    // The comparison is negated so that a NaN is refused too; 0 is refused, 3600 is not.
    if (!(number > 0 && number <= 3600)) Fail("{} is not between 0 and 3600", text);
    return number;
}

Input::Key KeyOf(const std::string& name) {
    using enum Input::Key;
    static const std::map<std::string, Input::Key> keys = {
        {"back", Back},     {"enter", Enter}, {"tab", Tab},     {"backspace", Backspace},
        {"delete", Delete}, {"left", Left},   {"right", Right}, {"up", Up},
        {"down", Down},     {"home", Home},   {"end", End}};
    const auto key = keys.find(name);
    if (key == keys.end()) Fail("there is no key {}", name);
    return key->second;
}

// The first warning or error of a script. Others than the game's thread log, too.
class Complaint {
public:
    Complaint() {
        const std::lock_guard guard(m_lock);  // somebody may log before the former one is known
        // The former listener is kept and called on, so the log still reaches whoever heard it
        // before.
        m_former = Log::Listen([this](Log::Level level, std::string_view where, std::string_view text) {
            const std::lock_guard guard(m_lock);
            if (m_former) m_former(level, where, text);
            if (level >= Log::Level::Warning && m_text.empty()) m_text = fmt::format("{}: {}", where, text);
        });
    }
    // The lambda holds `this`, so it has to be taken out of the log before the members go.
    ~Complaint() { Log::Listen(m_former); }
    std::string Text() const {
        const std::lock_guard guard(m_lock);
        return m_text;
    }

private:
    Log::Listener m_former;
    mutable std::mutex m_lock;
    std::string m_text;
};

// A static within a function is built on first use, so global Steps and Conditions objects of
// other files can add to it during start-up, in whatever order they are built. Each Row type has a
// table of its own.
template <class Row>
std::map<std::string, Row>& Added() {
    static std::map<std::string, Row> rows;
    return rows;
}

// A name given twice throws. From the constructor of a global object nobody can catch that, and
// the program ends at its start.
template <class Row>
void Add(std::initializer_list<Row> rows) {
    for (const Row& row : rows)
        if (!Added<Row>().emplace(row.name, row).second) Fail("\"{}\" has two meanings", row.name);
}

// Null when the name is unknown. The pointer stays good when more rows are added, as a map doesn't
// move its nodes.
template <class Row>
const Row* FindAdded(const std::string& name) {
    const auto found = Added<Row>().find(name);
    return found == Added<Row>().end() ? nullptr : &found->second;
}

Words Behind(const Words& words, size_t count) { return {words.begin() + count, words.end()}; }

// A condition is "quiet", "shown PATH", "gone PATH", "PATH text TEXT", "PATH has TEXT", an added one, or
// "not" and any of them.
size_t LengthOf(const Words& condition) {
    if (condition.empty()) Fail("the condition isn't complete");
    // Each "not" adds one word: `not shown Bag 5` is 1 + 2 = 3 words long, so for `until` the word
    // at index 3 is the time.
    if (condition[0] == "not") return 1 + LengthOf(Behind(condition, 1));
    // Added names come before quiet, shown and gone here as in Check, and the two orders have to
    // agree. A condition that takes all words leaves none for a time, so `until` falls back on
    // kPatience with it.
    if (const auto* added = FindAdded<Driver::Conditions::Row>(condition[0]))
        return added->words == Driver::kAllWords ? condition.size() : 1 + added->words;
    if (condition[0] == "quiet") return 1;
    // Whatever isn't known counts as the three words of PATH text TEXT; Check finds out whether
    // the middle one means anything.
    return condition[0] == "shown" || condition[0] == "gone" ? 2 : 3;
}

void Check(const Words& condition, const Complaint& complaint) {
    // Makes the indexes below valid. Words beyond the condition are ignored, which lets Until pass
    // its time along with it.
    if (condition.size() < LengthOf(condition)) Fail("the condition isn't complete");
    if (condition[0] == "not") {
        // A missing object counts as not holding as well: `not shown Bag` is true when there is no
        // Bag.
        try {
            Check(Behind(condition, 1), complaint);
        } catch (const std::runtime_error&) {
            return;
        }
        // Stands outside the try, or the catch above would swallow it.
        Fail("it holds");
    } else if (const auto* added = FindAdded<Driver::Conditions::Row>(condition[0])) {
        added->check({condition.begin() + 1, condition.begin() + LengthOf(condition)});
    } else if (condition[0] == "quiet") {
        if (const std::string text = complaint.Text(); !text.empty()) Fail("the log says \"{}\"", text);
    } else if (condition[0] == "shown") {
        Target::FindShown(condition[1]);
    } else if (condition[0] == "gone") {
        const auto object = Target::Find(condition[1]);
        // Null isn't shown, so an object that doesn't exist is gone too, and Path is asked only of
        // one that does.
        if (Target::IsShown(object)) Fail("{} is shown", object->Path());
    } else {
        const std::string text = Target::TextOf(*Target::FindShown(condition[0])), &wanted = condition[2];
        if (condition[1] != "text" && condition[1] != "has")
            Fail("there is no condition \"{}\"", condition[1]);
        // "text" compares by Target::IsText, which can be told to accept longer texts; "has" is
        // content with the words anywhere.
        if (condition[1] == "text" ? !Target::IsText(text, wanted) : text.find(wanted) == text.npos)
            Fail("{} says \"{}\"", condition[0], text);
    }
}

// Nearly everything has one colour.
bool IsEmpty(const Texture& picture) {
    // One counter for each colour of 4 bits a channel: r 0x12, g 0x34, b 0x56 count under 0x135.
    // Alpha plays no part.
    std::vector<size_t> counts(1 << 12);
    size_t most = 0;
    for (const auto& pixel : picture.Pixels())  // neighbouring shades count as one
        most = std::max(most, ++counts[pixel.r >> 4 << 8 | pixel.g >> 4 << 4 | pixel.b >> 4]);
    // In whole numbers: 1280 x 720 are 921600 pixels, so the picture is empty when one shade has
    // more than 921 * 995 = 916395 of them.
    return most > picture.Pixels().size() / 1000 * 995;
}

// Something is drawn of it, and no picture is missing.
void CheckComplete(const std::string& path) {
    const auto object = Target::FindShown(path);
    // Called for its check alone: it throws when the middle of the object lies outside the screen.
    Target::Place(path);
    Quads quads;
    for (const auto& widget : object->GetAllBelow<Widget>(false)) {
        // All widgets draw into the same list, so it is enough that one of them adds something.
        widget->Draw(quads);
        const auto sprite = widget->Get<Sprite>();
        if (sprite && !sprite->Picture().empty() && !sprite->PictureData())
            Fail("{} has no picture \"{}\"", sprite->Object().Path(), sprite->Picture());
    }
    if (quads.vertices.empty()) Fail("{} draws nothing", object->Path());
}

}  // namespace

struct Driver::Private {
    Private(Driver& aDriver, App& anApp, std::string aFile, Options someOptions)
        : driver(aDriver), app(anApp), file(std::move(aFile)), options(std::move(someOptions)) {}

    // Both limits are allowed values. They are checked while the script is read, so the methods
    // may index their `least` words without asking.
    struct Kind {
        size_t least, most;  // words behind the name
        void (Private::*run)(const Words& words);
    };
    // `place` is file and line for the log, `line` the text as written, and `words` lacks the
    // step's name. `run` refers to the driver, so a Step mustn't outlive it.
    struct Step {
        std::string place, line;
        Words words;
        std::function<void(const Words&)> run;
    };
    static const std::map<std::string, Kind> kKinds;
    using Script = std::vector<Step>;
    void Read(const std::string& path, int level, Script& steps);
    void ReadLine(const std::string& line, const std::string& path, const std::string& place, int level,
                  Script& steps);

    void Run(const Step& step);
    void Frame();
    void Frames(double seconds);
    void Point(Input::Phase phase, Vec2 pixels);

    void Wait(const Words& words) { Frames(Positive(words[0])); }
    template <class F>
    auto WaitFor(F check, double seconds);  // until it no longer throws
    void Until(const Words& words);
    void Expect(const Words& words);
    void Repeat(const Words& words);
    void Tap(const Words& words);
    void Drag(const Words& words);
    void Press(const Words& words);
    void Move(const Words& words);
    void Release(const Words&);
    void Type(const Words& words);
    void Key(const Words& words);
    void Picture(const Words& words);
    void TakeFinger(const Words& words);
    void Speed(const Words& words) { speed = Positive(words[0]); }

    Driver& driver;
    App& app;
    // Listens from the driver's construction on and is never cleared, so one warning makes each
    // later `quiet` fail.
    const Complaint complaint;
    const std::string file;
    const Options options;
    // Divides the length of a frame, so 2 halves the pause between steps; it counts only where
    // Frame keeps the time itself.
    double speed = 1;
    Clock::time_point nextFrame = Clock::now();
    struct Finger {
        Vec2 place;  // where it is, or was last
        bool isDown = false;
    };
    std::array<Finger, 2> fingers;
    int finger = 0;                               // that the steps move
    bool isInDoubleTap = false, hurries = false;  // the latter in its second half
};

const std::map<std::string, Driver::Private::Kind> Driver::Private::kKinds = {
    {"wait", {1, 1, &Private::Wait}},
    {"until", {1, kAllWords, &Private::Until}},
    {"expect", {1, kAllWords, &Private::Expect}},
    {"repeat", {2, kAllWords, &Private::Repeat}},
    {"tap", {1, 1, &Private::Tap}},
    {"drag", {2, 2, &Private::Drag}},
    {"press", {1, 1, &Private::Press}},
    {"move", {1, 1, &Private::Move}},
    {"release", {0, 0, &Private::Release}},
    {"finger", {1, 1, &Private::TakeFinger}},
    {"type", {1, 1, &Private::Type}},
    {"key", {1, 1, &Private::Key}},
    {"picture", {1, 50, &Private::Picture}},
    {"speed", {1, 1, &Private::Speed}},
};

void Driver::Private::Read(const std::string& path, int level, Script& steps) {
    const auto text = Files::ReadText(path);
    if (!text || level > kDeepest) Fail("{} {}", path, text ? "follows itself" : "can't be read");
    std::istringstream in(*text);
    // Blank lines and comments count as well, so path:3 is the third line of the file.
    int number = 0;
    for (std::string line; std::getline(in, line);)
        ReadLine(line, path, fmt::format("{}:{}", path, ++number), level, steps);
}

void Driver::Private::ReadLine(const std::string& line, const std::string& path, const std::string& place,
                               int level, Script& steps) {
    Words words = Split(line);
    if (words.empty()) return;
    // A copy, as the erase below overwrites the first word.
    const std::string name = words.front();
    words.erase(words.begin());
    // The path starts from the folder of the script that names it: `follow b.txt` in a/c.txt reads
    // a/b.txt. The other script's steps land in the same list at this point.
    if (name == "follow" && words.size() == 1)
        return Read((std::filesystem::path(path).parent_path() / words[0]).string(), level + 1, steps);
    const auto add = [&](const auto& kind, std::function<void(const Words&)> run) {
        if (words.size() < kind.least || words.size() > kind.most)
            Fail("{}: \"{}\" doesn't take {} words", place, name, words.size());
        steps.push_back({place, line, std::move(words), std::move(run)});
    };
    // The driver's own steps win over an added one of the same name.
    if (const auto own = kKinds.find(name); own != kKinds.end())
        add(own->second, std::bind_front(own->second.run, this));
    else if (const auto* added = FindAdded<Steps::Row>(name))
        add(*added, std::bind_front(added->run, std::ref(driver)));
    else
        Fail("{}: there is no step \"{}\"{}", place, name,
             Added<Steps::Row>().empty() ? "; tours know more: ./test --tour NAME" : "");
}

void Driver::Private::Run(const Step& step) {
    try {
        step.run(step.words);
    } catch (const std::exception& error) {
        Fail("{}: {}", step.line, error.what());
    }
}

void Driver::Private::Frame() {
    if (options.frame) {
        options.frame();
    } else if (app.IsWatched()) {
        app.RunFrame();
    } else {
        std::this_thread::sleep_until(nextFrame);
        const std::chrono::duration<double> length(World::kFrame / speed);
        // Counts from the later of the due time and now, so frames lost to a slow step aren't made
        // up for in a burst.
        nextFrame = std::max(nextFrame, Clock::now()) + std::chrono::duration_cast<Clock::duration>(length);
        app.Step();
    }
    if (App::IsQuitting()) Fail("the program has ended");
}

void Driver::Private::Frames(double seconds) {
    // Counts frames and not the clock: 0.5 seconds are 30 steps of 1/60 s at whatever speed.
    for (int left = RoundEven(seconds / World::kFrame); left > 0; --left) Frame();
}

void Driver::Private::Point(Input::Phase phase, Vec2 pixels) {
    fingers[finger].place = pixels;
    Input::FeedPointer(finger, phase, pixels);
    Frame();
}

// Tries at once and again after each frame, and hands on what the check returns. One second means
// 60 frames and up to 61 tries; 0 seconds mean a single try, whose exception goes straight to the
// caller.
template <class F>
auto Driver::Private::WaitFor(F check, double seconds) {
    for (int left = RoundEven(seconds / World::kFrame);; --left) {
        try {
            return check();
        } catch (const std::runtime_error&) {
            if (left <= 0) throw;
        }
        // Outside the try, so that the end of the program, which Frame throws, isn't taken for a
        // check that may yet succeed.
        Frame();
    }
}

void Driver::Private::Until(const Words& words) {
    const size_t length = LengthOf(words);
    WaitFor([&] { Check(words, complaint); }, words.size() > length ? Positive(words[length]) : kPatience);
}

void Driver::Private::Expect(const Words& words) {
    // Check would pass over a word too many, so a time written behind `expect` has to be refused
    // here.
    if (const size_t length = LengthOf(words); words.size() > length) Fail("what is \"{}\"?", words[length]);
    WaitFor([&] { Check(words, complaint); }, options.patience);
}

void Driver::Private::Repeat(const Words& words) {
    constexpr int kLate = 10;  // frames that an answer may take where one has to be patient
    const int times = RoundEven(Positive(words[0]));
    for (int left = times; left > 0; --left) {
        // Only `repeat 2 tap X` is a double tap; `repeat 3 tap X` are three taps, each of which
        // waits until it isn't too soon.
        isInDoubleTap = times == 2 && words[1] == "tap";
        hurries = isInDoubleTap && left == 1;
        // Goes through a line again, so whatever can stand in a script can be repeated, `follow`
        // included.
        driver.Do(Join(Behind(words, 1)));
        for (int frame = 0; options.patience > 0 && frame < kLate; ++frame) Frame();
    }
    isInDoubleTap = false;
}

void Driver::Private::TakeFinger(const Words& words) {
    if (words[0] != "1" && words[0] != "2") Fail("there are the fingers 1 and 2");
    // Scripts count fingers from 1 and the array from 0, so "2" becomes true, index 1.
    finger = words[0] == "2";
}

void Driver::Private::Press(const Words& words) {
    if (fingers[finger].isDown) Fail("the finger is down already");
    const auto aim = [&] {
        return WaitFor([&] { return Target::PlaceToPress(words[0]); }, options.patience);
    };
    // Taken back before the aim can fail, so the hurry holds for one press only.
    const bool waits = !std::exchange(hurries, false);
    Vec2 place = aim();
    // The place is sought anew after each frame, as the object may have moved meanwhile.
    for (; waits && WidgetEvents::IsTooSoon(Input::ObjectAtPixels(place), place); place = aim()) Frame();
    Point(Input::Phase::Began, place);
    fingers[finger].isDown = true;
}

void Driver::Private::Move(const Words& words) {
    const Vec2 from = fingers[finger].place, to = Target::Place(words[0]);
    // Begins at 1 and ends at 12, so the last step lands on the goal: from x 0 to 120 the finger
    // goes 10, 20 and so on to 120. The goal is looked up once, before the first step.
    for (int i = 1; i <= kDragFrames; ++i)
        Point(Input::Phase::Moved, from + (to - from) * (float(i) / kDragFrames));
}

void Driver::Private::Release(const Words&) {
    if (!fingers[finger].isDown) Fail("the finger isn't down");
    // Cleared before Point, so the finger counts as up even when the frame in there throws.
    fingers[finger].isDown = false;
    Point(Input::Phase::Ended, fingers[finger].place);
}

void Driver::Private::Tap(const Words& words) {
    Press(words);
    // The hook has to call the function it gets, else the finger stays down and its next press
    // fails.
    if (options.endTap && !isInDoubleTap)
        options.endTap(fingers[finger].place, [this] { Release({}); });
    else
        Release({});
}

void Driver::Private::Drag(const Words& words) {
    Press({words[0]});
    // Unlike the press, this doesn't wait for its target, and the target needn't take taps.
    Move({words[1]});
    Release({});
}

void Driver::Private::Type(const Words& words) {
    const auto selected = Input::Selected();
    if (!selected || !selected->Get<TextInput>()) Fail("no input was tapped before");
    Input::FeedText(words[0]);
    Frame();
}

void Driver::Private::Key(const Words& words) {
    const auto key = KeyOf(words[0]);
    // Down and up get a frame each, so the game can see the key held for a step.
    for (const bool down : {true, false}) {
        Input::FeedKey({key, down, false, false});
        Frame();
    }
}

void Driver::Private::Picture(const Words& words) {
    const std::span paths = std::span(words).subspan(1);
    // Each try checks all the paths from the start, so in the end they are complete in the same
    // frame.
    WaitFor([&] { std::ranges::for_each(paths, CheckComplete); }, kPatience);  // pictures may be on their way
    if (!options.savesPictures) return;
    // A bare prefix: a folder has to bring its own slash.
    const std::string name = options.pictures + words[0];
    if (!app.SavePicture(name)) Fail("{} can't be made", name);
    const auto data = Files::Read(name);
    const auto picture = data ? Texture::Decode(*data, name) : nullptr;
    if (!picture || IsEmpty(*picture)) Fail("{} is empty", name);
}

Driver::Steps::Steps(std::initializer_list<Row> rows) { Add(rows); }
Driver::Conditions::Conditions(std::initializer_list<Row> rows) { Add(rows); }

Driver::Driver(App& app, const std::string& file, Options options)
    : m_private(std::make_unique<Private>(*this, app, file, std::move(options))) {}
// Stands here because unique_ptr needs the complete Private to delete it.
Driver::~Driver() = default;

void Driver::Frame() { m_private->Frame(); }
const std::string& Driver::File() const { return m_private->file; }

// Quotes and escapes each word, so Split gives the same words back.
std::string Driver::Join(const Words& words) {
    std::ostringstream line;
    for (const auto& word : words) line << std::quoted(word) << ' ';
    return line.str();
}

void Driver::Do(const std::string& line) {
    Private::Script steps;
    m_private->ReadLine(line, m_private->file, m_private->file, 0, steps);
    // The line itself runs without the prefix of Private::Run, since the step that called Do gets
    // its own; steps from a followed script keep theirs, to show which one failed.
    for (const auto& step : steps) step.line == line ? step.run(step.words) : m_private->Run(step);
}

int Driver::Run() {
    Private& p = *m_private;
    Private::Script steps;
    // The whole script with all it follows is read first, so a misspelt step ends the run before
    // anything is tapped.
    if (!Log::Guard("driver", [&] { p.Read(p.file, 0, steps); })) return 1;
    int failed = 0;
    // `stops` gets the index from 0 and the total; what failed earlier still counts in the status.
    for (size_t i = 0; i < steps.size() && !(p.options.stops && p.options.stops(i, steps.size())); ++i)
        if (!Log::Guard(steps[i].place, [&] { p.Run(steps[i]); })) {
            failed = 1;
            if (!p.options.goesOn) break;
        }
    return failed;
}
