#include "engine/draw/ShaderKind.h"

#include <set>
#include <string>

#include "engine/core/Log.h"

namespace {

// Each defines `vec4 Paint()`. Colours are multiplied by their alpha,
// those of Picture(at) and `tint` as well, and a result with an alpha of 0
// is added to what lies behind. A material's values have their own names.

constexpr std::string_view kPlain = "vec4 Paint() { return Picture(at) * tint; }";

constexpr std::string_view kAdditive = "vec4 Paint() { return vec4((Picture(at) * tint).rgb, 0.0); }";

constexpr ShaderValue kBrightValues[] = {{"_Bright", 1}};
constexpr std::string_view kBright = R"(
vec4 Paint() {
    vec4 color = Picture(at) * tint;
    return vec4(min(color.rgb * _Bright, color.a), color.a);
})";

// The lowest fifth of the texture tells the regions: red skin, green hair, blue clothes, white eyes. It is
// half as fine as the pictures, and has their upper half beside their lower one.
constexpr ShaderValue kFigureValues[] = {{"_SkinColorR"},    {"_SkinColorG"},    {"_SkinColorB"},
                                         {"_HairColorR"},    {"_HairColorG"},    {"_HairColorB"},
                                         {"_ClothesColorR"}, {"_ClothesColorG"}, {"_ClothesColorB"},
                                         {"_EyeColorR"},     {"_EyeColorG"},     {"_EyeColorB"}};
constexpr std::string_view kFigure = R"(
vec4 Paint() {
    vec4 color = Picture(at);
    vec2 inPictures = (at - whole.xy) / whole.zw * vec2(1.0, 1.25);
    float lower = step(0.5, inPictures.y);
    float edge = 2.5 / (whole.w * float(textureSize(pages, 0).y));  // half a texel of the map
    vec2 inMap = vec2((inPictures.x + lower) / 2.0, clamp(inPictures.y * 2.0 - lower, edge, 1.0 - edge));
    vec4 map = Picture(whole.xy + whole.zw * vec2(inMap.x, 0.8 + 0.2 * inMap.y));
    vec3 region = map.rgb / max(map.a, 0.004);
    float eyes = min(region.r, min(region.g, region.b));
    region -= eyes;
    vec3 dye = region.r * vec3(_SkinColorR, _SkinColorG, _SkinColorB) +
               region.g * vec3(_HairColorR, _HairColorG, _HairColorB) +
               region.b * vec3(_ClothesColorR, _ClothesColorG, _ClothesColorB) +
               eyes * vec3(_EyeColorR, _EyeColorG, _EyeColorB);
    return vec4(clamp(color.rgb + dye * color.a, 0.0, color.a), color.a) * tint;
})";

// Hues are counted in sixteenths of the colour circle. Each pair moves the hues around its first one.
constexpr ShaderValue kHueValues[] = {{"_HueFrom"},  {"_HueTo"},  {"_HueFrom2"}, {"_HueTo2"},
                                      {"_HueFrom3"}, {"_HueTo3"}, {"_SatTo", 1}, {"_ValTo", 1}};
constexpr std::string_view kHue = R"(
vec4 Paint() {
    vec4 color = Picture(at);
    float most = max(color.r, max(color.g, color.b));
    float range = most - min(color.r, min(color.g, color.b));
    vec3 part = (most - color.rgb) / max(range, 0.0001);
    float hue = color.r == most ? part.b - part.g : color.g == most ? 2.0 + part.r - part.b : 4.0 + part.g - part.r;
    hue *= 16.0 / 6.0;

    vec3 from = vec3(_HueFrom, _HueFrom2, _HueFrom3);
    vec3 way = vec3(_HueTo, _HueTo2, _HueTo3) - from;
    vec3 far = abs(mod(hue - from + 8.0, 16.0) - 8.0);
    vec3 pull = clamp(2.5 - far, 0.0, 1.0) * vec3(notEqual(way, vec3(0.0)));
    hue += dot(pull, way) / max(pull.x + pull.y + pull.z, 1.0);

    vec3 pure = clamp(abs(mod(hue * 6.0 / 16.0 + vec3(0.0, 4.0, 2.0), 6.0) - 3.0) - 1.0, 0.0, 1.0);
    vec3 turned = most - min(range * _SatTo, most) * (1.0 - pure);
    return vec4(min(turned * _ValTo, color.a), color.a) * tint;
})";

// Two beams from a point of the picture show it; they turn with the angle.
constexpr ShaderValue kMaskValues[] = {
    {"_Angle"}, {"_OffsetX", 0.5f}, {"_OffsetY", 0.5f}, {"_Width", 0.15f}, {"_Height", 0.15f}};
constexpr std::string_view kMask = R"(
vec4 Paint() {
    float angle = radians(_Angle);
    vec2 way = corner - vec2(_OffsetX, _OffsetY);
    float side = abs(way.x * sin(angle) - way.y * cos(angle));
    return Picture(at) * tint * clamp(1.0 + (_Width - side) / max(_Height, 0.001), 0.0, 1.0);
})";

constexpr ShaderKind kShaders[] = {
    {{"Unlit/Transparent Colored"}, {}, kPlain},
    {{"Unlit/Additive Colored", "Particles/Additive", "Mobile/Particles/Additive_Black"}, {}, kAdditive},
    {{"Unlit/Transparent Colored Bright"}, kBrightValues, kBright},
    {{"Custom/Figure", "Unlit/Transparent Colored ModifyHairRGB by Mask"}, kFigureValues, kFigure},
    {{"Unlit/Transparent Colored ChangeHSV2"}, kHueValues, kHue},
    {{"Custom/Mask_Transparent"}, kMaskValues, kMask},
};

}  // namespace

const ShaderKind& ShaderKind::Named(std::string_view name) {
    for (const ShaderKind& shader : kShaders)
        for (const std::string_view known : shader.names)
            if (known == name && !name.empty()) return shader;
    static auto& unknown = *new std::set<std::string, std::less<>>;
    if (unknown.emplace(name).second) Log::Warning("Shader", "there is no shader \"{}\"", name);
    return kShaders[0];
}
