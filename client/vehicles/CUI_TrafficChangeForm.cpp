/*
 * Leads the player over three pages, vehicle, colour and pattern, to a new look for a vehicle of
 * his bag. The handlers change nowPage, formChooseIdx or m_skin and then call ShowPage, which
 * redraws the form from them. A locked look can't be passed or confirmed: AskPrice asks for its
 * price, the reply raises a question, DoUse asks for the unlocking, and SuccessfullyUnlock marks
 * the entry. DoConfirm writes the finished look into the item and sends it.
 */
#include "client/vehicles/CUI_TrafficChangeForm.h"

#include <ranges>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/VehicleSkins.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gTrafficToolConst.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/vehicles/VehiclePictures.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using namespace VehicleSkins;

namespace {

constexpr int kIsInUse = 60069, kNotInBag = 73151, kChooseOne = 73152, kUnlocked = 73155, kUnlockFor = 73158,
              kTooFewItems = 73160;
constexpr int kFailures[] = {73156, 73159, kTooFewItems};  // by the server's reason, from 1
constexpr int kIconSize = 56, kPreviewSize = 150;

void Send(const PacketText& fields) { Manager<CConnect>()->SedMessage(15, 25, fields); }

// Searches downwards, so of several equal items the one in the highest slot is taken. Slots count
// from 1, and 0 means he has none.
int LastSlotOf(uint16_t item) {
    for (int slot = gTrafficToolConst::GTrafficCount; slot > 0; --slot)
        if (CThingManage::IdAt(slot) == item) return slot;
    return 0;
}

// Choices count from 1, and 0 means nothing is chosen yet. at() throws for 0, so callers must make
// sure of a choice first.
const Paintable& Choice(int number) { return kVehicles.at(number - 1); }
std::string CardOf(int choice) { return Format("Traffic{0:D}", choice); }

}  // namespace

// --- What the server says

void CUI_TrafficChangeForm::AskUnlockList() { Send(PacketWriter().Write<uint8_t>(kAskList)); }

void CUI_TrafficChangeForm::RevUnlockedAryAndOpenForm(PacketReader& in) {
    // Entry 0 is unused; the packet holds one flag for each of the others, in order.
    for (bool& unlocked : trafficSkinUnlockedAry | std::views::drop(1)) unlocked = in.Read<bool>();
    m_turn = EventTurn::Take();
    Appear();
}

void CUI_TrafficChangeForm::RevUnlockItemCost(PacketReader& in) {
    // The priced look is copied here, so a later request can't change what this question is about.
    // The order of the tests matters: on the vehicle page GetTypeIsUnlocked is true, which stops
    // WhatIsShown from looking up a choice that may be 0.
    const auto sameLook = [this, asked = m_priced] {
        return Visible() && !GetTypeIsUnlocked() && WhatIsShown(kAskCost) == asked;
    };
    // The player may have switched the look, turned the page or closed the form before the price
    // came; then it is dropped. The same test goes along with the question.
    if (!sameLook()) return;
    const auto quantity = in.Read<uint16_t>();
    Ask(gString::STR(kUnlockFor, quantity, DataMgrs::ItemData->GetName(kUnlockItem)),
        Both(SameObject(this), sameLook), Callback::To(this, &CUI_TrafficChangeForm::DoUse, quantity));
}

void CUI_TrafficChangeForm::SuccessfullyUnlock(PacketReader& in) {
    const auto entry = in.Read<uint16_t>();
    if (entry < 1 || entry >= trafficSkinUnlockedAry.size()) return;
    trafficSkinUnlockedAry[entry] = true;
    // The entry is kept even when the form is hidden; only the redraw, which takes away the lock
    // and the dimming, needs it open.
    if (Visible()) ShowPage();
    Tell(kUnlocked);
}

void CUI_TrafficChangeForm::ShowFailedMsg(PacketReader& in) { TellReason(in.Read<uint8_t>(), kFailures); }

void CUI_TrafficChangeForm::HandleCantUseTrafficChangeEvent(PacketReader& in) {
    if (const auto events = Manager<CEventManage>(); events->DoingEvent()) events->RunEvent();
    if (in.Read<uint8_t>() == 1) Tell(kIsInUse);
}

// --- The pages

void CUI_TrafficChangeForm::SetVisible(bool visible) {
    if (!visible) m_turn.End();
    CBaseForm::SetVisible(visible);
}

void CUI_TrafficChangeForm::OnCreateDo() {
    for (int choice = 1; choice <= std::ssize(kVehicles); ++choice)
        OnClick(CardOf(choice), &CUI_TrafficChangeForm::DoChoose, choice);
    OnClick("Btn_X", &CUI_TrafficChangeForm::Disappear);
    OnClick("Btn_Next", &CUI_TrafficChangeForm::NextPage);
    OnClick("Btn_Prev", &CUI_TrafficChangeForm::PrevPage);
    OnClick("Btn_LAttr_1", &CUI_TrafficChangeForm::Switch, -1);
    OnClick("Btn_RAttr_1", &CUI_TrafficChangeForm::Switch, 1);
    OnClick("Btn_Confirm", &CUI_TrafficChangeForm::DoConfirm);
}

void CUI_TrafficChangeForm::OnAppearDo() {
    nowPage = kVehicle;
    // m_skin may still hold the last look, but the vehicle page doesn't use it and NextPage clears
    // it on the way out.
    formChooseIdx = 0;
    ShowPage();
}

void CUI_TrafficChangeForm::ShowPage() {
    const std::pair<const char*, bool> parts[] = {
        {"Choices", nowPage == kVehicle},  {"Show_stage", nowPage != kVehicle},
        {"Lab_Color", nowPage == kColor},  {"Lab_Pattern", nowPage == kPattern},
        {"Btn_Next", nowPage != kPattern}, {"Btn_Confirm", nowPage == kPattern},
        {"Locked", !GetTypeIsUnlocked()}};
    for (const auto& [name, shown] : parts) g_Func::SetGOActive(Child(name), shown);

    for (int choice = 1; choice <= std::ssize(kVehicles); ++choice) {
        const uint16_t item = Choice(choice).item;
        const bool owned = LastSlotOf(item) != 0;
        g_Func::SetGOActive(Child(CardOf(choice) + "/Mark"), choice == formChooseIdx);
        g_Func::SetGOActive(Child(CardOf(choice) + "/Missing"), !owned);
        const auto icon = Child<Sprite>(CardOf(choice) + "/Icon");
        owned ? ShowItemIcon(icon, item, kIconSize) : ShowNoIcon(icon);
    }

    const auto preview = Child<Sprite>("Traffic_Body");
    // On the vehicle page nothing may be chosen yet, so this must return before Choice is called
    // below.
    if (nowPage == kVehicle || !preview) return;
    g_Func::SetLabelShow(Child<Label>("Name"), DataMgrs::ItemData->GetName(Choice(formChooseIdx).item));
    const float light = GetTypeIsUnlocked() ? 1 : 0.5f;
    preview->SetColor({light, light, light, 1});
    VehiclePictures::Fetch(preview, Choice(formChooseIdx).picture, m_skin,
                           Action<Ref<Sprite>>::Do(
                               this, [](Ref<Sprite> sprite) { VehiclePictures::Fit(sprite, kPreviewSize); }));
}

bool CUI_TrafficChangeForm::GetTypeIsUnlocked() const {
    // 0 is the plain look, which needs no unlocking. The vehicle page counts as 0 too, so nothing
    // is locked there.
    const int number = nowPage == kColor ? m_skin.color : nowPage == kPattern ? m_skin.pattern : 0;
    return number == 0 || trafficSkinUnlockedAry.at(
                              EntryOf(formChooseIdx, nowPage == kColor ? kColorPart : kPatternPart, number));
}

void CUI_TrafficChangeForm::DoChoose(int choice) {
    if (!LastSlotOf(Choice(choice).item)) return Tell(kNotInBag);
    formChooseIdx = choice;
    ShowPage();
}

void CUI_TrafficChangeForm::NextPage() {
    if (formChooseIdx == 0) return Tell(kChooseOne);
    // A locked colour can be looked at but not taken to the pattern page, which DoConfirm relies
    // on.
    if (!GetTypeIsUnlocked()) return AskPrice();
    if (nowPage == kVehicle) {
        // The item is fixed when the vehicle page is left, and DoConfirm looks it up again. The
        // look starts plain, so nothing carries over from another vehicle.
        m_vehicle = ChosenThing(LastSlotOf(Choice(formChooseIdx).item));
        m_skin = {};
    }
    nowPage = nowPage == kVehicle ? kColor : kPattern;
    ShowPage();
}

void CUI_TrafficChangeForm::PrevPage() {
    nowPage = nowPage == kPattern ? kColor : kVehicle;
    // Going back drops the colour as well: from the pattern page he returns to a plain vehicle.
    m_skin = {};
    ShowPage();
}

void CUI_TrafficChangeForm::Switch(int step) {
    // Goes round from 0 to kColors. Adding kColors + 1 keeps the sum from going negative: if there
    // were 5 colours, a step back from 0 gives (0 + 6 - 1) % 6 = 5, and a step on from 5 gives 12
    // % 6 = 0.
    if (nowPage == kColor)
        m_skin.color = static_cast<uint8_t>((m_skin.color + kColors + 1 + step) % (kColors + 1));
    // There are only two states, so both arrows do the same.
    if (nowPage == kPattern) m_skin.pattern = !m_skin.pattern;
    ShowPage();
}

// --- Requests

PacketText CUI_TrafficChangeForm::WhatIsShown(uint8_t request) const {
    // Used for the price request, for the unlock request and to compare looks. Any page but the
    // colour page is taken for the pattern page, and a vehicle must have been chosen.
    PacketWriter out;
    out.Write<uint8_t>(request).Write<uint16_t>(Choice(formChooseIdx).item);
    return nowPage == kColor ? out.Write<uint8_t>(kColorPart, m_skin.color)
                             : out.Write<uint8_t>(kPatternPart, m_skin.pattern);
}

// The answer doesn't name its look.
void CUI_TrafficChangeForm::AskPrice() {
    const PacketText look = WhatIsShown(kAskCost);
    // m_priced changes only when the request really went out, so it stays the look that the last
    // one asked about.
    if (m_price.Send(15, 25, look)) m_priced = look;
}

void CUI_TrafficChangeForm::DoUse(uint16_t quantity) {
    // The price was only quoted before, and he may have spent the items since.
    if (QZ::InGamePlayer()->GetItemQuant(kUnlockItem) < quantity) return Tell(kTooFewItems);
    Send(PacketWriter().WriteBytes(WhatIsShown(kUnlock)).Write<uint16_t>(quantity));
}

void CUI_TrafficChangeForm::DoConfirm() {
    // Only the pattern is tested here. The colour passed this test in NextPage and can't change on
    // the pattern page.
    if (!GetTypeIsUnlocked()) return AskPrice();
    const auto thing = m_vehicle.Thing();
    // The vehicle may have left the bag since it was chosen.
    if (!thing) return Tell(kNotInBag);
    // The server doesn't answer when it agrees.
    thing->Element = m_skin.color;
    thing->ElementValue = m_skin.pattern;
    Send(PacketWriter().Write<uint8_t>(kPaint, m_vehicle.Slot(), m_skin.color, m_skin.pattern));
    Disappear();
}
