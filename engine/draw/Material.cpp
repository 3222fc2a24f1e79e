#include "engine/draw/Material.h"

Material::Material(std::string shader) : m_shader(std::move(shader)) {}

MaterialPtr Material::Copy() const {
    auto copy = std::make_shared<Material>(m_shader);
    copy->m_floats = m_floats;
    return copy;
}

void Material::SetShader(std::string name) {
    if (name == m_shader) return;
    m_shader = std::move(name);
    ++m_revision;
}

float Material::Float(std::string_view name) const {
    const auto found = m_floats.find(std::string(name));
    return found == m_floats.end() ? 0 : found->second;
}

void Material::SetFloat(const std::string& name, float value) {
    float& present = m_floats[name];
    if (present == value) return;
    present = value;
    ++m_revision;
}

void ReadValueOf(std::string_view shader, const ValueSource&, const std::function<void(MaterialPtr)>& set) {
    set(std::make_shared<Material>(std::string(shader)));
}

std::string WriteValueOf(const MaterialPtr& material) { return material ? material->Shader() : ""; }
