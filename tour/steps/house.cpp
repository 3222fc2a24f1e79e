// Houses in tours. A cell is written "column,row".
//
//   floor:36,45                   a place: the floor there
//   piece:ITEM                    a place: the first such furniture of this storey
//   own:ITEM                      a place: that item on the page of the own furniture
//   until stands ITEM 36,45,1     such furniture is shown on that cell and level
//   until storey N
//   until player-is seated|bathing|making|idle
//   until beside-is seated|bathing|idle          the same of the one other player in the scene
//   expect passes-furniture       player and pet are drawn before and behind every piece, on all its sides
//   expect same-house             the client's furniture, patterns and posts are those of the server
#include "sample/server/house/House.h"

#include <fmt/format.h>

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/house/CHouseManager.h"
#include "client/house/CPillarManage.h"
#include "client/house/CUtensilManage.h"
#include "client/house/TGdUtensil.h"
#include "client/items/forms/CTCY_EquipImage.h"
#include "engine/app/Driver.h"
#include "engine/app/Target.h"
#include "engine/input/Collider.h"
#include "sample/server/GameServer.h"
#include "tour/program/Playthrough.h"

namespace {

// Compares the house as the client shows it with what a tour expects or the server keeps. A
// condition holds by returning and fails by throwing, with the actual state in many of the
// messages; a place returns the pixel to press. House lookups go through Shown, which throws
// unless the player is in the game and a house exists, so the code after it can use the house
// without a null check.
CHouseManager& Shown() {
    if (!CHouseManager::Instance() || !QZ::IsInGame()) throw std::runtime_error("the player is in no house");
    return *CHouseManager::Instance();
}

// Walks the furniture slots from 1 to kMost inclusive, so the result is in slot order. The item is
// compared as text, so "0123" never finds item 123. The list that comes back is never empty, which
// is why OnPiece may take its front.
std::vector<Ref<TGdUtensil>> PiecesOf(std::string_view item) {
    std::vector<Ref<TGdUtensil>> pieces;
    for (int i = 1; i <= CUtensilManage::kMost; ++i)
        if (const auto piece = Shown().Utensil(i); piece && std::to_string(piece->ID) == item)
            pieces.push_back(piece);
    if (pieces.empty()) throw std::runtime_error("there is no such furniture");
    return pieces;
}

// The cell goes through three spaces: "36,45" is rounded to a whole cell, CellToPlace turns that
// into a place within the house, and the house object's transform carries it to the world before
// it becomes a pixel.
Vec2 OnCell(std::string_view cell) {
    return Target::PixelOf(
        Shown().Object().ToWorld().Point(CellToPlace(TPoint::Round(detail::ReadPoint(cell).XY()))));
}

// Aims at the middle of the collider, not at the origin of the object. With several pieces of the
// same item, the one in the lowest slot is taken.
Vec2 OnPiece(std::string_view item) {
    const auto piece = PiecesOf(item).front();
    return Target::PixelOf(piece->Object().ToWorld().Point(piece->Get<Collider>()->Center()));
}

Vec2 OnOwnPage(std::string_view item) {
    for (const auto& cell : Target::FindShown("Form_OwnFur")->GetAllBelow<CTCY_EquipImage>())
        if (std::to_string(cell->ID()) == item) return Target::PixelOf(cell->Object().WorldPosition().XY());
    throw std::runtime_error("the page doesn't show it");
}

// One piece on the wanted spot is enough, wherever the others stand. The spot is compared as text
// with column, row and level, so it has to be written just so: "36,45,1", without spaces or
// leading zeros.
void Stands(const Driver::Words& words) {
    std::string places;
    for (const auto& piece : PiecesOf(words[0])) {
        const std::string place = fmt::format("{},{},{}", piece->rdFur.X, piece->rdFur.Y, piece->rdFur.Z);
        if (place == words[1]) return;
        places += " " + place;
    }
    // Each entry brings its own leading space, hence none after "at": "it stands at 36,45,1
    // 40,45,1".
    throw std::runtime_error("it stands at" + places);
}

// The right number alone doesn't do: as long as the house isn't current, the condition fails
// whatever NowFloorIdx says.
void Storey(const Driver::Words& words) {
    if (!Shown().IsCurrent() || std::to_string(QZ::InGamePlayer()->NowFloorIdx) != words[0])
        throw std::runtime_error("another storey is shown");
}

// The first case that fits wins, so making hides bathing, and bathing hides sitting. A seat index
// other than 0 means seated whatever the pose; the pose without an index gives a state of its own,
// which passes neither for seated nor for idle.
void Is(const CBasePlayer& me, bool makes, const Driver::Words& words) {
    const std::string state = makes                                                 ? "making"
                              : me.isDoBathinHome || me.Pose_Kind() == E_Pose::Bath ? "bathing"
                              : me.mSitHomeIdx                                      ? "seated"
                              : me.Pose_Kind() == E_Pose::Sit                       ? "sitting on nothing"
                                                                                    : "idle";
    if (state != words[0]) throw std::runtime_error("the player is " + state);
}

void PlayerIs(const Driver::Words& words) {
    Is(*QZ::InGamePlayer(), QZ::InGamePlayer()->MakingThingIdx, words);
}

// Needs exactly one other player, since with none or two it would be unclear who is meant. Making
// isn't looked at here, so such a player is judged by bath, seat and pose alone.
void BesideIs(const Driver::Words& words) {
    const auto others = Manager<CHumManage>()->PlayersInScene();
    if (others.size() != 1) throw std::runtime_error(fmt::format("{} others are here", others.size()));
    Is(*others.front(), false, words);
}

// Puts the figure on each free neighbour of the footprint and compares depths. For a piece on the
// single cell 10,10, the figure must have the greater depth at 11,10 and 10,11, and must not have
// it at 9,10 and 10,9. The figure is left on the last cell tried; the caller puts it back.
void Passes(CBaseRoleAction& figure, const TGdUtensil& piece) {
    const rdRE_Furniture& record = piece.rdFur;
    const auto cells = Shown().Plan().Footprint(piece.ID, {record.X, record.Y}, record.Direction);
    for (const TPoint cell : cells)
        for (const TPoint step : {TPoint{1, 0}, {0, 1}, {-1, 0}, {0, -1}}) {
            const TPoint beside{cell.x + step.x, cell.y + step.y};
            // Neighbours inside the piece are no sides of it. Two cells in a row have eight
            // neighbours, of which two are skipped and six tried.
            if (std::ranges::count(cells, beside)) continue;
            figure.JumpTo(CellToPlace(beside));
            // No frame passes between the jump and the comparison, so the late work of a frame is
            // done by hand before the depth is read.
            static_cast<Component&>(figure).OnLateFrame();
            if ((figure.CurrDepth() > piece.Depth()) != (step.x + step.y > 0))
                throw std::runtime_error(fmt::format("{} at {},{} is on the wrong side of item {}",
                                                     figure.Object().Name(), beside.x, beside.y, piece.ID));
        }
}

void PassesFurniture(const Driver::Words&) {
    const Cplayer& me = *QZ::InGamePlayer();
    if (!me.m_cGoFightNpc) throw std::runtime_error("no pet is out");
    for (const auto& figure :
         std::array<Ref<CBaseRoleAction>, 2>{me.Role(), me.m_cGoFightNpc->CurrentShowObj()}) {
        const Vec2 stood = figure->GetPosition();
        // Only pieces on level 1 that are no carpets are tried, for the player first and then for
        // the pet.
        for (int i = 1; i <= CUtensilManage::kMost; ++i)
            if (const auto piece = Shown().Utensil(i);
                piece && piece->rdFur.Z == 1 && !DataMgrs::ItemData->IsCarpet(piece->ID))
                Passes(*figure, *piece);
        figure->JumpTo(stood);
    }
}

void SameHouse(const Driver::Words&) {
    const House* house = HouseAround(Playthrough::Current().Me());
    const auto model = Manager<CUtensilManage>();
    if (!house || house->floor != model->wFloorID || house->wall != model->wWallID)
        throw std::runtime_error("the patterns differ");
    for (int storey = 0; storey < 2; ++storey)
        if (house->posts[storey] != Manager<CPillarManage>()->Posts(storey))
            throw std::runtime_error("the posts differ");
    // Every slot is compared, also those that the server doesn't have: an empty record stands in
    // for them, so the client's record must be empty, too.
    for (uint16_t i = 1; i <= CUtensilManage::kMost; ++i) {
        const rdRE_Furniture theirs = house->pieces.contains(i) ? house->pieces.at(i) : rdRE_Furniture{};
        const auto piece = Shown().Utensil(i);
        // Records must agree for both storeys, but a piece may exist as an object only on the
        // storey shown. With the player on storey 0, a piece placed on storey 1 needs an equal
        // record and no object.
        const bool isHere = theirs.IsPlaced() && theirs.FloorIdx == QZ::InGamePlayer()->NowFloorIdx;
        if (theirs != model->Furniture(i) || isHere != static_cast<bool>(piece) ||
            (piece && piece->Place() != CellToPlace({theirs.X, theirs.Y})))
            throw std::runtime_error(fmt::format("furniture {} differs", i));
    }
}

// The number is how many words the condition takes. The functions index their words unchecked, so
// it has to cover the highest index used: Stands reads words[1] and needs 2.
const Driver::Conditions kConditions{{"stands", 2, Stands},
                                     {"storey", 1, Storey},
                                     {"player-is", 1, PlayerIs},
                                     {"beside-is", 1, BesideIs},
                                     {"passes-furniture", 0, PassesFurniture},
                                     {"same-house", 0, SameHouse}};
const Target::Places kPlaces{{"floor", OnCell}, {"piece", OnPiece}, {"own", OnOwnPage}};

}  // namespace
