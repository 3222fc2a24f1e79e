#pragma once
// Shows the menu of an event as a board of bounties: first up to four tasks to choose from, then the one that
// was accepted. Every button answers that menu.
#include "client/base/ui/CBaseForm.h"

struct TSurface;

class CUI_BountyForm final : public CBaseForm {
public:
    // `aAddition` has the talks that name the tasks. Shows the form.
    void SetEventData(const TSurface& aSurface, const std::array<uint16_t, 4>& aAddition);

private:
    std::string MyObjName() const override { return "Form_Bounty"; }
    void OnCreateDo() override;
    void OnAppearDo() override { SetShowData(); }
    void SetShowData();
    void DoChoose(int idx);
    void DoAccept();
    void DoClose();
    void Answer(int code);

    int nowStep = 0, selectedIdx = 0;  // both from 1
    std::array<uint16_t, 4> nowAddition{};
    uint16_t m_accepted = 0;  // its talk
};
