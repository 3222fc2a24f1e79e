#include "client/base/resources/CSpecPreloadUI.h"

#include "client/base/app/QZ.h"
#include "client/base/types/TextParts.h"
#include "client/base/types/gGameSysConst.h"

// A form on each line.
bool CSpecPreloadUI::DoLoadFromDownload(const COneDownloadRec& record) {
    std::string_view text = record.PureText();
    while (!text.empty()) {
        std::string_view line = NextLine(text);
        QZ::CallDownload(g_Func::CutStrBeforeKey(line, "//"), gGameSysConst::C_DownloadSubDir_Form,
                         E_TemplateUseType::PreloadUI);
    }
    return true;
}
