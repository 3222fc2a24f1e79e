/*
 * Shows a list of any length with a few row objects that take turns. Fill sets up the model and
 * the extent when first called, settles how many rows are needed and marks them all as stale.
 * ShowRows, which also runs late in each frame, finds the first index in sight and refills just
 * the rows whose index has changed.
 */
#include "client/base/ui/ScrollRows.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Sprite.h"
#include "engine/widgets/ScrollView.h"

static const TypeName<ScrollRows> kName;

void ScrollRows::Describe(Description<ScrollRows>& type) { type.Field("step", &ScrollRows::m_step); }

void ScrollRows::Fill(int count, Filler fill) {
    if (!m_model) {
        m_model = Object().Child("Row");
        if (!m_model || !Get<Panel>() || m_step < 1) {
            // Left empty, it keeps ShowRows idle and lets a later Fill try again.
            m_model = nullptr;
            return Log::Error(Object().Path(), "a list needs a scroll, a step and a child \"Row\"");
        }
        m_model->SetActive(false);
        m_extent = SceneObject::Create("Extent", &Object())->Add<Sprite>();
    }
    // One more than fits, as rows may be cut off at both edges: a height of 240 with a step of 60
    // gives 5.
    const auto inSight = static_cast<size_t>(std::ceil(Get<Panel>()->ClipSize().y / m_step)) + 1;
    m_rows.resize(std::max(m_rows.size(), std::min(inSight, static_cast<size_t>(std::max(count, 0)))));
    m_count = count;
    m_fill = std::move(fill);
    const float length = m_step * static_cast<float>(std::max(count, 1));
    m_extent->SetSize(2, RoundEven(length));
    // The upper edge meets that of the first row: with the model at 90, a step of 60 and 5 rows,
    // the centre is -30 and the edge 120.
    m_extent->Object().SetPosition({0, m_model->Position().y + (m_step - length) / 2});
    // No index equals -1, so each row is filled again even if it stays where it is.
    for (Row& row : m_rows) row.index = -1;
    ShowRows();
}

void ScrollRows::ToStart() {
    if (const auto scroll = Get<ScrollView>()) scroll->ToStart();
    ShowRows();
}

void ScrollRows::ShowRows() {
    if (!m_model) return;
    const Vec3 top = m_model->Position();
    const int made = static_cast<int>(m_rows.size());
    const float above = top.y + m_step / 2 - Get<Panel>()->ClipRect().top;
    const int first = std::clamp(static_cast<int>(above / m_step), 0, std::max(m_count - made, 0));
    for (int index = first; index < first + made; ++index) {
        // A row keeps its object while in sight: with 5 rows, going from first 0 to 1 only gives
        // index 5 to place 0.
        Row& row = m_rows[index % made];
        if (std::exchange(row.index, index) == index) continue;
        if (!row.object && index < m_count) row.object = m_model->Copy(&Object(), "");
        if (!row.object) continue;
        row.object->SetActive(index < m_count);
        row.object->SetName("Row" + std::to_string(index + 1));
        row.object->SetPosition({top.x, top.y - m_step * static_cast<float>(index)});
        if (index < m_count) m_fill(row.object, index);
    }
}
