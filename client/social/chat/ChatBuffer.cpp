/*
 * Keeps the chat history as a queue and turns the server's chat packets into lines for it. RevChat
 * decodes a packet by its channel and hands the result to Add, as ChatMsgFormAdd does with the
 * client's own lines. Readers follow along by a running count of lines, which goes on when old
 * lines drop out and when Clear empties the queue.
 */
#include "client/social/chat/ChatBuffer.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "engine/text/Utf8.h"

using namespace GTransWordsFunc;

void ChatBuffer::Add(ChatLine line) {
    line.text = line.text.substr(0, Utf8::Offset(line.text, kLongestLine));
    if (m_lines.size() == kKept) m_lines.pop_front();
    m_lines.push_back(std::move(line));
    // After 305 lines the queue holds 300, those numbered 5 to 304: the oldest number is m_added
    // minus the queue's size.
    ++m_added;
}

void ChatBuffer::RevChat(PacketReader& in) {
    ChatLine line{static_cast<E_ChatChannel>(in.Kind()), in.Read<int32_t>()};
    using enum E_ChatChannel;
    switch (line.channel) {
        case Private:
            if (const auto me = QZ::InGamePlayer(); me->IsMe(line.PlayerID)) {
                const auto reader = in.Read<int32_t>();
                line.text = Unicode_CharToStr(in.ReadRest());
                const auto echo = m_echoes.find({reader, line.text});
                if (echo == m_echoes.end()) break;
                // Erasing by iterator takes out a single expected echo, so the same whisper sent
                // twice is passed over twice. Nothing is added then, and IsGetChatPack stays as it
                // was.
                return void(m_echoes.erase(echo));
            }
            [[fallthrough]];
        case All:
        case Talk:
        case Team:
        case Group:
            line.text = Unicode_CharToStr(in.ReadRest());
            break;
        case Broadcast:
            line.text = ReadName(in).Typed() + ":";
            in.Skip(1);
            line.text += Unicode_CharToStr(in.ReadRest());
            break;
        default:
            line.text = GetString(in.ReadRest());
    }
    Add(std::move(line));
    IsGetChatPack = true;
}

void ChatBuffer::Clear() {
    m_lines.clear();
    IsGetChatPack = false;
    ++m_clearings;
}

void UIHandle::ChatMsgFormAdd(int PlayerID, const std::string& Str, uint8_t chanelNO) {
    const auto channel = static_cast<E_ChatChannel>(chanelNO);
    if (channel == E_ChatChannel::System) Tell(Str);
    Manager<ChatBuffer>()->Add({channel, PlayerID, Str});
}
