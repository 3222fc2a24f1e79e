// The back key presses the close buttons of all windows, as a finger would. What lies below a shade that
// takes taps waits until that has gone: a question is answered before the window that has asked it. The
// styles "Close" and "Shade" bring these two parts along; any other button that closes something gets
// <PressedByBackKey/> in its template.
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
    for (const auto& button : buttons)
        if (button && button->Object().IsActive()) button->onClick();  // it may go with the one before
    return !buttons.empty();
}
