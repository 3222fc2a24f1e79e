/*
 * Plays both ends of a connection: CConnect is the client under test, and a GameSocket accepted on
 * a local port is the server. The fixture puts a Program beside CConnect, which lends it scene
 * flags and writes down most of what it is asked to do. Tests set flags, send framed or broken
 * bytes, let frames pass with DoUpdate, then compare the story told with the bytes heard by the
 * server. Waiting for the network takes real time, while silence is measured on the game's clock,
 * which Sleep moves without waiting.
 */
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <random>
#include <thread>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CBaseConnect.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/ConnectHost.h"
#include "client/base/net/GamePort.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/net/PendingRequest.h"
#include "engine/core/Errand.h"
#include "engine/core/World.h"
#include "engine/input/Collider.h"
#include "engine/input/WidgetEvents.h"
#include "engine/resource/Config.h"
#include "tests/client/base/data/Tables.h"

namespace {

using Story = std::vector<std::string>;

struct Program final : ConnectHost {
    bool IsLoading() const override { return loading; }
    bool AwaitsMap() const override { return awaitsMap; }
    // A body that begins with byte 7 counts as leaving for another map; Message(7, 0) makes one.
    bool MovesOn(const PacketText& message) const override { return message.bytes.starts_with('\7'); }
    bool InLoginScene() const override { return inLogin; }
    void ShowWarning(const std::string& text, Callback yes, Callback no) override {
        story.push_back("warn " + text);
        // The answers of the latest box replace those of the one before, so a test can press yes
        // or no long after the box was shown.
        confirm = yes;
        cancel = no;
    }
    void CoverScreen() override { story.push_back("cover"); }
    // Leaves no trace in the story, so the expected stories needn't mention it.
    void EndWaiting() override {}
    void DisconnectToLogin() override { story.push_back("to login"); }
    void DisconnectTo0_Game() override { story.push_back("start anew"); }
    void CallUpgradeAPK() override { story.push_back("upgrade"); }
    void OpenMemberPage() override { story.push_back("member page"); }
    void OnQuit() override { story.push_back("quit"); }
    bool IsRelogin() const override { return relogin; }

    bool loading = false, awaitsMap = false, inLogin = false, relogin = false;
    Story story;
    Callback confirm, cancel;
};

class Connection : public testing::Test {
protected:
    Connection() {
        const auto game = SceneObject::Create("Game");
        m_program = game->Add<Program>();
        m_connect = game->Add<CConnect>();
    }

    // Frames pass until something is so, or until it is hopeless.
    template <class Condition>
    bool Wait(Condition condition) {
        // A frame always passes before the condition is looked at, even if it holds already. With
        // 2000 rounds of a millisecond each, a hopeless wait ends after two seconds or somewhat
        // more.
        for (int i = 0; i < 2000; ++i) {
            m_connect->DoUpdate();
            if (condition()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    void Connect() {
        m_connect->DoConnect("127.0.0.1", m_port.Number(), {});
        ASSERT_TRUE(Wait([&] { return m_connect->IsConnecting(); }));
        // Without a source for a key the server reads the bytes as they come.
        m_server = std::make_unique<GameSocket>(m_port.Accept(), nullptr);
    }
    void Sleep(int seconds) {  // only the game's clock moves
        // Makes one step last one second of game time: were a frame 0.02 s, the scale would be 50,
        // and 0.02 * 50 = 1.
        World::SetTimeScale(1 / World::kFrame);
        for (int i = 0; i < seconds; ++i) m_world.Step();
    }
    void SendRaw(const std::string& bytes) {
        // The bytes go out without a frame of their own, so a test can send half a message.
        // MSG_NOSIGNAL turns a write to a closed line into a failed check; otherwise SIGPIPE would
        // end the whole test program.
        ASSERT_EQ(send(m_server->Handle(), bytes.data(), bytes.size(), MSG_NOSIGNAL), ssize_t(bytes.size()));
    }
    // What one frame makes the server hear. It waits for as many messages as are due.
    Story Heard(size_t due = 0) {
        // The client gets a single DoUpdate, and after that only the server polls. That is why a
        // test can tell what one frame sent from what the next one adds.
        Story heard;
        m_connect->DoUpdate();
        // The first look happens at once even if nothing is due, so Heard() compared with an empty
        // story means that nothing had arrived by then. More may come back than was due, if it
        // arrived together.
        for (int i = 0; i == 0 || (heard.size() < due && i < 2000); ++i) {
            if (i > 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            m_server->Receive();
            for (PacketText message; m_server->PopMessage(message);) heard.push_back(message.bytes);
        }
        return heard;
    }
    // Empties the story as it hands it over; the next call tells only what has happened since.
    Story Told() { return std::exchange(m_program->story, {}); }

    // Stands before the other members so that it outlives them: members are destroyed in reverse
    // order.
    World m_world;
    Ref<Program> m_program;
    Ref<CConnect> m_connect;
    GamePort m_port;
    std::unique_ptr<GameSocket> m_server;
};

// The body is a type byte, a kind byte and the fields. Message(1, 23) becomes the six bytes BD C6
// 02 00 01 17: marker, length 2 with its low byte first, type and kind.
std::string Message(int type, int kind, const PacketText& fields = {}) {
    return Frame(CBaseConnect::ByteToChar(type) + CBaseConnect::ByteToChar(kind) + fields);
}
// Built with a count, because the literal "\0" would become an empty string.
const std::string kKeepAlive(1, '\0');

TEST_F(Connection, TellsWhetherItOpened) {
    std::vector<bool> results;
    const auto done =
        Action<bool>::Do(m_connect.Get(), [&](bool connected) { results.push_back(connected); });
    m_connect->DoConnect("127.0.0.1", m_port.Number(), done);
    // Lets the attempt finish first, so that the check below doesn't depend on how fast the
    // machine connects: even a finished attempt doesn't count as open after just one DoUpdate.
    Errand::AwaitAll();
    m_connect->DoUpdate();
    EXPECT_FALSE(m_connect->IsConnecting());  // in this frame, on any machine
    ASSERT_TRUE(Wait([&] { return !results.empty(); }));
    // An open line on which nothing has been heard yet; the first message turns this into
    // Connected.
    EXPECT_EQ(m_connect->FConnState(), E_ConnectStatus::GSAccept);

    // The temporary GamePort is gone at the end of this line, which leaves a number where nobody
    // listens.
    const uint16_t closed = GamePort().Number();
    m_connect->DoConnect("127.0.0.1", closed, done);
    ASSERT_TRUE(Wait([&] { return results.size() == 2; }));
    EXPECT_EQ(m_connect->FConnState(), E_ConnectStatus::NotStart);

    m_connect->DoConnect("no.such.host.invalid", 1, done);
    m_connect->DoDisconnect();  // is not heard of again
    m_connect->DoConnect("::1&&ipv6", closed, done);
    ASSERT_TRUE(Wait([&] { return results.size() == 3; }));
    // Four attempts, three answers: the one that was dropped by DoDisconnect never reports.
    EXPECT_EQ(results, (std::vector<bool>{true, false, false}));
}

TEST_F(Connection, AnItemMayHoldTheKeyOfTheLine) {
    constexpr uint8_t kKey = 0x5A;
    Config::Override("wire.keyItem", "7");
    Connect();
    m_connect->SedMessage(3);
    EXPECT_EQ(Heard(1), Story{"\3"});  // as it is, without the table

    // From here on item 7 exists, and its SpareByte5 becomes the key for what is sent next.
    DataMgrs::ItemData = MakeManager<CItemDataManager>();
    DataMgrs::ItemData->Load(FileOf<COneItemData>({{.ID = 7, .SpareByte5 = kKey}}));
    // A second reader on the same connection, this time with the key. It gets a duplicate of the
    // handle, so that each socket has one of its own to close.
    const auto server = std::make_unique<GameSocket>(dup(m_server->Handle()), [] { return kKey; });
    m_connect->SedMessage(4);
    m_connect->DoUpdate();
    PacketText heard;
    EXPECT_TRUE(Wait([&] { return server->Receive(), server->PopMessage(heard); }));
    EXPECT_EQ(heard.bytes, "\4");
    // The setting is not part of the fixture and would otherwise reach the tests that run later.
    Config::Override("wire.keyItem", "0");
}

TEST_F(Connection, ShowsNoticesAndAnswersThem) {
    Connect();
    SendRaw(Message(0, 5));
    ASSERT_TRUE(Wait([&] { return !m_program->story.empty(); }));
    EXPECT_EQ(m_connect->FConnState(), E_ConnectStatus::Connected);
    // For a plain kind the text is 10000 plus the kind, here 10000 + 5.
    EXPECT_EQ(Told(), (Story{"cover", "warn #10005"}));
    // The notice is answered with the same single byte that keeps the line alive.
    EXPECT_EQ(Heard(1), Story{kKeepAlive});
    m_program->confirm();
    EXPECT_EQ(Told(), Story{"to login"});
}

TEST_F(Connection, NoticesLeadToTheirOwnPlaces) {
    // Each row has the kind of the notice, what the program is told on its arrival, and what
    // pressing yes leads to. Kind 65 must stay last, since nothing that follows it on the same
    // connection counts.
    const struct {
        int kind;
        Story story, confirmed;
    } kCases[] = {
        {17, {"warn #10017"}, {"upgrade"}},   {19, {}, {}},
        {39, {"warn #10300"}, {"to login"}},  {52, {"warn #10051"}, {"to login"}},
        {72, {"warn #72205"}, {"to login"}},  {79, {"member page", "warn #1500098"}, {"to login"}},
        {200, {"warn #10300"}, {"to login"}}, {65, {"warn #72116"}, {"start anew"}},
    };
    m_program->inLogin = true;
    Connect();
    for (const auto& [kind, story, confirmed] : kCases) {
        // Forgets the answer of the row before, which would otherwise hide a box that fails to
        // come. Kind 19 shows none here, so an empty callback is called below and nothing may
        // happen.
        m_program->confirm = {};
        SendRaw(Message(0, kind));
        ASSERT_TRUE(Wait([&] { return Heard() == Story{kKeepAlive}; })) << kind;
        EXPECT_EQ(Told(), story) << kind;
        m_program->confirm();
        EXPECT_EQ(Told(), confirmed) << kind;
    }
    m_program->cancel();
    EXPECT_EQ(Told(), Story{"quit"});
    m_server->Disconnect();  // after the last one the connection is left alone
    Sleep(400);
    m_connect->DoUpdate();
    EXPECT_EQ(Told(), Story{});
}

TEST_F(Connection, RefusalsOfALoginAreShown) {
    m_program->inLogin = true;
    Connect();
    // Three messages in one write, to be handled in order; the second carries a four-byte number
    // as its field.
    SendRaw(Message(1, 6) + Message(1, 10, CBaseConnect::IntToChar(86400)) + Message(1, 33));
    ASSERT_TRUE(Wait([&] { return m_program->story.size() == 4; }));
    EXPECT_EQ(Told(), (Story{"warn #20690", "warn #60087，#600882#40372", "cover", "warn #1500098"}));
    m_server->Disconnect();  // which doesn't hide the reason
    ASSERT_TRUE(Wait([&] { return m_connect->FConnState() == E_ConnectStatus::Broken; }));
    // The loss repeats the text of the last refusal in place of #10060, which is shown when
    // nothing explained it.
    EXPECT_EQ(Told(), (Story{"warn #1500098", "cover"}));
}

TEST_F(Connection, StartsCleanAfterALossInMidFrame) {
    m_connect->SedMessage(20, 6);  // nobody is there to hear it
    Connect();
    // Five of the six bytes: marker, length and type arrive, but the kind never does.
    SendRaw(Message(0, 5).substr(0, 5));
    m_connect->DoUpdate();
    m_server->Disconnect();
    ASSERT_TRUE(Wait([&] { return m_connect->FConnState() == E_ConnectStatus::Broken; }));
    EXPECT_EQ(Told(), (Story{"warn #10060", "cover"}));
    // Like the message sent before the first connection, this one must be dropped and not kept for
    // the next.
    m_connect->SedMessage(20, 7);

    Connect();
    EXPECT_EQ(Heard(), Story{});
    // Were the five old bytes still there, the first byte of this frame would be taken for the
    // missing kind and the message would be lost.
    SendRaw(Message(1, 23));
    ASSERT_TRUE(Wait([&] { return m_connect->FConnState() == E_ConnectStatus::Connected; }));
    EXPECT_EQ(Heard(1), Story{"\x3F\5"});
}

TEST_F(Connection, TheLastNoticeExplainsTheLoss) {
    // The first two entries of each story come from the notice, the rest from the loss. Only kind
    // 5 gets its box again; on a relogin the way to the login replaces both box and cover.
    const struct {
        int notice;
        bool relogin;
        Story story;
    } kCases[] = {
        {5, false, {"cover", "warn #10005", "warn #10005", "cover"}},
        {17, false, {"cover", "warn #10017", "cover"}},  // whose box leads to the new version
        {19, false, {"cover", "warn #10019", "cover"}},
        {5, true, {"cover", "warn #10005", "to login"}},
    };
    for (const auto& [notice, relogin, story] : kCases) {
        m_program->relogin = relogin;
        Connect();
        // Notice and end of the line may be found in the same frame, and the notice must still be
        // handled first.
        SendRaw(Message(0, notice));
        m_server->Disconnect();
        ASSERT_TRUE(Wait([&] { return m_connect->FConnState() == E_ConnectStatus::Broken; }));
        EXPECT_EQ(Told(), story) << notice;
    }
}

TEST_F(Connection, MessagesWaitWhileASceneLoads) {
    Connect();
    m_program->loading = true;
    std::string many;
    for (int i = 0; i < 1500; ++i) many += Message(1, 23);
    SendRaw(many);
    for (int i = 0; i < 20; ++i) EXPECT_EQ(Heard(), Story{});
    m_program->loading = false;
    // One DoUpdate handles a thousand messages and leaves the other 500 of the 1500 to the next
    // frame.
    EXPECT_EQ(Heard(1000).size(), 1000u);  // in one frame
    EXPECT_EQ(Heard(500).size(), 500u);
}

TEST_F(Connection, WhatIsMeantForTheNextMapWaitsForIt) {
    const std::string first = Message(1, 5), second = Message(1, 6), ping = Message(1, 23);
    m_program->inLogin = m_program->awaitsMap = true;
    Connect();
    SendRaw(first + Message(0, 7) + ping);
    // The notice and the ping are answered at once; only the first message is held back for the
    // map.
    EXPECT_EQ(Heard(2), (Story{kKeepAlive, "\x3F\5"}));
    EXPECT_EQ(Told(), Story{"warn #10007"});
    m_program->loading = true;
    m_program->awaitsMap = false;
    SendRaw(second);
    // The map is no longer awaited, but loading holds messages back as well.
    EXPECT_EQ(Heard(), Story{});
    m_program->loading = false;
    ASSERT_TRUE(Wait([&] { return m_program->story.size() == 2; }));
    // #30176 belongs to the first message and #20690 to the second, so what was held back comes
    // before what arrived later.
    EXPECT_EQ(Told(), (Story{"warn #30176", "warn #20690"}));

    m_program->awaitsMap = true;  // but the player goes to yet another one
    // The message of type 7 lets out what waited before it, so #30176 is told now. The second
    // message comes after it and waits for the new map, while the ping is answered regardless.
    SendRaw(first + Message(7, 0) + second + ping);
    EXPECT_EQ(Heard(1).size(), 1u);
    EXPECT_EQ(Told(), Story{"warn #30176"});
    m_server->Disconnect();  // what was said last is heard all the same
    ASSERT_TRUE(Wait([&] { return m_connect->FConnState() == E_ConnectStatus::Broken; }));
    // The first #20690 is the held message, delivered at the loss; the second is the box that
    // explains the loss with it.
    EXPECT_EQ(Told(), (Story{"warn #20690", "warn #20690", "cover"}));
}

TEST_F(Connection, AnAnswerThatWaitsForTheNextMapIsNotLate) {
    // Counts as answered when a message of type 1 and kind 6 is delivered.
    PendingRequest request{{1, 6}};
    m_program->inLogin = true;
    Connect();
    ASSERT_TRUE(request.Send(1, 5));
    m_program->awaitsMap = true;
    SendRaw(Message(1, 6));
    // The answer has arrived but is held back, so a minute of game time must not end the request.
    Sleep(60);
    m_connect->DoUpdate();
    EXPECT_TRUE(request.Waiting());
    m_program->awaitsMap = false;
    EXPECT_TRUE(Wait([&] { return !m_program->story.empty(); }));
    EXPECT_FALSE(request.Waiting());
    // A delivered answer counts as news even if it came long before: right after it, a press on a
    // button that spends is still too soon.
    const auto button = SceneObject::Create("Buy");
    button->Add<Collider>();
    Collider::MarkSpending(button);
    EXPECT_TRUE(WidgetEvents::IsTooSoon(button, {})) << "it is news all the same";
}

TEST_F(Connection, NothingCountsBehindTheOfferToStartAnew) {
    m_program->inLogin = true;
    Connect();
    SendRaw(Message(0, 65) + Message(0, 5));
    ASSERT_TRUE(Wait([&] { return !m_program->story.empty(); }));
    EXPECT_EQ(Told(), Story{"warn #72116"});

    // A new connection forgets the offer, so the same notice is shown again.
    Connect();  // should the player get to the login some other way
    SendRaw(Message(0, 5));
    ASSERT_TRUE(Wait([&] { return !m_program->story.empty(); }));
    EXPECT_EQ(Told(), Story{"warn #10005"});
}

TEST_F(Connection, IsKeptAliveAndGivenUpAfterSilence) {
    // Time that passes before there is a connection must not count as silence.
    Sleep(1000);
    Connect();
    EXPECT_EQ(Heard(), Story{});  // the clock starts with the connection
    Sleep(284);
    EXPECT_EQ(Heard(), Story{});
    // The byte is due after 284 + 1 = 285 seconds.
    Sleep(1);
    EXPECT_EQ(Heard(1), Story{kKeepAlive});
    // Now at 299 seconds: the byte just sent has started its interval anew, and the silence is not
    // yet a loss.
    Sleep(14);
    EXPECT_EQ(Heard(), Story{});
    m_program->inLogin = true;  // where silence is no loss
    // At 599 seconds the line still holds in the login scene, and breaks in the first frame after
    // the scene is left.
    Sleep(300);
    EXPECT_EQ(Heard(1), Story{kKeepAlive});
    m_program->inLogin = false;
    m_connect->DoUpdate();
    EXPECT_EQ(m_connect->FConnState(), E_ConnectStatus::Broken);
}

// Random messages of every type and kind, some cut off, some with a length that lies or nonsense in front.
// After each, good ones must get through again. NET_FUZZ_ROUNDS=200000 tries longer; the seed stays the same.
TEST_F(Connection, GoesOnWhateverComes) {
    const char* wanted = std::getenv("NET_FUZZ_ROUNDS");
    const int rounds = wanted ? std::atoi(wanted) : 5000;
    std::mt19937 random(1);
    // Gives 0 to limit - 1. The limit must not be zero, as the subtraction would wrap around.
    const auto below = [&](size_t limit) {
        return std::uniform_int_distribution<size_t>(0, limit - 1)(random);
    };
    const auto noise = [&](size_t count) {
        std::string bytes(count, 0);
        for (char& byte : bytes) byte = static_cast<char>(random());
        return bytes;
    };
    const PacketText good{"\1\x17" + std::string(1000, 'x')};
    const std::string goodFrame = Frame(good);
    Log::SetLevel(static_cast<Log::Level>(4));  // thousands of complaints are right here

    // Lives through all rounds, so that the remains of one round meet the bytes of the next.
    FrameReader frames;
    for (int round = 0; round < rounds; ++round) {
        std::string bytes = Frame({noise(2) + noise(below(2001))});
        // Five of the eight outcomes leave the frame whole; the others cut it short, replace its
        // two length bytes or put up to 99 random bytes in front.
        switch (below(8)) {
            case 0:
                bytes.resize(below(bytes.size()));
                break;
            case 1:
                bytes.replace(2, 2, noise(2));
                break;
            case 2:
                bytes = noise(below(100)) + bytes;
                break;
        }
        bool through = false;
        for (int tries = 0; !through; ++tries) {
            // A false length can claim up to 65535 bytes. A good frame has 4 + 2 + 1000 = 1006, so
            // about 65 of them may be swallowed before one is seen again.
            ASSERT_LT(tries, 70) << "nothing gets through after round " << round;
            for (size_t at = 0; at < bytes.size();) {
                const size_t count = std::min(1 + below(1500), bytes.size() - at);
                frames.Add(bytes.data() + at, count, 0);
                at += count;
                for (PacketText message; frames.Next(message);) {
                    through |= message == good;
                    RevMessage(std::move(message));
                }
            }
            bytes = goodFrame;
        }
        // The most that may rightly wait is one unfinished frame, at most 4 + 65535 bytes; more
        // would mean that the buffer grows from round to round.
        ASSERT_LT(frames.Waiting(), 70'000u);
        m_program->story.clear();
    }
    Log::SetLevel(Log::Level::Info);
}

}  // namespace
