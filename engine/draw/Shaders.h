#pragma once
// The programs by which materials are drawn, by name; docs/shaders.md tells what each does with its values.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Material;

class Shader {
public:
    // An unknown name gives the plain one, and is logged once. It needs a current context.
    static const Shader& Named(std::string_view name);
    static void Forget();  // the context is gone, and the programs with it

    void Use(int width, int height) const;  // of the picture, in pixels
    void Take(const Material& material) const;

    int clip = -1, fade = -1;  // places of these values

private:
    explicit Shader(std::string_view source);
    unsigned m_program = 0;
    int m_size = -1;
    struct Value {
        std::string name;
        int place;
    };
    std::vector<Value> m_values;  // that materials set
};
