/*
 * Puts the client's managers on the object "Game" as components and takes them off again. One
 * table of types in CreateAll fixes the order of creation, and DestroyAll walks the object's
 * components backwards. Both look the object up through Root, so "Game" must be in the world
 * before either is called.
 */
#include "client/app/Managers.h"

#include "client/actions/CFNpcManager.h"
#include "client/app/Announcements.h"
#include "client/app/CAudioManager.h"
#include "client/app/CMemoryManager.h"
#include "client/app/CSystemFlagManager.h"
#include "client/app/ServerSettings.h"
#include "client/app/TradeRules.h"
#include "client/boot/CChangeServerManager.h"
#include "client/boot/CDownloadManager.h"
#include "client/boot/CDownloadUrlPathData.h"
#include "client/boot/CPackageVersionManager.h"
#include "client/boot/CServerIPData.h"
#include "client/boot/CSpecPreloadUI.h"
#include "client/boot/CStartQuestions.h"
#include "client/boot/CStreamManager.h"
#include "client/boot/CStreamingAssetsZipDownloader.h"
#include "client/boot/LoginRecords.h"
#include "client/boot/UH_CBeforeGameStartDownloadsHandler.h"
#include "client/chars/CChangeBodyManager.h"
#include "client/chars/CHumManage.h"
#include "client/fightui/CAutoPlayManager.h"
#include "client/net/CConnect.h"
#include "client/pvp/CDuplicationManager.h"
#include "client/pvp/CWorldBossManage.h"
#include "client/shop/CShoppingManager.h"
#include "client/ui/CFlyMsgManager.h"
#include "client/ui/CLoadingAnimManager.h"
#include "client/ui/HintMarks.h"
#include "engine/core/World.h"

Ref<SceneObject> Managers::Root() { return World::Find("Game"); }

// The order is a list of dependencies. CAudioManager, for one, looks for CSystemFlagManager in its
// OnCreate and skips its subscription to onChange when there is none; placed above it, it would
// miss later switches of music and sound. A new manager belongs below those that its OnCreate
// needs.
void Managers::CreateAll() {
    // A manager can use those above it while it is made. They forget an account in this order, and end in the
    // reverse one.
    static const TypeInfo* const kAll[] = {
        &TypeOf<CLoadingAnimManager>(),
        &TypeOf<CDownloadUrlPathData>(),
        &TypeOf<CDownloadManager>(),
        &TypeOf<CPackageVersionManager>(),
        &TypeOf<UH_CBeforeGameStartDownloadsHandler>(),
        &TypeOf<CServerIPData>(),
        &TypeOf<CStreamManager>(),
        &TypeOf<CSpecPreloadUI>(),
        &TypeOf<CSystemFlagManager>(),
        &TypeOf<CHumManage>(),
        &TypeOf<CFNpcManager>(),
        &TypeOf<CAudioManager>(),
        &TypeOf<CShoppingManager>(),
        &TypeOf<CFlyMsgManager>(),
        &TypeOf<CChangeBodyManager>(),
        &TypeOf<CMemoryManager>(),
        &TypeOf<CChangeServerManager>(),
        &TypeOf<CDuplicationManager>(),
        &TypeOf<CWorldBossManage>(),
        &TypeOf<CStreamingAssetsZipDownloader>(),
        &TypeOf<ServerSettings>(),
        &TypeOf<TradeRules>(),
        &TypeOf<Announcements>(),
        &TypeOf<CStartQuestions>(),
        &TypeOf<LoginRecords>(),
        &TypeOf<CAutoPlayManager>(),
        &TypeOf<HintMarks>(),
        &TypeOf<CConnect>(),
    };
    const auto root = Root();
    // Each manager is added in a guard of its own, which carries the name of its type.
    for (const TypeInfo* type : kAll) Log::Guard(type->Name(), [&] { root->Add(*type); });
}

// Takes whatever components the object has, not just those in kAll.
void Managers::DestroyAll() {
    const auto components = Root()->Components();
    for (auto manager = components.rbegin(); manager != components.rend(); ++manager) Destroy(*manager);
}
