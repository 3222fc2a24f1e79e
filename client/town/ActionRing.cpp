/*
 * Lays out, opens and closes one ring of buttons for whichever building is selected. Link must
 * come first: it ties the buttons to the CTownMapManager and sets up the growth that Open restarts
 * and Close runs backward. Open chooses the buttons by the state of a slot and keeps the shown
 * actions of place 0 in m_fan, which BuildingSubMenu unfolds or folds when there is more than one.
 * AfterTween hides the ring once it has shrunk to nothing.
 */
#include "client/town/ActionRing.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/Geometry.h"
#include "client/town/CTownManager.h"
#include "client/town/CTownMapManager.h"
#include "engine/draw/Screen.h"
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/Input.h"
#include "engine/widgets/Tween.h"

using namespace gTownConst;

namespace {

constexpr int kPlaces = 6;
constexpr float kRadius = 115, kSeconds = 0.2f;
constexpr Vec2 kFanOffsets[] = {{0, 90}, {-90, 0}, {0, 0}, {0, 0}};  // from the button that opens it

// Anticlockwise from the upper left.
Vec2 RingPlace(int place) {
    // Place 0, at 30 degrees, is about (-57.5, 99.6); place 1, at 90 degrees, is (-115, 0). The
    // division is between integers, so kPlaces has to divide 360.
    const float angle = g_Func::AngleToRadians(static_cast<float>(360 / kPlaces * place + 30));
    return {-kRadius * std::sin(angle), kRadius * std::cos(angle)};
}

// Lower for the low buildings.
Vec2 OffsetOf(int type) {
    static const std::pair<std::vector<int>, Vec2> kOffsets[] = {
        {{101, 102, 107, 116}, {0, -40}},
        {{103, 104, 109, 124, 147}, {0, -25}},
        {{114, 118, 119, 120, 121, 122, 140, 146}, {0, -60}},
        {{115}, {0, -30}},
        {{117}, {-50, 0}},
        {{139, 148}, {0, -15}},
    };
    // The first list with the type decides, and a type in none of them isn't shifted.
    for (const auto& [types, offset] : kOffsets)
        if (std::ranges::count(types, type)) return offset;
    return {};
}

// It slides from the first place of the ring to its own, and fades in.
void PrepareSlide(SceneObject& button, Vec2 to, bool folded) {
    const auto slide = button.GetOrAdd<TweenPosition>();
    slide->from = RingPlace(0);
    slide->to = to;
    const auto fade = button.GetOrAdd<TweenAlpha>();
    fade->from = 0;
    for (Tween* tween : std::initializer_list<Tween*>{slide.Get(), fade.Get()}) {
        tween->duration = kSeconds;
        // The same buttons serve one building after another, so a run left from the last opening
        // is stopped before the jump. Factor 0 is transparent at the first place, 1 is visible at
        // the button's own.
        tween->Stop();
        tween->JumpTo(folded ? 0 : 1);
    }
    // A folded button can't be seen but could still catch clicks meant for Sprite_SubMenu, which
    // stands at the same place.
    button.GetOrAdd<Collider>()->SetEnabled(!folded);
}

}  // namespace

void ActionRing::Link(Ref<CTownMapManager> view) {
    using View = CTownMapManager;
    const auto bind = [this](const char* name, Callback call) {
        if (const auto button = Child<Button>(name)) button->onClick.Set(std::move(call));
    };
    bind("Sprite_Rotate", Callback::To(view, &View::BuildingRotate));
    bind("Sprite_Confirm", Callback::To(view, &View::BuildingConfirm));
    bind("Sprite_Cancle", Callback::To(view, &View::BuildingCancle));
    for (const auto& [name, action] : {std::pair{"Sprite_Upgrate", &View::DoBuildingUpgrate},
                                       {"Sprite_Search", &View::DoBuildingSearch},
                                       {"Sprite_Fix", &View::DoBuildingFix},
                                       {"Sprite_Refarm", &View::BuildingRefarm},
                                       {"Sprite_Destroy", &View::BuildingDestroy}})
        bind(name, Callback::Do(view.Get(), [view, action] { view->WithSelected(action); }));
    OnClick("Sprite_SubMenu", &ActionRing::BuildingSubMenu);
    if (const auto handle = Child("Sprite_Move")) {
        const auto drags = handle->GetOrAdd<EventTrigger>();
        drags->onPress.Set(Callback::To(view, &View::OnPress));
        drags->onDragStart.Set(Callback::Do(view.Get(), [view] { view->WithSelected(&View::OnDragStart); }));
        drags->onDragEnd.Set(Callback::To(view, &View::OnDragEnd));
    }
    const auto grow = Object().GetOrAdd<TweenScale>();
    grow->from = {};
    grow->duration = kSeconds;
    grow->onFinished.Set(Callback::To(this, &ActionRing::AfterTween));
    Object().SetActive(false);
}

void ActionRing::Open(int slot) {
    const auto town = Manager<CTownManager>();
    const rOneBuilding& building = town->Building(slot);
    // A road that stands can't be turned or moved, but a new one still can.
    const bool exists = slot != CTownManager::kNewSlot, moves = !exists || building.BuildID != kRoad;
    // Answers null for a hidden or absent button, so that the erase_if below leaves only the shown
    // ones in m_fan.
    const auto show = [this](const char* name, bool shown, int place) {
        const auto button = Child(name);
        if (!button) return button;
        button->SetActive(shown);
        button->SetPosition(RingPlace(place));
        return shown ? button : nullptr;
    };
    // Upgrading needs a whole building below its top level, searching a whole one at the top, and
    // fixing one that isn't whole. These exclude each other, so with Sprite_Refarm at most two
    // remain.
    m_fan = {
        show("Sprite_Upgrate", exists && town->CanUpgrade(slot), 0),
        show("Sprite_Search",
             exists && building.IsWhole() && building.IsAtTopLevel() && town->CanSearchBuilding(slot), 0),
        show("Sprite_Fix", exists && !building.IsWhole(), 0),
        show("Sprite_Refarm", exists && building.BuildID == kField, 0),
    };
    std::erase_if(m_fan, [](const auto& button) { return !button; });
    // A single action stands open at place 0. A field that can be upgraded has two, which unfold
    // to about (-57.5, 189.6) and (-147.5, 99.6).
    const bool folded = m_fan.size() > 1;
    for (size_t i = 0; i < m_fan.size(); ++i)
        PrepareSlide(*m_fan[i], RingPlace(0) + (folded ? kFanOffsets[i] : Vec2{}), folded);
    m_fanIsOpen = false;
    show("Sprite_SubMenu", folded, 0);
    show("Sprite_Rotate", moves, 1);
    show("Sprite_Confirm", moves, 2);
    show("Sprite_Cancle", true, 3);
    show("Sprite_Move", moves, 4);
    show("Sprite_Destroy", exists, 5);

    m_offset = OffsetOf(building.BuildID);
    Object().SetActive(true);
    Get<TweenScale>()->Restart();
}

void ActionRing::Close() {
    // Only a fully open ring shrinks, and AfterTween then hides it. One still in motion vanishes
    // at once.
    if (const auto grow = Get<TweenScale>(); grow->Factor() == 1)
        grow->PlayBackward();
    else
        Object().SetActive(false);
}

bool ActionRing::IsCovered() const {
    constexpr float kHalf = 34;  // of a button
    const Rect window{0, 0, static_cast<float>(Screen::PixelWidth()),
                      static_cast<float>(Screen::PixelHeight())};
    const auto forms = QZ::FormRoot();
    const auto isCovered = [&](Vec2 place) {
        // The point goes through the parent's matrix, not the ring's own, so the answer is right
        // even while the ring is still growing.
        const Vec2 at = Object().Parent()->ToWorld().Point(Object().Position().XY() + place);
        const auto front = Input::ObjectAt(at);
        return !window.Contains(Screen::WorldToPixels(at)) || (front && forms && front->IsBelow(*forms));
    };
    // All six places count, whether their buttons are shown or not. For place 4, at (115, 0), the
    // corners have x 81 or 149 and y -34 or 34.
    for (int place = 0; place < kPlaces; ++place)
        for (const Vec2 corner : {Vec2{-kHalf, -kHalf}, {kHalf, -kHalf}, {-kHalf, kHalf}, {kHalf, kHalf}})
            if (isCovered(RingPlace(place) + corner)) return true;
    return false;
}

void ActionRing::AfterTween() { Object().SetActive(Get<TweenScale>()->Factor() > 0); }

void ActionRing::BuildingSubMenu() {
    m_fanIsOpen = !m_fanIsOpen;
    for (const auto& button : m_fan) {
        // Clicks follow the new state at once, before the slide has ended.
        button->Get<Collider>()->SetEnabled(m_fanIsOpen);
        for (const auto& tween : button->GetAllBelow<Tween>())
            m_fanIsOpen ? tween->PlayForward() : tween->PlayBackward();
    }
}
