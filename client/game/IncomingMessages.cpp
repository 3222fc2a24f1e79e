#include "client/base/net/IncomingMessages.h"

#include "client/actions/CFNpcManager.h"
#include "client/hud/Announcements.h"
#include "client/hud/CGM_Func.h"
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/MemberPage.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/app/TradeRules.h"
#include "client/login/AutoLogin.h"
#include "client/login/LoginAccounts.h"
#include "client/login/LoginCharacters.h"
#include "client/login/LoginCreation.h"
#include "client/chars/Boosts.h"
#include "client/chars/CChangeBodyManager.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThingManage.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/ConnectHost.h"
#include "client/base/net/MessageTable.h"
#include "client/base/net/Notices.h"
#include "client/pvp/CDuplicationManager.h"
#include "client/pvp/CWorldBossManage.h"
#include "client/shop/CShoppingManager.h"
#include "client/base/types/gString.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/hud/HintMarks.h"

namespace {

MessageHandler RefuseLogin(int reason) {
    return [reason](PacketReader&) { Manager<CConnect>()->RefuseLogin(gString::STR(reason)); };
}

// The account is locked for a number of seconds, which the player gets told in days.
MessageHandler RefuseLoginForDays(int reason) {
    return [reason](PacketReader& in) {
        const int days = in.Read<int32_t>() / (24 * 60 * 60) + 1;
        Manager<CConnect>()->RefuseLogin(gString::STR(reason) + "，" + gString::STR(60088) +
                                         std::to_string(days) + gString::STR(40372));
    };
}

// What the own player gets told in a number: a method takes it, or a value becomes it.
template <class T, class R>
MessageHandler ToPlayer(R (T::*method)(int)) {
    return [method](PacketReader& in) {
        if (const auto player = QZ::InGamePlayer()) (*player.*method)(in.Read<int32_t>());
    };
}
MessageHandler ToPlayer(int32_t Cplayer::*value) {
    return [value](PacketReader& in) {
        if (const auto player = QZ::InGamePlayer()) (*player).*value = in.Read<int32_t>();
    };
}
MessageHandler EnoughPlayTime(bool enough) {
    return [enough](PacketReader&) {
        if (const auto player = QZ::InGamePlayer()) player->isEnoughPlayTime = enough;
    };
}

}  // namespace

// A row is added with its handler; MessageTable.h tells what rows can say.
void RevMessage(PacketText message) {
    static const MessageTable table{
        {0, kAnyKind, To(&CConnect::RevNotice)},

        {1, 3, To(&LoginCreation::RevCreateRole)},
        {1, 4, To(&CHumManage::RevPlayerIDAccount)},
        {1, 4, [](PacketReader&) { Manager<CConnect>()->SedMessage(0); }},
        {1, 5, RefuseLogin(30176)},
        {1, 6, RefuseLogin(20690)},
        {1, 7, RefuseLogin(30175)},
        {1, 8, RefuseLoginForDays(60086)},
        {1, 9, To(&ServerSettings::RevServerID)},
        {1, 10, RefuseLoginForDays(60087)},
        {1, 12, To(&LoginAccounts::RevRequestAccPassResult)},
        {1, 13, To(&LoginAccounts::RevAccountNotExists)},
        {1, 22, To(&AutoLogin::SetBasicCountTime)},
        {1, 23, [](PacketReader&) { Manager<CConnect>()->SedMessage(63, 5); }},
        {1, 24, To(&ServerSettings::RevFunctionSwitch)},
        {1, 25, To(&TradeRules::RevTradeRules)},
        {1, 26, To(&TradeRules::RevPlayersTradeRule)},
        {1, 27, To(&TradeRules::RevPlayersTradeRule)},
        {1, 28, To(&TradeRules::RevSellToNpcTradeRule)},
        {1, 29, To(&TradeRules::RevPlayersTradeRule)},
        {1, 31, To(&ServerSettings::RevActivityExchangeInfo)},
        {1, 33, MemberPage::Open},
        {1, 33, [](PacketReader&) { Manager<ConnectHost>()->CoverScreen(); }},
        {1, 33, RefuseLogin(1500098)},
        {1, 34, To(&ServerSettings::RevMaxLvExp)},

        {2, 15, To(&Announcements::AddSys2Msg)},

        {3, kNoKind, To(&CHumManage::LogInGame)},
        {4, kNoKind, To(&CHumManage::LogInGame)},
        {5, 3, To(&CHumManage::RevPlayerInfo)},
        {5, 5, To(&CHumManage::RevBodyOff)},
        {5, 8, To(&CHumManage::RevPlayersOnState)},
        {5, 14, Boosts::UpdateExpDBUse},
        {5, 15, Boosts::RevLuckyGrassData},
        {5, 16, Boosts::UpdateSIUse},
        {5, 17, Boosts::RevExpPotionData},
        {5, 18, To(&CHumManage::UpLvDate)},
        {5, 18, To(&CUI_HotKeyForm::RefresHotImg)},
        {5, 23, To(&CHumManage::UpDateJob)},

        {8, 1, To(&CHumManage::RevSerRoleStateMsg)},
        {8, 3, To(&CHumManage::RevSetAttr)},

        {9, 3, To(&LoginCreation::RevNameResult)},

        {15, 8, To(&CFNpcManager::RevInitFNpc)},

        {16, 3, To(&CGM_Func::RevGmResult)},
        {16, 6, To(&CGM_Func::RevLikeName)},
        {16, 9, To(&CGM_Func::RevSystemMessage)},
        {16, 12, To(&CGM_Func::RevBanSpeakList)},
        {16, 21, To(&CGM_Func::RevLockAccountList)},
        {16, 22, To(&CGM_Func::RevCheckAidServerId)},
        {16, 23, To(&CGM_Func::RevFuncResult)},

        {19, 1, To(&CFNpcManager::RevSetGoFightFNpc)},
        {19, 2, To(&CFNpcManager::DisGoFightNpc)},
        {19, 4, To(&CFNpcManager::RevSetGoFightFNpc)},
        {19, 7, To(&CFNpcManager::RevCancelGoFightNpc)},

        {23, 5, CThingManage::RevPlayerThing},
        {23, 7, CThingManage::RevDelItem},
        {23, 8, CThingManage::RevAddItemIdx},
        {23, 9, CThingManage::RevDelItemIdx},
        {23, 10, CThingManage::RevMoveItem},
        {23, 53, To(&CHumManage::RevColors)},
        {23, 103, To(&CHumManage::RevColors)},
        {23, 119, Boosts::RevAttrAddPlusResult},
        {23, {140, 3}, To(&ServerSettings::RevServerTime)},
        {23, 207, To(&CChangeBodyManager::RevServerMsg)},
        {23, 215, Boosts::RevWoodManExpTime},

        {24, 5, To(&CHumManage::SetBitMission)},
        {24, 7, To(&CHumManage::RevInitBitMission)},

        {25, {44, 1}, EnoughPlayTime(false)},
        {25, {44, 2}, EnoughPlayTime(true)},

        {26, 4, ToPlayer(&Cplayer::SetGold)},
        {26, 5, ToPlayer(&Cplayer::AddSaleGold)},
        {26, 6, ToPlayer(&Cplayer::DelSaleGold)},
        {26, 8, ToPlayer(&Cplayer::AddATMGold)},
        {26, 9, ToPlayer(&Cplayer::DelATMGold)},
        {26, 10, ToPlayer(&Cplayer::ATMGold)},

        {29, 1, ToPlayer(&Cplayer::AddBankGold)},
        {29, 2, ToPlayer(&Cplayer::DelBankGold)},
        {29, 4, ToPlayer(&Cplayer::BankGold)},

        {32, 2, To(&CHumManage::RevPose)},

        {33, 2, To(&CSystemFlagManager::RevServerFlag)},

        {35, 2, To(&LoginCharacters::RevDeleteRole)},
        {35, 4, To(&CShoppingManager::RevSavePoint)},
        {35, 22, To(&ServerSettings::RevReview)},
        {35, {23, 0}, To(&ServerSettings::RevReview)},

        {40, 1, To(&CUI_HotKeyForm::ReceiveData)},

        {63, 1, To(&LoginCharacters::RevCharacterToSelect)},

        {74, 3, Boosts::RevReserveExpData},

        {75, 13, To(&HintMarks::ShowShopHint)},
        {75, 17, To(&CShoppingManager::RevPurpleDiamond)},

        {85, 10, To(&CDuplicationManager::RevDupKillNum)},

        {189, 21, To(&CWorldBossManage::RevBossHpPercentage)},
    };
    static const MessageTable notices(Notices());
    // The own player's record is there before anything is said of it.
    if (const auto people = Manager<CHumManage>()) people->LoginCallCreatePlayer();
    PacketReader in(std::move(message));
    table.Deliver(in);
    notices.Deliver(in);
}
