#pragma once
// What a pet of the house does by itself, on the object of its figure: now and then it strolls to some cell
// and tells the server each step, it sits while it makes something, and when its owner taps it, it shows how
// it feels and says something.
#include <deque>

#include "client/base/types/PacketText.h"
#include "client/base/types/TPoint.h"
#include "engine/core/Component.h"

class CNpcAction;

class CIdleFNpcAIInHouse final : public Component {
public:
    static Vec2 StandOn(TPoint cell);          // y is negative
    static PacketText PlaceField(Vec2 place);  // as requests have it

    void Bind(int slot, uint16_t npc, uint8_t faith);
    void StartAI();
    void StopAI();  // a step that is under way is finished
    void WalkOutFromBed();
    void StopWalk();
    void MovePos(uint8_t direction, Vec2 place);  // as the client that walks it has said

    void DoMakingThing();
    void ClearMakeThingStatus();

private:
    enum class E_AIKind { Idle, Walk, MakingThing };
    void DoAI();
    bool FindPathInHouse();
    void DoWalk();
    void SetInit();
    void ClickIdleNpc();
    void DoTalkSelf();
    void HideBubbleMsg();
    void SendPlace(uint8_t request, Vec2 place) const;

    Ref<CNpcAction> m_NpcAction;
    uint16_t m_wID = 0;
    uint8_t m_byFaith = 0, m_byAryIdx = 0;
    bool m_bStart = false;
    E_AIKind m_E_AIKind{};
    std::deque<TPoint> FWalkPathList;  // the blocks that are still to come
};
