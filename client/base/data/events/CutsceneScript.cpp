/*
 * Reads and writes cut-scene files through one description of their layout, and moves things
 * across the stage. The Lay functions name the fields in file order, Fields breaks them down to
 * numbers, names and gaps, and Reader or Writer handles each of these. Since both directions run
 * through the same functions, the limits checked there hold for writing as well. StageMover stands
 * apart from the file format and works from the time that has passed between calls.
 */
#include "client/base/data/events/CutsceneScript.h"

#include <fmt/format.h>

#include "client/base/data/gDataFunc.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/Numbers.h"
#include "engine/core/Log.h"

namespace {

constexpr size_t kNameWidth = 14, kShortestName = 4;
constexpr int kMostActors = 20, kMostPictures = 30, kMostTalks = 100, kLastStep = 255, kLastPoint = 65535;
constexpr int kFarthest = 1'000'000;  // pixels

struct Unused {
    size_t bytes;
};

void Check(bool holds, std::string_view otherwise) {
    if (!holds) throw std::out_of_range(std::string(otherwise));
}
size_t Count(int count, int most, std::string_view what) {
    Check(count >= 0 && count <= most, fmt::format("{} {} is not from 0 to {}", what, count, most));
    return count;
}

// --- The layout, for reading and for writing: `io` takes the fields in their order.

void Lay(auto& io, TPoint& r) {
    io(r.x, r.y);
    for (const int value : {r.x, r.y}) Check(value > -kFarthest && value < kFarthest, "a place is too far");
}
// Numbers are stored at the width of the members, so changing a member's type changes the file
// format.
void Lay(auto& io, RRole_Tcoordinates& r) {
    io(r.direction, r.at, Unused{1}, r.Move_speed, r.Move_state, Unused{4}, r.RI, Unused{4}, r.MusicNo,
       r.MusicLoop, Unused{7});
}
void Lay(auto& io, RGround_Tcoordinates& r) {
    io(r.at, Unused{1}, r.Move_speed, r.RI, r.MusicNo, r.MusicLoop, Unused{11});
}
// The file has the index of the last waypoint, not their number: 3 stands for four waypoints. An
// empty track gives -1 and is refused. The caller lays the waypoints themselves, since other
// fields may come between.
void LayWindow(auto& io, auto& track) {
    int last = track.total_step();
    io(track.start_point, last);
    track.desXY.resize(Count(last, kLastStep, "the last waypoint") + 1);
}
void Lay(auto& io, CTft_Role& r) {
    io(r.ID);
    LayWindow(io, r);
    io(r.direction, r.desXY);
}
// Names become those of files.
void LayName(auto& io, std::string& name) {
    io(name);
    Check(name.find_first_of("/\\") == name.npos && name.find("..") == name.npos, "a name is a path");
}
void Lay(auto& io, CTft_Picture& r) {
    LayName(io, r.Name);
    Check(!r.Name.starts_with('E') || r.Name.size() >= kShortestName, "an emotion has no number");
    LayWindow(io, r);
    io(Unused{8}, r.h, r.w, r.fq, r.LoopTime, r.desXY, r.DexY);
}
void Lay(auto& io, CTft_Ground& r) {
    LayName(io, r.Name);
    Check(r.Name.size() >= kShortestName, "the background has no name");
    LayWindow(io, r);
    io(r.desXY);
}
void Lay(auto& io, CTft_Talk& r) { io(r.NID, r.TID, r.point, r.time); }

void Lay(auto& io, CutsceneScript& r) {
    const auto size = [](const auto& list) { return Limit<int>(list.size()); };
    // These values serve for writing. A Reader overwrites them below, and the lists are then
    // resized to what it read; on writing, the resizing changes nothing.
    int players = bool(r.pactor), npcs = size(r.nactor), pictures = size(r.pic), grounds = bool(r.bg),
        talks = size(r.talk), lastPoint = size(r.points) - 1;
    io(Unused{1}, players, npcs, pictures, grounds, talks, lastPoint);
    r.nactor.resize(Count(npcs, kMostActors, "the number of actors"));
    r.pic.resize(Count(pictures, kMostPictures, "the number of pictures"));
    r.talk.resize(Count(talks, kMostTalks, "the number of talks"));
    r.points.resize(Count(lastPoint, kLastPoint, "the last point") + 1);

    if (players >= 1) io(r.pactor ? *r.pactor : r.pactor.emplace());
    // DexY is laid here and not with the role, because the player's record has none.
    for (CTft_Role& actor : r.nactor) io(actor, actor.DexY);
    io(r.pic);
    if (grounds >= 1) io(r.bg ? *r.bg : r.bg.emplace());
    // A script with a single point has no point data in the file. Otherwise the times of the
    // points come first and their effects after them, hence two loops.
    if (lastPoint >= 1) {
        for (CutscenePoint& p : r.points) io(p.time);
        for (CutscenePoint& p : r.points)
            io(p.Eff1, p.Eff2, p.Eff3, p.Eff4, p.ColorA, p.ColorR, p.ColorG, p.ColorB);
    }
    // The gap is as long as one talk, four numbers of 4 bytes, and the count of talks doesn't
    // include it.
    if (talks >= 1) io(Unused{16}, r.talk);  // the first one is never shown
}

// Goes down to numbers, names and gaps, which `Io` has a Field for.
template <class Io>
struct Fields {
    void operator()(auto&&... fields) { (Take(fields), ...); }

    template <class T>
    void Take(T& field) {
        // A string is a range too, so it has to be caught before the branch for ranges.
        if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string> || std::is_same_v<T, Unused>)
            static_cast<Io*>(this)->Field(field);
        else if constexpr (std::ranges::range<T>)
            for (auto& record : field) Take(record);
        else
            Lay(*this, field);
    }
};

// What the file lacks at its end reads as 0, as in files that were written so.
struct Reader : Fields<Reader> {
    std::span<const uint8_t> file;
    size_t position = 0;
    bool lacksSomething = false;

    void Skip(size_t bytes) { position = std::min(position + bytes, file.size()); }
    void Field(Unused& gap) { Skip(gap.bytes); }
    void Field(auto& number) {
        lacksSomething |= position == file.size();
        Check(gDataFunc::ReadData(file, position, number), "the file ends within a number");
    }
    void Field(std::string& name) {
        uint8_t length = 0;
        Field(length);
        // The length is followed by 13 bytes whatever it says: of a name with 5 bytes, 5 are
        // decoded and 13 skipped.
        Check(length < kNameWidth && length <= file.size() - position, "a name is too long");
        name = GBig5Fun::GetString(file.subspan(position, length));
        Skip(kNameWidth - 1);
    }
};

struct Writer : Fields<Writer> {
    std::vector<uint8_t> file;

    void Field(Unused& gap) { file.resize(file.size() + gap.bytes); }
    void Field(auto& number) {
        std::copy_n(reinterpret_cast<const uint8_t*>(&number), sizeof number, std::back_inserter(file));
    }
    void Field(std::string& name) {
        const auto big5 = GBig5Fun::GetBytes(name).bytes;
        Check(big5.size() < kNameWidth, "a name is too long");
        file.push_back(static_cast<uint8_t>(big5.size()));
        file.insert(file.end(), big5.begin(), big5.end());
        file.resize(file.size() + kNameWidth - 1 - big5.size());
    }
};

}  // namespace

CutsceneScript CutsceneScript::Read(std::span<const uint8_t> file, std::string_view name) {
    CutsceneScript script;
    Reader reader{.file = file};
    reader(script);
    if (reader.lacksSomething) Log::Warning(name, "the file ends early; what it lacks counts as 0");
    return script;
}

std::vector<uint8_t> CutsceneScript::Write() const {
    Writer out;
    // The layout takes references that it may change, so it works on a copy.
    out(CutsceneScript(*this));
    return std::move(out.file);
}

// A mark may start at the first or the second character. Map12 gives 12, and XMap123456 gives
// 12345; without a mark, up to five characters after the first one are the number. The name must
// not be empty, or compare throws.
std::pair<CTft_Ground::Kind, std::string> CTft_Ground::Shows() const {
    constexpr size_t kDigits = 5;
    for (const size_t from : {0, 1}) {
        if (Name.compare(from, 3, "JRP") == 0) return {Picture, Name.substr(from + 3)};
        if (Name.compare(from, 3, "Map") == 0)
            return {Map, Name.substr(from + 3, from ? kDigits : Name.npos)};
    }
    return {Ground, Name.substr(1, kDigits)};
}

bool StageMover::GetPosition(double now) {
    constexpr float kPixelsAMillisecond[] = {0.12f, 0.0008f, 0.008f, 0.08f, 0.12f, 0.4f, 4, 40};
    const float speed = kPixelsAMillisecond[Move_speed >= 1 && Move_speed <= 7 ? Move_speed : 0];
    // At speed 4, 100 milliseconds make 12 pixels; at speed 1, the first pixel takes a little over
    // 625 milliseconds.
    const int step = RoundEven(speed * static_cast<float>(RoundEven((now - OldTime) * 1000)));
    // What is slower than a pixel a frame saves its time up, or it would never arrive.
    if (step == 0 && at != goal) return false;
    // Standing at the goal with a step of 0 also gets here, so that waiting time isn't added to
    // the next move.
    OldTime = now;
    const int dx = std::abs(goal.x - at.x), dy = std::abs(goal.y - at.y);
    // Scales the step down for the axis with the shorter way: with 100 and 50 to go, a step of 10
    // moves 10 and 5. The 0.001 avoids a division by zero, and the minimum caps the huge quotient
    // when both ways are 0.
    const auto shorter = [&](double longWay, double shortWay) {
        return RoundEven(std::min<double>(step, step / (longWay / (shortWay + 0.001) + 0.001)));
    };
    const bool lands = step > dx && step > dy;
    const int x = lands || dx >= dy ? step : shorter(dy, dx), y = lands || dx < dy ? step : shorter(dx, dy);
    at = {at.x + std::clamp(goal.x - at.x, -x, x), at.y + std::clamp(goal.y - at.y, -y, y)};
    return at == goal;
}

int StageMover::Direction2(TPoint from, TPoint to) {
    if (from == to) return Waypoint::kKeep;
    const bool right = to.x > from.x, below = to.y > from.y;
    // The y axis points down. Up to 0.25 the way counts as sideways, from 2 on as upright, and in
    // between as diagonal: 100 to the right and 50 down gives 5.
    const double slope = std::abs(to.y - from.y) / (std::abs(to.x - from.x) + 0.001);
    if (slope <= 0.25) return right ? 6 : 2;
    if (slope >= 2) return below ? 4 : 0;
    return below ? (right ? 5 : 3) : (right ? 7 : 1);
}
