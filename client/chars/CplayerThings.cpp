// The bag and the purses of the own player.
#include <algorithm>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/Times.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"

using namespace gGameSysConst;
using gString::STR;

namespace {

constexpr int kBagFull = 40042;
constexpr uint16_t kEmergencyItem = 34164;

// Slots count from 1, and 0 is used for no slot.
bool InBag(int slot) { return slot >= 1 && slot <= MaxThingGrid; }

// What a purse can't hold, or give, leaves it as it is.
bool Add(int32_t& purse, int64_t amount, int most) {
    // The sum has 64 bits, so two large numbers can't wrap round before the test. A gain is held
    // against the maximum, a loss against 0: with 900 in a purse for 1000, adding 200 fails,
    // taking 900 leaves 0 and taking 901 fails.
    const int64_t sum = purse + amount;
    if (amount < 0 ? sum < 0 : sum > most) return false;
    purse = static_cast<int32_t>(sum);
    return true;
}

// The amount is negated in 64 bits, where even the smallest int has its opposite.
bool Take(int32_t& purse, int64_t amount, int most) { return Add(purse, -amount, most); }

// Unlike Add this never refuses: what goes beyond the limits is cut off.
int32_t Within(int64_t amount, int most) {
    return static_cast<int32_t>(std::clamp<int64_t>(amount, 0, most));
}

std::string DaysAndHours(int hours) {
    constexpr int kDays = 72194, kHours = 72264, kLessThanAnHour = 72195;
    // 50 hours are passed on as 2 days and 2 hours. If no text comes back, the one for less than
    // an hour takes its place.
    const std::string text = g_Func::SpanText({{hours / 24, kDays}, {hours % 24, kHours}});
    return text.empty() ? STR(kLessThanAnHour) : text;
}

// What a contract for rooms covers.
std::string ContractText(int flags, int hours) {
    constexpr int kFirst = 72269, kSecond = 72270, kThird = 72271, kOthers = 72278, kContract = 72297,
                  kContractFor = 72268, kApplies = 72272, kTimeLeft = 72193;
    std::string list;
    const auto add = [&](int text) { list += (list.empty() ? "" : ",") + STR(text); };
    // The flags are taken apart from the highest down, and what is named is subtracted: 5 gives
    // the third and the first, 3 the second and the first. The last test holds from 8 on, when at
    // least 2 is left after 4 and 2 are gone. With 0 the list stays empty and the general text is
    // used.
    if (flags >= 4) add(kThird), flags -= 4;
    if (flags >= 2) add(kSecond), flags -= 2;
    if (flags >= 1) add(kFirst);
    if (flags >= 2) add(kOthers);
    const std::string lead =
        list.empty() ? STR(kContract) : STR(kContractFor) + " (" + list + ") " + STR(kApplies);
    return lead + STR(kTimeLeft) + DaysAndHours(hours);
}

void SayInChat(const std::string& line) { UIHandle::ChatMsgFormAdd(0, line, 0); }

}  // namespace

// The search begins behind aSeekIdx, so 0 starts at the front and the last result finds the next
// slot. 0 is also the answer for none.
uint8_t Cplayer::FindItem(uint16_t aItemId, uint8_t aSeekIdx) const {
    // An int counts here, since a byte could wrap round if the grid reached 255.
    for (int slot = aSeekIdx + 1; slot <= MaxThingGrid; ++slot)
        if (Thing[slot]->ID() == aItemId && Thing[slot]->Quant() > 0 &&
            (aItemId != kEmergencyItem || CThingManage::ThingIsIdle(slot)))
            return static_cast<uint8_t>(slot);
    return 0;
}

// Adds up all of Thing, busy slots as well, so the sum can be more than FindItem leads to.
int Cplayer::GetItemQuant(uint16_t wItemID) const {
    int sum = 0;
    for (const auto& thing : Thing)
        if (thing->ID() == wItemID) sum += thing->Quant();
    return sum;
}

void Cplayer::AddItem(int iId, int iQuant, const ThingState& state, uint8_t byInsPos) {
    if (iId < 1 || iQuant < 1 || byInsPos > MaxThingGrid) return;
    TellInfoChange();
    // With a slot given, the whole quantity goes there and no other slot is tried. UnFitEquip and
    // UnFitEquipFNpc put the piece taken off back this way.
    if (byInsPos) {
        CThing& thing = *Thing[byInsPos];
        if (thing.ID() != iId) thing.Clear();  // the server knows better what lies there
        thing.AddItem(iId, iQuant, state);
        return;
    }
    const bool stacks = DataMgrs::ItemData->GetCanOverlap(iId);
    while (iQuant > 0) {
        // Fills a stack with space left before it opens an empty slot.
        uint8_t slot = stacks ? CThingManage::FindIDX(iId, /*checkSpace=*/true) : 0;
        if (!slot) slot = CThingManage::FindEmpty(iId);
        // An item that sticks out of the bag is missing in its grid, and its slot only looks free.
        if (!slot || (Thing[slot]->ID() && Thing[slot]->ID() != iId)) return Tell(kBagFull);
        // An item that doesn't stack may not join a slot that already holds something, even of its
        // own id.
        const int added = Thing[slot]->Quant() && !stacks ? 0 : Thing[slot]->AddItem(iId, iQuant, state);
        // Without this return the loop would never end, as iQuant would stay the same. What
        // earlier rounds have stored remains in the bag.
        if (added == 0) return Tell(kBagFull);
        // If 70 are to go in and this slot took 50, the next round looks for room for 20.
        iQuant -= added;
    }
}

// What the server has taken is gone, even from a busy slot.
void Cplayer::DelItem(uint16_t uItemID, int wItemQuant) {
    // Two rounds over the bag, idle slots first and busy ones after. If 5 are to go and the idle
    // slots give 3, the busy ones give the other 2.
    for (const bool idle : {true, false})
        for (int slot = 1; slot <= MaxThingGrid; ++slot)
            if (Thing[slot]->ID() == uItemID && CThingManage::ThingIsIdle(slot) == idle)
                wItemQuant -= Thing[slot]->DelItem(wItemQuant);
    TellInfoChange();
}

// A slot outside the bag loses nothing, but the change is told all the same.
void Cplayer::DelItemIdx(uint8_t byIdx, int byQuant) {
    if (InBag(byIdx)) Thing[byIdx]->DelItem(byQuant);
    TellInfoChange();
}

void Cplayer::MoveItem(uint8_t bySIdx, uint8_t byQuant, uint8_t byDIdx) {
    if (!InBag(bySIdx) || !InBag(byDIdx) || bySIdx == byDIdx) return;
    CThing &from = *Thing[bySIdx], &to = *Thing[byDIdx];
    const bool joins = to.ID() == from.ID() && DataMgrs::ItemData->GetCanOverlap(to.ID());
    // AddItem runs first and returns what the target has taken, and just that leaves the source.
    // If 10 are moved and 6 fit, 4 stay behind, so none is lost or doubled.
    if (byQuant <= from.Quant() && (joins || !to.ID())) from.DelItem(to.AddItem(from.ID(), byQuant, from));
}

void Cplayer::SetGold(int gold) {
    CBasePlayer::SetGold(gold);
    TellInfoChange();
}

bool Cplayer::AddGold(int iVal) {
    // Add works on this copy, so a refusal leaves the gold alone, and a success goes through
    // SetGold, which tells of the change.
    int32_t gold = Gold();
    if (!Add(gold, iVal, C_MaxGold)) return false;
    SetGold(gold);
    return true;
}

bool Cplayer::DelGold(int iVal) {
    int32_t gold = Gold();
    if (!Take(gold, iVal, C_MaxGold)) return false;
    SetGold(gold);
    return true;
}

// Exactly C_MaxGold is still allowed. The sum is made in 64 bits because of iVal.
bool Cplayer::IsOverMaxGold(int64_t iVal) const { return Gold() + iVal > C_MaxGold; }
bool Cplayer::AddBankGold(int iVal) { return Add(BankGold, iVal, C_MaxBankGold); }
bool Cplayer::DelBankGold(int iVal) { return Take(BankGold, iVal, C_MaxBankGold); }
bool Cplayer::AddSaleGold(int iVal) { return Add(SaleGold, iVal, C_MaxSaleGold); }
bool Cplayer::DelSaleGold(int iVal) { return Take(SaleGold, iVal, C_MaxSaleGold); }
// This purse is cut to its limits where the others refuse, so nothing is returned: taking 50 from
// 30 leaves 0.
void Cplayer::AddATMGold(int iVal) { ATMGold = Within(int64_t{ATMGold} + iVal, C_MaxATMGold); }
void Cplayer::DelATMGold(int iVal) { ATMGold = Within(int64_t{ATMGold} - iVal, C_MaxATMGold); }

void Cplayer::RevSpaceFlag(PacketReader& in) {
    constexpr int kIsOver = 72274, kLastsFor = 72273, kNotNow = 72298;
    enum {
        BankPaid = 1,
        BankOver,
        InnPaid,
        InnOver,
        Contract,
        ContractOver,
        ContractLeft,
        // The names stand for the byte in the message, so their order is fixed and a new one can't
        // be put in between. A number without a case, such as 8 or 9, does nothing.
        ContractRefused = 10
    };
    switch (const int what = in.Read<uint8_t>()) {
        case BankPaid:
        case BankOver:
            ExtraPayToGetBank = what == BankPaid;
            return;
        case InnPaid:
        case InnOver:
            ExtraPayToGetInn = what == InnPaid;
            return;
        case Contract: {
            // Read in a statement of its own, because the flags come before the hours in the
            // packet, and two reads among the arguments of one call would have no fixed order.
            const int flags = in.Read<uint8_t>();
            isUseRoomCompact = true;
            return SayInChat(ContractText(flags, in.Read<int32_t>()));
        }
        case ContractOver:
            isUseRoomCompact = false;
            return SayInChat(STR(kIsOver));
        case ContractLeft:
            isUseRoomCompact = true;
            return SayInChat(STR(kLastsFor) + "\n" + DaysAndHours(in.Read<int32_t>()));
        case ContractRefused:
            return SayInChat(STR(kNotNow));
    }
}
