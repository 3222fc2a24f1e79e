/*
 * Keeps, for each card id, the list that the server sent, in a map that is emptied at logout. A
 * lookup gives a pointer into that map, or null for card 0 or a card without a list.
 */
#include "client/craftforms/services/CExchangeCardManager.h"

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/ui/Tell.h"

const CExchangeCardManager::CExchangeCardInfo* CExchangeCardManager::GetExchangeCardInfo(
    uint16_t wCardID) const {
    const auto found = ExchangeCardInfoList.find(wCardID);
    return wCardID && found != ExchangeCardInfoList.end() ? &found->second : nullptr;
}

void CExchangeCardManager::RevExchangeCardInfo(PacketReader& in) {
    for (int cards = in.Read<uint16_t>(); cards > 0 && !in.AtEnd(); --cards) {
        // A list that comes again replaces the old one, and an empty one still counts as known.
        CExchangeCardInfo& list = ExchangeCardInfoList[in.Read<uint16_t>()] = {};
        in.Skip(1);  // the version of the list
        // An entry takes three bytes, two for the item and one for the quantity, so a cut-off
        // packet ends the list early.
        for (int entries = in.Read<uint8_t>(); entries > 0 && in.Left() >= 3; --entries)
            list.push_back({in.Read<uint16_t>(), in.Read<uint8_t>()});
    }
}

void CExchangeCardManager::RevMsg(PacketReader& in) {
    using gString::STR;
    constexpr int kYouUsed = 73136, kInAll = 73137, kPieces = 73138, kAndGot = 73139;
    const std::string card = DataMgrs::ItemData->GetName(in.Read<uint16_t>());
    const int cards = in.Read<uint8_t>();
    const std::string item = DataMgrs::ItemData->GetName(in.Read<uint16_t>());
    const int pieces = cards * in.Read<uint8_t>();
    Tell(STR(kYouUsed) + card + STR(kInAll) + std::to_string(cards) + STR(kPieces) + STR(kAndGot) + item +
         std::to_string(pieces) + STR(kPieces));
}
