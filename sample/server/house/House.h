#pragma once
// Houses: everybody has one, at first a small and empty one. See docs/houses.md.
#include <map>

#include "client/base/rules/FloorPlan.h"
#include "client/base/types/PacketText.h"
#include "client/base/types/rdRE_Furniture.h"
#include "sample/server/Hooks.h"
#include "sample/server/States.h"

struct House : States {
    int32_t owner = 0;
    uint16_t scene = 0;
    uint8_t size = 1;  // 1 to 3
    uint16_t floor = gFurConst::DefaultSrickId, wall = gFurConst::DefaultWallpaperId;
    bool isClosed = false;                      // to visitors
    std::map<uint16_t, rdRE_Furniture> pieces;  // by their numbers, 1 to 130
    std::array<PostBits, 2> posts;

    uint16_t Find(uint16_t item) const;  // the number of such a piece, 0 for none
    uint16_t FreeNumber() const;
    FloorPlan Plan(GameServer& server, int storey) const;
};

House& HouseOf(GameServer& server, int32_t owner);
House* FindHouse(GameServer& server, int32_t owner);  // null where HouseOf has made none yet
House* HouseAround(Visitor& one);                     // null outdoors
House* OwnHouseAround(Visitor& one);                  // also null in that of another
// A piece of the house around, or of the own one; null when there is none of that number.
rdRE_Furniture* PieceAround(Visitor& one, uint16_t number);
rdRE_Furniture* OwnPiece(Visitor& one, uint16_t number);

bool EnterHouse(Visitor& guest, int32_t owner);  // false when it is closed to him
void LeaveHouse(Visitor& one);                   // to where he came from
void SendToHouse(GameServer& server, const House& house, uint8_t type, int kind,
                 const PacketText& fields = {});

struct Placing {
    uint16_t item;
    int column, row, direction = 0, storey = 0;
};
// Puts a piece up and tells those who are there. Its number, or 0 where it doesn't fit.
uint16_t Furnish(GameServer& server, House& house, const Placing& placing);
uint16_t AddPiece(GameServer& server, House& house, const rdRE_Furniture& record);  // as it is
bool AddTool(GameServer& server, House& house, uint16_t platform, uint16_t tool);
bool MayRemove(Visitor& owner, uint16_t number);  // nothing stands on it or lies in it, nor does he use it
void RemovePiece(GameServer& server, House& house, uint16_t number);
void GiveForRecycled(Visitor& owner, uint16_t item);  // what the client's question has promised

inline constexpr const char* kNeighbour = "雲舒";  // the resident whose house is furnished for visits

namespace Hooks {
// The guest's client has the furniture of the house that it enters, also after the stairs: time for the rest.
inline constinit Hook<void(Visitor& guest, House&)> ShowHouse;
// True from who keeps something in that piece, which then is neither gathered, used up nor thrown away.
inline constinit Hook<bool(GameServer&, House&, uint16_t number)> KeepsInFurniture;
// The owner packs that piece up: what lies in it goes into his bag while there is room.
inline constinit Hook<void(Visitor& owner, uint16_t number)> ClearFurniture;
// The piece goes, for whatever reason.
inline constinit Hook<void(GameServer&, House&, uint16_t number)> RemoveFurniture;
inline constinit Hook<void(GameServer&, House&)> FurnishRich, FurnishNeighbour;
// An order burns gas of the two cans; true when they had as much.
inline constinit Hook<bool(Visitor& owner, int ofSmallCan, int ofBigCan)> TakeGas;
// The owner has chosen a look for his camp, with a tool of that kind; false when it has that one already.
inline constinit Hook<bool(Visitor& owner, uint8_t style, uint8_t toolKind)> RestyleCamp;
}  // namespace Hooks
