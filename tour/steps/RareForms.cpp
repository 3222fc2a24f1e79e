// The step `show NAME`: forms that nothing in the sample world opens.
#include "client/activities/games/CUI_DrawbadgeForm.h"
#include "client/base/app/Managers.h"
#include "client/base/resources/CUI_DownLoadCheck.h"
#include "client/base/ui/CBlackMask.h"
#include "client/base/ui/UIHandle.h"
#include "client/events/CEventManage.h"
#include "client/events/CUI_BountyForm.h"
#include "client/hud/CShortMsgForm.h"
#include "client/items/forms/KeepForms.h"
#include "client/shop/CAdvertisementForm.h"
#include "engine/app/Driver.h"

namespace {

// Each instance is a plain function without arguments, so it fits into the table below beside the
// lambdas, which capture nothing.
template <class T>
void Toggle() {
    Form<T>()->TriggerAppear();
}

void Show(Driver& driver, const Driver::Words& words) {
    static const std::map<std::string, void (*)()> kForms{
        {"bounty",
         [] {
             TSurface menu;
             // The menu isn't read from any table here, so its eight sentences are made by hand
             // and stay empty.
             menu.Sentence.resize(8);
             Form<CUI_BountyForm>()->SetEventData(menu, {1001, 1002, 1003, 0});
         }},
        {"download", [] { Form<CUI_DownLoadCheck>()->ShowMsg("要下载 120 MB 的资源吗？", false, {}, {}); }},
        {"short-message", [] { Form<CShortMsgForm>()->showMsg("现在不能这样做。", 1, nullptr, false); }},
        {"mask", Toggle<CBlackMask>},
        {"keep-pet", Toggle<CUI_KeepPetForm>},
        {"keep-furniture", Toggle<CUI_KeepUtensilForm>},
        {"trade-pet", Toggle<CUI_TradePetForm>},
        {"trade-furniture", Toggle<CUI_TradeUtensilForm>},
        {"badges", Toggle<CUI_DrawbadgeForm>},
        {"advert", Toggle<CAdvertisementForm>},
    };
    // A name that isn't in the table makes at throw, so the step fails instead of calling nothing.
    kForms.at(words[0])();
    // The form goes through one frame before the next step of the script looks at it.
    driver.Frame();
}

// Exactly one word is accepted, which is why Show may read words[0] unchecked.
const Driver::Steps kSteps{{"show", 1, 1, Show}};

}  // namespace
