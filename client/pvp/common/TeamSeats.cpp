/*
 * Draws the cards of a team and keeps its size within kFewest and kMost. ShowNewTeam starts with
 * the smallest size and goes through Choose, which also serves the two size buttons and shows the
 * player alone. ShowTeam takes members and size from its caller and hides the choice. Both end in
 * Draw, which calls onSeat for each card, so onSeat has to be set before them.
 */
#include "client/pvp/common/TeamSeats.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/FormHelpers.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/social/PlayerRow.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using namespace g_Func;

static const TypeName<TeamSeats> kName;

namespace {

constexpr int kTeamOf = 1400369, kSeatForMate = 1400378, kWaitsForMate = 1400379;

void SetHPSPBar(Ref<SceneObject> card, const char* name, int value, int most) {
    SetFill(GetChildComponent<Sprite>(card, name), Clamp01(FillOf(value, most)));
}

}  // namespace

void TeamSeats::Describe(Description<TeamSeats>& type) { type.Field("step", &TeamSeats::m_step); }

void TeamSeats::OnCreate() {
    m_seats = Rows(Child("Seat"));
    OnClick("Btn_Fewer", &TeamSeats::Choose, -1);
    OnClick("Btn_More", &TeamSeats::Choose, 1);
}

void TeamSeats::ShowNewTeam() {
    m_size = kFewest;
    // A step of 0 keeps the size and just draws the buttons and cards.
    Choose(0);
}

void TeamSeats::ShowTeam(std::span<const rCooperateFighterInfo> members, int size) {
    m_size = std::clamp(size, kFewest, kMost);
    SetGOActive(Child("SizeChoice"), false);
    Draw(members, kWaitsForMate);
}

void TeamSeats::Choose(int more) {
    m_size = std::clamp(m_size + more, kFewest, kMost);
    SetGOActive(Child("SizeChoice"), true);
    SetLabelShow(Child<Label>("Lab_Size"), gString::STR(kTeamOf, m_size));
    if (const auto fewer = Child<Button>("Btn_Fewer")) fewer->SetUsable(m_size > kFewest);
    if (const auto further = Child<Button>("Btn_More")) further->SetUsable(m_size < kMost);
    const auto me = QZ::InGamePlayer();
    // The size and its buttons are already up to date; only the cards need the player.
    if (!me) return;
    const rCooperateFighterInfo alone{me->ID(), 0, me->Hp, me->MaxHp(), me->Sp, me->MaxSp()};
    Draw({&alone, 1}, kSeatForMate);
}

void TeamSeats::Draw(std::span<const rCooperateFighterInfo> members, int freeText) {
    m_seats.Fill(m_size, [&](Ref<SceneObject> card, int seat) {
        // A copy that ends with this card, so onSeat must not keep a reference to it.
        const auto member = seat < std::ssize(members) ? members[seat] : rCooperateFighterInfo();
        // A member who isn't found gets the text of a free seat, but his bars are still filled.
        const auto player = FindPlayer(member.iPID);
        // Centres the cards around 0: three seats stand at -1, 0 and 1 times m_step, two at -0.5
        // and 0.5.
        card->SetPosition({static_cast<float>(2 * seat + 1 - m_size) * m_step / 2, card->Position().y});
        ShowRowPart(card, "PlayerInfo", static_cast<bool>(player));
        SetRowText(card, "Label_WaitMsg", player ? "" : gString::STR(freeText));
        if (player) ShowPlayerRow(card, PlayerLook::Of(*player));
        SetHPSPBar(card, "HPBar", member.iHP, member.iMaxHP);
        SetHPSPBar(card, "SPBar", member.iSP, member.iMaxSP);
        if (onSeat) onSeat(card, seat, member);
    });
}
