/*
 * Lets the player lay two items on the bench, one for Look and one for Values, and sends them with
 * the tool. Drags and double taps both end in Put, which checks the item and may ask before it
 * fills a place. DoSewing closes the form once the request is out, so RevResult can't count on the
 * items still lying there. The derived form supplies the rules, the preview and the effect of the
 * result.
 */
#include "client/craftforms/MergeForm.h"

#include "client/base/app/QZ.h"
#include "client/base/data/COneItemData.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/TextParts.h"
#include "client/base/ui/Refusals.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CustomDragDropItem.h"

using gString::STR;

namespace {

constexpr int kSure = 77821;
constexpr uint8_t kMerge = 1;
enum Result { kDone = 1, kFailed };

}  // namespace

MergeForm::MergeForm(gLockConst::SelectedKind lock, uint8_t messageKind, Texts texts)
    : m_tool(*this, lock),
      m_look(*this, lock),
      m_values(*this, lock),
      m_lock(lock),
      m_messageKind(messageKind),
      m_texts(texts),
      m_request{{23, messageKind}} {}

void MergeForm::SetFormTypeThenOpen(int toolSlot) {
    if (m_request.Waiting()) return;
    // What lay here was judged against the former tool, so both places are emptied before the new
    // tool goes in.
    m_look.Release();
    m_values.Release();
    if (m_tool.Put(toolSlot)) Appear();
}

void MergeForm::OnCreateDo() {
    if (const auto bag = CreateBench(/*canDrag=*/true))
        bag->OnDoubleTap(Action<int>::To(this, &MergeForm::PutWhereItFits));
    for (const Place place : {Look, Values}) {
        // The reference is bound to the member, so callbacks that capture it by reference still
        // reach the right slot after the loop.
        ItemSlot& slot = place == Look ? m_look : m_values;
        const Cell cell = ShowIn(place == Look ? "Look" : "Values", slot);
        if (!cell) continue;
        cell->canDrag = true;
        cell->OnDropFromBag(Action<int>::Do(this, [this, place](int from) { Drop(from, place); }));
        cell->Get<DropTarget>()->ownCode = m_lock;
        cell->onDropOnBag = Action<int>::Do(this, [&slot] { slot.Release(); });
        cell->Get<CustomDragDropItem>()->onDropElsewhere =
            Action<Ref<SceneObject>>::Do(this, [&slot] { slot.Release(); });
    }
    OnSpend("Btn_Confirm", &MergeForm::OnConfirmDo);
}

void MergeForm::OnAppearDo() {
    const auto [look, values] = Captions();
    SetText("Label_ModelingItem", STR(look));
    SetText("Label_NumericalItem", STR(values));
    SetText("Title/Label", DataOf(m_tool.ID()).Name);
    OnSlotsChange();
}

// With a place empty the preview is cleared, so ShowOutcome may count on both items.
void MergeForm::OnSlotsChange() { m_look&& m_values ? ShowOutcome() : ShowPreview(0); }

std::string MergeForm::NotWithThisTool() const {
    // The full stop is taken out so that the tool's name can end the sentence.
    return ReplaceAll(STR(kNotWith), "。", "") + DataOf(m_tool.ID()).Name.Str();
}

void MergeForm::Drop(int slot, Place place) { Put(slot, place, /*ask=*/place == Look); }

// Into the first free place, or the second one if only that would take it.
void MergeForm::PutWhereItFits(int slot) {
    if ((m_look && m_values) || slot == m_look.Slot() || slot == m_values.Slot()) return;
    // If Values is taken, the item goes to Look even when it doesn't fit, and Put then tells why.
    const bool isNoLook = !m_values && !WhyNot(*CThingManage::ThingAt(slot), Look).empty();
    CloseItemBox();
    Drop(slot, m_look || isNoLook ? Values : Look);
}

void MergeForm::Put(int slot, Place place, bool ask) {
    ItemSlot &target = place == Look ? m_look : m_values, &other = place == Look ? m_values : m_look;
    // Emptied before the checks, so a refused item leaves the place empty instead of bringing the
    // former one back.
    target.Release();
    if (!m_tool || !CThingManage::IdAt(slot)) return;
    const auto thing = CThingManage::ThingAt(slot);
    if (const std::string why = WhyNot(*thing, place); !why.empty()) return Tell(why);
    // An item lies in one place at a time: moving it from Look to Values frees Look.
    if (other.Slot() == slot) other.Release();
    if (!CThingManage::CheckFree(slot)) return;
    // A yes calls Put again with ask false, so all the checks are repeated before the place is
    // filled.
    if (ask)
        return AskAbout({thing}, STR(m_texts.lookIsGiven) + STR(kSure),
                        Callback::To(this, &MergeForm::Put, slot, place, false));
    target.Put(slot);
    QZ::PlaySEB("wav0154");
}

void MergeForm::OnConfirmDo() {
    if (!Refuse({{!m_tool, kChooseTool}})) Confirm();
}

CraftForm::Things MergeForm::AllThings() const {
    Things things;
    for (const ItemSlot* slot : {&m_tool, &m_look, &m_values})
        if (*slot) things.push_back(slot->Thing());
    return things;
}

// The server judges, also when a place is empty.
void MergeForm::DoSewing() {
    // Values goes before Look in the message, the reverse of their order in the form. If nothing
    // is sent, the form stays open with its items.
    if (!m_tool ||
        !m_request.Send(23, m_messageKind,
                        PacketWriter().Write<uint8_t>(kMerge, m_tool.Slot(), m_values.Slot(), m_look.Slot())))
        return;
    // The slots pass on what they hold before the form closes, so it goes with the request.
    for (ItemSlot* slot : {&m_tool, &m_look, &m_values}) m_request.Keep(slot->Pass());
    Disappear();
}

void MergeForm::RevResult(PacketReader& in) {
    const auto result = in.Read<uint8_t>();
    if (result == kFailed) Tell(m_texts.failed);
    // Results other than kDone and kFailed are ignored without a text.
    if (result != kDone) return;
    ApplyResult(in);
    QZ::PlaySEB("wav0152");
    Tell(m_texts.done);
}
