#pragma once
// Fetches the forms of the server's list before the login,
// so that they open at once later. Nobody waits for them.
#include "client/base/resources/CBaseBeforeGameStartDownloadObj.h"

class CSpecPreloadUI final : public CBaseBeforeGameStartDownloadObj {
public:
    std::string MyDownloadFileName() const override { return "Preload_UI.txt"; }
    E_TextKind DataUseKind() const override { return E_TextKind::PreloadUI; }
    bool DoLoadFromDownload(const COneDownloadRec& record) override;
};
