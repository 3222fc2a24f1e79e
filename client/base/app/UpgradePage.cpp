/*
 * Fetches a text file, opens the first address in it in the browser and ends the game; whatever
 * fails on the way leads back to the login.
 */
#include "client/base/app/UpgradePage.h"

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/types/TextParts.h"
#include "client/base/ui/Tell.h"
#include "engine/web/WebRequest.h"

constexpr int kUpgrade = 1800010;

void UpgradePage::Call() {
    const std::string address = CDownloadManager::DownloadUrlPath() + "Data/UpgradeAPKUrl.txt";
    // Without a record no download is under way that could lead to Open or Fail, so the way back
    // is taken at once.
    if (!QZ::CallDirectWWW(address, E_TextKind::UpgradeAPKFile)) Manager<GameRoot>()->DisconnectToLogin();
}

void UpgradePage::Open(COneDownloadRec& record) {
    std::string_view text = record.PureText();
    while (!text.empty()) {
        const std::string_view line = Trim(NextLine(text));
        // Skips comment lines, even those with an address in them, and lines without one.
        if (line.starts_with("//") || line.find("://") == line.npos) continue;
        // If the browser can't be opened, further addresses are not tried.
        if (!Web::OpenInBrowser(line)) break;
        Tell(kUpgrade);
        Manager<CConnect>()->DoDisconnect();
        return Manager<GameRoot>()->OnQuit();
    }
    Fail(record);
}

void UpgradePage::Fail(COneDownloadRec&) { Manager<GameRoot>()->DisconnectToLogin(); }
