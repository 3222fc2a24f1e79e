// Who goes with a player: the pets in their places,
// the one that fights, the one that is ridden, and the team.
#include <algorithm>
#include <ranges>

#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/chars/HomeSeats.h"
#include "client/chars/Players.h"
#include "client/vehicles/CTrafficOrgManager.h"
#include "engine/draw/Panel.h"

using gGameSysConst::C_MaxFollowNpc;

namespace {

constexpr int kHasLeft = 40041;

// Place 0 belongs to no pet, which lets the searches return 0 for none.
bool IsPlace(int place) { return place >= 1 && place <= C_MaxFollowNpc; }
// A place can hold an object that isn't in use. It counts as empty for FindEmptyFNpc and isn't
// counted in FollowNpcNum.
bool IsUsed(Ref<CFollowNpc> pet) { return pet && pet->Used; }

template <class Test>
uint8_t FindPlace(const CBasePlayer& player, Test test) {
    // The lowest fitting place wins.
    for (uint8_t place = 1; place <= C_MaxFollowNpc; ++place)
        if (test(player.aryFollowNpc[place])) return place;
    return 0;
}

// Pets leave the map for a fight, but not for one that is only watched.
bool PetsAreInFight() { return QZ::IsFighting() && QZ::InGamePlayer()->War_Style() != E_WarType::War_Guest; }

void AfterPetsChange(CBasePlayer& player) {
    // Counted anew from the array, so this has to be called after the change and not before.
    player.FollowNpcNum = static_cast<uint8_t>(std::ranges::count_if(player.aryFollowNpc, IsUsed));
    if (&player == QZ::InGamePlayer().Get()) QZ::InGamePlayer()->TellInfoChange();
}

// Members walk in the order of the team, each behind the nearest one before it who can be seen. 0 for nobody.
int WhomToFollow(const CBasePlayer& player) {
    // Sharing a vehicle goes before the order of the team: whoever isn't the leader follows the
    // master of the vehicle, and the master himself follows nobody.
    if (player.m_TeamStatus != E_TeamStatus::Leader && (player.m_bUseTraOrg || player.m_byTraOrgIdx)) {
        const int master = Manager<CTrafficOrgManager>()->CrewOf(player).iMasterID;
        return master == player.ID() ? 0 : master;
    }
    if (player.m_TeamStatus != E_TeamStatus::Member) return 0;
    int ahead = player.Team.LeaderID;
    for (const TCY_Partner& partner : player.Team.Partner | std::views::drop(1)) {
        if (partner.ID == player.ID()) return ahead;
        const auto known = FindPlayer(partner.ID);
        // With leader 7 and members 8, 9 and 10, player 10 follows 9, or 8 if 9 has no figure. If
        // 10 has no figure himself, those before him count without one, too.
        if (partner.ID > 0 && (!player.Role() || (known && known->Role()))) ahead = partner.ID;
    }
    // He isn't in the list of the team, so the leader is the one to follow.
    return player.Team.LeaderID;
}

}  // namespace

Ref<CFollowNpc> CBasePlayer::GetFollowNpc(int byIdx) const {
    // A place out of range gives null, so the 0 of a failed search can be passed straight in.
    return IsPlace(byIdx) ? aryFollowNpc[byIdx] : nullptr;
}

uint8_t CBasePlayer::GetFNPCIdx(int npc) const {
    return FindPlace(*this, [=](auto pet) { return IsUsed(pet) && pet->ID == npc; });
}

uint8_t CBasePlayer::FindOrderFNpc(int order) const {
    return FindPlace(*this, [=](auto pet) { return IsUsed(pet) && pet->PosOrder == order; });
}

uint8_t CBasePlayer::FindEmptyFNpc() const {
    return FindPlace(*this, [](auto pet) { return !IsUsed(pet); });
}

// Of other players only one is known.
Ref<CFollowNpc> CBasePlayer::AddFollowNpc(int npc) {
    // With all places taken this is 0, which AddFollowNpcFIdx turns away.
    const uint8_t place = FindEmptyFNpc();
    if (IsFNpcExists(npc) || (place > 1 && Hum_Kind != E_HumKind::Player)) return nullptr;
    return AddFollowNpcFIdx(place, npc);
}

// The same id in the same place keeps its object and is only loaded again. Another id gets a new
// object.
Ref<CFollowNpc> CBasePlayer::AddFollowNpcFIdx(int byIndex, int npc) {
    if (!IsPlace(byIndex)) return nullptr;
    const auto id = Narrow<uint16_t>(npc);
    Ref<CFollowNpc>& pet = aryFollowNpc[byIndex];
    if (pet && pet->ID != id) DelOneFollowNpc(byIndex);  // nothing of it may pass to the new one
    if (!pet) {
        pet = Record::Make<CFollowNpc>();
        // FollowNpcNum doesn't count the new pet yet, as AfterPetsChange comes last: with two
        // pets, 3 is passed here.
        pet->DoFNpcInit(static_cast<uint8_t>(byIndex), this, FollowNpcNum + 1);
    }
    pet->LoadFromNpcID(id);
    if (Hum_Kind == E_HumKind::Player) {
        pet->SetFNpcParam();
        if (m_TeamStatus != E_TeamStatus::None) pet->SetVisible(false);
    }
    AfterPetsChange(*this);
    return pet;
}

void CBasePlayer::DelFollowNpcFIdx(int byIdx) {
    const auto pet = GetFollowNpc(byIdx);
    const bool own = Hum_Kind == E_HumKind::Player;
    if (!pet || (!own && byIdx != 1)) return;
    if (own) {
        // Told before the deletion, because the name belongs to the pet.
        Tell(pet->Name.Shown() + gString::STR(kHasLeft));
        Coins();
    }
    DelOneFollowNpc(byIdx);
}

void CBasePlayer::DelOneFollowNpc(int byIdx) {
    const auto pet = GetFollowNpc(byIdx);
    if (!pet) return;
    // The fight and the saddle have to let go of the pet before it is destroyed below.
    // DisMountHorse spares a pet that still stands in its place, so it isn't destroyed twice.
    if (pet == m_cGoFightNpc) DelGoFightNpc();
    if (pet == FHorse) DisMountHorse();
    // Closes the gap in the order: of 1, 2 and 3, if 2 leaves, 3 becomes 2.
    for (const auto& other : aryFollowNpc)
        if (pet->Used && IsUsed(other) && other->PosOrder > pet->PosOrder) --other->PosOrder;
    Destroy(std::exchange(aryFollowNpc[byIdx], nullptr));
    AfterPetsChange(*this);
}

void CBasePlayer::SetGoFightNpc(int npc) {
    // The pet that fought before goes back first, since its pointer is overwritten next. An npc
    // that isn't found leaves nobody to fight.
    DisGoFightNpc();
    m_cGoFightNpc = FindIDFNpc(npc);
    // A ridden pet may be the one that fights, but it stays under its rider and doesn't walk out.
    if (!m_cGoFightNpc || m_cGoFightNpc == FHorse) return;
    m_cGoFightNpc->ClearFollowTargetPos();
    if (!WalksAlone()) return;
    m_cGoFightNpc->SetVisible(true);
    m_cGoFightNpc->WalkOutMasterBack();
}

TPoint CBasePlayer::DisGoFightNpc() {
    // The answer if no pet walks back: a point beside the player.
    TPoint from = TPoint::Round(LocalPos() + Vec2{10, -20});
    // In a fight the pet is only hidden. This also empties m_cGoFightNpc, so the walk back below
    // is skipped.
    if (PetsAreInFight()) DelGoFightNpc();
    if (const auto pet = std::exchange(m_cGoFightNpc, nullptr)) {
        if (pet != FHorse) from = pet->WalkBackToMaster();
        pet->ClearFollowTargetPos();
    }
    return from;
}

// Lets go of the pet without a walk back. A ridden one stays visible, as it carries the player.
void CBasePlayer::DelGoFightNpc() {
    const auto pet = std::exchange(m_cGoFightNpc, nullptr);
    if (pet && pet != FHorse) pet->SetVisible(false);
}

void CBasePlayer::MountHorse(int npc, uint8_t byIdx, uint16_t wPetModelingID) {
    const auto id = Narrow<uint16_t>(npc);
    // Has to come before the search, since it may destroy the mount used until now.
    DisMountHorse();
    auto pet = FindIDFNpc(id);
    if (!pet) {
        // This pet isn't put into aryFollowNpc, and by that DisMountHorse later knows it has to
        // destroy it.
        pet = Record::Make<CFollowNpc>();
        pet->DoFNpcInit(byIdx, this, 1);
    }
    pet->SetLook(id, wPetModelingID);
    // Waits here even if he mounts at once, because GetOn takes the mount from this field. In a
    // fight it stays until RideAgain.
    m_restingHorse = pet;
    if (!IsInFight()) GetOn();
}

void CBasePlayer::DisMountHorse() {
    // Moves a ridden mount into m_restingHorse, so the lines below deal with ridden and waiting
    // mounts alike.
    RememberRide();
    const auto pet = std::exchange(m_restingHorse, nullptr);
    if (!pet) return;
    if (pet != GetFollowNpc(pet->m_byIndex)) Destroy(pet);  // was made only to be ridden
}

bool CBasePlayer::IsMount(const CFollowNpc& pet) const {
    return FHorse.Get() == &pet || m_restingHorse.Get() == &pet;
}

// Needs a mount in m_restingHorse, which both callers see to. It moves to FHorse, so a mount is
// never in both fields.
void CBasePlayer::GetOn() {
    SetPose_Kind(E_Pose::Riding);
    FHorse = std::exchange(m_restingHorse, nullptr);
    FHorse->SetCurrRidingMaster(this);
    FHorse->SetVisible(true);
}

// The pet may have been sent to fight meanwhile, and walks out then.
void CBasePlayer::RememberRide() {
    if (!FHorse) return;
    // Kept and not destroyed, so that RideAgain can put him back on the same mount.
    m_restingHorse = std::exchange(FHorse, nullptr);
    m_restingHorse->SetCurrRidingMaster(nullptr);
    m_restingHorse->SetVisible(m_restingHorse == m_cGoFightNpc && WalksAlone());
    SetPose_Kind(HomeSeats::PoseOf(*this));
}

void CBasePlayer::RideAgain() {
    if (!m_restingHorse) return;
    // Compares ids and not objects, since a mount made only to be ridden isn't the object that
    // stands among the pets.
    const bool fights = m_cGoFightNpc && m_cGoFightNpc->ID == m_restingHorse->ID;
    fights ? DisMountHorse() : GetOn();
}

// Sets the visibility of all pets anew, and may show some as well: the one that fights and the
// ridden one appear if he has no team and the pets aren't in a fight.
void CBasePlayer::SetFNpcUnVisible() {
    const bool seen = m_TeamStatus == E_TeamStatus::None && !PetsAreInFight();
    for (const auto& pet : aryFollowNpc)
        if (pet && pet != FHorse) pet->SetVisible(seen && pet == m_cGoFightNpc);
    if (FHorse) FHorse->SetVisible(seen);
}

void CBasePlayer::RefreshFollowTarget() {
    const auto follow = [&](Ref<SceneObject> object) {
        // With a figure it is the figure that follows, without one the name alone.
        Role() ? Role()->SetFollowTarget(object) : SetFollowNameObj(object);
    };
    const int id = WhomToFollow(*this);
    const auto me = QZ::InGamePlayer();
    if (id == 0 || !me) return follow(nullptr);
    if (me->IsMe(id)) {
        // Without a figure his name keeps the target it has.
        if (Role()) follow(me->Role() ? &me->Role()->Object() : nullptr);
        return;
    }
    const auto other = Manager<CHumManage>()->FindOther(id);
    if (!other) {
        // A figure keeps its target while the other player is unknown, and only a bare name lets
        // go.
        if (!Role()) follow(nullptr);
    } else if (!other->Role()) {
        // The one ahead has no figure either, so this player is tied to the name of the other, if
        // that one is in the scene and has a panel.
        if (other->IsInSceneOf(*me) && other->NamePanel()) SetFollowNameObj(&other->NamePanel()->Object());
    } else if (Role() || !m_FollowThisObj) {
        // A figure takes the new target each time, a bare name only if it follows nothing yet.
        follow(&other->Role()->Object());
    }
}
