#pragma once
// The sheet of all requests that a client may send, sample/content/requests.txt.
#include "client/base/types/PacketText.h"

class GameServer;
class Visitor;

// What is wrong with a request: "machine can't be 9". Nothing when it fits a line of the sheet.
std::string WrongWith(Visitor& one, const PacketText& request);
