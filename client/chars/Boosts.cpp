/*
 * Decodes server messages about temporary boosts and about bottles that store life or spirit. What
 * is read goes into flags and rates of the current player; remaining times mostly go to
 * PowerUpList, and beginnings, ends and refusals to Tell. A reader moves on with each read, so the
 * fields must be read in the order of the message, even where a value isn't used afterwards.
 */
#include "client/chars/Boosts.h"

#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/base/rules/RoleTables.h"
#include "client/base/types/Bits.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/Times.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/hud/PowerUpList.h"
#include "client/items/CThing.h"

using gString::STR;

namespace {

constexpr int kHours = 72264, kMinutes = 72263;

std::string HoursAndMinutes(int minutes) { return g_Func::HoursAndMinutes(minutes, kHours, kMinutes); }

// Short messages give the minutes in a single byte.
int ReadMinutes(PacketReader& in) { return in.Left() > 2 ? in.Read<int32_t>() : in.Read<uint8_t>(); }

}  // namespace

void Boosts::UpdateExpDBUse(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    constexpr uint8_t kTwice = 20;  // in tenths, as potions have it
    constexpr int kOver = 1100011, kIsOver = 1100012, kTimeLeft = 1100013;
    player->isExpDBUse = in.Read<uint8_t>();
    // Any state but 1 clears the rate, even one that RevExpPotionData has set, since both
    // functions share these two fields.
    player->GetExpPotionMul = player->isExpDBUse == 1 ? kTwice : 0;
    // The message may end after the state; then the flags change without a word to the player.
    if (in.AtEnd()) return;
    const int minutes = ReadMinutes(in);
    if (player->isExpDBUse == 2 && minutes == 1) Tell(kOver);
    if (player->isExpDBUse != 1) return;
    if (minutes == 0)
        Tell(kIsOver);
    else
        PowerUpList::Tell(E_PowerType::PuSa, STR(kTimeLeft) + HoursAndMinutes(minutes));
}

void Boosts::RevLuckyGrassData(PacketReader& in) {
    constexpr int kWithered = 1200019, kNoGrass = 1200020, kTimeLeft = 1200021;
    enum { Ended, Begun, JustEnded, NoneLeft, TimeLeft };
    const auto player = QZ::InGamePlayer();
    const auto what = in.Read<uint8_t>();
    // This relies on the order of the enum: the first three kinds change the flag, while NoneLeft
    // and TimeLeft leave it alone.
    if (what <= JustEnded) player->isUseLuckyGrass = what == Begun;
    // Minutes are read for these two kinds only.
    if (what == Begun || what == TimeLeft)
        PowerUpList::Tell(E_PowerType::LuckyGrass, STR(kTimeLeft) + HoursAndMinutes(in.Read<int32_t>()));
    else if (what == JustEnded || what == NoneLeft)
        Tell(STR(what == JustEnded ? kWithered : kNoGrass) + HoursAndMinutes(0));
}

void Boosts::UpdateSIUse(PacketReader& in) {
    constexpr int kNearlyOver = 1100020, kOver = 1100025, kTimeLeft = 1100021;
    const auto player = QZ::InGamePlayer();
    player->isSIUse = in.Read<uint8_t>();
    if (in.AtEnd()) return;
    const int minutes = ReadMinutes(in);
    // State 2 with minutes left warns that the end is near; with 0 minutes it tells that it has
    // come.
    if (player->isSIUse == 2) Tell(minutes ? kNearlyOver : kOver);
    if (player->isSIUse == 1)
        PowerUpList::Tell(E_PowerType::Spring, STR(kTimeLeft) + std::to_string(minutes) + STR(kMinutes));
}

void Boosts::RevExpPotionData(PacketReader& in) {
    constexpr int kNotNow = 1200055, kTimesAndTimeLeft = 1200054, kOver = 1200056;
    enum { Begun = 1, Refused, TimeLeft, Ended };
    const auto player = QZ::InGamePlayer();
    const auto what = in.Read<uint8_t>();
    // Read before the kind is tested, because a refusal uses it as well: there 2 brings the
    // message, elsewhere it is the new value of isExpDBUse.
    const auto state = in.Read<uint8_t>();
    if (what == Refused) {
        if (state == 2) Tell(kNotNow);
        return;
    }
    if (what < Begun || what > Ended) return;
    // In TimeLeft the four bytes of the minutes stand before the byte of the rate, so they must be
    // taken first. For Ended neither is read.
    const int minutes = what == TimeLeft ? in.Read<int32_t>() : 0;
    player->isExpDBUse = state;
    player->GetExpPotionMul = what == Ended ? 0 : in.Read<uint8_t>();  // in tenths
    // A rate of 15 is shown as 1.5 and one of 20 as 2.
    if (what == TimeLeft)
        PowerUpList::Tell(E_PowerType::ExpUp, Format("{0:0.#}", player->GetExpPotionMul / 10.0) +
                                                  STR(kTimesAndTimeLeft) + HoursAndMinutes(minutes));
    if (what == Ended) Tell(kOver);
}

namespace {

// Digits 3 to 7 of AttrAddPlusKind tell which bonus attack,
// defence, magic attack, magic defence and speed have.
constexpr int kFirstDigit = 3, kLastDigit = 7, kLastBonus = 5;
int BonusAt(int kinds, int digit) { return g_Func::AnalyseBit(kinds, 4, digit); }
// The names lie in a row: digit 3 takes text 73070, digit 7 text 73074.
std::string AttributeAt(int digit) { return STR(73070 + digit - kFirstDigit); }

std::string DaysHoursMinutes(int minutes, const std::string& beforeMinutes = {}) {
    constexpr int kDays = 72194, kWholeHours = 72196;
    // 1565 minutes are split into 1 day, 2 hours and 5 minutes; the hours are what is left after
    // whole days.
    const std::string large = g_Func::SpanText({{minutes / 1440, kDays}, {minutes / 60 % 24, kWholeHours}});
    const std::string small = g_Func::SpanText({{minutes % 60, kMinutes}});
    // The joining word appears only between two parts that both have text, so a span of mere
    // minutes doesn't begin with it.
    return large + (large.empty() || small.empty() ? "" : beforeMinutes) + small;
}

void TellBonusTimes(PacketReader& in, int kinds) {
    std::string all;
    for (int digit = kFirstDigit; digit <= kLastDigit; ++digit) {
        // The time is read before anything is skipped, as the message has a place for each of the
        // five digits. Skipping first would shift all later times to the wrong attribute.
        const int minutes = in.Read<uint16_t>(), bonus = BonusAt(kinds, digit);
        // The upper limit also keeps the index into AttrAddPlusAry within the known bonuses.
        if (minutes == 0 || bonus < 1 || bonus > kLastBonus) continue;
        const std::string line = Format("{0}+{1}: {2}", AttributeAt(digit),
                                        gRoleConst::AttrAddPlusAry[digit][bonus], DaysHoursMinutes(minutes));
        // When the list was asked for, each line goes to its own entry, digit 3 to type 1 and
        // digit 7 to type 5. Otherwise the lines are gathered into a single message.
        if (PowerUpList::IsAsked())
            PowerUpList::Tell(static_cast<E_PowerType>(digit - kFirstDigit + 1), line);
        else
            all += "\n" + line;
    }
    if (!all.empty()) Tell(all);
}

}  // namespace

void Boosts::RevAttrAddPlusResult(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const auto what = in.Read<uint8_t>();
    // The times come without the bonuses they belong to. They are matched with the AttrAddPlusKind
    // that the player already has, which kind 2 renews.
    if (what == 1) {
        TellBonusTimes(in, player->AttrAddPlusKind);
    } else if (what == 2) {
        constexpr int kEnded = 73079;
        // The old value is kept for comparison: a digit that had a bonus and now has none is told
        // as ended. One that merely changes to another bonus isn't.
        const int before = player->AttrAddPlusKind;
        player->AttrAddPlusKind = in.Read<int32_t>();
        for (int digit = kFirstDigit; digit <= kLastDigit; ++digit)
            if (BonusAt(before, digit) && !BonusAt(player->AttrAddPlusKind, digit))
                Tell(AttributeAt(digit) + " " + STR(kEnded));
        if (in.Read<uint8_t>() == 1) Coins();
    }
}

void Boosts::RevReserveExpData(PacketReader& in) {
    constexpr int kTimeLeft = 1200600, kOver = 1200601, kNotNow = 1200602;
    enum { TimeLeft = 1, Begun, Ended, Refused };
    const auto player = QZ::InGamePlayer();
    const auto what = in.Read<uint8_t>();
    // TimeLeft and Begun turn the flag on and Ended turns it off; a refusal leaves it as it was.
    if (what >= TimeLeft && what <= Ended) player->isReserveExp = what != Ended;
    if (what == TimeLeft)
        PowerUpList::Tell(E_PowerType::ReserveExp, STR(kTimeLeft) + HoursAndMinutes(in.Read<uint16_t>()));
    if (what == Ended) Tell(kOver);
    if (what == Refused) Tell(kNotNow);
}

void Boosts::RevWoodManExpTime(PacketReader& in) {
    constexpr int kWoodMans = 1400358, kTimesAndTimeLeft = 1500056;
    const auto player = QZ::InGamePlayer();
    player->m_iWoodManExpSecTime = in.Read<int32_t>();
    const bool show = in.Read<bool>();
    player->m_byWoodManExpDoubleRate = in.Read<uint8_t>();
    // Rounds seconds up to minutes, with 1 as the least: 60 give 1, 61 give 2, and 0 still gives
    // 1.
    const int minutes = (std::max(player->m_iWoodManExpSecTime, 1) - 1) / 60 + 1;
    // The three texts are joined first and then serve as one pattern, into which the rate is put.
    const std::string text =
        Format(STR(kWoodMans) + STR(kTimesAndTimeLeft) + g_Func::GetTrainRemainTimeMsg(minutes),
               player->m_byWoodManExpDoubleRate);
    if (PowerUpList::IsAsked()) PowerUpList::Tell(E_PowerType::WoodManExp, text);
    if (show) Tell(text);
}

void Boosts::RevMercenaryMsg(PacketReader& in) {
    constexpr int kMercenary = 72192, kAnd = 72197;
    const auto player = QZ::InGamePlayer();
    const int minutes = in.Read<uint16_t>();
    // There is no state in this message; 0 minutes alone means that it isn't in force.
    player->isMercenary = minutes > 0;
    if (minutes > 0)
        PowerUpList::Tell(E_PowerType::Mercenary,
                          STR(kMercenary) + " " + DaysHoursMinutes(minutes, STR(kAnd)));
}

void Boosts::RevUseMagicBottle(PacketReader& in) {
    enum { Fill = 1, Keep, Set };
    const auto player = QZ::InGamePlayer();
    const auto what = in.Read<uint8_t>();
    const size_t which = in.Read<uint8_t>();  // a place of the bag; or 1 and 3 life, 2 and 4 spirit
    const int value = in.Read<int32_t>();
    if (what == Keep && which >= 1 && which <= 4) {
        // Maps 1 and 3 to place 1 for life, and 2 and 4 to place 2 for spirit.
        player->EMagicBottleSaveNum[2 - which % 2] = value;
        if (which <= 2) Coins();
    } else if ((what == Fill || what == Set) && which >= 1 && which < player->Thing.size()) {
        int32_t& content = player->Thing[which]->Durable;
        // Fill adds to the content and Set replaces it. The sum is made in 64 bits, so it can't
        // overflow before Limit narrows it.
        content = what == Set ? value : Limit<int32_t>(int64_t{content} + value);
        if (what == Fill) Coins();
    }
    // Fill and Keep count as the answer to eating even when the place was out of range and nothing
    // was stored.
    if (what == Fill || what == Keep) CAutoPlayManager::EatAnswered();
}
