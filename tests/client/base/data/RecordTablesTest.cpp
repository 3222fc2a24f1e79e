/*
 * Loads small tables built in memory and asks the managers for single records by number, key, bit,
 * place or name. Most tests turn records into bytes with FileOf, load them into a manager from
 * MakeManager, and then check which record wins when a number repeats and what a lookup gives for
 * an absent one. Decorations have their own fixture, which lays out data, directory and count
 * itself.
 */
#include <gtest/gtest.h>

#include "client/base/app/ServerSettings.h"
#include "client/base/data/CBuildingDataManager.h"
#include "client/base/data/CCompound2DataManager.h"
#include "client/base/data/CFormulaDataManager.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/CTalkDataManager.h"
#include "client/base/data/CWemDataManager.h"
#include "client/base/data/OneWMG.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/FixedRecord.h"
#include "client/base/types/ItemRecords.h"
#include "client/base/types/gString.h"
#include "tests/client/base/data/Tables.h"

namespace {

class RecordTables : public testing::Test {
protected:
    World m_world;
};

TEST_F(RecordTables, DungeonsAnswerUnderTheNumbersOfTheirCopies) {
    std::vector<COneSceneData> scenes;
    // Scene 2 is no template because its IsDupMis is false, which leaves 26 candidates for 25
    // places. Each template gets ten numbers from 61501 on: 61501 to 61510 copy scene 1, 61511
    // starts scene 3, and (61750 - 61501) / 10 = 24 is the 25th template, scene 26. Scene 27 gets
    // none.
    for (uint16_t i = 1; i <= 27; ++i)
        scenes.push_back({.ID = i, .Name = Big5(std::to_string(i)), .LimitType = 64, .IsDupMis = i != 2});
    // A record that has this number itself goes before the copy of scene 3 that would have got it.
    scenes.push_back({.ID = 61512, .Name = Big5("taken")});
    const auto table = MakeManager<CSceneDataManager>();
    ASSERT_TRUE(table->Load(FileOf(scenes)));
    EXPECT_EQ(table->DungeonTemplates().size(), 25u);
    EXPECT_EQ(table->GetName(61501), "1");
    EXPECT_EQ(table->GetName(61510), "1");
    EXPECT_EQ(table->GetName(61511), "3");
    EXPECT_EQ(table->GetName(61512), "taken");
    EXPECT_EQ(table->GetName(61750), "26");
    EXPECT_EQ(table->FindOne(61750).ID, 61750);
    EXPECT_FALSE(table->Exists(61751));
    EXPECT_TRUE(table->IsNoCamp(61501));
    EXPECT_FALSE(table->IsNoCamp(61751));
    EXPECT_EQ(table->GetLandType(70000), E_LandType::None);
}

TEST_F(RecordTables, PetsAreFoundByGrowKeyAndByTheirFormerNumber) {
    const auto table = MakeManager<CNpcDataManager>();
    ASSERT_TRUE(table->Load(FileOf<COneNpcData>({{.Name = Big5("貓"),
                                                  .ID = 14156,
                                                  .TopColorNo = 1,
                                                  .MiddleColorNo = 2,
                                                  .BottomColorNo = 3,
                                                  .WeaponColorNo = 4,
                                                  .Skill = {0, 0, 0, 20000},
                                                  .GrowKey = 9},
                                                 {.Kind = 8, .ID = 14081, .GrowKey = 9},
                                                 {.Kind = 7, .ID = 5}})));
    EXPECT_EQ(table->GetGrowKeyToId(9), 14156);
    EXPECT_EQ(table->GetGrowKeyToId(1), 0);
    EXPECT_EQ(table->NewNpcToOldNpc(31027), 14156);
    EXPECT_EQ(CNpcDataManager::OldNpcToNewNpc(14156), 31027);
    EXPECT_EQ(CNpcDataManager::RevDegreeFalg(31027), 50363);
    EXPECT_EQ(CNpcDataManager::RevDegreeFalg(126), 0);  // another column
    // The answer is the place in Skill, counted from 0. A missing skill or NPC gives 0 too, so a
    // skill in place 0 couldn't be told from none.
    EXPECT_EQ(table->FindNpcSkill(14156, 20000), 3);
    EXPECT_EQ(table->FindNpcSkill(14156, 10000), 0);
    EXPECT_EQ(table->FindNpcSkill(99, 20000), 0);
    EXPECT_EQ(table->GetColorTable(14156), "000000001000000002000000003000000004");
    EXPECT_EQ(table->GetColorTable(99), "");
    EXPECT_EQ(table->GetName(14156), "猫");
    EXPECT_TRUE(table->IsNoShowName(14081));
    EXPECT_FALSE(table->IsForceStep(14081));
    EXPECT_FALSE(table->IsNoShowName(5));
}

TEST_F(RecordTables, PeopleAreCalledByWhatTheyExchange) {
    const auto table = MakeManager<CNpcDataManager>();
    ASSERT_TRUE(
        table->Load(FileOf<COneNpcData>({{.Name = Big5("貓"), .ID = 12}, {.Name = Big5("狗"), .ID = 13}})));
    const auto server = SceneObject::Create("Game")->Add<ServerSettings>();
    // NpcName begins with its length: 2 bytes of Big5, 0xA4 0x40, which are 一.
    const rActivityExchange exchange{.NpcID = 12, .NpcName = {2, 0xA4, 0x40}};
    PacketReader in(PacketWriter().Write<uint8_t>(1) + g_Func::StructToByteAry(exchange));
    server->RevActivityExchangeInfo(in);
    EXPECT_EQ(table->GetName(12), "一");
    EXPECT_EQ(table->GetName(13), "狗");
    // Cut to 16 bits this would be 12 again, so the number has to be checked before it is
    // narrowed.
    EXPECT_EQ(table->GetName(65536 + 12), "");
}

TEST_F(RecordTables, MissionsTellTheirSteps) {
    // Step 99 falls back on this string when the description has no #99 of its own; an empty
    // description gets nothing.
    gString::LoadDataFromTextAsset("1802003=done");
    const struct {
        const char* text;
        std::vector<std::pair<int, const char*>> steps;
    } cases[] = {
        {"#01go #02back#05 end", {{1, "go "}, {2, "back"}, {3, ""}, {5, " end"}, {99, "done"}}},
        {"all of it", {{1, "all of it"}, {2, ""}, {99, "done"}}},
        {"#03late", {{1, ""}, {2, ""}, {3, "late"}, {99, "done"}}},
        {"#01a#99z", {{1, "a"}, {99, "z"}}},
        {"#02b#01a", {{1, "a"}, {2, ""}}},  // markers count in rising order
        {"#xx", {{1, ""}, {99, "done"}}},
        {"", {{1, ""}, {99, ""}}},
    };
    // A text without any # counts as step 1, a step whose marker is absent is empty, and so is
    // step 0 in every case.
    for (const auto& [text, steps] : cases) {
        const COneMarkData mark{.Desc = Big5(text)};
        for (const auto& [step, told] : steps) EXPECT_EQ(mark.GetStepDesc(step), told) << text << " " << step;
        EXPECT_EQ(mark.GetStepDesc(0), "");
    }
}

TEST_F(RecordTables, MissionsAreFoundByBit) {
    const auto table = MakeManager<CMarkDataManager>();
    // The second record has number 0 and the third repeats number 1. The third still teaches bit
    // 30 and raises the highest bit to it, while the 500 of number 0 is left out. Bit 10 stays
    // with mission 1, which came first.
    ASSERT_TRUE(table->Load(FileOf<COneMarkData>({{.ID = 1, .BitID = 10},
                                                  {.ID = 0, .BitID = 500},
                                                  {.ID = 1, .BitID = 30},
                                                  {.ID = 2, .BitID = 10},
                                                  {.ID = 3}})));
    EXPECT_EQ(table->FindOne2(10).ID, 1);
    EXPECT_EQ(table->FindOne2(30).ID, 1);  // of a record that came too late for its number
    EXPECT_EQ(table->FindOne2(500).ID, 0);
    EXPECT_EQ(table->FindOne2(0).ID, 0);
    EXPECT_EQ(table->GetBitID(2), 10);
    EXPECT_EQ(table->wMaxBitNum(), 30);
}

TEST_F(RecordTables, SkillsWidenWithTheirLevel) {
    const auto table = MakeManager<CSkillDataManager>();
    ASSERT_TRUE(table->Load(
        FileOf<COneSkillData>({{.ID = 10001, .Key = 7, .GId = 5},
                               {.ID = 1,
                                .Key = 7,
                                .GId = 5,
                                .LvLimit = 10,
                                .RangeKind1 = 2,
                                .RangeKind2 = 3,
                                .RangeKind3 = 4,
                                .RangeKind4 = 5},
                               {.ID = 2, .Key = 501, .LvLimit = 3, .RangeKind1 = 2, .RangeKind4 = 5}})));
    // A range is its kind less one. With a limit of 10, levels 1 and 2 use the first kind, 3 and 4
    // the second, 5 and 6 the third, and 7 to 10 the fourth: 5 - 1 = 4. Level 0 answers like level
    // 1, and 11 lies above the limit and gives 0.
    const int ranges[] = {1, 1, 1, 2, 2, 3, 3, 4, 4, 4, 4, 0};
    for (int level = 0; level < 12; ++level) EXPECT_EQ(table->GetRange(1, level), ranges[level]) << level;
    EXPECT_EQ(table->GetRange(2, 0), 1);
    // With a limit of 3, level 1 already reaches the fourth kind.
    EXPECT_EQ(table->GetRange(2, 1), 4);
    EXPECT_EQ(table->GetRange(3, 1), 0);
    EXPECT_EQ(table->FindIdByKey(7), 1);  // the later one
    EXPECT_EQ(table->FindIdByKey(501), 0);
    EXPECT_EQ(table->FindIdByKey(-1), 0);
    EXPECT_EQ(table->GetSkillPicName(10001, true), "Icon_sk5s");
    EXPECT_EQ(table->GetSkillPicName(1, false), "icon_sk5g");
}

TEST_F(RecordTables, RecipesAreFoundByMachineAndBlueprint) {
    const auto table = MakeManager<CCompound2DataManager>();
    // The second record for item 30 is dropped, so blueprint 6 leads nowhere and item 10 moves up
    // to index 2. An unknown item gives the number of records kept, 3, instead of an index.
    ASSERT_TRUE(table->Load(FileOf<COneCompoundItemRdData>({{.ItemId = 30, .BluePrint = 5, .MachineId = 1},
                                                            {.ItemId = 20, .BluePrint = 5, .MachineId = 2},
                                                            {.ItemId = 30, .BluePrint = 6},
                                                            {.ItemId = 10, .MachineId = 1}})));
    EXPECT_EQ(table->DesingID_To_CompoundID(5), 30);
    EXPECT_EQ(table->DesingID_To_CompoundID(6), 0);
    EXPECT_EQ(table->FindOneIdx(10), 2);
    EXPECT_EQ(table->FindOneIdx(99), 3);
    std::vector<COneCompoundItemRdData> found;
    table->FindUtensil(1, found);
    ASSERT_EQ(found.size(), 2u);
    EXPECT_EQ(found[1].ItemId, 10);
}

TEST_F(RecordTables, BuildingsHavePlaces) {
    const auto table = MakeManager<CBuildingDataManager>();
    // 8 counts once, and 149, 150 and 60000 get no place. That leaves 8, 59999 and 3, in file
    // order at places 1 to 3; index 0 is outside, like -1 and 4.
    ASSERT_TRUE(table->Load(FileOf<COneBuildingData>(
        {{.ID = 8}, {.ID = 149}, {.ID = 8}, {.ID = 60000}, {.ID = 59999}, {.ID = 150}, {.ID = 3}})));
    EXPECT_EQ(table->GetBuildingDataNum(), 3);
    EXPECT_EQ(table->BuildingIdxToBuildingID(1), 8);
    EXPECT_EQ(table->BuildingIdxToBuildingID(2), 59999);
    EXPECT_EQ(table->GetOneBuildingDataByIdx(3).ID, 3);
    for (const int index : {-1, 0, 4}) EXPECT_EQ(table->BuildingIdxToBuildingID(index), 0);
}

TEST_F(RecordTables, TheLastFormulaCounts) {
    const auto table = MakeManager<CFormulaDataManager>();
    EXPECT_EQ(table->Current().aW31, 0);
    ASSERT_TRUE(table->Load(FileOf<COneFormulaData>({{.aW31 = 2.5}, {.aW31 = 2.8, .aBaseHp = 60}})));
    // A load that fails leaves the former formula in force.
    EXPECT_FALSE(table->Load({}));
    EXPECT_EQ(table->Current().aW31, 2.8);
    EXPECT_EQ(table->Current().aBaseHp, 60);
}

TEST_F(RecordTables, TalksEndAtTheLargestNumber) {
    const auto table = MakeManager<CTalkDataManager>();
    std::vector<COneTalkData> talks(65536);
    // The last round reaches 65536, one more than 16 bits hold. That record is set to 0 further
    // down, and a talk with number 0 isn't counted.
    for (size_t i = 0; i < talks.size(); ++i) talks[i].ID = i + 1;
    talks[65534].TalkMemo = Big5("last");
    talks[65535] = {.ID = 0};
    ASSERT_TRUE(table->Load(FileOf(talks)));
    EXPECT_EQ(table->Count(), 65535u);
    EXPECT_EQ(table->GetTalkMemo(65535), "last");
    EXPECT_EQ(table->GetTalkMemo(0), "");
}

// Builds a decoration file from its three parts: the data, the directory of names, positions and
// sizes, and the number of entries in two bytes, low byte first. Load joins them anew each time,
// so a test can add entries and load again into the same table.
class Decorations : public RecordTables {
protected:
    // Adds a decoration, whose data are `size` bytes long, under a name of the directory.
    void Add(const std::string& name, ROneWemData data, int size = 22) {
        const OneWMG place{Big5(name), int32_t(m_file.size()), size};
        ROneWemData::Layout().Write(m_file, &data, {});
        // Pads the data or cuts them: a size of 21 takes away the last of the 22 bytes that Layout
        // writes.
        m_file.resize(place.Position + size);
        OneWMG::Layout().Write(m_directory, &place, {});
        ++m_count;
    }
    bool Load() {
        Bytes file = m_file;
        file.insert(file.end(), m_directory.begin(), m_directory.end());
        file.insert(file.end(), {uint8_t(m_count), uint8_t(m_count >> 8)});
        return m_table->Load(file);
    }
    Bytes m_file, m_directory;
    int m_count = 0;
    Ref<CWemDataManager> m_table = MakeManager<CWemDataManager>();
};

TEST_F(Decorations, AreReadWhenTheyAreAskedFor) {
    Add("\t12345.png",
        {.Number = 12345, .indexY = 3, .Frame = 4, .Width = 31, .Height = 130, .Alpha = 9, .FStart = 2});
    Add("\f11012999.png", {.Number = 11012999, .Height = 50, .Alpha = 9, .FStart = 2}, 21);
    Add("\t12345.png", {.Number = 1});
    Add("\t0.png", {});
    ASSERT_TRUE(Load());
    EXPECT_EQ(m_table->Count(), 2u);
    const auto first = m_table->Find("12345").value();
    EXPECT_EQ(first.ElmName(), "12345");
    // Stored as 3 and told as 3 * 20 = 60. Half of 31 is rounded up to 16, while 130 over 4 frames
    // is rounded down to 32.
    EXPECT_EQ(first.indexY, 60);
    EXPECT_EQ(first.HalfWidth(), 16);
    EXPECT_EQ(first.OneFrameHeight(), 32);
    EXPECT_EQ(first.Alpha, 9);
    EXPECT_EQ(first.FStart, 2);
    const auto ground = m_table->Find("11012999").value();
    // Alpha reads as 255 although 9 was stored, and a Frame of 0 leaves the height of 50
    // undivided.
    EXPECT_EQ(ground.Alpha, 255);
    EXPECT_EQ(ground.Level, 3);
    EXPECT_EQ(ground.OneFrameHeight(), 50);
    EXPECT_EQ(ground.FStart, 0);  // its data end before it
    EXPECT_FALSE(m_table->Find("0"));
}

TEST_F(Decorations, ADirectoryThatLiesIsNotFollowed) {
    Logged logged;
    EXPECT_FALSE(Load());  // no entries
    EXPECT_FALSE(m_table->Load({}));
    EXPECT_FALSE(m_table->Load({5}));
    EXPECT_FALSE(m_table->Load({1, 2, 3, 0xFF, 0xFF}));  // more entries than bytes

    Add("\t1.png", {.Number = 1});
    // Position and size add up to 2^31, one more than an int32_t holds, so a sum in 32 bits would
    // overflow. The entry costs itself and not the load.
    const OneWMG outside{Big5("\t2.png"), 1 << 30, 1 << 30};
    OneWMG::Layout().Write(m_directory, &outside, {});
    ++m_count;
    ASSERT_TRUE(Load());
    EXPECT_TRUE(m_table->Find("1"));
    EXPECT_FALSE(m_table->Find("2"));

    Add("nameless", {});
    EXPECT_FALSE(Load());
    EXPECT_TRUE(m_table->Find("1"));  // what was good up to there
}

}  // namespace
