#pragma once
// Skills and states of fights that the rules name.
#include <array>
#include <cstdint>

namespace gSkillConst {

// clang-format off
enum SkillNumber : uint16_t {
    // What a new character can do, by its look; FirstSkill stands for all of them.
    FirstSkill = 15003,
    GS_FirstSkill = 15041, GP_FirstSkill = 12036, BD_FirstSkill = 11075, LS_FirstSkill = 15040,
    LR_FirstSkill = 12053, MT_FirstSkill = 15038, MB_FirstSkill = 11076, LV_FirstSkill = 12051,
    LK_FirstSkill = 12049, LSa_FirstSkill = 11078, LN_FirstSkill = 11077, MM_FirstSkill = 15039,
    LW_FirstSkill = 15060, MW_FirstSkill = 11182, KL_FirstSkill = 11183, DK_FirstSkill = 25396,
    MG_FirstSkill = 11184, LG_FirstSkill = 11185,
    // The plain attack with a weapon.
    C_Skill_Hand = 10001, C_Skill_Sword = 10002, C_Skill_Stick = 10003, C_Skill_Cane = 10004,
    C_Skill_Spear = 10005, C_Skill_Bow = 10006, C_Skill_Gun = 10007, C_Skill_Bow_2 = 10019,
    C_Skill_Bazooka = 10026,
    // What anybody can do in a fight.
    C_Skill_Catch = 10008, C_Skill_CatchFail = 10009, C_Skill_UseItem = 10024, C_Skill_MoUseItem = 10025,
    C_Skill_NomalHit = 60011, C_Skill_Def = 60021, C_Skill_Miss = 60031, C_Skill_Esc = 60041,
    C_Skill_EscFail = 60046, C_Skill_MagicHit = 65090,
    // Attacks of monsters and NPCs.
    C_Skill_Monster_1 = 10010, C_Skill_Monster_2 = 10011, C_Skill_Monster_3 = 10012,
    C_Skill_Monster_4 = 10023, C_Skill_ChaosHit_1 = 10015, C_Skill_ChaosHit_2 = 10016,
    C_Skill_NPCGun = 10018, C_Skill_NPCBow = 10020, C_Skill_NPCBazooka = 10027, C_Skill_NpcBattery = 15173,
    // Skills with a rule of their own.
    C_Skill_Alchemy1 = 15997, C_Skill_Alchemy2 = 15998, C_Skill_Alchemy3 = 15999,
    C_Skill_CounterAtt = 15996, C_Skill_MagicCounterAtt = 15090, C_Skill_Battery = 15172,
    C_Skill_FireMeteor = 11035, C_Skill_Sleep = 12041, C_Skill_DustSeal = 15187, C_Skill_GarYa = 17018,
    C_Skill_Weaz = 17011, C_Skill_Sawel = 17019, C_Skill_KiFel = 17013, C_Skill_HolyHeal = 15226,
    C_Skill_Mirrorshield = 15240, C_Skill_Assassination = 15241, C_Skill_KnightAggressive = 15242,
    C_Skill_Bless = 15243, C_Skill_Repose = 15244, C_Skill_Bode = 15245, C_Skill_Dragon = 25386,
    C_Skill_WordEarth = 15222, C_Skill_WordWater = 15225, C_Skill_WordFire = 25067,
    C_Skill_WordWindy = 15166, C_Skill_FaceHit1 = 25147, C_Skill_RevPotion = 15233,
};

// What a fighter is under, in ranges of related states.
enum FightState : uint8_t {
    SealStart = 1, SealEnd = 50,
    Seal_Ice = 1, Seal_Tree, Seal_Wind, Seal_Rock, Seal_Dizzy, Seal_Sleep, Seal_Numb, Seal_Bind,
    AttUpStart = 51, AttUpEnd = 100,
    AttUp_Speed = 51, AttUp_Defen, AttUp_Hide, AttUp_vigor, AttUp_magnify,
    AttUp_RoundAddHP = 58, AttUp_Atk, AttUp_Atk2, KillValueUp_OnSkillBase, AttUp_Defen2, AttUp_Speed2,
    AttUp_RoundHealState, AttUp_ResistDamage,
    AttUp_AllRec = 80,
    VaryStart = 101, VaryEnd = 170,
    Vary_boundary = 101, Vary_Miss, Vary_Mirror, Vary_Wall, Vary_DefWall, Vary_DefWall60, Vary_Aggressive,
    FaintStart = 171, FaintEnd = 240,
    Faint_Poision = 171, Faint_Reduce, Faint_Chaos, Faint_Revolt, Faint_Slow, Faint_SlowNoMiss, Faint_DefDown,
    Faint_BlankSkill, Faint_Bless, Faint_Anergy,
    Spec_Soul = 241, Spec_Blood, Spec_Guard,
};

// What a skill does to its target.
enum AttackMode : uint8_t {
    AtkM_none, AtkM_ja, AtkM_am, AtkM_sm, AtkM_add, AtkM_dis, AtkM_addSp, AtkM_addhp, AtkM_life, AtkM_divide,
    AtkM_def, AtkM_catch, AtkM_Esc, AtkM_Item, AtkM_AddHPSP, AtkM_EmyAdd, AtkM_EmyDis, AtkM_Spec, AtkM_Water,
    AtkM_AttUp, AtkM_RState, AtkM_RState2, AtkM_EmyAdd2,
};
// clang-format on

// The place of an attribute in lists of them.
enum AttributePlace : uint8_t { Att_Stg = 1, Att_Con, Att_Int, Att_Wis, Att_Agi, Att_Spec1, Att_Spec5 = 10 };

// Begin the picture names of skill icons, bright and grey; the icon's number follows.
inline constexpr const char* C_Skill_Prefix_Spec = "Icon_sk";
inline constexpr const char* C_Skill_Prefix = "icon_sk";
inline constexpr int MaxPlayerSkill = 500;  // places of a player's skills, from 1
inline constexpr int C_MaxCommonSkill = 3;

// The tree of each element (E_ElementType), node by node: the skill, 0 for none, and by AttributePlace what
// it takes to learn it.
inline constexpr int MaxTreeShow = 18, MaxTreeData = 6;
using SkillTree = std::array<std::array<uint16_t, MaxTreeData>, MaxTreeShow>;
extern const std::array<SkillTree, 6> SkillTreeData;

}  // namespace gSkillConst
