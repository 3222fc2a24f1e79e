/*
 * Describes the rows of Building.Dat for the code that loads tables. The one function hands out a
 * TableFormat that ties the table's name and key to the members of COneBuildingData. Nothing is
 * read here; the description is built once and then shared by all callers.
 */
#include "client/base/data/COneBuildingData.h"

#include "client/base/data/TableFormat.h"
#include "client/base/data/TableKeys.h"

// T stands for the record type in the FIELD entries, so it must name the struct whose members are
// listed.
const TableFormat& COneBuildingData::Format() {
    using T = COneBuildingData;
    // The sequence of this list differs from that of the struct: StuffId and NeedLv are two arrays
    // in memory, but here they alternate, one element of each at a time. The first number in the
    // braces is the index, so {1, 1} is the second material and the second level. StageSceNo has
    // no such pair and is a single entry. A member added to the struct needs an entry here too, or
    // the format knows nothing of it.
    static const TableFormat format("Building.Dat", TableKeys::Building, {},
                                    {FIELD(Name, 15),
                                     FIELD(ID),
                                     FIELD(StageSceNo),
                                     FIELD(OpenUsed),
                                     FIELD(MaxLevel),
                                     FIELD(Durable),
                                     FIELD(DurableCoe),
                                     FIELD(MachineId),
                                     FIELD(MachineNeedLv),
                                     FIELD(StuffId, {0, 1}),
                                     FIELD(NeedLv, {0, 1}),
                                     FIELD(StuffId, {1, 1}),
                                     FIELD(NeedLv, {1, 1}),
                                     FIELD(StuffId, {2, 1}),
                                     FIELD(NeedLv, {2, 1}),
                                     FIELD(cMine),
                                     FIELD(cMetal),
                                     FIELD(cFood),
                                     FIELD(PeopleInc),
                                     FIELD(cTime),
                                     FIELD(UpgradeCoe),
                                     FIELD(UpgradeExp),
                                     FIELD(AttackNpc),
                                     FIELD(Unused),
                                     FIELD(Desc, 254, false),
                                     FIELD(MaxNum),
                                     FIELD(Kind),
                                     FIELD(ExtraPalmy),
                                     FIELD(SoldierVal),
                                     FIELD(ListWeight),
                                     FIELD(Relate1),
                                     FIELD(Relate2),
                                     FIELD(UseTime),
                                     FIELD(ChangeTime),
                                     FIELD(SpareWord5),
                                     FIELD(SpareInt1),
                                     FIELD(SpareInt2),
                                     FIELD(SpareInt3),
                                     FIELD(SpareInt4),
                                     FIELD(SpareInt5)});
    // The static object lives until the program ends, so callers may keep the reference.
    return format;
}
