#pragma once
// How an action of a fight looks and sounds: an attack, the reaction of who is hit, or a lasting status.
// docs/fights.md tells the file, and how the sample's motions are written.
//
// A time from 1 to 100 is the number of a step, one above that milliseconds since the action began.
#include <array>
#include <cstdint>
#include <vector>

#include "client/base/types/TPoint.h"

enum class E_LightPicDirKind : uint8_t { None, Left, Right, Front, Behind };
enum class E_LightShowKind : uint8_t { None, Repeat, ToEnd, OneTime, Stop };
enum class E_LightMoveKind : uint8_t { None, Line, Curve };

struct CH_TMotionInfo_RunTime {
    static constexpr int kLastStepTime = 100;
    static constexpr uint8_t kLeap = 1;  // a FirstKind or LastKind; all others run

    struct Step {
        uint8_t MotionRj = 0;        // the pose, 0 for the one that it has
        uint8_t MotionStep = 0;      // its picture, from 0
        double MotionSpeed = 0;      // to its point; 0 is at once
        int32_t MotionInterval = 0;  // milliseconds there
        TPoint MotionPath;           // x along the field, y downwards
    };
    struct Blood {  // a part of the damage
        int32_t BloodTime = 0;
        uint8_t BloodPercent = 0;
    };
    struct Light {
        int32_t LightID = 0;
        std::vector<TPoint> LightPath;
        double LightSpeed = 0;
        int32_t LightInterval = 0;  // milliseconds a frame
        uint8_t LightTotal = 0, LightStart = 0, LightEnded = 0;
        int32_t LightWaite = 0;  // when it begins
        E_LightShowKind LightShowKind{};
        E_LightMoveKind LightMoveKind{};
        uint8_t LightPlayOlder = 0;  // how often it repeats; 0 is without end
        uint8_t LightCurveWay = 0;   // 0 up, 1 down
        E_LightPicDirKind LightPositionKind{};
        float LightCurveHeight = 0;
    };
    struct CH_TWaveRecord {
        uint16_t WaveName = 0;
        int32_t WaveTime = 0;
    };
    struct Surface {  // happens to the whole scene for a while
        enum Style : uint8_t { Shake = 1, Dim, Afterimage };
        uint8_t SurfaceStyle = 0;
        int32_t SurfaceStart = 0, SurfaceEnd = 0;
    };
    template <class T>
    using Six = std::array<T, 6>;  // element 0 isn't used

    uint8_t FirstKind = 0, LastKind = 0;            // how it gets to its first point, and back
    float FirstJumpHeight = 0, LastJumpHeight = 0;  // in 50 units
    int32_t UseTime = 0;                            // holds are shortened to fit; 0 for no limit
    uint16_t HitID = 0;                             // the targets' motion
    int32_t HitTime = 0;
    uint8_t MotionTotalPoint = 0;  // behind this step it has been at its last point
    std::vector<Step> Steps;
    std::vector<Blood> Bloods;
    std::vector<Light> Lights;
    std::vector<CH_TWaveRecord> Sound;
    std::vector<Surface> Surfaces;
    std::array<Six<uint16_t>, 6> SWaveName{};   // sounds by the kind of weapon
    std::array<Six<uint16_t>, 5> HSoundName{};  // and by sex
    Six<int32_t> SWaveTime{}, HSoundTime{};
    Six<uint8_t> WeaponKind{};  // see gGameRuleFunc::IsForWeapon

    int StepCount() const { return static_cast<int>(Steps.size()); }
    const Step& StepAt(int step) const { return Steps.at(step - 1); }  // from 1
    int64_t HoldTime() const {                                         // milliseconds at all points together
        int64_t sum = 0;
        for (const Step& step : Steps) sum += step.MotionInterval;
        return sum;
    }
};
