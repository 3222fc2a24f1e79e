/*
 * Turns contest and tower messages into chat lines or flying text, and works out the sign for the
 * player's figure. The tower and trial handlers share Announce, which looks up a code in a table
 * and reads a name from the packet only when the entry asks for one. The top-three handler reads
 * its lists itself. Nothing is kept between calls: the sign is derived anew each time from the
 * player's marks.
 */
#include "client/activities/CActivityManage.h"

#include <span>

#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/ReadName.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"

using gString::STR;

namespace {

constexpr int kSingleSign = 90182, kTeamSign = 90184;
constexpr int kBestTeams[] = {90351, 90352, 90353}, kInAll = 90354, kPeople = 90355;
constexpr int kBeforeName = 81105;

struct Notice {
    enum Way { Flying, Chat, ChatWithName } way;
    int text;
};
// By code, from 1.
constexpr Notice kTower[] = {{Notice::Chat, 81102},         {Notice::Chat, 81103},
                             {Notice::Flying, 81101},       {Notice::ChatWithName, 81106},
                             {Notice::ChatWithName, 81107}, {Notice::ChatWithName, 81108}};
constexpr Notice kTrial[] = {{Notice::Flying, 1402002},
                             {Notice::Flying, 1402003},
                             {Notice::ChatWithName, 1402013},
                             {Notice::ChatWithName, 1402014}};

// Codes count from 1, so code 4 in kTower is notices[3], a chat line that starts with a name. Code
// 0 or one past the table returns before anything more is read. The name may be read for
// ChatWithName only, since the other kinds take nothing further from the packet.
void Announce(std::span<const Notice> notices, PacketReader& in) {
    const size_t code = in.Read<uint8_t>();
    if (code < 1 || code > notices.size()) return;
    const auto [way, text] = notices[code - 1];
    if (way == Notice::Flying) return Tell(text);
    const std::string who =
        way == Notice::Chat ? "" : STR(kBeforeName) + ReadName(in, in.Read<uint16_t>()).Shown();
    const auto me = QZ::InGamePlayer();
    UIHandle::ChatMsgFormAdd(me ? me->ID() : 0, who + STR(text), 0);
}

}  // namespace

void CActivityManage::ShowPKSign() {
    const auto me = QZ::InGamePlayer();
    if (!me || !me->Role()) return;
    const auto has = [](uint16_t mark) { return Manager<CHumManage>()->CheckPlayerMissionFinished(mark); };
    // The team mark is asked first, so a player with both marks gets the team sign.
    me->Role()->SetPKSign(has(kTeamChallenge)     ? STR(kTeamSign)
                          : has(kSingleChallenge) ? STR(kSingleSign)
                                                  : "");
}

void CActivityManage::RevNewVsTop3(PacketReader& in) {
    for (const int place : kBestTeams) {
        const int count = in.Read<int32_t>();
        std::string names;
        int read = 0;
        // The lists follow one another without a tag, so each must be read to its end before the
        // next place. The total uses the names really read: if count says 5 and the packet ends
        // after 3, the line says 3. A count of 0 or less gives no names.
        for (; read < count && !in.AtEnd(); ++read) names += ReadName(in, in.Read<uint32_t>()).Shown() + ",";
        UIHandle::ChatMsgFormAdd(
            0, " " + STR(place) + names + STR(kInAll) + std::to_string(read) + STR(kPeople), 0);
    }
}

void CActivityManage::RevTowerActiveMsg(PacketReader& in) { Announce(kTower, in); }
void CActivityManage::RevZeusActiveMsg(PacketReader& in) { Announce(kTrial, in); }
