/*
 * Checks what the player wants to do with a dungeon and sends it to the server as a request of the
 * dungeon group. Creating, looking at an offer and joining are checked on the click and then sent
 * or refused. Entering, leaving and expelling first put a question; their callbacks send the
 * request when the player agrees. Nothing here changes the dungeon's state: that happens in
 * CDuplicationManager when the server answers. Most functions go through Me() and so need a player
 * in the game.
 */
#include "client/pvp/dungeon/DungeonRequests.h"

#include <algorithm>

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CDupReward.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/TextRules.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "client/chars/Players.h"
#include "client/events/CEventManage.h"
#include "client/pvp/common/ContestRules.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "client/pvp/hub/CUI_DuplicationForm.h"

using namespace gDuplication;
using ContestRules::RefuseBusy;
using gString::STR;

namespace {

// Numbers of the requests to the server. They are counted apart from the incoming ones: 3 creates
// a dungeon here, while an incoming 3 goes to DupDetailRevMsg.
enum Request : uint8_t {
    kCreate = 3,
    kJoin = 5,
    kLeave = 6,
    kStart = 7,
    kEnter = 9,
    kMembers = 10,
    kExpel = 13
};
enum Text {
    kBannedWord = 40327,
    kExpelBefore = 90261,
    kLevelTooLow = 1200659,
    kDoneBefore = 1200660,
    kReallyLeave = 1200668,
    kReallyEnter = 1200670,
    kHasDungeon = 1200671,
    kChooseOne = 1200698,
    kMessageTooLong = 1200699,
    kExpelAfter = 1200704,
    kNoGuildToCreate = 1300360,
    kNoGuildToJoin = 1300362
};
constexpr uint16_t kSceneWithoutWayOut = 11094;

// Dereferences without a check, so it must not be called before the player is in the game.
const Cplayer& Me() { return *QZ::InGamePlayer(); }
Ref<CDuplicationManager> Dungeons() { return Manager<CDuplicationManager>(); }

void Send(Request request, const PacketText& fields = {}) {
    Manager<CConnect>()->SedMessage(kMessages, request, fields);
}

// The Refuse helpers return true when the player may not go on, so callers read them as "refused"
// and stop.
bool RefuseMember() { return Refuse({{Me().DupStatus.Status != DupStatus_Idle, kHasDungeon}}); }
bool RefuseCrew() { return Refuse({{Me().m_byTraOrgIdx != 0, Texts::kInCrew}}); }
bool LacksGuild(const COneSceneData& scene) { return scene.IsOrg == 1 && Me().ArmyGroupName.empty(); }

// A scene without a mark never counts as done. The mark is passed as it stands here, while
// ShowDungeonFacts takes the texts from the one before it.
bool WasDone(const COneSceneData& scene) {
    return scene.DupMark && Manager<CHumManage>()->CheckPlayerMissionFinished(scene.DupMark);
}

// A condition for questions: it keeps the scene of the moment of asking and holds while the player
// still belongs to that dungeon. A question about one dungeon thus can't be answered for the next.
Subject SameDungeon() {
    return [scene = Me().DupStatus.Scene] { return QZ::InGamePlayer() && Me().DupStatus.Scene == scene; };
}

}  // namespace

bool DungeonRequests::MayBeginToCreate() { return !RefuseMember() && !RefuseCrew(); }

bool DungeonRequests::DoCreatedun(uint16_t dmId, const std::string& message) {
    // These come first and stop at the first refusal, so the table isn't searched for scene 0.
    if (Refuse({{dmId == 0, kChooseOne}}) || RefuseMember() || RefuseBusy()) return false;
    const auto& scene = DataMgrs::SceneData->FindOne(dmId);
    // The length is counted in bytes of UTF-8, before the conversion below: 28 plain Latin letters
    // fit, but of characters with three bytes just 9, since a tenth makes 30. An empty message is
    // allowed and skips the test for banned words.
    if (Refuse({{LacksGuild(scene), kNoGuildToCreate},
                {message.size() > MaxDupMisMemoWord, kMessageTooLong},
                {!message.empty() && !gGameRuleFunc::IsTalkValidStr(message), kBannedWord},
                {Me().Lv() < scene.DupLimitLv, kLevelTooLow},
                {WasDone(scene), kDoneBefore}}))
        return false;
    Send(kCreate,
         PacketWriter().Write<uint16_t>(dmId).WriteText(GTransWordsFunc::Unicode_StrToChar(message)));
    return true;
}

void DungeonRequests::DoOpenDunjoininfoForm(uint16_t scene) {
    if (!Refuse({{LacksGuild(DataMgrs::SceneData->FindOne(scene)), kNoGuildToJoin}}) && !RefuseBusy())
        Dungeons()->AskForOffer(scene);
}

void DungeonRequests::DoAddDun() {
    const auto& offer = Dungeons()->DupDetailFromInfo();
    // Goes through the manager's pending request instead of Send, as joining waits for an answer.
    // The scene is that of the offer on view, so without an offer nothing is sent.
    if (offer && !RefuseMember() && !RefuseCrew() && !RefuseBusy())
        Dungeons()->joining.Send(kMessages, kJoin, PacketWriter().Write<uint16_t>(offer->SceneNum));
}

void DungeonRequests::AskForMembers() { Send(kMembers); }
void DungeonRequests::DoStartdun() { Send(kStart); }

void DungeonRequests::DoEnterDup() {
    // The checks stand inside the callback because the player's situation can change while the
    // question is open. The callback is bound to the manager, since these free functions have no
    // object of their own.
    Ask(STR(kReallyEnter), SameDungeon(), Callback::Do(Dungeons().Get(), [] {
            if (gGameRuleFunc::IsForbidTrans()) return;
            if (!Refuse({{Me().SceneNum() == kSceneWithoutWayOut, Texts::kNoTravelFromHere}}) &&
                !RefuseCrew())
                Send(kEnter);
        }));
}

void DungeonRequests::DoLeavedun() {
    Ask(STR(kReallyLeave), SameDungeon(), Callback::Do(Dungeons().Get(), [] {
            if (!Refuse({{Me().War_Style() != E_WarType::War_None, Texts::kInFight}})) Send(kLeave);
        }));
}

// True just for the one who opened the dungeon, about another member on the list, and before the
// start. The member page uses it to show its buttons, and DoExpulsion to check again.
bool DungeonRequests::MayExpel(int32_t member) {
    const auto me = QZ::InGamePlayer();
    const auto& own = Dungeons()->DupDetail();
    return me && own.SceneNum != 0 && me->IsMe(own.openId) && !me->IsMe(member) &&
           me->DupStatus.Status == DupStatus_Order &&
           std::ranges::count(Dungeons()->DupMemberIDList(), member);
}

void DungeonRequests::DoExpulsion(int32_t member) {
    if (!MayExpel(member)) return;
    const auto player = FindPlayer(member);
    Ask(STR(kExpelBefore) + ShownName(player) + STR(kExpelAfter),
        Both(SameDungeon(), [member] { return MayExpel(member); }), Callback::Do(Dungeons().Get(), [member] {
            Send(kExpel,
                 PacketWriter().Write<uint16_t>(Dungeons()->DupDetail().SceneNum).Write<int32_t>(member));
        }));
}

// The table numbers the people of the dungeon's map: in another scene it would speak to a stranger.
void DungeonRequests::DoGetReward() {
    const uint16_t scene = Me().DupStatus.Scene;
    if (Me().SceneNum() != scene || Manager<GameRoot>()->IsChangingPlayerScene()) return;
    // The hub closes before the person's event begins. It closes too when the table gives 0, for
    // which no event is run.
    Form<CUI_DuplicationForm>()->Disappear();
    if (const int person = DataMgrs::DupReward->GetDupRewardNPCNumber(scene))
        Manager<CEventManage>()->RunEvent(person);
}
