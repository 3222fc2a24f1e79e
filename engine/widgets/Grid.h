#pragma once
// Puts its children into cells, the first one at its own place, by itself whenever children come, go, hide or show.
#include "engine/core/SceneObject.h"

enum class GridFill { Rows, Columns };  // rightwards and then down, or downwards and then right
ENGINE_ENUM(GridFill, "rows", "columns");
enum class GridOrder { Children, Name, Height };  // as they hang, by name in text order, or by their present y
ENGINE_ENUM(GridOrder, "children", "name", "height");

class Grid final : public Component {
public:
    static void Describe(Description<Grid>& type);

    void Layout();       // now
    void LayoutLater();  // on the next frame, however often asked

    const Vec2& CellSize() const { return m_cell; }
    void SetCellSize(Vec2 size);
    int PerLine() const { return m_perLine; }
    void SetPerLine(int count);  // 0 for all in one line
    void SetOrder(GridOrder order);
    void SetWithHidden(bool withHidden);  // hidden children keep their cells

private:
    void OnEnable() override;
    void OnLateFrame() override;
    Vec2 m_cell{100, 100};
    int m_perLine = 0;
    GridFill m_fill = GridFill::Rows;
    GridOrder m_order = GridOrder::Children;
    bool m_withHidden = false;
    float m_slide = 0;       // seconds in which children move to their cells; 0 puts them there
    bool m_wanted = true;
    size_t m_seen = 0;       // a digest of the children when last laid out
};
