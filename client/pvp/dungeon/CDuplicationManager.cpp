/*
 * Keeps the client's picture of the dungeons in step with the server's messages. m_list is the
 * page of dungeons that wait for players, m_asked and m_offer follow the one whose details the
 * player looks at, and m_DupDetail with m_members describe the one he belongs to. A message about
 * a member can touch all three, so the handlers compare the scene or the id before they change
 * anything. The handlers read the fields in the order in which they were sent, so a read can be
 * neither moved nor dropped. Changes of the player's status end in a delayed choice of the hub's
 * page.
 */
#include "client/pvp/dungeon/CDuplicationManager.h"

#include <algorithm>
#include <map>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/hud/HintMarks.h"
#include "client/map/CUI_MiniMapForm.h"
#include "client/pvp/hub/CUI_DuplicationForm.h"
#include "engine/resource/Config.h"

using namespace gDuplication;
using gString::STR;

namespace {

// Each template owns ten scene numbers in a row: 61501 to 61510 are copies of the first, 61511 to
// 61520 of the second.
constexpr int dmMinSceneNum = 61501, EveryDmDupNum = 10;

enum Text {
    kBannedWord = 40327,
    kCreated = 1200651,
    kNotCreated = 1200652,
    kNoCopyFree = 1200653,
    kJoined = 1200654,
    kNotJoined = 1200655,
    kFull = 1200656,
    kHasBegun = 1200657,
    kCalledOff = 1200658,
    kLevelTooLow = 1200659,
    kDoneBefore = 1200660,
    kDisbanded = 1200661,
    kOpenerLeft = 1200662,
    kTimeIsUp = 1200663,
    kLeft = 1200667,
    kWon = 1200672,
    kLost = 1200673,
    kEndedByServer = 1200674,
    kTenMinutesToLeave = 1200675,
    kFiveMinutesToLeave = 1200676,
    kTooFewPlayers = 1200677,
    kMissionDone = 1200678,
    kHasChanged = 1200679,
    kHurry = 1200682,
    kBegins = 1200684,
    kKillBefore = 1200693,
    kKillBetween = 1200694,
    kKillAfter = 1200695,
    kNotAgainToday = 1200700,
    kRemoved = 1200707,
    kNotAllReady = 1200708,
    kOtherGuild = 1300361,
    kInCooperativeTeam = 1400419
};

// The fields follow one another in the message, so the opener's name has to be read even though it
// is thrown away.
CDuplicationManager::rOneDuplicationInfo ReadListed(PacketReader& in) {
    CDuplicationManager::rOneDuplicationInfo dungeon{.wSceneNo = in.Read<uint16_t>()};
    in.ReadText();  // the opener's name shows nowhere
    dungeon.MsgDesc = GivenName(GTransWordsFunc::Unicode_CharToStr(in.ReadText()));
    dungeon.byJoinCount = in.Read<uint8_t>();
    dungeon.strOrg = ReadName(in);
    return dungeon;
}

template <class T>
void AddOnce(std::vector<T>& list, T value) {
    if (!std::ranges::count(list, value)) list.push_back(value);
}

// An id that is already listed keeps its first name. RevDupDetail and RevMemberAddOne can both
// bring the same player.
void AddMember(CDuplicationManager::Offer& offer, int32_t id, GivenName name) {
    if (std::ranges::none_of(offer.MemberList, [&](const auto& member) { return member.first == id; }))
        offer.MemberList.emplace_back(id, std::move(name));
}

}  // namespace

void CDuplicationManager::ResetOnLogout() {
    // Stops a page choice that is still pending from running after the logout.
    CancelAllDelayed();
    CloseOffer();
    m_list = {};
    m_blocked.clear();
    m_startCount = 0;
    m_DupDetail = {};
    m_members.clear();
    // ClearDetail may have switched this off; the next login starts with it on.
    m_countsKills = true;
}

// --- Templates and their copies

bool CDuplicationManager::UseDuplicationForm() { return Config::Flag("develop.dungeons", true); }

uint16_t CDuplicationManager::GetDmSceneToEveNo(int scene) const {
    const auto& dungeons = DataMgrs::SceneData->DungeonTemplates();
    // Scene 61523 gives 22 / 10 = 2, the third template.
    const auto index = static_cast<size_t>((scene - dmMinSceneNum) / EveryDmDupNum);
    // The lower bound is needed beside the index: 61495 gives -6 / 10 = 0 and would pass for a
    // copy of the first template. 0 means that the scene is no known dungeon.
    return scene >= dmMinSceneNum && index < dungeons.size() ? dungeons[index] : 0;
}

bool CDuplicationManager::InDmSysScene(int scene) const {
    const auto count = static_cast<int>(DataMgrs::SceneData->DungeonTemplates().size());
    return scene >= dmMinSceneNum && scene <= dmMinSceneNum + EveryDmDupNum * count;
}

bool CDuplicationManager::IsKnown(int scene) const { return GetDmSceneToEveNo(scene) != 0; }

bool CDuplicationManager::IsPlayerInside() const {
    const auto player = QZ::InGamePlayer();
    return player && InDmSysScene(player->SceneNum());
}

std::vector<uint16_t> CDuplicationManager::SortDmSceneList() const {
    // Works on a copy, so that leaving out the blocked ones does not change the shared scene data.
    auto templates = DataMgrs::SceneData->DungeonTemplates();
    std::erase_if(templates, [&](uint16_t scene) { return std::ranges::count(m_blocked, scene); });
    // Dungeons with the same level limit keep the order of the templates.
    std::ranges::stable_sort(templates, {},
                             [](uint16_t scene) { return DataMgrs::SceneData->FindOne(scene).DupLimitLv; });
    return templates;
}

void CDuplicationManager::RevDupblockList(PacketReader& in) {
    // The message carries the whole list, so the old one is dropped first.
    m_blocked.clear();
    for (int left = in.Read<uint8_t>(); left > 0; --left) AddOnce(m_blocked, in.Read<uint16_t>());
}

void CDuplicationManager::RevDupStartNum(PacketReader& in) { m_startCount = in.Read<uint16_t>(); }

// --- Those that wait for players

void CDuplicationManager::AskForList() { Manager<CConnect>()->SedMessage(kMessages, 1); }

void CDuplicationManager::AskForPage(int page) {
    Manager<CConnect>()->SedMessage(kMessages, 2, PacketWriter().Write<uint8_t>(page));
}

void CDuplicationManager::AskForOffer(uint16_t scene) {
    // Has to come before the next line, since it sets m_asked back to 0. The old details disappear
    // while the new ones are on their way.
    CloseOffer();
    m_asked = scene;
    Manager<CConnect>()->SedMessage(kMessages, 4, PacketWriter().Write<uint16_t>(scene));
}

void CDuplicationManager::CloseOffer() {
    // With m_asked at 0, RevDupDetail also drops an answer that is still under way.
    m_asked = 0;
    m_offer.reset();
}

void CDuplicationManager::AddToList(rOneDuplicationInfo dungeon) {
    const auto marks = Manager<HintMarks>();
    marks->SetRedHint(HintMarks::Dungeon, false);
    // A player who has the hub open sees the new dungeon there and needs no hint.
    if (UseDuplicationForm() && !Form<CUI_DuplicationForm>()->Visible())
        marks->CheckDupAndShowRedHint(dungeon.wSceneNo);
    m_list.DuplicationInfoList.push_back(std::move(dungeon));
}

void CDuplicationManager::RevInitList(PacketReader& in) {
    // Replaces the page as a whole. Values in braces are evaluated from left to right, so the
    // total is read before the current page.
    m_list = {.byTotalPage = in.Read<uint8_t>(), .byNowPage = in.Read<uint8_t>()};
    // Takes at most MaxPageDupNum entries, even if the message announces more.
    for (size_t left = std::min<size_t>(in.Read<uint8_t>(), MaxPageDupNum); left > 0; --left)
        AddToList(ReadListed(in));
}

// A new one stands at the end, which only the last page shows.
void CDuplicationManager::RevListAddOne(PacketReader& in) {
    // The total is brought up to date even when the dungeon itself is not shown. With page 2 open
    // and a total of 3, just the total changes.
    m_list.byTotalPage = in.Read<uint8_t>();
    const auto& listed = m_list.DuplicationInfoList;
    if (m_list.byTotalPage != m_list.byNowPage || listed.size() >= MaxPageDupNum) return;
    auto dungeon = ReadListed(in);
    // The dungeon may already have come with the page itself.
    if (!std::ranges::count(listed, dungeon.wSceneNo, &rOneDuplicationInfo::wSceneNo))
        AddToList(std::move(dungeon));
}

void CDuplicationManager::RevListDelOne(PacketReader& in) {
    const auto reason = in.Read<uint8_t>();
    const auto scene = in.Read<uint16_t>();
    if (m_offer && m_offer->SceneNum == scene) {
        // Other reasons close the details without a word.
        if (reason == 1 || reason == 2) Tell(reason == 1 ? kHasBegun : kCalledOff);
        CloseOffer();
    }
    // Asks for the page again instead of erasing the entry, so that the server can fill the gap
    // from the pages behind it.
    if (std::ranges::count(m_list.DuplicationInfoList, scene, &rOneDuplicationInfo::wSceneNo))
        AskForPage(m_list.byNowPage);
}

void CDuplicationManager::DoFreshDuplicationInfoList(uint16_t scene, uint8_t members) {
    if (m_offer && m_offer->SceneNum == scene) m_offer->joinCnt = members;
    const auto listed = std::ranges::find(m_list.DuplicationInfoList, scene, &rOneDuplicationInfo::wSceneNo);
    // A count of 0 leaves the entry as it is; taking it off the list is the work of RevListDelOne.
    if (members != 0 && listed != m_list.DuplicationInfoList.end()) listed->byJoinCount = members;
}

void CDuplicationManager::RevDupDetail(PacketReader& in) {
    Offer offer{.SceneNum = in.Read<uint16_t>(), .joinCnt = in.Read<uint8_t>()};
    // Drops the answer to an earlier question if the player has since chosen another dungeon or
    // closed the details.
    if (offer.SceneNum != m_asked || !IsKnown(offer.SceneNum)) return;
    // The message may hold fewer members than the count says, so its end stops the loop too.
    for (int left = offer.joinCnt; left > 0 && !in.AtEnd(); --left) {
        // The name is read in a statement of its own because C++ does not fix the order in which
        // arguments are evaluated, and it stands before the id in the message.
        GivenName name = ReadName(in);
        AddMember(offer, in.Read<int32_t>(), std::move(name));
    }
    m_offer = std::move(offer);
}

// --- How requests went

void CDuplicationManager::RevMsg(PacketReader& in) {
    static const std::map<int, int> kPlain{
        {1, kNoCopyFree},     {2, kLevelTooLow},        {3, kDoneBefore},   {6, kTooFewPlayers},
        {10, kEndedByServer}, {11, kNotAgainToday},     {12, kNotAllReady}, {13, kBannedWord},
        {15, Texts::kInCrew}, {14, kInCooperativeTeam}, {255, kNotCreated}};
    switch (const int code = in.Read<uint8_t>()) {
        case 0:
            // Fetches the list again so that it can show the new dungeon.
            AskForList();
            return Tell(kCreated);
        case 4:
            // A win leaves ten minutes until the dungeon closes, a defeat five.
            return BeginToClose(10, {kWon, kTenMinutesToLeave});
        case 5:
            return BeginToClose(5, {kLost, kFiveMinutesToLeave});
        case 7:
            return BeginToClose(10, {kMissionDone});
        case 8:
        case 9:
            Tell(code == 8 ? kOpenerLeft : kTimeIsUp);
            Tell(kDisbanded);
            return DoDelaySetChoosePageByDupStatus();
        default:
            // A code that is not in the table is passed over in silence.
            if (const auto plain = kPlain.find(code); plain != kPlain.end()) Tell(plain->second);
    }
}

void CDuplicationManager::DupDetailRevMsg(PacketReader& in) {
    // What becomes of the open details: Stays keeps them for another try, Closes shuts them, and
    // ListIsOld shuts them and loads the page again. Code 3, for example, asks for the page, tells
    // kHasBegun and closes the offer.
    enum Then { Stays, Closes, ListIsOld };
    static const std::map<int, std::pair<int, Then>> kResults{
        {0, {kJoined, Closes}},        {1, {kFull, Stays}},          {2, {kLevelTooLow, Stays}},
        {3, {kHasBegun, ListIsOld}},   {4, {kCalledOff, ListIsOld}}, {5, {kDoneBefore, Stays}},
        {6, {kHasChanged, ListIsOld}}, {7, {kOtherGuild, Closes}},   {14, {kInCooperativeTeam, Closes}},
        {15, {Texts::kInCrew, Stays}}, {255, {kNotJoined, Stays}}};
    const auto result = kResults.find(in.Read<uint8_t>());
    if (result == kResults.end()) return;
    const auto [text, then] = result->second;
    if (then == ListIsOld) AskForPage(m_list.byNowPage);
    Tell(text);
    if (then != Stays) CloseOffer();
}

// --- The player's own

void CDuplicationManager::RevPlayerDupStatus(PacketReader& in) {
    enum { kBelongs = 1, kHasLeft, kStarted, kWasRemoved };
    const auto player = QZ::InGamePlayer();
    switch (const int what = in.Read<uint8_t>()) {
        case kBelongs: {
            player->DupStatus = {.Status = in.Read<uint8_t>(), .Scene = in.Read<uint16_t>()};
            const auto members = in.Read<uint8_t>();
            in.ReadText();  // the opener's message shows only in the list
            // This status begins a new membership, so the remains of the last dungeon are wiped
            // and kills count again after ClearDetail had stopped them. With another status the
            // targets and kills gathered so far are kept.
            if (player->DupStatus.Status == DupStatus_Order) {
                m_DupDetail = {};
                m_countsKills = true;
            }
            if (IsKnown(player->DupStatus.Scene)) {
                m_DupDetail.SceneNum = player->DupStatus.Scene;
                m_DupDetail.joinCnt = members;
                m_DupDetail.openId = in.Read<int32_t>();
            }
            return DoDelaySetChoosePageByDupStatus();
        }
        case kStarted:
            player->DupStatus.Status = DupStatus_Start;
            // The time limit belongs to the scene that kBelongs stored before; without it there is
            // no limit to show.
            if (m_DupDetail.SceneNum != 0)
                SetDupRemainTime(DataMgrs::SceneData->FindOne(m_DupDetail.SceneNum).DupLimitTime);
            return Tell(kBegins);
        case kHasLeft:
        case kWasRemoved:
            ClearDetail();
            // A removed player gets two texts: that he was removed, and that he has left.
            if (what == kWasRemoved) Tell(kRemoved);
            return Tell(kLeft);
    }
}

void CDuplicationManager::ClearDetail() {
    QZ::InGamePlayer()->DupStatus = {};
    m_DupDetail = {};
    m_members.clear();
    // Kill messages that arrive late for the dungeon he left are ignored until a new membership or
    // a logout switches this on again.
    m_countsKills = false;
    SetDupRemainTime(0);
    DoDelaySetChoosePageByDupStatus();
}

// Several messages in one frame lead to one choice.
void CDuplicationManager::DoDelaySetChoosePageByDupStatus() {
    // Drops the choice that is already waiting, so that the last message sets the time and the
    // choice sees the final status.
    CancelDelayed(&CDuplicationManager::SetChoosePageByDupStatus);
    Delay(0.01, &CDuplicationManager::SetChoosePageByDupStatus);
}

void CDuplicationManager::SetChoosePageByDupStatus() {
    Form<CUI_DuplicationForm>()->SetChoosePageByDupStatus();
}

void CDuplicationManager::RevMemberList(PacketReader& in) {
    in.Skip(3);
    m_members.clear();
    // The id is read in any case to reach the next one, but those of 0 or below are not kept.
    for (int left = in.Read<uint8_t>(); left > 0; --left)
        if (const auto id = in.Read<int32_t>(); id > 0) AddOnce(m_members, id);
}

void CDuplicationManager::RevMemberAddOne(PacketReader& in) {
    in.Skip(1);
    const auto members = in.Read<uint8_t>();
    const auto id = in.Read<int32_t>();
    const auto scene = in.Read<uint16_t>();
    // From here on scene is not 0, so it cannot match the SceneNum of 0 that an empty m_DupDetail
    // has.
    if (id <= 0 || scene == 0) return;
    DoFreshDuplicationInfoList(scene, members);
    const auto player = FindPlayer(id);
    // The message has no name, so it is taken from the player on the scene. If the client cannot
    // find him, the count rises but his name is not added.
    if (player && m_offer && m_offer->SceneNum == scene) AddMember(*m_offer, id, player->Name);
    if (scene != m_DupDetail.SceneNum) return;
    m_DupDetail.joinCnt = members;
    AddOnce(m_members, id);
}

void CDuplicationManager::RevMemberDelOne(PacketReader& in) {
    const auto members = in.Read<uint8_t>();
    const auto id = in.Read<int32_t>();
    const auto scene = in.Read<uint16_t>();
    // Recognises the player's own dungeon by the member's id, not by the scene.
    if (std::ranges::count(m_members, id)) {
        m_DupDetail.joinCnt = members;
        // The flag stands last in the message, so it can stay unread in the other case. It clears
        // the opener.
        if (in.Read<bool>()) m_DupDetail.openId = 0;
        // The id is not erased here; RevMemberList replaces the whole list when it comes.
        Manager<CConnect>()->SedMessage(kMessages, 11, PacketWriter().Write<uint8_t>(1));  // who is left
    }
    if (m_offer && m_offer->SceneNum == scene)
        std::erase_if(m_offer->MemberList, [&](const auto& member) { return member.first == id; });
    // Comes last and updates the counts of the offer and of the list, whether or not the player
    // belongs to this dungeon.
    DoFreshDuplicationInfoList(scene, members);
}

void CDuplicationManager::RevDupRemainTime(PacketReader& in) {
    // 1 brings the minutes that are left, 2 just a call to hurry.
    const auto what = in.Read<uint8_t>();
    if (what == 1) SetDupRemainTime(in.Read<int32_t>());
    if (what == 2) Tell(kHurry);
}

// Keeps the stored time and the one on the mini map equal, so changes should go through here.
// ClearDetail passes 0.
void CDuplicationManager::SetDupRemainTime(int minutes) {
    m_DupDetail.RemainMins = minutes;
    Form<CUI_MiniMapForm>()->SetDupRemainTimeShow(minutes);
}

void CDuplicationManager::BeginToClose(int minutes, std::initializer_list<int> texts) {
    // The texts are for players inside; the closing mark and the time are set wherever the player
    // is.
    if (IsPlayerInside())
        for (const int text : texts) Tell(text);
    m_DupDetail.isClosing = true;
    SetDupRemainTime(minutes);
}

void CDuplicationManager::RevDupKillNum(PacketReader& in) {
    enum { kKilled = 1, kLastKilled, kTarget, kLastTarget };
    if (!QZ::InGamePlayer() || !m_countsKills) return;
    // Reads the killer's name from the message itself, so it may be called just after the fields
    // before the name have been read. When nothing is told, the name stays unread at the end.
    const auto announce = [&](uint16_t npc) {
        if (npc == 0 || !IsPlayerInside()) return;
        Tell(STR(kKillBefore) + DataMgrs::NpcData->GetName(npc) + STR(kKillBetween) + ReadName(in).Shown() +
             STR(kKillAfter));
    };
    switch (in.Read<uint8_t>()) {
        case kKilled: {
            KillTarget& target = m_DupDetail.KillNum.at(in.Read<uint8_t>());
            const auto done = in.Read<uint8_t>();
            // Tells of a target that has to be killed once, and just at the step from 0 to 1. A
            // target that needs 3 is counted without a text, and a repeated message with 1 is not
            // told twice.
            if (target.need == 1 && target.done < 1 && done >= 1) announce(target.npc);
            target.done = done;
            break;
        }
        case kLastKilled: {
            const bool defeated = in.Read<bool>();
            // Compares with the stored flag, so that a repeated message does not announce the last
            // enemy again.
            if (defeated && !m_DupDetail.isLastDefeated) announce(m_DupDetail.lastEnemy);
            m_DupDetail.isLastDefeated = defeated;
            break;
        }
        // Describes what has to be killed. It has to arrive before the kills of the same index,
        // because the text for a kill needs both need and npc.
        case kTarget: {
            KillTarget& target = m_DupDetail.KillNum.at(in.Read<uint8_t>());
            target.need = in.Read<uint8_t>();
            target.npc = in.Read<uint16_t>();
            break;
        }
        case kLastTarget:
            m_DupDetail.lastEnemy = in.Read<uint16_t>();
    }
}
