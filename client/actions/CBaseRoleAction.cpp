/*
 * Keeps a figure's look, place and depth in step with what other code asks of it. A new pose,
 * direction or atlas only marks the figure as changed; late in the frame it is turned, its
 * animation restarted, the things over its head placed and its depth derived from where it stands.
 * Walks run on one position tween, whose end makes the figure stand unless another listener was
 * set. Requests for atlases wait in a list shared by all figures until the finished download hands
 * each sprite its atlas and has its figure refreshed. Static helpers translate pose and direction
 * into picture names and the server's byte.
 */
#include "client/actions/CBaseRoleAction.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "client/base/app/CMemoryManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/base/resources/COneDownloadRec.h"
#include "client/base/rules/PictureRules.h"
#include "client/base/types/Format.h"
#include "client/base/types/Geometry.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gRoleConst.h"
#include "client/house/CUtensilManage.h"
#include "client/house/TGdUtensil.h"
#include "client/map/CMap.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/SpriteAnimation.h"
#include "engine/widgets/Tween.h"

static const TypeName<CBaseRoleAction> kName;

namespace {

// What a sprite is to show once it is there.
struct Wanted {
    Ref<Sprite> sprite;
    Ref<CBaseRoleAction> figure;  // whose part it is, if of any
    double since;
    std::string file;
    int number;
    std::string colors;
    E_TemplateUseType use;
    Action<Ref<Sprite>> done;
};
// DoAtlasDownload removes a sprite's former entry before it adds the new one, which keeps this
// true. Sprites outside a figure are served from here too, with an empty figure.
std::vector<Wanted> g_wanted;  // each sprite once

// Whether one of its parts may come so soon that it is worth waiting for. That is shorter for a figure that
// has been seen: its last look stays meanwhile, and would glide if it walks.
bool AwaitsPart(const CBaseRoleAction& figure) {
    // Two things end the waiting: the age of the request, and a file which the download system
    // doesn't find. The figure must have a panel here; OnLateFrame checks that before it asks.
    const double patience = figure.MyPanel()->LastLook().vertices.empty() ? 1.5 : 0.5;
    const auto downloads = Manager<CDownloadManager>();
    return downloads && std::ranges::any_of(g_wanted, [&](const Wanted& wanted) {
               return World::RealTime() < wanted.since + patience && wanted.figure == &figure &&
                      downloads->FindOneInDownloadSystem(wanted.file);
           });
}

}  // namespace

void CBaseRoleAction::Describe(Description<CBaseRoleAction>& type) {
    type.Field("name-lift", &CBaseRoleAction::iFlyHight);
    type.Field("depth-fix", &CBaseRoleAction::iMovieDepthFix);
}

void CBaseRoleAction::OnCreate() {
    m_Panel = Get<Panel>();
    if (m_Panel) m_Panel->SetComesWhole(true);
}

void CBaseRoleAction::OnStart() {
    if (InForm()) {
        // In a form the panel keeps the depth it was given there; otherwise OnLateFrame would
        // overwrite it with one derived from the position.
        bUpdateDepth = false;
        if (m_Panel) m_Panel->SetStandsOut(true);
    }
    Refresh();
}

bool CBaseRoleAction::InForm() const {
    const auto forms = QZ::FormRoot();
    return forms && Object().IsBelow(*forms);
}

void CBaseRoleAction::OnLateFrame() {
    // The flag is cleared before the work, so a Refresh that is called while the figure is being
    // shown isn't lost but takes effect in the next frame. Several changes within one frame cost a
    // single restart of the animation.
    if (std::exchange(m_bChanged, false)) {
        Turn();
        Show();
        // The name sits over the body, so it can only be placed once the new picture is known.
        // Setting the flag here makes the next step do so in the same frame.
        m_bHeadChanged = true;
    }
    if (std::exchange(m_bHeadChanged, false)) AdjRoleNamePos();
    if (bUpdateDepth) DoUpdateWidgetDepth();
    // Asked anew in each frame, so the waiting ends by itself when the part arrives or the
    // patience runs out.
    if (m_Panel) m_Panel->SetAwaitsMore(AwaitsPart(*this));
    if (m_emotionRunsLeft) UpdateCheckEmotionPlay();
}

// --- Pose and direction

void CBaseRoleAction::SetPose(E_Pose ePose) {
    // What counts is the pose that is seen. While a forced pose is set, a new one is only stored:
    // it appears when the forced pose goes back to None, and the running animation isn't restarted
    // meanwhile.
    const E_Pose before = CurrPose();
    m_ePose = ePose;
    if (CurrPose() != before) Refresh();
}

void CBaseRoleAction::SetNowForcePose(E_Pose ePose) {
    const E_Pose before = CurrPose();
    m_eNowForcePose = ePose;
    if (CurrPose() != before) Refresh();
}

void CBaseRoleAction::SetDirection(int direction) {
    // The mask wraps around at both ends, on which FaceTurnRight relies: 7 + 1 gives 0, and 0 - 1
    // gives 7.
    const auto facing = static_cast<uint8_t>(direction & 7);
    if (facing == m_byFaceTo) return;
    m_byFaceTo = facing;
    Refresh();
}

bool CBaseRoleAction::CheckCanChangePose(E_Pose ePose, uint8_t byDirection) {
    const auto body = RoleSprite();
    // A series counts as present when its first picture is. Without a body or an atlas the answer
    // is no, so it may change once the atlas has arrived.
    return body && body->GetAtlas() && body->GetAtlas()->Has(GetActionPicName(ePose, byDirection) + "-1");
}

void CBaseRoleAction::Turn() {
    const auto container = FShowContainer();
    SceneObject& turned = container ? *container : Object();
    // Directions 5 to 7 use the pictures of the other side, and half a turn about the upright axis
    // mirrors them. Direction 4 and those below stay as drawn.
    turned.SetRotation({0, m_byFaceTo > 4 ? 180.f : 0.f, 0});
}

void CBaseRoleAction::Show() {
    const auto animation = SpriteAnim();
    if (!animation) return;
    CommSetSpriteAnim(animation, CurrPose(), m_byFaceTo);
    animation->RebuildFrames();  // the atlas may be another one
    // Without pictures for the pose, those of the last one must not stay.
    if (animation->Frames().empty()) RoleSprite()->SetPicture(animation->Prefix() + "1");
}

// --- Walking

void CBaseRoleAction::SetPosition(float fMapX, float fMapY) { Object().SetPosition({fMapX, -fMapY, 0}); }

void CBaseRoleAction::JumpTo(Vec2 position) {
    if (IsWalking()) {
        m_SprTweenPos->Stop();
        // Called directly and not through the tween, so the figure stands again while a listener
        // set by SetOnWalkFinished hears nothing.
        FinishDo();
    }
    Object().SetPosition({position, Object().Position().z});
}

Rect CBaseRoleAction::DrawRectAt(Vec2 position) const {
    // The position is the middle of the rectangle's upper or lower edge, depending on which way y
    // counts: with the side of 128, x = 100 gives 36 to 164.
    const float left = position.x - 64, side = static_cast<float>(FJmaWH);
    return {left, position.y, left + side, position.y + side};
}

// In hundredths, so that a whole map point comes back as one from the scene.
Vec2 CBaseRoleAction::PositionOf(Vec3 scenePoint) const {
    const auto map = Object().Parent();
    const Vec2 position = map ? map->FromWorld(scenePoint.XY()) : scenePoint.XY();
    // A conversion that yields 99.9996 becomes 9999.96, is rounded to 10000 and comes back as 100.
    return {std::round(position.x * 100) / 100, std::round(position.y * 100) / 100};
}

float CBaseRoleAction::SceneDistance(Vec2 goal) const {
    const auto map = Object().Parent();
    const Vec2 way = goal - GetPosition();
    // Positions are in the map's own units, while the speed is in scene units a second. The way is
    // therefore brought to the scene's scale first; at a speed of 0.7, a way of 1.4 scene units
    // takes 2 seconds.
    return (map ? map->ToWorld().Vector(way) : way).Length();
}

void CBaseRoleAction::WalkTo_MapPt(float fMapX, float fMapY) {
    const Vec2 goal{fMapX, -std::abs(fMapY)};
    Walk(goal, SceneDistance(goal) / m_fMoveSpeed);
}

void CBaseRoleAction::WalkTo(Vec3 vPos) {
    const Vec2 goal = PositionOf(vPos);
    Walk(goal, SceneDistance(goal) / m_fMoveSpeed);
}

void CBaseRoleAction::FollowTargetWalkTo_MapPt(float fMapX, float fMapY) {
    constexpr float C_FollowMoveSpeed = 0.15f, kShortestStep = 0.1f;  // a tiny one would take for ever
    const Vec2 goal{fMapX, -std::abs(fMapY)};
    // The time shrinks as the distance grows: 0.3 behind takes 0.5 seconds, 0.6 behind only 0.25.
    // The lower bound of 0.1 limits a step to 1.5 seconds and also keeps a distance of zero out of
    // the division.
    Walk(goal, C_FollowMoveSpeed / std::max(SceneDistance(goal), kShortestStep));
}

void CBaseRoleAction::FollowTargetWalkTo(Vec3 vPos) {
    const Vec2 goal = PositionOf(vPos);
    FollowTargetWalkTo_MapPt(goal.x, goal.y);
}

void CBaseRoleAction::Walk(Vec2 goal, float seconds) {
    // A leg of almost no length has no meaningful angle, so the figure keeps the direction it has.
    if (!Near(goal, GetPosition())) SetDirection(GetFace(GetPosition(), goal));
    SprTweenPos()->Run(Object().Position(), {goal, Object().Position().z}, seconds);
    // Compares the stored pose and not the visible one, so that under a forced pose the walk is
    // still noted and shows once the force ends.
    if (m_ePose != E_Pose::Walk) SetPose(E_Pose::Walk);
}

Ref<TweenPosition> CBaseRoleAction::SprTweenPos() {
    if (m_SprTweenPos) return m_SprTweenPos;
    m_SprTweenPos = Object().GetOrAdd<TweenPosition>();
    // The tween is made at the first need, with FinishDo as its listener. It stays that way until
    // SetOnWalkFinished replaces it.
    m_SprTweenPos->onFinished.Set(Callback::To(this, &CBaseRoleAction::FinishDo));
    return m_SprTweenPos;
}

void CBaseRoleAction::SetOnWalkFinished(Callback arrived) {
    // Stopped first, so the end of an old leg is never reported to the new listener. From then on
    // the tween no longer calls FinishDo, and the listener has to take the figure out of the Walk
    // pose itself.
    SprTweenPos()->Stop();
    m_SprTweenPos->onFinished.Set(std::move(arrived));
}

void CBaseRoleAction::StopMove() {
    // The pose is left alone, so whoever stops a walk this way must also set the pose that is to
    // follow.
    if (m_SprTweenPos) m_SprTweenPos->Stop();
}

void CBaseRoleAction::FinishDo() { SetPose(E_Pose::Stand); }
bool CBaseRoleAction::IsWalking() const { return m_SprTweenPos && m_SprTweenPos->IsPlaying(); }
void CBaseRoleAction::MakeSureTweenPosNOTExist() { Destroy(m_SprTweenPos); }

// --- Depth

int CBaseRoleAction::CurrDepth() const { return m_Panel ? m_Panel->Depth() : 0; }
void CBaseRoleAction::SetCurrDepth(int depth) {
    if (m_Panel) m_Panel->SetDepth(depth);
}

// A seated figure is drawn over its seat, but under the octopus. The treadmill changes nothing.
void CBaseRoleAction::CalcSitInHomeDepth() {
    const auto seat = CUtensilManage::GetGdUtensilByFurIdx(UseFurIdx);
    // Leaving here keeps UseFurDepth as it was; while it is 0, the depth keeps following the
    // position.
    if (!seat || DataMgrs::ItemData->isSportRun(seat->ID)) return;
    // Positions count upwards, so the smaller y is the one further down the screen. With a seat at
    // depth 300, the near sitter gets 302, the far one 301, and one in the octopus 299.
    const bool isNearSeat = GetPosition().y < seat->Place().y;  // of two on a sofa
    UseFurDepth = seat->Depth() + (DataMgrs::ItemData->IsOctopus(seat->ID) ? -1 : isNearSeat ? 2 : 1);
}

void CBaseRoleAction::DoUpdateWidgetDepth() {
    constexpr int kAboveAll = 600, kInTheTub = 26;
    const Vec2 position = GetPosition();
    // The stored position is replaced before OnMoved runs, so one move is reported once.
    if (position != std::exchange(m_lastPosition, position)) OnMoved();
    // Since y is negative below the map's upper edge, negating it makes those who stand lower come
    // in front: y = -250 gives 250, y = -300 gives 300.
    int depth = iMovieDepthFix + BaseOffSetY - static_cast<int>(position.y);
    // Adding the height of the screen lifts a flier above those on the ground near it, whatever
    // their y.
    if (FFlyTrafficUsing) depth += Screen::Height() + kAboveAll;
    if (bBathInHome) depth += kInTheTub;
    if (bSitHome && !bBathInHome) CalcSitInHomeDepth();
    // A depth fixed by furniture replaces the whole sum, with the additions for flying and bathing
    // too.
    SetCurrDepth(UseFurDepth ? UseFurDepth : depth);
}

// --- Parts

Ref<Sprite> CBaseRoleAction::RoleSprite() {
    // Looked up until it is found and then kept, so a body that is added later is still picked up.
    if (!m_RoleBodySprite) m_RoleBodySprite = g_Func::GetChildComponent<Sprite>(&Object(), "Body");
    return m_RoleBodySprite;
}
Ref<SpriteAnimation> CBaseRoleAction::SpriteAnim() {
    const auto body = RoleSprite();
    return body ? body->Object().GetOrAdd<SpriteAnimation>() : nullptr;
}
Ref<Sprite> CBaseRoleAction::ShadowSprite() {
    if (!m_ShadowSprite) m_ShadowSprite = g_Func::GetChildComponent<Sprite>(&Object(), "Shadow");
    return m_ShadowSprite;
}
Ref<SceneObject> CBaseRoleAction::FShowContainer() const { return Object().Child("ShowBodyContainer"); }
Ref<SceneObject> CBaseRoleAction::FShowTraffic() const { return Object().Child("ShowTraffic"); }

void CBaseRoleAction::SetShadowActive(bool bShow) {
    const auto shadow = ShadowSprite();
    if (!shadow) return;
    shadow->MakeNatural();
    g_Func::SetGOActive(shadow, bShow);
}

void CBaseRoleAction::SetShadowKind(bool bIsBig) {
    using namespace gRoleConst;
    const auto shadow = ShadowSprite();
    if (!shadow) return;
    shadow->Object().SetScale(bIsBig ? C_V3Scale_BigShadow : Vec3{1, 1, 1});
    shadow->Object().SetPosition(bIsBig ? C_V3Pos_BigShadow : C_V3Pos_Orig);
}

void CBaseRoleAction::GetOneSpriteToMakePixelPerfect() {
    const auto body = RoleSprite();
    if (!body || !body->GetAtlas() || body->GetAtlas()->Pictures().empty()) return;
    const AtlasPicture* picture = body->PictureData();
    // While the current picture is missing, the first one of the atlas stands in, so that what
    // depends on the body's size has something to go by.
    if (!picture) picture = &body->GetAtlas()->Pictures().front();
    body->SetSize(picture->FullWidth(), picture->FullHeight());
}

void CBaseRoleAction::HideAllSprite(std::vector<std::string> aryExceptName) {
    m_bHidesAll = true;
    m_ListExceptName = std::move(aryExceptName);
    // Only sprites that are visible now are gathered. One that was hidden for another reason stays
    // out of the list, and UnHideAllHidedSprite won't reveal it. For the same reason a second call
    // doesn't list a sprite twice.
    for (const auto& sprite : Object().GetAllBelow<Sprite>(/*withHidden=*/false)) {
        if (!IsHiddenSprite(*sprite)) continue;
        FHideSpriteList.push_back(sprite);
        sprite->Object().SetActive(false);
    }
}

void CBaseRoleAction::UnHideAllHidedSprite() {
    m_bHidesAll = false;
    // The list is emptied as it is taken, and hiding is already switched off by then, so the
    // refresh that follows treats the sprites as ordinary ones.
    for (const auto& sprite : std::exchange(FHideSpriteList, {})) g_Func::SetGOActive(sprite, true);
    Refresh();
}

bool CBaseRoleAction::IsHiddenSprite(const Sprite& sprite) const {
    return m_bHidesAll && std::ranges::count(m_ListExceptName, sprite.Object().Name()) == 0;
}

// --- Pictures

bool CBaseRoleAction::is2WayPose(E_Pose eAction) { return CClientPubFunc::GetMotionRjCount(eAction) != 8; }

std::string CBaseRoleAction::GetActionPicName(E_Pose eAction, int byDirection) {
    // Bath has pictures by direction even when it counts as a pose of two ways. The direction's
    // offset is added to the pose's number and written with two digits: 8 with an offset of 0 is
    // "08", with 3 it is "11". A direction outside the table throws.
    const bool eightWays = !is2WayPose(eAction) || eAction == E_Pose::Bath;
    return Format("{0:D2}", static_cast<int>(eAction) + (eightWays ? gRoleConst::C_8Way.at(byDirection) : 0));
}

// The added 22 puts each direction in the middle of its 45 degrees, and 360 keeps the sum from
// going negative. An angle of 90 gives 382, then 22, thus 0; 135 gives 67, thus 1; 0 gives 292,
// thus 6.
int CBaseRoleAction::GetFace(Vec2 vStart, Vec2 vEnd) {
    // Counted from upwards, to the left; each direction has 45 degrees.
    return static_cast<int>(std::fmod(g_Func::CountAngle(vStart, vEnd) - 90 + 360 + 22, 360.f) / 45);
}

uint8_t CBaseRoleAction::GetRj(E_Pose eAction, int byDirection) {
    // A pose of two ways keeps only the side: direction 6 adds 1, direction 3 adds 0. Other poses
    // add the direction itself, so 6 adds 6.
    return static_cast<uint8_t>(static_cast<int>(eAction) +
                                (is2WayPose(eAction) ? int{byDirection > 4} : byDirection));
}

// Finds the first pose whose number is greater than the byte and takes the one before it. The
// table must stay sorted by number for this search, so a new pose belongs at its numeric place.
// Bytes from Bath + 8 on belong to no pose and count as standing.
E_Pose CBaseRoleAction::GetPose(uint8_t byRj) {
    using enum E_Pose;
    // In the order of their numbers, each reaches up to the next one.
    static constexpr E_Pose kPoses[] = {Walk, Stand, Prepare, Riding,    Lie,      Defend, Hit,
                                        Long, Short, Jump,    ShortSpec, LongSpec, Magic,  Archery,
                                        Sit,  Wave,  shoot,   Run,       Bath};
    if (byRj >= static_cast<int>(Bath) + 8) return Stand;
    const auto next =
        std::ranges::upper_bound(kPoses, byRj, {}, [](E_Pose pose) { return static_cast<int>(pose); });
    return *std::prev(next);
}

uint8_t CBaseRoleAction::GetDirection(uint8_t byRj) {
    const E_Pose pose = GetPose(byRj);
    const int place = byRj - static_cast<int>(pose);
    // Turns GetRj back as far as possible. With two ways, place 0 becomes direction 2 and place 1
    // becomes 6, so a direction of 1 that was sent comes back as 2. The mask keeps the result
    // within 0 to 7.
    return static_cast<uint8_t>((is2WayPose(pose) ? place * 4 + 2 : place) & 7);
}

void CBaseRoleAction::CommSetSpriteAnim(Ref<SpriteAnimation> cSprAni, E_Pose ePose, int byDirection) {
    cSprAni->SetPrefix(GetActionPicName(ePose, byDirection) + "-");
    cSprAni->SetFramesPerSecond(5);
    cSprAni->SetLoops(ePose != E_Pose::Lie);  // who fell stays down
    cSprAni->Restart();
}

void CBaseRoleAction::SetEmotionAnim(int iEmotion, Ref<SpriteAnimation> cSprAni, bool bLoop) {
    // No hyphen here, unlike the series of poses: emotion 3 has the prefix "E3".
    cSprAni->SetPrefix("E" + std::to_string(iEmotion));
    cSprAni->SetFramesPerSecond(5);
    cSprAni->SetLoops(bLoop);
    cSprAni->Restart();
}

// --- Atlases

namespace {

Ref<Atlas> Find(const Wanted& wanted) {
    const auto atlases = CAtlasManager::Current();
    if (!atlases) return nullptr;
    const auto& [sprite, figure, since, file, number, colors, use, done] = wanted;
    switch (use) {
        // Both kinds of atlas are searched, and the order decides which one wins if a number
        // exists in both. FightAtlas asks the other way round.
        case E_TemplateUseType::RoleAtlas:
            if (const auto atlas = atlases->GetAtlas_Equip(number, colors)) return atlas;
            return atlases->GetAtlas_Npc(number, colors);
        case E_TemplateUseType::FightAtlas:
            if (const auto atlas = atlases->GetAtlas_Npc(number, colors)) return atlas;
            return atlases->GetAtlas_Equip(number, colors);
        case E_TemplateUseType::NpcAtlas:
        case E_TemplateUseType::NpcHeadAtlas:
        case E_TemplateUseType::MiniMapObj:
            return atlases->GetAtlas_Npc(number, colors);
        case E_TemplateUseType::NpcWeapon:
            return atlases->GetAtlas_Equip(number, colors);
        case E_TemplateUseType::TrafficSkinAtlas: {  // "03_01", or none
            const auto part = [&](size_t at) {
                // The start is limited to the length of the text, because substr throws beyond it.
                // "03_01" yields the parts "03" and "01"; an empty text yields 0 for both.
                const auto digits = std::string_view(colors).substr(std::min(at, colors.size()), 2);
                return ParseNumber<int>(digits).value_or(0);
            };
            return atlases->GetAtlas_TrafficSkin(number, part(0), part(3));
        }
        default:
            return atlases->GetAtlas_Role(number);
    }
}

}  // namespace

void CBaseRoleAction::DoAtlasDownload(Ref<Sprite> cSp, int wPicNum, std::string_view colors,
                                      E_TemplateUseType eType, bool NeedCheckRam, Action<Ref<Sprite>> done) {
    // Done before anything can return, so asking for number 0, or being refused for lack of
    // memory, still drops the former request. The sprite then keeps the atlas it has.
    CancelDownload(cSp);
    if (wPicNum == 0) return;
    const auto memory = Manager<CMemoryManager>();
    if (eType == E_TemplateUseType::RoleAtlas && NeedCheckRam && memory && !memory->CanDownloadRoleAtlas())
        return;
    auto name = gGameRuleFunc::CombineNumAndColorToFileName(wPicNum, colors);
    // Colours that don't make a coloured name are tried as a vehicle's skin. In that case the
    // request is stored without colours.
    if (!name.Colored) name = gGameRuleFunc::CombineNumAndTrafficSkinToFileName(wPicNum, colors);
    const std::string file = "Atlas_Role_" + name.Name;
    const auto figure = cSp ? cSp->Object().GetAbove<CBaseRoleAction>() : nullptr;
    // Entered before the download is called for, so that the request is already on the list
    // whenever the file is reported.
    g_wanted.push_back({cSp, figure, World::RealTime(), file, wPicNum,
                        std::string(name.Colored ? colors : ""), eType, std::move(done)});
    const auto download = QZ::CallDownload(file, "Role/", eType);
    // The player himself, and who is shown in a form or a fight, before all those who stand around.
    const auto map = CMap::Current();
    const bool standsAround = NeedCheckRam && map && cSp && cSp->Object().IsBelow(map->Object());
    if (download && !standsAround) download->ComeBy(COneDownloadRec::Turn::LookedAt);
}

void CBaseRoleAction::CancelDownload(Ref<Sprite> cSp) {
    // Entries whose sprite has been destroyed go at the same time, which keeps the list from
    // growing with dead requests.
    std::erase_if(g_wanted, [&](const Wanted& wanted) { return !wanted.sprite || wanted.sprite == cSp; });
}

void CBaseRoleAction::OnCompleteDownloadAtlas(const COneDownloadRec& cDown) {
    // A figure that hears of its atlas may ask for others.
    std::vector<Wanted> served;
    std::erase_if(g_wanted, [&](Wanted& wanted) {
        // An entry stays on the list if the file is there but its atlas can't be found yet.
        // Several sprites may wait for one file, and all that match are served.
        if (wanted.file != cDown.DownloadFileName() || !Find(wanted)) return false;
        served.push_back(wanted);
        return true;
    });
    // The callbacks run over a separate list, since a new request changes g_wanted and would upset
    // a loop over it.
    for (const Wanted& wanted : served) {
        // A callback for an earlier entry may have destroyed this sprite.
        if (!wanted.sprite) continue;
        wanted.sprite->SetAtlas(Find(wanted));
        wanted.sprite->MakeNatural();
        if (wanted.figure)
            wanted.figure->AfterAtlasDownloadDo(wanted.sprite, wanted.use);
        else if (wanted.use == E_TemplateUseType::NpcHeadAtlas)
            g_Func::SetspriteName(wanted.sprite, "00-1");
        wanted.done(wanted.sprite);
    }
}

// The refresh makes Show rebuild the frames from the new atlas.
void CBaseRoleAction::AfterAtlasDownloadDo(Ref<Sprite>, E_TemplateUseType) { Refresh(); }
