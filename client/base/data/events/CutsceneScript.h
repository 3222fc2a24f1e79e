#pragma once
// A cut-scene as its file has it: who and what goes where from one point of the timeline to the next, and
// what is said and heard there. docs/events.md has the layout.
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "client/base/types/TPoint.h"

struct Waypoint {
    static constexpr int kKeep = 255;  // as a direction: the way that it goes; as a pose: the last one
    TPoint at;
    int Move_speed = 4;
    int RI = 0;       // a frame to stay at, 0 for none
    int MusicNo = 0;  // sounds when it sets off for here, unless MusicLoop is set
    bool MusicLoop = false;
};
struct RGround_Tcoordinates : Waypoint {};
struct RRole_Tcoordinates : Waypoint {
    int direction = kKeep, Move_state = kKeep;  // E_Face, E_Pose
};

// What takes part in a run of points, with a waypoint for each. There is at least one.
template <class Point>
struct Track {
    int start_point = 0;
    std::vector<Point> desXY;

    int total_step() const { return static_cast<int>(desXY.size()) - 1; }
    bool TakesPart(int point) const {
        return point >= start_point && int64_t{point} - start_point <= total_step();
    }
    const Point& At(int step) const { return desXY[std::min(step, total_step())]; }
};

struct CTft_Role : Track<RRole_Tcoordinates> {
    // Beyond the NPCs; of each kind but the last there are four. Speakers have two more.
    enum { kBather = 99901, kFollower = 99905, kTeam = 99909, kFightingPet = 99913 };
    enum { kPlayerSpeaks = 65535, kTeamSpeaks = 99914 };
    int ID = 0, direction = 0, DexY = 0;
};

struct CTft_Picture : Track<RGround_Tcoordinates> {
    std::string Name;  // "E" and an emotion, or "S" and a light
    int h = 1, w = 1;  // it has h × w frames
    int fq = 0;        // milliseconds for each
    int LoopTime = 0;  // rounds; below 0 it stands still
    int DexY = 0;
};

struct CTft_Ground : Track<RGround_Tcoordinates> {
    std::string Name;
    enum Kind { Ground, Map, Picture };
    std::pair<Kind, std::string> Shows() const;  // the number of the scene, or the name of the picture
};

struct CTft_Talk {
    int NID = 0, TID = 0, point = 0;
    int time = 0;  // milliseconds that it stays at least
};

struct CutscenePoint {
    enum Effect : uint8_t { kRed = 7, kBlack, kOwnColor };
    enum Shake : uint8_t { kFast = 1, kFading, kNoBackground };
    int time = 0;  // milliseconds that it lasts at least
    uint8_t Eff1 = 0, Eff2 = 0, Eff3 = 0;
    int Eff4 = 0;  // music
    uint8_t ColorA = 0, ColorR = 0, ColorG = 0, ColorB = 0;
};

struct CutsceneScript {
    std::optional<CTft_Role> pactor;
    std::vector<CTft_Role> nactor;
    std::vector<CTft_Picture> pic;
    std::optional<CTft_Ground> bg;
    std::vector<CutscenePoint> points{1};  // at least one
    std::vector<CTft_Talk> talk;

    // Both throw std::out_of_range for what is too much, or no name. What a file lacks at its end reads as 0,
    // unless it ends within a number.
    static CutsceneScript Read(std::span<const uint8_t> file, std::string_view name = "cut-scene");
    std::vector<uint8_t> Write() const;
};

// Something on its way across the stage, in whole pixels.
struct StageMover {
    TPoint at, goal;
    int Move_speed = 4;
    double OldTime = 0;

    bool GetPosition(double now);  // one step; true when it is there
    // The E_Face for going somewhere; Waypoint::kKeep for staying.
    static int Direction2(TPoint from, TPoint to);
};
