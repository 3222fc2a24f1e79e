/*
 * Keeps the window's size in pixels and works out the design size from it at each call, so the two
 * can't disagree. What is said about whole pictures is held against World's clock and frame
 * number, and so runs out by itself.
 */
#include "engine/draw/Screen.h"

#include "engine/core/World.h"
#include "engine/draw/Camera.h"

namespace {

int g_pixelWidth = 1280, g_pixelHeight = 720;
int g_pinnedWidth = 0;
double g_wholeUntil = 0;
uint64_t g_awaitsMore = UINT64_MAX;  // the last frame in which something was still to come

// In whole numbers, so that exactly 16 to 9 isn't wide: 1280 * 9 = 720 * 16.
bool IsWide() { return g_pixelWidth * 9 > g_pixelHeight * 16; }

}  // namespace

int Screen::PixelWidth() { return g_pixelWidth; }
int Screen::PixelHeight() { return g_pixelHeight; }

void Screen::SetPixelSize(int width, int height) {
    // Both serve as divisors below, so neither may become 0.
    g_pixelWidth = std::max(width, 1);
    g_pixelHeight = std::max(height, 1);
}

int Screen::Width() {
    if (g_pinnedWidth > 0) return g_pinnedWidth;
    // 2560 by 1080 pixels give about 1067 units before rounding.
    return IsWide() ? RoundEven(450.0 * g_pixelWidth / g_pixelHeight) : 800;
}

int Screen::Height() {
    if (g_pinnedWidth == 0 && IsWide()) return 450;
    return std::max(RoundEven(static_cast<double>(Width()) * g_pixelHeight / g_pixelWidth), 1);
}

void Screen::PinWidth(int width) { g_pinnedWidth = std::max(width, 0); }

void Screen::ShowOnlyWhole(double seconds) { g_wholeUntil = World::RealTime() + seconds; }
bool Screen::ShowsOnlyWhole() { return World::RealTime() < g_wholeUntil; }
void Screen::AwaitMore() { g_awaitsMore = World::FrameCount(); }
bool Screen::AwaitsMore() { return g_awaitsMore == World::FrameCount(); }

Vec2 Screen::PixelsToWorld(Vec2 pixels) {
    const auto camera = Camera::Main();
    return camera ? camera->PixelsToWorld(pixels) : Vec2();
}

Vec2 Screen::WorldToPixels(Vec2 world) {
    const auto camera = Camera::Main();
    return camera ? camera->WorldToPixels(world) : Vec2();
}
