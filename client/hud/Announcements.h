#pragma once
// The server's announcements, which pass over the screen one after the other.
#include <deque>
#include <string>

#include "client/base/app/CBaseManage.h"

class PacketReader;

class Announcements final : public CBaseManage {
public:
    // The oldest one that hasn't been shown; empty when there is none.
    std::string TakeNext();
    void Clear();  // with those that are passing now
    CallbackList onNew, onCleared;

    void AddSys2Msg(PacketReader& in);

private:
    void ResetOnLogout() override { Clear(); }
    std::deque<std::string> MarqueeMsgList;
};
