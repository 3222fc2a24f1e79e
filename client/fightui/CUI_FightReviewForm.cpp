/*
 * Shows the recorded fights page by page and passes the player's wishes to the store of
 * recordings. Whatever changes the page or a mark ends in ShowPage, which reads the store again
 * and fills the ten rows. The handlers carry the number of a fight in the store and not its row,
 * so they are set anew with each filling.
 */
#include "client/fightui/CUI_FightReviewForm.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/types/Format.h"
#include "client/base/types/OleDate.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/DimUnless.h"
#include "client/fight/replay/CFightReviewManage.h"
#include "engine/input/WidgetEvents.h"
#include "engine/text/Label.h"
#include "engine/widgets/Toggle.h"

using g_Func::GetChildComponent;

namespace {

constexpr int kRows = 10;
constexpr int kEmptyRow = 1400500;

// Rounds up: 10 fights make one page, and 25 make (25 + 9) / 10 = 3. With none there is still page
// 1, which the clamp in ShowPage needs as its upper end.
int PageCount() { return std::max(1, (Manager<CFightReviewManage>()->GetCount() + kRows - 1) / kRows); }

}  // namespace

void CUI_FightReviewForm::OnCreateDo() {
    OnClick("Btn_Close_s", &CUI_FightReviewForm::Disappear);
    OnClick("Btn_LeftArrow", &CUI_FightReviewForm::TurnPage, -1);
    OnClick("Btn_RightArrow", &CUI_FightReviewForm::TurnPage, 1);
    DimUnless::On(Child("Btn_LeftArrow"), [this] { return m_iCurrentPage > 1; });
    DimUnless::On(Child("Btn_RightArrow"), [this] { return m_iCurrentPage < PageCount(); });
    m_FightReviews = Rows(Child("Grid_parent/01"));
}

void CUI_FightReviewForm::ShowPage(int page) {
    const auto store = Manager<CFightReviewManage>();
    // TurnPage relies on this: a step beyond either end stays on the first or last page.
    m_iCurrentPage = std::clamp(page, 1, PageCount());
    g_Func::SetLabelShow(Child<Label>("Lab_Title3"), Format("{0}/{1}", m_iCurrentPage, PageCount()));
    m_FightReviews.Fill(kRows, [&](Ref<SceneObject> row, int index) {
        // Fights count from 1: on page 3 the row with index 4 shows number 25. Past the last fight
        // GetData gives null, and the row says that it is empty.
        const int number = (m_iCurrentPage - 1) * kRows + index + 1;
        const CFightReviewData* fight = store->GetData(number);
        g_Func::SetLabelShow(GetChildComponent<Label>(row, "Lab_Title"),
                             fight ? OleDate::Text(fight->Time, "yyyyMMdd HH:mm") : gString::STR(kEmptyRow));
        if (const auto keep = GetChildComponent<Toggle>(row, "CheckBox")) {
            // Set silently, as otherwise filling the row could call DoChangeSaveStatus, which
            // fills the page again.
            keep->SetSilently(fight && fight->SaveStatus);
            keep->onChange.Set(
                Action<Ref<Toggle>>::To(this, &CUI_FightReviewForm::DoChangeSaveStatus, number));
        }
        if (const auto play = GetChildComponent<Button>(row, "btn_Start")) {
            g_Func::SetGOActive(play, fight != nullptr);
            play->onClick.Set(Callback::To(this, &CUI_FightReviewForm::DoRePlay, number));
        }
    });
}

void CUI_FightReviewForm::DoChangeSaveStatus(int number, Ref<Toggle> toggle) {
    Manager<CFightReviewManage>()->ChangeSaveStatus(toggle->Value(), number);
    // The marks are read back from the store, so the box shows what is kept there even if the
    // change wasn't accepted.
    ShowPage(m_iCurrentPage);
    WidgetEvents::LetRead(&toggle->Object());  // another fight may have its row now
}

void CUI_FightReviewForm::DoRePlay(int number) {
    // The list stays open when the replay doesn't start.
    if (Manager<CFightReviewManage>()->DoPlayFightReview(number)) Disappear();
}
