/*
 * Plays the server's side of the dungeon list over message 85 and checks what the forms show, what
 * goes back and what the manager keeps. The fixture opens the list and takes its first request out
 * of the log. A test then feeds packets, steps the frames so that the forms catch up, taps and
 * compares. Reading the log empties it, so the order of the checks matters: one covers just what
 * was sent since the last.
 */
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/chars/Cplayer.h"
#include "client/hud/HintMarks.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "client/pvp/hub/CUI_DuplicationForm.h"
#include "tests/client/fixtures/GameTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

PacketWriter Bytes(auto... values) { return PacketWriter().Write<uint8_t>(values...); }
PacketWriter Word(int value) { return PacketWriter().Write<uint16_t>(value); }

class Dungeons : public GameTest {
protected:
    Dungeons() {
        // Scene number 61511, used below, turns out to be "easy": it shows that name and later
        // runs for its 30 minutes.
        Load(DataMgrs::SceneData,
             {COneSceneData{.ID = 1, .Name = Big5("hard"), .IsDupMis = 4, .DupLimitLv = 250},
              COneSceneData{.ID = 2, .Name = Big5("easy"), .IsDupMis = 3, .DupLimitTime = 30},
              COneSceneData{.ID = 3, .Name = Big5("ours"), .IsDupMis = 2, .IsOrg = 1}});
        Form<CUI_DuplicationForm>()->Appear();
        Step(2);
        EXPECT_EQ(Sent(), Messages{Message(85, 1)});
    }
    // The title travels as UTF-16, low byte first, after its length in bytes: "hi" is 4, then 0x68
    // 0 0x69 0. The 2 after it is the head count, seen as "2/3", and "Owls" becomes the name shown
    // for 61521.
    static PacketText Listed(int scene) {
        return Word(scene).WriteText({"Ann"}).Write<uint8_t>(4, 0x68, 0, 0x69, 0, 2).WriteText({"Owls"});
    }
    void List(int pages, int page, std::vector<int> scenes) {
        PacketWriter out = Bytes(pages, page, scenes.size());
        for (const int scene : scenes) out.WriteBytes(Listed(scene));
        Receive(85, 1, out);
        Step(2);
    }
    // The leading 1 makes this a full record of the player's own dungeon. Under the same number
    // the tests send 2 for leaving, 3 for the start and 4 for the end.
    void Belong(int status, int opener) {
        Receive(85, 5,
                Bytes(1, status).Write<uint16_t>(61511).Write<uint8_t>(2).WriteText({"x"}).Write<int32_t>(
                    opener));
        Step(4);
    }
    static const CDuplicationManager& Model() { return *Manager<CDuplicationManager>(); }
};

TEST_F(Dungeons, AreListedFourToAPage) {
    const auto marks = Manager<HintMarks>();
    marks->SetRedHint(HintMarks::Dungeon, true);
    Receive(85, 8, Bytes(1).WriteBytes(Listed(61511)));
    EXPECT_TRUE(marks->All()[HintMarks::Dungeon].active) << "no page has been looked at yet";
    // Six rows come in, but the model keeps four, the size of a page.
    List(2, 1, {61511, 61521, 61512, 61513, 61514, 61515});
    EXPECT_EQ(TextOf("Team1/Name") + TextOf("Team1/Lab_Title") + TextOf("Team1/Lab_Count"), "easyhi2/3");
    EXPECT_EQ(TextOf("Team2/Name"), "Owls");
    EXPECT_EQ(Model().DuplicationInfo().DuplicationInfoList.size(), 4u);
    EXPECT_THROW(Tap("Selectdun/Btn_arrow_Left"), std::runtime_error) << "it is shut on the first page";
    const auto shut = Find("Selectdun/Btn_arrow_Left")->Get<Button>();
    EXPECT_EQ(shut->Target()->GetColor(), shut->DisabledTint());
    Tap("Selectdun/Btn_arrow_last");
    EXPECT_EQ(Sent(), Messages{Message(85, 2, Bytes(2))});

    // Each tap counts on from the page last asked for, not from the one on show: 1 leads to 2,
    // then to 3, and the third tap stops at the last page. After five seconds without an answer
    // the count falls back to page 1, so the next tap asks for 2 again.
    List(3, 1, {61511});
    for (int taps = 0; taps < 3; ++taps) Tap("Selectdun/Btn_arrow_Right");  // faster than the answers
    EXPECT_EQ(Sent(), (Messages{Message(85, 2, Bytes(2)), Message(85, 2, Bytes(3))}));
    Wait(5.1);
    Tap("Selectdun/Btn_arrow_Right");
    EXPECT_EQ(Sent(), Messages{Message(85, 2, Bytes(2))}) << "none has come";

    List(2, 2, {61514, 9});
    EXPECT_FALSE(Shown("Team2")) << "of no known scene";
    // Scene 9 stays in the model though it gets no row. With 3 pages the viewer on page 2 isn't at
    // the end, so 61503 is left out. 61502 then joins once and its repeat changes nothing: 61514,
    // 9 and 61502 make three.
    for (const int pages : {3, 2, 2}) Receive(85, 8, Bytes(pages).WriteBytes(Listed(61500 + pages)));
    EXPECT_EQ(Model().DuplicationInfo().DuplicationInfoList.size(), 3u) << "once, and only on the last page";
    // 61511 isn't on the page held and 61514 is; one request for page 2 is all that follows.
    Receive(85, 11, Bytes(1).Write<uint16_t>(61511));
    Receive(85, 11, Bytes(1).Write<uint16_t>(61514));
    EXPECT_EQ(Sent(), Messages{Message(85, 2, Bytes(2))});
}

TEST_F(Dungeons, OnlyTheOneThatWasAskedForIsJoined) {
    const auto detail = [&](int scene) {
        Receive(85, 4, Word(scene).Write<uint8_t>(1).WriteText({"Ann"}).Write<int32_t>(20));
        Step(2);
    };
    List(1, 1, {61511, 61521});
    // He is turned down on the spot: no request for 61521 turns up in the log checked below.
    Tap("Team2");  // as good as its button
    EXPECT_THAT(Told(), ElementsAre("#1300362"));
    Tap("Team1/Btn_Join");
    detail(61512);
    EXPECT_FALSE(Shown("Dunjoininfo"));
    detail(61511);
    EXPECT_EQ(TextOf("OnePlayerObj1/Label_Playername"), "Ann");
    // The second tap sends nothing while the first is unanswered. The answer 3 then has page 1
    // fetched anew and ends the attempt, so a repeated detail no longer opens the form.
    for (int i = 0; i < 2; ++i) Tap("Btn_AddDun");
    Receive(85, 3, Bytes(3));
    EXPECT_THAT(Sent(), ElementsAre(Message(85, 4, Word(61511)), Message(85, 5, Word(61511)),
                                    Message(85, 2, Bytes(1))));
    detail(61511);
    EXPECT_FALSE(Shown("Dunjoininfo"));

    // The second round shows that joining and leaving has cleared the pending join; otherwise
    // Btn_AddDun would send nothing.
    for (int i = 0; i < 2; ++i) {
        Tap("Team1/Btn_Join");
        detail(61511);
        Sent();
        Tap("Btn_AddDun");
        EXPECT_EQ(Sent(), Messages{Message(85, 5, Word(61511))});
        Belong(1, 20);
        Receive(85, 5, Bytes(2));  // he leaves at once
        Step(4);
    }
}

TEST_F(Dungeons, ANewOneIsCheckedFirst) {
    Receive(85, 20, Bytes(1).Write<uint16_t>(3));
    Tap("Btn_Createdun");
    Step(2);
    EXPECT_FALSE(Shown("Createdunpage/OneDuplicationObj3"));
    // Three refusals in turn: nothing chosen, the scene with a level limit of 250, and a message
    // of ten characters.
    Tap("Btn_create");
    Tap("Createdunpage/OneDuplicationObj2");
    Tap("Btn_create");
    Tap("Createdunpage/OneDuplicationObj1");
    Type("InputMsg", "一二三四五六七八九十");
    Tap("Btn_create");
    EXPECT_THAT(Told(), ElementsAre("#1200698", "#1200659", "#1200699"));
    Tap("Createdunpage/Btn_X_Close");

    Tap("Btn_Createdun");
    Tap("Createdunpage/OneDuplicationObj1");
    Type("InputMsg", "一a");
    Tap("Btn_create");
    // The log covers the refused attempts too, so none of them sent anything. The 2 is the ID of
    // "easy", and "一a" is 4 bytes of UTF-16: 00 4E, 61 00.
    EXPECT_EQ(Sent(), Messages{Message(85, 3, Bytes(2, 0, 4, 0x00, 0x4E, 0x61, 0))});
}

TEST_F(Dungeons, RunFromTheStartToTheWayOut) {
    Load(DataMgrs::NpcData, {COneNpcData{.Name = Big5("fox"), .ID = 5}});
    Belong(1, kMyId);
    EXPECT_EQ(TextOf("Duninformation/Label_People"), "2/3");
    Tap("Btn_Startdun");
    Receive(85, 5, Bytes(3));
    // The packet names no time; the 30 is the scene's own DupLimitTime.
    EXPECT_EQ(Model().DupDetail().RemainMins, 30);
    Me()->SetSceneNum(61511);
    Receive(85, 10, Bytes(3, 11, 1).Write<uint16_t>(5));
    Receive(85, 10, Bytes(3, 12, 1).Write<uint16_t>(5));
    Belong(2, kMyId);  // keeps the targets
    for (int twice = 0; twice < 2; ++twice) Receive(85, 10, Bytes(1, 11, 1).WriteText({"Ann"}));
    Receive(85, 2, Bytes(5));
    Step(2);
    EXPECT_THAT(Told(), ElementsAre("#1200684", "#1200693fox#1200694Ann#1200695", "#1200673", "#1200676"));
    EXPECT_EQ(Model().DupDetail().RemainMins, 5);
    EXPECT_TRUE(Shown("OneEnemyObj1/Check_Defeat"));
    // Both target records name NPC 5, yet they fill one row.
    EXPECT_FALSE(Shown("OneEnemyObj2"));

    Tap("Duninformation/Btn_Leavedun");
    Receive(85, 5, Bytes(4));
    // A straggler after the end. It mustn't put anything back into the detail, which has to equal
    // a fresh one.
    Receive(85, 10, Bytes(4).Write<uint16_t>(5));
    Step(4);
    EXPECT_FALSE(Shown("Form_WarningMsg"));
    EXPECT_TRUE(Shown("Selectdun"));
    EXPECT_EQ(Model().DupDetail(), CDuplicationManager::rDupDetail());
    // Nothing has read the log since the fixture, so it covers both Btn_Startdun and Btn_Leavedun:
    // two taps, one message.
    EXPECT_EQ(Sent(), Messages{Message(85, 7)});
}

TEST_F(Dungeons, KeepTrackOfTheirMembers) {
    Belong(1, 20);
    // Four IDs are announced, but the repeated 20 and the -1 are dropped. 21 joins this dungeon
    // and is added; 22 belongs to 61512 and isn't.
    Receive(85, 6, Bytes(9, 9, 9, 4).Write<int32_t>(20, kMyId, 20, -1));
    Receive(85, 7, Bytes(9, 3).Write<int32_t>(21).Write<uint16_t>(61511));
    Receive(85, 7, Bytes(9, 1).Write<int32_t>(22).Write<uint16_t>(61512));
    EXPECT_THAT(Model().DupMemberIDList(), ElementsAre(20, kMyId, 21));
    // The one who goes is the opener, so openId falls to 0 along with the count to 2. Two members
    // remain, which leaves a dash in the third place.
    Receive(85, 12, Bytes(2).Write<int32_t>(20).Write<uint16_t>(61511).Write<uint8_t>(1));
    EXPECT_EQ(Model().DupDetail().joinCnt, 2);
    EXPECT_EQ(Model().DupDetail().openId, 0);
    Tap("Btn_Dunmember");
    Step(2);
    EXPECT_EQ(TextOf("Parent_PlayerInfo3/Name"), "—");
    EXPECT_THAT(Sent(), ElementsAre(Message(85, 11, Bytes(1)), Message(85, 10)));
    LogOut();
    EXPECT_THAT(Model().DupMemberIDList(), IsEmpty());
}

}  // namespace
