#pragma once
// Lets the player mark a part of a label's text with the mouse or Control+A, and copy it with Control+C.
#include <string>

#include "engine/core/SceneObject.h"

class Label;
class ScrollBar;

class StringSelectionLabel final : public Component {
public:
    static void Describe(Description<StringSelectionLabel>& type);
    std::string SelectionStr() const;  // without marks

private:
    void OnStart() override;
    void OnFrame() override;
    void Select(int anchor, int place);
    void OnDeselect();

    Ref<Label> uiLabel;
    Ref<ScrollBar> uiScrollBar;  // moving it ends the selection
    int start = 0, end = 0;      // characters, in either order
    bool isActive = false;
    bool m_shift = false;  // is held down
};
