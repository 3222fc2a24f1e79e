// A wedding as the guests see it: with each step the couple takes a pose, and somebody says a line.
#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/Format.h"
#include "client/base/types/gString.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CBasePlayer.h"
#include "client/chars/Players.h"
#include "client/chars/TMapNpc.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/social/wedding/CWeddingManager.h"
#include "engine/text/Label.h"

namespace {

constexpr int kOfficiant = 14108;
constexpr int kAnd = 1300168, kAreMarried = 1300172;

// The poses have their directions in them.
constexpr int kLastFacingOfficiant = 13, kLastFacingEachOther = 21;
// Through step 13 both get 15. From 14 to 21 the groom gets 9 and the bride 13. Later steps, such
// as 23 or 99, leave the poses as they are.
constexpr uint8_t kFaceOfficiant = 15, kFaceBride = 9, kFaceGroom = 13;

// The first three values are indexes into speakers in RevCeremonyStep, so the two orders must
// agree. TheChat has no place there.
enum Speaker { TheOfficiant, TheGroom, TheBride, TheChat };
struct Line {
    int step;
    Speaker speaker;
    int text;
    float seconds = 2;
    const char* pattern = "{2}";  // of the groom, the bride, the text, kAnd and kAreMarried
};
// clang-format off
constexpr Line kLines[] = {
    {1,  TheOfficiant, 1300154, 3.5f, "{0}、{1}{2}"},
    {2,  TheOfficiant, 1300155},
    {3,  TheOfficiant, 1300183},
    {4,  TheOfficiant, 1300184, 3.5f},
    {5,  TheOfficiant, 1300156, 2, "{0}{2}"},
    {6,  TheGroom,     1300157},
    {7,  TheOfficiant, 1300158, 2, "{1}{2}"},
    {8,  TheBride,     1300157},
    {9,  TheOfficiant, 1300160, 3.5f},
    {10, TheGroom,     1300161},
    {11, TheBride,     1300161},
    {12, TheOfficiant, 1300162, 3.5f},
    {14, TheGroom,     1300163, 3},
    {15, TheGroom,     1300185, 3},
    {16, TheBride,     1300164, 3},
    {17, TheBride,     1300185, 3},
    {18, TheOfficiant, 1300165},
    {19, TheOfficiant, 1300166, 2, "{0}{2}"},
    {21, TheOfficiant, 1300167, 2, "{2}{0}{3}{1}{4}"},
    {23, TheChat,      1300186, 0, "{2}{0}{3}{1}{4}"},
    {24, TheOfficiant, 1300217},
    {25, TheOfficiant, 1300218},
    {99, TheOfficiant, 1300211},
};
// clang-format on

void Pose(Ref<CBasePlayer> player, uint8_t code) {
    if (player) player->SetPoseCode(code);
}

}  // namespace

// The record is made for the first line that is spoken and kept in cGodHum, so that later steps
// share it.
Ref<TMapNpc> CWeddingManager::Officiant() {
    if (!cGodHum) {
        cGodHum = Record::Make<TMapNpc>();
        cGodHum->LoadFromNpcID(kOfficiant);
    }
    return cGodHum;
}

void CWeddingManager::RevCeremonyStep(PacketReader& in) {
    const int step = in.Read<uint8_t>();
    // A message may end after the step; then the couple from an earlier one stays. Otherwise the
    // groom comes first, and a player who isn't found doesn't displace the one already kept.
    if (!in.AtEnd())
        for (Ref<CBasePlayer>* role : {&cMHum, &cWHum})
            if (const auto player = ReadPlayer(in)) *role = player;
    if (step <= kLastFacingEachOther) {
        Pose(cMHum, step <= kLastFacingOfficiant ? kFaceOfficiant : kFaceBride);
        Pose(cWHum, step <= kLastFacingOfficiant ? kFaceOfficiant : kFaceGroom);
    }

    // Some steps, 13 and 20 among them, only set the poses and have no line.
    const auto line = std::ranges::find(kLines, step, &Line::step);
    if (line == std::end(kLines)) return;
    using gString::STR;
    // For step 21 the pattern puts the text first, then the groom, kAnd, the bride and
    // kAreMarried.
    const std::string text = Format(line->pattern, ShownName(cMHum), ShownName(cWHum), STR(line->text),
                                    STR(kAnd), STR(kAreMarried));
    // This has to return before the lookup below, since TheChat is 3 and speakers ends at index 2.
    if (line->speaker == TheChat) return UIHandle::ChatMsgFormAdd(0, text, 0);
    const Ref<Tracked> speakers[] = {Officiant(), cMHum, cWHum};
    Form<TSe_TalkMsgFormPlus>()->showMsg(text, line->seconds, speakers[line->speaker], /*bShowFacePic=*/true);
}
