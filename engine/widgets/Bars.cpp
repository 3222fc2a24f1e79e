/*
 * Turns a value from 0 to 1 into the look of a bar, and the pointer's place on it back into a
 * value. SetValue limits and rounds the value and then calls the virtual Show, so the derived
 * classes only replace the rounding, the reading and the drawing. PointerPlace and Between both
 * count from the side that From names, and have to agree on it, or the bar would run away from the
 * pointer.
 */
#include "engine/widgets/Bars.h"

#include "engine/input/Input.h"

static const TypeName<ProgressBar> kBar("bar");
static const TypeName<Slider> kSlider("slider");
static const TypeName<ScrollBar> kScrollBar("scrollbar");

// --- ProgressBar

void ProgressBar::Describe(Description<ProgressBar>& type) {
    type.Field("foreground", &ProgressBar::m_foreground);
    type.Field("background", &ProgressBar::m_background);
    type.Field("value", &ProgressBar::m_value);
    type.Field("change", &ProgressBar::onChange);
}

void ProgressBar::OnCreate() {
    if (!m_foreground) m_foreground = ChildWidget("Foreground");
    if (!m_background) m_background = ChildWidget("Background");
    // Without a child for it, the bar's own widget serves as the track.
    if (!m_background) m_background = Get<Widget>();
    // The value from the template gets the same limits as in SetValue, but no handler runs for it.
    m_value = Rounded(Clamp01(m_value));
    Show();
}

Ref<Widget> ProgressBar::ChildWidget(const char* name) const {
    const auto child = Object().Child(name);
    return child ? child->Get<Widget>() : nullptr;
}

void ProgressBar::SetValue(float value) {
    value = Rounded(Clamp01(value));
    // Compared after rounding, so that a drag within one step runs no handlers. They come last and
    // find the new value stored and shown.
    if (value == m_value) return;
    m_value = value;
    Show();
    onChange(m_value);
}

void ProgressBar::Show() {
    if (!m_foreground) return;
    auto* sprite = dynamic_cast<Sprite*>(m_foreground.Get());
    if (sprite && sprite->Kind() == SpriteKind::Filled) return sprite->SetFill(m_value);
    const Vec3 scale = m_foreground->Object().Scale();
    // The value replaces the x scale, so the widget's unscaled width is what 1 looks like.
    m_foreground->Object().SetScale({m_value, scale.y, scale.z});
}

// --- Slider

void Slider::Describe(Description<Slider>& type) {
    type.Base<ProgressBar>();
    type.Field("thumb", &Slider::m_thumb);
    type.Field("from", &Slider::m_from);
    type.Field("steps", &Slider::m_steps);
}

void Slider::OnCreate() {
    // Has to come before the base, whose OnCreate ends in the virtual Show, which places the
    // thumb.
    if (!m_thumb) m_thumb = ChildWidget("Thumb");
    ProgressBar::OnCreate();
}

float Slider::Rounded(float value) const {
    // The steps count both ends: 5 of them allow 0, 0.25, 0.5, 0.75 and 1, so 0.6 becomes 2.4,
    // then 2, then 0.5. Below 2 there would be nothing to divide by.
    return m_steps > 1 ? std::round(value * static_cast<float>(m_steps - 1)) / static_cast<float>(m_steps - 1)
                       : value;
}

BarFrom Slider::From() const {
    if (m_from != BarFrom::Automatic) return m_from;
    // A square background, or none, counts as lying.
    return m_background && m_background->Height() > m_background->Width() ? Upright() : BarFrom::Left;
}

float Slider::PointerPlace() const {
    if (!m_background) return m_value;
    const Rect track = m_background->LocalRect();
    const Vec2 point = m_background->Object().FromWorld(Input::PointerWorld());
    // Shares of the track: from -100 to 100, a point at 50 gives 0.75, or 0.25 when the value
    // grows from the right. Points beyond the ends are clamped.
    const float x = (point.x - track.left) / track.Width(), y = (point.y - track.bottom) / track.Height();
    switch (From()) {
        case BarFrom::Right:
            return Clamp01(1 - x);
        case BarFrom::Bottom:
            return Clamp01(y);
        case BarFrom::Top:
            return Clamp01(1 - y);
        default:
            return Clamp01(x);
    }
}

// Needs a background, which both Show methods check first. From the right or the top, last gives
// the lower edge: on a track from -100 to 100, 0 to 0.25 from the right is 50 to 100.
Rect Slider::Between(float first, float last) const {
    Rect part = m_background->LocalRect();
    const float width = part.Width(), height = part.Height();
    switch (From()) {
        case BarFrom::Right:
            return {part.right - width * last, part.bottom, part.right - width * first, part.top};
        case BarFrom::Bottom:
            return {part.left, part.bottom + height * first, part.right, part.bottom + height * last};
        case BarFrom::Top:
            return {part.left, part.top - height * last, part.right, part.top - height * first};
        default:
            return {part.left + width * first, part.bottom, part.left + width * last, part.top};
    }
}

void Slider::Show() {
    ProgressBar::Show();
    if (!m_thumb || !m_background) return;
    const auto parent = m_thumb->Object().Parent();
    // A part without length, whose centre is the spot for the thumb. It goes through the world
    // because the thumb may hang under another parent than the background.
    const Vec2 world = m_background->Object().ToWorld().Point(Between(m_value, m_value).Center());
    const Vec2 place = parent ? parent->FromWorld(world) : world;
    const bool isUpright = From() == BarFrom::Bottom || From() == BarFrom::Top;
    // Only the coordinate along the track changes; the thumb keeps its place across it.
    Vec3 position = m_thumb->Object().Position();
    (isUpright ? position.y : position.x) = isUpright ? place.y : place.x;
    m_thumb->Object().SetPosition(position);
}

// --- ScrollBar

void ScrollBar::Describe(Description<ScrollBar>& type) {
    type.Base<Slider>();
    type.Field("bar-size", &ScrollBar::m_barSize);
}

// The value stays as it is, so no handlers run.
void ScrollBar::SetBarSize(float size) {
    size = Clamp01(size);
    if (size == m_barSize) return;
    m_barSize = size;
    Show();
}

float ScrollBar::ValueAt(float place) const {
    // Puts the middle of the bar under the pointer: at a size of 0.2, place 0.5 gives 0.4 / 0.8 =
    // 0.5, and place 0.1 gives 0. What falls outside 0 to 1 is clamped by SetValue. A bar as long
    // as the track can't move and keeps its value.
    return m_barSize < 1 ? (place - m_barSize / 2) / (1 - m_barSize) : m_value;
}

// Doesn't call the base: the foreground itself is resized and moved, with no fill, x scale or
// thumb.
void ScrollBar::Show() {
    if (!m_foreground || !m_background) return;
    // Only the rest of the track is left to travel: at size 0.2 and value 1 the bar covers 0.8 to
    // 1.
    const float first = m_value * (1 - m_barSize);
    const Rect part = Between(first, first + m_barSize);
    SceneObject& object = m_foreground->Object();
    const auto parent = object.Parent();
    const Transform toParent =
        m_background->Object().ToWorld().Then(parent ? parent->ToWorld().Inverse() : Transform());
    const Rect place = Around(toParent, part);
    m_foreground->SetSize(RoundEven(place.Width()), RoundEven(place.Height()));
    object.SetPosition({place.Center() - m_foreground->LocalRect().Center(), object.Position().z});
}
