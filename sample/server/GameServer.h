#pragma once
// The game server of the sample world; docs/sample-world.md
// tells how a feature joins in. State<T>() is the whole world's.
#include <list>
#include <set>

#include "client/base/net/GamePort.h"
#include "sample/server/Commands.h"
#include "sample/server/Dice.h"
#include "sample/server/Hooks.h"
#include "sample/server/PackedFiles.h"
#include "sample/server/Visitor.h"

class Caprice;

class GameServer : public States {
public:
    struct Options {
        std::string files;  // the packed world's folder "served"
        std::string address = "127.0.0.1";
        uint16_t port = 0;      // any that is free
        uint8_t key = 0;        // of the wire, as the client has it
        uint16_t number = 201;  // the first line of database 2, to which new players go
        uint32_t seed = 1;
        double date = 45815.5;  // at the start: noon of Saturday, 7 June 2025
    };
    explicit GameServer(const Options& options);
    ~GameServer();

    uint16_t Port() const { return m_port.Number(); }
    const uint16_t number;

    // Answers what has come. Without any of it this waits, at most that long.
    void Update(int milliseconds = 0);
    // Lets time pass, and answers what has come.
    void Step(double seconds);
    void Answer(Visitor& visitor, const PacketText& request);

    // Those who are in the game, residents too. Nothing when there is none.
    Visitor* Find(int32_t id);
    Visitor* Find(const PacketText& name);
    std::vector<Visitor*> Players();
    std::vector<Visitor*> InScene(uint16_t scene, int32_t copy = 0);
    std::vector<Visitor*> Around(const Visitor& one);  // the others in its scene
    void SendToScene(uint16_t scene, uint8_t type, int kind, const PacketText& fields = {});
    void SendToAll(uint8_t type, int kind, const PacketText& fields = {});

    // Brings somebody without a line into the game, where the character stands; see Character::Named.
    Visitor& AddResident(Character character);
    // Gives a new character what it begins with, as one of the hooks says.
    void Prepare(Account& account, Character& character, const Hook<void(Visitor&)>& hook);

    template <class T>
    const T& Table() {
        return files.Table<T>();
    }
    // Each feature has dice of its own, so that its tour doesn't change when another one rolls more often.
    Dice& Chance(const std::string& feature);
    void Reseed(uint32_t seed);

    PackedFiles files;
    ServerClock clock;
    Accounts accounts;
    std::list<Visitor> visitors;                    // with a line
    std::set<std::pair<int, int>> unanswered;       // types and kinds of the requests that had no row
    std::set<std::pair<int, int>> unheard;          // and of the messages for which the client has none
    std::function<void(const PacketText&)> onSend;  // hears what goes to anybody with a line
    std::unique_ptr<Caprice> caprice;  // none: everything leaves in the order in which it is sent
    bool keepsAnswers = false;         // until it is false again

private:
    GamePort m_port;
    uint8_t m_key;
    uint32_t m_seed;
    std::list<Visitor> m_residents;
    std::map<std::string, Dice> m_dice;
};
