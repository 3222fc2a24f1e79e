/*
 * Turns a downloaded list of forms into one download request for each line.
 */
#include "client/boot/CSpecPreloadUI.h"

#include "client/app/QZ.h"
#include "client/types/TextParts.h"
#include "client/types/gGameSysConst.h"

// A form on each line.
bool CSpecPreloadUI::DoLoadFromDownload(const COneDownloadRec& record) {
    std::string_view text = record.PureText();
    while (!text.empty()) {
        std::string_view line = NextLine(text);
        // The result isn't looked at, so a form that can't be requested doesn't hold up the
        // others, and the list still counts as loaded.
        QZ::CallDownload(g_Func::CutStrBeforeKey(line, "//"), gGameSysConst::C_DownloadSubDir_Form,
                         E_TemplateUseType::PreloadUI);
    }
    return true;
}
