/*
 * Connects the server's messages about trade, items, equipment, gold and the bank with the code
 * that handles them. Each row of kMessages names a type, a kind and a handler, which reads its
 * fields from the PacketReader. Most rows lead to a manager, some only show a text, and ToPlayer
 * makes handlers that pass one number to the own player. A second table, kAnswers, adds a call of
 * CThingManage::KeepAll to messages that may mean a requested item was not taken after all.
 */
#include "client/base/app/QZ.h"
#include "client/base/app/TradeRules.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/items/CAutoGatherManage.h"
#include "client/items/CBankThingManage.h"
#include "client/items/CEquipManager.h"
#include "client/items/CResourceSystemManager.h"
#include "client/items/CThingManage.h"

namespace {

constexpr int kGot = 30034, kGave = 30035, kGold = 30027;

// What the own player gets told in a number: a method takes it, or a value becomes it.
template <class T, class R>
MessageHandler ToPlayer(R (T::*method)(int)) {
    // The player is looked up when the message arrives, not when the table is built, and whatever
    // the method returns is dropped. T is deduced because a pointer to an inherited method carries
    // the base class in its type.
    return [method](PacketReader& in) { (*QZ::InGamePlayer().*method)(in.Read<int32_t>()); };
}
MessageHandler ToPlayer(int32_t Cplayer::* value) {
    // Replaces the old number with the one received, where the Add and Del methods are given an
    // amount to change it by.
    return [value](PacketReader& in) { *QZ::InGamePlayer().*value = in.Read<int32_t>(); };
}

// Says nothing when the purse can't take or give as much.
void GetGold(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const int amount = in.Read<int32_t>();
    // A refused amount leaves early, so neither the text nor Coins claims a gain that didn't
    // happen.
    if (!player->AddGold(amount)) return;
    Tell(gString::STR(kGot) + std::to_string(amount) + gString::STR(kGold));
    Coins();
}

void PayGold(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const int amount = in.Read<int32_t>();
    // The text is put together from two texts around the number: 500 gives text 30035, then 500,
    // then text 30027.
    if (player->DelGold(amount)) Tell(gString::STR(kGave) + std::to_string(amount) + gString::STR(kGold));
}

}  // namespace

// A kind in braces also names the first field: {120, 1} and {120, 2} are the same message with
// different outcomes. One handler may serve several kinds, as RevGetItem does for 23/6 and 23/68.
const IncomingMessages kMessages{
    {1, 25, To(&TradeRules::RevTradeRules)},
    {1, 26, To(&TradeRules::RevPlayersTradeRule)},
    {1, 27, To(&TradeRules::RevPlayersTradeRule)},
    {1, 28, To(&TradeRules::RevSellToNpcTradeRule)},
    {1, 29, To(&TradeRules::RevPlayersTradeRule)},

    {23, 5, CThingManage::RevPlayerThing},
    {23, 6, CThingManage::RevGetItem},
    {23, 7, CThingManage::RevDelItem},
    {23, 8, CThingManage::RevAddItemIdx},
    {23, 9, CThingManage::RevDelItemIdx},
    {23, 10, CThingManage::RevMoveItem},
    {23, 11, CEquipManager::RevFitEquip},
    {23, 15, [](PacketReader&) { Coins(); }},
    {23, 16, CEquipManager::RevEquipToItem},
    {23, 17, CEquipManager::RevItemIdxToEquip},
    {23, 22, CEquipManager::RevEquipToItemFNpc},
    {23, 23, CEquipManager::RevItemIdxToEquipFNpc},
    {23, 24, CEquipManager::RevOneEquipFNpc},
    {23, 25, Say(40108)},
    {23, 27, CEquipManager::RevDamageInfo},
    {23, 28, CEquipManager::RevFNpcFightDamage},
    {23, 35, CEquipManager::RevDamageEquip},
    {23, 68, CThingManage::RevGetItem},
    {23, 71, Say(90254)},
    {23, {120, 1}, SayNumber(1400187, 1400188)},
    {23, {120, 2}, Say(1400190)},
    {23, 136, To(&Cplayer::RevSpaceFlag)},
    {23, {140, 1}, CThingManage::RevSomeThingDamage},
    {23, {140, 2}, CThingManage::RevDamageSomeThing},
    {23, 150, Say(1300035)},
    {23, {203, 3}, Say(1300301)},
    {23, 212, CThingManage::ThrowSpecItemCheck},
    {23, 221, CEquipManager::RevOneEquip},
    {23, {224, 1}, Say(1400426)},
    {23, {224, 2}, Say(1400427)},

    {25, {43, 1}, Say(2000031)},
    {25, {43, 2}, Say(1100043)},
    {25, {43, 3}, Say(72142)},
    {25, {43, 4}, Say(2000028)},

    {26, 1, GetGold},
    {26, 2, PayGold},
    {26, 3, Say(30033)},
    {26, 4, ToPlayer(&Cplayer::SetGold)},
    {26, 5, ToPlayer(&Cplayer::AddSaleGold)},
    {26, 6, ToPlayer(&Cplayer::DelSaleGold)},
    {26, {7, 1}, Say(40397)},
    {26, 8, ToPlayer(&Cplayer::AddATMGold)},
    {26, 9, ToPlayer(&Cplayer::DelATMGold)},
    {26, 10, ToPlayer(&Cplayer::ATMGold)},
    {26, 11, Say(1300081)},

    {26, 12, To(&CResourceSystemManager::RevResourseSave)},
    {26, 13, To(&CResourceSystemManager::RevOneResourseSave)},
    {27, 6, CThingManage::RevSellItemMsg},

    {29, 1, ToPlayer(&Cplayer::AddBankGold)},
    {29, 2, ToPlayer(&Cplayer::DelBankGold)},
    {29, 3, Say(30045)},
    {29, 4, ToPlayer(&Cplayer::BankGold)},
    {30, 1, CBankThingManage::RevInitThing},
    {30, 2, CBankThingManage::RevGetItem},
    {30, 3, CBankThingManage::RevDelItem},
    {30, 4, CBankThingManage::RevGetItemIdx},
    {30, 5, CBankThingManage::RevDelItemIdx},
    {30, 8, CBankThingManage::ClearAllThing},
    {30, 10, CBankThingManage::RevMoveItem},
    {30, 11, To(&CBankThingManage::RevReleaseBankGridResult)},

    {185, 1, To(&CAutoGatherManage::RevStartAutoGather)},
    {185, 2, To(&CAutoGatherManage::RevCloseAutoGather)},
    {185, {4, 1}, Say(1400321)},
};

// These may answer a request that takes something without taking it: texts that refuse, and the results of
// tools that last. Some tell of other things, too, while an item may be on its way: those have a first field.
const struct {
    uint8_t type;
    // Either a bare number, or a number with its first field where just some of the outcomes
    // count, as with 5 to 8 of kind 206.
    MessageTable::Kind kind;
} kLeaveThings[] = {{5, {17, 2}},   {5, {25, 5}},   {5, {25, 14}},  {10, 8},        {23, 25},  {23, 53},
                    {23, 71},       {23, 103},      {23, 108},      {23, 120},      {23, 150}, {23, 203},
                    {23, {206, 5}}, {23, {206, 6}}, {23, {206, 7}}, {23, {206, 8}}, {23, 207}, {23, 212},
                    {23, 224},      {26, 3},        {27, 2},        {33, 1},        {45, 26},  {45, 27}};

// The rows come out of a loop, so a lambda that is called at once builds them. Objects of one file
// are initialized from top to bottom, which is why kLeaveThings has to stand above.
const IncomingMessages kAnswers{[] {
    MessageRows rows;
    // Some of these messages, such as 23/71 and 26/3, already have a row in kMessages that shows
    // their text. kAlso marks these rows as additions to such a row, not as replacements.
    for (const auto& [type, kind] : kLeaveThings)
        rows.push_back({type, kind, [](PacketReader&) { CThingManage::KeepAll(); }, kAlso});
    return rows;
}()};
