/*
 * Tries forms, signatures and character lists, the first and last against a web server that each
 * test starts on this machine. The fixture sets up the answers before the server begins and puts
 * the character lists back at the end, since those outlive a test.
 */
#include <gtest/gtest.h>

#include <future>
#include <thread>

#include "client/base/types/GBig5Fun.h"
#include "client/base/types/TMD5.h"
#include "client/base/types/WebForm.h"
#include "engine/core/World.h"
#include "engine/web/WebRequest.h"
#include "sample/server/WebServer.h"

namespace {

class WebServices : public testing::Test {
protected:
    WebServices() {
        server.Get("/Data/TWword.txt",
                   [](const auto&, auto& answer) { answer.set_content("峯甲", "text/plain"); });
        server.Get("/Data/CNword.txt",
                   [](const auto&, auto& answer) { answer.set_content("峰乙", "text/plain"); });
        // A promise takes one value only, so a test may post a single form.
        server.Post("/form", [this](const auto& ask, auto&) { posted.set_value(ask.params); });
        server.set_keep_alive_max_count(1);  // so that it stops at once
        server.Begin();
    }
    ~WebServices() override {
        server.End();
        GBig5Fun::Reset();
    }
    std::string Address() const { return "http://127.0.0.1:" + std::to_string(server.Port()) + "/"; }

    WebServer server;
    std::promise<httplib::Params> posted;
};

TEST_F(WebServices, GetFormsWithAnyCharacters) {
    g_Func::PostHttpWithParam(Address() + "form", {{"Name", "a&b=c d"}, {"名", "龍+"}});
    // The future may be fetched after the post: a value that has arrived already waits in the
    // promise.
    auto fields = posted.get_future();
    ASSERT_EQ(fields.wait_for(std::chrono::seconds(20)), std::future_status::ready);
    EXPECT_EQ(fields.get(), (httplib::Params{{"Name", "a&b=c d"}, {"名", "龍+"}}));
}

// The sum is taken over the UTF-8 bytes; the empty text has one too.
TEST(Signatures, AreInCapitalsOfUtf8) {
    EXPECT_EQ(TMD5::ToMD5(""), "D41D8CD98F00B204E9800998ECF8427E");
    EXPECT_EQ(TMD5::ToMD5("中文"), "A7BAC2239FCDCB3A067903D8077C4A07");
}

struct Loader : Component {};

TEST_F(WebServices, ExtendTheCharacterLists) {
    World world;
    const auto loader = SceneObject::Create("Game")->Add<Loader>();
    // Nothing is served below this address, so this load fails; it must not keep the next ones
    // from working.
    loader->Run(GBig5Fun::LoadExtraTWword(Address() + "missing/"));
    const auto traditional = loader->Run(GBig5Fun::LoadExtraTWword(Address()));
    const auto simplified = loader->Run(GBig5Fun::LoadExtraCNword(Address()));
    // Gives up after 4000 rounds of 5 ms, about 20 seconds. The loads go on only while frames are
    // stepped here.
    for (int i = 0; i < 4000 && !(traditional.Done() && simplified.Done()); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        Web::BeginFrame();
        world.Step();
    }
    EXPECT_EQ(GBig5Fun::ToStringSimplified("峯"), "峰");
}

}  // namespace
