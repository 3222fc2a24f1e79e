/*
 * Takes a page address from a downloaded text, opens it in the browser and quits the game. Call
 * requests the text and Open reads it; a failure in either leads back to the login.
 */
#include "client/app/UpgradePage.h"

#include "client/app/CGame.h"
#include "client/app/Managers.h"
#include "client/app/QZ.h"
#include "client/boot/CDownloadManager.h"
#include "client/types/TextParts.h"
#include "engine/web/WebRequest.h"

void UpgradePage::Call() {
    const std::string address = CDownloadManager::DownloadUrlPath() + "Data/UpgradeAPKUrl.txt";
    if (!QZ::CallDirectWWW(address, E_TextKind::UpgradeAPKFile)) Manager<CGame>()->DisconnectToLogin();
}

void UpgradePage::Open(COneDownloadRec& record) {
    std::string_view text = record.PureText();
    while (!text.empty()) {
        const std::string_view line = Trim(NextLine(text));
        // Skips notes and lines without an address, blank ones included.
        if (line.starts_with("//") || line.find("://") == line.npos) continue;
        // Only the first address is tried; if it can't be opened, the rest of the text is ignored.
        if (!Web::OpenInBrowser(line)) break;
        return Manager<CGame>()->OnQuit();
    }
    Fail(record);
}

void UpgradePage::Fail(COneDownloadRec&) { Manager<CGame>()->DisconnectToLogin(); }
