/*
 * Checks how a MessageTable picks handlers by type, kind and sometimes the first field, and how it
 * finds the components they belong to. The handlers write into one shared list, which Heard
 * empties after each delivery. The fixture joins two sets of rows, and the last test builds tables
 * that must be refused.
 */
#include <gtest/gtest.h>

#include "client/base/net/MessageTable.h"
#include "client/base/net/PacketWriter.h"
#include "engine/core/World.h"

namespace {

std::vector<std::string> g_heard;

struct Hearer : Component {
    void Hear(PacketReader& in) { g_heard.push_back(fmt::format("{}", in.Read<uint16_t>())); }
    void HearKind(PacketReader& in) { g_heard.push_back(fmt::format("{}.{}", in.Type(), in.Kind())); }
    void Wake() { g_heard.push_back("woken"); }
    // Goes through an empty Ref, so that this handler fails in the middle of a delivery.
    void Fail() { Ref<SceneObject>()->SetName("x"); }
};
// Is never added to an object, so its row has nobody to call.
struct Absent : Component {
    void Hear(PacketReader&) { g_heard.push_back("never"); }
};
// Is reached through its own Instance(), on an object other than the one with the Hearer.
struct OnlyOne : Component {
    static Ref<OnlyOne> Instance() { return World::Find("Elsewhere")->Get<OnlyOne>(); }
    void Wake() { g_heard.push_back("found elsewhere"); }
};

class Messages : public testing::Test {
protected:
    Messages() {
        g_heard.clear();
        SceneObject::Create("Game")->Add<Hearer>();
        SceneObject::Create("Elsewhere")->Add<OnlyOne>();
    }
    std::vector<std::string> Heard(const PacketText& message) {
        PacketReader in(message);
        m_table.Deliver(in);
        return std::exchange(g_heard, {});
    }

    World m_world;
    // Type 1 with kind 5 has rows in both sets, which is allowed because the added ones are marked
    // kAlso.
    const MessageTable m_table{
        MessageRows{
            {1, 4, To(&Hearer::Hear)},
            {1, 5, To(&Hearer::Fail), kAlso},
            {1, 5, To(&Absent::Hear), kAlso},
            {1, 5, To(&Hearer::Hear), kAlso},
            {1, kAnyKind, To(&Hearer::HearKind)},
            {2, {9, 2}, To(&OnlyOne::Wake), kAlso},
        },
        MessageRows{
            {1, 5, To(&Hearer::Hear)},
            {2, {9, 1}, To(&Hearer::Hear)},
            {2, {9, 2}, To(&Hearer::Wake)},
            {3, kNoKind, To(&Hearer::Hear)},
        },
    };
};

using Story = std::vector<std::string>;

PacketText Message(std::initializer_list<int> bytes) {
    PacketWriter out;
    for (const int byte : bytes) out.Write<uint8_t>(byte);
    return out;
}

TEST_F(Messages, GoToTheHandlersOfTheirKind) {
    // The exact row wins over kAnyKind, and the bytes 7, 1 read as 7 + 256 = 263.
    EXPECT_EQ(Heard(Message({1, 4, 7, 1})), Story{"263"});
    EXPECT_EQ(Heard(Message({1, 6, 7, 1})), Story{"1.6"});
    // A missing kind reads as 0.
    EXPECT_EQ(Heard(Message({1})), Story{"1.0"});
    // With kNoKind the byte after the type already belongs to the fields.
    EXPECT_EQ(Heard(Message({3, 7, 1})), Story{"263"});
    EXPECT_EQ(Heard(Message({2, 8})), Story{});
    EXPECT_EQ(Heard(Message({200, 1})), Story{});
    EXPECT_EQ(Heard({}), Story{});
}

TEST_F(Messages, MayBeChosenByTheirFirstField) {
    // The field that chose the row is consumed, so the handler starts at 5, 0.
    EXPECT_EQ(Heard(Message({2, 9, 1, 5, 0})), Story{"5"});
    EXPECT_EQ(Heard(Message({2, 9, 2, 5, 0})), (Story{"woken", "found elsewhere"}));
    EXPECT_EQ(Heard(Message({2, 9, 3})), Story{});
}

TEST_F(Messages, ReachAllHandlersWhateverOneOfThemDoes) {
    // Two rows call Hear and both read 8: each handler starts at the first field, wherever the one
    // before it stopped.
    EXPECT_EQ(Heard(Message({1, 5, 8, 0})), (Story{"8", "8"}));
}

TEST_F(Messages, HaveOneRowUnlessAnotherSaysThatItMeansIt) {
    const MessageHandler wake = To(&Hearer::Wake);
    const auto join = [&](MessageTable::Kind first, MessageTable::Kind second) {
        MessageTable{MessageRows{{7, first, wake}}, MessageRows{{7, second, wake}}};
    };
    EXPECT_THROW(join(1, 1), std::logic_error);
    EXPECT_THROW(join({1, 2}, {1, 2}), std::logic_error);
    // A row for the whole kind 1 also covers its first field 2, so the two clash.
    EXPECT_THROW(join({1, 2}, 1), std::logic_error);
    EXPECT_NO_THROW(join({1, 2}, {1, 3}));
}

}  // namespace
