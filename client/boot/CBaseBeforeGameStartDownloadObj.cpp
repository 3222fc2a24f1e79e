/*
 * Asks for the one file that the object names, from the data folder, and reduces the answer to
 * true or false.
 */
#include "client/boot/CBaseBeforeGameStartDownloadObj.h"

#include "client/app/QZ.h"
#include "client/types/gGameSysConst.h"

bool CBaseBeforeGameStartDownloadObj::DoCallDownload() {
    return static_cast<bool>(
        QZ::CallDownload(MyDownloadFileName(), gGameSysConst::C_DownloadSubDir_Data, DataUseKind()));
}
