#pragma once
// The ten dolls in the claw machine: where they lie, which one the claw gets hold of, and how they fall.
// They hang below this component's object, and end with the component.
#include <array>
#include <optional>

#include "engine/core/SceneObject.h"

class CNpcAction;

class CDollManager final : public Component {
public:
    struct Hold {
        size_t doll;
        uint8_t look;  // 1 to 7; 0 when it is held loosely and will fall back
    };

    // The nearest doll within the claw's reach, which then takes its held pose.
    std::optional<Hold> DoCatchCheck(const Rect& claw);
    void DoUpMoveDoll(size_t doll, Vec2 by);
    void DropBack(size_t doll);
    // The claw opens over the chute. Each time counts towards the next filling, also when it is empty.
    void DropIntoChute(std::optional<size_t> doll, Ref<SceneObject> chute);

    void OnFrame() override;

private:
    struct Doll {
        Ref<CNpcAction> figure;
        float restY = 0;
    };

    void OnCreate() override;
    void OnDestroy() override;
    void RebornDoll();

    std::array<Doll, 10> NpcDolls;
    std::optional<size_t> m_falling;
    bool m_bIsCatched = false;  // it falls out of the machine
    int m_iCurrentDollCount = 0;
};
