#pragma once
// Another player that the server has told of. In the local player's scene it has a figure, or else a name
// that floats where it stands.
#include "client/base/ui/Watch.h"
#include "client/chars/CBasePlayer.h"

class Label;
class Panel;

class COtherPlayer final : public CBasePlayer {
public:
    bool m_bIaValid = false;  // what the server said still holds

    // Makes its figure beside the local player's, or dresses the one that it has anew.
    void ShowBeside(const Cplayer& me);
    void DropFigure();  // with those of its pet and mount
    void GetUp();  // from wherever it sits, bathes or rides a vehicle, as with each jump to another place
    void LeaveSight();  // of what it does the server tells anew once it is seen again
    bool WaitsForFigure = false;

    void WalkTo(uint8_t direction, uint16_t x, uint16_t y);
    void DoUpdate(Ref<Cplayer> MainPPL) override;
    Ref<Panel> NamePanel() const { return m_NamePanel; }

private:
    void OnCreate() override;
    void OnDestroy() override;
    void UpdateFloatingName(const Cplayer& me);
    void NameLabelTo(Vec2 position);
    void DoFollowName();

    Ref<Panel> m_NamePanel;
    Ref<Label> NameLabel;
    Watch<GivenName> m_shownName;
    Watch<Ref<CRoleAction>, bool> m_seen;
};
