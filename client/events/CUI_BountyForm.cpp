/*
 * Shows a menu of the running event as a form with two pages, one to choose among four tasks and
 * one for the task accepted. SetEventData picks the page by the length of the menu, and each
 * button ends in Answer, which hands CEventManage the code of a menu line.
 */
#include "client/events/CUI_BountyForm.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CTalkDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Tell.h"
#include "client/events/CEventManage.h"
#include "engine/text/Label.h"

namespace {

constexpr int kChooseFirst = 2000140;
constexpr size_t kLinesOfAnOffer = 8, kLinesOfATask = 5;

// The buttons that stand for a line of the menu.
constexpr std::pair<const char*, int> kChoices[] = {{"Step_1/Btn_Renew_1", 4},
                                                    {"Step_1/Btn_Renew_2", 5},
                                                    {"Step_2/Btn_Done", 0},
                                                    {"Step_2/Btn_Renew_1", 1},
                                                    {"Step_2/Btn_Renew_2", 2}};

std::string TaskButton(int idx) { return Format("Step_1/List/OneInfo_{0:D}", idx); }

}  // namespace

void CUI_BountyForm::SetEventData(const TSurface& aSurface, const std::array<uint16_t, 4>& aAddition) {
    nowAddition = aAddition;
    m_accepted = aSurface.Sentence.empty() ? 0 : aSurface.Sentence[0].DBNo;
    // The number of lines tells the two menus apart; with any other number the page stays as it
    // was.
    if (aSurface.Sentence.size() == kLinesOfAnOffer) nowStep = 1;
    if (aSurface.Sentence.size() == kLinesOfATask) nowStep = 2;
    Appear();
}

void CUI_BountyForm::OnCreateDo() {
    for (int idx = 1; idx <= std::ssize(nowAddition); ++idx)
        OnClick(TaskButton(idx), &CUI_BountyForm::DoChoose, idx);
    // These buttons answer with a fixed line, whatever is selected.
    for (const auto& [path, line] : kChoices)
        OnSpend(path, &CUI_BountyForm::Answer, EveConst::Answer_Item + line);
    OnClick("Step_1/Btn_Accept", &CUI_BountyForm::DoAccept);
    for (const char* path : {"Step_1/Btn_Close", "Step_2/Btn_Close"}) OnClick(path, &CUI_BountyForm::DoClose);
}

void CUI_BountyForm::SetShowData() {
    const auto write = [&](const std::string& line, uint16_t talk) {
        // A talk number of 0 stands for an empty row, whose label is cleared.
        g_Func::SetLabelShow(Child<Label>(line + "/Label_Name"),
                             talk ? DataMgrs::TalkData->GetTalkMemo(talk) : "");
    };
    g_Func::SetGOActive(Child("Step_1"), nowStep != 2);
    g_Func::SetGOActive(Child("Step_2"), nowStep == 2);
    for (int idx = 1; idx <= std::ssize(nowAddition); ++idx) {
        write(TaskButton(idx), nowAddition[idx - 1]);
        if (const auto button = Child<Button>(TaskButton(idx)))
            button->SetNormalPicture(idx == selectedIdx ? "Row_On" : "Row");
    }
    write("Step_2/List/OneInfo_1", m_accepted);
}

void CUI_BountyForm::DoChoose(int idx) {
    selectedIdx = idx;
    SetShowData();
}

void CUI_BountyForm::DoAccept() {
    if (!selectedIdx) return Tell(kChooseFirst);
    nowStep = 2;
    // Buttons count from 1 and menu lines from 0, so the third task is answered with Answer_Item +
    // 2.
    Answer(EveConst::Answer_Item + selectedIdx - 1);
}

void CUI_BountyForm::DoClose() {
    // Closing the list of offers drops the choice, so the next one opens with none marked.
    if (nowStep == 1) selectedIdx = 0;
    Answer(EveConst::Answer_Close);
}

void CUI_BountyForm::Answer(int code) {
    Disappear();
    // AnswerMenu ignores the code if the menu is no longer open, so a late click only closes the
    // form.
    Manager<CEventManage>()->AnswerMenu(code);
}
