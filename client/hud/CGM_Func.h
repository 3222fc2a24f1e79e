#pragma once
// What the server answers to a game master, as lines of a list. A component of the template "GM_Console";
// without one the answers go nowhere. Its buttons send nothing: no server takes such commands from a client.
#include <string>

#include "engine/core/Component.h"

class PacketReader;
class TextList;

class CGM_Func final : public Component {
public:
    static Ref<CGM_Func> Instance();  // a new console takes the place of the former one

    void RevGmResult(PacketReader& in);
    void RevLikeName(PacketReader& in);
    void RevSystemMessage(PacketReader& in);
    void RevBanSpeakList(PacketReader& in);
    void RevLockAccountList(PacketReader& in);
    void RevCheckAidServerId(PacketReader& in);
    void RevFuncResult(PacketReader& in);

private:
    void OnCreate() override;
    void Add(const std::string& line);

    Ref<TextList> ChatArea;
};
