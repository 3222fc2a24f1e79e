#pragma once
// Base of the client's records that live by themselves: items, persons, fight units. Record::Make makes one,
// Destroy ends it.
#include "engine/core/Record.h"

class CBaseClientObj : public Record {
public:
    static void FreeAll();  // the newest first
};
