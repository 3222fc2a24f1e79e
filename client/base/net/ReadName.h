#pragma once
// A name or another short text of a message, as it is shown: a length byte, then as many bytes of Big5.
#include <string>

#include "client/base/net/PacketReader.h"
#include "client/base/types/GTransWordsFunc.h"

inline std::string ReadName(PacketReader& in) { return GTransWordsFunc::GetString(in.ReadText(), true); }
