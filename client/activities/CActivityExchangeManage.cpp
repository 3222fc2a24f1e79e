/*
 * Keeps the exchange offers of an activity and the counters of how often the player has used them,
 * and asks the server for an exchange. A new list or a new set of counters replaces the old one as
 * a whole and raises m_changes, by which a reader notices that its copy is stale. An offer is sent
 * only if it equals one in the present list in every field, so a choice made from an older list is
 * refused. SendExchangeItem doesn't look at the player's limit; its caller has to ask
 * GetExchangeLimit.
 */
#include "client/activities/CActivityExchangeManage.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThingManage.h"

namespace {

using Offer = CActivityExchangeManage::Offer;

// The size of one record as it is read below: 4 + 2 + 1, two needs of 3 each, 4 for the gold and
// four single bytes.
constexpr size_t kOfferBytes = 21;
constexpr int kIsOver = 1700070, kTooLittleGold = 90057;
constexpr int kLacksItem[] = {1700071, 80101};

// The server may send furniture home, and says itself when it has no room.
bool HasRoomFor(const Offer& offer) {
    const bool isFurniture = DataMgrs::ItemData->IsCanPutInHome(offer.Id) == 0;
    // For furniture it is enough to have the item already or to have room for a single one,
    // whatever the quantity.
    return (isFurniture && CThingManage::FindIDX(offer.Id)) ||
           CThingManage::HasRoomFor(offer.Id, isFurniture ? 1 : offer.Quant);
}

bool LacksItem(const Cplayer& me, const Offer::Need& need) {
    // A need whose quantity is 0 still asks for one piece.
    return need.item && me.GetItemQuant(need.item) < std::max<int>(need.quantity, 1);
}

}  // namespace

bool CActivityExchangeManage::GetExchangeLimit(const Offer& offer) const {
    // The limit counts as reached when the counter equals it: 3 of 3 is full.
    return offer.SaveID && m_ExchangeLimit[offer.SaveID] >= offer.PlayerLimitNum;
}

bool CActivityExchangeManage::SendExchangeItem(const Offer& offer) {
    const auto me = QZ::InGamePlayer();
    if (!me || !offer.Id) return false;

    // All the conditions are worked out before Refuse runs, so no row may rely on an earlier one.
    // Gold is asked for only if one of the two needs is empty.
    if (Refuse({{!std::ranges::count(m_offers, offer), kIsOver},
                {!HasRoomFor(offer), Texts::kBagIsFull},
                {LacksItem(*me, offer.NeedItems[0]), kLacksItem[0]},
                {offer.PlaceOfGold() >= 0 && me->Gold() < offer.NeedGameCoin, kTooLittleGold},
                {LacksItem(*me, offer.NeedItems[1]), kLacksItem[1]}}))
        return false;
    m_exchange.SendOnce(75, 200, PacketWriter().Write<uint16_t>(offer.SIdx));
    return true;
}

void CActivityExchangeManage::RevItemExchangeShop(PacketReader& in) {
    m_offers.clear();
    ++m_changes;
    // The loop ends at the announced count or when less than a whole record is left, so a short
    // message gives fewer offers and no half-read one.
    for (int left = in.Read<int32_t>(); left > 0 && in.Left() >= kOfferBytes; --left) {
        Offer offer;
        offer.SIdx = static_cast<uint16_t>(in.Read<uint32_t>());
        offer.Id = in.Read<uint16_t>();
        offer.Quant = in.Read<uint8_t>();
        for (Offer::Need& need : offer.NeedItems) need = {in.Read<uint16_t>(), in.Read<uint8_t>()};
        offer.NeedGameCoin = in.Read<int32_t>();
        offer.LogKind = in.Read<uint8_t>();
        in.Skip(1);  // a limit for all players together, which only the server can judge
        offer.PlayerLimitNum = in.Read<uint8_t>();
        offer.SaveID = in.Read<uint8_t>();
        // A number that comes twice keeps its later offer, at the end of the list.
        std::erase_if(m_offers, [&](const Offer& earlier) { return earlier.SIdx == offer.SIdx; });
        m_offers.push_back(offer);
    }
}

void CActivityExchangeManage::RevExchangeLimit(PacketReader& in) {
    m_ExchangeLimit = {};
    ++m_changes;
    const int count = in.Read<uint8_t>();
    // Counter 0 stays unused, since a SaveID of 0 means no limit. The loop needs an int: with a
    // count of 255 a single byte would wrap round and not end.
    for (int counter = 1; counter <= count; ++counter) m_ExchangeLimit[counter] = in.Read<uint8_t>();
}
