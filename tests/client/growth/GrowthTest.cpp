/*
 * Plays through the ways in which a player and his pets grow, using the forms as a finger would
 * and the messages as the server sends them. Receive brings a message in, Press taps through the
 * forms, and Sent and Told give what went to the server and what the player was told. Both hand
 * out what has gathered since they were last asked, so the order of the checks is part of each
 * test. The fixture loads a small table of items and pets, and the tests put them into slots and
 * places themselves.
 */
#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/chars/Cplayer.h"
#include "client/game/GameSteps.h"
#include "client/growth/CHangingNetManager.h"
#include "client/growth/COutLineExerciseForm.h"
#include "client/growth/CPotentialEnergyManager.h"
#include "client/growth/CUI_CareerForm.h"
#include "client/growth/CUI_PetvaryForm.h"
#include "client/growth/CUI_PotentialEnergyForm.h"
#include "client/growth/CUpgradeAbilityManage.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "engine/resource/Resources.h"
#include "tests/client/fixtures/GameTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class GrowthTest : public GameTest {
protected:
    static constexpr int kCat = 14156, kStarCat = 31027, kDuck = 14162, kFox = 14301, kPony = 14302;

    GrowthTest() {
        const auto item = [](uint16_t id) { return COneItemData{.ID = id, .FitType = 7}; };
        // The career item of the tests below, which goes with kCat by its AssignId.
        COneItemData collar = item(500);
        collar.SpecialAbility = 152;
        collar.AssignId = kCat;
        Load(DataMgrs::ItemData, {item(34269), item(34289), item(34476), item(34018), item(34496),
                                  item(34445), item(34450), item(30025), collar});
        // The key is the short number by which the rebirth messages name a pet: 1 is kCat and 3 is
        // kDuck. The other pets keep 0.
        const auto pet = [](uint16_t id, uint8_t key = 0) {
            COneNpcData npc{.ID = id};
            npc.NpcKind = 1;
            npc.GrowKey = key;
            return npc;
        };
        Load(DataMgrs::NpcData, {pet(kCat, 1), pet(kStarCat), pet(kDuck, 3), pet(kFox), pet(kPony)});
    }
    // Writes every argument as a single byte, so it suits slots, places and levels up to 255 but
    // not the ids of pets or items.
    template <class... V>
    static PacketText Bytes(V... values) {
        return PacketWriter().Write<uint8_t>(values...);
    }
    static void Put(int slot, int item, int quantity = 1) { Me()->Thing[slot]->Refill(item, quantity, {}); }
    // The step before each tap lets the form settle after the tap before it, and the last step
    // does the same for the checks that follow. This hides GameTest::Press, which holds a finger
    // down, so tests that need that one name it in full.
    void Press(std::initializer_list<const char*> places) {
        for (const char* place : places) {
            Step();
            Tap(place);
        }
        Step();
    }
    void Yes() { Press({"Form_WarningMsg/Btn_Confirm"}); }
};

TEST_F(GrowthTest, MaterialsHaveTheirLevels) {
    // The first entry fixes the type and the braces after it are converted to it. Each material is
    // tried on both sides of its border: 34269 works up to 11, 34289 from 10 on and 34476 from 7
    // on.
    for (const auto& [item, level, refusal] : {std::tuple{34269, 11, ""},
                                               {34269, 12, "#1400287"},
                                               {34289, 9, "#1400288"},
                                               {34289, 10, ""},
                                               {34476, 6, "#1700019"},
                                               {34476, 7, ""}}) {
        Put(4, item);
        // The 0 stands for the player himself; any other number there is the place of a pet.
        Receive(23, 213, Bytes(1, 0, level));
        Form<CUI_PotentialEnergyForm>()->Open(4, 0);
        Press({"Form_Potential/Btn_Use"});
        // An empty refusal has the closing zero as its first character, so *refusal is false and
        // the material is expected to be sent from slot 4.
        EXPECT_EQ(Sent(), *refusal ? Messages{} : Messages{Message(23, 126, Bytes(4, 0))});
        EXPECT_EQ(Told(), *refusal ? Messages{refusal} : Messages{});
    }
    // The last round left the player at 7. Neither a level of 13 nor a message for an empty place
    // may change that.
    Receive(23, 213, Bytes(1, 0, 13));
    Receive(23, 213, Bytes(1, 3, 2));  // there is no such pet
    EXPECT_EQ(Me()->PotentialEnergy, 7);
}

TEST_F(GrowthTest, AStackOfMaterialIsFollowedOnlyByMoreOfItsKind) {
    Put(6, 34289);  // the dearest
    for (const int slot : {8, 9}) Put(slot, 34476);
    // At 10 both kinds are allowed, so the level alone does not decide between slot 6 and slot 8.
    Me()->PotentialEnergy = 10;
    EXPECT_EQ(CPotentialEnergyManager::FindMaterial(), 8) << "while another one would do";
    Form<CUI_PotentialEnergyForm>()->Open(9, 0);
    // The form was opened on slot 9. Once that is empty it goes on to slot 8, which holds the same
    // item. After that it stops, though slot 6 has a material that would work at this level.
    for (const int slot : {9, 8}) {
        Press({"Form_Potential/Btn_Use"});
        EXPECT_THAT(Sent(), ElementsAre(Message(23, 126, Bytes(slot, 0))));
        Receive(23, 213, Bytes(1, 0, 10));
        Me()->Thing[slot]->Clear();
    }
    Press({"Form_Potential/Btn_Use"});
    EXPECT_FALSE(Shown("Potential_excitation/ItemPic"));
    EXPECT_THAT(Sent(), IsEmpty());
    EXPECT_THAT(Told(), ElementsAre("#1400285"));
}

TEST_F(GrowthTest, PotentialIsNotSpentOnWhoTakesTheChosenPetsPlace) {
    Put(4, 34269);
    Me()->AddFollowNpcFIdx(3, kFox);
    // The 1 counts in the form's own list, where 0 is the player and the fox is the first pet. The
    // message names the fox by its place, which is 3.
    Form<CUI_PotentialEnergyForm>()->Open(4, 1);
    Press({"Form_Potential/Btn_Use"});
    EXPECT_THAT(Sent(), ElementsAre(Message(23, 126, Bytes(4, 3))));
    Me()->DelOneFollowNpc(3);
    // The pony now has the same place, so a form that remembered just the number 3 would spend the
    // material on it.
    Me()->AddFollowNpcFIdx(3, kPony);
    Press({"Form_Potential/Btn_Use"});
    EXPECT_THAT(Sent(), IsEmpty());
    EXPECT_THAT(Told(), ElementsAre("#1400284"));
}

TEST_F(GrowthTest, UpgradesStopAtTheirCapAndEndWithTheAccount) {
    const auto upgrades = Manager<CUpgradeAbilityManage>();
    Put(1, 34445);
    Put(2, 34450);
    // Pairs of an ability and its level: 1 to 4 stand at 200 and 5 at 199. The pair for 9 must not
    // disturb those behind it.
    Receive(184, 2, Bytes(1, 200, 9, 1, 2, 200, 3, 200, 4, 200, 5, 199));
    upgrades->UseAbilityUpgradeItem(1, false);
    upgrades->UseAbilityUpgradeItem(2, false);
    // This last step from 199 to 200 is what turns slot 2 from an item that is sent into one that
    // is refused.
    Receive(184, 2, Bytes(5, 200));
    upgrades->UseAbilityUpgradeItem(2, false);
    EXPECT_THAT(Sent(), ElementsAre(Message(184, 1, Bytes(2))));
    EXPECT_THAT(Told(), ElementsAre("#1400316", "#1400315"));
    // The levels belong to the account, so the next one must not find itself at the cap of the
    // last.
    LogOut();
    EXPECT_THAT(upgrades->Levels(), testing::Each(0));
}

TEST_F(GrowthTest, ACareerChoiceEndsWithItsStepAndTheStaffWithTheForm) {
    const auto chooseKnight = [&] {
        Press({"Select_1/Icon_Select_1", "Select_1/Btn_Sliced", "Select_2/Icon_Select_3"});
    };
    Put(6, 34018);
    Form<CUI_CareerForm>()->StaffOpen(6);
    chooseKnight();
    // Neither cancelling the second step nor leaving the form may send a choice; the list at the
    // end has no trace of this round.
    Press({"Select_2/Btn_Cancel", "Select_1/Btn_Sliced"});
    Back();
    // Now the server opens the form, with no staff in hand. Had slot 6 survived the Back, the
    // choice would go out as 79, 2 with the slot in it, instead of 79, 1 with the career alone.
    Receive(79, 1);
    chooseKnight();
    Press({"Select_2/Btn_Sliced"});
    Form<CUI_CareerForm>()->StaffOpen(6);
    chooseKnight();
    Press({"Select_2/Btn_Sliced"});
    EXPECT_THAT(Sent(), ElementsAre(Message(79, 1, Bytes(3)), Message(79, 2, Bytes(3, 6, 0))));
}

TEST_F(GrowthTest, ThePKSwitchOpensAgainAfterARefusalAndAfterALogout) {
    const auto switches = Manager<CSystemFlagManager>();
    Receive(33, 2, Bytes(1, 1, 1, 1, 1));
    Me()->SetRole(Resources::Make("Prefabs/Role", QZ::GameRootObj())->Get<CRoleAction>());
    ASSERT_TRUE(switches->IsOn(gGameSysConst::C_SystemFlag_PK));
    // The question alone changes nothing for the server; the request goes out with Yes, and the PK
    // switch is turned off along with it.
    Receive(105, 4, Bytes(10));
    Yes();
    EXPECT_THAT(Sent(), testing::Contains(Message(105, 2)));
    EXPECT_FALSE(switches->IsOn(gGameSysConst::C_SystemFlag_PK));
    // A refusal undoes that, so the player is not left with PK off and no training.
    Receive(105, 6, Bytes(2));
    EXPECT_THAT(Told(), ElementsAre("#1400154"));
    EXPECT_TRUE(switches->IsOn(gGameSysConst::C_SystemFlag_PK));
    Receive(105, 3, PacketWriter().Write<int32_t>(kMyId));
    Step();
    EXPECT_THAT(Sent(), testing::Not(testing::Contains(Message(20, 6)))) << "there is no event";

    Receive(105, 4, Bytes(10));
    Yes();
    LogOut();
    // The first byte is PK, and 2 means off: the account comes back in the state in which the
    // logout left it.
    Receive(33, 2, Bytes(2, 1, 1, 1, 1));
    // The round with training comes first, while PK is still off from the message. The other round
    // switches it on.
    for (const bool trainsOn : {true, false}) {
        Me()->m_bUseHangingNet = trainsOn;
        GameSteps::FirstInGame();
        EXPECT_EQ(switches->IsOn(gGameSysConst::C_SystemFlag_PK), !trainsOn);
    }
}

TEST_F(GrowthTest, TheBackKeyConfirmsTheResultOfTraining) {
    // A reference to the manager's own summary, so the later checks see what the messages after it
    // have changed.
    const auto& summary = Manager<CHangingNetManager>()->GetSummary();
    PacketWriter result = PacketWriter().Write<uint8_t>(2, 20).Write<uint16_t>(135).Write<uint8_t>(1);
    result.Write<int32_t>(900).Write<uint8_t>(0).Write<int32_t>(450, 3).Write<uint16_t>(65, 7);
    Receive(105, 1, result);
    EXPECT_EQ(std::tuple(summary.petExp, summary.dollsUsed, summary.dollMinutesLeft, summary.extraMinutes),
              std::tuple(450, 3, 65, 7));
    const PacketText minute = PacketWriter().Write<int32_t>(30, 0);
    // This minute comes while the result still waits to be confirmed and is not counted. The same
    // message after Back is: 135 + 1 = 136 minutes and 900 + 30 = 930 experience.
    Receive(105, 7, minute);
    Form<COutLineExerciseForm>()->Appear();
    Step();
    Back();
    EXPECT_THAT(Told(), ElementsAre("#1400151"));
    Receive(105, 7, minute);
    EXPECT_EQ(std::pair(summary.minutes, summary.exp), (std::pair<uint16_t, int32_t>(136, 930)));
}

TEST_F(GrowthTest, APetChangesItsCareerByAnItemAndKeepsTheNameItWasGiven) {
    const auto cat = Me()->AddFollowNpcFIdx(2, kCat);
    cat->Lv = 120;
    cat->SetName(GivenName("Mimi"));
    Me()->SetGoFightNpc(kCat);
    Put(7, 500);
    // From here until the change is done slot 7 is held, so the item cannot be used for something
    // else in the meantime.
    CThingManage::SedUseItem(7, 1, 1);
    Receive(23, 211, Bytes(5, 2, 1));
    Press({"Btn_determine"});  // nobody has seen the bonuses yet
    Receive(23, 211, Bytes(1, 1, 2, 3, 4, 5));
    Press({"Btn_determine"});
    EXPECT_EQ(TextOf("RPet/Label_Lv"), "21");
    EXPECT_FALSE(CThingManage::IsFree(7));
    // The refusal leaves the form open with its bonuses, and the next tap sends the same request
    // once more. That is why it stands twice in the list below.
    Receive(23, 211, Bytes(8));  // it still wears something
    Press({"Btn_determine"});

    // The fields have to be written in just this order and width: five attributes of two bytes,
    // level and experience, three skills with a level and four more bytes each, then faith, degree
    // and potential. The last number is the pet whose looks it takes.
    PacketWriter update = PacketWriter().Write<uint8_t>(3).Write<int32_t>(kMyId, kStarCat).Write<uint8_t>(0);
    update.Write<uint16_t>(11, 12, 13, 14, 15).Write<uint8_t>(21).Write<int32_t>(777);
    for (const int level : {4, 5, 6}) update.Write<uint8_t>(level).Write<int32_t>(level * 10);
    Receive(23, 211, update.Write<uint8_t>(80, 1, 9).Write<uint16_t>(0, kFox));
    EXPECT_THAT(Sent(),
                ElementsAre(Message(23, 139, Bytes(7, 1, 2, 0)), Message(23, 123, Bytes(3, 2)),
                            Message(23, 123, Bytes(4, 2, 7, 1, 0)), Message(23, 123, Bytes(4, 2, 7, 1, 0))));
    EXPECT_THAT((std::vector<int>{cat->ID, cat->Stg, cat->Con, cat->Int, cat->Wis, cat->Agi, cat->Lv,
                                  cat->Exp, cat->Skills[3].Lv, cat->Faith, cat->Degree, cat->PotentialEnergy,
                                  cat->ModelingID()}),
                ElementsAre(kStarCat, 11, 12, 13, 14, 15, 21, 777, 6, 80, 1, 9, kFox));
    EXPECT_EQ(cat->Name.Typed(), "Mimi");
    // The pet is changed in place and not replaced, so whoever holds it, as the fighting pet here,
    // still has the right one.
    EXPECT_EQ(Me()->m_cGoFightNpc, cat);
    EXPECT_FALSE(Shown("Form_PetCareer"));
    EXPECT_TRUE(CThingManage::IsFree(7));
}

TEST_F(GrowthTest, ARollIsSeenBeforeItIsKeptOrThrownAway) {
    Me()->AddFollowNpcFIdx(2, kCat)->Lv = 120;
    Me()->SetGoFightNpc(kCat);
    const std::string roll = Message(23, 123, Bytes(1)), change = Message(23, 123, Bytes(2));
    const PacketText bonuses = Bytes(1, 9, 9, 9, 9, 9);
    // Opening the form asks for a roll by itself, so an answer is already awaited when the test
    // goes on.
    const auto open = [&] {
        Receive(23, 211, Bytes(2, 1));
        Step();
        EXPECT_THAT(Sent(), ElementsAre(roll));
    };
    for (const char* next : {"RPet/Btn_RandAttr", "Btn_determine"}) {
        open();
        Press({next});
        EXPECT_THAT(Sent(), IsEmpty()) << next << " before the answer";
        Receive(23, 211, bonuses);
        GameTest::Press("RPet/Btn_RandAttr");
        // A second finger goes down on the bonuses shown now, while the first one asks for new
        // ones. By the time it lifts, others have arrived that it was not meant for, so its tap
        // must not count.
        GameTest::Press(next, 1);
        Release();
        Receive(23, 211, bonuses);
        Release(1);
        EXPECT_THAT(Sent(), ElementsAre(roll)) << next << " under the finger";
        Back();

        open();
        // All three fingers go down before the answer, so none of them can mean the bonuses in it,
        // not even the one that lifts after they have come.
        for (const int finger : {0, 1, 2}) GameTest::Press(next, finger);
        for (const int finger : {0, 1}) Release(finger);
        Receive(23, 211, bonuses);
        Step();
        Release(2);
        EXPECT_THAT(Sent(), IsEmpty()) << "three quick taps on " << next;
        Back();
    }
    open();
    Back();
    open();                                       // with the last roll still on its way
    for (const int refusal : {6, 7, 8, 10, 0}) {  // the last one without a word
        // Each refusal frees the button again. For 0 no message comes at all, and the wait has to
        // free it.
        refusal ? Receive(23, 211, Bytes(refusal)) : Wait(16);
        Press({"LPet/Btn_RandAttr"});
        EXPECT_THAT(Sent(), ElementsAre(roll)) << "after refusal " << refusal;
    }
    Receive(23, 211, bonuses);
    Press({"Btn_determine"});
    EXPECT_THAT(Sent(), ElementsAre(change));
}

TEST_F(GrowthTest, ALateRollIsNoAnswerToTheNextCareerItem) {
    Me()->AddFollowNpcFIdx(2, kCat)->Lv = 120;
    Me()->SetGoFightNpc(kCat);
    Put(7, 500);
    Receive(23, 211, Bytes(2, 1));
    Step();
    CThingManage::SedUseItem(7, 1, 1);
    // The bonuses answer the roll that was asked for before the item. Taken as the item's answer
    // they would let go of slot 7; the second message is the real one and opens the form.
    for (const auto& news : {Bytes(1, 1, 2, 3, 4, 5), Bytes(5, 2, 1)}) {
        Receive(23, 211, news);
        EXPECT_FALSE(CThingManage::IsFree(7));
    }
    EXPECT_TRUE(Shown("Form_PetCareer"));
}

TEST_F(GrowthTest, APetThatWasCalledByItsKindIsCalledByTheNewOne) {
    Load(DataMgrs::NpcData, {COneNpcData{.Name = TableText("[FF0000]ox"), .ID = 21},
                             COneNpcData{.Name = TableText("bull"), .ID = 22, .Element = 4}});
    const auto pet = Me()->AddFollowNpcFIdx(1, 21);
    // The name is the same as that of its kind, so it counts as no name of its own and will follow
    // the kind. The colour mark is not part of what Typed gives.
    pet->SetName(GivenName("[FF0000]ox"));  // as the server may know it
    EXPECT_EQ(pet->Name.Typed(), "ox");
    Me()->SetGoFightNpc(21);
    // Throws away what was sent so far, so that the check at the end sees just the answer to the
    // change.
    Sent();
    Receive(23, 211,
            PacketWriter().Write<uint8_t>(9).Write<int32_t>(kMyId).Write<uint16_t>(21, 22).WriteBytes(
                {std::string(38, '\0')}));
    EXPECT_EQ(pet->Name.Typed(), "bull");
    EXPECT_EQ(pet->Element, 4);
    EXPECT_EQ(Sent(), Messages{Message(15, 6, Bytes(1) + PacketText{"bull"})});
}

TEST_F(GrowthTest, AMountChangesUnderItsRiderButNotByAMessageThatMakesNoSense) {
    Me()->SetRole(Resources::Make("Prefabs/Role", QZ::GameRootObj())->Get<CRoleAction>());
    const auto pet = Me()->AddFollowNpcFIdx(2, kPony);
    pet->Lv = 100;
    Me()->SetGoFightNpc(kPony);
    Me()->MountHorse(kPony, 2, 0);
    // 38 bytes after the two ids make a whole message, so the length and the new id can each be
    // spoilt alone.
    const auto change = [](int npc, size_t bytes) {
        PacketWriter out = PacketWriter().Write<uint8_t>(9).Write<int32_t>(kMyId).Write<uint16_t>(kPony, npc);
        Receive(23, 211, out.WriteBytes({std::string(bytes, '\0')}));
    };
    // One message is a byte short and the other names a pet that no table has. Both must leave the
    // pony as it was, with its level.
    change(kFox, 37);
    change(999, 38);
    EXPECT_EQ(std::pair(int{pet->ID}, int{pet->Lv}), std::pair(kPony, 100));
    change(kFox, 38);
    EXPECT_EQ(pet->ID, kFox);
    // The rider's mount is the same object with a new id, and it still has something to show.
    EXPECT_EQ(Me()->FHorse, pet);
    EXPECT_TRUE(pet->CurrentShowObj());
}

TEST_F(GrowthTest, RebirthTurnsPagesAndCostsHalfAfterACareer) {
    // Links the mark to bit 8, which the next line sets. With it a single item is enough for the
    // rebirth.
    Load(DataMgrs::MarkData, {COneMarkData{.ID = 50363, .BitID = 8}});
    Me()->SetBitMission(8, 1);
    Put(1, 30025, 1);
    // Seven keys follow: six times the duck, then the cat. Three fit on a page, so after two turns
    // the cat is the first choice on the third.
    Receive(66, 14, Bytes(7, 3, 3, 3, 3, 3, 3, 1));
    Receive(66, 15);
    for (int turn = 0; turn < 2; ++turn) {
        Step();
        Form<TSe_TalkMsgFormPlus>()->OnClickBtn_NextPage();
    }
    Step();
    Form<TSe_TalkMsgFormPlus>()->OnClickSelection(0);
    Yes();
    EXPECT_THAT(Sent(), ElementsAre(Message(66, 11, PacketWriter().Write<uint16_t>(kCat))));
}

TEST_F(GrowthTest, RebirthIsForThePetThatWasChosenThoughTheListChanges) {
    Put(1, 30025, 6);
    // It promises 200 keys but brings three, and 49 belongs to no pet. That leaves the cat as
    // choice 0 and the duck as choice 1.
    Receive(66, 14, Bytes(200, 1, 49, 3));  // fewer than it says, and one that is nobody's key
    Receive(66, 15);
    Step();
    Form<TSe_TalkMsgFormPlus>()->OnClickSelection(1);
    // The list changes between the choice and the Yes. The request must still name the duck, so
    // the pet itself has to be remembered and not its position.
    Receive(66, 13, PacketWriter().Write<uint16_t>(kCat));
    Yes();
    EXPECT_THAT(Sent(), ElementsAre(Message(66, 11, PacketWriter().Write<uint16_t>(kDuck))));
}

TEST_F(GrowthTest, VariationLooksAtItsPetsOnceMore) {
    Put(12, 34496);
    Me()->AddFollowNpcFIdx(1, kFox);
    Me()->AddFollowNpcFIdx(3, kPony);
    Form<CUI_PetvaryForm>()->Open(12);
    // Tap throws when it cannot reach its target, and a pet cannot be locked before one has been
    // picked.
    EXPECT_THROW(Press({"Pet1/btn_lock"}), std::runtime_error) << "which pet?";
    Press({"Pet1/Btn_LeftArrow", "Pet1/btn_lock", "btn_vary"});
    Yes();
    EXPECT_THAT(Told(), ElementsAre("#1400731"));
    Press({"Pet2/Btn_LeftArrow", "Pet2/btn_lock", "btn_vary"});
    // The pony goes to fight while the question is open, so a check made before the question would
    // be out of date by the time of the Yes.
    Me()->SetGoFightNpc(kPony);
    Yes();
    EXPECT_THAT(Told(), ElementsAre("#1400721"));
    Me()->SetGoFightNpc(0);
    Press({"btn_vary"});
    Yes();
    // One message for three tries: the first two were refused without sending. It holds the item's
    // slot, then the places 3 and 1 of the pets.
    EXPECT_THAT(Sent(), ElementsAre(Message(188, 1, Bytes(12, 3, 1))));
}

}  // namespace
