// What the player asks of his guild, what he is asked, and what comes of it.
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/TextRules.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/social/OpenQuestion.h"
#include "client/social/guild/COrganManager.h"

using gString::STR;
using GTransWordsFunc::ToLocalStr;

namespace {

// The first number of every message sent from this file; the kinds below are the second.
constexpr uint8_t kGuilds = 39;
// clang-format off
enum : uint8_t {
    // A name without a number takes the next one: kExpel is 7, kBulletin 9, kAnswerChief 13,
    // kDeputy 14 and kTakeChest 60. Inserting or moving a name shifts those after it and changes
    // what the server is sent.
    kAnswerInvitation = 3, kLeave = 6, kExpel, kDissolve, kBulletin, kDemote = 11, kOfferChief, kAnswerChief,
    kDeputy, kRights = 16, kSuggest = 55, kApply, kAnswerApplicant, kAnswerAll, kSearch, kTakeChest
};
// clang-format on

constexpr int kWillYouJoin = 40151, kWillYouBeDeputy = 40196, kWillYouBeChief = 40200, kReallyLeave = 40169,
              kReallyDissolve = 40170, kBulletinIsTooLong = 40193, kHasIllegalWord = 40327,
              kIsOffline = 40168, kYouHaveLeft = 40182, kHeHasLeft = 40183, kIsDissolved = 40188,
              kNameIsMissing = 2000010, kReallyHandOver = 1709670;
constexpr int kTooFewWins = 1700044, kIsTaken = 1700043, kChestHasNoLevel = 1700059;

void Send(uint8_t kind, const PacketText& fields = {}) {
    Manager<CConnect>()->SedMessage(kGuilds, kind, fields);
}
// Starts a message with a four-byte id, to which callers append further fields in the order of the
// message.
PacketWriter Id(int id) { return PacketWriter().Write<int32_t>(id); }

// Without a text the question is dropped, unless the player is busy anyway.
void AskPlayer(uint8_t answerKind, int from, std::string text) {
    // Kind and asker are copied into the lambda, as the answer may come long after this call has
    // ended.
    const auto send = [=](OpenQuestion::Answer answer) { Send(answerKind, Id(from).Write<uint8_t>(answer)); };
    const auto question = Manager<OpenQuestion>();
    // Comes before the check of the text, so a busy player's asker gets NoAnswer even when the
    // question could not have been shown.
    if (question->IsBusy()) return send(OpenQuestion::NoAnswer);
    if (from == 0 || text.empty()) return;
    question->Ask(
        {.from = from, .text = std::move(text), .portrait = answerKind == kAnswerInvitation, .send = send});
}

// A yes counts only for the guild that the player was in when he was asked.
void Confirm(COrganManager& guild, const std::string& text, uint8_t request, const PacketText& fields = {}) {
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    // The serial number is copied now and compared later. If it was 7 when he was asked and is 0
    // after he left, the condition fails. The player himself is tested again, as he may be gone by
    // then.
    const Subject sameGuild = [me, serial = me->OrgSerial] { return me && me->OrgSerial == serial; };
    // The fields are copied too, since callers pass temporaries that end with this call.
    Form<TSe_TalkMsgFormPlus>()->Ask(text, sameGuild, Callback::Do(&guild, [=] { Send(request, fields); }));
}

}  // namespace

// --- The player asks

void COrganManager::LeaveBand() { Confirm(*this, STR(kReallyLeave), kLeave); }

void COrganManager::DoDismissArmy() {
    Form<TSe_TalkMsgFormPlus>()->SetTalkingHuman(QZ::InGamePlayer(), false);
    Confirm(*this, STR(kReallyDissolve), kDissolve);
}

void COrganManager::ExpelMember(int iPID) { Send(kExpel, Id(iPID)); }
// The same kind carries the player's own answer when he is asked to become deputy. Taking the post
// away has its own kind and no flag.
void COrganManager::SetSubChief(int iPID) { Send(kDeputy, Id(iPID).Write<bool>(true)); }
void COrganManager::UnSetSubChief(int iPID) { Send(kDemote, Id(iPID)); }
void COrganManager::AskForSuggestions() { Send(kSuggest, Id(MyId())); }
void COrganManager::SendAgreeAllApplyJoinOrg(bool bAgree) {
    Send(kAnswerAll, Id(MyId()).Write<bool>(bAgree));
}

// Returns true only if the bulletin was sent. Words are checked in the text as typed, but the
// length in the converted bytes, so the limit isn't a number of characters. Exactly OrgRule bytes
// still pass.
bool COrganManager::SendDeclaration(const std::string& text) {
    const PacketText bytes = ToLocalStr(text, true);
    if (Refuse({{!gGameRuleFunc::IsTalkValidStr(text), kHasIllegalWord},
                {std::ssize(bytes.bytes) > gTeamConst::OrgRule, kBulletinIsTooLong}}))
        return false;
    return Send(kBulletin, bytes), true;
}

void COrganManager::SendAskDoChief(int iPID) {
    if (!Refuse({{!IsOnline(iPID), kIsOffline}}))
        Confirm(*this, STR(kReallyHandOver, GetMemberName(FindMemberIdx(iPID)).Shown()), kOfferChief,
                Id(iPID));
}

// The message holds a number of pairs, here 1, then the right and its value. The local record is
// changed at once, without waiting for the server, and Changed lets the forms redraw.
void COrganManager::SendAuthority(int iPID, gTeamConst::GuildRight right, bool value) {
    constexpr int kPairs = 1;
    Send(kRights, Id(iPID).Write<uint8_t>(kPairs, right).Write<bool>(value));
    if (auto* member = Member(iPID)) member->authority.Set(right, value);
    Changed();
}

// The guild comes first and the player second, while the answer to an applicant starts with the
// player's own id.
void COrganManager::SendApplyJoinOrg(uint32_t serial) {
    if (serial != 0) Send(kApply, PacketWriter().Write<uint32_t>(serial).Write<int32_t>(MyId()));
}

void COrganManager::SendAgreeApplyJoinOrg(int iApplyID, bool bAgree) {
    if (iApplyID != 0) Send(kAnswerApplicant, Id(MyId()).Write<int32_t>(iApplyID).Write<bool>(bAgree));
}

void COrganManager::SedSearchOrgName(const std::string& strOrgName, E_HaveOrg e_HaveOrg) {
    PacketText name = ToLocalStr(strOrgName, true);
    if (Refuse({{name.bytes.empty(), kNameIsMissing}})) return;
    // 255 is the most that a length of one byte can count, so a name of 300 bytes is sent as its
    // first 255.
    name.bytes = name.bytes.substr(0, UINT8_MAX);
    Send(kSearch, PacketWriter().WriteText(name).Write<uint8_t>(e_HaveOrg));
}

// Sends only if no condition holds: the guild has the wins for level 1, the player has won some
// himself, the chest isn't taken yet and it has a level.
void COrganManager::SendGetOrganChest() {
    if (!Refuse({{Box.OrganBoxWinNum < Box.WinsFor(1), kTooFewWins},
                 {Box.GetOrganBoxMemberWin(MyId()) == 0, Refusal::kSilently},
                 {Box.GetBoxTimes != 0, kIsTaken},
                 {Box.GetOrganChestLV() == 0, kChestHasNoLevel}}))
        Send(kTakeChest, Id(MyId()));
}

// --- The player is asked

void COrganManager::RevInviteOrgan(PacketReader& in) {
    const int id = in.Read<int32_t>();
    // An inviter who can't be found gives an empty text, with which AskPlayer drops the question.
    AskPlayer(kAnswerInvitation, id, FindPlayer(id) ? STR(kWillYouJoin) : "");
}

void COrganManager::RevAskSetSubChief(PacketReader& in) {
    const int id = in.Read<int32_t>();
    const auto asker = FindPlayer(id);
    AskPlayer(kDeputy, id, asker ? asker->Name.Shown() + STR(kWillYouBeDeputy) : "");
}

void COrganManager::RevAskSetChief(PacketReader& in) {
    const int id = in.Read<int32_t>();
    // The name comes from the member list, so the asker needn't be found by FindPlayer as in the
    // two questions above.
    AskPlayer(kAnswerChief, id, GetMemberName(FindMemberIdx(id)).Shown() + STR(kWillYouBeChief));
}

// --- Results

void COrganManager::RevCreateMsg() {
    if (const auto me = QZ::InGamePlayer()) me->GeneralID = me->ID();
}

void COrganManager::RevDelMemberMsg(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    // For another member's id only the message is shown. The player's own guild data is cleared
    // below just when the id is his.
    if (!me->IsMe(in.Read<int32_t>())) return Tell(kHeHasLeft);
    Tell(kYouHaveLeft);
    me->GeneralID = me->OrgSerial = 0;
    me->JoinOrganTime = 0;
    me->FHaveArmyGroup = false;
    me->ArmyGroupName = {};
    // Follows the clearing of the guild's name and serial number, so that the role is set up from
    // the new values.
    if (me->Role()) me->Role()->SetUpGuildName();
    Reset();
}

// The name over the player's head goes with the titles that follow.
void COrganManager::RevDisMissArmy() {
    Tell(kIsDissolved);
    if (const auto me = QZ::InGamePlayer()) {
        me->GeneralID = 0;
        me->FHaveArmyGroup = false;
    }
    // Done even without a player in the game, as the guild's own data must go in either case.
    Reset();
}
