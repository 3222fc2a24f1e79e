#include "sample/pack/Atlases.h"

#include <fmt/format.h>
#include <zip.h>

#include <algorithm>
#include <cstring>
#include <functional>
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

// Where the pictures of an atlas lie on its sheet. All but `scale` is in units.
struct Layout {
    int scale;
    bool dyed;                  // has a map of regions
    std::vector<Box> parts;     // of each picture: what isn't empty
    std::vector<size_t> same;   // the first picture with the same pixels
    std::vector<size_t> order;  // those that get a place of their own, the highest first
    int gap = kGap;
    std::vector<Box> places;  // with the gap around them
    int width = 0, height = 0;
};

void CheckNames(const std::string& atlas, const std::vector<Picture>& pictures) {
    std::set<std::string_view> names;
    for (const Picture& picture : pictures)
        if (!names.insert(picture.name).second)
            throw Mistake(atlas, fmt::format("has two pictures called {}", picture.name));
}

// Trims the pictures, unless they can be stretched, and finds those that look alike.
void FindParts(std::vector<Picture>& pictures, Layout& layout) {
    const int scale = layout.scale;
    for (Picture& picture : pictures) {
        const bool sliced = std::ranges::any_of(picture.borders, [](int border) { return border != 0; });
        const Box part = sliced ? Box{0, 0, picture.image.width / scale, picture.image.height / scale}
                                : FindContent(picture.image, scale);
        BleedColors(picture.image, part, scale);
        const size_t i = layout.parts.size();
        const auto other = std::ranges::find_if(layout.order, [&](size_t earlier) {
            return SamePixels(picture, part, pictures[earlier], layout.parts[earlier], scale);
        });
        layout.parts.push_back(part);
        layout.same.push_back(other == layout.order.end() ? i : *other);
        if (layout.same[i] == i) layout.order.push_back(i);
    }
    std::ranges::stable_sort(layout.order, std::greater(), [&](size_t i) { return layout.parts[i].height; });
}

// Sheets as wide as a page, or half as wide, leave little of it unused.
int ChooseWidth(const Layout& layout) {
    int64_t area = 0;
    int widest = 0;
    for (const size_t i : layout.order) {
        area += int64_t(layout.places[i].width) * layout.places[i].height;
        widest = std::max(widest, layout.places[i].width);
    }
    if (layout.order.size() < 2) return widest;
    const int square = int(std::ceil(std::sqrt(double(area) * 1.05)));
    const int page = kPage / layout.scale, halfPage = page / 2 - 2;  // less the margins that it gets there
    const bool fits = area * (layout.dyed ? 5 : 4) / 4 < int64_t(page) * page * 9 / 10;
    return std::max(widest, !fits || square < page / 4 ? square : square < halfPage ? halfPage : page);
}

void PlaceParts(Layout& layout) {
    for (const Box& part : layout.parts)
        layout.places.push_back({0, 0, part.width + 2 * layout.gap, part.height + 2 * layout.gap});
    layout.width = ChooseWidth(layout);
    Sheet sheet(layout.width);
    for (const size_t i : layout.order) sheet.Place(layout.places[i]);
    layout.height = sheet.Height();
}

Image DrawSheet(const std::vector<Picture>& pictures, const Layout& layout) {
    // The map of regions is halved in width once, and in height twice.
    const auto roundUp = [&](int units, int step) {
        const int pixels = units * layout.scale;
        return layout.dyed ? (pixels + step - 1) / step * step : pixels;
    };
    Image image(roundUp(layout.width, 2), roundUp(layout.height, 4));
    Image regions = layout.dyed ? image : Image();
    for (const size_t i : layout.order) {
        const auto copy = [&](const Image& from, Image& to) {
            Copy(from, layout.parts[i], layout.gap, to, layout.places[i].x + layout.gap,
                 layout.places[i].y + layout.gap, layout.scale);
        };
        copy(pictures[i].image, image);
        if (!pictures[i].regions.pixels.empty()) copy(pictures[i].regions, regions);
    }
    if (layout.dyed) AppendRegions(image, regions);
    return image;
}

std::string ListPictures(const std::string& name, const std::vector<Picture>& pictures, const Layout& layout,
                         const std::string& shader) {
    const auto four = [](const char* attribute, const int(&n)[4]) {
        return n[0] || n[1] || n[2] || n[3]
                   ? fmt::format(" {}=\"{},{},{},{}\"", attribute, n[0], n[1], n[2], n[3])
                   : std::string();
    };
    const int scale = layout.scale;
    std::string xml = fmt::format("<atlas picture=\"{}.png\"{}{}>\n", Escape(name),
                                  scale == 1 ? "" : fmt::format(" scale=\"{}\"", scale),
                                  shader.empty() ? "" : fmt::format(" shader=\"{}\"", shader));
    for (size_t i = 0; i < pictures.size(); ++i) {
        const Picture& picture = pictures[i];
        const Box& part = layout.parts[i];
        const Box& place = layout.places[layout.same[i]];
        const int margins[4] = {part.x, part.y, picture.image.width / scale - part.x - part.width,
                                picture.image.height / scale - part.y - part.height};
        xml += fmt::format("  <picture name=\"{}\" at=\"{},{}\" size=\"{},{}\"{}{}/>\n", Escape(picture.name),
                           place.x + layout.gap, place.y + layout.gap, part.width, part.height,
                           four("margins", margins), four("borders", picture.borders));
    }
    return xml + "</atlas>\n";
}

}  // namespace

Packer::Output MakeAtlas(const std::string& name, std::vector<Picture> pictures, int scale,
                         const std::string& shader) {
    CheckNames(name, pictures);
    const bool dyed =
        std::ranges::any_of(pictures, [](const Picture& picture) { return !picture.regions.pixels.empty(); });
    Layout layout{scale, dyed};
    FindParts(pictures, layout);
    // A picture that is alone and untrimmed has no neighbour
    // to keep clear of; a piece of ground then fills a page.
    if (pictures.size() == 1 && layout.parts[0].width * scale == pictures[0].image.width &&
        layout.parts[0].height * scale == pictures[0].image.height)
        layout.gap = 0;
    PlaceParts(layout);
    const std::string xml = ListPictures(name, pictures, layout, dyed ? "Custom/Figure" : shader);
    return {{name + ".png", EncodePng(DrawSheet(pictures, layout))},
            {name + ".xml", Packer::Bytes(xml.begin(), xml.end())}};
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
