// Topping up, against web services on loopback and a phone that only records.
#include <condition_variable>
#include <pugixml.hpp>
#include <regex>

#include "client/base/types/TMD5.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/shop/topup/CUI_Exchange.h"
#include "engine/app/PhonePayments.h"
#include "engine/resource/Config.h"
#include "engine/resource/Files.h"
#include "sample/server/WebServer.h"
#include "tests/client/fixtures/GameTest.h"
#include "tests/engine/TestFolder.h"

namespace {

using Texts = std::vector<std::string>;

struct Recorder : PhonePayments {
    std::vector<WalletOrder> wallet;
    std::vector<MessengerOrder> messenger;
    void PayByWallet(const WalletOrder& order) override { wallet.push_back(order); }
    void PayByMessenger(const MessengerOrder& order) override { messenger.push_back(order); }
    void RegisterWithMessenger(const std::string&) override {}
    bool IsMessengerInstalled() override { return true; }
    bool CanMessengerPay() override { return true; }
};

class TopUp : public GameTest {
protected:
    static constexpr const char* kLate = "late";

    TopUp() {
        const auto serve = [this](const httplib::Request& request, httplib::Response& answer) {
            std::unique_lock lock(m_mutex);
            m_requests.push_back(request.target + request.body);
            answer.set_content(m_answer, "text/plain");
            m_change.wait(lock, [this] { return m_answer != kLate; });
        };
        m_server.Get("/Is_Mem.aspx", serve).Post("/pay/unifiedorder", serve);
        m_server.Begin();
        for (const char* key : kAddresses)
            Config::Override(key, "http://127.0.0.1:" + std::to_string(m_server.Port()));
        for (const char* key : kAccounts) Config::Override(key, key);
        PhonePayments::current = &phone;
        Me()->m_strAccount = "a&b";
    }
    ~TopUp() override {
        AnswerWith("");
        PhonePayments::current = nullptr;
        for (const char* key : kAddresses) Config::Override(key, "");
        for (const char* key : kAccounts) Config::Override(key, "");
        Config::Override("topUp.patience", "15");
    }
    void AnswerWith(const std::string& text) {
        const std::lock_guard lock(m_mutex);
        m_answer = text;
        m_change.notify_all();
        Config::Override("topUp.patience", text == kLate ? "1" : "600");
    }
    Texts Requests() {
        const std::lock_guard lock(m_mutex);
        return m_requests;
    }
    void AwaitEnd() {
        for (int i = 0; i < 20000 && Manager<CLoadingAnimManager>()->IsShowing(); ++i) {
            Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_FALSE(Manager<CLoadingAnimManager>()->IsShowing());
    }
    void OrderTwice() {  // as a shaky finger does
        for (int i = 0; i < 2; ++i) Find("Packages/1")->Get<Button>()->onClick();
    }

    Recorder phone;

private:
    static constexpr const char* kAddresses[] = {"topUp.memberCheck", "topUp.notify", "messenger.orders"};
    static constexpr const char* kAccounts[] = {"wallet.partner", "wallet.seller",      "wallet.privateKey",
                                                "messenger.app",  "messenger.merchant", "messenger.key"};
    std::mutex m_mutex;
    std::condition_variable m_change;
    std::string m_answer;
    Texts m_requests;
    WebServer m_server{4};
};

TEST_F(TopUp, TheMemberCheckEndsWithEveryAnswer) {
    const std::pair<const char*, Texts> kCases[] = {{R"({"Result":1})", {"#2460001"}},  // no pages are set
                                                    {R"({"Result":2})", {"#1500090"}},
                                                    {R"({"Result":"1"})", {"#1500090"}},
                                                    {R"({"Result":1)", {"#1500090"}},
                                                    {R"(<p>{"Result":1})", {"#1500090"}},
                                                    {kLate, {"#1500090"}},
                                                    {R"(ok({"Result":0});)", {}}};
    for (const auto& [answer, told] : kCases) {
        AnswerWith(answer);
        Form<CUI_Exchange>()->CheckIsMember();
        AwaitEnd();
        EXPECT_EQ(Told(), told) << answer;
    }
    EXPECT_TRUE(Shown("Form_WarningMsg"));
    EXPECT_EQ(Requests().front(), "/Is_Mem.aspx?GameName=a%26b&ServerID=0");
}

TEST_F(TopUp, TheBrowserGetsThePagesOfMembersAndOfCardBilling) {
    const TestFolder folder;
    const std::string seen = folder.Path("seen"), path = std::getenv("PATH");
    const std::string browser =
        folder.Write("xdg-open", fmt::format("#!/bin/sh\nprintf %s \"$1\" > {0}.new; mv {0}.new {0}", seen));
    std::filesystem::permissions(browser, std::filesystem::perms::owner_all);
    setenv("PATH", (folder.Path() + ":" + path).c_str(), 1);
    const auto opened = [&] {
        for (int i = 0; i < 2000 && !Files::Exists(seen); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        const auto address = Files::ReadText(seen);
        std::filesystem::remove(seen);
        return address;
    };
    const char* const kSettings[] = {"topUp.pages", "topUp.cardBilling", "topUp.cardSalt"};
    for (const char* key : kSettings) Config::Override(key, "http://127.0.0.1");

    AnswerWith(R"({"Result":1})");
    Form<CUI_Exchange>()->CheckIsMember();
    AwaitEnd();
    EXPECT_EQ(opened(), "http://127.0.0.1/charge/bankcharge.aspx");
    Form<CUI_Exchange>()->Appear();
    for (const char* place : {"ChoseKind/1", "Btn_CardBilling"}) Tap(place);
    EXPECT_EQ(
        opened(),
        "http://127.0.0.1/"
        "PaymentSelect.aspx?gameType=91&userId=7&serverId=0&flow=0&hash=d7608eb9c1e20dd1b4eccccd6cbdde60");
    EXPECT_EQ(Told(), Texts{"#1500043"});

    for (const char* key : kSettings) Config::Override(key, "");
    setenv("PATH", path.c_str(), 1);
}

TEST_F(TopUp, TheWalletGetsOneOrderAndNoneWithoutAKey) {
    Form<CUI_Exchange>()->Appear();
    Tap("ChoseKind/3");
    OrderTwice();
    AwaitEnd();
    ASSERT_EQ(phone.wallet.size(), 1u);
    EXPECT_EQ(phone.wallet[0].amount + ", " + phone.wallet[0].title, "40.00, 460 Gem");
    EXPECT_TRUE(std::regex_match(phone.wallet[0].number, std::regex(R"(A_91_0\d{14}7\w{4})")));

    Config::Override("wallet.privateKey", "");
    Tap("Packages/1");
    EXPECT_EQ(Told(), Texts{"#2460001"});
}

TEST_F(TopUp, TheMessengerPaysOnlyForAnOrderThatWasTakenAndSigned) {
    const auto answerOf = [](const std::string& result, const std::string& key) {
        std::string document, signedText;
        for (const auto& [name, value] : {std::pair<std::string, std::string>{"appid", "A"},
                                          {"mch_id", "M"},
                                          {"nonce_str", "N"},
                                          {"prepay_id", "P"},
                                          {"result_code", result},
                                          {"return_code", "SUCCESS"}}) {
            document += "<" + name + "><![CDATA[" + value + "]]></" + name + ">";
            signedText += name + "=" + value + "&";
        }
        return "<xml>" + document + "<sign>" + TMD5::ToMD5(signedText + "key=" + key) + "</sign></xml>";
    };
    const std::string good = answerOf("SUCCESS", "messenger.key");
    Form<CUI_Exchange>()->Appear();
    Tap("ChoseKind/4");
    for (const std::string& answer : Texts{answerOf("SUCCESS", "forged"), answerOf("FAIL", "messenger.key"),
                                           good.substr(0, 90), kLate, good}) {
        AnswerWith(answer);
        OrderTwice();
        AwaitEnd();
        EXPECT_EQ(Told(), answer == good ? Texts() : Texts{"#2460002"}) << answer;
    }
    ASSERT_EQ(phone.messenger.size(), 1u);
    EXPECT_EQ(phone.messenger[0].signature,
              TMD5::ToMD5("appid=A&noncestr=N&package=Sign=WXPay&partnerid=M&prepayid=P&timestamp=" +
                          phone.messenger[0].timeStamp + "&key=messenger.key"));

    std::set<std::string> nonces;
    for (const std::string& request : Requests()) {
        pugi::xml_document order;
        ASSERT_TRUE(order.load_string(request.substr(request.find('<')).c_str()));
        const auto field = [&](const char* name) {
            return std::string(order.child("xml").child_value(name));
        };
        EXPECT_TRUE(nonces.insert(field("nonce_str")).second);
        EXPECT_EQ(
            field("sign"),
            TMD5::ToMD5(
                "appid=messenger.app&attach=7,091,0,0,a&b&body=460 Gem&mch_id=messenger.merchant&nonce_str=" +
                field("nonce_str") + "&notify_url=" + field("notify_url") + "&out_trade_no=" +
                field("out_trade_no") + "&total_fee=4000&trade_type=APP&key=messenger.key"));
    }
    EXPECT_LE(nonces.size(), 5u);
}

}  // namespace
