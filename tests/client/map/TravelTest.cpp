/*
 * Drives the transfer form and the compass form with taps and server packets, then checks what is
 * shown, told and sent. The helpers put table rows and bag items in place before they open a form,
 * and step the frames so that the checks see the finished screen. Reading the sent messages or the
 * notices empties the record, so each check covers what happened since the last one.
 */
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/CTransferPointData.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"
#include "client/map/CGPSManager.h"
#include "client/map/CUI_GPSForm.h"
#include "client/map/CUI_TransferForm.h"
#include "engine/input/WidgetEvents.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Travel : public GameTest {
protected:
    void OpenPoints(uint8_t kind) {
        // A row starts with the point's number. Its fourth and fifth fields are the coordinates,
        // shown as X:30 Y:40 for point 2, and the sixth is the mark it hangs on: 7 for points 1 to
        // 3, 8 for points 5 and 6.
        const std::string points =
            "1 0 1 10 20 7 101 0 0 0 0 0 0 Here\n2 2 2 30 40 7 102 0 0 5 0 0 0 Known\n"
            "3 3 2 50 60 7 103 0 0 0 0 0 0 Bought\n5 1 2 0 0 8 105 0 0 0 0 0 0 Closed\n"
            "6 0 2 70 80 8 104 0 0 0 0 0 0 Far\n";
        DataMgrs::TransferPointData->Load(Bytes(points.begin(), points.end()));
        Load(DataMgrs::MarkData, {COneMarkData{.ID = 7, .BitID = 1}, COneMarkData{.ID = 8, .BitID = 2}});
        // Only the entry for mark 7's BitID is set; that of mark 8 stays as it was, which sets
        // points 5 and 6 apart.
        Me()->BitMission[1] = 1;
        Me()->Thing[9]->AddItem(34163, 1, {});
        Me()->m_byToolGridIdx = 9;
        Me()->m_byToolsKind = kind;
        Form<CUI_TransferForm>()->Appear();
        Step(2);
    }
    void OpenCompass(int item) {
        Me()->Thing[4]->AddItem(item, 1, {});
        Manager<CGPSManager>()->SetToolGridIdx(4);
        Form<CUI_GPSForm>()->Appear();
        Step();
    }
};

TEST_F(Travel, TheToolDecidesWhichPointsAreOffered) {
    OpenPoints(3);
    EXPECT_TRUE(Shown("parent_Transfer02/Btn_complete") && Shown("Point2"));
    EXPECT_EQ(TextOf("parent_Transfer02/Btn_complete/Label_point"), "X:30 Y:40");
    EXPECT_FALSE(Shown("parent_Transfer03") || Shown("Point3") || Shown("Point5"));
    Tap("parent_Transfer06");
    Tap("Point1");
    EXPECT_THAT(Told(), ElementsAre("#1400276", "#1300110"));
    EXPECT_FALSE(Shown("Form_WarningMsg"));
    Tap("Form_Teleport/Btn_Close");
    OpenPoints(1);
    EXPECT_TRUE(!Shown("parent_Transfer02") && Shown("parent_Transfer03") &&
                Shown("parent_Transfer06/Btn_complete"));
}

TEST_F(Travel, ATeleportIsAskedForAndNeedsItsItem) {
    OpenPoints(1);
    Tap("Point6");
    EXPECT_TRUE(Shown("parent_Transfer06/Sprite_YellowFrame"));
    Tap("Btn_Cancel");
    EXPECT_FALSE(Shown("parent_Transfer06/Sprite_YellowFrame"));
    Tap("Point3");
    Tap("Btn_Confirm");
    // The payload names the tapped point, 3, and the tool's slot, 9. Confirming also clears the
    // tool, so OpenPoints has to set it again below.
    EXPECT_EQ(Sent(), Messages{Message(23, 89, PacketWriter().Write<uint8_t>(3, 9, 1))});
    EXPECT_FALSE(Shown("Form_Teleport") || Me()->m_byToolGridIdx || Me()->m_byToolsKind);

    OpenPoints(1);
    Tap("Point3");
    // The packet names slot 9, where the tool lies, while the question is still open. Form and
    // question must both go, with nothing sent.
    Receive(23, 9, PacketWriter().Write<uint8_t>(9, 2));
    Step(2);
    EXPECT_FALSE(Shown("Form_Teleport") || Shown("Form_WarningMsg"));
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(Travel, ACompassNotesPlacesAndGoesThere) {
    OpenCompass(34373);
    // One step to the left lands on place 3, as the request (4, 3) expected below shows; 4 is the
    // compass's slot.
    Tap("Btn_Arrow_L");
    Tap("Btn_Locate");
    Receive(74, 1, PacketWriter().Write<uint8_t>(1).Write<uint16_t>(101, 5, 5));  // noted before, and late
    Tap("Btn_Confirm");
    Receive(74, 1, PacketWriter().Write<uint8_t>(2).Write<uint16_t>(103, 700, 640));
    // Place 4 must not become the shown one: the delivery below still goes to place 2.
    Receive(74, 1, PacketWriter().Write<uint8_t>(4).Write<uint16_t>(104, 1, 1));
    EXPECT_FALSE(Shown("Label_Empty"));
    EXPECT_TRUE(WidgetEvents::Slips(Find("Btn_Deliver"), {})) << "another place has come under the finger";
    // Both obstacles hold at first and the notice for m_byTraOrgIdx wins; with that back at 0, the
    // leader gets a refusal too.
    Me()->m_TeamStatus = E_TeamStatus::Leader;
    Me()->m_byTraOrgIdx = 1;
    Tap("Btn_Deliver");
    Me()->m_byTraOrgIdx = 0;
    Tap("Btn_Deliver");
    EXPECT_THAT(Told(), ElementsAre("#2000024", "#1200135"));
    Me()->m_TeamStatus = E_TeamStatus::None;
    Tap("Btn_Deliver");  // to the place that is shown
    EXPECT_THAT(Sent(), ElementsAre(Message(74, 1, PacketWriter().Write<uint8_t>(4, 3)),
                                    Message(74, 2, PacketWriter().Write<uint8_t>(4, 2))));
    const auto gps = Manager<CGPSManager>();
    EXPECT_FALSE(gps->Tool());
    EXPECT_THAT(gps->GetMapPoint(2), testing::FieldsAre(103, 700, 640));
    LogOut();  // after which the server need not tell them again
    EXPECT_EQ(gps->GetMapPoint(2).SceneNum, 103);
    Manager<ServerSettings>()->SetServerID(201);  // where the same number is somebody else's
    EXPECT_EQ(gps->GetMapPoint(2).SceneNum, 0);
    Manager<ServerSettings>()->SetServerID(0);
    // On the first server again, another role number alone hides the points, so they belong to
    // server and role together.
    Me()->SetID(kMyId + 1);
    EXPECT_EQ(gps->GetMapPoint(2).SceneNum, 0);
    OpenCompass(34006);
    EXPECT_FALSE(Shown("Btn_Arrow_R"));
}

}  // namespace
