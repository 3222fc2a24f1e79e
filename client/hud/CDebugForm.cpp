/*
 * Hides the console at the start, then lets one button flip it and the other open the forum in the
 * browser.
 */
#include "client/hud/CDebugForm.h"

#include "client/base/data/CForumData.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "engine/web/WebRequest.h"

static const TypeName<CDebugForm> kName;

void CDebugForm::OnCreate() {
    g_Func::SetGOActive(Child("Console"), false);
    OnClick("Btn_Console", &CDebugForm::ToggleConsole);
    OnClick("Btn_Forum", &CDebugForm::OpenForum);
}

void CDebugForm::ToggleConsole() {
    // Looked up at each tap; without such a child the tap does nothing.
    if (const auto console = Child("Console")) console->SetActive(!console->IsActive());
}

void CDebugForm::OpenForum() { Web::OpenInBrowser(DataMgrs::ForumData->ForumURL()); }
