#pragma once
// The house while it is shown, on the object "House": floor, walls, posts and the furniture of the player's
// storey. Its places are those of the map. It follows CUtensilManage and CPillarManage.
#include <unordered_map>

#include "client/base/rules/FloorPlan.h"
#include "client/base/ui/Watch.h"
#include "engine/core/SceneObject.h"

class CPillarUtensil;
class Sprite;
class TGdUtensil;

class CHouseManager final : public Component {
public:
    static Ref<CHouseManager> Instance() { return s_instance; }  // empty outside houses
    static CallbackList& OnEntered();                            // all of a storey stands

    static TPoint Localpos2Grid(Vec2 place) { return TPoint::Round(PlaceToCell(place)); }
    bool HasGrid(Vec2 place) const;  // there is floor
    // The place on the floor that is nearest to `dest` on the way from `src`; else `src`.
    Vec2 GetDestFarAvailableGridPos(Vec2 src, Vec2 dest) const;
    bool IsCurrent() const;  // the player hasn't left for another storey or scene
    const FloorPlan& Plan() const { return m_plan; }

    Ref<TGdUtensil> Utensil(int furniture) const;
    Ref<TGdUtensil> SelectFurniture;  // was tapped last
    void ClickFurniture(Ref<TGdUtensil> piece);
    void Refresh();  // after records or posts have changed

    // Shows green or red where something would stand; no cells end it.
    void ChangeTargetFloorColor(const std::vector<TPoint>& cells, bool fits = false);
    Ref<CPillarUtensil> CreatePillar();

    void OnStart() override;
    void OnFrame() override;

private:
    void OnDestroy() override;
    Ref<SceneObject> CopyModel(std::string name);
    void CreateFloor();
    void CreateWall();
    void AddAllUtensil();
    void FreshPillar();
    void MarkBlocks();
    bool IsFloor(TPoint cell) const;

    static inline Ref<CHouseManager> s_instance;
    uint8_t m_storey = 0;
    uint16_t m_scene = 0;
    FloorPlan m_plan;
    std::array<Ref<TGdUtensil>, gFurConst::MaxFurPerMng + 1> m_UtensilAry;
    std::unordered_map<TPoint, Ref<CPillarUtensil>> m_posts;
    std::vector<Ref<Sprite>> m_FloorSprite, m_Wall, m_marks;
    Ref<SceneObject> m_form;
    std::vector<TPoint> m_blocks;  // of the map, which it has closed
    Watch<uint16_t, uint16_t, uint8_t> m_patterns;
    Watch<const void*> m_ground;
};
