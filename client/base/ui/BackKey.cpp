// The back key presses the close buttons of all windows, as a finger would. What lies below a shade that
// takes taps waits until that has gone: a question is answered before the window that has asked it. So does a
// window while something within it can be closed. The styles "Close" and "Shade" bring these two parts along;
// any other button that closes something gets <PressedByBackKey/> in its template.
#include <algorithm>
#include <ranges>
#include <vector>

#include "client/base/ui/UIHandle.h"
#include "engine/draw/DrawOrder.h"
#include "engine/input/Collider.h"
#include "engine/input/Input.h"
#include "engine/widgets/Button.h"

namespace {

// In the order in which they came into sight.
std::vector<Ref<Component>> g_inSight;

Ref<SceneObject> WindowOf(const Ref<Button>& button) { return button->Object().Parent(); }

bool ClosesMoreThan(const Ref<Button>& button, const Ref<Button>& other) {
    auto above = WindowOf(other);
    while (above && above->Parent() != WindowOf(button)) above = above->Parent();
    return static_cast<bool>(above);
}

class SeenByBackKey : public Component {
    void OnEnable() override { g_inSight.push_back(this); }
    void OnDisable() override {
        std::erase_if(g_inSight, [this](const auto& one) { return !one || one == this; });
    }
};

}  // namespace

class PressedByBackKey final : public SeenByBackKey {};
class StopsBackKey final : public SeenByBackKey {};

static const TypeName<PressedByBackKey> kPressed;
static const TypeName<StopsBackKey> kStops;

bool UIHandle::HasCloseOneAppearForm() {
    std::vector<Ref<Button>> buttons;
    std::vector<Ref<Component>> parts = g_inSight;
    std::erase_if(parts, [](const auto& part) { return !part; });
    std::ranges::stable_sort(parts, {}, [](const auto& part) { return DrawOrder::Of(part->Object()); });
    for (const auto& part : parts | std::views::reverse) {
        const auto button = part->Get<Button>();
        if (button && button->IsEnabled()) buttons.push_back(button);
        if (const auto shade = button ? nullptr : part->Get<Collider>(); shade && shade->Enabled()) break;
    }
    if (!buttons.empty()) Input::Select(nullptr);  // what is being typed isn't lost
    const auto isInnermost = [&](const auto& button) {
        return std::ranges::none_of(buttons,
                                    [&](const auto& other) { return ClosesMoreThan(button, other); });
    };
    std::vector<Ref<Button>> innermost;
    std::ranges::copy_if(buttons, std::back_inserter(innermost), isInnermost);
    for (const auto& button : innermost)
        if (button && button->Object().IsActive()) button->onClick();  // it may go with the one before
    return !buttons.empty();
}
