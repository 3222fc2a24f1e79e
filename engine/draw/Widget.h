#pragma once
// Base of all that is drawn: a rectangle around its object's place, with a size in whole units, a colour and
// a depth within its panel.
#include "engine/core/SceneObject.h"
#include "engine/draw/Quads.h"

class Panel;

enum class Pivot { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
ENGINE_ENUM(Pivot, "top-left", "top", "top-right", "left", "center", "right", "bottom-left", "bottom",
            "bottom-right");

class Widget : public Component {
public:
    Widget();
    static void Describe(Description<Widget>& type);

    int Width() const { return Measured().m_width; }
    int Height() const { return Measured().m_height; }
    virtual void SetSize(int width, int height);
    void SetWidth(int width) { SetSize(width, m_height); }
    void SetHeight(int height) { SetSize(m_width, height); }
    // The size of what is shown: of the picture, or of the printed text. Its own size when there is none.
    virtual Vec2 NaturalSize() const;
    void MakeNatural();  // takes that size

    int Depth() const { return m_depth; }  // higher is in front
    void SetDepth(int depth);
    // Drawn with another widget of its panel, whatever their depths: right behind (-1) or in front of it (1).
    // An effect so follows what it belongs to. None gives it its own place again.
    void DrawWith(Ref<Widget> other, int side);
    bool IsDrawn() const { return m_panel && m_color.a > 0; }
    const Color& GetColor() const { return m_color; }
    void SetColor(Color color);
    float Alpha() const { return m_color.a; }
    void SetAlpha(float alpha);
    Pivot GetPivot() const { return m_pivot; }
    void SetPivot(Pivot pivot);

    Rect LocalRect() const;  // around the object's place, as the pivot says
    Rect WorldRect() const;
    Ref<Panel> GetPanel() const;  // the nearest one above; without one nothing is drawn

    // Puts quads of the widget's own local space into the list.
    // Called when something changed, not every frame.
    virtual void Draw(Quads& quads) const = 0;

protected:
    void Changed();  // what Draw gives has changed
    // For widgets whose content decides on their size: it is measured when somebody asks for it.
    void MeasureAgain() { m_measured = false; }
    virtual void Measure(int& /*width*/, int& /*height*/) const {}  // gets the present size
    // As set, whatever the content measures.
    int WidthField() const { return m_width; }
    int HeightField() const { return m_height; }
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChange() override;

private:
    friend class Panel;
    friend struct DrawOrder;
    void FindPanel();
    Vec2 SizeField() const { return {static_cast<float>(m_width), static_cast<float>(m_height)}; }
    void SetSizeField(Vec2 size) { SetSize(RoundEven(size.x), RoundEven(size.y)); }
    const Widget& Measured() const {
        if (!m_measured) {
            m_measured = true;
            Measure(m_width, m_height);
        }
        return *this;
    }
    mutable int m_width = 100, m_height = 100;  // ask Width() and Height()
    mutable bool m_measured = true;
    int m_depth = 0;
    int m_side = 0;
    Ref<Widget> m_companion;
    Color m_color;
    Pivot m_pivot = Pivot::Center;
    const uint32_t m_made;     // the order of creation
    Panel* m_panel = nullptr;  // while active; a panel that ends lets go of its widgets
    uint32_t m_place = 0;      // in the panel's list
};
