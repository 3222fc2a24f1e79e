#pragma once
// Values from 0 to 1 shown by a bar: one that only shows, one that the player drags, and one that belongs to a list.
#include "engine/core/SceneObject.h"
#include "engine/draw/Sprite.h"

// Shows a value by filling a sprite, or by the x scale of any widget that is no filled sprite.
class ProgressBar : public Component {
public:
    static void Describe(Description<ProgressBar>& type);
    ActionList<float> onChange;
    float Value() const { return m_value; }
    void SetValue(float value);  // an equal value tells nobody
    Ref<Widget> Foreground() const { return m_foreground; }
    Ref<Widget> Background() const { return m_background; }

protected:
    virtual void Show();
    void OnCreate() override;
    Ref<Widget> m_foreground, m_background;
    float m_value = 0;
};

class Slider : public ProgressBar {
public:
    static void Describe(Description<Slider>& type);
    static Ref<Slider> Changing();  // the one whose handlers run now

protected:
    friend class WidgetEvents;
    void Show() override;
    Ref<Widget> m_thumb;
    int m_steps = 0;  // 0 for any value
};

class ScrollBar final : public Slider {
public:
    static void Describe(Description<ScrollBar>& type);
    float BarSize() const { return m_barSize; }  // how much of the list is in sight
    void SetBarSize(float size);

private:
    void Show() override;
    float m_barSize = 1;
};
