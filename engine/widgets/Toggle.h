#pragma once
// On or off. Of all toggles in the program that share a group number, at most one is on; when another one
// goes on, the former is told first. On a tap the toggle flips before the object's click handlers run.
#include "engine/core/SceneObject.h"
#include "engine/draw/Widget.h"

class Toggle final : public Component {
public:
    static void Describe(Description<Toggle>& type);

    // Only when the value really changes, by a tap or by code, within the call that changes it,
    // also while hidden. Forms choose their first page that way before they are shown.
    // What they set up afterwards may undo it, so a toggle that was switched
    // on before it was ever shown tells it once more on its first active frame.
    ActionList<Ref<Toggle>> onChange;

    bool Value() const { return m_value; }
    void Set(bool value);
    void SetSilently(bool value);  // tells nobody and leaves the group alone
    int Group() const { return m_group; }
    void SetGroup(int group) { m_group = group; }  // 0 for none
    // Whether a tap may switch the one that is on off again. Code always may.
    void SetMayBeNone(bool may) { m_mayBeNone = may; }
    Ref<Widget> Mark() const;  // shown while on: the child "Mark", unless set

private:
    friend class WidgetEvents;
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void Tap();
    void ShowMark();

    Ref<Widget> m_mark;
    int m_group = 0;
    bool m_value = false;
    bool m_mayBeNone = false;
    bool m_hasMark = true;
    bool m_wasShown = false;
    bool m_tellsAgain = false;
};
