#pragma once
// The messages by which the server only tells the player something: that a bag is full, that an invitation
// was refused. Each is a row with the number of its text.
#include <vector>

#include "client/base/net/MessageTable.h"

std::vector<MessageTable::Row> Notices();
