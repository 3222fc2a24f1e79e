#pragma once
// The vocabulary of characters. Their tables stand in RoleTables.h,
// poses in E_Pose.h, attributes in E_AttrKind.h.
#include <array>
#include <cstdint>

#include "engine/core/Math.h"

namespace gRoleConst {

// The body of a figure; the row of tables about riders and seats.
enum RoleSex : uint8_t { Role_Npc, Role_Boy, Role_Girl, Role_Man, Role_Woman, Role_Maid = 250 };

// What a new character can look like.
enum ChooseRole : uint8_t {
    Girl_Skirt = 1,
    Girl_Pants,
    Boy_Dog,
    Lady_Student,
    Lady_Rancer,
    Man_Tracer,
    Man_Bouncer,
    Lady_Violin,
    Lady_Kimono,
    Lady_Sailor,
    Lady_Nurse,
    Man_Mixer,
    Lady_Waiter,
    Man_Worker,
    Lady_Noble,
    Lady_Dark,
    Man_Dark,
    Man_Goddess,
    Lady_Goddess,
    ChooseRoleNum = Lady_Goddess
};

// Equipment slots.
enum EquipSlot : uint8_t {
    Equip_Hair,
    Equip_Head,
    Equip_Body,
    Equip_Hand,
    Equip_Wrist,
    Equip_Boot,
    Equip_Spec,
    MaxEquip = Equip_Spec
};

// Which of five pictures shows each of the eight directions; 5 to 7 are mirrored.
inline constexpr std::array<uint8_t, 8> C_8Way{0, 1, 2, 3, 4, 3, 2, 1};

// Where the parts of a figure are placed.
inline constexpr int C_BiaseY_128 = -32, C_BiaseY_256 = -100, C_BiaseY_Huge128 = -64, C_BiaseY_Huge256 = -200;
inline constexpr Vec3 C_V3Scale_BigShadow{3, 2.7f, 0}, C_V3Pos_BigShadow{0, -84.55f, 0};
inline constexpr Vec3 C_V3Pos_Orig{0, -36, 0}, C_V3Pos_Height{0, 48, 0};
inline constexpr int C_VacuumAtlasStartNum = 9012;

inline constexpr float C_NotInUsePos = -65500;  // where a figure is that isn't there
// Numbers of pictures: what is worn, and faces of people.
inline constexpr int C_EquipPicNum_Min = 2001, C_EquipPicNum_Max = 6000;
inline constexpr int C_NpcFacePicNum_Min = 8000, C_etcPicNum_Max = 9999;

// Texts and pictures over a figure's head; each is the copy of a template of the same name.
inline constexpr const char* C_GuildLabelName = "Lab_Guild";
inline constexpr const char* C_PKFlagLabelName = "Lab_TeamPK";
inline constexpr const char* C_PlayerTitleName = "Lab_Title";
inline constexpr const char* C_WaittingPKObjName = "Lab_WaittingPK";
inline constexpr const char* C_CooperateFightLabelName = "Lab_CooperateFight";
inline constexpr const char* C_Lab_OrgOccupiedBattleName = "Lab_OrgOccupiedBattle";
inline constexpr const char* C_HangingNetLabelName = "Lab_HangingNet";
inline constexpr const char* C_HangingNetPicName = "Pic_HangingNet";
inline constexpr const char* C_VIPLightName = "VIP_MagicCircle";  // and this one under its feet

// How far characters get: what the server has said, or what is usual for a server of its number.
struct LevelLimits {
    int MaxExp = 0, MaxLv = 0, MaxFixExp = 0, MaxFixLv = 0;  // 0: not said; "Fix" is for the reborn
};
void SetServer(int serverId);
void SetLimits(const LevelLimits& said);
int Max_Lv();
int Max_FixLv1();
int Max_Exp();
int Max_FixExp();

}  // namespace gRoleConst
