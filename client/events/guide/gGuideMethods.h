#pragma once
// The rules of the mission guide: what holds of the player, and through which doors he gets somewhere.
#include "client/base/data/events/CMissionGuideData.h"

class CEveDoorLinkData;

struct GuidePlace {
    uint16_t scene = 0;
    TPoint at;
    bool operator==(const GuidePlace&) const = default;
};

namespace gGuideMethods {

bool HandleCheckCondition(const RGuideCondition& condition);  // all hold while there is no player
bool HandleCheckConditionGroup(const COneGuideData::Group& group);

// The text of the step that the player is at, or else of the last one before it that has a text. Empty unless
// he has the mission.
std::string GetPlayerMissionDesc(uint16_t mark);
std::string GetGuideDescription(const RGuideResult* result);  // also of none

// Through the fewest doors, twenty at most: where to walk to in each scene, from the first to the target's.
// Empty when there is no way. Only who `flies`, or starts there, is led through the two scenes in the sky.
std::vector<GuidePlace> FindGuidePath(const CEveDoorLinkData& doors, uint16_t from, GuidePlace target,
                                      bool flies);

}  // namespace gGuideMethods
