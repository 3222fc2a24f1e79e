#include <gtest/gtest.h>

#include "client/base/data/CItemDataManager.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

class Bag : public GameTest {
protected:
    void SetUp() override {
        DataMgrs::ItemData->Load(
            FileOf<COneItemData>({{.ID = 1, .FitType = 8}, {.Kind = 2, .ID = 2, .FitType = 3}}));
    }
    // What the bag holds: place, item, quantity.
    using Content = std::vector<std::array<int, 3>>;
    static Content Held() {
        Content held;
        const auto& bag = QZ::InGamePlayer()->Thing;
        for (size_t place = 0; place < bag.size(); ++place)
            if (bag[place]->Quant()) held.push_back({int(place), bag[place]->ID(), bag[place]->Quant()});
        return held;
    }
    static PacketText Record(int place, int item, int quantity) {
        PacketWriter out;
        out.Write<uint8_t>(place).Write<uint16_t>(item).Write<uint8_t>(quantity, 5, 0, 0).Write<int32_t>(0);
        out.Write<uint16_t>(0, 0).Write<double>(0).Write<uint8_t>(0, 0).Write<uint16_t>(0, 0).Write<uint8_t>(
            7);
        return out;
    }
};

TEST_F(Bag, FollowsTheServer) {
    const PacketText enhanced = PacketWriter().Write<uint16_t>(300);
    Receive(23, 5, Record(4, 1, 9) + enhanced + Record(50, 2, 1) + enhanced);
    EXPECT_EQ(Held(), (Content{{4, 1, 9}, {50, 2, 1}}));
    EXPECT_EQ(QZ::InGamePlayer()->Thing[50]->EnhanceLv, 300);

    Receive(23, 5, Record(3, 2, 1));  // as older servers write it
    EXPECT_EQ(Held(), (Content{{3, 2, 1}}));
    EXPECT_EQ(QZ::InGamePlayer()->Thing[3]->SaddleBeatLv, 7);

    Receive(23, 8, Record(1, 1, 4));
    Receive(23, 9, PacketWriter().Write<uint8_t>(3, 1));
    EXPECT_EQ(Held(), (Content{{1, 1, 4}}));
    Receive(23, 9, PacketWriter().Write<uint8_t>(1, 200));
    EXPECT_EQ(Held(), Content());
}

TEST_F(Bag, ThingsMoveAndGoWhereverTheyLie) {
    Receive(23, 8, Record(4, 1, 9));
    Receive(23, 8, Record(7, 2, 1));
    Receive(23, 10, PacketWriter().Write<uint8_t>(4, 3, 6));
    Receive(23, 10, PacketWriter().Write<uint8_t>(4, 7, 6));  // more than there is
    Receive(23, 10, PacketWriter().Write<uint8_t>(7, 1, 1));
    EXPECT_EQ(Held(), (Content{{1, 2, 1}, {4, 1, 6}, {6, 1, 3}}));
    EXPECT_EQ(QZ::InGamePlayer()->Thing[1]->Damage, 5);
    Receive(23, 7, PacketWriter().Write<uint16_t>(1).Write<uint8_t>(7));
    EXPECT_EQ(Held(), (Content{{1, 2, 1}, {6, 1, 2}}));
    Receive(23, 7, PacketWriter().Write<uint16_t>(1, 300));
    EXPECT_EQ(Held(), (Content{{1, 2, 1}}));
}

TEST_F(Bag, HasFiftyPlaces) {
    Logged logged;
    for (const int kind : {5, 8, 9}) Receive(23, kind, Record(51, 1, 4) + PacketText{std::string(2, '\0')});
    EXPECT_EQ(logged.lines.size(), 3u);
    EXPECT_EQ(Held(), Content());
}

}  // namespace
