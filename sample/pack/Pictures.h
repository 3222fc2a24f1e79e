#pragma once
// Draws the pictures of SVG files.
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "engine/resource/XmlText.h"
#include "sample/pack/Image.h"

// A picture on its way into an atlas; all but the pixels in units, of which each has `scale` pixels.
struct Picture {
    std::string name;
    Image image;
    Image regions;        // what part of the picture takes which dye; empty for all but figures
    int borders[4] = {};  // left, top, right, bottom: what slicing doesn't stretch
};

XmlText ReadXml(const std::filesystem::path& file);  // throws a Mistake

class Pictures {
public:
    // The folder whose Common.svg lends its definitions, and whose Style.css its colours, to all files. Other
    // files lend their pictures to those that ask for them: <svg data-parts="parts/Trees parts/Houses">.
    explicit Pictures(std::filesystem::path folder);

    // A file is one picture, named like the file; or, when it has <svg id="NAME" …> elements within, one for
    // each. `data-each="red green"` makes one for each word, with {each} for the word and {n} for its number.
    std::vector<Picture> Draw(const std::filesystem::path& file, int scale) const;
    // A file as one picture of `scale` pixels to a unit. `style` may hide parts of it.
    Image DrawWhole(const std::filesystem::path& file, double scale, const std::string& style) const;
    // Elements of SVG that a program has written; `place` is for mistakes.
    Image DrawText(const std::string& elements, int width, int height, int scale,
                   const std::string& place) const;
    // The same as Draw, with `regions`: what has the class dye-skin, dye-hair, dye-clothes or dye-eyes.
    std::vector<Picture> DrawDyed(const std::filesystem::path& file, int scale) const;
    // The colours of the classes of Style.css, as "rrggbb".
    std::map<std::string, std::string> Colors() const;

private:
    std::vector<Picture> Draw(const std::filesystem::path& file, double scale,
                              const std::string& style) const;
    std::filesystem::path m_folder;
    std::string m_definitions, m_style;
};
