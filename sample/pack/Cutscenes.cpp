// A beat becomes two points. The first takes no time: it is where what comes in stands ready.
#include <fmt/format.h>

#include <set>

#include "client/base/data/events/CutsceneScript.h"
#include "client/base/types/E_Pose.h"
#include "sample/pack/EventSource.h"
#include "sample/pack/Story.h"
#include "sample/pack/TablesSource.h"

namespace {

// kWalking is what "walking" gives in Speed(): third in kSpeeds, plus one, is 4.
constexpr int kFirstTalk = 48000, kWalking = 4;
constexpr int kAboveAll = 3000;  // for the depth of pictures

// By E_Face, and by Move_speed from 2 on.
constexpr std::string_view kFaces[] = {"up",   "up-left",    "left",  "down-left",
                                       "down", "down-right", "right", "up-right"};
constexpr std::string_view kSpeeds[] = {"creeping", "slowly", "walking", "fast", "at-once"};

// What all cut-scenes add to.
struct Shared {
    // Receives a row in "talks" for every "say".
    TablesSource& tables;
    // A sound's number is its index here and also its line in soundtabel.txt, counted from 0.
    // "none" holds the 0, so the first real sound gets 1.
    std::vector<std::string> sounds{"none"};
    // Runs on from one cut-scene to the next, so that no two texts share a number.
    int talks = 0;

    // Gives a known name its old number and appends a new one. Nothing is ever taken out or moved,
    // as numbers given before would then point to other sounds.
    int Sound(const std::string& name) {
        if (std::ranges::find(sounds, name) == sounds.end()) sounds.push_back(name);
        return static_cast<int>(std::ranges::find(sounds, name) - sounds.begin());
    }
};

// Turns one cut-scene into a script; each needs a fresh one, as the members hold its state. The
// rule to keep is that an actor on the stage has one waypoint for every point from its start_point
// on, and the background one for every point from the start.
class Compiler {
public:
    explicit Compiler(Shared& shared) : m_shared(shared) {}

    CutsceneScript Compile(const EventLine& cutscene) {
        for (const EventLine& line : cutscene.below) Step(line);
        if (!m_script.bg) throw Mistake(cutscene.place, "a cut-scene needs a stage");
        for (auto& [id, actor] : m_actors) {
            actor.desXY.push_back(actor.desXY.back());  // the last waypoint is never set off for
            // The line before has added a waypoint, so there are two even for an actor who came in
            // last of all. One who comes in and walks in the same beat has Stand, then Walk; now
            // the first is Walk, too.
            actor.desXY[0].Move_state = actor.desXY[1].Move_state;
            if (id == CTft_Role::kPlayerSpeaks)
                m_script.pactor = actor;
            else
                m_script.nactor.push_back(actor);
        }
        return m_script;
    }

private:
    // The index of the latest point: 0 before the first beat, 2 within it, 4 within the second.
    int Now() const { return static_cast<int>(m_script.points.size()) - 1; }
    // The word may be left out, which gives 0 here and thus the walking speed. "creeping" is 1 and
    // becomes 2, "at-once" is 5 and becomes 6.
    static int Speed(LineReader& in) {
        const int speed = in.TakesOneOf(kSpeeds);
        return speed ? speed + 1 : kWalking;
    }
    static int Who(LineReader& in) {
        if (in.Takes("me")) return CTft_Role::kPlayerSpeaks;
        return in.Takes("my-pet") ? int{CTft_Role::kFollower} : in.Record("people");
    }
    // Gives the waypoint at the latest point, for the caller to change. The reference holds only
    // until the actor gets another waypoint.
    RRole_Tcoordinates& Actor(LineReader& in) {
        const auto found = m_actors.find(Who(in));
        if (found == m_actors.end() || !found->second.TakesPart(Now()))
            in.Fail("this one isn't on the stage");
        return found->second.desXY.back();
    }
    static TPoint Place(LineReader& in) {
        if (!in.Takes("at")) in.Fail("\"at\" and a point must follow");
        return in.Point();
    }

    // Carries the state over to a new point, so that a beat need only say what changes.
    void AddPoint() {
        const CutscenePoint last = m_script.points.back();
        for (auto& [id, actor] : m_actors) {
            if (m_gone.contains(id)) continue;
            RRole_Tcoordinates stays = actor.desXY.back();
            // A walk ends with its beat, while other poses, such as sitting, last until something
            // changes them.
            if (stays.Move_state == static_cast<int>(E_Pose::Walk))
                stays.Move_state = static_cast<int>(E_Pose::Stand);
            actor.desXY.push_back(stays);
        }
        if (m_script.bg) m_script.bg->desXY.push_back(m_script.bg->desXY.back());
        // The tint and its colour go on. Time, shaking and music start from 0 and must be given
        // again in each beat that wants them.
        m_script.points.push_back(
            {0, last.Eff1, 0, 0, 0, last.ColorA, last.ColorR, last.ColorG, last.ColorB});
    }

    // For use within a beat. The picture begins at the beat's first point and has a waypoint for
    // each of the two, both at the same spot until the caller changes the second.
    CTft_Picture& AddPicture(std::string name, TPoint at, int frames, int frameTime) {
        CTft_Picture picture{.Name = std::move(name),
                             .w = frames,
                             .fq = frameTime,
                             .LoopTime = frames ? 999 : 0,
                             .DexY = kAboveAll};
        picture.start_point = Now() - 1;
        picture.desXY.assign(2, {{at}});
        return m_script.pic.emplace_back(picture);
    }

    void Step(const EventLine& line) {
        LineReader in(line, m_shared.tables);
        const std::string& verb = line.Verb();
        // The background's first waypoint belongs to point 0, so it can't be set once a beat has
        // added points.
        if (verb == "stage" && Now() == 0) {
            static constexpr std::string_view kKinds[] = {"map", "ground", "picture"};
            const int kind = in.OneOf(kKinds);
            CTft_Ground& ground = m_script.bg.emplace();
            // Scene 7 is "Map007" as a map and "G007" as a ground; a picture "x" is "JRPx".
            ground.Name = kind == 3 ? "JRP" + in.Next("a picture").text
                                    : fmt::format("{}{:03}", kind == 1 ? "Map" : "G", in.Record("scenes"));
            ground.desXY = {{{Place(in)}}};
        } else if (verb == "actor") {
            const int id = Who(in);
            if (m_actors.contains(id)) in.Fail("this one has come in before");
            CTft_Role& actor = m_actors[id] = {.ID = id};
            RRole_Tcoordinates& first = actor.desXY.emplace_back();
            first.at = Place(in);
            // Without "facing" it is 4, which is "down" in kFaces.
            first.direction = actor.direction = in.Takes("facing") ? in.OneOf(kFaces) - 1 : 4;
            first.Move_state = static_cast<int>(E_Pose::Stand);
            actor.start_point = Now();
            // Both points of the beat exist already. With Now() at 2 the actor starts at 1 and
            // needs a second waypoint to match.
            if (m_inBeat) --actor.start_point, actor.desXY.push_back(actor.desXY[0]);
        } else if (verb == "tint") {
            CutscenePoint& point = m_script.points.back();
            point.Eff1 = in.Takes("none") ? 0 : CutscenePoint::kOwnColor;
            // Read in the order red, green, blue, alpha. After "none" no numbers are read.
            for (uint8_t* part : {&point.ColorR, &point.ColorG, &point.ColorB, &point.ColorA})
                if (point.Eff1) *part = static_cast<uint8_t>(in.Number(0, 255));
        } else if (verb == "beat" && !m_inBeat) {
            // The length goes to the second point; without one it stays 0.
            AddPoint(), AddPoint();
            if (in.Left()) m_script.points.back().time = in.Number(0, 60'000);
            // Lets the steps below be happenings and refuses a beat within a beat.
            m_inBeat = true;
            for (const EventLine& step : line.below) Step(step);
            m_inBeat = false;
        } else if (!m_inBeat || !Happening(verb, in)) {
            // Reached by a happening outside a beat as well as by an unknown word. Within a beat
            // the condition above has already carried out the happening if there is one.
            in.Fail(fmt::format("there is no \"{}\" here; see docs/events.md", verb));
        }
        in.End();
    }

    // False for a word that is none.
    bool Happening(const std::string& verb, LineReader& in) {
        if (verb == "walk") {
            RRole_Tcoordinates& next = Actor(in);
            const TPoint from = std::exchange(next.at, in.Point());
            // A walk to the same spot has no direction, so the actor keeps the one it had.
            if (from != next.at) next.direction = StageMover::Direction2(from, next.at);
            next.Move_speed = Speed(in);
            next.Move_state = static_cast<int>(E_Pose::Walk);
        } else if (verb == "face") {
            RRole_Tcoordinates& next = Actor(in);
            next.direction = in.OneOf(kFaces) - 1;
        } else if (verb == "pose") {
            // The two lists run in parallel: "sit" is the third word, and index 2 is E_Pose::Sit.
            // A new word needs its pose at the same position.
            static constexpr std::string_view kWords[] = {"stand", "wave", "sit", "ready", "lie"};
            static constexpr E_Pose kPoses[] = {E_Pose::Stand, E_Pose::Wave, E_Pose::Sit, E_Pose::Prepare,
                                                E_Pose::Lie};
            RRole_Tcoordinates& next = Actor(in);
            next.Move_state = static_cast<int>(kPoses[in.OneOf(kWords) - 1]);
        } else if (verb == "leave") {
            // Takes effect at the next point, where AddPoint() passes this actor over. It stays in
            // m_actors, so it can't come in a second time.
            m_gone.insert(Who(in));
        } else if (verb == "camera" && m_script.bg) {
            m_script.bg->desXY.back().at = in.Point();
            m_script.bg->desXY.back().Move_speed = Speed(in);
        } else if (verb == "feel") {
            // Uses the actor's latest waypoint: after a "walk" in the same beat this is the goal.
            // Feet at (300, 400) put the picture at (300, 292), and the first feeling is "E101".
            const TPoint feet = Actor(in).at;
            AddPicture(fmt::format("E{}", 100 + in.OneOf(kFeelings)), {feet.x, feet.y - 108}, 4, 200);
        } else if (verb == "light") {
            const std::string name = "S" + in.Next("a light").text;
            const int frames = in.Number(1, 99);
            // Without "to" both waypoints are equal and the light stays where it is.
            Waypoint& goal = AddPicture(name, Place(in), frames, 120).desXY[1];
            if (in.Takes("to")) goal.at = in.Point(), goal.Move_speed = Speed(in);
        } else if (verb == "sound") {
            // A sound needs a picture to carry it, so this one has no name and no frames.
            AddPicture("", {}, 0, 0).desXY[1].MusicNo = m_shared.Sound(in.Next("a sound").text);
        } else if (verb == "music") {
            // Set at the beat's first point, unlike shaking, which is set at the second. There is
            // one before the latest, as happenings occur only in beats.
            m_script.points[Now() - 1].Eff4 = m_shared.Sound(fmt::format("BGM{:04}", in.Number(1, 9999)));
        } else if (verb == "shake" || verb == "rumble") {
            m_script.points.back().Eff2 = verb == "shake" ? CutscenePoint::kFast : CutscenePoint::kFading;
        } else if (verb == "say") {
            // The script holds only the number, 48000 for the very first text; the text itself
            // becomes a row of the "talks" table under that number.
            const int speaker = Who(in), talk = kFirstTalk + m_shared.talks++;
            m_shared.tables.Add(
                "talks",
                {in.Place(), "", talk, {}, {{in.Place(), "TalkMemo", in.Next("a text").text}}, true});
            m_script.talk.push_back({speaker, talk, Now()});
        } else {
            return false;
        }
        return true;
    }

    Shared& m_shared;
    CutsceneScript m_script;
    std::map<int, CTft_Role> m_actors;
    std::set<int> m_gone;
    bool m_inBeat = false;
};

}  // namespace

Packer::Output MakeCutscenes(const std::filesystem::path& folder, TablesSource& tables) {
    Packer::Output files;
    // One for all cut-scenes, so that sound and talk numbers hold across them.
    Shared shared{tables};
    for (const EventLine& cutscene : ReadAllEventLines(folder)) {
        LineReader in(cutscene, tables);
        if (cutscene.Verb() != "cutscene") in.Fail("only \"cutscene\" stands at the margin");
        const std::string name = fmt::format("Sty/{}.sty", in.Number(1, INT32_MAX));
        in.End();
        if (files.contains(name)) in.Fail("the number is taken");
        // Reports a value that is out of range as a mistake at the line of this cut-scene.
        try {
            files[name] = Compiler(shared).Compile(cutscene).Write();
        } catch (const std::out_of_range& tooMuch) {
            in.Fail(tooMuch.what());
        }
    }
    // Written last, since any cut-scene may still add sounds. The order must stay that of the
    // list, because the scripts refer to sounds by position.
    for (const std::string& sound : shared.sounds)
        std::ranges::copy(sound + ".wav\n", std::back_inserter(files["soundtabel.txt"]));
    return files;
}
