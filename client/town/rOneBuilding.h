#pragma once
// A building, a piece of road or wall, or a ruin of the player's town.
#include "client/base/rules/TownRules.h"

struct rOneBuilding {
    int BuildID = 0;        // its type; 0 in an empty slot
    int Build_ClickID = 0;  // tells it from all others that have been in its slot; a newer one's is higher
    TownPlace Place;
    int BuildLV = 0, BuildHp = 0, BuildMaxHp = 0;
    uint8_t BuildStatus = 0;
    int BuildTime = 0, BuildTimeMax = 0;  // minutes of work that are left, and of all the work
    uint8_t Calamity = 0;                 // it burns
    int FireCDTime = 0;                   // minutes until the fire brigade is called
    int Extract = 0;                      // how often it will be sown again
    double EndsBy = 0;                    // by when the server is to remove it or to stop its work

    const COneBuildingData& Data() const;  // all 0 for an unknown type
    // Of a known type, and within the town. Others keep their slot, since the layout of the build queue's
    // messages depends on that, but are neither shown nor counted.
    bool Stands() const;
    bool IsWhole() const { return BuildHp == BuildMaxHp; }
    bool IsAtTopLevel() const;
    bool IsAtWork() const;
    float WorkDone() const;  // 0 to 1; 1 without any work
    std::vector<TPoint> Footprint() const { return TownRules::Footprint(BuildID, Place); }
    bool operator==(const rOneBuilding&) const = default;
};
