/*
 * Loads the motions from a binary file into a map by skill number, and writes such a file from a
 * map. Layout describes a record once and runs with either a Reader, which fills the motion, or a
 * Writer, which appends it, so both directions keep the same order and widths. Loading works from
 * the end of the file: the count leads to the index, and each index entry to its record. Lookups
 * go through the shared table in DataMgrs.
 */
#include "client/base/data/CMotionDataManager.h"

#include <cstring>
#include <span>

#include "client/base/data/DataMgrs.h"
#include "client/base/types/Numbers.h"
#include "engine/core/Log.h"

static const TypeName<CMotionDataManager> kName;

namespace {

// An index entry takes 10 bytes: 2 of number, 4 of position and 4 of size.
constexpr size_t kMostRecords = 2000, kHeadSize = 10;

// The two directions of Layout.
class Reader {
public:
    Reader(std::span<const uint8_t> file, size_t at) : m_file(file), m_at(at) {}
    template <class... T>
    void operator()(T&... values) {
        (std::memcpy(&values, Take(sizeof values), sizeof values), ...);
    }
    void Unused(size_t bytes) { Take(bytes); }
    template <class T>
    void Count(std::vector<T>& list) {
        // Sizing the list here lets the loops of Layout fill its elements. The length is one byte,
        // so 255 at most.
        list.resize(*Take(1));
    }
    // The inner Take reads the length before the outer one skips: a length of 3 with items of 21
    // bytes passes over 63 more.
    void UnusedList(size_t itemBytes) { Take(*Take(1) * itemBytes); }

private:
    const uint8_t* Take(size_t bytes) {
        // The position may come from the index and lie past the end, so it is compared first;
        // otherwise the subtraction would wrap round and let the read through.
        if (m_at > m_file.size() || m_file.size() - m_at < bytes)
            throw std::out_of_range(fmt::format("the file ends before byte {}", m_at + bytes));
        return m_file.data() + std::exchange(m_at, m_at + bytes);
    }
    std::span<const uint8_t> m_file;
    size_t m_at;
};

struct Writer {
    template <class... T>
    void operator()(const T&... values) {
        ((Unused(sizeof values),
          std::memcpy(file.data() + file.size() - sizeof values, &values, sizeof values)),
         ...);
    }
    // The new bytes are zeros; values are then copied over them, while unused fields stay 0.
    void Unused(size_t bytes) { file.resize(file.size() + bytes); }
    template <class T>
    void Count(const std::vector<T>& list) {
        file.push_back(Narrow<uint8_t>(list.size()));
    }
    // A length of 0, after which a Reader skips no items.
    void UnusedList(size_t) { Unused(1); }
    Bytes file;
};

// A record, field by field. What is unused has its name beside it.
template <class File, class Record>
void Layout(File& file, Record& motion) {
    file.Unused(2 + 1);  // SkillNameID, SexKind
    file(motion.FirstKind, motion.LastKind, motion.UseTime, motion.FirstJumpHeight, motion.LastJumpHeight);
    file.Unused(1);  // Range
    file(motion.HitID, motion.HitTime);
    file.Unused(1);  // BloodKind
    file.Count(motion.Bloods);
    for (auto& blood : motion.Bloods) file(blood.BloodTime, blood.BloodPercent);

    file.Count(motion.Steps);
    for (auto& step : motion.Steps)
        file(step.MotionRj, step.MotionStep, step.MotionSpeed, step.MotionInterval);
    file(motion.MotionTotalPoint);
    // The path points follow the total, apart from the rest of their steps, hence a second loop.
    for (auto& step : motion.Steps) file(step.MotionPath.x, step.MotionPath.y);

    file.Count(motion.Lights);
    for (auto& light : motion.Lights) {
        file(light.LightID);
        file.Count(light.LightPath);
        for (auto& point : light.LightPath) file(point.x, point.y);
        file(light.LightSpeed, light.LightInterval, light.LightTotal, light.LightStart, light.LightEnded);
        file.Unused(1);  // LightAlpha
        file(light.LightWaite, light.LightShowKind, light.LightMoveKind, light.LightPlayOlder,
             light.LightCurveWay, light.LightPositionKind, light.LightCurveHeight);
    }
    // One byte for each light and one more: 3 lights take 4 bytes.
    file.Unused(motion.Lights.size() + 1);  // Layer

    file.Count(motion.Sound);
    for (auto& sound : motion.Sound) {
        file(sound.WaveName, sound.WaveTime);
        file.Unused(1);  // WaveVolume
    }
    file.Unused(1);       // CameraKind
    file.UnusedList(21);  // CameraPoint, CameraSpeed, CameraWaite, CameraLock
    file.Unused(1);       // ShadowKind
    file.UnusedList(8);   // ShadowPath
    file.UnusedList(2);   // ShadowStart, ShadowEnd
    file.Count(motion.Surfaces);
    for (auto& surface : motion.Surfaces)
        file(surface.SurfaceStyle, surface.SurfaceStart, surface.SurfaceEnd);

    file(motion.SWaveName, motion.SWaveTime);
    file.Unused(6);  // SWaveVol
    file(motion.WeaponKind, motion.HSoundName, motion.HSoundTime);
    file.Unused(6);  // HSoundVol
}

}  // namespace

const CH_TMotionInfo_RunTime& CMotionDataManager::FindOneData(uint16_t wSkillID) {
    static const CH_TMotionInfo_RunTime kNone;
    const auto table = DataMgrs::MotionData;
    if (!table) return kNone;
    const auto found = table->m_motions.find(wSkillID);
    return found == table->m_motions.end() ? kNone : found->second;
}

// The records come first, then an index of them, and last the length of that.
bool CMotionDataManager::LoadDataFromBytes(Bytes file) {
    uint16_t count = 0;
    // A file too short for the count leaves it at 0, which is refused below.
    if (file.size() >= sizeof count) Reader(file, file.size() - sizeof count)(count);
    if (count == 0 || count > kMostRecords) return false;
    return Log::Guard(DataFileName(), [&] {
        // This must precede the subtraction below, which is unsigned. Two records need at least 22
        // bytes; in a file of 100 their index starts at 78.
        if (file.size() < count * kHeadSize + sizeof count) throw std::out_of_range("the index is cut off");
        Reader index(file, file.size() - count * kHeadSize - sizeof count);
        for (int entry = 0; entry < count; ++entry) {
            uint16_t id;
            uint32_t position, size;
            index(id, position, size);
            // Of entries with the same number the first one counts.
            if (id == 0 || Exists(id)) continue;
            Reader record(file, position);
            CH_TMotionInfo_RunTime motion;
            Layout(record, motion);
            // Added only once read whole, so a record that is cut short leaves no half-filled
            // motion.
            m_motions.emplace(id, std::move(motion));
        }
    });
}

Bytes CMotionDataManager::Write(const Motions& motions) {
    if (motions.size() > kMostRecords) throw std::out_of_range("too many motions");
    Writer records, index;
    for (const auto& [id, motion] : motions) {
        // Taken before Layout appends, so that the growth gives the size: after a first record of
        // 60 bytes the second has position 60.
        const auto position = Narrow<uint32_t>(records.file.size());
        Layout(records, motion);
        index(id, position, Narrow<uint32_t>(records.file.size() - position));
    }
    // The count goes last, where loading looks for it. An empty map gives just these 2 bytes,
    // which loading refuses.
    index(static_cast<uint16_t>(motions.size()));
    records.file.insert(records.file.end(), index.file.begin(), index.file.end());
    return records.file;
}
