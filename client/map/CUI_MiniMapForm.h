#pragma once
// The mini map in a corner of the screen: a picture of the whole map with the player's head on it. A tap on
// it sends the player there. Towns and rooms have none. What else is marked on it stands in MiniMapMarkers.
#include "client/base/ui/CBaseForm.h"

class CNpcAction;
class MiniMapMarkers;
class Sprite;

enum class E_MiniMapFormKind { Mini = 1, Normal };  // folded, or open

class CUI_MiniMapForm final : public CBaseForm {
public:
    void LoadMiniMap();  // of the scene that the player has entered
    void AfterAtlasDownloadDo(const std::string& file);
    void SetDupRemainTimeShow(int minutes);  // shown in a dungeon whose map is a maze

    // The server has told where an NPC is. A few that roam are marked there until the scene ends.
    void DownloadMNpcObj(Ref<CNpcAction> figure);
    struct Roamer {
        Ref<CNpcAction> figure;
        Vec2 place;
    };
    const std::vector<Roamer>& RoamingNpcs() const { return m_MNpcObjList; }

    // Where a place of the map lies on the picture, whose top right corner is 0,0.
    Vec2 PointOf(Vec2 place) const;

private:
    std::string MyObjName() const override { return "Form_MiniMap"; }
    bool CanBeAllClose() const override { return false; }  // a fight only hides it for its time
    void OnCreateDo() override;
    void OnFrame() override;
    void SetMiniMap();
    void SetFormKind(E_MiniMapFormKind kind);
    void DoClickMapPic();

    Ref<Sprite> sprite_MiniMap;
    Ref<MiniMapMarkers> m_markers;
    std::vector<Roamer> m_MNpcObjList;
    std::string m_ground;  // whose picture is wanted
    Vec2 m_size, m_ratio;  // of the picture; its units to one of the map
    E_MiniMapFormKind m_MiniMapFormState = E_MiniMapFormKind::Normal;
    int m_iRemainMins = 0;
};
