/*
 * Link ties the row model to a Pager whose arrows call TurnTo; Fill stores the count and the
 * filler, then redraws through the same TurnTo.
 */
#include "client/pvp/common/PagedRows.h"

#include "client/base/types/Format.h"
#include "client/pvp/common/Pager.h"

Ref<PagedRows> PagedRows::Link(Ref<SceneObject> model, Ref<SceneObject> bar, int perPage) {
    if (!bar) return nullptr;
    const auto list = bar->GetOrAdd<PagedRows>();
    list->m_pages = {perPage};
    list->m_rows = Rows(model);
    list->m_pager = Pager::Link(bar, Action<int>::To(list, &PagedRows::TurnTo));
    return list;
}

void PagedRows::Fill(int count, Filler fill) {
    m_pages.count = std::max(count, 0);
    m_fill = std::move(fill);
    // Keeps the reader on his page after a refresh; TurnTo clamps it if the list has shrunk.
    TurnTo(m_pages.current);
}

void PagedRows::TurnTo(int page) {
    m_pages.current = page = std::clamp(page, 1, m_pages.Last());
    const int first = (page - 1) * m_pages.perPage;
    // With 10 rows at 4 a page, page 3 starts at index 8 and fills min(10 - 8, 4) = 2 rows.
    m_rows.Fill(std::min(m_pages.count - first, m_pages.perPage),
                [&](Ref<SceneObject> row, int index) { m_fill(row, first + index); });
    m_pager->Show(page, m_pages.Last(), labelTotal ? Format("{0}/{1}", page, labelTotal) : "");
}
