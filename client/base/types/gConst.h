#pragma once
// Numbers and names that the whole client shares with the server and its content.
#include <array>

#include "engine/core/Math.h"

namespace gConst {

inline constexpr int C_Version = 1068, C_SubVersion = 1;  // sent when logging in
inline constexpr int C_ConnectPort = 6414;                // unless client.json names another: QZ::ConnectPort
inline constexpr const char* C_RX_Head = "複";            // begins each frame, in Big5

// Parameters of the figures' shader; each has the three endings R, G and B.
inline constexpr const char* C_ShaderSkinColor = "_SkinColor";
inline constexpr const char* C_ShaderHairColor = "_HairColor";
inline constexpr const char* C_ShadreClothresColor = "_ClothesColor";
inline constexpr const char* C_ShadreEyeColor = "_EyeColor";

// The way of the bee that shows where automatic play stands.
inline constexpr std::array<Vec3, 8> BeePath{Vec3{0, 0}, {-100, -50}, {-100, 0}, {-50, 100},
                                             {-75, 75},  {50, -50},   {100, 25}, {75, 75}};

}  // namespace gConst
