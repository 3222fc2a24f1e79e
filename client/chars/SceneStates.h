#pragma once
// What the server tells of a player only to those who stand by, and tells anew to whoever comes. It ends as a
// whole when the player is out of sight: COtherPlayer::LeaveSight.
#include <cstdint>

#include "client/base/types/E_WarType.h"
#include "client/base/types/GivenName.h"

struct SceneStates {
    bool isVender = false, isStallPet = false, isStallUtensil = false;  // keeps a stall
    bool KeepsStall() const { return isVender || isStallPet || isStallUtensil; }
    GivenName VenderName;
    uint8_t VenderBmpKind = 0;

    bool isDoFishing = false;
    uint8_t FishIdx = 0, FishKind = 0;
    bool m_bUseHangingNet = false;  // trains at a post
    bool m_bisAutoGather = false;   // with a vacuum cleaner
    bool GathersByItem = false;     // sits until it ends: CAutoGatherManage
    bool bIsBridal = false;         // at the own wedding

    // --- On a seat or in a bath (HomeSeats.cpp)
    uint16_t mSitHomeIdx = 0, mUseFurIdx = 0, isBathFuridx = 0;
    uint8_t SitFurIdxPos = 0, BathPlace = 0;
    int32_t BathLeader = 0;    // whose team is in the bath; 0 for who bathes alone
    uint16_t wSportFurID = 0;  // the furniture that is trained with
    bool UsedPiano = false, UseOctopus = false;
    bool isDoBathinHome = false, isDoBathSpring = false;
    bool WantsBath = false;  // the local player has asked for it, and taken no seat since

protected:
    E_WarType m_War_Style{};
    bool m_bDoLoveBath = false, m_petIsInWater = false;
};
