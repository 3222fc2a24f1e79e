/*
 * Describes the rows of Talk.dat, each a numbered text with spare columns, through one shared
 * format.
 */
#include "client/base/data/COneTalkData.h"

#include "client/base/data/TableFormat.h"
#include "client/base/data/TableKeys.h"

const TableFormat& COneTalkData::Format() {
    using T = COneTalkData;
    // The string "ID" means the member listed first; rename both together.
    static const TableFormat format(
        "Talk.dat", TableKeys::Talk, {"ID", 3},
        {FIELD(ID), FIELD(TalkMemo, 255), FIELD(SpareByte1), FIELD(SpareByte2), FIELD(SpareByte3),
         FIELD(SpareByte4), FIELD(SpareByte5), FIELD(SpareWord1), FIELD(SpareWord2), FIELD(SpareWord3),
         FIELD(SpareWord4), FIELD(SpareWord5), FIELD(SpareInt1), FIELD(SpareInt2), FIELD(SpareInt3),
         FIELD(SpareInt4), FIELD(SpareInt5)});
    return format;
}
