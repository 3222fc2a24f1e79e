#include "client/shop/topup/CWalletPlugin.h"

#include <fmt/format.h>

#include "client/base/app/Managers.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Tell.h"
#include "engine/app/PhonePayments.h"
#include "engine/resource/Config.h"

void CWalletPlugin::BuyGold(const TopUp::Order& order) {
    if (m_running.Done()) m_running = Run(Pay(order));
}

Routine CWalletPlugin::Pay(TopUp::Order order) {
    const PhonePayments::WalletOrder paid{
        .partner = Config::Text("wallet.partner"),
        .seller = Config::Text("wallet.seller"),
        .privateKey = Config::Text("wallet.privateKey"),
        .notifyAddress = TopUp::Address("topUp.notify", "/AliPay/AliPay.aspx"),
        .number = "A_91_" + TopUp::NewOrderNumber(order),
        .title = order.title,
        .body = "APP Test",
        .amount = fmt::format("{}.{:02}", order.cents / 100, order.cents % 100)};
    if (!PhonePayments::current || paid.partner.empty() || paid.seller.empty() || paid.privateKey.empty() ||
        paid.notifyAddress.empty()) {
        Tell(TopUp::kNotAvailable);
        co_return;
    }
    const Subject sameSession = InThisSession({});
    const Requester reason = Ref<Tracked>(this);
    Manager<CLoadingAnimManager>()->NeedShowLoadAdd(reason);
    co_await Seconds(1);
    Manager<CLoadingAnimManager>()->NeedShowLoadRemove(reason);
    if (sameSession()) PhonePayments::current->PayByWallet(paid);
}
