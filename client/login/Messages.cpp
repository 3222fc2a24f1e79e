/*
 * Ties each incoming message, known by a pair of numbers, to the code that handles it. Entries
 * lead to a method through To or to a plain function; the refusals are made by two factories that
 * keep the number of the reason and look up its text when the message comes.
 */
#include "client/base/app/ServerSettings.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/ConnectHost.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/gString.h"
#include "client/login/AutoLogin.h"
#include "client/login/LoginAccounts.h"
#include "client/login/LoginCharacters.h"
#include "client/login/LoginCreation.h"
#include "client/login/MemberPage.h"

namespace {

MessageHandler RefuseLogin(int reason) {
    return [reason](PacketReader&) { Manager<CConnect>()->RefuseLogin(gString::STR(reason)); };
}

// The account is locked for a number of seconds, which the player gets told in days.
MessageHandler RefuseLoginForDays(int reason) {
    constexpr int kTimeLeft = 60088, kDays = 40372;
    return [reason](PacketReader& in) {
        // Whole days plus one, so a part of a day counts as a day: 3600 seconds give 1, 90000 give
        // 2. Exactly 86400 also give 2.
        const int days = in.Read<int32_t>() / (24 * 60 * 60) + 1;
        Manager<CConnect>()->RefuseLogin(gString::STR(reason) + "，" + gString::STR(kTimeLeft) +
                                         std::to_string(days) + gString::STR(kDays));
    };
}

}  // namespace

// The second number may itself be a pair, as in {23, {140, 3}}. The pair {1, 33} has three
// entries, and kAlso stands on those after the first: MemberPage::Open reads the packet, the other
// two take nothing from it, one covering the screen and one refusing the login.
const IncomingMessages kMessages{
    {0, kAnyKind, To(&CConnect::RevNotice)},

    {1, 3, To(&LoginCreation::RevCreateRole)},
    {1, 4, [](PacketReader&) { Manager<CConnect>()->SedMessage(0); }, kAlso},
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
    {1, 31, To(&ServerSettings::RevActivityExchangeInfo)},
    {1, 33, MemberPage::Open},
    {1, 33, [](PacketReader&) { Manager<ConnectHost>()->CoverScreen(); }, kAlso},
    {1, 33, RefuseLogin(1500098), kAlso},
    {1, 34, To(&ServerSettings::RevMaxLvExp)},

    {9, 3, To(&LoginCreation::RevNameResult)},

    {23, {140, 3}, To(&ServerSettings::RevServerTime)},

    {35, 2, To(&LoginCharacters::RevDeleteRole)},
    {35, 22, To(&ServerSettings::RevReview)},
    {35, {23, 0}, To(&ServerSettings::RevReview)},

    {63, 1, To(&LoginCharacters::RevCharacterToSelect)},
};
