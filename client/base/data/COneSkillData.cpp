/*
 * Describes the rows of Skill.dat for loading into COneSkillData, through one format that is built
 * on first use and then shared.
 */
#include "client/base/data/COneSkillData.h"

#include "client/base/data/TableFormat.h"
#include "client/base/data/TableKeys.h"

const TableFormat& COneSkillData::Format() {
    using T = COneSkillData;
    // The four variables differ in type: A and B are double, C is one byte and D two, and the
    // entries follow the members, so a changed type in the struct changes what the format
    // describes. The RangeKind values are four members, not an array, and need an entry each.
    // SoundKey stands just before SpareWord2; there is no SpareWord1.
    static const TableFormat format(
        "Skill.dat", TableKeys::Skill, {},
        {FIELD(Name, 21),     FIELD(Kind),       FIELD(ID),         FIELD(ReduceSP),   FIELD(Element),
         FIELD(AtkKind),      FIELD(FightWay),   FIELD(Grade),      FIELD(FightArea),  FIELD(VariableA),
         FIELD(VariableB),    FIELD(VariableC),  FIELD(VariableD),  FIELD(Round),      FIELD(HitStatus),
         FIELD(InitSkillPot), FIELD(PreSkillId), FIELD(Spare1),     FIELD(Spare2),     FIELD(Spare3),
         FIELD(Spare4),       FIELD(Spare5),     FIELD(Desc, 31),   FIELD(Key),        FIELD(TargetKind),
         FIELD(GId),          FIELD(StatusId),   FIELD(Duration),   FIELD(LvLimit),    FIELD(Discolor),
         FIELD(HitBackId),    FIELD(RangeKind1), FIELD(RangeKind2), FIELD(RangeKind3), FIELD(RangeKind4),
         FIELD(SpareByte1),   FIELD(SpareByte2), FIELD(SpareByte3), FIELD(SpareByte4), FIELD(SpareByte5),
         FIELD(SoundKey),     FIELD(SpareWord2), FIELD(SpareWord3), FIELD(SpareWord4), FIELD(SpareWord5),
         FIELD(SpareInt1),    FIELD(SpareInt2),  FIELD(SpareInt3),  FIELD(SpareInt4),  FIELD(SpareInt5)});
    return format;
}
