#pragma once
// Reads what messages tell about items.
#include <algorithm>
#include <vector>

#include "client/base/net/PacketReader.h"
#include "client/items/CBaseThing.h"

// From the damage to the bound item, as all messages about the bag have it.
ThingState ReadThingState(PacketReader& in);
// From the damage to the saddle's level, as all messages about what is worn have it.
ThingState ReadWornState(PacketReader& in);
// From the damage to the bound item, as all messages about the bank have it.
ThingState ReadBankedState(PacketReader& in);
// Of an rThingBuf or an rEquipBuf.
template <class Record>
ThingState StateOf(const Record& from) {
    ThingState state{.Damage = from.Damage,
                     .Element = from.Element,
                     .ElementValue = from.ElementValue,
                     .MagicSparId = from.MagicSparId,
                     .AvailTime = from.AvailTime,
                     .BeatLv = from.BeatLv,
                     .SaddleBeatLv = from.SaddleBeatLv,
                     .EnhanceLv = from.EnhanceLv,
                     .Differ = from.Differ,
                     .Modeling = from.Modeling};
    if constexpr (requires { from.Durable; }) {
        state.Durable = from.Durable;
        state.Firing = from.Firing;
        state.GetItemID = from.GetItemID;
    }
    return state;
}

// The rest of a message as records of `width` bytes, or of two less from an older server; `read(in, isOld)`
// gets one at a time. The length tells which, and where both would do, the way with fewer `odd` records.
template <class Read, class Odd>
auto ReadRecords(PacketReader& in, size_t width, Read read, Odd odd) {
    const PacketText all = in.ReadRest();
    const auto as = [&](size_t tried) {
        std::vector<decltype(read(in, false))> records;
        for (PacketReader rest(all); rest.Left() >= tried;) records.push_back(read(rest, tried != width));
        return records;
    };
    auto records = as(width);
    if (all.bytes.size() % (width - 2) != 0) return records;
    auto old = as(width - 2);
    const bool fitsBoth = all.bytes.size() % width == 0;
    return fitsBoth && std::ranges::count_if(records, odd) <= std::ranges::count_if(old, odd) ? records : old;
}
