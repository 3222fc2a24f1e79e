#pragma once
// Puts its children into cells, the first one at its own place, by itself whenever children come, go, hide or
// show. A child that is being dragged keeps its cell, but stays under the finger.
#include <vector>

#include "engine/core/SceneObject.h"

enum class GridFill { Rows, Columns };  // rightwards and then down, or downwards and then right
ENGINE_ENUM(GridFill, "rows", "columns");
enum class GridOrder {
    Children,
    Name,
    Height
};  // as they hang, by name in text order, or by their present y
ENGINE_ENUM(GridOrder, "children", "name", "height");

class Grid final : public Component {
public:
    static void Describe(Description<Grid>& type);

    void Layout();                           // now
    void LayoutLater() { m_wanted = true; }  // on the next frame, however often asked

    const Vec2& CellSize() const { return m_cell; }
    void SetCellSize(Vec2 size);
    void SetPerLine(int count);  // 0 for all in one line
    void SetOrder(GridOrder order);
    void SetSlide(float seconds) { m_slide = seconds; }

private:
    void OnEnable() override;
    void OnLateFrame() override;
    void Slide();

    Vec2 m_cell{100, 100};
    int m_perLine = 0;
    GridFill m_fill = GridFill::Rows;
    GridOrder m_order = GridOrder::Children;
    bool m_withHidden = false;  // hidden children keep their cells
    float m_slide = 0;          // seconds in which children move to their cells; 0 puts them there

    bool m_wanted = true;
    bool m_laidOut = false;  // the first time, nothing slides
    uint32_t m_seen = 0;     // the changes among the children that are laid out
    struct Sliding {
        Ref<SceneObject> child;
        Vec3 from, to;
    };
    std::vector<Sliding> m_sliding;
    float m_slid = 0;
};
