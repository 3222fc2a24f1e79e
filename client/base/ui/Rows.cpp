/*
 * Makes a list from copies of a hidden model row: Fill adds the copies still lacking, shows and
 * fills the first ones up to the count, and hides the rest.
 */
#include "client/base/ui/Rows.h"

Rows::Rows(Ref<SceneObject> model) : m_model(model) {
    if (m_model) m_model->SetActive(false);
}

void Rows::Fill(int count, const std::function<void(Ref<SceneObject>, int)>& fill) {
    if (!m_model) return;
    while (static_cast<int>(m_rows.size()) < count)
        m_rows.push_back(
            m_model->Copy(m_model->Parent(), m_model->Name() + std::to_string(m_rows.size() + 1)));
    for (int i = 0; i < static_cast<int>(m_rows.size()); ++i) {
        if (!m_rows[i]) continue;
        m_rows[i]->SetActive(i < count);
        if (i < count) fill(m_rows[i], i);
    }
}
