/*
 * Checks how a tap on a player or NPC becomes a request for a fight, either through a mode set
 * beforehand or through the menu that a fighter's tap opens. Tests set a mode, tap, then compare
 * the messages shown to the player, from Told(), and the packets sent, from Sent(). Both hand over
 * what has gathered since their last call, so a bare Told() discards the message of setting a
 * mode.
 */
#include <gmock/gmock.h>

#include "client/actions/CRoleAction.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CJoinFightManager.h"
#include "client/game/GameSteps.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "engine/resource/Resources.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

using enum E_WarType;
using testing::ElementsAre;
using testing::IsEmpty;

class Joining : public GameTest {
protected:
    // The two stand 170 apart in x alone, the largest distance these tests use at which joining
    // still goes through; the menu test adds one to exceed it.
    void SetUp() override {
        other->SetID(20);
        other->DestX = Me()->DestX + 170;
        other->DestY = Me()->DestY;
    }
    static Ref<CJoinFightManager> Modes() { return Manager<CJoinFightManager>(); }
    static Messages Request(int type, int target, int index = 0) {
        return {Message(11, 2,
                        PacketWriter().Write<uint8_t>(type).Write<int32_t>(target).Write<uint16_t>(index))};
    }
    const Ref<COtherPlayer> other = Record::Make<COtherPlayer>();
};

// Four calls give five messages, because going straight from one mode to another tells of both.
// The second SetJoin switches its own mode off, and a team member's SetPK is refused, so no mode
// is left.
TEST_F(Joining, ModesToggleAndAreForLeaders) {
    Modes()->SetGuest();
    Modes()->SetJoin();
    Modes()->SetJoin();
    Me()->m_TeamStatus = E_TeamStatus::Member;
    Modes()->SetPK();
    EXPECT_THAT(Told(), ElementsAre("#1700004", "#1700007", "#1700005", "#1700008", "#40046"));
    EXPECT_EQ(Modes()->JoinType(), War_None);
}

TEST_F(Joining, AModeEndsWithTheMap) {
    // Unary * binds before .*, so each setter is called on the manager itself. A false TapPlayer
    // means that the tap was not taken by a mode.
    for (const auto mode :
         {&CJoinFightManager::SetGuest, &CJoinFightManager::SetJoin, &CJoinFightManager::SetPK}) {
        (*Modes().*mode)();
        GameSteps::BeforeScene();
        EXPECT_FALSE(Modes()->TapPlayer(other));
    }
}

TEST_F(Joining, WhoHasNoFightToGoToSaysWhy) {
    for (const auto mode : {&CJoinFightManager::SetGuest, &CJoinFightManager::SetJoin}) {
        (*Modes().*mode)();
        Told();
        for (const auto style : {War_None, War_Guest}) {
            other->SetWar_Style(style);
            EXPECT_TRUE(Modes()->TapPlayer(other));
        }
        EXPECT_TRUE(Modes()->TapPlayer(Me()));  // needs no reason
        EXPECT_THAT(Told(), ElementsAre("#60040", "#50086"));
    }
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(Joining, TheMenuOfAFighterNamesHisLeader) {
    EXPECT_FALSE(Modes()->TapPlayer(other));
    other->SetWar_Style(War_Server);
    other->m_TeamStatus = E_TeamStatus::Member;
    other->Team.LeaderID = 21;
    // The menu is opened anew for each choice, and Sent() empties the queue, so every result holds
    // that choice's packets only.
    const auto choose = [&](int line) {
        EXPECT_TRUE(Modes()->TapPlayer(other));
        Form<TSe_TalkMsgFormPlus>()->OnClickSelection(line);
        return Sent();
    };
    EXPECT_EQ(choose(1), Request(5, 21));
    ++other->DestX;
    EXPECT_EQ(choose(1), Request(5, 21));  // without a figure
    const auto figure = Resources::Make("Prefabs/Role", QZ::GameRootObj());
    figure->SetPosition(other->LocalPos());
    other->SetRole(figure->Get<CRoleAction>());
    EXPECT_THAT(choose(1), IsEmpty());
    EXPECT_THAT(Told(), ElementsAre("#40007"));
    EXPECT_EQ(choose(0), Request(4, 21));
}

TEST_F(Joining, ADoubleTapChoosesOnce) {
    const auto figure = Resources::Make("Prefabs/Role", QZ::GameRootObj());
    other->SetRole(figure->Get<CRoleAction>());
    other->SetWar_Style(War_Server);
    // The second tap must neither repeat the request nor, with the mode already over, open a form
    // as an ordinary tap would.
    const auto tapTwice = [&] {
        for (int tap = 0; tap < 2; ++tap) Tap("Role");
        Wait(1);
        EXPECT_FALSE(Shown("Form_ClickPlayer") || Shown("se_TalkMsgFormPlus"));
        return Sent();
    };
    Modes()->SetGuest();
    EXPECT_EQ(tapTwice(), Request(4, 20));
    other->SetWar_Style(War_None);
    Modes()->SetPK();
    EXPECT_EQ(tapTwice(), Request(2, 20));
}

TEST_F(Joining, ChallengesNeedAWillingTargetAndPlace) {
    Load<CNpcDataManager, COneNpcData>(DataMgrs::NpcData, {{.ID = 5, .CanPk = 1}, {.ID = 6}});
    Modes()->SetPK();
    Told();
    Modes()->TapPlayer(other);
    EXPECT_EQ(Sent(), Request(2, 20));
    EXPECT_FALSE(Modes()->TapPlayer(other));  // an ordinary tap, whatever the server answers
    Modes()->SetPK();
    Told();
    // A refused NPC takes the tap but leaves the mode on, which is why NPC 5 can be challenged
    // next without another SetPK.
    EXPECT_TRUE(Modes()->TapNpc(6, 1));
    EXPECT_THAT(Told(), ElementsAre("#60054"));
    EXPECT_TRUE(Modes()->TapNpc(5, 2));
    EXPECT_EQ(Sent(), Request(3, 5, 2));
    EXPECT_FALSE(Modes()->TapNpc(5, 2));

    Load<CSceneDataManager, COneSceneData>(DataMgrs::SceneData, {{.ID = 101, .LimitType = 1}});
    Modes()->SetPK();
    EXPECT_THAT(Told(), ElementsAre("#40402"));
}

}  // namespace
