/*
 * Creates the table managers on the same object as DataMgrs and drives their files from download
 * to parsed table. The tables that start-up waits for form a chain: FetchNext asks for the first
 * one not loaded, DoLoadFromDownload parses the answer and calls FetchNext again, and a failure
 * goes to a retry question that leads back to FetchNext. A table's place in m_tables travels with
 * its download as the use kind and picks the manager when the answer comes. Text tables run beside
 * this chain, and those that fail wait in m_missedTexts.
 */
#include "client/base/data/DataMgrs.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CBuildingDataManager.h"
#include "client/base/data/CChangeItemColorData.h"
#include "client/base/data/CCompound2DataManager.h"
#include "client/base/data/CDupReward.h"
#include "client/base/data/CFightLightData.h"
#include "client/base/data/CFormulaDataManager.h"
#include "client/base/data/CForumData.h"
#include "client/base/data/CFurnitureSettingDataMgr.h"
#include "client/base/data/CItemAniData.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CLightTable.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/CMotionDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/COrgOccupiedBattleData.h"
#include "client/base/data/CPackingIDData.h"
#include "client/base/data/CPlayerTitleData.h"
#include "client/base/data/CRidePetSettingDataMgr.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/CTalkDataManager.h"
#include "client/base/data/CTrafficSettingDataMgr.h"
#include "client/base/data/CTransferPointData.h"
#include "client/base/data/CWemDataManager.h"
#include "client/base/data/events/CEveDataManager.h"
#include "client/base/data/events/CEveDoorLinkData.h"
#include "client/base/data/events/CMissionGuideData.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/CStartQuestions.h"
#include "engine/core/Log.h"
#include "engine/resource/Resources.h"
#include "engine/web/WebRequest.h"

namespace {

constexpr const char* kFolder = "Data/";

// Holds a function instead of a Ref because kTexts is constexpr, while the accessors are filled
// only in OnCreate. The manager is looked up at each call.
struct TextTable {
    E_TextKind kind;
    Ref<CDataBehaviour> (*manager)();
};
// Tables that nobody waits for.
constexpr TextTable kTexts[] = {
    {E_TextKind::forum, []() -> Ref<CDataBehaviour> { return DataMgrs::ForumData; }},
    {E_TextKind::dupReward, []() -> Ref<CDataBehaviour> { return DataMgrs::DupReward; }},
    {E_TextKind::FightLight, []() -> Ref<CDataBehaviour> { return DataMgrs::FightLightData; }},
    {E_TextKind::ChangeItemColor, []() -> Ref<CDataBehaviour> { return DataMgrs::ChangeItemColorData; }},
    {E_TextKind::ItemAni, []() -> Ref<CDataBehaviour> { return DataMgrs::ItemAniData; }},
    {E_TextKind::PlayerTitle, []() -> Ref<CDataBehaviour> { return DataMgrs::PlayerTitleData; }},
    {E_TextKind::PackingID, []() -> Ref<CDataBehaviour> { return DataMgrs::PackingIDData; }},
};
// Nor for these, which others read.
constexpr std::pair<const char*, E_TextKind> kOtherTexts[] = {
    {"ExtraString.txt", E_TextKind::ExtraString},
    {"ResourceSystem.txt", E_TextKind::ResouseSystem},
    {"SiegeWarReadMe.txt", E_TextKind::SiegeWarReadMe}};

}  // namespace

// Adds the component and sets the accessor in one step. The returned Ref lets OnCreate collect the
// managers into m_tables.
template <class T>
Ref<T> DataMgrs::Make(Ref<T>& accessor) {
    return accessor = Object().Add<T>();
}

void DataMgrs::OnCreate() {
    Handler = this;
    m_tables = {
        // in the order in which they are fetched
        Make(SceneData),
        Make(EveData),
        Make(ItemData),
        Make(BuildingData),
        Make(Compound2Data),
        Make(TalkData),
        Make(MarkData),
        Make(NpcData),
        Make(FormulaData),
        Make(SkillData),
        Make(MotionData),
        Make(WemData),
        Make(TransferPointData),
        Make(MissionGuideData),
        Make(MissionGuideBeginnerData),
        Make(EveDoorLinkData),
        Make(TrafficSettingDataMgr),
        Make(FurnitureSettingDataMgr),
        Make(RidePetSettingDataMgr),
        Make(OrgOccupiedBattleData),
    };
    // These stay out of m_tables, so Count, LoadedCount and IsAllDataComplete take no notice of
    // them.
    Make(ForumData), Make(DupReward), Make(FightLightData), Make(LightTable), Make(ChangeItemColorData);
    Make(ItemAniData), Make(PlayerTitleData), Make(PackingIDData);
}

// LightTable has no row in kTexts, so the local load is the only one started for it here.
// FightLightData is loaded locally and may be downloaded as well.
void DataMgrs::OnStart() {
    FightLightData->LoadLocalData();
    LightTable->LoadLocalData();
    const bool local = QZ::IsDeveUseEditorData();
    // Tables that report IsLoadOk after this are passed over by FetchNext and not downloaded.
    if (local)
        for (const auto& table : m_tables) table->LoadLocalData();
    // FightLight follows a switch of its own; the other texts are downloaded unless the editor's
    // data are in use.
    for (const auto& [kind, manager] : kTexts)
        if (!(kind == E_TextKind::FightLight ? QZ::IsDeveUseResourceFightLightData() : local))
            QZ::CallDownload(manager()->DataFileName() + ".txt", kFolder, kind);
}

// The missed texts are moved out of the map before they are asked for, so a new failure can enter
// them again without disturbing the loop. The result says whether there is anything to wait for,
// not whether a download began.
bool DataMgrs::CallAllDataDownload() {
    // The server was away at first, or we wouldn't have come here without them.
    for (const auto& [file, kind] : std::exchange(m_missedTexts, {})) QZ::CallDownload(file, kFolder, kind);
    FetchNext();
    for (const auto& [file, kind] : kOtherTexts) QZ::CallDownload(file, kFolder, kind);
    return !m_tables.empty();
}

int DataMgrs::LoadedCount() const {
    return static_cast<int>(
        std::ranges::count_if(m_tables, [](const auto& table) { return table->IsLoadOk(); }));
}

// Looks through the components of the object, so the text tables count too. A prefix is enough: a
// speaker that begins with "Wem.MMG" belongs to CWemDataManager. Before OnCreate has set Handler,
// only "DataMgrs" itself is recognised.
bool DataMgrs::IsTable(std::string_view speaker) {
    if (speaker == "DataMgrs") return true;
    return Handler && std::ranges::any_of(Handler->Object().Components(), [&](Component* component) {
               const auto* table = dynamic_cast<CDataBehaviour*>(component);
               return table && speaker.starts_with(table->DataFileName());
           });
}

// Searches from the front each time, so a table that failed is found again without being
// remembered. If the local load filled them all, the first call already ends here.
void DataMgrs::FetchNext() {
    const auto next =
        std::find_if(m_tables.begin(), m_tables.end(), [](const auto& table) { return !table->IsLoadOk(); });
    if (next == m_tables.end()) {
        Log::Info("DataMgrs", "所有資料載入完畢!!");
        Resources::UnloadAll();
    } else if (!QZ::CallDownload((*next)->DataFileName(), kFolder, E_DownloadType::DataBytesPackage,
                                 static_cast<int>(next - m_tables.begin()))) {
        // A refused request is treated like a failed download; otherwise nothing would carry the
        // chain on.
        AskToRetry();
    }
}

// The answer leads to FetchNext and not to a certain table, since the first one not loaded is the
// one that failed.
void DataMgrs::AskToRetry() {
    Manager<CStartQuestions>()->AskToRetry(Callback::To(this, &DataMgrs::FetchNext));
}

// True means that the download belonged to the tables, even if its content was useless or came too
// late.
bool DataMgrs::DoLoadFromDownload(const COneDownloadRec& record) {
    if (record.DataType() == E_DownloadType::DataBytesPackage) {
        // A negative use kind becomes a huge number here, so the one comparison below catches it
        // as well.
        const auto index = static_cast<size_t>(record.UseKind());
        if (index >= m_tables.size()) {
            Log::Warning("DataMgrs", "{}下載成功但沒有對應管理物件!?", record.DownloadFileName());
            return true;
        }
        const auto table = m_tables[index];
        const BundlePtr bundle = record.TakeBundle();
        auto file = bundle ? bundle->Data(table->DataFileName()) : std::nullopt;
        // Covers both a record without a bundle and a bundle without an entry of the table's name.
        // The failure is handled below, together with a file that doesn't parse.
        if (!file) Log::Error("DataMgrs", "下載檔{}內容資料無效", record.DownloadFileName());
        if (file && table->Load(std::move(*file))) {
            FetchNext();
        } else {
            // The copy that was kept of it would be no better the next time.
            BundleCache::Drop(CDownloadManager::GetFileFullUrlName(
                {record.DownloadFileName(), kFolder, E_DownloadType::DataBytesPackage}));
            AskToRetry();
        }
        return true;
    }
    if (!record.IsText()) return false;
    const auto kind = record.UseKindAs<E_TextKind>();
    const std::string& text = record.PureText();
    if (kind == E_TextKind::OrgOccupiedBattleExtraData) {
        // The player may have gone to another group of servers meanwhile.
        if (record.DownloadFileName() == OrgOccupiedBattleData->GroupFileName())
            OrgOccupiedBattleData->LoadDataFromTextResourceForSpecificDBData(text);
        return true;
    }
    // A text that doesn't parse is noted as missed without a timer, unlike a failed download.
    for (const TextTable& table : kTexts) {
        if (table.kind != kind) continue;
        // One without records may be the answer of somebody else.
        if (!table.manager()->Load(Bytes(text.begin(), text.end())) || table.manager()->Count() == 0)
            m_missedTexts[record.DownloadFileName()] = kind;
        return true;
    }
    // The kinds in kOtherTexts end here as well: their content is read elsewhere, though their
    // failures are handled in OnFailedOneDownload.
    return false;
}

bool DataMgrs::OnFailedOneDownload(const COneDownloadRec& record) {
    if (record.DataType() == E_DownloadType::DataBytesPackage) {
        AskToRetry();
        return true;
    }
    if (!record.IsText()) return false;
    const auto kind = record.UseKindAs<E_TextKind>();
    if (kind == E_TextKind::OrgOccupiedBattleExtraData) {
        if (record.DownloadFileName() == OrgOccupiedBattleData->GroupFileName())
            OrgOccupiedBattleData->DownloadFailDo();
        return true;
    }
    // Other texts aren't ours, so the caller gets false and m_missedTexts stays as it was.
    if (!std::ranges::count(kTexts, kind, &TextTable::kind) &&
        !std::ranges::count(kOtherTexts, kind, &std::pair<const char*, E_TextKind>::second))
        return false;
    const std::string& file = record.DownloadFileName();
    m_missedTexts[file] = kind;
    if (!record.IsNotFound())  // else only the next start asks for it
        Delay(QZ::PauseBeforeNextTry(), Callback::Do(this, [this, file, kind] {
                  // The entry is gone if CallAllDataDownload took it during the pause; then
                  // nothing is sent, and the file isn't asked for twice. A further failure enters
                  // it again and starts another pause. The lambda has its own copy of the name, as
                  // `file` only refers to the record's.
                  if (m_missedTexts.erase(file)) QZ::CallDownload(file, kFolder, kind);
              }));
    return true;
}
