/*
 * Keeps the activities that the server announces and takes the player to one of them. The list
 * comes as a whole, and later messages change the status of an entry by its place in it, so the
 * order of arrival must be kept. A journey passes two sets of checks: CheckCanTransTo before the
 * question to the player, and DoYes after his answer, which then sends the request. Between the
 * two the list may have been replaced, so a chosen activity is a copy that is looked up again in
 * the present list.
 */
#include "client/activities/CActivityListManage.h"

#include <algorithm>
#include <tuple>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/ReadName.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/E_AttrKind.h"
#include "client/base/types/Format.h"
#include "client/base/types/OleDate.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/items/CThingManage.h"
#include "client/pvp/hub/CUI_DuplicationForm.h"

using gString::STR;
using namespace gGameRuleFunc;

namespace {

constexpr size_t kMostActivities = 100;
constexpr int kNotYet = 1400235, kUnderWay = 1400236, kMonday = 1400242, kGoThere = 1400241;
constexpr int kNotOpen = 1400239, kHasNoPlace = 1400257, kNotHere = 1300105, kNoTickets = 1400391,
              kInEvent = 1400035, kKeepsStall = 1200129, kInVehicle = 1200132, kFishes = 1200130,
              kGathers = 1200134, kInTeam = 1200135, kLevelTooLow = 1400240;
constexpr uint16_t kSceneWithoutWayOut = 10085;

// One kind takes five tickets, or a pass.
bool LacksTickets(const rActionInfo& activity) {
    constexpr int kWithTickets = 15, kTicket = 30460, kTickets = 5, kPass = 30468;
    return activity.byKind == kWithTickets && CThingManage::GetAllQuant(kTicket, false) < kTickets &&
           CThingManage::GetAllQuant(kPass, false) == 0;
}

// Times are in days and the length in minutes: 90 minutes are 0.0625, so a start at 0.5, which is
// noon, ends at 0.5625, or 13:30.
double EndOf(const rActionInfo& activity) { return activity.dbStartTime + activity.uHowLong / 1440.0; }

// Either date being invalid empties both texts, so that no start appears without its end or the
// other way round.
std::string ClockText(const rActionInfo& activity, double time) {
    return OleDate::IsValid(activity.dbStartTime) && OleDate::IsValid(EndOf(activity))
               ? OleDate::Text(time, "HH:mm")
               : "";
}

}  // namespace

// Tells whether two copies mean the same activity. The status is left out, as it changes while a
// copy is held. The start is compared as its text, to the minute, and not as a floating number.
bool rActionInfo::IsSame(const rActionInfo& other) const {
    const auto key = [](const rActionInfo& one) {
        return std::tuple(one.byIndex, one.byDay, one.StartText(), one.uSceneNum, one.uPosX, one.uPosY);
    };
    return key(*this) == key(other);
}

std::string rActionInfo::StartText() const { return ClockText(*this, dbStartTime); }

std::string rActionInfo::EndText() const {
    const std::string text = ClockText(*this, EndOf(*this));
    // An activity from 22:00 that lasts 120 minutes ends at "24:00"; "00:00" would look like an
    // end before the start.
    return text == "00:00" ? "24:00" : text;
}

std::string rActionInfo::StatusText() const {
    // Any other status has no text.
    return byStatus == kWaiting ? STR(kNotYet) : byStatus == kOpen ? STR(kUnderWay) : "";
}

std::string rActionInfo::PlaceText() const {
    return Format("{0}({1},{2})", std::string(DataMgrs::SceneData->FindOne(uSceneNum).Name), uPosX, uPosY);
}

std::vector<rActionInfo> CActivityListManage::Today() const {
    std::vector<rActionInfo> shown;
    for (const rActionInfo& one : m_ActivityListInfo)
        if (IsToday(one) && one.byStatus != rActionInfo::kHidden) shown.push_back(one);
    return shown;
}

std::string CActivityListManage::FindDay() const {
    // The texts of the seven days have consecutive numbers from Monday on, so day 3 is kMonday +
    // 2. Before the first list, or for a number outside 1 to 7, there is no name.
    return m_today >= 1 && m_today <= 7 ? STR(kMonday + m_today - 1) : "";
}

void CActivityListManage::SendUpdateActionListInfo() {
    Manager<CConnect>()->SedMessage(89, 0, PacketWriter().Write<int32_t>(1));
}

void CActivityListManage::RevActivityInfo(PacketReader& in) {
    m_ActivityListInfo.clear();
    ++m_changes;
    m_today = in.Read<uint8_t>();
    in.Skip(4);
    while (!in.AtEnd() && m_ActivityListInfo.size() < kMostActivities) {
        rActionInfo one;
        one.byIndex = in.Read<uint8_t>();
        in.Skip(1);  // a second kind, which means nothing to the client
        one.byDay = in.Read<uint8_t>();
        one.Name = ReadLine(in);
        one.dbStartTime = in.Read<double>();
        // The order of these four is that of the message.
        for (uint16_t* word : {&one.uHowLong, &one.uSceneNum, &one.uPosX, &one.uPosY})
            *word = in.Read<uint16_t>();
        one.byLimitLv = in.Read<uint8_t>();
        one.byStatus = in.Read<uint8_t>();
        one.Msg = ReadLine(in);
        // The kind is the last byte of a record. If nothing is left for it, the fields before it
        // may be incomplete too, so the record is dropped.
        if (in.AtEnd()) break;  // it is cut short
        one.byKind = in.Read<uint8_t>();
        // Entries stay in the order of the message, because RevActivityStatus finds them by their
        // place.
        m_ActivityListInfo.push_back(std::move(one));
    }
}

// Pairs of a place in the last list and a status; a first one with the place 0 begins a new day.
void CActivityListManage::RevActivityStatus(PacketReader& in) {
    ++m_changes;
    // Takes whole pairs; a single byte left at the end is ignored.
    for (bool first = true; in.Left() >= 2; first = false) {
        const size_t place = in.Read<uint8_t>();
        const auto value = in.Read<uint8_t>();
        // Example: the bytes 0, 3, 2, 1 make it day 3, set every activity to waiting and then give
        // the second one status 1. A place of 0 further on, or one beyond the list, changes
        // nothing.
        if (place == 0 && first) {
            m_today = value;
            for (rActionInfo& one : m_ActivityListInfo) one.byStatus = rActionInfo::kWaiting;
        } else if (place >= 1 && place <= m_ActivityListInfo.size()) {
            m_ActivityListInfo[place - 1].byStatus = value;
        }
    }
}

// The place may be on the same map, where the window would hide that the player has moved.
void CActivityListManage::RevDeparture(PacketReader&) {
    constexpr int kOff = 1400260;
    Tell(kOff);
    Form<CUI_DuplicationForm>()->Disappear();
}

bool CActivityListManage::IsOpen(const rActionInfo& chosen) const {
    // The status is taken from the present list, as that of the chosen copy may be out of date.
    return std::ranges::any_of(m_ActivityListInfo, [&](const rActionInfo& one) {
        return one.byStatus == rActionInfo::kOpen && IsToday(one) && one.IsSame(chosen);
    });
}

void CActivityListManage::CheckCanTransTo(const rActionInfo& chosen, Subject about) {
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    const uint16_t here = me->SceneNum();
    if (Refuse({{!IsOpen(chosen), kNotOpen},
                {!chosen.uSceneNum || !chosen.uPosX || !chosen.uPosY, kHasNoPlace},
                {IsFurSysSceneNum(here) || IsFurSpecFloor(me->NowFloorIdx) || IsSpecTransRestrainScene(here),
                 kNotHere},
                {LacksTickets(chosen), kNoTickets},
                {me->m_byTraOrgIdx != 0, Texts::kInCrew}}))
        return;
    // The question holds its own copy of the activity, since a new list may replace the entries
    // before the player answers.
    Form<TSe_TalkMsgFormPlus>()->Ask(STR(kGoThere), std::move(about),
                                     Callback::Do(this, [this, chosen] { DoYes(chosen); }));
}

// Runs after the player's yes. Time has passed since the question, so what could have changed is
// checked again, together with what hinders a journey as such: a fight, an event, a stall, a
// vehicle, fishing, gathering or a team.
void CActivityListManage::DoYes(const rActionInfo& chosen) {
    const auto me = QZ::InGamePlayer();
    // Here the rules for scenes are asked about the goal, while CheckCanTransTo asked about the
    // place where the player is.
    if (!me || Refuse({{IsSpecTransRestrainScene(chosen.uSceneNum) || me->SceneNum() == kSceneWithoutWayOut ||
                            IsCantTransMoveScene(chosen.uSceneNum),
                        Texts::kNoTravelFromHere},
                       {me->War_Style() != E_WarType::War_None, Texts::kNotWhileFighting},
                       {Manager<CEventManage>()->DoingEvent(), kInEvent},
                       {me->KeepsStall(), kKeepsStall},
                       {me->isTrafficTool() != E_TrafficUse::None, kInVehicle},
                       {me->m_byTraOrgIdx != 0, Texts::kInCrew},
                       {me->isDoFishing, kFishes},
                       {me->m_bisAutoGather, kGathers},
                       {me->m_TeamStatus != E_TeamStatus::None, kInTeam},
                       {!IsOpen(chosen), kNotOpen},
                       {me->GetAttr(E_AttrKind::TrueLv) < chosen.byLimitLv, kLevelTooLow}}))
        return;
    // The index alone names the goal. It still fits the present list, because IsOpen has just
    // found an entry there with the same one.
    m_journey.SendOnce(89, 1, PacketWriter().Write<uint8_t>(chosen.byIndex));
}
