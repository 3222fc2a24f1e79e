#pragma once
// Lists the other players of the map by name, so that one can be chosen without hitting its figure.
#include "client/base/ui/CBaseForm.h"

class CUI_PlayerList final : public CBaseForm {
    std::string MyObjName() const override { return "Form_PlayerList"; }
    void OnCreateDo() override;
    void OnAppearDo() override { RefreshPlayer(); }

    void RefreshPlayer();  // those who are there now
    void OnclickPlayer(int id);
};
