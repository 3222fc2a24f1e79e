#pragma once
// Mixes the colours of a character: those of the parts whose toggles below its object are on, "Check_Hair",
// "Check_Skin", "Check_Clothes" and "Check_Eye", with the bars of ColorSteps.
#include "client/base/types/rPallet.h"
#include "client/base/ui/CBaseView.h"

class ColorSteps;

class PaletteEditor final : public CBaseView {
public:
    const rPallet& Colors() const { return m_colors; }
    void Reset();       // all to the usual ones; tells nobody
    Callback onChange;  // by the player

private:
    void OnCreate() override;
    void OnChangeColorRegion();
    void RefreshPallet();
    void ResetChosen();

    rPallet m_colors;
    Ref<ColorSteps> m_steps;
};
