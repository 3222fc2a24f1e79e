/*
 * Holds the three balances and sends purchases, card top-ups and beatings to the server. The Rev
 * methods take the answers in, update the balances and tell the player. A purchase and a beating
 * are guarded by a PendingRequest each, so that one that still waits can be recognised.
 * m_exchangedFor and m_beatSlot remember what was asked for, because some answers don't say it or
 * don't come.
 */
#include "client/shop/CShoppingManager.h"

#include <cstdlib>
#include <limits>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/guide/CMissionGuideManager.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/shop/mall/BeatPanel.h"
#include "client/shop/topup/CUI_LinkToExchange.h"

using gString::STR;

namespace {

constexpr uint8_t kMall = 75;
// The last two go on counting from kBeatTen, so they are 8 and 9.
enum Request : uint8_t { kBuy = 1, kBeat = 3, kBuyWithBonus = 5, kBeatTen = 7, kForPurple, kForItems };
enum class E_MoneyPointFrom : uint8_t { Default, Item, PayReward, MoneyExtraPoint };
enum class BeatResult : uint8_t {
    Raised = 1,
    Failed,
    Held,
    NoPoints,
    Refused,
    Upgraded,
    Same,
    SameToo,
    Highest
};

constexpr int kGotPoints = 1400159, kGotPurple = 1400409, kSpentPurple = 1400410;
constexpr int kBought = 73016, kPieces = 80681, kForPoints = 73017, kForBonus = 73099, kSentHome = 73020,
              kPointsLeft = 73018, kBonusLeft = 73100, kNotBought = 73013, kNotBoughtEnd = 73014;
constexpr int kBeatRaised = 72220, kBeatFailed = 72219, kBeatRefused = 72240, kUpgraded = 72241,
              kUnchanged = 72242, kAtHighest = 1700024;
constexpr const char* kBeatSound = "SEB0300";

// Reads the item and the quantity, so the reader must stand right behind the price. The balance
// text is passed in ready-made and must be built after the new balance is stored.
void TellPurchase(PacketReader& in, int32_t paid, int paidText, const std::string& balance) {
    const auto item = in.Read<uint16_t>();
    const auto quantity = in.Read<uint8_t>();
    // Here 0 is the answer for an item that does go into the home.
    const bool furniture = DataMgrs::ItemData->IsCanPutInHome(item) == 0;
    if (furniture) Coins();
    const auto me = QZ::InGamePlayer();
    const auto say = [&](const std::string& line) { UIHandle::ChatMsgFormAdd(me->ID(), line, 0); };
    say(STR(kBought) + DataMgrs::ItemData->GetName(item) +
        (quantity && paid ? std::to_string(quantity) + STR(kPieces) : "") + STR(paidText) +
        std::to_string(paid));
    if (furniture) say(STR(kSentHome));
    say(balance);
}

// A thing at level 3 gives its name and "+3" in brackets, level 0 gives the name alone, and an
// empty slot gives "[]".
std::string NameWithLevel(int slot) {
    const auto thing = CThingManage::ThingAt(slot);
    if (!thing) return "[]";
    return "[" + thing->Name() + (thing->BeatLv ? "+" + std::to_string(thing->BeatLv) : "") + "]";
}

}  // namespace

void CShoppingManager::ResetOnLogout() {
    m_uSavePoint = m_uPurplePoint = m_bonus = m_beatSlot = 0;
    Catalogue = {};
}

// The new value is stored before the listeners are called, so they read the current balance. An
// unchanged balance calls nobody.
void CShoppingManager::SetSavePoint(uint32_t points) {
    if (std::exchange(m_uSavePoint, points) != points) Cplayer::InfoChanged()();
}

void CShoppingManager::SendBuy(const THL_rdImgShopItemInfo& row, int count) {
    if (!row.Id) return;
    PacketWriter out;
    // Point and bonus purchases carry a 1, the item, its category and the count ahead of the row's
    // index. The two exchanges send the index alone.
    if (row.shop == ShopKind::Points || row.shop == ShopKind::Bonus)
        out.Write<uint8_t>(1).Write<uint16_t>(row.Id).Write<uint8_t>(row.Item_Kind, count);
    // Indexed by ShopKind, so the order must stay that of the enum: points, bonus, purple, items.
    constexpr Request kByShop[] = {kBuy, kBuyWithBonus, kForPurple, kForItems};
    // This must be asked before sending, because afterwards the new request itself would be
    // waiting.
    const bool isExchangeAlone = row.shop == ShopKind::Items && !m_purchase.Waiting();
    if (m_purchase.SendOnce(kMall, kByShop[static_cast<int>(row.shop)], out.Write<uint16_t>(row.SIdx)))
        m_exchangedFor = isExchangeAlone ? row.Id : 0;
}

void CShoppingManager::RevGoods(PacketReader& in) {
    // Goods may arrive for other reasons, so the wait ends just for the item of the remembered
    // exchange.
    if (in.Read<uint16_t>() == m_exchangedFor) m_purchase.End();
}

void CShoppingManager::SendCardAddMoney(uint16_t cardType, const std::string& serial,
                                        const std::string& password, int target) {
    if (serial.empty()) return;
    Manager<CConnect>()->SedMessage(1, 1,
                                    PacketWriter()
                                        .Write<uint16_t>(cardType)
                                        .WriteText({serial})
                                        .WriteText({password})
                                        .Write<int32_t>(target));
}

// Slot 0 is refused. The slot is remembered when the request has really gone out, because the
// results Failed and Highest name no slot and RevBeatResult takes it from here.
void CShoppingManager::DoBeating(int slot, bool tenTimes) {
    constexpr double kUntilTheResult = std::numeric_limits<double>::infinity();  // or the mall closes
    if (slot &&
        m_beat.Send(kMall, tenTimes ? kBeatTen : kBeat, PacketWriter().Write<uint8_t>(slot), kUntilTheResult))
        m_beatSlot = slot;
}

void CShoppingManager::RevSavePoint(PacketReader& in) {
    // Kept because the next line overwrites it. When an item raises the balance from 300 to 500,
    // the player is told of 200, whereas for the two rewards the amount in the message is told. If
    // an item's message doesn't raise the balance, nothing is said, which also keeps the unsigned
    // difference from wrapping.
    const uint32_t before = m_uSavePoint;
    SetSavePoint(in.Read<uint32_t>());
    const auto from = static_cast<E_MoneyPointFrom>(in.Read<uint8_t>());
    const auto amount = in.Read<int32_t>();
    if (from == E_MoneyPointFrom::PayReward || from == E_MoneyPointFrom::MoneyExtraPoint)
        Tell(kGotPoints, amount);
    else if (from == E_MoneyPointFrom::Item && m_uSavePoint > before)
        Tell(kGotPoints, m_uSavePoint - before);
    Manager<CMissionGuideManager>()->OnCompleteRecvOne(E_PlayerInfoGot::Money);
}

void CShoppingManager::RevPurpleDiamond(PacketReader& in) {
    m_uPurplePoint = in.Read<uint32_t>();
    // Widened so that std::abs also holds for the lowest 32-bit value.
    const int64_t change = in.Read<int32_t>();
    // Without this flag the balance is updated silently.
    if (!in.Read<bool>()) return;
    Coins();
    if (change != 0) Tell(change > 0 ? kGotPurple : kSpentPurple, std::abs(change));
}

void CShoppingManager::GetShopBonus(PacketReader& in) { m_bonus = in.Read<uint16_t>(); }

void CShoppingManager::RevPointPurchase(PacketReader& in) {
    SetSavePoint(in.Read<uint32_t>());
    // The price is read as an argument, thus before TellPurchase reads the item that follows it.
    TellPurchase(in, in.Read<int32_t>(), kForPoints, STR(kPointsLeft) + std::to_string(m_uSavePoint));
}

void CShoppingManager::RevBonusPurchase(PacketReader& in) {
    m_bonus = in.Read<int32_t>();
    // A price of 0 updates the balance but reports no purchase.
    if (const auto paid = in.Read<int32_t>())
        TellPurchase(in, paid, kForBonus, STR(kBonusLeft) + std::to_string(m_bonus));
}

void CShoppingManager::RevRowResult(PacketReader& in) {
    const auto item = in.Read<uint16_t>();
    in.Skip(1);  // the category
    const auto count = in.Read<uint8_t>();
    const auto index = in.Read<uint16_t>();
    // The last byte is the result, and 0 means that the row wasn't bought. It is read after the
    // other fields have proved to be filled.
    if (item && count && index && in.Read<uint8_t>() == 0)
        Tell(STR(kNotBought) + DataMgrs::ItemData->GetName(item) + STR(kNotBoughtEnd));
}

// A break leads to the end of the wait at the bottom, while a return keeps the beating waiting. So
// Held and unknown results leave m_beat as it is.
void CShoppingManager::RevBeatResult(PacketReader& in) {
    const auto panel = BeatPanel::Instance();
    switch (static_cast<BeatResult>(in.Read<uint8_t>())) {
        case BeatResult::Raised: {
            const auto slot = in.Read<uint8_t>();
            // The name is built before the new level is stored, so the message shows the level
            // from which the thing was raised.
            Tell(NameWithLevel(slot) + STR(kBeatRaised));
            // The level is read and stored only if the slot still holds something.
            if (CThingManage::IdAt(slot)) CThingManage::ThingAt(slot)->BeatLv = in.Read<uint8_t>();
            QZ::PlaySEB(kBeatSound);
            break;
        }
        case BeatResult::Failed:
            Tell(NameWithLevel(m_beatSlot) + STR(kBeatFailed));
            break;
        case BeatResult::Held:
            if (panel) panel->MarkBusy(in.Read<uint8_t>());
            return;
        case BeatResult::NoPoints:
            Form<CUI_PopInfo>()->PopInfoClose();
            Form<CUI_LinkToExchange>()->Appear();
            break;
        case BeatResult::Refused:
            Tell(kBeatRefused);
            break;
        case BeatResult::Upgraded:
            Tell(kUpgraded);
            QZ::PlaySEB(kBeatSound);
            break;
        case BeatResult::Same:
        case BeatResult::SameToo:
            Tell(kUnchanged);
            break;
        case BeatResult::Highest:
            Tell(kAtHighest, NameWithLevel(m_beatSlot));
            break;
        default:
            return;
    }
    m_beat.End();
}
