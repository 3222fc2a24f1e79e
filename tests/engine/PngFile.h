#pragma once
// Makes empty pictures for tests.
#include <SDL2/SDL_image.h>

#include "engine/resource/Files.h"
#include "tests/engine/TestFolder.h"

inline std::string MakePng(int width, int height) {
    const TestFolder folder;
    SDL_Surface* picture = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
    IMG_SavePNG(picture, folder.Path("p.png").c_str());
    SDL_FreeSurface(picture);
    return Files::ReadText(folder.Path("p.png")).value_or("");
}
