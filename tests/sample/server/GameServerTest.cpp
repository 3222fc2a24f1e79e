/*
 * Runs a GameServer and its clients in one thread and checks what they say to each other. Client
 * puts messages on a real socket, and nothing moves until the server is updated, so its methods do
 * that while they wait. Some tests read the answers, others look into the server's accounts,
 * visitors and lists. Residents need no socket: they are added to the server directly, ask it for
 * things and react to what is sent to their scene.
 */
#include <gtest/gtest.h>

#include <random>

#include "client/base/types/GBig5Fun.h"
#include "engine/core/Log.h"
#include "sample/server/GameServer.h"
#include "sample/server/items/Things.h"
#include "tests/sample/PackedWorld.h"

namespace {

class Client {
public:
    // The server has to be updated while the line opens, since it runs in this same thread and
    // couldn't accept the connection otherwise.
    explicit Client(GameServer& server) : m_server(server) {
        m_line.Connect("127.0.0.1", server.Port());
        while (m_line.Opening()) server.Update(1);
    }
    // A message is a byte for its type, one for its kind, and then the fields. It is answered only
    // after a later update, as in Hear.
    void Say(int type, int kind, const PacketText& fields = {}) {
        m_line.SendPacket(CBaseConnect::ByteToChar(type) + CBaseConnect::ByteToChar(kind) + fields);
        m_line.Send();
    }
    // The fields of the next message of that type and kind; what comes before it is passed over.
    std::optional<PacketReader> Hear(int type, int kind) {
        // Gives up after 1000 rounds or when the line has ended. Messages passed over are lost, so
        // a test must ask for answers in the order in which the server sends them; those behind
        // the match stay for the next call.
        for (int i = 0; i < 1000 && m_line.Enable(); ++i) {
            m_server.Update(1);
            m_line.Receive();
            for (PacketText message; m_line.PopMessage(message);) {
                PacketReader in(std::move(message));
                in.Seek(2);
                if (in.Type() == type && in.Kind() == kind) return in;
            }
        }
        return std::nullopt;
    }
    // Takes a single round and throws away the messages that have come, so whatever a test still
    // wants to hear must be heard before.
    bool IsConnected() {
        m_server.Update();
        m_line.Receive();
        for (PacketText message; m_line.PopMessage(message);) {
        }
        return m_line.Enable();
    }

    // Requests about accounts begin like those of the real client.
    static PacketWriter Account(const std::string& name, int version = 1068) {
        // After the version come the number of bytes, 3, and the key, 7, with which each of them
        // is XORed: '1' is 0x31 and goes out as 0x36. The name follows, and LogIn adds the
        // password.
        return PacketWriter()
            .Write<uint16_t>(version)
            .Write<uint8_t>(3, 7, '1' ^ 7, '2' ^ 7, '3' ^ 7)
            .WriteText({name});
    }
    void LogIn(const std::string& name, const std::string& password) {
        Say(63, 1, Account(name).WriteText({password}));
    }

private:
    GameServer& m_server;
    GameSocket m_line;
};

class SampleServer : public testing::Test {
protected:
    GameServer m_server{{ServedFolder()}};
};

TEST_F(SampleServer, LetsInWhoKnowsThePassword) {
    Client client(m_server);
    client.Say(0, 0);
    EXPECT_TRUE(client.Hear(255, 0));                // the line lives
    client.Say(63, 2, CBaseConnect::ByteToChar(1));  // too early: nobody answers
    client.LogIn("demo", "demo2");
    EXPECT_TRUE(client.Hear(1, 6));
    client.LogIn("demo", "demo");
    auto account = client.Hear(1, 4);
    ASSERT_TRUE(account);
    const auto id = account->Read<int32_t>();
    EXPECT_EQ(account->ReadText().bytes, "demo");

    auto list = client.Hear(63, 1);
    ASSERT_TRUE(list);
    EXPECT_EQ(list->Read<uint8_t>(), 1);
    EXPECT_EQ(GBig5Fun::GetString(list->ReadText()), "小滿");
    EXPECT_EQ(list->Left(), 52u);

    client.Say(63, 2, CBaseConnect::ByteToChar(1));
    auto condition = client.Hear(5, 3);
    ASSERT_TRUE(condition);
    EXPECT_EQ(condition->Read<uint8_t>(), 1);
    EXPECT_GT(condition->Read<int32_t>(), 0);
    EXPECT_EQ(m_server.visitors.front().character->id, id);

    EXPECT_TRUE(m_server.unheard.empty());
    // Nothing in the login was unknown to the client's side. A pair that it doesn't know is noted
    // as soon as it is sent, without an update.
    m_server.visitors.front().Send(251, 7);
    EXPECT_TRUE(m_server.unheard.contains({251, 7}));
}

TEST_F(SampleServer, RefusesStrangers) {
    Client client(m_server);
    client.LogIn("nobody", "demo2");
    EXPECT_TRUE(client.Hear(1, 13));
    // Four wrong passwords are merely refused; the fifth gets another answer and ends the line.
    for (int i = 0; i < 4; ++i) {
        client.LogIn("demo2", "secret");
        EXPECT_TRUE(client.Hear(1, 6));
    }
    client.LogIn("demo2", "secret");
    EXPECT_TRUE(client.Hear(1, 7));
    EXPECT_FALSE(client.IsConnected());

    Client old(m_server);
    old.Say(63, 1, Client::Account("demo2", 1067).WriteText({"demo2"}));
    EXPECT_TRUE(old.Hear(0, 17));
}

TEST_F(SampleServer, JudgesTheNamesOfCharacters) {
    // 0 means that the name may be used, 1 that a character has it already, 2 that it isn't
    // allowed. Five Chinese characters, 10 bytes in Big5, still pass, and six, 12 bytes, don't.
    // "gm" inside a word passes in Algma, but not at the start of gm7 or after a digit in Algm3gm.
    const std::pair<const char*, int> kCases[] = {
        {"小明", 0},         {"Ann3", 0},   {"小滿", 1}, {"", 2},         {"一二三四五", 0},
        {"一二三四五六", 2}, {"ABC DE", 2}, {"[A]", 2},  {"大管理員", 2}, {"gm7", 2},
        {"Algma", 0},        {"白癡", 2},   {"ＧＭ", 2}, {"Algm3gm", 2},
    };
    Client client(m_server);
    client.LogIn("demo2", "demo2");
    for (const auto& [name, result] : kCases) {
        client.Say(9, 2, GBig5Fun::GetBytes(name));
        auto answer = client.Hear(9, 3);
        ASSERT_TRUE(answer) << name;
        EXPECT_EQ(answer->Read<uint8_t>(), result) << name;
    }
    // 0xA4 opens a character of two bytes in Big5, and the second is missing here.
    client.Say(9, 2, {"\xA4"});  // half a character
    EXPECT_EQ(client.Hear(9, 3)->Read<uint8_t>(), 2);
}

TEST_F(SampleServer, KeepsWhatPlayersMake) {
    {
        Client client(m_server);
        client.Say(63, 4, Client::Account("newcomer"));
        ASSERT_TRUE(client.Hear(63, 1));
        // The second place of a new account is empty, so choosing it leads to the creation of a
        // character instead of into the world.
        client.Say(63, 2, CBaseConnect::ByteToChar(2));
        auto creation = client.Hear(1, 3);
        ASSERT_TRUE(creation);
        EXPECT_FALSE(creation->Read<bool>());  // has no password yet
        client.Say(9, 2, GBig5Fun::GetBytes("小明"));
        ASSERT_TRUE(client.Hear(9, 3));
        client.Say(9, 1,
                   PacketWriter()
                       .Write<uint8_t>(2, 1, 0, 0)  // a girl with a skirt
                       .Write<int32_t>(444'444'444, 123'456'789)
                       .Write<uint8_t>(3, 10, 0, 0, 0, 0)  // element, and all points on strength
                       .WriteText({"secret"})
                       .WriteText({"secret1"}));
        EXPECT_TRUE(client.Hear(1, 11));
    }
    Client client(m_server);
    client.LogIn("newcomer", "secret");
    auto list = client.Hear(63, 1);
    ASSERT_TRUE(list);
    EXPECT_EQ(list->Read<uint8_t>(), 2);
    EXPECT_EQ(GBig5Fun::GetString(list->ReadText()), "小明");
    const Account& account = *m_server.accounts.Find("newcomer");
    // characters[1] is the second place, chosen by the 2 above. The 10 points sent for strength
    // arrive as 11.
    EXPECT_EQ(account.characters[1]->id, account.id + 4'500'000);
    EXPECT_EQ(account.characters[1]->attributes[Character::kStrength], 11);
    EXPECT_NE(account.characters[1]->equipment[1], 0);
}

TEST_F(SampleServer, FeedsWhoIsHungry) {
    Client client(m_server);
    client.LogIn("demo", "demo");
    ASSERT_TRUE(client.Hear(63, 1));
    client.Say(63, 2, CBaseConnect::ByteToChar(1));
    const auto keys = client.Hear(40, 1);
    ASSERT_TRUE(keys);
    client.Say(23, 15, PacketWriter().Write<uint8_t>(1, 1, 0, 0));
    auto life = client.Hear(8, 1);
    ASSERT_TRUE(life);
    EXPECT_EQ(life->Read<uint8_t>(), 25);
    auto eaten = client.Hear(23, 9);
    ASSERT_TRUE(eaten);
    EXPECT_EQ(eaten->Read<uint16_t>(), 0x0101);  // place 1, one of them

    // The server keeps the hot keys until the next time.
    const auto key = PacketWriter().Write<uint8_t>(2).Write<uint16_t>(15003).Write<uint8_t>(3, 6);
    client.Say(40, 1, key);
    // Differs from the message before in one byte, 4 instead of 3, and must be refused: the list
    // after the next login has just the first key added at its end.
    client.Say(40, 1, PacketWriter().Write<uint8_t>(2).Write<uint16_t>(15003).Write<uint8_t>(4, 6));
    client.LogIn("demo", "demo");
    ASSERT_TRUE(client.Hear(63, 1));
    client.Say(63, 2, CBaseConnect::ByteToChar(1));
    const auto again = client.Hear(40, 1);
    ASSERT_TRUE(again);
    EXPECT_EQ(again->Whole(), keys->Whole() + key);
}

TEST_F(SampleServer, AnAccountWithoutPasswordEndsWithTheVisit) {
    {
        Client client(m_server);
        client.Say(63, 4, Client::Account("newcomer"));
        ASSERT_TRUE(client.Hear(63, 1));
        client.Say(63, 4, Client::Account("demo2"));
        EXPECT_TRUE(client.Hear(1, 12));
        EXPECT_TRUE(m_server.accounts.Find("newcomer"));
    }
    while (!m_server.visitors.empty()) m_server.Update(1);
    // The account lives as long as its visitor, and the server learns only in its updates that the
    // line was closed. Hence the wait before looking.
    EXPECT_FALSE(m_server.accounts.Find("newcomer"));
}

TEST_F(SampleServer, TheLastLoginOfAnAccountCounts) {
    Client first(m_server), second(m_server);
    first.LogIn("demo", "demo");
    first.Say(63, 2, CBaseConnect::ByteToChar(1));
    ASSERT_TRUE(first.Hear(1, 11));
    second.LogIn("demo", "demo");
    ASSERT_TRUE(second.Hear(63, 1));
    EXPECT_TRUE(first.Hear(0, 19));
    EXPECT_FALSE(first.IsConnected());
    EXPECT_TRUE(second.IsConnected());
}

TEST_F(SampleServer, GivesAndTakesAllOrNothing) {
    constexpr uint16_t kRiceBall = 33001, kSpear = 12001;  // the spear takes two cells
    Visitor& one = m_server.AddResident(Character::Named("試試", 102, 0, 0));
    auto& bag = one.character->bag;
    bag = {{1, {kRiceBall, 45}}, {7, {kRiceBall, 50}}};
    // Place 2 is free, but the spear goes to 3. The 60 rice balls then fill up place 1 with 5, put
    // 50 on place 2 and the last 5 on place 4. With the 50 on place 7 that makes 155, so taking
    // 156 fails without taking any, and taking 152 leaves 3.
    ASSERT_TRUE(Give(one, kSpear));
    EXPECT_EQ(bag.at(3).item, kSpear);
    ASSERT_TRUE(Give(one, kRiceBall, 60));
    EXPECT_EQ(bag.at(1).quantity, 50);
    EXPECT_EQ(bag.at(2).quantity, 50);
    EXPECT_EQ(bag.at(4).quantity, 5);
    EXPECT_FALSE(Give(one, kSpear, 25));
    EXPECT_FALSE(Take(one, kRiceBall, 156));
    ASSERT_TRUE(Take(one, kRiceBall, 152));
    EXPECT_EQ(CountOf(one, kRiceBall), 3);
    EXPECT_EQ(bag.size(), 2u);

    one.character->gold = 500;
    // 500 and kMostGold - 499 would be one more than the most. The || goes on only after a
    // refusal, so all three calls are tried.
    EXPECT_FALSE(TakeGold(one, 501) || TakeGold(one, -1) || GiveGold(one, kMostGold - 499));
    EXPECT_TRUE(TakeGold(one, 499));
    EXPECT_EQ(one.character->gold, 1);
}

// Messages of a type that the game doesn't have: a call to the scene, and an echo from those who hear it.
struct Echoes {
    int count = 0;
};
// The caller's timer asks (250, kNoKind), which sends (250, 1) to the others in its scene. kEcho
// makes each resident who hears that ask (250, 2), and this raises the count of the one who asked.
const Answers kCalls{
    {250, kNoKind, [](Visitor& one, PacketReader& in) { one.SendToOthers(250, 1, in.ReadRest()); }},
    {250, 2, [](Visitor& one, PacketReader&) { ++one.character->State<Echoes>().count; }}};
const Reactions kEcho{{250, 1, [](Visitor& one, PacketReader&) { one.Ask(250, 2); }}};

TEST_F(SampleServer, ResidentsHearWhatIsSentToTheirScene) {
    Visitor& caller = m_server.AddResident(Character::Named("甲", 102, 0, 0));
    Visitor& near = m_server.AddResident(Character::Named("乙", 102, 0, 0));
    Visitor& far = m_server.AddResident(Character::Named("丙", 102, 0, 0));
    // The numbers of the place stay the same; the last argument, its own id, sets it apart from
    // the other two.
    far.MoveTo(102, 0, 0, far.Id());
    const int32_t id = caller.Id();
    caller.Every(1, [](Visitor& one) { one.Ask(250, kNoKind); });
    // In 3.5 seconds the timer fires at 1, 2 and 3. The caller's own count stays 0 because
    // SendToOthers leaves out the sender.
    m_server.Step(3.5);
    EXPECT_EQ(m_server.Find(id), &caller);
    EXPECT_EQ(caller.character->State<Echoes>().count, 0);
    // The timer must end with its visitor: near still has 3 afterwards and not 6. The id was
    // copied before, as caller may not be used once the visitor is gone.
    caller.LogOut();
    m_server.Step(3);
    EXPECT_FALSE(m_server.Find(id));
    EXPECT_EQ(near.character->State<Echoes>().count, 3);
    EXPECT_EQ(far.character->State<Echoes>().count, 0);

    EXPECT_TRUE(m_server.unanswered.empty());
    near.Ask(251, 7);
    EXPECT_TRUE(m_server.unanswered.contains({251, 7}));
}

TEST_F(SampleServer, SurvivesWhateverAClientSends) {
    Log::SetLevel(static_cast<Log::Level>(4));  // hundreds of complaints are right here
    std::mt19937 random(1);
    std::optional<Client> client;
    for (int round = 0; round < 1000; ++round) {
        // Noise can make the server end a line. A new client then opens the account again, so that
        // the following bytes reach a visitor who is logged in.
        if (!client || !client->IsConnected()) client.emplace(m_server).Say(63, 4, Client::Account("noise"));
        PacketText noise{std::string(random() % 60, 0)};
        for (char& byte : noise.bytes) byte = static_cast<char>(random());
        const int types[] = {0, 9, 35, 63};
        client->Say(types[random() % 4], static_cast<int>(random() % 6), noise);
        m_server.Update();
    }
    // After all the noise, the server must still let in an ordinary player.
    client.emplace(m_server).LogIn("demo2", "demo2");
    EXPECT_TRUE(client->Hear(63, 1));
    Log::SetLevel(Log::Level::Info);
}

}  // namespace
