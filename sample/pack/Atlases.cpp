#include "sample/pack/Atlases.h"

#include <fmt/format.h>
#include <zip.h>

#include <algorithm>
#include <cstring>
#include <mutex>
#include <numeric>
#include <set>

namespace {

using Box = Image::Area;

constexpr int kPage = 2048;  // texels a side: what fits is drawn quickest
constexpr int kGap = 1;      // units around each picture that repeat its edge

// What is not clear, in whole units.
Box FindContent(const Image& image, int scale) {
    const Box area = image.Content();
    if (area.width == 0) return {0, 0, 1, 1};  // an empty picture keeps one unit
    const int x = area.x / scale, y = area.y / scale;
    return {x, y, (area.x + area.width - 1) / scale + 1 - x, (area.y + area.height - 1) / scale + 1 - y};
}

// Places boxes with the skyline method: each goes where
// its top lies highest. The boxes come sorted by height.
class Sheet {
public:
    explicit Sheet(int width) : m_skyline(width, 0) {}

    void Place(Box& box) {
        const int width = int(m_skyline.size());
        int best = -1, bestTop = 0;
        for (int x = 0; x + box.width <= width; ++x) {
            if (best >= 0 && m_skyline[x] >= bestTop) continue;
            const int top = *std::max_element(m_skyline.begin() + x, m_skyline.begin() + x + box.width);
            if (best < 0 || top < bestTop) best = x, bestTop = top;
        }
        box.x = best, box.y = bestTop;
        std::fill_n(m_skyline.begin() + best, box.width, bestTop + box.height);
        m_height = std::max(m_height, bestTop + box.height);
    }
    int Height() const { return m_height; }

private:
    std::vector<int> m_skyline;
    int m_height = 0;
};

// Gives empty pixels the colour of their neighbours, so that scaled pictures get no dark rim.
void BleedColors(Image& image, const Box& part, int scale) {
    const Image source = image;
    const int right = std::min(image.width, (part.x + part.width + kGap) * scale);
    const int bottom = std::min(image.height, (part.y + part.height + kGap) * scale);
    for (int y = std::max(0, (part.y - kGap) * scale); y < bottom; ++y) {
        for (int x = std::max(0, (part.x - kGap) * scale); x < right; ++x) {
            if (source.At(x, y).a != 0) continue;
            int r = 0, g = 0, b = 0, count = 0;
            for (int v = std::max(0, y - 1); v <= std::min(image.height - 1, y + 1); ++v) {
                for (int u = std::max(0, x - 1); u <= std::min(image.width - 1, x + 1); ++u) {
                    const auto& pixel = source.At(u, v);
                    if (pixel.a != 0) r += pixel.r, g += pixel.g, b += pixel.b, ++count;
                }
            }
            if (count) image.At(x, y) = {uint8_t(r / count), uint8_t(g / count), uint8_t(b / count), 0};
        }
    }
}

// Copies a part of a picture and a gap around it; beyond the picture its edge repeats.
void Copy(const Image& from, const Box& part, int gap, Image& to, int toX, int toY, int scale) {
    for (int y = -gap * scale; y < (part.height + gap) * scale; ++y) {
        for (int x = -gap * scale; x < (part.width + gap) * scale; ++x) {
            to.At(toX * scale + x, toY * scale + y) =
                from.At(std::clamp(part.x * scale + x, 0, from.width - 1),
                        std::clamp(part.y * scale + y, 0, from.height - 1));
        }
    }
}

// Adds the map of regions below a sheet: half as fine, its upper half beside its lower one.
void AppendRegions(Image& sheet, const Image& regions) {
    const int top = sheet.height, rows = top / 4;
    sheet.height += rows;
    sheet.pixels.resize(size_t(sheet.width) * sheet.height);
    for (int y = 0; y < 2 * rows; ++y) {
        for (int x = 0; x < sheet.width / 2; ++x) {
            int r = 0, g = 0, b = 0, a = 0;
            for (int i = 0; i < 4; ++i) {
                const auto& pixel = regions.At(2 * x + i % 2, 2 * y + i / 2);
                r += pixel.r * pixel.a, g += pixel.g * pixel.a, b += pixel.b * pixel.a, a += pixel.a;
            }
            if (a)
                sheet.At(x + y / rows * sheet.width / 2, top + y % rows) = {uint8_t(r / a), uint8_t(g / a),
                                                                            uint8_t(b / a), uint8_t(a / 4)};
        }
    }
}

bool SamePixels(const Picture& a, const Box& boxA, const Picture& b, const Box& boxB, int scale) {
    if (boxA.width != boxB.width || boxA.height != boxB.height) return false;
    const auto same = [&](const Image& p, const Image& q) {
        if (p.pixels.empty() || q.pixels.empty()) return p.pixels.empty() == q.pixels.empty();
        for (int y = 0; y < boxA.height * scale; ++y) {
            if (std::memcmp(&p.At(boxA.x * scale, boxA.y * scale + y),
                            &q.At(boxB.x * scale, boxB.y * scale + y),
                            sizeof(Image::Pixel) * boxA.width * scale) != 0)
                return false;
        }
        return true;
    };
    return same(a.image, b.image) && same(a.regions, b.regions);
}

std::string Escape(const std::string& text) {
    std::string escaped;
    for (const char c : text) {
        if (c == '&')
            escaped += "&amp;";
        else if (c == '<')
            escaped += "&lt;";
        else if (c == '"')
            escaped += "&quot;";
        else
            escaped += c;
    }
    return escaped;
}

}  // namespace

Packer::Output MakeAtlas(const std::string& name, std::vector<Picture> pictures, int scale,
                         const std::string& shader) {
    const size_t count = pictures.size();
    std::set<std::string_view> names;
    for (const Picture& picture : pictures)
        if (!names.insert(picture.name).second)
            throw Mistake(name, fmt::format("has two pictures called {}", picture.name));
    std::vector<Box> parts(count);    // of each picture
    std::vector<size_t> same(count);  // the first picture with the same pixels
    std::vector<size_t> order;        // what gets a place of its own
    for (size_t i = 0; i < count; ++i) {
        const bool sliced = std::ranges::any_of(pictures[i].borders, [](int border) { return border != 0; });
        parts[i] = sliced ? Box{0, 0, pictures[i].image.width / scale, pictures[i].image.height / scale}
                          : FindContent(pictures[i].image, scale);
        BleedColors(pictures[i].image, parts[i], scale);
        same[i] = i;
        for (const size_t other : order) {
            if (SamePixels(pictures[i], parts[i], pictures[other], parts[other], scale)) {
                same[i] = other;
                break;
            }
        }
        if (same[i] == i) order.push_back(i);
    }
    std::ranges::stable_sort(order, [&](size_t a, size_t b) { return parts[a].height > parts[b].height; });

    // A picture that is alone and untrimmed has no neighbour
    // to keep clear of; a piece of ground then fills a page.
    const bool alone = count == 1 && parts[0].width * scale == pictures[0].image.width &&
                       parts[0].height * scale == pictures[0].image.height;
    const int gap = alone ? 0 : kGap;
    std::vector<Box> places(count);
    int64_t area = 0;
    int width = 0;
    for (const size_t i : order) {
        places[i] = {0, 0, parts[i].width + 2 * gap, parts[i].height + 2 * gap};
        area += int64_t(places[i].width) * places[i].height;
        width = std::max(width, places[i].width);
    }
    const bool dyed =
        std::ranges::any_of(pictures, [](const Picture& picture) { return !picture.regions.pixels.empty(); });
    if (order.size() > 1) {
        // Sheets as wide as a page, or half as wide, leave little of it unused.
        const int square = int(std::ceil(std::sqrt(double(area) * 1.05)));
        const int page = kPage / scale, halfPage = page / 2 - 2;  // less the margins that it gets there
        const bool fits = area * (dyed ? 5 : 4) / 4 < int64_t(page) * page * 9 / 10;
        width = std::max(width, !fits || square < page / 4 ? square : square < halfPage ? halfPage : page);
    }
    Sheet sheet(width);
    for (const size_t i : order) sheet.Place(places[i]);

    // The map of regions is halved in width once, and in height twice.
    const auto roundUp = [&](int units, int step) {
        return dyed ? (units * scale + step - 1) / step * step : units * scale;
    };
    Image image(roundUp(width, 2), roundUp(sheet.Height(), 4));
    Image regions = dyed ? image : Image();
    for (const size_t i : order) {
        const int x = places[i].x + gap, y = places[i].y + gap;
        Copy(pictures[i].image, parts[i], gap, image, x, y, scale);
        if (!pictures[i].regions.pixels.empty())
            Copy(pictures[i].regions, parts[i], gap, regions, x, y, scale);
    }
    if (dyed) AppendRegions(image, regions);

    const std::string painter = dyed ? "Custom/Figure" : shader;
    std::string xml = fmt::format("<atlas picture=\"{}.png\"{}{}>\n", Escape(name),
                                  scale == 1 ? "" : fmt::format(" scale=\"{}\"", scale),
                                  painter.empty() ? "" : fmt::format(" shader=\"{}\"", painter));
    for (size_t i = 0; i < count; ++i) {
        const Picture& picture = pictures[i];
        const Box& part = parts[i];
        const Box& place = places[same[i]];
        const int margins[4] = {part.x, part.y, picture.image.width / scale - part.x - part.width,
                                picture.image.height / scale - part.y - part.height};
        const auto four = [](const char* attribute, const int(&n)[4]) {
            return n[0] || n[1] || n[2] || n[3]
                       ? fmt::format(" {}=\"{},{},{},{}\"", attribute, n[0], n[1], n[2], n[3])
                       : std::string();
        };
        xml += fmt::format("  <picture name=\"{}\" at=\"{},{}\" size=\"{},{}\"{}{}/>\n", Escape(picture.name),
                           place.x + gap, place.y + gap, part.width, part.height, four("margins", margins),
                           four("borders", picture.borders));
    }
    xml += "</atlas>\n";
    return {{name + ".png", EncodePng(image)}, {name + ".xml", Packer::Bytes(xml.begin(), xml.end())}};
}

// The library sets itself up when it is first called;
// a second thread would get an archive that can't be written.
static zip_t* OpenNew(zip_source_t* source, zip_error_t* error) {
    static std::mutex lock;
    const std::lock_guard guard(lock);
    return zip_open_from_source(source, ZIP_TRUNCATE, error);
}

Packer::Bytes MakeBundle(const Packer::Output& files) {
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* source = zip_source_buffer_create(nullptr, 0, 0, &error);
    zip_t* zip = source ? OpenNew(source, &error) : nullptr;
    if (!zip) throw std::runtime_error(zip_error_strerror(&error));
    zip_source_keep(source);  // outlives the archive, to be read
    for (const auto& [name, bytes] : files) {
        const auto index = zip_file_add(
            zip, name.c_str(), zip_source_buffer(zip, bytes.data(), bytes.size(), 0), ZIP_FL_ENC_UTF_8);
        if (index < 0) throw std::runtime_error(zip_strerror(zip));
        if (name.ends_with(".png") || name.ends_with(".ogg"))
            zip_set_file_compression(zip, index, ZIP_CM_STORE, 0);
        zip_file_set_dostime(zip, index, 0, 0x21, 0);  // the first day that a zip can name
    }
    if (zip_close(zip) != 0) throw std::runtime_error(zip_strerror(zip));

    zip_source_open(source);
    zip_source_seek(source, 0, SEEK_END);
    Packer::Bytes bytes(zip_source_tell(source));
    zip_source_seek(source, 0, SEEK_SET);
    zip_source_read(source, bytes.data(), bytes.size());
    zip_source_close(source);
    zip_source_free(source);
    return bytes;
}
