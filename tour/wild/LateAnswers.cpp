// Answers come late, and who sees nothing happen taps again. In the end he has what a patient player has.
#include <poll.h>

#include "client/actions/CRoleAction.h"
#include "client/base/app/QZ.h"
#include "client/chars/Cplayer.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/house/House.h"
#include "sample/server/items/Bank.h"
#include "sample/server/shop/ShopPoints.h"
#include "sample/server/town/OwnTown.h"
#include "tour/wild/Round.h"

namespace {

using Bag = std::map<uint8_t, CarriedThing>;
using Holdings = std::map<std::string, int64_t>;

// What grows by itself, as in town, is left out.
Holdings HoldingsOf(Visitor& one) {
    // Things are counted by kind and not by place, so that two ways of playing can be compared
    // even if they put them elsewhere. Three of item 7 in the bag and two at the bank give "item
    // 7" = 5.
    const Character& me = *one.character;
    const Balances& balances = BalancesOf(one);
    const Bank& bank = me.State<Bank>();
    Holdings all{{"gold", me.gold},
                 {"points", balances.points},
                 {"purple points", balances.purple},
                 {"bonus", balances.bonus},
                 {"gold at the bank", bank.gold}};
    const auto add = [&](int item, int quantity) { all[fmt::format("item {}", item)] += quantity; };
    for (const Bag* things : {&me.bag, &bank.things})
        for (const auto& [place, thing] : *things) add(thing.item, thing.quantity);
    for (const uint16_t item : me.equipment) add(item, 1);
    if (const House* house = FindHouse(one.server, me.id))
        for (const auto& [number, piece] : house->pieces) add(piece.ID, 1);
    // A pet's level is set, but the levels of buildings of one type are added up: two of them at
    // levels 2 and 3 give 5.
    for (const Pet& pet : me.State<Pets>().line) all[fmt::format("level of pet {}", pet.npc)] = pet.level;
    for (const auto& [slot, building] : me.State<OwnTown::Kept>().slots)
        all[fmt::format("levels of building {}", building.type)] += building.level;
    return all;
}

// All that the player can read, and where he stands. Numbers and pictures change by themselves.
std::set<std::string> Sight() {
    // A set of names with their texts, without digits: a label "Lab_Time" that reads "35 s"
    // becomes "Lab_Time s", so a countdown is no news. Rows that differ only in their number
    // become one entry.
    std::set<std::string> sight = Round::ShownForms();
    const auto add = [&](const SceneObject& object) {
        for (const auto& widget : object.GetAllBelow<Widget>(false)) {
            const auto label = widget->Get<Label>();
            std::string text = widget->Object().Name() + (label ? label->Text() : "");
            std::erase_if(text, isdigit);
            sight.insert(text);
        }
    };
    add(*QZ::FormRoot());
    if (const auto me = QZ::InGamePlayer(); me && me->Role()) {
        add(me->Role()->Object());
        // Where he stands belongs to it, so that a tap which makes him walk counts as answered.
        sight.insert(fmt::format("{} {}", me->LocalPos().x, me->LocalPos().y));
    }
    return sight;
}

// As long as it lives, it takes over the end of the tour's taps: it holds back the answers and
// meanwhile taps again, or only lets the same time pass if the player is patient. The hook points
// to this object, so the round must outlive it.
class SlowLine {
public:
    // The pause is the first draw from the round's dice. Both plays of a seed start from the same
    // dice and so get the same pause.
    SlowLine(Round& round, bool isPatient)
        : m_round(round), m_isPatient(isPatient), m_pause(round.dice.Roll(25, 55)) {
        round.patience = 5;
        round.endTap = [this](Vec2 pixels, const std::function<void()>& lift) { EndTap(pixels, lift); };
    }
    ~SlowLine() { m_round.endTap = nullptr; }

private:
    struct Spot {
        Vec2 pixels;
        Ref<SceneObject> object;
        // The same object must still be there and on top, or a repeated tap would hit something
        // else.
        bool IsThere() const { return object && Input::ObjectAtPixels(pixels) == object; }
    };
    std::array<GameServer*, 2> Servers() { return {&m_round.server, &m_round.secondServer}; }

    // First the servers stand still, to find out whether this tap asks them something. Only then
    // do they run on with their answers held back, while TapAgain does its part.
    void EndTap(Vec2 pixels, const std::function<void()>& lift) {
        const Spot spot{pixels, Input::ObjectAtPixels(pixels)}, last = std::exchange(m_last, spot);
        // Taken before the finger lifts, so that what the lift itself changes counts as news.
        const auto sight = Sight();
        const Bag bag = MyBag();
        // A server that ran would read the request at once, and HasAsked would find the line
        // empty.
        m_round.serversRun = false;
        lift();
        m_round.Steps(2);
        const bool hasAsked = HasAsked();
        m_round.serversRun = true;
        if (!hasAsked) return;
        // The tap before is kept only while it has asked nothing, as one that merely opened a
        // question. Tapping one that did ask would be a further request.
        m_last = {};
        for (GameServer* one : Servers()) one->keepsAnswers = true;
        // The server may complain of what is asked twice.
        m_round.Quietly(
            [&] { TapAgain(spot, last, [&] { return HasSeenNews(sight) || MayMeanMore(spot, bag); }); });
        for (GameServer* one : Servers()) {
            one->keepsAnswers = false;
            // Both players count the same taps of the tour, so from here on the servers roll alike
            // for both, however many repeats came before.
            one->Reseed(m_asked);  // who asks more often has more dice rolled
        }
        ++m_asked;
        m_round.Steps(10);
    }

    // A question that has closed is asked for once more.
    void TapAgain(const Spot& spot, const Spot& last, const std::function<bool()>& isContent) {
        constexpr int kMost = 3, kShortPause = 24;  // taps; frames
        m_round.Steps(1);
        for (int i = 0; i < kMost && !isContent(); ++i) {
            m_round.Steps(m_pause);
            if (isContent()) return;
            // The question has closed, so the tap that opened it comes first. If that place is
            // gone as well, there is nothing left to tap.
            if (!spot.IsThere()) {
                if (!last.IsThere()) return;
                Tap(last);
                m_round.Steps(kShortPause);
                // The patient one hasn't really tapped, so for him the question can't have come
                // back; he just goes on waiting.
                if (!m_isPatient && !spot.IsThere()) return;
            }
            Tap(spot);
        }
    }
    void Tap(const Spot& spot) {
        // Two frames are what Round::Tap takes, so both players spend the same time here.
        if (m_isPatient) return m_round.Steps(2);
        fmt::print("    {} again\n", spot.object->Name());
        // Round::Tap doesn't go through endTap, so a repeat isn't repeated in turn, nor counted in
        // m_asked.
        m_round.Tap(spot.pixels);
    }

    bool HasAsked() {
        // With a timeout of 0, poll only looks whether something waits to be read and takes
        // nothing off the line. A line that has hung up counts, too.
        for (const GameServer* one : Servers())
            for (const Visitor& visitor : one->visitors)
                if (pollfd line{visitor.line.Handle(), POLLIN, 0}; poll(&line, 1, 0) > 0) return true;
        return false;
    }
    static bool HasSeenNews(const std::set<std::string>& before) {
        // Only what has newly appeared counts; a form that merely closes is no news.
        return std::ranges::any_of(Sight(), [&](const std::string& one) { return !before.contains(one); });
    }
    Bag MyBag() {
        const Visitor* me = m_round.FindMe();
        return me ? me->character->bag : Bag();
    }
    // Each tap may be for another piece of a stack, unless a question comes before it.
    bool MayMeanMore(const Spot& spot, const Bag& before) {
        if (spot.object && spot.object->Path().find("Form_WarningMsg") != std::string::npos) return false;
        // If place 4 held five of item 7 and now holds four, another tap would use up one more, so
        // the repeats stop. A place that is empty by now isn't looked at.
        return std::ranges::any_of(MyBag(), [&](const auto& now) {
            const auto former = before.find(now.first);
            return former != before.end() && former->second.item == now.second.item &&
                   former->second.quantity > now.second.quantity;
        });
    }

    Round& m_round;
    const bool m_isPatient;
    const int m_pause;  // in frames. Longer ones outlast what may be asked twice, and what tours wait for
    Spot m_last;        // if it has asked the server nothing
    uint32_t m_asked = 0;
};

}  // namespace

// Each seed is played twice, first by the patient player and then by the one who taps again, and
// both must end with the same holdings.
bool Wild::Late(const Options& options) {
    std::optional<Holdings> usual;  // nothing when the tour fails
    const auto play = [](Round& round, bool isPatient) -> std::optional<Holdings> {
        const SlowLine line(round, isPatient);
        // Nothing means that the tour failed. Empty holdings mean that it went well but ended
        // without a player on the server.
        if (!round.Play(round.tour)) return std::nullopt;
        Visitor* me = round.FindMe();
        return me ? HoldingsOf(*me) : Holdings();
    };
    const auto playPatiently = [&](uint32_t seed) {
        std::seed_seq sequence{seed};
        // The same tour and dice as Round::Each will take for this seed, or the two results
        // couldn't be compared.
        Round round(options.world, options.tours[seed % options.tours.size()], sequence);
        usual = play(round, true);
    };
    const auto playImpatiently = [&](Round& round) {
        // Thrown here and not in playPatiently, because Round::Each catches only what the play
        // itself throws.
        if (!usual) throw std::runtime_error("the tour fails on a slow line");
        auto now = play(round, false);
        if (!now) throw std::runtime_error("the tour fails with these taps");
        // What he lacks altogether gets a zero, or the loop below would pass over it: two of item
        // 7 against none gives "0 item 7 in place of 2".
        for (const auto& [what, count] : *usual) now->try_emplace(what, 0);
        std::string differences;
        for (const auto& [what, count] : *now)
            if (const int64_t wanted = (*usual)[what]; count != wanted)
                differences += fmt::format("; {} {} in place of {}", count, what, wanted);
        // Each difference begins with "; ", and cutting off the first semicolon leaves the space
        // after "he has".
        if (!differences.empty()) throw std::runtime_error("he has" + differences.substr(1));
    };
    return Round::Each("late", options, playImpatiently, playPatiently);
}
