/*
 * Checks that the tables reach DataMgrs through the download manager, one after another, and that
 * a failed or unreadable one is asked for again once the player confirms. The fixture serves
 * content for every table before a test starts; a test then replaces single answers, starts
 * CallAllDataDownload and waits until a question appears or all is complete. What was loaded is
 * read through the static members of DataMgrs, which become empty again with the object that holds
 * them.
 */
#include "client/app/QZ.h"
#include "client/data/CForumData.h"
#include "client/data/CItemDataManager.h"
#include "client/data/CMarkDataManager.h"
#include "client/data/CNpcDataManager.h"
#include "client/data/COrgOccupiedBattleData.h"
#include "client/data/CSceneDataManager.h"
#include "client/data/CTalkDataManager.h"
#include "client/data/DataMgrs.h"
#include "tests/client/boot/Downloads.h"
#include "tests/client/data/Tables.h"

namespace {

std::string Text(const Bytes& bytes) { return std::string(bytes.begin(), bytes.end()); }

class Registry : public StartDownloads {
protected:
    Registry() {
        const auto downloads = game->Add<CDownloadManager>();
        // Both callbacks look up m_registry at the moment a download ends, so finished and failed
        // files reach the same registry that asked for them.
        downloads->Initialize(
            0,
            FuncAfterDownloadDo::Do(downloads.Get(), [this](auto& r) { m_registry->DoLoadFromDownload(r); }),
            FuncAfterDownloadDo::Do(downloads.Get(),
                                    [this](auto& r) { m_registry->OnFailedOneDownload(r); }));
        ServeTable("SceneData.dat", Text(FileOf<COneSceneData>({{.ID = 101}})));
        ServeTable("Item.Dat", Text(FileOf<COneItemData>({{.ID = 7}})));
        ServeTable("Talk.dat", Text(FileOf<COneTalkData>({})));
        ServeTable("Mark.dat", Text(FileOf<COneMarkData>({})));
        ServeTable("Npc.dat", Text(FileOf<COneNpcData>({})));
        std::string decorations = "\t1.";
        // The resize fills the string with zero bytes, so apart from its three leading characters
        // only byte 29 holds a value.
        decorations.resize(31);
        decorations[29] = 1;  // of them
        ServeTable("Wem.MMG", decorations);
        for (const char* empty :
             {"Building.Dat", "Compound2.dat", "Formula.dat", "Skill.dat", "MobileMap", "TrafficSetting",
              "FurnitureSetting", "RidePetSetting", "OrgOccupiedBattleData"})
            ServeTable(empty, "");
    }
    void ServeTable(const std::string& name, const std::string& content) {
        // The zip entry bears the bare table name while the address adds ".bundle". Serving a name
        // again is how a test swaps the answer between two requests.
        server.Serve("Data/" + name + ".bundle", MakeZip({{name, content}}));
    }

    Ref<DataMgrs> m_registry = SceneObject::Create("DataManagerObj")->Add<DataMgrs>();
};

TEST_F(Registry, FetchesOneTableAfterTheOther) {
    server.Serve("Data/Npc.dat.bundle", [](const auto&, auto& answer) { answer.status = 500; });
    m_registry->CallAllDataDownload();
    ASSERT_TRUE(UntilAsked());
    EXPECT_TRUE(DataMgrs::ItemData->Exists(7));
    // Formula has not been requested yet: the failure of Npc.dat holds up what follows it until
    // the question is answered.
    EXPECT_EQ(server.Asked("Data/Formula.dat.bundle"), 0);
    EXPECT_FALSE(m_registry->IsAllDataComplete());

    ServeTable("Npc.dat", Text(FileOf<COneNpcData>({})));
    Confirm();
    EXPECT_TRUE(Until([&] { return m_registry->IsAllDataComplete(); }));
    // Confirming resumes at the failed table. A restart from the beginning would have asked for
    // Item.Dat twice.
    EXPECT_EQ(server.Asked("Data/Item.Dat.bundle"), 1);
    EXPECT_FALSE(IsAsked());
}

TEST_F(Registry, FetchesATableAnewThatCantBeRead) {
    ServeTable("SceneData.dat", "");
    m_registry->CallAllDataDownload();
    // The empty file raises the first question. "nonsense" is served before confirming and raises
    // the second, and the good table then ends the loop.
    for (const std::string& next : {std::string("nonsense"), Text(FileOf<COneSceneData>({{.ID = 101}}))}) {
        ASSERT_TRUE(UntilAsked());
        ServeTable("SceneData.dat", next);
        Confirm();
    }
    EXPECT_TRUE(Until([&] { return m_registry->IsAllDataComplete(); }));
    EXPECT_TRUE(DataMgrs::SceneData->Exists(101));
}

TEST_F(Registry, FetchesTextsByItself) {
    // Served plain, without bundle or zip, and fetched although CallAllDataDownload is not called
    // here.
    server.Serve("Data/ForumSetting.txt", "https://forum.example");
    EXPECT_TRUE(Until([] { return !DataMgrs::ForumData->ForumURL().empty(); }));

    const auto& making = *DataMgrs::OrgOccupiedBattleData;
    server.Serve("Data/OrgOccupiedBattleData12.txt", "OpenContinentsNum 4");
    // The file number is the database number without its last two digits: 1234 and 1299 both
    // belong to 12, while 1300 belongs to 13.
    DataMgrs::OrgOccupiedBattleData->DoDownloadFileForSpecificDB(1234);
    EXPECT_TRUE(Until([&] { return making.GetOpenContinentsNum() == 4; }));
    DataMgrs::OrgOccupiedBattleData->DoDownloadFileForSpecificDB(1299);  // the same group
    EXPECT_EQ(making.GetOpenContinentsNum(), 4);
    // No file 13 is served. The value drops to 0 at once, so nothing of group 12 is shown for
    // another group.
    DataMgrs::OrgOccupiedBattleData->DoDownloadFileForSpecificDB(1300);
    EXPECT_EQ(making.GetOpenContinentsNum(), 0);
}

TEST_F(Registry, TakesItsTablesAlong) {
    EXPECT_TRUE(DataMgrs::ItemData);
    Destroy(&m_registry->Object());
    EXPECT_FALSE(DataMgrs::ItemData);
    EXPECT_FALSE(DataMgrs::Handler);
}

}  // namespace
