/*
 * Makes the data managers and loads their tables, either from local files or through m_source.
 * OnCreate fills the static accessors and m_tables; CallAllDataDownload starts the first table,
 * and each one loaded starts the next. The source reports back through DoLoadFromDownload or
 * OnFailedOneDownload, which set the table's state. OnFrame watches these states to declare all
 * complete or to offer a retry.
 */
#include "client/data/DataMgrs.h"

#include "client/data/CBuildingDataManager.h"
#include "client/data/CChangeItemColorData.h"
#include "client/data/CCompound2DataManager.h"
#include "client/data/CDupReward.h"
#include "client/data/CFightLightData.h"
#include "client/data/CFormulaDataManager.h"
#include "client/data/CForumData.h"
#include "client/data/CFurnitureSettingDataMgr.h"
#include "client/data/CItemAniData.h"
#include "client/data/CItemDataManager.h"
#include "client/data/CLightTable.h"
#include "client/data/CMarkDataManager.h"
#include "client/data/CNpcDataManager.h"
#include "client/data/COrgOccupiedBattleData.h"
#include "client/data/CPackingIDData.h"
#include "client/data/CPlayerTitleData.h"
#include "client/data/CRidePetSettingDataMgr.h"
#include "client/data/CSceneDataManager.h"
#include "client/data/CSkillDataManager.h"
#include "client/data/CTalkDataManager.h"
#include "client/data/CTrafficSettingDataMgr.h"
#include "client/data/CTransferPointData.h"
#include "client/data/CWemDataManager.h"
#include "engine/core/Log.h"

namespace {

struct TextTable {
    E_TextKind kind;
    // A function, not a Ref, because the accessors are still empty when this table is built and
    // are filled in OnCreate.
    Ref<CDataBehaviour> (*manager)();
};
// Texts that the registry asks for by itself.
constexpr TextTable kTexts[] = {
    {E_TextKind::forum, []() -> Ref<CDataBehaviour> { return DataMgrs::ForumData; }},
    {E_TextKind::dupReward, []() -> Ref<CDataBehaviour> { return DataMgrs::DupReward; }},
    {E_TextKind::FightLight, []() -> Ref<CDataBehaviour> { return DataMgrs::FightLightData; }},
    {E_TextKind::ChangeItemColor, []() -> Ref<CDataBehaviour> { return DataMgrs::ChangeItemColorData; }},
    {E_TextKind::ItemAni, []() -> Ref<CDataBehaviour> { return DataMgrs::ItemAniData; }},
    {E_TextKind::PlayerTitle, []() -> Ref<CDataBehaviour> { return DataMgrs::PlayerTitleData; }},
    {E_TextKind::PackingID, []() -> Ref<CDataBehaviour> { return DataMgrs::PackingIDData; }},
};

}  // namespace

template <class T>
Ref<T> DataMgrs::Make(Ref<T>& accessor) {
    return accessor = Object().Add<T>();
}

void DataMgrs::OnCreate() {
    Handler = this;
    // In the order in which they are fetched.
    for (const Ref<CDataBehaviour> table : std::initializer_list<Ref<CDataBehaviour>>{
             Make(SceneData), Make(ItemData), Make(BuildingData), Make(Compound2Data), Make(TalkData),
             Make(MarkData), Make(NpcData), Make(FormulaData), Make(SkillData), Make(WemData),
             Make(TransferPointData), Make(TrafficSettingDataMgr), Make(FurnitureSettingDataMgr),
             Make(RidePetSettingDataMgr), Make(OrgOccupiedBattleData)})
        m_tables.push_back({table});
    Make(ForumData), Make(DupReward), Make(FightLightData), Make(LightTable), Make(ChangeItemColorData);
    Make(ItemAniData), Make(PlayerTitleData), Make(PackingIDData);
}

void DataMgrs::OnStart() {
    // These two come from local data with or without a source.
    FightLightData->LoadLocalData();
    LightTable->LoadLocalData();
    if (!m_source) {
        for (const StartTable& table : m_tables) table.manager->LoadLocalData();
        return;
    }
    for (const auto& [kind, manager] : kTexts) m_source->FetchText(manager()->DataFileName() + ".txt", kind);
}

void DataMgrs::OnFrame() {
    // Nothing to watch without a source, and the end is declared once.
    if (!m_source || m_complete) return;
    const auto is = [](auto state) {
        return [state](const StartTable& table) { return table.state == state; };
    };
    // Loaded tables are not enough; the source's archives must be ready as well.
    if (std::all_of(m_tables.begin(), m_tables.end(), is(StartTable::Loaded)) && m_source->ArchivesReady()) {
        m_complete = true;
        Log::Info("DataMgrs", "所有資料載入完畢!!");
    } else if (!m_asking && std::any_of(m_tables.begin(), m_tables.end(), is(StartTable::Failed))) {
        // Keeps the question from being put again each frame while a table stays Failed.
        m_asking = true;
        m_source->AskToRetry(Callback::To(this, &DataMgrs::RetryFailed));
    }
}

bool DataMgrs::CallAllDataDownload() {
    if (m_tables.empty()) return false;
    // To be called only with a source set, since Fetch works through m_source.
    FetchNext();
    return true;
}

void DataMgrs::FetchNext() {
    const auto next = std::find_if(m_tables.begin(), m_tables.end(),
                                   [](const StartTable& table) { return table.state != StartTable::Loaded; });
    // Stops at the first table that isn't loaded. With Loaded, Failed, Waiting, nothing starts:
    // the third waits until a retry has loaded the second, so the order holds.
    if (next != m_tables.end() && next->state == StartTable::Waiting) Fetch(*next);
}

void DataMgrs::Fetch(StartTable& table) {
    // The place in m_tables serves as use kind, so the third table gets 2 and reports come back to
    // it by that number. The vector must not be reordered while fetches run.
    const bool started =
        m_source->FetchTable(table.manager->DataFileName(), static_cast<int>(&table - m_tables.data()));
    table.state = started ? StartTable::Fetching : StartTable::Failed;
    if (started) m_source->ShowWaiting(table.manager, true);
}

void DataMgrs::RetryFailed() {
    // Cleared first, so that a new failure can bring the question up again.
    m_asking = false;
    for (StartTable& table : m_tables)
        if (table.state == StartTable::Failed) Fetch(table);
}

void DataMgrs::DoLoadFromDownload(int useKind, std::optional<Bytes> file) {
    StartTable& table = m_tables.at(useKind);
    m_source->ShowWaiting(table.manager, false);
    if (file && table.manager->Load(std::move(*file))) {
        table.state = StartTable::Loaded;
        FetchNext();
        return;
    }
    // A bundle came but held no table, or one that Load turned down. The source is told to forget
    // it before the retry.
    m_source->Forget(table.manager->DataFileName());
    table.state = StartTable::Failed;
}

void DataMgrs::OnFailedOneDownload(int useKind) {
    StartTable& table = m_tables.at(useKind);
    m_source->ShowWaiting(table.manager, false);
    table.state = StartTable::Failed;
}

bool DataMgrs::LoadText(E_TextKind kind, const std::string& text) {
    // This text goes to the manager of a start-up table, which has its own parser for it; other
    // kinds go through kTexts, and one not listed there gives false.
    if (kind == E_TextKind::OrgOccupiedBattleExtraData)
        return OrgOccupiedBattleData->LoadDataFromTextResourceForSpecificDBData(text);
    for (const TextTable& table : kTexts)
        if (table.kind == kind) return table.manager()->Load(Bytes(text.begin(), text.end()));
    return false;
}
