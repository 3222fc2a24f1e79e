/*
 * Edits a palette of four parts with one set of three colour bars. A moved bar leads to
 * RefreshPallet, which writes the mixed colour into each part whose toggle is on and then calls
 * onChange. A switched toggle works the other way and loads the bars from m_colors.
 */
#include "client/chars/looks/PaletteEditor.h"

#include "client/base/ui/ColorSteps.h"
#include "engine/widgets/Bars.h"
#include "engine/widgets/Toggle.h"

namespace {

constexpr std::pair<const char*, rPallet::Part> kRegions[] = {{"Check_Hair", rPallet::Hair},
                                                              {"Check_Skin", rPallet::Skin},
                                                              {"Check_Clothes", rPallet::Clothes},
                                                              {"Check_Eye", rPallet::Eye}};

bool IsOn(Ref<Toggle> toggle) { return toggle && toggle->Value(); }

}  // namespace

void PaletteEditor::OnCreate() {
    m_steps = Object().Add<ColorSteps>();
    for (int i = 0; i < 3; ++i) {
        const std::string channel = std::string("Color") + "RGB"[i];
        m_steps->Bind(i, Child<Button>("Btn_Dec" + channel), Child<Slider>("Bar_" + channel),
                      Child<Button>("Btn_Add" + channel));
    }
    m_steps->onChange = Callback::To(this, &PaletteEditor::RefreshPallet);
    for (const auto& [name, part] : kRegions)
        if (const auto toggle = Child<Toggle>(name))
            toggle->onChange.Set(Action<Ref<Toggle>>::To(this, &PaletteEditor::OnChangeColorRegion));
    OnClick("Btn_DefalutValue", &PaletteEditor::ResetChosen);
    Reset();
}

void PaletteEditor::Reset() {
    m_colors = rPallet();
    m_steps->Set(ColorSteps::kUsual);
}

void PaletteEditor::ResetChosen() {
    m_steps->Set(ColorSteps::kUsual);
    // Unlike Reset, this is the player's own act: the chosen parts take the usual colour and
    // onChange is called.
    RefreshPallet();
}

// With several toggles on, the last of them in kRegions decides: hair and eyes together show the
// colour of the eyes. The hair keeps its own until a bar is moved.
void PaletteEditor::OnChangeColorRegion() {
    for (const auto& [name, part] : kRegions)
        if (IsOn(Child<Toggle>(name))) m_steps->Set(m_colors.Colors[part]);
}

void PaletteEditor::RefreshPallet() {
    for (const auto& [name, part] : kRegions)
        if (IsOn(Child<Toggle>(name))) m_colors.Colors[part] = m_steps->Value();
    // Called even when no toggle is on and the palette is unchanged.
    onChange();
}
