/*
 * Marks a stretch of a label's text and copies it to the clipboard. OnFrame reads touches and
 * keys: a press sets the start, dragging moves the end, and the label's cursor shows the range.
 * Both ends count characters of the text without its marks. Select first ends the selection of
 * another label, so that only one has any.
 */
#include "client/base/ui/StringSelectionLabel.h"

#include <algorithm>
#include <cmath>

#include "engine/app/App.h"
#include "engine/core/World.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"
#include "engine/text/Utf8.h"
#include "engine/widgets/Bars.h"
#include "engine/widgets/TextInput.h"

static const TypeName<StringSelectionLabel> kName;

static Ref<StringSelectionLabel> g_selected;  // so that a copy is of what was marked last

void StringSelectionLabel::Describe(Description<StringSelectionLabel>& type) {
    type.Field("bar", &StringSelectionLabel::uiScrollBar);
}

void StringSelectionLabel::OnStart() {
    uiLabel = Get<Label>();
    if (uiScrollBar) uiScrollBar->onChange.Add(Action<float>::To(this, &StringSelectionLabel::OnDeselect));
}

void StringSelectionLabel::Select(int anchor, int place) {
    if (g_selected && g_selected != Ref<StringSelectionLabel>(this)) g_selected->OnDeselect();
    g_selected = this;
    isActive = true;
    start = anchor;
    end = place;
}

void StringSelectionLabel::OnDeselect() {
    if (!std::exchange(isActive, false)) return;
    uiLabel->SetCursor({});
}

std::string StringSelectionLabel::SelectionStr() const {
    const std::string text = StripMarks(uiLabel->Text());
    // Dragging to the left puts the end before the start.
    const auto [first, last] = std::minmax(start, end);
    // The ends count characters, but substr wants bytes: after one Latin letter and one Chinese
    // character, character 2 begins at byte 4 in UTF-8.
    const size_t from = Utf8::Offset(text, first);
    return text.substr(from, Utf8::Offset(text, last) - from);
}

void StringSelectionLabel::OnFrame() {
    if (!uiLabel) return;
    const Ref<SceneObject> own = &Object();
    const auto keys = Input::Keys();
    // Remembered from the last key event, since a frame without one tells nothing about Shift.
    if (!keys.empty()) m_shift = keys.back().shift;
    constexpr int kLeftButton = -1;
    for (const Input::Touch& touch : Input::Touches()) {
        if (touch.id != kLeftButton || touch.object != own) continue;
        const int place = uiLabel->CharacterAt(Input::PointerWorld());
        if (touch.phase == Input::Phase::Began) {
            Input::Select(own);
            // With Shift, a press stretches the present selection from its old start; otherwise
            // both ends meet here and nothing is marked yet.
            Select(m_shift && isActive ? start : place, place);
        }
        if (touch.phase == Input::Phase::Moved) Select(start, place);
    }
    if (!isActive) return;
    const auto selected = Input::Selected();
    if (selected && selected->Get<TextInput>()) return OnDeselect();  // the keys are for what is typed there
    for (const Input::KeyEvent& key : keys) {
        if (!key.down || !key.control) continue;
        if (key.key == Input::Key::A) Select(0, Utf8::Count(StripMarks(uiLabel->Text())));
        // An empty selection leaves the clipboard as it was.
        if (key.key == Input::Key::C && start != end) App::SetClipboard(SelectionStr());
    }
    // True in the first half of each second, which makes the cursor blink.
    uiLabel->SetCursor(Label::Cursor{end, start, std::fmod(World::RealTime(), 1.0) < 0.5, ""});
}
