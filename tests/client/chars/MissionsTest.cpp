/*
 * Feeds mission packets to the client as the server would send them and looks at the player's
 * mission list, the mission bits, the notices and the sign above the role's head. The kind in the
 * packet chooses the change; the tests build on the state left by their earlier packets.
 */
#include "client/actions/CRoleAction.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/types/gRoleConst.h"
#include "client/chars/Cplayer.h"
#include "engine/resource/Resources.h"
#include "engine/text/Label.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

using testing::ElementsAre;

class Missions : public GameTest {
protected:
    static void Change(int kind, int number, int value) {
        Receive(24, kind, PacketWriter().Write<uint16_t>(number).Write<uint8_t>(value));
    }
};

TEST_F(Missions, StepsRiseAndFallWithinTheirLimits) {
    const struct {
        int kind, by, step, count;
    } changes[] = {{1, 250, 250, 1}, {1, 6, 250, 1}, {2, 251, 250, 1}, {2, 249, 1, 1},
                   {2, 1, 0, 0},     {1, 2, 2, 1},   {4, 0, 0, 0}};
    // A step must fit into 0 to 255. Adding 6 to 250 or taking 251 from it changes nothing; taking
    // 249 leaves 1, and at 0 the mission leaves the list.
    for (const auto& [kind, by, step, count] : changes) {
        Change(kind, 501, by);
        EXPECT_EQ(Me()->GetMissionStep(501), step) << kind << " " << by;
        EXPECT_EQ(Me()->MissionCount, count);
    }
}

TEST_F(Missions, AFullListTakesNoMore) {
    PacketWriter list;
    // Slots go from 1 to 200, so of these 200 entries the one for 201 is dropped and 199 remain.
    // Sending the list twice doesn't count them twice. Mission 7 then gets the free slot 1, and 8
    // finds none, which gives 0.
    for (int slot = 2; slot <= 201; ++slot)
        list.Write<uint8_t>(slot).Write<uint16_t>(1000 + slot).Write<uint8_t>(3);
    Receive(24, 6, list);
    Receive(24, 6, list);
    EXPECT_EQ(Me()->MissionCount, 199);
    Change(1, 7, 1);
    Change(1, 8, 1);
    EXPECT_EQ(std::tuple(Me()->FindMission(7), Me()->FindMission(8), Me()->FindMission(1200)),
              std::tuple(1, 0, 200));
}

TEST_F(Missions, BitsCountFromOneAndTellOfChallenges) {
    Load(DataMgrs::MarkData, {COneMarkData{.ID = 50013, .BitID = 8}, {.ID = 50017, .BitID = 9}});
    // A record is the number of a byte and its value, so byte 1 starts as 1. Bit 8 is the highest
    // of that byte, 1 + 128 = 129, and bit 9 the lowest of byte 2.
    Receive(24, 7, PacketWriter().Write<uint8_t>(1, 1, /*half a record*/ 1));
    for (const int bit : {8, 8, 9, 4001}) Change(5, bit, 1);
    EXPECT_EQ(std::pair(+Me()->BitMission[1], +Me()->BitMission[2]), std::pair(129, 1));
    Change(5, 8, 2);  // the other challenge goes on
    Change(5, 9, 0);
    EXPECT_EQ(Me()->BitMission[1], 1);
    EXPECT_THAT(Told(), ElementsAre("#90182", "#90184", "#90323"));
}

TEST_F(Missions, TheSignOfAChallengeFollowsItsMarksAlsoAfterALostLine) {
    Load(DataMgrs::MarkData, {COneMarkData{.ID = 50013, .BitID = 8}, {.ID = 50017, .BitID = 9}});
    const auto sign = [] {
        const auto label = Me()->Role()->GetLabelOnHead(gRoleConst::C_PKFlagLabelName);
        return label ? label->Text() : "";
    };
    // The mark comes once as a single change and once, after logging in again, in the list: 128 in
    // byte 1 is bit 8. Each round has a new role, so the sign can't be left over.
    for (const bool comesBack : {false, true}) {
        if (comesBack) LogOut();
        Me()->SetRole(Resources::Make("Prefabs/Role", QZ::GameRootObj())->Get<CRoleAction>());
        comesBack ? Receive(24, 7, PacketWriter().Write<uint8_t>(1, 128)) : Change(5, 8, 1);
        EXPECT_EQ(sign(), "#90182");
    }
    // With both marks set, the sign shows the later challenge; it vanishes when neither is left.
    Change(5, 9, 1);
    EXPECT_EQ(sign(), "#90184");
    for (const int bit : {8, 9}) Change(5, bit, 0);
    EXPECT_EQ(sign(), "");
}

}  // namespace
