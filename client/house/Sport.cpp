// What the server tells of those who bathe, sit and train in a house.
#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/house/CUtensilManage.h"
#include "client/house/TGdUtensil.h"

namespace {

constexpr int kTrainingIsOver = 1300068, kHasGrown = 1400367, kIsTaken = 1300072;

// On which the local player trains.
Ref<TGdUtensil> SportPiece() {
    // The piece is found through the seat, while wSportFurID only tells whether training goes on.
    // Once that is 0 the result is null, even if the player still sits there.
    const auto player = QZ::InGamePlayer();
    return player && player->wSportFurID ? CUtensilManage::GetGdUtensilByFurIdx(player->mSitHomeIdx)
                                         : nullptr;
}

}  // namespace

void CUtensilManage::RevDoBathinHome(PacketReader& in) {
    const auto player = ReadPlayer(in);
    const auto furniture = in.Read<uint16_t>();
    const auto sign = in.Read<uint8_t>();
    // The local player who already sits somewhere and has not asked for a bath stays as they are.
    if (!player || (IsMe(player->ID()) && player->mSitHomeIdx && !player->WantsBath)) return;
    // The last number is optional and read only if exactly four bytes are left; otherwise 0 stands
    // in for it.
    player->DoBathinHome(furniture, sign, in.Left() == 4 ? in.Read<int32_t>() : 0);
}

void CUtensilManage::RevUnDoBathinHome(PacketReader& in) {
    const auto player = ReadPlayer(in);
    if (!player) return;
    if (player->isDoBathinHome) player->ForgetBath();
    // Only a single last byte from 1 to 4 shows the figure again; without it the sign counts as 0.
    if (const int sign = in.Left() == 1 ? in.Read<uint8_t>() : 0; sign >= 1 && sign <= 4)
        g_Func::SetGOActive(player->Role(), true);
}

void CUtensilManage::RevSitInHome(PacketReader& in) {
    const auto player = ReadPlayer(in);
    const auto furniture = in.Read<uint16_t>();
    if (!player) return;
    const bool isPiano = DataMgrs::ItemData->IsPiano(Furniture(furniture).ID);
    // For a piano the pose is fixed at 1 and no byte is read for it.
    player->sitInHome(furniture, isPiano ? 1 : in.Read<uint8_t>());
    if (isPiano) player->UsedPiano = true;
}

void CUtensilManage::RevSport(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    const auto what = in.Read<uint8_t>();
    if (what == 1) {
        const auto player = ReadPlayer(in);
        const auto result = in.Read<uint8_t>();
        if (!player) return;
        if (player == me && (result == 1 || result == 2)) {
            // This finds the piece through the player's seat, so it comes before ForgetSeat below.
            ReleaseUseSportFur();
            if (result == 2) Tell(kHasGrown);
            Tell(kTrainingIsOver);
        }
        player->ForgetSeat();
        player->SetPose_Kind(E_Pose::Stand);
    } else if (what >= 2 && what <= 5) {
        // 2 and 3 bring new experience for the player and the pet, 4 and 5 set it back to 0 for
        // them. Kind 3, for example, reads the experience, the pet and then the flag for growth;
        // the pet's byte is read even if no such pet is found, which keeps the flag in its place.
        const bool grows = what <= 3, ofPet = what % 2 == 1;
        const uint8_t experience = grows ? in.Read<uint8_t>() : 0;
        if (!ofPet)
            me->SportExp = experience;
        else if (const auto pet = me->GetFollowNpc(in.Read<uint8_t>()))
            pet->SportExp = experience;
        if (grows && in.Read<bool>()) Tell(kHasGrown);
        if (grows) ShowSportExpBar(experience, true);
    } else if (what == 8) {
        Tell(kIsTaken);
    }
}

void CUtensilManage::ReleaseUseSportFur() {
    constexpr Vec2 kInFront{0, -40};
    const auto piece = SportPiece();
    if (!piece) return;
    const auto player = QZ::InGamePlayer();
    // The bar must be hidden before wSportFurID is cleared, because SportPiece finds nothing
    // afterwards. For the same reason the piece is fetched at the top and kept.
    ShowSportExpBar(0, false);
    player->wSportFurID = 0;
    // At the weights the player trains in person and steps off to the front; elsewhere it is the
    // pet that walks back, if one is out.
    if (DataMgrs::ItemData->IsSportWeight(piece->ID)) {
        player->SetMapXY(TPoint::Round(piece->Place() + kInFront));
        player->SetPose_Kind(E_Pose::Stand);
        piece->MoveSportWeights(false);
    } else if (player->m_cGoFightNpc) {
        player->m_cGoFightNpc->WalkOutMasterBack();
    }
}

void CUtensilManage::ShowSportExpBar(int value, bool active) {
    if (const auto piece = SportPiece()) piece->ShowSportExpBar(value, active);
}

void CUtensilManage::SetSportExpBarPos() {
    const auto player = QZ::InGamePlayer();
    // The pet's experience is shown only on a running piece with a pet out, in all other cases the
    // player's.
    const bool petRuns = DataMgrs::ItemData->isSportRun(player->wSportFurID) && player->m_cGoFightNpc;
    ShowSportExpBar(petRuns ? player->m_cGoFightNpc->SportExp : player->SportExp, true);
}
