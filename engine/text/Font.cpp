/*
 * Finds fonts through Fontconfig, opens them with FreeType and draws their letters as white
 * pictures into shared textures. Get first looks among the glyphs that the font has made; failing
 * that, Seek chooses a face with the character, Make renders it and the Sheet gives the picture a
 * place. Fonts hold those textures weakly, so a glyph may be lost and made again, and the Sheet's
 * generation tells which glyphs are outdated. Faces, named fonts and the Sheet are shared by the
 * whole process without a lock, so calls must not overlap.
 */
#include "engine/text/Font.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H

#include <deque>
#include <map>
#include <span>
#include <unordered_map>
#include <utility>

#include "engine/core/Allowance.h"
#include "engine/core/Log.h"
#include "engine/core/Value.h"
#include "engine/draw/Panel.h"
#include "engine/draw/WhiteTexture.h"
#include "engine/resource/Config.h"

namespace {

constexpr uint64_t kLargestPicture = 200 * 64;  // in 64ths of a pixel; larger glyphs are stretched

// FreeType, the opened faces and the shared texture live
// as long as the process, since texts may be drawn to its end.
FT_Library Library() {
    // When FreeType fails, the exception leaves the static unset, so the next call tries again.
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made) != 0) throw std::runtime_error("FreeType doesn't start");
        return made;
    }();
    return library;
}

// A failure is remembered as a null face, so a bad file is tried and reported once. Fonts share a
// face when they name the same file and index.
FT_Face OpenFace(const std::string& file, int index) {
    static auto& faces = *new std::map<std::pair<std::string, int>, FT_Face>;
    const auto [entry, isNew] = faces.try_emplace({file, index}, nullptr);
    if (isNew && (FT_New_Face(Library(), file.c_str(), index, &entry->second) != 0 ||
                  !FT_IS_SCALABLE(entry->second))) {
        Log::Error(file, "face {} can't be used as a font", index);
        entry->second = nullptr;
    }
    return entry->second;
}

struct FontFile {
    std::string file, family;
    int face = 0, weight = 0;
};

// The strings belong to the pattern and are copied, so the result outlives it. What the pattern
// lacks keeps its default; an empty file name means that there is no font.
FontFile Describe(FcPattern* pattern) {
    FontFile found;
    FcChar8* text = nullptr;
    if (FcPatternGetString(pattern, FC_FILE, 0, &text) == FcResultMatch)
        found.file = reinterpret_cast<char*>(text);
    if (FcPatternGetString(pattern, FC_FAMILY, 0, &text) == FcResultMatch)
        found.family = reinterpret_cast<char*>(text);
    FcPatternGetInteger(pattern, FC_INDEX, 0, &found.face);
    FcPatternGetInteger(pattern, FC_WEIGHT, 0, &found.weight);
    return found;
}

using Pattern = std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)>;

Pattern Wanted(const std::string& family, int weight) {
    Pattern pattern(FcPatternCreate(), &FcPatternDestroy);
    FcPatternAddString(pattern.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(family.c_str()));
    FcPatternAddString(pattern.get(), FC_LANG, reinterpret_cast<const FcChar8*>("zh-cn"));
    FcPatternAddInteger(pattern.get(), FC_WEIGHT, weight);
    FcPatternAddBool(pattern.get(), FC_SCALABLE, FcTrue);
    FcPatternAddBool(pattern.get(), FC_VARIABLE, FcFalse);
    // Fontconfig wants both substitutions before a match: the first applies the rules of its
    // configuration, the second fills in what is still unset.
    FcConfigSubstitute(nullptr, pattern.get(), FcMatchPattern);
    FcDefaultSubstitute(pattern.get());
    return pattern;
}

// The nearest font that the system has; without a file when it has none at all.
FontFile Match(const std::string& family, int weight) {
    // Fontconfig also answers with another family when it lacks the wanted one, so a caller that
    // needs this very family has to compare, as BoldFace does.
    const Pattern wanted = Wanted(family, weight);
    FcResult result;
    const Pattern found(FcFontMatch(nullptr, wanted.get(), &result), &FcPatternDestroy);
    return found ? Describe(found.get()) : FontFile{};
}

// A font of the system that has the character.
FT_Face Substitute(char32_t character) {
    // Sorted once, by nearness to a regular sans-serif. FcTrue leaves out fonts that add no
    // characters to those before them, which shortens the search below.
    static FcFontSet* const fonts = [] {
        FcResult result;
        return FcFontSort(nullptr, Wanted("sans-serif", FC_WEIGHT_REGULAR).get(), FcTrue, nullptr, &result);
    }();
    for (int i = 0; fonts && i < fonts->nfont; ++i) {
        FcCharSet* characters = nullptr;
        FcBool scalable = FcFalse;
        FcPatternGetBool(fonts->fonts[i], FC_SCALABLE, 0, &scalable);
        if (!scalable || FcPatternGetCharSet(fonts->fonts[i], FC_CHARSET, 0, &characters) != FcResultMatch ||
            !FcCharSetHasChar(characters, character))
            continue;
        const FontFile found = Describe(fonts->fonts[i]);
        const FT_Face face = OpenFace(found.file, found.face);
        // The character set of the pattern spares opening fonts in vain, but what counts for
        // drawing is that the opened face maps the character to a glyph.
        if (face && FT_Get_Char_Index(face, character)) return face;
    }
    return nullptr;
}

// Once, since without a Chinese font that is nearly every text.
void TellMissing(char32_t character) {
    static bool isTold = false;
    // Tested before the flag is set, so that a missing symbol of another kind doesn't use up the
    // one message.
    const bool isChinese = character >= 0x4E00 && character < 0xA000;
    if (isChinese && !std::exchange(isTold, true))
        Log::Error("Font", "the system has none for Chinese: install one, such as Noto Sans CJK");
}

// Characters that take no room, whatever the font says of them.
bool IsInvisible(char32_t c) {
    // The tab is among these, too, so Seek must treat it before it asks here.
    return c < 0x20 || (c >= 0x7F && c < 0xA0) || (c >= 0x200B && c <= 0x200F) ||
           (c >= 0x2028 && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F) || (c >= 0xFE00 && c <= 0xFE0F) ||
           c == 0xFEFF;
}

// The textures into which the glyphs are put side by side. When one is full another follows. Each lives while
// something shows a letter of it, so after hours every name in sight would keep that of its time. Therefore,
// when there are twice as many as were needed last, all glyphs are made anew, and what shows the old ones is
// drawn again.
class Sheet {
public:
    static Sheet& The() {
        static Sheet& sheet = *new Sheet;
        return sheet;
    }

    // Puts a picture there and tells where it lies.
    Rect Add(int width, int height, std::span<const Texture::Pixel> pixels) {
        // When neither the current row nor a new one below has room, a fresh texture begins and
        // the place is sought again there.
        if (!texture || !MakeRoom(width, height)) {
            Begin();
            MakeRoom(width, height);
        }
        texture->Write(m_x, m_y, width, height, pixels);
        constexpr float side = kSide;
        // In shares of the texture, whose rows run downward, so the bottom has the larger value. A
        // picture of 10 by 12 at (1, 1) gets left 1/1022, bottom 13/1022, right 11/1022 and top
        // 1/1022; the next one starts at x = 12, with a free column between them.
        const Rect place{m_x / side, (m_y + height) / side, (m_x + width) / side, m_y / side};
        m_x += width + 1;
        m_rowHeight = std::max(m_rowHeight, height);
        return place;
    }

    // A small text may ask for gigabytes of large letters.
    bool IsFull() {
        if (Count() < kMost) return false;
        // Textures that are merely kept for later may go now. If that frees any, there is room
        // again.
        m_kept.clear();
        return Count() >= kMost;
    }

    // Clear, and always old: what shows it for want of room asks again.
    const TexturePtr missing = Texture::Create(1, 1);
    TexturePtr texture;  // the last one
    int generation = 1;  // of glyphs

private:
    static constexpr int kSide = 1022;   // a quarter of a page of graphics memory, with the margins
    static constexpr size_t kKept = 4;   // while nothing shows them, since texts come and go
    static constexpr size_t kFew = 8;    // that aren't worth a change
    static constexpr size_t kMost = 64;  // of 4 MB each

    Sheet() {
        Panel::RenewWhatShows([](const Texture& texture) {
            // Compares addresses only. Textures of the present generation are in m_new and don't
            // count as old.
            const auto is = [&](const TexturePtr& old) { return old.get() == &texture; };
            return is(The().missing) ||
                   std::ranges::any_of(The().m_old, [&](const auto& old) { return is(old.lock()); });
        });
    }

    size_t Count() {
        for (auto* made : {&m_old, &m_new})
            std::erase_if(*made, [](const auto& one) { return one.expired(); });
        const size_t count = m_old.size() + m_new.size();
        // The smallest count since the last renewal is the best guess of how many are really
        // needed.
        m_needed = std::min(m_needed, count);
        return count;
    }

    bool MakeRoom(int width, int height) {
        // Not even the last column is used. At x = 1000 a picture 22 wide would end at 1022, so it
        // goes to the next row, below the tallest picture of this one.
        if (m_x + width >= kSide) {
            m_x = 1;
            m_y += m_rowHeight + 1;
            m_rowHeight = 0;
        }
        return m_y + height < kSide;
    }

    void Begin() {
        // With 6 needed the renewal comes at 12 textures. Below 5 needed it waits for 8, and from
        // 24 on it comes at 48, before IsFull would refuse at 64.
        if (const size_t count = Count(); count >= std::clamp(2 * m_needed, kFew, kMost * 3 / 4)) {
            ++generation;
            // The old ones stay listed, since they still take memory and must be recognized by
            // what shows them.
            m_old.insert(m_old.end(), m_new.begin(), m_new.end());
            m_new.clear();
            m_kept.clear();
            m_needed = count;  // at most: it falls while they go
        }
        texture = WhiteTexture::Make(kSide, kSide);
        m_new.push_back(texture);
        m_kept.push_back(texture);
        if (m_kept.size() > kKept) m_kept.pop_front();
        m_x = m_y = 1;
        m_rowHeight = 0;
    }

    int m_x = 1, m_y = 1, m_rowHeight = 0;
    std::vector<std::weak_ptr<Texture>> m_old, m_new;
    std::deque<TexturePtr> m_kept;
    size_t m_needed = 0;
};

class SystemFont final : public Font {
public:
    SystemFont(FT_Face face, std::string family) : m_face(face), m_family(std::move(family)) {
        if (!m_face) return;
        const auto* table = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(m_face, FT_SFNT_OS2));
        // The descender is negative below the base line, hence the minus. With 880 and -120 the
        // ascent becomes 880 / 1000 = 0.88. Useless measures, which might also divide by zero,
        // leave the default.
        const float above = table ? table->sTypoAscender : m_face->ascender;
        const float below = table ? -table->sTypoDescender : -m_face->descender;
        if (above > 0 && below >= 0) m_ascent = above / (above + below);
    }

    const std::string& Family() const override { return m_family; }
    float Ascent() const override { return m_ascent; }
    float Advance(char32_t character, bool bold) override { return Find(character, bold).advance; }

    const Glyph& Get(char32_t character, const Look& look) override {
        const auto size = static_cast<uint64_t>(std::clamp(look.size, 1.0f, 4000.0f) * 64);
        const auto outline = static_cast<uint64_t>(std::clamp(look.outline, 0.0f, 15.0f) * 64);
        // The limits above make the parts fit side by side: a character takes 21 bits, kSolid
        // included, the size at most 256000 and so 18 bits, the outline at most 960 and so 10.
        // Raising a limit may need other shifts.
        const uint64_t key = character | uint64_t(look.bold) << 21 | uint64_t(look.italic) << 22 |
                             size << 23 | outline << 41 | uint64_t(look.quarters & 3) << 51;
        Sheet& sheet = Sheet::The();
        // One for all fonts, so a call on another font overwrites it as well.
        static Glyph given;
        given = {};
        if (const auto known = m_glyphs.find(key); known != m_glyphs.end()) {
            const auto& [place, picture, texture, generation] = known->second;
            given = {place, picture, texture.lock()};
            // Real pictures begin at x = 1 or later, so a right edge of 0 marks a blank. It has no
            // texture to lose and stays good in every generation.
            const bool isBlank = picture.right == 0;
            if (isBlank || (given.texture && generation == sheet.generation)) return given;
        }
        if (sheet.IsFull()) {
            static bool isTold = false;
            if (!given.texture && !std::exchange(isTold, true))
                Log::Error("Font", "there are too many different letters");
            // Nothing is stored here, so the next call for this letter tries again.
            if (!given.texture) given = {{}, {}, sheet.missing};
            return given;  // rather an old one than none
        }
        given = character == kSolid ? MakeSolid() : Make(Find(character, look.bold), look, size, outline);
        // Must follow Make, which may have begun a new generation. Blanks hold no texture and are
        // cleared away, too; they are cheap to make again.
        if (std::exchange(m_generation, sheet.generation) != sheet.generation)
            std::erase_if(m_glyphs, [](const auto& entry) { return entry.second.texture.expired(); });
        m_glyphs[key] = {given.place, given.picture, given.texture, sheet.generation};
        return given;
    }

private:
    struct Source {
        // The glyph is an index into this very face and means nothing in another.
        FT_Face face = nullptr;
        FT_UInt glyph = 0;
        float advance = 0;
        bool fatten = false;  // for want of a bold face
    };

    const Source& Find(char32_t character, bool bold) {
        const uint32_t key = character << 1 | (bold ? 1 : 0);
        const auto known = m_sources.find(key);
        // The result is kept even when no font has the character, so each is sought once per
        // weight. References into the map stay good when it grows.
        return known != m_sources.end() ? known->second : m_sources[key] = Seek(character, bold);
    }

    Source Seek(char32_t character, bool bold) {
        if (character == '\t') {
            Source space = Seek(' ', bold);
            space.advance *= 4;
            return space;
        }
        if (IsInvisible(character)) return {};
        // Begins with the font's own face, to be fattened if bold is wanted. A true bold face that
        // has the character takes its place. A substitute from the system keeps the fattening,
        // since it is sought among regular fonts.
        Source source{m_face, 0, 0, bold};
        if (bold && BoldFace() && FT_Get_Char_Index(BoldFace(), character))
            source = {BoldFace(), 0, 0, false};
        if (!source.face || !FT_Get_Char_Index(source.face, character)) {
            if (const FT_Face other = Substitute(character))
                source.face = other;
            else
                TellMissing(character);
        }
        // Without any face a character still takes half its size in width, so that a layout stays
        // possible.
        if (!source.face) return {nullptr, 0, 0.5f, false};
        source.glyph = FT_Get_Char_Index(source.face, character);  // 0 is the font's mark for a missing one
        FT_Fixed advance = 0;
        FT_Get_Advance(source.face, source.glyph, FT_LOAD_NO_SCALE, &advance);
        // Unscaled advances are in units of the font: 500 of 1000 per em become 0.5. The limits
        // keep a broken font from moving the pen backward or far away.
        source.advance = std::clamp(float(advance) / source.face->units_per_EM, 0.0f, 4.0f);
        return source;
    }

    FT_Face BoldFace() {
        if (!std::exchange(m_soughtBold, true)) {
            const FontFile found = Match(m_family, FC_WEIGHT_BOLD);
            // The nearest match may be another family or a regular weight. Then there is no bold
            // face, and letters are fattened instead. The search isn't repeated either way.
            if (found.family == m_family && found.weight >= FC_WEIGHT_DEMIBOLD)
                m_boldFace = OpenFace(found.file, found.face);
        }
        return m_boldFace;
    }

    // Sizes are in 64ths of a pixel.
    static Glyph Make(const Source& source, const Look& look, uint64_t size, uint64_t outline) {
        // A letter of 400 pixels is drawn at 200 and stretch is 2. Whatever is measured on the
        // picture is multiplied by it at the end, and the outline divided by it beforehand.
        const uint64_t drawn = std::min(size, kLargestPicture);
        const float stretch = float(size) / drawn;
        // The size is set each time because a face is shared by all sizes. At 72 dots per inch a
        // point is a pixel.
        if (!source.face || FT_Set_Char_Size(source.face, FT_F26Dot6(drawn), 0, 72, 72) != 0 ||
            FT_Load_Glyph(source.face, source.glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0)
            return {};
        const FT_GlyphSlot slot = source.face->glyph;
        // A space has no points. It returns as a blank, which Get remembers like a picture.
        if (slot->format != FT_GLYPH_FORMAT_OUTLINE || slot->outline.n_points == 0) return {};
        if (source.fatten) {
            // A 24th of the size: 2 pixels at 48. FreeType lets the outline grow to the right and
            // upward, so half of it is taken back to keep the letter centred.
            const FT_Pos fatter = FT_Pos(drawn) / 24;
            FT_Outline_Embolden(&slot->outline, fatter);
            FT_Outline_Translate(&slot->outline, -fatter / 2, -fatter / 2);
        }
        if (look.italic) {
            // In 16.16 fixed point 0x3800 is about 0.22: a point 100 above the base line moves 22
            // to the right, and the base line itself stays.
            const FT_Matrix lean{0x10000, 0x3800, 0, 0x10000};
            FT_Outline_Transform(&slot->outline, &lean);
        }

        // 16 of 64 parts are a quarter of a pixel. This has to happen before the outline is turned
        // into pixels.
        FT_Outline_Translate(&slot->outline, look.quarters * 16, 0);

        FT_Glyph shape = nullptr;
        if (FT_Get_Glyph(slot, &shape) != 0) return {};
        FT_Stroker stroker = nullptr;
        if (outline > 0 && FT_Stroker_New(Library(), &stroker) == 0) {
            FT_Stroker_Set(stroker, FT_Fixed(outline / stretch), FT_STROKER_LINECAP_ROUND,
                           FT_STROKER_LINEJOIN_ROUND, 0);
            // Keeps the outer border alone, which gives a fatter letter to lie behind the normal
            // one. The former shape is freed and replaced.
            FT_Glyph_StrokeBorder(&shape, stroker, false, true);
            FT_Stroker_Done(stroker);
        }
        Glyph glyph;
        // On success the bitmap replaces the shape and frees it; on failure the shape remains.
        // Either way one glyph is left to release below.
        if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
            const auto* made = reinterpret_cast<const FT_BitmapGlyphRec_*>(shape);
            const FT_Bitmap& bitmap = made->bitmap;
            const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
            std::vector<Texture::Pixel> pixels;
            pixels.reserve(size_t(width) * height);
            // The coverage goes into alpha and the colour stays white, so that a quad can tint it.
            // A row of the bitmap may be longer than its width, hence the pitch.
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x)
                    pixels.push_back({255, 255, 255, bitmap.buffer[y * bitmap.pitch + x]});
            if (!pixels.empty()) {
                // Add may begin a new texture, so the texture is asked for afterwards.
                glyph.picture = Sheet::The().Add(width, height, pixels);
                glyph.texture = Sheet::The().texture;
                glyph.place = {made->left * stretch, (made->top - height) * stretch,
                               (made->left + width) * stretch, made->top * stretch};
            }
        }
        FT_Done_Glyph(shape);
        return glyph;
    }

    static Glyph MakeSolid() {
        const std::vector<Texture::Pixel> pixels(16, {255, 255, 255, 255});
        const Rect all = Sheet::The().Add(4, 4, pixels);
        // The picture shrinks to a point amid 16 white pixels, so that an area of any size finds
        // nothing but white, even with filtering.
        const Vec2 middle = all.Center();
        return {{}, {middle.x, middle.y, middle.x, middle.y}, Sheet::The().texture};
    }

    const FT_Face m_face;  // none when the system has no font at all; then there is room, but nothing to see
    FT_Face m_boldFace = nullptr;
    bool m_soughtBold = false;
    const std::string m_family;
    float m_ascent = 0.8f;
    std::unordered_map<uint32_t, Source> m_sources;
    // The weak pointer lets a texture go when neither a text nor the Sheet holds it; Get notices
    // and draws the letter anew.
    struct Known {
        Rect place, picture;
        std::weak_ptr<Texture> texture;
        int generation = 0;
    };
    std::unordered_map<uint64_t, Known> m_glyphs;
    int m_generation = 0;  // in which the lost ones were last cleared away
};

}  // namespace

FontPtr Font::Default() {
    // A file that is not set or can't be opened leads to the named font, which is an object even
    // on a system without fonts.
    static auto& font = *new FontPtr([] {
        const std::string file = Config::Text("font.file");
        const FontPtr chosen = file.empty() ? nullptr : Load(file, Config::Number("font.face"));
        return chosen ? chosen : Named("Noto Sans CJK SC");
    }());
    return font;
}

// Each call makes a font with glyphs of its own, although the face is shared. Keep the result
// rather than load it again.
FontPtr Font::Load(const std::string& file, int face) {
    const FT_Face opened = OpenFace(file, face);
    return opened ? std::make_shared<SystemFont>(opened, opened->family_name ? opened->family_name : "")
                  : nullptr;
}

FontPtr Font::Named(const std::string& family) {
    static auto& fonts = *new std::map<std::string, FontPtr>;
    // Kept under the name that was asked for. Two names that lead to the same file give two fonts,
    // each with its own glyphs.
    FontPtr& font = fonts[family];
    if (!font) {
        Allowance::Spend(1 << 20);  // a search among all fonts of the system takes milliseconds
        const FontFile found = Match(family, FC_WEIGHT_REGULAR);
        if (found.file.empty()) Log::Error("Font", "the system has no font");
        font = std::make_shared<SystemFont>(found.file.empty() ? nullptr : OpenFace(found.file, found.face),
                                            found.family);
    }
    return font;
}

std::pair<std::string, int> Font::FileOf(const std::string& family) {
    // Searches anew each time. The file is empty when the system has no font.
    const FontFile found = Match(family, FC_WEIGHT_REGULAR);
    return {found.file, found.face};
}

void ReadValueOf(std::string_view text, const ValueSource&, const std::function<void(FontPtr)>& set) {
    set(text.empty() ? nullptr : Font::Named(std::string(text)));
}

// Writes the family that was found, which may differ from the one that was asked for.
std::string WriteValueOf(const FontPtr& font) { return font ? font->Family() : ""; }
