#include "client/shop/topup/CUI_Exchange.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/TMD5.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/WebPage.h"
#include "client/chars/Cplayer.h"
#include "client/login/MemberPage.h"
#include "client/shop/CShoppingManager.h"
#include "client/shop/topup/CExchangeData.h"
#include "client/shop/topup/CMessengerPlugin.h"
#include "client/shop/topup/CWalletPlugin.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/resource/Config.h"
#include "engine/text/Label.h"
#include "engine/text/Utf8.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/TextInput.h"

using namespace g_Func;

namespace {

constexpr const char* kWho = "CUI_Exchange";
constexpr int kBecomeMember = 1500089, kCheckFailed = 1500090, kWrongLength = 1801001,
              kGoOnInBrowser = 1500043;
constexpr int kGameCardType = 2, kPointCardType = 3;
constexpr int kNoMember = 0, kMember = 1, kUnknown = -1;

// The service may wrap its object in other text.
std::string_view FirstJsonObject(std::string_view text) {
    for (size_t from = text.find('{'); from != text.npos;) {
        const size_t to = text.find_first_of("}\n", from);
        if (to != text.npos && text[to] == '}') return text.substr(from, to - from + 1);
        from = text.find('{', to);
    }
    return {};
}

int64_t MembershipOf(const WebRequest& request) {
    const auto fail = [](const std::string& why) {
        Log::Info(kWho, "{}", why);
        return kUnknown;
    };
    if (!TopUp::Succeeded(request)) return fail("error" + request.Error());
    const std::string text = request.Text();
    if (text.empty() || text.front() == '<') return fail("訊息是空的");
    const auto reply = nlohmann::json::parse(FirstJsonObject(text), nullptr, false);
    if (!reply.contains("Result") || !reply["Result"].is_number_integer())
        return fail("the reply has no result");
    return reply["Result"].get<int64_t>();
}

bool OpenPage(const std::string& address) { return ShowWebPage(address, TopUp::kNotAvailable); }

TopUp::Order OrderOfPlayer() {
    const Cplayer& me = *QZ::InGamePlayer();
    const ServerSettings& server = *Manager<ServerSettings>();
    return {me.ID(), server.DatabaseID(), server.ServerID(), me.m_strAccount};
}

}  // namespace

// --- The web page

void CUI_Exchange::CheckIsMember() {
    if (!m_memberCheck.Done() || !QZ::InGamePlayer()) return;
    const std::string address = TopUp::Address("topUp.memberCheck", "/Is_Mem.aspx");
    if (address.empty()) return Tell(TopUp::kNotAvailable);
    const TopUp::Order who = OrderOfPlayer();
    m_memberCheck = Run(
        Poster(fmt::format("{}?GameName={}&ServerID={}", address, Web::Escape(who.account), who.database)));
}

Routine CUI_Exchange::Poster(std::string address) {
    const Subject sameSession = InThisSession({});
    const WebRequestPtr request = WebRequest::Get(address, TopUp::ServiceOptions());
    co_await TopUp::Await(request);
    if (!sameSession()) co_return;
    const int64_t membership = MembershipOf(*request);
    if (membership == kMember)
        TriggerAppear();
    else if (membership == kNoMember)
        Ask(gString::STR(kBecomeMember), {}, Callback::Do(this, [] {
                MemberPage::IsOffered() ? MemberPage::OpenForPlayer() : Tell(TopUp::kNotAvailable);
            }));
    else
        Tell(kCheckFailed);
}

void CUI_Exchange::TriggerAppear() { OpenPage(TopUp::Address("topUp.pages", "/charge/bankcharge.aspx")); }

// --- The form

void CUI_Exchange::OnCreate() {
    CBaseForm::OnCreate();
    SetCloseDestroyed(true);  // and with it what was typed
}

void CUI_Exchange::OnCreateDo() {
    using namespace CExchangeData;
    m_packages = Rows(Child("Package"));
    for (const int channel : {GameCard, Wallet, Messenger})
        OnClick(fmt::format("ChoseKind/{}", channel), &CUI_Exchange::OnClickChoseKind, channel);
    OnClick(fmt::format("ChoseKind/{}", int{PointCard}), &CUI_Exchange::OpenCard, kPointCardType);
    OnClick("Btn_GameCard", &CUI_Exchange::OpenCard, kGameCardType);
    OnClick("Btn_CardBilling", &CUI_Exchange::OpenCardBilling);
    OnClick("Btn_Refill", &CUI_Exchange::OnClickCardRefill);
    OnClick("Btn_Close", &CUI_Exchange::Disappear);
}

void CUI_Exchange::ShowPanel(std::string_view name) {
    for (const char* panel : {"ChoseKind", "ChosePoint", "Card"}) SetGOActive(Child(panel), panel == name);
}

void CUI_Exchange::OnClickChoseKind(int channel) {
    ShowPanel("ChosePoint");
    SetGOActive(Child("GameCardWays"), channel == CExchangeData::GameCard);
    const auto packages = CExchangeData::PackagesOf(channel);
    m_packages.Fill(static_cast<int>(packages.size()), [&](Ref<SceneObject> row, int index) {
        row->SetName(std::to_string(index + 1));
        SetLabelShow(GetChildComponent<Label>(row, "Label_Points"), std::to_string(packages[index].points));
        SetLabelShow(GetChildComponent<Label>(row, "Label_Price"),
                     packages[index].Price() + " " + CExchangeData::CurrencyOf(channel));
        if (const auto button = row->Get<Button>())
            button->onClick.Set(Callback::To(this, &CUI_Exchange::OnList1TagUp, channel, index));
    });
    if (const auto scroll = Child<ScrollView>("Packages")) scroll->ToStart();
}

void CUI_Exchange::OnList1TagUp(int channel, int package) {
    const CExchangeData::Package& chosen = CExchangeData::PackagesOf(channel)[package];
    TopUp::Order order = OrderOfPlayer();
    order.cents = chosen.cents;
    order.title = fmt::format("{} Gem", chosen.points);
    if (channel == CExchangeData::Wallet) Object().GetOrAdd<CWalletPlugin>()->BuyGold(order);
    if (channel == CExchangeData::Messenger) Object().GetOrAdd<CMessengerPlugin>()->BuyGold(order);
}

void CUI_Exchange::OpenCard(int cardType) {
    m_cardType = cardType;
    ShowPanel("Card");
}

void CUI_Exchange::OnClickCardRefill() {
    const auto number = Child<TextInput>("Input_Field"), password = Child<TextInput>("Input_Pass");
    if (!number || !password || OrderOfPlayer().account.empty()) return;
    for (const auto& input : {number, password})
        if (const auto length = Utf8::Count(input->Value()); length < 10 || length > 16)
            return Tell(kWrongLength);
    CShoppingManager::SendCardAddMoney(m_cardType, number->Value(), password->Value());
    Disappear();
}

void CUI_Exchange::OpenCardBilling() {
    const std::string page = TopUp::Address("topUp.cardBilling", "/PaymentSelect.aspx");
    const std::string salt = Config::Text("topUp.cardSalt");
    if (page.empty() || salt.empty()) return Tell(TopUp::kNotAvailable);
    const TopUp::Order who = OrderOfPlayer();
    const std::string hash =
        Lower(TMD5::ToMD5(fmt::format("91{}{}{}{}", who.player, who.database, who.server, salt)));
    if (OpenPage(fmt::format("{}?gameType=91&userId={}&serverId={}&flow={}&hash={}", page, who.player,
                             who.database, who.server, hash)))
        Tell(kGoOnInBrowser);
}
