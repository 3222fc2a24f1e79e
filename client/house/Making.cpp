// The queue of orders at the machines of the own house. The server makes the things; this follows it.
#include <cmath>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CCompound2DataManager.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/TextParts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/fightui/autoplay/CUI_AutoPlayForm.h"
#include "client/house/CHouseForm.h"
#include "client/house/CHouseManager.h"
#include "client/house/CUtensilManage.h"
#include "client/house/MakeList.h"
#include "client/house/MakingTexts.h"
#include "client/house/TGdUtensil.h"
#include "client/household/pets/CIdleNpcInHouseManager.h"
#include "client/household/pets/CNpcMakeForm.h"
#include "client/hud/CShortMsgForm.h"
#include "client/items/CBankThing.h"
#include "client/items/CThing.h"
#include "client/shop/CShoppingManager.h"
#include "engine/core/World.h"

using namespace MakingTexts;
using gString::STR;

namespace {

constexpr int kMachineIsMissing = 1400346, kPaused = 80324, kAborted = 80326, kHasStopped = 80338,
              kComma = 80202, kIsQueued = 1500055, kNeedsBluePrint = 80334, kQuote = 80209,
              kReallyAbort = 80330, kPauseToWalk = 80328, kPaid = 80341, kPoints = 1900023,
              kPointsLeft = 20750, kFinishCosts = 1500051, kAreYouSure = 72224, kGasIsStored = 1400117,
              kBought = 1400503;
constexpr int kSecondsForPoint = 180;

const COneCompoundItemRdData& RecipeOf(uint16_t item) { return DataMgrs::Compound2Data->FindOne(item); }

// The kind tells the server what to do with the row: 3 pauses, 4 aborts and 5 finishes for points.
// Nothing changes locally until the answer arrives in RevMakeMsg.
void SendRow(uint8_t kind, uint8_t row) {
    Manager<CConnect>()->SedMessage(64, kind, PacketWriter().Write<uint8_t>(row));
}

void CloseMakeList() {
    if (const auto list = MakeList::Instance()) list->Close();
}

// What is made at once may be made again from the same panel.
bool CloseUnlessInstant(uint16_t recipe) {
    const bool closes = RecipeOf(recipe).Timez != 0 || ClosesList(recipe);
    if (closes) CloseMakeList();
    return closes;
}

// Someone who sits on a piece of furniture has mSitHomeIdx set and stays seated.
void StandUp(Cplayer& player) {
    if (player.Pose_Kind() == E_Pose::Sit && !player.mSitHomeIdx) player.SetPose_Kind(E_Pose::Stand);
}

void EndMaking(Cplayer& player) {
    player.MakingThingIdx = 0;
    player.MakeEndTime = 0;
}

// Of an order that rests, or begins just now.
double SecondsToMake(const rMakingThingData& order) {
    // PassTime is in milliseconds and the whole in seconds. Two batches of 3 minutes take 360 s;
    // after a PassTime of 90500 the division drops the half second and 270 s remain. A PassTime
    // beyond the whole gives 0.
    const int64_t whole = CUtensilManage::GetMakeRequireTime(order.Id, order.Quant);
    return static_cast<double>(std::max<int64_t>(0, whole - order.PassTime / 1000));
}

// The pet has to be found before MarkHumanID is cleared at the end. It is hidden unless it is the
// player's fighting companion or mount, which remain in view.
void DismissMaker(Cplayer& player) {
    if (const auto pet = player.MarkHumanID ? player.FindIDFNpc(player.MarkHumanID) : nullptr) {
        pet->SetPose_Kind(E_Pose::Stand);
        if (pet != player.m_cGoFightNpc && pet != player.FHorse) pet->SetVisible(false);
    }
    if (const auto form = CHouseForm::Instance()) form->MakeNpc = nullptr;
    Manager<CIdleNpcInHouseManager>()->ClearMakeThingStatus();
    player.MarkHuman = player.MarkHumanID = 0;
}

}  // namespace

// --- Questions about the queue

uint8_t CUtensilManage::FindMakingThingAryEmpty() const {
    // Rows count from 1, so a result of 0 is free to mean that the queue is full.
    for (uint8_t row = 1; row < MakingThingAry.size(); ++row)
        if (!MakingThingAry[row].Id) return row;
    return 0;
}

// Gives the row that is being worked on, or 0 if every order rests.
uint8_t CUtensilManage::FindMaker() const {
    for (uint8_t row = 1; row < MakingThingAry.size(); ++row)
        if (MakingThingAry[row].Id && MakingThingAry[row].bMaking) return row;
    return 0;
}

int CUtensilManage::GetMakeRequireTime(uint16_t recipe, int quantity) {
    // Timez is in minutes and the result in seconds, for the whole order: 2 batches of 3 minutes
    // give 360.
    return quantity * RecipeOf(recipe).Timez * 60;
}

double CUtensilManage::SecondsLeft(int row) const {
    const auto player = QZ::InGamePlayer();
    // The running order is measured against the clock, as its PassTime isn't updated while it
    // runs. Any other order is worked out from its stored PassTime.
    return player && player->MakingThingIdx == row ? std::max(0.0, player->MakeEndTime - World::RealTime())
                                                   : SecondsToMake(MakingThingAry.at(row));
}

float CUtensilManage::Progress(int row) const {
    const int whole = GetMakeRequireTime(MakingThingAry.at(row).Id, MakingThingAry.at(row).Quant);
    // An order without duration counts as finished, which also avoids dividing by zero. With 270
    // of 360 seconds left the result is 0.25.
    return whole ? static_cast<float>(1 - SecondsLeft(row) / whole) : 1;
}

bool CUtensilManage::IsCanBuyMaterial(uint16_t item) const {
    return item && !std::ranges::count(m_CantBuyList, item);
}

bool CUtensilManage::CheckOverSuggest(const COneCompoundItemRdData& recipe) const {
    const auto player = QZ::InGamePlayer();
    if (!recipe.SuggestNumber || !player) return false;
    // Counts occupied slots and not the pieces in them, then adds the placed furniture of that
    // kind. A SuggestNumber of 0 means no limit.
    const auto carried = std::ranges::count_if(
        player->Thing, [&](auto thing) { return thing && thing->ID() == recipe.ItemId; });
    return carried + std::ranges::count(FurnitureAry, recipe.ItemId, &rdRE_Furniture::ID) >=
           recipe.SuggestNumber;
}

void CUtensilManage::CheckCoolair() const {
    std::vector<uint16_t> items;
    for (const rdRE_Furniture& one : FurnitureAry) items.push_back(one.ID);
    if (const auto player = QZ::InGamePlayer()) player->CheckCoolair(items);
}

std::optional<CUtensilManage::BluePrint> CUtensilManage::FindBluePrint(
    const COneCompoundItemRdData& recipe) const {
    const auto player = QZ::InGamePlayer();
    // An empty BluePrint means that none is needed and the order may go on; nullopt at the end
    // means that one is needed but not found.
    if (!recipe.BluePrint) return BluePrint();
    uint8_t inBank = 0;
    // Runs from the last slot down to 1 and overwrites each hit, so the lowest matching slot
    // remains. Slot 0 isn't looked at, since 0 stands for not found below.
    for (size_t i = player->BankThing.size(); i-- > 1;)
        if (player->BankThing[i] && player->BankThing[i]->ID() == recipe.BluePrint)
            inBank = static_cast<uint8_t>(i);
    const BluePrint places[] = {{BluePrint::InBag, player->FindItem(recipe.BluePrint, 0)},
                                {BluePrint::InBank, inBank},
                                {BluePrint::InBookCase, player->FindBluePrintFromBookCase(recipe.BluePrint)},
                                {BluePrint::InBookDesk, player->FindBluePrintFromBookDesk(recipe.BluePrint)}};
    // The order of the places is the preference: a blueprint in the bag is used before one in the
    // bank, the bookcase or the desk.
    for (const BluePrint& place : places)
        if (place.slot) return place;
    Tell(Making(recipe.ItemId) + STR(kNeedsBluePrint) + STR(kQuote) +
         DataMgrs::ItemData->GetName(recipe.BluePrint) + STR(kQuote));
    return std::nullopt;
}

const rMakingThingData& CUtensilManage::NextOrder() const {
    const auto player = QZ::InGamePlayer();
    // With an empty queue this is row 0, which ReadOrder refuses to fill, so its Id of 0 tells
    // callers that there is no next order.
    return MakingThingAry.at(player && !player->MakingIdxList.empty() ? player->MakingIdxList.front() : 0);
}

bool CUtensilManage::CheckNextOrder() const {
    if (!NextOrder().Id) return false;
    const COneCompoundItemRdData& recipe = RecipeOf(NextOrder().Id);
    // Before the player has been at home, only the server knows what stands there.
    const bool knowsHome = isOwner() || std::ranges::any_of(AtHome(), &rdRE_Furniture::IsPlaced);
    if (knowsHome && recipe.MachineId && !FindFurnitureIdx(recipe.MachineId)) {
        const CItemDataManager& items = *DataMgrs::ItemData;
        Tell(kMachineIsMissing, items.GetName(recipe.MachineId), items.GetName(recipe.ItemId));
        return false;
    }
    return FindBluePrint(recipe).has_value();
}

// --- Requests

void CUtensilManage::DoContinueMaking(bool PassMakeFlag) {
    if (!CheckNextOrder()) return;
    // Without the flag the player first gets the form for choosing a maker. With it the request
    // goes out at once for the maker already set in MarkHuman, as PCMake_CheckNext wants.
    if (!PassMakeFlag) {
        CloseMakeList();
        return Form<CNpcMakeForm>()->Appear();
    }
    CheckCoolair();
    const auto player = QZ::InGamePlayer();
    const bool isLed = player->Team.LeaderID && !player->IsMe(player->Team.LeaderID);
    if (Refuse({{player->MakingThingIdx != 0, kIsMakingAlready}, {isLed, kOnlyTheLeader}})) return;
    SedContinueMaking();
    CloseMakeList();
}

void CUtensilManage::SedContinueMaking() {
    const auto player = QZ::InGamePlayer();
    // The queue must not be empty here, because its front is sent below; DoContinueMaking makes
    // sure of that through CheckNextOrder.
    const COneCompoundItemRdData& recipe = RecipeOf(NextOrder().Id);
    const auto plan = FindBluePrint(recipe);
    if (!plan) return;
    Manager<CConnect>()->SedMessage(
        64, 2,
        PacketWriter()
            .Write<uint16_t>(FindFurnitureIdx(recipe.MachineId))
            .Write<uint8_t>(player->MakingIdxList.front(), plan->kind, plan->slot, player->MarkHuman)
            .Write<int32_t>(player->MarkHumanID));
}

void CUtensilManage::DoPauseMaking() {
    SendRow(3, FindMaker());
    // Leaving UseComputer set would let PCMake_CheckNext go on with the queue later.
    if (const auto player = QZ::InGamePlayer(); player && player->UseComputer == 2) player->UseComputer = 0;
}

// Another order in that row, or the same one once more, has another count.
Subject CUtensilManage::SameOrder(uint8_t row) const {
    // The change count is copied now and compared when the question is checked, so an answer can't
    // reach an order that has since been paused, replaced or removed from the row. Closing the
    // panels ends the question in the same way.
    return [self = Ref(this), row, changes = m_orderChanges.at(row), closed = CHouseForm::PanelsClosed()] {
        return self && self->m_orderChanges[row] == changes && CHouseForm::PanelsClosed() == closed;
    };
}

bool CUtensilManage::AsksToAbort() const {
    return m_abortQuestion && Form<CShortMsgForm>()->Waits(m_abortQuestion);
}

void CUtensilManage::DoAbortMaking() {
    const uint8_t row = FindMaker();
    if (!row) return;
    m_abortQuestion = Form<CShortMsgForm>()->Ask(STR(kReallyAbort), SameOrder(row),
                                                 Callback::Do(this, [row] { SendRow(4, row); }));
    CloseMakeList();
    Form<CNpcMakeForm>()->Disappear();
}

void CUtensilManage::CompleteMake() {
    const uint8_t row = FindMaker();
    if (!row) return;
    // Each begun stretch of 180 seconds costs a point: 400 seconds left give 2.2 and so 3 points,
    // and none left cost nothing.
    const auto price = static_cast<int>(std::ceil(SecondsLeft(row) / kSecondsForPoint));
    const std::string text = Stressed(DataMgrs::ItemData->GetName(MakingThingAry[row].Id)) +
                             STR(kFinishCosts) + Stressed(std::to_string(price) + STR(kPoints)) + "\n" +
                             STR(kAreYouSure);
    Form<CShortMsgForm>()->Ask(text, SameOrder(row), Callback::Do(this, [row] { SendRow(5, row); }));
}

bool CUtensilManage::AskToStopMaking() {
    const auto player = QZ::InGamePlayer();
    const uint8_t row = FindMaker();
    // False means that no question was put: the house isn't the player's own, a helper does the
    // work, nothing runs, or the question about aborting is already open.
    if (!isOwner() || player->MarkHuman || !row || AsksToAbort()) return false;
    // Has to come before SameOrder below takes its PanelsClosed value; closing the panels after
    // that could end the new question at once.
    if (const auto house = CHouseForm::Instance()) house->ClosePanels();  // they would lie beneath it
    const auto box = Form<CShortMsgForm>();
    // The first answer pauses the order. The second goes to DoAbortMaking, which asks once more
    // before anything is lost.
    const int question =
        box->Ask(STR(kPauseToWalk), SameOrder(row), Callback::To(this, &CUtensilManage::DoPauseMaking),
                 Callback::To(this, &CUtensilManage::DoAbortMaking));
    box->setBtnPic(question, {.close = "Btn_Abort_1"});
    return true;
}

// --- What the server tells

uint8_t CUtensilManage::ReadOrder(PacketReader& in) {
    const auto row = in.Read<uint8_t>();
    // Values in braces are read from left to right, so the fields must stay in the order in which
    // the message has them.
    const rMakingThingData read{
        .Id = in.Read<uint16_t>(), .PassTime = in.Read<uint32_t>(), .Quant = in.Read<uint8_t>()};
    // Tested after the whole record has been read, so that in a list of orders the next record
    // still starts at the right byte.
    if (row < 1 || row >= MakingThingAry.size())
        return Log::Warning("CUtensilManage", "no order has row {}", row), 0;
    // The message doesn't say whether the order runs, so the flag is carried over from the old
    // record.
    const bool runs = MakingThingAry[row].bMaking;
    MakingThingAry[row] = read;
    MakingThingAry[row].bMaking = runs;
    ++m_orderChanges[row];
    // A row already queued keeps its place; adding it again would make it come up twice.
    if (auto& queue = QZ::InGamePlayer()->MakingIdxList; !std::ranges::count(queue, row))
        queue.push_back(row);
    return row;
}

void CUtensilManage::RevMakeMsg(PacketReader& in) {
    // One record as ReadOrder takes it: row 1, id 2, PassTime 4 and quantity 1 byte. Fewer bytes
    // than that at the end are ignored.
    constexpr size_t kOrderBytes = 8;
    const auto player = QZ::InGamePlayer();
    const int kind = in.Kind();
    // Only kinds 2 to 8 begin with a row. The others get 1, merely to pass the range check below.
    const uint8_t row = kind >= 2 && kind <= 8 ? in.Read<uint8_t>() : 1;
    if (row < 1 || row >= MakingThingAry.size())
        return Log::Warning("CUtensilManage", "no order has row {}", row);
    switch (kind) {
        case 1:
            while (in.Left() >= kOrderBytes) ReadOrder(in);
            break;
        case 2:
            return OrderStarted(row);
        case 3:
            return OrderPaused(row);
        case 4:
            return OrderCompleted(row, in.Read<uint16_t>());
        case 5:
            return OrderAborted(row);
        case 6:
        case 7:
        case 8:
            // Kinds 6, 7 and 8 take kBagIsFull and the two texts that follow it, so those numbers
            // must stay consecutive.
            return OrderStopped(row, kBagIsFull + kind - 6);
        case 9:
            return DismissMaker(*player);
        case 10:
            player->MarkHuman = in.Read<uint8_t>();
            player->MarkHumanID = in.Read<int32_t>();
            if (IsInHouse() && isOwner()) player->SetMakeNPC(player->MarkHumanID);
            break;
        case 11:
            player->Fag_UseMakeFronm = false;
            if (!player->MakingThingIdx) DismissMaker(*player);
            break;
        case 12:
        case 14: {
            const auto gas = in.Read<uint16_t>();
            if (in.Read<bool>()) Tell(kGasIsStored);
            // Kind 14 is about the small can and has no byte for it; kind 12 names the can in a
            // further byte.
            const int can = kind == 14 ? 2 : in.Read<uint8_t>();
            if (can == 1) player->GasCount = gas;
            if (can == 2) player->SmallGasCount = Limit<uint8_t>(gas);
            break;
        }
        case 16:
            if (const uint8_t added = ReadOrder(in))
                Tell(DataMgrs::ItemData->GetName(MakingThingAry[added].Id) + STR(kIsQueued));
            break;
        case 20:
            m_CantBuyList.clear();
            // Also stops at the end of the packet, in case fewer items arrive than the count
            // announces.
            for (int left = in.Read<uint16_t>(); left > 0 && !in.AtEnd(); --left)
                m_CantBuyList.push_back(in.Read<uint16_t>());
            break;
        case 21:
            if (in.Read<bool>()) {
                const auto price = in.Read<int32_t>();
                // Price and name are read ahead of the call, because C++ doesn't fix the order in
                // which arguments are evaluated; only one read is left inside it.
                const std::string name = DataMgrs::ItemData->GetName(in.Read<uint16_t>());
                Tell(kBought, price, name, in.Read<uint8_t>());
            }
            break;
    }
}

void CUtensilManage::OrderStarted(uint8_t row) {
    Cplayer& player = *QZ::InGamePlayer();
    rMakingThingData& order = MakingThingAry[row];
    // A MarkHuman of 0 means that the player does the work, so autoplay stops, and someone on a
    // seat turns to the selected furniture.
    if (!player.MarkHuman) {
        if (const auto form = CHouseForm::Instance()) form->MakeNpc = nullptr;
        if (CAutoPlayManager::Works()) Form<CUI_AutoPlayForm>()->DoStopWork(/*bSendGS=*/true);
        if (const auto house = CHouseManager::Instance();
            house && player.mSitHomeIdx && !player.wSportFurID) {
            player.SetPose_Kind(E_Pose::Sit);
            if (house->SelectFurniture) player.Direction2(house->SelectFurniture->Place());
        }
    }
    // PassTime is taken off here, so a resumed order goes on from where it was paused.
    player.MakeEndTime = World::RealTime() + SecondsToMake(order);
    player.MakingThingIdx = row;
    player.Fag_UseMakeFronm = false;
    order.bMaking = true;
    if (CloseUnlessInstant(order.Id)) Tell(STR(kBegins) + Making(order.Id));
}

void CUtensilManage::OrderPaused(uint8_t row) {
    Cplayer& player = *QZ::InGamePlayer();
    rMakingThingData& order = MakingThingAry[row];
    if (!player.MarkHuman) StandUp(player);
    Tell(STR(kPaused) + Making(order.Id));
    // Must come before EndMaking, since SecondsLeft follows the clock only while MakingThingIdx is
    // this row. With 270 of 360 seconds left, 90000 ms are stored.
    order.PassTime =
        Limit<uint32_t>(std::llround((GetMakeRequireTime(order.Id, order.Quant) - SecondsLeft(row)) * 1000));
    order.bMaking = false;
    ++m_orderChanges[row];
    EndMaking(player);
    DismissMaker(player);
}

void CUtensilManage::OrderCompleted(uint8_t row, uint16_t points) {
    Cplayer& player = *QZ::InGamePlayer();
    const rMakingThingData order = MakingThingAry[row];
    if (!player.MarkHuman) StandUp(player);
    std::string price;
    if (points) {
        price = STR(kPaid) + std::to_string(points) + STR(kPoints);
        const auto shop = Manager<CShoppingManager>();
        // Taken off before SavePoint is read, so that the message shows what is left after paying.
        shop->SpendPoints(points);
        Tell(STR(kPointsLeft) + std::to_string(shop->SavePoint()));
    }
    // The number is shown for more than one batch: 3 batches of 2 pieces give 6.
    const std::string count = order.Quant > 1 ? std::to_string(RecipeOf(order.Id).MakeNum * order.Quant) +
                                                    GBig5Fun::ToStringSimplified("個")
                                              : "";
    if (order.Quant) Tell(Making(order.Id) + count + STR(kIsDone) + price);
    CloseUnlessInstant(order.Id);
    EndMaking(player);
    // The finished row must leave the queue first, or PCMake_CheckNext would find it at the front
    // and ask for it again.
    PCMake_ClearOne(row);
    PCMake_CheckNext();
}

void CUtensilManage::OrderAborted(uint8_t row) {
    Cplayer& player = *QZ::InGamePlayer();
    Tell(STR(kAborted) + Making(MakingThingAry[row].Id));
    // An order that was only waiting can be aborted too; the player's pose and running time are
    // then left alone.
    if (player.MakingThingIdx == row) StandUp(player), EndMaking(player);
    PCMake_ClearOne(row);
    PCMake_CheckNext();
}

// The work is done, but there is no room for what has been made.
void CUtensilManage::OrderStopped(uint8_t row, int why) {
    Cplayer& player = *QZ::InGamePlayer();
    rMakingThingData& order = MakingThingAry[row];
    player.SetPose_Kind(E_Pose::Stand);
    Tell(ReplaceAll(STR(why) + STR(kComma), "。，", "，") + Making(order.Id) + STR(kHasStopped));
    // Stored as fully worked, so SecondsToMake gives 0 and the order keeps its row until there is
    // room. Widening comes first because the milliseconds may exceed an int.
    order.PassTime = Limit<uint32_t>(int64_t{GetMakeRequireTime(order.Id, order.Quant)} * 1000);
    order.bMaking = false;
    ++m_orderChanges[row];
    CloseMakeList();
    EndMaking(player);
    DismissMaker(player);
}

void CUtensilManage::PCMake_ClearOne(uint8_t row) {
    MakingThingAry[row] = {};
    // Counted up and not reset with the row, so that a question about the old order lapses even if
    // the row is filled again.
    ++m_orderChanges[row];
    std::erase(QZ::InGamePlayer()->MakingIdxList, row);
}

void CUtensilManage::PCMake_CheckNext() {
    Cplayer& player = *QZ::InGamePlayer();
    // The queue goes on by itself only while UseComputer is set. When no order is left the maker
    // is dismissed; otherwise the next one starts without the form, with the same maker.
    if (player.UseComputer) player.MakingIdxList.empty() ? DismissMaker(player) : DoContinueMaking(true);
}
