/*
 * Lets the player pick an item with a foreign look and asks the server to undo it. Opening
 * remembers the box, a tap in the bag fills the bench, and confirming sends both slots. Modeling
 * holds the id of the foreign look, 0 for none, and is cleared only when the answer comes.
 */
#include "client/craftforms/LookBoxes.h"

#include "client/base/data/COneItemData.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Refusals.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"

constexpr int kNotThisOne = 72245, kHasOwnLook = 73064;

void LookBox::SetFormTypeThenOpen(int boxSlot) {
    m_box = ChosenThing(boxSlot);
    Appear();
}

void LookBox::OnCreateDo() {
    CreateBench(/*canDrag=*/false);
    if (const Cell cell = ShowIn("PackSlot", m_item))
        cell->onTap = Action<Cell>::To(this, &LookBox::CancelReforge);
    m_returned = BenchCell("Returned");
    OnClick("Btn_Release", &LookBox::CancelReforge);
    DimUnless::On(Child("Btn_Release"), [this] { return bool(m_item); });
    OnSpend("Btn_Confirm", &LookBox::ConfirmReforge);
}

void LookBox::Choose(int slot) {
    const auto thing = CThingManage::ThingAt(slot);
    if (!thing || !thing->ID() || CThingManage::IsClientLockCheck(slot, /*showMessage=*/true)) return;
    const COneItemData& item = DataOf(thing->ID());
    // An item with Modeling 0 has no look to undo; separating also refuses items without a level.
    if (!Refuse({{m_operation == Separate && item.ID && !item.Level, kNotThisOne},
                 {!thing->Modeling, kHasOwnLook}}))
        m_item.Put(slot);
}

void LookBox::OnSlotsChange() {
    ThingState state = m_item ? ThingState(*m_item.Thing()) : ThingState();
    // Taking the look out of a copy of the state lets the preview show the item without it, while
    // the other cell shows the look itself.
    const uint16_t look = std::exchange(state.Modeling, 0);
    ShowPreview(m_item.ID(), state);
    if (m_returned) m_returned->ShowItem(look, 1);
}

void LookBox::ConfirmReforge() {
    if (Refuse({{!m_item, kChooseEquipment}, {!m_box, kChooseTool}})) return;
    if (m_request.Send(23, 105, PacketWriter().Write<uint8_t>(m_operation, m_box.Slot(), m_item.Slot()),
                       PendingRequest::kShortPatience))
        m_sent.emplace_back(m_item.Slot());
}

void LookBox::RevResult(PacketReader& in) {
    const auto slot = in.Read<uint8_t>();
    const bool wasSent = std::erase_if(m_sent, [&](const ChosenThing& one) { return one.Slot() == slot; });
    // Slot 0 is dropped, as is an item neither sent nor on the bench.
    if (!slot || (!wasSent && slot != m_item.Slot())) return;
    NamedThing(slot).Modeling = 0;
    Tell(m_doneText);
    // If another item has been chosen meanwhile, the form stays open for it.
    if (slot == m_item.Slot()) Disappear();
}
