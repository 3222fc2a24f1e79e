#pragma once
// When this comes, answer that. Any file of the server may hold such a list:
//
//   const Answers kTrade{{25, 1, StartTrade}, {25, 2, CancelTrade}};
#include <cstdint>
#include <initializer_list>

#include "client/base/net/PacketReader.h"

class Visitor;

// How far a visitor has come. Most messages are for those who are in the game.
enum class Stage { Connected, LoggedIn, Playing };

class Answers {
public:
    struct Row {
        uint8_t type;
        uint8_t kind;
        void (*answer)(Visitor&, PacketReader&);
        Stage from = Stage::Playing;  // earlier than that nobody is answered
    };

    Answers(std::initializer_list<Row> rows);
    static const Row* Find(uint8_t type, uint8_t kind);
};
