#pragma once
// Draws round shapes like a cartoon: flat colours, soft shade from a light at the upper left, brown outlines.
#include <cstdint>
#include <vector>

#include "engine/core/Math.h"
#include "sample/pack/Image.h"

struct ToonPicture {
    Image colors, regions;
};

class Toon {
public:
    // How a surface looks. Patterns lie on it with their upper
    // left corner at 0,0 and their lower right one at 1,1.
    struct Look {
        Image::Pixel color{255, 255, 255, 255};
        Image::Pixel region{0, 0, 0, 255};
        const Image* pattern = nullptr;
        const Image* patternRegions = nullptr;
        const Image* mask = nullptr;  // there is no surface where it is clear
        int group = 0;                // no lines are drawn between touching surfaces of one group
        bool counts = true;           // otherwise it only hides what lies behind it
        bool closed = false;          // nobody can see its inside
        float shine = 0;              // from 0, dull, to 1
    };
    struct Corner {
        Vec3 place;   // in units; x right, y up, z towards the eye
        Vec3 normal;  // outwards
        Vec2 pattern;
    };

    // A picture of `width` by `height` units whose point 0,0 lies at `origin`, counted from the upper left
    // corner.
    // Lines are `line` times as wide as those of a small figure.
    Toon(int width, int height, Vec2 origin, int scale, float line);

    // Hides what lies lower than `height`, counted along `up`, a direction.
    void SetWater(Vec3 up, float height) { m_up = up, m_water = height; }
    int AddLook(const Look& look);
    // A mesh of rows and columns. Where it closes, the last column lies on the first one.
    void AddMesh(std::vector<Corner> corners, int columns, int look);
    ToonPicture Finish();

private:
    struct Sample {
        uint16_t look = 0;  // 0 for none
        Image::Pixel color, region;
        bool sunk = false;  // only water hides the figure there
    };
    struct Mesh {
        std::vector<Corner> corners;
        int columns, look;
    };
    void FindExtent();  // keeps to the part of the picture in which something is seen, and counts in samples
    // A triangle in the picture, and how much of its second and third corner there is in a sample.
    struct Triangle {
        const Corner *a, *b, *c;
        int look;
        float b0, bx, by, c0, cx, cy;  // at 0,0; for each sample to the right; for each one down
    };
    void AddTriangle(const Corner& a, const Corner& b, const Corner& c, int look);
    void Paint();
    void DrawLines();

    int m_pictureWidth, m_pictureHeight;                   // in samples
    int m_left = 0, m_top = 0, m_width = 0, m_height = 0;  // of the part that is drawn
    float m_unit;                                          // samples to a unit
    Vec2 m_origin;
    float m_line;
    Vec3 m_up{0, 0, 1};
    float m_water = -1e9f;
    std::vector<Look> m_looks{1};
    std::vector<Mesh> m_meshes;
    std::vector<Triangle> m_triangles{1};
    std::vector<float> m_depths;   // of each sample
    std::vector<uint32_t> m_seen;  // the triangle in each sample, 0 for none
    std::vector<Sample> m_samples;
};
