#pragma once
// The cards of a team of two to four that forms on the spot, and the choice of its size: for cooperative
// fights and the world boss. The style "TeamSeats" has the parts.
#include <functional>
#include <span>

#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Rows.h"

struct rCooperateFighterInfo {
    int32_t iPID = 0;  // 0 for an empty seat
    uint8_t byStatus = 0;
    int32_t iHP = 0, iMaxHP = 0, iSP = 0, iMaxSP = 0;
    bool operator==(const rCooperateFighterInfo&) const = default;
};

class TeamSeats final : public CBaseView {
public:
    static constexpr int kFewest = 2, kMost = 4;
    static void Describe(Description<TeamSeats>& type);

    // Called for each card that is drawn, to show and bind the buttons that a form has added to it. The
    // member is empty for a free seat.
    std::function<void(Ref<SceneObject> card, int seat, const rCooperateFighterInfo& member)> onSeat;

    void ShowNewTeam();  // the player alone in a team of two, whose size he may change
    void ShowTeam(std::span<const rCooperateFighterInfo> members, int size);
    int Size() const { return m_size; }

private:
    void OnCreate() override;
    void Choose(int more);
    void Draw(std::span<const rCooperateFighterInfo> members, int freeText);

    Rows m_seats;
    float m_step = 0;  // from one card to the next
    int m_size = kFewest;
};
