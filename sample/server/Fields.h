#pragma once
// The two ways in which most messages begin. More can be written after them.
#include "client/base/net/PacketWriter.h"
#include "sample/server/Visitor.h"

PacketWriter ByteFields(auto... values) { return PacketWriter().Write<uint8_t>(values...); }
inline PacketWriter About(int32_t id) { return PacketWriter().Write<int32_t>(id); }
inline PacketWriter About(const Visitor& one) { return About(one.Id()); }
