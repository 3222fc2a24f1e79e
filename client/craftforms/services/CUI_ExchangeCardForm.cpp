/*
 * Lets the player pick one entry of a card's list and a number of cards, and sends the trade after
 * a question. TryOpenForm opens at once if the list is known, or else asks the server, whose
 * answer leads to Open. Open sets m_card, from which Entry looks up the list anew each time;
 * m_ticked is an index in that list, or -1. DoAskExchange checks and asks, and DoExchange checks
 * again before it sends.
 */
#include "client/craftforms/services/CUI_ExchangeCardForm.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/CThingManage.h"
#include "client/items/SlotLock.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/TextInput.h"

using g_Func::GetChildComponent;
using g_Func::SetGOActive;
using g_Func::SetLabelShow;
using gString::STR;

namespace {

constexpr int kExchange = 73131, kYouNeed = 73133, kEmptySlots = 73134, kHowMany = 73135, kPieces = 73138,
              kOfThem = 80681, kTimes = 72199, kAreYouSure = 80663;
enum Request { kAskForList = 1, kTradeIn };

const CExchangeCardManager::CExchangeCardInfo* ListOf(uint16_t card) {
    return Manager<CExchangeCardManager>()->GetExchangeCardInfo(card);
}

std::string RowName(int row) { return fmt::format("List_{}", row); }

// The player is told how many free cells it takes. Large items can't be had this way.
bool CheckRoom(uint16_t item, int pieces) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    // No pieces, as with an empty entry, and large items are refused without a word.
    if (!pieces || items.IsBigSizeItem(item)) return false;
    const int left = pieces - CThingManage::BagGrid().Add(item, pieces),
              inCell = items.GetCanOverlap(item) ? CBaseThing::MaxThingGridQuant : 1;
    if (!left) return true;
    // Rounds up to whole cells and counts the free ones in, since the number told is the total
    // needed: with 4 free cells, 120 pieces left over and 50 to a cell, 4 + 3 = 7.
    const int cells = CThingManage::GetEmptyGridCount() + (left + inCell - 1) / inCell;
    Tell(STR(Texts::kBagHasNoRoom) + "\n" + STR(kYouNeed) + std::to_string(cells) + STR(kEmptySlots));
    return false;
}

}  // namespace

void CUI_ExchangeCardForm::TryOpenForm(int slot) {
    const uint16_t card = CThingManage::IdAt(slot);
    if (ListOf(card)) return Open(slot);
    Manager<CConnect>()->SedMessage(
        23, 133, PacketWriter().Write<uint8_t>(kAskForList, slot).Write<uint16_t>(card).Write<uint8_t>(0));
}

void CUI_ExchangeCardForm::Open(int slot) {
    if (!ListOf(CThingManage::IdAt(slot))) return;
    // Closing empties m_card through OnClose, so the new card can only be set afterwards.
    Disappear();
    m_card = ChosenThing(slot);
    Appear();
}

void CUI_ExchangeCardForm::OnCreateDo() {
    using Self = CUI_ExchangeCardForm;
    OnClick("Btn_Close", &Self::Disappear);
    OnClick("Btn_OK", &Self::DoAskExchange);
    // Entry gives item 0 for -1, so the button stays dim until something is ticked.
    DimUnless::On(Child("Btn_OK"), [this] { return Entry(m_ticked).wItemID != 0; });
    OnClick("Btn_Arrow_L", &Self::TurnPage, -1);
    OnClick("Btn_Arrow_R", &Self::TurnPage, 1);
    DimUnless::On(Child("Btn_Arrow_L"), [this] { return m_pages.MayTurn(-1); });
    DimUnless::On(Child("Btn_Arrow_R"), [this] { return m_pages.MayTurn(1); });
    for (int row = 1; row <= kRows; ++row) {
        OnClick(RowName(row) + "/checkBOX", &Self::DoChooseItem, row);
        OnClick(RowName(row) + "/Icon_item", &Self::ShowPopInfo, row);
    }
    if (const auto input = Child<TextInput>("Label_Number"))
        input->onChange.Set(Action<Ref<TextInput>>::Do(this, [this] { OnKeyinExchangeDo(); }));
}

void CUI_ExchangeCardForm::OnAppearDo() {
    const auto* list = ListOf(m_card.ID());
    m_pages = {kRows, list ? static_cast<int>(list->size()) : 0};
    m_ticked = -1;
    if (const auto input = Child<TextInput>("Label_Number")) input->SetValue("1");
    SetLabelShow(Child<Label>("Label_Title"), DataMgrs::ItemData->GetName(m_card.ID()));
    SetItemInfo();
}

CExchangeCardManager::rItemRd CUI_ExchangeCardForm::Entry(int index) const {
    const auto* list = ListOf(m_card.ID());
    // A copy, so it stays valid when the server replaces the list.
    return list && index >= 0 && index < std::ssize(*list) ? (*list)[index] : CExchangeCardManager::rItemRd();
}

void CUI_ExchangeCardForm::SetItemInfo() {
    constexpr int kPictureSide = 44;
    SetLabelShow(Child<Label>("Label_Page"), m_pages.Text());
    for (int row = 1; row <= kRows; ++row) {
        const auto shown = Child(RowName(row));
        const auto [item, quantity] = Entry(m_pages.IndexOf(row));
        SetGOActive(shown, item != 0);
        if (!shown || !item) continue;
        std::string name = DataMgrs::ItemData->GetName(item);
        if (quantity >= 2) name += fmt::format("  ({}){}", quantity, STR(kPieces));
        SetLabelShow(GetChildComponent<Label>(shown, "Label_Item"), name);
        ShowItemIcon(GetChildComponent<Sprite>(shown, "ItemPic"), item, kPictureSide);
        SetGOActive(shown->Find("Ticked"), m_pages.IndexOf(row) == m_ticked);
    }
}

void CUI_ExchangeCardForm::TurnPage(int by) {
    if (!m_pages.Turn(by)) return;
    // The tick goes with its page, so that no entry out of sight stays ticked.
    m_ticked = -1;
    Form<CUI_PopInfo>()->PopInfoClose();
    SetItemInfo();
}

void CUI_ExchangeCardForm::DoChooseItem(int row) {
    // A second click on the ticked row takes the tick away.
    m_ticked = m_ticked == m_pages.IndexOf(row) ? -1 : m_pages.IndexOf(row);
    SetItemInfo();
}

void CUI_ExchangeCardForm::ShowPopInfo(int row) {
    Form<CUI_PopInfo>()->ShowPopOfferInfo(Entry(m_pages.IndexOf(row)).wItemID, {130, 150});
}

// An empty field stays so, or the first digit could never be replaced.
void CUI_ExchangeCardForm::OnKeyinExchangeDo() {
    const auto input = Child<TextInput>("Label_Number");
    if (!input || input->Value().empty() || !m_card) return;
    const int typed = ParseNumber<int>(input->Value()).value_or(0);
    // With 5 cards in the cell, 12 becomes 5, and 0 or text that is no number becomes 1.
    input->SetValue(std::to_string(std::clamp<int>(typed, 1, m_card.Thing()->Quant())));
}

void CUI_ExchangeCardForm::DoAskExchange() {
    const auto input = Child<TextInput>("Label_Number");
    const auto entry = Entry(m_ticked);
    if (!input || !entry.wItemID) return;
    // The count goes out as one byte and is read as one. A field without a usable number gives 0,
    // which ends in the message below, and more cards than the cell holds are cut to what is
    // there.
    const int cards =
        std::min<int>(ParseNumber<uint8_t>(input->Value()).value_or(0), m_card.Thing()->Quant());
    if (!cards) return Tell(kHowMany);
    if (!CheckRoom(entry.wItemID, entry.byItemQuant * cards)) return;
    std::string text =
        fmt::format("{} [[FF0000]{}[-]]", STR(kExchange), DataMgrs::ItemData->GetName(entry.wItemID));
    if (entry.byItemQuant >= 2) text += fmt::format(" {}{}", entry.byItemQuant, STR(kOfThem));
    if (cards >= 2) text += fmt::format("\n{} {} {}", STR(kExchange), cards, STR(kTimes));
    Form<CUI_PopInfo>()->PopInfoClose();
    // The question holds only while the same thing lies in the cell and the ticked entry has the
    // same item and quantity, because the list may be replaced while it is open.
    Ask(text + "\n" + STR(kAreYouSure),
        Both(SameThing(m_card.Slot()), [this, entry] { return Entry(m_ticked) == entry; }),
        Callback::To(this, &CUI_ExchangeCardForm::DoExchange, cards));
}

void CUI_ExchangeCardForm::DoExchange(int cards) {
    const auto [item, quantity] = Entry(m_ticked);
    // The bag may have changed since the question was put, so the lock and the room are checked
    // again.
    if (!CThingManage::IsFree(m_card.Slot()) || !CheckRoom(item, quantity * cards)) return;
    // Entries are numbered from 1 in the request: the first, with m_ticked 0, goes out as 1.
    SendTaking(
        {m_card.Slot()}, 23, 133,
        PacketWriter().Write<uint8_t>(kTradeIn, m_card.Slot(), cards, m_ticked + 1).Write<uint16_t>(item),
        kHoldsAll);
    Disappear();
}
