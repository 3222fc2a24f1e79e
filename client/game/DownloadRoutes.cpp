/*
 * Passes each finished or failed download on to whoever asked for it. The download manager calls
 * one of the two Process functions, and both go through Hand, which offers the record to the data
 * tables first and then looks for a row in the table of routes. A row is found by the type of
 * download together with its use, and holds one receiver for success and one for failure. Bundles
 * are put into the stream cache before that, because many receivers get only a file name.
 */
#include "client/game/DownloadRoutes.h"

#include <functional>
#include <map>

#include "client/actions/CBaseRoleAction.h"
#include "client/actions/TitlePictures.h"
#include "client/activities/sky/CFireWorksManager.h"
#include "client/activities/sky/CStarSystemManager.h"
#include "client/base/app/CAudioManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/UpgradePage.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/COneDownloadRec.h"
#include "client/base/resources/CSpecPreloadMap.h"
#include "client/base/resources/CStreamManager.h"
#include "client/base/resources/CStreamingAssetsZipDownloader.h"
#include "client/base/resources/UH_CBeforeGameStartDownloadsHandler.h"
#include "client/base/types/gString.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/SceneEffects.h"
#include "client/events/cutscene/CMovieObjDataManager.h"
#include "client/fight/show/CFightBGManager.h"
#include "client/fight/show/CFightLight.h"
#include "client/hud/CUI_Form_Announcement.h"
#include "client/items/CItemAniManager.h"
#include "client/items/CResourceSystemManager.h"
#include "client/login/CUI_Login.h"
#include "client/map/CFootPrintManager.h"
#include "client/map/CGroundDataManager.h"
#include "client/map/CMap.h"
#include "client/map/CUI_MiniMapForm.h"
#include "client/pvp/siege/COrgOccupiedBattleMgr.h"

namespace {

// Marks a route that takes its type of download whatever the use is. No real use may have this
// value, or the two would share a key.
constexpr int kAnyUse = -1;
using Receiver = std::function<void(COneDownloadRec&)>;

// Most ask for a picture only once. So it comes later, if it can, and else they hear of it.
Receiver AskAgainOr(Receiver miss) {
    // The receiver is captured by copy, since the table keeps this function long after the call
    // has returned. As long as AskAgainLater answers true nobody hears of the failure; miss gets
    // the record only when it answers false.
    return [=](COneDownloadRec& record) {
        if (!Manager<CDownloadManager>()->AskAgainLater(record)) miss(record);
    };
}

// One row of the table. The constructors derive the download type from the enum given first, so a
// row names only its use, and a text and a template with the same number still get different keys.
struct Route {
    Route(E_TextKind use, Receiver arrived, Receiver failed = {})
        : key(E_DownloadType::PureTextFile, static_cast<int>(use)), arrived(arrived), failed(failed) {}
    // Left out, the failure receiver of a template asks again and in the end drops the file
    // silently. A row that names its own loses the second try, unless it wraps it in AskAgainOr as
    // the one for ItemAni does.
    Route(E_TemplateUseType use, Receiver arrived, Receiver failed = AskAgainOr([](auto&) {}))
        : key(E_DownloadType::SingleTemplate, static_cast<int>(use)), arrived(arrived), failed(failed) {}
    // For a type whose uses needn't be told apart. Without a failure receiver the function stays
    // empty, and Hand skips it.
    Route(E_DownloadType type, Receiver arrived, Receiver failed = {})
        : key(type, kAnyUse), arrived(arrived), failed(failed) {}

    std::pair<E_DownloadType, int> key;
    Receiver arrived, failed;
};

// What the login needs; each file has a step of its own.
void ReadStartFile(COneDownloadRec& record) {
    // Success and failure both go to the same handler, by different methods.
    Manager<UH_CBeforeGameStartDownloadsHandler>()->HndCompleteDownload(record);
}
void MissStartFile(COneDownloadRec& record) {
    Manager<UH_CBeforeGameStartDownloadsHandler>()->HndFailedDownload(record);
}

// The login goes on without the pictures that can't be had.
void CountPreloadedMap(COneDownloadRec& record) { Manager<CSpecPreloadMap>()->OnReturnOneDownload(record); }

// Serves both lists of archives: if either can't be had, the downloader is told to give up.
void DoWithoutArchives(COneDownloadRec&) { Manager<CStreamingAssetsZipDownloader>()->GiveUp(); }

// Two uses share this pair, and the light learns only the file name, not which of them it was.
void ShowLight(COneDownloadRec& record) { CFightLight::OnSuccDownloadDo(record.DownloadFileName()); }
void MissLight(COneDownloadRec& record) { CFightLight::OnFailDownloadDo(record.DownloadFileName()); }

// The form is told also when its template can't be had.
void TellForm(COneDownloadRec& record) { UIHandle::DoOnComplete(record.DownloadFileName()); }

// Stands in its row for success and for failure alike, so the manager is called with a record that
// may have brought nothing.
void ReadCutscene(COneDownloadRec& record) { Manager<CMovieObjDataManager>()->AfterDownloadReadSty(record); }
// The record isn't passed on: the manager learns that some picture has come, but not which. A
// failed one isn't reported to it, as those rows keep the default of asking again.
void ShowInCutscene(COneDownloadRec&) { Manager<CMovieObjDataManager>()->AfterAtlasDownload(); }

// For somebody who may have gone with the scene meanwhile.
template <class T>
Receiver By(Ref<T> (*who)(), void (T::*method)(const std::string&)) {
    // who is called when the file comes and not when the table is built, so the receiver is the
    // one of that moment. If there is none, the file name goes nowhere and nothing else happens.
    return [=](COneDownloadRec& record) {
        if (const auto receiver = who()) (*receiver.*method)(record.DownloadFileName());
    };
}

// Gives the row for a record, or null when there is none.
const Route* Find(const COneDownloadRec& record) {
    // Built at the first call and kept, which the index below relies on, as it holds pointers into
    // this array. No row may therefore hold on to an object of a scene; By and the lambdas look
    // theirs up each time.
    static const Route kAll[] = {
        {E_TemplateUseType::ItemAni, By(Manager<CItemAniManager>, &CItemAniManager::AfterDownloadDo),
         AskAgainOr(By(Manager<CItemAniManager>, &CItemAniManager::FailDownloadDo))},
        {E_DownloadType::SingleAudioClip,
         [](auto& record) { Manager<CAudioManager>()->AfterBGMDownload(record); },
         [](auto& record) { Manager<CAudioManager>()->BGMDownloadFail(record); }},

        {E_TextKind::PackageVer, ReadStartFile, MissStartFile},
        {E_TextKind::ServerIp, ReadStartFile, MissStartFile},
        {E_TextKind::DownloadUrlPath, ReadStartFile, MissStartFile},
        {E_TextKind::PreloadUI, ReadStartFile, MissStartFile},
        {E_TextKind::PreloadMap, ReadStartFile, MissStartFile},
        {E_TextKind::SourseZipVision,
         [](auto& record) {
             Manager<CStreamingAssetsZipDownloader>()->DownloadVisionTxTFiles(record.PureText());
         },
         DoWithoutArchives},
        {E_TextKind::SourseZip,
         [](auto& record) { Manager<CStreamingAssetsZipDownloader>()->DownloadTxTFiles(record.PureText()); },
         DoWithoutArchives},
        {E_TextKind::UpgradeAPKFile, UpgradePage::Open, UpgradePage::Fail},
        {E_TextKind::AnnounceSetting,
         [](auto& record) { Form<CUI_Form_Announcement>()->LoadData(record.PureText()); },
         [](auto&) { Form<CUI_Form_Announcement>()->DownloadFail(); }},
        {E_TextKind::ResouseSystem,
         [](auto& record) {
             Manager<CResourceSystemManager>()->SuccessDownloadSettingData(record.PureText());
         }},
        {E_TextKind::SiegeWarReadMe,
         [](auto& record) {
             Manager<COrgOccupiedBattleMgr>()->SuccessDownloadReadMeData(record.PureText());
         }},
        {E_TextKind::ExtraString, [](auto& record) { gString::LoadDataFromTextAsset(record.PureText()); }},

        {E_TemplateUseType::UI, TellForm, TellForm},
        {E_TemplateUseType::LoginForms, By(CUI_Login::Instance, &CUI_Login::OnCompleteDownloadOne),
         By(CUI_Login::Instance, &CUI_Login::OnFailedOneDownload)},
        {E_TemplateUseType::ItemAtlas, By(CAtlasManager::Current, &CAtlasManager::AfterItemAtlasDownload),
         AskAgainOr(By(CAtlasManager::Current, &CAtlasManager::FailDonwloadItemAtlas))},
        {E_TemplateUseType::SceneEffect,
         By(Manager<SceneEffects>, &SceneEffects::AfterSceneEffectDownloadDo)},
        {E_TemplateUseType::FireWorks,
         By(Manager<CFireWorksManager>, &CFireWorksManager::AfterPrefabDownload),
         By(Manager<CFireWorksManager>, &CFireWorksManager::FailPrefabDownload)},
        {E_TemplateUseType::Star, By(Manager<CStarSystemManager>, &CStarSystemManager::SetStar),
         By(Manager<CStarSystemManager>, &CStarSystemManager::SetStar)},
        {E_TemplateUseType::RoleAtlas, CBaseRoleAction::OnCompleteDownloadAtlas},
        {E_TemplateUseType::NpcAtlas, CBaseRoleAction::OnCompleteDownloadAtlas},
        {E_TemplateUseType::NpcHeadAtlas, CBaseRoleAction::OnCompleteDownloadAtlas},
        {E_TemplateUseType::NpcWeapon, CBaseRoleAction::OnCompleteDownloadAtlas},
        {E_TemplateUseType::FightAtlas, CBaseRoleAction::OnCompleteDownloadAtlas},
        {E_TemplateUseType::VacuumAtlas, CBaseRoleAction::OnCompleteDownloadAtlas},
        {E_TemplateUseType::PlayerTitle, [](auto&) { TitlePictures::RefreshAllTitle(); }},
        {E_TemplateUseType::FightLightAtlas, ShowLight, MissLight},
        {E_TemplateUseType::FightLight3D, ShowLight, MissLight},
        {E_TemplateUseType::FightBGTemplate,
         By(CFightBGManager::Instance, &CFightBGManager::AfterBGPrefabDownloadDo),
         By(CFightBGManager::Instance, &CFightBGManager::BGPrefabFailDownload)},
        {E_TemplateUseType::MiniMapObj, CBaseRoleAction::OnCompleteDownloadAtlas},
        {E_TemplateUseType::TrafficAtlas, CBaseRoleAction::OnCompleteDownloadAtlas},
        {E_TemplateUseType::TrafficDesignDraw, CBaseRoleAction::OnCompleteDownloadAtlas},
        {E_TemplateUseType::TrafficAtlasForHomeApron, CBaseRoleAction::OnCompleteDownloadAtlas},
        {E_TemplateUseType::TrafficSkinAtlas, CBaseRoleAction::OnCompleteDownloadAtlas},
        {E_TemplateUseType::Preload_MapAtlas, CountPreloadedMap, CountPreloadedMap},
        {E_TextKind::footPrintSetting,
         [](auto& record) { Manager<CFootPrintManager>()->SuccessDownloadSettingData(record.PureText()); }},
        {E_TemplateUseType::MiniMap, By(Form<CUI_MiniMapForm>, &CUI_MiniMapForm::AfterAtlasDownloadDo)},
        {E_TemplateUseType::OneMapData,
         [](auto& record) { Manager<CGroundDataManager>()->OnCompleteDownloadDo(record); },
         [](auto& record) { Manager<CGroundDataManager>()->OnFailedDownloadDo(record); }},
        {E_TemplateUseType::MapAtlas, CMap::OnCompleteDownloadAtlas},
        {E_TemplateUseType::MovieMap, CMap::OnCompleteDownloadAtlas},
        {E_TemplateUseType::MovieSty, ReadCutscene, ReadCutscene},
        {E_TemplateUseType::MovieLight, ShowInCutscene},
        {E_TemplateUseType::MovieCG, ShowInCutscene},
        {E_TemplateUseType::MovieBathPic, ShowInCutscene},
        {E_TemplateUseType::Element, CMap::OnCompleteDownloadAtlas},
        {E_TemplateUseType::MazeAtlas, CMap::OnCompleteDownloadAtlas},
        {E_TemplateUseType::MazeBlockAtlas, CMap::OnCompleteDownloadAtlas},
        {E_TemplateUseType::MazeWorld, CMap::OnCompleteDownloadAtlas},
        {E_TemplateUseType::SceneLight,
         [](auto&) {
             // The light may come when no map is there to show it.
             if (const auto map = CMap::Current()) map->SetSceneLight();
         }},
        // Fetched ahead of time, it has its place in the cache on disk.
        {E_TemplateUseType::DownloadAll,
         [](auto& record) { Manager<CStreamManager>()->FreeDownloadedStream(record.DownloadFileName()); },
         [](auto&) {}},
    };
    // An index over the rows, made once. Should two rows have the same key, the later one wins
    // without a word, so a new row needs a pair of type and use that isn't taken yet.
    static const auto byKey = [] {
        std::map<decltype(Route::key), const Route*> routes;
        for (const Route& route : kAll) routes[route.key] = &route;
        return routes;
    }();
    // The exact use goes before the general row. An audio clip of use 4, say, finds nothing under
    // 4 and is then found under -1. A template has no general row, so an unlisted use ends at the
    // null below.
    for (const int use : {record.UseKind(), kAnyUse})
        if (const auto found = byKey.find({record.DataType(), use}); found != byKey.end())
            return found->second;
    return nullptr;
}

// The data tables know their own files.
void Hand(COneDownloadRec& record, bool (DataMgrs::*toTables)(const COneDownloadRec&),
          Receiver Route::* receiver) {
    // The file name goes along as the label for whatever happens inside. toTables and receiver are
    // pointers to members, so success and failure can share this one path and differ only in what
    // they pick.
    Log::Guard(record.DownloadFileName(), [&] {
        // Tables that answer true have taken the file, and no route is tried. Without a handler
        // the record goes straight to the routes.
        if (DataMgrs::Handler && (*DataMgrs::Handler.*toTables)(record)) return;
        const Route* route = Find(record);
        // An empty std::function throws when called, and many rows have no receiver for failure,
        // so it is tested first.
        if (route && route->*receiver) (route->*receiver)(record);
    });
}

}  // namespace

// Three things keep a bundle out of the cache: being a text, not being meant for it, or being a
// package of data. TakeBundle takes the bundle from the record, so receivers have to look for it
// in the stream manager by its file name.
void DownloadRoutes::ProcessCompleteDownload(COneDownloadRec& record) {
    // Tables and map files are read once and needn't be kept.
    if (!record.IsText() && record.DownToCache() && record.DataType() != E_DownloadType::DataBytesPackage)
        Manager<CStreamManager>()->AddDownloadedStream(record.DownloadFileName(), record.TakeBundle(),
                                                       record.DataType());
    // Must come after the caching: the receiver for files fetched ahead, for one, frees the very
    // stream that was added above.
    Hand(record, &DataMgrs::DoLoadFromDownload, &Route::arrived);
}

// Nothing is cached here. The tables are asked first in this case too, so a missing table file
// doesn't reach the routes once they have claimed it.
void DownloadRoutes::ProcessFailDownload(COneDownloadRec& record) {
    Hand(record, &DataMgrs::OnFailedOneDownload, &Route::failed);
}
