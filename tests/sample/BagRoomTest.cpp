// The client refuses what doesn't fit into the bag, and asks for all else. The server has to agree.
#include "client/items/CThingManage.h"
#include "engine/core/Random.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"
#include "tests/sample/WorldTest.h"

namespace {

class BagRoom : public WorldTest {
protected:
    // Some stack, some don't; the last three take more than one cell.
    static constexpr uint16_t kItems[] = {33001, 33002, 10012, 12001, 33211, 48001};

    // Leaves many places free, or hardly any.
    void Scatter() {
        for (int left = RandomInt(50, 500); left > 0; --left) {
            const uint16_t item = kItems[RandomInt(0, std::ssize(kItems) - 1)];
            const int most = Items(Me()).GetCanOverlap(item) ? kMostInStack : 1;
            GiveAt(Me(), {item, static_cast<uint8_t>(RandomInt(1, most))},
                   static_cast<uint8_t>(RandomInt(1, kBagPlaces)));
        }
    }
};

TEST_F(BagRoom, IsTheSameForClientAndServer) {
    ASSERT_TRUE(Enter() && Follow("server residents-leave"));
    for (int bag = 0; bag < 20; ++bag) {
        ASSERT_TRUE(Follow("server empty-bag"));
        Scatter();
        ASSERT_TRUE(Follow("until same-bag"));
        for (const uint16_t item : kItems) {
            EXPECT_EQ(CThingManage::FindEmpty(item), FindRoom(Me(), item)) << item;
            for (const int quantity : {1, 2, 30, 100, 200})
                EXPECT_EQ(CThingManage::HasRoomFor(item, quantity), HasRoomFor(Me(), item, quantity))
                    << quantity << " of " << item << " in bag " << bag;
        }
        for (const uint16_t item : kItems) Give(Me(), item, 2);
        ASSERT_TRUE(Follow("until same-bag"));
    }
}

}  // namespace
