/*
 * Reads the event files, turns each scene into its record, and writes one archive with a list of
 * door links and one of actions. MakeEvents sorts the lines by scene and compiles the scenes by
 * number; they share the texts, so the numbers of talks and actions run on from scene to scene.
 * Compile places everything first, then joins the additions, gives each thing its events, and ends
 * with the arrivals. "greets", "offers" and a door's "to" are rewritten as event lines, so they
 * take the same way through Block as written ones.
 */
#include "sample/pack/Events.h"

#include <fmt/format.h>

#include "client/base/data/events/EventArchive.h"
#include "client/base/data/events/SceneEvents.h"
#include "client/base/types/E_Pose.h"
#include "sample/EventScript.h"
#include "sample/pack/EventCompiler.h"
#include "sample/pack/Sources.h"
#include "sample/pack/TablesSource.h"

namespace {

constexpr std::string_view kSigns[] = {"news", "question", "danger",   "star",
                                       "exit", "trade",    "treasure", "house"};
constexpr size_t kMostEvents = 10, kMostChoices = 6;
// Whom one can wake by walking into him, one can tap as well.
constexpr auto kTouch = static_cast<E_SEveOccur>(static_cast<int>(E_SEveOccur::PlayerTouch) |
                                                 static_cast<int>(E_SEveOccur::MouseClick));

bool Has(const EventLine& line, std::string_view word) {
    return std::ranges::any_of(line.words, [&](const auto& one) { return !one.quoted && one.text == word; });
}

// What its lines call it: the name behind "as", or else its first one.
const std::string& NameOf(const EventLine& line) {
    // "person 12 as Ann at 30,40" is called Ann, and so is "person Ann at 30,40".
    const auto as = std::ranges::find(line.words, "as", &EventLine::Word::text);
    if (line.words.size() < 2) throw Mistake(line.place, "a name is missing");
    return line.words.end() - as > 1 ? as[1].text : line.words[1].text;
}

EventLine Line(const std::string& place, std::vector<EventLine::Word> words,
               std::vector<EventLine> below = {}) {
    return {place, std::move(words), std::move(below)};
}

// What doesn't fit into the box stands behind a last choice.
EventLine MenuOf(const EventLine& greeting, std::span<const EventLine> choices) {
    // Six choices fit. Of seven, five stay and the sixth place leads to a menu with the other two;
    // fourteen are split into 5, 5 and 4. Each menu opens with the same greeting, and without
    // choices the greeting is a plain "say".
    const size_t here = choices.size() <= kMostChoices ? choices.size() : kMostChoices - 1;
    EventLine menu = Line(greeting.place, greeting.words, {choices.begin(), choices.begin() + here});
    menu.words[0].text = choices.empty() ? "say" : "ask";
    if (here < choices.size())
        menu.below.push_back(Line(greeting.place, {{"choice"}, {"還有別的事……", true}},
                                  {MenuOf(greeting, choices.subspan(here))}));
    return menu;
}

}  // namespace

// Serves for one scene only, since the record is moved out at the end. The things keep pointers
// into `lines`, which must stay alive and unchanged until then.
TRE_Scene EventCompiler::Compile(const std::vector<EventLine>& lines) {
    // All are placed first, since any file may add to them, and any event may name them.
    std::vector<const EventLine*> additions, arrivals;
    // A line with "at" places something; one without it adds to what is placed elsewhere, and has
    // to wait until all places are known.
    for (const EventLine& line : lines) {
        const std::string& verb = line.Verb();
        if (verb == "thing")
            PlaceGoods(line);
        else if (verb == "on")
            arrivals.push_back(&line);
        else if (verb != "person" && verb != "door" && verb != "zone")
            Read(line).Fail(fmt::format("\"{}\" is none of: scene, person, door, zone, thing, on", verb));
        else if (Has(line, "at"))
            Declare(line);
        else
            additions.push_back(&line);
    }
    for (const EventLine* line : additions) {
        const auto thing = m_things.find(NameOf(*line));
        if (thing == m_things.end() || thing->second.head->Verb() != line->Verb() || line->words.size() != 2)
            Read(*line).Fail(
                fmt::format("no line says where the {} \"{}\" is, with \"at\"", line->Verb(), NameOf(*line)));
        std::ranges::copy(line->below, std::back_inserter(thing->second.lines));
    }
    // Goes by name and not by the order of the files, and the numbers of the events follow from
    // that.
    for (auto& [name, thing] : m_things) Furnish(thing);

    // An arrival belongs to nobody. What the last thing left here would give it a wrong speaker, a
    // "usual" or a door link.
    m_owner = 0, m_usual = {}, m_door = {};
    for (const EventLine* line : arrivals) {
        LineReader in = Read(*line);
        if (!in.Takes("arrival")) in.Fail("at the margin there is only \"on arrival\"");
        Block(line->below, {Event(m_scene.EveAry, E_SEveOccur::SerTraceOccur, Test(in), in)}, {});
    }
    return std::move(m_scene);
}

// --- Places

void EventCompiler::Declare(const EventLine& line) {
    LineReader in = Read(line);
    // The lines below are copied, so additions and rewritten lines can join them. All kinds share
    // one map, so a door can't have the name of a person.
    const auto [entry, isNew] = m_things.emplace(NameOf(line), Thing{0, &line, line.below});
    Thing& thing = entry->second;
    if (!isNew) in.Fail(fmt::format("\"{}\" has a place already: {}", entry->first, thing.head->place));
    if (line.Verb() == "person") {
        PlacePerson(in, thing);
    } else if (line.Verb() == "door") {
        PlaceDoor(in, thing);
    } else {
        TRE_Mine mine;
        TPoint middle;
        PlaceZone(in, mine, middle);
        mine.OccurPercent = in.Takes("chance") ? in.Number(1, 100) : 100;
        if (in.Takes("sign")) mine.SignIcon = in.OneOf(kSigns);
        thing.slot = Add(m_scene.MineAry, mine, 30, in);
    }
    in.End();
}

void EventCompiler::PlacePerson(LineReader& in, Thing& thing) {
    TRe_Npc person;
    person.ID = in.Record("people");
    person.Name = NameOf(*thing.head);
    if (in.Takes("as")) in.Next("a name");
    // If another word stands here, End fails and names it; if none is left, Point says what is
    // missing.
    if (!in.Takes("at")) in.End();
    const TPoint at = in.Point();
    person.Left = at.x, person.Top = at.y;
    if (in.Takes("facing")) person.Dir = in.OneOf(kDirections);
    if (in.Takes("sign")) person.SignIcon = in.OneOf(kSigns);
    thing.slot = Add(m_scene.NpcAry, person, 100, in);
}

void EventCompiler::PlaceZone(LineReader& in, TRE_Zone& zone, TPoint& middle) {
    using EveUtilityFuncs::kCell;
    zone.Name = in.Next("a name").text;
    if (!in.Takes("at")) in.End();
    middle = in.Point();
    const TPoint size = in.Takes("size") ? in.Point() : TPoint{80, 60};
    // Goes from pixels to cells that count from 1. A middle of 200,150 with the size 80,60 covers
    // the pixels 160 to 239 and 120 to 179; the - 1 keeps a zone that ends on the border of a cell
    // out of the next one. Left and top stop at 0.
    zone.Left = std::max(middle.x - size.x / 2, 0) / kCell + 1;
    zone.Top = std::max(middle.y - size.y / 2, 0) / kCell + 1;
    zone.Right = (middle.x + size.x / 2 - 1) / kCell + 1;
    zone.Bottom = (middle.y + size.y / 2 - 1) / kCell + 1;
}

void EventCompiler::PlaceDoor(LineReader& in, Thing& thing) {
    // Stored by place, from 1. The picture below is 0 for "none", 2 for "room" and 1 for "road".
    static constexpr std::string_view kMarks[] = {"none", "room", "road"};
    TRE_Door door;
    TPoint middle;
    PlaceZone(in, door, middle);
    if (in.Takes("mark")) door.SignType = in.OneOf(kMarks);
    if (in.Takes("sign")) door.SignIcon = in.OneOf(kSigns);
    // The client moves the picture by a part of its size; it is to lie in the middle.
    const FImgInfo picture{static_cast<uint8_t>(door.SignType == 1 ? 0 : 4 - door.SignType)};
    // The picture's place is stored relative to the corner of the door's first cell, which is
    // therefore subtracted.
    const TPoint corner = EveUtilityFuncs::GridTransPt({door.Left, door.Top});
    door.SignX = middle.x + picture.DrawOffsetX() - corner.x;
    door.SignY = std::max(middle.y - picture.DrawOffsetY(), 0) - corner.y;
    thing.slot = Add(m_scene.DoorAry, door, 300, in);
    // "to town 30,40" becomes "on enter" with "go town 30,40" below it. It takes all words that
    // are left, so it must come last on the line.
    if (!in.Takes("to")) return;
    EventLine go = Line(in.Place(), {{"go"}});
    while (in.Left()) go.words.push_back(in.Next(""));
    thing.lines.push_back(Line(in.Place(), {{"on"}, {"enter"}}, {go}));
}

void EventCompiler::PlaceGoods(const EventLine& line) {
    LineReader in = Read(line);
    TRE_Goods goods;
    goods.ID = in.Record("items");
    if (!in.Takes("at")) in.End();
    const TPoint at = in.Point();
    goods.Left = at.x, goods.Top = at.y;
    goods.RebornTime = in.Takes("back") ? in.Number(1, UINT16_MAX) : 60;
    in.End();
    Add(m_scene.GoodsAry, goods, 255, in);
}

// --- What they do

void EventCompiler::Furnish(Thing& thing) {
    const std::string& kind = thing.head->Verb();
    const bool isPerson = kind == "person";
    TEveVender& placed = isPerson         ? static_cast<TEveVender&>(m_scene.NpcAry[thing.slot])
                         : kind == "door" ? static_cast<TEveVender&>(m_scene.DoorAry[thing.slot])
                                          : m_scene.MineAry[thing.slot];
    m_owner = isPerson ? thing.slot : 0;
    m_usual = {}, m_door = {};
    if (kind == "door") {
        const TRE_Door& door = m_scene.DoorAry[thing.slot];
        constexpr int kHalf = EveUtilityFuncs::kCell / 2;
        // Cells count from 1, so the door reaches from the border Left - 1 to the border Right.
        // For 3 and 6 these are 2 and 6, with the middle at 4 cells, or 3 + 6 - 1 = 8 halves.
        m_door = {(door.Left + door.Right - 1) * kHalf, (door.Top + door.Bottom - 1) * kHalf};
    }
    // The greeting becomes an "on tap" without a condition, so it is also what "usual" leads to.
    if (const auto greeting = isPerson ? Greeting(thing) : std::nullopt)
        thing.lines.push_back(Line(greeting->place, {{"on"}, {"tap"}}, {*greeting}));

    // Those with a condition are tried first.
    std::ranges::stable_partition(thing.lines, [](const EventLine& line) { return Has(line, "if"); });
    // Two rounds: all events get their slots first, so that one with a condition can jump to the
    // unconditional tap, which stands behind it.
    std::vector<std::pair<const EventLine*, Case>> events;
    std::vector<std::pair<E_SEveOccur, std::string>> unconditional;
    for (const EventLine& line : thing.lines) {
        LineReader in = Read(line);
        if (isPerson && Trait(line, m_scene.NpcAry[thing.slot])) continue;
        if (line.Verb() != "on") in.Fail(fmt::format("a {} knows no \"{}\"", kind, line.Verb()));
        const E_SEveOccur how = kind != "zone" && in.Takes("tap") ? E_SEveOccur::MouseClick
                                : isPerson && in.Takes("touch")   ? kTouch
                                : !isPerson && in.Takes("enter")  ? E_SEveOccur::PlayerInRange
                                                                  : E_SEveOccur{};
        if (how == E_SEveOccur{}) in.Fail("people know tap and touch, doors tap and enter, zones enter");
        const bool always = in.Left() == 0;
        if (always) {
            // A touch covers the tap as well, so an unconditional tap behind it fails. The other
            // way round is accepted, since walking into the person is still left for the touch.
            for (const auto& [before, place] : unconditional)
                if (before == how || before == kTouch)
                    in.Fail("would never happen, since this has no condition either: " + place);
            unconditional.emplace_back(how, line.place);
        }
        if (placed.EveNoAry.size() == kMostEvents)
            in.Fail("there is room for ten events; join some with \"if\"");
        const Case head{placed.EveNoAry.emplace_back(Event(m_scene.EveAry, how, Test(in), in))};
        events.emplace_back(&line, head);
        // There is at most one, as a second would have failed above. A touch doesn't count as a
        // tap here.
        if (always && how == E_SEveOccur::MouseClick) m_usual = head;
    }
    for (const auto& [line, head] : events) {
        if (m_usual && m_usual->event == head.event) m_usual = {};  // it can't lead to itself
        Block(line->below, head, {});
    }
}

// What all files let a person offer becomes one menu.
std::optional<EventLine> EventCompiler::Greeting(const Thing& person) const {
    std::optional<EventLine> greeting;
    std::vector<EventLine> choices;
    for (const EventLine& line : person.lines) {
        if (line.Verb() == "offers") choices.emplace_back(line).words[0].text = "choice";
        if (line.Verb() != "greets") continue;
        if (greeting) Read(line).Fail("there is a greeting already: " + greeting->place);
        greeting = line;
    }
    if (!greeting && !choices.empty()) Read(choices[0]).Fail("who offers something needs a line \"greets\"");
    return greeting ? std::optional(MenuOf(*greeting, choices)) : std::nullopt;
}

// False for a line that is none. What depends on the player stands in lead events, which the server looks at.
bool EventCompiler::Trait(const EventLine& line, TRe_Npc& person) {
    LineReader in = Read(line);
    const std::string& verb = line.Verb();
    // Reads the condition at the end of the line, so the words of the trait itself must be taken
    // before. The results go to the first condition, which also carries the size of the group.
    const auto lead = [&](std::vector<rdResult> results) {
        if (person.LeadEveNoAry.size() == kMostEvents) in.Fail("there is room for ten such lines");
        const uint8_t slot = Event(m_scene.LeadEveAry, {}, Test(in), in);
        m_scene.LeadEveAry[slot].CdnAry[0].ResultAry = std::move(results);
        person.LeadEveNoAry.push_back(slot);
    };
    const auto wait = [&] { return in.Takes("wait") ? in.Number(0, 60) * 1000 : 0; };
    if (verb == "greets" || verb == "offers") return true;
    if (verb == "walks") {
        person.MoveMode = TRe_Npc::WalksNodes;
        // Braces evaluate from left to right, so each point is read before its "wait"; "wait 3" is
        // stored as 3000.
        do person.NodeAry.push_back({in.Point(), wait()});
        while (in.PointFollows() && person.NodeAry.size() < 30);
        person.GoBackMode = in.Takes("and-back") ? 2 : 1;
    } else if (verb == "wanders") {
        person.MoveMode = TRe_Npc::Wanders;
        const TPoint size = in.Point();
        // Half the size goes to each side: 200,100 gives the corners -100,-50 and 100,50.
        person.NodeAry = {{{-size.x / 2, -size.y / 2}, wait()}, {{size.x / 2, size.y / 2}}};
    } else if (verb == "sits") {
        person.AssignPose = static_cast<uint16_t>(E_Pose::Sit);
    } else if (verb == "hidden" || verb == "shown") {
        // Both clear the flag; "shown" also adds a lead event that has conditions but no results.
        person.BaseDefine &= ~static_cast<int>(E_SNpcBase::bAppear);
        if (verb == "shown") lead({});
    } else if (verb == "open") {
        lead({{.ParaMain = 2, .ParaKind = m_owner, .ParaStyle = 5, .ParaVal = 2}});
    } else if (verb == "feels") {
        // The argument is evaluated before the body of lead, so the feeling is taken before the
        // "if" behind it.
        lead({Feel(m_owner, in)});
    } else {
        return false;
    }
    in.End();
    return true;
}

Packer::Output MakeEvents(const std::filesystem::path& folder, TablesSource& tables) {
    std::map<uint16_t, std::vector<EventLine>> scenes;
    std::map<uint16_t, std::string> names;
    // Each numbered scene of the table gets an entry, even when no file has lines for it.
    for (const auto& scene : tables.Records("scenes"))
        if (scene.number) scenes[scene.number], names[scene.number] = scene.name;
    for (const auto& file :
         std::filesystem::exists(folder) ? FilesIn(folder, ".txt") : std::vector<std::filesystem::path>()) {
        // Starts anew with each file, so each has to name its scene before anything else. Several
        // files may add to the same scene.
        uint16_t scene = 0;
        for (EventLine& line : ReadEventLines(file)) {
            LineReader in(line, tables);
            if (line.Verb() == "scene") {
                scenes[scene = in.Record("scenes")];
                in.End();
                if (!line.below.empty())
                    throw Mistake(line.below[0].place, "what is in a scene begins at the margin");
            } else if (scene) {
                scenes[scene].push_back(std::move(line));
            } else {
                in.Fail("belongs to no scene");
            }
        }
    }
    if (scenes.empty()) return {};

    EventTexts texts{tables};
    std::vector<EventArchive::Entry> entries;
    for (const auto& [number, lines] : scenes) {
        // The heading must go in first, as Compile adds the links of this scene behind it.
        texts.doorLinks += fmt::format("[事件ID]={}\n", number);
        entries.push_back({{number, 0, names[number]}, EventCompiler(number, texts).Compile(lines)});
    }
    const auto bytes = [](const std::string& text) { return Packer::Bytes(text.begin(), text.end()); };
    constexpr double kAnyDate = 45815;  // the same sources give the same file
    return {{"Eve.emg", EventArchive::Write(std::move(entries), kAnyDate)},
            {"EveDoorLinks", bytes(texts.doorLinks)},
            {EventScript::kActionsFile, bytes(texts.actions)}};
}
