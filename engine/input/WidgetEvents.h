#pragma once
// Brings what one pointer does, from its press to its release,
// to the components of the object that got the press. A press stops a gliding list;
// a drag goes to the object's drag item or slider, else to the nearest list or window above;
// a tap flips a toggle before buttons and triggers run. Handlers may destroy or hide anything meanwhile.
#include "engine/core/SceneObject.h"

class DragItem;
class DragWindow;
class ScrollView;
class Slider;

class WidgetEvents {
public:
    explicit WidgetEvents(int pointer) : m_pointer(pointer) {}
    ~WidgetEvents();
    WidgetEvents(const WidgetEvents&) = delete;
    WidgetEvents& operator=(const WidgetEvents&) = delete;

    int Pointer() const { return m_pointer; }
    Ref<SceneObject> Object() const { return m_object; }

    void Press(Ref<SceneObject> object);
    void Move(Vec2 pixels);      // since the last call; also when it stands still
    void Release(bool isMeant);  // else it neither taps nor drops

    // What this object does has just changed, or it has come under a finger: a press of the next moment was
    // meant for what was there before, and slips, too.
    static void LetRead(Ref<SceneObject> object);
    // An answer has come, which may change what is worth its price: a tap of the next moment does nothing on
    // what spends (Collider::MarkSpending), unless it is the third or a later one at an even pace there.
    static void LetNewsBeRead();
    // Whether a press there would be the second of a double tap that has its object by accident:
    // the first tap went to something else, which has gone since, or moved.
    // Such a press begins only once it is held or dragged.
    static bool Slips(Ref<SceneObject> object, Vec2 pixels);
    // Whether a single tap there has to wait to be sure to count: it would slip, or what spends would take it
    // for half of a double tap, or for one that is ahead of the news.
    static bool IsTooSoon(Ref<SceneObject> object, Vec2 pixels);
    static bool IsSecondTap();
    static Ref<SceneObject> LastTapped();  // also when it has hidden itself since
    // The last tap has only come too early: the next one counts as a first one.
    static void LetTapAgain();
    static void ForgetTaps();

    // A mouse without a button down is over this object; a wheel turned there.
    static void Hover(Ref<SceneObject> object);
    static void Wheel(Ref<SceneObject> object, float lines);
    static void TellSelected(Ref<SceneObject> object, bool isSelected);

    // The pointer that is being handled, or else was pressed last, moves the item from now on. False when
    // none is down.
    static bool Carry(DragItem& item);

private:
    void BeginPress();
    void StartDrag();
    void Repeat();
    // Where something is spent, the second half of a double tap does nothing. A third tap at an even pace
    // tells that all were meant, and makes up for it.
    void Tap();
    void Click();
    void ChangeOver(Ref<SceneObject> object);
    bool HasDropped() const;  // the item that it carried

    int m_pointer;
    Ref<SceneObject> m_object, m_over;
    Ref<DragItem> m_item;
    Ref<Slider> m_slider;
    Ref<ScrollView> m_list;
    Ref<DragWindow> m_window;
    Vec2 m_way;              // pixels since the press
    double m_begun = 0;      // when the object took the press
    double m_nextClick = 0;  // of a button that repeats
    int m_repeats = 0;
    bool m_dragging = false, m_carries = false, m_slips = false;
};
