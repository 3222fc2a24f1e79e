#pragma once
// Lets the player mix a colour of a figure: red, green and blue, each a digit of a palette from 1 to 7, with
// two buttons and a slider.
#include <array>
#include <cstdint>

#include "engine/core/Component.h"

class Button;
class Slider;

class ColorSteps final : public Component {
public:
    using Digits = std::array<uint8_t, 3>;
    static constexpr Digits kUsual{4, 4, 4};

    void Bind(int channel, Ref<Button> less, Ref<Slider> bar, Ref<Button> more);

    const Digits& Value() const { return m_digits; }
    void Set(const Digits& digits);  // tells nobody
    Callback onChange;               // by the player

private:
    void Step(int channel, int by);
    void Drag(int channel, float value);
    void Change(int channel, int digit);

    Digits m_digits = kUsual;
    std::array<Ref<Slider>, 3> m_bars;
    bool m_setsBars = false;
};
