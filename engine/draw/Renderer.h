#pragma once
// Draws all active stages through all cameras with OpenGL ES 3. Building the batches needs no graphics context, so
// that it can be timed and tested alone.
#include <memory>
#include <string>

#include "engine/draw/Quads.h"

class Panel;

class Renderer {
public:
    Renderer();   // needs a current context
    ~Renderer();

    void Draw();  // the whole frame into the current target, in pixels of Screen

    // The picture as last drawn.
    struct Shot { int width, height; std::vector<Texture::Pixel> pixels; };
    Shot ReadPicture() const;
    static bool WritePng(const Shot& shot, const std::string& path);

    // Brings the batches of all panels up to date and returns how many had to be built again.
    static int BuildPanels();

private:
    struct Private;
    std::unique_ptr<Private> m_private;
};
