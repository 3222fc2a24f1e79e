#pragma once
// Turns the lines of one scene into its records. Events.cpp places people, doors and things; EventSteps.cpp
// makes conditions and results of what they do.
#include <optional>

#include "client/base/data/events/SceneRecords.h"
#include "sample/pack/EventSource.h"

// What all scenes add to.
struct EventTexts {
    TablesSource& tables;
    std::map<std::string, uint16_t> talks;  // that stand in the events themselves
    std::string actions, doorLinks;         // the two text files
    uint16_t actionCount = 0;
};

class EventCompiler {
public:
    EventCompiler(uint16_t scene, EventTexts& texts) : m_texts(texts) { m_scene.MapNo = scene; }

    TRE_Scene Compile(const std::vector<EventLine>& lines);

private:
    using Lines = std::span<const EventLine>;
    using Conditions = std::vector<rdCdn>;
    struct Case {
        uint16_t event = 0, index = 0;  // of its first condition
    };
    // A person, a door or a zone, with what all files say of it.
    struct Thing {
        uint16_t slot;
        const EventLine* head;
        std::vector<EventLine> lines;
    };

    LineReader Read(const EventLine& line) const { return {line, m_texts.tables}; }
    template <class T>
    uint16_t Add(Slots<T>& slots, T record, size_t most, const LineReader& in);

    // --- Events.cpp
    void Declare(const EventLine& line);
    void PlacePerson(LineReader& in, Thing& thing);
    void PlaceZone(LineReader& in, TRE_Zone& zone, TPoint& middle);
    void PlaceDoor(LineReader& in, Thing& thing);
    void PlaceGoods(const EventLine& line);
    void Furnish(Thing& thing);
    bool Trait(const EventLine& line, TRe_Npc& person);
    std::optional<EventLine> Greeting(const Thing& person) const;

    // --- EventSteps.cpp
    uint8_t Event(Slots<TEveData>& slots, E_SEveOccur how, Conditions conditions, const LineReader& in);
    Conditions Test(LineReader& in);
    rdCdn Condition(LineReader& in);
    std::vector<Case> Chain(std::vector<Conditions> cases, const LineReader& in);
    void Emit(Case& at, rdResult result, const LineReader& in);
    void Block(Lines steps, Case at, std::optional<Case> then);
    struct Arm {
        Conditions conditions;
        Lines steps;
    };
    std::vector<Arm> IfArms(Lines& steps);
    std::vector<Arm> Ask(const EventLine& line, Case& at);
    rdResult Menu(TInteract menu, uint16_t speaker, const LineReader& in);
    rdResult Step(const EventLine& line);
    rdResult Say(LineReader& in);
    rdResult Face(LineReader& in);
    rdResult Walk(LineReader& in);
    rdResult Go(LineReader& in);
    rdResult Fight(LineReader& in);
    rdResult Store(LineReader& in);
    rdResult Feel(uint16_t person, LineReader& in);
    uint16_t Action(LineReader& in);
    uint16_t Action(const std::string& words, const LineReader& in);
    uint16_t Talk(LineReader& in);
    uint16_t Person(LineReader& in) const;
    uint16_t Speaker(LineReader& in) const;
    uint16_t FinishedMark(LineReader& in) const;

    static constexpr std::string_view kDirections[] = {"up",   "up-right",  "right", "down-right",
                                                       "down", "down-left", "left",  "up-left"};
    EventTexts& m_texts;
    TRE_Scene m_scene;
    std::map<std::string, Thing> m_things;  // by their names

    // Of the event that is being compiled:
    uint16_t m_owner = 0;          // the person, 0 for none
    std::optional<Case> m_usual;   // what that one does on a tap when nothing else holds
    std::optional<TPoint> m_door;  // the middle of the door
};

template <class T>
uint16_t EventCompiler::Add(Slots<T>& slots, T record, size_t most, const LineReader& in) {
    if (slots.size() == most) in.Fail("a scene has room for " + std::to_string(most) + " of these");
    const auto slot = static_cast<uint16_t>(slots.size() + 1);
    slots[slot] = std::move(record);
    return slot;
}
