#pragma once
// A character's own town, and how its client is told of it. OwnTownRequests.cpp has what the player may do
// there. A minute of the town takes a second.
#include <map>

#include "client/base/net/PacketWriter.h"
#include "client/base/rules/TownRules.h"

class Visitor;

class OwnTown {
public:
    static constexpr int kFirstRoad = 101, kLastRoad = 200;  // slots; structures have those below
    static constexpr int kFireMinutes = 300;

    struct Building {
        int type = 0;
        TownPlace place;
        int level = 1, hp = 0;
        uint8_t status = gTownConst::Struct_Normal;
        int minutesLeft = 0, burnsFor = 0, sowings = 0;
    };
    struct Kept {  // with the character
        std::map<int, Building> slots;
        std::array<int, gTownConst::MaxTownMaking + 1> queue{};  // slots, from place 1 on
        std::array<double, gTownConst::kResources> have{};
        int minutes = 0;
        int64_t taxes = 0;            // they wait for the owner, and for room in his purse
        int nextFire = kFireMinutes;  // it waits for the owner to be there
        bool knowsTheClock = false;   // how fast it goes is told at the first visit
        uint16_t homeScene = 101, homeX = 1010, homeY = 1020;  // where the player has come from
    };
    enum class Plan { New, Grown, Full };

    explicit OwnTown(Visitor& owner);

    const COneBuildingData& Data(int type) const;
    Building* Find(int slot);
    int Count(int type, int fromLevel = 0) const;  // from a level on only the finished ones count
    int FreeSlot(int type) const;                  // 0 for none
    int FreeQueuePlace() const;
    int MaxHp(const Building& one) const;
    bool CanSearch(int type) const;
    TownGrid Grid(int withoutSlot = 0) const;

    void Found(Plan plan);  // all anew
    void Add(int slot, int type, TownPlace place);
    void Remove(int slot);
    bool Pay(const TownCost& cost);
    int Gain(int resource, double amount);  // as much as there is room for, which it returns
    void StartWork(int slot, uint8_t status, int minutes);
    void EndWork(int slot, bool done);
    void Ignite(int slot);
    void FightFire(int slot);  // if the brigade can get there
    void PassMinute();

    void Tell(int kind, const PacketText& fields = {});  // only while the player is there
    void TellAll();
    void TellResources();
    void TellFull();
    void TellState(int slot);
    void TellFire(int slot, bool wasPutOut = false);  // by the brigade
    void TellSowings(int slot);

    Visitor& owner;
    Kept& kept;

private:
    struct Yields {
        std::array<int, 3> each{};  // metal, stone and food in 18 minutes
        int store = 0, homes = 0, prosperity = 0, power = 0;
    };
    Yields Sum() const;
    PacketWriter Record(int slot) const;
    void TellWork(int place);
};
