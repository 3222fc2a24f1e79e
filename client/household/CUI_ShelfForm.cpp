/*
 * Shows the two places of one shelf, to the owner for selling and to a visitor for buying. The
 * state that decides what is seen is m_shelf and m_bySellGridIdx; OnAppearDo redraws everything
 * from these and from CShelfManager, and it runs again when the goods or the player's gold change.
 * Selling goes from DoItemUp through DoSelectBodyItem to DoConfirm. Buying and taking down first
 * ask the player, guarded by SameGoods, and only then send a request. No request changes the goods
 * here: the picture follows CShelfManager.
 */
#include "client/household/CUI_ShelfForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/app/TradeRules.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/household/ThisHouse.h"
#include "client/hud/ItemInfoText.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/ThingRecords.h"
#include "engine/text/Label.h"
#include "engine/widgets/TextInput.h"

using namespace g_Func;
using gString::STR;
using Cell = Ref<CTCY_EquipImage>;

namespace {

constexpr int C_LvLimit = 100;
constexpr int kSwitchedOff = 1200686, kTooYoungToSell = 1400706, kTooYoungToBuy = 1400714, kNotOwner = 90292;
constexpr int kChooseFirst = 1400704, kNoPrice = 80087, kNegativePrice = 80088, kEarnsTooMuch = 1400901;
constexpr int kNeverForSale = 80377, kNotForSale = 80378, kTakeDown = 90295, kBuy = 1400713,
              kWasTakenDown = 1310001;
constexpr int kBagFull = 90324, kTooPoor = 40077, kSpendsTooMuch = 1400900;

// The parts of the second place have a 2 behind their names.
std::string PartOf(const std::string& name, int place) { return place == 1 ? name : name + "2"; }

// Widened before multiplying: 3 pieces at 1000000000 make 3000000000, which does not fit in 32
// bits.
int64_t PriceOfAll(const CStallInFurItem& goods) { return int64_t{goods.StallPrice} * goods.ItemQuant; }

// What may still change hands; nothing without a limit.
std::optional<int64_t> Allowance(uint32_t rTradeRules::* which, int64_t promised = 0) {
    // The same member pointer reads the limit from one record and the amount already used from the
    // other, so both always speak of the same kind of money.
    const auto rules = Manager<TradeRules>();
    const int64_t limit = rules->GetTradeRuleData(E_TradeRuleKind::Interchangeable).*which;
    if (!limit) return std::nullopt;
    // With a limit of 1000, 300 used and 200 promised, 500 is left. With 900 used the sum would be
    // -100, and 0 is returned instead; an empty result is kept for "no limit".
    return std::max<int64_t>(limit - rules->InterchangeableTradeRule().*which - promised, 0);
}

// The goods that are already up count as if they were sold, so that all offers together stay
// within the limit.
std::optional<int64_t> MayEarn() {
    return Allowance(&rTradeRules::Income, Manager<CShelfManager>()->GetTotalSellPrice());
}
std::optional<int64_t> MaySpend() { return Allowance(&rTradeRules::Expenditure); }

// Runs twice for one purchase, before the question and again after the answer. The conditions are
// all computed before Refuse is called, so none may depend on an earlier one. Without a limit,
// value_or(price) compares the price with itself and the last condition is false; with 400 left, a
// price of 500 is refused.
bool CheckCanBuy(const CStallInFurItem& goods) {  // the player is told why not
    const Cplayer& player = *QZ::InGamePlayer();
    const int64_t price = PriceOfAll(goods);
    return !Refuse({{player.TrueLv() < C_LvLimit, kTooYoungToBuy},
                    {!CThingManage::HasRoomFor(goods.ID, goods.ItemQuant), kBagFull},
                    {player.Gold() < price, kTooPoor},
                    {price > MaySpend().value_or(price), kSpendsTooMuch}});
}

}  // namespace

// The place and the chosen item of an earlier visit are dropped before the form appears, because
// OnAppearDo takes a nonzero m_bySellGridIdx to mean that the bag is open.
void CUI_ShelfForm::Open(uint16_t shelf) {
    if (!Manager<ServerSettings>()->CheckFunctionSwitch(E_FunctionSwitch::Shelf)) return Tell(kSwitchedOff);
    m_shelf = shelf;
    m_bySellGridIdx = 0;
    m_chosen.Release();
    Appear();
}

// The manager's events can come while the form is hidden, so both handlers test Visible() first.
void CUI_ShelfForm::OnCreate() {
    CUI_ItemGridForm::OnCreate();
    Manager<CShelfManager>()->onChange.Add(
        Action<CShelfManager::Change>::To(this, &CUI_ShelfForm::OnShelfChange));
    Manager<TradeRules>()->onChange.Add(Callback::To(this, &CUI_ShelfForm::FreshTradeRuleInfo));
}

void CUI_ShelfForm::OnCreateDo() {
    CreateBag(E_PopInfoShowkind::SaleToNpc, Action<int>::To(this, &CUI_ShelfForm::DoSelectBodyItem),
              Callback::Do(this, [this] { m_chosen.Release(); }));
    for (const char* close : {"Go_buy/Btn_Close_s", "Go_Sell/Btn_Close_s"})
        OnClick(close, &CBaseForm::Disappear);
    OnClick("Btn_DoConfirmItem", &CUI_ShelfForm::DoConfirm);
    OnClick("Btn_CloseSelectForm", &CUI_ShelfForm::DoItemUp, 0);
    for (int place = 1; place <= CShelfManager::kPlaces; ++place) {
        OnClick(PartOf("Btn_Buy", place), &CUI_ShelfForm::AskDoBuy, place);
        OnClick(PartOf("Btn_UP", place), &CUI_ShelfForm::DoItemUp, place);
        OnClick(PartOf("Btn_down", place), &CUI_ShelfForm::AskDoItemDown, place);
    }
}

// --- Showing

const CStallInFurItem* CUI_ShelfForm::GoodsAt(int place) const {
    return Manager<CShelfManager>()->ItemAt(m_shelf, place);
}

// The owner sees either his two places or the panel for choosing an item, never both. If the owner
// of the house is not found, both places are drawn as empty and the gold stays blank.
void CUI_ShelfForm::OnAppearDo() {
    const bool own = ThisHouse::IsOwn();
    const auto owner = FindPlayer(ThisHouse::OwnerId());
    SetGOActive(Child("Go_Sell"), own && !m_bySellGridIdx);
    SetGOActive(Child("Go_buy"), !own);
    SetGOActive(Child("Select_Panel"), m_bySellGridIdx != 0);
    for (int place = 1; place <= CShelfManager::kPlaces; ++place)
        ShowPlace(own ? "Go_Sell/" : "Go_buy/", place, owner ? GoodsAt(place) : nullptr);
    SetLabelShow(Child<Label>("Label_PlayerName"), ShownName(owner));
    SetLabelShow(Child<Label>("Go_buy/Lab_Gold"), owner ? std::to_string(QZ::InGamePlayer()->Gold()) : "");
    FreshTradeRuleInfo();
}

void CUI_ShelfForm::ShowPlace(const std::string& page, int place, const CStallInFurItem* goods) {
    SetGOActive(Child(PartOf("Btn_UP", place)), !goods);
    for (const char* button : {"Btn_down", "Btn_Buy"})
        SetGOActive(Child(PartOf(button, place)), goods != nullptr);
    const std::string thing = page + PartOf("Container_Sale", place) + "/SaleThing";
    SetGOActive(Child(thing), goods != nullptr);
    if (!goods) return;
    SetLabelShow(Child<Label>(thing + "/Lab_Name"), DataMgrs::ItemData->GetName(goods->ID));
    SetLabelShow(Child<Label>(thing + "/Lab_Desc"), ItemInfoText::Bonuses(goods->ID));
    // This is the price of one piece, while the question before buying names the whole sum: 3
    // pieces at 200 show 200 here and 600 there.
    SetLabelShow(Child<Label>(thing + "/Lab_Price"), std::to_string(goods->StallPrice));
    if (const Cell cell = CTCY_EquipImage::HandleCreate(Child(thing + "/IconPic"), E_Itemkind::ShelfItem)) {
        cell->canDrag = false;
        cell->ShowItem(goods->ID, goods->ItemQuant);
        // The tap comes long after this call, when the goods may be gone, so the handler keeps its
        // own copy of the record and not the pointer.
        cell->onTap = Action<Cell>::Do(this, [sold = goods->TheThing](Cell tapped) {
            tapped->ShowInfo(E_PopInfoShowkind::ShelfItem, true, {.state = StateOf(sold)});
        });
    }
}

// Fills the labels of both sides, whoever is looking: what a visitor may still spend and what the
// owner may still earn.
void CUI_ShelfForm::FreshTradeRuleInfo() {
    if (!Visible()) return;
    for (const auto& [label, left] :
         {std::pair{"Go_buy/Lab_Gold2", MaySpend()}, {"Select_Panel/Lab_Gold2", MayEarn()}})
        SetLabelShow(Child<Label>(label), left ? std::to_string(*left) : STR(Texts::kNoLimit));
}

void CUI_ShelfForm::OnFrame() {
    // The gold is compared only while the form is visible. The whole form is redrawn, not just the
    // gold label.
    if (Visible() && QZ::InGamePlayer() && m_gold.Changed(QZ::InGamePlayer()->Gold())) OnAppearDo();
}

void CUI_ShelfForm::OnShelfChange(CShelfManager::Change change) {
    if (!Visible()) return;
    if (change == CShelfManager::Change::TakenDown && !ThisHouse::IsOwn()) Tell(kWasTakenDown);
    OnAppearDo();
}

// --- The owner

// What was chosen before stays so.
void CUI_ShelfForm::DoItemUp(int place) {
    m_bySellGridIdx = place;
    if (const auto price = Child<TextInput>("Input_Money")) price->SetValue("");
    Form<CUI_PopInfo>()->PopInfoClose();
    OnAppearDo();
}

// The former choice is let go before any test, so a refused item leaves nothing chosen. ThingAt
// may be dereferenced only after CheckFree has accepted the slot.
void CUI_ShelfForm::DoSelectBodyItem(int slot) {
    m_chosen.Release();
    if (!CThingManage::CheckFree(slot)) return;
    const CThing& thing = *CThingManage::ThingAt(slot);
    // A verdict of 255 bars the kind of item for good, and 1 bars it as not for sale. An item with
    // any other verdict is still turned down if this piece was improved, for example with an
    // EnhanceLv of 3.
    const int verdict = DataMgrs::ItemData->IsCanPutInItemStall(thing.ID());
    const bool improved =
        thing.BeatLv || thing.Modeling || thing.MagicSparId || thing.SaddleBeatLv || thing.EnhanceLv;
    if (!Refuse({{verdict == 255, kNeverForSale}, {verdict == 1 || improved, kNotForSale}}))
        m_chosen.Take(slot);
}

// The limit is tested with the price of one piece.
void CUI_ShelfForm::DoConfirm() {
    const auto field = Child<TextInput>("Input_Money");
    // A missing field and text that is no number both become 0 and are refused as having no price.
    const int price = field ? ParseNumber<int>(field->Value()).value_or(0) : 0;
    // Everything is tested again at this moment, since the house and the furniture at this index
    // may have changed while the bag was open. A piece that is no longer a shelf is refused
    // without a message.
    if (Refuse({{QZ::InGamePlayer()->TrueLv() < C_LvLimit, kTooYoungToSell},
                {!ThisHouse::IsOwn(), kNotOwner},
                {DataMgrs::ItemData->IsShelfFur(ThisHouse::ItemOf(m_shelf)) != 1, Refusal::kSilently},
                {!m_chosen, kChooseFirst},
                {price == 0, kNoPrice},
                {price < 0, kNegativePrice},
                {price > MayEarn().value_or(price), kEarnsTooMuch}}))
        return;
    PacketWriter out;
    // The whole stack in the slot is offered, with its amount as one byte. The order and width of
    // these fields are the format of the message. The packet must be filled before m_chosen is
    // released, as the ID, slot and amount come from it.
    out.Write<uint16_t>(m_shelf, m_chosen.ID()).Write<uint8_t>(m_chosen.Slot(), m_chosen.Thing()->Quant());
    Manager<CConnect>()->SedMessage(62, 21, out.Write<int32_t>(price).Write<uint8_t>(m_bySellGridIdx));
    m_chosen.Release();
    DoItemUp(0);
}

// No request names a price, so an answer counts only for the very offer that was asked about.
Subject CUI_ShelfForm::SameGoods(int place) const {
    // Reads the manager afresh on each call, because a pointer to the goods might not outlive the
    // question. An empty place gives a tuple of zeros, which differs from a real offer.
    const auto offer = [shelf = m_shelf, place] {
        const CStallInFurItem* goods = Manager<CShelfManager>()->ItemAt(shelf, place);
        return goods ? std::tuple(goods->ID, goods->TheThing.SerialNo, goods->ItemQuant, goods->StallPrice)
                     : std::tuple<uint16_t, uint32_t, uint8_t, int32_t>();
    };
    // The offer is recorded once, when the question is put, and compared at each later test. If
    // the price goes from 200 to 250 meanwhile, or the form now shows another shelf, the answer no
    // longer counts.
    return [form = Ref(this), shelf = m_shelf, offer, asked = offer()] {
        return form && form->m_shelf == shelf && offer() == asked;
    };
}

void CUI_ShelfForm::AskDoItemDown(int place) {
    Form<CUI_PopInfo>()->PopInfoClose();
    if (GoodsAt(place))
        Ask(STR(kTakeDown), SameGoods(place), Callback::To(this, &CUI_ShelfForm::DoItemDown, place));
}

// Needs goods at the place; AskDoItemDown makes sure of that before asking, and SameGoods stands
// for it afterwards. The server is told the item's own index, not the place on the shelf.
void CUI_ShelfForm::DoItemDown(int place) {
    Manager<CConnect>()->SedMessage(62, 22,
                                    PacketWriter().Write<uint16_t>(GoodsAt(place)->ItemInStallaryIdx));
}

// --- A visitor

void CUI_ShelfForm::AskDoBuy(int place) {
    Form<CUI_PopInfo>()->PopInfoClose();
    if (const CStallInFurItem* goods = GoodsAt(place); goods && CheckCanBuy(*goods))
        Ask(STR(kBuy, DataMgrs::ItemData->GetName(goods->ID), goods->ItemQuant, PriceOfAll(*goods)),
            SameGoods(place), Callback::To(this, &CUI_ShelfForm::DoBuy, place));
}

void CUI_ShelfForm::DoBuy(int place) {
    const CStallInFurItem& goods = *GoodsAt(place);
    // Gold, room in the bag and the spending limit can change while the question is open, even
    // when the offer stays the same.
    if (!CheckCanBuy(goods)) return;
    PacketWriter out;
    // The ID and serial number go along with the index and amount, so the request names one
    // particular piece.
    out.Write<int32_t>(ThisHouse::OwnerId())
        .Write<uint16_t>(goods.ItemInStallaryIdx)
        .Write<uint8_t>(goods.ItemQuant);
    Manager<CConnect>()->SedMessage(
        62, 23, out.Write<uint16_t>(goods.TheThing.ID).Write<uint32_t>(goods.TheThing.SerialNo));
}
