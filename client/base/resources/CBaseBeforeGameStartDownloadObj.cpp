/*
 * Asks for the manager's text file and limits how many of its lines are read.
 */
#include "client/base/resources/CBaseBeforeGameStartDownloadObj.h"

#include "client/base/app/QZ.h"
#include "client/base/types/TextParts.h"
#include "client/base/types/gGameSysConst.h"
#include "engine/core/Log.h"

bool CBaseBeforeGameStartDownloadObj::DoCallDownload() {
    return static_cast<bool>(
        QZ::CallDownload(MyDownloadFileName(), gGameSysConst::C_DownloadSubDir_Data, DataUseKind()));
}

std::string_view CBaseBeforeGameStartDownloadObj::FirstLines(std::string_view text, int most) const {
    std::string_view rest = text;
    // Each NextLine shortens `rest`, so what remains is the surplus; with most = 2, three lines
    // leave the third. The result points into `text`.
    for (int i = 0; i < most && !rest.empty(); ++i) NextLine(rest);
    if (!rest.empty()) Log::Error(MyDownloadFileName(), "only the first {} lines are read", most);
    return text.substr(0, text.size() - rest.size());
}
