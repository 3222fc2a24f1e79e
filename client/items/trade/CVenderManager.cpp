/*
 * Keeps the offers of the player's own stall and a copy of the stall he looks at, and brings both
 * up to date from the server's messages. Own offers hold the bag things themselves, so their
 * quantities come from the bag; a looked-at stall is a plain list, filled by
 * RevLookOtherVenderInfo and reduced by RevMsg. m_iUserID says whose stall is looked at, 0 meaning
 * nobody's. Closing the form resets parts of this state, so it matters when a handler closes it.
 */
#include "client/items/trade/CVenderManager.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/trade/CUI_VenderForm.h"
#include "client/map/CMap.h"

using gString::STR;

namespace {

constexpr int kHasClosed = 80089, kSellsNothing = 1400711, kSold = 40087, kBought = 40376;
// What ReadArticle takes for one article: 38 bytes of values and 2 skipped. A field added there
// changes this number too.
constexpr size_t kArticleBytes = 40;

bool IsPlace(int place) { return place >= 1 && place <= CVenderManager::kPlaces; }

GivenName ReadTypedName(PacketReader& in) {
    return GivenName(GTransWordsFunc::Unicode_CharToStr(in.ReadText()));
}

StallArticle ReadArticle(PacketReader& in) {
    StallArticle article;
    ThingState& state = article.state;
    article.ItemIdx = in.Read<uint8_t>();
    article.ID = in.Read<uint16_t>();
    article.Quant = in.Read<uint8_t>();
    state.Damage = in.Read<uint8_t>();
    article.Price = in.Read<int32_t>();
    state.Element = in.Read<uint8_t>();
    state.ElementValue = in.Read<uint8_t>();
    state.MagicSparId = in.Read<uint16_t>();
    state.AvailTime = in.Read<double>();
    state.BeatLv = in.Read<uint8_t>();
    state.Differ = in.Read<uint8_t>();
    state.Modeling = in.Read<uint16_t>();
    article.SerialNo = in.Read<uint32_t>();
    in.Skip(2);
    state.Durable = in.Read<int32_t>();
    state.Firing = in.Read<uint16_t>();
    state.SaddleBeatLv = in.Read<uint8_t>();
    state.EnhanceLv = in.Read<uint16_t>();
    // The fields are read to the end even when the quantity is 0, so the reader stands at the next
    // article.
    return article.Quant ? article : StallArticle();
}

}  // namespace

StallArticle CVenderManager::GetShopItem(int iIdx) const {
    if (!IsPlace(iIdx)) return {};
    // The thing decides whether there is an offer: after Release the price stays stored but no
    // longer counts.
    const auto& [held, price] = ShopItemList[iIdx - 1];
    const auto thing = held.Thing();
    return thing ? StallArticle{held.Slot(), thing->ID(), thing->Quant(), price, 0, *thing} : StallArticle();
}

StallArticle CVenderManager::GetLookItem(int iIdx) const {
    return IsPlace(iIdx) ? LookItemList[iIdx - 1] : StallArticle();
}

int CVenderManager::PlaceOf(int bagSlot) const {
    for (int place = 1; bagSlot && place <= kPlaces; ++place)
        if (ShopItemList[place - 1].thing.Slot() == bagSlot) return place;
    return 0;
}

// With totals of 100, 200 and 50, leaving out place 2 gives 150. A 0 leaves out nothing, since
// places count from 1.
int64_t CVenderManager::GetTotalSellPrice(int notIncluded) const {
    int64_t sum = 0;
    for (int place = 1; place <= kPlaces; ++place)
        if (place != notIncluded) sum += GetShopItem(place).Total();
    return sum;
}

void CVenderManager::SetShopItem(int iIdx, int bagSlot, int iPrice) {
    const auto me = QZ::InGamePlayer();
    if (!me || me->KeepsStall() || iPrice <= 0 || !IsPlace(iIdx)) return;
    // The price changes only if the slot could be taken, so a failed attempt leaves the old one.
    if (COneShopItemInfo& place = ShopItemList[iIdx - 1]; place.thing.Take(bagSlot)) place.iPrice = iPrice;
}

void CVenderManager::ClearOne(int iIdx) {
    if (IsPlace(iIdx)) ShopItemList[iIdx - 1].thing.Release();
}

void CVenderManager::ClearShop() {
    for (COneShopItemInfo& place : ShopItemList) place.thing.Release();
}

void CVenderManager::StopLooking() {
    m_iUserID = 0;
    m_BossName = m_BossVenderName = {};
    LookItemList = {};
}

void CVenderManager::Clear() {
    TempStallName = {};
    ClearShop();
    StopLooking();
}

void CVenderManager::LookAt(int owner) {
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    CMap::StayHere();  // a door on the way would close it
    Form<CUI_VenderForm>()->Disappear();
    // The own stall is known and can be shown at once. Another's must be asked for first, and
    // RevLookOtherVenderInfo opens the form when the answer comes.
    if (owner != me->ID())
        return Manager<CConnect>()->SedMessage(23, 32, PacketWriter().Write<int32_t>(owner));
    Form<CUI_VenderForm>()->Appear();
}

// The server's list holds, whatever has become of the preparation meanwhile.
void CVenderManager::RevSetVender(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    TempStallName = ReadTypedName(in);
    const auto picture = in.Read<uint8_t>();
    ClearShop();
    for (COneShopItemInfo& place : ShopItemList) {
        // Slot and price are both read before an empty place is skipped, which keeps the next pair
        // in line.
        const auto slot = in.Read<uint8_t>();
        place.iPrice = in.Read<int32_t>();
        const auto thing = CThingManage::ThingAt(slot);
        if (!thing || !thing->ID()) continue;
        thing->SetVender(place.iPrice);
        place.thing.Hold(thing, slot);
    }
    CMap::StayHere();  // he may have set off again while he waited
    me->SetVender(TempStallName, picture);
    // Closed only after SetVender: with isVender still false, OnClose would call Clear and drop
    // the offers just taken over.
    Form<CUI_VenderForm>()->Disappear();
}

void CVenderManager::RevOtherSetVender(PacketReader& in) {
    while (!in.AtEnd()) {
        const auto owner = ReadPlayer(in);
        // Name and picture are read even when the owner is not found; otherwise the next entry
        // would begin in the wrong spot.
        const GivenName name = ReadTypedName(in);
        const auto picture = in.Read<uint8_t>();
        if (owner) owner->SetVender(name, picture);
    }
}

void CVenderManager::RevUnSetVender(PacketReader& in) {
    const auto id = in.Read<int32_t>();
    const auto owner = FindPlayer(id);
    if (const auto me = QZ::InGamePlayer(); id == me->ID()) {
        for (const auto& thing : me->Thing) thing->UnSetVender();
        ClearShop();
        Form<CUI_VenderForm>()->Disappear();  // while the stall still stands, so that its name is kept
    } else if (id && id == m_iUserID) {
        Form<CUI_VenderForm>()->Disappear();
        Tell(kHasClosed);
    }
    if (owner) owner->UnSetVender();
}

void CVenderManager::RevLookOtherVenderInfo(PacketReader& in) {
    const auto id = in.Read<int32_t>();
    in.Skip(3 * sizeof(int32_t) + 1);
    const GivenName name = ReadTypedName(in);
    if (id < 1 || in.Left() < kArticleBytes) return Tell(kSellsNothing);
    const auto form = Form<CUI_VenderForm>();
    if (form->Visible() && !m_iUserID) return;  // he has turned to his own stall meanwhile
    // Closing runs StopLooking or Clear, so it has to come before the new owner, name and articles
    // are stored.
    form->Disappear();
    const auto owner = FindPlayer(id);
    m_iUserID = id;
    m_BossName = owner ? owner->Name : GivenName();
    m_BossVenderName = name;
    // With 100 bytes left, two articles are read and the places after them are emptied.
    for (StallArticle& article : LookItemList)
        article = in.Left() >= kArticleBytes ? ReadArticle(in) : StallArticle();
    form->Appear();
}

void CVenderManager::RevMsg(PacketReader& in) {
    enum { kSale = 1, kPurchase = 3 };
    const auto kind = in.Read<uint8_t>();
    const auto item = in.Read<uint16_t>();
    const int quantity = in.Read<uint8_t>();
    in.Skip(sizeof(int32_t));
    const auto slot = in.Read<uint8_t>();
    if (!QZ::InGamePlayer() || (kind != kSale && kind != kPurchase)) return;
    UIHandle::ChatMsgFormAdd(0,
                             STR(kind == kSale ? kSold : kBought) + DataMgrs::ItemData->GetName(item) +
                                 std::to_string(quantity) + STR(Texts::kPieces),
                             0);
    if (kind == kSale) return;  // the own stall follows the bag
    for (StallArticle& article : LookItemList) {
        if (article.ItemIdx != slot) continue;
        // Buying 3 of 10 leaves 7; buying all 10 empties the place. An open form needs no call to
        // redraw, as its OnLateFrame sees the changed article.
        if (quantity < article.Quant)
            article.Quant = static_cast<uint8_t>(article.Quant - quantity);
        else
            article = {};
    }
}
