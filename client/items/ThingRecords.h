#pragma once
// Reads what messages tell about items.
#include <algorithm>
#include <initializer_list>
#include <stdexcept>
#include <vector>

#include "client/base/net/PacketReader.h"
#include "client/items/CBaseThing.h"

// From the damage to the bound item, as all messages about the bag have it.
ThingState ReadThingState(PacketReader& in);
// From the damage to the saddle's level, as all messages about what is worn have it.
ThingState ReadWornState(PacketReader& in);

// The rest of a message as records of `width` bytes, or of two less from an older server; `read(in, isOld)`
// gets one at a time. The length tells which, or else that only one way makes sense. Throws if neither does,
// so that nothing of a garbled list is applied.
template <class Read, class Valid>
auto ReadRecords(PacketReader& in, size_t width, Read read, Valid valid) {
    const PacketText all = in.ReadRest();
    const size_t length = all.bytes.size(), old = width - 2;
    for (const size_t tried : {width, old}) {
        const bool divides = length % tried == 0, otherDivides = length % (width + old - tried) == 0;
        if (!divides && (otherDivides || tried == old)) continue;
        std::vector<decltype(read(in, false))> records;
        for (PacketReader rest(all); rest.Left() >= tried;) records.push_back(read(rest, tried == old));
        if (std::ranges::all_of(records, valid)) return records;
    }
    throw std::runtime_error("its list of items makes no sense");
}
