/*
 * Decides what happens when the player uses a piece of furniture. Tables such as kUses put their
 * rows into one common list as they are constructed; a row says who may use it, which items it
 * fits and what to run. Settle walks the rows for the owner, then those for anybody, and runs the
 * ones that fit until an outcome other than GoOn ends the walk. The handlers test the player's
 * state, tell him of a refusal, and mostly leave the rest to the server by a message.
 */
#include "client/house/FurnitureUses.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/data/CFurnitureSettingDataMgr.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/gFurConst.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/house/CHouseForm.h"
#include "client/house/CHouseManager.h"
#include "client/house/CUI_TrashCanForm.h"
#include "client/house/Recycling.h"
#include "client/items/CThingManage.h"
#include "client/social/chat/CUI_ChatMsgForm.h"

using Use = const FurnitureUse&;
using Outcome = FurnitureUses::Outcome;
using enum FurnitureUses::Outcome;

namespace {

std::vector<FurnitureUses::Row>& AllRows() {
    // Made at the first call, so it exists before the first table adds to it, in whatever order
    // the files' static objects are built.
    static std::vector<FurnitureUses::Row> rows;
    return rows;
}

void SendPiece(uint8_t type, uint8_t kind, uint16_t furniture) {
    Manager<CConnect>()->SedMessage(type, kind, PacketWriter().Write<uint16_t>(furniture));
}

void SitDown(Use use, int seat) {
    // The player has to take the seat locally first; if sitInHome says no, the server hears
    // nothing.
    if (use.player.sitInHome(use.idx, static_cast<uint8_t>(seat)))
        Manager<CConnect>()->SedMessage(23, 71, PacketWriter().Write<uint16_t>(use.idx).Write<uint8_t>(seat));
}

// 0 when all are taken.
int FreeSeat(Use use) {
    const int kind = DataMgrs::ItemData->isSofa(use.id);
    // Kind 4 has its number of seats in the settings, kind 2 has two, and everything else, such as
    // a cushion, has one.
    const int seats = kind == 4 ? DataMgrs::FurnitureSettingDataMgr->GetSeatCount(use.id) : kind == 2 ? 2 : 1;
    const auto others = Manager<CHumManage>()->PlayersInScene();
    const auto isFree = [&](int seat) {
        return std::ranges::none_of(others, [&](const auto& other) {
            // With a single seat, anybody on the piece takes it, whatever position he reports.
            // Otherwise only the same position counts.
            return other->mSitHomeIdx == use.idx && (seats == 1 || other->SitFurIdxPos == seat);
        });
    };
    if (kind == 2 && use.player.SitFurIdxPos == 1 && isFree(2)) return 2;  // a second use slides over
    for (int seat = 1; seat <= seats; ++seat)
        if (isFree(seat)) return seat;
    return 0;
}

bool IsSeat(int item) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    return items.isSofa(item) || items.iscommode(item) || items.IsCushion(item);
}

Outcome TakeSeat(Use use) {
    constexpr int kNotOnHorseback = 1400134;
    const int seat = FreeSeat(use);
    // A cushion may be used while riding, other seats not. A full piece is refused without a text.
    if (Refuse({{use.player.isRiding() && !CItemDataManager::IsCushion(use.id), kNotOnHorseback},
                {seat == 0, Refusal::kSilently}}))
        return StaysOpen;
    // GoOn lets later rows that fit the same item run as well.
    return SitDown(use, seat), GoOn;
}

Outcome WearOctopus(Use use) {
    constexpr int kBodyChanged = 1400250, kRides = 1400251, kInTeam = 1400252;
    if (Refuse({{use.player.BodyOffId != 0, kBodyChanged},
                {use.player.isRiding(), kRides},
                {use.player.m_TeamStatus != E_TeamStatus::None, kInTeam}}))
        return StaysOpen;
    // There is just one place in it, so no free seat is looked for.
    return SitDown(use, 1), Done;
}

Outcome DoUseSportFurniture(Use use) {
    // Using the piece that one is already on sends nothing again.
    if (use.player.mSitHomeIdx == use.idx) return StaysOpen;
    return SitDown(use, 1), Done;
}

Outcome Bathe(Use use) {
    constexpr int kKeepsStall = 90267, kInVehicle = 90269, kMakesThings = 90270, kBodyChanged = 1400130;
    const Cplayer& player = use.player;
    // Making things only hinders a player whose MarkHuman isn't set.
    if (Refuse({{player.KeepsStall(), kKeepsStall},
                {player.isTrafficTool() != E_TrafficUse::None, kInVehicle},
                {player.MakingThingIdx && !player.MarkHuman, kMakesThings},
                {player.BodyOffId != 0, kBodyChanged}}))
        return StaysOpen;
    // Set only when nothing was refused, and before the request goes out.
    use.player.WantsBath = true;
    // The message about the horse goes ahead of the one for the bath, and only if there is a
    // horse.
    if (player.FHorse)
        Manager<CConnect>()->SedMessage(
            15, 12,
            PacketWriter().Write<uint8_t>(player.FHorse->m_byIndex).Write<int32_t>(player.FHorse->ID));
    Manager<CConnect>()->SedMessage(23, 55,
                                    PacketWriter().Write<int32_t>(use.owner).Write<uint16_t>(use.idx));
    return GoOn;
}

void OpenOrCloseHouse(Use use) {
    constexpr int kCloseHouse = 80360, kOpenHouse = 80361;
    // Kinds beyond Close are neither open nor closed, so there is nothing to ask.
    if (use.player.HomeOpenKind > gFurConst::HomeOpenKind_Close) return;
    const bool isOpen = use.player.HomeOpenKind == gFurConst::HomeOpenKind_Open;
    const auto house = CHouseManager::Instance();
    // The state is fixed when the question is put: an open house sends kind 4 on a yes, a closed
    // one kind 3, even if the state changes in between.
    Ask(gString::STR(isOpen ? kCloseHouse : kOpenHouse), SameObject(house),
        Callback::Do(house.Get(),
                     [isOpen, furniture = use.idx] { SendPiece(65, isOpen ? 4 : 3, furniture); }));
}

void UseXMasTree(Use) {
    constexpr int kPresentMission = 14093, kNoRoomForPresent = 1400280;
    // Who has finished the mission gets no text; who lacks an empty slot is told so.
    if (!Refuse({{Manager<CHumManage>()->CheckPlayerMissionFinished(kPresentMission), Refusal::kSilently},
                 {!CThingManage::GetEmptyGridCount(), kNoRoomForPresent}}))
        Manager<CConnect>()->SedMessage(62, 67);
}

// Among rows for the same people the order here is the order in which they run.
const FurnitureUses kUses{
    {FurnitureUses::Owner, Recycling::IsBin, [](Use use) { Form<CUI_TrashCanForm>()->Open(use.idx); }},
    {FurnitureUses::Owner, {39052}, OpenOrCloseHouse},
    {FurnitureUses::Owner, {39065}, [](Use) { CHouseForm::Instance()->OpenPillarForm(); }},
    {FurnitureUses::Owner,
     {39070},
     [](Use use) {
         if (use.player.Checktransceiver1()) CUI_ChatMsgForm::OpenTab(E_ChatTab::All);
     }},
    {FurnitureUses::Owner, {39100, 39105}, DoUseSportFurniture},
    {FurnitureUses::Owner, {39115}, [](Use) { CHouseForm::Instance()->OpenMusicCenter(); }},
    {FurnitureUses::Owner, {39134}, UseXMasTree},
    {FurnitureUses::Owner, &CItemDataManager::isBathTool, Bathe},
    {FurnitureUses::Anybody, &CItemDataManager::IsStairItem,
     [](Use use) {
         // Stairs work from the first storey only; elsewhere the use ends without a message.
         if (use.player.NowFloorIdx == gFurConst::FloorIdx_1) SendPiece(62, 14, use.idx);
     }},
    {FurnitureUses::Anybody, &CItemDataManager::IsFurSpecDoor, [](Use use) { SendPiece(62, 14, use.idx); }},
    {FurnitureUses::Anybody, IsSeat, TakeSeat},
    {FurnitureUses::Anybody, &CItemDataManager::IsOctopus, WearOctopus},
};

}  // namespace

FurnitureUses::Which::Which(std::initializer_list<int> items)
    : test([items = std::vector(items)](int item) { return std::ranges::count(items, item) != 0; }) {}

// Appends, so several tables add up instead of replacing each other.
FurnitureUses::FurnitureUses(std::initializer_list<Row> rows) { AllRows().insert(AllRows().end(), rows); }

// Text 0 stands for no objection and lets the use go on.
Outcome FurnitureUses::Refuse(int text) { return text ? (Tell(text), StaysOpen) : GoOn; }

Outcome FurnitureUses::Settle(Use use) {
    constexpr int kOnlyTheOwner = 80308;
    const bool isOwner = use.player.IsMe(use.owner);
    bool hasUse = false, isForOwner = false;
    // Owner rows come first throughout, even if an Anybody row was added earlier.
    for (const Who who : {Owner, Anybody})
        for (const Row& row : AllRows()) {
            if (row.who != who || !row.which.test(use.id)) continue;
            // Only remembered, as a row for anybody may still fit. A guest at item 39100 finds no
            // such row in this table, and unless another table has one he is told that it is for
            // the owner.
            if (who == Owner && !isOwner) {
                isForOwner = true;
                continue;
            }
            hasUse = true;
            // GoOn looks for further rows; Done and StaysOpen end the walk at once.
            if (const Outcome outcome = row.handler.run(use); outcome != GoOn) return outcome;
        }
    if (!hasUse && isForOwner)
        Tell(kOnlyTheOwner);
    else if (!hasUse)
        Tell(DataMgrs::ItemData->GetDesc(use.id));  // what it is there for
    // Also reached when each handler that ran said GoOn, as after taking a seat.
    return Done;
}
