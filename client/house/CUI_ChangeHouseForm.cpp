/*
 * Lets the player change the house's look with a tool from the bag, in two exchanges with the
 * server. Using the tool sends its slot and kind; RevUseClay then takes hold of the slot and opens
 * the form on the first style of that kind. Turn steps through the styles, and ClickConfirmDo
 * sends the choice.
 */
#include "client/house/CUI_ChangeHouseForm.h"

#include "client/base/app/Managers.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gFurConst.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/ItemUse.h"
#include "engine/draw/Sprite.h"

using namespace gFurConst;

namespace {

// The position makes the kind that is sent: 34022 is 1, 34160 is 2. A tool put in between would
// shift those behind it.
constexpr std::array kTools{34022, 34160, 34455, 34505, 34558, 34566, 34633, 34634,
                            34650, 34651, 34652, 34653, 34673, 34674, 34710, 34713};

int KindOf(int tool) {
    const auto found = std::ranges::find(kTools, tool);
    return found == kTools.end() ? 0 : static_cast<int>(found - kTools.begin()) + 1;
}

struct Styles {
    int first, last;
};
Styles StylesOf(int kind) {
    constexpr Styles kByKind[] = {{1, 1}, {1, MaxCampKind1}, {1, MaxCampKind2}, {19, 19}, {20, 20}};
    // Kinds from 5 on use entry 0, which has the single style 1.
    return kByKind[kind < std::ssize(kByKind) ? kind : 0];
}

const ItemUses kUses{
    {UseStep::Request, KindOf,
     [](const ItemUse& use) {
         Form<CUI_ChangeHouseForm>()->UseChangeItem(use.slot, static_cast<uint8_t>(KindOf(use.id)));
     }},
};

}  // namespace

void CUI_ChangeHouseForm::UseChangeItem(uint8_t slot, uint8_t kind) {
    Disappear();
    Manager<CConnect>()->SedMessage(23, 94, PacketWriter().Write<uint8_t>(slot, kind));
}

void CUI_ChangeHouseForm::RevUseClay(PacketReader& in) {
    Disappear();
    if (!m_tool.Take(in.Read<uint8_t>())) return;
    m_byToolKind = in.Read<uint8_t>();
    // Must be set before Appear, because OnAppearDo calls Turn(0), which draws the picture from
    // it.
    m_byCampAryIndex = StylesOf(m_byToolKind).first;
    Appear();
}

void CUI_ChangeHouseForm::RevCantMsg(PacketReader& in) {
    constexpr int kNotNow = 1300050, kNotThisHouse = 1300059;
    if (const int why = in.Read<uint8_t>(); why == 1 || why == 2) Tell(why == 1 ? kNotNow : kNotThisHouse);
    Disappear();
}

void CUI_ChangeHouseForm::OnCreateDo() {
    OnClick("Btn_Close", &CUI_ChangeHouseForm::Disappear);
    OnClick("Btn_PageL", &CUI_ChangeHouseForm::Turn, -1);
    OnClick("Btn_PageR", &CUI_ChangeHouseForm::Turn, 1);
    OnSpend("Btn_Sure", &CUI_ChangeHouseForm::ClickConfirmDo);
}

void CUI_ChangeHouseForm::AfterShowStateChange() {
    if (!Visible()) m_tool.Release();
}

void CUI_ChangeHouseForm::OnFrame() {
    if (Visible() && !m_tool) Disappear();
}

void CUI_ChangeHouseForm::Turn(int pages) {
    const auto [first, last] = StylesOf(m_byToolKind);
    const int count = last - first + 1;
    // Adding count keeps the remainder from going negative: with styles 1 to 5, a step of -1 from
    // 1 gives (0 - 1 + 5) % 5 = 4, so style 5.
    m_byCampAryIndex = first + (m_byCampAryIndex - first + pages + count) % count;
    const int picture =
        m_byToolKind == 1 ? CampArray.at(m_byCampAryIndex) : CampKindArray.at(m_byCampAryIndex);
    g_Func::SetspriteName(Child<Sprite>("icon_house"), std::to_string(picture));
}

void CUI_ChangeHouseForm::ClickConfirmDo() {
    // The slot is read before Disappear, since hiding the form releases the tool.
    if (m_tool)
        Manager<CConnect>()->SedMessage(
            65, 12, PacketWriter().Write<uint8_t>(m_byCampAryIndex, m_tool.Slot(), m_byToolKind));
    Disappear();
}
