/*
 * Makes PNG files in memory in two ways: SDL writes a whole picture through a short-lived folder,
 * or the file is put together part by part from a head and an end. The second way costs no memory
 * for pixels, however large the size it tells.
 */
#pragma once
// Makes pictures for tests.
#include <SDL2/SDL_image.h>
#include <zlib.h>

#include "engine/resource/Files.h"
#include "tests/engine/TestFolder.h"

// An empty one.
inline std::string MakePng(int width, int height) {
    const TestFolder folder;
    SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
    IMG_SavePNG(picture, folder.Path("p.png").c_str());
    SDL_FreeSurface(picture);
    return Files::ReadText(folder.Path("p.png")).value_or("");
}

// Highest byte first, as PNG wants it: 320 becomes 0, 0, 1, 64.
inline void AddNumber(Bytes& to, uint32_t number) {
    for (const int shift : {24, 16, 8, 0}) to.push_back(uint8_t(number >> shift));
}

inline void AddPart(Bytes& to, std::string_view kind, const Bytes& data) {
    AddNumber(to, uint32_t(data.size()));
    // The length counts the data alone, but the checksum covers the kind as well, so it starts
    // behind the length.
    const size_t start = to.size();
    to.insert(to.end(), kind.begin(), kind.end());
    to.insert(to.end(), data.begin(), data.end());
    AddNumber(to, uint32_t(crc32_z(0, &to[start], to.size() - start)));
}

// Tells its size, and has no pixels.
inline Bytes MakeHeadOfPng(uint32_t width, uint32_t height) {
    Bytes file{0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'}, head;
    AddNumber(head, width);
    AddNumber(head, height);
    head.insert(head.end(), {8, 0, 0, 0, 0});
    AddPart(file, "IHDR", head);
    AddPart(file, "IEND", {});
    return file;
}
