/*
 * Puts a program together from fixed texts, the kind's own Paint and defines that switch clipping
 * and material values on. The constructor compiles, links and sets the texture units once; Use
 * makes the program current and hands it the size and the clip, and has to come before the
 * drawing. Values of materials are no uniforms: the vertex shader fetches them from the table by
 * the row in each corner.
 */
#include "engine/draw/ShaderProgram.h"

#include <epoxy/gl.h>

#include <stdexcept>
#include <string>

#include "engine/core/Log.h"
#include "engine/draw/ShaderKind.h"

namespace {

// The version must open the text, so the defines are put behind this.
constexpr std::string_view kVersion =
    "#version 300 es\nprecision highp float;\nprecision highp sampler2DArray;\n";

// gl_VertexID is the index from the index buffer, and as each quad has four vertices, its lowest
// two bits number the corner. 1 and 2 are the right ones, 2 and 3 the upper ones.
constexpr std::string_view kVertex = R"(
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 picture;
layout(location = 2) in vec4 color;
layout(location = 3) in uvec2 pageAndRow;
uniform vec2 size;
uniform sampler2D table;
out vec3 spot;
out vec4 tint;
#ifdef TAKES_VALUES
out vec2 corner;
flat out vec4 values[3], whole;
#endif
void main() {
    gl_Position = vec4(place / size * 2.0 - 1.0, 0.0, 1.0);
    spot = vec3(picture, float(pageAndRow.x));
    tint = vec4(color.rgb * color.a, color.a);
#ifdef TAKES_VALUES
    int number = gl_VertexID & 3, row = int(pageAndRow.y);
    corner = vec2(number == 1 || number == 2, number >= 2);
    ivec2 cell = ivec2(row % 64 * 4, row / 64);
    for (int i = 0; i < 3; ++i) values[i] = texelFetch(table, cell + ivec2(i, 0), 0);
    whole = texelFetch(table, cell + ivec2(3, 0), 0);
#endif
}
)";

constexpr std::string_view kFragmentHead = R"(
uniform sampler2DArray pages;
uniform vec4 clip, fade;  // left, bottom, right, top in pixels
in vec3 spot;
in vec4 tint;
#ifdef TAKES_VALUES
in vec2 corner;                // 0..1 across the quad, from its bottom left
flat in vec4 values[3], whole; // `whole` is the texture's place on its page
#endif
out vec4 result;
#define at spot.xy
vec4 Picture(vec2 place) { return texture(pages, vec3(place, spot.z)); }
)";

// Each side shows a share of the pixel by its distance inwards: 3 pixels into a fade of 12 give a
// quarter. A fade of 0 counts as 0.01, which makes a hard edge and avoids a division by zero.
constexpr std::string_view kFragmentTail = R"(
void main() {
    result = Paint();
#ifdef CLIPS
    vec4 inside = vec4(gl_FragCoord.xy - clip.xy, clip.zw - gl_FragCoord.xy) / max(fade, vec4(0.01));
    vec4 shown = clamp(inside, 0.0, 1.0);
    result *= min(shown.x, shown.z) * min(shown.y, shown.w);
#endif
}
)";

void Attach(unsigned program, unsigned kind, const std::string& text) {
    const unsigned shader = glCreateShader(kind);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    int good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    char why[1000] = "";
    if (!good) glGetShaderInfoLog(shader, sizeof why, nullptr, why);
    glAttachShader(program, shader);
    // Only marks it: an attached shader lives on until its program is deleted.
    glDeleteShader(shader);
    if (!good) throw std::runtime_error(fmt::format("a shader can't be compiled: {}", why));
}

}  // namespace

ShaderProgram::ShaderProgram(const ShaderKind& kind, bool clips) : m_name(glCreateProgram()) {
    std::string head(kVersion), values;
    if (clips) head += "#define CLIPS\n";
    if (!kind.values.empty()) head += "#define TAKES_VALUES\n";
    for (size_t i = 0; i < kind.values.size(); ++i)
        values += fmt::format("#define {} values[{}][{}]\n", kind.values[i].name, i / 4, i % 4);

    Attach(m_name, GL_VERTEX_SHADER, head + std::string(kVertex));
    // Paint stands behind the names it uses and before the main that calls it.
    Attach(m_name, GL_FRAGMENT_SHADER,
           fmt::format("{}{}{}{}{}", head, kFragmentHead, values, kind.paint, kFragmentTail));
    glLinkProgram(m_name);
    int good = 0;
    glGetProgramiv(m_name, GL_LINK_STATUS, &good);
    if (!good) throw std::runtime_error(fmt::format("the shader {} can't be linked", kind.names[0]));

    m_size = glGetUniformLocation(m_name, "size");
    // Without CLIPS the clip and fade go unused and their location is -1, which glUniform4f
    // ignores, so Use needn't ask.
    m_clip = glGetUniformLocation(m_name, "clip");
    m_fade = glGetUniformLocation(m_name, "fade");
    // glUniform1i sets values of the current program, which keeps them.
    glUseProgram(m_name);
    glUniform1i(glGetUniformLocation(m_name, "pages"), 0);
    glUniform1i(glGetUniformLocation(m_name, "table"), 1);
}

ShaderProgram::~ShaderProgram() { glDeleteProgram(m_name); }

void ShaderProgram::Use(Vec2 size, const Frame::Clip& clip) const {
    const auto& [rect, fade] = clip;
    glUseProgram(m_name);
    glUniform2f(m_size, size.x, size.y);
    glUniform4f(m_clip, rect.left, rect.bottom, rect.right, rect.top);
    glUniform4f(m_fade, fade.left, fade.bottom, fade.right, fade.top);
}
