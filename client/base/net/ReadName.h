#pragma once
// Short texts of a message: a length byte, then as many bytes of Big5.
#include "client/base/net/PacketReader.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/GivenName.h"

// Of the server itself, which may mark its words.
inline std::string ReadLine(PacketReader& in) { return GTransWordsFunc::GetString(in.ReadText(), true); }
inline GivenName ReadName(PacketReader& in) { return ReadLine(in); }
