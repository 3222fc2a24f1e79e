#pragma once
// The lines of a list: copies of a row that the template has,
// beside it in the same grid. The row itself stays hidden.
#include <functional>
#include <vector>

#include "engine/core/SceneObject.h"

class Rows {
public:
    Rows() = default;
    explicit Rows(Ref<SceneObject> model);

    // Shows as many rows and has each filled in. Rows are kept for the next time.
    void Fill(int count, const std::function<void(Ref<SceneObject> row, int index)>& fill);

private:
    Ref<SceneObject> m_model;
    std::vector<Ref<SceneObject>> m_rows;
};
