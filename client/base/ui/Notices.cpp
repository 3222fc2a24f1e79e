/*
 * Builds handlers that answer a server message with a notice, a chat line or a sound. Each keeps
 * its text numbers by value and looks the texts up only when the message comes.
 */
#include "client/base/ui/Notices.h"

#include "client/base/app/QZ.h"
#include "client/base/types/TextParts.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"

using gString::STR;

MessageHandler SayAll(std::vector<int> texts) {
    return [texts = std::move(texts)](PacketReader&) {
        std::string joined;
        for (const int text : texts) joined += STR(text);
        Tell(ReplaceAll(joined, "。，", "，"));  // a sentence that goes on
    };
}

MessageHandler SayNumber(int before, int after) {
    // The byte is written as a number from 0 to 255, with no space added on either side.
    return [=](PacketReader& in) { Tell(STR(before) + std::to_string(in.Read<uint8_t>()) + STR(after)); };
}

MessageHandler SayInChat(int text) {
    return [text](PacketReader&) { UIHandle::ChatMsgFormAdd(0, gString::STR(text), 0); };
}

void Coins() { QZ::PlaySEB(gGameSysConst::C_GetItemSoundName); }

MessageHandler WithCoins(MessageHandler tell) {
    return [tell = std::move(tell)](PacketReader& in) {
        tell(in);
        Coins();
    };
}
