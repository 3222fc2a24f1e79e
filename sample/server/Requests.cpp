/*
 * Checks a request field by field against the lines of a sheet, which is parsed on first use and
 * then kept in the server's state. WrongWith tries the lines for the request's type and kind in
 * turn until one fits to the last byte. For each line an Asker goes along and remembers the slot,
 * pet and count that were named, so that later fields can be judged by earlier ones; a slot
 * therefore has to stand before its quantity. A field that doesn't fit throws a Misfit, and the
 * one that got furthest gives the answer.
 */
#include "sample/server/Requests.h"

#include "client/base/data/CCompound2DataManager.h"
#include "sample/server/Journey.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/events/EventRules.h"
#include "sample/server/house/House.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/town/OwnTown.h"

namespace {

// Who asks, and what the fields so far have named.
struct Asker {
    Visitor& one;
    int slot = 0, pet = 0, n = 0;

    const CarriedThing* ThingAt(int place) const {
        const auto& bag = one.character->bag;
        const auto found = bag.find(Limit<uint8_t>(place));
        return found == bag.end() ? nullptr : &found->second;
    }
    const rdRE_Furniture* Piece(int number) const { return PieceAround(one, Limit<uint16_t>(number)); }
    const CCompound2DataManager& Recipes() const { return one.server.Table<CCompound2DataManager>(); }
};

bool IsNeighbour(const Asker& by, int id) {
    const Visitor* other = by.one.server.Find(id);
    return other && other != &by.one && other->SharesSceneWith(by.one);
}

// Judged by the slot named before: if that holds 5 pieces, 1 to 5 will do. An empty slot allows no
// quantity at all.
bool IsQuantity(const Asker& by, int value) {
    const CarriedThing* thing = by.ThingAt(by.slot);
    return thing && value > 0 && value <= thing->quantity;
}

bool IsItem(const Asker& by, int value) {
    const CarriedThing* thing = by.ThingAt(by.slot);
    return thing && value == thing->item;
}

// When no pet has been named yet, by.pet is 0 and any kind that the character has will do.
// Otherwise it must be the kind of that very pet.
bool IsPetKind(const Asker& by, int npc) {
    const Pet* pet = by.one.character->State<Pets>().OfKind(npc);
    return pet && (by.pet == 0 || by.pet == pet->place);
}

bool IsOwner(const Asker& by, int id) {
    const House* house = HouseAround(by.one);
    return house && house->owner == id;
}

// Looks in the asker's own house, wherever the asker is. A piece is a machine if there are recipes
// for it, or for a piece that it directly contains. The number comes from the request, so contains
// has to be asked before at, which would throw.
bool IsMachine(const Asker& by, int number) {
    const auto& pieces = HouseOf(by.one.server, by.one.Id()).pieces;
    const auto makes = [&](uint16_t piece) {
        std::vector<COneCompoundItemRdData> made;
        if (pieces.contains(piece)) by.Recipes().FindUtensil(pieces.at(piece).ID, made);
        return !made.empty();
    };
    const auto piece = Limit<uint16_t>(number);
    return makes(piece) ||
           (pieces.contains(piece) && std::ranges::any_of(pieces.at(piece).ContentIdxAry, makes));
}

using Meaning = bool (*)(const Asker& by, int value);
const std::map<std::string_view, Meaning> kMeanings{
    {"self", [](const Asker& by, int id) { return id == by.one.Id(); }},
    {"player", [](const Asker& by, int id) { return by.one.server.Find(id) != nullptr; }},
    {"neighbour", IsNeighbour},
    {"slot", [](const Asker& by, int place) { return by.ThingAt(place) != nullptr; }},
    {"quantity", IsQuantity},
    {"item", IsItem},
    {"thing", [](const Asker& by, int item) { return Items(by.one).Exists(item); }},
    {"pet", [](const Asker& by, int place) { return by.one.character->State<Pets>().At(place) != nullptr; }},
    {"petkind", IsPetKind},
    {"person", [](const Asker& by, int index) { return EventsAround(by.one).Role(index) != nullptr; }},
    {"door", [](const Asker& by, int index) { return EventsAround(by.one).DoorArray.contains(index); }},
    {"owner", IsOwner},
    {"furniture", [](const Asker& by, int number) { return by.Piece(number) != nullptr; }},
    {"machine", IsMachine},
    {"recipe", [](const Asker& by, int index) { return index < by.Recipes().FindOneIdx(0); }},
    {"building", [](const Asker& by, int slot) { return OwnTown(by.one).Find(slot) != nullptr; }},
};

// --- The sheet

struct Choice {  // one of the things that a number may be
    std::string_view word;
    Meaning meaning = nullptr;
    int least = 0, most = 0;

    bool Allows(const Asker& by, int value) const {
        // The meanings read the character without a check, so none is asked before there is one.
        // On the way between scenes any value passes for a word; plain ranges hold even then.
        if (meaning) return by.one.character && (IsOnTheWay(by.one) || meaning(by, value));
        return value >= least && value <= most;
    }
};

struct Field {
    char width;  // as in the sheet; "(" for a group
    std::string name;
    std::vector<Choice> choices;
    std::vector<Field> group;  // its name says how often it comes

    // A text counts only its length byte here, while a group and the rest of a request count 0.
    // The first check in Read and the sum for "*" build on this.
    size_t Bytes() const { return width == 'i' ? 4 : width == 'w' ? 2 : width == 'b' || width == 't'; }
};
using Fields = std::vector<Field>;

Choice ParseChoice(std::string_view word) {
    constexpr int kMost = std::numeric_limits<int>::max();
    if (word == "?") return {.least = -kMost - 1, .most = kMost};
    if (const auto found = kMeanings.find(word); found != kMeanings.end())
        return {found->first, found->second};
    std::string_view most = word;
    const auto least = ParseNumber<int>(g_Func::CutStrBeforeKey(most, ".."));
    if (!least) throw std::runtime_error(fmt::format("what is \"{}\"?", word));
    // This has to come before the next line, which would read "4.." as 4 alone. So "0..3" is 0 to
    // 3, "4" just 4, and "4.." 4 and more.
    if (word.ends_with("..")) return {.least = *least, .most = kMost};
    return {.least = *least, .most = ParseNumber<int>(most).value_or(*least)};
}

// "b:mode=1|3..5" is a byte called mode that may be 1 or 3 to 5. Without "=" the name is the
// choice too, as in "w:slot". Texts and the rest have a name only.
Field ParseField(std::string_view word) {
    if (word.size() < 3 || word[1] != ':') throw std::runtime_error(fmt::format("what is \"{}\"?", word));
    std::string_view what = word.substr(2);
    Field field{word[0], std::string(what.substr(0, what.find('=')))};
    if (field.width == 't' || field.width == 'r') return field;
    if (what.find('=') != what.npos) g_Func::CutStrBeforeKey(what, "=");
    while (!what.empty()) field.choices.push_back(ParseChoice(g_Func::CutStrBeforeKey(what, "|")));
    return field;
}

// Takes what it parses off the caller's text, so that the caller goes on behind it. It stops in
// front of a closing bracket, which the call that met the opening one removes.
Fields ParseFields(std::string_view& text) {
    Fields fields;
    while (!(text = Trim(text)).empty() && text[0] != ')') {
        const size_t end = std::min(text.find_first_of(" ()"), text.size());
        const std::string_view word = text.substr(0, end);
        text.remove_prefix(end);
        if (!text.starts_with('(')) {
            fields.push_back(ParseField(word));
            continue;
        }
        text.remove_prefix(1);
        fields.push_back({'(', std::string(word), {}, ParseFields(text)});
        if (text.empty()) throw std::runtime_error("a bracket stays open");
        text.remove_prefix(1);
    }
    return fields;
}

using Sheet = std::multimap<std::pair<int, int>, Fields>;

const Sheet& SheetOf(GameServer& server) {
    Sheet& sheet = server.State<Sheet>();
    // A sheet that came out empty is read again at the next request.
    if (!sheet.empty()) return sheet;
    const auto file = server.files.Data("Requests.txt").value_or(std::vector<uint8_t>());
    std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    for (int number = 1; !text.empty(); ++number) {
        std::string_view line = NextLine(text);
        line = Trim(line.substr(0, line.find('#')));
        if (line.empty()) continue;
        Log::Guard(fmt::format("requests.txt:{}", number), [&] {
            const int type = ParseNumber<int>(g_Func::CutStrBeforeKey(line, " ")).value();
            const std::string_view kind = g_Func::CutStrBeforeKey(line, " ");
            // The fields are parsed before the insertion, so a line that throws leaves nothing
            // behind. Lines with the same type and kind keep the order of the file.
            sheet.insert({{type, kind == "-" ? kNoKind : ParseNumber<int>(kind).value()}, ParseFields(line)});
        });
    }
    return sheet;
}

// --- A request

struct Misfit {
    size_t left;  // bytes: the fewer, the further the request fits
    std::string why;
};

void Read(const Field& field, Asker& by, PacketReader& in) {
    // Measured before the field is read, so a wrong value counts its own bytes as left.
    const size_t left = in.Left();
    if (left < field.Bytes()) throw Misfit{left, fmt::format("it ends before {}", field.name)};
    if (field.width == 'r') return in.Skip(left);
    const int value = field.width == 'i'   ? in.Read<int32_t>()
                      : field.width == 'w' ? in.Read<uint16_t>()
                                           : in.Read<uint8_t>();
    if (field.width == 't') {
        if (in.Left() < size_t(value)) throw Misfit{left, fmt::format("it ends within {}", field.name)};
        return in.Skip(value);
    }
    const auto choice =
        std::ranges::find_if(field.choices, [&](const Choice& choice) { return choice.Allows(by, value); });
    if (choice == field.choices.end()) throw Misfit{left, fmt::format("{} can't be {}", field.name, value)};
    // It is the word that counts here, not the field's name: "b:from=slot" sets the slot as well.
    // For n below it is the name.
    if (choice->word == "slot") by.slot = value;
    if (choice->word == "pet") by.pet = value;
    if (field.name == "n") by.n = value;
}

void Read(const Fields& fields, Asker& by, PacketReader& in) {
    for (auto field = fields.begin(); field != fields.end(); ++field) {
        if (field->width != '(') {
            Read(*field, by, in);
        } else if (field->name == "*") {
            // The group repeats until just the fields after it are left. With "*(w:item) b:last"
            // and 7 bytes, rest is 1 and the group is read at 7, 5 and 3. Each round has to read
            // something, or this wouldn't end.
            size_t rest = 0;
            for (auto next = field + 1; next != fields.end(); ++next) rest += next->Bytes();
            while (in.Left() > rest) Read(field->group, by, in);
        } else {
            // The count is copied first, so an n inside the group can't change how often it comes.
            // A name that is no number means 0 times.
            const int times = field->name == "n" ? by.n : ParseNumber<int>(field->name).value_or(0);
            for (int i = 0; i < times; ++i) Read(field->group, by, in);
        }
    }
}

}  // namespace

std::string WrongWith(Visitor& one, const PacketText& request) {
    const Sheet& sheet = SheetOf(one.server);
    PacketReader in(request);
    // Lines with "-" are tried only when none names this kind.
    const int kind = sheet.contains({in.Type(), in.Kind()}) ? in.Kind() : kNoKind;
    // One more than any request can have left, so the first misfit always replaces it. Of equals
    // the earlier line stays.
    Misfit nearest{request.bytes.size() + 1, "requests.txt has no line for it"};
    for (auto [at, end] = sheet.equal_range({in.Type(), kind}); at != end; ++at) {
        try {
            // A new one for each line, or a slot named under a line that failed would count for
            // the next.
            Asker by{one};
            // Under "-" the second byte is already the first field.
            in.Seek(kind == kNoKind ? 1 : 2);
            Read(at->second, by, in);
            if (in.AtEnd()) return {};
            throw Misfit{in.Left(), fmt::format("{} bytes are left over", in.Left())};
        } catch (const Misfit& misfit) {
            if (misfit.left < nearest.left) nearest = misfit;
        }
    }
    return nearest.why;
}
