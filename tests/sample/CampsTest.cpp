/*
 * Feeds camp packets to the client and checks how many camps its manager keeps and which pictures
 * the map shows for them. The records are written by hand, good and bad ones in one list, and half
 * a second passes before the result is read. Later steps build on the slots that this list has
 * filled.
 */
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/Managers.h"
#include "client/base/net/PacketWriter.h"
#include "client/household/CCampManager.h"
#include "engine/core/World.h"
#include "engine/draw/Sprite.h"
#include "tests/sample/WorldTest.h"

namespace {

using Camps = WorldTest;

PacketText Camp(int owner, int x, int kind, int make = 0) {
    return PacketWriter().Write<int32_t>(owner).Write<uint16_t>(34108).Write<int32_t>(x, 900).Write<uint8_t>(
        kind, make);
}
Ref<Sprite> Picture(int slot) {
    return World::Find("UI Root/Map/Camp_" + std::to_string(slot) + "/Sprite")->Get<Sprite>();
}

TEST_F(Camps, AListReplacesThoseThatAreShownAndABadRecordCostsOnlyItself) {
    ASSERT_TRUE(Enter());
    const int first = server.AddResident(Character::Named("甲", 106, 1, 1)).Id();
    const int second = server.AddResident(Character::Named("乙", 106, 1, 1)).Id();
    Me().Send(65, 1, Camp(first, 700, 1));
    // Sent twice to show that a list replaces the former one and doesn't add to it. Kind 12, an
    // owner who isn't there and the last 15 bytes, one short of a record's 16, are all passed
    // over, which leaves two camps.
    for (int times = 0; times < 2; ++times)
        Me().Send(65, 3,
                  Camp(second, 800, 3, 2) + Camp(first, 1, 12) + Camp(Me().Id(), 900, 3) +
                      Camp(987654, 1, 1) + PacketText{std::string(15, '\1')});
    ASSERT_TRUE(Follow("wait 0.5"));
    EXPECT_EQ(Manager<CCampManager>()->CampNum(), 2);
    EXPECT_EQ(Picture(1)->Picture() + " " + Picture(2)->Picture(), "9039 9020");

    Manager<CSystemFlagManager>()->SwitchFlag(gGameSysConst::C_SystemFlag_CampActiveStatus);
    // The flag shrinks the other's camp in slot 1 but not one's own in slot 2.
    EXPECT_EQ(Picture(1)->Object().Scale().x, 0.3f);
    EXPECT_EQ(Picture(2)->Object().Scale().x, 1);

    Me().Send(65, 14, PacketWriter().Write<int32_t>(Me().Id()).Write<uint8_t>(2, 0));
    Me().Send(65, 4, PacketWriter().Write<int32_t>(second));
    ASSERT_TRUE(Follow("wait 0.5"));
    EXPECT_EQ(Manager<CCampManager>()->CampNum(), 1);
    // One's own camp has its new picture and stays in slot 2, though slot 1 is empty now.
    EXPECT_EQ(Picture(2)->Picture(), "9018");
}

}  // namespace
