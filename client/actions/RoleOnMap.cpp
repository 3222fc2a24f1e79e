// A player's figure on the map: it walks, follows a leader and takes taps.
#include "client/actions/CRoleAction.h"
#include "client/actions/Stranded.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/growth/CHangingNetManager.h"
#include "client/items/TEquip.h"
#include "client/map/CFootPrintManager.h"
#include "client/map/CMap.h"
#include "client/social/team/CTeamManager.h"
#include "engine/core/Random.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"

namespace {

constexpr Vec2 kTapSize{51, 77};

// A server that checks this byte has to reckon it the same way.
uint8_t WalkCheck(const CBasePlayer& player) { return static_cast<uint8_t>(player.ID() % 251 + player.Lv()); }

// Tells the server where the player goes or stands. The last byte is a random number from Walk and
// 0 from StopMove.
void SendWalk(const CBasePlayer& player, uint8_t direction, Vec2 position, int chance) {
    // The server has him on the next map already, where this place means another.
    if (Manager<GameRoot>()->IsChangingPlayerScene()) return;
    // The message has 16 bits without a sign, so a value outside 0 to 65535 is cut to the nearer
    // end. The y is turned round below, as figures have it negative.
    const auto word = [](float value) { return Limit<uint16_t>(static_cast<int64_t>(value)); };
    Manager<CConnect>()->SedMessage(6, 1,
                                    PacketWriter()
                                        .Write<uint8_t>(direction)
                                        .Write<uint16_t>(word(position.x), word(-position.y))
                                        .Write<uint8_t>(WalkCheck(player), chance));
}

}  // namespace

void CRoleAction::OnStart() {
    CBaseRoleAction::OnStart();
    // A figure within a window takes no taps of its own.
    if (InForm()) SetTouch(false);
}

void CRoleAction::OnFrame() {
    // DoFollowTarget runs for every figure that follows something, but the map is refreshed only
    // when the local player himself has been moved.
    if (m_FollowThisObj && QZ::IsInGame() && DoFollowTarget() && IsLocalPlayer())
        if (const auto map = CMap::Current()) map->RefreshMap();
}

// --- Walking

void CRoleAction::Walk(Vec2 goal, float seconds) {
    if (m_cPlayerSource && m_cPlayerSource->bIsBridal) return;
    const auto me = QZ::InGamePlayer();
    // The player may have other figures, as in a window. Only the one that is his role on the map
    // reports to the server.
    const bool own = me && me->Role().Get() == this;
    if (own && me->m_bisAutoGather) me->DisAutoGather();
    CBaseRoleAction::Walk(goal, seconds);
    OnStartWalkDo();
    if (!own) return;
    SendWalk(*me, Direction(), goal, RandomInt(0, 219));
    OnWalkToDo();
}

// Breaks a walk off. For the local player the server then learns where he really stands, since
// Walk had told it the goal, and that he has taken the standing pose. FinishDo, at the regular end
// of a walk, sends neither.
void CRoleAction::StopMove() {
    CBaseRoleAction::StopMove();
    SetPose(E_Pose::Stand);
    OnEndWalkDo();
    if (!m_cPlayerSource) return;
    if (!IsLocalPlayer() || m_cPlayerSource->Role().Get() != this) return;
    SendWalk(*m_cPlayerSource, Direction(), GetPosition(), 0);
    m_cPlayerSource->C_GSSendChangePose(GetRj(E_Pose::Stand, Direction()));
}

void CRoleAction::FinishDo() {
    CBaseRoleAction::FinishDo();
    OnEndWalkDo();
    CHangingNetManager::CheckAndStartHangingNetPose(m_cPlayerSource);
}

void CRoleAction::OnMoved() {
    if (!InForm()) Manager<CFootPrintManager>()->CheckCopyOrNot(*this);
}

// --- Following

void CRoleAction::SetFollowTarget(Ref<SceneObject> target) {
    m_FollowThisObj = target;
    // The trail recorded so far belongs to the last target and would lead the figure off to places
    // of that one.
    m_FollowTargetPos.Clear();
    SetFollowType(target ? E_FollowType::Walk : E_FollowType::None);
}

// A vehicle gives its passengers their depth.
void CRoleAction::SetFollowType(E_FollowType type) {
    m_FollowType = type;
    bUpdateDepth = type == E_FollowType::None || type == E_FollowType::Walk;
}

// A team's member who stands within his leader, as after a journey, gets a place on a side of his own.
std::optional<Vec2> CRoleAction::PlaceBesideLeader() const {
    constexpr float kInside = 10;
    constexpr Vec2 kSides[] = {{-42, -8}, {42, -8}, {-84, -16}};
    // The place is reckoned from the team's leader if he has a figure, and otherwise from whoever
    // is followed, who may be just the next member in the row.
    const auto first = m_cPlayerSource ? FindPlayer(m_cPlayerSource->Team.LeaderID) : nullptr;
    const auto leader = first && first->Role() ? first->Role() : m_FollowThisObj->Get<CRoleAction>();
    const auto map = CMap::Current();
    // Both must stand, and within 10 units of each other. Someone who has taken his place is 42 or
    // more away, so he isn't sent off again.
    if (!map || !leader || !leader->m_cPlayerSource || IsWalking() || leader->IsWalking() ||
        (leader->GetPosition() - GetPosition()).Length() > kInside)
        return std::nullopt;
    const auto team = CTeamManager::MembersOf(*leader->m_cPlayerSource);
    const auto place = std::ranges::find(team, m_cPlayerSource) - team.begin();
    // A player who isn't in the team gets the team's size as his place, which this test refuses as
    // well. Beyond the third place there is no side left.
    if (place >= std::min(std::ssize(team), std::ssize(kSides))) return std::nullopt;
    const Vec2 goal = leader->GetPosition() + kSides[place];
    // The way must be free in a straight line; if it is blocked, the follower stays where he is.
    return map->CheckLinePtsNoBlock(GetPosition(), goal) ? std::optional(goal) : std::nullopt;
}

// Makes one move towards the target and returns whether there was one. The order matters: recorded
// steps of the trail come first, a jump is considered only when there are none, and a place beside
// the leader only when no jump is needed. The target must not be null, which OnFrame checks.
bool CRoleAction::DoFollowTarget() {
    const Vec2 leader = m_FollowThisObj->Position().XY();
    if (m_FollowType == E_FollowType::None) return false;
    if (m_FollowType != E_FollowType::Walk) {
        Object().SetPosition(leader);  // the vehicle sees to the seat
    } else if (const auto step = m_FollowTargetPos.Next(leader)) {
        WalkTo_MapPt(step->x, step->y);
    } else if (FollowTrail::IsLost(GetPosition(), leader) ||
               IsStranded(*this, m_FollowThisObj->Get<CRoleAction>())) {
        JumpTo(leader);
    } else if (const auto beside = PlaceBesideLeader()) {
        WalkTo_MapPt(beside->x, beside->y);
    } else {
        return false;
    }
    return true;
}

// --- Being seen and tapped

void CRoleAction::DoCheckShow(const Rect& rScreenAvailable, bool bLoad) {
    const bool seen = rScreenAvailable.Overlaps(CurrDrawRC());
    // A figure that comes into view is always shown. One out of view is hidden only without bLoad;
    // with it, the panel stays as it was.
    if (MyPanel() && (seen || !bLoad)) MyPanel()->SetAlpha(seen ? 1 : 0);
}

void CRoleAction::SetOnClick(Callback tapped) {
    Object().GetOrAdd<EventTrigger>()->onClick.Set(std::move(tapped));
    Object().GetOrAdd<Collider>();
    // A collider that was just added has no size or centre yet.
    DoUpdateAsyncCollider();
}

void CRoleAction::SetTouch(bool bEnable) {
    Object().GetOrAdd<Collider>()->SetEnabled(bEnable);
    DoUpdateAsyncCollider();
}

void CRoleAction::DoUpdateAsyncCollider() {
    const auto collider = Get<Collider>();
    if (!collider) return;
    collider->SetSize(kTapSize);
    const auto body = RoleSprite();
    const auto container = FShowContainer();
    const AtlasPicture* picture = body && container ? body->PictureData() : nullptr;
    // Until the body has a picture, the area has its size but keeps its old centre.
    if (!picture) return;
    const bool large = body->Object().Scale().y * static_cast<float>(body->Height()) > 128;
    // Example: a small figure with a bottom margin of 20 and a height of 90 gets max(20 - 32, -90)
    // = -12. At scale 1 the middle is 45, so the centre lies 33 above the container, if TestY is
    // 0.
    const int lift = std::max(picture->marginBottom + (large ? -100 : -32), -picture->height) + TestY;
    const float middle = container->Scale().y * static_cast<float>(picture->height / 2);
    collider->SetCenter(container->Position().XY() + Vec2{0, middle + static_cast<float>(lift)});
}

void CRoleAction::SetShowPlayerNpc(int which) {
    const auto me = QZ::InGamePlayer();
    const auto shown = me ? me->showPlayerNpc.at(which) : nullptr;
    if (!shown) return;
    SetEmotionActive(false);
    SetRoleName(shown->Name, E_HumKind::MapNpc);
    SetSex(shown->Sex);
    SetHair(shown->Sex, shown->HeadStyle);
    // The figure may have shown another player before, whose pieces would stay on where this one
    // wears nothing.
    ClearEquip();
    for (const auto& item : shown->Equip) SetEquip(shown->Sex, item->ShowID());
    SetMaterialChangeColor(shown->PlayerPallet);
    SetDirection(which == 0 ? 3 : 5);  // they look towards each other's side
    SetPose(E_Pose::Stand);
    // SetPlayerTitle counts these players from 1, because 0 there means the figure's own player.
    SetPlayerTitle(which + 1);
}
