/*
 * Checks how message bodies are packed into frames and found again in a stream that arrives in
 * pieces, scrambled, or with rubbish in between. The fixture feeds one FrameReader, which keeps
 * unfinished bytes from one Add to the next, and Take empties it of the bodies that are complete.
 */
#include <gtest/gtest.h>

#include "client/base/net/Frames.h"
#include "engine/core/Log.h"

namespace {

class Frames : public testing::Test {
protected:
    void Add(std::string bytes, uint8_t key = 0) {
        // Scrambles as a sender would, with the key that the reader is given; key 0 leaves the
        // bytes as they are.
        Scramble(bytes.data(), bytes.size(), key);
        m_reader.Add(bytes.data(), bytes.size(), key);
    }
    std::vector<std::string> Take() {
        std::vector<std::string> taken;
        for (PacketText body; m_reader.Next(body);) taken.push_back(body.bytes);
        return taken;
    }

    FrameReader m_reader;
};

using Bodies = std::vector<std::string>;

TEST_F(Frames, AreMarkerLengthAndBody) {
    const std::string body(300, 'x');
    // 300 is 0x012C, sent with its low byte first.
    EXPECT_EQ(Frame({body}), "\xBD\xC6\x2C\x01" + body);
    EXPECT_EQ(Frame({std::string(65535, 'x')}).size(), 65539u);
    EXPECT_THROW(Frame({std::string(65536, 'x')}), std::length_error);
}

TEST_F(Frames, MayBeCutAnywhere) {
    const std::string stream =
        Frame({"one"}) + Frame({}) + Frame({std::string(600, '2')}) + Frame({"\xBD\xC6"});
    for (const size_t step : {1, 2, 3, 5, 7, 100, 10000}) {
        Bodies taken;
        for (size_t at = 0; at < stream.size(); at += step) {
            Add(stream.substr(at, step), 0x5A);
            for (auto& body : Take()) taken.push_back(std::move(body));
        }
        // The empty frame yields no body, and a body that looks like a marker doesn't start a
        // frame.
        EXPECT_EQ(taken, (Bodies{"one", std::string(600, '2'), "\xBD\xC6"})) << step;
        EXPECT_EQ(m_reader.Waiting(), 0u);
    }
}

TEST_F(Frames, AreFoundAgainAfterNonsense) {
    int complaints = 0;
    const auto former = Log::Listen([&](auto...) { ++complaints; });
    Add("nonsense");
    EXPECT_EQ(Take(), Bodies());
    Add("of any length\xBD");
    EXPECT_EQ(Take(), Bodies());
    // The BD left from the last Add and the C6 that begins this one form the marker together.
    Add(Frame({"good"}).substr(1) + "\xBD" + Frame({"next"}));
    EXPECT_EQ(Take(), (Bodies{"good", "next"}));
    EXPECT_EQ(complaints, 2);  // once for each gap
    Log::Listen(former);
}

TEST_F(Frames, ThatLieAboutTheirLengthCostOnlyWhatTheyCover) {
    std::string liar = Frame({"short"});
    liar[2] = 50;
    Add(liar);
    Bodies taken;
    for (int i = 0; i < 20; ++i) {
        Add(Frame({"good"}));
        for (auto& body : Take()) taken.push_back(std::move(body));
    }
    // The liar claims 50 bytes but has 5, so it takes 45 from the frames behind it, which have 8
    // each: five whole ones and part of a sixth. That leaves 14, and the liar makes 15.
    EXPECT_EQ(taken.size(), 15u);  // the liar itself, and what came after the frames that it swallowed
    EXPECT_EQ(taken.back(), "good");
}

}  // namespace
