// The resource depot: up to 250 pieces of each raw material, apart from the bag.
#include "client/base/types/Numbers.h"
#include "client/base/types/TextParts.h"
#include "sample/server/GameServer.h"
#include "sample/server/items/Things.h"

namespace {

constexpr int kResources = 200, kMostStored = 250;

struct Depot {
    std::array<uint8_t, kResources + 1> stored{};  // from 1
};

// Its item, by the list that the client reads, too; 0 for none.
uint16_t ItemOf(Visitor& one, int resource) {
    const auto file = one.server.files.Data("ResourceSystem.txt").value();
    const std::string text(file.begin(), file.end());
    for (std::string_view rest = text; !rest.empty();) {
        std::string_view line = NextLine(rest);
        if (line.empty() || line.starts_with("//") || --resource != 0) continue;
        for (int skipped = 0; skipped < 2; ++skipped) g_Func::CutStrBeforeKey(line, ",");
        return ParseNumber<uint16_t>(g_Func::CutStrBeforeKey(line, ",")).value_or(0);
    }
    return 0;
}

// More in the depot and as many less in the bag, or the other way round.
void Change(Visitor& one, uint8_t resource, int more) {
    const uint16_t item = ItemOf(one, resource);
    if (!item) return;
    uint8_t& stored = one.character->State<Depot>().stored.at(resource);
    more = std::clamp(more, -stored, std::min(kMostStored - stored, CountOf(one, item)));
    if (more == 0 || (more > 0 && !Take(one, item, more))) return;
    if (more < 0 && !Give(one, item, -more, Giving::Silent)) return SayNoRoom(one);
    stored = static_cast<uint8_t>(stored + more);
    one.Send(26, 13, PacketWriter().Write<uint8_t>(resource, stored));
}

template <int Sign>
void MoveSome(Visitor& one, PacketReader& in) {
    const auto resource = in.Read<uint8_t>();
    Change(one, resource, Sign * in.Read<uint8_t>());
}

void StoreAll(Visitor& one, PacketReader& in) { Change(one, in.Read<uint8_t>(), kMostStored); }

void SendDepot(Visitor& one) {
    PacketWriter out;
    for (int resource = 1; resource <= kResources; ++resource)
        out.Write<uint8_t>(one.character->State<Depot>().stored[resource]);
    one.Send(26, 12, out);
}

const Answers kAnswers{{26, 5, MoveSome<-1>}, {26, 6, StoreAll}, {26, 7, MoveSome<1>}};
const On kRich{Hooks::PrepareRich,
               [](Visitor& one) { one.character->State<Depot>().stored = {0, 120, 80, 6, 45, 30}; }};
const On kEnter{Hooks::EnterGame, SendDepot};

}  // namespace
