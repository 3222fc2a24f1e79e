/*
 * Builds the marked-up text of a chat line from its channel, its speaker and its words.
 * FormatChatLine treats the client's own lines, broadcasts and notices separately, and looks up
 * the others in kSpoken for tag and colour. Whatever players have typed goes through AsTyped
 * first, so that marks in it stay plain text beside the marks that are added here.
 */
#include "client/social/chat/ChatText.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/TextParts.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gString.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/items/TEquip.h"
#include "client/social/chat/ChatBuffer.h"
#include "client/social/friends/CFriendManager.h"
#include "client/social/guild/COrganManager.h"
#include "engine/text/Label.h"
#include "engine/text/Utf8.h"

using enum E_ChatChannel;

namespace {

constexpr int kBroadcastTag = 20627, kNoticeHeading = 20611;
constexpr int kMegaphone = 23100;  // whoever wears it is heard by all
constexpr const char* kNoticeColor = "[FF0000]";

struct Spoken {
    E_ChatChannel channel;
    int tag;
    const char* color;
};
constexpr Spoken kSpoken[] = {
    {All, 20614, "[FFFFB2]"}, {Talk, 20615, "[FFFF00]"}, {Private, 20621, "[FFA000]"},
    {GM, 20619, ""},          {Team, 20622, "[00FF00]"}, {Group, 20624, "[00FFFF]"},
    {Ally, 20625, ""},
};

// With a line break of his own a player could make up somebody else's line.
std::string AsTyped(std::string_view text) {
    // Goes by code points, not bytes, since U+2028 and U+2029 break a line too but take three
    // bytes each. A tab or line feed becomes one space.
    std::string line;
    for (size_t at = 0; at < text.size();) {
        const char32_t code = Utf8::Next(text, at);
        Utf8::Append(line, code < ' ' || code == 0x2028 || code == 0x2029 ? ' ' : code);
    }
    return EscapeMarks(line);
}

std::string SpeakerOf(int id) {
    if (id == 0) return "";
    // The player's own name gets no link. For others the sources are tried in order: friends who
    // are online, the guild, then NameOfPlayer; an offline friend falls through to the last two.
    if (const auto me = QZ::InGamePlayer(); me && me->IsMe(id)) return AsTyped(me->Name.Typed());
    if (const auto friends = Manager<CFriendManager>(); friends->IsOnline(id))
        return AddNameLink(friends->GetFriendName(id));
    if (const auto* member = Manager<COrganManager>()->FindMember(id)) return AddNameLink(member->look.name);
    const GivenName name = NameOfPlayer(id);
    return name.empty() ? "" : AddNameLink(name);
}

bool IsShouted(const ChatLine& line) {
    const auto me = QZ::InGamePlayer();
    return line.channel == Talk && me && me->IsMe(line.PlayerID) &&
           me->Equip[gRoleConst::Equip_Spec]->ID() == kMegaphone;
}

}  // namespace

std::string AddNameLink(const GivenName& speaker) {
    const std::string name = speaker.Typed();
    const std::string shown = AsTyped(name);
    if (shown != name || name.find(']') != std::string::npos) return shown;  // it would end the mark
    return "[u][url=" + name + "]" + name + "[/url][/u]";
}

std::string FormatChatLine(const ChatLine& line, bool isFirstNotice) {
    if (line.channel == System) return GBig5Fun::ToStringSimplified(line.text);
    if (line.channel == Broadcast) return gString::STR(kBroadcastTag) + AsTyped(line.text);
    if (line.channel == Notice)
        return kNoticeColor + (isFirstNotice ? gString::STR(kNoticeHeading) : "") +
               GBig5Fun::ToStringSimplified(ReplaceAll(line.text, "#end", ""));
    // The player's own Talk line, while he wears kMegaphone, takes tag and colour of All: 20614
    // and [FFFFB2] in place of 20615 and [FFFF00]. The line's stored channel stays Talk.
    const auto spoken = std::ranges::find(kSpoken, IsShouted(line) ? All : line.channel, &Spoken::channel);
    if (spoken == std::end(kSpoken)) return "";
    return spoken->color + gString::STR(spoken->tag) + SpeakerOf(line.PlayerID) + ":" + AsTyped(line.text);
}
