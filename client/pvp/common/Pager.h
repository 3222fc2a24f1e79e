#pragma once
// The four arrows and the "2/5" below a list; the style "Pager" has them. It only says which page is wanted,
// so it also serves lists whose pages the server sends. PagedRows turns those that the client holds whole.
#include <string>

#include "client/base/ui/CBaseView.h"

class Pager final : public CBaseView {
public:
    // `wanted` gets a page from 1 to the last, never the one that is shown. Empty without a bar.
    static Ref<Pager> Link(Ref<SceneObject> bar, Action<int> wanted);
    void Show(int page, int last, std::string label = {});  // "page/last" unless there is a label

private:
    void TurnBy(int pages);
    void ForgetTurns() { m_page = m_shown; }  // the server has sent none of these pages

    Action<int> m_wanted;
    int m_page = 1, m_shown = 1, m_last = 1;
};
