/*
 * Checks the rules that decide what the local player may do and whom he gets to see: which people
 * are drawn, which skills and clothes count, and when he has to stay where he is. The fixture
 * builds a small game in which CHumManage makes the player, and the tests set fields on that
 * record and ask the rules what follows. Rules that take no player find the same record through
 * the game, so it has to exist before they are called.
 */
#include <gtest/gtest.h>

#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/TextRules.h"
#include "client/base/types/E_WeaponKind.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gString.h"
#include "client/base/types/rMsgExtraOut.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "client/items/TEquip.h"
#include "client/vehicles/CH_TrafficTool.h"
#include "engine/text/Label.h"
#include "tests/client/base/data/Tables.h"

using namespace gGameRuleFunc;
using namespace gRoleConst;

namespace {

class PlayerRules : public testing::Test {
protected:
    void SetUp() override {
        QZ::SetGameClosed(false);
        SceneObject::Create("UI Root_Form");
        const auto game = SceneObject::Create("Game");
        game->Add<CFlyMsgManager>();
        const auto people = game->Add<CHumManage>();
        people->LoginCallCreatePlayer();
        me = people->GetInGamePlayer();
        me->SetID(7);
        me->Sex = Role_Boy;  // with HeadStyle 0 the look Boy_Dog
    }

    // Declared ahead of me, so it is destroyed after it.
    World world;
    Ref<Cplayer> me;
};

TEST_F(PlayerRules, PeopleWhoMatterAreShown) {
    EXPECT_TRUE(CanShowThisPlayer(me));
    EXPECT_FALSE(CanShowThisPlayer(nullptr));

    const auto other = Record::Make<COtherPlayer>();
    other->SetID(8);
    EXPECT_FALSE(CanShowThisPlayer(other));
    me->MarryId = 8;
    EXPECT_TRUE(CanShowThisPlayer(other));
    me->MarryId = 0;

    me->Team.Partner[2].ID = 8;
    me->Team.PartnerNum = 2;
    EXPECT_FALSE(CanShowThisPlayer(other));  // left over from a team that has ended
    me->m_TeamStatus = E_TeamStatus::Member;
    EXPECT_TRUE(CanShowThisPlayer(other));
    me->m_TeamStatus = E_TeamStatus::None;

    // The index alone doesn't count; the flag for its use has to be set as well.
    other->m_byTraOrgIdx = 3;
    EXPECT_FALSE(CanShowThisPlayer(other));
    other->m_bUseTraOrg = true;
    EXPECT_TRUE(CanShowThisPlayer(other));
}

TEST_F(PlayerRules, TheFirstSkillTakesTheFirstClothes) {
    const uint8_t flags[] = {0, 1};
    EXPECT_EQ(GetEquipShowID(me, Equip_Body), 0);
    EXPECT_FALSE(CheckSpecSkill(E_WeaponKind::Sword, 11075, flags));
    EXPECT_TRUE(CheckSpecSkill(E_WeaponKind::Sword, 11017, flags));
    EXPECT_FALSE(CheckSpecSkill(E_WeaponKind::Bow, 11017, flags));

    // 11075 needs these clothes besides the sword, while 11017 was allowed without them.
    me->Equip[Equip_Body]->SetID(21001);
    EXPECT_TRUE(CheckSpecSkill(E_WeaponKind::Sword, 11075, flags));
    me->Equip[Equip_Body]->Modeling = 21500;  // only looks different
    EXPECT_TRUE(CheckInitialEquip());
    EXPECT_EQ(GetEquipShowID(me, Equip_Body), 21500);
    // The changed body has Sex 0, so the clothes must be judged by the sex kept in OldSex.
    me->OldSex = std::exchange(me->Sex, uint8_t{0});  // in another body
    me->BodyOffId = 5;
    EXPECT_TRUE(CheckInitialEquip());
}

TEST_F(PlayerRules, WhoIsBusyStaysAndIsToldOneReason) {
    gString::LoadDataFromTextAsset("1200129=keeps a stall\n1200130=fishes");
    EXPECT_FALSE(IsForbidTrans());
    me->isDoFishing = me->isVender = true;
    EXPECT_TRUE(IsForbidTrans());
    // Sixty frames give a second message time to appear, so a count of one shows that the fishing
    // was not told as well.
    for (int frame = 0; frame < 60; ++frame) world.Step();
    const auto said = World::Find("FlyMsgPanel")->GetAllBelow<Label>();
    ASSERT_EQ(said.size(), 1u);
    EXPECT_EQ(said[0]->Text(), "[00FF00]keeps a stall");

    me->isDoFishing = me->isVender = false;
    // This scene forbids it by its number, with nothing else going on.
    me->SetSceneNum(10079);
    EXPECT_TRUE(IsForbidTrans());
}

TEST_F(PlayerRules, AVehicleNeedsSomeLifeForATrip) {
    DataMgrs::ItemData = MakeManager<CItemDataManager>();
    ASSERT_TRUE(DataMgrs::ItemData->Load(FileOf<COneItemData>({{.ID = 48013, .Level = 2}})));  // lasts 5400
    EXPECT_FALSE(CanDoTransmi());
    me->m_cTraffic = Record::Make<CH_TrafficTool>();
    me->m_cTraffic->m_wItemID = 48013;
    EXPECT_FALSE(CanDoTransmi());
    // The vehicle has to point to its item in the bag, as its life is kept there. With 5000 in
    // Durable the border runs between 100 and 101 in Firing.
    me->m_cTraffic->m_byItemIdx = 4;
    me->Thing[4]->Durable = 5000;
    me->Thing[4]->Firing = 100;
    EXPECT_FALSE(CanDoTransmi());
    me->Thing[4]->Firing = 101;
    EXPECT_TRUE(CanDoTransmi());
}

TEST_F(PlayerRules, WaterIsToldByTheScene) {
    DataMgrs::SceneData = MakeManager<CSceneDataManager>();
    ASSERT_TRUE(DataMgrs::SceneData->Load(FileOf<COneSceneData>({{.ID = 11002, .LandType = 14}})));
    EXPECT_FALSE(IsInWaterScene());
    me->SetSceneNum(11002);
    EXPECT_TRUE(IsInWaterScene());
}

TEST_F(PlayerRules, MessagesNameThePlayer) {
    me->Name = GivenName("阿明");
    rMsgExtraOut extra;
    // Both symbols and the slash between them give the name once.
    EXPECT_EQ(GetTransSymbolMsg("Hi #n/#n", extra), "Hi 阿明");
}

}  // namespace
