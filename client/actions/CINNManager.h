#pragma once
// The pets that the player has left at the inn. The server decides every move; this asks, and follows it.
#include <array>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/base/net/PendingRequest.h"
#include "client/base/types/FNpcRdBuf.h"
#include "client/items/CBaseThing.h"

class PacketReader;
enum class E_FollowNpcType : uint8_t;

struct CINNFNpc {
    uint16_t ID = 0;          // 0 in an empty place
    uint16_t ModelingID = 0;  // whose look it has, 0 for its own
    GivenName Name;
    int32_t HP = 0, SP = 0, TExp = 0;
    uint16_t Stg = 0, Con = 0, Int = 0, Wis = 0, Agi = 0, SkillPot = 0;
    uint8_t Lv = 0, Degree = 0, Died = 0, Faith = 0, SportExp = 0, PotentialEnergy = 0;
    E_FollowNpcType CanGrow{};
    std::array<rdSkillInfo, 4> Skills{};  // from 1
    struct Worn {
        uint16_t ID = 0;
        ThingState State;
    };
    std::array<Worn, 7> Equips{};  // from 1

    int MaxHp() const;
    int MaxSp() const;
};

class CINNManager final : public CBaseManage {
public:
    static constexpr int kPlaces = 10;
    using Inn = std::array<CINNFNpc, kPlaces + 1>;  // from 1
    const Inn& INNFNpcList() const { return m_InnFNpcList; }
    bool CheckPetExist(int iNpcID) const;

    // Each tells the player why it can't be, or asks the server.
    using Places = std::vector<uint8_t>;
    void GetPet(const Places& innIdx);
    void SavePet(const Places& playerIdx);
    void SwapPet(const Places& innIdx, const Places& playerIdx);

    void RevInitINNFNpc(PacketReader& in);
    void SaveINNFNpc(PacketReader& in);  // a pet of the player takes a place
    void DelINNFNpc(PacketReader& in);
    // A pet that has joined the player gets the values of a place, or of the last one who left it.
    void SavePlayerFNpc(PacketReader& in);
    void SavePlayerNpcWithBackUPInnFNpc(PacketReader& in);

private:
    void ResetOnLogout() override { m_InnFNpcList = m_BackUPInnFNpcList = {}; }
    bool MayMove(int toInn, const Places& playerIdx) const;
    void Exchange(uint8_t request, const PacketText& places);

    Inn m_InnFNpcList, m_BackUPInnFNpcList;
    PendingRequest m_exchange{{31, 3}, {31, 4}, {31, 5}, {31, 11}, {31, 12}, kRefusalText};
};
