#pragma once
// The data tables: makes their managers, fetches the ones that the game needs before play, one after the
// other, and says when all are there. The rest of the game reaches them here:
// DataMgrs::ItemData->GetName(34004).
#include <memory>

#include "client/data/DataSource.h"
#include "engine/core/Component.h"
#include "engine/resource/Resources.h"

class CBuildingDataManager;
class CChangeItemColorData;
class CCompound2DataManager;
class CDupReward;
class CFightLightData;
class CFormulaDataManager;
class CForumData;
class CFurnitureSettingDataMgr;
class CItemAniData;
class CItemDataManager;
class CLightTable;
class CMarkDataManager;
class CNpcDataManager;
class COrgOccupiedBattleData;
class CPackingIDData;
class CPlayerTitleData;
class CRidePetSettingDataMgr;
class CSceneDataManager;
class CSkillDataManager;
class CTalkDataManager;
class CTrafficSettingDataMgr;
class CTransferPointData;
class CWemDataManager;

class DataMgrs final : public Component {
public:
    static inline Ref<DataMgrs> Handler;

    static inline Ref<CSceneDataManager> SceneData;
    static inline Ref<CItemDataManager> ItemData;
    static inline Ref<CBuildingDataManager> BuildingData;
    static inline Ref<CCompound2DataManager> Compound2Data;
    static inline Ref<CTalkDataManager> TalkData;
    static inline Ref<CMarkDataManager> MarkData;
    static inline Ref<CNpcDataManager> NpcData;
    static inline Ref<CFormulaDataManager> FormulaData;
    static inline Ref<CSkillDataManager> SkillData;
    static inline Ref<CWemDataManager> WemData;
    static inline Ref<CTransferPointData> TransferPointData;
    static inline Ref<CTrafficSettingDataMgr> TrafficSettingDataMgr;
    static inline Ref<CFurnitureSettingDataMgr> FurnitureSettingDataMgr;
    static inline Ref<CRidePetSettingDataMgr> RidePetSettingDataMgr;
    static inline Ref<COrgOccupiedBattleData> OrgOccupiedBattleData;
    // Nobody waits for these.
    static inline Ref<CForumData> ForumData;
    static inline Ref<CDupReward> DupReward;
    static inline Ref<CFightLightData> FightLightData;
    static inline Ref<CLightTable> LightTable;
    static inline Ref<CChangeItemColorData> ChangeItemColorData;
    static inline Ref<CItemAniData> ItemAniData;
    static inline Ref<CPlayerTitleData> PlayerTitleData;
    static inline Ref<CPackingIDData> PackingIDData;

    // To be set in the frame in which the registry is made. Without one, the tables come from the program's
    // own folder.
    void SetSource(std::unique_ptr<DataSource> source) { m_source = std::move(source); }
    bool FetchText(const std::string& file, E_TextKind kind) {
        return m_source && m_source->FetchText(file, kind);
    }

    // Begins to fetch the tables that start-up waits for. False when there are none.
    bool CallAllDataDownload();
    bool IsAllDataComplete() const { return m_complete; }

    // The source reports: a table, out of its bundle, by the use kind with which it was asked for, or a text.
    // A bundle without the table gives nothing.
    void DoLoadFromDownload(int useKind, std::optional<Bytes> file);
    void OnFailedOneDownload(int useKind);
    bool LoadText(E_TextKind kind, const std::string& text);

private:
    struct StartTable {
        Ref<CDataBehaviour> manager;
        enum { Waiting, Fetching, Failed, Loaded } state = Waiting;
    };
    template <class T>
    Ref<T> Make(Ref<T>& accessor);
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void Fetch(StartTable& table);
    void FetchNext();
    void RetryFailed();

    std::unique_ptr<DataSource> m_source;
    std::vector<StartTable> m_tables;  // their places are their use kinds
    bool m_asking = false;
    bool m_complete = false;
};
