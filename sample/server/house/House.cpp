// Going in and out of houses, and furnishing them.
#include "sample/server/house/House.h"

#include "client/base/rules/SceneRules.h"
#include "client/base/types/FixedRecord.h"
#include "sample/server/GameServer.h"
#include "sample/server/chars/Figures.h"
#include "sample/server/events/Events.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"
#include "sample/server/shop/ShopPoints.h"
#include "sample/server/social/SocialChat.h"

using namespace gFurConst;

namespace {

// Keeps a house for each owner, moves players in, out and between storeys, and carries out what
// owners do with furniture, patterns, posts and music. Which house and storey somebody is in
// follows from the scene and its copy, which GoToStorey puts together and HouseAround and
// NoteStorey take apart. Requests to furnish ask OwnHouseAround or OwnPiece whether the player is
// in their own house, change the House and tell everybody in it through SendToHouse. Whether a
// piece fits is decided in Put, on a floor plan made from the pieces each time.
constexpr uint16_t kFirstScene = 63501;
constexpr int kNoRoomThere = 1709006, kHouseIsFull = 80336, kPlatformIsFull = 90290;
// The copy is owner * 8 + storey: storey 2 of owner 5 is copy 42, and 42 / 8 = 5 and 42 % 8 = 2
// lead back. Storeys must therefore stay below 8.
constexpr int kCopiesForHouse = 8;  // each storey is a copy of the scene

struct Houses {
    // In a std::map, references to a house stay good while others are added, which the functions
    // that return House& and House* rely on.
    std::map<int32_t, House> byOwner;
};
constexpr int kLooksSoAlready = 1709632;

// The defaults serve a visitor who hasn't yet left any open scene.
struct Outside {
    uint16_t scene = 101, x = 1010, y = 1020;
};
struct Music {
    PacketText chosen;  // number and name
};
// 0 while the player isn't in a house. ShowHouse compares it to tell an arrival from a walk on the
// stairs.
struct Inside {
    int32_t owner = 0;  // of the house around
};

bool IsIndoors(const Visitor& one) { return gGameRuleFunc::IsFurSysSceneNum(one.character->scene); }

// The record goes out byte for byte, so its layout in memory is the layout of the message.
PacketText Numbered(uint16_t number, const rdRE_Furniture& record) {
    return PacketWriter().Write<uint16_t>(number).WriteBytes(g_Func::StructToByteAry(record));
}

// The bytes count from 1, and the first ones, as many as Skipped says, are left out. ChangePosts
// counts in the same way for single bytes.
PacketText PostBytes(const House& house, int storey) {
    PacketWriter out;
    for (int number = PostBits::Skipped(storey) + 1; number <= PostBits::kBytes; ++number)
        out.Write<uint8_t>(house.posts[storey].Byte(number));
    return out;
}

// --- In and out

void GoToStorey(Visitor& one, const House& house, int storey, TPoint place = {FurSysPosX, FurSysPosY}) {
    // The sign of y is dropped before it is narrowed to 16 bits; -300 would otherwise turn into
    // 65236.
    one.MoveTo(house.scene, static_cast<uint16_t>(place.x), static_cast<uint16_t>(std::abs(place.y)),
               house.owner * kCopiesForHouse + storey);
}

// Works out the storey from the copy after every journey, so nobody else has to set it. Outside,
// it is 0.
void NoteStorey(Visitor& one) {
    const House* house = HouseAround(one);
    one.storey = house ? static_cast<uint8_t>(one.sceneCopy % kCopiesForHouse) : 0;
    // Only the ground storey has the size of the house; all others count as 1, just as in
    // House::Plan.
    one.houseSize = house && one.storey == 0 ? house->size : 1;
}

void ShowHouse(Visitor& one) {
    House* house = HouseAround(one);
    const int32_t owner = house ? house->owner : 0;
    // Done before the return below, so that going out sets the owner to 0 and the next visit
    // counts as an arrival again, even in the same house.
    const bool arrives = std::exchange(one.State<Inside>().owner, owner) != owner;
    if (!house) return;
    PacketWriter list, posts;
    // No count goes ahead of the pieces: the client gets the owner and then records up to the end.
    list.Write<int32_t>(house->owner);
    for (const auto& [number, record] : house->pieces) list.WriteBytes(Numbered(number, record));
    one.Send(62, 4, list);
    one.Send(62, 14, PacketWriter().Write<uint16_t>(house->floor));
    one.Send(62, 15, PacketWriter().Write<uint16_t>(house->wall));
    for (int storey = 0; storey < 2; ++storey)
        posts.Write<uint8_t>(storey, 1).WriteText(PostBytes(*house, storey));
    one.Send(65, 11, posts);
    // Only the owner hears whether the door is closed. The last flag is false here and true when
    // SetClosed answers a request.
    if (house->owner == one.Id()) one.Send(65, 7, PacketWriter().Write<bool>(house->isClosed, false));
    // A client begins the music anew, which nobody wants on the stairs.
    if (const PacketText& music = house->State<Music>().chosen; arrives && !music.bytes.empty())
        one.Send(62, 59, PacketWriter().Write<uint8_t>(1).WriteBytes(music));
    Hooks::ShowHouse(one, *house);
}

Then UseDoor(Visitor& one, CommandWords&) {
    // The move waits for a timer, so the event can go on to its end in the scene where it began.
    // The house is looked up again then, as the player may have left meanwhile.
    one.After(0, [](Visitor& later) {
        if (const House* house = HouseAround(later))
            later.storey ? GoToStorey(later, *house, FloorIdx_1) : LeaveHouse(later);
    });
    return Then::GoOn;
}

void UseStairs(Visitor& one, PacketReader& in) {
    // PieceAround, not OwnPiece: guests may use the stairs as well.
    const rdRE_Furniture* piece = PieceAround(one, in.Read<uint16_t>());
    if (piece && Items(one.server).IsStairItem(piece->ID)) GoToStorey(one, *HouseAround(one), FloorIdx_2);
    if (piece && piece->ID == SpecFur_Sakura) GoToStorey(one, *HouseAround(one), FloorIdx_Sakura);
}

// The template gives the table two handlers, one to open and one to close. The assignment inside
// the message both stores the state and sends it.
template <bool Closed>
void SetClosed(Visitor& one, PacketReader&) {
    if (House* house = OwnHouseAround(one))
        one.Send(65, 7, PacketWriter().Write<bool>(house->isClosed = Closed, true));
}

// --- Furnishing

// Gives the record that place, if it fits there.
bool Put(GameServer& server, const House& house, uint16_t number, rdRE_Furniture& record, const Placing& to) {
    // The number tells the plan which piece is meant. Furnish passes 0, which no piece has, since
    // numbers begin at 1.
    const FloorPlan plan = house.Plan(server, to.storey);
    const FloorPlan::Fit fit = plan.bCheckPlace(record.ID, {to.column, to.row}, to.direction, number);
    // Every check comes before the first write, so a record that doesn't fit stays as it was. Move
    // depends on that when it sends the old place back.
    if (!fit.ok || to.direction > FurDir_RB || !gGameRuleFunc::IsFurNormalFloor(to.storey)) return false;
    record.X = to.column;
    record.Y = to.row;
    // Wall pieces take their height from the item, at least 1; others get the level that the plan
    // found.
    record.Z =
        plan.IsWallPiece(record.ID) ? std::max<int>(1, Items(server).GetDefaultFurL(record.ID)) : fit.level;
    record.Direction = static_cast<uint8_t>(to.direction);
    record.FloorIdx = static_cast<uint8_t>(to.storey);
    // This is what brings a kept piece back into the room.
    record.UseStatus = FurUseStatus_Nor;
    return true;
}

// The braces make the reads happen from left to right, as the fields lie in the message. The
// storey is where the player stands and isn't taken from the client.
Placing ReadPlacing(const Visitor& one, uint16_t item, PacketReader& in) {
    Placing placing{item, in.Read<int32_t>(), in.Read<int32_t>()};
    in.Read<int32_t>();  // the level follows from what stands there
    placing.direction = in.Read<uint8_t>();
    placing.storey = one.storey;
    return placing;
}

void PutUp(Visitor& one, PacketReader& in) {
    const auto slot = in.Read<uint8_t>();
    House* house = OwnHouseAround(one);
    const uint16_t item = one.character->ItemAt(slot);
    if (!house || Items(one.server).IsCanPutInHome(item) != 0) return;
    // Furnish returns 0 for a full house and for a bad place alike, so the full house is asked
    // about first to give the right message.
    if (!house->FreeNumber()) return ShowText(one, kHouseIsFull);
    if (!Furnish(one.server, *house, ReadPlacing(one, item, in))) return ShowText(one, kNoRoomThere);
    // Only a piece that really stands is taken from the bag.
    TakeAt(one, slot);
}

// Also answers when it stays, since the client shows the new place at once.
void Move(Visitor& one, PacketReader& in) {
    const auto number = in.Read<uint16_t>();
    rdRE_Furniture* piece = OwnPiece(one, number);
    // A piece with a VenderIdx is a tool on a platform, put there by AddTool, and can't be moved
    // by itself.
    if (!piece || piece->VenderIdx) return;
    const House& house = *HouseAround(one);
    // Has to be noted now, for Put resets the status.
    const bool wasKept = piece->UseStatus != FurUseStatus_Nor;
    // A piece with something on top stays put. The code then goes on and sends its present place,
    // which sets the client right.
    if (!house.Plan(one.server, piece->FloorIdx).CheckHaveAboveFur(*piece))
        Put(one.server, house, number, *piece, ReadPlacing(one, piece->ID, in));
    // Reached by a kept piece that found no room: it has no place that could be sent.
    if (!piece->IsPlaced()) return ShowText(one, kNoRoomThere);
    PacketWriter place;
    place.Write<uint16_t>(number)
        .Write<int32_t>(piece->X, piece->Y, piece->Z)
        .Write<uint8_t>(piece->Direction);
    // Only a piece that was kept needs its storey told; one that was already placed can't have
    // changed it unless its owner stands on another.
    if (wasKept) place.Write<uint8_t>(piece->FloorIdx);
    SendToHouse(one.server, house, 62, wasKept ? 17 : 3, place);
}

void Gather(Visitor& one, PacketReader& in) {
    const auto number = in.Read<uint16_t>();
    // Comes before MayRemove, so that whatever the hook clears out no longer stands in the way of
    // removal.
    if (OwnPiece(one, number)) Hooks::ClearFurniture(one, number);
    if (!MayRemove(one, number)) return;  // the client says why, or the bag is full
    House& house = *HouseAround(one);
    // The piece itself and, for a work platform, the tools on it; zeros in its contents are free
    // places and are skipped.
    std::vector<uint16_t> numbers{number};
    if (const rdRE_Furniture& piece = house.pieces.at(number); piece.ID == WorkPlatformID)
        std::ranges::copy_if(piece.ContentIdxAry, std::back_inserter(numbers), std::identity());
    std::vector<std::pair<uint16_t, int>> things;
    for (const uint16_t each : numbers) things.emplace_back(house.pieces.at(each).ID, 1);
    // Room is asked for everything together before anything is given, so a platform never comes
    // back without some of its tools.
    if (!HasRoomFor(one, things)) return SayNoRoom(one);
    for (const auto& [item, quantity] : things) Give(one, item, quantity);
    // Removal comes last, as the items had to be read from the records that vanish here.
    for (const uint16_t each : numbers) RemovePiece(one.server, house, each);
}

void PutOnPlatform(Visitor& one, PacketReader& in) {
    // A slot of one byte and a platform of two make the 3.
    if (in.Left() != 3) return;  // what stands on the floor is too big for it
    const auto slot = in.Read<uint8_t>();
    const auto platform = in.Read<uint16_t>();
    const uint16_t tool = one.character->ItemAt(slot);
    if (!OwnPiece(one, platform)) return;
    // All the rules for tools are in AddTool, and the item is taken only when it said yes. Every
    // refusal shows the same text.
    if (!AddTool(one.server, *HouseAround(one), platform, tool)) return ShowText(one, kPlatformIsFull);
    TakeAt(one, slot);
}

void RecycleItem(Visitor& one, PacketReader& in) {
    const auto slot = in.Read<uint8_t>(), quantity = in.Read<uint8_t>();
    // Read before TakeAt, after which the slot may be empty.
    const uint16_t item = one.character->ItemAt(slot);
    if (OwnPiece(one, in.Read<uint16_t>()) && !Items(one.server).IsBeRecycle(item) &&
        TakeAt(one, slot, quantity))
        GiveForRecycled(one, item);
}

void RecyclePiece(Visitor& one, PacketReader& in) {
    if (in.Left() == MaxMakingThingNum) return;  // the order of the queue, which the client keeps by itself
    const auto number = in.Read<uint16_t>();
    // The item is copied here because RemovePiece erases the record before the reward is given. 0
    // means that no such piece belongs to the player.
    const uint16_t item = OwnPiece(one, number) ? OwnPiece(one, number)->ID : 0;
    // Platforms are turned away; Gather is the way that takes their tools along. The second number
    // must name a piece of the same owner, too.
    if (!item || item == WorkPlatformID || !OwnPiece(one, in.Read<uint16_t>())) return;
    Hooks::ClearFurniture(one, number);
    if (!MayRemove(one, number)) return;  // the client says why, or the bag is full
    RemovePiece(one.server, *HouseAround(one), number);
    GiveForRecycled(one, item);
}

// One function for walls and floors: the template picks the test for the item, the field in the
// house and the number of the message.
template <bool IsWall>
void LayPattern(Visitor& one, PacketReader& in) {
    const auto slot = in.Read<uint8_t>();
    const uint16_t item = one.character->ItemAt(slot);
    House* house = OwnHouseAround(one);
    if (!house || !(IsWall ? Items(one.server).IsWallpaperItem(item) : Items(one.server).IsSrickItem(item)))
        return;
    constexpr int kNotInGarden = 1709631;
    uint16_t& pattern = IsWall ? house->wall : house->floor;
    if (!gGameRuleFunc::IsFurNormalFloor(one.storey)) return ShowText(one, kNotInGarden);
    // Asked before the item is taken, so that the same pattern isn't paid for twice. The pattern
    // that was there before isn't given back.
    if (pattern == item) return ShowText(one, kLooksSoAlready);
    TakeAt(one, slot);
    SendToHouse(one.server, *house, 62, IsWall ? 15 : 14, PacketWriter().Write<uint16_t>(pattern = item));
}

// Changes the posts of the storey on which the owner stands, and then sends everybody that whole
// storey, not only the bytes that changed.
void ChangePosts(Visitor& one, PacketReader& in) {
    if (!OwnPiece(one, in.Read<uint16_t>()) || !gGameRuleFunc::IsFurNormalFloor(one.storey)) return;
    House& house = *HouseAround(one);
    const bool whole = in.Read<uint8_t>() == 1;
    for (int i = 1; !in.AtEnd(); ++i) {
        // A whole set comes as plain values for bytes 1, 2, 3 and so on. Single changes come as
        // pairs of number and value, the number counted after the skipped bytes: if 10 are
        // skipped, 3 means byte 13. The sum wraps at 256.
        const int number = whole ? i : (PostBits::Skipped(one.storey) + in.Read<uint8_t>()) % 256;
        house.posts[one.storey].SetByte(number, in.Read<uint8_t>());
    }
    SendToHouse(one.server, house, 65, 13,
                PacketWriter().Write<uint8_t>(one.storey, 1).WriteBytes(PostBytes(house, one.storey)));
}

// Stores the rest of the message as it came. ShowHouse plays it to those who arrive later, and
// leaves the music alone while this is empty.
void ChooseMusic(Visitor& one, PacketReader& in) {
    if (House* house = OwnHouseAround(one))
        SendToHouse(
            one.server, *house, 62, 59,
            PacketWriter().Write<uint8_t>(1).WriteBytes(house->State<Music>().chosen = in.ReadRest()));
}

void ShakeTree(Visitor& one, PacketReader&) {
    struct Shaken {
        bool done = false;
    };
    constexpr uint16_t kTree = 39134, kCake = 33003;
    constexpr int kTreeIsBare = 1709007;
    House* house = OwnHouseAround(one);
    if (!house || !house->Find(kTree)) return;
    if (house->State<Shaken>().done) return ShowText(one, kTreeIsBare);
    // Takes the result of Give, so if the cake couldn't be given, the tree isn't bare and may be
    // shaken again. The mark belongs to the house, not to the player.
    house->State<Shaken>().done = Give(one, kCake);
}

// --- The look from outside

constexpr std::array<uint16_t, 3> kStyleTools{0, 34022, 34160};  // by kind
// Kind 0 is refused first, since its entry in the table is 0 and would match a slot with item
// number 0.
bool IsStyleTool(const Visitor& one, uint8_t slot, uint8_t kind) {
    return kind && kind < kStyleTools.size() && one.character->ItemAt(slot) == kStyleTools[kind];
}

void UseStyleTool(Visitor& one, PacketReader& in) {
    const auto slot = in.Read<uint8_t>(), kind = in.Read<uint8_t>();
    IsStyleTool(one, slot, kind) ? one.Send(23, 159, PacketWriter().Write<uint8_t>(slot, kind))
                                 : one.Send(23, 158, PacketWriter().Write<uint8_t>(2));
}

void Restyle(Visitor& one, PacketReader& in) {
    const auto style = in.Read<uint8_t>(), slot = in.Read<uint8_t>(), kind = in.Read<uint8_t>();
    // Styles count from 1, and the highest depends on the kind of tool. The slot is checked again,
    // for its content may have changed since UseStyleTool answered.
    if (!IsStyleTool(one, slot, kind) || style < 1 || style > (kind == 1 ? MaxCampKind1 : MaxCampKind2))
        return;
    // The tool is taken only if the hook reports a change.
    Hooks::RestyleCamp(one, style, kind) ? void(TakeAt(one, slot)) : ShowText(one, kLooksSoAlready);
}

const Answers kAnswers{
    {23, 94, UseStyleTool},     {62, 1, PutUp},           {62, 2, Gather},       {62, 3, Move},
    {62, 4, PutOnPlatform},     {62, 5, RecycleItem},     {62, 6, RecyclePiece}, {62, 10, LayPattern<false>},
    {62, 11, LayPattern<true>}, {62, 14, UseStairs},      {62, 61, ChooseMusic}, {62, 67, ShakeTree},
    {65, 3, SetClosed<false>},  {65, 4, SetClosed<true>}, {65, 11, ChangePosts}, {65, 12, Restyle},
};
const EventActions kActions{{"use-house-door", UseDoor}};

// The numbers set the order on a journey: the storey is noted before the other listeners run, and
// the house is shown after them.
const On kBeforeTravel{Hooks::Travel, NoteStorey, -20}, kAfterTravel{Hooks::Travel, ShowHouse, 20};
// Notes the last spot in an open scene. Houses and other copies are left out, so a walk between
// storeys doesn't overwrite the way back.
const On kLeaveScene{Hooks::LeaveScene, [](Visitor& one) {
                         if (!IsIndoors(one) && !one.sceneCopy)
                             one.State<Outside>() = {one.character->scene, one.character->x,
                                                     one.character->y};
                     }};
// The copy belongs to the visitor and not to the character, so a house scene alone wouldn't say
// whose house it was. The character is therefore set back to the spot outside.
const On kLeaveGame{Hooks::LeaveGame,
                    [](Visitor& one) {
                        const Outside& outside = one.State<Outside>();
                        if (IsIndoors(one))
                            std::tie(one.character->scene, one.character->x, one.character->y) =
                                std::tie(outside.scene, outside.x, outside.y);
                    },
                    20};
// On an ordinary storey the number stays as it was given.
const On kEvents{Hooks::EventsOfScene, [](Visitor& one, uint16_t& number) {
                     if (const uint16_t special = gGameRuleFunc::IsFurSpecFloor(one.storey)) number = special;
                 }};
// A player's record has no place for the storey. All else comes after it: a client forgets what somebody did
// on another one.
const On kIntroduce{Hooks::Introduce,
                    [](Visitor& viewer, Visitor& one) {
                        const Character& at = *one.character;
                        // Storey 0 is what the client assumes anyway, so nothing is sent for it.
                        if (one.storey)
                            viewer.Send(12, kNoKind,
                                        PacketWriter()
                                            .Write<int32_t>(one.Id())
                                            .Write<uint16_t>(at.scene, at.x, at.y, 0)
                                            .Write<uint8_t>(one.storey));
                    },
                    -20};

const Commands kCommands{
    {"house",
     [](Visitor& one, CommandWords& words) {
         // Without a name the player's own house is meant.
         const Visitor* owner = words.AtEnd() ? &one : one.server.Find(words.Text());
         if (!owner || !EnterHouse(one, owner->Id())) throw std::runtime_error("that house can't be entered");
     }},
    {"house-size",
     [](Visitor& one, CommandWords& words) {
         HouseOf(one.server, one.Id()).size = static_cast<uint8_t>(std::clamp(words.Number(), 1, 3));
     }},
    {"furnish",
     [](Visitor& one, CommandWords& words) {
         // The words are item, column, row and direction, in this order; the direction may be left
         // out and is 0 then. The storey is the player's own.
         const Placing placing{static_cast<uint16_t>(words.Number()), words.Number(), words.Number(),
                               words.Number(0), one.storey};
         if (!Furnish(one.server, HouseOf(one.server, one.Id()), placing))
             throw std::runtime_error("it doesn't fit there");
     }},
};

}  // namespace

// Returns the number of a piece with this item, or 0 for none.
uint16_t House::Find(uint16_t item) const {
    const auto found = std::ranges::find(pieces, item, [](const auto& piece) { return piece.second.ID; });
    return found == pieces.end() ? 0 : found->first;
}

// The lowest free number, so those of removed pieces are used again. 0 means that the house is
// full, which is why numbering starts at 1.
uint16_t House::FreeNumber() const {
    for (uint16_t number = 1; number <= MaxFurPerMng; ++number)
        if (!pieces.contains(number)) return number;
    return 0;
}

// Made afresh from the records at each call, so there is no plan to keep up to date. Kept pieces
// and those of other storeys don't take up room on it.
FloorPlan House::Plan(GameServer& server, int storey) const {
    FloorPlan plan(Items(server), storey == 0 ? size : 1,
                   gGameRuleFunc::IsFurNormalFloor(storey) ? posts[storey] : PostBits());
    for (const auto& [number, record] : pieces)
        if (record.IsPlaced() && record.FloorIdx == storey) plan.Add(number, record);
    return plan;
}

// Makes the house on first asking. The new one is already counted in size, so the first gets scene
// 63501 and the third 63503; this stays unique only as long as no house is erased.
House& HouseOf(GameServer& server, int32_t owner) {
    auto& houses = server.State<Houses>().byOwner;
    const auto [entry, isNew] = houses.try_emplace(owner);
    if (isNew) {
        entry->second.owner = owner;
        entry->second.scene = static_cast<uint16_t>(kFirstScene + houses.size() - 1);
    }
    return entry->second;
}

// Unlike HouseOf, this never makes a house.
House* FindHouse(GameServer& server, int32_t owner) {
    auto& houses = server.State<Houses>().byOwner;
    const auto found = houses.find(owner);
    return found == houses.end() ? nullptr : &found->second;
}

// The owner comes out of the copy by whole division, and the house is made if it didn't exist.
// Null outside.
House* HouseAround(Visitor& one) {
    return IsIndoors(one) ? &HouseOf(one.server, one.sceneCopy / kCopiesForHouse) : nullptr;
}

House* OwnHouseAround(Visitor& one) {
    House* house = HouseAround(one);
    return house && house->owner == one.Id() ? house : nullptr;
}

rdRE_Furniture* PieceAround(Visitor& one, uint16_t number) {
    House* house = HouseAround(one);
    return house && house->pieces.contains(number) ? &house->pieces.at(number) : nullptr;
}

// Null for guests as well as for unknown numbers, so one test covers both.
rdRE_Furniture* OwnPiece(Visitor& one, uint16_t number) {
    return OwnHouseAround(one) ? PieceAround(one, number) : nullptr;
}

// A kept piece, one with something on top, and one that a hook holds on to must stay. OwnPiece has
// already made sure that there is a house around.
bool MayRemove(Visitor& one, uint16_t number) {
    const rdRE_Furniture* piece = OwnPiece(one, number);
    return piece && piece->IsPlaced() &&
           !HouseAround(one)->Plan(one.server, piece->FloorIdx).CheckHaveAboveFur(*piece) &&
           !Hooks::KeepsInFurniture(one.server, *HouseAround(one), number);
}

// A closed door stops everybody but the owner.
bool EnterHouse(Visitor& guest, int32_t owner) {
    const House& house = HouseOf(guest.server, owner);
    if (house.isClosed && guest.Id() != owner) return false;
    return GoToStorey(guest, house, FloorIdx_1), true;
}

void LeaveHouse(Visitor& one) {
    const Outside outside = one.State<Outside>();
    if (IsIndoors(one)) one.MoveTo(outside.scene, outside.x, outside.y);
}

// All storeys share the scene and differ only in the copy, so comparing scenes reaches players on
// each of them.
void SendToHouse(GameServer& server, const House& house, uint8_t type, int kind, const PacketText& fields) {
    for (Visitor* one : server.Players())
        if (one->character->scene == house.scene) one->Send(type, kind, fields);
}

// Stores the record and tells the house, or returns 0 in silence when no number is free. It
// doesn't check the place; Furnish does that through Put.
uint16_t AddPiece(GameServer& server, House& house, const rdRE_Furniture& record) {
    const uint16_t number = house.FreeNumber();
    if (number) SendToHouse(server, house, 62, 1, Numbered(number, house.pieces[number] = record));
    return number;
}

uint16_t Furnish(GameServer& server, House& house, const Placing& placing) {
    rdRE_Furniture record{.ID = placing.item};
    return Put(server, house, 0, record, placing) ? AddPiece(server, house, record) : 0;
}

// The platform must be the number of an existing piece, as at() throws for others. Callers check
// this with OwnPiece.
bool AddTool(GameServer& server, House& house, uint16_t platform, uint16_t tool) {
    const uint16_t number = house.FreeNumber();
    auto& contents = house.pieces.at(platform).ContentIdxAry;
    // The search leaves out the first entry of the contents; 0 marks a free one.
    const auto place = std::find(contents.begin() + 1, contents.end(), 0);
    if (!number || house.pieces.at(platform).ID != WorkPlatformID || place == contents.end() ||
        Items(server).IsCanPutInHome(tool) != 2)
        return false;
    // Links both ways: the platform's contents get the tool's number, and the tool's VenderIdx
    // gets the platform's.
    house.pieces[*place = number] = {.ID = tool, .VenderIdx = platform};
    SendToHouse(server, house, 62, 5, PacketWriter().Write<uint16_t>(number, tool, platform));
    return true;
}

// Scraps for items above level 1 that have Spare1 set, and purple points for all others.
void GiveForRecycled(Visitor& owner, uint16_t item) {
    constexpr uint16_t kScraps = 11031;
    const COneItemData& data = Items(owner.server).GetOneItem(item);
    if (data.Level > 1 && data.Spare1)
        Give(owner, kScraps);
    else
        GivePurple(owner, data.PurplePoint);
}

void RemovePiece(GameServer& server, House& house, uint16_t number) {
    if (!house.pieces.contains(number)) return;
    // The hook runs while the record still exists, so its listeners can look the piece up. Only
    // then is it erased and the house told.
    Hooks::RemoveFurniture(server, house, number);
    house.pieces.erase(number);
    SendToHouse(server, house, 62, 2, PacketWriter().Write<uint16_t>(number));
}
