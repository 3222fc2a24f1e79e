#pragma once
// Limits, switches and names of content that several parts
// of the client use. A form's name stands in its own class.
#include <cstddef>

namespace gGameSysConst {

// What a player types when logging in, in characters.
inline constexpr int C_MinAccountLen = 4, C_MaxAccountLen = 16;
inline constexpr int C_MinPasswdLen = 6, C_MaxPasswdLen = 10;
// Stands in the password field while the server's own one is in use.
inline constexpr const char* C_AutoLoginTempPass = "QUIXBLORNT";

// Folders of the download server.
inline constexpr const char* C_DownloadSubDir_Role = "Role/";
inline constexpr const char* C_DownloadSubDir_FightBG = "FightBackground/";
inline constexpr const char* C_DownloadSubDir_Map = "Map/";
inline constexpr const char* C_DownloadSubDir_Wem = "Wem/";
inline constexpr const char* C_DownloadSubDir_PreloadMap = "Map/PreloadMap/";
inline constexpr const char* C_DownloadSubDir_Form = "Form/";
inline constexpr const char* C_DownloadSubDir_Login = "Form/Login/";
inline constexpr const char* C_DownloadSubDir_Data = "Data/";
inline constexpr const char* C_DownloadSubDir_DataSty = "Data/Sty/";
inline constexpr const char* C_DownloadSubDir_MapData = "Data/Map/";
inline constexpr const char* C_DownloadSubDir_Light = "Lights/";
inline constexpr const char* C_DownloadSubDir_Maze = "Maze/";
inline constexpr const char* C_DownloadSubDir_MiniMap = "MiniMap/";
inline constexpr const char* C_DownloadSubDir_CG = "CG/";
inline constexpr const char* C_DownloadSubDir_Light3D = "FightLight3D/";
inline constexpr const char* C_DownloadSubDir_Item = "Item/";
inline constexpr const char* C_DownloadSubDir_ItemAni = "ItemAni/";
inline constexpr const char* C_DownloadSubDir_Particle = "Particle/";
inline constexpr const char* C_DownloadSubDir_StreamingAssetsZip = "StreamingAssetsZip/";

// Colours of figures are digits, three for each part; 4 changes nothing.
inline constexpr int C_DefaultPalletColor = 4, C_MinPalletColor = 1, C_MaxPalletColor = 7;  // for players
inline constexpr const char* C_DefaultFullPallet = "444444444444444444444444444444444444";
inline constexpr size_t C_FullColorSetLen = 36, C_TrafficSkinNumLen = 5;  // of the codes in names of atlases

// How fast figures walk, in units of the scene a second, and in events. The server counts from InnerSpeed:
// (its speed + InnerSpeed) * C_DtoCliSpeedPlus.
inline constexpr float C_WalkSeed = 0.7f, C_EventMoveSpeed = 0.87499994f;
inline constexpr float InnerSpeed = 0.16f, C_DtoCliSpeedPlus = 4.375f;

// Sounds.
inline constexpr const char* C_GetItemSoundName = "wav0152";
inline constexpr const char* C_ClickBtnSoundName = "wav1601";

// What a player switches on or off, and the two values; 0 is not known yet.
enum SystemFlag {
    C_SystemFlag_PK = 1,
    C_SystemFlag_JoinFight = 2,
    C_SystemFlag_Trade = 6,
    C_SystemFlag_BGM = 7,
    C_SystemFlag_SEB = 8,
    C_SystemFlag_Voice = 9,
    C_SystemFlag_Team = 10,
    C_SystemFlag_ShowAskQuant = 11,
    C_SystemFlag_CampActiveStatus = 12,
    C_SystemFlag_OthersName = 13,
    C_SystemFlag_OthersPlayer = 14,
    System_SwitchBtnAry_Num = 14
};
inline constexpr int C_SystemFlag_On = 1, C_SystemFlag_Off = 2;

// Games within the game.
enum SportKind {
    Sport_None,
    Sport_Throw,
    Sport_Hit,
    Sport_HitShrew,
    Sport_Hunt,
    Sport_Sheep,
    Sport_TrunEgg,
    Sport_CatchDoll,
    Sport_Slotmach,
    Sport_Boxing,
    Sport_Slotmach2,
    Sport_PrizeRoll,
    Sport_PrizeRollSec,
    Sport_Luckey,
    Sport_PrizeRollThird,
    Sport_MemoryGame,
    Sport_Poke,
    Sport_Pumpkin,
    Sport_Gobang,
    Sport_Slotmach3,
    Sport_DigHole,
    Sport_TurnGame
};

// The depths of the boxes that lie over all forms.
inline constexpr int C_TalkMsgFormDepth = 20999, C_BlackMaskDepth = 20999;
inline constexpr int C_ShortMsgFormDepth = 21000, C_WarningMsgFormDepth = 21001;

// Money.
inline constexpr int C_MaxGold = 9999999, C_MaxBankGold = 9999999, C_MaxS_DGold = 9999999;
inline constexpr int C_MaxATMGold = 400000000, C_MaxSaleGold = 2000000000;

// Slots of the bag and the bank, and how much of one thing a slot holds.
inline constexpr int MaxThingGrid = 50, MaxThingGridQuant = 50, MaxBThingGrid = 50, MaxBThingGridQuant = 50;
inline constexpr int MaxSewingKitGrid = 3;
inline constexpr int MaxBeatLv = 200;  // of forged equipment
inline constexpr int MaxTrafficTool = 22;
inline constexpr int C_MaxColm = 4, C_MaxRow = 4;  // of each side's fight grid
inline constexpr int C_MaxFollowNpc = 4;

}  // namespace gGameSysConst
