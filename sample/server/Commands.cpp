/*
 * Runs text commands on behalf of a visitor. Lists of commands enter themselves in one shared
 * table when they are constructed; running one takes the first word as its name and hands the
 * remaining words to its function, which uses them up from the front. Errors travel as exceptions,
 * and words left over at the end are one of them.
 */
#include "sample/server/Commands.h"

#include "client/base/types/GBig5Fun.h"
#include "sample/server/GameServer.h"

namespace {

// The table is made at its first use, because lists in several source files may be constructed
// before main in an order that nobody can rely on.
auto& All() {
    static std::map<std::string, void (*)(Visitor&, CommandWords&)> commands;
    return commands;
}

template <class T>
T NumberOf(std::string_view word) {
    const auto number = ParseNumber<T>(word);
    if (!number) throw std::runtime_error(fmt::format("\"{}\" is no number", word));
    return *number;
}

// When several places hold the item, the lowest place is returned, as the bag is sorted by place.
uint8_t PlaceOf(const Visitor& one, int item) {
    for (const auto& [place, thing] : one.character->bag)
        if (thing.item == item) return place;
    throw std::runtime_error(fmt::format("there is no {} in the bag", item));
}

// A number is a byte; w:, i:, d: make it a word, an int, a double. t: is a text with its length, r: one
// without, id: the number of the player with that name, and bag: the place of that item.
PacketText FieldsOf(Visitor& asker, CommandWords& words) {
    PacketWriter out;
    while (!words.AtEnd()) {
        const std::string& word = words.Word();
        // Without a colon, find gives npos, and adding 1 wraps it to 0, so the rest is then the
        // whole word. From "w:300" it is "300".
        const std::string rest = word.substr(word.find(':') + 1);
        if (word.starts_with("w:"))
            out.Write<uint16_t>(NumberOf<int>(rest));
        else if (word.starts_with("i:"))
            out.Write<int32_t>(NumberOf<int>(rest));
        else if (word.starts_with("d:"))
            out.Write<double>(NumberOf<double>(rest));
        else if (word.starts_with("t:"))
            out.WriteText(GBig5Fun::GetBytes(rest));
        else if (word.starts_with("r:"))
            out.WriteBytes(GBig5Fun::GetBytes(rest));
        else if (word.starts_with("bag:"))
            out.Write<uint8_t>(PlaceOf(asker, NumberOf<int>(rest)));
        else if (const Visitor* one =
                     word.starts_with("id:") ? asker.server.Find(GBig5Fun::GetBytes(rest)) : nullptr)
            out.Write<int32_t>(one->Id());
        else
            out.Write<uint8_t>(NumberOf<int>(word));
    }
    return out;
}

template <void (Visitor::*Pass)(uint8_t, int, const PacketText&)>
void Spell(Visitor& one, CommandWords& words) {
    // Read in a statement of its own, since the order in which arguments are evaluated is not
    // fixed and the type must be taken before the fields. In `send 5 3 w:7` the type is 5, and the
    // byte 3 and the word 7 are the fields.
    const auto type = Narrow<uint8_t>(words.Number());
    (one.*Pass)(type, kNoKind, FieldsOf(one, words));
}

// The inner run uses up all the remaining words or throws, so the outer one finds none left over.
void As(Visitor& one, CommandWords& words) {
    Visitor* other = one.server.Find(words.Text());
    if (!other) throw std::runtime_error("nobody of that name is in the game");
    Commands::Run(*other, words);
}

void GoTo(Visitor& one, CommandWords& words) {
    // Declarators are evaluated from left to right, which keeps scene, x and y in the order of the
    // words. As arguments of one call they could be read in another order.
    const int scene = words.Number(), x = words.Number(), y = words.Number();
    one.MoveTo(Narrow<uint16_t>(scene), Narrow<uint16_t>(x), Narrow<uint16_t>(y));
}

// Beside the player, unless a place is given.
void Settle(Visitor& one, CommandWords& words) {
    const std::string& name = words.Word();
    // One number alone is taken as x, and y stays the player's own.
    const int x = words.Number(one.character->x + 80), y = words.Number(one.character->y);
    one.server.AddResident(
        Character::Named(name, one.character->scene, Narrow<uint16_t>(x), Narrow<uint16_t>(y)));
}

void Cut(Visitor& one, CommandWords&) {
    one.line.Disconnect();
    one.LogOut();
}

const Commands kGeneral{
    {"as", As},
    {"goto", GoTo},
    {"resident", Settle},
    {"cut", Cut},
    {"send", Spell<&Visitor::Send>},
    {"ask", Spell<&Visitor::Ask>},
    {"skip",
     [](Visitor& one, CommandWords& words) { one.server.clock.Advance(std::max(0, words.Number())); }},
    {"next-day", [](Visitor& one, CommandWords&) { one.server.clock.TurnDay(); }},
    {"seed", [](Visitor& one, CommandWords& words) { one.server.Reseed(words.Number()); }},
};

}  // namespace

// Steps past the word but returns a reference into the caller's strings, so it stays good after
// further words are taken, as long as those strings live.
const std::string& CommandWords::Word() {
    if (AtEnd()) throw std::runtime_error("a word is missing");
    return std::exchange(m_words, m_words.subspan(1)).front();
}

PacketText CommandWords::Text() { return GBig5Fun::GetBytes(Word()); }
int CommandWords::Number() { return NumberOf<int>(Word()); }

// A second command of the same name throws. In a static list that happens before main, where
// nothing can catch it, so the program ends at once.
Commands::Commands(std::initializer_list<Row> rows) {
    for (const Row& row : rows)
        if (!All().try_emplace(row.name, row.run).second)
            throw std::logic_error(fmt::format("there are two commands \"{}\"", row.name));
}

void Commands::Run(Visitor& visitor, CommandWords& words) {
    const std::string& name = words.Word();
    const auto command = All().find(name);
    if (command == All().end())
        throw std::runtime_error(fmt::format("the server has no command \"{}\"", name));
    const auto loan = visitor.server.files.LendToRules();
    command->second(visitor, words);
    // This is checked only after the command has run, so its effects remain even though the step
    // fails.
    if (!words.AtEnd()) throw std::runtime_error(fmt::format("what is \"{}\"?", words.Word()));
}
