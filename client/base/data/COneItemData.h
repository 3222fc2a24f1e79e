#pragma once
// What the item table tells of one kind of item.
#include <array>

#include "client/base/data/TableText.h"

class TableFormat;

struct COneItemData {
    TableText Name;
    uint8_t Kind;  // of a weapon its E_WeaponKind; CItemDataManager names the others
    uint16_t ID;
    uint16_t BoySGID;  // the icon
    uint16_t GirlSGID;
    uint16_t BoyGID, GirlGID, BoyGID2, GirlGID2;  // the worn picture for the body kinds 1 to 4
    std::array<uint16_t, 2> Attribute;            // what it changes: E_AttrKind
    std::array<uint8_t, 2> AttrItem;
    std::array<int32_t, 2> Value;  // and by how much: 100 is no change
    uint8_t byMaterial;
    uint8_t Level;
    uint8_t FitType;  // 1 to 6 the place where it is worn, 9 an egg
    uint8_t SpecialAbility;
    std::array<int32_t, 4> TopColorNo, MiddleColorNo, BottomColorNo,
        WeaponColorNo;  // for the body kinds 1 to 4
    uint8_t OpenUsed;
    uint8_t NeedLV;
    int32_t Price, SellPrice;
    uint8_t Gender;
    uint16_t Restrict;
    int32_t Threshold;
    uint8_t Element;
    int32_t ElementValue;
    uint16_t SkillLink;
    uint16_t Spare1, Spare2, Spare3, Spare4, Spare5;
    TableText Desc;
    uint8_t SizeH, SizeW, SizeL;  // the room that furniture takes; L is its height
    uint16_t Evolution;           // not 0 for big things
    uint8_t ItemW, ItemH;         // cells in a bag
    uint8_t ShowOrder;
    uint16_t PicLeftId, PicRightId;
    uint16_t AssignId;
    uint8_t FurPutKind;
    uint8_t Apanage, Apanage2;
    uint8_t SpareByte3, SpareByte4, SpareByte5;
    uint16_t ItemAvailTime;  // hours
    uint16_t UseCount;
    uint16_t PresentID;
    uint16_t PurplePoint;
    uint16_t SpareWord5;
    int32_t SpareInt1, SpareInt2, SpareInt3, SpareInt4, SpareInt5;

    static const TableFormat& Format();
};
