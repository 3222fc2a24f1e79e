#pragma once
// Base of what a template is filled in by: finds its parts and binds its buttons. What the template lacks
// reads as empty; that function is missing then, and the others work.
#include <string_view>

#include "engine/core/SceneObject.h"
#include "engine/input/Collider.h"
#include "engine/widgets/Button.h"

class CBaseView : public Component {
protected:
    // Below which the parts are looked for.
    virtual Ref<SceneObject> Shown() { return &Object(); }

    // By path, or by the name of the nearest object that bears it.
    Ref<SceneObject> Child(std::string_view path) {
        const auto shown = Shown();
        return shown ? shown->Find(path) : nullptr;
    }
    template <class T>
    Ref<T> Child(std::string_view path) {
        const auto child = Child(path);
        return child ? child->GetBelow<T>() : nullptr;
    }
    // What a tap on a button does, in place of what the template says.
    template <class F, class... P, class... Args>
    void OnClick(std::string_view path, void (F::*method)(P...), Args... args) {
        if (const auto button = Child<Button>(path))
            button->onClick.Set(Callback::To(static_cast<F*>(this), method, args...));
        else if (Shown())
            Log::Debug(ClassText(), "the template has no button \"{}\"", path);
    }
    // The same for what pays, uses up or gives away. It happens only to what the player could read before he
    // tapped: not with the second half of a double tap, nor with a tap that an answer has overtaken.
    template <class F, class... P, class... Args>
    void OnSpend(std::string_view path, void (F::*method)(P...), Args... args) {
        OnClick(path, method, args...);
        if (const auto button = Child<Button>(path)) Collider::MarkSpending(&button->Object());
    }
};

// A view of which a scene has one: StatusPanel::Instance(), empty in scenes without it.
template <class T>
class CSingleView : public CBaseView {
public:
    static Ref<T> Instance() { return s_instance; }

protected:
    void OnCreate() override { s_instance = static_cast<T*>(this); }

private:
    static inline Ref<T> s_instance;
};
