#pragma once
// The developers' corner of the screen: it opens and closes the child "Console", and leads to the forum.
#include "client/base/ui/CBaseView.h"

class CDebugForm final : public CBaseView {
    void OnCreate() override;
    void ToggleConsole();
    void OpenForum();
};
