/*
 * Turns a click on a link in a label into the value of a text input. At start the click handler is
 * hung on the object's event trigger, which is added if there is none.
 */
#include "client/base/ui/GetURLOnClick.h"

#include "engine/input/EventTrigger.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"
#include "engine/widgets/TextInput.h"

static const TypeName<GetURLOnClick> kName;

void GetURLOnClick::Describe(Description<GetURLOnClick>& type) {
    type.Field("input", &GetURLOnClick::m_UInput);
}

void GetURLOnClick::OnStart() {
    Object().GetOrAdd<EventTrigger>()->onClick.Add(Callback::To(this, &GetURLOnClick::OnClick));
}

void GetURLOnClick::OnClick() {
    const auto label = Get<Label>();
    const std::string link = label ? label->LinkAt(Input::PointerWorld()) : "";
    // Without a label or a link under the pointer, the input keeps its value.
    if (link.empty() || !m_UInput) return;
    m_UInput->SetValue("");  // so that the same name counts as a new one
    m_UInput->SetValue(link);
}
