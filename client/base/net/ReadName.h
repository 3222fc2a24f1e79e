#pragma once
// Short texts of a message, in Big5. A byte with their length comes first, unless the caller knows it.
#include "client/base/net/PacketReader.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/GivenName.h"

inline GivenName ReadName(PacketReader& in, size_t length) {
    return GivenName(GTransWordsFunc::GetString(in.ReadBytes(length), true));
}
inline GivenName ReadName(PacketReader& in) { return ReadName(in, in.Read<uint8_t>()); }

// A text that is no name: a question, a bulletin.
inline std::string ReadLine(PacketReader& in) { return GTransWordsFunc::GetString(in.ReadText(), true); }
