/*
 * Describes the rows of Item.Dat, so that the loading code can fill a COneItemData without knowing
 * its members. Format is the only function; it builds the description on its first call and
 * returns the same object afterwards.
 */
#include "client/base/data/COneItemData.h"

#include "client/base/data/TableFormat.h"
#include "client/base/data/TableKeys.h"

const TableFormat& COneItemData::Format() {
    using T = COneItemData;
    // Attribute, AttrItem and Value are one entry each, so both elements of one array come before
    // the next array, although Attribute[0] belongs with Value[0]. The same holds for the four
    // colour arrays: the colours are grouped by part of the figure, not by body kind. Name and
    // Desc are texts among the numbers and carry an extra argument. The list names each member of
    // the struct once, in the same sequence; keep the two in step when either changes.
    static const TableFormat format("Item.Dat", TableKeys::Item, {},
                                    {FIELD(Name, 15),       FIELD(Kind),          FIELD(ID),
                                     FIELD(BoySGID),        FIELD(GirlSGID),      FIELD(BoyGID),
                                     FIELD(GirlGID),        FIELD(BoyGID2),       FIELD(GirlGID2),
                                     FIELD(Attribute),      FIELD(AttrItem),      FIELD(Value),
                                     FIELD(byMaterial),     FIELD(Level),         FIELD(FitType),
                                     FIELD(SpecialAbility), FIELD(TopColorNo),    FIELD(MiddleColorNo),
                                     FIELD(BottomColorNo),  FIELD(WeaponColorNo), FIELD(OpenUsed),
                                     FIELD(NeedLV),         FIELD(Price),         FIELD(SellPrice),
                                     FIELD(Gender),         FIELD(Restrict),      FIELD(Threshold),
                                     FIELD(Element),        FIELD(ElementValue),  FIELD(SkillLink),
                                     FIELD(Spare1),         FIELD(Spare2),        FIELD(Spare3),
                                     FIELD(Spare4),         FIELD(Spare5),        FIELD(Desc, 255),
                                     FIELD(SizeH),          FIELD(SizeW),         FIELD(SizeL),
                                     FIELD(Evolution),      FIELD(ItemW),         FIELD(ItemH),
                                     FIELD(ShowOrder),      FIELD(PicLeftId),     FIELD(PicRightId),
                                     FIELD(AssignId),       FIELD(FurPutKind),    FIELD(Apanage),
                                     FIELD(Apanage2),       FIELD(SpareByte3),    FIELD(SpareByte4),
                                     FIELD(SpareByte5),     FIELD(ItemAvailTime), FIELD(UseCount),
                                     FIELD(PresentID),      FIELD(PurplePoint),   FIELD(SpareWord5),
                                     FIELD(SpareInt1),      FIELD(SpareInt2),     FIELD(SpareInt3),
                                     FIELD(SpareInt4),      FIELD(SpareInt5)});
    // Returned by reference to a static object, so nothing is copied and it stays valid.
    return format;
}
