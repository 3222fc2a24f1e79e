#pragma once
// The round buttons that open around the selected building of the town. One ring serves all buildings.
#include "client/base/ui/CBaseView.h"

class CTownMapManager;

class ActionRing final : public CBaseView {
public:
    void Link(Ref<CTownMapManager> view);
    void Open(int slot);  // with what can be done to that building
    void Close();
    void Follow(Vec2 building) { Object().SetPosition(building + m_offset); }
    bool IsCovered() const;  // by the main screen or the edge of the window, in part

private:
    void BuildingSubMenu();  // fans its actions out, or folds them
    void AfterTween();

    Vec2 m_offset;
    std::vector<Ref<SceneObject>> m_fan;
    bool m_fanIsOpen = false;
};
