#pragma once
// The data tables: makes their managers, fetches the tables that the game
// needs before play, one after the other, and says when all are there.
// The rest of the game reaches them here: DataMgrs::ItemData->GetName(34004).
#include <map>
#include <string>
#include <vector>

#include "engine/core/Component.h"

class CBuildingDataManager;
class CChangeItemColorData;
class CCompound2DataManager;
class CDataBehaviour;
class CDupReward;
class CEveDataManager;
class CEveDoorLinkData;
class CFightLightData;
class CFormulaDataManager;
class CForumData;
class CFurnitureSettingDataMgr;
class CItemAniData;
class CItemDataManager;
class CLightTable;
class CMarkDataManager;
class CMissionGuideBeginnerData;
class CMissionGuideData;
class CMotionDataManager;
class CNpcDataManager;
class COneDownloadRec;
enum class E_TextKind;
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
    static inline Ref<CEveDataManager> EveData;
    static inline Ref<CEveDoorLinkData> EveDoorLinkData;
    static inline Ref<CMissionGuideData> MissionGuideData;
    static inline Ref<CMissionGuideBeginnerData> MissionGuideBeginnerData;
    static inline Ref<CItemDataManager> ItemData;
    static inline Ref<CBuildingDataManager> BuildingData;
    static inline Ref<CCompound2DataManager> Compound2Data;
    static inline Ref<CTalkDataManager> TalkData;
    static inline Ref<CMarkDataManager> MarkData;
    static inline Ref<CNpcDataManager> NpcData;
    static inline Ref<CFormulaDataManager> FormulaData;
    static inline Ref<CSkillDataManager> SkillData;
    static inline Ref<CMotionDataManager> MotionData;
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

    // Begins to fetch the tables that start-up waits for. False when there are none.
    bool CallAllDataDownload();
    bool IsAllDataComplete() const { return LoadedCount() == Count(); }
    int Count() const { return static_cast<int>(m_tables.size()); }
    int LoadedCount() const;
    static bool IsTable(std::string_view speaker);  // of a line of the log

    // For the root of the client, which hands over whatever
    // was downloaded for the tables: false for what wasn't.
    bool DoLoadFromDownload(const COneDownloadRec& record);
    bool OnFailedOneDownload(const COneDownloadRec& record);

private:
    template <class T>
    Ref<T> Make(Ref<T>& accessor);
    void OnCreate() override;
    void OnStart() override;
    void FetchNext();
    void AskToRetry();

    std::map<std::string, E_TextKind> m_missedTexts;
    std::vector<Ref<CDataBehaviour>> m_tables;  // that start-up waits for; their places are their use kinds
};
