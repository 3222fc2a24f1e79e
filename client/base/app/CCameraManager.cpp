#include "client/base/app/CCameraManager.h"

#include "client/base/app/QZ.h"
#include "engine/draw/Screen.h"

namespace {

constexpr float fSpace = 10;  // around what is in sight

// The middle of the screen along one axis, with the map from `low` to `high`. Of a map that is smaller than
// the screen, the `low` edge is in sight.
float Follow(float figure, float half, float low, float high) {
    return std::max(std::min(figure, high - half), low + half);
}

}  // namespace

void CCameraManager::AdjCamera(const SceneObject& figure, const Rect& ground) {
    const auto camera = QZ::CameraObj();
    const auto map = figure.Parent();
    if (!camera || !map) return;
    const Vec2 screen{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    const Vec2 half = screen / 2 / map->Scale().x;  // more is seen of a map that is shown smaller
    const Vec2 at{Follow(figure.Position().x, half.x, ground.left, ground.right),
                  Follow(figure.Position().y, half.y, ground.bottom, ground.top)};
    const Vec2 world = map->ToWorld().Point(at);
    camera->SetWorldPosition(world);
    const Vec2 sight = half + Vec2{fSpace, fSpace};
    QZ::SetMainCamRC({at.x - sight.x, at.y - sight.y, at.x + sight.x, at.y + sight.y});
    if (const auto forms = QZ::FormRoot()) forms->SetWorldPosition(world);
}
