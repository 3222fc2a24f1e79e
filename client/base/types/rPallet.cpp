/*
 * Packs the colours of three parts into one number of nine digits and unpacks them again. Both
 * directions walk the same table of groups, so its order decides which digits belong to which
 * part.
 */
#include "client/base/types/rPallet.h"

#include "client/base/types/Numbers.h"
#include "client/base/types/gRoleConst.h"
#include "engine/core/Log.h"

namespace {

using namespace gRoleConst;

struct Member {
    rPallet::Part part;
    int slot = rPallet::kAllParts;  // whose items colour it
};
// A part without a slot changes only when the call names no slot either.
constexpr Member kGroups[5][3] = {
    {{rPallet::Hat, Equip_Head}, {rPallet::Hair}, {rPallet::Skin}},
    {{rPallet::Clothes}, {rPallet::Orna1, Equip_Body}, {rPallet::Orna2, Equip_Body}},
    {{rPallet::Orna3, Equip_Body}, {rPallet::Orna4, Equip_Boot}, {rPallet::Shoe, Equip_Boot}},
    {{rPallet::WeaponBase, Equip_Hand}, {rPallet::WeaponOrna1, Equip_Hand}, {rPallet::HandRing, Equip_Wrist}},
    {{rPallet::Clothes}, {rPallet::Eye}, {rPallet::Shoe2, Equip_Boot}},
};

}  // namespace

std::string rPallet::Text(Part part) const {
    std::string text;
    for (const int digit : Colors.at(part)) text += std::to_string(digit);
    return text;
}

void rPallet::SeparatePatt(int code, int group, int slot) {
    if (code < 0) return Log::Error("rPallet", "{} is no colour code", code);
    if (group < 1 || group > 5) return;
    int unit = 100'000'000;
    for (const Member& member : kGroups[group - 1])
        for (int channel = 0; channel < 3; ++channel, unit /= 10) {
            // The first digit takes what is too much: the part is then drawn without a colour.
            const int digit = unit == 100'000'000 ? code / unit : code / unit % 10;
            // Digits of parts that are passed over are still counted. With code 111222333, group 3
            // and Equip_Boot, Orna3 stays as it is, Orna4 gets 222 and Shoe 333.
            if (slot == kAllParts || slot == member.slot)
                Colors[member.part][channel] = static_cast<uint8_t>(digit);
        }
}

int rPallet::CombinePattToInt(int group) const {
    if (group < 1 || group > 5) return 0;
    int64_t code = 0;
    for (const Member& member : kGroups[group - 1])
        for (const uint8_t digit : Colors[member.part]) code = code * 10 + digit;
    // Digits may be greater than 9, so the sum is built in 64 bits before it is made an int.
    return Limit<int>(code);
}
