#pragma once
// How materials paint, by name; docs/shaders.md tells what each does with its values. The table needs no
// graphics context, only the programs do.
#include <array>
#include <span>
#include <string_view>

struct ShaderValue {
    std::string_view name;
    float unset = 0;  // what it is in a material that doesn't set it
};

struct ShaderKind {
    static constexpr size_t kMostValues = 12;

    std::array<std::string_view, 3> names;
    std::span<const ShaderValue> values;
    std::string_view paint;

    // An unknown name gives the plain one, and is logged once.
    static const ShaderKind& Named(std::string_view name);
};
