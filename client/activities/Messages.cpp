/*
 * Lists which handler or text answers each incoming message about activities, and registers the
 * list through one static object. A row is keyed by a message number and a second number, which
 * may have a code after it. Handlers that need a manager object are wrapped in To, while static
 * ones stand as they are. Messages that do no more than show a text use Say or SayInChat, and most
 * of those rows are appended from the code tables.
 */
#include "client/activities/CActivityExchangeManage.h"
#include "client/activities/CActivityListManage.h"
#include "client/activities/CActivityManage.h"
#include "client/activities/gifts/CCheckinManage.h"
#include "client/activities/gifts/COnlineLotteryManager.h"
#include "client/activities/quiz/CConundrumGameMgr.h"
#include "client/activities/sky/CFireWorksManager.h"
#include "client/activities/sky/CStarSystemManager.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Notices.h"

namespace {

// Codes and their texts.
constexpr std::pair<int, int> kContestInChat[] = {
    {1, 90346},  {2, 90347},    {3, 90348},    {4, 90349},  {12, 90364}, {13, 90365},
    {15, 90367}, {22, 1300376}, {23, 1300377}, {51, 78701}, {52, 78702}, {53, 78703},
    {54, 78704}, {61, 78711},   {62, 78712},   {66, 78717}, {67, 78718}, {68, 78719},
    {71, 78723}, {72, 78724},   {73, 78725},   {74, 78730}};
// No code stands both here and in kContestInChat. Together the two tables cover 1 to 23 and 51 to
// 74, and a new code belongs in just one of them, as both feed the same message. Codes 20 and 21
// show the texts that CActivityManage uses as signs for the single and the team contest.
constexpr std::pair<int, int> kContestFlying[] = {
    {5, 90350},  {6, 90357},  {7, 90358},  {8, 90359},  {9, 90360},    {10, 90361}, {11, 90362},
    {14, 90366}, {16, 90368}, {17, 90377}, {18, 90378}, {19, 1200014}, {20, 90182}, {21, 90184},
    {55, 78705}, {56, 78706}, {57, 78707}, {58, 78708}, {59, 78709},   {60, 78710}, {63, 78713},
    {64, 78714}, {65, 78715}, {69, 78720}, {70, 78721}};
// The text can't be worked out from the code, since the numbers leave gaps: code 4 is 1700064, but
// code 5 is 1700067. Code 9 borrows the common text for a full bag.
constexpr std::pair<int, int> kExchangeResults[] = {{1, 1700061}, {2, 1700062}, {3, 1700063},
                                                    {4, 1700064}, {5, 1700067}, {6, 1700068},
                                                    {7, 1700069}, {8, 1700070}, {9, Texts::kBagIsFull}};

// A plain second number, as in {20, 55}, takes the message whatever follows, while a pair such as
// {90, {2, 1}} picks out one code. So 90, 2 with code 1 reaches RevDeparture, and with code 0 only
// shows a text.
MessageRows AllRows() {
    MessageRows rows{
        {1, {30, 1}, To(&CCheckinManage::RevCheckinReward)},
        {1, {30, 2}, To(&CCheckinManage::RevCheckinSave)},
        {1, {30, 3}, To(&CCheckinManage::RevGetRewardMsg)},
        {1, {30, 4}, To(&CCheckinManage::RevRecheckSave)},
        {1, {30, 5}, To(&CCheckinManage::RevRecheckData)},

        {15, 20, To(&CStarSystemManager::RecSetStar)},

        {20, 55, CActivityManage::RevTowerActiveMsg},
        {20, 65, CActivityManage::RevZeusActiveMsg},

        {23, 148, To(&CFireWorksManager::RevSetBom)},

        {57, {8, 1}, To(&CConundrumGameMgr::RevQuestion)},
        {57, {8, 2}, To(&CConundrumGameMgr::RevRank)},
        {57, {8, 3}, To(&CConundrumGameMgr::RevEnterGame)},
        {57, {8, 4}, To(&CConundrumGameMgr::RevLeaveGame)},
        {57, {8, 5}, To(&CConundrumGameMgr::RevAnswerAndLife)},
        {57, {8, 6}, SayInChat(72024)},
        {57, {8, 7}, To(&CConundrumGameMgr::RevQuestionOnGameover)},
        {57, {8, 8}, CConundrumGameMgr::RevMsg},
        {57, {8, 9}, To(&CConundrumGameMgr::RevActivityOver)},
        {57, {8, 10}, To(&CConundrumGameMgr::RevFinallyRank)},
        {57, {8, 11}, To(&CConundrumGameMgr::RevAnswerAgain)},

        {69, 2, CActivityManage::RevNewVsTop3},

        {75, 200, To(&CActivityExchangeManage::RevItemExchangeShop)},
        {75, 202, To(&CActivityExchangeManage::RevExchangeLimit)},

        {90, 0, To(&CActivityListManage::RevActivityInfo)},
        {90, 1, To(&CActivityListManage::RevActivityStatus)},
        {90, {2, 0}, Say(20666)},
        {90, {2, 1}, To(&CActivityListManage::RevDeparture)},

        {122, 1, To(&COnlineLotteryManager::RevInfo)},
        {122, 2, To(&COnlineLotteryManager::RevUseResult)},
    };
    // These loops add 56 rows. The pair {12, 90364} becomes message 69, 1 with code 12 and puts
    // text 90364 in the chat; {5, 90350} differs only in using Say.
    for (const auto& [code, text] : kContestInChat) rows.push_back({69, {1, code}, SayInChat(text)});
    for (const auto& [code, text] : kContestFlying) rows.push_back({69, {1, code}, Say(text)});
    for (const auto& [code, text] : kExchangeResults) rows.push_back({75, {201, code}, Say(text)});
    return rows;
}

// Built while the program's static objects are set up, so AllRows must not rely on managers or
// forms already being there. It gets by with constants and the addresses of handlers.
const IncomingMessages kMessages(AllRows());

}  // namespace
