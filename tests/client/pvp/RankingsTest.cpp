/*
 * Feeds rankings over message 84 and checks which pages are asked for, which rows show and what
 * each list keeps. SetUp sends the lengths of the lists before it opens the form, then takes the
 * first request out of the log. Paging rests on those lengths, since they fix the last page before
 * its rows arrive.
 */
#include "client/pvp/rankings/CTop100Manager.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Rankings : public GameTest {
protected:
    static PacketWriter Bytes(auto... values) { return PacketWriter().Write<uint8_t>(values...); }
    static std::string Asks(int kind, int page) { return Message(84, 1, Bytes(kind, page)); }
    static const RankList& List(RankKind kind) { return Manager<CTop100Manager>()->List(kind); }
    // A page holds ten places and starts at page * 10 - 9: page 3 starts at 21 and, with 22 as the
    // last, has two rows. The level is 99 less the place, so place 10 has 89.
    static PacketWriter Levels(int page, int last) {
        PacketWriter out = Bytes(1, page);
        for (int place = page * 10 - 9; place <= last; ++place)
            out.Write<uint8_t>(2, 99 - place).WriteText({"L" + std::to_string(place)});
        return out;
    }
    static std::string Names() {
        std::string names;
        for (int n = 1; n <= 10; ++n)
            if (const std::string row = "Row" + std::to_string(n); Shown(row))
                names += TextOf(row + "/Name") + " ";
        return names;
    }
    void SetUp() override {
        // The 22 is the length of the level list, which makes 3 its last page.
        Receive(84, 2, Bytes(0, 0).Write<int32_t>(22, 1).Write<uint8_t>(0, 14, 9, 9).Write<int32_t>(5));
        Receive(84, 1);
        Step(2);
        EXPECT_THAT(Sent(), ElementsAre(Asks(1, 1)));
    }
};

TEST_F(Rankings, APageIsAskedForOnceAndChangesOnlyItsOwnList) {
    Receive(84, 2, Levels(1, 10).Write<int32_t>(17).WriteBytes({"today"}));
    EXPECT_EQ(List(RankKind::Lv).ownPlace, 17);
    EXPECT_EQ(List(RankKind::Lv).lines.at(10).value, 89u);
    EXPECT_EQ(TextOf("Label_UpdateDate"), "today");
    // The first tap jumps to page 3; from there the right arrow has nowhere to go and sends
    // nothing.
    Tap("Btn_arrow_last");
    Tap("Btn_arrow_Right");
    EXPECT_THAT(Sent(), ElementsAre(Asks(1, 3)));
    Receive(84, 2, Levels(3, 22));
    EXPECT_EQ(Names(), "L21 L22 ");

    Tap("Btn_arrow_Left");
    Tap("Tap_UnMoney");
    EXPECT_THAT(Sent(), ElementsAre(Asks(1, 2), Asks(2, 1)));
    // The level page comes late, after the tab was changed. The kind in the packet decides its
    // list, so the gold on show isn't disturbed, and page 0 is ignored.
    Receive(84, 2, Bytes(2, 1).WriteText({"Rich"}).Write<int32_t>(400));
    Receive(84, 2, Levels(2, 20));
    Receive(84, 2, Bytes(2, 0).WriteText({"Wrong"}));
    EXPECT_EQ(Names(), "Rich ");
    EXPECT_EQ(List(RankKind::Gold).ownPlace, 400);
    LogOut();
    EXPECT_EQ(List(RankKind::Gold).ownPlace, 0);
}

TEST_F(Rankings, WinsComeWhole) {
    Tap("Tap_UnTeamRank");
    EXPECT_EQ(Names(), "") << "its length is known before its rows";
    PacketWriter out = Bytes(4, 1, 12);
    for (int n = 1; n <= 12; ++n)
        out.Write<uint8_t>(n).WriteText({"W" + std::to_string(n)}).Write<uint16_t>(500 - n);
    // All twelve rows come under page 1, so turning to the second page needs no request.
    Receive(84, 2, out);
    Sent();
    Tap("Btn_arrow_Right");
    EXPECT_EQ(Names(), "W11 W12 ");
    EXPECT_EQ(List(RankKind::PK).lines.at(12).value, 488u);
    Tap("Tap_UnGroup");
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(Rankings, TheOwnDamageMayLieBeyondTheList) {
    Tap("Tap_UnDamage");
    PacketWriter out = Bytes(7, 1).Write<uint32_t>(5).Write<uint8_t>(2);
    // 4,000,000,000 doesn't fit in a signed 32-bit number. Place 2 goes into the second row even
    // though no first has come.
    out.Write<uint16_t>(2)
        .WriteText({"Two"})
        .Write<uint32_t>(4'000'000'000, 8)
        .WriteText({"title"})
        .Write<uint8_t>(3);
    // Place 301 gets no row, but its value and place become the player's own.
    out.Write<uint16_t>(301).WriteText({"Me"}).Write<uint32_t>(55, 0).WriteText({}).Write<uint8_t>(0);
    Receive(84, 2, out);
    EXPECT_EQ(Names() + TextOf("Row2/Label_Score"), "Two 4000000000");
    const RankList& list = List(RankKind::Damage);
    EXPECT_EQ(std::pair(list.ownValue, list.ownPlace), std::pair(55u, 301));
    Receive(84, 3, PacketWriter().Write<int32_t>(66, 280, 1));
    EXPECT_EQ(std::pair(list.ownValue, list.ownPlace), std::pair(66u, 280));
}

}  // namespace
