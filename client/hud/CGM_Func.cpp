/*
 * Turns the server's answers to a game master's commands into lines of text. Each Rev method reads
 * its packet field by field, in the order in which the fields lie there, builds a line from
 * numbered texts and hands it to Add, which puts it into the list below the console. The lists
 * have no count in front and are read until the packet is at its end. One console at a time is
 * reached through Instance.
 */
#include "client/hud/CGM_Func.h"

#include "client/base/app/Managers.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/ReadName.h"
#include "client/base/types/gString.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "engine/core/SceneObject.h"
#include "engine/text/TextList.h"

static const TypeName<CGM_Func> kName;

using gString::STR;

namespace {

Ref<CGM_Func> g_instance;

std::string Text(PacketReader& in) { return ReadName(in).Shown(); }

// What became of a command, by its number: the parts of the line, and the texts of the results.
struct Function {
    uint8_t number;
    // Each text that isn't 0 also stands for a field in the packet: before and beforeNumber for
    // four bytes, beforeValue for one. A wrong 0 here would shift all reads after it.
    int before, beforeValue, beforeNumber;  // texts; 0 when there is no such field
    const char* end;
    struct Result {
        uint8_t code;
        int text;
    } results[5];
};
constexpr Function kFunctions[] = {
    {1, 72439, 72441, 72442, "]--", {{0, 72443}, {1, 72444}, {61, 72445}, {62, 72446}, {255, 72447}}},
    {2, 72448, 0, 0, ")]--", {{0, 72443}, {61, 72445}, {62, 72446}, {255, 72447}}},
    {5, 72455, 72450, 0, "]--", {{0, 72443}, {1, 72456}, {61, 72457}, {255, 72447}}},
    {6, 72458, 0, 0, ")]--", {{0, 72443}, {61, 72459}, {255, 72447}}},
};

}  // namespace

Ref<CGM_Func> CGM_Func::Instance() { return g_instance; }

void CGM_Func::OnCreate() {
    // Takes away the former console's whole object, not just this component, so that two lists
    // never stand there together.
    if (g_instance) Destroy(&g_instance->Object());
    g_instance = this;
    ChatArea = Object().GetBelow<TextList>();
}

void CGM_Func::Add(const std::string& line) {
    // A console whose template has no list drops its lines quietly.
    if (ChatArea) ChatArea->Add(line);
}

void CGM_Func::RevGmResult(PacketReader& in) {
    constexpr int kNoSuchPlayer = 72466, kYou = 49035, kIsWhere = 78010, kStands = 78011;
    const auto players = Manager<CHumManage>();
    const auto who = players->FindPlayer(in.Read<int32_t>());
    const auto result = in.Read<uint8_t>();
    const auto whom = players->FindPlayer(in.Read<int32_t>());
    // Checked only after all three fields have been read, since the result lies between the two
    // players.
    if (!who) return Add(STR(kNoSuchPlayer));
    // Results 1 and 2 give the same line; with another result, or when the second player isn't
    // known here, nothing is written.
    if (!whom || (result != 1 && result != 2)) return;
    const std::string name = who == players->GetInGamePlayer() ? STR(kYou) : who->Name.Shown();
    Add(name + STR(kIsWhere) + whom->Name.Shown() + STR(kStands));
}

void CGM_Func::RevCheckAidServerId(PacketReader& in) {
    constexpr int kNotOnline = 49151, kOnServer = 49152;
    const int id = in.Read<int32_t>(), server = in.Read<uint16_t>();
    // Server number 0 means that the account isn't online, so the number is left out then.
    Add(fmt::format("ID:{},{}", id, server == 0 ? STR(kNotOnline) : STR(kOnServer) + std::to_string(server)));
}

void CGM_Func::RevLikeName(PacketReader& in) {
    constexpr int kSearched = 49039, kInAll = 90354, kPeople = 90355;
    const std::string searched = Text(in);
    int count = 0;
    for (; !in.AtEnd(); ++count) {
        // Read in a statement of its own: as arguments of one call, the number and the name could
        // be read in either order.
        const int id = in.Read<int32_t>();
        Add(fmt::format("ID:{},Name:{}", id, Text(in)));
    }
    // The total comes last because it is known only when the packet has been read through.
    Add(fmt::format("{}{}({}{}{})", STR(kSearched), searched, STR(kInAll), count, STR(kPeople)));
}

void CGM_Func::RevLockAccountList(PacketReader& in) {
    constexpr int kLockedAccounts = 72467, kAccount = 49156, kLockedFor = 49030, kDays = 49031,
                  kHours = 49032, kMinutes = 49033, kReason = 1200253, kEndOfList = 72468;
    Add(STR(kLockedAccounts));
    while (!in.AtEnd()) {
        const int id = in.Read<int32_t>(), gm = in.Read<int32_t>(), seconds = in.Read<int32_t>();
        // Splits the seconds into days, hours and minutes and drops the rest: 93784 gives 1 day, 2
        // hours and 3 minutes. The reason is the only field read among the arguments, so their
        // order of evaluation can't mix up the packet.
        Add(fmt::format("{}{}, GM:{}{}{}{}{}{}{}{}{}{}", STR(kAccount), id, gm, STR(kLockedFor),
                        seconds / 86400, STR(kDays), seconds % 86400 / 3600, STR(kHours), seconds % 3600 / 60,
                        STR(kMinutes), STR(kReason), Text(in)));
    }
    Add(STR(kEndOfList));
}

void CGM_Func::RevBanSpeakList(PacketReader& in) {
    constexpr int kSilenced = 49022, kLevel = 49155, kTimeLeft = 49023, kMinutes = 49024;
    while (!in.AtEnd()) {
        const std::string name = Text(in);
        const int gm = in.Read<int32_t>(), value = in.Read<uint8_t>(), seconds = in.Read<int32_t>();
        // Whole minutes, rounded down: 119 seconds show as 1.
        Add(fmt::format("{}{} GM:{}, {}{}, {}{}{}", STR(kSilenced), name, gm, STR(kLevel), value,
                        STR(kTimeLeft), seconds / 60, STR(kMinutes)));
    }
}

void CGM_Func::RevSystemMessage(PacketReader& in) {
    constexpr int kTexts[] = {0,     49044, 60082, 60083, 49047, 49048, 49134, 49135,
                              49136, 60077, 60078, 60079, 60080, 60084, 60085, 60089};
    in.Skip(1);
    const auto code = in.Read<uint8_t>();
    // The code is the place in the table. 0 has no text, 15 is the last one, and a higher code is
    // passed over, so a new message must be added at the end.
    if (code > 0 && code < std::size(kTexts)) Add(STR(kTexts[code]));
}

void CGM_Func::RevFuncResult(PacketReader& in) {
    const auto number = in.Read<uint8_t>();
    for (const Function& function : kFunctions) {
        // A number that isn't in the table writes no line, and the rest of its packet stays
        // unread.
        if (function.number != number) continue;
        std::string line = STR(function.before) + std::to_string(in.Read<int32_t>());
        // For number 1 the packet goes on with a byte, four bytes and the code; for number 5 with
        // a byte and the code; for 2 and 6 with the code at once.
        if (function.beforeValue) line += STR(function.beforeValue) + std::to_string(in.Read<uint8_t>());
        if (function.beforeNumber) line += STR(function.beforeNumber) + std::to_string(in.Read<int32_t>());
        line += function.end;
        const auto code = in.Read<uint8_t>();
        // Rows with fewer than five results are filled up with zeros. Without the test of the
        // text, code 0 would match these as well. An unknown code leaves the line without a
        // result, but it is still added.
        for (const auto& result : function.results)
            if (result.text && result.code == code) line += STR(result.text);
        Add(line);
    }
}
