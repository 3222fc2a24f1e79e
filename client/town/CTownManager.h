#pragma once
// The player's own town as the server has told it: buildings, build queue and resources. It outlives the
// town's scene. Its code stands in CTownManager.cpp (what it knows), TownAnswers.cpp and TownRequests.cpp.
#include <bitset>
#include <span>

#include "client/base/app/CBaseManage.h"
#include "client/base/net/PendingRequest.h"
#include "client/base/ui/Question.h"
#include "client/town/rOneBuilding.h"

class PacketReader;

struct rTownTopInfo {
    double Town_Have = 0;
    int Town_Max = 0, Town_GetPerHour = 0;
    int Whole() const { return static_cast<int>(Town_Have); }
};

class CTownManager final : public CBaseManage {
public:
    // Slots: the building that the player is placing, the server's structures from 1, its roads by their
    // numbers, and the ruins that removals leave, of which the server knows nothing.
    static constexpr int kNewSlot = 0, kFirstRoad = 101, kFirstRuin = 201, kSlots = 301;

    const rOneBuilding& Building(int slot) const { return m_Buildings.at(slot); }
    const rTownTopInfo& Resource(int which) const { return m_TownTopInfos_1.at(which); }
    const std::array<int, 3>& Figures() const { return TownTopInfos_2; }  // prosperity, power, income
    int Revision() const { return m_revision; }                           // goes up with every change
    Subject SameBuilding(int slot);                                       // for questions
    Subject SameWork(int slot);  // and it still does what it does now

    TownGrid Grid(int withoutSlot = kNewSlot) const;
    int FindBuilding(int type) const;  // the first such structure; 0 for none
    int BuildingLimit_GetNow(int type) const;
    int GetWallLv() const;
    bool CanUpgrade(int slot) const;
    bool CanSearchBuilding(int slot) const;
    std::vector<int> CanBuildingList() const;  // the types on offer; those at their limit come last
    bool HaveRoadToFire(int slot) const;

    void SetNewBuilding(int type, int level);  // 0 for none
    void CheckBuildingTime();                  // a minute has passed
    void CountDownFires();                     // the same, in every scene

    // --- Requests. A purpose is Struct_Making, Struct_Repair or Struct_Upgrade.
    void Send_EnterTown();  // or leaves it
    static void Send_MakeBuild(int type, TownPlace place);
    void Send_DelBuild(int slot);
    void Send_UpgrateBuild(int slot);
    void Send_RepairBuild(int slot);
    void Send_CancleBuilding(int slot);
    void Send_SearchBuild(int slot);
    void Send_MoveBuild(int slot, TownPlace place);
    bool IsMoveWaiting() const { return m_move.Waiting(); }
    void AskToSkipBuilding(int slot, Callback afterYes = {});  // finishes its work at once, for points
    static void Send_ResetTown();
    static void Send_TownYubeFram(int slot, int times);
    void Send_BuyBuildSource(int slot, int type, int purpose);  // all that is missing
    bool IsBuyingAllMissing() const { return m_allMissing.Waiting(); }
    void Send_BuyOneSource(int resource, int amount);

    // --- Answers
    void RevTown(PacketReader& in);
    void RevNewBuilding(PacketReader& in);
    void RevQueue(PacketReader& in);
    void DealOneMakeIdx(PacketReader& in);
    void RevWorkTimes(PacketReader& in);
    void RevState(PacketReader& in);
    void RevRefusal(PacketReader& in);
    void RevRemoval(PacketReader& in);
    void RevResources(PacketReader& in);
    void RevNewRoad(PacketReader& in);
    void RevRoads(PacketReader& in);
    void RevRoadRemoval(PacketReader& in);
    void RevRoadHp(PacketReader& in);
    void RevCalamity(PacketReader& in);
    void RevFireFought(PacketReader& in);
    void RevYields(PacketReader& in);
    void RevSearchable(PacketReader& in);
    void RevWallLevel(PacketReader& in);
    void RevMove(PacketReader& in);
    void RevRefarm(PacketReader& in);

private:
    void OnCreate() override;
    void ResetOnLogout() override;

    std::span<const rOneBuilding> Standing() const {
        return std::span(m_Buildings).subspan(1, kFirstRuin - 1);
    }
    rOneBuilding& Change(int slot);
    rOneBuilding* ChangeNamed(int slot);  // by a message; null, and logged, when nothing is there
    rOneBuilding& SetOldBuilding(int slot, int type, int level, int hp, TownPlace place);
    void ClearRuinsBelow(const rOneBuilding& building);
    void DelBuild(int slot);
    void Remove(int slot);               // the same, named by a message
    int ReadBuilding(PacketReader& in);  // these two answer the slot, 0 for one that is skipped
    int ReadRoad(PacketReader& in, bool withHp);
    void SendAbout(uint8_t kind, int slot, int number);
    bool BeginEnd(int slot);  // false when the server has been asked for it already

    std::array<rOneBuilding, kSlots> m_Buildings;
    // The slot in each place of the queue.
    std::array<uint8_t, gTownConst::MaxTownMaking + 1> m_TownMakeIdx{};
    std::array<rTownTopInfo, gTownConst::kResources> m_TownTopInfos_1;
    std::array<int, 3> TownTopInfos_2{};
    std::bitset<101> Search;  // by the place of a type in its table
    // There or back. It ends on another map; the messages about that come for other players, too.
    PendingRequest m_journey{kRefusalText};
    uint16_t m_askedIn = 0;  // the scene from which it leads
    PendingRequest m_move{{93, 41}, {93, 7}};
    PendingRequest m_allMissing{{93, 29}, {93, 7}, {93, 28}, kRefusalText};
    PendingRequest m_purchase{{93, 10}, {93, 7}, {93, 28}, kRefusalText};
    PendingRequest m_skip{{93, 6}, {93, 7}, {93, 28}, kRefusalText};
    int m_revision = 0, m_lastClickID = 0;
};
