#pragma once
// Glyphs of a font file at a size, drawn once into shared textures.
#include <memory>
#include <string>

#include "engine/draw/Quads.h"

class Font;
using FontPtr = std::shared_ptr<Font>;

class Font {
public:
    // The font of client.json, or the system's best for traditional Chinese. Made once.
    static FontPtr Default();
    static FontPtr Load(const std::string& file, int face = 0);  // nothing, with a logged error, when it can't be read
    virtual ~Font() = default;

    struct Glyph {
        float advance = 0;      // in units of the asked size
        Rect place, picture;    // around the pen on the base line; empty for blanks
        TexturePtr texture;
    };
    virtual const Glyph& Get(char32_t character, int size, bool bold, bool italic) = 0;
    virtual float Ascent(int size) = 0;
    virtual float LineHeight(int size) = 0;
};
