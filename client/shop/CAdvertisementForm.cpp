/*
 * Shows an offer and takes the player through buying it. The click leads to AskBuyFunc, which asks
 * for confirmation, and the confirmation leads to DoBuyFunc, which sends the request. Whether the
 * form may be seen at all is decided in SetVisible with CAdvertisementManager's answers.
 */
#include "client/shop/CAdvertisementForm.h"

#include "client/base/app/Managers.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/hud/CShortMsgForm.h"
#include "client/shop/CAdvertisementManager.h"
#include "client/shop/CShoppingManager.h"
#include "engine/widgets/Toggle.h"

namespace {

constexpr uint32_t C_FunCost = 199;
constexpr int kBuyIt = 1400146, kTooFewPoints = 1400145;

bool CanPay() { return Manager<CShoppingManager>()->SavePoint() >= C_FunCost; }

}  // namespace

// A request to show the form is turned into hiding it when either condition holds, so callers
// needn't check them first.
void CAdvertisementForm::SetVisible(bool visible) {
    CBaseForm::SetVisible(visible && !CAdvertisementManager::IsPayedMoney() &&
                          !CAdvertisementManager::TodayNoShow());
}

void CAdvertisementForm::OnCreateDo() {
    OnClick("Btn_Close", &CAdvertisementForm::Disappear);
    OnClick("Btn_Buy", &CAdvertisementForm::AskBuyFunc);
    if (const auto box = Child<Toggle>("Toggle_TodayNoShow"))
        box->onChange.Set(Action<Ref<Toggle>>::Do(
            this, [](Ref<Toggle> changed) { CAdvertisementManager::SetTodayNoShow(changed->Value()); }));
}

void CAdvertisementForm::OnAppearDo() {
    // Set silently, since running onChange here would store a choice that the player didn't make.
    if (const auto box = Child<Toggle>("Toggle_TodayNoShow")) box->SetSilently(false);
}

void CAdvertisementForm::AskBuyFunc() {
    if (m_purchase.Waiting()) return;
    if (!CanPay()) return Tell(kTooFewPoints);
    Form<CShortMsgForm>()->Ask(gString::STR(kBuyIt, C_FunCost), {},
                               Callback::To(this, &CAdvertisementForm::DoBuyFunc));
}

// Both conditions are checked again, because the balance and the paid mark may have changed while
// the question was open.
void CAdvertisementForm::DoBuyFunc() {
    if (CAdvertisementManager::IsPayedMoney()) return;
    if (!CanPay()) return Tell(kTooFewPoints);
    m_purchase.Send(106, 1);
}
