/*
 * Draws figures made of grids of corners as a picture with lit colours and inked lines, and beside
 * it a picture of their regions. Looks and meshes are added first. Finish then lays the grids out
 * in samples, finds the triangle in front at each sample, colours only that one, adds lines where
 * neighbours differ and averages the samples into pixels. The arrays of depths, triangle numbers
 * and samples share one index and cover just the part of the picture around the figure. A triangle
 * or look of number 0 stands for an empty sample.
 */
#include "sample/pack/Toon.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kSamples = 2;  // of a pixel, each way
// Widths of lines in units: around the figure, where one part stands out, where two materials meet.
constexpr float kOutline = 1.05f, kStep = 0.75f, kSeam = 0.45f;
constexpr Image::Pixel kInk{0x5c, 0x3a, 0x36, 255};
const Vec3 kLight = Direction({-0.48f, 0.68f, 0.56f});

float Smooth(float from, float to, float value) {
    // Flat at both ends, so that shading sets in softly: a quarter of the way gives about 0.16.
    const float t = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

uint8_t ToByte(float value) { return uint8_t(std::clamp(value, 0.0f, 255.0f) + 0.5f); }

// Lit colours keep their tone, shaded ones turn towards violet.
Image::Pixel Light(Image::Pixel color, float brightness, float shine) {
    const float shade = 1 - Smooth(-0.12f, 0.3f, brightness);
    const float light = Smooth(0.7f, 0.98f, brightness) * (0.35f + shine);
    const auto mix = [&](float channel, float tint) {
        // In full shade 200 in each channel becomes 156, 136 and 152, so green loses most.
        // Highlights begin at 0.7, where no shade is left, so the two don't mix. A lit 100 without
        // shine rises to 124 at most.
        channel *= 1 - shade * (1 - tint);
        return ToByte(channel + (std::min(255.0f, channel * 1.35f + 34) - channel) * light);
    };
    return {mix(color.r, 0.78f), mix(color.g, 0.68f), mix(color.b, 0.76f), color.a};
}

Image::Pixel LineColor(Image::Pixel color) {
    // The factors add up to less than 1, so no channel passes 255. A red of 200 gives 105.
    const auto mix = [](int channel, int ink) { return uint8_t(channel * 0.22f + ink * 0.78f * 0.86f); };
    return {mix(color.r, kInk.r), mix(color.g, kInk.g), mix(color.b, kInk.b), 255};
}

Image::Pixel PickUp(const Image& image, Vec2 at) {
    // At 1 the product is the width itself, one past the last pixel, hence the limit.
    const int x = std::clamp(int(at.x * image.width), 0, image.width - 1);
    const int y = std::clamp(int(at.y * image.height), 0, image.height - 1);
    return image.At(x, y);
}

bool Within(Vec2 at) { return at.x >= 0 && at.x <= 1 && at.y >= 0 && at.y <= 1; }

}  // namespace

Toon::Toon(int width, int height, Vec2 origin, int scale, float line)
    : m_pictureWidth(width * scale * kSamples),
      m_pictureHeight(height * scale * kSamples),
      m_unit(float(scale * kSamples)),
      m_origin(origin),
      m_line(line) {}

int Toon::AddLook(const Look& look) {
    m_looks.push_back(look);
    return int(m_looks.size()) - 1;
}

// Corners come row by row, `columns` to a row, which must not be 0, as Finish divides by it.
// Places are in units, with y upwards and a greater z nearer to the viewer.
void Toon::AddMesh(std::vector<Corner> corners, int columns, int look) {
    m_meshes.push_back({std::move(corners), columns, look});
}

void Toon::FindExtent() {
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (const Mesh& mesh : m_meshes) {
        // Looks that don't count leave no pixels, so they don't widen the area. They are still
        // drawn and hide what lies behind them.
        if (!m_looks[mesh.look].counts) continue;
        for (const Corner& corner : mesh.corners) {
            low = {std::min(low.x, corner.place.x), std::min(low.y, corner.place.y)};
            high = {std::max(high.x, corner.place.x), std::max(high.y, corner.place.y)};
        }
    }
    const float rim = kOutline * m_line + 1;  // in units
    const auto whole = [](float sample, int size) {
        // Rounds down to whole pixels, so that the blocks of samples in Finish match pixels. An
        // edge at 7.3 gives 6 on the left; on the right, where kSamples is added first, it gives
        // 8.
        return std::clamp(int(std::floor(sample / kSamples)) * kSamples, 0, size);
    };
    m_left = whole((m_origin.x + low.x - rim) * m_unit, m_pictureWidth);
    m_top = whole((m_origin.y - high.y - rim) * m_unit, m_pictureHeight);
    m_width = whole((m_origin.x + high.x + rim) * m_unit + kSamples, m_pictureWidth) - m_left;
    m_height = whole((m_origin.y - low.y + rim) * m_unit + kSamples, m_pictureHeight) - m_top;
    const size_t count = size_t(std::max(0, m_width)) * std::max(0, m_height);
    m_depths.clear();
    for (int y = 0; y < m_height; ++y) {
        const float above = m_origin.y - (float(m_top + y) + 0.5f) / m_unit;
        // Each row starts with the depth of the water's surface at its height, so whatever lies
        // behind that fails the depth test in AddTriangle.
        m_depths.insert(m_depths.end(), std::max(0, m_width), (m_water - above * m_up.y) / m_up.z);
    }
    m_seen.assign(count, 0);
    m_samples.assign(count, {});
    for (Mesh& mesh : m_meshes) {
        for (Corner& corner : mesh.corners) {
            // From units to samples, with y now downwards. As the half is taken off, whole numbers
            // are the centres of samples. z stays in units. The corners themselves are changed, so
            // Finish can run only once for its meshes.
            corner.place.x = (m_origin.x + corner.place.x) * m_unit - 0.5f - m_left;
            corner.place.y = (m_origin.y - corner.place.y) * m_unit - 0.5f - m_top;
        }
    }
}

void Toon::AddTriangle(const Corner& a, const Corner& b, const Corner& c, int look) {
    const Look& surface = m_looks[look];
    // The front of a closed shape hides its back, so triangles turned away at all three corners
    // are left out.
    if (surface.closed && std::max({a.normal.z, b.normal.z, c.normal.z}) < -0.05f) return;
    const Vec3 &p = a.place, &q = b.place, &r = c.place;
    const int left = std::max(0, int(std::ceil(std::min({p.x, q.x, r.x}))));
    const int right = std::min(m_width - 1, int(std::floor(std::max({p.x, q.x, r.x}))));
    const int top = std::max(0, int(std::ceil(std::min({p.y, q.y, r.y}))));
    const int bottom = std::min(m_height - 1, int(std::floor(std::max({p.y, q.y, r.y}))));
    // Twice the area, its sign telling the winding. The shares are divided by it, which makes them
    // positive inside for either winding, so a triangle of almost no area must be left out.
    const float area = (q.x - p.x) * (r.y - p.y) - (r.x - p.x) * (q.y - p.y);
    if (left > right || top > bottom || std::abs(area) < 1e-6f) return;
    const float part = 1 / area;
    Triangle triangle{&a,
                      &b,
                      &c,
                      look,
                      0,
                      (r.y - p.y) * part,
                      (p.x - r.x) * part,
                      0,
                      (p.y - q.y) * part,
                      (q.x - p.x) * part};
    // The shares of b and c grow evenly with x and y and are 0 at a. With corners at (0,0), (4,0)
    // and (0,4), bx and cy are 0.25, so the sample (2,1) takes 0.5 of b, 0.25 of c and the rest of
    // a.
    triangle.b0 = -p.x * triangle.bx - p.y * triangle.by;
    triangle.c0 = -p.x * triangle.cx - p.y * triangle.cy;
    const float depthB = q.z - p.z, depthC = r.z - p.z;
    const uint32_t number = uint32_t(m_triangles.size());
    bool seen = false;
    for (int y = top; y <= bottom; ++y) {
        float shareB = triangle.b0 + y * triangle.by + left * triangle.bx;
        float shareC = triangle.c0 + y * triangle.cy + left * triangle.cx;
        size_t at = size_t(y) * m_width + left;
        for (int x = left; x <= right; ++x, ++at, shareB += triangle.bx, shareC += triangle.cx) {
            if (shareB < 0 || shareC < 0 || shareB + shareC > 1) continue;
            const float depth = p.z + depthB * shareB + depthC * shareC;
            if (depth <= m_depths[at]) {
                // Nothing was drawn here yet, so only the water can be in front. The figure goes
                // on below it, and DrawLines puts no outline there.
                m_samples[at].sunk |= m_seen[at] == 0;
                continue;
            }
            if (surface.mask) {
                const Vec2 on =
                    a.pattern + (b.pattern - a.pattern) * shareB + (c.pattern - a.pattern) * shareC;
                // A hole leaves the depth as it was, so that things behind show through.
                if (!Within(on) || PickUp(*surface.mask, on).a < 128) continue;
            }
            m_depths[at] = depth;
            m_seen[at] = number;
            seen = true;
        }
    }
    // If no sample took its number, the triangle isn't kept and the next one uses that number.
    if (seen) m_triangles.push_back(triangle);
}

void Toon::Paint() {
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            const size_t at = size_t(y) * m_width + x;
            if (m_seen[at] == 0) continue;
            const Triangle& triangle = m_triangles[m_seen[at]];
            const Corner &a = *triangle.a, &b = *triangle.b, &c = *triangle.c;
            const float shareB = triangle.b0 + x * triangle.bx + y * triangle.by;
            const float shareC = triangle.c0 + x * triangle.cx + y * triangle.cy;
            const Look& surface = m_looks[triangle.look];
            Image::Pixel color = surface.color, region = surface.region;
            if (surface.pattern) {
                const Vec2 on =
                    a.pattern + (b.pattern - a.pattern) * shareB + (c.pattern - a.pattern) * shareC;
                if (Within(on)) {
                    const Image::Pixel over = PickUp(*surface.pattern, on);
                    // Lays the pattern over the colour by its alpha: 200 at alpha 128 over 100
                    // gives 150. Regions aren't mixed; from an alpha of 128 on, the pattern's
                    // region holds.
                    const auto mix = [&](int up, int down) {
                        return uint8_t((up * over.a + down * (255 - over.a)) / 255);
                    };
                    color = {mix(over.r, color.r), mix(over.g, color.g), mix(over.b, color.b), 255};
                    if (over.a >= 128) region = PickUp(*surface.patternRegions, on);
                }
            }
            Vec3 normal = Direction(a.normal * (1 - shareB - shareC) + b.normal * shareB + c.normal * shareC);
            // This normal gives a brightness near -0.37, which is full shade, whichever way the
            // inside is turned.
            if (normal.z < -0.02f) normal = {0.3f, -0.5f, 0.2f};  // one looks into an open shape
            const float brightness = normal.x * kLight.x + normal.y * kLight.y + normal.z * kLight.z;
            m_samples[at] = {uint16_t(triangle.look), Light(color, brightness, surface.shine), region};
        }
    }
}

// Lines run around the whole figure, where one part stands out before another, and where two materials meet.
// Where it goes on in the water there is none.
void Toon::DrawLines() {
    struct Line {
        float weight = 0;
        uint16_t look = 0;
        Image::Pixel color;
    };
    // Lines are gathered apart and put in at the end, since the samples must stay as painted while
    // edges are sought.
    std::vector<Line> lines(m_samples.size());
    struct Dot {
        int x, y;
        float weight;
    };
    const auto pen = [&](float width) {
        const float radius = width * m_line * m_unit;
        const int reach = int(std::ceil(radius));
        std::vector<Dot> dots;
        for (int y = -reach; y <= reach; ++y) {
            for (int x = -reach; x <= reach; ++x) {
                const float distance = std::hypot(float(x), float(y));
                // The weight is at least 1, so 0 can mean no line. A radius of 1.5 gives nine
                // dots: 2.5 in the middle, 1.5 beside it and about 1.09 at the corners. Where
                // lines overlap, the greater weight stays.
                if (distance <= radius) dots.push_back({x, y, radius + 1 - distance});
            }
        }
        return dots;
    };
    const auto stamp = [&](int x, int y, const std::vector<Dot>& dots, auto&& accepts) {
        const Sample& from = m_samples[size_t(y) * m_width + x];
        for (const Dot& dot : dots) {
            const int u = x + dot.x, v = y + dot.y;
            if (u < 0 || v < 0 || u >= m_width || v >= m_height) continue;
            const size_t at = size_t(v) * m_width + u;
            if (dot.weight <= lines[at].weight || !accepts(at)) continue;
            lines[at] = {dot.weight, from.look, LineColor(from.color)};
        }
    };
    const auto outline = pen(kOutline), stepLine = pen(kStep), seamLine = pen(kSeam);
    const float stepDepth = 2.2f * m_line;
    const auto lookAt = [&](size_t at) { return int(m_samples[at].look); };
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            const size_t here = size_t(y) * m_width + x;
            if (lookAt(here) == 0) continue;
            const float depth = m_depths[here];
            const int group = m_looks[lookAt(here)].group;
            bool edge = false, step = false, seam = false;
            for (const auto& [dx, dy] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
                const int u = x + dx, v = y + dy;
                if (u < 0 || v < 0 || u >= m_width || v >= m_height) continue;
                const size_t there = size_t(v) * m_width + u;
                // Empty samples are sorted out first, because their depth is that of the water and
                // says nothing of a part.
                if (lookAt(there) == 0)
                    edge = true;
                else if (m_depths[there] < depth - stepDepth)
                    step = true;
                else if (m_looks[lookAt(there)].group != group && m_depths[there] < depth)
                    seam = true;
            }
            if (edge) stamp(x, y, outline, [&](size_t at) { return lookAt(at) == 0 && !m_samples[at].sunk; });
            // The line goes onto what lies behind, not onto the part that stands out. With m_line
            // at 1 a step needs a neighbour more than 2.2 deeper, and its line covers samples more
            // than 1.32 deeper.
            if (step)
                stamp(x, y, stepLine,
                      [&](size_t at) { return lookAt(at) != 0 && m_depths[at] < depth - stepDepth * 0.6f; });
            else if (seam)
                stamp(x, y, seamLine, [&](size_t at) {
                    return lookAt(at) != 0 && m_depths[at] < depth && m_looks[lookAt(at)].group != group;
                });
        }
    }
    for (size_t i = 0; i < lines.size(); ++i) {
        if (lines[i].weight == 0) continue;
        m_samples[i].look = lines[i].look;
        m_samples[i].color = lines[i].color;
        m_samples[i].region = {0, 0, 0, 255};
    }
}

ToonPicture Toon::Finish() {
    FindExtent();
    for (const Mesh& mesh : m_meshes) {
        const int rows = int(mesh.corners.size()) / mesh.columns;
        for (int row = 0; row + 1 < rows; ++row) {
            for (int column = 0; column + 1 < mesh.columns; ++column) {
                const Corner* upper = &mesh.corners[size_t(row) * mesh.columns + column];
                const Corner* lower = upper + mesh.columns;
                // Both triangles share the diagonal from upper[0] to lower[1], so they cover the
                // whole field between four corners.
                AddTriangle(upper[0], upper[1], lower[1], mesh.look);
                AddTriangle(upper[0], lower[1], lower[0], mesh.look);
            }
        }
    }
    Paint();
    DrawLines();

    ToonPicture picture{Image(m_pictureWidth / kSamples, m_pictureHeight / kSamples),
                        Image(m_pictureWidth / kSamples, m_pictureHeight / kSamples)};
    std::ranges::fill(picture.regions.pixels, Image::Pixel{0, 0, 0, 255});
    for (int y = 0; y < m_height; y += kSamples) {
        for (int x = 0; x < m_width; x += kSamples) {
            int count = 0, color[3] = {}, region[3] = {};
            for (int v = y; v < y + kSamples; ++v) {
                for (int u = x; u < x + kSamples; ++u) {
                    const Sample& sample = m_samples[size_t(v) * m_width + u];
                    if (sample.look == 0 || !m_looks[sample.look].counts) continue;
                    ++count;
                    color[0] += sample.color.r, color[1] += sample.color.g, color[2] += sample.color.b;
                    region[0] += sample.region.r, region[1] += sample.region.g, region[2] += sample.region.b;
                }
            }
            if (count == 0) continue;
            const auto mean = [&](const int* sum, int alpha) {
                return Image::Pixel{uint8_t(sum[0] / count), uint8_t(sum[1] / count), uint8_t(sum[2] / count),
                                    uint8_t(alpha)};
            };
            const int column = (m_left + x) / kSamples, row = (m_top + y) / kSamples;
            // Colours are averaged over the counted samples only, so empty ones don't darken the
            // rim. Alpha tells how many there were: 3 of 4 give 191. Regions stay opaque.
            picture.colors.At(column, row) = mean(color, 255 * count / (kSamples * kSamples));
            picture.regions.At(column, row) = mean(region, 255);
        }
    }
    return picture;
}
