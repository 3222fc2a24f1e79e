/*
 * Keeps the pictures and tints for the four looks of a button and puts those of the present look
 * on a sprite. Once the button is created, the setters go through Apply, which first reads the
 * normal picture and tint back from the sprite, then makes the change and shows the result. Before
 * that they only store, and OnCreate takes from the sprite whatever normal picture or tint was not
 * set.
 */
#include "engine/widgets/Button.h"

#include <utility>

static const TypeName<Button> kName("button");

std::string Button::clickSound;
void (*Button::playSound)(const std::string& name) = nullptr;

void Button::Describe(Description<Button>& type) {
    type.Field("click", &Button::onClick);
    type.Field("target", &Button::m_target);
    type.Field("reacts", &Button::m_reacts);
    type.Field("normal", &Button::NormalPicture, &Button::SetNormalPicture);
    type.Field("hover", &Button::HoverPicture, &Button::SetHoverPicture);
    type.Field("pressed", &Button::PressedPicture, &Button::SetPressedPicture);
    type.Field("disabled", &Button::DisabledPicture, &Button::SetDisabledPicture);
    type.Field("normal-tint", &Button::NormalTint, &Button::SetNormalTint);
    type.Field("hover-tint", &Button::HoverTint, &Button::SetHoverTint);
    type.Field("pressed-tint", &Button::PressedTint, &Button::SetPressedTint);
    type.Field("disabled-tint", &Button::DisabledTint, &Button::SetDisabledTint);
    type.Field("enabled", &Button::IsEnabled, &Button::SetUsable);
    type.Field("repeats", &Button::repeats);
    type.Field("tag", &Button::tag);
}

void Button::OnCreate() {
    // Both are read before m_created is set, since until then the getters go by what has been set,
    // and afterwards by the look.
    m_normal = NormalPicture();
    m_normalTint = NormalTint();
    m_created = true;
    m_look = m_usable ? Look::Normal : Look::Disabled;
    Show();
}

const std::string& Button::PictureOf(Look look) const {
    // Static because a reference to it is returned.
    static const std::string none;
    switch (look) {
        case Look::Hover:
            return m_hover;
        case Look::Pressed:
            return m_pressed;
        case Look::Disabled:
            return m_disabled;
        default:
            return none;
    }
}

Color Button::TintOf(Look look) const {
    switch (look) {
        case Look::Hover:
            return m_hoverTint;
        case Look::Pressed:
            return PressedTint();
        case Look::Disabled:
            return DisabledTint();
        default:
            return {};
    }
}

// While the sprite shows the normal picture or tint, it is the one that knows: code may change it there. A
// new copy of a pressed button still shows the pressed ones.
std::string Button::NormalPicture() const {
    // Under a look with a picture of its own, the sprite's picture would be mistaken for the
    // normal one, so the stored name counts then.
    const bool isShown = m_created ? PictureOf(m_look).empty() : m_normal.empty();
    const auto target = Target();
    return isShown && target ? target->Picture() : m_normal;
}

Color Button::NormalTint() const {
    const bool isShown = m_created ? TintOf(m_look) == Color() : !m_normalTint;
    const auto target = Target();
    return isShown && target ? target->GetColor() : m_normalTint.value_or(Color());
}

void Button::Show() {
    const auto target = Target();
    if (!target) return;
    const std::string& own = PictureOf(m_look);
    target->SetPicture(own.empty() ? m_normal : own);
    // m_normalTint has a value here, since OnCreate and Apply fill it before they call Show;
    // another caller would have to do so too. A normal tint of 0.5 under the default pressed tint
    // of 0.8 shows as 0.4.
    target->SetColor(*m_normalTint * TintOf(m_look));
}

template <class Change>
void Button::Apply(Change change) {
    if (!m_created) return change();
    // Has to happen while the old look still stands. When a press brings a picture of its own, the
    // sprite's present one is saved here before Show replaces it.
    m_normal = NormalPicture();
    m_normalTint = NormalTint();
    change();
    Show();
}

void Button::SetLook(Look look) {
    // While the button is disabled, a look asked for by the pointer has no effect.
    Apply([&] { m_look = m_usable ? look : Look::Disabled; });
}

void Button::SetUsable(bool usable) {
    if (usable == m_usable) return;
    // Has to be set before SetLook, which turns Normal into Disabled by it.
    m_usable = usable;
    SetLook(Look::Normal);
}

Ref<Sprite> Button::Target() const {
    // Without a set target the sprite is looked up anew on each call. With m_reacts off the result
    // is empty, and Show does nothing.
    if (m_target || !m_reacts) return m_target;
    return Object().GetBelow<Sprite>();
}

void Button::SetTarget(Ref<Sprite> target) {
    // Comes first, so that the old sprite is put back to the look at rest. The new one isn't
    // painted here: the next Apply takes its picture and tint for the normal ones, unless the look
    // has its own.
    SetLook(Look::Normal);
    m_target = target;
    m_reacts = static_cast<bool>(target);
}

void Button::SetNormalPicture(std::string name) {
    Apply([&] { m_normal = std::move(name); });
}
void Button::SetHoverPicture(std::string name) {
    Apply([&] { m_hover = std::move(name); });
}
void Button::SetPressedPicture(std::string name) {
    Apply([&] { m_pressed = std::move(name); });
}
void Button::SetDisabledPicture(std::string name) {
    Apply([&] { m_disabled = std::move(name); });
}

void Button::SetPictures(std::string normal, std::string hover, std::string pressed) {
    // One Apply for all three, so that the sprite is painted once, with the full set.
    Apply([&] {
        m_normal = std::move(normal);
        m_hover = std::move(hover);
        m_pressed = std::move(pressed);
    });
}

void Button::SetNormalTint(Color tint) {
    Apply([&] { m_normalTint = tint; });
}
void Button::SetHoverTint(Color tint) {
    Apply([&] { m_hoverTint = tint; });
}
void Button::SetPressedTint(Color tint) {
    Apply([&] { m_pressedTint = tint; });
}
void Button::SetDisabledTint(Color tint) {
    Apply([&] { m_disabledTint = tint; });
}

void Button::PlayClickSound() {
    if (playSound && !clickSound.empty()) playSound(clickSound);
}
