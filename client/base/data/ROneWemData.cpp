/*
 * Lists the fields of a decoration's record in file order, where they take 22 bytes with no
 * padding between them.
 */
#include "client/base/data/ROneWemData.h"

#include "client/base/data/TableFormat.h"

const RecordLayout& ROneWemData::Layout() {
    using T = ROneWemData;
    static const RecordLayout layout{FIELD(Number),  FIELD(indexX), FIELD(indexY), FIELD(Frame),
                                     FIELD(GapTime), FIELD(Width),  FIELD(Height), FIELD(Alpha),
                                     FIELD(Level),   FIELD(FStart)};
    return layout;
}
