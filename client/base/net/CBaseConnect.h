/*
 * Turns one value into packet text through a writer made for that call, so that the results can be
 * joined with + into a longer message.
 */
#pragma once
// Single fields as packet text, for messages that fit in a line:
// SedMessage(20, 1, CBaseConnect::WordToChar(index)).
#include "client/base/net/PacketWriter.h"

class CBaseConnect {
public:
    // The function called, not the type of the argument, decides the field: an int given here is
    // written as uint8_t.
    static PacketText ByteToChar(auto value) { return PacketWriter().Write<uint8_t>(value); }
    static PacketText WordToChar(auto value) { return PacketWriter().Write<uint16_t>(value); }
    static PacketText IntToChar(auto value) { return PacketWriter().Write<int32_t>(value); }
    static PacketText DWordToChar(auto value) { return PacketWriter().Write<uint32_t>(value); }
    static PacketText BoolToChar(bool value) { return PacketWriter().Write<bool>(value); }
    static PacketText FloatToChar(float value) { return PacketWriter().Write<float>(value); }
    static PacketText DoubleToChar(double value) { return PacketWriter().Write<double>(value); }
};
