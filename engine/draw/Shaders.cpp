/*
 * Builds OpenGL ES programs and keeps them by name. A program joins one shared vertex stage with a
 * fragment stage put together from a head, a Paint function and a tail that fades the edges of the
 * clip. Named makes a program when it is first asked for; Use then has to come before Take,
 * because uniforms are set on the program in use.
 */
#include "engine/draw/Shaders.h"

#include <epoxy/gl.h>

#include <map>
#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/draw/Material.h"

namespace {

// Maps pixels to -1..1: with a width of 800, place 600 becomes 600 / 800 * 2 - 1 = 0.5. GLSL wants
// #version at the very start, so no line break may come before it.
constexpr std::string_view kVertex = R"(#version 300 es
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 picture;
layout(location = 2) in vec4 color;
uniform vec2 size;
out vec2 at;
out vec4 tint;
void main() {
    gl_Position = vec4(place / size * 2.0 - 1.0, 0.0, 1.0);
    at = picture;
    tint = vec4(color.rgb * color.a, color.a);
}
)";

// Each shader adds `vec4 Paint()`. Colours are multiplied by their alpha, in the texture as well.
constexpr std::string_view kFragmentHead = R"(#version 300 es
precision highp float;
uniform sampler2D sheet;
uniform vec4 clip, fade;  // left, bottom, right, top in pixels
in vec2 at;
in vec4 tint;
out vec4 result;
)";
// Divides the distance to each edge by its fade: a pixel 4 inside an edge with a fade of 10 gets
// 0.4. The floor of 0.01 avoids a division by 0 and leaves a hard edge.
constexpr std::string_view kFragmentTail = R"(
void main() {
    vec4 inside = vec4(gl_FragCoord.xy - clip.xy, clip.zw - gl_FragCoord.xy) / max(fade, vec4(0.01));
    vec4 shown = clamp(inside, 0.0, 1.0);
    result = Paint() * (min(shown.x, shown.z) * min(shown.y, shown.w));
}
)";

struct Source {
    std::string_view name, paint;
};
// The first entry is the fallback of Named.
constexpr Source kSources[] = {
    {Material::kPlain, "vec4 Paint() { return texture(sheet, at) * tint; }"},
    {"Unlit/Additive Colored", "vec4 Paint() { return vec4((texture(sheet, at) * tint).rgb, 0.0); }"},
};

// Borrows from g_made, and several names may share a program, so both have to be emptied together.
std::map<std::string, const Shader*, std::less<>> g_named;
std::map<std::string_view, std::unique_ptr<Shader>> g_made;

unsigned Compile(unsigned kind, const std::string& text) {
    const unsigned shader = glCreateShader(kind);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    int good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    char why[1000] = "";
    glGetShaderInfoLog(shader, sizeof why, nullptr, why);
    throw std::runtime_error(fmt::format("a shader can't be compiled: {}", why));
}

}  // namespace

Shader::Shader(std::string_view paint) {
    m_program = glCreateProgram();
    const unsigned parts[] = {
        Compile(GL_VERTEX_SHADER, std::string(kVertex)),
        Compile(GL_FRAGMENT_SHADER, fmt::format("{}{}{}", kFragmentHead, paint, kFragmentTail))};
    for (const unsigned part : parts) {
        glAttachShader(m_program, part);
        // An attached shader is only marked here; it goes when the program does.
        glDeleteShader(part);
    }
    glLinkProgram(m_program);
    int good = 0, count = 0;
    glGetProgramiv(m_program, GL_LINK_STATUS, &good);
    if (!good) throw std::runtime_error("a shader can't be linked");
    m_size = glGetUniformLocation(m_program, "size");
    clip = glGetUniformLocation(m_program, "clip");
    fade = glGetUniformLocation(m_program, "fade");
    glGetProgramiv(m_program, GL_ACTIVE_UNIFORMS, &count);
    for (int i = 0; i < count; ++i) {
        char name[100];
        int size;
        GLenum kind;
        glGetActiveUniform(m_program, i, sizeof name, nullptr, &size, &kind, name);
        // Plain floats belong to materials. The vectors size, clip and fade and the sampler are of
        // other kinds and stay out.
        if (kind == GL_FLOAT) m_values.push_back({name, glGetUniformLocation(m_program, name)});
    }
}

const Shader& Shader::Named(std::string_view name) {
    if (const auto known = g_named.find(name); known != g_named.end()) return *known->second;
    const Source* source = &kSources[0];
    for (const Source& each : kSources)
        if (each.name == name) source = &each;
    if (source->name != name) Log::Warning("Shader", "there is no shader \"{}\"", name);
    // An entry left null by a throwing constructor is tried again at the next request.
    auto& shader = g_made[source->name];
    if (!shader) shader.reset(new Shader(source->paint));
    // Unknown names are stored too, which keeps their warning from being repeated until Forget.
    return *(g_named[std::string(name)] = shader.get());
}

void Shader::Forget() {
    // References that Named gave out dangle from here on.
    g_named.clear();
    g_made.clear();
}

void Shader::Use(int width, int height) const {
    glUseProgram(m_program);
    glUniform2f(m_size, static_cast<float>(width), static_cast<float>(height));
}

void Shader::Take(const Material& material) const {
    for (const Value& value : m_values) glUniform1f(value.place, material.Float(value.name));
}
