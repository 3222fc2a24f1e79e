/*
 * Turns typed text, keys and touches into edits of one string and shows it on a label. While the
 * input has the focus, each frame first follows the pointer, then inserts typed text, then obeys
 * keys. Insertions, erasures and SetValue all meet in Change, which stores the value with its
 * caret, redraws the label and tells the handlers. Caret and anchor count characters, so they pass
 * through Utf8::Offset before they cut the string.
 */
#include "engine/widgets/TextInput.h"

#include <cmath>
#include <utility>

#include "engine/app/App.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/text/Utf8.h"
#include "engine/widgets/ScrollView.h"

static const TypeName<TextInput> kName("input");

void TextInput::Describe(Description<TextInput>& type) {
    type.Field("password", &TextInput::m_password);
    type.Field("value", &TextInput::ValueField, &TextInput::SetValueField);
    type.Field("default-text", &TextInput::m_defaultText);
    type.Field("limit", &TextInput::m_limit);
    type.Field("label", &TextInput::m_label);
    type.Field("active-color", &TextInput::m_activeColor);
    type.Field("default-color", &TextInput::m_defaultColor);
    type.Field("submits-on-unfocus", &TextInput::m_submitsOnUnfocus);
    type.Field("selects-all", &TextInput::m_selectsAll);
    type.Field("change", &TextInput::onChange);
    type.Field("submit", &TextInput::onSubmit);
}

// SetValueField only stores the value, so this is what first puts a template's value on the label.
void TextInput::OnCreate() { ShowValue(); }

// --- The value

void TextInput::SetValue(std::string value) {
    if (value == m_value) return;
    // Counted before the move, which may empty the string.
    const int end = Utf8::Count(value);
    Change(std::move(value), end);
}

// The caret is a place in the new value. An equal value still drops the selection and redraws, but
// tells nobody.
void TextInput::Change(std::string value, int caret) {
    m_caret = m_anchor = caret;
    m_isFirstTap = false;  // a tap into what was just typed sets the caret
    m_moved = World::RealTime();
    const bool isNew = value != m_value;
    m_value = std::move(value);
    // The label needs the new text first, because the caret's rectangle is measured on it.
    ShowValue();
    KeepCaretInView();
    // A handler that sets the value again gets it stored and shown, but starts no second round of
    // calls.
    if (!isNew || m_telling) return;
    m_telling = true;
    onChange(this);
    m_telling = false;
}

void TextInput::Insert(std::string_view text) {
    const auto [first, last] = std::minmax(m_caret, m_anchor);
    const size_t from = Utf8::Offset(m_value, first), to = Utf8::Offset(m_value, last);
    // The selection makes room, as it goes away: with a limit of 10, 8 characters and 3 of them
    // selected, 5 fit. Without a limit the byte count serves, which is never less than the number
    // of characters. With no room left the selection is still erased.
    const int room =
        m_limit > 0 ? m_limit - Utf8::Count(m_value) + last - first : static_cast<int>(text.size());
    std::string added;
    int count = 0;
    for (size_t at = 0; at < text.size() && count < room; ++count) {
        const char32_t character = Utf8::Next(text, at);
        // Line breaks and tabs from a paste become spaces, so the value stays a single line.
        Utf8::Append(added, character < ' ' || character == 0x7F ? U' ' : character);
    }
    Change(m_value.substr(0, from) + added + m_value.substr(to), first + count);
}

void TextInput::SetDefaultText(std::string text) {
    m_defaultText = std::move(text);
    ShowValue();
}

void TextInput::SetPassword(bool password) {
    m_password = password;
    ShowValue();
}

// --- What is seen of it

Ref<Label> TextInput::GetLabel() const {
    if (!m_label) m_label = Object().GetBelow<Label>();
    return m_label;
}

void TextInput::ShowValue() {
    const Ref<Label> label = GetLabel();
    if (!label) return;
    // Both colours are taken before the label is recoloured below; otherwise one could pick up the
    // other.
    if (m_activeColor.a == 0) m_activeColor = label->GetColor();
    if (m_defaultColor.a == 0) m_defaultColor = label->GetColor();
    if (label->GetOverflow() == Overflow::Shrink)
        label->SetOverflow(Overflow::Clamp);  // typing scrolls instead

    // Text being composed already hides the default text, though the value is still empty.
    const bool showsDefault = m_value.empty() && m_composing.empty();
    label->SetMarks(showsDefault);
    // One star for each character, not each byte, so that caret places also fit a password.
    if (showsDefault)
        label->SetText(m_defaultText);
    else
        label->SetText(m_password ? std::string(Utf8::Count(m_value), '*') : m_value);
    if (m_activeColor != m_defaultColor) label->SetColor(showsDefault ? m_defaultColor : m_activeColor);
    ShowCursor();
}

void TextInput::ShowCursor() {
    const Ref<Label> label = GetLabel();
    if (!label) return;
    if (!HasFocus()) return label->SetCursor({});
    // Lit for the first half of each second since the last move: a caret moved at 10.0 goes dark
    // at 10.5 and returns at 11.0. Constant typing thus keeps it lit.
    const bool isLit = std::fmod(World::RealTime() - m_moved, 1.0) < 0.5;
    const std::string composing = m_password ? std::string(Utf8::Count(m_composing), '*') : m_composing;
    label->SetCursor(Label::Cursor{m_caret, m_anchor, isLit, composing});
}

// --- Typing

bool TextInput::HasFocus() const { return Enabled() && Input::Selected() == Ref<SceneObject>(&Object()); }

void TextInput::Focus() { Input::Select(&Object()); }

void TextInput::Unfocus() {
    // Only its own focus is given up, so disabling one input leaves another one's focus alone.
    if (Input::Selected() == Ref<SceneObject>(&Object())) Input::Select(nullptr);
}

void TextInput::OnDisable() { Unfocus(); }

void TextInput::ChangeFocus(bool hasFocus) {
    m_composing.clear();
    // Before the text scrolls to its end, under the finger.
    const bool isTapped = hasFocus && GetLabel() && Input::Pressed() == Ref<SceneObject>(&Object());
    MoveTo(isTapped ? m_label->CharacterAt(Input::PointerWorld()) : Utf8::Count(m_value), false);
    // Remains set until the finger lifts, because the touch itself places the caret and so undoes
    // this selection; FollowPointer then selects everything again.
    m_isFirstTap = hasFocus && m_selectsAll;
    if (m_isFirstTap) SelectAll();
    ShowValue();
    if (!hasFocus && m_submitsOnUnfocus && Active()) onSubmit(this);
}

void TextInput::OnFrame() {
    if (!HasFocus()) return;
    // Comes before the typed text, which then lands where the tap has put the caret.
    FollowPointer();
    if (!Input::Typed().empty()) Insert(Input::Typed());
    if (std::exchange(m_composing, Input::Composing()) != m_composing) ShowValue();
    // During composition, keys such as Backspace and Enter belong to the input method and must not
    // edit the value.
    if (m_composing.empty())
        for (const Input::KeyEvent& event : Input::Keys())
            if (event.down) DoKey(event);
    ShowCursor();
}

void TextInput::FollowPointer() {
    for (const Input::Touch& touch : Input::Touches()) {
        if (touch.object != Ref<SceneObject>(&Object()) || !GetLabel()) continue;
        // A touch that begins drops the selection, and one that moves keeps the anchor and so
        // selects. The end of the first tap selects everything, unless a drag has already selected
        // a part.
        if (touch.phase == Input::Phase::Began || touch.phase == Input::Phase::Moved)
            MoveTo(m_label->CharacterAt(Input::PointerWorld()), touch.phase == Input::Phase::Moved);
        else if (touch.phase == Input::Phase::Ended && std::exchange(m_isFirstTap, false) &&
                 m_caret == m_anchor)
            SelectAll();
    }
}

void TextInput::SelectAll() {
    m_anchor = 0;
    MoveTo(Utf8::Count(m_value), true);
}

void TextInput::MoveTo(int place, bool selects) {
    // Callers may pass places outside the text: a step left from 0 asks for -1 and stays at 0.
    m_caret = std::clamp(place, 0, Utf8::Count(m_value));
    if (!selects) m_anchor = m_caret;
    m_moved = World::RealTime();
    KeepCaretInView();
}

// A text that is larger than the list around it is pushed along.
void TextInput::KeepCaretInView() {
    // Without the focus nothing scrolls, so a value set by code doesn't move the list.
    const Ref<ScrollView> view = HasFocus() && GetLabel() ? Object().GetAbove<ScrollView>() : nullptr;
    if (view) view->Show(m_label->Object(), m_label->CaretRect(m_caret));
}

void TextInput::MoveLine(int lines, bool selects) {
    if (!GetLabel()) return;
    const Rect caret = m_label->CaretRect(m_caret);
    // Keeps the column and goes whole lines up or down in the label's own space, where y grows
    // upwards. CharacterAt wants a point in the world, hence the conversion.
    const Vec2 goal{caret.left,
                    caret.Center().y - static_cast<float>(lines) * caret.Height() * Font::kLineDistance};
    MoveTo(m_label->CharacterAt(m_label->Object().ToWorld().Point(goal)), selects);
}

void TextInput::DoKey(const Input::KeyEvent& event) {
    using Key = Input::Key;
    // These refer to m_caret and m_anchor themselves and change with them, so whether there is a
    // selection is noted before anything moves.
    const auto [first, last] = std::minmax(m_caret, m_anchor);
    const bool hasSelection = first != last;
    // Without a selection it first selects the character next to the caret. Backspace at the start
    // selects nothing, and the value stays equal.
    const auto erase = [&](int place) {
        if (!hasSelection) MoveTo(place, true);
        Insert("");
    };
    const auto copy = [&] {
        const size_t from = Utf8::Offset(m_value, first);
        if (hasSelection && !m_password)
            App::SetClipboard(m_value.substr(from, Utf8::Offset(m_value, last) - from));
    };
    switch (event.key) {
        case Key::Left:
            // A selection collapses to its near end instead of moving by one: between 2 and 5,
            // Left goes to 2 and Right to 5.
            return MoveTo(hasSelection && !event.shift ? first : m_caret - 1, event.shift);
        case Key::Right:
            return MoveTo(hasSelection && !event.shift ? last : m_caret + 1, event.shift);
        case Key::Up:
            return MoveLine(-1, event.shift);
        case Key::Down:
            return MoveLine(1, event.shift);
        case Key::Home:
            return MoveTo(0, event.shift);
        case Key::End:
            return MoveTo(Utf8::Count(m_value), event.shift);
        case Key::Backspace:
            return erase(m_caret - 1);
        case Key::Delete:
            return erase(m_caret + 1);
        case Key::Enter:
            return Submit();
        case Key::Tab:
            return FocusNext(event.shift);
        default:
            break;
    }
    if (!event.control) return;
    if (event.key == Key::A) {
        SelectAll();
    } else if (event.key == Key::C) {
        copy();
    } else if (event.key == Key::X && !m_password) {
        copy();
        if (hasSelection) Insert("");
    } else if (event.key == Key::V) {
        // Pasting through Insert applies the limit and the replacement of control characters.
        Insert(App::Clipboard());
    }
}

void TextInput::FocusNext(bool backwards) {
    const Ref<Panel> panel = Object().GetAbove<Panel>();
    auto inputs = panel ? panel->Object().GetAllBelow<TextInput>(false) : std::vector<Ref<TextInput>>();
    std::erase_if(inputs, [](const auto& input) { return !input->Enabled(); });
    const auto own = std::find(inputs.begin(), inputs.end(), Ref(this));
    // Also the way out when there is no panel, as the list is empty then.
    if (own == inputs.end()) return;
    const size_t count = inputs.size(), place = static_cast<size_t>(own - inputs.begin());
    // Going back adds count - 1, which keeps the number from falling below zero: of three inputs,
    // the first leads to (0 + 2) % 3, the last.
    const auto next = inputs[(place + (backwards ? count - 1 : 1)) % count];
    Delay(0, Callback::To(next, &TextInput::Focus));  // now it would take the same key
}

void TextInput::Submit() {
    // ChangeFocus submits when the focus goes, so calling onSubmit here too would tell it twice.
    if (m_submitsOnUnfocus)
        Unfocus();
    else
        onSubmit(this);
}
