#pragma once
// "Eve.emg", the events of all scenes in one file. It keeps the bytes and an index, and reads a scene when
// one is asked for. What is wrong with the file is logged.
#include <optional>
#include <span>
#include <unordered_map>

#include "client/base/data/events/SceneRecords.h"

// Where the block of a scene lies.
struct TBk_EveMrgInfo {
    uint16_t MapFileNo = 0;  // the ground that it uses
    int32_t position = 0, size = 0;
};

struct rRESceneInfo {
    uint16_t No = 0;
    uint8_t Tag = 0;
    std::string Name;
};

class EventArchive {
public:
    // Takes the file and reads its index. When that fails, no scene is found.
    bool LoadMergeList(std::vector<uint8_t> file);

    const TBk_EveMrgInfo* FindOne(uint16_t wEveNo) const;  // null when it has none
    std::optional<TRE_Scene> ReadEve(const TBk_EveMrgInfo& block) const;
    const std::unordered_map<uint16_t, TBk_EveMrgInfo>& EveMrgList() const { return m_index; }
    const std::unordered_map<uint16_t, rRESceneInfo>& SceneInfoArray() const { return m_names; }

    // Makes a file; the scenes' MapNo are their grounds. Throws std::out_of_range for what has no room in it.
    struct Entry {
        rRESceneInfo info;
        TRE_Scene scene;
    };
    static std::vector<uint8_t> Write(std::vector<Entry> entries, double MakeTime);

private:
    void ReadIndex();

    std::vector<uint8_t> m_file;
    std::unordered_map<uint16_t, TBk_EveMrgInfo> m_index;
    std::unordered_map<uint16_t, rRESceneInfo> m_names;
};
