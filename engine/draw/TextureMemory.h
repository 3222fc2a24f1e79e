#pragma once
// Brings textures to their spots in graphics memory. It needs a current context; a new one starts empty.
#include <memory>
#include <vector>

#include "engine/draw/Texture.h"

class TextureSpot;
struct Frame;

class TextureMemory {
public:
    TextureMemory();
    ~TextureMemory();

    void Upload(const Texture& texture);  // what has changed
    // Gives back the memory of what is gone or wasn't drawn for long.
    void Tidy(double secondsPassed);
    // Before the uploads of a frame. When it lacks pages,
    // what it doesn't show gives its place to what is new; when there are too many,
    // the last ones move into the gaps of the others. True when textures lie elsewhere now.
    bool Arrange(const Frame& frame);
    int Megabytes() const;

    void BindPages(int array);
    void Bind(const Texture& texture);  // one that has an array of its own

private:
    unsigned& Own(const Texture& texture);
    void MakeRoom(const Frame& frame);
    bool CloseGaps();
    void MoveForward(const Texture& texture);

    std::vector<unsigned> m_pages;  // arrays; 0 is one that nobody has needed yet
    int m_mostFilled = 0;           // pages, since gaps were closed
    bool m_wasTidied = false;
    struct OwnArray {
        std::weak_ptr<const TextureSpot> spot;
        unsigned name;
        size_t texels;
    };
    std::vector<OwnArray> m_own;
    std::vector<Texture::Pixel> m_strip;  // on its way there
};
