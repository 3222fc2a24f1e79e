#pragma once
// A line of text that the player edits. Its label shows exactly the value, stars for a password, or the default text
// while it is empty.
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/text/Label.h"

class TextInput final : public Component {
public:
    static void Describe(Description<TextInput>& type);

    ActionList<Ref<TextInput>> onChange;  // within the call, by typing or by code; never for an equal value
    ActionList<Ref<TextInput>> onSubmit;

    const std::string& Value() const { return m_value; }
    void SetValue(std::string value);
    const std::string& DefaultText() const { return m_defaultText; }
    void SetDefaultText(std::string text);
    bool IsPassword() const { return m_password; }
    void SetPassword(bool password);
    void SetLimit(int characters) { m_limit = characters; }  // 0 for none
    Ref<Label> GetLabel() const { return m_label; }          // on the same object or the first below, unless set
    void SetLabel(Ref<Label> label);

    bool HasFocus() const;
    void Focus();
    void Unfocus();

private:
    friend class WidgetEvents;
    void OnCreate() override;
    void OnFrame() override;
    void ShowValue();
    std::string m_value, m_defaultText;
    Ref<Label> m_label;
    Color m_activeColor;
    int m_limit = 0;
    int m_caret = 0, m_anchor = 0;  // in characters; the selection lies between them
    bool m_password = false;
    bool m_submitsOnUnfocus = false;
};
