/*
 * Builds the figure of a vehicle below that of its driver and keeps all who ride in their seats.
 * Make creates the object, and DoInitSet settles pose, speed, follow type and pictures once. After
 * that OnLateFrame copies the driver's direction and movement, and HoldDriver and
 * UpLeaderTrafficDo set again what a seat demands. They change the figures of the people
 * themselves, so OnDestroy and OffLeaderTrafficDo have to take back poses, speeds, shadows,
 * offsets, hidden sprites and transparency.
 */
#include "client/vehicles/CTrafficAction.h"

#include "client/actions/CRoleAction.h"
#include "client/actions/CRoleTriggerCtrl.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CTrafficSettingDataMgr.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/TrafficRules.h"
#include "client/base/rules/VehicleSeats.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gTrafficConst.h"
#include "client/chars/CBasePlayer.h"
#include "client/map/BlockGrid.h"
#include "client/map/CMap.h"
#include "client/vehicles/CH_TrafficTool.h"
#include "client/vehicles/VehiclePictures.h"
#include "engine/draw/Panel.h"
#include "engine/widgets/SpriteAnimation.h"

static const TypeName<CTrafficAction> kName;

namespace {

constexpr const char *kBodyName = "Traffic_Body", *kCoverName = "Traffic_Cover";
constexpr int kOverAllLayers = 9;  // of the driver, from his body on
constexpr float kBaseSpeed = 0.16f, kToSceneUnits = 4.375f;
enum Shadow { kSmallShadow, kBigShadow };

// Three kinds ride whatever the settings say; for the others a setting of None means sitting.
E_Pose DriverPose(E_TrafficKind kind) {
    using enum E_TrafficKind;
    if (kind == Motor || kind == UFO || kind == Robot) return E_Pose::Riding;
    const E_Pose pose = DataMgrs::TrafficSettingDataMgr->GetPose(kind);
    return pose == E_Pose::None ? E_Pose::Sit : pose;
}

E_FollowType FollowTypeOf(const CH_TrafficTool& vehicle) {
    using Kind = E_TrafficKind;
    using enum E_FollowType;
    static constexpr std::pair<Kind, E_FollowType> kTypes[] = {{Kind::Motor, Bike},
                                                               {Kind::Car, Beetle},
                                                               {Kind::Raft, Raft},
                                                               {Kind::SailBoat, SailBoat},
                                                               {Kind::Aircraft, Aircraft},
                                                               {Kind::AirPlane, AirPlane},
                                                               {Kind::SteamBoat, SteamBoat},
                                                               {Kind::Convertible, Convertible},
                                                               {Kind::Yacht, Yacht},
                                                               {Kind::Submarine, Submarine},
                                                               {Kind::LandingCraft, LandingCraft}};
    for (const auto& [kind, type] : kTypes)
        if (kind == vehicle.m_eKind) return type;
    // A kind outside the table is sorted by its item, so two vehicles of one such kind may differ
    // here.
    return DataMgrs::ItemData->IsTrafficOrgTool(vehicle.m_wItemID) ? TrafficOrg : TrafficAdd;
}

void PlaceBody(CRoleAction& figure, Vec2 seat) {
    const auto container = figure.FShowContainer();
    if (!container || container->Position().XY() == seat) return;
    // The call gets the difference to the present position: from x 5 to a seat at x 12 it is 7.
    figure.ModifyHumShowOffset(seat.x - container->Position().x, seat.y - container->Position().y);
}

// A passenger's signs would lie on the driver's.
void ShowHead(CRoleAction& figure, bool shown) {
    figure.SetNameShow(shown);
    for (const char* sign : {gRoleConst::C_GuildLabelName, gRoleConst::C_PlayerTitleName, "VIPNumber"})
        g_Func::SetGOActive(figure.Object().Child(sign), shown);
}

void GetOff(CRoleAction& figure, E_Pose forced) {
    figure.SetNowForcePose(forced);
    // Who is walking goes on without a break in his pose.
    if (!figure.IsWalking()) figure.SetPose(E_Pose::Stand);
    figure.SetMoveSpeed(0);
    figure.SetShadowKind(false);
    figure.SetShadowActive(true);
    // The empty place is the origin, which takes away the offset of the seat.
    PlaceBody(figure, {});
}

}  // namespace

Ref<CTrafficAction> CTrafficAction::Make(CH_TrafficTool& vehicle) {
    const auto driver = vehicle.Owner()->Role();
    auto parent = driver->FShowTraffic();
    if (!parent) parent = SceneObject::Create("ShowTraffic", &driver->Object());
    const auto figure =
        SceneObject::Create("Traffic_" + std::to_string(vehicle.m_wItemID), parent)->Add<CTrafficAction>();
    figure->DoInitSet(vehicle);
    return figure;
}

void CTrafficAction::DoInitSet(CH_TrafficTool& vehicle) {
    using namespace gTrafficConst;
    const auto& settings = *DataMgrs::TrafficSettingDataMgr;
    const E_TrafficKind kind = vehicle.m_eKind;
    // AddSprite reads the skin through m_vehicle, and HoldDriver needs the master, pose and speed,
    // so all of these are set before either is called.
    m_vehicle = &vehicle;
    m_master = vehicle.Owner()->Role();
    m_driverPose = DriverPose(kind);
    m_followType = FollowTypeOf(vehicle);
    // An addition of 0.04 gives (0.04 + 0.16) * 4.375 = 0.875.
    m_speed = (settings.GetTrafficSpeedAdd(kind) + kBaseSpeed) * kToSceneUnits;
    bUpdateDepth = false;
    Object().SetPosition(settings.GetTrafficAdjust(kind) ? C_OrgPos : C_HeightPos);

    const auto driversBody = m_master->RoleSprite(E_PlayerShowPart::Body);
    const int depth = driversBody ? driversBody->Depth() : 0;
    // Depths count from the driver's body: if that is at 20, the vehicle's body gets 19 and the
    // cover 29. Without a body sprite they count from 0.
    m_body = AddSprite(kBodyName, vehicle.PicID(), depth - 1);
    const auto taps = Object().Add<CRoleTriggerCtrl>();
    taps->SetMainSprite(m_body);
    // A tap on the vehicle counts as one on its owner.
    taps->AddTrigger(E_TriggerAddType::onClick, Callback::To(vehicle.Owner(), &CBasePlayer::OnClickPlayer));
    if (gGameRuleFunc::GetHasCoverPic(kind))
        FCoverSprite = AddSprite(kCoverName, vehicle.PicID() + 1, depth + kOverAllLayers);
    // OnDestroy takes back this and the depth for flying without asking whether they were set.
    if (!gGameRuleFunc::IsTrafficShowBody(vehicle.m_wItemID))
        m_master->HideAllSprite({kBodyName, kCoverName, "Shadow", "EffectSprite", "FishingRod"});
    if (vehicle.m_eWayKind == E_TrafficWay::Sky) m_master->SetFlyTrafficDepth();
    // Done here already, so that the driver sits before the first OnLateFrame.
    HoldDriver();
}

Ref<Sprite> CTrafficAction::AddSprite(const char* name, int picture, int depth) {
    const auto sprite = SceneObject::Create(name, &Object())->Add<Sprite>();
    sprite->SetPivot(Pivot::Bottom);
    sprite->SetDepth(depth);
    VehiclePictures::Fetch(sprite, picture, m_vehicle->m_skin);
    return sprite;
}

void CTrafficAction::OnDestroy() {
    // The record may outlive its figure, as after KillShowObj. Its passengers are set free here,
    // and the next figure seats them again from the same list.
    if (m_vehicle)
        for (const auto& passenger : m_vehicle->Passengers())
            if (passenger) OffLeaderTrafficDo(*passenger);
    if (!m_master || m_master->Object().Ending()) return;
    const Vec2 place = m_master->GetPosition();
    m_master->UnHideAllHidedSprite();
    m_master->DisFlyTrafficDepth();
    // Only leaving the water ends a bath, so he has to be in it.
    const bool isInWater = CMap::GetMapBlock(static_cast<int>(std::floor(place.x)),
                                             static_cast<int>(std::floor(place.y))) == E_Block::Water;
    GetOff(*m_master, isInWater ? E_Pose::Bath : E_Pose::None);
}

// --- Following the driver

// Whoever dresses a figure anew or chooses whom it follows knows nothing of vehicles, so all that a seat
// means is held up in every frame. Setting what is so already costs nothing.
void CTrafficAction::OnLateFrame() {
    if (!m_vehicle || !m_master || !m_vehicle->Owner()) return;
    // A landing craft shows its walking pictures even when it rests.
    const bool moves = m_master->IsWalking() || m_vehicle->m_eKind == E_TrafficKind::LandingCraft;
    SetDirection(m_master->Direction());
    SetPose(moves ? E_Pose::Walk : E_Pose::Stand);
    CBaseRoleAction::OnLateFrame();
    g_Func::SetGOActive(m_body, !m_master->IsShowFightSmoke());
    // Comes after the body has been shown or hidden, because the cover copies that state.
    DoCheckCoverHide();
    HoldDriver();
    for (const auto& passenger : m_vehicle->Passengers())
        if (passenger && passenger->Role()) UpLeaderTrafficDo(*passenger->Role(), passenger->Sex);
}

void CTrafficAction::Show() {
    const auto animation = m_body->Object().GetOrAdd<SpriteAnimation>();
    CommSetSpriteAnim(animation, CurrPose(), Direction());
    animation->RebuildFrames();  // the atlas may have come meanwhile
    animation->Restart();
}

// The cover shows the body's frame, if it has one of that name.
void CTrafficAction::DoCheckCoverHide() {
    if (!FCoverSprite) return;
    if (FCoverSprite->Picture() != m_body->Picture()) g_Func::SetspriteName(FCoverSprite, m_body->Picture());
    g_Func::SetGOActive(FCoverSprite, m_body->Object().IsSelfActive());
}

void CTrafficAction::HoldDriver() {
    m_master->SetNowForcePose(m_driverPose);
    m_vehicle->Owner()->SetSpeed(m_speed);
    if (m_vehicle->m_eWayKind == E_TrafficWay::Sea) g_Func::SetGOActive(m_master->ShadowSprite(), false);
    // The steps above run in each frame; seat and shadow size are redone only when the driver's
    // direction or sex has changed.
    if (!m_seat.Changed(m_master->Direction(), m_vehicle->Owner()->Sex)) return;
    SeatDriver();
    ChangeShadowSize();
}

void CTrafficAction::SeatDriver() {
    const E_TrafficKind kind = m_vehicle->m_eKind;
    const int body = m_vehicle->Owner()->Sex, direction = m_master->Direction();
    // A seat from gTrafficToolConst goes first. Only without one are the settings asked, and they
    // count directions from 1, so direction 4 is asked for as 5.
    const auto seat = gTrafficToolConst::RiderSeat(kind, body, direction);
    PlaceBody(*m_master, seat ? *seat
                              : DataMgrs::TrafficSettingDataMgr->GetSitPos(
                                    kind, gTrafficToolConst::Riding_Front, body, direction + 1));
}

void CTrafficAction::ChangeShadowSize() {
    const int shadow = DataMgrs::TrafficSettingDataMgr->GetTrafficShadow(m_vehicle->m_eKind);
    // Another value leaves the size of the shadow as it is.
    if (shadow == kSmallShadow || shadow == kBigShadow) m_master->SetShadowKind(shadow == kBigShadow);
}

// --- Passengers: the one of a motorbike sits behind its driver, all others ride inside.

void CTrafficAction::UpLeaderTrafficDo(CRoleAction& passenger, uint8_t body) {
    // If something else has given the figure another type meanwhile, it is overruled here, and the
    // target is set along with the type.
    if (passenger.FollowType() != m_followType) {
        passenger.SetFollowTarget(&m_master->Object());
        passenger.SetFollowType(m_followType);
    }
    const int direction = m_master->Direction();
    // He stands on the driver's very place; on a motorbike only the offset of his body sets him
    // apart.
    passenger.JumpTo(m_master->GetPosition());
    passenger.SetDirection(direction);
    passenger.SetMoveSpeed(m_speed);
    g_Func::SetGOActive(passenger.ShadowSprite(), false);
    const bool onPillion = m_followType == E_FollowType::Bike;
    // Inside a vehicle the figure is made transparent rather than switched off, so it goes on
    // following.
    if (const auto panel = passenger.MyPanel()) panel->SetAlpha(onPillion ? 1 : 0);
    if (!onPillion) return;
    // In directions 3 to 5 the driver covers the passenger, otherwise the passenger covers him:
    // with the driver at depth 50 he gets 49 or 51.
    const bool comesTowardsUs = direction >= 3 && direction <= 5;
    passenger.SetNowForcePose(m_driverPose);
    passenger.SetCurrDepth(m_master->CurrDepth() + (comesTowardsUs ? -1 : 1));
    ShowHead(passenger, false);
    PlaceBody(passenger, gTrafficToolConst::MotorcyclePassengerSeat(body, direction));
}

void CTrafficAction::OffLeaderTrafficDo(CBasePlayer& passenger) {
    const auto figure = passenger.Role();
    if (!figure || figure->Object().Ending()) return;
    ShowHead(*figure, true);
    GetOff(*figure, E_Pose::None);
    // Takes back the 0 of a ride inside; after a motorbike it is 1 already.
    if (const auto panel = figure->MyPanel()) panel->SetAlpha(1);
    figure->SetFollowTarget(nullptr);  // a team's member finds his leader again by himself
}
