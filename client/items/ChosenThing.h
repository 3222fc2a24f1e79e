#pragma once
// The item that the player chose, in place of a remembered slot number: it reads as empty once the item has
// left its place, even if another one of the same kind lies there now.
#include <cstdint>

#include "client/base/ui/Question.h"

class CBaseThing;

class ChosenThing {
public:
    ChosenThing() = default;
    explicit ChosenThing(int bagSlot);
    ChosenThing(Ref<CBaseThing> thing, int slot);  // worn, in a bank, in a storage

    Ref<CBaseThing> Thing() const;
    uint8_t Slot() const { return Thing() ? m_slot : 0; }
    uint16_t ID() const;
    explicit operator bool() const { return Slot() != 0; }

private:
    Ref<CBaseThing> m_thing;
    unsigned m_stamp = 0;
    uint8_t m_slot = 0;
};

// For a question: this very item, no fewer than there are now, and no other form has taken it meanwhile.
Subject SameThing(Ref<CBaseThing> thing);
Subject SameThing(int bagSlot);
// When the text tells how many there are: it is asked anew as the pile grows, which it does every few seconds
// for who fishes.
void AskAboutPile(Ref<CBaseThing> thing, std::function<std::string()> text, Callback yes);
