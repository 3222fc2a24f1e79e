#pragma once
// A fight that is under way: its rounds by the clock, and what it tells those who take part or watch. It
// lives as long as anybody is at it.
#include <memory>
#include <random>

#include "sample/server/Clock.h"
#include "sample/server/Dice.h"
#include "sample/server/fight/FightField.h"
#include "sample/server/fight/Fights.h"

class Fight;

// What a visitor has to do with fights.
struct Fighting {
    std::shared_ptr<Fight> fight;
    E_WarType style = E_WarType::War_None;
    bool left = false;  // the side
    bool replays = false;
    std::function<void(Visitor&)> back;  // waits for the client to show the map again
    ServerClock::Timer backAnyway = 0;
};

class Fight : public std::enable_shared_from_this<Fight> {
public:
    Fight(GameServer& server, FightPlan plan, std::seed_seq& seed);

    void Begin(const std::vector<Visitor*>& right, const std::vector<Visitor*>& left);
    // False when it may not, or the side is full.
    bool Join(Visitor& one, bool left, E_WarType style = E_WarType::War_Join);
    void Watch(Visitor& one);
    void Command(Visitor& one, Cell actor, const FightCommand& command);
    void SpendTurn(Visitor& one);
    void ChangePet(Visitor& one);
    void Leave(Visitor& one, FightOutcome::Result result = FightOutcome::Fled);
    void Send(uint8_t type, int kind, const PacketText& fields = {});  // to all who take part or watch

    const std::deque<Fighter>& Fighters() const { return m_field.fighters; }

    static void ComeBack(Visitor& one);  // to the map

private:
    std::vector<const Fighter*> Enlist(Visitor& one, bool left, E_WarType style);
    void Show(Visitor& one);
    void Then(double seconds, void (Fight::*step)());
    Visitor* Commander(const Fighter& fighter) const;

    void NewRound();
    bool Awaits(const Fighter& fighter) const;  // a player's command
    bool AllHaveChosen() const;
    void TellToWait(Visitor& one);
    void PlayRound();
    void NextAction();
    double Act(Fighter& actor);
    double Flee(Fighter& actor);
    FightAction UseItem(Fighter& actor, const FightCommand& command);
    FightAction Catch(Fighter& actor, Cell aim);
    void TakeHomeCaught();
    void SendAction(const FightAction& action);
    void SendStateNews();
    void End();

    GameServer& m_server;
    FightPlan m_plan;
    Dice m_dice;
    FightField m_field;
    std::vector<int32_t> m_present;  // who take part or watch
    std::deque<Fighter*> m_waiting;  // to act in this round
    struct {
        const Fighter* beast = nullptr;
        int32_t by = 0;
    } m_caught;  // while the net still falls
    ServerClock::Timer m_timer = 0;
    bool m_choosing = false;
    int m_round = 0;
    std::array<int64_t, 2> m_damage{};  // done by the right side and by the left one
};
