#pragma once
// What is marked on the mini map: the player's head, signs over NPCs, doors and mines, arrows at the doors of
// mazes and world maps, the heads of those who are in the same dungeon, and a few NPCs who roam. It follows
// the records, so a marker lasts as long as its reason. A part of the map's picture.
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/SceneObject.h"

class CBasePlayer;
class Sprite;

class MiniMapMarkers final : public Component {
public:
    void OnLateFrame() override;
    std::optional<Vec2> PlaceOfSignAt(Vec2 point) const;  // of the world; where one meets its owner

private:
    void OnEnable() override { m_nextSigns = 0; }
    void ShowHeads();
    void ShowSignIcon();
    void ShowSign(int kind, int index, uint8_t icon, bool shown, Vec2 place, float side);
    void ShowDoorPoint();
    void ShowMNpcObjOnMiniMap();
    // The one of that name, made from "Door" if need be; `m_wanted` notes that it is still wanted.
    Ref<Sprite> Marker(const std::string& name);

    std::map<int, Ref<SceneObject>> m_heads;  // by the player's number
    std::map<std::string, Ref<Sprite>> m_markers;
    std::vector<std::pair<Ref<Sprite>, Vec2>> m_signs;  // with the place on the map to which a tap leads
    std::set<std::string> m_wanted;
    double m_nextSigns = 0;
};
