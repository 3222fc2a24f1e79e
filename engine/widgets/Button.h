#pragma once
// Runs its handlers on a tap, and shows its state by the picture, and the tint, of a sprite.
#include "engine/core/SceneObject.h"
#include "engine/draw/Sprite.h"

class Button final : public Component {
public:
    static void Describe(Description<Button>& type);

    CallbackList onClick;

    // A disabled button takes no taps and lets them through to what lies below.
    bool IsEnabled() const { return m_usable; }
    void SetUsable(bool usable);

    Ref<Sprite> Target() const { return m_target; }  // its own or the first sprite below, unless set; may be none
    void SetTarget(Ref<Sprite> target);
    // Names of pictures; an empty one means the normal picture.
    const std::string& NormalPicture() const { return m_normal; }
    const std::string& HoverPicture() const { return m_hover; }
    const std::string& PressedPicture() const { return m_pressed; }
    const std::string& DisabledPicture() const { return m_disabled; }
    void SetNormalPicture(std::string name);  // shown at once
    void SetHoverPicture(std::string name);
    void SetPressedPicture(std::string name);
    void SetDisabledPicture(std::string name);
    void SetPictures(std::string normal, std::string hover, std::string pressed);
    const Color& NormalTint() const { return m_normalTint; }
    const Color& PressedTint() const { return m_pressedTint; }
    void SetNormalTint(Color tint);
    void SetPressedTint(Color tint);
    void ShowPressed();  // the pressed look now, until the next change

    std::string tag;  // free for the code that makes the button

    // Of all buttons: the sound of a tap, and whether there is one.
    static std::string clickSound;

private:
    friend class WidgetEvents;
    void OnCreate() override;
    void OnEnable() override;
    void Show(const std::string& picture, Color tint);

    Ref<Sprite> m_target;
    std::string m_normal, m_hover, m_pressed, m_disabled;
    Color m_normalTint, m_pressedTint{0.8f, 0.8f, 0.8f, 1}, m_disabledTint{0.6f, 0.6f, 0.6f, 1};
    bool m_usable = true;
};
