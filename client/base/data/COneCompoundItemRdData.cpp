/*
 * Describes the recipes of Compound2.dat in two levels: a layout for one material with its amount,
 * and a format for the whole row, whose StuffAry is an array of such materials.
 */
#include "client/base/data/COneCompoundItemRdData.h"

#include "client/base/data/TableFormat.h"
#include "client/base/data/TableKeys.h"

const RecordLayout& rMixStuffRd::Layout() {
    using T = rMixStuffRd;
    // Holds the members of one element of StuffAry; a change to rMixStuffRd has to be made here as
    // well.
    static const RecordLayout layout{FIELD(StuffId), FIELD(Num)};
    return layout;
}

const TableFormat& COneCompoundItemRdData::Format() {
    using T = COneCompoundItemRdData;
    // StuffAry is one entry for all six pairs, and StuffNum comes after it.
    static const TableFormat format(
        "Compound2.dat", TableKeys::Compound, {},
        {FIELD(ItemId),     FIELD(BluePrint),  FIELD(Skill),      FIELD(MachineId),  FIELD(MakeNum),
         FIELD(StuffAry),   FIELD(StuffNum),   FIELD(Timez),      FIELD(SkillLv),    FIELD(SuggestNumber),
         FIELD(SpareByte2), FIELD(SpareByte3), FIELD(SpareByte4), FIELD(SpareByte5), FIELD(SpareWord1),
         FIELD(SpareWord2), FIELD(SpareWord3), FIELD(SpareWord4), FIELD(SpareWord5), FIELD(SpareInt1),
         FIELD(SpareInt2),  FIELD(SpareInt3),  FIELD(SpareInt4),  FIELD(SpareInt5)});
    return format;
}
