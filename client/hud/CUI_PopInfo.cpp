/*
 * Shows the text about an item in a box, with a button for each action the caller has supplied.
 * The Show methods set the item, the corner and the text and end in ShowText, which makes the form
 * appear; OnAppearDo then lays out buttons, height and position from these fields. OnFrame closes
 * the box when another form comes to the front. Whichever way it closes, Disappear drops the item
 * and deselects its place.
 */
#include "client/hud/CUI_PopInfo.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/UIHandle.h"
#include "client/hud/E_PopInfoShowkind.h"
#include "client/hud/ItemInfoText.h"
#include "engine/draw/Screen.h"
#include "engine/text/Label.h"
#include "engine/widgets/Toggle.h"

namespace {

// The upper left corner of the box beside each form, when it stands on the right and on the left. Without
// one, the box stays where it was last.
struct Place {
    std::vector<E_PopInfoShowkind> kinds;
    Vec2 right;
    std::optional<Vec2> left;
};
const Place* PlaceOf(E_PopInfoShowkind kind) {
    using enum E_PopInfoShowkind;
    static const Place places[] = {
        {{Body, BodyEquip}, {120, 132}, {{-136, 132}}},
        {{PicnicBoxForFight}, {-55, 193}, {{-183, 193}}},
        {{TradeOwnItem, Express}, {-85, 125}, {{-355, 125}}},
        {{TradeOtherItem}, {-55, 125}, {{-325, 125}}},
        {{VenderBody}, {10, 140}, {{-270, 140}}},
        {{ThrowUnit, TGPrize, ShelfItem}, {30, 178}, {{-270, 178}}},
        {{BookCaseSaveItem, BookDeskSaveItem, PledgeItem}, {95, 193}, {{-195, 193}}},
        {{BeatItem}, {155, 162}, {{-155, 162}}},
        {{SewingItem, Repair, LostProperty, GasStorage}, {-90, 135}, {{-350, 135}}},
        {{ReduceItem, Checkin1}, {37, 170}, {{-367, 170}}},
        {{ReinforceItem}, {106, 135}, {{-150, 135}}},
        {{Enhance}, {-354, 100}, {{-90, 100}}},
        {{BankBig, StorageAbove, StorageBelow}, {-72, 186}, {{-348, 186}}},
        {{PicnicBoxItem, BankSmall}, {-390, 220}, {{-390, 220}}},
        {{SaleToNpc, PackingItem, TrashCan}, {-74, 135}, {{-350, 135}}},
        {{Compound}, {-96, 120}, {{-348, 120}}},
        {{Dismantle}, {-74, 134}, {{-330, 134}}},
        {{EquipStrong}, {-364, 135}, {{-72, 135}}},
        {{StateShowItemInfo}, {-378, 173}, {{-378, 173}}},
        {{TGPrize2}, {-199, 170}, {{-270, 170}}},
        {{Slotmach1, Slotmach2, Slotmach3, PrizeRollThird}, {-24, 170}, {{-94, 170}}},
        {{Checkin2}, {-24, 170}, {{0, 170}}},
        {{BossFight}, {-24, 170}, {}},
    };
    const auto place = std::ranges::find_if(
        places, [&](const Place& one) { return std::ranges::find(one.kinds, kind) != one.kinds.end(); });
    return place == std::end(places) ? nullptr : place;
}

}  // namespace

void CUI_PopInfo::ShowPopItemInfo(const PopItem& item, E_PopInfoShowkind kind, bool onRight) {
    std::string text =
        ItemInfoText::PopItemInfo(item.item, item.state, /*worn=*/kind == E_PopInfoShowkind::Equip);
    // With nothing to tell, a box that still shows another item closes as well.
    if (text.empty()) return PopInfoClose();
    m_item = item;
    // A kind without a row, such as Equip, keeps the last corner, so MoveTo has to come before
    // this call. BossFight has only a right corner and on the left does the same.
    if (const Place* place = PlaceOf(kind))
        m_topLeft = onRight ? place->right : place->left.value_or(m_topLeft);
    ShowText(std::move(text));
}

void CUI_PopInfo::ShowPopMakeThingInfo(uint16_t item, Vec2 topLeft) {
    ShowAt(topLeft, ItemInfoText::PopMakeThingInfo(item));
}

void CUI_PopInfo::ShowPopOfferInfo(uint16_t item, Vec2 topLeft) {
    ShowAt(topLeft, ItemInfoText::PopOfferInfo(item));
}

void CUI_PopInfo::ShowAt(Vec2 topLeft, std::string text) {
    // The empty item takes away the actions of the last one, so none of its buttons can show
    // beside this text.
    m_item = {};
    m_topLeft = topLeft;
    ShowText(std::move(text));
}

void CUI_PopInfo::ShowText(std::string text) {
    // A line break at the end would count as another line in the height of the box.
    if (text.ends_with('\n')) text.pop_back();
    m_text = std::move(text);
    m_window.reset();
    Appear();
}

// It lies over all windows, but belongs to one, which may open together with it.
void CUI_PopInfo::OnFrame() {
    if (!Visible()) return;
    // No value means that the form in front has yet to be noted, which differs from a noted empty
    // reference. It is noted in the first frame after ShowText, when a form that opened together
    // with the box can be in front already.
    if (!m_window) m_window = UIHandle::FormInFront();
    if (*m_window != UIHandle::FormInFront()) PopInfoClose();
}

void CUI_PopInfo::Disappear() {
    // The item is emptied before its place is deselected. If that leads back to
    // ClosePopInfoIfToggle, the selection no longer matches and the box is not closed a second
    // time.
    const auto selection = std::exchange(m_item, {}).selection;
    CBaseForm::Disappear();
    if (selection) selection->Set(false);
}

void CUI_PopInfo::ClosePopInfoIfToggle(Ref<Toggle> selection) {
    if (selection && selection == m_item.selection) PopInfoClose();
}

void CUI_PopInfo::ChangeUseBtnSprToRecover(bool recover) {
    m_item.recover = recover;
    g_Func::SetGOActive(Child("Btn_Use/Label"), !recover);
    g_Func::SetGOActive(Child("Btn_Use/Recover"), recover);
}

void CUI_PopInfo::OnCreateDo() {
    StayAt(Layer::ItemBox);
    PopInfoSprite = Child<Widget>("Sprite");
    PopInfoLabel = Child<Label>("Sprite/Label");
    OnClick("Btn_Use", &CUI_PopInfo::Answer, &PopItem::use);
    OnClick("Btn_take off", &CUI_PopInfo::Answer, &PopItem::takeOff);
    OnClick("Btn_strengthen", &CUI_PopInfo::Answer, &PopItem::strengthen);
    OnClick("Btn_SetHotKey", &CUI_PopInfo::SetItemHotKey);
    for (const char* part : {"Btn_Close1", "Sprite"}) OnClick(part, &CUI_PopInfo::PopInfoClose);
}

// The action comes first, while the item is still chosen.
void CUI_PopInfo::Answer(Callback PopItem::* action) {
    // A copy is called, because the action may itself close the box or show another item, which
    // replaces m_item while the action still runs.
    Callback(m_item.*action)();
    PopInfoClose();
}

void CUI_PopInfo::SetItemHotKey() { m_item.setHotKey(); }

// The buttons share a row below the text, and the box stays on the screen.
void CUI_PopInfo::OnAppearDo() {
    if (!PopInfoSprite || !PopInfoLabel) return;
    constexpr int kMargin = 14, kButtons = 44, kButtonY = 28, kEdge = 4;
    PopInfoLabel->SetText(m_text);
    ChangeUseBtnSprToRecover(m_item.recover);

    std::vector<Ref<SceneObject>> shown;
    const std::pair<const char*, const Callback&> buttons[] = {{"Btn_take off", m_item.takeOff},
                                                               {"Btn_Use", m_item.use},
                                                               {"Btn_SetHotKey", m_item.setHotKey},
                                                               {"Btn_strengthen", m_item.strengthen}};
    for (const auto& [name, action] : buttons) {
        const auto button = Child(name);
        g_Func::SetGOActive(button, !action.Dead());
        if (button && !action.Dead()) shown.push_back(button);
    }
    // A text 60 high gives a box of 60 + 28 = 88, or 132 with the row of buttons.
    const int height =
        RoundEven(PopInfoLabel->PrintedSize().y) + 2 * kMargin + (shown.empty() ? 0 : kButtons);
    PopInfoSprite->SetHeight(height);
    const float width = static_cast<float>(PopInfoSprite->Width());
    // Each button stands in the middle of an equal share of the width: two in a box 300 wide lie
    // at 75 and 225. With a height of 132, y is 28 - 132 = -104.
    for (size_t i = 0; i < shown.size(); ++i)
        shown[i]->SetPosition({width * (i + 0.5f) / shown.size(), static_cast<float>(kButtonY - height), 0});

    // Positions count from the middle of the screen. At 800 by 480 the limits are 396 and 236, so
    // a box 300 wide and 132 high has its left edge between -396 and 96 and its top between -104
    // and 236. If it is larger than the screen, the left and upper edges win.
    const float x = Screen::Width() / 2 - kEdge, y = Screen::Height() / 2 - kEdge;
    PopInfoSprite->Object().SetPosition(
        {std::max(std::min(m_topLeft.x, x - width), -x), std::min(std::max(m_topLeft.y, height - y), y), 0});
}
