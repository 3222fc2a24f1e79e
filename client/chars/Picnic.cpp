/*
 * Applies the server's messages about the picnic box to the places in the player's PicnicBoxSpace:
 * food is stored, cleared, or eaten piece by piece. Each handler starts with ReadPlace, which
 * takes the place from the message and finds its CThing, and ends by having the item pictures
 * redrawn if there was something to do. The fields have to be read in the order in which they were
 * sent.
 */
#include "client/chars/Picnic.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"

using gString::STR;

namespace {

constexpr int kPicnicBox = 34376;
constexpr int kPutInto = 1400067, kFeeds = 40110, kGainsHp = 40111, kGainsSp = 40112;

Ref<CThing> ReadPlace(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    // Read before the checks, so that the fields behind it stay in step. Places count from 1: with
    // a size of 11, places 1 to 10 are found, while 0 and 11 give null.
    const size_t place = in.Read<uint8_t>();
    return player && place >= 1 && place < player->PicnicBoxSpace.size() ? player->PicnicBoxSpace[place]
                                                                         : nullptr;
}

bool IsFood(const COneItemData& item) {
    return item.ID != 0 && item.OpenUsed == 0 && (item.Kind == 23 || item.Kind == 24 || item.Kind == 32);
}

}  // namespace

void Picnic::RevSaveToPicnicBox(PacketReader& in) {
    const auto place = ReadPlace(in);
    const auto& items = *DataMgrs::ItemData;
    const COneItemData& item = items.GetOneItem(in.Read<uint16_t>());
    const auto count = in.Read<uint8_t>();
    // All three fields are read by now, and nothing has been changed if the place or the item is
    // refused.
    if (!place || !IsFood(item)) return;
    place->SetID(item.ID);
    // The count is the new total of the place, not an addition to it.
    place->SetQuant(count);
    UIHandle::DoUpdateThingsItemImage();
    // The last byte decides whether the player is told; with 0 the box changes silently.
    if (in.Read<uint8_t>() == 0) return;
    Tell(std::to_string(count) + STR(Texts::kPieces) + items.GetName(item.ID) + STR(kPutInto) +
         items.GetName(kPicnicBox));
    Coins();
}

void Picnic::RevClearFood(PacketReader& in) {
    if (const auto place = ReadPlace(in)) place->Clear();
    UIHandle::DoUpdateThingsItemImage();
}

void Picnic::RevEatFood(PacketReader& in) {
    const auto place = ReadPlace(in);
    if (!place) return;
    // A place was found, so there is a player: ReadPlace gives null without one.
    const Cplayer& player = *QZ::InGamePlayer();
    const bool forPet = in.Read<uint8_t>() != 0;
    if (player.War_Style() == E_WarType::War_None && (!forPet || player.m_cGoFightNpc)) {
        std::string who = player.Name.Shown();
        if (forPet) who += STR(kFeeds) + player.m_cGoFightNpc->Name.Shown();
        // Both gains are read in this order, and a gain of 0 is read but not told: 50 and 0 give a
        // single line.
        for (const int text : {kGainsHp, kGainsSp})
            if (const auto gain = in.Read<uint16_t>()) Tell(who + STR(text) + std::to_string(gain));
    }
    // Eating takes one piece even when nothing was told above. A quantity of 1 becomes 0, and 0
    // stays 0 instead of going negative.
    place->SetQuant(std::max(place->Quant() - 1, 0));
    UIHandle::DoUpdateThingsItemImage();
}
