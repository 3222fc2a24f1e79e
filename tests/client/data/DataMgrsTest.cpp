#include <gtest/gtest.h>

#include "client/data/CForumData.h"
#include "client/data/CItemDataManager.h"
#include "client/data/COneMarkData.h"
#include "client/data/COneNpcData.h"
#include "client/data/COneSceneData.h"
#include "client/data/COneTalkData.h"
#include "client/data/COrgOccupiedBattleData.h"
#include "client/data/DataMgrs.h"
#include "tests/client/data/Tables.h"

namespace {

// What the registry asked of the program around it.
struct Asked {
    std::vector<std::string> tables, texts, forgotten;
    int waiting = 0;
    Callback retry;
    int questions = 0;
    bool refuses = false, archivesReady = true;
};

class Source final : public DataSource {
public:
    explicit Source(Asked& asked) : m_asked(asked) {}

private:
    bool FetchTable(const std::string& file, int) override {
        m_asked.tables.push_back(file);
        return !m_asked.refuses;
    }
    bool FetchText(const std::string& file, E_TextKind) override {
        m_asked.texts.push_back(file);
        return true;
    }
    void Forget(const std::string& file) override { m_asked.forgotten.push_back(file); }
    void ShowWaiting(Ref<CDataBehaviour>, bool waits) override { m_asked.waiting += waits ? 1 : -1; }
    void AskToRetry(Callback confirmed) override {
        m_asked.retry = std::move(confirmed);
        ++m_asked.questions;
    }
    bool ArchivesReady() override { return m_asked.archivesReady; }

    Asked& m_asked;
};

class Registry : public testing::Test {
protected:
    Registry() {
        m_registry->SetSource(std::make_unique<Source>(m_asked));
        m_world.Step();
    }
    // Hands over the table that was asked for last: the smallest good file of its kind.
    void Arrive() {
        const std::string& file = m_asked.tables.back();
        Bytes bytes;
        if (file == "Wem.MMG")
            bytes = {'\t', '1', '.', 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,
                     0,    0,   0,   0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0};
        for (const auto* format : {&COneSceneData::Format(), &COneTalkData::Format(), &COneMarkData::Format(),
                                   &COneNpcData::Format()})
            if (format->File() == file) bytes = format->Begin();
        m_registry->DoLoadFromDownload(static_cast<int>(m_done++), bytes);
    }

    World m_world;
    Asked m_asked;
    size_t m_done = 0;
    Ref<DataMgrs> m_registry = SceneObject::Create("DataManagerObj")->Add<DataMgrs>();
};

TEST_F(Registry, FetchesOneTableAfterTheOther) {
    ASSERT_TRUE(m_registry->CallAllDataDownload());
    while (m_done < 15) {
        ASSERT_EQ(m_asked.tables.size(), m_done + 1);
        EXPECT_EQ(m_asked.waiting, 1);
        Arrive();
    }
    EXPECT_EQ(m_asked.tables.size(), 15u);
    EXPECT_EQ(m_asked.tables[0], "SceneData.dat");
    EXPECT_EQ(m_asked.tables[14], "OrgOccupiedBattleData");
    m_asked.archivesReady = false;
    m_world.Step();
    EXPECT_FALSE(m_registry->IsAllDataComplete());
    m_asked.archivesReady = true;
    m_world.Step();
    EXPECT_TRUE(m_registry->IsAllDataComplete());
    EXPECT_EQ(m_asked.waiting, 0);
    EXPECT_EQ(m_asked.questions, 0);
}

TEST_F(Registry, FetchesATableAnewThatCantBeRead) {
    m_registry->CallAllDataDownload();
    m_registry->DoLoadFromDownload(0, Bytes{1, 2, 3});
    EXPECT_EQ(m_asked.forgotten, std::vector<std::string>{"SceneData.dat"});
    for (int i = 0; i < 3; ++i) m_world.Step();
    EXPECT_EQ(m_asked.questions, 1);  // until it is answered
    EXPECT_EQ(m_asked.tables.size(), 1u);

    m_asked.refuses = true;
    m_asked.retry();
    m_world.Step();
    EXPECT_EQ(m_asked.questions, 2);
    m_asked.refuses = false;
    m_asked.retry();
    m_registry->OnFailedOneDownload(0);
    m_world.Step();
    EXPECT_EQ(m_asked.questions, 3);
    m_asked.retry();
    EXPECT_EQ(m_asked.tables, std::vector<std::string>(4, "SceneData.dat"));
    Arrive();
    EXPECT_EQ(m_asked.tables.back(), "Item.Dat");
    EXPECT_EQ(m_asked.waiting, 1);
}

TEST_F(Registry, HandsTextsToTheirTables) {
    EXPECT_EQ(m_asked.texts.size(), 7u);
    EXPECT_TRUE(m_registry->LoadText(E_TextKind::forum, "https://forum.example"));
    EXPECT_EQ(DataMgrs::ForumData->ForumURL(), "https://forum.example");
    EXPECT_FALSE(m_registry->LoadText(E_TextKind::ServerIp, "not ours"));

    DataMgrs::OrgOccupiedBattleData->DoDownloadFileForSpecificDB(1234);
    EXPECT_EQ(m_asked.texts.back(), "OrgOccupiedBattleData12.txt");
    m_registry->LoadText(E_TextKind::OrgOccupiedBattleExtraData, "OpenContinentsNum 4");
    EXPECT_EQ(DataMgrs::OrgOccupiedBattleData->GetOpenContinentsNum(), 4);
    DataMgrs::OrgOccupiedBattleData->DoDownloadFileForSpecificDB(1299);  // the same group
    EXPECT_EQ(DataMgrs::OrgOccupiedBattleData->GetOpenContinentsNum(), 4);
    DataMgrs::OrgOccupiedBattleData->DoDownloadFileForSpecificDB(1300);
    EXPECT_EQ(DataMgrs::OrgOccupiedBattleData->GetOpenContinentsNum(), 0);
}

TEST_F(Registry, TakesItsTablesAlong) {
    EXPECT_TRUE(DataMgrs::ItemData);
    Destroy(&m_registry->Object());
    EXPECT_FALSE(DataMgrs::ItemData);
    EXPECT_FALSE(DataMgrs::Handler);
}

}  // namespace
