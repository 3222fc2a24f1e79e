#include "client/shop/stores/CUI_NpcStoreForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/hud/E_PopInfoShowkind.h"
#include "client/items/TEquip.h"
#include "client/items/forms/CUI_ThrowOrDropNumForm.h"
#include "client/shop/GoodsText.h"
#include "engine/draw/Sprite.h"
#include "engine/input/EventTrigger.h"
#include "engine/text/Label.h"
#include "engine/widgets/Grid.h"

using namespace g_Func;
using gString::STR;

namespace {

constexpr int C_MaxSelectInfo = 10, C_DetectMoreSameBuyClick = 3, kMostInSlot = 50;
constexpr int kSpecialPlace = 6;  // of what is worn
constexpr int kTooLittleGold = 80371, kTooFew = 1500101, kOutOfTime = 1500103, kThanksTo = 1200029,
              kHalfPrice = 1200030;

std::string SlotName(int slot) { return "SelectedThing_" + std::to_string(slot + 1); }

}  // namespace

void CUI_NpcStoreForm::OpenStore(E_NpcStoreKind kind, const std::vector<uint16_t>& items) {
    std::vector<Article> articles;
    for (const uint16_t item : items)
        if (item && !std::ranges::count(articles, item, &Article::item))
            articles.push_back({item, DataMgrs::ItemData->GetPrice(item)});
    Open(kind, std::move(articles));
}

void CUI_NpcStoreForm::OpenExchange(uint16_t wNpcID) {
    const auto server = Manager<ServerSettings>();
    const auto& all = server->ActivityExchangeInfo();
    const auto first = std::ranges::find(all.begin() + 1, all.end(), wNpcID, &rActivityExchange::NpcID);
    if (first == all.end()) return;
    if (const double now = server->ServerTime(); now < first->StartTime || now > first->EndTime)
        return Tell(kOutOfTime);
    m_ExchangeNpcIdx = Narrow<uint8_t>(first - all.begin());
    m_currency = first->NeedID[1];
    std::vector<Article> articles;
    for (const rActivityExchange& record : all)
        for (size_t i = 1; record.NpcID == wNpcID && i < record.ID.size(); ++i)
            if (record.ID[i]) articles.push_back({record.ID[i], record.NeedQuant[i], record.Quant[i]});
    Disappear();  // the event of an open store waits to hear that it has closed
    Open(E_NpcStoreKind::Exchange, std::move(articles));
}

void CUI_NpcStoreForm::Open(E_NpcStoreKind kind, std::vector<Article> articles) {
    SetCloseDestroyed(true);
    if (Visible()) SetVisible(false);  // the other kind has another template
    mStoreKind = kind;
    FSaleIDList = std::move(articles);
    ResetSelection();
    Form<CUI_PopInfo>()->PopInfoClose();
    Appear();
}

void CUI_NpcStoreForm::Disappear() {
    if (!Visible()) return;
    Form<CUI_PopInfo>()->PopInfoClose();
    Form<CUI_ThrowOrDropNumForm>()->Disappear();
    if (!IsExchange()) Manager<CEventManage>()->OnSerfaceSelectClose();
    CBaseForm::Disappear();
}

void CUI_NpcStoreForm::OnCreateDo() {
    mSaleShow = Rows(Child("SaleThingGrid"));
    m_funds = {};
    OnClick("Btn_Buy", &CUI_NpcStoreForm::OnClickBuy);
    DimUnless::On(Child("Btn_Buy"), [this] { return !FSelectedList.empty(); });
    OnClick("Btn_Close", &CUI_NpcStoreForm::Disappear);
    for (int slot = 0; slot < C_MaxSelectInfo; ++slot)
        if (const auto trigger = Child<EventTrigger>(SlotName(slot)))
            trigger->onDoubleClick.Set(Callback::To(this, &CUI_NpcStoreForm::RemoveSlot, slot));
}

void CUI_NpcStoreForm::OnAppearDo() {
    SetspriteName(Child<Sprite>("StoreWord"), "StoreWord_" + NameOf(mStoreKind));
    if (IsExchange())
        for (const char* sign : {"Funds/Sign", "Total/Sign"})
            ShowItemIcon(Child<Sprite>(sign), m_currency, 40);
    mSaleShow.Fill(static_cast<int>(FSaleIDList.size()),
                   [this](Ref<SceneObject> row, int index) { ShowArticle(row, index); });
    if (const auto grid = Child<Grid>("List")) grid->Layout();
    ShowSelection();
}

void CUI_NpcStoreForm::OnFrame() {
    if (!Visible()) return;
    if (!IsExchange() && !Manager<CEventManage>()->DoingEvent()) {
        Form<CUI_ThrowOrDropNumForm>()->Disappear();
        return SetVisible(false);
    }
    if (FShowObj() && m_funds.Changed(Funds()))
        SetLabelShow(Child<Label>("Funds/Label"), std::to_string(Funds()));
}

void CUI_NpcStoreForm::ShowArticle(Ref<SceneObject> row, int index) {
    const Article& article = FSaleIDList[index];
    const COneItemData& item = DataMgrs::ItemData->GetOneItem(article.item);
    const auto write = [&](const char* label, std::string text) {
        SetLabelShow(GetChildComponent<Label>(row, label), std::move(text));
    };
    row->SetName("SaleThingGrid_" + std::to_string(index + 1));
    row->SetActive(item.ID != 0);  // it keeps its number, by which the server knows the others
    ShowItemIcon(GetChildComponent<Sprite>(row, "IconPic"), article.item, 36);
    write("Lab_Name", item.Name);
    write("Lab_Desc", GetSaleThingDesc(item, mStoreKind != E_NpcStoreKind::Thing));
    write("Lab_Price", std::to_string(article.price));
    write("Lab_Quant", std::to_string(article.quantity));
    if (const auto button = row->Get<Button>())
        button->onClick.Set(Callback::To(this, &CUI_NpcStoreForm::OnListLeftUp, index));
    if (const auto button = GetChildComponent<Button>(row, "IconPic2")) {
        ShowItemIcon(button->Get<Sprite>(), m_currency, 28);
        button->onClick.Set(Callback::To(this, &CUI_NpcStoreForm::ShowCurrency));
    }
}

void CUI_NpcStoreForm::ShowCurrency() {
    Form<CUI_PopInfo>()->ShowPopItemInfo({.item = m_currency}, E_PopInfoShowkind::Compound, true);
}

void CUI_NpcStoreForm::ShowSelection() {
    SetLabelShow(Child<Label>("Total/Label"), std::to_string(CalcTotalBuyGold()));
    for (int slot = 0; slot < C_MaxSelectInfo; ++slot) {
        const auto shown = Child(SlotName(slot));
        SetGOActive(shown, slot < std::ssize(FSelectedList));
        if (slot >= std::ssize(FSelectedList)) continue;
        const Article& article = FSaleIDList[FSelectedList[slot].InSaleListIdx];
        ShowItemIcon(GetChildComponent<Sprite>(shown, "IconPic"), article.item, 36);
        SetLabelShow(GetChildComponent<Label>(shown, "Lab_Quant"),
                     std::to_string(article.quantity * FSelectedList[slot].Quant));
    }
}

// Who taps the same thing again and again is asked how many he wants.
void CUI_NpcStoreForm::OnListLeftUp(int article) {
    Form<CUI_PopInfo>()->PopInfoClose();
    const bool again =
        std::exchange(m_iLastClickIdx, article) == article && mStoreKind == E_NpcStoreKind::Thing;
    m_iClickCount = again ? m_iClickCount + 1 : 1;
    if (m_iClickCount <= C_DetectMoreSameBuyClick) return OnSelectSaleThing(article, 1);
    m_iClickCount = 0;
    const ROneSelectedInfo* slot = FindCanPutGrid(article);
    Form<CUI_ThrowOrDropNumForm>()->LinkAppearBlackOne(
        FSaleIDList[article].item, slot ? slot->Quant : 0,
        Action<int>::Do(this, [this, article](int more) { OnSelectSaleThing(article, more); }));
}

CUI_NpcStoreForm::ROneSelectedInfo* CUI_NpcStoreForm::FindCanPutGrid(int article) {
    if (mStoreKind != E_NpcStoreKind::Thing) return nullptr;
    for (auto slot = FSelectedList.rbegin(); slot != FSelectedList.rend(); ++slot)
        if (slot->InSaleListIdx == article && slot->Quant < kMostInSlot) return &*slot;
    return nullptr;
}

void CUI_NpcStoreForm::OnSelectSaleThing(int article, int quantity) {
    const int most = mStoreKind == E_NpcStoreKind::Thing ? kMostInSlot : 1;
    while (quantity > 0 && article < std::ssize(FSaleIDList)) {
        ROneSelectedInfo* slot = FindCanPutGrid(article);
        if (!slot && FSelectedList.size() == C_MaxSelectInfo) break;
        if (!slot) slot = &FSelectedList.emplace_back(ROneSelectedInfo{article, 0});
        const int taken = std::min(quantity, most - slot->Quant);
        slot->Quant += taken;
        quantity -= taken;
    }
    ShowSelection();
}

void CUI_NpcStoreForm::RemoveSlot(int slot) {
    Form<CUI_PopInfo>()->PopInfoClose();
    if (slot < std::ssize(FSelectedList)) FSelectedList.erase(FSelectedList.begin() + slot);
    ShowSelection();
}

void CUI_NpcStoreForm::ResetSelection() {
    m_iLastClickIdx = -1;
    FSelectedList.clear();
    ShowSelection();
}

int64_t CUI_NpcStoreForm::CalcTotalBuyGold() const {
    int64_t total = 0;
    for (const ROneSelectedInfo& slot : FSelectedList)
        total += int64_t{FSaleIDList[slot.InSaleListIdx].price} * slot.Quant;
    return total;
}

int CUI_NpcStoreForm::Funds() const {
    const auto me = QZ::InGamePlayer();
    return !me ? 0 : IsExchange() ? me->GetItemQuant(m_currency) : me->Gold();
}

void CUI_NpcStoreForm::OnClickBuy() {
    Form<CUI_PopInfo>()->PopInfoClose();
    const auto me = QZ::InGamePlayer();
    if (!me || FSelectedList.empty()) return;
    const CItemDataManager& items = *DataMgrs::ItemData;
    PacketWriter out;
    out.Write<uint8_t>(FSelectedList.size());
    if (IsExchange()) {
        if (Funds() < CalcTotalBuyGold()) return Tell(kTooFew, items.GetName(m_currency));
        out.Write<uint8_t>(m_ExchangeNpcIdx);
        for (const ROneSelectedInfo& slot : FSelectedList) out.Write<uint8_t>(slot.InSaleListIdx + 1);
    } else {
        const uint16_t worn = me->Equip[kSpecialPlace]->ID();
        const bool half = items.IsHalfStorePriceItem(worn);
        if (Funds() < CalcTotalBuyGold() / (half ? 2 : 1)) return Tell(kTooLittleGold);
        if (half) Tell(STR(kThanksTo) + items.GetName(worn) + STR(kHalfPrice));
        for (const ROneSelectedInfo& slot : FSelectedList)
            out.Write<uint8_t>(slot.InSaleListIdx + 1, slot.Quant);
    }
    Manager<CConnect>()->SedMessage(27, IsExchange() ? 4 : 1, out);
    ResetSelection();
}
