/*
 * Builds the packets of the login screen and gives them to CConnect under a pair of numbers. Texts
 * are converted by Plain, which counts on a conversion that works, so an account or password has
 * to pass CanBeSent before it gets to LogIn, CreateAccount or CreateRole.
 */
#include "client/login/LoginRequests.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CBaseConnect.h"
#include "client/base/net/CConnect.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/Random.h"
#include "client/base/types/gConst.h"
#include "client/base/ui/Tell.h"
#include "client/chars/CBasePlayer.h"
#include "client/login/RAutoLoginInfo.h"

namespace {

// Who asks for an account says which client it is: by its version and the size of its item table, masked
// anew each time.
PacketWriter GetItemDataSizePacket() {
    // After the version come the number of digits, the key and then each digit XORed with the key.
    // A size of 1234 under key 7 gives 4, 7 and the bytes 54, 53, 52, 51. Without an item table
    // the size is the one digit 0.
    const std::string digits = std::to_string(DataMgrs::ItemData ? DataMgrs::ItemData->BytesSize() : 0);
    const int key = RandomInt(0, 254);
    PacketWriter out;
    out.Write<uint16_t>(gConst::C_Version).Write<uint8_t>(digits.size(), key);
    for (const char digit : digits) out.Write<uint8_t>(digit ^ key);
    return out;
}

PacketText Plain(const std::string& text) { return GTransWordsFunc::ToPlainBytes(text).value(); }

}  // namespace

bool LoginRequests::CanBeSent(const std::string& text) {
    constexpr int kCannotBeSent = 1800090;
    const auto plain = GTransWordsFunc::ToPlainBytes(text);
    // The limit is on converted bytes, not on characters: 255 is the largest length that one byte
    // can tell.
    if (plain && plain->bytes.size() <= UINT8_MAX) return true;
    Tell(kCannotBeSent);
    return false;
}

void LoginRequests::LogIn(const std::string& account, const std::string& password) {
    Manager<CConnect>()->SedMessage(
        63, 1, GetItemDataSizePacket().WriteText(Plain(account)).WriteText(Plain(password)));
}

void LoginRequests::CreateAccount(const std::string& account) {
    Manager<CConnect>()->SedMessage(63, 4, GetItemDataSizePacket().WriteText(Plain(account)));
}

void LoginRequests::AskForAccount() { Manager<CConnect>()->SedMessage(35, 5, GetItemDataSizePacket()); }

void LoginRequests::ChooseCharacter(E_SelectLR side) {
    Manager<CConnect>()->SedMessage(63, 2, CBaseConnect::ByteToChar(static_cast<int>(side)));
}

void LoginRequests::LeaveCharacters() { Manager<CConnect>()->SedMessage(63, 0); }

void LoginRequests::CheckName(const PacketText& name) { Manager<CConnect>()->SedMessage(9, 2, name); }

void LoginRequests::CancelCreation() { Manager<CConnect>()->SedMessage(63, 3); }

void LoginRequests::CreateRole(const CBasePlayer& role, uint8_t birthplace,
                               const std::array<uint8_t, 5>& points, const NewPasswords* passwords) {
    PacketWriter out;
    out.Write<uint8_t>(role.Sex, birthplace, role.HeadStyle, role.BodyStyle);
    out.Write<int32_t>(role.Patt1, role.Patt2).Write<uint8_t>(role.Element);
    // Label n stands at index n - 1, so points {a, b, c, d, e} go out as a, e, d, c, b.
    for (const size_t label : {1, 5, 4, 3, 2}) out.Write<uint8_t>(points.at(label - 1));
    if (passwords) out.WriteText(Plain(passwords->first)).WriteText(Plain(passwords->second));
    Manager<CConnect>()->SedMessage(9, 1, out);
}
