/*
 * Turns taps on the arrows into requests for a page. Link binds each arrow to TurnBy with its
 * step; TurnBy moves m_page ahead at once and calls m_wanted, while m_shown stays at the page last
 * drawn. Show brings the two together again and cancels the timer that would put m_page back.
 */
#include "client/pvp/common/Pager.h"

#include <algorithm>

#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "engine/text/Label.h"

namespace {

// The clamp in TurnBy makes the first or the last page of so large a step.
constexpr int kAllTheWay = 1'000'000;
constexpr double kSecondsForAnswer = 5;
constexpr std::pair<const char*, int> kArrows[] = {{"Btn_arrow_First", -kAllTheWay},
                                                   {"Btn_arrow_Left", -1},
                                                   {"Btn_arrow_Right", 1},
                                                   {"Btn_arrow_last", kAllTheWay}};

}  // namespace

Ref<Pager> Pager::Link(Ref<SceneObject> bar, Action<int> wanted) {
    if (!bar) return nullptr;
    const auto pager = bar->GetOrAdd<Pager>();
    pager->m_wanted = std::move(wanted);
    for (const auto& [arrow, pages] : kArrows) pager->OnClick(arrow, &Pager::TurnBy, pages);
    pager->Show(1, 1);
    return pager;
}

void Pager::Show(int page, int last, std::string label) {
    CancelDelayed(&Pager::ForgetTurns);
    m_page = m_shown = page;
    m_last = last;
    for (const auto& [arrow, pages] : kArrows)
        if (const auto button = Child<Button>(arrow)) button->SetUsable(pages < 0 ? page > 1 : page < last);
    g_Func::SetLabelShow(Child<Label>("Label_Page"),
                         label.empty() ? Format("{0}/{1}", page, m_last) : std::move(label));
}

void Pager::TurnBy(int pages) {
    if (m_last < 1) return;  // the server gives an empty list no pages
    const int page = std::clamp(m_page + pages, 1, m_last);
    if (std::exchange(m_page, page) == page) return;  // a second tap goes on from there
    CancelDelayed(&Pager::ForgetTurns);
    // Must start before m_wanted: PagedRows calls Show within that call, and Show has to find the
    // timer to cancel it.
    Delay(kSecondsForAnswer, &Pager::ForgetTurns);
    m_wanted(page);
}
