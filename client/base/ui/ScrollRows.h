#pragma once
// A scrolling list of any length that makes only the rows in sight, and fills them anew as they come round. A
// part of the `scroll`, whose child "Row" is the model and stands where the first row does:
//
//   <scroll name="List" size="400,240"><ScrollRows step="60"/><sprite name="Row" at="0,90" …/></scroll>
//
// The rows are called "Row1", "Row2" … by what they show.
#include <functional>
#include <vector>

#include "engine/core/SceneObject.h"

class Widget;

class ScrollRows final : public Component {
public:
    static void Describe(Description<ScrollRows>& type);

    // `fill` is kept, and called whenever a row comes into sight: it must set all that differs between rows.
    using Filler = std::function<void(Ref<SceneObject> row, int index)>;
    void Fill(int count, Filler fill);
    void ToStart();

private:
    void OnLateFrame() override { ShowRows(); }
    void ShowRows();

    struct Row {
        Ref<SceneObject> object;
        int index = -1;
    };
    float m_step = 50;
    int m_count = 0;
    Filler m_fill;
    Ref<SceneObject> m_model;
    Ref<Widget> m_extent;  // unseen, and as long as all rows: the list scrolls as far as its widgets reach
    std::vector<Row> m_rows;
};
