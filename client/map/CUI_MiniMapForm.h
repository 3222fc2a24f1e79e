#pragma once
// The mini map in a corner of the screen: a picture of the whole map with the player's head on it. A tap on it
// sends the player there. Towns and rooms have none. What else is marked on it stands in MiniMapMarkers.
#include "client/base/ui/CBaseForm.h"

class MiniMapMarkers;
class Sprite;

enum class E_MiniMapFormKind { Mini = 1, Normal };  // folded, or open

class CUI_MiniMapForm final : public CBaseForm {
public:
    void LoadMiniMap();  // of the scene that the player has entered
    void AfterAtlasDownloadDo(const std::string& file);
    void SetDupRemainTimeShow(int minutes);  // shown in the maze of a dungeon

    Ref<MiniMapMarkers> Markers() const { return m_markers; }  // empty while there is no picture
    // Where a place of the map lies on the picture, whose top right corner is 0,0.
    Vec2 PointOf(Vec2 place) const;

private:
    std::string MyObjName() const override { return "Form_MiniMap"; }
    void OnCreateDo() override;
    void OnFrame() override;
    void SetMiniMap();
    void SetFormKind(E_MiniMapFormKind kind);
    void DoClickMapPic();

    Ref<Sprite> sprite_MiniMap;
    Ref<MiniMapMarkers> m_markers;
    std::string m_ground;  // whose picture is wanted
    Vec2 m_size, m_ratio;  // of the picture; its units to one of the map
    E_MiniMapFormKind m_MiniMapFormState = E_MiniMapFormKind::Normal;
    int m_iRemainMins = 0;
};
