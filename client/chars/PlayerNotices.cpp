/*
 * Turns short messages from the server into chat lines, notices and small changes of the own
 * player. Most begin with a code byte that selects the text and also decides which fields follow,
 * so each branch must read exactly what belongs to its code. The music message works both ways: it
 * either brings what a house plays, or asks for the player's choice, which is then taken from the
 * settings and sent back.
 */
#include "client/chars/PlayerNotices.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/TextParts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Training.h"
#include "client/house/HouseMusic.h"
#include "client/hud/CUI_MaintainForm.h"
#include "engine/resource/Settings.h"

using gString::STR;

namespace {

// By their code, from 1; 0 tells nothing.
constexpr int kGiftTexts[] = {
    40361,   40362,   40384,   40385,   90343,   90344,   72011,   72012,   72013,   72014,   72015,
    72016,   72017,   72018,   72019,   72020,   72021,   72022,   72025,   72026,   1300051, 1300052,
    72027,   72028,   1400118, 1400119, 1300305, 1300306, 1300350, 1300351, 1300358, 1300357, 1300372,
    1300373, 1300374, 1300375, 1300376, 1300377, 1400004, 1400005, 1300404, 1300405, 79109,   79110,
    1400195, 1400196, 1400197, 1400198, 1400199, 1400200, 1400217, 73128,   73129,   1400263, 1400264,
    1200168, 1200169, 1400267, 1400268, 1400269, 1400270, 1400271, 1400272, 1400273, 1400274, 1400275,
    80761,   80762,   0,       0,       1400423, 1400424, 1400425};
// The position is the code, so an entry left out would give every later code a wrong text. Code 1
// uses entry 0 (40361) and code 73 the last one (1400425); the zeros keep the places of codes 69
// and 70.
static_assert(std::size(kGiftTexts) == 73);

std::string ReadItemName(PacketReader& in) { return DataMgrs::ItemData->GetName(in.Read<uint16_t>()); }

}  // namespace

// A code without a case is ignored.
void PlayerNotices::RevMsg(PacketReader& in) {
    constexpr int kNotNow = 1400082, kGrandPrize = 1400138, kSpecialGift = 1400139, kTimes = 1400351,
                  kUsed = 1400700, kIsUsedUp = 1400701, kNoEffect = 1400702;
    if (!QZ::InGamePlayer()) return;
    switch (const auto what = in.Read<uint8_t>()) {
        case 5:
            return Tell(kNotNow);
        case 6:
        case 7:
            // This number isn't used, but it has to be read to get to the name behind it.
            in.Read<int32_t>();
            return Tell(what == 6 ? kGrandPrize : kSpecialGift, ReadName(in).Shown());
        case 8:
        case 11:
            // The item comes first and its count after it; without a name for the item nothing is
            // told.
            if (const std::string item = ReadItemName(in); !item.empty())
                Tell(item + STR(kTimes) + "+" + std::to_string(in.Read<uint8_t>()));
            return;
        case 9:
            if (const auto minutes = in.Read<uint16_t>()) Tell(Training::TimeLeftText(minutes));
            return;
        case 10:
            // The line carries breaks as a backslash followed by an n, which become real line
            // breaks here.
            return Form<CUI_MaintainForm>()->ShowNotice(ReplaceAll(ReadLine(in), "\\n", "\n"));
        case 12:
            return Tell(kUsed);
        case 13:
            return Tell(ReadItemName(in) + STR(kIsUsedUp));
        case 14:
            return Tell(kNoEffect);
    }
}

void PlayerNotices::RevCashGiftMsg(PacketReader& in) {
    constexpr size_t kForgingBegins = 97, kForgingEnds = 98;
    const size_t code = in.Read<uint8_t>();
    // Both codes lie beyond the 73 texts, so they set the flag and then leave at the next check
    // without a chat line.
    if (code == kForgingBegins || code == kForgingEnds)
        QZ::InGamePlayer()->IsBeatOnSale = code == kForgingBegins;
    // Code 0 must be caught before the index is formed, as code - 1 would wrap around for an
    // unsigned value.
    if (code < 1 || code > std::size(kGiftTexts) || !kGiftTexts[code - 1]) return;
    UIHandle::ChatMsgFormAdd(0, STR(kGiftTexts[code - 1]), 0);
}

void PlayerNotices::RevExpItemMsg(PacketReader& in) {
    constexpr int kGains = 72501;
    const auto player = QZ::InGamePlayer();
    if (!player->IsMe(in.Read<int32_t>())) return;
    const auto place = in.Read<uint8_t>();
    const auto pet = player->GetFollowNpc(place);
    // Place 0 may come without a pet, and then the player's own name is told. Another place needs
    // a pet with an ID of at least 1.
    if (place != 0 && (!pet || pet->ID < 1)) return;
    Tell((pet ? pet->Name : player->Name).Shown() + STR(kGains) + std::to_string(in.Read<int32_t>()));
}

void PlayerNotices::RevMusicCenterInfo(PacketReader& in) {
    constexpr int kOwnMusic = 10000;  // and none of the game's
    const auto player = QZ::InGamePlayer();
    if (in.Read<uint8_t>() == 1) {
        player->MusicCenterInfo = in.Read<int32_t>();
        const std::string name = in.ReadRest().bytes;
        // Numbers from 1 to 9999 are the game's own music, and it is played only if HouseMusic
        // offers that name.
        if (player->MusicCenterInfo > 0 && player->MusicCenterInfo < kOwnMusic && HouseMusic::IsOffered(name))
            QZ::PlayBGM(name);
        return;
    }
    // The key holds the character's id, as in "1234-Music", so each character has its own choice.
    const std::string key = std::to_string(player->ID()) + "-Music", chosen = Settings::GetString(key);
    // "BGM12" gives 12, and a name without that beginning gives 10000. "BGMx" gives no number, and
    // then no answer is sent, just as when nothing was ever chosen.
    const auto number = chosen.starts_with("BGM") ? ParseNumber<int>(chosen.substr(3)) : kOwnMusic;
    if (Settings::Has(key) && number)
        Manager<CConnect>()->SedMessage(
            62, 61, PacketWriter().Write<int32_t>(*number).WriteBytes(PacketText{chosen}));
}
