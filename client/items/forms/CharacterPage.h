#pragma once
// Name, bars and values of the character whom the bag form shows. It follows the records by itself.
#include <array>

#include "client/base/types/GivenName.h"
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"

enum class E_CareerType : uint8_t;

class CharacterPage final : public CBaseView {
public:
    void OnLateFrame() override;

private:
    struct Values {
        GivenName name;
        int level, degree, element;
        E_CareerType job;
        int hp, maxHp, sp, maxSp, exp, potential;
        std::array<int, 10> abilities;  // five for the fight, then the five that they come from
        std::array<int, 5> upgrades{};  // of the former, within them
        int gold = 0, faith = 0;
        bool isPet = false, canDeliver = false;
        std::array<bool, 6> wears{};
        bool operator==(const Values&) const = default;
    };
    static Values ValuesOf(const auto& one, const auto& worn);
    void Draw(const Values& values);

    Watch<Values> m_drawn;
};
