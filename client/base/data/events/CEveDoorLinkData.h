#pragma once
// Which doors lead from scene to scene, for finding a route across maps.
#include <optional>
#include <unordered_map>

#include "client/base/data/CDataBehaviour_Text.h"
#include "client/base/types/TPoint.h"

struct ROneDoorData {
    TPoint FromPos, ArrivePos;  // the door, and where one comes out in the other scene
    bool operator==(const ROneDoorData&) const = default;
};

class CEveDoorLinkData final : public CDataBehaviour_Text {
public:
    CEveDoorLinkData() : CDataBehaviour_Text(BadLines::Fail, Comments::AtSlashes) {}
    std::string DataFileName() const override { return "EveDoorLinks"; }
    size_t Count() const override { return m_links.size(); }

    // The scenes that have a door into this one, in the order of the table.
    std::span<const uint16_t> GetLinkSceneID(int target) const;
    // The door of `source` into `target` that lies nearest to `reference`. When that isn't the first one,
    // `reference` becomes the place where it leads.
    std::optional<TPoint> FindLinkPos(uint16_t target, uint16_t source, TPoint& reference) const;

private:
    struct COneSceneLinkData {
        std::vector<uint16_t> sources;
        std::unordered_map<uint16_t, std::vector<ROneDoorData>> LinkFromMap;
    };
    void Clear() override { m_wTempSceneID = 0; }  // a further table adds its links
    void ReadLine(std::string_view line) override;

    std::unordered_map<int, COneSceneLinkData> m_links;  // by the scene into which they lead
    uint16_t m_wTempSceneID = 0;                         // whose doors are being read
    bool m_isFull = false;                               // some are left out, which is told once
};
