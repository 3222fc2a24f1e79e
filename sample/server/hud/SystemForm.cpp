// What the settings ask for: switches, gift codes, and the end of an account.
#include "engine/core/Text.h"
#include "sample/server/GameServer.h"
#include "sample/server/Switches.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"

namespace {

constexpr uint8_t kOn = 1, kOff = 2;

template <bool Switches::* Which>
void Switch(Visitor& visitor, PacketReader& in) {
    visitor.character->State<Switches>().*Which = in.Read<uint8_t>() == kOn;
}

void SendSwitches(Visitor& visitor) {
    const auto& [challenges, joiningFights, trade, teams] = visitor.character->State<Switches>();
    PacketWriter out;
    for (const bool on : {challenges, joiningFights, trade, teams}) out.Write<uint8_t>(on ? kOn : kOff);
    visitor.Send(33, 2, out);
}

// The one code of this world brings what changes a character, once to each account.
void RedeemGift(Visitor& visitor, PacketReader& in) {
    enum : uint8_t { kGiven = 1, kUnknown, kUsed, kNotNow, kEmptyTheField = 9 };
    // A hair dye, a new name, a new look, a VIP badge.
    static const std::vector<std::pair<uint16_t, int>> kGifts{{34031, 1}, {35140, 1}, {34648, 1}, {35144, 1}};
    struct Redeemed {
        bool once = false;
    };
    const auto answer = [&](uint8_t result) { visitor.Send(35, 5, CBaseConnect::ByteToChar(result)); };
    bool& redeemed = visitor.account->State<Redeemed>().once;
    if (Lower(in.ReadRest().bytes) != "welcome") return answer(kUnknown);
    if (redeemed) return answer(kUsed);
    if (!HasRoomFor(visitor, kGifts)) return answer(kNotNow);
    for (const auto& [item, quantity] : kGifts) Give(visitor, item, quantity, Giving::Silent);
    redeemed = true;
    answer(kGiven);
    answer(kEmptyTheField);
}

void DeleteAccount(Visitor& visitor, PacketReader& in) {
    constexpr int kWrongPassword = 20690;
    if (!visitor.account->Accepts(in.ReadText().bytes)) return ShowText(visitor, kWrongPassword);
    visitor.account->digest.clear();  // one without a password ends when its player leaves
    visitor.SendAway(Notice::AccountDeleted);
}

const Answers kAnswers{
    {1, 4, RedeemGift},
    {33, 1, Switch<&Switches::challenges>},
    {33, 2, Switch<&Switches::joiningFights>},
    {33, 4, Switch<&Switches::trade>},
    {33, 5, Switch<&Switches::teams>},
    {35, 6, DeleteAccount},
};
const On kEnter{Hooks::EnterGame, SendSwitches, -20};

}  // namespace
