#pragma once
// A list that shows so many rows at a time and turns its pages with a Pager. A shorter list leaves no old
// rows, and no page lies beyond its end. It lives and ends with the template.
#include <functional>

#include "client/base/ui/Pages.h"
#include "client/base/ui/Rows.h"

class Pager;

class PagedRows final : public Component {
public:
    // `model` is the row to copy, within a grid; `bar` has the style "Pager". Empty without a bar.
    static Ref<PagedRows> Link(Ref<SceneObject> model, Ref<SceneObject> bar, int perPage);

    // `fill` is kept for other pages. It gets the place in the whole list, from 0, and may hide the row.
    using Filler = std::function<void(Ref<SceneObject> row, int index)>;
    void Fill(int count, Filler fill);
    void TurnTo(int page);  // from 1
    void TurnToRow(int index) { TurnTo(index / m_pages.perPage + 1); }

    int labelTotal = 0;  // what the label names as the last page, if not the real one

private:
    Pages m_pages{1};
    Rows m_rows;
    Filler m_fill;
    Ref<Pager> m_pager;
};
