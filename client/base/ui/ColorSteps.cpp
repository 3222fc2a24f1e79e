/*
 * Keeps three digits and moves the sliders along with them. Step and Drag both end in Change,
 * which stores a new digit, calls Set and only then onChange, so a listener finds Value up to
 * date.
 */
#include "client/base/ui/ColorSteps.h"

#include "client/base/types/gGameSysConst.h"
#include "engine/widgets/Bars.h"
#include "engine/widgets/Button.h"

using gGameSysConst::C_MaxPalletColor, gGameSysConst::C_MinPalletColor;

void ColorSteps::Bind(int channel, Ref<Button> less, Ref<Slider> bar, Ref<Button> more) {
    m_bars.at(channel) = bar;
    if (less) less->onClick.Set(Callback::To(this, &ColorSteps::Step, channel, -1));
    if (more) more->onClick.Set(Callback::To(this, &ColorSteps::Step, channel, 1));
    if (bar) bar->onChange.Set(Action<float>::To(this, &ColorSteps::Drag, channel));
}

void ColorSteps::Set(const Digits& digits) {
    m_digits = digits;
    // While this is set, Drag ignores what the sliders report, so moving them here can't change a
    // digit.
    m_setsBars = true;
    for (size_t i = 0; i < m_bars.size(); ++i)
        if (m_bars[i])
            m_bars[i]->SetValue(static_cast<float>(digits[i] - C_MinPalletColor) /
                                (C_MaxPalletColor - C_MinPalletColor));
    m_setsBars = false;
}

// A digit that a palette brings from outside the range can only move towards it.
void ColorSteps::Step(int channel, int by) {
    const int digit = m_digits[channel] + by;
    if (by < 0 ? digit >= C_MinPalletColor : digit <= C_MaxPalletColor) Change(channel, digit);
}

// In a range of 1 to 7, a slider at 0.4 gives 1 + 2 = 3, and Set then pulls it to a third.
void ColorSteps::Drag(int channel, float value) {
    if (!m_setsBars)
        Change(channel, C_MinPalletColor + RoundEven(value * (C_MaxPalletColor - C_MinPalletColor)));
}

void ColorSteps::Change(int channel, int digit) {
    if (m_digits[channel] == digit) return;
    m_digits[channel] = static_cast<uint8_t>(digit);
    Set(m_digits);
    onChange();
}
