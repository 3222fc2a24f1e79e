/*
 * Requests a scene's map file, reads it when it arrives and passes the ground on, for the player's
 * next scene and for a cut-scene side by side. PrepareNextGround notes the scene in the number
 * that belongs to the purpose, where 0 means nothing is awaited. Downloads, failures and local
 * data all end in Deliver, which compares file names to find out who was waiting, so one file can
 * serve both. The player's ground then rests in m_prepared, while that of a cut-scene goes
 * straight to its map.
 */
#include "client/map/CGroundDataManager.h"

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/COneDownloadRec.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/base/ui/Tell.h"
#include "client/map/CMap.h"
#include "client/map/COneGroundData.h"
#include "engine/core/Allowance.h"

namespace {

constexpr const char* kFolder = "Data/Map/";
constexpr int kNotDownloaded = 1600001;

std::string FileOf(int scene) { return fmt::format("{}.map", scene); }

std::shared_ptr<COneGroundData> Read(const std::string& file, const std::optional<Bytes>& bytes) {
    std::shared_ptr<COneGroundData> ground;
    if (bytes)
        Log::Guard(file, [&] {
            const Allowance allowance;
            ground = COneGroundData::LoadGround(*bytes);
        });
    else
        Log::Error(file, "the map can't be had");
    return ground;
}

}  // namespace

bool CGroundDataManager::PrepareNextGround(int scene, Ref<CMap> handler) {
    Manager<CLoadingAnimManager>()->NeedShowLoadRemove(std::string("PreNowLoading"));
    int& asked = handler ? m_movieGroundNum : m_iNextGroundNum;
    if (handler) m_cMapDataHandler = handler;
    Ask(asked, scene);
    if (scene >= 1 && QZ::IsDeveUseEditorData()) {
        Delay(0, Callback::Do(
                     this, [this, file = FileOf(scene)] { Deliver(file, Resources::Data(kFolder + file)); }));
    } else if (scene < 1 || !QZ::CallDownload(FileOf(scene), kFolder, E_TemplateUseType::OneMapData,
                                              /*bUseCache=*/false)) {
        asked = 0;
    }
    ShowWaiting();
    return asked != 0;
}

// The file that it takes the place of is called off, unless the other one waits for it, too.
void CGroundDataManager::Ask(int& asked, int scene) {
    const int before = std::exchange(asked, scene);
    // The new number is already stored here, so asking for the same scene again doesn't cancel its
    // file either.
    if (before && before != m_iNextGroundNum && before != m_movieGroundNum)
        QZ::CancelDownload(FileOf(before));
}

void CGroundDataManager::OnCompleteDownloadDo(const COneDownloadRec& record) {
    const BundlePtr bundle = record.TakeBundle();
    Deliver(record.DownloadFileName(), bundle ? bundle->Data(record.DownloadFileName()) : std::nullopt);
}

void CGroundDataManager::OnFailedDownloadDo(const COneDownloadRec& record) {
    Deliver(record.DownloadFileName(), std::nullopt);
}

void CGroundDataManager::Deliver(const std::string& file, const std::optional<Bytes>& bytes) {
    const bool forPlayer = file == FileOf(m_iNextGroundNum), forMovie = file == FileOf(m_movieGroundNum);
    // Both numbers are cleared before the ground is handed on, so a new request made by a receiver
    // isn't wiped out afterwards. A file that arrives after DoClear matches nothing, as 0 would be
    // "0.map" and scenes below 1 are never requested.
    if (forPlayer) m_iNextGroundNum = 0;
    if (forMovie) m_movieGroundNum = 0;
    ShowWaiting();
    if (forPlayer) {
        m_prepared = Read(file, bytes);
        // Reported on failure as well, then as a cancellation, so that the change of scenes
        // doesn't go on waiting for a map that won't come.
        Manager<GameRoot>()->DecChangePlayerGameSceneNeed(E_ChangePlrSceneNeed::MapData,
                                                          /*bCancel=*/!m_prepared);
    }
    if (const auto map = forMovie ? std::exchange(m_cMapDataHandler, nullptr) : nullptr) {
        if (auto ground = Read(file, bytes))
            map->DoCompleteMapDataLoad(std::move(ground));
        else
            Tell(kNotDownloaded);
    }
}

void CGroundDataManager::DoClear() {
    Ask(m_iNextGroundNum, 0);
    Ask(m_movieGroundNum, 0);
    m_cMapDataHandler = nullptr;
    m_prepared = nullptr;
    ShowWaiting();
}

void CGroundDataManager::ShowWaiting() {
    const auto loading = Manager<CLoadingAnimManager>();
    if (!loading) return;
    if (m_iNextGroundNum || m_movieGroundNum)
        loading->NeedShowLoadAdd(this);
    else
        loading->NeedShowLoadRemove(this);
}
