// From a tap or the joystick to the legs of the player's walk.
#include "client/actions/CRoleAction.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/rules/MapRules.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/Times.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/HomeSeats.h"
#include "client/events/CEventManage.h"
#include "client/events/guide/CMissionGuideManager.h"
#include "client/fight/CJoinFightManager.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/growth/CHangingNetManager.h"
#include "client/house/CHouseManager.h"
#include "client/house/CPillarManage.h"
#include "client/house/CUtensilManage.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/map/CAStarPathSearch.h"
#include "client/map/CMap.h"
#include "client/map/COneGroundData.h"
#include "client/map/Shore.h"
#include "client/map/WaveSearch.h"
#include "client/social/CUI_ClickPlayer.h"
#include "client/vehicles/CUI_TransportationForm.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/resource/Config.h"
#include "engine/widgets/Joystick.h"
#include "engine/widgets/SpriteAnimation.h"

using namespace gGameRuleFunc;

namespace {

constexpr int kKeepsStall = 40039;
constexpr int kPlaysByItself = 90228;
constexpr double kLongPress = 0.33;  // seconds until the joystick comes up
// Seconds between two walks of a fully pushed stick.
constexpr double kStickStart = 0.2, kStickHeld = 1;

// The empty grid spares the callers a test for a missing map or ground.
const BlockGrid& Blocks(Ref<CMap> map) {
    static const BlockGrid kNone;
    return map && map->CurrentGround() ? map->CurrentGround()->arybyTempBlock : kNone;
}

// The next map is on its way, and the server would take any step or door for one on that.
bool LeavesMap() {
    const auto game = Manager<GameRoot>();
    return game && game->IsChangingPlayerScene();
}

Vec2 Middle(TPoint block) { return BlockToMapPos(block, true); }

// Who keeps a stall is told that he can't walk.
bool KeepsStall(const Cplayer& player) {
    if (player.KeepsStall()) Tell(kKeepsStall);
    return player.KeepsStall();
}

// The order matters, since KeepsStall also tells the player why: one who is led by others doesn't
// hear about his stall.
bool IsHeld(const Cplayer& player) {
    return CMap::IsLedByOthers(player) || KeepsStall(player) || player.bIsBridal;
}

// Whether an event takes the press for itself.
bool EventHoldsPlayer() {
    const auto events = Manager<CEventManage>();
    // A press moves a running event on. The event is asked again afterwards, so if this press has
    // ended it, the same press may still start a walk.
    if (events->C_MeetedDoor) return true;
    if (events->DoingEvent()) events->RunEvent();
    return events->DoingEvent() || events->C_Interacting;
}

void LeaveActivities(Cplayer& player) {
    // Ends whatever the player was busy with before he sets off; both kinds of walk call this once
    // they know that he may move.
    if (player.m_bUseHangingNet) {
        player.C_GSSendChangePose(CBaseRoleAction::GetRj(E_Pose::Stand, player.Role()->Direction()));
        CHangingNetManager::C_GSSendReleaseHangingNet();
    }
    if (player.isDoFishing) player.UnDoFishing();
    if (player.DoLoveBath()) player.SendUnMarryFur();
}

}  // namespace

// --- Where one can go

E_TrafficWay CMap::PlayerWay() {
    const auto player = QZ::InGamePlayer();
    return player ? player->TrafficWayKind() : E_TrafficWay::None;
}

bool CMap::IsLedByOthers(const Cplayer& player) {
    // Members follow their team, and a passenger follows the one whose m_bUseTraOrg is set. Such a
    // player's own walks are refused or dropped.
    return player.m_TeamStatus == E_TeamStatus::Member || (player.m_byTraOrgIdx && !player.m_bUseTraOrg);
}

// Takes block numbers, while GetMapBlock takes a place in map units.
E_Block CMap::GetBlock(int iBlockX, int iBlockY) { return Blocks(Current()).At({iBlockX, iBlockY}); }
E_Block CMap::GetMapBlock(int x, int y) { return Blocks(Current()).AtPlace(TPoint{x, y}.ToV2()); }

bool CMap::CheckBlocked(float fBlockX, float fBlockY, E_TrafficWay way) {
    const BlockGrid& blocks = Blocks(Current());
    // Without a ground every place counts as blocked. The block numbers are rounded and not cut
    // off.
    return blocks.Columns() == 0 || blocks.IsBlocked(TPoint::Round({fBlockX, fBlockY}), way);
}

bool CMap::CheckMapBlocked(float x, float y, E_TrafficWay way) {
    return Blocks(Current()).IsPlaceBlocked({x, y}, way);
}

bool CMap::CheckLinePtsNoBlock(Vec2 from, Vec2 to, E_TrafficWay way, Vec2* last) const {
    // Without a ground `last` becomes the start, so a caller can compare the two to see whether
    // there was any headway.
    Vec2 reached = from;
    const bool open = FCurrGround && FCurrGround->arybyTempBlock.IsLineOpen(from, to, way, reached);
    if (last) *last = reached;
    return open;
}

std::vector<TPoint> CMap::FindPath(Vec2 from, Vec2 to, E_TrafficWay way) const {
    if (!FCurrGround) return {};
    const BlockGrid& blocks = FCurrGround->arybyTempBlock;
    // The path is in blocks and begins with the one he stands in. The shrinking needs the grid and
    // the way of travel too, so it has to use the same ones as the search.
    auto path = WaveSearch::FindPath(blocks, MapToBlockPos(from), MapToBlockPos(to), way);
    if (!Config::Flag("develop.noShrinkPath")) WaveSearch::DoShrinkSameLinePts(blocks, path, way);
    return path;
}

// --- Presses

Vec2 CMap::TappedPlace() const { return Object().FromWorld(Input::PointerWorld()); }

void CMap::PressDo(bool bHideArrowLight) {
    const auto player = QZ::InGamePlayer();
    if (!player || player->bIsBridal || KeepsStall(*player)) return;
    // A press of his own takes over from the guide, even if the press is refused further down.
    Manager<CMissionGuideManager>()->DoStopGuide();
    // A house is left to its own two handlers, and the checks below don't apply there.
    if (IsFurSysSceneNum(player->SceneNum())) {
        const auto house = CHouseManager::Instance();
        return house && house->HasGrid(TappedPlace()) ? InHousePressDo(bHideArrowLight)
                                                      : InHousePressOutSideDo();
    }
    // In a town the ground is dragged and not walked on. Tested first, it also keeps the press
    // from moving an event on.
    if (IsTownSceneNum(player->SceneNum()) || EventHoldsPlayer()) return;
    if (CAutoPlayManager::Works(E_AutoFlags::Walk)) return Tell(kPlaysByItself);
    if (QZ::IsFighting()) return;
    if (IsLedByOthers(*player)) return Tell(Texts::kIsLed);

    CancelChoosing();
    Form<CUI_ClickPlayer>()->Disappear();
    Form<CUI_TransportationForm>()->Disappear();
    if (!bHideArrowLight) {
        // A timer left from an earlier press would bring the joystick up too soon. PushStick
        // passes true and skips this, as its stick is already up.
        CancelDelayed(&CMap::doStickHolding);
        Delay(kLongPress, &CMap::doStickHolding);
        ShowWalkArrowLight();
    }
    // While the next map comes no door is tried. The walk below is still worked out, but WalkLeg
    // then holds it back.
    if (!LeavesMap() && Manager<CEventManage>()->ClickDoor(TappedPlace())) return;
    FindPathAndWalk(TappedPlace(), true);
}

bool CMap::CancelChoosing() {
    // Called apart from the return, so that both choices are cancelled; joined by ||, the second
    // might be skipped.
    const bool sought = Manager<CJoinFightManager>()->CancelSelect();
    return Form<CUI_HotKeyForm>()->Use.ReturnHotState(/*tell=*/true) || sought;
}

void CMap::InHousePressDo(bool bHideArrowLight) {
    const auto player = QZ::InGamePlayer();
    // PressDo turns off to the house before its own question about events, so it is asked here.
    if (EventHoldsPlayer() || !player || KeepsStall(*player)) return;
    if (!bHideArrowLight) ShowWalkArrowLight();
    WalkInHouse(TappedPlace());
}

void CMap::InHousePressOutSideDo() {
    if (Manager<CLoadingAnimManager>()->IsShowing()) return;
    ShowWalkArrowLight();
    const auto house = CHouseManager::Instance();
    const Vec2 from = QZ::InGamePlayer()->LocalPos();
    // Without a house the goal equals the start, and that means there is nowhere to go.
    if (const Vec2 goal = house ? house->GetDestFarAvailableGridPos(from, TappedPlace()) : from; goal != from)
        WalkInHouse(goal);
}

// True just when a walk has begun inside a house. Elsewhere the player may well set off, yet the
// answer is false.
bool CMap::WalkInHouse(Vec2 place) {
    const auto player = QZ::InGamePlayer();
    const bool inHouse = IsFurSysSceneNum(player->SceneNum());
    if (inHouse && Manager<CUtensilManage>()->AskToStopMaking()) return false;
    const bool onFurniture = inHouse && (player->isBathFuridx || player->mSitHomeIdx);
    if (onFurniture) Manager<CUtensilManage>()->ReleaseUseSportFur();  // first, since it moves the player
    // Who was on furniture may stand in a blocked place, so for him a failed search falls back to
    // walking straight at the goal.
    if (!FindPathAndWalk(place, !onFurniture) || !inHouse) return false;
    // Comes after the walk was accepted, so that he keeps his seat if there is no way.
    HomeSeats::GetUp(*player);
    return true;
}

void CMap::ShowWalkArrowLight() {
    if (!WalkArrow) return;
    WalkArrow->Object().SetWorldPosition(Input::PointerWorld());
    WalkArrow->Object().SetActive(true);
    // Starts the arrow afresh if it still plays from the tap before; OnFrame hides it at the end.
    WalkArrow->Restart();
}

// --- The joystick comes up under a finger that rests on the ground.

void CMap::FindStick() {
    const auto object = World::Find("WidgetStick");
    m_stick = object ? object->Get<Joystick>() : nullptr;
    if (!m_stick) return;
    // The number bound here arrives as `patience`: a stick just pushed is answered sooner than one
    // that is being held.
    m_stick->onMoveStart.Set(Action<Ref<Joystick>>::To(this, &CMap::PushStick, kStickStart));
    m_stick->onHolding.Set(Action<Ref<Joystick>>::To(this, &CMap::PushStick, kStickHeld));
}

void CMap::doStickHolding() {
    if (!m_stick || m_stick->IsHeld()) return;
    m_stick->Object().SetActive(true);
    // Placed where the finger is now, which may have moved since the press. The ground got that
    // press and not the stick, so it is told that it is held.
    m_stick->SetWorldPosition(Screen::PixelsToWorld(Input::Pointer()));
    m_stick->SetHeld(true);
}

void CMap::ReleaseDo() {
    // A finger lifted within a third of a second was a tap, and the joystick stays away.
    CancelDelayed(&CMap::doStickHolding);
    g_Func::SetGOActive(m_stick, false);
}

// Stands for a tap as far from the player as the stick is pushed; near a map's edge he isn't in the middle of
// the screen. In an event a tap would read on, and the finger may have rested there since before it.
void CMap::PushStick(double patience, Ref<Joystick> stick) {
    const Vec2 axis = stick->Axis();
    // The wait grows with the push, as the goal then lies farther off. While held, an axis of
    // 0.5,0 waits half a second and one of 1,0 a whole second.
    if (!Active() || !m_RoleAction || Manager<CEventManage>()->DoingEvent() ||
        !g_Func::IsOnTime(StickUpdateTime, patience * (std::abs(axis.x) + std::abs(axis.y))))
        return;
    StickUpdateTime = World::Time();
    const Vec2 half = TPoint{Screen::PixelWidth(), Screen::PixelHeight()}.ToV2() / 2;
    const Vec2 player = Screen::WorldToPixels(m_RoleAction->Object().WorldPosition().XY());
    // PressDo reads the pointer, so that is moved to the goal. On a screen of 1280 by 720, with
    // the player at pixel 400,300, an axis of 0.5,0.5 points to 720,120; a goal beyond the screen
    // is fine.
    Input::SetPointerWorld(Screen::PixelsToWorld({player.x + half.x * axis.x, player.y - half.y * axis.y}));
    PressDo(true);
}

// --- Walking

bool CMap::FindPathAndWalk(Vec2 newPos, bool bCheckBlock) {
    // Tries a straight line, then a searched path, then the goal regardless of walls if
    // bCheckBlock is off, and at last the farthest point of the straight line. True means that a
    // way was found and its first leg given to WalkLeg.
    const auto player = QZ::InGamePlayer();
    if (Manager<CPillarManage>()->IsEditing()) return false;
    if (!player || !m_RoleAction || IsHeld(*player)) return false;
    // Also stops a running search, whose late answer would replace the walk that begins here.
    ForgetWalk();
    LeaveActivities(*player);

    const E_TrafficWay way = PlayerWay();
    const BlockGrid& blocks = Blocks(this);
    const Vec2 from = m_RoleAction->Object().Position().XY();
    // Beyond the map's edges nothing is in the way.
    const Rect map = FrcGround();
    // Keeps the goal one unit inside the left and top edges. On a map of 4000 by 3000 a tap at
    // 4200,50 becomes 4000,-1.
    const Vec2 goal{std::clamp(newPos.x, 1.0f, map.right), std::clamp(newPos.y, map.bottom, -1.0f)};
    if (Shore::StepsAshore(blocks, from, goal)) return false;
    Vec2 last = from;
    std::vector<TPoint> path;
    if (!map.Contains(from)) {
        path = {MapToBlockPos(goal)};  // back onto it, over whatever closes its edge
    } else if (CheckLinePtsNoBlock(from, goal, way, &last)) {
        // The line is open but leads nowhere, as with a tap on his own place.
        if (last == from) return false;
        path = {MapToBlockPos(last)};
    } else if (path = FindPath(from, goal, way); !path.empty()) {
        path.erase(path.begin());  // one step from here
    } else if (!bCheckBlock) {
        path = {MapToBlockPos(goal)};
    } else if (MapToBlockPos(last) != MapToBlockPos(from)) {
        // The goal can't be reached, so he goes as far as the straight line was open, unless that
        // ends in the block where he already stands.
        path = {MapToBlockPos(last)};
    }

    Vec2 target = goal;
    if (!path.empty()) {
        // Loads around the end of the walk and all that lies between, before he gets there.
        RefreshMap(Middle(path.back()), true);
        target = Middle(path.front());
        // The first point becomes the present leg; WalkFinishDo takes the others one by one.
        FWalkPathList.assign(path.begin() + 1, path.end());
    } else {
        // No way on foot or by the present vehicle: outside houses the shore may take the move
        // over, and then no walk follows.
        if (!IsFurSysSceneNum(player->SceneNum()) && (Shore::MoveDoRecycleSeaTraffic(blocks, from, goal) ||
                                                      Shore::MoveDoSeaTrafficThrow(blocks, from, goal)))
            return false;
        // Only who stands within something may step straight out of it.
        if (!blocks.IsPlaceBlocked(from, way) || blocks.AtPlace(goal) != E_Block::None) return false;
    }
    // The straight line made no headway and the first leg would end in something closed. The list
    // was filled just above, so it has to be emptied again.
    if (Near(last, from) && blocks.IsPlaceBlocked(target, way)) {
        FWalkPathList.clear();
        return false;
    }
    WalkLeg(target);
    return true;
}

void CMap::UseAStarSearchPath(Vec2 goal) {
    const auto player = QZ::InGamePlayer();
    const auto search = Manager<CAStarPathSearch>();
    if (!player || !m_RoleAction || !search || !FCurrGround || IsHeld(*player)) return;
    // Tested before anything is given up, so that a tap on a closed place leaves the present walk
    // as it is.
    if (Blocks(this).IsBlocked(MapToBlockPos(goal), PlayerWay())) return;
    LeaveActivities(*player);
    FWalkPathList.clear();
    // Kept for the time after this search: DoWalkFromMiniMap may have to search again, and
    // DoSearchPath_AfterInterrupt takes the same goal up once more.
    m_goal = goal;
    // The answer comes through DoWalkFromMiniMap. Until then the leg already begun goes on, but
    // none follows it, as the list is empty.
    search->GetPath({FCurrGround, &FCurrGround->arybyTempBlock},
                    MapToBlockPos(m_RoleAction->Object().Position().XY()), MapToBlockPos(goal), PlayerWay(),
                    CAStarPathSearch::Found::To(this, &CMap::DoWalkFromMiniMap));
}

void CMap::DoWalkFromMiniMap(const std::vector<TPoint>& path) {
    const auto player = QZ::InGamePlayer();
    // An empty path means that none was found. The goal is dropped too, so that nothing takes it
    // up later.
    if (path.empty() || !player || !m_RoleAction || IsLedByOthers(*player)) return ForgetWalk();
    // The former leg has gone on during a long search, and from here the first new one may cross a wall.
    if (const Vec2 here = m_RoleAction->Object().Position().XY();
        MapToBlockPos(here) != path.front() && !CheckLinePtsNoBlock(here, Middle(path[1]), PlayerWay()))
        return UseAStarSearchPath(*m_goal);
    // The front of the path is the block from which the search began, so the walk starts with the
    // next one.
    FWalkPathList.assign(path.begin() + 1, path.end());
    // During a fight the legs are stored but not begun.
    if (player->War_Style() == E_WarType{}) {
        const Vec2 target = Middle(FWalkPathList.front());
        FWalkPathList.pop_front();
        RefreshMap(target, true);
        WalkLeg(target);
    }
    // Tells WalkFinishDo to load the ground ahead of each further leg, since a path from the mini
    // map may cross much of the map.
    m_bWalkFromMiniMap = !FWalkPathList.empty();
}

bool CMap::DoSearchPath_AfterInterrupt() {
    // A copy, because RoleStopMove forgets m_goal before the new search needs it.
    const auto goal = m_goal;
    if (!goal || !m_RoleAction || LeavesMap()) return false;
    RoleStopMove();
    UseAStarSearchPath(*goal);
    return true;
}

void CMap::WalkLeg(Vec2 place) {
    // The map's top edge is y 0 and places on it are negative, so a leg is kept from ending above
    // it.
    if (!LeavesMap()) m_RoleAction->WalkTo_MapPt(place.x, std::min(place.y, 0.0f));
}

void CMap::WalkFinishDo() {
    // He may have joined a team, or got on a bus, on the way. While the next map comes, he stands.
    if (const auto player = QZ::InGamePlayer(); LeavesMap() || (player && IsLedByOthers(*player)))
        ForgetWalk();
    // The list is also empty if the walk was just forgotten, so both cases end in the same stop.
    if (FWalkPathList.empty()) return OnWalkStopDo();
    const Vec2 target = Middle(FWalkPathList.front()) - Vec2{0, gDataConst::C_HalfBlockSize};
    FWalkPathList.pop_front();
    if (m_bWalkFromMiniMap) RefreshMap(target, true);
    WalkLeg(target);
}

void CMap::ForgetWalk() {
    FWalkPathList.clear();
    m_bWalkFromMiniMap = false;
    m_goal.reset();
    // Otherwise the answer to a search would start a walk that was just called off.
    Manager<CAStarPathSearch>()->StopGetPath();
}

void CMap::OnPlayerPlaced() {
    // The stored legs led on from where he stood before and don't fit the new place.
    ForgetWalk();
    Form<CUI_TransportationForm>()->Arrive();
    RefreshMap();
    // A warning and no more: FindPathAndWalk can lead him back onto the map. The height is logged
    // as counted downwards, so a y of -350 reads 350.
    if (const Vec2 place = QZ::InGamePlayer()->LocalPos(); FCurrGround && !FrcGround().Contains(place))
        Log::Warning("map", "the player stands at {},{}, outside the map", place.x, -place.y);
}

void CMap::RoleStopMove() {
    // The remaining legs go first, so that none is left to follow the one that is halted.
    ForgetWalk();
    if (m_RoleAction) m_RoleAction->StopMove();
    OnWalkStopDo();
}

void CMap::StayHere() {
    Manager<CMissionGuideManager>()->DoStopGuide();
    if (!s_current) return;
    s_current->ReleaseDo();   // or the finger that is still down would push him on
    s_current->ForgetWalk();  // also one that would go on after a fight
    // The search has been stopped above, so this asks about a leg that is still under way.
    if (s_current->IsWalking()) s_current->RoleStopMove();
}

void CMap::OnWalkStopDo() {
    // The last leg of a former walk may end while a new search runs. The goal belongs to that
    // search by then and has to outlive this stop.
    if (!Manager<CAStarPathSearch>()->IsSearching()) m_goal.reset();
    if (m_RoleAction) {
        m_RoleAction->SetPose(E_Pose::Stand);
        m_RoleAction->OnEndWalkDo();
        CHangingNetManager::CheckAndStartHangingNetPose(m_RoleAction->SrcPlayerInfo());
    }
    // Without `load`, so that what was kept on for the walk and is now out of sight gets hidden.
    if (const auto camera = QZ::CameraObj()) RefreshMap(camera->Position().XY(), false);
}

bool CMap::IsWalking() const {
    const auto search = Manager<CAStarPathSearch>();
    // A search counts as walking, though the figure may stand still until its answer comes.
    return (m_RoleAction && m_RoleAction->IsWalking()) || (search && search->IsSearching());
}
