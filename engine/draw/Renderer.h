#pragma once
// Draws pictures with OpenGL ES 3.
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Texture.h"

struct Frame;

class Renderer {
public:
    // Needs a current context, as all that follows. Somebody who plays rather waits for a picture than for
    // all of the game; others want pictures that are whole.
    explicit Renderer(bool isHurried = false);
    ~Renderer();

    // All active stages through all cameras, in pixels of Screen.
    // `addMore` puts more over them. False when it would be the picture that was drawn last,
    // which costs nothing more, or a part of one that Screen wants whole.
    bool Draw(const std::function<void(Frame&)>& addMore = {});
    void Repeat();          // right after Draw: the same picture once more, for a window that has lost it
    int Megabytes() const;  // that the textures take of graphics memory

    struct Shot {
        int width = 0, height = 0;
        std::vector<Texture::Pixel> pixels;  // row by row from the top
    };
    Shot ReadPicture() const;  // as last drawn, until it is presented
    static bool WritePng(const Shot& shot, const std::string& path);

private:
    struct Private;
    std::unique_ptr<Private> m_private;
};
