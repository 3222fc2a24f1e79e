#pragma once
// The size of the picture: in pixels of the window, and in design units, of which one is a pixel of the
// design. 800 units wide and 450 high, which all forms fit into, or more of them in one direction.
#include "engine/core/Math.h"

namespace Screen {

int PixelWidth();
int PixelHeight();
void SetPixelSize(int width, int height);

int Width();  // in design units
int Height();
// Pins the design size whatever the window, for tests and tools; 0 lets it follow again.
void PinWidth(int width);

// For so long only whole pictures are shown: while some of what a new one needs is still being decoded, the
// last one stays. For moments in which all changes at once.
void ShowOnlyWhole(double seconds);
bool ShowsOnlyWhole();
// Said in every frame by who still fetches a part of the new picture, which so isn't whole yet.
void AwaitMore();
bool AwaitsMore();

Vec2 PixelsToWorld(Vec2 pixels);  // from the top left corner of the window, through the main camera
Vec2 WorldToPixels(Vec2 world);

}  // namespace Screen
