#pragma once
// All that a player can set for automatic play, and the text in which it is stored (docs/autoplay.md).
#include <array>
#include <cstdint>
#include <string>
#include <string_view>

enum class E_AutoFlags {
    None,
    Fight,
    Walk,
    EndFightEat,
    PlayerDieLimit,  // go home after so many deaths
    FNpcDieLimit,
    RemBrokenEquip,  // done by the server
    NoneFoodLeave,
    Relogin,
    AutoRepair,   // done by the server
    AutoThrow,    // sell what is listed
    AutoDispose,  // destroy what is listed
    Max = AutoDispose
};
enum class E_StateCheckKind : uint8_t { None, PlayerHP, PlayerSP, FNpcHP, FNpcSP, Max = FNpcSP };
enum class E_IDKind : uint8_t { None, Item, SKill };
enum class E_ToWho : uint8_t { EnemySide = 1, Player, FollowNpc };
enum class E_SideType : uint8_t { My = 1, Player, FollowNpc };  // My: whoever of the own side has least
enum class E_CompareKind : uint8_t { MoreThan, LessThan };

// What a rule does.
struct rAutoPlaySkillInfo {
    E_IDKind EIDKind = E_IDKind::None;
    uint16_t ID = 0;
    E_ToWho EToWho = E_ToWho::EnemySide;

    explicit operator bool() const { return EIDKind != E_IDKind::None && ID != 0; }
    bool operator==(const rAutoPlaySkillInfo&) const = default;
};

// The rules by which one fighter chooses. Life and spirit are points, not shares.
struct rAdvSettingInfo {
    bool UseAssignSkill = false;
    std::array<rAutoPlaySkillInfo, 2> IDList_Order;  // the first that can be used, in every round
    bool UseOnRound = false;
    std::array<rAutoPlaySkillInfo, 3> IDList_Round;  // each once in a fight
    bool UseOnWhenHPSP = false;
    E_SideType ESideType_LessThanHP = E_SideType::My;
    uint16_t HPValue = 0;
    rAutoPlaySkillInfo ID_LessThanHP;
    E_SideType ESideType_LessThanSP = E_SideType::My;
    uint16_t SPValue = 0;
    rAutoPlaySkillInfo ID_LessThanSP;
    bool UseOnWhenHPSP_Enemy = false;
    E_CompareKind ECompareKind_HP_Enemy = E_CompareKind::LessThan;
    uint16_t HPValue_Enemy = 0;
    rAutoPlaySkillInfo ID_LessThanHP_Enemy;
    bool UseOnDie = false;
    rAutoPlaySkillInfo ID_OnDie;

    bool operator==(const rAdvSettingInfo&) const = default;
};

struct AutoPlaySettings {
    static constexpr int C_SaveVer = 3;
    static constexpr uint8_t kLastSlot = 50;
    using ItemList = std::array<uint16_t, 5>;  // 0 is none

    std::array<bool, 12> m_bBaseAutoFlag{};  // by E_AutoFlags
    uint8_t m_iEatGridStart = 1, m_iEatGridEnd = kLastSlot;
    std::array<uint8_t, 5> m_byCheckPercentAry{0, 50, 50, 50, 50};  // by E_StateCheckKind: eat below this
    uint8_t m_iPlayerDieLimit = 0, m_iFNpcDieLimit = 0;
    std::array<rAdvSettingInfo, 5> m_AdvSettingInfoList;  // by E_AdvSettingKind
    std::array<uint16_t, 2> m_RepairTools{};
    ItemList m_ThrowIDList{}, m_DisposeIDList{};

    bool& Flag(E_AutoFlags flag) { return m_bBaseAutoFlag.at(static_cast<size_t>(flag)); }
    bool IsOn(E_AutoFlags flag) const { return m_bBaseAutoFlag.at(static_cast<size_t>(flag)); }

    std::string CombineAllToSaveStr() const;
    // Also the older layout. What is missing or can't be read keeps its default.
    static AutoPlaySettings ReadFromSave(std::string_view text);

    bool operator==(const AutoPlaySettings&) const = default;
};
