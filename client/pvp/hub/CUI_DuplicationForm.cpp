/*
 * Pairs the hub pages found in the template with their tabs and keeps one page at a time in view.
 * Opening the form, clicking a tab and SetChoosePageByDupStatus all end in DoChoosePage, which
 * leaves the old page before it shows the new one. OnFrame works on the page in m_inView, and
 * hiding the form empties that again.
 */
#include "client/pvp/hub/CUI_DuplicationForm.h"

#include <algorithm>
#include <array>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/MainButton.h"
#include "client/chars/Cplayer.h"
#include "client/hud/HintMarks.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "engine/text/Label.h"
#include "engine/widgets/Grid.h"
#include "engine/widgets/Toggle.h"

using g_Func::SetGOActive;

namespace {

const MainButton<CUI_DuplicationForm> kButton("Btn_BackGround_1/Btn_7");

// In the order of E_Page.
constexpr std::array kTabNames{"Btn_Duninfo",  "Btn_Dunmember", "Btn_Selectdun",
                               "Btn_Activity", "Btn_TeamFight", "Btn_Exchange"};

}  // namespace

void CUI_DuplicationForm::OnCreateDo() {
    OnClick("Base/Btn_X_Close", &CUI_DuplicationForm::Disappear);
    for (const char* name : kTabNames) SetGOActive(Child(name), false);
    m_startCount = Child<Label>("Base/Pages/Label_Dunprompt/Label_Level");
    m_invitation = Child("Hint_Cooperate");
    m_tabs.clear();
    for (const auto& page : FShowObj()->GetAllBelow<HubPage>()) {
        const E_Page number = page->Page();
        // E_Page counts from 1 and the names from 0: Activity is 4 and takes kTabNames[3],
        // "Btn_Activity".
        const auto toggle = Child<Toggle>(kTabNames.at(static_cast<size_t>(number) - 1));
        m_tabs.push_back({page, toggle});
        SetGOActive(page, false);
        if (toggle)
            toggle->onChange.Set(Action<Ref<Toggle>>::Do(this, [this, number](Ref<Toggle> changed) {
                if (changed->Value()) DoChoosePage(number);
            }));
    }
}

void CUI_DuplicationForm::OpenOn(E_Page page) {
    // Set before Appear, since OnAppearDo reads it to choose the first page.
    m_wanted = page;
    Appear();
}

void CUI_DuplicationForm::OnShowStateChange() {
    CBaseForm::OnShowStateChange();
    if (Visible()) return;
    // The wish holds for one opening; kept longer, it would also steer the next plain Appear.
    m_wanted.reset();
    LeavePage();
}

void CUI_DuplicationForm::OnAppearDo() {
    SetPageBtnActive();
    if (CDuplicationManager::UseDuplicationForm()) {
        Manager<HintMarks>()->SaveDupRedHintStatus();
        CDuplicationManager::AskForList();
    }
    // DoChoosePage returns false for a page that isn't offered, so the next in the row gets its
    // turn.
    for (const E_Page page :
         {m_wanted.value_or(E_Page::Choose), E_Page::Choose, E_Page::CooperateFight, E_Page::Activity})
        if (DoChoosePage(page)) return;
}

void CUI_DuplicationForm::OnFrame() {
    if (!m_inView) return;
    g_Func::SetLabelShow(m_startCount, std::to_string(Manager<CDuplicationManager>()->StartCount()));
    SetGOActive(m_invitation, Manager<HintMarks>()->All()[HintMarks::CooperatePK].active &&
                                  m_inView->Page() != E_Page::CooperateFight);
}

void CUI_DuplicationForm::SetChoosePageByDupStatus() {
    const auto player = QZ::InGamePlayer();
    if (!player || !Visible()) return;
    SetPageBtnActive();
    DoChoosePage(player->DupStatus.Scene != 0 ? E_Page::Info : E_Page::Choose);
}

void CUI_DuplicationForm::SetPageBtnActive() {
    const auto isOffered = [](const Tab& tab) { return tab.page && tab.page->Offered(); };
    for (const Tab& tab : m_tabs) SetGOActive(tab.toggle, isOffered(tab));
    const auto bar = Child<Grid>("Grid_ActivityList");
    SetGOActive(bar, std::ranges::count_if(m_tabs, isOffered) > 1);  // a single page is no choice
    if (bar) bar->Layout();
}

bool CUI_DuplicationForm::DoChoosePage(E_Page number) {
    const auto chosen = std::ranges::find_if(m_tabs, [&](const Tab& tab) {
        return tab.page && tab.page->Page() == number && tab.page->Offered();
    });
    if (chosen == m_tabs.end()) return false;
    // A page already in view isn't left and filled again.
    if (chosen->page == m_inView) return true;
    LeavePage();
    // The toggles must follow the page also when code and not a click has chosen it.
    for (const Tab& tab : m_tabs)
        if (tab.toggle) tab.toggle->SetSilently(tab.page == chosen->page);
    // True for Info, Member and Choose, the first three values of E_Page, so their order matters
    // here.
    SetGOActive(Child("Label_Dunprompt"), number <= E_Page::Choose);
    m_inView = chosen->page;
    SetGOActive(m_inView, true);
    m_inView->OnAppearDo();
    return true;
}

void CUI_DuplicationForm::LeavePage() {
    // m_inView is emptied before OnLeave runs, so whatever asks InView during that call no longer
    // finds the page.
    const auto page = std::exchange(m_inView, nullptr);
    if (page) page->OnLeave();
    SetGOActive(page, false);
}
