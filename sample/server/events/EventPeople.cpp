// The people of a scene as one player sees them: who is there, which chest is open, and who shows a feeling.
#include "client/base/types/E_ShowState.h"
#include "sample/server/GameServer.h"
#include "sample/server/events/EventRules.h"
#include "sample/server/events/Missions.h"

namespace {

struct Look {
    bool shown = false, open = false;
    std::vector<uint16_t> feelings;  // lines of actions
};
struct Seen {
    std::vector<Look> people;  // from 1; empty while the client loads the scene
};

// A lead event without a result shows its person; the others open it or let it feel something.
Look LookOf(Visitor& one, const SceneEvents& scene, const TRole& role) {
    // Starts from the role's own flag. The events below only switch things on, so no event can
    // hide a person who is visible by default.
    Look look{role.RoleStatus.ToVisible};
    for (const uint8_t slot : role.LeadEveNoAry) {
        const TEvent& event = scene.LeadEveAry.at(slot);
        // Only the first case of an event counts here. CaseHolds is false for an event without
        // conditions, which keeps the index 0 below valid.
        if (!CaseHolds(one, event)) continue;
        const auto& results = event.ConditionArray[0].ResultArray;
        if (results.empty())
            look.shown = true;
        else if (results[0].ResultType == E_RunResultType::ModifyValue)
            look.open = true;
        else
            look.feelings.push_back(results[0].Parameter);
    }
    return look;
}

E_ShowState StateOf(const Look& look) { return look.shown ? E_ShowState::Visible : E_ShowState::Hide; }

// Each line of a shown person is an entry of its own, so somebody with two lines is in the draw
// twice. While the scene loads the list is empty and nothing happens.
void LetSomebodyFeel(Visitor& one) {
    std::vector<uint16_t> feelings;
    for (const Look& look : one.State<Seen>().people)
        if (look.shown) feelings.insert(feelings.end(), look.feelings.begin(), look.feelings.end());
    if (!feelings.empty() && !IsInEvent(one))
        RunEventAction(one, one.server.Chance("feelings").Pick(feelings));
}

Then Feel(Visitor& one, CommandWords& words) {
    // Read before the packet is built, because the words are used up in order: the person first,
    // then the number sent after it.
    const int person = words.Number();
    one.Send(22, 7, PacketWriter().Write<uint16_t>(person).Write<uint8_t>(words.Number()));
    return Then::GoOn;
}

const EventActions kActions{{"feel", Feel}};
const On kEnter{Hooks::EnterGame, [](Visitor& one) {
                    if (!one.IsResident()) one.Every(4, LetSomebodyFeel);
                }};
// Without this, UpdatePeople would compare the looks of the old scene with other people under the
// same indexes. It does nothing until SendPeople has filled the list again.
const On kTravel{Hooks::Travel, [](Visitor& one) { one.State<Seen>().people.clear(); }};
// Within an event the update is left to EndEvent, which makes it once for all missions the event
// has changed.
const On kMission{Hooks::MissionChanged, [](Visitor& one, uint16_t) {
                      if (!IsInEvent(one)) UpdatePeople(one);
                  }};

}  // namespace

void SendPeople(Visitor& one) {
    const SceneEvents& scene = EventsAround(one);
    // The unused entry 0 lets the list share the scene's indexes from 1. It also keeps the list
    // from being empty in a scene without people, since empty means still loading.
    auto& people = one.State<Seen>().people = std::vector<Look>(1);
    PacketWriter out;
    for (int index = 1; index <= scene.NPCCount(); ++index) {
        const TRole& role = scene.NPCArray[index];
        const Look& look = people.emplace_back(LookOf(one, scene, role));
        out.Write<uint16_t>(index)
            .Write<bool>(look.open, false)
            .Write<uint16_t>(role.RoleBasisX, role.RoleBasisY);
        out.Write<uint8_t>(StateOf(look)).Write<uint32_t>(0).Write<uint8_t>(role.AssignPose);
    }
    if (scene.NPCCount()) one.Send(22, 4, out);
}

// Works out each look anew, stores it and sends only differences in `shown` and `open`. Changed
// feelings send nothing; they are kept for the next draw of LetSomebodyFeel.
void UpdatePeople(Visitor& one) {
    auto& people = one.State<Seen>().people;
    if (people.empty()) return;
    const SceneEvents& scene = EventsAround(one);
    // The second bound keeps the index inside the stored list should the scene found now have more
    // people than the one that was sent.
    for (int index = 1; index <= scene.NPCCount() && index < std::ssize(people); ++index) {
        const Look before = std::exchange(people[index], LookOf(one, scene, scene.NPCArray[index]));
        const Look& now = people[index];
        if (now.shown != before.shown)
            one.Send(22, 6, PacketWriter().Write<uint16_t>(index).Write<uint8_t>(StateOf(now)));
        if (now.open != before.open)
            one.Send(22, 1, PacketWriter().Write<uint16_t>(index).Write<bool>(now.open));
    }
}
