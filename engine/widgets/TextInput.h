#pragma once
// A line of text that the player edits. Its label shows exactly the value, stars for a password, or the
// default text while it is empty.
#include <string>
#include <string_view>

#include "engine/core/SceneObject.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"

class TextInput final : public Component {
public:
    static void Describe(Description<TextInput>& type);

    // Within the call, by typing or by code; never for an equal value, nor for what its own handlers set.
    ActionList<Ref<TextInput>> onChange;
    ActionList<Ref<TextInput>> onSubmit;  // Enter, or the end of typing when the template says so

    const std::string& Value() const { return m_value; }
    void SetValue(std::string value);
    void SetDefaultText(std::string text);
    bool IsPassword() const { return m_password; }
    void SetPassword(bool password);
    void SetLimit(int characters) { m_limit = characters; }  // 0 for none
    Ref<Label> GetLabel() const;  // on the same object or the first below, unless set

    bool HasFocus() const;
    void Focus();
    void Unfocus();

private:
    friend class WidgetEvents;
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;

    void ChangeFocus(bool hasFocus);
    void Change(std::string value, int caret);
    void Insert(std::string_view text);  // in place of what is selected
    void MoveTo(int place, bool selects);
    void SelectAll();
    void KeepCaretInView();
    void MoveLine(int lines, bool selects);
    void FollowPointer();
    void DoKey(const Input::KeyEvent& event);
    void FocusNext(bool backwards);  // of those on the same panel
    void Submit();
    void ShowValue();
    void ShowCursor();
    // A password stays out of copies, inspectors and logs.
    std::string ValueField() const { return m_password ? "" : m_value; }
    void SetValueField(std::string value) { m_value = std::move(value); }

    std::string m_value, m_defaultText;
    mutable Ref<Label> m_label;
    Color m_activeColor{0, 0, 0, 0}, m_defaultColor{0, 0, 0, 0};  // a clear one takes the colour of the label
    int m_limit = 0;
    int m_caret = 0, m_anchor = 0;  // in characters; the selection lies between them
    double m_moved = 0;             // when the caret was; it blinks from there
    std::string m_composing;        // by an input method, not yet part of the value
    bool m_password = false;
    bool m_submitsOnUnfocus = false;
    bool m_selectsAll = false;  // at the first tap, for what is rather typed anew than changed
    bool m_isFirstTap = false;
    bool m_telling = false;
};
