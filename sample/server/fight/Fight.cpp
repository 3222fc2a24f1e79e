/*
 * Runs a fight as a chain of timed steps. NewRound opens the choosing, PlayRound closes it once
 * all have chosen or the time is up, and NextAction plays one action after another until the round
 * is over or a side has fallen, when End lets everybody leave. The steps share one timer, so
 * whatever calls Then replaces the step that was due. FightField works out what an action does;
 * the code here turns that into messages for those in m_present. Each visitor's Fighting holds the
 * fight alive, while timers hold it weakly.
 */
#include "sample/server/fight/Fight.h"

#include <algorithm>
#include <utility>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/gSkillConst.h"
#include "sample/server/Caprice.h"
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/fight/FightGains.h"
#include "sample/server/household/PicnicBox.h"
#include "sample/server/items/ItemUse.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"

using namespace gSkillConst;
using enum E_WarType;

namespace {

// In seconds. Clients count thirty down, and their motions take a little less than these.
constexpr double kChoosing = 31, kResidentsThink = 1.5, kBreath = 0.4;
// kWayBack is the longest that a player's return to the map is waited for, kPatience the time
// before one who has chosen is told that others haven't.
constexpr double kGuarding = 0.6, kStriking = 1.4, kCasting = 2, kWayBack = 6, kPatience = 3;
constexpr int kFood = 8;  // the FitType of what is eaten
constexpr int kStays = 1709010, kOthersChoose = 1709011;

// Another server draws breath for longer, or not at all.
double TimeFor(const GameServer& server, double seconds) {
    return server.caprice ? server.caprice->Wait(seconds) : seconds;
}

PacketWriter Of(Cell cell) { return PacketWriter().Write<uint8_t>(cell.col, cell.row); }

// A state that has ended goes out with skill 0; family and place tell which one it was.
PacketText StateFields(Cell cell, const FighterState& state, bool ended) {
    return Of(cell)
        .Write<uint8_t>(state.family)
        .Write<uint16_t>(ended ? 0 : state.skill)
        .Write<uint8_t>(state.place);
}

// Reads the style as it is now, so Enlist or Watch must have set it before.
PacketText StyleFields(const Visitor& one) {
    PacketWriter out;
    out.Write<uint8_t>(E_HumKind::Players).Write<int32_t>(one.Id()).Write<uint16_t>(0);
    return out.Write<uint8_t>(one.State<Fighting>().style);
}

// Who comes into a scene sees the dust of the fights there.
const On kShowFights{Hooks::EnterScene,
                     [](Visitor& one) {
                         for (const Visitor* other : one.server.Around(one))
                             if (other->State<Fighting>().fight) one.Send(11, 4, StyleFields(*other));
                     },
                     /*order=*/10};

}  // namespace

Fight::Fight(GameServer& server, FightPlan plan, std::seed_seq& seed)
    : m_server(server),
      m_plan(std::move(plan)),
      m_dice(seed),
      m_field(server.Table<CSkillDataManager>(), m_dice) {}

void Fight::Send(uint8_t type, int kind, const PacketText& fields) {
    for (const int32_t id : m_present)
        if (Visitor* one = m_server.Find(id)) one->Send(type, kind, fields);
}

// In place of the step that was to come.
void Fight::Then(double seconds, void (Fight::*step)()) {
    // Motions, and players who choose, take as long as ever.
    if (step != &Fight::NextAction && seconds != kChoosing) seconds = TimeFor(m_server, seconds);
    // At most one step is pending. The weak pointer lets a fight that everybody has left lapse
    // without running its next step.
    m_server.clock.Cancel(m_timer);
    m_timer = m_server.clock.After(seconds, [fight = weak_from_this(), step] {
        if (const auto alive = fight.lock()) (*alive.*step)();
    });
}

// Nobody for a beast, and for the double of a character.
Visitor* Fight::Commander(const Fighter& fighter) const {
    // The owner must still be in this very fight, not as a guest, and on the fighter's own side.
    // The side is what tells a character from its double among the enemies.
    Visitor* one = fighter.Owner() ? m_server.Find(fighter.Owner()) : nullptr;
    if (!one) return nullptr;
    const Fighting& part = one->State<Fighting>();
    return part.fight.get() == this && part.style != War_Guest && part.left == fighter.cell.IsLeft()
               ? one
               : nullptr;
}

// --- Coming and going

void Fight::Begin(const std::vector<Visitor*>& right, const std::vector<Visitor*>& left) {
    // Everybody is placed before anybody is shown the fight, so that the list each one gets in
    // Show is complete. Who found no place has no fight set and is passed over.
    for (Visitor* one : right) Enlist(*one, false, m_plan.style);
    for (Visitor* one : left) Enlist(*one, true, m_plan.style);
    for (const Fighter& enemy : m_plan.enemies) m_field.Add(enemy, true);
    for (const auto& side : {right, left})
        for (Visitor* one : side)
            if (one->State<Fighting>().fight) Show(*one);
    NewRound();
}

// With the pet. Nobody when the side is full.
std::vector<const Fighter*> Fight::Enlist(Visitor& one, bool left, E_WarType style) {
    Fighter own = Fighter::Of(one);
    // Applies to the character alone, not to its pet: an attack of 200 at 150 percent becomes 300.
    for (int* power : {&own.attack, &own.magic}) *power = *power * m_plan.attackPercent / 100;
    // The character goes first, since its pet is placed by the master's row. A pet without a free
    // cell stays out, and the character fights on alone. The pointers stay good while others are
    // added, because the fighters are in a deque.
    std::vector<const Fighter*> added{m_field.Add(own, left)};
    if (!added.front()) return {};
    if (const auto pet = Fighter::PetOf(one))
        if (const Fighter* placed = m_field.Add(*pet, left)) added.push_back(placed);
    one.State<Fighting>() = {.fight = shared_from_this(), .style = style, .left = left};
    return added;
}

void Fight::Show(Visitor& one) {
    const E_WarType style = one.State<Fighting>().style;
    // From here on Send reaches this visitor too.
    m_present.push_back(one.Id());
    one.SendToOthers(11, 4, StyleFields(one));
    if (style != War_Guest) one.Send(11, 253);  // record it
    one.Send(11, 10, PacketWriter().Write<uint8_t>(m_plan.field));
    PacketWriter list;
    int count = 0;
    for (const Fighter& fighter : m_field.fighters) {
        if (fighter.gone) continue;
        const bool isOwn = fighter.IsCharacter() && fighter.id == one.Id();
        if (fighter.IsCharacter() && !isOwn) one.Send(11, 13, fighter.Looks());
        // One's own row bears one's own style, as War_Join for a helper; the others bear the
        // plan's. The rows are written before the message around them, since their count stands
        // ahead of them.
        list.Write<uint8_t>(isOwn ? style : m_plan.style).WriteBytes(fighter.Record());
        ++count;
    }
    one.Send(11, 250, PacketWriter().Write<uint8_t>(m_plan.ground, 0, count).WriteBytes(list));
    if (style == War_Guest) one.Send(11, 4, StyleFields(one));
    // States that began earlier are told again, so that a latecomer or a guest sees them.
    for (const Fighter& fighter : m_field.fighters)
        for (const FighterState& state : fighter.states)
            if (!fighter.gone) one.Send(53, 1, StateFields(fighter.cell, state, false));
}

bool Fight::Join(Visitor& one, bool left, E_WarType style) {
    const auto added = m_plan.mayJoin ? Enlist(one, left, style) : std::vector<const Fighter*>();
    if (added.empty()) return false;
    PacketWriter list;
    for (const Fighter* fighter : added) list.WriteBytes(fighter->Record());
    // Sent before Show puts the newcomer into m_present: those already here learn of the new
    // fighters, and the newcomer gets them once, with the full list.
    Send(11, 13, added.front()->Looks());
    Send(11, 5, PacketWriter().Write<uint8_t>(added.size(), 0).WriteBytes(list));
    Show(one);
    // The first other character on the same side is named as the one who is helped. A side without
    // one gets no such message.
    const auto helped = std::ranges::find_if(m_field.fighters, [&](const Fighter& fighter) {
        return fighter.IsCharacter() && fighter.id != one.Id() && fighter.cell.IsLeft() == left;
    });
    if (helped != m_field.fighters.end())
        Send(53, 6, PacketWriter().Write<uint8_t>(0).Write<int32_t>(one.Id(), helped->id).Write<uint8_t>(1));
    // Joining while others choose starts their time afresh, as Then replaces the timer. Who joins
    // while a round is played isn't in m_waiting, and acts from the next round on.
    if (m_choosing) {
        one.Send(52, 1);
        Then(AllHaveChosen() ? kResidentsThink : kChoosing, &Fight::PlayRound);
    }
    return true;
}

// A guest is present but has no fighter. Its side stays at the default and decides nothing, since
// Leave returns for guests before the outcome is used.
void Fight::Watch(Visitor& one) {
    one.State<Fighting>() = {.fight = shared_from_this(), .style = War_Guest};
    Show(one);
}

void Fight::Leave(Visitor& one, FightOutcome::Result result) {
    // Clearing part below may drop the last hold on the fight, and the rest of this method still
    // needs it.
    const auto alive = shared_from_this();
    TakeHomeCaught();
    Fighting& part = one.State<Fighting>();
    const bool took = part.style != War_Guest;
    // Made now, as a copy, because part.left is cleared before the outcome is handed on.
    FightOutcome outcome{result, m_round, m_damage[part.left]};
    const PacketText over = PacketWriter().Write<int32_t>(one.Id()).Write<uint16_t>(0);
    if (took) {
        std::vector<const Fighter*> own, beaten;
        // Both lists are gathered before anybody here is marked as gone: Commander needs the
        // visitor's part as it was, and own is to hold those who were still in the fight. An enemy
        // without an owner who is gone counts as beaten, like one with no life left.
        for (const Fighter& fighter : m_field.fighters) {
            if (!fighter.gone && Commander(fighter) == &one) own.push_back(&fighter);
            const bool wasCaught = fighter.gone && !fighter.Owner();
            if (fighter.cell.IsLeft() != part.left && (fighter.hp == 0 || wasCaught))
                beaten.push_back(&fighter);
        }
        for (const Fighter* enemy : beaten) outcome.beaten.push_back(enemy->id);
        if (result != FightOutcome::Fled)
            one.Send(11, 12, PacketWriter().Write<uint8_t>(result == FightOutcome::Won ? 1 : 2));
        SettleWounds(one, own, m_plan.harms);
        if (m_plan.rewards && result == FightOutcome::Won && !one.IsResident())
            Reward(one, own, beaten, m_dice);
        // A client goes back to the arena only if it hears of the end while it still knows the fight's style.
        if (part.style == War_SerWorldPK || part.style == War_SerPKFakePlayer) one.Send(11, 0, over);
        // The pet first: nothing that follows a player's own going matters to the client.
        for (auto fighter = m_field.fighters.rbegin(); fighter != m_field.fighters.rend(); ++fighter)
            if (Commander(*fighter) == &one && !std::exchange(fighter->gone, true))
                Send(11, 1, Of(fighter->cell));
    }
    // After the messages above, so that the leaver still hears its own fighters go. Once part is
    // empty, Commander no longer answers with this visitor for any fighter here.
    std::erase(m_present, one.Id());
    part = {};
    one.SendToScene(11, 0, over);
    if (!took) return;
    Hooks::FightEnds(one, outcome);
    // Set after part was cleared, or it would be wiped. It holds copies of the outcome and of the
    // plan's function, because the fight may be gone when it runs.
    part.back = [outcome, done = m_plan.done](Visitor& back) {
        Hooks::AfterFight(back, outcome);
        if (done) done(back, outcome);
    };
    // Whichever comes first, this timer or another call of ComeBack, runs the function. Residents
    // get no wait.
    part.backAnyway = one.After(one.IsResident() ? 0 : TimeFor(m_server, kWayBack), ComeBack);
    // While a round is played, NextAction notices by itself that a side is empty. While players
    // choose, the leaver may have been the last one awaited, or the last of a side, and the others
    // would sit out the whole time.
    if (!m_choosing) return;
    if (!m_field.SideStands(true) || !m_field.SideStands(false) || AllHaveChosen())
        Then(kBreath, &Fight::PlayRound);
}

void Fight::ComeBack(Visitor& one) {
    Fighting& part = one.State<Fighting>();
    one.server.clock.Cancel(part.backAnyway);
    // Taken out before it is called, so a second ComeBack does nothing, and the function may
    // replace the very state that it was kept in, as by starting another fight.
    if (const auto back = std::exchange(part.back, {})) back(one);
}

// Who watches goes first, and sees the winners stand.
void Fight::End() {
    // If neither side stands, the right one wins; if both do, the left one.
    const bool leftWins = m_field.SideStands(true);  // also when the rounds have run out
    for (const bool guests : {true, false})
        for (const int32_t id : std::vector(m_present)) {
            // The loop goes over a copy, because Leave erases from m_present. Each id is looked up
            // anew, since a visitor may be gone by its turn.
            Visitor* one = m_server.Find(id);
            if (!one || (one->State<Fighting>().style == War_Guest) != guests) continue;
            Leave(*one, one->State<Fighting>().left == leftWins ? FightOutcome::Won : FightOutcome::Lost);
        }
}

// --- Choosing

void Fight::NewRound() {
    // 0 sets no limit. With 10, the tenth round is still played, and the call after it ends the
    // fight, as m_round is raised below.
    if (m_plan.mostRounds && m_round == m_plan.mostRounds) return End();
    ++m_round;
    m_choosing = true;
    for (const Fighter& fighter : m_field.fighters)
        if (Visitor* one = fighter.gone ? nullptr : Commander(fighter)) ShowWounds(*one, fighter);
    Send(52, 1);
    if (m_plan.field == E_FWSType::FWS_WorldBossFight)
        Send(52, 2, PacketWriter().Write<uint16_t>(m_round).Write<uint32_t>(m_damage[false]));
    // When no player can choose, as when all of them are sealed, there is nobody to wait for and
    // the round starts soon.
    Then(AllHaveChosen() ? kResidentsThink : kChoosing, &Fight::PlayRound);
}

// Sealed and fallen fighters aren't waited for, nor are residents. A player with a pet is awaited
// for each of the two.
bool Fight::Awaits(const Fighter& fighter) const {
    const Visitor* one = Commander(fighter);
    return one && !one->IsResident() && !fighter.command && FightField::CanChoose(fighter);
}

bool Fight::AllHaveChosen() const {
    return std::ranges::none_of(m_field.fighters, [&](const Fighter& fighter) { return Awaits(fighter); });
}

// Players who have chosen see nothing happen until the others have, too.
void Fight::TellToWait(Visitor& one) {
    // One who still has to choose for the pet isn't waiting yet.
    if (std::ranges::any_of(m_field.fighters, [&](const Fighter& fighter) {
            return Awaits(fighter) && Commander(fighter) == &one;
        }))
        return;
    // The round is kept to compare: if the fight has moved on or the visitor is in another one by
    // then, nothing is said.
    one.After(kPatience, [fight = weak_from_this(), round = m_round](Visitor& waits) {
        const auto same = fight.lock();
        if (same && same == waits.State<Fighting>().fight && same->m_choosing && same->m_round == round)
            ShowText(waits, kOthersChoose);
    });
}

// What a fighter can't do becomes a plain attack, since its client has gone on to the next one. Clients
// offer to catch anybody.
void Fight::Command(Visitor& one, Cell actor, const FightCommand& command) {
    Fighter* fighter = m_field.At(actor);
    // A command that comes too late, twice, or for somebody else's fighter is dropped without an
    // answer.
    if (!m_choosing || !fighter || Commander(*fighter) != &one || fighter->command ||
        !FightField::CanChoose(*fighter))
        return;
    const bool catchesInVain = command.skill == C_Skill_Catch && !m_plan.mayCatch;
    if (catchesInVain) ShowText(one, kStays);
    const bool can = !catchesInVain && m_field.MayCommand(*fighter, command);
    // Skill 0 stands for the plain attack; the target stays as it was chosen.
    fighter->command = can ? command : FightCommand{0, command.target};
    Send(53, 5, Of(actor));
    // This calls Command again for the pet, which ends because each call gives a command to one
    // more fighter. If the inner call has set the timer already, the outer one just sets it anew.
    if (fighter->command->skill == C_Skill_Esc && fighter->IsCharacter())
        SpendTurn(one);  // the pet comes along
    AllHaveChosen() ? Then(kBreath, &Fight::PlayRound) : TellToWait(one);
}

// A character chooses before its pet, as they stand in the list.
void Fight::SpendTurn(Visitor& one) {
    // Spends one turn per call: that of the first fighter in the list who still lacks a command.
    for (const Fighter& fighter : m_field.fighters)
        if (Commander(fighter) == &one && !fighter.command && FightField::CanChoose(fighter))
            return Command(one, fighter.cell, {.isNothing = true});
}

void Fight::ChangePet(Visitor& one) {
    const Fighting& part = one.State<Fighting>();
    if (part.style == War_Guest) return;
    std::optional<Cell> left;
    // The old pet's wounds are settled while it is still in the fight. Its cell is then free for
    // the new one and is remembered in case none comes.
    for (Fighter& pet : m_field.fighters) {
        if (pet.gone || !pet.master || Commander(pet) != &one) continue;
        SettleWounds(one, std::array{&std::as_const(pet)}, m_plan.harms);
        pet.gone = true;
        left = pet.cell;
    }
    const auto called = Fighter::PetOf(one);
    if (const Fighter* pet = called ? m_field.Add(*called, part.left) : nullptr) {
        // The new pet's arrival is all that is told; the old one's going is announced when nobody
        // takes its place.
        Send(11, 5, PacketWriter().Write<uint8_t>(1, 0).WriteBytes(pet->Record()));
        SpendTurn(one);
    } else if (left) {
        Send(11, 1, Of(*left));
    }
    // With a new pet this is the second call, so character and pet both lose the round. Outside of
    // choosing, Command refuses both and nothing is spent.
    SpendTurn(one);
    if (m_choosing && AllHaveChosen()) Then(kBreath, &Fight::PlayRound);  // the last to choose was the pet
}

// --- Acting

// A player who hasn't chosen in time guards.
void Fight::PlayRound() {
    // First of all, so that commands which arrive from now on are refused.
    m_choosing = false;
    for (Fighter& fighter : m_field.fighters) {
        // Who can't choose stays without a command, and BeginRound leaves out those who have none.
        if (fighter.command || !FightField::CanChoose(fighter)) continue;
        const Visitor* one = Commander(fighter);
        fighter.command = one && !one->IsResident() ? FightCommand{C_Skill_Def} : m_field.Think(fighter);
    }
    const auto order = m_field.BeginRound();
    // The pointers last for the whole round, as fighters who leave are marked as gone and stay in
    // the list.
    m_waiting.assign(order.begin(), order.end());
    NextAction();
}

void Fight::NextAction() {
    SendStateNews();  // of the last action, which has been seen by now
    TakeHomeCaught();
    while (m_field.SideStands(true) && m_field.SideStands(false)) {
        // Poison leaves at least one point of life, so the end of a round can't decide the fight.
        // EndRound has cleared the commands by the time NewRound asks who has chosen.
        if (m_waiting.empty()) {
            for (const FightAction& poison : m_field.EndRound()) SendAction(poison);
            SendStateNews();
            return Then(kBreath, &Fight::NewRound);
        }
        Fighter& actor = *m_waiting.front();
        m_waiting.pop_front();
        // A fighter may have fallen or been sealed since its turn was set. Whatever takes 0
        // seconds showed nothing, and the loop goes straight to the next one.
        if (const double takes = FightField::CanChoose(actor) ? Act(actor) : 0; takes > 0)
            return Then(takes, &Fight::NextAction);
    }
    Then(kBreath, &Fight::End);
}

// Answers with the seconds that it takes to show.
double Fight::Act(Fighter& actor) {
    const FightCommand command = *actor.command;
    if (command.isNothing) return 0;
    if (command.skill == C_Skill_Esc) return Flee(actor);
    // An item goes before the skill. An action without hits found no target or no item: it isn't
    // sent, and costs no time.
    const FightAction action = command.item                     ? UseItem(actor, command)
                               : command.skill == C_Skill_Catch ? Catch(actor, command.target)
                                                                : m_field.Act(actor, command);
    if (action.hits.empty()) return 0;
    SendAction(action);
    if (Visitor* one = Commander(actor)) Practise(*one, actor, action.skill);
    // A plain blow takes 1.4 seconds, but 2 when the target hits back.
    const bool isPlain = action.skill == actor.plainAttack && !action.counter;
    return action.skill == C_Skill_Def ? kGuarding : isPlain ? kStriking : kCasting;
}

// A pet runs alone, a character with its pet.
double Fight::Flee(Fighter& actor) {
    Visitor* one = Commander(actor);
    if (!m_plan.mayFlee || !m_field.Escapes(actor)) {
        // The failure is shown as an action of the fighter upon itself, and its turn is lost.
        SendAction({actor.cell, C_Skill_EscFail, {{actor.cell}}});
    } else if (one && actor.IsCharacter()) {
        // Leave may drop the last visitor's hold; the pointer locked by the timer in Then keeps
        // the fight alive until this step returns.
        Leave(*one);
    } else {
        if (one) SettleWounds(*one, std::array{&std::as_const(actor)}, m_plan.harms);
        actor.gone = true;
        Send(11, 1, Of(actor.cell));
    }
    return kStriking;
}

// The item may have gone since it was chosen.
FightAction Fight::UseItem(Fighter& actor, const FightCommand& command) {
    Visitor* one = Commander(actor);
    const CItemDataManager& items = m_server.Table<CItemDataManager>();
    const COneItemData& item = items.GetOneItem(command.item);
    // Without a commander there is no bag to take from.
    if (!one || (item.FitType != kFood && !items.IsBattleItem(item.ID))) return {};
    auto& bag = command.fromPicnicBox ? one->character->State<PicnicBox>().food : one->character->bag;
    const auto held = bag.find(command.itemPlace);
    // The place may be empty by now, or hold another item than the one chosen.
    if (held == bag.end() || held->second.item != command.item) return {};
    const FightAction action = m_field.UseItem(actor, item, command.target, held->second.used);
    if (action.hits.empty()) return action;
    // The largest gain of the first hit is what the item is charged with: 300 life and 120 of the
    // other count as 300. An item that isn't used up stays, and the bag is sent again.
    int restored = 0;
    for (const auto& [what, by] : action.hits.front().changes) restored = std::max(restored, by);
    if (!IsUsedUp(*one, held->second, restored))
        SendBag(*one);
    else if (command.fromPicnicBox)
        EatFromPicnicBox(*one, command.itemPlace);
    else
        TakeAt(*one, command.itemPlace);
    return action;
}

FightAction Fight::Catch(Fighter& actor, Cell aim) {
    Visitor* one = Commander(actor);
    const Fighter* aimed = nullptr;
    // FightField may turn to another enemy than the one aimed at, so the test also notes which
    // beast it was asked about. A catch succeeds only if the test did, hence the visitor exists
    // below.
    const FightAction action = m_field.Catch(actor, aim, [&](const Fighter& beast) {
        aimed = &beast;
        return one && HasRoomForPet(*one, beast.id);
    });
    if (action.skill == C_Skill_Catch) m_caught = {aimed, one->Id()};
    return action;
}

// Runs when the catch has been shown, or earlier when somebody leaves. Emptying m_caught first
// means that a beast is kept once; if its catcher can't be found, nobody gets it.
void Fight::TakeHomeCaught() {
    const auto [beast, by] = std::exchange(m_caught, {});
    if (Visitor* one = beast ? m_server.Find(by) : nullptr) KeepAsPet(*one, *beast);
}

void Fight::SendAction(const FightAction& action) {
    // The blow that comes back is told ahead of the action that provoked it.
    if (action.counter)
        Send(50, 4,
             PacketWriter()
                 .Write<bool>(action.counterIsMagic)
                 .WriteBytes(Of(action.actor))
                 .Write<int32_t>(action.counter));
    PacketWriter out;
    out.Write<uint16_t>(0)
        .WriteBytes(Of(action.actor))
        .Write<uint16_t>(action.skill)
        .Write<uint8_t>(0, action.hits.size());
    for (const FightAction::Hit& hit : action.hits) {
        out.WriteBytes(Of(hit.cell)).Write<bool>(hit.works).Write<uint8_t>(hit.reaction, hit.changes.size());
        for (const auto& [what, by] : hit.changes) {
            // The size and the sign go separately: -120 is sent as 120 and true.
            out.Write<uint8_t>(what).Write<int32_t>(std::abs(by)).Write<bool>(by < 0);
            // Subtracting the negative number adds it: -120 raises the actor's side by 120. What
            // hits one's own side doesn't count, and neither does poison, whose actor is its
            // victim, or a counter, which isn't among the hits.
            if (by < 0 && hit.cell.IsLeft() != action.actor.IsLeft()) m_damage[action.actor.IsLeft()] -= by;
        }
    }
    Send(50, 1, out);
}

void Fight::SendStateNews() {
    // Taking the news empties it, so each change is told once.
    for (const auto& [cell, state, ended] : m_field.TakeStateNews())
        Send(53, 1, StateFields(cell, state, ended));
}
