/*
 * Places a widget in its parent's coordinates, on enabling and again every late frame. Update
 * brings the rectangle of the target, or of the screen, into the parent's space, scales the widget
 * up if it has to cover that rectangle, and then fits each axis on its own. The scale comes first
 * because the fit starts from the scaled rectangle and divides by the scale to get the new size.
 */
#include "engine/widgets/Anchor.h"

#include <algorithm>

#include "engine/draw/Screen.h"
#include "engine/draw/Stage.h"

static const TypeName<Anchor> kName;

void ReadValueOf(std::string_view text, const ValueSource&, const std::function<void(Anchor::Side)>& set) {
    // A side that is read counts as used whatever its numbers are, even 0,0.
    const Vec3 numbers = detail::ReadPoint(text);
    set({numbers.x, RoundEven(numbers.y), true});
}

std::string WriteValueOf(const Anchor::Side& side) {
    return side.used ? fmt::format("{},{}", side.at, side.offset) : std::string();
}

void Anchor::Describe(Description<Anchor>& type) {
    type.Field("left", &Anchor::left);
    type.Field("right", &Anchor::right);
    type.Field("bottom", &Anchor::bottom);
    type.Field("top", &Anchor::top);
    type.Field("target", &Anchor::target);
    type.Field("covers", &Anchor::covers);
}

void Anchor::OnEnable() { Update(); }
void Anchor::OnLateFrame() { Update(); }

void Anchor::Update() {
    const auto widget = Get<Widget>();
    const auto parent = Object().Parent();
    if (!widget || !parent) return;
    Rect edges;
    if (target) {
        edges = Around(target->Object().ToWorld().Then(parent->ToWorld().Inverse()), target->LocalRect());
    } else {
        const auto stage = Object().GetAbove<Stage>();
        const float x = static_cast<float>(Screen::Width()) / 2, y = static_cast<float>(Screen::Height()) / 2;
        const Transform toWorld = stage ? stage->Object().ToWorld() : Transform();
        edges = Around(toWorld.Then(parent->ToWorld().Inverse()), {-x, -y, x, y});
    }

    if (covers && widget->Width() > 0 && widget->Height() > 0) {
        // The larger ratio covers both axes, and the 1 keeps the widget from shrinking: a target
        // of 300 by 100 over a widget of 200 by 100 gives 1.5.
        const float scale = std::max({1.0f, edges.Width() / static_cast<float>(widget->Width()),
                                      edges.Height() / static_cast<float>(widget->Height())});
        Object().SetScale({scale, scale, 1});
    }

    // Along one axis: from the sides that are used, or else from the present place and size.
    const auto fit = [](const Side& first, const Side& last, float from, float to, float& low, float& high) {
        const auto place = [&](const Side& side) {
            // With from -400, to 400, at 1 and offset -10 the edge lies at 390.
            return from + (to - from) * side.at + static_cast<float>(side.offset);
        };
        // Measured before either edge moves, so that a single used side takes the other along:
        // from 0 to 100 with only the last side placed, at 390, low becomes 290.
        const float size = high - low;
        if (first.used) low = place(first);
        if (last.used) high = place(last);
        if (first.used && !last.used) high = low + size;
        if (last.used && !first.used) low = high - size;
        // Sides that cross leave a size of zero, not a negative one.
        if (high < low) high = low;
    };
    const Vec3 position = Object().Position(), scale = Object().Scale();
    const Transform toParent{scale.x, 0, 0, scale.y, position.x, position.y};
    Rect place = Around(toParent, widget->LocalRect());
    fit(left, right, edges.left, edges.right, place.left, place.right);
    fit(bottom, top, edges.bottom, edges.top, place.bottom, place.top);
    // Only two used sides set a size. It counts in the widget's own units: 780 in the parent at a
    // scale of 2 or -2 gives 390.
    if (left.used && right.used && scale.x != 0)
        widget->SetWidth(RoundEven(place.Width() / std::abs(scale.x)));
    if (bottom.used && top.used && scale.y != 0)
        widget->SetHeight(RoundEven(place.Height() / std::abs(scale.y)));
    // Read after the size is set, as that changes the rectangle. The centre lies at position +
    // inOwn * scale, which is solved here for the position.
    const Vec2 inOwn = widget->LocalRect().Center();
    Object().SetPosition(
        {place.Center().x - inOwn.x * scale.x, place.Center().y - inOwn.y * scale.y, position.z});
}
