// Whole tours on a server with whims. They have to pass.
#include "sample/server/Caprice.h"
#include "tour/wild/Round.h"

bool Wild::Order(const Options& options) {
    return Round::Each("order", options, [](Round& round) {
        for (GameServer* server : {&round.server, &round.secondServer}) {
            std::seed_seq seed{round.dice.Roll(0, 1'000'000)};
            server->caprice = std::make_unique<Caprice>(seed);
        }
        round.patience = 5;  // longer than a notice covers the commands of a fight
        if (!round.Play(round.tour)) throw std::runtime_error("the tour fails");
    });
}
