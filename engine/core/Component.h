#pragma once
// A part of a scene object that does something. Override the hooks that you need; the others cost nothing.
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

class SceneObject;
class TypeInfo;

class Component : public Tracked {
public:
    ~Component() override;

    SceneObject& Object() const {
        return *m_object;
    }  // stays valid for the rest of the frame after destruction
    const TypeInfo& Type() const { return *m_type; }
    const std::string& ClassText() const;  // the class's name, for logs

    bool Enabled() const { return m_enabled; }
    void SetEnabled(bool enabled);
    bool Active() const;  // enabled, alive, and on an object that is active with all its ancestors

    template <class T>
    Ref<T> Get() const;  // a neighbour on the same object

    // Calls after a time, counted in game time. They come on a later frame, also while the object is hidden,
    // and end with the component. Several requests for one method are separate; cancelling takes all of them.
    template <class T>
    void Delay(double seconds, void (T::*method)()) {
        Schedule(Callback::To(static_cast<T*>(this), method), seconds, 0);
    }
    template <class T>
    void Repeat(double first, double every, void (T::*method)()) {
        Schedule(Callback::To(static_cast<T*>(this), method), first, every);
    }
    void Delay(double seconds, Callback call) { Schedule(std::move(call), seconds, 0); }
    template <class T>
    void CancelDelayed(void (T::*method)()) {
        CancelScheduled(MethodKey(method));
    }
    template <class T>
    bool IsDelayed(void (T::*method)()) const {
        return IsScheduled(MethodKey(method));
    }
    void CancelAllDelayed();

    // Runs up to its first wait now and goes on in later frames; ends with the component.
    RoutineHandle Run(Routine routine);
    void StopRoutines();

protected:
    // Inside the call that adds or copies the component, on hidden objects too. What it throws reaches that
    // caller, and the component is gone.
    virtual void OnCreate() {}
    virtual void OnEnable() {}        // Active() became true
    virtual void OnDisable() {}       // Active() became false
    virtual void OnParentChange() {}  // the object or one above it has a new parent
    virtual void OnDestroy() {}
    virtual void OnQuit() {}  // the application ends; destruction follows

public:  // the next four are looked up by the type description, to find out who needs them
    virtual void OnStart() {}  // once, on the first frame in which it is active, before any other frame hook
    virtual void OnFrame() {}  // 60 times a second while active
    virtual void OnLateFrame() {}  // after the OnFrame of all
    virtual void OnFixedStep() {}  // 50 times a second while active

private:
    friend class SceneObject;
    friend class World;
    friend class CopyJob;
    void Schedule(Callback call, double seconds, double every);
    void CancelScheduled(MethodKey method);
    bool IsScheduled(MethodKey method) const;
    void UpdateActive();

    SceneObject* m_object = nullptr;
    const TypeInfo* m_type = nullptr;
    bool m_enabled = true;
    bool m_active = false;  // as last told to the hooks
    bool m_started = false;
    bool m_waitsForStart = false;
    bool m_ending = false;
};
