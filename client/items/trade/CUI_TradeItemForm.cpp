/*
 * Runs one trade from its opening to its end: the player fills his places from the bag and names a
 * sum, confirms that offer, sees the partner's, and agrees. Three flags hold the progress; State()
 * derives the current step from them and ShowState draws it, so it has to be called after a flag
 * changes. iTradeID is the partner and also says whether the server must still hear of a
 * cancellation. DoDisappear clears it before closing, while a plain Disappear leaves it for
 * OnClose to act on.
 */
#include "client/items/trade/CUI_TradeItemForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/app/TradeRules.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/map/CMap.h"
#include "engine/input/Collider.h"
#include "engine/input/WidgetEvents.h"
#include "engine/text/Label.h"
#include "engine/widgets/TextInput.h"

using namespace TradeTerms;
using g_Func::SetGOActive;
using g_Func::SetLabelShow;
using Cell = Ref<CTCY_EquipImage>;

namespace {

constexpr int kVehicleInUse = 90076, kTooLittleGold = 40004, kNegative = 80088, kMaySpendNoMore = 2000041,
              kMayEarnNoMore = 2000040, kNoRoom = 90103;

enum Decision { kCarryOut = 1, kCancel };
void Decide(Decision decision) {
    Manager<CConnect>()->SedMessage(25, 3, PacketWriter().Write<uint8_t>(decision));
}

// So that nobody takes 1000 for 10000.
Color ColorOfSum(int gold) {
    // From the largest down, as the first match wins: 10,000 takes the third colour, 9,999 the
    // fourth, and less than 1,000 is black.
    static const std::pair<int, Color> kColors[] = {{1'000'000, {0.949f, 0, 0.137f, 1}},
                                                    {100'000, {0.961f, 0, 1, 1}},
                                                    {10'000, {0.224f, 0, 1, 1}},
                                                    {1'000, {0.2f, 0.671f, 0, 1}}};
    for (const auto& [least, color] : kColors)
        if (gold >= least) return color;
    return {0, 0, 0, 1};
}

bool IsOnVehicle(const Cplayer& player) { return player.isTrafficTool() != E_TrafficUse::None; }

}  // namespace

void CUI_TradeItemForm::DoInTrade(int iID) {
    DoDisappear();  // a cancellation names no partner, and would end the new trade
    if (!iID || !QZ::InGamePlayer()) return;
    Manager<TradeRules>()->C_SSendGetRemainSellValue(E_WhoGetRemainSellValue::TradeForm);
    // Set after DoDisappear, which clears it, and before Appear, since OnAppearDo looks up the
    // partner by it.
    iTradeID = iID;
    m_session = InThisSession({});
    CMap::StayHere();  // a door on the way would end it
    Appear();
    if (IsOnVehicle(*QZ::InGamePlayer())) Tell(kVehicleInUse);  // in time, since the end of a trade needs it
}

// For an end that the server needn't be told of: with the partner cleared first, OnClose sends
// nothing.
void CUI_TradeItemForm::DoDisappear() {
    iTradeID = 0;
    Disappear();
}

void CUI_TradeItemForm::OnClose() {
    // The exchange clears the partner before anything is sent, so a second close can't cancel
    // again. In another session the trade is no longer there to cancel.
    if (std::exchange(iTradeID, 0) && m_session()) Decide(kCancel);
    m_iOtherMoney = 0;
    m_isConfirm = m_isRevMsg = m_hasAgreed = false;
    // The partner's items lie in the player's record, not in this form, and would otherwise show
    // up in the next trade.
    if (const auto me = QZ::InGamePlayer())
        for (const auto& thing : me->TradeItemOtherSpace) thing->Clear();
}

void CUI_TradeItemForm::SetOtherOffer(int gold) {
    m_iOtherMoney = gold;
    m_isRevMsg = true;
    m_hasAgreed = false;  // that was to another offer
    ShowState();
    WidgetEvents::LetRead(Child("Btn_TradeItem"));
}

// --- What it shows

void CUI_TradeItemForm::OnCreateDo() {
    m_bag = ItemCells::CreateBag(Child("background/Items"), E_PopInfoShowkind::TradeOwnItem,
                                 Action<int>::To(this, &CUI_TradeItemForm::SetUseItem));
    LinkSides();
    OnClick("Btn_Close", &CUI_TradeItemForm::Disappear);
    OnClick("Btn_Confirm", &CUI_TradeItemForm::DoConfirm);
    OnSpend("Btn_TradeItem", &CUI_TradeItemForm::DoTrade);
    // The masks show while their buttons can't be used, and take the tap to tell what is being
    // waited for.
    OnClick("ConfirmMask", &CUI_TradeItemForm::MaskMessage);
    OnClick("TradeMask", &CUI_TradeItemForm::MaskMessage);
}

void CUI_TradeItemForm::LinkSides() {
    // As many strips as places with one cell in each makes a single row.
    if (const auto cells =
            ItemCells::DoCreateGrids(Child("OtherSide/Items"), E_Itemkind::TradeOtherItem, kPlaces, 1)) {
        cells->largeItemsSpread = false;
        cells->OnTap(Action<Cell>::Do(
            this, [](Cell cell) { cell->ShowInfo(E_PopInfoShowkind::TradeOtherItem, true); }));
        for (const Cell& cell : cells->All()) cell->canDrag = false;
    }
    const auto cells = ItemCells::DoCreateGrids(Child("MySide/Items"), E_Itemkind::None, kPlaces, 1);
    if (!cells) return;
    cells->largeItemsSpread = false;
    for (int place = 0; place < kPlaces; ++place) {
        // Places count from 0 and cells from 1, so place 0 is shown by cell "1".
        const Cell cell = cells->At(place + 1);
        cell->canDrag = cell->showsLock = false;
        // The cell asks for its thing through this, so a change in m_offer needs no copying into
        // the cell. It gets null when the form is gone.
        cell->SetSource([form = Ref(this), place] { return form ? form->m_offer[place].Thing() : nullptr; });
        cell->onTap = Action<Cell>::Do(this, [this, place](Cell tapped) { CancelUseItem(place, tapped); });
        // A drop does the same as a tap in the bag: the item goes to the first free place, not to
        // the one it was dropped on.
        cell->OnDropFromBag(Action<int>::To(this, &CUI_TradeItemForm::SetUseItem));
    }
}

void CUI_TradeItemForm::OnAppearDo() {
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    const auto partner = FindPlayer(iTradeID);
    SetLabelShow(Child<Label>("OtherSide/Label_Name"), ShownName(partner));
    SetLabelShow(Child<Label>("MySide/Label_Name"), me->Name.Shown());
    // A sum typed in an earlier trade must not be carried into this one.
    if (const auto input = Child<TextInput>("Money_Input")) input->SetValue("");
    const bool withGold = Manager<ServerSettings>()->CheckFunctionSwitch(E_FunctionSwitch::TradeGold);
    for (const char* part : {"background/Gold", "OtherSide/Gold", "MySide/Gold"})
        SetGOActive(Child(part), withGold);
    ShowState();
    ShowGold();
}

void CUI_TradeItemForm::OnLateFrame() {
    CUI_ItemGridForm::OnLateFrame();
    if (!Visible()) return;
    const auto me = QZ::InGamePlayer();
    // The trade is already lost in these cases, so it closes without a word to the server. A
    // fight, below, ends a trade that still runs, and there the cancellation has to go out.
    if (!me || !iTradeID || !m_session()) return DoDisappear();
    if (QZ::IsFighting()) return Disappear();
    if (m_gold.Changed(me->Gold(), MayEarn(), MaySpend())) ShowGold();
}

void CUI_TradeItemForm::ShowGold() {
    SetLabelShow(Child<Label>("Label_MoneyNumber"), std::to_string(QZ::InGamePlayer()->Gold()));
    SetLabelShow(Child<Label>("Label_LimitIncome"), MayEarn().Text());
    SetLabelShow(Child<Label>("Label_LimitExpenditure"), MaySpend().Text());
}

CUI_TradeItemForm::E_TradeItem_Kind CUI_TradeItemForm::State() const {
    using enum E_TradeItem_Kind;
    // The player's own confirmation is asked first. If the partner's offer arrives before it, the
    // state stays Confirm, and confirming then leads straight to Trade. A new offer from the
    // partner takes back the agreement, so WaitTrade becomes Trade again.
    return !m_isConfirm ? Confirm : !m_isRevMsg ? WaitConfirm : !m_hasAgreed ? Trade : WaitTrade;
}

void CUI_TradeItemForm::ShowState() {
    const auto offer = [this](const char* button, const char* mask, bool usable) {
        if (const auto found = Child<Button>(button)) found->SetUsable(usable);
        SetGOActive(Child(mask), !usable);
    };
    offer("Btn_Confirm", "ConfirmMask", State() == E_TradeItem_Kind::Confirm);
    offer("Btn_TradeItem", "TradeMask", State() == E_TradeItem_Kind::Trade);
    SetGOActive(Child("MySide/Confirmed"), m_isConfirm);
    SetGOActive(Child("OtherSide/Confirmed"), m_isRevMsg);
    // The sum is sent with the confirmation, so it can't be edited after that.
    if (const auto area = Child<Collider>("Money_Input")) area->SetEnabled(!m_isConfirm);
    if (const auto sum = Child<Label>("OtherSide/Gold/Label_Money")) {
        sum->SetText(std::to_string(m_iOtherMoney));
        sum->SetColor(ColorOfSum(m_iOtherMoney));
    }
}

void CUI_TradeItemForm::MaskMessage() {
    constexpr int kConfirmFirst = 90104, kWaitForOther = 90105, kWaitForTrade = 90106;
    using enum E_TradeItem_Kind;
    // In the state Trade no row applies and nothing is told.
    Refuse({{State() == Confirm, kConfirmFirst},
            {State() == WaitConfirm, kWaitForOther},
            {State() == WaitTrade, kWaitForTrade}});
}

// --- The player's steps

void CUI_TradeItemForm::SetUseItem(int slot) {
    const auto thing = CThingManage::ThingAt(slot);
    // A confirmed offer is fixed, as the server has it by then.
    if (m_isConfirm || !thing) return;
    // Counts for vehicles only: none can be offered while the player is on one, or while this very
    // one is marked Throw.
    const bool inUse = IsOnVehicle(*QZ::InGamePlayer()) || thing->isUsed == E_TrafficUse::Throw;
    if (Refuse({{IsVehicle(thing->ID()) && inUse, kVehicleInUse},
                {IsImproved(*thing), kBoundText},
                {thing->SelectedKind() == gLockConst::SelectedKind_Trade, CThingManage::kBusyText}}) ||
        !CThingManage::CheckFree(slot))
        return;
    if (IsRestricted(thing->ID())) return Tell(kBoundText);
    // Takes the first free place; when all are taken, nothing happens. An item already held for a
    // trade was refused above, so it can't fill two places.
    for (ItemSlot& place : m_offer)
        if (!place) return void(place.Put(slot));
}

void CUI_TradeItemForm::CancelUseItem(int place, Cell cell) {
    // After the confirmation a tap only tells about the item and no longer takes it back.
    if (m_isConfirm) return cell->ShowInfo(E_PopInfoShowkind::TradeOtherItem, true);
    // Read before the release, which empties the place. It is 0 for an empty place, and then there
    // is nothing to tell about.
    const int slot = m_offer[place].Slot();
    m_offer[place].Release();
    if (slot) m_bag->ShowInfo(slot);
}

void CUI_TradeItemForm::DoConfirm() {
    if (m_isConfirm) return;
    const Cplayer& me = *QZ::InGamePlayer();
    const auto input = Child<TextInput>("Money_Input");
    // Text that can't be read as a number counts as 0, so the offer goes out without gold.
    const int gold = input ? ParseNumber<int32_t>(input->Value()).value_or(0) : 0;
    // Below the least level only an offer without gold passes; one with gold gets the same text as
    // a sum over the spending limit.
    if (Refuse({{gold < 0, kNegative},
                {gold > me.Gold(), kTooLittleGold},
                {(gold && me.TrueLv() < kLeastLevel) || !MaySpend().Covers(gold), kMaySpendNoMore}}))
        return;
    if (input) {
        input->Unfocus();
        input->SetValue(std::to_string(gold));  // what was no number counts as none, and must show so
    }
    PacketWriter out;
    // The count covers filled places only, and must match the slots written below. An offer of 500
    // gold with slots 3 and 12 is sent as 500, 2, 3, 12.
    out.Write<int32_t>(gold).Write<uint8_t>(std::ranges::count_if(m_offer, &ItemSlot::Slot));
    for (ItemSlot& place : m_offer) {
        if (place) out.Write<uint8_t>(place.Slot());
        place.ServerKnows(gLockConst::Lock_Trading);
    }
    Manager<CConnect>()->SedMessage(25, 2, out);
    // Has to be set before ShowState, which then locks the sum and swaps the first button for its
    // mask.
    m_isConfirm = true;
    Form<CUI_PopInfo>()->PopInfoClose();
    ShowState();
}

void CUI_TradeItemForm::DoTrade() {
    if (State() != E_TradeItem_Kind::Trade) return;
    const Cplayer& me = *QZ::InGamePlayer();
    const auto isThere = [](const Ref<CThing>& thing) { return thing->ID() != 0; };
    // Bag slots count from 1, so the entry at 0 is left out: 51 entries with 48 items leave 2
    // free, too few for 3 offered things. The player's own offered items still lie in the bag and
    // count as taking up room.
    const auto empty = std::ssize(me.Thing) - 1 - std::ranges::count_if(me.Thing, isThere);
    // Tested at this last step because the partner's offer is known only now, and the player may
    // have mounted a vehicle since he confirmed.
    if (Refuse({{empty < std::ranges::count_if(me.TradeItemOtherSpace, isThere), kNoRoom},
                {!MayEarn().Covers(m_iOtherMoney), kMayEarnNoMore},
                {IsOnVehicle(me), kVehicleInUse}}))
        return;
    Decide(kCarryOut);
    // Only notes the agreement. The form stays open until the server reports the end, or the
    // partner changes his offer.
    m_hasAgreed = true;
    ShowState();
}
