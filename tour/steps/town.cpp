// The player's own town in tours.
//
//   tap cell:X,Y       that cell, or what stands in front of it; it has to be on the screen
//   look X,Y           brings the cell to the middle of the screen
//   carry X,Y          drags what is lifted there, by the handle of its ring
//   expect same-town   the client has the buildings that the server has
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/map/CMap.h"
#include "client/town/CTownMapManager.h"
#include "client/town/TownBuilding.h"
#include "engine/app/Driver.h"
#include "engine/app/Target.h"
#include "engine/input/Input.h"
#include "sample/server/town/OwnTown.h"
#include "tour/program/Playthrough.h"

namespace {

constexpr Vec2 kToFloor{0, -70};

Vec2 PositionOf(std::string_view cell) {
    return TownBuilding::PositionOf(TPoint::Round(detail::ReadPoint(cell).XY()));
}

CTownMapManager& View() {
    if (!CTownMapManager::Instance()) throw std::runtime_error("the player isn't in the town");
    return *CTownMapManager::Instance();
}

Vec2 PixelOf(Vec2 position) { return Target::PixelOf(View().Object().ToWorld().Point(position)); }
Vec2 OnCell(std::string_view cell) { return PixelOf(PositionOf(cell) + kToFloor); }

void Look(Driver& driver, const Driver::Words& words) {
    View();
    CMap::Current()->RoleAction()->Object().SetPosition(PositionOf(words[0]));
    driver.Frame();
}

void Carry(Driver& driver, const Driver::Words& words) {
    for (int i = 0; i < 15; ++i) driver.Frame();  // the ring opens
    const Vec2 handle = Target::PlaceToPress("Ring/Sprite_Move");
    const Vec2 way = PixelOf(PositionOf(words[0])) - PixelOf(TownBuilding::PositionOf(View().LiftedCell()));
    const auto feed = [&](Input::Phase phase, Vec2 pixel) {
        Input::FeedPointer(0, phase, pixel);
        driver.Frame();
    };
    feed(Input::Phase::Began, handle);
    feed(Input::Phase::Moved, handle + way);
    feed(Input::Phase::Ended, handle + way);
}

void SameTown(const Driver::Words&) {
    OwnTown town(Playthrough::Current().Me());
    for (int slot = 1; slot < CTownManager::kFirstRuin; ++slot) {
        const rOneBuilding& mine = Manager<CTownManager>()->Building(slot);
        const OwnTown::Building his = town.Find(slot) ? *town.Find(slot) : OwnTown::Building{.level = 0};
        if (std::tie(mine.BuildID, mine.Place, mine.BuildLV, mine.BuildHp, mine.Extract) !=
            std::tie(his.type, his.place, his.level, his.hp, his.sowings))
            throw std::runtime_error(fmt::format("slot {} differs", slot));
    }
}

const Driver::Steps kSteps{{"look", 1, 1, Look}, {"carry", 1, 1, Carry}};
const Driver::Conditions kConditions{{"same-town", 0, SameTown}};
const Target::Places kPlaces{{"cell", OnCell}};

}  // namespace
