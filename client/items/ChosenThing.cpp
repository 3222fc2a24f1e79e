/*
 * Recognises an item by its stamp instead of by its slot, both for a remembered choice and for
 * open questions. ChosenThing keeps the stamp it saw at first and reads as empty once that
 * differs. SameThing builds the condition under which a question stays valid, and AskAboutPile
 * adds that the pile hasn't grown.
 */
#include "client/items/ChosenThing.h"

#include "client/items/CThing.h"
#include "client/items/CThingManage.h"

ChosenThing::ChosenThing(int bagSlot) : ChosenThing(CThingManage::ThingAt(bagSlot), bagSlot) {}

ChosenThing::ChosenThing(Ref<CBaseThing> thing, int slot) {
    if (!thing || !thing->ID()) return;
    m_thing = thing;
    m_stamp = thing->Stamp();
    m_slot = static_cast<uint8_t>(slot);
}

Ref<CBaseThing> ChosenThing::Thing() const {
    return m_thing && m_thing->Stamp() == m_stamp ? m_thing : nullptr;
}

uint16_t ChosenThing::ID() const { return Thing() ? m_thing->ID() : 0; }

Subject SameThing(Ref<CBaseThing> thing) {
    if (!thing || !thing->ID()) return [] { return false; };
    return [thing, stamp = thing->Stamp(), quantity = thing->Quant(), lock = thing->SelectedKind()] {
        return thing && thing->Stamp() == stamp && thing->Quant() >= quantity &&
               (!thing->SelectedKind() || thing->SelectedKind() == lock);
    };
}

Subject SameThing(int bagSlot) { return SameThing(CThingManage::ThingAt(bagSlot)); }

// Growth makes the question's condition fail. If the item is otherwise the same, the last callback
// asks again with a fresh text and quantity: a question about 5 is put anew at 6.
void AskAboutPile(Ref<CBaseThing> thing, std::function<std::string()> text, Callback yes) {
    const auto grows = [thing, quantity = thing->Quant()] { return thing && thing->Quant() > quantity; };
    const Subject same = SameThing(thing);
    Ask(text(), Both(same, [grows] { return !grows(); }), yes, Callback::Do(thing.Get(), [=] {
            if (same() && grows()) AskAboutPile(thing, text, yes);
        }));
}
