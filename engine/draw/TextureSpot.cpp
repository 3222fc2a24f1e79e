/*
 * Gives out places on a growing list of pages that all spots share. The constructor rounds a
 * texture up to cells, takes the first free block in page order and marks its bits; the destructor
 * clears those bits and drops empty pages at the end. Empty pages in the middle stay, since spots
 * keep their page by index.
 */
#include "engine/draw/TextureSpot.h"

#include <algorithm>
#include <array>
#include <bit>
#include <vector>

namespace {

// A page is a field of 32 × 32 cells; a row is a number with a bit for each taken one.
constexpr int kCells = 32, kCellSide = TextureSpot::kPageSide / kCells;
using Page = std::array<uint32_t, kCells>;
std::vector<Page>& g_pages = *new std::vector<Page>;  // textures may end after all statics

// The shift runs in 64 bits because a full row has 32 columns, too many to shift a 32-bit number
// by. Bits(3, 2) is 3 << 3, so 24: columns 3 and 4.
constexpr uint32_t Bits(int column, int columns) {
    return static_cast<uint32_t>(((uint64_t{1} << columns) - 1) << column);
}

struct Cell {
    int column = 0, row = 0;
};

bool FindRoom(const Page& page, int columns, int rows, Cell& cell) {
    for (cell.row = 0; cell.row + rows <= kCells; ++cell.row) {
        uint32_t taken = 0;
        for (int i = 0; i < rows; ++i) taken |= page[cell.row + i];
        for (cell.column = 0; cell.column + columns <= kCells; ++cell.column)
            if (!(taken & Bits(cell.column, columns))) return true;
    }
    return false;
}

}  // namespace

TextureSpot::TextureSpot(int width, int height) {
    if (width > kPageSide || height > kPageSide) return;
    m_marginX = width + 2 <= kPageSide;
    m_marginY = height + 2 <= kPageSide;
    const auto cells = [](int texels) { return std::min((texels + kCellSide - 1) / kCellSide, kCells); };
    // A width of 62 becomes 64 with its margins and takes one cell; 63 becomes 65 and takes two.
    m_columns = cells(width + 2 * m_marginX);
    m_rows = cells(height + 2 * m_marginY);
    Cell cell;
    m_page = 0;
    const int pages = static_cast<int>(g_pages.size());
    while (m_page < pages && !FindRoom(g_pages[m_page], m_columns, m_rows, cell)) ++m_page;
    if (m_page == pages) {
        g_pages.push_back({});
        // A failed search has left the row past the last fit.
        cell = {};
    }
    for (int i = 0; i < m_rows; ++i) g_pages[m_page][cell.row + i] |= Bits(cell.column, m_columns);
    m_x = cell.column * kCellSide + m_marginX;
    m_y = cell.row * kCellSide + m_marginY;
}

TextureSpot::~TextureSpot() {
    // A texture too large for a page has no rows, so its page of -1 is never used as an index.
    for (int i = 0; i < m_rows; ++i)
        g_pages[m_page][m_y / kCellSide + i] &= ~Bits(m_x / kCellSide, m_columns);
    while (!g_pages.empty() && g_pages.back() == ::Page{}) g_pages.pop_back();
}

int TextureSpot::ArrayCount() { return (static_cast<int>(g_pages.size()) + kArrayPages - 1) / kArrayPages; }

int TextureSpot::FilledPages() {
    int cells = 0;
    for (const auto& page : g_pages)
        for (const uint32_t row : page) cells += std::popcount(row);
    return (cells + kCells * kCells - 1) / (kCells * kCells);
}
