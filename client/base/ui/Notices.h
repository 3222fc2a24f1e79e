#pragma once
// Handlers for the messages by which the server only tells the player something: {26, 3, Say(30033)}.
#include "client/base/net/MessageTable.h"

MessageHandler SayAll(std::vector<int> texts);  // texts without fields, joined
template <class... Texts>
MessageHandler Say(Texts... texts) {
    return SayAll({texts...});
}
MessageHandler SayNumber(int before, int after);  // with the byte that the message brings between two texts
MessageHandler SayInChat(int text);

void Coins();  // the sound of getting something
MessageHandler WithCoins(MessageHandler tell);
