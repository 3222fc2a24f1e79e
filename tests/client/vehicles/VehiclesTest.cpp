// Taking vehicles out, riding with others, and the requests of their forms.
#include "client/actions/CRoleAction.h"
#include "client/base/data/CCompound2DataManager.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/items/CThing.h"
#include "client/items/SlotLock.h"
#include "client/vehicles/CRepairVehicleManager.h"
#include "client/vehicles/CTrafficManage.h"
#include "client/vehicles/CTrafficOrgManager.h"
#include "client/vehicles/CUI_RepairVehicleForm.h"
#include "client/vehicles/CUI_TrafficDesignDrawingForm.h"
#include "client/vehicles/CUI_TrafficOrgForm.h"
#include "client/vehicles/CUI_TransportationForm.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/resource/Resources.h"
#include "engine/widgets/Button.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

constexpr uint16_t kBike = 48007, kCar = 48009, kSaucer = 48013;
constexpr int kGuild = 5;

// The bag holds a bike in slot 3 and a saucer in slot 4, while the car is ridden by others. The
// members below are set before the constructor's body runs, and Equip relies on that for the
// parent of the role.
class Vehicles : public GameTest {
protected:
    Vehicles() {
        const auto vehicle = [](uint16_t id) {
            COneItemData item{};
            item.ID = id, item.Kind = 39, item.Level = 1, item.BoyGID = 6001;
            return item;
        };
        Load(DataMgrs::ItemData, {vehicle(kBike), vehicle(kCar), vehicle(kSaucer)});
        Equip(*Me());
        Me()->Thing[3]->AddItem(kBike, 1, {});
        Me()->Thing[4]->AddItem(kSaucer, 1, {});
    }
    // Sharing a guild lets these players ride in one crew, and the role carries the seat and the
    // panel that the tests read.
    void Equip(CBasePlayer& player) {
        player.Sex = 2;
        player.OrgSerial = kGuild;
        player.SetRole(Resources::Make("Prefabs/Role", map)->Get<CRoleAction>());
    }
    // Packets name players by id, so a player has to stand in OtherPlayers before one about him
    // can take effect.
    Ref<COtherPlayer> Other(int id) {
        const auto player = Record::Make<COtherPlayer>();
        player->SetID(id);
        player->SetSceneNum(Me()->SceneNum());
        Equip(*player);
        return Manager<CHumManage>()->OtherPlayers[id] = player;
    }
    static PacketWriter Whose(int slot, int player, int item) {
        PacketWriter out;
        out.Write<uint8_t>(slot).Write<int32_t>(player).Write<uint16_t>(item);
        return out;
    }
    static PacketText Which(int slot, int item) {
        return PacketWriter().Write<uint8_t>(slot).Write<uint16_t>(item);
    }
    // Sent is emptied here, so that tests see their own requests and not what the ride brought
    // about.
    void Ride(int slot, int player, int item) {
        Receive(15, 10, Whose(slot, player, item).Write<uint8_t>(0, 0));
        Step(2);
        Sent();
    }
    // The 2 is the number of the crew. Change 2 puts the player in and change 3 takes him out.
    void CrewChange(int player, int change) {
        Receive(15, 31, PacketWriter().Write<int32_t>(player).Write<uint8_t>(change, 2));
        Step(2);
    }
    static Vec2 SeatOf(Ref<CBasePlayer> player) { return player->Role()->FShowContainer()->Position().XY(); }

    Ref<SceneObject> map = SceneObject::Create("Map", QZ::GameRootObj());
    Ref<CTrafficManage> vehicles = Manager<CTrafficManage>();
};

TEST_F(Vehicles, AreParkedBoardedAndPutAway) {
    EXPECT_TRUE(vehicles->CheckAndUseThingTraffic(3));
    EXPECT_EQ(Sent(), Messages{Message(15, 14, Which(3, kBike))});
    // The news that the bike is parked makes the client ask to board it. The last two bytes are
    // the skin.
    Receive(15, 18, Whose(3, kMyId, kBike).Write<int32_t>(0, 0).Write<uint8_t>(2, 1));
    EXPECT_EQ(Sent(), Messages{Message(15, 7, Which(3, kBike))});
    EXPECT_EQ(Me()->m_cTraffic->m_skin, (VehicleSkin{2, 1}));
    const PacketText wear = PacketWriter().Write<uint8_t>(3).Write<int32_t>(kMyId, 9999).Write<uint16_t>(40);
    Receive(15, 14, wear);
    EXPECT_EQ(Me()->Thing[3]->Durable, 0);  // it is only parked

    Ride(3, kMyId, kBike);
    Me()->SetDirection(3);
    Step();
    EXPECT_EQ(SeatOf(Me()), (Vec2{7, 8}));
    // The speed on foot is 0.7, and 0.7 * 1.1875 is 0.83125; after getting off it has to be 0.7
    // again.
    EXPECT_FLOAT_EQ(Me()->Speed(), 0.83125f);
    EXPECT_EQ(Me()->Pose_Kind(), E_Pose::Riding);

    // He still rides the bike and has to get off before the saucer comes out, so two requests go,
    // in this order.
    EXPECT_TRUE(vehicles->CheckAndUseThingTraffic(4));
    EXPECT_EQ(Sent(), (Messages{Message(15, 10, Which(3, kBike)), Message(15, 14, Which(4, kSaucer))}));
    Receive(15, 14, wear);
    // The packet says 9999, but the value is cut at 1800; the 40 is taken as it is.
    EXPECT_EQ(Me()->Thing[3]->Durable, 1800);
    EXPECT_EQ(Me()->Thing[3]->Firing, 40);
    Receive(15, 13, PacketWriter().Write<uint8_t>(3));
    Step();
    EXPECT_EQ(Me()->Thing[3]->isUsed, E_TrafficUse::None);
    EXPECT_EQ(SeatOf(Me()), Vec2{});
    EXPECT_EQ(Me()->Role()->NowForcePose(), E_Pose::None);
    EXPECT_FLOAT_EQ(Me()->Speed(), 0.7f);
    EXPECT_FALSE(vehicles->CheckAndUseThingTraffic(3));
    EXPECT_EQ(Told(), (std::vector<std::string>{"#60064", "#60049"}));
}

TEST_F(Vehicles, StayInTheBagOfWhoIsLedByOthers) {
    Me()->m_byTraOrgIdx = 2;
    EXPECT_FALSE(vehicles->CheckAndUseThingTraffic(3));
    Me()->m_byTraOrgIdx = 0;
    Me()->m_TeamStatus = E_TeamStatus::Member;
    EXPECT_FALSE(vehicles->CheckAndUseThingTraffic(3));
    EXPECT_EQ(Told(), (std::vector<std::string>{"#2000024", "#40310"}));
}

TEST_F(Vehicles, WhoIsRidingWhenHeEntersCanGetOff) {
    // The list of those who ride names no slot, so the client has to find slot 4 by the item
    // before it can ask to get off.
    Receive(23, 115, PacketWriter().Write<int32_t>(kMyId).Write<uint16_t>(kSaucer).Write<uint8_t>(0, 0));
    Step();
    Sent();
    EXPECT_FALSE(vehicles->CheckAndUseThingTraffic(4));
    EXPECT_EQ(Sent(), Messages{Message(15, 10, Which(4, kSaucer))});
}

TEST_F(Vehicles, AreInUseAlsoWhenTheBagComesAfterTheRide) {
    // The ride is known before the item is in the bag, so the slot can't be marked at once; that
    // has to happen when the item comes. Clearing the slot and packet 15, 13 end the ride before
    // the next pass.
    for (const int slot : {1, 2}) {
        Me()->Thing[4]->Clear();
        Receive(23, 115, PacketWriter().Write<int32_t>(kMyId).Write<uint16_t>(kSaucer).Write<uint8_t>(0, 0));
        Step();
        Me()->Thing[slot]->AddItem(kSaucer, 1, {});
        Step();
        EXPECT_EQ(Me()->Thing[slot]->isUsed, E_TrafficUse::Use) << slot;
        Me()->Thing[slot]->Clear();
        Receive(15, 13, PacketWriter().Write<uint8_t>(slot));
    }
}

TEST_F(Vehicles, HaveNoPictureBeforeTheBagComes) {
    ShowMainScreen();
    Me()->Thing[4]->Clear();
    Ride(4, kMyId, kSaucer);
    EXPECT_FALSE(Manager<CDownloadManager>()->FindOneInDownloadSystem("Atlas_Item_0"));
}

// The list of those who ride doesn't say which of two equal vehicles it is.
TEST_F(Vehicles, AreTheLastOneTakenOutOrWhicheverWearsOff) {
    Me()->Thing[2]->AddItem(kSaucer, 1, {});
    // The request alone has to be remembered: slot 4 was taken out last and gets the mark,
    // although slot 2 holds the same item and comes first.
    vehicles->SendSerThrowAndUseTraffic(4, kSaucer, {});  // and the line breaks
    Receive(23, 115, PacketWriter().Write<int32_t>(kMyId).Write<uint16_t>(kSaucer).Write<uint8_t>(0, 0));
    const auto used = [&] {
        Step();
        return std::pair(Me()->Thing[2]->isUsed, Me()->Thing[4]->isUsed);
    };
    EXPECT_EQ(used(), std::pair(E_TrafficUse::None, E_TrafficUse::Use));
    // Wear is reported by slot, which settles the matter: the mark moves to slot 2, and the 30 is
    // written there.
    Receive(15, 14, PacketWriter().Write<uint8_t>(2).Write<int32_t>(kMyId, 30).Write<uint16_t>(0));
    EXPECT_EQ(used(), std::pair(E_TrafficUse::Use, E_TrafficUse::None));
    EXPECT_EQ(Me()->Thing[2]->Durable, 30);
}

TEST_F(Vehicles, OfUnknownOwnersOrKindsAreDropped) {
    const auto other = Other(20);
    PacketWriter present;
    // 99 is nobody and item 1 isn't loaded. The good entry stands last, so it is found only if the
    // two before it are read to their end.
    for (const auto& [player, item] : {std::pair{99, kCar}, {kMyId, 1}, {20, kCar}})
        present.Write<int32_t>(player).Write<uint16_t>(item).Write<uint8_t>(0, 0);
    Receive(23, 115, present);
    Receive(15, 12, Whose(51, kMyId, kBike));
    EXPECT_EQ(vehicles->Traffics().size(), 1u);
    EXPECT_EQ(other->TrafficID(), kCar);
    Receive(1, 1, PacketWriter().Write<int32_t>(20));
    Step();
    EXPECT_TRUE(vehicles->Traffics().empty());
}

TEST_F(Vehicles, OthersGetIntoThemAlsoDuringAFight) {
    const auto other = Other(20);
    Me()->SetWar_Style(E_WarType::War_Server);
    Ride(1, 20, kCar);
    EXPECT_EQ(other->TrafficID(), kCar);
}

TEST_F(Vehicles, ACrewIsCountedFromItsSeatsAndEndsWithItsMaster) {
    Other(20);
    Other(21);
    Ride(1, 20, kCar);
    CrewChange(20, 1);
    Receive(15, 27, PacketWriter().Write<int32_t>(20).Write<uint8_t>(1));
    // The second time finds him seated already, and 21 below gets off without ever having sat, so
    // the count is two: the master and Me.
    CrewChange(kMyId, 2);
    CrewChange(kMyId, 2);
    CrewChange(21, 3);
    CrewChange(kMyId, 4);
    EXPECT_EQ(Manager<CTrafficOrgManager>()->CrewOf(*Me()).byCrewCount, 2);
    EXPECT_EQ(Me()->Role()->MyPanel()->Alpha(), 0);
    EXPECT_EQ(Me()->Role()->FollowType(), E_FollowType::Beetle);

    Receive(15, 33,  // with one who isn't in sight yet
            PacketWriter()
                .Write<uint8_t>(2)
                .Write<int32_t>(kGuild, 20)
                .Write<uint16_t>(kCar)
                .Write<uint8_t>(3)
                .Write<int32_t>(20, kMyId, 22));
    const auto late = Other(22);
    CrewChange(22, 2);
    EXPECT_EQ(late->m_byTraOrgIdx, 2);
    late->OrgSerial = 0;  // who leaves the guild gets off
    CrewChange(22, 3);
    EXPECT_EQ(late->m_byTraOrgIdx, 0);

    // His seat is given up when he leaves the game, and the change that follows must not take a
    // second one away.
    CrewChange(21, 2);
    Receive(1, 1, PacketWriter().Write<int32_t>(21));  // who has left the game gives up his seat, too
    CrewChange(21, 3);
    EXPECT_EQ(Manager<CTrafficOrgManager>()->CrewOf(*Me()).byCrewCount, 2);

    // The master's departure ends the crew, so the crew number, the riding, the hidden panel and
    // the following all have to be undone for Me.
    Receive(1, 1, PacketWriter().Write<int32_t>(20));
    Step(2);
    EXPECT_EQ(Me()->m_byTraOrgIdx, 0);
    EXPECT_EQ(Me()->isTrafficTool(), E_TrafficUse::None);
    EXPECT_EQ(Me()->Role()->MyPanel()->Alpha(), 1);
    EXPECT_EQ(Me()->Role()->FollowType(), E_FollowType::None);
}

TEST_F(Vehicles, OfTwoPassengersWithOneNameTheOneThatWasChosenLastGetsOff) {
    constexpr uint16_t kBus = 48101;
    for (const int id : {20, 21}) Other(id)->Name = GivenName("Ann");
    Load(DataMgrs::ItemData, {COneItemData{.Kind = 58, .ID = kBus}});
    // Me is the master this time, and both passengers are called Ann, so a question that
    // remembered the name couldn't tell them apart.
    Receive(15, 33,
            PacketWriter()
                .Write<uint8_t>(2)
                .Write<int32_t>(kGuild, kMyId)
                .Write<uint16_t>(kBus)
                .Write<uint8_t>(3)
                .Write<int32_t>(kMyId, 20, 21));
    Form<CUI_TrafficOrgForm>()->Appear();
    Step(2);
    // Row1 is chosen and its exit pressed, then the same is done for Row2 while the first question
    // is open. The yes has to go to 21, the second one.
    for (const char* row : {"Row1", "Row2"})
        for (const std::string button : {row, "Btn_Exit"})  // the box covers them
            Find("Form_TrafficOrg/" + button)->Get<Button>()->onClick();
    Step(2);
    Tap("btn_ok_1/Background");
    EXPECT_EQ(Sent(), Messages{Message(15, 24, PacketWriter().Write<int32_t>(21))});
}

TEST_F(Vehicles, WhoAsksAgainAfterALostLineGetsTheAnswerToTheQuestionThatStillStands) {
    const PacketText anne = PacketWriter().Write<int32_t>(20);
    // On the first pass 20 asks and leaves the game; on the second he is back and asks again. One
    // yes has to do for both questions, and no form may stay open after it.
    for (int times = 2; times > 0; --times) {
        Other(20);
        Receive(15, 28, PacketWriter().WriteBytes(anne).Write<uint16_t>(kCar));
        if (times > 1) Receive(1, 1, anne);
    }
    Step(2);
    Tap("btn_ok_1/Background");
    EXPECT_EQ(Sent(), Messages{Message(15, 21, PacketWriter().WriteBytes(anne).Write<uint8_t>(1))});
    EXPECT_FALSE(Shown("se_TalkMsgFormPlus"));
}

TEST_F(Vehicles, ABadCrewInTheListCostsOnlyItself) {
    const auto master = Other(20);
    PacketWriter out;
    out.Write<uint8_t>(2);
    // The two crews differ in their number alone. 21 is refused, and the reader has to pass over
    // its whole record to find crew 3 behind it.
    for (const int crew : {21, 3})
        out.Write<uint8_t>(crew)
            .Write<int32_t>(kGuild, 20)
            .Write<uint16_t>(kCar)
            .Write<uint8_t>(2)
            .Write<int32_t>(20, kMyId);
    Receive(15, 32, out);
    EXPECT_EQ(Me()->m_byTraOrgIdx, 3);
    EXPECT_TRUE(master->m_bUseTraOrg);
}

TEST_F(Vehicles, TooLittleFuelSendsNoRequest) {
    Ride(4, kMyId, kSaucer);
    Form<CUI_TransportationForm>()->ShowTransmi(kSaucer);
    Wait(1);
    Sent();
    Tap("Form_Transportation/Row2");
    // Durable is raised, but Firing is still 0, so nothing is sent; with Firing at 1 the request
    // can go.
    Me()->Thing[4]->Durable = 1300;
    Tap("Btn_TransTo");
    EXPECT_EQ(Sent(), Messages{});
    Me()->Thing[4]->Firing = 1;
    Tap("Btn_TransTo");
    // Somebody else has gone to another map.
    Receive(12, 21, PacketWriter().Write<uint8_t>(0, 0, 0).Write<uint16_t>(101, 300, 300));
    Wait(5);
    Tap("Btn_TransTo");
    Tap("Form_Transportation/Btn_Close");  // it seems to do nothing
    Form<CUI_TransportationForm>()->ShowTransmi(kSaucer);
    Wait(1);
    Tap("Form_Transportation/Row2");
    Tap("Btn_TransTo");
    // One request for the three taps since then: neither the stranger's change of map, nor five
    // seconds, nor opening the form again frees the next.
    EXPECT_EQ(Sent(), Messages{Message(69, 2)});
}

TEST_F(Vehicles, ABlueprintShowsFurnitureOnTheSheetForItsMaterials) {
    constexpr uint16_t kDesign = 5, kDesk = 6;
    COneItemData desk{};
    desk.ID = kDesk, desk.PicRightId = 3901;
    Load(DataMgrs::ItemData, {desk});
    // The first entry of StuffAry is empty, so the materials count from 1: Material2 is the desk
    // with picture 3901. The two materials call for the sheet Form_blueprint_2.
    Load(DataMgrs::Compound2Data, {COneCompoundItemRdData{.ItemId = kDesk,
                                                          .BluePrint = kDesign,
                                                          .StuffAry = {{{}, {kDesign, 2}, {kDesk, 1}}},
                                                          .StuffNum = 2}});
    Form<CUI_TrafficDesignDrawingForm>()->View(kDesign);
    Step();
    const auto picture = [](const char* sprite) { return Find(sprite)->Get<Sprite>()->Picture(); };
    EXPECT_EQ(picture("Sprite_BG"), "Form_blueprint_2");
    EXPECT_EQ(picture("Material2/ItemPic"), "3901");
}

TEST_F(Vehicles, ThePriceOfALookIsNotThatOfTheLastOne) {
    Receive(15, 34, PacketWriter().WriteBytes({std::string(30, '\0')}));  // all are locked
    Step(2);
    for (const char* place : {"Traffic2", "Btn_Next", "Btn_RAttr_1", "Btn_Next", "Btn_RAttr_1", "Btn_Next"})
        Tap("Form_TrafficChange/" + std::string(place));
    // The same answer comes three times, and the form has to judge by its own state whether it
    // still wants it: it ignores the first, opens the question after another Btn_Next, and ignores
    // the last because the look has been unlocked meanwhile.
    const auto hearPrice = [&] {
        Receive(15, 40, PacketWriter().Write<uint16_t>(2));
        Step(2);
        return Shown("Form_WarningMsg");
    };
    EXPECT_FALSE(hearPrice());
    Tap("Form_TrafficChange/Btn_Next");
    EXPECT_TRUE(hearPrice());
    Tap("Form_WarningMsg/Btn_Confirm");
    Tap("Form_TrafficChange/Btn_Next");
    Receive(15, 35, PacketWriter().Write<uint16_t>(6));
    EXPECT_FALSE(hearPrice()) << "it is unlocked";
}

TEST_F(Vehicles, ARepairerIsToldFirstThatAVehicleIsBusy) {
    constexpr uint16_t kRaft = 48010;  // which nobody repairs
    COneItemData raft{};
    raft.ID = kRaft, raft.Kind = 39, raft.Level = 1;
    Load(DataMgrs::ItemData, {raft});
    Me()->Thing[3]->AddItem(kRaft, 1, {});
    Manager<CEventManage>()->SetDoingEvent(true);
    Form<CUI_RepairVehicleForm>()->Appear();
    // Three things speak against this repair at once: nobody repairs a raft, an event is going on,
    // and the slot is held elsewhere. The single notice expected below fixes which of them is
    // told.
    SlotLock elsewhere(gLockConst::SelectedKind_Bank);
    elsewhere.Hold(Me()->Thing[3], 3);
    Tap("Form_RepairVehicle/Items/3");
    EXPECT_EQ(Told(), std::vector<std::string>{"#72289"});
}

TEST_F(Vehicles, ARepairHoldsItsVehicleUntilTheAnswerOrTheLogout) {
    const auto repairs = Manager<CRepairVehicleManager>();
    repairs->Repair(3);
    EXPECT_EQ(Sent(), Messages{Message(23, 95, PacketWriter().Write<uint8_t>(3))});
    // Answer 1 leaves the lock on; answer 2 brings the new Durable, 12, and lets go of the slot.
    Receive(23, 81, PacketWriter().Write<uint8_t>(1));
    EXPECT_NE(Me()->Thing[3]->isLockKind(), 0);
    Receive(23, 81, PacketWriter().Write<uint8_t>(2).Write<int32_t>(12));
    EXPECT_EQ(Me()->Thing[3]->Durable, 12);
    EXPECT_EQ(Me()->Thing[3]->isLockKind(), 0);
    repairs->Repair(3);
    // The second repair gets no answer, so the logout itself has to end the waiting.
    LogOut();
    EXPECT_FALSE(repairs->IsSendFix());
}

}  // namespace
