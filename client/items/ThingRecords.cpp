/*
 * Reads the item fields of a message one after another into a ThingState. The three readers share
 * two runs of fields, ReadWear and ReadCraft, and add their own between or after them. Each read
 * moves the reader on, so the order of the calls is the layout of the message and mustn't change.
 */
#include "client/items/ThingRecords.h"

namespace {

void ReadWear(PacketReader& in, ThingState& state) {
    state.Damage = in.Read<uint8_t>();
    state.Element = in.Read<uint8_t>();
    state.ElementValue = in.Read<uint8_t>();
}

void ReadCraft(PacketReader& in, ThingState& state) {
    state.MagicSparId = in.Read<uint16_t>();
    state.AvailTime = in.Read<double>();
    state.BeatLv = in.Read<uint8_t>();
    state.Differ = in.Read<uint8_t>();
    state.Modeling = in.Read<uint16_t>();
}

}  // namespace

ThingState ReadThingState(PacketReader& in) {
    ThingState state;
    ReadWear(in, state);
    state.Durable = in.Read<int32_t>();
    state.Firing = in.Read<uint16_t>();
    ReadCraft(in, state);
    state.GetItemID = in.Read<uint16_t>();
    return state;
}

ThingState ReadWornState(PacketReader& in) {
    ThingState state;
    ReadWear(in, state);
    ReadCraft(in, state);
    state.SaddleBeatLv = in.Read<uint8_t>();
    return state;
}

ThingState ReadBankedState(PacketReader& in) {
    ThingState state;
    ReadWear(in, state);
    ReadCraft(in, state);
    state.GetItemID = in.Read<uint16_t>();
    return state;
}
