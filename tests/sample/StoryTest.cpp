// Cut-scenes in the whole client, and what the packer says of mistakes in them and in the guide.
#include <gmock/gmock.h>

#include "client/base/app/Managers.h"
#include "client/events/cutscene/CMovieObjDataManager.h"
#include "sample/pack/Story.h"
#include "sample/pack/TablesSource.h"
#include "tests/sample/WorldTest.h"

namespace {

using Story = WorldTest;

TEST_F(Story, ACutsceneThatIsBrokenOffGivesTheScreenBack) {
    ASSERT_TRUE(Enter());
    // The movie takes the main window and the little map away while it plays. Both ways of
    // breaking it off, a message of the server and a move to another map, have to bring the main
    // window back and clear the movie's own things.
    for (const std::string end : {"server send 20 48", "server goto 104 300 640\nuntil scene 104"}) {
        Manager<CMovieObjDataManager>()->CallPlayMovie(" 2 ", E_MovieState::DebugPlaying);
        EXPECT_TRUE(Follow(
            "until says se_TalkMsgFormPlus 新面孔\nexpect gone UI_Main\nexpect gone Form_MiniMap\n" + end +
            "\nuntil shown UI_Main\nuntil shown Form_HotKey\nexpect shown Map/Role\n"
            "expect gone se_TalkMsgFormPlus\nexpect gone Movie_Map"));
    }
}

// Container_1 is tapped again after the player was moved off to 1010,1020: the guide has to lead
// him to the same 950,770 once more, from where he stands now.
TEST_F(Story, TheGuideAsksAboutAPetAndLeadsAgainAfterAStop) {
    ASSERT_TRUE(Enter());
    EXPECT_TRUE(Follow(R"(server pet-fights 2
        until shown Map/Role
        tap Btn_mission
        until shown Container_1
        tap Btn_Beginner
        until says Form_Mission 带伙伴上场
        tap text:Form_Mission:带伙伴上场
        until says Form_WarningMsg 出战吗
        tap Btn_Confirm
        until shown Map/@铃铛猫
        until not says Form_Mission 带伙伴上场
        tap Btn_Recommendation
        wait 0.2
        tap Container_1
        until at 950,770
        server goto 101 1010 1020
        until at 1010,1020
        tap Container_1
        until at 950,770)"));
}

TEST(StorySources, MistakesAreToldWithFileAndLine) {
    TablesSource tables(ProjectPath("sample/content/tables"));
    // Gives the message of the mistake, or "none" if the text was taken. The text lies alone as
    // a.txt in a new folder, and that folder is what the makers are given.
    const auto mistake = [&](const auto& make, const std::string& text) -> std::string {
        TestFolder folder;
        try {
            make(std::filesystem::path(folder.Write("a.txt", text)).parent_path(), tables);
        } catch (const Mistake& found) {
            return found.what();
        }
        return "none";
    };
    using testing::HasSubstr;
    EXPECT_THAT(mistake(MakeCutscenes, "cutscene 1\n  beat\n    walk me 1,1"),
                HasSubstr("a.txt:3: this one isn't"));
    EXPECT_THAT(mistake(MakeCutscenes, "cutscene 1\n  stage picture ../x at 1,1"),
                HasSubstr("a.txt:1: a name is a path"));
    EXPECT_THAT(mistake(MakeGuide, "entry \"a\"\n  says \"玩家等級\""), HasSubstr("a.txt:2: a text"));
    EXPECT_THAT(mistake(MakeGuide, "\nentry \"a\" if mission 501 = 1"),
                HasSubstr("a.txt:2: the guide finds"));
}

}  // namespace
