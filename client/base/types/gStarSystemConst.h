#pragma once
// The constellations to which players send stars.
#include <string>

namespace gStarSystemConst {

// clang-format off
enum Constellation {
    CH_Cygnus = 1, CH_Andromeda, CH_UrsaMinor, CH_UrsaMajor, CH_Aries, CH_Gemini, CH_Virgo, CH_Scorpius,
    CH_Sagittarius, CH_Aquarius, CH_Crux, CH_Draco, CH_Libra, CH_Aquila, CH_Pavo, CH_Cepheus, CH_Cassiopeia,
    CH_Cancer, CH_Hercules, CH_Boots, CH_Taurus, CH_Perseus, CH_Leo, CH_Phoenis, CH_Orion, CH_Pisces,
    CH_Monoceros, CH_Capricornus, CH_Corona,
    StarnowCount = CH_Corona,
    CH_MaxStar = 88  // those without a name here have no picture
};
// clang-format on

inline constexpr const char* SkyPicName = "Star_Sky";
inline constexpr int StarPlayWidth = 1250;
inline constexpr float C_fStarMoveSpeed = 100;

// The picture of a star; nothing for constellations without one.
inline std::string CH_StarName(int constellation) {
    return constellation >= 1 && constellation <= StarnowCount ? "Star_" + std::to_string(constellation) : "";
}

}  // namespace gStarSystemConst
