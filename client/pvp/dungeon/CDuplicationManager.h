#pragma once
// Dungeons: scenes of their own that a group of players clears together.
#include <array>
#include <cstdint>

#include "client/base/app/CBaseManage.h"

class PacketReader;

class CDuplicationManager final : public CBaseManage {
public:
    // What is to be defeated: groups of enemies, and one at the end.
    struct KillTarget {
        uint16_t npc = 0, need = 0, done = 0;
        bool operator==(const KillTarget&) const = default;
    };
    struct rDupDetail {
        std::array<KillTarget, 12> KillNum;  // from 1
        uint16_t lastEnemy = 0;
        bool isLastDefeated = false;
        bool operator==(const rDupDetail&) const = default;
    };
    const rDupDetail& DupDetail() const { return m_DupDetail; }

    bool InDmSysScene(int scene) const;           // whether it is one of a dungeon
    uint16_t GetDmSceneToEveNo(int scene) const;  // the scene of which it is a copy; 0 for other scenes

    void RevDupKillNum(PacketReader& in);

private:
    void ResetOnLogout() override { m_DupDetail = {}; }

    rDupDetail m_DupDetail;
};
