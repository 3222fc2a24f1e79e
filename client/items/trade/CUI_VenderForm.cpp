/*
 * Shows one stall in four modes and turns the player's clicks into changes of CVenderManager or
 * into requests. CurrentMode works out the mode anew from the manager, the player and the waiting
 * request, so no stored mode can go stale. To sell, DoChooseItem opens a place, DoSelectBodyItem
 * picks a thing, DoConfirmItem stores it with a price, and DoSetShop sends the lot. To buy, AskBuy
 * puts the question and DoBuy sends the request. OnLateFrame redraws when mode, articles or
 * allowances differ from the last look.
 */
#include "client/items/trade/CUI_VenderForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/rules/TextRules.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/MainButton.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/hud/ItemInfoText.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/map/CMap.h"
#include "client/pvp/arena/CPkManager.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/TextInput.h"

using namespace TradeTerms;
using g_Func::SetGOActive;
using g_Func::SetLabelShow;
using gString::STR;

namespace {

const MainButton<CUI_VenderForm> kButton("Btn_21");

constexpr int kPlaces = CVenderManager::kPlaces;
constexpr int kNoStallsHere = 1200686, kMyStall = 80086, kNoPrice = 80087, kNegative = 80088, kUnfit = 80377,
              kMayEarnNoMore = 1400901, kBuyIt = 1400708;

CVenderManager& Stalls() { return *Manager<CVenderManager>(); }

std::string Numbered(std::string_view name, int place) { return std::string(name) + std::to_string(place); }

// These two tell the player why not.
bool CheckFreeToKeepStall(const Cplayer& me) {
    constexpr int kWaitsForFight = 1400710, kInArenaQueue = 1400697, kInDungeon = 1400698,
                  kCooperates = 1400699, kInFight = 1400707, kPlayedTooLittle = 1400705,
                  kTooYoungToSell = 1400706, kNoStallsInScene = 90072, kNoMarketHere = 90328,
                  kNotHere = 72230, kInSiege = 1200037, kBathes = 90266, kSits = 1400709,
                  kPlaysByItself = 90228, kFishes = 90211, kGathers = 90339, kInTeam = 90069,
                  kHasStall = 90059, kRides = 72147, kInVehicle = 90062, kInCrew = 1400703;
    // A limit value of 6 contains this bit, since 6 & 2 is 2, and forbids stalls; 5 & 2 is 0 and
    // does not.
    constexpr int kNoStalls = 2;  // a bit of a scene's limits
    const auto scene = me.SceneNum();
    return !Refuse({{me.m_byWaittingFight != 0, kWaitsForFight},
                    {Manager<CPkManager>()->IsInPkQueue(), kInArenaQueue},
                    {me.DupStatus.Status != 0, kInDungeon},
                    {me.m_iCooperateFightIdx >= 1, kCooperates},
                    {me.War_Style() != E_WarType::War_None, kInFight},
                    {!me.isEnoughPlayTime, kPlayedTooLittle},
                    {me.TrueLv() < kLeastStallLevel, kTooYoungToSell},
                    {(DataMgrs::SceneData->FindLimitType(scene) & kNoStalls) != 0, kNoStallsInScene},
                    {IsNoMarket(scene), kNoMarketHere},
                    {gGameRuleFunc::IsDrifterScene(scene) || gGameRuleFunc::IsQGameScene(scene), kNotHere},
                    {gGameRuleFunc::IsCastleWarScene(scene), kInSiege},
                    {me.isDoBathinHome, kBathes},
                    {me.mSitHomeIdx != 0, kSits},
                    {CAutoPlayManager::Works(), kPlaysByItself},
                    {me.isDoFishing, kFishes},
                    {me.m_bisAutoGather, kGathers},
                    {me.m_TeamStatus != E_TeamStatus::None, kInTeam},
                    {me.KeepsStall(), kHasStall},
                    {me.isRiding(), kRides},
                    {me.isTrafficTool() != E_TrafficUse::None || me.m_bUseTraOrg, kInVehicle},
                    {me.m_byTraOrgIdx != 0, kInCrew}});
}

bool CheckCanBuy(const StallArticle& article) {
    constexpr int kTooYoungToBuy = 1400714, kBagIsFull = 90324, kTooLittleGold = 40004,
                  kSpendsTooMuch = 1400900;
    // Checked before the question and again in DoBuy, because gold, bag and allowance can change
    // while the question is open. An offer without a price is refused without a word.
    const Cplayer& me = *QZ::InGamePlayer();
    return !Refuse({{me.TrueLv() < kLeastStallLevel, kTooYoungToBuy},
                    {article.Price < 1, Refusal::kSilently},
                    {!CThingManage::HasRoomFor(article.ID, article.Quant), kBagIsFull},
                    {me.Gold() < article.Total(), kTooLittleGold},
                    {!MaySpend().Covers(article.Total()), kSpendsTooMuch}});
}

}  // namespace

// --- What it shows

void CUI_VenderForm::SetVisible(bool visible) {
    // Only showing asks the switch; hiding goes straight through, so a form that is switched off
    // can still be closed.
    CUI_ItemGridForm::SetVisible(visible);
    if (!visible || Manager<ServerSettings>()->CheckFunctionSwitch(E_FunctionSwitch::Vender)) return;
    Tell(kNoStallsHere);
    Disappear();
}

void CUI_VenderForm::OnCreateDo() {
    using Self = CUI_VenderForm;
    m_bag = CreateBag(E_PopInfoShowkind::VenderBody, Action<int>::To(this, &Self::DoSelectBodyItem));
    OnClick("Btn_CloseForm", &Self::Disappear);
    OnClick("Btn_Startsell", &Self::DoSetShop);
    OnClick("Btn_Cancelsell", &Self::DoUnSetShop);
    OnClick("Btn_CloseSelectForm", &Self::CloseSelectForm);
    OnClick("Btn_DoConfirmItem", &Self::DoConfirmItem);
    OnClick("Btn_TakeBack", &Self::TakeBack);
    // The sell button needs at least one filled place, the confirm button a chosen thing. Both
    // conditions are functions and not values, so they can be asked again as the choice changes.
    DimUnless::On(Child("Btn_Startsell"), [this] {
        for (int place = 1; place <= kPlaces; ++place)
            if (ArticleAt(place).ID) return true;
        return false;
    });
    DimUnless::On(Child("Btn_DoConfirmItem"), [this] { return bool(m_chosen); });
    for (int place = 1; place <= kPlaces; ++place) {
        OnClick(Numbered("Btn_Sell", place), &Self::DoChooseItem, place);
        OnClick(Numbered("Btn_Modify", place), &Self::DoChooseItem, place);
        OnClick(Numbered("Btn_Buy", place), &Self::AskBuy, place);
        OnClick(Numbered("Btn_Info", place), &Self::DoShowItemInfo, place);
    }
}

void CUI_VenderForm::OnAppearDo() {
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    // The answer is not used: the player learns of the hindrance early but may still fill the
    // stall, and DoSetShop checks again before it sends.
    if (CurrentMode() == Mode::Preparing) CheckFreeToKeepStall(*me);  // before he fills it in vain
    const GivenName& name = Stalls().TempStallName;
    if (const auto input = Child<TextInput>("Input_name"))
        input->SetValue(name.empty() ? STR(kMyStall) : name.Typed());
    CloseSelectForm();
    Fresh();
}

void CUI_VenderForm::OnClose() {
    m_bySellGridIdx = 0;
    m_chosen = {};
    const auto stalls = Manager<CVenderManager>();
    const auto me = QZ::InGamePlayer();
    // An open stall lives on without the form, so only the view of another's stall is dropped.
    // Otherwise Clear also throws away the name and the offers in preparation.
    if (stalls) me && me->isVender ? stalls->StopLooking() : stalls->Clear();
}

// Looking comes first, so someone who keeps a stall of his own can still look at another's.
// Opening lasts from the request until the stall stands or the request ends. The player must exist
// as soon as nobody's stall is looked at.
CUI_VenderForm::Mode CUI_VenderForm::CurrentMode() const {
    if (Stalls().miUserID()) return Mode::Looking;
    return QZ::InGamePlayer()->isVender ? Mode::Open : m_opening.Waiting() ? Mode::Opening : Mode::Preparing;
}

// Uses the same test as CurrentMode, so mode and articles belong to the same stall.
StallArticle CUI_VenderForm::ArticleAt(int place) const {
    return Stalls().miUserID() ? Stalls().GetLookItem(place) : Stalls().GetShopItem(place);
}

std::string CUI_VenderForm::StallName() {
    const auto input = Child<TextInput>("Input_name");
    return input ? input->Value() : "";
}

// The own articles are read from the bag each time, so a stack that shrinks or vanishes there is
// noticed without a message.
void CUI_VenderForm::OnLateFrame() {
    if (!Visible() || !QZ::InGamePlayer()) return;
    Articles articles;
    for (int place = 1; place <= kPlaces; ++place) articles[place - 1] = ArticleAt(place);
    if (m_drawn.Changed(CurrentMode(), articles, MayEarn(), MaySpend())) Fresh();
}

void CUI_VenderForm::Fresh() {
    const Mode mode = CurrentMode();
    const CVenderManager& stalls = Stalls();
    SetGOActive(Child("Input_name"), mode == Mode::Preparing);
    SetGOActive(Child("Label_StoreName"), mode != Mode::Preparing);
    SetLabelShow(Child<Label>("Label_StoreName"),
                 (mode == Mode::Looking ? stalls.mBossVenderName() : stalls.TempStallName).Shown());
    SetLabelShow(Child<Label>("Label_Owner"), stalls.mBossName().Shown());
    SetGOActive(Child("Btn_Startsell"), mode == Mode::Preparing);
    SetGOActive(Child("Btn_Cancelsell"), mode == Mode::Open);
    SetLabelShow(Child<Label>("Lab_Gold"), MayEarn().Text(stalls.GetTotalSellPrice()));
    SetLabelShow(Child<Label>("Lab_Gold2"), MaySpend().Text());
    for (int place = 1; place <= kPlaces; ++place) ShowPlace(place);
}

void CUI_VenderForm::ShowPlace(int place) {
    constexpr int kPictureSide = 44;
    const Mode mode = CurrentMode();
    const StallArticle article = ArticleAt(place);
    const uint16_t id = article.ID;
    const auto write = [&](std::string_view label, const std::string& text) {
        SetLabelShow(Child<Label>(Numbered(label, place)), id ? text : "");
    };
    // An empty place at another's stall is hidden; at the own one it stays, since that is where an
    // article is put in.
    SetGOActive(Child(Numbered("Item_case", place)), id || mode != Mode::Looking);
    write("Label_ItemName", DataMgrs::ItemData->GetName(id));
    write("Label_ItemDesc", ItemInfoText::Bonuses(id));
    write("Label_Price", std::to_string(article.Price));
    write("Label_Quant", std::to_string(article.Quant));
    SetGOActive(Child(Numbered("Prize", place)), id != 0);
    const auto picture = Child<Sprite>(Numbered("Item_Pic", place));
    id ? ShowItemIcon(picture, id, kPictureSide) : ShowNoIcon(picture);
    SetGOActive(Child(Numbered("Btn_Sell", place)), mode == Mode::Preparing && !id);
    SetGOActive(Child(Numbered("Btn_Modify", place)), mode == Mode::Preparing && id);
    SetGOActive(Child(Numbered("Btn_Buy", place)), mode == Mode::Looking);
}

void CUI_VenderForm::DoShowItemInfo(int place) {
    if (const StallArticle article = ArticleAt(place); article.ID)
        Form<CUI_PopInfo>()->ShowPopItemInfo({.item = article.ID, .state = article.state},
                                             E_PopInfoShowkind::VenderBody, true);
}

// --- Keeping a stall

void CUI_VenderForm::DoChooseItem(int place) {
    if (QZ::InGamePlayer()->KeepsStall()) return;
    // Has to come before the place is set, because it puts m_bySellGridIdx back to 0 and drops the
    // last choice.
    CloseSelectForm();
    const StallArticle article = Stalls().GetShopItem(place);
    m_bySellGridIdx = place;
    SetGOActive(Child("Select_Panel"), true);
    SetGOActive(Child("Btn_TakeBack"), article.ID != 0);
    if (const auto input = Child<TextInput>("Input_Money"))
        input->SetValue(article.ID ? std::to_string(article.Price) : "");
    if (!article.ID) return;
    // The article's own thing is chosen at once, so the player can change just the price.
    m_chosen = ChosenThing(article.ItemIdx);
    if (m_bag) m_bag->At(article.ItemIdx)->DoSwitchSelectionShow(true);
}

void CUI_VenderForm::DoSelectBodyItem(int slot) {
    m_chosen = {};  // this one is marked now, whether it will do or not
    const CThing& thing = *CThingManage::ThingAt(slot);
    // A thing held by the place being filled may be chosen again, others must be free. With slot
    // 17 in place 2, tapping it passes while place 2 is open, but is left to CheckFree while place
    // 3 is.
    if (!m_bySellGridIdx || (Stalls().PlaceOf(slot) != m_bySellGridIdx && !CThingManage::CheckFree(slot)))
        return;
    const int verdict = DataMgrs::ItemData->IsCanPutInItemStall(thing.ID());
    if (!Refuse({{verdict == 255, kUnfit}, {verdict == 1 || IsImproved(thing), kBoundText}}))
        m_chosen = ChosenThing(slot);
}

void CUI_VenderForm::DoConfirmItem() {
    if (!m_bySellGridIdx || !m_chosen) return;
    const auto input = Child<TextInput>("Input_Money");
    // Text that gives no number becomes 0 and so gets the same message as a missing price.
    const int price = input ? ParseNumber<int32_t>(input->Value()).value_or(0) : 0;
    // The sum leaves out this place, since the new offer replaces the one that may stand there.
    if (Refuse({{price == 0, kNoPrice},
                {price < 0, kNegative},
                {!MayEarn().Covers(Stalls().GetTotalSellPrice(m_bySellGridIdx) + price), kMayEarnNoMore}}))
        return;
    Stalls().SetShopItem(m_bySellGridIdx, m_chosen.Slot(), price);
    CloseSelectForm();
}

void CUI_VenderForm::TakeBack() {
    Stalls().ClearOne(m_bySellGridIdx);
    CloseSelectForm();
}

void CUI_VenderForm::CloseSelectForm() {
    m_bySellGridIdx = 0;
    m_chosen = {};
    if (const auto cell = m_bag ? m_bag->Selected() : nullptr) cell->DoSwitchSelectionShow(false);
    Form<CUI_PopInfo>()->PopInfoClose();
    SetGOActive(Child("Select_Panel"), false);
}

void CUI_VenderForm::DoSetShop() {
    constexpr int kNoName = 40023, kBodyChanged = 1400712, kNameIsTooLong = 40024;
    constexpr int kLongestName = 14, kPicture = 1;
    const Cplayer& me = *QZ::InGamePlayer();
    const std::string name = StallName();
    // When the first check fails the second is not run, so the player gets one answer and not two.
    // It is made again here because his state may have changed since the form opened.
    if (!CheckFreeToKeepStall(me) ||
        Refuse({{name.empty(), kNoName},
                {!gGameRuleFunc::IsValidStr(name), Texts::kForbiddenWord},
                {me.IsChangeStus == 1, kBodyChanged},
                {Stalls().GetTotalSellPrice() == 0, Refusal::kSilently},
                {GTransWordsFunc::GetLength(name) > kLongestName, kNameIsTooLong}}))
        return;
    // After name and picture, each filled place adds its bag slot in one byte and its price in
    // four, with no count ahead: three offers add 15 bytes. Quantities are not sent.
    PacketWriter out;
    out.WriteText(GTransWordsFunc::Unicode_StrToChar(name)).Write<uint8_t>(kPicture);
    for (int place = 1; place <= kPlaces; ++place)
        if (const StallArticle article = Stalls().GetShopItem(place); article.ID)
            out.Write<uint8_t>(article.ItemIdx).Write<int32_t>(article.Price);
    // Who was still on the way sells where he is by now.
    CMap::StayHere();
    // The name is taken over only when Send reports success; a label then shows it in place of the
    // input while the answer is awaited.
    if (m_opening.Send(23, 30, out)) Stalls().TempStallName = GivenName(name);
}

// isVender is left alone here, and RevUnSetVender ends the stall when the server confirms. As it
// is still set when the form closes, OnClose keeps the offers until then.
void CUI_VenderForm::DoUnSetShop() {
    if (!QZ::InGamePlayer()->isVender) return;
    Manager<CConnect>()->SedMessage(23, 31);
    Disappear();
}

// --- Buying

void CUI_VenderForm::AskBuy(int place) {
    // The place number alone is not enough, as its content may change under the question. If 10
    // pieces become 7 through RevMsg, the article no longer equals the copy taken here, and the
    // condition given to Ask fails.
    const int owner = Stalls().miUserID();
    const StallArticle article = Stalls().GetLookItem(place);
    if (!owner || !article.ID) return;
    Form<CUI_PopInfo>()->PopInfoClose();
    if (!CheckCanBuy(article)) return;
    // The request names no price, so it must still be the very offer that was asked about.
    Ask(
        STR(kBuyIt, DataMgrs::ItemData->GetName(article.ID), int{article.Quant}, article.Total()),
        [=] { return Stalls().miUserID() == owner && Stalls().GetLookItem(place) == article; },
        Callback::To(this, &CUI_VenderForm::DoBuy, place));
}

void CUI_VenderForm::DoBuy(int place) {
    const StallArticle article = Stalls().GetLookItem(place);
    if (!CheckCanBuy(article)) return;
    PacketWriter out;
    // Owner, slot, quantity, ID and serial number make 4 + 1 + 1 + 2 + 4 = 12 bytes. The whole
    // offered quantity is asked for.
    out.Write<int32_t>(Stalls().miUserID()).Write<uint8_t>(article.ItemIdx, article.Quant);
    Manager<CConnect>()->SedMessage(23, 33,
                                    out.Write<uint16_t>(article.ID).Write<uint32_t>(article.SerialNo));
    // Comes last, since closing resets the owner that the request has to name.
    Disappear();
}
