#include "client/chars/Boosts.h"

#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/Bits.h"
#include "client/base/types/Times.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/hud/PowerUpList.h"

using gString::STR;

namespace {

constexpr int kHours = 72264, kMinutes = 72263;

std::string HoursAndMinutes(int minutes) {
    const std::string rest = std::to_string(minutes % 60) + STR(kMinutes);
    return minutes < 60 ? rest : std::to_string(minutes / 60) + STR(kHours) + rest;
}

// Short messages give the minutes in a single byte.
int ReadMinutes(PacketReader& in) { return in.Left() > 2 ? in.Read<int32_t>() : in.Read<uint8_t>(); }

}  // namespace

void Boosts::UpdateExpDBUse(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    player->isExpDBUse = in.Read<uint8_t>();
    if (in.AtEnd()) return;
    const int minutes = ReadMinutes(in);
    if (player->isExpDBUse == 2 && minutes == 1) Tell(1100011);
    if (player->isExpDBUse != 1) return;
    if (minutes == 0)
        Tell(1100012);
    else
        PowerUpList::Tell(E_PowerType::PuSa, STR(1100013) + HoursAndMinutes(minutes));
}

void Boosts::RevLuckyGrassData(PacketReader& in) {
    enum { Ended, Begun, JustEnded, NoneLeft, TimeLeft };
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    const auto what = in.Read<uint8_t>();
    if (what <= JustEnded) player->isUseLuckyGrass = what == Begun;
    if (what == Begun || what == TimeLeft)
        PowerUpList::Tell(E_PowerType::LuckyGrass, STR(1200021) + HoursAndMinutes(in.Read<int32_t>()));
    else if (what == JustEnded || what == NoneLeft)
        Tell(STR(what == JustEnded ? 1200019 : 1200020) + HoursAndMinutes(0));
}

void Boosts::UpdateSIUse(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    player->isSIUse = in.Read<uint8_t>();
    if (in.AtEnd()) return;
    const int minutes = ReadMinutes(in);
    if (player->isSIUse == 2) Tell(minutes ? 1100020 : 1100025);
    if (player->isSIUse == 1)
        PowerUpList::Tell(E_PowerType::Spring, STR(1100021) + std::to_string(minutes) + STR(kMinutes));
}

void Boosts::RevExpPotionData(PacketReader& in) {
    enum { Begun = 1, Refused, TimeLeft, Ended };
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    const auto what = in.Read<uint8_t>();
    const auto state = in.Read<uint8_t>();
    if (what == Refused) {
        if (state == 2) Tell(1200055);
        return;
    }
    if (what < Begun || what > Ended) return;
    const int minutes = what == TimeLeft ? in.Read<int32_t>() : 0;
    player->isExpDBUse = state;
    player->GetExpPotionMul = what == Ended ? 0 : in.Read<uint8_t>();  // in tenths
    if (what == TimeLeft)
        PowerUpList::Tell(E_PowerType::ExpUp, Format("{0:0.#}", player->GetExpPotionMul / 10.0) +
                                                  STR(1200054) + HoursAndMinutes(minutes));
    if (what == Ended) Tell(1200056);
}

namespace {

// Attack, defence, magic attack, magic defence and speed: digits 3 to 7 of AttrAddPlusKind tell which of
// these bonuses each has.
constexpr struct {
    E_PowerType type;
    int name;
    std::array<int, 5> bonuses;
} kAttributes[] = {
    {E_PowerType::AtkUp, 73070, {300, 150}},      {E_PowerType::DefUp, 73071, {300, 150}},
    {E_PowerType::MAtkUp, 73072, {300, 150}},     {E_PowerType::MDefUp, 73073, {300, 150}},
    {E_PowerType::SpdUp, 73074, {300, 200, 100}},
};
int DigitOf(int kinds, size_t attribute) {
    return g_Func::AnalyseBit(kinds, 4, static_cast<int>(attribute) + 3);
}

}  // namespace

void Boosts::RevAttrAddPlusResult(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    const auto what = in.Read<uint8_t>();
    if (what == 1) {
        for (size_t i = 0; i < std::size(kAttributes); ++i) {
            const auto& [type, name, bonuses] = kAttributes[i];
            const int minutes = in.Read<uint16_t>(), digit = DigitOf(player->AttrAddPlusKind, i);
            if (minutes == 0 || digit < 1 || digit > static_cast<int>(bonuses.size())) continue;
            PowerUpList::Tell(type, Format("{0}+{1}: {2}", STR(name), bonuses[digit - 1],
                                           g_Func::GetTrainRemainTimeMsg(minutes)));
        }
    } else if (what == 2) {
        constexpr int kEnded = 73079;
        const int before = player->AttrAddPlusKind;
        player->AttrAddPlusKind = in.Read<int32_t>();
        for (size_t i = 0; i < std::size(kAttributes); ++i)
            if (DigitOf(before, i) && !DigitOf(player->AttrAddPlusKind, i))
                Tell(STR(kAttributes[i].name) + " " + STR(kEnded));
        if (in.Read<uint8_t>() == 1) QZ::PlaySEB(gGameSysConst::C_GetItemSoundName);
    }
}

void Boosts::RevReserveExpData(PacketReader& in) {
    enum { TimeLeft = 1, Begun, Ended, Refused };
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    const auto what = in.Read<uint8_t>();
    if (what >= TimeLeft && what <= Ended) player->isReserveExp = what != Ended;
    if (what == TimeLeft)
        PowerUpList::Tell(E_PowerType::ReserveExp, STR(1200600) + HoursAndMinutes(in.Read<uint16_t>()));
    if (what == Ended) Tell(1200601);
    if (what == Refused) Tell(1200602);
}

void Boosts::RevWoodManExpTime(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    player->m_iWoodManExpSecTime = in.Read<int32_t>();
    const bool show = in.Read<bool>();
    player->m_byWoodManExpDoubleRate = in.Read<uint8_t>();
    const int minutes = std::max((player->m_iWoodManExpSecTime + 59) / 60, 1);
    const std::string text = Format(STR(1400358) + STR(1500056) + g_Func::GetTrainRemainTimeMsg(minutes),
                                    player->m_byWoodManExpDoubleRate);
    if (show || PowerUpList::IsAsked()) PowerUpList::Tell(E_PowerType::WoodManExp, text);
}
