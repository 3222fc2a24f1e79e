#pragma once
// How pictures are put on the screen: the name of a shader and named numbers for it. Everything that draws
// with a material follows a change at the next frame.
#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

class Material;
class ValueSource;
struct ShaderKind;
using MaterialPtr = std::shared_ptr<Material>;

class Material {
public:
    // The shaders are listed in docs/shaders.md; an unknown name draws plainly and is logged once.
    static constexpr std::string_view kPlain = "Unlit/Transparent Colored";

    explicit Material(std::string shader = std::string(kPlain));
    MaterialPtr Copy() const;

    const std::string& Shader() const { return m_name; }
    void SetShader(std::string name);
    float Float(std::string_view name) const;  // 0 unless set
    void SetFloat(const std::string& name, float value);

    // For drawing: the shader, and the numbers that it takes, in its order.
    const ShaderKind& Kind() const { return *m_kind; }
    using Values = std::array<float, 12>;
    const Values& KindValues() const { return m_values; }
    static uint64_t Changes() { return g_changes; }  // of all materials

private:
    void Arrange();

    std::string m_name;
    const ShaderKind* m_kind;
    std::map<std::string, float, std::less<>> m_floats;
    Values m_values{};
    inline static uint64_t g_changes = 0;
};

// In templates a material is the name of its shader.
void ReadValueOf(std::string_view shader, const ValueSource& source,
                 const std::function<void(MaterialPtr)>& set);
std::string WriteValueOf(const MaterialPtr& material);
