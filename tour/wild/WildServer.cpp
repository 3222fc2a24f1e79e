// A server that sends what the tours really receive, but cut, changed, repeated and out of order. Random
// bytes would seldom get past a handler's first test.
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/rules/SceneRules.h"
#include "client/chars/Cplayer.h"
#include "client/house/CUtensilManage.h"
#include "tour/wild/Round.h"

namespace {

// By type and kind, so that the thousand steps of the residents don't drown the rest.
using Heard = std::map<std::string, std::vector<std::string>>;
constexpr size_t kMostOfAKind = 40;

Heard Listen(const std::string& world, const std::string& tour) {
    Heard heard;
    Playthrough game(world);
    game.server.onSend = game.secondServer.onSend = [&](const PacketText& message) {
        auto& ofKind = heard[message.bytes.substr(0, 2)];
        if (ofKind.size() < kMostOfAKind) ofKind.push_back(message.bytes);
    };
    if (!game.Play(tour)) throw std::runtime_error(tour + " fails");
    game.server.onSend = game.secondServer.onSend = nullptr;
    return heard;
}

void Change(std::string& message, Dice& dice) {
    constexpr uint8_t kEdges[] = {0, 1, 2, 4, 5, 50, 51, 127, 128, 254, 255};
    const int last = static_cast<int>(message.size()) - 1, at = dice.Roll(std::min(2, last), last);
    switch (dice.Roll(0, 7)) {
        case 0:
            return message.resize(std::max(at, 1));
        case 1:
            message += message.substr(at);
            return;
        case 2:
            message.replace(at, 4, 4, '\xFF');
            return;
        case 3:
            if (at > 0) message.erase(at, 1);
            return;
        case 4:  // the fields of one message under a neighbour's kind, which no tour may bring
            if (last > 0)
                message[1] =
                    static_cast<char>(dice.Percent(50) ? message[1] + dice.Roll(-8, 8) : dice.Roll(0, 255));
            return;
        case 5:
            if (at > 0) message[at] = static_cast<char>(dice.Roll(0, 255));
            return;
        default:
            if (at > 0) message[at] = static_cast<char>(dice.Pick(kEdges));
    }
}

// What sends the player away is tried elsewhere, and would end the round.
bool Ends(const std::string& message) { return message[0] == 0 || (message[0] == 1 && message[1] != 1); }

// What changes the scene, or begins or ends a fight, would soon leave nothing of where the tour has stopped.
bool Moves(const std::string& message) {
    return std::string_view("\x03\x07\x0B\x0C").find(message[0]) != std::string_view::npos;
}

const char* Whereabouts() {
    if (Manager<GameRoot>()->InLoginScene()) return "at the login";
    if (QZ::IsFighting()) return "in a fight";
    if (CUtensilManage::IsInHouse()) return "in a house";
    const auto player = QZ::InGamePlayer();
    return player && gGameRuleFunc::IsTownSceneNum(player->SceneNum()) ? "in the town" : "on a map";
}

// The client believes where the wild server puts it, and the honest one believes the client, even in the
// middle of a lake. The answer puts that right again.
std::function<void()> RememberPlace(GameServer& server) {
    const Visitor* me = server.Find(QZ::InGamePlayer()->ID());
    if (!me) return [] {};
    return
        [&server, id = me->Id(), scene = me->character->scene, x = me->character->x, y = me->character->y] {
            if (Visitor* one = server.Find(id); one && one->character->scene == scene)
                one->character->x = x, one->character->y = y;
        };
}

}  // namespace

bool Wild::Server(const Options& options) {
    std::map<std::string, Heard> heard;  // by tour
    const auto tourOf = [&](uint32_t seed) { return options.tours[seed % options.tours.size()]; };
    const auto strangerOf = [&](uint32_t seed) { return tourOf(seed * 7 + seed / options.tours.size() + 3); };
    const Heard *own = nullptr, *strange = nullptr;
    const auto hear = [&](const std::string& tour) {
        if (!heard.contains(tour)) heard[tour] = Listen(options.world, tour);
        return &heard[tour];
    };
    const auto prepare = [&](uint32_t seed) { own = hear(tourOf(seed)), strange = hear(strangerOf(seed)); };

    std::map<std::string_view, int> sent;  // by where the player was
    const auto play = [&](Round& round) {
        Dice& dice = round.dice;
        round.PlayPart();
        const auto putBack = RememberPlace(round.server);
        round.Quietly([&] {
            for (int left = options.count; left > 0;) {
                std::string message = dice.Pick(dice.Pick(dice.Percent(70) ? *own : *strange).second);
                for (int changes = dice.Roll(-1, 3); changes > 0; --changes) Change(message, dice);
                while (Manager<GameRoot>()->IsLoading()) round.Step();
                if (Ends(message) || (left > options.count / 2 && Moves(message))) continue;
                --left, ++sent[Whereabouts()];
                RevMessage({message});
                if (dice.Percent(10)) round.Step();
            }
            putBack();
            round.LoseLine();
        });
        round.LogIn("demo");
        round.ExpectOrder();
    };
    const bool good = Round::Each("server", options, play, prepare);
    for (const auto& [where, count] : sent) fmt::print("wild server: {} messages {}\n", count, where);
    std::fflush(stdout);  // the leak sanitizer may end the program
    return good;
}
