#pragma once
// What happens when a hot key is tapped. Most things are used at once; medicine and healing skills wait until
// the player has tapped whom they are for: the own figure, or one of the pets.
#include "client/hud/THotKey.h"
#include "engine/core/Ref.h"

class CFollowNpc;
class Cplayer;
struct COneItemData;

class HotKeyUse {
public:
    void UseHotKey(THotKey key, bool usable);  // a grey one tells so

    bool Choosing() const { return static_cast<bool>(m_waits); }
    void ClickPlayer();
    void ClickFollowNpc(Ref<CFollowNpc> pet);
    bool ReturnHotState(bool tell);  // the player has thought better of it; false when none was chosen

private:
    struct Target;
    void UseItem(const Cplayer& player, uint16_t id);
    void UseGeneralItem(const Cplayer& player, const COneItemData& item, uint8_t place);
    void UseTrafficExchange(uint16_t id, uint8_t place);
    void UseSkill(const Cplayer& player, uint16_t id);
    void Choose(THotKey key);
    void Click(const Target& target);
    int WhyNot(const Target& target) const;

    THotKey m_waits;  // for a target
};
