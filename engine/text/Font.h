#pragma once
// Glyphs of a font, drawn once into a shared texture for the pixels that they get on the screen.
// Measures are those of the design, so that a text stands alike in every window.
// What the font lacks comes from others of the system.
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/draw/Quads.h"

class ValueSource;
class Font;
using FontPtr = std::shared_ptr<Font>;

class Font {
public:
    // The font of client.json, or the system's best for simplified Chinese, which has traditional characters,
    // too. Made once; never empty.
    static FontPtr Default();
    static FontPtr Load(const std::string& file,
                        int face = 0);                // nothing, with a logged error, when it can't be read
    static FontPtr Named(const std::string& family);  // the nearest that the system has
    // For what prints by itself: the file of that one and the face in it.
    static std::pair<std::string, int> FileOf(const std::string& family);
    virtual ~Font() = default;

    virtual const std::string& Family() const = 0;
    // Of the size 1: how far a character moves the pen, and how far the base line lies below the upper edge
    // of a line, which is as high as the size.
    virtual float Advance(char32_t character, bool bold) = 0;
    virtual float Ascent() const = 0;
    static constexpr float kLineDistance = 1.2f;  // from one line to the next

    struct Look {
        float size = 20;  // all in pixels
        bool bold = false, italic = false;
        float outline = 0;  // how much fatter it is on all sides
        int quarters = 0;   // of a pixel by which it lies to the right: 0 to 3
    };
    struct Glyph {
        Rect place;          // in pixels around the pen on the base line
        Rect picture;        // in the texture
        TexturePtr texture;  // none for blanks
    };
    virtual const Glyph& Get(char32_t character, const Look& look) = 0;  // good until the next call
    // No character, but a white area to draw lines and boxes from.
    static constexpr char32_t kSolid = 0x110000;
};

// Templates write a font by its family: "Noto Sans CJK SC".
void ReadValueOf(std::string_view text, const ValueSource& source, const std::function<void(FontPtr)>& set);
std::string WriteValueOf(const FontPtr& font);
