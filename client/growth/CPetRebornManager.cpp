/*
 * Lets the player bring back a growth pet for stars. RevRebornList fills the list, ShowPage offers
 * it in pages, and a chosen line goes to RebornSelectNpc, which names the price and asks.
 * Agreement leads to DoChooseNpcReborn, which tests again and sends the request. The list changes
 * only through the server's packets and at logout, so sending a request leaves the pet in it.
 */
#include "client/growth/CPetRebornManager.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/RoleTables.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"

static const TypeName<CPetRebornManager> kName;

using gString::STR;

namespace {

constexpr int C_NameCountPerPage = 6;
constexpr int kWhichOne = 1200086, kItCosts = 1200088, kStars = 1200089, kTooFewStars = 1200090,
              kBlessing = 1200091, kNobodyWaits = 1400344, kNoRoom = 80665;

// In stars; half for a pet that has once had its career. Nothing for one that is no growth pet.
std::optional<int> PriceOf(uint16_t npc) {
    const size_t key = DataMgrs::NpcData->GetGrowKey(npc);
    // Key 0 marks an NPC that is no growth pet, and a key beyond the table has no price. Both give
    // nothing rather than 0.
    if (key == 0 || key >= gGameSysConst::GrowNpcRebornVal.size()) return std::nullopt;
    const int price = gGameSysConst::GrowNpcRebornVal[key][2];
    const uint16_t career = CNpcDataManager::OldNpcToNewNpc(npc);
    const bool isHalved =
        career && Manager<CHumManage>()->CheckPlayerMissionFinished(CNpcDataManager::RevDegreeFalg(career));
    // Whole stars, rounded down: 25 becomes 12.
    return isHalved ? price / 2 : price;
}

void Talk(int text) {
    Form<TSe_TalkMsgFormPlus>()->showMsg(Callback::Do(Manager<CPetRebornManager>().Get(), [] {}), STR(text),
                                         nullptr, false);
}

}  // namespace

void CPetRebornManager::RevRebornList(PacketReader& in) {
    AllPetInfoList.clear();
    // Ends at the count or at the end of the packet, whichever comes first. Keys without an NPC
    // are passed over, so the list can be shorter than the count.
    for (int count = in.Read<uint8_t>(); count > 0 && !in.AtEnd(); --count)
        if (const uint16_t npc = DataMgrs::NpcData->GetGrowKeyToId(in.Read<uint8_t>()))
            AllPetInfoList.push_back(npc);
}

void CPetRebornManager::RevDelNpcId(PacketReader& in) {
    const auto found = std::ranges::find(AllPetInfoList, in.Read<uint16_t>());
    if (found != AllPetInfoList.end()) AllPetInfoList.erase(found);
}

void CPetRebornManager::ShowPriestTalk() { Talk(kBlessing); }

bool CPetRebornManager::IsListed(uint16_t npc) const { return std::ranges::count(AllPetInfoList, npc) > 0; }

void CPetRebornManager::ShowPage(int page) {
    const int count = static_cast<int>(AllPetInfoList.size());
    if (count == 0) return Talk(kNobodyWaits);
    // With 13 pets the last page is (13 - 1) / 6 = 2: page 3 becomes 2 and starts at index 12 with
    // a single pet, while page -1 becomes 0.
    page = std::clamp(page, 0, (count - 1) / C_NameCountPerPage);
    const int first = page * C_NameCountPerPage;
    // A copy, so that a line still means the pet that was shown on it if the list changes while
    // the box is open.
    const std::vector<uint16_t> pets(AllPetInfoList.begin() + first,
                                     AllPetInfoList.begin() + std::min(first + C_NameCountPerPage, count));
    std::vector<std::string> names;
    for (const uint16_t npc : pets) names.push_back(DataMgrs::NpcData->GetName(npc));
    const auto choose = While({}, Action<int>::Do(this, [this, pets](int line) {
                                  if (line >= 0 && line < std::ssize(pets)) RebornSelectNpc(pets[line]);
                              }));
    // May ask for a page before the first or after the last; ShowPage brings it into range by the
    // length the list has at that moment.
    const auto turnTo = [this](int other) { return Callback::To(this, &CPetRebornManager::ShowPage, other); };
    const Callback close = Callback::Do(this, [] {});
    const auto box = Form<TSe_TalkMsgFormPlus>();
    if (count > C_NameCountPerPage)
        box->showMsg(choose, turnTo(page - 1), close, turnTo(page + 1), STR(kWhichOne), names);
    else
        box->showMsg(choose, close, STR(kWhichOne), names);
}

void CPetRebornManager::RebornSelectNpc(uint16_t npc) {
    const auto me = QZ::InGamePlayer();
    const auto price = PriceOf(npc);
    // The page was a copy, so the pet may have left the list since it was drawn.
    if (!me || !price || !IsListed(npc)) return;
    if (!me->FindEmptyFNpc()) return Tell(kNoRoom);
    Ask(
        STR(kItCosts) + std::to_string(*price) + STR(kStars),
        [self = Ref(this), npc] { return self && self->IsListed(npc); },
        Callback::To(this, &CPetRebornManager::DoChooseNpcReborn, npc));
}

// Price and room are worked out anew, since things may have changed while the question was open.
// The stars are counted only here, so the price is shown even to a player who can't pay it. An NPC
// without a price becomes 0 and ends at the test below.
void CPetRebornManager::DoChooseNpcReborn(uint16_t npc) {
    const auto me = QZ::InGamePlayer();
    const int price = PriceOf(npc).value_or(0);
    if (!me || price < 1) return;
    if (!me->FindEmptyFNpc()) return Tell(kNoRoom);
    if (me->GetItemQuant(gSpecialItem::SpItem_Star) < price) return Tell(kTooFewStars);
    Manager<CConnect>()->SedMessage(66, 11, PacketWriter().Write<uint16_t>(npc));
}
