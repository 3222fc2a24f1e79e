#pragma once
// The round shapes of which figures are modelled; docs/figures.md describes them.
#include <array>
#include <string>
#include <vector>

#include "sample/pack/Skeleton.h"
#include "sample/pack/Toon.h"

struct Shape {
    enum class Form { Ball, Lathe, Tube, Limb };
    using Ring = std::array<float, 4>;  // what it means depends on the form

    Form form = Form::Ball;
    std::string joint, end;  // a limb runs from the one to the other, and so does a skirt
    Frame place;
    Vec3 size{1, 1, 1};
    std::vector<Ring> rings;
    float flat = 1, loose = 0;
    bool sharp = false, aroundPattern = false;
    std::string pattern, mask;
    Toon::Look look;

    Shape Mirrored() const;  // on the other side of the figure

    // Its surface when the skeleton is bent so and loose ends hang away.
    // The larger it is to be drawn, the finer.
    struct Mesh {
        std::vector<Toon::Corner> corners;
        int columns;
    };
    Mesh MakeMesh(const Skeleton& skeleton, const std::vector<Frame>& frames, Vec3 sway, float zoom) const;
};
