/*
 * Describes Formula.dat, which holds the coefficients as separately named members, not as an
 * array. The description is made on the first call and shared from then on.
 */
#include "client/base/data/COneFormulaData.h"

#include "client/base/data/TableFormat.h"
#include "client/base/data/TableKeys.h"

const TableFormat& COneFormulaData::Format() {
    using T = COneFormulaData;
    // The numbering has gaps: there is no aW43, aW44 or aW46 to aW49. Up to aW42 the entry aWn
    // stands at place n + 1, because aVer comes first, but aW45 is the 44th entry and aW50 the
    // 45th. Don't work out a place from the number in the name.
    static const TableFormat format(
        "Formula.dat", TableKeys::Formula, {},
        {FIELD(aVer),       FIELD(aW1),        FIELD(aW2),        FIELD(aW3),        FIELD(aW4),
         FIELD(aW5),        FIELD(aW6),        FIELD(aW7),        FIELD(aW8),        FIELD(aW9),
         FIELD(aW10),       FIELD(aW11),       FIELD(aW12),       FIELD(aW13),       FIELD(aW14),
         FIELD(aW15),       FIELD(aW16),       FIELD(aW17),       FIELD(aW18),       FIELD(aW19),
         FIELD(aW20),       FIELD(aW21),       FIELD(aW22),       FIELD(aW23),       FIELD(aW24),
         FIELD(aW25),       FIELD(aW26),       FIELD(aW27),       FIELD(aW28),       FIELD(aW29),
         FIELD(aW30),       FIELD(aW31),       FIELD(aW32),       FIELD(aW33),       FIELD(aW34),
         FIELD(aW35),       FIELD(aW36),       FIELD(aW37),       FIELD(aW38),       FIELD(aW39),
         FIELD(aW40),       FIELD(aW41),       FIELD(aW42),       FIELD(aW45),       FIELD(aW50),
         FIELD(aW51),       FIELD(aExtraExp),  FIELD(aBaseHp),    FIELD(aBaseSp),    FIELD(aAttAgiScope),
         FIELD(aRan),       FIELD(SpareByte1), FIELD(SpareByte2), FIELD(SpareByte3), FIELD(SpareByte4),
         FIELD(SpareByte5), FIELD(SpareWord1), FIELD(SpareWord2), FIELD(SpareWord3), FIELD(SpareWord4),
         FIELD(SpareWord5), FIELD(SpareInt1),  FIELD(SpareInt2),  FIELD(SpareInt3),  FIELD(SpareInt4),
         FIELD(SpareInt5)});
    return format;
}
