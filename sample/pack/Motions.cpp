/*
 * Turns the text of fights into motions by number. A line is cut into its words and named values,
 * which the readers take out one by one, so that whatever is left at the end shows itself as a
 * mistake. The order of the text matters: a name works only below the line that gives it, a motion
 * opens the entry that the lines under it fill, and a motion to copy must stand above. The readers
 * throw plain logic errors, to which ForEachLine adds the file and the line. Numbers are given out
 * last, when all files are read.
 */
#include "sample/pack/Motions.h"

#include <fmt/format.h>

#include <sstream>

#include "client/base/types/Numbers.h"
#include "client/base/types/TextParts.h"
#include "engine/resource/Files.h"
#include "sample/pack/Packer.h"

namespace {

using Motion = CH_TMotionInfo_RunTime;
using Names = std::map<std::string, std::string>;

// The pictures that look at the enemy; the code before each looks away.
const std::map<std::string, int> kPoses = {
    {"Walk", 6},   {"Prepare", 17}, {"Lie", 27},   {"Defend", 29},    {"Hit", 31},
    {"Long", 33},  {"Short", 35},   {"Jump", 37},  {"ShortSpec", 39}, {"LongSpec", 41},
    {"Magic", 43}, {"Archery", 45}, {"Shoot", 63}, {"Run", 65}};

// "step Short:2 at=520,0 hold=60": a keyword, plain words, and named values. What is wrong throws.
class Line {
public:
    // Drops what follows "//". The first word becomes the keyword even if it holds a "="; of the
    // others, those with "=" become named values, where the last of two equal keys wins, and the
    // rest keep their order.
    Line(std::string_view text, const Names& names) : m_names(names) {
        std::istringstream in{std::string(text.substr(0, text.find("//")))};
        in >> keyword;
        for (std::string word; in >> word;) {
            if (const size_t sign = word.find('='); sign != word.npos)
                m_values[word.substr(0, sign)] = word.substr(sign + 1);
            else
                words.push_back(word);
        }
    }
    std::string keyword;
    std::vector<std::string> words;

    // The next plain word, or what it is a name for.
    std::string Word() {
        if (words.empty()) throw std::invalid_argument("a word is missing");
        const std::string word = words.front();
        words.erase(words.begin());
        return m_names.contains(word) ? m_names.at(word) : word;
    }
    // Takes the word out wherever it stands, so flags may come in any order. They must be asked
    // for before Word, which takes the first word that is left, whatever it is.
    bool Says(const std::string& word) { return std::erase(words, word) != 0; }
    bool Has(const std::string& key) const { return m_values.contains(key); }
    template <class T>
    static T Number(std::string_view text) {
        if (const auto number = ParseNumber<T>(text)) return *number;
        throw std::invalid_argument(fmt::format("\"{}\" is no number that fits here", text));
    }
    template <class T>
    T Value(const std::string& key, T otherwise = {}) {
        // Extracting takes the key away, which is how End can tell used keys from those that mean
        // nothing. So a value can be read only once, and Has must be asked before that.
        const auto value = m_values.extract(key);
        return value ? Number<T>(value.mapped()) : otherwise;
    }
    // Steps and milliseconds share one int, told apart by size: "60" gives 60 steps and "250ms"
    // gives 250. "250" and "60ms" both throw, as the number alone would be taken for the other
    // kind. Without the key the time is 0.
    int Time(const std::string& key) {
        const auto value = m_values.extract(key);
        if (!value) return 0;
        const std::string_view text = value.mapped();
        const bool milliseconds = text.ends_with("ms");
        const int time = Number<int>(text.substr(0, text.size() - (milliseconds ? 2 : 0)));
        if (milliseconds != (time > Motion::kLastStepTime))
            throw std::invalid_argument("a time is a step up to 100, or more than 100ms");
        return time;
    }
    // The text counts y upwards and the motion downwards, so y changes its sign: "520,30" gives
    // (520, -30). Without a comma the whole text is x, and y is 0.
    TPoint Point(const std::string& key, TPoint otherwise = {}) {
        const auto value = m_values.extract(key);
        if (!value) return otherwise;
        const std::string_view text = value.mapped();
        const size_t comma = std::min(text.find(','), text.size());
        return {Number<int>(text.substr(0, comma)),
                comma < text.size() ? -Number<int>(text.substr(comma + 1)) : 0};
    }
    void End() const {
        if (!words.empty() || !m_values.empty())
            throw std::invalid_argument(
                fmt::format("\"{}\" means nothing here", words.empty() ? m_values.begin()->first : words[0]));
    }

private:
    // Only a reference: names are looked up when a word is taken, and the map must outlive the
    // line.
    const Names& m_names;
    Names m_values;
};

// Without the word "run" the way is a leap. The height is given in fiftieths, so leap=100 becomes
// 2, and no "leap" gives 0.
void ReadWay(Line& line, uint8_t& kind, float& height) {
    kind = line.Says("run") ? 0 : Motion::kLeap;
    height = line.Value<float>("leap") / 50;
}

void ReadStep(Line& line, Motion& motion) {
    Motion::Step step;
    const bool away = line.Says("away");
    if (!line.words.empty()) {
        // What remains after "away" is the pose, with an optional picture of it behind a colon. A
        // step without a word keeps the pose numbers that a new Step has.
        const std::string word = line.Word();
        const size_t colon = word.find(':');
        const auto pose = kPoses.find(word.substr(0, colon));
        if (pose == kPoses.end()) throw std::invalid_argument("there is no pose " + word);
        // The table holds the number of the pose towards the enemy, and one less looks away:
        // "Short" is 35, and "away Short" is 34. Walk breaks the rule, with 6 and 2.
        step.MotionRj = static_cast<uint8_t>(!away                   ? pose->second
                                             : pose->first == "Walk" ? 2
                                                                     : pose->second - 1);
        // Pictures are counted from 1 in the text and from 0 in the motion, so "Short:2" stores 1.
        if (colon != word.npos)
            step.MotionStep = Narrow<uint8_t>(Line::Number<int>(word.substr(colon + 1)) - 1);
    }
    // A step that doesn't say where it is stays where the step before it was; the first one starts
    // at the origin.
    step.MotionPath = line.Point("at", motion.Steps.empty() ? TPoint() : motion.Steps.back().MotionPath);
    step.MotionSpeed = line.Value<double>("speed");
    step.MotionInterval = line.Value<int>("hold");
    motion.Steps.push_back(step);
    // The count is kept beside the list and has to follow each step that is added, also those
    // added after a copy by "like".
    motion.MotionTotalPoint = Narrow<uint8_t>(motion.Steps.size());
}

void ReadLight(Line& line, Motion& motion) {
    Motion::Light light;
    const std::string picture = line.Word();  // "S12F"
    // The last letter may name a side, whose place in this string plus one is the kind; 0 means
    // that none is given. "S12F" finds F at 2 and gives kind 3 and light 12, while "S12" gives
    // kind 0 and light 12. The number is what stands between the S and that letter.
    const size_t side = std::string_view("LRFB").find(picture.back());
    if (!picture.starts_with('S')) throw std::invalid_argument("there is no light " + picture);
    light.LightID = Line::Number<int>(picture.substr(1, picture.size() - (side == picture.npos ? 1 : 2)));
    light.LightPositionKind = static_cast<E_LightPicDirKind>(side == picture.npos ? 0 : side + 1);
    light.LightWaite = line.Time("time");
    light.LightPath = {line.Point("at")};
    // Only a light with a "to" moves, and only then are "speed" and "arc" read. On a light that
    // stands still they are left over, and End refuses them.
    if (line.Has("to")) {
        light.LightPath.push_back(line.Point("to"));
        light.LightSpeed = line.Value<double>("speed", 1);
        light.LightMoveKind = line.Has("arc") ? E_LightMoveKind::Curve : E_LightMoveKind::Line;
        light.LightCurveHeight = line.Value<float>("arc") / 83;
    }
    light.LightStart = 1;
    light.LightTotal = light.LightEnded = line.Value<uint8_t>("frames", 1);
    light.LightInterval = line.Value<int>("each", 45);
    // A single frame stands still whatever "plays" says. Several frames run once, or repeat if
    // "plays" is there; it is asked for here because reading the value below removes it.
    light.LightShowKind = light.LightTotal == 1 ? E_LightShowKind::Stop
                          : line.Has("plays")   ? E_LightShowKind::Repeat
                                                : E_LightShowKind::OneTime;
    light.LightPlayOlder = line.Value<uint8_t>("plays");
    motion.Lights.push_back(light);
}

void ReadWeaponSounds(Line& line, Motion& motion) {
    // Each such line fills the next free column, starting at 1, and a time of 0 marks a column as
    // free. When none is left, at() throws, which becomes a mistake of this line.
    size_t column = 1;
    while (motion.SWaveTime.at(column)) ++column;
    // At least 1, or a column without a time would look free and the next line would overwrite it.
    motion.SWaveTime[column] = std::max(line.Time("time"), 1);
    for (size_t kind = 1; kind < motion.SWaveName.size(); ++kind)
        motion.SWaveName[kind][column] = Line::Number<uint16_t>(line.Word());
}

void ReadLine(Line& line, Motion& motion) {
    using Surface = Motion::Surface;
    static const std::map<std::string, uint8_t> kSurfaces = {
        {"shake", Surface::Shake}, {"dim", Surface::Dim}, {"afterimages", Surface::Afterimage}};
    const std::string& what = line.keyword;
    if (what == "out") {
        ReadWay(line, motion.FirstKind, motion.FirstJumpHeight);
    } else if (what == "back") {
        ReadWay(line, motion.LastKind, motion.LastJumpHeight);
    } else if (what == "step") {
        ReadStep(line, motion);
    } else if (what == "hit") {
        motion.HitID = Line::Number<uint16_t>(line.Word());
        // Set only if given, so that a time copied by "like" or the default of the motion stays.
        if (line.Has("time")) motion.HitTime = line.Time("time");
    } else if (what == "damage") {
        motion.Bloods.push_back({line.Time("time"), line.Value<uint8_t>("percent", 100)});
    } else if (what == "light") {
        ReadLight(line, motion);
    } else if (what == "sound") {
        motion.Sound.push_back({Line::Number<uint16_t>(line.Word()), line.Time("time")});
    } else if (what == "weapon-sounds") {
        ReadWeaponSounds(line, motion);
    } else if (what == "weapons") {
        // The line replaces the whole choice: groups are numbered from 1 in this order, and one
        // that isn't named is switched off. "weapons blade bow" leaves only 1 and 4 on.
        for (size_t group = 0; const char* name : {"blade", "blunt", "staff", "bow", "gun"})
            motion.WeaponKind[++group] = line.Says(name);
    } else if (kSurfaces.contains(what)) {
        motion.Surfaces.push_back({kSurfaces.at(what), line.Time("from"), line.Time("to")});
    } else {
        throw std::invalid_argument("there is no line \"" + what + "\"");
    }
}

// Calls `take` for each line, counted from 1. The logic errors of the readers, among them those of
// at(), come out as a Mistake with file and line; a Mistake itself is no logic error and passes
// unchanged.
void ForEachLine(const std::filesystem::path& file, const std::function<void(std::string_view)>& take) {
    const std::string text = Files::ReadText(file.string()).value_or("");
    int count = 0;
    for (std::string_view rest = text; !rest.empty();) {
        ++count;
        try {
            take(NextLine(rest));
        } catch (const std::logic_error& error) {
            throw Mistake(fmt::format("{}:{}", file.string(), count), error.what());
        }
    }
}

}  // namespace

CMotionDataManager::Motions ReadMotions(const std::vector<std::filesystem::path>& files,
                                        const std::vector<std::filesystem::path>& effects) {
    Names names;
    for (const auto& file : effects)
        ForEachLine(file, [&](std::string_view line) {
            constexpr std::string_view kBetween = ";Effect_";
            // The code before the mark becomes what the name after it stands for:
            // "S12F;Effect_Fire;3" lets a light be called Fire, and Word then gives "S12F".
            if (const size_t at = line.find(kBetween); at != line.npos) {
                const std::string_view rest = line.substr(at + kBetween.size());
                names[std::string(rest.substr(0, rest.find(';')))] = line.substr(0, at);
            }
        });

    std::vector<Motion> written;
    std::map<std::string, size_t> known;  // by numbers and by names
    for (const auto& file : files)
        ForEachLine(file, [&](std::string_view text) {
            Line line(text, names);
            if (line.keyword.empty()) return;
            if (line.keyword == "name") {
                const std::string name = line.Word();
                names[name] = line.Word();
            } else if (line.keyword == "motion") {
                // Until a "weapons" line says otherwise, a motion is for all five groups.
                written.push_back({.WeaponKind = {0, 1, 1, 1, 1, 1}});
                // The words are taken as they stand, without a look at the names, and all lead to
                // the same entry. The exchange empties the list, so that End finds nothing left.
                for (const std::string& word : std::exchange(line.words, {}))
                    if (!known.emplace(word, written.size() - 1).second)
                        throw std::invalid_argument(word + " is there already");
            } else if (written.empty()) {
                throw std::invalid_argument("this belongs below a motion");
            } else if (line.keyword == "like") {
                const std::string other = line.Word();
                if (!known.contains(other))
                    throw std::invalid_argument("no motion " + other + " stands above");
                // Replaces all that the motion has so far, so "like" belongs right below "motion".
                // Steps, lights and sounds that follow are added to the copied ones.
                written.back() = Motion(written[known[other]]);
            } else {
                ReadLine(line, written.back());
            }
            line.End();
        });

    CMotionDataManager::Motions motions;
    // With "motion 1200 1201 Slash" both numbers get a copy of their own, while Slash serves only
    // for "like" and is dropped here.
    for (const auto& [name, place] : known)
        if (const auto number = ParseNumber<uint16_t>(name)) motions[*number] = written[place];
    // Checked only now, since a motion may hit with one that stands further down or in a later
    // file. A HitID of 0 means none.
    for (const auto& [number, motion] : motions)
        if (motion.HitID && !motions.contains(motion.HitID))
            throw Mistake(fmt::format("motion {}", number),
                          fmt::format("hits with {}, which isn't there", motion.HitID));
    return motions;
}
