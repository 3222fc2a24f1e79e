#pragma once
// The turn of what an event has opened: a form, a question, a fight. The event waits until it ends.

class EventTurn {
public:
    static EventTurn Take();        // of the running event; empty outside one
    static EventTurn TakeIfFree();  // empty also when something else holds it
    // Lets the event go on, if it still waits for this and not for a fight of its own.
    void End();
    explicit operator bool() const { return m_step != 0; }

private:
    unsigned m_step = 0;  // of the event
};
