#pragma once
// The figure of the character whom the bag form shows, in what it wears: the player's in the child "Role", or
// that of a pet or a changed body. It follows the records by itself.
#include <array>
#include <functional>

#include "client/base/types/rPallet.h"
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"

class CBaseRoleAction;
class CFollowNpc;
class CNpcAction;
class Cplayer;

class FigurePreview final : public CBaseView {
public:
    // In another form: shows the pet that this names, or the player for none, at rest.
    void SeatWhom(std::function<Ref<CFollowNpc>()> pet) { m_seated = std::move(pet); }
    void OnLateFrame() override;

private:
    void Pose(CBaseRoleAction& figure, bool canSit) const;
    void UpdateRoleFace(const Cplayer& player);
    void UpdateFNPCFace(uint16_t npc, uint16_t modeling, uint16_t weapon, uint16_t weaponLook);

    std::function<Ref<CFollowNpc>()> m_seated;
    Ref<CNpcAction> m_FNpcRole;
    // The NPC and its look, 0 for the player; the weapon,
    // the looks of all that is worn, and the player's own.
    Watch<uint16_t, uint16_t, uint16_t, std::array<uint16_t, 7>, uint8_t, uint8_t, rPallet> m_drawn;
};
