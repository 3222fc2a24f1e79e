/*
 * Checks how recorded fights are stored, limited and played back, and that a replayed or watched
 * fight has no effects on the player's real game. The first test works on encoded text alone. The
 * Replays fixture records tiny fights through the manager and finds them again by a number hidden
 * in their only packet. AnothersFight plays a real boss fight to its end in its constructor; that
 * leaves a recording and proves that the usual notices do come, so their absence later means
 * something.
 */
#include <gmock/gmock.h>

#include "client/chars/Cplayer.h"
#include "client/fight/replay/CFightReviewManage.h"
#include "client/fight/replay/ReplayFile.h"
#include "client/fightui/CUI_FightReviewForm.h"
#include "client/pvp/boss/CWorldBossManage.h"
#include "engine/resource/Files.h"
#include "engine/resource/Settings.h"
#include "tests/client/fight/Field.h"

namespace {

using testing::ElementsAre;

TEST(ReplayFile, TakesOnlyWhatIsWhole) {
    // One fight with packets and one that is entirely default, since both have to survive the
    // round trip.
    const std::vector<CFightReviewData> fights{{true, 45000.5, {{0, {"\x0b\xfa"}}, {2.5f, {"\x34\x01"}}}},
                                               {}};
    const std::string file = ReplayFile::Encode(fights);
    EXPECT_EQ(ReplayFile::Decode(file), fights);
    // Flips one bit in each byte in turn and also tries each shorter beginning, down to nothing.
    // Decode has to refuse them rather than return part of the fights.
    for (size_t i = 0; i < file.size(); ++i) {
        std::string changed = file;
        changed[i] ^= 1;
        EXPECT_FALSE(ReplayFile::Decode(changed)) << i;
        EXPECT_FALSE(ReplayFile::Decode(file.substr(0, i))) << i;
    }
}

class Replays : public GameTest {
protected:
    static Ref<CFightReviewManage> Store() { return Manager<CFightReviewManage>(); }
    // Has to match the path that the manager builds for this player, as one test puts a file there
    // before the manager does.
    static std::string Path() {
        return Files::DataFolder() + "/SaveData/FightReviewData/0_7_FightReviewSave.dat";
    }
    // Fights that have nothing but their number.
    static void Record(int first, int last) {
        for (int number = first; number <= last; ++number) {
            Store()->StartRecording();
            Store()->AddFightReviewData(PacketWriter().Write<uint8_t>(99, number));
            Store()->EndFight();
        }
    }
    // Places count from 1. The number is the byte after the 99 that Record writes.
    static int NumberOf(int index) { return Store()->GetData(index)->strPackets.at(0).strPacket.bytes.at(1); }
};

TEST_F(Replays, KeepTheMarkedAndTheNewestThroughALogout) {
    Record(1, 20);
    Form<CUI_FightReviewForm>()->Appear();
    Step();
    Tap("Btn_RightArrow");
    EXPECT_EQ(TextOf("Lab_Title3"), "2/2");
    // Two fingers are down on the same box, that of fight 1 in the last row. The first release
    // marks it and moves it to the front; the second must not mark the fight that moved into the
    // row.
    for (const int finger : {0, 1}) Press("0110/CheckBox", finger);
    for (const int finger : {0, 1}) Release(finger);  // by then another fight has its row
    Record(21, 21);
    LogOut();
    EXPECT_EQ(Store()->GetCount(), 0);
    Store()->LoadSave();
    ASSERT_EQ(Store()->GetCount(), 20);
    // The marked fight 1 leads, then come 21, 20 and so on down to 3. Fight 2, the oldest without
    // a mark, had to make room.
    EXPECT_THAT((std::array{NumberOf(1), NumberOf(2), NumberOf(20)}), ElementsAre(1, 21, 3));

    // A marked fight leaves the last place, so marking place 20 again and again reaches the other
    // nineteen. With all twenty marked nothing may be dropped, and recording is refused.
    for (int i = 0; i < 19; ++i) Store()->ChangeSaveStatus(true, 20);
    Store()->StartRecording();
    EXPECT_FALSE(Store()->IsRecording());
}

TEST_F(Replays, GoOnWhenAllHadBeenMarked) {
    Record(1, 1);
    Store()->ChangeSaveStatus(true, 1);
    Record(2, 21);
    // Where only marked fights existed, new ones go in ahead of them: 21 down to 3 fill nineteen
    // places, 1 stays in the twentieth and 2 has dropped out.
    EXPECT_THAT((std::array{NumberOf(1), NumberOf(19), NumberOf(20)}), ElementsAre(21, 3, 1));
}

TEST_F(Replays, LeaveRoomOnTheDisk) {
    // Demands more free space than any disk has. The value is shared by the whole program, so it
    // is put back below.
    const auto usual = std::exchange(Files::leftToOthers, UINT64_MAX);
    Store()->StartRecording();
    EXPECT_FALSE(Store()->IsRecording());
    Files::leftToOthers = usual;
}

TEST_F(Replays, TwentyCanBeReadAgainHoweverMuchTheServerSends) {
    constexpr size_t kMostOfAll = 64 << 20;
    Store()->StartRecording();
    // Sends 6,000,000 bytes, while a twentieth of 64 MiB is 3,355,443. One fight has to stay below
    // that share, so that twenty of them fit into the whole.
    for (int i = 0; i < 100; ++i) Store()->AddFightReviewData(PacketText{std::string(60000, 'x')});
    Store()->EndFight();
    EXPECT_EQ(ReplayFile::Load(Path()).size(), 1);
    EXPECT_LT(std::filesystem::file_size(Path()), kMostOfAll / 20);
}

TEST_F(Replays, AnUnreadableFileIsNotOverwritten) {
    Files::Write(Path(), std::string_view("rubbish"));
    Record(1, 1);
    // The old content is moved aside under another name before the new file is written, so nothing
    // is lost.
    EXPECT_EQ(Files::ReadText(Path() + ".unreadable"), "rubbish");
    EXPECT_EQ(ReplayFile::Load(Path()).size(), 1);
}

TEST_F(Replays, AreRefusedInATeamAndEndWithoutFighters) {
    Record(1, 1);
    Me()->m_TeamStatus = E_TeamStatus::Leader;
    EXPECT_FALSE(Store()->DoPlayFightReview(1));
    EXPECT_THAT(Told(), ElementsAre("#1400024"));
    Me()->m_TeamStatus = E_TeamStatus::None;
    EXPECT_FALSE(Store()->DoPlayFightReview(2));
    // Starting succeeds, but the recording holds only the packet 99 and no fighters, so the replay
    // is already over at the next check.
    EXPECT_TRUE(Store()->DoPlayFightReview(1));
    EXPECT_FALSE(Store()->IsPlayReview());
}

// One against the boss, with a friend. The next one would follow by itself, but the boss is in another scene.
class AnothersFight : public Field {
protected:
    static constexpr int kFriend = 20;
    static constexpr FightCell kFriendsCell{4, 1};

    AnothersFight() {
        Receive(189, 7, PacketWriter().Write<uint8_t>(1, 3, 0).Write<uint16_t>(0, 0, 0).Write<uint8_t>(0));
        Receive(189, 3, PacketWriter().Write<uint8_t>(1).Write<uint16_t>(900, 109));
        Manager<CWorldBossManage>()->SetSettingInfo({0, /*continues*/ true, 3});
        Receive(11, 253);
        ReceiveFight({Fighter(2, kMyId, kMe), Fighter(4, kCat, kFriendsCell, kFriend),
                      Fighter(3, kJelly, kBeast)});  // with his pet only, since a team's fight ends the row
        Receive(11, 1, At(kMe));
        // The control for the tests below: after a real fight, the gain and a further notice are
        // told.
        EXPECT_THAT(ToldAfterGaining(100), testing::IsSupersetOf({"Me#50037100", "#1400930"}));
    }
    // The settings outlive the fixture, and another test would otherwise find the row of boss
    // fights still switched on.
    ~AnothersFight() override { Settings::Remove("WorldBossSetting_7"); }
    void ReceiveFight(const std::vector<PacketText>& fighters) {
        // Discards earlier notices, so that later checks see only those that came after this fight
        // began.
        Told();
        Receive(11, 10, PacketWriter().Write<uint8_t>(E_FWSType::FWS_WorldBossFight));
        Receive(11, 250, List(fighters));
        Step(2);
    }
    std::vector<std::string> ToldAfterGaining(int exp) {
        Me()->Exp += exp;
        std::vector<std::string> told;
        // Keeps collecting for seven rounds, because a notice or a next fight may come late; one
        // look could miss it.
        for (int second = 0; second < 7; ++second) std::ranges::copy(Told(), std::back_inserter(told));
        EXPECT_FALSE(Fight()->IsOpen());
        return told;
    }
    static PacketText IsOver(int player) { return PacketWriter().Write<int32_t>(player).Write<uint16_t>(0); }
};

TEST_F(AnothersFight, IsFollowedByNothingWhenItIsAReplay) {
    ASSERT_TRUE(Manager<CFightReviewManage>()->DoPlayFightReview(1));
    Step();
    // Live messages about the friend, who also appears in the recording, must neither remove his
    // figure from the replay nor make it act.
    Receive(11, 0, IsOver(kFriend));  // of what he does now
    Receive(11, 1, At(kFriendsCell));
    ASSERT_TRUE(Unit(kFriendsCell));
    EXPECT_EQ(Unit(kFriendsCell)->CurrentSkillID(), 0);
    EXPECT_THAT(ToldAfterGaining(100), testing::IsEmpty());
}

TEST_F(AnothersFight, IsFollowedByNothingWhenItWasWatched) {
    ReceiveFight({Fighter(2, kFriend, kFriendsCell), Fighter(3, kJelly, kBeast)});
    // As a guest the player only watches. The end of the fight then brings no notice of a gain and
    // no next fight.
    Me()->SetWar_Style(E_WarType::War_Guest);
    Receive(11, 0, IsOver(kMyId));
    EXPECT_THAT(ToldAfterGaining(100), testing::IsEmpty());
}

}  // namespace
