/*
 * Sends the request for a trade and handles the server's messages about it. ClickTradePlayers
 * checks both players and sends the partner's number; the form opens only when RevStartTrade
 * brings the answer. RevTradeInfo writes the partner's items into the places kept by the player's
 * own record and then gives the form the sum, while RevFail tells the outcome and closes the form.
 * Nothing is stored here.
 */
#include "client/items/trade/CTradeItemManager.h"

#include <map>

#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"
#include "client/items/trade/CUI_TradeItemForm.h"

using namespace TradeTerms;

namespace {

bool IsSwitchedOff() {
    using namespace gGameSysConst;
    return Manager<CSystemFlagManager>()->GetSwitchFlagStatus(C_SystemFlag_Trade) == C_SystemFlag_Off;
}

void ReadOffered(PacketReader& in, CThing& place) {
    // The order of the reads is the layout of the packet. An empty place takes as many bytes as a
    // full one, so the id is tested only after all are read; leaving earlier would put the next
    // place out of step.
    const auto id = in.Read<uint16_t>();
    const auto quantity = in.Read<uint8_t>();
    ThingState state;
    state.Damage = in.Read<uint8_t>();
    state.Durable = in.Read<int32_t>();
    state.Firing = in.Read<uint16_t>();
    state.Element = in.Read<uint8_t>();
    state.ElementValue = in.Read<uint8_t>();
    state.MagicSparId = in.Read<uint16_t>();
    state.AvailTime = in.Read<double>();
    state.BeatLv = in.Read<uint8_t>();
    state.Differ = in.Read<uint8_t>();
    state.Modeling = in.Read<uint16_t>();
    state.GetItemID = in.Read<uint16_t>();
    if (!id) return;
    place.SetID(id);
    // The cast copies just the state part of the thing; id and quantity go through their own
    // setters.
    static_cast<ThingState&>(place) = state;
    place.SetQuant(quantity);
}

}  // namespace

void CTradeItemManager::ClickTradePlayers(Ref<CBasePlayer> cFocusPL) {
    constexpr int kSwitchedOff = 90174, kHallWithoutTrade = 10701;
    constexpr int kTooYoung = 2000027, kPlayedTooLittle = 1100044, kNoMarketHere = 90329, kNotHere = 72146,
                  kKeepsStall = 90077, kHeFishes = 90210, kHeKeepsStall = 90078, kHeGathers = 90338,
                  kHeWatches = 50087, kHeIsTooYoung = 2000028;
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    const auto scene = me->SceneNum();
    if (Refuse({{TrueLv(*me) < kLeastLevel, kTooYoung},
                {!me->isEnoughPlayTime, kPlayedTooLittle},
                {IsNoMarket(scene), kNoMarketHere},
                {gGameRuleFunc::IsQGameScene(scene) || gGameRuleFunc::IsDrifterScene(scene), kNotHere},
                {scene == kHallWithoutTrade, Texts::kNotHere},
                {me->KeepsStall(), kKeepsStall}}))
        return;
    // Comes after the player's own refusals, and also closes a trade form that is still open.
    if (IsSwitchedOff()) {
        Tell(kSwitchedOff);
        return Form<CUI_TradeItemForm>()->Disappear();
    }
    if (!cFocusPL || !cFocusPL->ID()) return;
    const CBasePlayer& other = *cFocusPL;
    if (Refuse({{other.isDoFishing, kHeFishes},
                {other.KeepsStall(), kHeKeepsStall},
                {other.m_bisAutoGather, kHeGathers},
                {other.War_Style() == E_WarType::War_Guest, kHeWatches},
                {TrueLv(other) < kLeastLevel, kHeIsTooYoung}}))
        return;
    Manager<CConnect>()->SedMessage(25, 1, PacketWriter().Write<int32_t>(other.ID()));
}

void CTradeItemManager::RevStartTrade(PacketReader& in) {
    const auto form = Form<CUI_TradeItemForm>();
    // A partner number of 0 opens nothing, as DoInTrade stops there.
    IsSwitchedOff() ? form->Disappear() : form->DoInTrade(in.Read<int32_t>());
}

void CTradeItemManager::RevFail(PacketReader& in) {
    constexpr int kCancelled = 3, kDeclined = 40378, kFailed = 40019;
    static const std::map<int, int> kTexts{{0, 40010},  {1, 40011},  {2, 40012},   {3, 40013}, {4, 40014},
                                           {5, 40015},  {6, 40016},  {7, 40017},   {8, 40018}, {9, 90171},
                                           {10, 90172}, {11, 90173}, {14, 1100041}};
    const auto form = Form<CUI_TradeItemForm>();
    // With trading switched off, the message matters only to a form that is still open.
    if (IsSwitchedOff() && !form->Visible()) return;
    const int reason = in.Read<uint8_t>();
    // Reason 3 has two meanings: before the form has opened it is a refused request (40378),
    // afterwards a broken-off trade (40013). Visible() must therefore be asked before the form is
    // closed below.
    if (reason == kCancelled && !form->Visible())
        Tell(kDeclined);
    else
        Tell(kTexts.contains(reason) ? kTexts.at(reason) : kFailed);
    // Not Disappear, which would send the server a cancellation for a trade it has just ended.
    form->DoDisappear();
}

void CTradeItemManager::RevTradeInfo(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    const auto form = Form<CUI_TradeItemForm>();
    // OnClose has emptied the partner's places, and a late offer must not fill them again.
    if (!form->Visible()) return;
    const auto count = in.Read<int32_t>(), gold = in.Read<int32_t>();
    // Goes over all places, so that a shorter offer leaves nothing of the one before. With a count
    // of 2, places 1 and 2 are read and the rest are only cleared.
    for (int place = 1; place <= CUI_TradeItemForm::kPlaces; ++place) {
        CThing& offered = *me->TradeItemOtherSpace.at(place);
        offered.Clear();
        if (place <= count) ReadOffered(in, offered);
    }
    // A negative sum would take the player's gold.
    gold < 0 ? form->Disappear() : form->SetOtherOffer(gold);
}
