/*
 * Mirrors the value of a scroll bar in the width of its background and in a label. The full width
 * is noted at start; after that, a frame does something only when the value has changed.
 */
#include "client/base/ui/ScrollBarFillAdd.h"

#include "client/base/types/Format.h"
#include "engine/core/Text.h"
#include "engine/text/Label.h"
#include "engine/widgets/Bars.h"

static const TypeName<ScrollBarFillAdd> kName;

void ScrollBarFillAdd::Describe(Description<ScrollBarFillAdd>& type) {
    type.Field("percent", &ScrollBarFillAdd::ShowPercentLabel);
}

void ScrollBarFillAdd::OnStart() {
    mTargetScroll = Get<ScrollBar>();
    if (!mTargetScroll) return;
    if (mTargetScroll->Background()) m_iStartWidth_BG = mTargetScroll->Background()->Width();
    if (ShowPercentLabel) return;
    for (const auto& label : Object().GetAllBelow<Label>(false)) {
        if (Lower(label->Object().Name()).find("percent") == std::string::npos) continue;
        ShowPercentLabel = label;
        return;
    }
}

void ScrollBarFillAdd::OnFrame() {
    // The remembered value starts at -1, so that a bar standing at 0 is also drawn once.
    if (!mTargetScroll || mTargetScroll->Value() == m_fLastUpdateValue) return;
    m_fLastUpdateValue = mTargetScroll->Value();
    if (m_iStartWidth_BG > 0 && mTargetScroll->Background()) {
        // Reckoned from the width at start, not the present one, which would shrink further each
        // time: 0.5 of 200 is 100.
        mTargetScroll->Background()->SetWidth(
            RoundEven(m_fLastUpdateValue * static_cast<float>(m_iStartWidth_BG)));
    }
    if (ShowPercentLabel)
        ShowPercentLabel->SetText(Format("{0:G}%", static_cast<int>(m_fLastUpdateValue * 100)));
}
