#pragma once
// When this comes, answer that. Any file of the server may hold such a list:
//
//   const Answers kTrade{{25, 1, StartTrade}, {25, 2, CancelTrade}, {6, kNoKind, Walk}};
#include <cstdint>
#include <initializer_list>

#include "client/base/net/MessageTable.h"

class Visitor;

// How far a visitor has come. Most messages are for those who are in the game.
enum class VisitStage { Connected, LoggedIn, Playing };

// The answer to a request that needs none. It gives way to any other row for the same request.
inline void Ignore(Visitor&, PacketReader&) {}

struct AnswerRow {
    uint8_t type;
    int kind;  // or kNoKind, when the fields follow right after the type; a row with a kind goes before that
    void (*answer)(Visitor&, PacketReader&);  // the reader stands at the first field
    VisitStage from = VisitStage::Playing;    // earlier than that nobody is answered
};

class Answers {
public:
    Answers(std::initializer_list<AnswerRow> rows);
    // False when the request has no row.
    static bool Give(Visitor& visitor, const PacketText& request);
};

// What residents do about a message that is sent to them, a step of the clock later. Most often they `Ask`
// for something as a client would. A message may have several rows.
//
//   const Reactions kPolite{{25, 1, AcceptTrade}};
class Reactions {
public:
    Reactions(std::initializer_list<AnswerRow> rows);
    static bool Exist(const PacketText& message);
    static void Show(Visitor& resident, const PacketText& message);
};
