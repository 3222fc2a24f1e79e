#pragma once
// Fireworks and wish balloons over players. Their templates are downloaded on first use; what is asked for
// meanwhile is shown on arrival.
#include <map>
#include <vector>

#include "engine/core/SceneObject.h"

class CBasePlayer;
class COneFireWorks;
class PacketReader;

class CFireWorksManager final : public Component {
public:
    void SetFireWorks(Ref<CBasePlayer> player, uint8_t kind, uint8_t index);  // see COneFireWorks
    void SetBlessBallon(Ref<CBasePlayer> player);

    void RevSetBom(PacketReader& in);
    void AfterPrefabDownload(const std::string& name);
    void FailPrefabDownload(const std::string& name);
    void ChangeSceneDo() { m_templates.clear(); }  // what was made of them ends with the scene

private:
    struct Waiting {
        Ref<CBasePlayer> player;
        uint8_t kind;  // 0 for a balloon
        bool operator==(const Waiting&) const = default;
    };
    struct Template {
        enum { NotAsked, OnItsWay, Failed } download = NotAsked;
        std::vector<Waiting> waiting;
        std::vector<Ref<COneFireWorks>> pool;  // flying or finished
    };

    Ref<COneFireWorks> TakeFireWork(const std::string& name);
    void WaitFor(const std::string& name, Waiting wish);

    std::map<std::string, Template> m_templates;
    Ref<SceneObject> m_Panel_BlessBallon;
};
