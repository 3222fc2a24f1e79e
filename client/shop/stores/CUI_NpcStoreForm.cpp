/*
 * Runs a merchant's store in which taps on a list gather a selection that is sent to the server in
 * one message. OpenStore and OpenExchange build the articles and hand them to Open, which replaces
 * the old list, empties the selection and shows the form. Choices refer to articles by their place
 * in the list, so list and selection have to be replaced together. Gold stores and exchanges share
 * this path but differ in template, currency, stacking and message, which m_kind decides.
 */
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
#include "client/map/CMap.h"
#include "client/shop/GoodsText.h"
#include "engine/draw/Sprite.h"
#include "engine/input/EventTrigger.h"
#include "engine/text/Label.h"
#include "engine/widgets/Grid.h"

using namespace g_Func;
using gString::STR;

namespace {

constexpr int kSlots = 10, kTapsBeforeAsking = 3, kMostInSlot = 50;
constexpr int kSpecialPlace = 6;  // of what is worn
constexpr int kTooLittleGold = 80371, kTooFew = 1500101, kOutOfTime = 1500103, kThanksTo = 1200029,
              kHalfPrice = 1200030;

std::string SlotName(int slot) { return "SelectedThing_" + std::to_string(slot + 1); }

}  // namespace

void CUI_NpcStoreForm::OpenStore(E_NpcStoreKind kind, const std::vector<uint16_t>& items) {
    std::vector<Article> articles;
    // Zeros are dropped and a repeated item keeps its first place: 12, 0, 30, 12 becomes 12, 30.
    for (const uint16_t item : items)
        if (item && !std::ranges::count(articles, item, &Article::item))
            articles.push_back({item, DataMgrs::ItemData->GetPrice(item)});
    Open(kind, std::move(articles));
}

void CUI_NpcStoreForm::OpenExchange(uint16_t wNpcID) {
    const auto server = Manager<ServerSettings>();
    const auto& all = server->ActivityExchangeInfo();
    // The search starts behind the first record, and reaching the end means that this merchant has
    // no exchange.
    const auto first = std::ranges::find(all.begin() + 1, all.end(), wNpcID, &rActivityExchange::NpcID);
    if (first == all.end()) return;
    if (const double now = server->ServerTime(); now < first->StartTime || now > first->EndTime)
        return Tell(kOutOfTime);
    // The record's place in the whole table is kept, because OnClickBuy sends it to name the
    // exchange.
    m_exchange = Narrow<uint8_t>(first - all.begin());
    m_currency = first->NeedID[1];
    std::vector<Article> articles;
    // An exchange may be spread over several records of the same merchant; their articles are
    // joined into one list, leaving out empty IDs.
    for (const rActivityExchange& record : all)
        for (size_t i = 1; record.NpcID == wNpcID && i < record.ID.size(); ++i)
            if (record.ID[i]) articles.push_back({record.ID[i], record.NeedQuant[i], record.Quant[i]});
    CMap::StayHere();  // a door on the way would close it
    // This must come before Open sets m_kind to Exchange, because Disappear tells the event
    // manager only while the kind is still that of a gold store.
    Disappear();       // the event of an open store waits to hear that it has closed
    Open(E_NpcStoreKind::Exchange, std::move(articles));
}

void CUI_NpcStoreForm::Open(E_NpcStoreKind kind, std::vector<Article> articles) {
    SetCloseDestroyed(true);
    // Hiding has to come before m_kind changes, since MyObjName picks the template by it.
    if (Visible()) SetVisible(false);  // the other kind has another template
    m_kind = kind;
    m_articles = std::move(articles);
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
    m_rows = Rows(Child("SaleThingGrid"));
    // A freshly created label is still unwritten, so the watch is emptied to make OnFrame write
    // the funds even if they are the same as before.
    m_funds = {};
    OnSpend("Btn_Buy", &CUI_NpcStoreForm::OnClickBuy);
    DimUnless::On(Child("Btn_Buy"), [this] { return !m_chosen.empty(); });
    OnClick("Btn_Close", &CUI_NpcStoreForm::Disappear);
    // Each trigger is bound to a position, not to an article, so it stays right when the selection
    // moves up.
    for (int slot = 0; slot < kSlots; ++slot)
        if (const auto trigger = Child<EventTrigger>(SlotName(slot)))
            trigger->onDoubleClick.Set(Callback::To(this, &CUI_NpcStoreForm::RemoveSlot, slot));
}

void CUI_NpcStoreForm::OnAppearDo() {
    SetspriteName(Child<Sprite>("StoreWord"), "StoreWord_" + NameOf(m_kind));
    if (IsExchange())
        for (const char* sign : {"Funds/Sign", "Total/Sign"})
            ShowItemIcon(Child<Sprite>(sign), m_currency, 40);
    m_rows.Fill(static_cast<int>(m_articles.size()),
                [this](Ref<SceneObject> row, int index) { ShowArticle(row, index); });
    if (const auto grid = Child<Grid>("List")) grid->Layout();
    ShowSelection();
}

void CUI_NpcStoreForm::OnFrame() {
    if (!Visible()) return;
    // A gold store whose event is over hides itself without going through Disappear, as no event
    // is left to be told. The dialog for the number is closed too, since it could otherwise
    // outlive the store.
    if (!IsExchange() && !Manager<CEventManage>()->DoingEvent()) {
        Form<CUI_ThrowOrDropNumForm>()->Disappear();
        return SetVisible(false);
    }
    if (FShowObj() && m_funds.Changed(Funds()))
        SetLabelShow(Child<Label>("Funds/Label"), std::to_string(Funds()));
}

void CUI_NpcStoreForm::ShowArticle(Ref<SceneObject> row, int index) {
    const Article& article = m_articles[index];
    const COneItemData& item = DataMgrs::ItemData->GetOneItem(article.item);
    const auto write = [&](const char* label, std::string text) {
        SetLabelShow(GetChildComponent<Label>(row, label), std::move(text));
    };
    row->SetName("SaleThingGrid_" + std::to_string(index + 1));
    row->SetActive(item.ID != 0);  // it keeps its number, by which the server knows the others
    ShowItemIcon(GetChildComponent<Sprite>(row, "IconPic"), article.item, 36);
    write("Lab_Name", item.Name);
    write("Lab_Desc", GetSaleThingDesc(item, m_kind != E_NpcStoreKind::Thing));
    write("Lab_Price", std::to_string(article.price));
    write("Lab_Quant", std::to_string(article.quantity));
    if (const auto button = row->Get<Button>())
        button->onClick.Set(Callback::To(this, &CUI_NpcStoreForm::OnArticleTap, index));
    if (const auto button = GetChildComponent<Button>(row, "IconPic2")) {
        ShowItemIcon(button->Get<Sprite>(), m_currency, 28);
        button->onClick.Set(Callback::To(this, &CUI_NpcStoreForm::ShowCurrency));
    }
}

void CUI_NpcStoreForm::ShowCurrency() {
    Form<CUI_PopInfo>()->ShowPopItemInfo({.item = m_currency}, E_PopInfoShowkind::Compound, true);
}

void CUI_NpcStoreForm::ShowSelection() {
    SetLabelShow(Child<Label>("Total/Label"), std::to_string(TotalPrice()));
    for (int slot = 0; slot < kSlots; ++slot) {
        const auto shown = Child(SlotName(slot));
        // The chosen slots always fill the first positions, so the ones from the size of the
        // selection onwards are hidden.
        SetGOActive(shown, slot < std::ssize(m_chosen));
        if (slot >= std::ssize(m_chosen)) continue;
        const Article& article = m_articles[m_chosen[slot].article];
        ShowItemIcon(GetChildComponent<Sprite>(shown, "IconPic"), article.item, 36);
        // What is shown is the number of things received: an exchange that gives 5 at a time shows
        // 5 for its single choice, while a gold store shows the chosen number itself.
        SetLabelShow(GetChildComponent<Label>(shown, "Lab_Quant"),
                     std::to_string(article.quantity * m_chosen[slot].quantity));
    }
}

// Who taps the same thing again and again is asked how many he wants.
void CUI_NpcStoreForm::OnArticleTap(int article) {
    Form<CUI_PopInfo>()->PopInfoClose();
    // Only a store of kind Thing counts repeated taps; in the others each tap starts again at 1
    // and so never opens the dialog.
    const bool again = std::exchange(m_lastTapped, article) == article && m_kind == E_NpcStoreKind::Thing;
    m_timesTapped = again ? m_timesTapped + 1 : 1;
    // Taps one to three on the same article add one each; the fourth opens the dialog instead. The
    // count then returns to 0, so three more single taps come before it asks again.
    if (m_timesTapped <= kTapsBeforeAsking) return Choose(article, 1);
    m_timesTapped = 0;
    const Choice* slot = SlotWithRoom(article);
    Form<CUI_ThrowOrDropNumForm>()->LinkAppearBlackOne(
        m_articles[article].item, slot ? slot->quantity : 0,
        Action<int>::Do(this, [this, article](int more) { Choose(article, more); }));
}

// The pointer leads into m_chosen and is good only until that vector changes. Null means that a
// new slot is needed, which is always so for kinds other than Thing, whose slots hold one.
CUI_NpcStoreForm::Choice* CUI_NpcStoreForm::SlotWithRoom(int article) {
    if (m_kind != E_NpcStoreKind::Thing) return nullptr;
    for (auto slot = m_chosen.rbegin(); slot != m_chosen.rend(); ++slot)
        if (slot->article == article && slot->quantity < kMostInSlot) return &*slot;
    return nullptr;
}

void CUI_NpcStoreForm::Choose(int article, int quantity) {
    const int most = m_kind == E_NpcStoreKind::Thing ? kMostInSlot : 1;
    // Spreads the quantity over slots. With 30 in a slot, 120 more puts 20 there and then 50 in
    // each of two new slots; what no longer fits into the ten slots is dropped. A quantity of 0 or
    // less adds nothing, and the check of the place guards against a number that comes in after
    // the list has become shorter.
    while (quantity > 0 && article < std::ssize(m_articles)) {
        Choice* slot = SlotWithRoom(article);
        if (!slot && m_chosen.size() == kSlots) break;
        if (!slot) slot = &m_chosen.emplace_back(Choice{article, 0});
        const int taken = std::min(quantity, most - slot->quantity);
        slot->quantity += taken;
        quantity -= taken;
    }
    ShowSelection();
}

void CUI_NpcStoreForm::RemoveSlot(int slot) {
    Form<CUI_PopInfo>()->PopInfoClose();
    // A double click on a position that holds nothing is ignored; otherwise the later choices move
    // up by one.
    if (slot < std::ssize(m_chosen)) m_chosen.erase(m_chosen.begin() + slot);
    ShowSelection();
}

void CUI_NpcStoreForm::ResetSelection() {
    m_lastTapped = -1;
    m_chosen.clear();
    ShowSelection();
}

int64_t CUI_NpcStoreForm::TotalPrice() const {
    int64_t total = 0;
    // Widened before multiplying, so that a high price times 50 cannot overflow an int.
    for (const Choice& slot : m_chosen) total += int64_t{m_articles[slot.article].price} * slot.quantity;
    return total;
}

int CUI_NpcStoreForm::Funds() const {
    const auto me = QZ::InGamePlayer();
    return !me ? 0 : IsExchange() ? me->GetItemQuant(m_currency) : me->Gold();
}

void CUI_NpcStoreForm::OnClickBuy() {
    Form<CUI_PopInfo>()->PopInfoClose();
    const auto me = QZ::InGamePlayer();
    if (!me || m_chosen.empty()) return;
    const CItemDataManager& items = *DataMgrs::ItemData;
    PacketWriter out;
    // The count leads the message. For an exchange the record's number and one byte per choice
    // follow; for a gold store, two bytes per choice, its number and quantity. Article numbers are
    // sent from 1 although they are kept from 0. Both fit a byte, as there are at most ten slots
    // of 50.
    out.Write<uint8_t>(m_chosen.size());
    if (IsExchange()) {
        if (Funds() < TotalPrice()) return Tell(kTooFew, items.GetName(m_currency));
        out.Write<uint8_t>(m_exchange);
        for (const Choice& slot : m_chosen) out.Write<uint8_t>(slot.article + 1);
    } else {
        const uint16_t worn = me->Equip[kSpecialPlace]->ID();
        const bool half = items.IsHalfStorePriceItem(worn);
        // With a half-price piece worn, a total of 900 needs only 450 gold. The message carries
        // neither the price nor the discount.
        if (Funds() < TotalPrice() / (half ? 2 : 1)) return Tell(kTooLittleGold);
        if (half) Tell(STR(kThanksTo) + items.GetName(worn) + STR(kHalfPrice));
        for (const Choice& slot : m_chosen) out.Write<uint8_t>(slot.article + 1, slot.quantity);
    }
    Manager<CConnect>()->SedMessage(27, IsExchange() ? 4 : 1, out);
    // Reached only after sending: a refusal above returns early and leaves the selection as it
    // was.
    ResetSelection();
}
