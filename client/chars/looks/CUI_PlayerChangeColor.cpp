/*
 * Recolours one part of the character, which the dye itself decides. UseItem looks the dye up in
 * kDyes and sets m_dye, m_part and m_title before the form appears. From then on the sliders in
 * m_steps hold the candidate colour, RefreshDemo shows it on the figure, and OnClickConfirm sends
 * it. The player's own palette is only read here.
 */
#include "client/chars/looks/CUI_PlayerChangeColor.h"

#include <algorithm>

#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/ColorSteps.h"
#include "client/base/ui/DimUnless.h"
#include "client/chars/Cplayer.h"
#include "client/chars/looks/CharacterView.h"
#include "client/items/SlotLock.h"
#include "engine/text/Label.h"
#include "engine/widgets/Bars.h"

namespace {

// Ties an item's SpecialAbility to the part it colours and to the string used as the form's title:
// an item with ability 102 opens the form for the eyes, with title 1700051.
constexpr struct Dye {
    int ability;
    rPallet::Part part;
    int title;
} kDyes[] = {{56, rPallet::Hair, 1700052},
             {57, rPallet::Skin, 1700053},
             {102, rPallet::Eye, 1700051},
             {148, rPallet::Clothes, 1700054}};

}  // namespace

void CUI_PlayerChangeColor::UseItem(uint8_t slot) {
    const ChosenThing thing(slot);
    const auto dye =
        std::ranges::find(kDyes, DataMgrs::ItemData->GetOneItem(thing.ID()).SpecialAbility, &Dye::ability);
    // No row means that the thing is no dye; the form and its members stay as they were.
    if (dye == std::end(kDyes)) return;
    // All three are set before Appear, since OnAppearDo reads the title and, through OnClickReset,
    // the part.
    m_dye = thing;
    m_part = dye->part;
    m_title = dye->title;
    Appear();
}

void CUI_PlayerChangeColor::OnCreateDo() {
    m_view = &CharacterView::Of(*FShowObj(), "Icon_Head");
    m_steps = FShowObj()->Add<ColorSteps>();
    m_steps->onChange = Callback::To(this, &CUI_PlayerChangeColor::RefreshDemo);
    for (int i = 0; i < 3; ++i) {
        // The index picks one letter, so i = 0 gives Palette/Color_R and i = 2 gives
        // Palette/Color_B.
        const std::string channel = std::string("Palette/Color_") + "RGB"[i];
        m_steps->Bind(i, Child<Button>(channel + "/Btn_ToL"), Child<Slider>(channel),
                      Child<Button>(channel + "/Btn_ToR"));
    }
    OnClick("Btn_Close", &CUI_PlayerChangeColor::Disappear);
    OnClick("Btn_Reset", &CUI_PlayerChangeColor::OnClickReset);
    OnSpend("Btn_determine", &CUI_PlayerChangeColor::OnClickConfirm);
    DimUnless::On(Child("Btn_determine"), [this] { return HasNewColor(); });
}

void CUI_PlayerChangeColor::OnAppearDo() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    for (const char* name : {"Label_title_Front", "Label_title_Back"})
        g_Func::SetLabelShow(Child<Label>(name), gString::STR(m_title));
    // Has to come before OnClickReset, whose Recolor reaches only a figure and a face that were
    // found already.
    m_view->Show(*player);
    OnClickReset();
}

void CUI_PlayerChangeColor::OnClickReset() {
    m_steps->Set(QZ::InGamePlayer()->PlayerPallet.Colors[m_part]);
    RefreshDemo();
}

void CUI_PlayerChangeColor::RefreshDemo() {
    // Starts from the player's palette each time, so that just the chosen part differs from how he
    // looks now.
    rPallet colors = QZ::InGamePlayer()->PlayerPallet;
    colors.Colors[m_part] = m_steps->Value();
    m_view->Recolor(colors);
}

bool CUI_PlayerChangeColor::HasNewColor() const {
    const auto player = QZ::InGamePlayer();
    return player && m_steps->Value() != player->PlayerPallet.Colors[m_part];
}

// Whatever else has come to lie in the dye's place is not used up, nor is a dye that would change nothing.
void CUI_PlayerChangeColor::OnClickConfirm() {
    if (!HasNewColor()) return;
    const auto& [red, green, blue] = m_steps->Value();
    // The request holds the slot and then red, green and blue, a byte each.
    if (m_dye)
        SendTaking({m_dye.Slot()}, 23, 38, PacketWriter().Write<uint8_t>(m_dye.Slot(), red, green, blue),
                   kHoldsAll);
    Disappear();
}
