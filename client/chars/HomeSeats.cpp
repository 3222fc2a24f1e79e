// Players on the seats, the sport furniture and in the baths of a house, and in hot springs.
#include "client/chars/HomeSeats.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CFurnitureSettingDataMgr.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/house/CHouseForm.h"
#include "client/house/CUtensilManage.h"
#include "client/house/TGdUtensil.h"
#include "client/household/pets/CIdleNpcInHouseManager.h"
#include "client/map/CMap.h"

namespace {

constexpr int kNotAtAStall = 90077, kNeedsAPet = 1300069, kPetCannotRun = 1300066, kPetIsFit = 1300065,
              kIsFit = 1300070, kNotSoChanged = 1400250, kNotInATeam = 1400252;
constexpr uint16_t kWeightBench = 39100, kTreadmill = 39105, kShower = 39025;
// From this value on sport is refused, but only in one's own house; elsewhere RefuseSport doesn't
// look at it.
constexpr int kFullExperience = 100;

// Compares addresses, so only the very object of the local player counts. While there is none,
// everybody is somebody else.
bool IsLocal(const CBasePlayer& player) { return &player == QZ::InGamePlayer().Get(); }

// Where somebody is on a piece that isn't turned. On a turned one all is mirrored.
struct Spot {
    Vec2 offset;
    uint8_t direction;
    E_Pose pose = E_Pose::Sit;

    // The x offset changes its sign and the direction becomes 8 minus itself, while y and the pose
    // stay. A seat at {-45, -10} facing 5 becomes {45, -10} facing 3. Direction 0 would give 8, so
    // the spots in this code keep to 1 to 7.
    Spot Mirrored(bool turned) const {
        return turned ? Spot{{-offset.x, offset.y}, static_cast<uint8_t>(8 - direction), pose} : *this;
    }
};

// None for a seat that the piece doesn't have.
std::optional<Spot> SeatOn(uint16_t item, bool turned, int seat) {
    // The seat number counts only for sofas of kind 2 and 4. The other pieces have one place and
    // give it for whatever number comes.
    const CItemDataManager& items = *DataMgrs::ItemData;
    const auto spot = [turned](Spot unturned) { return unturned.Mirrored(turned); };
    if (items.IsOctopus(item)) return spot({{0, 0}, 3});
    if (items.IsSportWeight(item)) return spot({{-20, -10}, 7, E_Pose::Riding});
    if (items.IsPiano(item)) return spot({{-45, -10}, 5});
    if (items.iscommode(item)) return spot({{-5, 29}, 3});
    if (const int cushion = items.IsCushion(item))
        return spot({{0, cushion == 1 ? 10.0f : cushion == 2 ? 17.0f : -28.0f}, 3});
    switch (items.isSofa(item)) {
        case 1:
            // The two sides of this piece aren't exact mirror images, so both are written out and
            // neither goes through Mirrored.
            if (item == 39274) return turned ? Spot{{34, 5}, 3} : Spot{{-35, 6}, 5};
            return spot({{0, item == 39256 ? 20.0f : 10.0f}, 3});
        case 2:
            // On a turned piece seat 2 lies at {-38, -3}, facing 5. Numbers other than 1 and 2
            // fall through to the empty result.
            if (seat == 1 || seat == 2) return spot({seat == 1 ? Vec2{14, 11} : Vec2{38, -3}, 3});
            break;
        case 3:
            return spot({{8, 8}, 3, E_Pose::Riding});
        case 4: {
            // These places come from the settings, with a list of their own for each side, so they
            // aren't mirrored either. Entry 0 isn't a seat: a list of three entries offers seats 1
            // and 2.
            const rOneFurnitureData& settings = DataMgrs::FurnitureSettingDataMgr->FindOne(item);
            const std::vector<Vec2>& places = turned ? settings.v2SitPos_RB : settings.v2SitPos_LB;
            if (seat >= 1 && seat < std::ssize(places))
                return Spot{places[seat], turned ? uint8_t{5} : uint8_t{3}, settings.byPose};
        }
    }
    return std::nullopt;
}

// Offsets are for a tub that isn't turned; DoBathinHome mirrors them. An item that isn't listed
// has no place, which DoBathinHome treats differently for the local player and for others.
std::optional<Spot> PlaceInBath(uint16_t item, bool companion) {
    switch (item) {
        case 39005:
        case 39022:
        case 39688:
        case 39689:
            return Spot{companion ? Vec2{-24, 6} : Vec2{-14, 25}, 5};
        case 39024:
            return Spot{companion ? Vec2{20, 6} : Vec2{}, 5};
        case 39504:
            return Spot{companion ? Vec2{-30, -16} : Vec2{-10, -22}, 3};
        case kShower:
            return Spot{companion ? Vec2{-12, 0} : Vec2{}, 1};
    }
    return std::nullopt;
}

void PutAt(CBasePlayer& player, const TGdUtensil& piece, const Spot& spot) {
    // Sets place and direction but not the pose, so MoveAlong can use it on people who already
    // sit.
    player.SetMapXY(TPoint::Round(piece.Place() + spot.offset));
    player.SetDirection(spot.direction);
    if (const auto map = CMap::Current(); map && IsLocal(player)) map->RefreshMap(player.LocalPos(), false);
}

bool IsTurned(const TGdUtensil& piece) { return piece.rdFur.Direction == gFurConst::FurDir_RB; }

// Gathers the local player and the others in the scene, then drops whoever isn't on this piece.
// Index 0 means "not seated" and so never matches, even for a piece whose own index is 0. The
// result is a separate list, so callers may clear seats while they go through it.
std::vector<Ref<CBasePlayer>> PeopleOn(const TGdUtensil& piece) {
    std::vector<Ref<CBasePlayer>> people{QZ::InGamePlayer()};
    for (const auto& other : Manager<CHumManage>()->PlayersInScene()) people.push_back(other);
    std::erase_if(people, [&](const auto& one) {
        return !one || !one->mSitHomeIdx || one->mSitHomeIdx != piece.FurIdx;
    });
    return people;
}

// The text that tells why not; 0 when he may. Others train where the server says, even before their pet is
// known.
int RefuseSport(const CBasePlayer& player, uint16_t item) {
    if (!IsLocal(player)) return 0;
    const bool atHome = Manager<CUtensilManage>()->isOwner();
    // The bench trains the player himself, so his own experience decides. At home 99 lets him on
    // and 100 gives kIsFit; in another's house 100 is no obstacle. All other sport pieces go by
    // the pet below.
    if (item == kWeightBench) return atHome && player.SportExp >= kFullExperience ? kIsFit : 0;
    const auto pet = player.m_cGoFightNpc;
    if (!pet) return kNeedsAPet;
    const auto& kind = DataMgrs::NpcData->FindOne(static_cast<uint16_t>(pet->ID));
    return FirstReason({{kind.BodyKind == 0 || kind.MercenaryTime != 0, kPetCannotRun},
                        {atHome && pet->SportExp >= kFullExperience, kPetIsFit}});
}

// On the bench the pet only changes its pose. On other sport pieces it is put onto the piece and
// walks there. Without a pet nothing happens, which is normal for others whose pet isn't known
// yet.
void TrainPet(const CBasePlayer& player, const TGdUtensil& piece) {
    const auto pet = player.m_cGoFightNpc;
    if (!pet) return;
    if (piece.ID == kWeightBench) return pet->SetPose_Kind(E_Pose::Riding);
    // On a turned piece this becomes {20, 0}, facing 1.
    const Spot spot = Spot{{-20, 0}, 7}.Mirrored(piece.rdFur.Direction != 0);
    if (const auto figure = pet->CurrentShowObj()) {
        figure->JumpTo(piece.Place() + spot.offset);
        // Ties the depth of the pet to the piece, one step above it. ForgetSeat sets it back to 0.
        figure->UseFurDepth = piece.Depth() + 1;
    }
    pet->SetShowDirection(spot.direction);
    pet->SetPose_Kind(E_Pose::Walk);
}

void StartSport(CBasePlayer& player, TGdUtensil& piece) {
    TrainPet(player, piece);
    if (piece.ID == kWeightBench) {
        piece.MoveSportWeights(true);
    } else {
        // Here the pet does the walking, while the player sits and looks towards the piece.
        player.SetPose_Kind(E_Pose::Sit);
        player.Direction2(piece.Place());
    }
    // The rest is for the local player alone; others need only the poses and the moving weights.
    if (!IsLocal(player)) return;
    if (player.FHorse)
        Manager<CConnect>()->SedMessage(
            15, 12,
            PacketWriter().Write<uint8_t>(player.FHorse->m_byIndex).Write<int32_t>(player.FHorse->ID));
    Manager<CUtensilManage>()->SetSportExpBarPos();
}

}  // namespace

// --- Seats

void CBasePlayer::SetSitHomeIdx(uint16_t furniture) {
    const uint16_t item = Manager<CUtensilManage>()->Furniture(furniture).ID;
    mSitHomeIdx = furniture;
    // Stays 0 on ordinary seats, which is how TakePetAlong knows that no pet is training.
    wSportFurID = item == kWeightBench || item == kTreadmill ? item : 0;
}

// Seats the player and returns whether it worked. The first two refusals leave his old seat as it
// was. After them he gives it up before the new piece is even looked for, so a later refusal
// leaves him without a seat.
bool CBasePlayer::sitInHome(uint16_t aIdx, uint8_t aPos) {
    const bool isLocal = IsLocal(*this);
    const auto told = [isLocal](int text) { return isLocal ? text : +Refusal::kSilently; };
    if (Refuse({{BodyOffId != 0, told(kNotSoChanged)}, {KeepsStall(), told(kNotAtAStall)}})) return false;
    if (isLocal) UnDoBathInHome();  // the server hears of it even if he was dry
    if (isLocal) Manager<CUtensilManage>()->ReleaseUseSportFur();
    ForgetSeat();
    const auto piece = CUtensilManage::GetGdUtensilByFurIdx(aIdx);
    if (!piece || Refuse({{m_TeamStatus != E_TeamStatus::None, told(kNotInATeam)}})) return false;

    const CItemDataManager& items = *DataMgrs::ItemData;
    const auto spot = SeatOn(piece->ID, IsTurned(*piece), aPos);
    const bool isSport = items.IsSportWeight(piece->ID) || items.isSportRun(piece->ID);
    // A sport piece or a sofa may lack a spot and still be used: he then stays where he is.
    // Anything else without a spot isn't a seat.
    if (!spot && !isSport && !items.isSofa(piece->ID)) return false;
    if (const int refusal = isSport ? RefuseSport(*this, piece->ID) : 0) {
        // His old seat is already gone by now, through ForgetSeat, which sends nothing. So this
        // sends the message that UnsitInHome would send.
        if (isLocal && (refusal == kNeedsAPet || refusal == kPetCannotRun))
            Manager<CConnect>()->SedMessage(23, 72);
        if (isLocal) Tell(refusal);
        return false;
    }

    // Index and seat number must be set before PoseOf is asked below, since it finds the piece
    // through them.
    SetSitHomeIdx(aIdx);
    SitFurIdxPos = aPos;
    SetUseFurIdx(aIdx);
    if (Role() && Role()->IsWalking()) Role()->StopMove();
    if (spot) PutAt(*this, *piece, *spot);
    // A sofa of kind 2 gets the sitting pose even for a seat number without a spot. Other pieces
    // without one leave the pose alone, and StartSport may set it.
    if (spot || items.isSofa(piece->ID) == 2) SetPose_Kind(HomeSeats::PoseOf(*this));
    if (isSport) StartSport(*this, *piece);
    // The flag is kept because ForgetSeat lowers the piece again only for somebody who has lifted
    // it.
    if ((UseOctopus = items.IsOctopus(piece->ID))) piece->SetLifted(true);
    if (Role()) Role()->bSitHome = true;
    return true;
}

// Gives up the seat and, for the local player, tells the server. It doesn't test whether he sits,
// so DoBathinHome can call it in any case; GetUp tests first.
void CBasePlayer::UnsitInHome() {
    if (IsLocal(*this)) {
        Manager<CUtensilManage>()->ReleaseUseSportFur();
        Manager<CConnect>()->SedMessage(23, 72);
    }
    ForgetSeat();
}

// Clears everything that sitting has set, without a message. It may be called for somebody who has
// no seat.
void CBasePlayer::ForgetSeat() {
    const auto me = QZ::InGamePlayer();
    // Must be looked up before the index is cleared below. The piece and the pose of the pet are
    // reset only if he is in the scene of the local player.
    const auto piece = CUtensilManage::GetGdUtensilByFurIdx(mSitHomeIdx);
    if (piece && me && IsInSceneOf(*me)) {
        if (UseOctopus) piece->SetLifted(false);
        piece->MoveSportWeights(false);
        if (m_cGoFightNpc && (piece->ID == kWeightBench || piece->ID == kTreadmill))
            m_cGoFightNpc->SetPose_Kind(E_Pose::Stand);
    }
    // Only somebody seated is made to stand; others keep the pose they have.
    if (mSitHomeIdx) SetPose_Kind(E_Pose::Stand);
    wSportFurID = mSitHomeIdx = SitFurIdxPos = 0;
    UsedPiano = UseOctopus = false;
    SetUseFurIdx(0);
    if (Role()) Role()->UseFurDepth = 0, Role()->bSitHome = false;
    if (const auto pet = m_cGoFightNpc ? m_cGoFightNpc->CurrentShowObj() : nullptr) pet->UseFurDepth = 0;
}

E_Pose HomeSeats::PoseOf(const CBasePlayer& player) {
    // No piece under the index, as with index 0, means standing. A piece without a spot for his
    // seat still means sitting.
    const auto piece = CUtensilManage::GetGdUtensilByFurIdx(player.mSitHomeIdx);
    if (!piece) return E_Pose::Stand;
    const auto spot = SeatOn(piece->ID, IsTurned(*piece), player.SitFurIdxPos);
    return spot ? spot->pose : E_Pose::Sit;
}

void HomeSeats::MoveAlong(const TGdUtensil& piece) {
    for (const auto& one : PeopleOn(piece))
        if (const auto spot = SeatOn(piece.ID, IsTurned(piece), one->SitFurIdxPos)) PutAt(*one, piece, *spot);
}

void HomeSeats::GetUp(CBasePlayer& player) {
    if (player.isDoBathinHome) player.UnDoBathInHome();
    if (player.mSitHomeIdx) player.UnsitInHome();
}

// Call it while the piece can still be found by its index, or ForgetSeat can't lower it or stop
// its weights.
void HomeSeats::GetUpFrom(const TGdUtensil& piece) {
    for (const auto& one : PeopleOn(piece)) one->UnsitInHome();
}

// --- Baths

void CBasePlayer::DoBathinHome(uint16_t aidx, uint8_t aSign, int32_t aLeader) {
    constexpr int kSeenInBath = 2;  // of a team
    UnsitInHome();
    const auto bath = CUtensilManage::GetGdUtensilByFurIdx(aidx);
    const auto me = QZ::InGamePlayer();
    if (!bath || !me) return;
    // Without a leader visibility isn't touched. In the bath of another team signs up to 2 are
    // shown and 3 is hidden. In one's own team the leader has those above 2 hidden, and a member
    // has everybody hidden but himself.
    if (aLeader && me->Team.LeaderID != aLeader)
        g_Func::SetGOActive(Role(), aSign <= kSeenInBath);
    else if (aLeader && (me->IsMe(aLeader) ? aSign > kSeenInBath : !IsLocal(*this)))
        g_Func::SetGOActive(Role(), false);

    // Signs 2 to 4 take the companion's place, the others the first one.
    const auto spot = PlaceInBath(bath->ID, aSign >= 2 && aSign <= 4);
    // The local player doesn't enter a bath without a known place. For others the bath is still
    // noted, though their figure stays as it is.
    if (!spot && IsLocal(*this)) return;
    // Noted before the figure is needed, so that TakeAgain can repeat the call once there is a
    // figure.
    isBathFuridx = aidx;
    BathPlace = aSign;
    BathLeader = aLeader;
    isDoBathinHome = true;
    if (!spot || !Role()) return;
    if (Role()->IsWalking()) Role()->StopMove();
    PutAt(*this, *bath, spot->Mirrored(IsTurned(*bath)));
    Role()->UseFurDepth = bath->Depth() + 1;  // between the tub and its front
    Role()->bBathInHome = bath->ID != kShower;
    bath->ID == kShower ? Role()->ChangeToShowerPic() : Role()->ChangeToSpringPic();
}

// The message must go out before ForgetBath, which clears the index that it carries.
void CBasePlayer::UnDoBathInHome() {
    if (IsLocal(*this))
        Manager<CConnect>()->SedMessage(
            23, 56,
            PacketWriter().Write<int32_t>(Manager<CUtensilManage>()->OwnerId).Write<uint16_t>(isBathFuridx));
    // Takes back the hiding that DoBathinHome may have done for a team.
    g_Func::SetGOActive(Role(), true);
    ForgetBath();
}

void CBasePlayer::ForgetBath() {
    WantsBath = false;
    isBathFuridx = 0;
    // Picture and pose are reset only for somebody who was bathing, so a call for a dry player
    // doesn't disturb them.
    if (!std::exchange(isDoBathinHome, false)) return;
    if (!Role()) return SetPose_Kind(E_Pose::Stand);
    Role()->UseFurDepth = 0;
    Role()->bBathInHome = false;
    Role()->ChangeToNormalPic(Role()->IsWalking() ? E_Pose::Walk : E_Pose::Stand);
}

void HomeSeats::TakeAgain(CBasePlayer& player) {
    // The arguments are copies, so they outlast the clearing of the same fields at the start of
    // both calls.
    if (player.mSitHomeIdx) player.sitInHome(player.mSitHomeIdx, player.SitFurIdxPos);
    if (player.isDoBathinHome) player.DoBathinHome(player.isBathFuridx, player.BathPlace, player.BathLeader);
}

void HomeSeats::TakePetAlong(const CBasePlayer& player) {
    const auto piece =
        player.wSportFurID ? CUtensilManage::GetGdUtensilByFurIdx(player.mSitHomeIdx) : nullptr;
    if (piece) TrainPet(player, *piece);
}

void CBasePlayer::CheckDoBathSpring() {
    const auto isWater = [](Vec2 place) {
        // Rounds down rather than towards zero: -0.5 belongs to block -1, where a plain cast would
        // give 0.
        return CMap::GetMapBlock(static_cast<int>(std::floor(place.x)),
                                 static_cast<int>(std::floor(place.y))) == E_Block::Water;
    };
    const auto figure = Role();
    if (!figure || isTrafficTool() == E_TrafficUse::Use) return;
    if (!isWater(figure->GetPosition())) {
        if (isDoBathSpring) UnDobathSpring();
    } else if (!std::exchange(isDoBathSpring, true) || isRiding()) {
        // Done on stepping into the water, and again if he is found riding in it. UnDobathSpring
        // calls RideAgain when he comes out.
        RememberRide();
        figure->ChangeToSpringPic();
        if (const auto me = QZ::InGamePlayer(); IsLocal(*this)) {
            constexpr uint8_t kWashedOff = 4;
            // Going from 1 to 2 makes sure that this message isn't repeated at the next check.
            if (me->IsChangeStus == 1)
                me->IsChangeStus = 2,
                Manager<CConnect>()->SedMessage(23, 114, PacketWriter().Write<uint8_t>(kWashedOff));
            if (isSpringGround) Manager<CConnect>()->SedMessage(23, 51);
        }
        C_GSSendChangePose(CBaseRoleAction::GetRj(E_Pose::Bath, figure->Direction()));
    }
    const bool petIsInWater = m_cGoFightNpc && isWater(m_cGoFightNpc->GetFNpcPos());
    // The pet is hidden in water and shown on land, but only when that changes, not at every
    // check.
    if (std::exchange(m_petIsInWater, petIsInWater) != petIsInWater && m_cGoFightNpc)
        m_cGoFightNpc->DoChangeVisible(!petIsInWater);
}

void CBasePlayer::UnDobathSpring() {
    isDoBathSpring = false;
    if (IsLocal(*this)) Manager<CConnect>()->SedMessage(23, 52);
    if (!Role()) return;
    Role()->ChangeToNormalPic(Role()->IsWalking() ? E_Pose::Walk : E_Pose::Stand);
    // Must come before the pose is sent, which depends on whether he rides again.
    RideAgain();
    C_GSSendChangePose(
        CBaseRoleAction::GetRj(isRiding() ? E_Pose::Riding : E_Pose::Walk, Role()->Direction()));
}

// --- Making

void CBasePlayer::SetMakeNPC(int npc) {
    const auto form = CHouseForm::Instance();
    if (!npc || !form || m_War_Style != E_WarType::War_None) return;
    if (const auto pet = FindIDFNpc(npc)) {
        pet->SetVisible(true);
        pet->SetPose_Kind(E_Pose::Sit);
        form->MakeNpc = pet;
    }
    // The number is passed on whether or not a pet of the player was found for it.
    Manager<CIdleNpcInHouseManager>()->SetMakeNPC(npc);
}

bool Cplayer::Checktransceiver1() const {
    const auto house = Manager<CUtensilManage>();
    // Holds only in one's own house, and only for furniture whose value is exactly 1.
    return house->isOwner() && std::ranges::any_of(house->FurnitureAry, [](const auto& one) {
               return CItemDataManager::istransceiver(one.ID) == 1;
           });
}
