/*
 * Serves the loader of the data tables with the client's downloads, its waiting picture and its
 * warnings. FetchTable and FetchText only tell whether CallDownload gave something back; the data
 * itself isn't returned here.
 */
#include "client/app/TableDownloads.h"

#include "client/app/CGame.h"
#include "client/app/Managers.h"
#include "client/app/QZ.h"
#include "client/boot/CDownloadManager.h"
#include "client/data/CDataBehaviour.h"
#include "client/types/gGameSysConst.h"
#include "client/types/gString.h"
#include "client/ui/CLoadingAnimManager.h"

using gGameSysConst::C_DownloadSubDir_Data;

bool TableDownloads::FetchTable(const std::string& file, int useKind) {
    return static_cast<bool>(
        QZ::CallDownload(file, C_DownloadSubDir_Data, E_DownloadType::DataBytesPackage, useKind));
}

bool TableDownloads::FetchText(const std::string& file, E_TextKind kind) {
    return static_cast<bool>(QZ::CallDownload(file, C_DownloadSubDir_Data, kind));
}

// The name must be built from the same folder and type as in FetchTable, or the entry dropped from
// the cache is not the table's.
void TableDownloads::Forget(const std::string& file) {
    BundleCache::Drop(CDownloadManager::GetFileFullUrlName(
        {file, C_DownloadSubDir_Data, E_DownloadType::DataBytesPackage}));
}

// Adding and removing name the same table, so a call with true needs a later one with false for
// it.
void TableDownloads::ShowWaiting(Ref<CDataBehaviour> table, bool waits) {
    const auto picture = Manager<CLoadingAnimManager>();
    if (waits)
        picture->NeedShowLoadAdd(table);
    else
        picture->NeedShowLoadRemove(table);
}

void TableDownloads::AskToRetry(Callback confirmed) {
    Manager<CGame>()->ShowWarning(gString::STR(1600001) + "\n" + gString::STR(1600002), std::move(confirmed),
                                  {});
}

bool TableDownloads::ArchivesReady() { return true; }
