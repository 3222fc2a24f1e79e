#include "client/base/resources/CBaseBeforeGameStartDownloadObj.h"

#include "client/base/app/QZ.h"
#include "client/base/types/gGameSysConst.h"

bool CBaseBeforeGameStartDownloadObj::DoCallDownload() {
    return static_cast<bool>(
        QZ::CallDownload(MyDownloadFileName(), gGameSysConst::C_DownloadSubDir_Data, DataUseKind()));
}
