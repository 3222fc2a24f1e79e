/*
 * Runs the registry of data tables against a test server: tables arrive as zipped bundles through
 * the download manager, whose callbacks hand each result or failure to the registry. A failure
 * stops the sequence until the player confirms a question, after which the same table is fetched
 * again. Two texts, the forum's address and the battle settings of a server group, are fetched
 * outside that sequence. Finished tables are reached through the static members of DataMgrs, which
 * last as long as the registry's object.
 */
#include "client/base/app/QZ.h"
#include "client/base/data/CBuildingDataManager.h"
#include "client/base/data/CCompound2DataManager.h"
#include "client/base/data/CFormulaDataManager.h"
#include "client/base/data/CForumData.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/CMotionDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/COrgOccupiedBattleData.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/CTalkDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/events/EventArchive.h"
#include "tests/client/base/data/Tables.h"
#include "tests/client/base/resources/Downloads.h"

namespace {

std::string Text(const Bytes& bytes) { return std::string(bytes.begin(), bytes.end()); }

class Registry : public StartDownloads {
protected:
    Registry() {
        const auto downloads = game->Add<CDownloadManager>();
        // The callbacks connect the two sides: a finished download is loaded into its table, a
        // failed one leads to the question that tests wait for with UntilAsked. They read
        // m_registry when called; it is already set, as member initializers run before this body.
        downloads->Initialize(
            0,
            FuncAfterDownloadDo::Do(downloads.Get(), [this](auto& r) { m_registry->DoLoadFromDownload(r); }),
            FuncAfterDownloadDo::Do(downloads.Get(),
                                    [this](auto& r) { m_registry->OnFailedOneDownload(r); }));
        ServeTable("SceneData.dat", Text(FileOf<COneSceneData>({{.ID = 101}})));
        ServeTable("Eve.emg", Text(EventArchive::Write({{{101}}}, 1)));
        ServeTable("Item.Dat", Text(FileOf<COneItemData>({{.ID = 7}})));
        ServeTable("Talk.dat", Text(FileOf<COneTalkData>({})));
        ServeTable("Mark.dat", Text(FileOf<COneMarkData>({})));
        ServeTable("Npc.dat", Text(FileOf<COneNpcData>({})));
        std::string decorations = "\t1.";
        // Fills the text up with zero bytes, so that there is a byte 29 to set.
        decorations.resize(31);
        decorations[29] = 1;  // of them
        ServeTable("Wem.MMG", decorations);
        ServeTable("Building.Dat", Text(FileOf<COneBuildingData>({{}})));
        ServeTable("Compound2.dat", Text(FileOf<COneCompoundItemRdData>({{}})));
        ServeTable("Formula.dat", Text(FileOf<COneFormulaData>({{}})));
        ServeTable("Skill.dat", Text(FileOf<COneSkillData>({{}})));
        ServeTable("SkillData.MBTM", Text(CMotionDataManager::Write({{1, {}}})));
        for (const char* empty :
             {"MobileMap", "MissionList", "MissionList_Beginner", "EveDoorLinks", "TrafficSetting",
              "FurnitureSetting", "RidePetSetting", "OrgOccupiedBattleData"})
            ServeTable(empty, "");
    }
    // The entry in the zip must bear the table's own name; a bundle that holds the right content
    // under another name is refused. Serving a name again replaces the earlier answer.
    void ServeTable(const std::string& name, const std::string& content) {
        server.Serve("Data/" + name + ".bundle", MakeZip({{name, content}}));
    }

    Ref<DataMgrs> m_registry = SceneObject::Create("DataManagerObj")->Add<DataMgrs>();
};

TEST_F(Registry, FetchesOneTableAfterTheOther) {
    server.Serve("Data/Npc.dat.bundle", [](const auto&, auto& answer) { answer.status = 500; });
    m_registry->CallAllDataDownload();
    // Npc.dat fails and holds up the rest: Item.Dat, which comes before it, is loaded, while
    // Formula.dat, which comes after, has not even been requested.
    ASSERT_TRUE(UntilAsked());
    EXPECT_TRUE(DataMgrs::ItemData->Exists(7));
    EXPECT_EQ(server.Asked("Data/Formula.dat.bundle"), 0);
    EXPECT_FALSE(m_registry->IsAllDataComplete());

    // Has to be served before Confirm, since confirming starts the new attempt.
    ServeTable("Npc.dat", Text(FileOf<COneNpcData>({})));
    Confirm();
    EXPECT_TRUE(Until([&] { return m_registry->IsAllDataComplete(); }));
    // The sequence went on from the failed table; those already loaded were not requested again.
    EXPECT_EQ(server.Asked("Data/Item.Dat.bundle"), 1);
    EXPECT_FALSE(IsAsked());
}

TEST_F(Registry, FetchesATableAnewThatCantBeRead) {
    const std::string file = "Data/SceneData.dat.bundle";
    const std::string good = Text(FileOf<COneSceneData>({{.ID = 101}}));
    server.Serve(file, "no bundle");
    m_registry->CallAllDataDownload();
    // Each pass first checks the failure of what was served before it, then puts up the next
    // bundle. The good one comes last and is checked after the loop. The failures are a file that
    // is no zip, an empty table, a wrong entry name and unreadable content.
    for (const std::string& next :
         {MakeZip({{"SceneData.dat", ""}}), MakeZip({{"Another.dat", good}}),
          MakeZip({{"SceneData.dat", "nonsense"}}), MakeZip({{"SceneData.dat", good}})}) {
        ASSERT_TRUE(UntilAsked());
        EXPECT_FALSE(DataMgrs::SceneData->IsLoadOk());
        server.Serve(file, next);
        Confirm();
    }
    EXPECT_TRUE(Until([&] { return m_registry->IsAllDataComplete(); }));
    EXPECT_TRUE(DataMgrs::SceneData->Exists(101));
}

TEST_F(Registry, FetchesTextsByItself) {
    // CallAllDataDownload is not called in this test, so the text comes without it.
    server.Serve("Data/ForumSetting.txt", "https://forum.example");
    EXPECT_TRUE(Until([] { return !DataMgrs::ForumData->ForumURL().empty(); }));

    const auto& making = *DataMgrs::OrgOccupiedBattleData;
    server.Serve("Data/OrgOccupiedBattleData12.txt", "OpenContinentsNum 4");
    // The file's number is the server's without its last two digits: 1234 and 1299 both lead to
    // 12, 1300 to 13.
    DataMgrs::OrgOccupiedBattleData->DoDownloadFileForSpecificDB(1234);
    EXPECT_TRUE(Until([&] { return making.GetOpenContinentsNum() == 4; }));
    DataMgrs::OrgOccupiedBattleData->DoDownloadFileForSpecificDB(1299);  // the same group
    EXPECT_EQ(making.GetOpenContinentsNum(), 4);
    DataMgrs::OrgOccupiedBattleData->DoDownloadFileForSpecificDB(1300);
    // Checked without waiting: the former group's number is gone as soon as the group changes,
    // before a new text could arrive.
    EXPECT_EQ(making.GetOpenContinentsNum(), 0);
}

TEST_F(Registry, KeepsToTheGroupOfServersWhereThePlayerIs) {
    const auto& making = *DataMgrs::OrgOccupiedBattleData;
    // Atomic because the server's handler reads it while the test's thread changes it.
    std::atomic<bool> isLate = true;
    server.Serve("Data/OrgOccupiedBattleData12.txt", [&](const auto&, auto& answer) {
        while (isLate && !server.ending) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        answer.set_content("OpenContinentsNum 4", "text/plain");
    });
    server.Serve("Data/OrgOccupiedBattleData13.txt", "OpenContinentsNum 2");
    DataMgrs::OrgOccupiedBattleData->DoDownloadFileForSpecificDB(1200);
    // The request for group 12 must have reached the server before the player moves on, otherwise
    // no late answer would be under way.
    ASSERT_TRUE(Until([&] { return server.Asked("Data/OrgOccupiedBattleData12.txt") == 1; }));
    DataMgrs::OrgOccupiedBattleData->DoDownloadFileForSpecificDB(1300);
    ASSERT_TRUE(Until([&] { return making.GetOpenContinentsNum() == 2; }));
    isLate = false;
    const auto downloads = Manager<CDownloadManager>();
    // Once the download system no longer knows the file, the late answer has been dealt with;
    // checking earlier could pass merely because it had not arrived. Its 4 must not replace the 2
    // of group 13.
    ASSERT_TRUE(Until([&] { return !downloads->FindOneInDownloadSystem("OrgOccupiedBattleData12.txt"); }));
    EXPECT_EQ(making.GetOpenContinentsNum(), 2);
}

TEST_F(Registry, TakesItsTablesAlong) {
    EXPECT_TRUE(DataMgrs::ItemData);
    // The static members must become empty with the object, so that code asking for a table
    // afterwards finds none instead of a destroyed one.
    Destroy(&m_registry->Object());
    EXPECT_FALSE(DataMgrs::ItemData);
    EXPECT_FALSE(DataMgrs::Handler);
}

}  // namespace
