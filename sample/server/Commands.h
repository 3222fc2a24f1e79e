#pragma once
// What a tour can bring about on the server with its step `server give 33001 5`. Any file of the server may
// hold such a list:
//
//   const Commands kBank{
//       {"deposit", [](Visitor& one, CommandWords& words) { Deposit(one, words.Number()); }}};
//
// A command that throws fails its step, so it can check things, too.
#include <initializer_list>
#include <span>
#include <string>

#include "client/base/types/PacketText.h"

class Visitor;

// The words behind a command's name, one after the other.
// One that is missing or no good throws std::runtime_error.
class CommandWords {
public:
    explicit CommandWords(std::span<const std::string> words) : m_words(words) {}

    bool AtEnd() const { return m_words.empty(); }
    const std::string& Word();
    PacketText Text();  // a word in Big5, as names are kept
    int Number();
    int Number(int otherwise) { return AtEnd() ? otherwise : Number(); }

private:
    std::span<const std::string> m_words;
};

class Commands {
public:
    struct Row {
        const char* name;
        void (*run)(Visitor&, CommandWords&);
    };
    Commands(std::initializer_list<Row> rows);

    // The first word names the command. Throws when there is none, or when it leaves words over.
    static void Run(Visitor& visitor, CommandWords& words);
};
