/*
 * Turns server announcements into finished lines of text and queues them until someone takes them.
 * AddSys2Msg builds the line at once, stores it and then calls onNew. TakeNext hands the lines out
 * oldest first. An empty string means no message throughout, both for an unreadable announcement
 * and for an empty queue.
 */
#include "client/hud/Announcements.h"

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/Lookups.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/gString.h"

using gString::STR;

namespace {

constexpr int kHurray = 73122, kFrom = 73123, kGets = 73124, kMiniGame = 73125, kByLuck = 73141;

// At this length the oldest line makes way for the new one, so the queue can't grow without end.
constexpr size_t kMostWaiting = 100;

// Where somebody has got a thing: a message text, 0 for a source that we don't know.
int SourceText(uint8_t source) {
    constexpr int kCapsules = 78903, kClawMachine = 78906, kFruitMachine = 78902, kPinball = 78901,
                  kGemMachine = 78908, kPuzzle = 78904, kCards = 78905, kStarMachine = 78907,
                  kBoardGame = 78909;
    // Some games have two codes: 8 and 12 share a text, and so do 10 and 11.
    switch (source) {
        case 6:
            return kCapsules;
        case 7:
            return kClawMachine;
        case 8:
        case 12:
            return kFruitMachine;
        case 9:
            return kPinball;
        case 10:
        case 11:
            return kGemMachine;
        case 14:
            return kPuzzle;
        case 16:
            return kCards;
        case 19:
            return kStarMachine;
        case 21:
            return kBoardGame;
    }
    return 0;
}

// In all but the plain announcement a player's name is the last field.
std::string Name(PacketReader& in) { return ReadName(in, in.Left()).Shown(); }
// A single piece gets no number: 1 gives nothing, 3 gives "X3".
std::string Times(uint8_t count) { return count > 1 ? "X" + std::to_string(count) : std::string(); }
// Takes all that is left of the packet as the name, so other fields must be read before it is
// called.
std::string Player(PacketReader& in) { return STR(kHurray) + Name(in) + STR(kFrom); }

std::string ReadAnnouncement(PacketReader& in) {
    switch (in.Read<uint8_t>()) {
        case 0:
            return GTransWordsFunc::GetString(in.ReadRest(), true);
        case 1: {  // a thing made from another one
            // The fields go into variables first because the sentence starts with the player,
            // whose name comes last in the packet.
            const auto from = in.Read<uint16_t>(), made = in.Read<uint16_t>();
            const auto count = in.Read<uint8_t>();
            return Player(in) + Items().GetName(from) + STR(kGets) + Items().GetName(made) + Times(count);
        }
        case 2: {  // a pet from a thing
            const auto from = in.Read<uint16_t>(), npc = in.Read<uint16_t>();
            return Player(in) + Items().GetName(from) + STR(kGets) + DataMgrs::NpcData->GetName(npc);
        }
        case 3: {
            const int source = SourceText(in.Read<uint8_t>());
            const auto item = in.Read<uint16_t>();
            const auto count = in.Read<uint8_t>();
            // A game without a text drops the whole announcement, and the name stays unread.
            if (!source) return {};
            return Player(in) + STR(kMiniGame) + STR(source) + STR(kGets) + Items().GetName(item) +
                   Times(count);
        }
        case 4: {
            const auto item = in.Read<uint16_t>();
            const auto count = in.Read<uint8_t>();
            // Built without Player, because a different text follows the name here.
            return STR(kHurray) + Name(in) + STR(kByLuck) + STR(kGets) + Items().GetName(item) + Times(count);
        }
    }
    return {};
}

}  // namespace

void Announcements::AddSys2Msg(PacketReader& in) {
    std::string text = ReadAnnouncement(in);
    // Unknown kinds end here too, so the queue never holds an empty line.
    if (text.empty()) return;
    if (MarqueeMsgList.size() == kMostWaiting) MarqueeMsgList.pop_front();
    MarqueeMsgList.push_back(std::move(text));
    // Called after the line is stored, so a handler can take it right away.
    onNew();
}

void Announcements::Clear() {
    MarqueeMsgList.clear();
    onCleared();
}

// An empty result reliably means that nothing is waiting.
std::string Announcements::TakeNext() {
    if (MarqueeMsgList.empty()) return {};
    std::string text = std::move(MarqueeMsgList.front());
    MarqueeMsgList.pop_front();
    return text;
}
