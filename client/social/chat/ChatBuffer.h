#pragma once
// The chat history: the last lines of all channels, from the server, the player and the client's own features
// (which use UIHandle::ChatMsgFormAdd). The chat window follows it.
#include <deque>
#include <set>
#include <string>

#include "client/base/app/CBaseManage.h"
#include "client/social/chat/ChatChannels.h"

class PacketReader;

struct ChatLine {
    E_ChatChannel channel{};
    int32_t PlayerID = 0;  // who speaks; 0 for nobody
    std::string text;
};

class ChatBuffer final : public CBaseManage {
public:
    static constexpr size_t kKept = 300;      // lines
    static constexpr int kLongestLine = 400;  // characters

    void Add(ChatLine line);
    void RevChat(PacketReader& in);
    // The server repeats each whisper to the player, but one to all friends stands there already.
    void PassOverEcho(int reader, const std::string& text) { m_echoes.emplace(reader, text); }
    void Clear();

    const std::deque<ChatLine>& ChatListBuff() const { return m_lines; }
    int64_t Added() const { return m_added; }  // lines ever, so the number of the next one
    int Clearings() const { return m_clearings; }

    bool IsGetChatPack = false;  // the server has sent a line; the main screen clears it

private:
    void ResetOnLogout() override { Clear(), m_echoes.clear(); }

    std::deque<ChatLine> m_lines;
    std::multiset<std::pair<int, std::string>> m_echoes;  // still to come
    int64_t m_added = 0;
    int m_clearings = 0;
};
