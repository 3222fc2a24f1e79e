// pack [--rough] CONTENT OUT: makes the sample world's files from its sources. What is slow to make is also
// kept in the user's cache folder. pack --draw PICTURES FILE.svg OUT.png [SCALE]: draws one file to look at
// it: all its pictures, and what can be stretched once more, stretched. pack --pose CONTENT FIGURE OUT.png
// [SCALE [PICTURE…]]: the same for figures, whose atlases have FIGURE in their names.
#include <fmt/format.h>

#include <cstdlib>
#include <sstream>
#include <string_view>

#include "engine/resource/Files.h"
#include "sample/pack/Content.h"
#include "sample/pack/Figures.h"
#include "sample/pack/Pictures.h"

namespace {

constexpr const char* kHelp =
    "usage: pack [--rough] CONTENT OUT\n"
    "       pack --draw PICTURES FILE.svg OUT.png [SCALE]\n"
    "       pack --pose CONTENT FIGURE OUT.png [SCALE [PICTURE…]]\n";

// As a sliced sprite draws it, at `width` by `height` pixels.
Image Stretch(const Picture& picture, int scale, int width, int height) {
    const auto source = [](int at, int size, int from, int first, int last) {
        if (at < first) return at;
        if (at >= size - last) return from - (size - at);
        return first + (at - first) * (from - first - last) / std::max(1, size - first - last);
    };
    Image image(width, height);
    const int* b = picture.borders;
    for (int y = 0; y < height; ++y) {
        const int v = source(y, height, picture.image.height, b[1] * scale, b[3] * scale);
        for (int x = 0; x < width; ++x) {
            image.At(x, y) =
                picture.image.At(source(x, width, picture.image.width, b[0] * scale, b[2] * scale), v);
        }
    }
    return image;
}

// Lays pictures side by side on a green ground.
int Show(const std::vector<Image>& images, const std::string& out) {
    constexpr int kGap = 8, kWidth = 1400;
    constexpr Image::Pixel kPaper{0x9f, 0xc4, 0x98, 255};
    int x = kGap, y = kGap, rowHeight = 0;
    Image sheet(kWidth, 4000);
    std::ranges::fill(sheet.pixels, kPaper);
    for (const Image& image : images) {
        if (x > kGap && x + image.width > kWidth) x = kGap, y += rowHeight + kGap, rowHeight = 0;
        for (int v = 0; v < image.height && y + v < sheet.height; ++v) {
            for (int u = 0; u < image.width && x + u < kWidth; ++u) {
                const auto pixel = image.At(u, v);
                auto& below = sheet.At(x + u, y + v);
                const auto mix = [&](int over, int under) {
                    return uint8_t((over * pixel.a + under * (255 - pixel.a)) / 255);
                };
                below = {mix(pixel.r, below.r), mix(pixel.g, below.g), mix(pixel.b, below.b), 255};
            }
        }
        x += image.width + kGap;
        rowHeight = std::max(rowHeight, image.height);
    }
    sheet.height = std::min(sheet.height, y + rowHeight + kGap);
    sheet.pixels.resize(size_t(sheet.width) * sheet.height);
    return Files::Write(out, EncodePng(sheet)) ? 0 : 1;
}

int Draw(const std::string& folder, const std::string& file, const std::string& out, int scale) {
    const Pictures pictures(folder);
    if (file.find("maps/") != file.npos) {  // not also where one may go, which lies over all
        const Image map = pictures.DrawWhole(file, scale, "#ways { display: none }");
        return Files::Write(out, EncodePng(map)) ? 0 : 1;
    }
    std::vector<Image> images;
    for (auto& picture : pictures.Draw(file, scale)) {
        const int width = picture.image.width, height = picture.image.height;
        if (picture.borders[0] || picture.borders[1]) {
            images.push_back(Stretch(picture, scale, width * 5 / 2, height * (height > 40 * scale ? 2 : 1)));
        }
        images.push_back(std::move(picture.image));
    }
    return Show(images, out);
}

void LayOver(Image& under, const Image& over) {
    for (size_t i = 0; i < under.pixels.size(); ++i) {
        auto& to = under.pixels[i];
        const auto& from = over.pixels[i];
        const int rest = to.a * (255 - from.a) / 255, alpha = from.a + rest;
        const auto mix = [&](int a, int b) { return uint8_t(alpha ? (a * from.a + b * rest) / alpha : 0); };
        to = {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), uint8_t(alpha)};
    }
}

// All poses of the figures whose atlas has `name` in its name, or only the pictures called so. "4000+4100"
// lays one over the other, as the client does with bodies, hair and clothes.
int ShowPoses(const std::string& content, const std::string& name, const std::string& out, int scale,
              const std::vector<std::string_view>& wanted) {
    const Pictures drawings(content + "/pictures");
    const Figures figures(content + "/figures", drawings);
    std::vector<Picture> shown;
    std::istringstream layers(name);
    for (std::string layer; std::getline(layers, layer, '+');) {
        const bool isFirst = shown.empty();
        for (const auto& task : figures.Tasks()) {
            if (std::ranges::none_of(task.names,
                                     [&](const auto& each) { return each.find(layer) != each.npos; }))
                continue;
            for (auto& picture : figures.Draw(task, scale)) {
                if (!wanted.empty() && std::ranges::find(wanted, picture.name) == wanted.end()) continue;
                const auto under = std::ranges::find(shown, picture.name, &Picture::name);
                if (isFirst)
                    shown.push_back(std::move(picture));
                else if (under != shown.end())
                    LayOver(under->image, picture.image);
            }
        }
    }
    std::vector<Image> images;
    for (const auto& picture : shown) {
        images.push_back(picture.image.Cut(picture.image.Content()));
        if (std::ranges::find(images, images.back()) != images.end() - 1) images.pop_back();
    }
    return Show(images, out);
}

}  // namespace

int main(int count, char** arguments) {
    try {
        const bool rough = count == 4 && std::string_view(arguments[1]) == "--rough";
        if (count == 3 || rough) {
            const std::string content = arguments[count - 2], out = arguments[count - 1];
            return PackWorld(content, out, Files::CacheFolder() + "-pack", rough) + CheckForms(content) > 0;
        }
        if (count >= 5 && std::string_view(arguments[1]) == "--draw") {
            return Draw(arguments[2], arguments[3], arguments[4], count > 5 ? std::atoi(arguments[5]) : 1);
        }
        if (count >= 5 && std::string_view(arguments[1]) == "--pose") {
            return ShowPoses(arguments[2], arguments[3], arguments[4],
                             count > 5 ? std::atoi(arguments[5]) : 1,
                             {arguments + std::min(count, 6), arguments + count});
        }
        if (count == 2 && std::string_view(arguments[1]) == "--help") return fmt::print(kHelp), 0;
        fmt::print(stderr, kHelp);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
    }
    return 2;
}
