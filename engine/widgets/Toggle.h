#pragma once
// On or off. Of the toggles that share a group number, in all open screens, at most one is on; the one that goes off
// is told first. On a tap the toggle flips before the object's click handlers run.
#include "engine/core/SceneObject.h"
#include "engine/draw/Widget.h"

class Toggle final : public Component {
public:
    static void Describe(Description<Toggle>& type);

    ActionList<Ref<Toggle>> onChange;  // only when the value really changes, by a tap or by code

    bool Value() const { return m_value; }
    void Set(bool value);
    void SetSilently(bool value);      // tells nobody and leaves the group alone
    int Group() const { return m_group; }
    void SetGroup(int group) { m_group = group; }  // 0 for none
    // Whether a tap may switch the one that is on off again. Code always may.
    void SetMayBeNone(bool may) { m_mayBeNone = may; }
    Ref<Widget> Mark() const { return m_mark; }    // shown while on
    void SetMark(Ref<Widget> mark);

    static Ref<Toggle> Changing();     // the one whose handlers run now

private:
    friend class WidgetEvents;
    void OnCreate() override;
    void OnEnable() override;
    void OnDestroy() override;
    void ShowMark();
    Ref<Widget> m_mark;
    int m_group = 0;
    bool m_value = false;
    bool m_mayBeNone = false;
};
