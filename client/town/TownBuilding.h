#pragma once
// Shows one building of the town, on a copy of the template "Building": its strips, its fires, and its name
// with the bar of its work or its damage.
#include "client/base/ui/CBaseView.h"
#include "client/town/TownPictures.h"

class CTownMapManager;
class Sprite;

class TownBuilding final : public CBaseView {
public:
    static Vec2 PositionOf(TPoint cell);  // of a building that has this as its foremost cell

    void Link(Ref<CTownMapManager> view, int slot);
    // Costs little when nothing has changed.
    void Show(const rOneBuilding& building, const TownPicture& picture);
    void SetBuildPos(TownPlace place, bool lifted);

private:
    struct Part {
        Ref<Sprite> picture, fire;
    };
    void SetBuildPic();
    void ShowFires();
    void ShowBars();
    bool IsRuin() const;

    std::array<Part, 7> m_parts;
    int m_slot = 0;
    rOneBuilding m_shown;
    TownPicture m_picture;
    std::optional<std::pair<TownPlace, bool>> m_placed;
};
