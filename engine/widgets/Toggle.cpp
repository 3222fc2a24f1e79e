/*
 * Keeps an on/off value, its mark and its group in step. Set stores the value and shows it before
 * switching off the others of the group, and calls its own handlers last. SetSilently changes only
 * the value and the mark.
 */
#include "engine/widgets/Toggle.h"

#include <utility>

static const TypeName<Toggle> kName("toggle");

namespace {
// Plain pointers, valid because each toggle enters in OnCreate and leaves in OnDestroy.
std::vector<Toggle*> g_toggles;
}

void Toggle::Describe(Description<Toggle>& type) {
    type.Field("value", &Toggle::Value, &Toggle::SetSilently);
    type.Field("group", &Toggle::m_group);
    type.Field("may-be-none", &Toggle::m_mayBeNone);
    type.Field("mark", &Toggle::m_mark);
    type.Field("has-mark", &Toggle::m_hasMark);
    type.Field("change", &Toggle::onChange);
}

void Toggle::OnCreate() {
    g_toggles.push_back(this);
    ShowMark();
}

void Toggle::OnDestroy() { std::erase(g_toggles, this); }

void Toggle::OnStart() {
    m_wasShown = true;
    ShowMark();  // it may have been added since
    if (std::exchange(m_tellsAgain, false)) onChange(this);
}

void Toggle::Set(bool value) {
    if (value == m_value) return;
    m_value = value;
    m_tellsAgain = value && !m_wasShown && !Active();
    ShowMark();
    // Handlers may destroy this toggle; the reference reveals that before members are read again.
    const Ref<Toggle> self = this;
    if (value && m_group != 0) {
        // Collected first, since handlers called by Set may add or remove toggles and so disturb
        // g_toggles.
        std::vector<Ref<Toggle>> others;
        for (Toggle* toggle : g_toggles)
            if (toggle != this && toggle->m_group == m_group && toggle->m_value) others.push_back(toggle);
        for (const auto& other : others)
            if (other) other->Set(false);
    }
    if (self && m_value == value) onChange(this);  // unless a handler has changed or ended it
}

void Toggle::SetSilently(bool value) {
    m_value = value;
    m_tellsAgain = false;
    ShowMark();
}

void Toggle::Tap() {
    if (!m_value || m_group == 0 || m_mayBeNone) Set(!m_value);
}

Ref<Widget> Toggle::Mark() const {
    if (m_mark || !m_hasMark) return m_mark;
    const auto child = Object().Child("Mark");
    return child ? child->Get<Widget>() : nullptr;
}

void Toggle::ShowMark() {
    const auto mark = Mark();
    if (!mark) return;
    // A mark on the toggle's own object is only disabled, because deactivating the object would
    // hide the toggle too.
    if (&mark->Object() == &Object())
        mark->SetEnabled(m_value);
    else
        mark->Object().SetActive(m_value);
}
