#pragma once
// One piece of furniture on the floor: its picture,
// its depth among the figures, taps, and the owner's dragging.
#include <string>
#include <vector>

#include "client/base/net/PendingRequest.h"
#include "client/base/rules/FloorPlan.h"
#include "client/base/types/rdRE_Furniture.h"
#include "engine/core/SceneObject.h"

class Sprite;

// Gives a sprite a picture of the furniture atlases, in its own size, and calls `done` once that is there.
void ShowFurniturePicture(Ref<Sprite> sprite, int picture, Callback done = {});

class TGdUtensil : public Component {
public:
    uint16_t FurIdx = 0, ID = 0;
    rdRE_Furniture rdFur;  // as it is shown; what it holds is current only in CUtensilManage
    // It was packed up or thrown away, and another piece may have its number by now. If it still stands after
    // other news of the furniture, the server has refused.
    PendingRequest Removal{{62}, kRefusalText};

    void Show(uint16_t furniture, const rdRE_Furniture& record);
    Vec2 Place() const { return Object().Position().XY(); }
    int Depth() const;  // of its panel; who sits on it has one or two more, and its front part three
    Ref<Sprite> uiSprite() const { return m_Sprite; }
    // A further picture on it, such as the goods of a shelf; made when it is first asked for.
    Ref<Sprite> Extra(const std::string& name);

    void SwitchMirror();                                        // turns it, if there is room
    void SetLifted(bool lifted) { m_raised = lifted, Rest(); }  // the octopus, while somebody wears it
    void MoveSportWeights(bool moving) { m_weightsMove = moving; }
    void ShowSportExpBar(int percent, bool shown);
    static bool CancelDrag();  // it stays where it was; false when none was dragged

    void OnFrame() override;

protected:
    void OnCreate() override;
    void OnDestroy() override;
    // Shows it as if it stood there, without a word to anybody.
    void Put(TPoint cell, int level, uint8_t direction);
    void Rest() { Put({rdFur.X, rdFur.Y}, rdFur.Z, rdFur.Direction); }
    bool BeginDrag();
    bool EndDrag();  // false when there was none
    TPoint CellUnderFinger() const;
    virtual void PressDo();
    virtual void ClickDo();
    virtual void DragStartDo();
    virtual void DragDo();
    virtual void DragEndDo();

    bool m_dragged = false;
    Vec2 m_grip;  // from the finger to its place
    Ref<Sprite> m_Sprite;

private:
    inline static Ref<TGdUtensil> s_dragged;  // the last one
    void FitPictures();
    void FitTouchArea();
    void ShowWeights();
    Ref<TGdUtensil> Support(TPoint cell, int level) const;
    void MoveFurniture() const;
    bool IsInUse() const;

    Ref<Sprite> m_Mask;
    Ref<SceneObject> m_bar;
    int m_picture = 0;
    uint8_t m_direction = 0;  // as it is shown
    bool m_raised = false, m_weightsMove = false;
    std::vector<std::string> m_frames;
};
