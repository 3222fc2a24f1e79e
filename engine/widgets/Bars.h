#pragma once
// Values from 0 to 1 shown by a bar: one that only shows, one that the player drags, and one that belongs to
// a list. They consist of the children "Foreground", "Background" and, for a slider, "Thumb", unless set.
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
    void OnCreate() override;
    virtual float Rounded(float value) const { return value; }
    virtual void Show();
    Ref<Widget> ChildWidget(const char* name) const;
    Ref<Widget> m_foreground, m_background;
    float m_value = 0;
};

// The side from which the value grows. Automatic: from the left, or along an upright background for sliders
// from the bottom and for scroll bars from the top.
enum class BarFrom { Automatic, Left, Right, Bottom, Top };
ENGINE_ENUM(BarFrom, "automatic", "left", "right", "bottom", "top");

class Slider : public ProgressBar {
public:
    static void Describe(Description<Slider>& type);

protected:
    friend class WidgetEvents;
    void OnCreate() override;
    float Rounded(float value) const override;
    void Show() override;
    void FollowPointer() { SetValue(ValueAt(PointerPlace())); }
    virtual float ValueAt(float place) const { return place; }
    virtual BarFrom Upright() const { return BarFrom::Bottom; }

    BarFrom From() const;
    float PointerPlace() const;                   // 0..1 along the background
    Rect Between(float first, float last) const;  // the part of the background, in its points
    Ref<Widget> m_thumb;
    BarFrom m_from = BarFrom::Automatic;
    int m_steps = 0;  // 0 for any value
};

class ScrollBar final : public Slider {
public:
    static void Describe(Description<ScrollBar>& type);
    float BarSize() const { return m_barSize; }  // how much of the list is in sight
    void SetBarSize(float size);

private:
    void Show() override;
    float ValueAt(float place) const override;
    BarFrom Upright() const override { return BarFrom::Top; }
    float m_barSize = 1;
};
