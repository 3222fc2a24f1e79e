/*
 * Puts the client's managers on one root object and takes them off again. CreateAll runs through a
 * fixed table of types and adds each to the object that Managers::Root() gives. DestroyAll has no
 * list of its own: it reads the components back from that root and walks them backwards. The place
 * of a row in the table thus decides both what a manager can lean on while it is made and what is
 * still there when it ends.
 */
#include "client/game/ManagerList.h"

#include "client/actions/CEffectManager.h"
#include "client/actions/CFNpcManager.h"
#include "client/actions/CINNManager.h"
#include "client/activities/CActivityExchangeManage.h"
#include "client/activities/CActivityListManage.h"
#include "client/activities/games/CSportManage.h"
#include "client/activities/gifts/CCheckinManage.h"
#include "client/activities/gifts/COnlineLotteryManager.h"
#include "client/activities/quiz/CConundrumGameMgr.h"
#include "client/activities/sky/CFireWorksManager.h"
#include "client/activities/sky/CStarSystemManager.h"
#include "client/base/app/CAudioManager.h"
#include "client/base/app/CMemoryManager.h"
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/app/TradeRules.h"
#include "client/base/net/CConnect.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/CDownloadUrlPathData.h"
#include "client/base/resources/CPackageVersionManager.h"
#include "client/base/resources/CServerIPData.h"
#include "client/base/resources/CSpecPreloadMap.h"
#include "client/base/resources/CSpecPreloadUI.h"
#include "client/base/resources/CStartQuestions.h"
#include "client/base/resources/CStreamManager.h"
#include "client/base/resources/CStreamingAssetsZipDownloader.h"
#include "client/base/resources/UH_CBeforeGameStartDownloadsHandler.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/chars/CChangeBodyManager.h"
#include "client/chars/CHumManage.h"
#include "client/chars/SceneEffects.h"
#include "client/craftforms/services/CExchangeCardManager.h"
#include "client/craftforms/services/CLostPropertyManager.h"
#include "client/events/CEventManage.h"
#include "client/events/CGroundGoodManager.h"
#include "client/events/cutscene/CMovieObjDataManager.h"
#include "client/events/guide/CMissionGuideManager.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CJoinFightManager.h"
#include "client/fight/replay/CFightReviewManage.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/growth/CHangingNetManager.h"
#include "client/growth/CPetCareerManager.h"
#include "client/growth/CPetRebornManager.h"
#include "client/growth/CPotentialEnergyManager.h"
#include "client/growth/CUpgradeAbilityManage.h"
#include "client/house/CPillarManage.h"
#include "client/house/CShelfManager.h"
#include "client/house/CUtensilManage.h"
#include "client/household/CCampManager.h"
#include "client/household/CMaidManager.h"
#include "client/household/pets/CIdleNpcInHouseManager.h"
#include "client/household/storage/CStorageManager.h"
#include "client/hud/Announcements.h"
#include "client/hud/HintMarks.h"
#include "client/items/CAutoGatherManage.h"
#include "client/items/CBankThingManage.h"
#include "client/items/CItemAniManager.h"
#include "client/items/CResourceSystemManager.h"
#include "client/items/trade/CVenderManager.h"
#include "client/login/CChangeServerManager.h"
#include "client/login/LoginRecords.h"
#include "client/map/CAStarPathSearch.h"
#include "client/map/CFootPrintManager.h"
#include "client/map/CGPSManager.h"
#include "client/map/CGroundDataManager.h"
#include "client/pvp/arena/CPkManager.h"
#include "client/pvp/boss/CWorldBossManage.h"
#include "client/pvp/cooperate/CCooperateFightManager.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "client/pvp/rankings/CTop100Manager.h"
#include "client/pvp/siege/COrgOccupiedBattleMgr.h"
#include "client/shop/CAdvertisementManager.h"
#include "client/shop/CLuckyBagManager.h"
#include "client/shop/CShoppingManager.h"
#include "client/social/OpenQuestion.h"
#include "client/social/chat/CUI_ChatMsgForm.h"
#include "client/social/chat/ChatBuffer.h"
#include "client/social/friends/CFriendManager.h"
#include "client/social/guild/COrganManager.h"
#include "client/social/team/CTeamManager.h"
#include "client/social/wedding/CWeddingManager.h"
#include "client/town/CTownManager.h"
#include "client/vehicles/CRepairVehicleManager.h"
#include "client/vehicles/CTrafficManage.h"
#include "client/vehicles/CTrafficOrgManager.h"

// Goes through the table from top to bottom and adds one component for each row. CHumManage, for
// example, stands above CFightManager, and CJoinFightManager below it: while CFightManager is made
// it can reach the first but not yet the second. CConnect is the last row, so none of the others
// can send through it while it is made. A new manager needs its include and a row below all it
// uses while it is made, and above those that use it in the same way.
void ManagerList::CreateAll() {
    // A manager can use those above it while it is made.
    // They forget an account in this order, and end in the reverse one.
    static const TypeInfo* const kAll[] = {
        &TypeOf<CLoadingAnimManager>(),
        &TypeOf<CDownloadUrlPathData>(),
        &TypeOf<CDownloadManager>(),
        &TypeOf<CPackageVersionManager>(),
        &TypeOf<UH_CBeforeGameStartDownloadsHandler>(),
        &TypeOf<CServerIPData>(),
        &TypeOf<CStreamManager>(),
        &TypeOf<CGroundDataManager>(),
        &TypeOf<CSpecPreloadUI>(),
        &TypeOf<CEventManage>(),
        &TypeOf<CSystemFlagManager>(),
        &TypeOf<CHumManage>(),
        &TypeOf<CMovieObjDataManager>(),
        &TypeOf<CFightManager>(),
        &TypeOf<CFNpcManager>(),
        &TypeOf<CTrafficManage>(),
        &TypeOf<CUtensilManage>(),
        &TypeOf<CCampManager>(),
        &TypeOf<CGroundGoodManager>(),
        &TypeOf<CAudioManager>(),
        &TypeOf<CINNManager>(),
        &TypeOf<CJoinFightManager>(),
        &TypeOf<CShoppingManager>(),
        &TypeOf<CActivityExchangeManage>(),
        &TypeOf<CLuckyBagManager>(),
        &TypeOf<CFlyMsgManager>(),
        &TypeOf<CEffectManager>(),
        &TypeOf<CTeamManager>(),
        &TypeOf<CFriendManager>(),
        &TypeOf<CStorageManager>(),
        &TypeOf<CChangeBodyManager>(),
        &TypeOf<CActivityListManage>(),
        &TypeOf<CTownManager>(),
        &TypeOf<CSpecPreloadMap>(),
        &TypeOf<COrganManager>(),
        &TypeOf<CMissionGuideManager>(),
        &TypeOf<CMemoryManager>(),
        &TypeOf<CPkManager>(),
        &TypeOf<CAdvertisementManager>(),
        &TypeOf<CHangingNetManager>(),
        &TypeOf<CLostPropertyManager>(),
        &TypeOf<CExchangeCardManager>(),
        &TypeOf<CAutoGatherManage>(),
        &TypeOf<COnlineLotteryManager>(),
        &TypeOf<CUpgradeAbilityManage>(),
        &TypeOf<CPotentialEnergyManager>(),
        &TypeOf<CPetCareerManager>(),
        &TypeOf<CPetRebornManager>(),
        &TypeOf<CAStarPathSearch>(),
        &TypeOf<CGPSManager>(),
        &TypeOf<CChangeServerManager>(),
        &TypeOf<CRepairVehicleManager>(),
        &TypeOf<CDuplicationManager>(),
        &TypeOf<CCooperateFightManager>(),
        &TypeOf<CItemAniManager>(),
        &TypeOf<CStarSystemManager>(),
        &TypeOf<CTrafficOrgManager>(),
        &TypeOf<CPillarManage>(),
        &TypeOf<CFireWorksManager>(),
        &TypeOf<CWeddingManager>(),
        &TypeOf<COrgOccupiedBattleMgr>(),
        &TypeOf<CConundrumGameMgr>(),
        &TypeOf<CVenderManager>(),
        &TypeOf<CShelfManager>(),
        &TypeOf<CCheckinManage>(),
        &TypeOf<CWorldBossManage>(),
        &TypeOf<CFightReviewManage>(),
        &TypeOf<CTop100Manager>(),
        &TypeOf<CFootPrintManager>(),
        &TypeOf<CResourceSystemManager>(),
        &TypeOf<CStreamingAssetsZipDownloader>(),
        &TypeOf<CIdleNpcInHouseManager>(),
        &TypeOf<CSportManage>(),
        &TypeOf<OpenQuestion>(),
        &TypeOf<ChatBuffer>(),
        &TypeOf<CUI_ChatMsgForm>(),
        &TypeOf<CMaidManager>(),
        &TypeOf<CBankThingManage>(),
        &TypeOf<ServerSettings>(),
        &TypeOf<TradeRules>(),
        &TypeOf<Announcements>(),
        &TypeOf<CStartQuestions>(),
        &TypeOf<LoginRecords>(),
        &TypeOf<CAutoPlayManager>(),
        &TypeOf<HintMarks>(),
        &TypeOf<SceneEffects>(),
        &TypeOf<CConnect>(),
    };
    // Taken once, before the loop, so that the managers land on the same object, the one
    // DestroyAll reads later. The lambda below captures it by reference, which holds as long as it
    // runs inside the Guard call.
    const auto root = Managers::Root();
    // The guard goes around a single Add and not around the loop, so a manager that fails costs
    // only itself and the next row still gets its turn. One left out this way is missing for those
    // below it too, so whoever needs it must reckon with that, as RevMessage does when it tests
    // Manager<CHumManage>() first.
    for (const TypeInfo* type : kAll) Log::Guard(type->Name(), [&] { root->Add(*type); });
}

// Walks backwards so that a manager ends before those it could use when it was made: of the
// table's rows CConnect goes first and CLoadingAnimManager last. It takes whatever the root holds,
// so a manager that couldn't be made needs no special case here.
void ManagerList::DestroyAll() {
    // Kept in one local because rbegin and rend must come from the same container; two calls could
    // give two lists, whose iterators can't be compared.
    const auto components = Managers::Root()->Components();
    // With reverse iterators ++ steps towards the front: components added as A, B, C are destroyed
    // as C, B, A.
    for (auto manager = components.rbegin(); manager != components.rend(); ++manager) Destroy(*manager);
}
