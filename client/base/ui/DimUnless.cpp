/*
 * Asks the condition every late frame but touches the tint only when the answer has changed.
 * Calling On again for the same button replaces its condition.
 */
#include "client/base/ui/DimUnless.h"

#include "engine/widgets/Button.h"

void DimUnless::On(Ref<SceneObject> button, std::function<bool()> hasWork) {
    if (button) button->GetOrAdd<DimUnless>()->m_hasWork = std::move(hasWork);
}

void DimUnless::OnLateFrame() {
    const auto button = Get<Button>();
    const bool isDim = !m_hasWork();
    if (!button || std::exchange(m_isDim, isDim) == isDim) return;
    button->SetNormalTint(isDim ? button->DisabledTint() : Color());
}
