#pragma once
// Where a texture lies in graphics memory. Most lie side by side on pages, of which a few make an array, so
// that quads with different textures go out in one call. Places are given out without a graphics context.
#include <cstdint>

class TextureSpot {
public:
    static constexpr int kPageSide = 2048;  // texels
    static constexpr int kArrayPages = 2;

    TextureSpot(int width, int height);
    ~TextureSpot();
    TextureSpot(const TextureSpot&) = delete;

    bool OnPage() const { return m_page >= 0; }  // else it is too large, and has an array of its own
    int Array() const { return m_page / kArrayPages; }
    int Page() const { return OnPage() ? m_page % kArrayPages : 0; }  // of its array
    int X() const { return m_x; }                                     // of the texture's first texel
    int Y() const { return m_y; }
    // Around it lies a margin that repeats its outermost texels, as filtering mixes neighbours; where it
    // reaches the edge of the page there is none, nor need for one.
    int MarginX() const { return m_marginX; }
    int MarginY() const { return m_marginY; }
    bool IsFilled() const { return m_isFilled; }  // the texture was brought there
    void MarkFilled() const { m_isFilled = true; }

    static int ArrayCount();   // up to the last one on which something lies
    static int FilledPages();  // how many it would be if all lay close together

private:
    int m_page = -1, m_x = 0, m_y = 0, m_marginX = 0, m_marginY = 0;
    int m_columns = 0, m_rows = 0;  // of cells that it takes
    mutable bool m_isFilled = false;
};
