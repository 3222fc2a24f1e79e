/*
 * Keeps named numbers for a shader and lays them out in the order in which that shader takes them,
 * so that drawing reads a plain array. A new name or number goes through Arrange, which also
 * raises the shared change count.
 */
#include "engine/draw/Material.h"

#include <utility>

#include "engine/draw/ShaderKind.h"

static_assert(std::tuple_size_v<Material::Values> == ShaderKind::kMostValues);

Material::Material(std::string shader) : m_name(std::move(shader)) { Arrange(); }

MaterialPtr Material::Copy() const { return std::make_shared<Material>(*this); }

void Material::SetShader(std::string name) {
    if (name == m_name) return;
    m_name = std::move(name);
    Arrange();
}

float Material::Float(std::string_view name) const {
    const auto found = m_floats.find(name);
    return found == m_floats.end() ? 0 : found->second;
}

void Material::SetFloat(const std::string& name, float value) {
    const auto [at, isNew] = m_floats.try_emplace(name, value);
    // The exchange stores the new value and gives back the old one, so an equal value ends here
    // without counting as a change.
    if (!isNew && std::exchange(at->second, value) == value) return;
    Arrange();
}

// Numbers that this shader doesn't take stay in m_floats and count again once a shader names them.
void Material::Arrange() {
    ++g_changes;
    m_kind = &ShaderKind::Named(m_name);
    for (size_t i = 0; i < m_kind->values.size(); ++i) {
        const auto set = m_floats.find(m_kind->values[i].name);
        m_values[i] = set == m_floats.end() ? m_kind->values[i].unset : set->second;
    }
}

void ReadValueOf(std::string_view shader, const ValueSource&, const std::function<void(MaterialPtr)>& set) {
    set(std::make_shared<Material>(std::string(shader)));
}

std::string WriteValueOf(const MaterialPtr& material) { return material ? material->Shader() : ""; }
