#pragma once
// A shader as the graphics hardware runs it. It needs a current context.
#include "engine/draw/Frame.h"

class ShaderProgram {
public:
    ShaderProgram(const ShaderKind& kind, bool clips);
    ~ShaderProgram();
    ShaderProgram(const ShaderProgram&) = delete;

    void Use(Vec2 size, const Frame::Clip& clip) const;  // `size` is the picture's, in pixels

private:
    unsigned m_name;
    int m_size, m_clip, m_fade;
};
