// Camps, the doors to the houses, and what their visitors read and hear: door plate, board and piano.
#include "client/base/data/CSceneDataManager.h"
#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/house/House.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"

namespace {

// Keeps the tents that owners pitch in scenes, the way from a tent into its owner's house, and the
// plate, notes and piano sounds of that house. Camps lie in one map of the server, while look,
// plate and notes are state of the house and so outlast a struck tent. The handlers and hooks at
// the end change this state and then tell the scene, the house or everyone. Where a camp is shown,
// its plate goes out before its record.
constexpr uint16_t kTent = 34108, kMeadow = 108, kDoorplate = 39056, kBoard = 39073;
constexpr int kBehindOwner = 30, kLeastDistance = 100, kNotes = 5;
// Both limits count bytes, so a text in a two-byte encoding has room for 7 and 10 characters.
constexpr size_t kLongestPlate = 14, kLongestNote = 20;
enum Answer : uint8_t { kNotHere = 2, kNobodyHome = 5, kLocked };

struct Camp {
    uint16_t item = 0, scene = 0;
    int x = 0, y = 0;
};
// A type of its own, because State<>() is asked by type. The key allows one camp for each owner.
struct Camps : std::map<int32_t, Camp> {};  // of the server, by owner
// Kept with the character, since the camp itself is gone by the time he comes back.
struct Packed {
    bool isNews = false;  // of a character: the tent went into the bag when he left the game
};

struct Note {
    int32_t writer = 0;
    PacketText name, words;
    double date = 0;
};
// Of a house.
struct Front {
    // Restyle sets one or the other: a new kind puts make back to 0, a new make leaves the kind as
    // it is.
    uint8_t kind = 1, make = 0;
    PacketText plate;
    std::map<int, Note> notes;
};

Front& FrontOf(GameServer& server, int32_t owner) { return HouseOf(server, owner).State<Front>(); }
PacketText Big5(const char* text) { return GTransWordsFunc::ToLocalStr(text); }
PacketText Plate(GameServer& server, int32_t owner) {
    return About(owner).WriteText(FrontOf(server, owner).plate);
}

// --- Camps

PacketText CampRecord(GameServer& server, int32_t owner, const Camp& camp) {
    const Front& front = FrontOf(server, owner);
    return About(owner)
        .Write<uint16_t>(camp.item)
        .Write<int32_t>(camp.x, camp.y)
        .Write<uint8_t>(front.kind, front.make);
}

// Replaces an earlier camp of the owner without a word to its scene, so UseCampItem first refuses
// an owner who still has one.
void Pitch(GameServer& server, int32_t owner, const Camp& camp) {
    server.State<Camps>()[owner] = camp;
    server.SendToScene(camp.scene, 62, 46, Plate(server, owner));
    server.SendToScene(camp.scene, 65, 1, CampRecord(server, owner, camp));
}

// False only for an item that is no tent; a refused spot still counts as handled. The slot must be
// filled, as bag.at throws otherwise.
bool UseCampItem(Visitor& one, uint8_t place, uint8_t) {
    const Character& me = *one.character;
    // The tent stands a little further up than its owner, but not beyond the edge: y 570 gives
    // 540, y 20 gives 0.
    const Camp camp{me.bag.at(place).item, me.scene, me.x, std::max(me.y - kBehindOwner, 0)};
    if (!Items(one).IsCampItem(camp.item)) return false;
    // His own camp is in the way in whatever scene it stands, another's only in this scene and
    // nearer than 100. Offsets of 60 and 80 make exactly 100, which is far enough.
    const auto isInTheWay = [&](const auto& other) {
        return other.first == one.Id() ||
               (other.second.scene == camp.scene &&
                std::hypot(other.second.x - camp.x, other.second.y - camp.y) < kLeastDistance);
    };
    // A camp notes just the number of its scene, which can't tell a copy of the scene from the
    // scene itself.
    if (one.sceneCopy || HouseAround(one) || one.server.Table<CSceneDataManager>().IsNoCamp(me.scene) ||
        std::ranges::any_of(one.server.State<Camps>(), isInTheWay))
        one.Send(65, kNotHere);
    else
        Pitch(one.server, one.Id(), camp);
    return true;
}

// Does nothing without a camp, so Leave can call it for everyone. The extracted node still knows
// the scene that has to be told.
void Strike(Visitor& one) {
    const auto camp = one.server.State<Camps>().extract(one.Id());
    if (!camp) return;
    one.server.SendToScene(camp.mapped().scene, 65, 4, About(one.Id()));
    // The packet to the scene doesn't reach an owner who has walked on to another one.
    if (one.character->scene != camp.mapped().scene) one.Send(65, 4, About(one.Id()));
}

void Leave(Visitor& one) {
    // Has to come before Strike, which removes the camp that is looked for here.
    if (one.server.State<Camps>().contains(one.Id())) one.character->State<Packed>().isNews = true;
    Strike(one);
}

void TellWhereTheTentIs(Visitor& one) {
    constexpr int kInBag = 1709322;
    constexpr double kLooksAround = 5;  // seconds
    one.After(kLooksAround, [](Visitor& owner) {
        // Read only when the time is up, and cleared in the same step, so that the next entry
        // doesn't tell it again.
        if (std::exchange(owner.character->State<Packed>().isNews, false)) ShowText(owner, kInBag);
    });
}

// Strings the records of this scene's camps together without a count, so that any number of them
// takes two packets.
void ShowCamps(Visitor& one) {
    if (one.IsResident() || one.sceneCopy) return;
    PacketText plates, camps;
    for (const auto& [owner, camp] : one.server.State<Camps>()) {
        if (camp.scene != one.character->scene) continue;
        plates += Plate(one.server, owner);
        camps += CampRecord(one.server, owner, camp);
    }
    if (camps.bytes.empty()) return;
    one.Send(62, 46, plates);
    one.Send(65, 3, camps);
}

// The packet names the owner. A camp that is gone and one in another scene get the same answer;
// kLocked means that EnterHouse turned the visitor away.
void Enter(Visitor& one, PacketReader& in) {
    const Camps& camps = one.server.State<Camps>();
    const auto camp = camps.find(in.Read<int32_t>());
    if (camp == camps.end() || camp->second.scene != one.character->scene) return one.Send(65, kNobodyHome);
    if (!EnterHouse(one, camp->first)) one.Send(65, kLocked);
}

// False if nothing would change. With kind 2 and make 3, tool kind 1 and style 2 still count as a
// change, because make drops to 0; a second time they don't.
bool Restyle(Visitor& owner, uint8_t style, uint8_t toolKind) {
    Front& front = FrontOf(owner.server, owner.Id());
    if (toolKind == 1 ? front.kind == style && !front.make : front.make == style) return false;
    front.make = toolKind == 1 ? 0 : style;
    if (toolKind == 1) front.kind = style;
    owner.server.SendToAll(65, 14, About(owner.Id()).Write<uint8_t>(front.kind, front.make));
    return true;
}

// --- The door plate, the board and the piano

void WritePlate(Visitor& one, PacketReader& in) {
    const PacketText words = in.ReadRest();
    if (!OwnHouseAround(one) || !HouseAround(one)->Find(kDoorplate) || words.bytes.size() > kLongestPlate)
        return;
    // OwnHouseAround has shown that the house is his, so his own id leads to the right plate.
    FrontOf(one.server, one.Id()).plate = words;
    // An empty text takes the plate away, which has a packet of its own with nothing but the
    // owner.
    if (words.bytes.empty()) return one.server.SendToAll(62, 45, About(one.Id()));
    one.server.SendToAll(62, 46, Plate(one.server, one.Id()));
}

// Reading, writing and deleting share this handler and differ by in.Kind(). Each ends with the
// whole list going to the house, even after a refusal.
void UseBoard(Visitor& one, PacketReader& in) {
    enum { kRead = 1, kWrite, kDelete };
    constexpr int kIsAnothers = 90391;
    House* house = HouseAround(one);
    if (!house || house->owner != in.Read<int32_t>() || !house->Find(kBoard)) return;
    auto& notes = house->State<Front>().notes;
    const int number = in.Read<uint8_t>();
    const PacketText words = in.ReadRest();
    // A free number counts as his. It is tested first, as notes[number] would add an empty note.
    const bool isHis = !notes.contains(number) || notes[number].writer == one.Id();
    // The owner of the house may delete any note, but even he can't overwrite another's.
    if (in.Kind() == kDelete && (isHis || house->owner == one.Id())) notes.erase(number);
    if (in.Kind() == kWrite) {
        const bool fits = isHis && number >= 1 && number <= kNotes && !words.bytes.empty() &&
                          words.bytes.size() <= kLongestNote;
        if (fits) notes[number] = {one.Id(), one.character->name, words, one.server.clock.Date()};
        one.Send(72, 2, PacketWriter().Write<bool>(fits));
        if (!isHis) ShowText(one, kIsAnothers);
    }
    // The map keeps the notes in the order of their numbers; each text goes after its length in
    // bytes.
    PacketWriter out;
    for (const auto& [at, note] : notes) {
        out.Write<uint8_t>(at).Write<int32_t>(note.name.bytes.size()).WriteBytes(note.name);
        out.Write<double>(note.date).Write<int32_t>(note.words.bytes.size()).WriteBytes(note.words);
    }
    SendToHouse(one.server, *house, 72, 1, out);
}

void PlayKey(Visitor& one, PacketReader& in) {
    if (HouseAround(one)) one.SendToOthers(23, 161, in.ReadBytes(1));
}

// --- What is there from the start

void SettleNeighbour(GameServer& server, House& house) {
    // UseBoard answers only in a house with a board, so the note below would be out of reach
    // without this piece.
    Furnish(server, house, {kBoard, 36, 33});
    Front& front = house.State<Front>();
    front.kind = 2;
    front.plate = Big5("進來喝杯茶");
    front.notes[1] = {house.owner, Big5(kNeighbour), Big5("架上的東西隨便看"), server.clock.Date() - 1.2};
    // Comes last, because it sends the plate and kind that are set above.
    Pitch(server, house.owner, {kTent, kMeadow, 900, 540});
}

// Both plate packets lead to the same handler; whether the text is empty decides between setting
// and clearing, not the code.
const Answers kAnswers{
    {62, 45, WritePlate},
    {62, 46, WritePlate},
    {62, 57, PlayKey},
    {65, 1, Enter},
    {65, 2, [](Visitor& one, PacketReader&) { Strike(one); }},
    {72, 1, UseBoard},
    {72, 2, UseBoard},
    {72, 3, UseBoard},
};

const On kUse{Hooks::UseItem, UseCampItem};
const On kEnterScene{Hooks::EnterScene, ShowCamps};
const On kEnterGame{Hooks::EnterGame, TellWhereTheTentIs}, kLeaveGame{Hooks::LeaveGame, Leave};
const On kRestyle{Hooks::RestyleCamp, Restyle};
const On kShow{Hooks::ShowHouse,
               [](Visitor& guest, House& house) { guest.Send(62, 46, Plate(guest.server, house.owner)); }};
const On kNeighbours{Hooks::FurnishNeighbour, SettleNeighbour};
const On kRich{Hooks::PrepareRich, [](Visitor& one) { Give(one, kTent); }};

}  // namespace
