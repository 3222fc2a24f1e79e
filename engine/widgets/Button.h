#pragma once
// Runs its handlers on a tap, and shows its state by the picture, and the tint, of a sprite. Pictures are
// names; an empty one means the normal picture. The tints of the other states multiply the normal one; unless
// set, they darken what has no picture of its own.
#include <optional>

#include "engine/core/SceneObject.h"
#include "engine/draw/Sprite.h"

class Button final : public Component {
public:
    static void Describe(Description<Button>& type);

    CallbackList onClick;

    // A disabled button takes no taps and lets them through to what lies below.
    bool IsEnabled() const { return m_usable; }
    void SetUsable(bool usable);

    // Its own sprite or the first one below, unless set. After setting none, nothing changes on a press.
    Ref<Sprite> Target() const;
    void SetTarget(Ref<Sprite> target);
    std::string NormalPicture() const;
    const std::string& HoverPicture() const { return m_hover; }
    const std::string& PressedPicture() const { return m_pressed; }
    const std::string& DisabledPicture() const { return m_disabled; }
    void SetNormalPicture(std::string name);  // shown at once, as are the others
    void SetHoverPicture(std::string name);
    void SetPressedPicture(std::string name);
    void SetDisabledPicture(std::string name);
    void SetPictures(std::string normal, std::string hover, std::string pressed);
    Color NormalTint() const;
    const Color& HoverTint() const { return m_hoverTint; }
    Color PressedTint() const { return m_pressedTint.value_or(m_pressed.empty() ? kPressed : Color()); }
    void SetNormalTint(Color tint);
    void SetHoverTint(Color tint);
    void SetPressedTint(Color tint);
    Color DisabledTint() const { return m_disabledTint.value_or(m_disabled.empty() ? kDisabled : Color()); }
    void SetDisabledTint(Color tint);
    enum class Look { Normal, Hover, Pressed, Disabled };
    void SetLook(Look look);  // until the pointer brings the next one

    bool repeats = false;  // goes on clicking while it is held down
    std::string tag;       // free for the code that makes the button

    // Of all buttons and toggles: the sound of a tap, empty for none, and who plays it.
    static std::string clickSound;
    static void (*playSound)(const std::string& name);

private:
    static constexpr Color kPressed{0.8f, 0.8f, 0.8f, 1}, kDisabled{0.6f, 0.6f, 0.6f, 1};
    friend class WidgetEvents;
    void OnCreate() override;
    const std::string& PictureOf(Look look) const;
    Color TintOf(Look look) const;
    void Show();
    template <class Change>
    void Apply(Change change);
    static void PlayClickSound();

    Ref<Sprite> m_target;
    std::string m_normal, m_hover, m_pressed, m_disabled;
    std::optional<Color> m_normalTint;  // what the sprite shows, unless set
    std::optional<Color> m_pressedTint, m_disabledTint;
    Color m_hoverTint;
    Look m_look = Look::Normal;
    bool m_usable = true, m_reacts = true, m_created = false;
};
