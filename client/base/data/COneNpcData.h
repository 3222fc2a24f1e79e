#pragma once
// What the table tells of one kind of person, pet or monster.
#include <array>

#include "client/base/data/TableText.h"

class TableFormat;

struct COneNpcData {
    TableText Name;
    uint8_t Kind;  // NpcKind
    uint16_t ID;
    uint16_t GRole;  // the figure
    uint16_t GMask;  // the small head
    int32_t TopColorNo, MiddleColorNo, BottomColorNo, WeaponColorNo;
    uint8_t CatchKind;
    uint8_t BodyKind;
    uint8_t Weapon;
    uint8_t Level;
    int32_t MaxHP, MaxSP;
    uint16_t Stg, Con, Int, Wis, Agi;
    uint8_t VisibleKind;
    uint8_t Element;
    std::array<uint16_t, 4> Skill;  // from 1
    std::array<uint16_t, 6> Goods;  // from 1
    uint8_t ShadowSize;
    uint16_t NewWis, Spare3, Spare4, Spare5;
    uint8_t NpcKind;
    uint16_t WeaponPic;
    uint8_t HangKind;
    uint8_t SizeKind;  // E_JmaPicSize
    uint16_t HeadPic;  // the face beside what they say
    uint16_t Key;
    uint16_t StepSound;
    uint16_t AppearAgi;
    uint16_t NormalSkill;
    uint8_t ShowWeapon;
    uint8_t GrowKey;  // not 0 for pets that grow
    uint8_t CanPk;
    uint16_t EquipId;
    uint8_t DefendShoot, NpcSoundKey;
    uint8_t GenusKind;
    uint8_t PowerAttackRate, HPTub;
    uint16_t MapWeapon;
    uint16_t MercenaryTime;  // not 0 for mercenaries
    uint16_t SpareWord3, SpareWord4, SpareWord5;
    int32_t SpareInt1, SpareInt2, SpareInt3, SpareInt4, SpareInt5;

    static const TableFormat& Format();
};
