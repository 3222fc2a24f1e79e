#include "client/shop/topup/CMessengerPlugin.h"

#include <fmt/format.h>

#include <map>
#include <optional>
#include <pugixml.hpp>
#include <set>
#include <sstream>

#include "client/base/types/TMD5.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Refusals.h"
#include "engine/app/PhonePayments.h"
#include "engine/core/Log.h"
#include "engine/resource/Config.h"

namespace {

constexpr int kInstallMessenger = 1500086;
constexpr const char* kWho = "CMessengerPlugin";

using Fields = std::map<std::string, std::string>;  // in the order in which they are signed

std::string AppId() { return Config::Text("messenger.app"); }
std::string Merchant() { return Config::Text("messenger.merchant"); }
std::string Key() { return Config::Text("messenger.key"); }
std::string NotifyAddress() { return TopUp::Address("topUp.notify", "/WeiXin/AddPoint.aspx"); }

std::string ServiceAddress() {  // empty unless it is safe from listeners
    const std::string address = TopUp::Address("messenger.orders", "/pay/unifiedorder");
    const bool local = address.starts_with("http://127.0.0.1:") && address.find('@') == std::string::npos;
    return local || address.starts_with("https://") ? address : "";
}

std::string Sign(const Fields& fields) {
    std::string text;
    for (const auto& [name, value] : fields)
        if (name != "sign" && !value.empty()) text += name + "=" + value + "&";
    return TMD5::ToMD5(text + "key=" + Key());
}

std::string OrderDocument(const TopUp::Order& order) {
    const Fields fields{
        {"appid", AppId()},
        {"attach", fmt::format("{},091,{},{},{}", order.player, order.database, order.server, order.account)},
        {"body", order.title},
        {"mch_id", Merchant()},
        {"nonce_str", TopUp::RandomText(21)},
        {"notify_url", NotifyAddress()},
        {"out_trade_no", "A" + TopUp::NewOrderNumber(order)},
        {"total_fee", std::to_string(order.cents)},
        {"trade_type", "APP"}};
    pugi::xml_document document;
    pugi::xml_node root = document.append_child("xml");
    for (const auto& [name, value] : fields) root.append_child(name.c_str()).text() = value.c_str();
    root.append_child("sign").text() = Sign(fields).c_str();
    std::ostringstream text;
    document.save(text, "", pugi::format_raw | pugi::format_no_declaration);
    return text.str();
}

// Nothing unless the service has taken the order and signed that. The parser knows no outside entities.
std::optional<Fields> ReadAnswer(const std::string& text) {
    const auto refuse = [](const char* why) {
        Log::Warning(kWho, "the answer to the order {}", why);
        return std::nullopt;
    };
    pugi::xml_document document;
    if (!document.load_buffer(text.data(), text.size())) return refuse("is no XML");
    Fields fields;
    std::set<std::string> quoted;
    for (const pugi::xml_node element : document.document_element().children()) {
        if (!fields.emplace(element.name(), element.child_value()).second) return refuse("has a value twice");
        if (element.first_child().type() == pugi::node_cdata) quoted.insert(element.name());
    }
    if (fields["return_code"] != "SUCCESS" || fields["result_code"] != "SUCCESS")
        return refuse("is a refusal");
    if (fields["sign"] != Sign(fields)) return refuse("has a wrong signature");
    for (const char* name : {"appid", "nonce_str", "mch_id", "prepay_id"})
        if (!quoted.contains(name) || fields[name].empty()) return refuse("lacks a value");
    return fields;
}

PhonePayments::MessengerOrder PaymentOf(const Fields& answer) {
    PhonePayments::MessengerOrder order{.app = answer.at("appid"),
                                        .nonce = answer.at("nonce_str"),
                                        .package = "Sign=WXPay",
                                        .partner = answer.at("mch_id"),
                                        .prepayment = answer.at("prepay_id"),
                                        .timeStamp = std::to_string(TopUp::UnixTime())};
    order.signature = Sign({{"appid", order.app},
                            {"noncestr", order.nonce},
                            {"package", order.package},
                            {"partnerid", order.partner},
                            {"prepayid", order.prepayment},
                            {"timestamp", order.timeStamp}});
    return order;
}

}  // namespace

void CMessengerPlugin::BuyGold(const TopUp::Order& order) {
    if (!m_running.Done()) return;
    PhonePayments* phone = PhonePayments::current;
    if (!phone || AppId().empty() || Merchant().empty() || Key().empty() || NotifyAddress().empty() ||
        ServiceAddress().empty())
        return Tell(TopUp::kNotAvailable);
    phone->RegisterWithMessenger(AppId());
    if (!phone->IsMessengerInstalled() || !phone->CanMessengerPay()) return Tell(kInstallMessenger);
    m_running = Run(PostUnifiedOrder(order));
}

Routine CMessengerPlugin::PostUnifiedOrder(TopUp::Order order) {
    const Subject sameSession = InThisSession({});
    WebRequest::Options options = TopUp::ServiceOptions();
    options.contentType = "text/xml; charset=utf-8";
    const WebRequestPtr request = WebRequest::Post(ServiceAddress(), OrderDocument(order), options);
    co_await TopUp::Await(request);
    if (!sameSession()) co_return;

    if (!TopUp::Succeeded(*request)) Log::Warning(kWho, "the order wasn't placed: {}", request->Error());
    if (const auto answer = TopUp::Succeeded(*request) ? ReadAnswer(request->Text()) : std::nullopt)
        PhonePayments::current->PayByMessenger(PaymentOf(*answer));
    else
        Tell(TopUp::kFailed);
}
