/*
 * Asks for one form per line of the list, without what follows "//". The results of the calls are
 * ignored, so a form that can't be fetched doesn't make the list count as failed.
 */
#include "client/base/resources/CSpecPreloadUI.h"

#include "client/base/app/QZ.h"
#include "client/base/types/TextParts.h"
#include "client/base/types/gGameSysConst.h"

constexpr int kMostLines = 1000;

// A form on each line.
bool CSpecPreloadUI::DoLoadFromDownload(const COneDownloadRec& record) {
    std::string_view text = FirstLines(record.PureText(), kMostLines);
    while (!text.empty()) {
        std::string_view line = NextLine(text);
        QZ::CallDownload(g_Func::CutStrBeforeKey(line, "//"), gGameSysConst::C_DownloadSubDir_Form,
                         E_TemplateUseType::PreloadUI);
    }
    return true;
}
