// Getting about in tours. Places are written as the server has them, with y downwards: "1010,1020".
//
//   tap map:X,Y        the ground there, which has to be on the screen
//   tap minimap:X,Y    the same place on the mini map
//   tap bagged:ITEM    that item in the open bag
//   walk X,Y           sets off to any place, and waits until the player stands or the scene changes
//   until at X,Y       stands there, give or take two blocks
//   until scene N      has arrived in that scene
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/map/CMap.h"
#include "client/map/CUI_MiniMapForm.h"
#include "engine/app/Driver.h"
#include "engine/app/Target.h"

namespace {

constexpr float kNear = 40;
constexpr int kLongestWalk = 90 * 60;  // frames

Vec2 PlaceOf(std::string_view text) {
    const Vec2 point = detail::ReadPoint(text).XY();
    return {point.x, -point.y};
}

Ref<CMap> Map() {
    if (!CMap::Current() || !QZ::IsInGame() || Manager<GameRoot>()->IsChangingPlayerScene())
        throw std::runtime_error("the player is on no map");
    return CMap::Current();
}

Vec2 OnMap(std::string_view place) {
    return Target::PixelOf(Map()->Object().ToWorld().Point(PlaceOf(place)));
}

Vec2 OnMiniMap(std::string_view place) {
    const auto picture = Target::FindShown("Form_MiniMap/MiniMap");
    return Target::PixelOf(picture->ToWorld().Point(Form<CUI_MiniMapForm>()->PointOf(PlaceOf(place))));
}

void Walk(Driver& driver, const Driver::Words& words) {
    const auto map = Map();
    map->UseAStarSearchPath(PlaceOf(words[0]));
    if (!map->IsWalking()) throw std::runtime_error("there is no way");
    for (int i = 0; map && map->IsWalking(); ++i) {
        if (i == kLongestWalk) throw std::runtime_error("the walk doesn't end");
        driver.Frame();
    }
}

void At(const Driver::Words& words) {
    const bool walks = Map()->IsWalking();
    const Vec2 place = QZ::InGamePlayer()->LocalPos();
    if (walks || (place - PlaceOf(words[0])).Length() > kNear)
        throw std::runtime_error(
            fmt::format("the player {} at {:.0f},{:.0f}", walks ? "walks" : "stands", place.x, -place.y));
}

void Scene(const Driver::Words& words) {
    Map();
    const std::string scene = std::to_string(QZ::InGamePlayer()->SceneNum());
    if (scene != words[0]) throw std::runtime_error("the player is in scene " + scene);
}

Vec2 InBag(std::string_view item) {
    const int slot = QZ::InGamePlayer()->FindItem(static_cast<uint16_t>(detail::ReadNumber(item)), 0);
    if (slot == 0) throw std::runtime_error("the bag doesn't hold it");
    return Target::Place(fmt::format("Form_Equipment/Items/{}", slot));
}

const Driver::Steps kSteps{{"walk", 1, 1, Walk}};
const Driver::Conditions kConditions{{"at", 1, At}, {"scene", 1, Scene}};
const Target::Places kPlaces{{"map", OnMap}, {"minimap", OnMiniMap}, {"bagged", InBag}};

}  // namespace
